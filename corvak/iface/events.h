// Event handlers: the routines that scripts give to an object's events, and the variables that such
// a routine gets.
//
//     NamedVarArray variables;
//     variables.Add("EFORMVAR", form);
//     variables.Add("ERow", 3);
//     const int32_t status = FireEvent(*this, onClick, variables);
#pragma once

#include <vector>

#include "corvak/iface/ext_object.h"

namespace corvak {

// Holds a routine, or nothing. A text that names a routine becomes one.
class EventHandler : public EVarData {
  public:
    // -2511 for what is no routine; the handler stays as it was.
    int32_t SetData(const Value& value);
    bool IsSet() const { return GetData() != nullptr; }
};

class NamedVarArray {
  public:
    NamedVarArray() = default;
    NamedVarArray(const NamedVarArray&) = delete;
    NamedVarArray& operator=(const NamedVarArray&) = delete;
    ~NamedVarArray();

    void Add(const char* name, int32_t number);
    void Add(const char* name, const std::string& text);
    void Add(const char* name, const ExtObject* object);  // Null without one
    void AddHandle(const char* name, uint64_t handle);

  private:
    friend int32_t FireEvent(ExtObject&, const EVarData&, NamedVarArray&);
    // A new variable's cell.
    DPKTSTR* Add(const char* name);

    std::vector<extension::NamedArg> items_;
};

// Runs the handler in the object's run and answers its status; 0 for an empty handler. The routine
// may delete the object: whoever goes on using it afterwards holds it with an `ObjectCall`.
int32_t FireEvent(ExtObject& object, const EVarData& handler, NamedVarArray& variables);

}  // namespace corvak
