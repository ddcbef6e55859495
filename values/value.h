// A value of a script: 16 bytes that own what they hold.
//
// A number, an object's id or a point is inside. Everything longer is a counted block: copying a
// value counts, and whoever changes a block that somebody else holds, too, copies it first. So
// nobody sees another's change, and nobody copies what nobody changes. Script objects are the
// exception that the language wants: all their holders share one, until a script deletes it.
//
// A value has a data type (base/data_types.h), which says what it holds:
// `value.As<DataType::Tab>()` reads it, `value.Change<DataType::Tab>()` makes it the value's own
// and lets it be changed. What belongs to which type stands in values/value_contents.h.
//
// What an operation answers is a `Result`: a value, or the code of an error. A shortage of memory
// is none of these codes. It throws std::bad_alloc, which the statement that met it turns into
// -2801.
#pragma once

#include <cstddef>
#include <cstdint>
#include <cstring>
#include <new>
#include <span>
#include <string>
#include <string_view>
#include <utility>

#include "base/data_types.h"
#include "base/names.h"
#include "base/text_block.h"
#include "values/value_contents.h"

class ZymObjectInterface;
struct HostTypedValue;
struct THRSTR;

// Why a value names nothing.
enum class Absence : uint8_t {
    None,
    NotThere,  // it was read of an object that isn't there, or of a member that its object lacks
    NeverSet,  // of an element that nothing was assigned to
    NoResult,  // a Function gave none
};

class Value {
  public:
    Value() = default;  // Null
    explicit Value(int32_t number)
        : type_(DataType::Integer), handle_(static_cast<uint32_t>(number)) {}
    explicit Value(double number) : type_(DataType::Real), real_(number) {}
    explicit Value(std::string_view text)
        : type_(DataType::String), isCounted_(true), block_(TextBlock::New(text)) {}
    explicit Value(const char* text) : Value(text ? std::string_view(text) : std::string_view()) {}
    explicit Value(const std::string& text) : Value(std::string_view(text)) {}
    explicit Value(IdValue id) : type_(DataType::Id), id_(id) {}
    // An object of FrameMaker, a place, a record: what has one type only.
    explicit Value(const TextLocValue& content) : Value(CopyOf<DataType::TextLoc>(content)) {}
    explicit Value(const TextRangeValue& content) : Value(CopyOf<DataType::TextRange>(content)) {}
    explicit Value(const ElementLocValue& content) : Value(CopyOf<DataType::ElementLoc>(content)) {}
    explicit Value(const ElementRangeValue& content)
        : Value(CopyOf<DataType::ElementRange>(content)) {}
    explicit Value(ZymObjectInterface* object);

    Value(const Value& other) : Value(other, 0) {
        if (isCounted_) ++block_->holders;
    }
    Value(Value&& other) noexcept : Value(other, 0) { other.Forget(); }
    Value& operator=(const Value& other) { return *this = Value(other); }
    Value& operator=(Value&& other) noexcept {
        // The former content goes last: it may hold the place that is written to, or the source.
        Value former(*this, 0);
        CopyWords(other);
        other.Forget();
        return *this;
    }
    ~Value() {
        if (isCounted_) LetGo();
    }

    // A text that takes heap memory over, and one that is a name.
    static Value FromHeapText(char* text);
    static Value Name(std::string_view text, NameId id = NoName);
    static Value Metric(HostMetric metric) { return Plain<DataType::Metric>(metric); }
    static Value Handle(uint64_t handle) { return Plain<DataType::Handle>(handle); }
    static Value File(int32_t channel) { return Plain<DataType::File>(channel); }
    static Value Point(HostPoint point) { return Plain<DataType::Point>(point); }
    // The place of a list that nothing was assigned to. It reads Null, and yet differs from it: it
    // has no type that could be the wrong one.
    static Value Empty() {
        Value empty;
        empty.integer_ = 1;
        return empty;
    }
    // It reads as any other Null, and so do its copies, but whoever asks for an object refuses it:
    // a plain Null means there that none was given.
    static Value Missing(Absence why = Absence::NotThere) {
        Value missing;
        missing.absence_ = why;
        return missing;
    }
    // An object that isn't there, when its id alone could mean another one, and what it has.
    static Value Missing(Value value) {
        value.absence_ = Absence::NotThere;
        return value;
    }
    // What a variable holds until something is assigned to it: a 0 that knows the variable, as long
    // as no other number takes its place.
    static Value NeverSet(NameId variable) {
        Value zero(0);
        zero.handle_ = uint64_t{variable} << 32;
        return zero;
    }
    // Of any type. The value takes the content over, or makes a copy.
    template <uint32_t Code>
    static Value Adopt(ContentOf<Code> content);
    template <uint32_t Code>
    static Value CopyOf(const ContentOf<Code>& content);
    // A host's value in the document that it was read from.
    static Value FromHost(uint32_t document, const HostTypedValue& host);

