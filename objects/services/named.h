// The arguments of a method that looks for them by their names. Several names can mean the same;
// the first argument that has one of them counts. One that is Null counts as not given.
#pragma once

#include <initializer_list>
#include <optional>
#include <string>

#include "base/status.h"
#include "values/arguments.h"
#include "values/conversions.h"

class Named {
  public:
    using Names = std::initializer_list<const char*>;
    Named(THRSTR* run, Arguments arguments) : run_(run), arguments_(arguments) {}

    NamedArgument* Find(Names names) const {
        for (NamedArgument& argument : arguments_)
            if (!argument.value.IsNull() && IsNamed(argument, names)) return &argument;
        return nullptr;
    }
    std::optional<std::string> Text(Names names) {
        const NamedArgument* argument = Find(names);
        if (!argument) return std::nullopt;
        int32_t error = 0;
        std::string text = TakeArgAsString(run_, *argument, &error);
        KeepFirstFailure(status, error);
        return text;
    }
    int32_t Integer(Names names, int32_t otherwise) {
        const NamedArgument* argument = Find(names);
        if (!argument) return otherwise;
        int32_t error = 0;
        const int32_t number = TakeArgAsInt(run_, *argument, &error);
        KeepFirstFailure(status, error);
        return number;
    }

    int32_t status = 0;  // of the first conversion that failed

  private:
    THRSTR* run_;
    Arguments arguments_;
};
