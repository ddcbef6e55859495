#include "standin/kyx/machine.h"

#include <algorithm>

namespace kyx {

Machine::Machine(uint16_t number, const KyxHostBlock* host)
    : number_(number), host_(host ? *host : KyxHostBlock{}) {
    NameOf(u"");       // 0 is no name
    slots_.resize(1);  // and no handle
    for (const Value& plain :
         {Value(Type::Null), Value(Type::Undefined), Value(false), Value(true)})
        slots_.push_back({plain});
    classes.object = &Keep<Class>();
    classes.object->name = NameOf(u"Object");
    classes.object->symbol = SymbolOf(classes.object->name);
    root_ = &Keep<Object>(*classes.object);
    root_->fields.Set(classes.object->name, Value(classes.object));
    DefineBuiltIns(*this);
}

void Machine::RunOnDelete() {
    const Name onDelete = NameOf(u"onDelete");
    const size_t count = cells_.size();
    for (size_t i = 0; i < count; ++i) {
        auto* object = dynamic_cast<Object*>(cells_[i].get());
        if (!object) continue;
        try {
            const Member member = FindInChain(*object->cls, onDelete, false);
            if (member.kind == MemberKind::Method) Call(member.value, Value(object), {});
        } catch (const Thrown& thrown) {
            Report(thrown);
        }
    }
}

// ---- Names and values ----

Name Machine::NameOf(std::u16string_view text) {
    const auto found = nameNumbers_.find(text);
    if (found != nameNumbers_.end()) return found->second;
    const std::u16string& kept = nameTexts_.emplace_back(text);
    names_.push_back(&kept);
    return nameNumbers_[kept] = static_cast<Name>(names_.size() - 1);
}

KyxSymbol Machine::SymbolOf(Name name) {
    const auto found = std::ranges::find(symbols_, name);
    const size_t index = found - symbols_.begin();
    if (index >= UINT16_MAX) throw Refused{KyxStatus::MemoryFailure};
    if (found == symbols_.end()) symbols_.push_back(name);
    return static_cast<KyxSymbol>(index + 1);
}

// A script that never stops adding must be stopped.
void Machine::CheckRoom(size_t length) {
    constexpr size_t limit = 1 << 27;
    if (textLength_ + length > limit)
        Throw(classes.runtimeError, "there are too many texts", KyxStatus::MemoryFailure);
}

Value Machine::MakeText(std::u16string_view text, std::u16string_view more, size_t room) {
    const auto characters = std::make_shared<Characters>(textLength_);
    characters->text.reserve(std::max(room, text.size() + more.size()));
    characters->text.append(text).append(more);
    textLength_ += characters->text.size();
    return Value(new Text(characters, characters->text.size()));
}

Value Machine::NewText(std::u16string_view text) {
    CheckRoom(text.size());
    return MakeText(text);
}

Value Machine::AddToText(const Text& text, std::u16string_view more) {
    const size_t length = text.length + more.size();
    std::u16string& characters = text.characters->text;
    if (characters.size() != text.length || characters.capacity() < length) {
        CheckRoom(length);
        return MakeText(text.View(), more, length + length / 2);
    }
    CheckRoom(more.size());
    characters.append(more);
    textLength_ += more.size();
    return Value(new Text(text.characters, length));
}

Array& Machine::NewArray(std::vector<Value> items) {
    Array& array = Keep<Array>();
    array.items = std::move(items);
    return array;
}

Object& Machine::NewObject(Class& cls) {
    if (cls.hasPlainValues) throw Refused{KyxStatus::InvalidDataType};
    return Keep<Object>(cls);
}

Class& Machine::DefineClass(Name name, Class* base, Class* enclosing) {
    if (base && base->hasPlainValues) throw Refused{KyxStatus::InvalidDataType};
    Class& cls = Keep<Class>();
    cls.name = name;
    cls.symbol = SymbolOf(name);
    cls.base = base ? base : classes.object;
    if (enclosing)
        enclosing->members.Set(name, Value(&cls));
    else
        root_->fields.Set(name, Value(&cls));
    return cls;
}

Class* Machine::ClassOf(Value value) const {
    switch (value.type) {
        case Type::Null:
            return classes.null;
        case Type::Boolean:
            return classes.boolean;
        case Type::Integer:
            return classes.integer;
        case Type::Number:
            return classes.number;
        case Type::String:
            return classes.string;
        case Type::Array:
        case Type::Arguments:
            return classes.array;
        case Type::Object:
            return value.object->cls;
        case Type::Class:
            return classes.object;
        case Type::Method:
            return classes.method;
        default:
            return classes.undefined;
    }
}

// ---- Handles ----

KyxHandle Machine::HandleOf(Value value) {
    switch (value.type) {
        case Type::None:
            return 0;
        case Type::Null:
            return Instance() | 1;
        case Type::Undefined:
            return Instance() | 2;
        case Type::Boolean:
            return Instance() | (value.truth ? 4 : 3);
        default:
            break;
    }
    Cell* cell = value.AsCell();
    if (cell && cell->handle) return cell->handle;
    slots_.push_back({value});
    const KyxHandle handle = Instance() | (slots_.size() - 1);
    if (cell) cell->handle = handle;
    return handle;
}

Value Machine::ValueOf(KyxHandle handle) const {
    const uint64_t index = handle & ((1ull << 48) - 1);
    if (handle >> 48 != number_ || index >= slots_.size() || !slots_[index].value)
        throw Refused{KyxStatus::InvalidHdl};
    return slots_[index].value;
}

void Machine::Hold(KyxHandle handle) {
    ValueOf(handle);
    ++slots_[handle & ((1ull << 48) - 1)].held;
}

void Machine::Release(KyxHandle handle) {
    ValueOf(handle);
    if (--slots_[handle & ((1ull << 48) - 1)].held < 0)
        PrintError(u"A value was released that nobody holds\n");
}

int64_t Machine::CountHeld() const {
    int64_t count = 0;
    for (const Slot& slot : slots_) count += slot.held;
    return count;
}

// ---- Mistakes ----

Thrown Machine::MakeThrown(Class* cls, std::u16string message, int32_t status) {
    Object& error = Keep<Object>(*cls);
    error.fields.Set(NameOf(u"kind"), MakeText(TextOf(cls->name)));
    error.fields.Set(NameOf(u"message"), MakeText(message));
    error.fields.Set(NameOf(u"status"), Value(int64_t{status ? status : KyxStatus::RuntimeError}));
    const bool tellsHow = status == KyxStatus::NoFile || status == KyxStatus::SyntaxError ||
                          status == KyxStatus::UserCancel || status == KyxStatus::StackOverflow;
    return {&error, frame_ ? frame_->program->file : u"", frame_ ? frame_->line : 0,
            tellsHow ? status : KyxStatus::Exception};
}

void Machine::Throw(Class* cls, const std::string& message, int32_t status) {
    throw MakeThrown(cls, Widen(message), status);
}

Value Machine::Raise(Class& cls, std::u16string message) {
    const Thrown thrown = MakeThrown(&cls, std::move(message), 0);
    if (!nativeDepth_)
        Report(thrown);
    else if (!raised_)
        raised_ = thrown;
    return Value(thrown.error);
}

int32_t Machine::Leave(const Thrown& thrown) {
    if (nativeDepth_)
        passing_ = thrown;
    else
        Report(thrown);
    return thrown.status;
}

void Machine::Report(const Thrown& thrown) {
    ++reportedErrors;
    std::u16string line;
    if (!thrown.file.empty())
        line = thrown.file + u"(" + Widen(std::to_string(thrown.line)) + u"): ";
    for (const char16_t* part : {u"kind", u"message"}) {
        const Value* field = thrown.error->fields.Find(NameOf(part));
        line += field ? PlainText(*field).value_or(u"") : u"";
        line += *part == 'k' ? u": " : u"\n";
    }
    PrintError(line);
}

// ---- The host ----

void Machine::Print(const std::u16string& text) const {
    if (host_.output) host_.output(nullptr, text.c_str());
}

void Machine::PrintError(const std::u16string& text) const {
    if (host_.errorOutput) host_.errorOutput(nullptr, text.c_str());
}

std::u16string Machine::Ask(const std::u16string& prompt, bool isCharacter) const {
    char16_t answer[1024] = {};
    const auto ask = isCharacter ? host_.promptCharacter : host_.promptText;
    if (ask) ask(nullptr, prompt.empty() ? nullptr : prompt.c_str(), answer, std::size(answer));
    answer[std::size(answer) - 1] = 0;
    return answer;
}

std::u16string Widen(std::string_view text) {
    return {text.begin(), text.end()};
}

std::string Narrow(std::u16string_view text) {
    std::string narrow;
    for (const char16_t c : text) narrow += c < 128 ? static_cast<char>(c) : '?';
    return narrow;
}

const char* StatusName(int32_t status) {
    switch (status) {
#define KYX_STATUS(code, name) \
    case code:                 \
        return #name;
#include "vm/library/statuses.inc"
#undef KYX_STATUS
        case KyxStatus::UserCancel:
            return "UserCancel";
        case KyxStatus::ExitProgram:
            return "ExitProgram";
        case KyxStatus::Exception:
            return "Exception";
        default:
            return "Unknown";
    }
}

}  // namespace kyx