    uint32_t Type() const { return type_; }
    bool Is(uint32_t type) const { return type_ == type; }
    bool IsNull() const { return type_ == DataType::Null; }
    bool IsEmpty() const { return IsNull() && integer_; }
    bool NamesNothing() const { return absence_ != Absence::None; }
    bool HasNoResult() const { return absence_ == Absence::NoResult; }
    // NoName for all but what such a variable holds.
    NameId NeverSetVariable() const {
        return Is(DataType::Integer) ? static_cast<NameId>(handle_ >> 32) : NoName;
    }
    // Neither the variable nor the element that it was read from ever got a value.
    bool WasNeverSet() const { return absence_ == Absence::NeverSet || NeverSetVariable(); }
    // Null to whoever reads it, as is a value that refers to a script object which is gone.
    bool ReadsNull() const { return type_ >= DataType::ZymObject && (IsNull() || HasLostObject()); }
    bool HasLostObject() const;
    // Nothing was assigned to the place, or the script object is gone that stood there.
    bool IsGone() const { return IsNull() ? IsEmpty() : ReadsNull(); }
    // References stand for what they refer to (values/reference.h).
    bool IsReference() const {
        return type_ >= DataType::VarDataReference && type_ & 1 && !IsNull();
    }
    bool IsPointer() const { return type_ >= DataType::VarDataPointer && !(type_ & 1); }
    // A name, an object or a reference can stand for something else.
    bool StandsForItself() const {
        return type_ < DataType::ZymObject ||
               (!Is(DataType::ZymObject) && !Is(DataType::VarName) && !IsReference());
    }

    // What the value holds; it has that type.
    int32_t AsInteger() const { return integer_; }
    double AsReal() const { return real_; }
    IdValue AsId() const { return id_; }
    std::string_view AsText() const { return TextOf().View(); }
    const char* Characters() const { return TextOf().Characters(); }        // ends with a zero
    TextBlock& TextOf() const { return *static_cast<TextBlock*>(block_); }  // of String and VarName
    NameId AsName() const;                                                  // of VarName
    NameId KnownName() const { return name_; }  // NoName until somebody asked for it
    ZymObjectInterface* AsObject() const {      // null for another type, and when it is gone
        return type_ == DataType::ZymObject ? FindObject() : nullptr;
    }
    template <uint32_t Code>
    const ContentOf<Code>& As() const;
    template <uint32_t Code>
    ContentOf<Code>& Change();
    // Is one a copy of the other, and neither was changed since?
    bool SharesContent(const Value& other) const {
        return isCounted_ && other.isCounted_ && block_ == other.block_;
    }

    // Changes to a number that is one already, where it stands.
    void SetInteger(int32_t number) { handle_ = static_cast<uint32_t>(number); }
    void SetInteger(const Value& number) { handle_ = number.handle_; }
    // The same, whatever the value is so far.
    void BecomeInteger(int32_t number) {
        if (isCounted_) LetGo();
        new (static_cast<void*>(this)) Value(number);
    }
    // Of a text: other bytes, none of them its own, where `removed` stand. Only if the text must
    // move does this cost more than the change.
    void ReplaceText(uint32_t at, uint32_t removed, std::span<const std::string_view> pieces);
    void AppendText(std::span<const std::string_view> pieces) {
        ReplaceText(TextOf().length, 0, pieces);
    }
    void AppendText(std::string_view piece) { AppendText({&piece, 1}); }
    // The same content under another type that holds the same: a pointer and its reference.
    Value WithType(uint32_t type) && {
        type_ = static_cast<uint16_t>(type);
        return std::move(*this);
    }

    // For a collection: the script objects that the value refers to.
    void Mark() const {
        if (isCounted_ && type_ > DataType::Real) MarkParts();
    }

