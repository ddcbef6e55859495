// Assigning members and elements.
#include "core/conversions.h"
#include "core/list_values.h"
#include "core/strings.h"
#include "core/utilities.h"
#include "engine/members/members.h"
#include "engine/members/value_members.h"

int32_t ReplaceText(char*& text, const char* newText) {
    char* copy = newText ? StrDup(newText) : nullptr;
    if (newText && !copy) return Status::MemoryFailure;
    FreeMemory(std::exchange(text, copy));
    return 0;
}

int32_t AssignToStrings(HostStringList& list, const MemberAssignment& assignment) {
    if (!assignment.index) {
        OwnedRecord copy(assignment.value->value.strings);
        const bool complete = MakeOwnCopy(copy.record);
        if (complete) std::swap(list, copy.record);
        return complete ? 0 : Status::MemoryFailure;
    }
    int32_t position = 0;
    bool notAnElement = false;
    if (NormalizeListIndex(assignment.index, static_cast<int32_t>(list.count), &position,
                           &notAnElement))
        return Status::OutOfRange;
    const char* text = assignment.value->value.text;
    if (!notAnElement) return ReplaceText(list.items[position - 1], text ? text : "");
    return InsertIntoList(list, text ? text : "", position - 1) ? 0 : Status::MemoryFailure;
}
