// A script in memory: procedures, their statements, and the options of these.
//
// The compiler and the reader of compiled files build the model, the executor walks it, and each
// statement handler reads its statement's options. An expression stays the text that the author
// wrote; what the evaluator makes of it at the first evaluation is kept beside it.
//
// A script is shared: the list of loaded scripts, runs, calls into it and values that own it each
// hold it (`ScriptHold`), and it goes with the last of them. Whoever only remembers it keeps a
// `Link<ZymScript>`, and looks it up by name again when that reads Null.
#pragma once

#include <cstdint>
#include <list>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>

#include "base/file_path.h"
#include "base/lists.h"
#include "base/names.h"
#include "base/utilities.h"
#include "values/shared_script.h"

// ---- Options ----

// What the evaluator makes of a text, or a call of a list; each derives its own class from this.
class PreparedForm {
  public:
    PreparedForm() = default;
    PreparedForm(const PreparedForm&) = delete;
    PreparedForm& operator=(const PreparedForm&) = delete;
    virtual ~PreparedForm() = default;
};

// Where a text keeps its prepared form: empty until the first evaluation.
struct PreparedSlot {
    std::unique_ptr<PreparedForm> form;
};

inline constexpr char PositionalOptionName[] = "PARM$$EXPR";

struct ZymCommandOption {
    ZymCommandOption(std::string_view name, std::string_view value) : name(name), value(value) {}

    // A bare expression, without a name.
    bool IsPositional() const { return name == PositionalOptionName; }
    // `vCount` in `vCount=2`, which could be a statement; empty for any other expression.
    std::string_view AssignedPlace() const;

    ZymCommandOption* next = nullptr;
    std::string name;
    std::string value;              // the expression
    mutable PreparedSlot prepared;  // of `value`
    int32_t cachedCode = -1;        // a handler may keep here what it looked up for the value
    uint32_t used = 0;              // set by the handler that consumed the option
    // Where a bare expression begins a line, and no comma goes on with the statement before it: it
    // is the next one, perhaps, behind a forgotten semicolon. 0 for others, and in compiled files.
    int32_t line = 0;
    int32_t column = 0;
    const char* includeFile = nullptr;  // where that line stands; null for the script's own file
};

// Owns its options. `for (ZymCommandOption& option : statement->options)` walks them.
class ZymOptionList : public CSListHeader<ZymCommandOption> {
  public:
    ZymOptionList() = default;
    ZymOptionList(const ZymOptionList&) = delete;
    ZymOptionList& operator=(const ZymOptionList&) = delete;
    ~ZymOptionList() { Clear(); }

    // Without the empty expression that one ")" too many leaves behind.
    void Append(std::string_view name, std::string_view value);
    void Clear();

    template <class Option>
    struct Iterator {
        Option& operator*() const { return *option; }
        Iterator& operator++() {
            option = option->next;
            return *this;
        }
        bool operator!=(const Iterator& other) const { return option != other.option; }
        Option* option;
    };
    Iterator<ZymCommandOption> begin() { return {first}; }
    Iterator<ZymCommandOption> end() { return {nullptr}; }
    Iterator<const ZymCommandOption> begin() const { return {first}; }
    Iterator<const ZymCommandOption> end() const { return {nullptr}; }
};

// ---- Statements ----

class ZymCommandList;

// The name is the keyword. A code tells the class: 15 is a ZymIfCommand, 18 a ZymLoopCommand, 90 a
// ZymDebugCommand.
class ZymCommand : public ENamedSingleListObject {
  public:
    ZymCommand(int32_t code, const char* keyword);

    void ClearOptionUsedFlags();
    // Hands the statements of its blocks to a list that is about to delete them.
    virtual void GiveUpBlocks(ZymCommandList&) {}

    int32_t code;
    int32_t line = 0;  // of its first token, from 1; -1 when it came from a compiled file
    int32_t column = 0;
    const char* includeFile = nullptr;  // where that token stands; null for the script's own file
    ZymOptionList options;
    int32_t running = 0;  // how many executions of it are at work, one within the other
};

// Owns its statements. `for (ZymCommand& statement : Items<ZymCommand>(list))` walks them.
class ZymCommandList : public ESingleListHeader {
  public:
    ZymCommandList() = default;
    ZymCommandList(const ZymCommandList&) = delete;
    ZymCommandList& operator=(const ZymCommandList&) = delete;
    ~ZymCommandList() override;

    ZymCommand* First() const { return static_cast<ZymCommand*>(head); }
};

// If and ElseIf; an ElseIf stands alone in the else part of the statement before it.
class ZymIfCommand : public ZymCommand {
  public:
    explicit ZymIfCommand(int32_t code);
    void GiveUpBlocks(ZymCommandList& list) override;
    const ZymCommandOption* Condition() const { return options.first; }

    ZymCommandList thenCommands;
    ZymCommandList elseCommands;
    uint32_t inElse = 0;  // what the compiler meets now belongs to the else part
    int32_t endLine = 0;
    int32_t endColumn = 0;
};

class ZymLoopCommand : public ZymCommand {
  public:
    ZymLoopCommand();
    void GiveUpBlocks(ZymCommandList& list) override;
    // Fills the fields below from the options, and marks those that a loop knows as used.
    void ParseLoopOptions();
    static bool IsOptionName(std::string_view word);

