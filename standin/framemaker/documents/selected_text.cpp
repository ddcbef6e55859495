// The text and element selections as clients read and set them.
#include "host/symbols/numbers.h"
#include "standin/framemaker/documents/editing.h"
#include "standin/framemaker/documents/rules.h"
#include "standin/framemaker/layout/graphics.h"
#include "standin/framemaker/session.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

Value GetTextSelection(const Target& target) {
    HostTypedValue range{.type = DataType::TextRange};
    range.range = target.object->contents->selection.text;
    if (!range.range.begin.object) Fail(HostErrors::PropNotSet);
    return Value(range);
}

// Zeros leave nothing selected.
int32_t SetTextSelection(const Target& target, const Value& value) {
    Contents& contents = *target.object->contents;
    const HostTextRange& wanted = value.Record().range;
    Selection selection;
    if (wanted.begin.object || wanted.end.object) {
        Place begin, end;
        if (int32_t error = FindRange(contents, wanted, begin, end)) return error;
        selection.text = {{begin.holder->id, begin.offset}, {end.holder->id, end.offset}};
        if (HostId page = PageOfText(contents, *begin.holder))
            contents.file.Set(CurrentPage, Value::Id(page));
    }
    contents.selection = selection;
    return 0;
}

}  // namespace

void AddSelectionRules(PropertyRules& rules) {
    rules.Derive(ObjectType::Doc, TextSelection, GetTextSelection, SetTextSelection);
    rules.KeepsFile(ObjectType::Doc, TextSelection);
}

}  // namespace framemaker
