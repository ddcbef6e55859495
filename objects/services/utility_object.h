// eUtl: what has no object of its own. Texts from formats and codes, values of FrameMaker's types,
// containers with contents, tables, and operations on documents, books and projects.
#pragma once

#include "values/zym_object.h"

class EDataZymObject : public ZymObjectInterface {
  public:
    EDataZymObject() : ZymObjectInterface("eUtl", false) { kind = ObjectKind::eUtl; }
    const ObjectMembers& Members() const override;
};

#define UTILITY(name)                                                                      \
    Result name([[maybe_unused]] ZymObjectInterface& object, [[maybe_unused]] THRSTR* run, \
                [[maybe_unused]] Arguments arguments)

// The methods that ask FrameMaker (utility_host.cpp); the others stand beside the table.
std::span<const ObjectMethod> HostUtilities();
