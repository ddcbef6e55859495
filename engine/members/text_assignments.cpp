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

// The first character of the new text takes the place of the one at the index; an index that names
// none takes the whole text in.
int32_t AssignCharacter(GrowingText& text, const DPKTSTR* index, std::string_view newText) {
    int32_t position = 0;
    bool notAnElement = false;
    if (NormalizeListIndex(index, text.CountCharacters(), &position, &notAnElement))
        return Status::OutOfRange;
    const char* place = text.FindCharacter(position - 1);
    const uint32_t at = place ? static_cast<uint32_t>(place - text.text) : text.length;
    if (!notAnElement) newText = newText.substr(0, GetCharByteLength(newText.data()));
    return text.Replace(at, notAnElement ? 0 : GetCharByteLength(place), {&newText, 1});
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
    if (!characterIndex) return ReplaceText(element, text);
    GrowingText changed{.text = element};
    changed.Measure();
    const int32_t status = AssignCharacter(changed, characterIndex, text);
    element = changed.text;
    return status;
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
    // A text can be put into itself.
    const std::string newText(View(text.Get()->value.text));
    return AssignCharacter(assignment.target->MeasuredText(), assignment.index, newText);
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
