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
#include "values/collection.h"
#include "values/engine_services.h"

class LibraryCall {
  public:
    // A null run means the current one.
    explicit LibraryCall(THRSTR* run) : run_(RunOrCurrent(run)) { ShowToLibrary(run_); }
    // A cell that the library took out of its slot to answer it is nobody's now.
    ~LibraryCall() { ReleaseDataPacket(result_.packet); }
    LibraryCall(const LibraryCall&) = delete;
    LibraryCall& operator=(const LibraryCall&) = delete;

    THRSTR* Run() const { return run_; }
    ZymScript* Script() const { return run_ ? run_->currentScript : nullptr; }
    extension::DataPacket* Result() { return &result_; }
    // The value that the library set, or its error.
    ::Result Answer(int32_t status) const {
        if (status) return Failure{status};
        return Value(ValueIn(result_.packet));
    }
    // The library answered what one of its slots holds, which becomes that value.
    int32_t SetSlot(Value value) const {
        DPKTSTR* cell = FindDataPacket(result_.packet);
        if (!cell || !cell->binding) return Status::ReadOnly;
        SetCell(cell, std::move(value));
        return 0;
    }

  private:
    const CellScope cells_;
    THRSTR* const run_;
    extension::DataPacket result_{};
};

// A collection's member would mean nothing to a library, which gets what it stands for.
inline Value ForLibrary(const Value& value) {
    const auto* member = dynamic_cast<CollectionMemberZymObject*>(value.AsObject());
    return member ? ReadPlace(member->value) : value;
}

// A value in a holder of its own. The library may put another cell into that.
class PassedHolder {
  public:
    explicit PassedHolder(const Value& value) : cell_(ForLibrary(value)), holder_{cell_.Get()} {}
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
            items_.push_back({names_.back().data(), AcquireDataPacket(ForLibrary(argument.value))});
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
