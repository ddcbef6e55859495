/*
 * Serves the host's calls that update cross-references, text insets, variables and paragraph
 * numbering. The functions put into the call table check the ids that clients give, report errors
 * and mark the document modified, while the Refresh functions below them do the work for documents
 * already known to exist. XRefUpdate walks a document's references and keeps the source documents
 * it meets until the run is over; an inset is read from its file before its old text goes. Reading
 * files and asking clients can change what is open, so objects are looked up again by id after
 * such steps.
 */
#include "standin/framemaker/files/updating.h"

#include <algorithm>
#include <map>
#include <memory>

#include "standin/framemaker/documents/editing.h"
#include "standin/framemaker/documents/fields.h"
#include "standin/framemaker/documents/numbering.h"
#include "standin/framemaker/documents/text_insets.h"
#include "standin/framemaker/documents/xref_sources.h"
#include "standin/framemaker/files/disk.h"
#include "standin/framemaker/files/files.h"
#include "standin/framemaker/files/opening.h"
#include "standin/framemaker/files/text_of_file.h"
#include "standin/framemaker/notifications.h"
#include "standin/framemaker/objects/open_files.h"
#include "standin/framemaker/objects/properties.h"
#include "standin/framemaker/session.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

// The next object is found from the id of the current one after the visit, so `visit` must leave
// that object in place. `type` must be one whose objects are Anchored, since the cast doesn't
// check it.
template <class Visit>
void ForEach(const Contents& contents, HostObjectType type, Visit visit) {
    for (Object* object = contents.First(type); object; object = contents.Next(object->id))
        visit(static_cast<Anchored&>(*object));
}

// ---- Cross-references ----

// A document that cross-references lead to, open for as long as it is needed.
struct SourceDocument {
    // Document 0 stands for a source that was looked for and could not be opened: `contents` and
    // `sources` are then null. Only a document that was opened for this run is handed to `open`;
    // one that was open before is just read.
    SourceDocument(HostId document, bool isOurs)
        : open(isOurs ? document : 0),
          contents(document ? FindContents(document) : nullptr),
          sources(contents ? std::make_unique<XRefSources>(*contents) : nullptr) {}

    // Declared first and so destroyed last: `sources` works on the contents of the document that
    // this holds.
    UnfinishedFile open;
    const Contents* contents;
    std::unique_ptr<XRefSources> sources;
};

class XRefUpdate {
  public:
    // A scope that names no place means every place: 0 becomes 7 and LockedToo alone becomes 15,
    // while 3 stays 3.
    XRefUpdate(Contents& contents, uint32_t scope)
        : contents_(contents), scope_(scope & Everywhere ? scope : scope | Everywhere) {}

    // Three things can happen to a reference. When its source is out of scope it is left alone and
    // doesn't count as unresolved. When the source was opened and the paragraph is there, it is
    // refreshed from that. Otherwise RefreshXRef gets a null paragraph, with the document's own
    // contents if there are no others, and the run ends in SomeUnresolved.
    int32_t Run() {
        ForEach(contents_, ObjectType::XRef, [this](Anchored& xref) {
            if (xref.Int(Locked) && !(scope_ & LockedToo)) return;
            const std::string file = xref.Text(XRefFile);
            const SourceDocument* source =
                Find(file.empty() ? "" : FullName(file, contents_.file.Text(Name)));
            if (!source) return;
            const Paragraph* paragraph = source->sources ? source->sources->Find(xref) : nullptr;
            RefreshXRef(contents_, xref, source->contents ? *source->contents : contents_,
                        paragraph);
            hasUnresolved_ = hasUnresolved_ || !paragraph;
        });
        return hasUnresolved_ ? HostErrors::SomeUnresolved : 0;
    }

  private:
    // Null when it is out of the scope.
    const SourceDocument* Find(const std::string& file) {
        auto known = sources_.find(file);
        if (known != sources_.end()) return known->second.get();
        // The entry is made before the scope is looked at. A file out of scope so stays in the map
        // as null, and the next reference to it gets the same answer at once; a closed file is
        // read at most one time in a run, however many references lead to it.
        std::unique_ptr<SourceDocument>& source = sources_[file];
        if (file.empty()) {
            if (scope_ & InThisDocument)
                source = std::make_unique<SourceDocument>(contents_.file.id, false);
        } else if (const HostId open = FindOpenFile(file)) {
            if (scope_ & InOpenDocuments) source = std::make_unique<SourceDocument>(open, false);
        } else if (scope_ & InClosedDocuments) {
            // A file that can't be read still gets a SourceDocument, on document 0. Null would
            // mean out of scope, and its references would be passed over instead of counted as
            // unresolved.
            const auto bytes = ReadWhole(file);
            source = std::make_unique<SourceDocument>(
                bytes ? DocumentFromFile(file, *bytes, "") : 0, true);
        }
        return source.get();
    }

