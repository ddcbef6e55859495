/*
 * Takes the text out of a file's bytes once, to be put into a document later. A plain text is kept
 * as lines; for other files a document is opened and one of its flows copied into a clip. If that
 * fails, the reason is in error_, and PutInto then adds nothing.
 */
#include "standin/framemaker/files/text_of_file.h"

#include "standin/framemaker/call_families.h"
#include "standin/framemaker/clipboard/pasting.h"
#include "standin/framemaker/documents/fields.h"
#include "standin/framemaker/files/opening.h"
#include "standin/framemaker/files/plain_text.h"
#include "standin/framemaker/objects/open_files.h"
#include "standin/framemaker/session.h"

namespace framemaker {

TextOfFile::TextOfFile(const TextSource& source, std::string_view bytes)
    : isPlain_(KindOfFile(source.file, bytes) == FileKind::Text) {
    if (isPlain_) {
        lines_ = TextFromFile(bytes);
        return;
    }
    const HostId document = DocumentFromFile(source.file, bytes, source.application);
    if (!document) {
        error_ = TheSession().error;
        return;
    }
    const UnfinishedFile open(document);  // for as long as its text is copied
    Contents& contents = *FindContents(document);
    const Object* flow = source.flow.empty()
                             ? contents.Find(contents.file.Id(PropertyCode::MainFlowInDoc))
                             : contents.FindNamed(ObjectType::Flow, source.flow);
    const TextObject* text = flow ? FindTextObject(contents, flow->id) : nullptr;
    if (!text) {
        error_ = HostErrors::NoSuchFlow;
        return;
    }
    // CopySelected works on the selection, so the flow is selected from the start of its first
    // paragraph to the end of its last.
    contents.selection.text = {{text->first->id, 0}, {text->last->id, text->last->runs.Length()}};
    clip_ = CopySelected(contents, false);
}

void TextOfFile::PutInto(Contents& contents, HostTextLocation location) const {
    if (isPlain_) {
        Services().AddText(contents.file.id, location, lines_.c_str());
    } else if (clip_) {
        // Noted before pasting, so that the refresh is confined to variables that came in with the
        // clip.
        const HostId lastVariable = contents.LastId(ObjectType::Var);
        PasteText(contents, *clip_, FindPlace(contents, location));
        RefreshVariablesSince(contents, lastVariable);
    }
}

}  // namespace framemaker