  private:
    friend struct ValueContents;
    Value(const Value& other, int) { CopyWords(other); }
    // As it was written, by words. Reading all 16 bytes at once would have to wait for them.
    void CopyWords(const Value& other) {
        std::memcpy(static_cast<void*>(this), &other, sizeof(uint64_t));
        handle_ = other.handle_;
    }
    Value(uint32_t type, SharedBlock* block)
        : type_(static_cast<uint16_t>(type)), isCounted_(true), block_(block) {}
    template <uint32_t Code>
    static Value Plain(ContentOf<Code> content) {
        static_assert(sizeof content <= sizeof(uint64_t));
        Value value;
        value.type_ = Code;
        std::memcpy(value.bytes_, &content, sizeof content);
        return value;
    }
    // Written as a whole, for whoever reads it next.
    void Forget() { new (static_cast<void*>(this)) Value; }
    void LetGo() {
        if (--block_->holders == 0 || type_ == DataType::ZymObject) Free();
    }
    void Free();
    ZymObjectInterface* FindObject() const;
    void MarkParts() const;

    uint16_t type_ = DataType::Null;
    bool isCounted_ = false;
    Absence absence_ = Absence::None;
    mutable NameId name_ = NoName;
    union {
        int32_t integer_;
        double real_;
        uint64_t handle_ = 0;
        IdValue id_;
        SharedBlock* block_;
        unsigned char bytes_[8];
    };
};
static_assert(sizeof(Value) == 16);

// What somebody reads who finds that value in a place of a list.
inline Value ReadPlace(Value held) {
    if (!held.IsGone()) return held;
    return Value::Missing(held.IsEmpty() ? Absence::NeverSet : Absence::NotThere);
}

// ---- Contents in blocks ----

// Where values in the block can refer to script objects, a collection counts here how often it met
// the block: only when it met all its holders are those references no outsider's.
struct ContentBlock : SharedBlock {
    uint32_t look = 0;
    uint32_t met = 0;
};

template <class Content>
struct ContentBox : ContentBlock, SmallObject {
    explicit ContentBox(Content&& adopted) : content(std::move(adopted)) {}
    explicit ContentBox(const Content& copied) : content(copied) { MakeOwnContent(content); }
    ~ContentBox() { FreeContent(content); }
    Content content;
};

template <uint32_t Code>
const ContentOf<Code>& Value::As() const {
    if constexpr (StandsInside<ContentOf<Code>>)
        return reinterpret_cast<const ContentOf<Code>&>(bytes_);
    else
        return static_cast<const ContentBox<ContentOf<Code>>*>(block_)->content;
}

template <uint32_t Code>
ContentOf<Code>& Value::Change() {
    // An id that names nothing does so in another document, too.
    if constexpr (!StandsInside<ContentOf<Code>>) {
        if (block_->holders > 1) *this = CopyOf<Code>(As<Code>());
        absence_ = Absence::None;
    }
    return const_cast<ContentOf<Code>&>(As<Code>());
}

template <uint32_t Code>
Value Value::Adopt(ContentOf<Code> content) {
    if constexpr (StandsInside<ContentOf<Code>>) {
        return Plain<Code>(content);
    } else {
        using Box = ContentBox<ContentOf<Code>>;
        try {
            return Value(Code, new Box(std::move(content)));
        } catch (...) {
            FreeContent(content);
            throw;
        }
    }
}

template <uint32_t Code>
Value Value::CopyOf(const ContentOf<Code>& content) {
    if constexpr (StandsInside<ContentOf<Code>>)
        return Plain<Code>(content);
    else
        return Value(Code, new ContentBox<ContentOf<Code>>(content));
}

// ---- Results ----

struct Failure {
    int32_t status;
};

// What an operation answers: a value, or the code of the error that kept it from making one.
class [[nodiscard]] Result {
  public:
    Result(Value&& value) : value_(std::move(value)) {}
    Result(const Value& value) : value_(value) {}
    Result(Failure failure) : status_(failure.status) {}

    explicit operator bool() const { return status_ == 0; }
    int32_t Status() const { return status_; }
    Value& operator*() { return value_; }
    const Value& operator*() const { return value_; }
    Value* operator->() { return &value_; }
    const Value* operator->() const { return &value_; }
    // The value, which the caller takes; Null after an error.
    Value Take() { return std::move(value_); }

  private:
    Value value_;
    int32_t status_ = 0;
};

// Gives the value to `into`, or answers the error.
template <class Into>
int32_t Keep(Result result, Into& into) {
    if (result) into = result.Take();
    return result.Status();
}