    ZymCommandList body;
    uint32_t forever = 0;
    // Each is the option that holds the text, or null.
    const ZymCommandOption* loopVarText = nullptr;
    const ZymCommandOption* incrText = nullptr;
    const ZymCommandOption* initText = nullptr;
    const ZymCommandOption* whileText = nullptr;
    const ZymCommandOption* untilText = nullptr;
    const ZymCommandOption* forEachText = nullptr;
    const ZymCommandOption* inText = nullptr;
    // The loop variable's next value: `i+(2)`.
    std::unique_ptr<ZymCommandOption> incrementText;
    int32_t endLine = 0;
    int32_t endColumn = 0;
    // The debugger statement that stands before the loop, or null.
    ZymCommand* debugCommand = nullptr;
};

// LeaveLoop and LeaveSub.
class ZymLeaveCommand : public ZymCommand {
  public:
    explicit ZymLeaveCommand(int32_t code);
};

// Places where a debugger may stop; only in scripts that were compiled for debugging.
class ZymDebugCommand : public ZymCommand {
  public:
    static constexpr int32_t BeforeCommand = 2;
    static constexpr int32_t EndOfSub = 3;
    static constexpr int32_t EndOfScript = 4;
    static constexpr int32_t EndOfLoop = 5;
    static constexpr int32_t EndOfIf = 6;
    static constexpr int32_t EndOfBlock = 7;

    explicit ZymDebugCommand(int32_t debugKind);
    void SetSourceFile(const char* text) { sourceFile = text ? text : ""; }
    const char* DebugKindName() const;

    int32_t debugKind;
    std::string sourceFile;
};

// ---- Procedures and scripts ----

inline constexpr char MainProcName[] = "$MAIN";

class ZymProc : public ENamedSingleListObject {
  public:
    ZymProc(const char* name, int32_t kind);
    bool IsFunction() const;

    int32_t kind;      // Sub, Event or Function
    NameId nameId;     // of the name
    int32_t line = 0;  // of the name, from 1; 0 when it came from a compiled file
    int32_t column = 0;
    ZymCommandList commands;
    ZymOptionList parameters;
    mutable PreparedSlot prepared;  // what the first call makes of it
    int32_t endLine = 0;
    int32_t endColumn = 0;
};

// A file that a script was read from, and how it was then.
struct ScriptFile {
    explicit ScriptFile(FilePath file) : path(std::move(file)), state(path.State()) {}
    // One that is gone leaves what was read of it.
    bool HasChanged() const {
        const FileState now = path.State();
        return now != FileState() && now != state;
    }

    FilePath path;
    FileState state;
};

class ZymScript : public SharedScript {
  public:
    static constexpr int32_t FileSource = 2;
    static constexpr int32_t TextSource = 3;

    explicit ZymScript(const char* path);
    // The text belongs to the caller and is read only while the script is compiled.
    ZymScript(const char* name, const char* text);
    ~ZymScript() override;

    // Whatever the case; the file of one that was read may have several names.
    bool IsNamed(const char* name) const;

    void AddProc(ZymProc* procedure);  // takes it over
    void ClearProcedures();
    // The first one of that name, whatever its case.
    ZymProc* FindProc(std::string_view name) const { return FindProc(FindName(name)); }
    ZymProc* FindProc(NameId name) const;

    // No two scripts have the same number, nor does one whose procedures have changed.
    uint32_t edition = NewEdition();
    uint32_t kind = 0;  // given by whoever loads it
    int32_t sourceKind;
    uint32_t fromCompiledFile = 0;
    uint32_t debug = 0;   // has debugger statements
    uint32_t loaded = 0;  // compiling or reading is over, with or without success
    int32_t running = 0;  // how many of its procedures are at work
    int32_t errorCode = 0;
    int32_t compileErrorKind = 0;
    const char* text = nullptr;
    // The script's own first. Statements point to the paths of those that it includes.
    std::list<ScriptFile> files;
    uint64_t includesSeenAt = 0;  // when it was last looked whether they have changed
    ESingleListHeader procedures;

  private:
    static uint32_t NewEdition() {
        static uint32_t last = 0;
        return ++last;
    }

    std::unordered_map<NameId, ZymProc*> procedureIndex_;
};

// Holds a script: `ScriptHold script(FindLoadedScript(name));`
class ScriptHold {
  public:
    ScriptHold() = default;
    ScriptHold(ZymScript* script) : script_(script) {
        if (script_) script_->Hold();
    }
    ScriptHold(const ScriptHold& other) : ScriptHold(other.script_) {}
    ScriptHold(ScriptHold&& other) noexcept : script_(std::exchange(other.script_, nullptr)) {}
    ScriptHold& operator=(ScriptHold other) noexcept {
        std::swap(script_, other.script_);
        return *this;
    }
    ~ScriptHold() {
        if (script_) script_->LetGo();
    }

    ZymScript* Get() const { return script_; }
    ZymScript* operator->() const { return script_; }
    ZymScript& operator*() const { return *script_; }
    explicit operator bool() const { return script_ != nullptr; }

  private:
    ZymScript* script_ = nullptr;
};

// Holds a script while one of its procedures runs.
class RunningScript : public ScriptHold {
  public:
    explicit RunningScript(ZymScript* script) : ScriptHold(script) {
        if (script) ++script->running;
    }
    RunningScript(const RunningScript&) = delete;
    RunningScript& operator=(const RunningScript&) = delete;
    ~RunningScript() {
        if (ZymScript* script = Get()) --script->running;
    }
};
