#include "objects/xml/document.h"

#include <cstring>
#include <new>
#include <utility>

#include "base/paths.h"
#include "base/strings.h"

namespace {

constexpr size_t BlockSize = 256 * 1024;
// From this length on, a walk by index is remembered.
constexpr uint32_t LongList = 16;

}  // namespace

DocFormat FormatOf(const char* path, DocFormat format) {
    if (format != DocFormat::ByPath) return format;
    return EqualNoCase(GetFileExtension(path), "ini") ? DocFormat::Ini : DocFormat::Xml;
}

// Nodes and their texts are never given back alone.
void* EXMLDocument::Allocate(size_t size) {
    size = (size + alignof(EXMLNode) - 1) / alignof(EXMLNode) * alignof(EXMLNode);
    if (size > BlockSize / 8) {
        blocks_.push_back(std::make_unique_for_overwrite<char[]>(size));
        return blocks_.back().get();
    }
    if (size > freeSize_) {
        blocks_.push_back(std::make_unique_for_overwrite<char[]>(BlockSize));
        free_ = blocks_.back().get();
        freeSize_ = BlockSize;
    }
    freeSize_ -= size;
    return std::exchange(free_, free_ + size);
}

EXMLNode* EXMLDocument::CreateNode(EXMLNodeType type, std::string_view name,
                                   std::string_view text) {
    auto* node = new (Allocate(sizeof(EXMLNode))) EXMLNode;
    node->owner = this;
    node->type = type;
    if (!name.empty()) node->name = KeepName(name);
    if (!text.empty()) SetText(node, text);
    return node;
}

void EXMLDocument::SetText(EXMLNode* node, std::string_view text) {
    char* copy = text.empty() ? nullptr : static_cast<char*>(Allocate(text.size()));
    if (copy) std::memcpy(copy, text.data(), text.size());
    node->text = copy ? copy : "";
    node->textLength = static_cast<uint32_t>(text.size());
}

const char* EXMLDocument::KeepName(std::string_view name) {
    auto kept = names_.find(name);
    if (kept == names_.end()) {
        char* copy = static_cast<char*>(Allocate(name.size() + 1));
        std::memcpy(copy, name.data(), name.size());
        copy[name.size()] = 0;
        kept = names_.emplace(copy, name.size()).first;
    }
    return kept->data();
}

// The index is one of the parent's. The nearest known place is the start, the end, or where the
// last call for this parent ended.
EXMLNode* EXMLDocument::ChildAt(EXMLNode* parent, uint32_t index) {
    const uint32_t count = parent->childCount;
    Place place{0, parent->firstChild};
    if (count - 1 - index < index) place = {count - 1, parent->firstChild->previous};
    Place* last = nullptr;
    if (count >= LongList) {
        last = &places_.try_emplace(parent, place).first->second;
        const auto distance = [index](const Place& from) {
            return from.index < index ? index - from.index : from.index - index;
        };
        if (distance(*last) < distance(place)) place = *last;
    }
    for (; place.index < index; ++place.index) place.node = place.node->next;
    for (; place.index > index; --place.index) place.node = place.node->previous;
    if (last) *last = place;
    return place.node;
}