    Contents& contents_;
    const uint32_t scope_;
    bool hasUnresolved_ = false;
    std::map<std::string, std::unique_ptr<SourceDocument>> sources_;  // by file
};

int32_t UpdateXRefs(HostId document, uint32_t flags) {
    if (!FindContents(document)) return TheSession().error;
    // A copy, as it is needed again after the client has been asked and the references have been
    // refreshed.
    const std::string name = SessionObjects().Find(document)->Text(Name);
    switch (AskClient(Notification::NotePreUpdateXRefs, document, name)) {
        case Verdict::Cancelled:
            return HostErrors::CanceledByClient;
        case Verdict::Skip:
            return 0;
        case Verdict::GoOn:
            break;
    }
    // The client may have closed the document while it was asked, and RefreshXRefsIn needs one
    // that exists.
    if (!FindContents(document)) return TheSession().error;
    const int32_t error = RefreshXRefsIn(document, flags);
    // Unresolved references don't stop this: the others have been refreshed, so the document is
    // marked and the client told before the error is returned.
    MarkModified(document);
    TellClient(Notification::NotePostUpdateXRefs, document, name);
    return error ? Fail(error) : 0;
}

// Updates one reference from a source document that the caller has open. Neither its lock nor the
// client is asked, unlike in UpdateXRefs. When no paragraph is found the reference is refreshed
// with null all the same, and the document marked, before UnresolvedXRef is reported.
int32_t UpdateXRef(HostId document, HostId sourceDocument, HostId id) {
    Object* xref = FindObject(document, id, ObjectType::XRef);
    const Contents* source = xref ? FindContents(sourceDocument) : nullptr;
    if (!source) return TheSession().error;
    const Paragraph* paragraph = FindXRefSource(*source, *xref);
    RefreshXRef(*FindContents(document), static_cast<Anchored&>(*xref), *source, paragraph);
    MarkModified(document);
    return paragraph ? 0 : Fail(HostErrors::UnresolvedXRef);
}

// ---- Text insets ----

constexpr HostObjectType insetTypes[] = {ObjectType::TiFlow, ObjectType::TiText,
                                         ObjectType::TiTextTable};

// 0, or why it keeps its text.
int32_t Refresh(Contents& contents, Anchored& inset) {
    const std::string file = FullName(inset.Text(TiFile), contents.file.Text(Name));
    const auto bytes = ReadWhole(file);
    // Set both ways and before the return: a missing file leaves the mark behind, and the next
    // update that finds the file takes it away.
    inset.Set(TiIsUnresolved, Value::Integer(!bytes));
    if (!bytes) return HostErrors::MissingFile;
    const bool isFlow = inset.Type() == ObjectType::TiFlow;
    // Only a flow inset that doesn't take the main flow names one; for the others the name stays
    // empty.
    const bool isMainFlow = !isFlow || inset.Int(TiMainFlow);
    // The new text is read and its error checked before the old is deleted, so that a file that
    // can't be used leaves the inset as it was.
    const TextOfFile text({file, isMainFlow ? "" : inset.Text(TiFlowName), ""}, *bytes);
    if (text.Error()) return text.Error();
    // A copy, since deleting and inserting below can change the selection.
    const HostTextRange selected = contents.selection.text;
    const HostId document = contents.file.id;
    const LocksOff update;
    if (int32_t error = Services().DeleteTextInsetContents(document, inset.id)) return error;
    HostTextLocation location = LocationOf(inset);
    // The text goes in one place behind the inset's own: an inset at offset 10 gets its text from
    // 11 on.
    ++location.offset;
    text.PutInto(contents, location);
    // The user's cursor stays where it was, if that is still there.
    Place begin, end;
    // A selection that is gone is no failure of the update, so an error word that FindRange may
    // set is put back.
    const int32_t errorBefore = TheSession().error;
    if (FindRange(contents, selected, begin, end) == 0) contents.selection.text = selected;
    TheSession().error = errorBefore;
    return 0;
}

