// Assigning characters of texts, and texts in lists of texts.
#include <cstring>

#include "core/list_values.h"
#include "core/strings.h"
#include "core/text.h"
#include "core/utilities.h"
#include "engine/members/assignment.h"

int32_t ReplaceText(char*& text, const char* newText) {
    char* copy = newText ? StrDup(newText) : nullptr;
    if (newText && !copy) return Status::MemoryFailure;
    FreeMemory(std::exchange(text, copy));
    return 0;
}

namespace {

// Puts a piece in the place of `removed` bytes.
int32_t Splice(char*& text, size_t at, size_t removed, std::string_view piece) {
    const size_t length = StrLength(text);
    if (text && removed == piece.size()) {
        std::memmove(text + at, piece.data(), piece.size());
        return 0;
    }
    char* changed = AllocString(length - removed + piece.size());
    if (!changed) return Status::MemoryFailure;
    if (at) std::memcpy(changed, text, at);
    if (!piece.empty()) std::memcpy(changed + at, piece.data(), piece.size());
    const size_t rest = at + removed;
    if (length > rest) std::memcpy(changed + at + piece.size(), text + rest, length - rest);
    FreeMemory(std::exchange(text, changed));
    return 0;
}

// The first character of the new text takes the place of the one at the index; an index that names
// none takes the whole text in.
int32_t AssignCharacter(char*& text, const DPKTSTR* index, const char* newText) {
    int32_t position = 0;
    bool notAnElement = false;
    if (NormalizeListIndex(index, CountChars(text), &position, &notAnElement))
        return Status::OutOfRange;
    const auto at = static_cast<size_t>(GetCharsByteLength(text, position - 1));
    if (notAnElement) return Splice(text, at, 0, View(newText));
    return Splice(text, at, GetCharByteLength(text + at),
                  View(newText).substr(0, newText ? GetCharByteLength(newText) : 0));
}

// Both names an element of the list or the place for a new one.
int32_t AssignString(HostStringList& list, const DPKTSTR* index, const DPKTSTR* characterIndex,
                     const char* newText) {
    int32_t position = 0;
    bool notAnElement = false;
    if (NormalizeListIndex(index, static_cast<int32_t>(list.count), &position, &notAnElement))
        return Status::OutOfRange;
    const char* text = newText ? newText : "";
    if (notAnElement) return InsertIntoList(list, text, position - 1) ? 0 : Status::MemoryFailure;
    char*& element = list.items[position - 1];
    return characterIndex ? AssignCharacter(element, characterIndex, text)
                          : ReplaceText(element, text);
}

}  // namespace

int32_t AssignToStrings(HostStringList& list, const MemberAssignment& assignment) {
    const Value& value = assignment.value->value;
    if (assignment.index) return AssignString(list, assignment.index, nullptr, value.text);
    OwnedRecord<HostStringList> copy;
    copy.record = value.strings;
    const bool complete = MakeOwnCopy(copy.record);
    if (complete) std::swap(list, copy.record);
    return complete ? 0 : Status::MemoryFailure;
}

int32_t SetInText(const PartAssignment& assignment) {
    if (!assignment.index) return Status::InvalidProperty;
    int32_t error = 0;
    const SpentPacket text(
        ConvertNewValue(assignment.run, DataType::String, assignment.value, &error));
    if (!text.Get()) return error;
    return AssignCharacter(assignment.target->value.text, assignment.index, text.Get()->value.text);
}

// A member of a text in a list is accepted and changes nothing.
int32_t SetInStrings(const PartAssignment& assignment) {
    if (assignment.name) return 0;
    if (!assignment.index) return Status::InvalidProperty;
    int32_t error = 0;
    const SpentPacket text(
        ConvertNewValue(assignment.run, DataType::String, assignment.value, &error));
    if (!text.Get()) return error;
    return AssignString(assignment.target->value.strings, assignment.index, assignment.secondIndex,
                        text.Get()->value.text);
}
