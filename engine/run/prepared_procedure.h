// What a procedure declares and does, worked out at its first call.
//
// Its statements become one row of steps: those of all blocks stand one behind the other, with a
// step where each block ends. Who carries them out goes from one to the next, or jumps, so blocks
// need no stack, however deep they lie. Expressions wait for their own first use.
#pragma once

#include <vector>

#include "engine/language/script.h"
#include "values/data_space.h"
#include "values/value.h"

struct DeclaredParameter {
    Value name;
    bool byReference;
    bool isRepeated;  // an earlier one has the same name
    const ZymCommandOption* defaultValue;
};

struct ProcedureStep {
    enum Kind : uint8_t {
        Begin,  // of the procedure, which counts as a block
        Statement,
        Marker,    // where a debugger may stop
        If,        // goes on when the condition is true, else to `otherwise`
        Loop,      // goes on when there is a first round, else behind its end
        EndBlock,  // goes to the end of the block
        EndRound,  // the end of a loop's body: back for another round, or on
        EndIf,
        EndLoop,
        End,
    };
    Kind kind;
    int32_t block;  // the step that opened the block around this one
    ZymCommand* statement;
    // Of a step that opens a block: its end, where ways out of it lead.
    int32_t end = 0;
    int32_t otherwise = 0;
    const ProcedureStep* wayOut = nullptr;  // the end of the block around this one
};

// The variables for a call of a Function.
struct FunctionSpace : CallSpace {
    const THRSTR* run = nullptr;  // whose variables the known names are
};

class PreparedProcedure : public PreparedForm {
  public:
    explicit PreparedProcedure(const ZymProc& procedure);
    static const PreparedProcedure& Of(const ZymProc& procedure) {
        std::unique_ptr<PreparedForm>& form = procedure.prepared.form;
        if (!form) form = std::make_unique<PreparedProcedure>(procedure);
        return static_cast<const PreparedProcedure&>(*form);
    }

    const ProcedureStep* First() const { return steps.data() + 1; }
    const ProcedureStep* EndOf(const ProcedureStep& block) const {
        return steps.data() + block.end;
    }
    const ProcedureStep* Otherwise(const ProcedureStep& step) const {
        return steps.data() + step.otherwise;
    }
    const ProcedureStep& BlockOf(const ProcedureStep& step) const {
        return steps.data()[step.block];
    }

    // Of a Function: what the next call may use, and what one that is over leaves. Its parameters
    // stay in their places then, without their values.
    std::unique_ptr<FunctionSpace> TakeSpace(const THRSTR* run, size_t argumentCount) const;
    void LeaveSpace(std::unique_ptr<FunctionSpace> space) const;

    std::vector<DeclaredParameter> parameters;
    std::vector<ProcedureStep> steps;

  private:
    void Declare(const ZymOptionList& options);
    void Add(ProcedureStep::Kind kind, ZymCommand* statement) {
        steps.push_back({kind, block_, statement});
    }
    ZymCommand* AddStatement(ZymCommand* statement);
    ZymCommand* Open(ProcedureStep::Kind kind, ZymCommand* statement, const ZymCommandList& list);
    ZymCommand* Close();

    int32_t block_ = 0;
    mutable std::vector<std::unique_ptr<FunctionSpace>> spaces_;
};
