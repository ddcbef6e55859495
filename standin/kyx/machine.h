// One running machine: its values, classes and names, and the calls that are in progress.
//
// A mistake of a script is a `Thrown` on its way to a catch; a wrong call of the library's client
// is a `Refused`. Neither leaves the library (function_table.cpp).
#pragma once

#include <deque>
#include <filesystem>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "standin/kyx/program.h"
#include "standin/kyx/values.h"

namespace kyx {

using Options = std::map<std::u16string, std::u16string>;

struct Refused {
    int32_t status;
};

struct Thrown {
    Object* error;
    std::u16string file;
    int32_t line;
    int32_t status;  // what the client is told when nobody catches it
};

// A script's function that is being run, or the top level of a file.
struct Frame {
    Frame* caller;
    const Program* program;
    int32_t line;
    Value self;
    bool isTopLevel;
    std::vector<std::pair<Name, Value>> locals;

    Value* FindLocal(Name name) {
        for (auto& local : locals)
            if (local.first == name) return &local.second;
        return nullptr;
    }
};

enum class MemberKind { None, Value, Method, Computed };
struct Member {
    MemberKind kind = MemberKind::None;
    Value value;
};

struct BuiltInClasses {
    Class *object, *null, *undefined, *boolean, *integer, *number, *string, *array, *structure,
        *method, *methodRef, *metric, *error, *typeError, *parmMissing, *internalError,
        *runtimeError, *syntaxError;
};

class Machine {
  public:
    Machine(uint16_t number, const KyxHostBlock* host);
    Machine(const Machine&) = delete;

    KyxInstance Instance() const { return KyxInstance{number_} << 48; }
    bool IsBusy() const { return frame_ || nativeDepth_; }
    void RunOnDelete();  // of every object that has one

    // ---- Names and values ----

    Name NameOf(std::u16string_view text);
    const std::u16string& TextOf(Name name) const { return *names_[name]; }
    KyxSymbol SymbolOf(Name name);

    Value NewText(std::u16string_view text);
    Value AddToText(const Text& text, std::u16string_view more);
    Array& NewArray(std::vector<Value> items = {});
    Object& NewObject(Class& cls);
    Method& NewMethod(Name name) {
        Method& method = Keep<Method>();
        method.name = name;
        return method;
    }
    Class& DefineClass(Name name, Class* base, Class* enclosing);
    Class* ClassOf(Value value) const;
    Object& Root() { return *root_; }

    // ---- Handles: what the client has of a value ----

    KyxHandle HandleOf(Value value);
    Value ValueOf(KyxHandle handle) const;
    void Hold(KyxHandle handle);
    void Release(KyxHandle handle);
    int64_t CountHeld() const;

    // ---- Members ----

    Member FindMember(Value target, Name name);
    Value GetMember(Value target, Name name);  // throws without one
    void SetMember(Value target, Name name, Value value);
    Value CallMember(Value target, Name name, const Arguments& arguments);
    Value Call(Value callable, Value self, const Arguments& arguments);
    // Did the last def end with a break?
    bool WasBrokenOff() const { return wasBrokenOff_; }
    Value FindGlobal(Name name);  // no value without one
    void UseClass(Class& cls) { usedClasses_.push_back(&cls); }

    // ---- Scripts ----

    Value RunFile(std::u16string_view name);
    Value Import(std::u16string_view module);
    Value RunText(std::u16string file, std::u16string_view text);

    // ---- Mistakes ----

    [[noreturn]] void Throw(Class* cls, const std::string& message, int32_t status = 0);
    // For the native that is running; without one it is reported at once.
    Value Raise(Class& cls, std::u16string message);
    // A call of the client ends with this: the native that made the call may pass it on.
    int32_t Leave(const Thrown& thrown);
    void Report(const Thrown& thrown);

    // ---- The host ----

    void Print(const std::u16string& text) const;
    void PrintError(const std::u16string& text) const;
    std::u16string Ask(const std::u16string& prompt, bool isCharacter) const;

    BuiltInClasses classes = {};
    Options options;

  private:
    friend class Evaluator;

    template <class Kind, class... Arguments>
    Kind& Keep(Arguments&&... arguments) {
        auto cell = std::make_unique<Kind>(std::forward<Arguments>(arguments)...);
        Kind& kept = *cell;
        cells_.push_back(std::move(cell));
        return kept;
    }
    void CheckRoom(size_t length);
    Value MakeText(std::u16string_view text, std::u16string_view more = {}, size_t room = 0);
    Thrown MakeThrown(Class* cls, std::u16string message, int32_t status);

    Member FindInChain(Class& cls, Name name, bool ofClass);
    Member Resolve(KyxResolver resolver, Name name);
    std::string Describe(Value value) const;
    Value Construct(Class& cls, const Arguments& arguments);
    Value CallMethod(const Method& method, Value self, const Arguments& arguments);
    Value CallFunction(const Function& function, Value self, const Arguments& arguments);
    Value CallNative(const Method& method, Value self, const Arguments& arguments);
    void CheckDepth();

    std::optional<std::filesystem::path> FindFile(std::u16string_view name) const;

    struct Slot {
        Value value;
        int64_t held = 0;
    };

    const uint16_t number_;
    const KyxHostBlock host_;
    std::deque<std::u16string> nameTexts_;
    std::vector<const std::u16string*> names_;
    std::unordered_map<std::u16string_view, Name> nameNumbers_;
    std::vector<Name> symbols_;
    size_t textLength_ = 0;  // of all texts
    std::vector<std::unique_ptr<Cell>> cells_;
    std::deque<Slot> slots_;
    std::vector<std::unique_ptr<Program>> programs_;
    std::vector<std::u16string> imported_;
    std::vector<Class*> usedClasses_;
    std::map<std::pair<KyxResolver, Name>, Value> computedMembers_;
    Object* root_ = nullptr;

    Frame* frame_ = nullptr;
    int callDepth_ = 0;
    int nativeDepth_ = 0;
    uint32_t steps_ = 0;
    bool wasBrokenOff_ = false;
    std::optional<Thrown> raised_;   // by the running native
    std::optional<Thrown> passing_;  // out of a call that the running native made
};

inline int64_t reportedErrors = 0;  // of all machines

// ---- What the machine brings along ----

void DefineBuiltIns(Machine& machine);
extern const char16_t EventManagerModule[];

// ---- Operations ----

bool IsTrue(Value value);
std::u16string ToText(Machine& machine, Value value);
// Of a plain value; nothing for the others.
std::optional<std::u16string> PlainText(Value value);
Value Calculate(Machine& machine, Operation operation, Value left, Value right);
Value Compare(Machine& machine, Operation operation, Value left, Value right);

// For names and messages, which are ASCII.
std::u16string Widen(std::string_view text);
std::string Narrow(std::u16string_view text);
const char* StatusName(int32_t status);

}  // namespace kyx
