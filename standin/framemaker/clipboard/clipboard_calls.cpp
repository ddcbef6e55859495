// The calls of the clipboard, which all documents share.
#include "standin/framemaker/call_families.h"

#include "host/symbols/numbers.h"
#include "standin/framemaker/clipboard/clearing.h"
#include "standin/framemaker/clipboard/pasting.h"
#include "standin/framemaker/documents/fields.h"
#include "standin/framemaker/documents/text_insets.h"
#include "standin/framemaker/layout/cell_selection.h"
#include "standin/framemaker/objects/properties.h"
#include "standin/framemaker/session.h"

namespace framemaker {

namespace {

// The first bit only matters to a person, who would be asked.
enum Flag : uint32_t {
    // Bits that can be combined. CutSelection hands the same flags to copying and clearing: 20,
    // which is 16 and 4, copies the visible text and leaves the hidden text where it is.
    removeCells = 2,
    keepHidden = 4,
    insertAfter = 8,
    visibleOnly = 16,
    replaceCells = 32,
};

// Answers 0 when there is nothing selected, as its callers test for that themselves.
int32_t CheckSelection(const Contents& contents) {
    if (const Table* table = SelectedTable(contents)) return CheckLock(contents, *table);
    const HostTextRange& text = contents.selection.text;
    Place begin, end;
    if (!text.begin.object || FindRange(contents, text, begin, end)) return 0;
    return CheckLock(contents, begin, end);
}

// The selection and its locks are checked before the first change, so a refusal leaves the
// document as it was. The places found here only answer whether there is text; ClearText finds
// them again.
int32_t ClearSelection(HostId document, uint32_t flags) {
    Contents* contents = FindContents(document);
    if (!contents) return TheSession().error;
    Place begin, end;
    Table* table = SelectedTable(*contents);
    if (!table && !FindSelectedText(*contents, begin, end))
        return Fail(HostErrors::BadSelectionForOperation);
    int32_t error = CheckSelection(*contents);
    if (error) return error;
    if (table)
        error = ClearCells(*contents, *table, flags & removeCells);
    else
        ClearText(*contents, flags & keepHidden);
    if (!error) MarkModified(document);
    return error;
}

int32_t CopySelection(HostId document, uint32_t flags) {
    Contents* contents = FindContents(document);
    if (!contents) return TheSession().error;
    auto clip = CopySelected(*contents, flags & visibleOnly);
    if (!clip) return Fail(HostErrors::BadSelectionForOperation);
    // Set after the copy has succeeded, so that a failed one leaves the earlier clip in place.
    TheSession().clipboard = clip;
    return 0;
}

// Nothing is cleared unless the copy succeeded. When the clearing is refused, because of a lock
// for example, the clipboard already has the new clip.
int32_t CutSelection(HostId document, uint32_t flags) {
    int32_t error = CopySelection(document, flags);
    return error ? error : ClearSelection(document, flags);
}

// The cursor stands behind the new text.
void ReplaceSelected(Contents& contents, const Clip& clip, bool keepsHidden) {
    // Does nothing for a mere cursor. The place for the new text is looked up after this, since
    // the cut can join paragraphs.
    ClearText(contents, keepsHidden);
    const Place end = PasteText(contents, clip, FindPlace(contents, contents.selection.text.begin));
    const HostTextLocation cursor{end.holder->id, end.offset};
    contents.selection.text = {cursor, cursor};
}

int32_t Paste(HostId document, uint32_t flags) {
    Contents* contents = FindContents(document);
    if (!contents) return TheSession().error;
    // It stays as it is, whatever scripts do to the clipboard meanwhile.
    std::shared_ptr<const Clip> clip = TheSession().clipboard;
    bool hasPlace = SelectedTable(*contents) || contents->selection.text.begin.object;
    // Text can't go into selected cells, but cells can go to a cursor in the text, where
    // PasteCells finds the cell around it or anchors a table.
    if (!clip || !hasPlace || (clip->text && SelectedTable(*contents)))
        return Fail(HostErrors::BadSelectionForOperation);
    if (int32_t error = CheckSelection(*contents)) return error;
    // Replacing wins over inserting: 40, which is 32 and 8, replaces, 8 inserts after and 0
    // before.
    CellPlace place = flags & replaceCells  ? CellPlace::Replace
                      : flags & insertAfter ? CellPlace::After
                                            : CellPlace::Before;
    // Taken before the paste, so that the variables that it brings can be told from the older ones
    // and refreshed.
    const HostId lastVariable = contents->LastId(ObjectType::Var);
    int32_t error = 0;
    if (clip->text)
        ReplaceSelected(*contents, *clip, flags & keepHidden);
    else
        error = PasteCells(*contents, *clip, place);
    RefreshVariablesSince(*contents, lastVariable);
    if (!error) MarkModified(document);
    return error;
}

// The clipboard keeps its clip, which the stack shares. An empty clipboard is pushed as null, and
// popping it makes the clipboard empty again.
int32_t PushClipboard() {
    TheSession().clipboardStack.push_back(TheSession().clipboard);
    return 0;
}

// With nothing pushed, the clipboard stays as it is.
int32_t PopClipboard() {
    auto& stack = TheSession().clipboardStack;
    if (stack.empty()) return Fail(HostErrors::BadOperation);
    TheSession().clipboard = stack.back();
    stack.pop_back();
    return 0;
}

}  // namespace

void ServeClipboard(HostCallTable& calls) {
    calls.ClearSelection = ClearSelection;
    calls.CopySelection = CopySelection;
    calls.CutSelection = CutSelection;
    calls.Paste = Paste;
    calls.PushClipboard = PushClipboard;
    calls.PopClipboard = PopClipboard;
}

}  // namespace framemaker
