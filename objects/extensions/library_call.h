// One call into an extension library: what is handed over, and the value that comes back.
//
//     LibraryCall call(run);
//     PassedHolder index(value);
//     return call.Answer(exports.EOBJgetValueByIndex(call.Run(), call.Script(), object, index,
//                                                    call.Result()));
#pragma once

#include <vector>

#include "engine/state/run_state.h"
#include "objects/extensions/callback_tables.h"
#include "objects/extensions/cells.h"
#include "values/engine_services.h"

class LibraryCall {
  public:
    // A null run means the current one.
    explicit LibraryCall(THRSTR* run) : run_(RunOrCurrent(run)) { NoteRunForLibrary(run_); }

    THRSTR* Run() const { return run_; }
    ZymScript* Script() const { return run_ ? run_->currentScript : nullptr; }
    extension::DataPacket* Result() { return &result_; }
    // The value that the library set, or its error.
    ::Result Answer(int32_t status) const {
        if (status) return Failure{status};
        return Value(ValueIn(result_.packet));
    }

  private:
    const CellScope cells_;
    THRSTR* const run_;
    extension::DataPacket result_{};
};

// A value in a holder of its own. The library may put another cell into that.
class PassedHolder {
  public:
    explicit PassedHolder(Value value) : cell_(std::move(value)), holder_{cell_.Get()} {}
    operator extension::DataPacket*() { return &holder_; }

  private:
    const PassedCell cell_;
    extension::DataPacket holder_;
};

class PassedArguments {
  public:
    explicit PassedArguments(Arguments arguments) {
        names_.reserve(arguments.size());
        for (NamedArgument& argument : arguments) {
            names_.emplace_back(argument.name);
            items_.push_back({names_.back().data(), AcquireDataPacket(argument.value)});
        }
        list_ = {static_cast<int32_t>(items_.size()), items_.data()};
    }
    PassedArguments(const PassedArguments&) = delete;
    PassedArguments& operator=(const PassedArguments&) = delete;
    operator extension::NamedArgList*() { return &list_; }
    // What the library had no use for: it took the names away.
    void MarkIgnored(Arguments arguments) const {
        for (size_t i = 0; i < items_.size(); ++i) arguments[i].ignored = !items_[i].name;
    }

  private:
    std::vector<std::string> names_;
    std::vector<extension::NamedArg> items_;
    extension::NamedArgList list_{};
};