int32_t UpdateTextInset(HostId document, HostId id) {
    Contents* contents = FindContents(document);
    if (!contents) return TheSession().error;
    // Id 0 asks for every inset of the types in insetTypes.
    if (!id) {
        const int32_t error = RefreshTextInsets(document);
        return error ? Fail(error) : 0;
    }
    Object* inset = FindObject(document, id);
    if (!inset) return TheSession().error;
    if (inset->Type() == ObjectType::TiApiClient) return 0;  // its client brings the text
    // Refresh takes an Anchored, so an object of another type must be turned away before the cast.
    if (!std::ranges::count(insetTypes, inset->Type())) return Fail(HostErrors::BadObjId);
    const int32_t error = Refresh(*contents, static_cast<Anchored&>(*inset));
    if (error) return Fail(error);
    MarkModified(document);
    return 0;
}

// ---- Others ----

int32_t UpdateVariables(HostId document) {
    if (!FindContents(document)) return TheSession().error;
    RefreshVariables(document);
    MarkModified(document);
    return 0;
}

// Its paragraphs no longer go on from another file of a book.
int32_t RestartParagraphNumbering(HostId document) {
    Contents* contents = FindContents(document);
    if (!contents) return TheSession().error;
    // The numbers carried over and the property that says how to number change together, before
    // NumbersHaveChanged is told.
    contents->firstNumbers.clear();
    contents->file.Set(PgfNumComputeMethod, Value::Integer(HostConstant::NUMRESTART));
    NumbersHaveChanged();
    MarkModified(document);
    return 0;
}

}  // namespace

// The document must exist, as its contents are used unchecked; UpdateXRefs makes sure of that
// first.
int32_t RefreshXRefsIn(HostId document, uint32_t scope) {
    return XRefUpdate(*FindContents(document), scope).Run();
}

void RefreshFromFile(HostId document, HostId id) {
    const Contents& before = *FindContents(document);
    const Object& reference = *before.Find(id);
    if (reference.Text(XRefSrcText).empty()) return;  // it is told where to lead
    const std::string file =
        FullName(reference.Text(XRefFile), before.file.Text(PropertyCode::Name));
    // Kept and put back at the end: a source that can't be read shows in the reference alone and
    // not in the caller's error word.
    const int32_t error = TheSession().error;
    const auto bytes = ReadWhole(file);
    const UnfinishedFile source(bytes ? DocumentFromFile(file, *bytes, "") : 0);
    // Clients may take part when XML is read.
    Contents* contents = FindContents(document);
    // `before` and `reference` may be gone by now, so both the document and the reference are
    // looked up anew and may be missing. Without a readable source the reference is refreshed
    // against its own document, with no paragraph.
    Object* xref = contents ? contents->Find(id) : nullptr;
    const Contents* read = source.Id() ? FindContents(source.Id()) : nullptr;
    if (xref)
        RefreshXRef(*contents, static_cast<Anchored&>(*xref), read ? *read : *contents,
                    read ? FindXRefSource(*read, *xref) : nullptr);
    TheSession().error = error;
}

int32_t RefreshTextInsets(HostId document) {
    // The ids are gathered before the first refresh, because a refresh deletes and adds objects
    // and would upset a walk that is under way. An inset inside another may be gone when its turn
    // comes.
    std::vector<HostId> insets;
    for (HostObjectType type : insetTypes)
        ForEach(*FindContents(document), type,
                [&](const Anchored& inset) { insets.push_back(inset.id); });
    int32_t firstError = 0;
    for (HostId id : insets) {
        Contents* contents = FindContents(document);
        Object* inset = contents ? contents->Find(id) : nullptr;
        if (!inset) continue;  // it was in another one
        const int32_t error = Refresh(*contents, static_cast<Anchored&>(*inset));
        // A failure doesn't stop the rest: when the second and fourth of five fail, the other
        // three are updated and the second's error is returned.
        if (!firstError) firstError = error;
    }
    // Also after failures, since a missing file has still changed TiIsUnresolved.
    if (!insets.empty() && SessionObjects().Find(document)) MarkModified(document);
    return firstError;
}

void RefreshVariables(HostId document) {
    Contents& contents = *FindContents(document);
    ForEach(contents, ObjectType::Var,
            [&](Anchored& variable) { RefreshField(contents, variable); });
}

void ServeUpdating(HostCallTable& calls) {
    calls.UpdateXRefs = UpdateXRefs;
    calls.UpdateXRef = UpdateXRef;
    calls.UpdateTextInset = UpdateTextInset;
    calls.UpdateVariables = UpdateVariables;
    calls.RestartParagraphNumbering = RestartParagraphNumbering;
}

}  // namespace framemaker
