#include "values/value.h"

#include <algorithm>

#include "values/called_values.h"
#include "values/collector.h"
#include "values/data_list.h"
#include "values/data_space.h"
#include "values/reference.h"
#include "values/type_table.h"
#include "values/zym_object.h"

// ---- What is done with a content by its type ----

struct ValueContents {
    void (*destroy)(SharedBlock* block) = nullptr;
    // Visits the parts that can refer to script objects; null when there are none.
    void (*mark)(const SharedBlock* block) = nullptr;

    template <class Content>
    static constexpr ValueContents Of() {
        using Box = ContentBox<Content>;
        ValueContents contents;
        if constexpr (!StandsInside<Content>)
            contents.destroy = [](SharedBlock* block) { delete static_cast<Box*>(block); };
        if constexpr (requires(const Content& content) { content.MarkValues(); })
            contents.mark = [](const SharedBlock* block) {
                static_cast<const Box*>(block)->content.MarkValues();
            };
        return contents;
    }
};

static constexpr TypeTable<ValueContents> contents = {
#define CONTENTS(type, content) {DataType::type, ValueContents::Of<content>()},
    VALUE_CONTENTS(CONTENTS)
#undef CONTENTS
};

// ---- Making ----

Value::Value(ZymObjectInterface* object) {
    *this = object ? Value(DataType::ZymObject, object->HoldLink()) : Missing();
}

Value Value::FromHeapText(char* text) {
    const HostOwned<char> owned(text);
    return Value(static_cast<const char*>(text));
}

Value Value::Name(std::string_view text, NameId id) {
    Value name(text);
    name.type_ = DataType::VarName;
    name.name_ = id;
    return name;
}

NameId Value::AsName() const {
    if (!name_) name_ = InternName(AsText());
    return name_;
}

ZymObjectInterface* Value::FindObject() const {
    auto* object = LinkRecord::Follow<ZymObjectInterface>(static_cast<const LinkRecord*>(block_));
    return object && object->IsLive() ? object : nullptr;
}

// ---- Letting go ----

// Freeing a list frees its values, and so on: what comes up meanwhile waits, so that a chain of any
// length needs no stack. A block that waits has no holders, and keeps the way to the next one.
namespace {

struct WaitingBlock {
    SharedBlock* block = nullptr;
    uint32_t type = 0;
};
WaitingBlock waiting;
bool isFreeing = false;

void Queue(SharedBlock* block, uint32_t type) {
    auto* content = static_cast<ContentBlock*>(block);
    static_assert(sizeof(content->look) + sizeof(content->met) == sizeof(void*));
    content->holders = waiting.type;
    const auto next = reinterpret_cast<uint64_t>(waiting.block);
    content->look = static_cast<uint32_t>(next);
    content->met = static_cast<uint32_t>(next >> 32);
    waiting = {block, type};
}
WaitingBlock TakeFromQueue() {
    const WaitingBlock taken = waiting;
    const auto* content = static_cast<ContentBlock*>(taken.block);
    const uint64_t next = content->look | uint64_t{content->met} << 32;
    waiting = {reinterpret_cast<SharedBlock*>(next), content->holders};
    return taken;
}

}  // namespace

void Value::Free() {
    if (type_ == DataType::ZymObject) {
        auto* link = static_cast<LinkRecord*>(block_);
        if (!link->holders) return delete link;
        if (link->target) NoteLostReference(static_cast<ZymObjectInterface*>(link->target));
        return;
    }
    if (type_ == DataType::String || type_ == DataType::VarName)
        return TextBlock::Free(static_cast<TextBlock*>(block_));
    Queue(block_, type_);
    if (std::exchange(isFreeing, true)) return;
    while (waiting.block) {
        const WaitingBlock next = TakeFromQueue();
        contents[next.type].destroy(next.block);
    }
    isFreeing = false;
}

void Value::MarkParts() const {
    if (type_ == DataType::ZymObject) return MarkObjectLink(static_cast<const LinkRecord*>(block_));
    if (auto* mark = contents[type_].mark) MarkBlock(static_cast<ContentBlock*>(block_), mark);
}

// ---- Texts ----

void Value::ReplaceText(uint32_t at, uint32_t removed, std::span<const std::string_view> pieces) {
    absence_ = Absence::None;
    TextBlock& text = TextOf();
    size_t length = text.length - removed;
    for (const std::string_view piece : pieces) length += piece.size();
    if (text.holders == 1 && length <= text.room) return text.Replace(at, removed, pieces);
    // One that grows will grow again. The pieces may be parts of the former text: it goes last.
    const size_t room = length > text.length ? std::min(length * 2, TextBlock::Longest) : length;
    TextBlock* larger = TextBlock::New(0, std::max(length, room));
    char* place = CopyText(text.View().substr(0, at), larger->Characters());
    for (const std::string_view piece : pieces) place = CopyText(piece, place);
    place = CopyText(text.View().substr(at + removed), place);
    *place = 0;
    larger->length = static_cast<uint32_t>(length);
    *this = Value(type_, larger);
}

// ---- From the host ----

Value Value::FromHost(uint32_t document, const HostTypedValue& host) {
    switch (host.type) {
        case DataType::Integer:
            return Value(host.integer);
        case DataType::Metric:
            return Metric(host.metric);
        case DataType::String:
            return Value(static_cast<const char*>(host.text));
        case DataType::Id:
            return Value(IdValue{document, host.object});
        case DataType::Metrics:
            return CopyOf<DataType::Metrics>(host.metrics);
        case DataType::Strings:
            return CopyOf<DataType::Strings>(host.strings);
        case DataType::Points:
            return CopyOf<DataType::Points>(host.points);
        case DataType::Tabs:
            return CopyOf<DataType::Tabs>(host.tabs);
        case DataType::TextLoc:
            return Value(TextLocValue{document, host.location});
        case DataType::TextRange:
            return Value(TextRangeValue{document, host.range});
        case DataType::ElementCatalog:
            return CopyOf<DataType::ElementCatalog>({document, host.elementCatalog});
        case DataType::Ints:
            return CopyOf<DataType::Ints>(host.ints);
        case DataType::UBytes:
            return CopyOf<DataType::UBytes>(host.bytes);
        case DataType::UInts:
            return CopyOf<DataType::UInts>(host.uints);
        case DataType::AttributeDefs:
            return CopyOf<DataType::AttributeDefs>(host.attributeDefs);
        case DataType::Attributes:
            return CopyOf<DataType::Attributes>(host.attributes);
        case DataType::AttributesEx:
            return CopyOf<DataType::AttributesEx>(host.attributesEx);
        case DataType::ElementRange:
            return host.elementRange ? Value(ElementRangeValue{document, *host.elementRange})
                                     : Value();
    }
    return Value();
}
