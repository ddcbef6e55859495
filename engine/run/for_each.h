// What a ForEach loop walks: the objects of a document, the files of a folder, or the members of a
// list.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/language/script.h"
#include "engine/run/arguments.h"

class ForEach {
  public:
    ForEach(THRSTR* run, const ZymLoopCommand& loop) : run_(run), loopVariable_(loop.loopVarText) {}
    ForEach(const ForEach&) = delete;
    ForEach& operator=(const ForEach&) = delete;
    virtual ~ForEach() = default;

    // The next item, or the first, goes into the loop variable.
    virtual int32_t MoveToNext() = 0;
    virtual bool HasItem() const = 0;

  protected:
    template <class Setter, class... Values>
    int32_t Give(const Setter& setter, const Values&... values) {
        return loopVariable_ ? setter(run_, loopVariable_, values...) : 0;
    }

    THRSTR* run_;
    const ZymCommandOption* loopVariable_;  // may be null
};

// The types of objects that such a loop finds in objects of one type.
std::vector<uint32_t> ListTypesIn(uint32_t container);

int32_t MakeForEach(THRSTR* run, const ZymLoopCommand& loop, std::unique_ptr<ForEach>* items);
