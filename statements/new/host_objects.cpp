// New for what stands in documents and books, and for books themselves.
#include "base/format.h"
#include "base/status.h"
#include "host/operations/host_calls.h"
#include "host/operations/objects.h"
#include "host/symbols/numbers.h"
#include "hostkit/error_word.h"
#include "hostkit/record_copies.h"
#include "hostkit/records.h"
#include "statements/forms.h"
#include "statements/new/makers.h"
#include "statements/new/object_request.h"
#include "statements/operation_parameters.h"

namespace {

// Makes what a statement asks for. Every step answers a status; `made` stays 0 when there is
// nothing new.
class ObjectMaker {
  public:
    ObjectMaker(THRSTR* run, ZymCommand* command, ObjectRequest& asked)
        : run_(run), command_(command), asked_(asked), document_(asked.document) {}

    int32_t Make();
    HostId made = 0;

  private:
    int32_t MakeNamed(const char* nameOption);
    int32_t MakeBookComponent();
    int32_t MakeParagraph();
    int32_t MakeGraphic();
    int32_t MakeAnchored();
    int32_t MakeElement();
    int32_t MakeFormatRule();
    int32_t AddRows();
    int32_t AddColumns();

    // Clears the host's error word before the call, since a value left by an earlier call would
    // otherwise be read as this call's failure. The call's result goes to made even when an error
    // is returned, so callers that go on must check both.
    template <class Call, class... Arguments>
    int32_t Create(Call call, const Arguments&... arguments) {
        HostSetError(0);
        made = call(arguments...);
        return HostError();
    }
    int32_t Missing(const char* option) {
        return ReportCommandParmError(run_, command_, nullptr, option);
    }
    // Adds the explanation to the run first and then reports the failed operation; the status of
    // that report is what the statement returns.
    int32_t ReportHostFailure(const std::string& what, const char* operation, int32_t error) {
        run_->AddRunError(Status::MissingRequiredParameter, what.c_str(), command_);
        return ReportRunError(run_, command_, operation, error);
    }
    // Answers 0 both for an absent or empty name and for one that the document lacks, but warns
    // only in the second case. The callers decide what 0 means: MakeParagraph and MakeAnchored go
    // on without the format or marker type, while MakeElement refuses.
    HostId FindNamed(HostObjectType type, const HeapText& name) const {
        if (!name || !*name) return 0;
        const HostId found = ConvGetNamedObject(document_, type, name.get());
        if (!found) run_->Warn(FormatText("The document has no %s", name.get()));
        return found;
    }
    HostTextLocation SelectionStart() const {
        return HostGetTextRange(document_, document_, PropertyCode::TextSelection).begin;
    }

    THRSTR* run_;
    ZymCommand* command_;
    ObjectRequest& asked_;
    // Copied from the request when the maker is constructed. FindHome must therefore have filled
    // in the document before that; a later change to the request wouldn't be seen here.
    const HostId document_;
};

// Chooses the way of making by type. Rows and columns are added without setting made, so for them
// a successful status comes with a made of 0.
int32_t ObjectMaker::Make() {
    switch (asked_.type) {
        case ObjectType::Book:
            return MakeNamed("File");
        case ObjectType::BookComponent:
            return MakeBookComponent();
        case ObjectType::BodyPage:
            return Create(HostNewSeriesObject, document_, asked_.type, asked_.previous);
        case ObjectType::Pgf:
            return MakeParagraph();
        case ObjectType::UFrame:
        case ObjectType::Group:
        case ObjectType::Arc:
        case ObjectType::Rectangle:
        case ObjectType::Ellipse:
        case ObjectType::RoundRect:
        case ObjectType::Polyline:
        case ObjectType::Polygon:
        case ObjectType::Line:
        case ObjectType::TextLine:
        case ObjectType::TextFrame:
        case ObjectType::Inset:
        case ObjectType::Math:
        case ObjectType::MathML:
        case ObjectType::Flow:
            return MakeGraphic();
        case ObjectType::AFrame:
        case ObjectType::Marker:
        case ObjectType::Fn:
        case ObjectType::TiApiClient:
        case ObjectType::XRef:
        case ObjectType::Var:
        case ObjectType::Tbl:
        case ObjectType::InlineComponent:
            return MakeAnchored();
        case ObjectType::Row:
            return AddRows();
        case ObjectType::Cell:
            return AddColumns();
        case ObjectType::Element:
            return MakeElement();
        case ObjectType::FmtChangeList:
            // A change list with a name is made by that name in the document. One without a name
            // falls through and is made inside a parent object, as rules and clauses are.
            if (asked_.name && *asked_.name) return MakeNamed("Name");
            [[fallthrough]];
        case ObjectType::FmtRule:
        case ObjectType::FmtRuleClause:
            return MakeFormatRule();
        default:
            return MakeNamed("Name");
    }
}

// Only an absent name is refused here; an empty one is passed on to the host. The parameter is the
// option's word for the error report, since a book's name comes from File and others from Name.
int32_t ObjectMaker::MakeNamed(const char* nameOption) {
    if (!asked_.name) return Missing(nameOption);
    return Create(ConvNewNamedObject, document_, asked_.type, asked_.name.get());
}

int32_t ObjectMaker::MakeBookComponent() {
    constexpr char operation[] = "Add BookComponent Failure";
    const HostId book = asked_.book;
    // Without a name the component is made as a series object after asked_.previous. Resetting
    // used leaves the name option to ApplyPropertyOptions, which NewHostObject calls once the
    // component exists.
    if (!asked_.name || !*asked_.name) {
        if (asked_.nameOption) asked_.nameOption->used = 0;  // becomes a property
        const int32_t error = Create(HostNewSeriesObject, book, asked_.type, asked_.previous);
        return error ? ReportHostFailure("Error attempting to add New BookComponent", operation,
                                         error)
                     : 0;
    }
    // A given element location wins; otherwise the component goes to the start of the book's
    // element selection.
    const HostElementLocation place =
        asked_.elementLocation
            ? *asked_.elementLocation
            : HostGetElementRange(book, book, PropertyCode::ElementSelection).begin;
    // A negative component type is passed as 0, so -1 becomes 0 while 2 stays 2.
    const int32_t error = Create(ConvNewBookComponent, book, asked_.name.get(), place,
                                 std::max(asked_.bookComponentType, 0));
    return error ? ReportHostFailure(
                       FormatText("Error attempting to add BookComponent-%s", asked_.name.get()),
                       operation, error)
                 : 0;
}

int32_t ObjectMaker::MakeParagraph() {
    // An unknown format name only warns: the paragraph is still made, and the copying of
    // properties below is skipped.
    const HostId format = FindNamed(ObjectType::PgfFmt, asked_.paragraphFormat);
    const HostId previous = asked_.previous ? asked_.previous : DefaultPgfFlow(document_);
    int32_t status = Create(HostNewSeriesObject, document_, asked_.type, previous);
    if (status || !made) return status;

    if (format) {
        OwnedRecord<HostPropValList> properties(HostGetProps(document_, format));
        HostSetProps(document_, made, properties.record);
        status = HostError();
    }
    // A failed copy of the format doesn't stop the text from being added. Its status is kept and
    // returned at the end, unless adding the text fails, which is reported and returned at once.
    if (!asked_.text) return status;
    // Cleared again so that an error left from setting the format isn't taken for a failure to add
    // the text.
    HostSetError(0);
    const HostTextLocation end = ConvAddText(document_, {made, 0}, asked_.text.get());
    if (int32_t error = HostError())
        return ReportHostFailure(
            FormatText("Error while attempting to add text-%s", asked_.text.get()),
            "Add Text Failure", error);
    // The variable is set only when there was text to add and the host took it. Without text the
    // method has already returned, and the variable keeps its value.
    if (!asked_.textEndVar) return status;
    const int32_t assigned = SetVarAsTextLoc(run_, asked_.textEndVar, {document_, end});
    return status ? status : assigned;
}

int32_t ObjectMaker::MakeGraphic() {
    if (!asked_.parent) return Missing("ParentObject");
    // A flow comes with its first text frame.
    const HostObjectType type =
        asked_.type == ObjectType::Flow ? ObjectType::TextFrame : asked_.type;
    return Create(HostNewGraphicObject, document_, type, asked_.parent);
}

// Without a place in the text nothing is made. That is no error, unless an option should name one:
// what a search without success leaves doesn't mean the user's selection.
int32_t ObjectMaker::MakeAnchored() {
    const bool isFormatted = asked_.type == ObjectType::XRef || asked_.type == ObjectType::Var;
    // Only an absent format is refused; an empty one counts as given.
    if (isFormatted && !asked_.format) return Missing("Format String");
    const HostId markerType = FindNamed(ObjectType::MarkerType, asked_.markerType);
    const HostTextLocation place = asked_.textLocation ? *asked_.textLocation : SelectionStart();
    if (!place.object) {
        if (asked_.textLocation) return Status::MissingObject;
        run_->Warn("There is no cursor in the document, so nothing is made");
        return 0;
    }

    // Tables may come without a format, so a null pointer is replaced by an empty string before
    // the host calls.
    const char* format = asked_.format ? asked_.format.get() : "";
    if (isFormatted)
        return Create(ConvNewAnchoredFormattedObject, document_, asked_.type, format, place);
    if (asked_.type == ObjectType::Tbl)
        return Create(ConvNewTable, document_, format, asked_.columns, asked_.bodyRows,
                      asked_.headingRows, asked_.footingRows, place);
    if (asked_.type == ObjectType::InlineComponent)
        return Create(ConvNewInlineComponent, document_, asked_.inlineComponentType,
                      asked_.paragraphFormats.record, asked_.hyperlinks != 0, place);
    const int32_t status = Create(HostNewAnchoredObject, document_, asked_.type, place);
    // The marker type can be set only once the marker exists. When the name was left out or wasn't
    // found, markerType is 0 and the marker keeps the type that the host gave it.
    if (status || !made || !markerType || asked_.type != ObjectType::Marker) return status;
    return HostSetId(document_, made, PropertyCode::MarkerTypeId, markerType);
}

int32_t ObjectMaker::MakeElement() {
    const auto [home, given] = asked_.elementDef;
    // An id of a definition means something only within its own document, so one from another
    // document is refused. The test is skipped when a name is given, because the name is looked up
    // in document_ and wins over the id.
    if (!asked_.elementDefName && home && home != document_) return Status::InvalidObject;
    const HostId definition =
        asked_.elementDefName ? FindNamed(ObjectType::ElementDef, asked_.elementDefName) : given;
    if (!definition) return Missing("ElementDef");
    HostTextLocation place = asked_.textLocation.value_or(HostTextLocation{});
    int32_t status = 0;
    // The place is chosen in this order: a text location with an object, then an element location,
    // then the start of the selection. The first and last share one host call, while a place in
    // the element hierarchy needs another.
    if (!place.object && asked_.elementLocation) {
        status = Create(HostNewElementInHierarchy, document_, definition, *asked_.elementLocation);
    } else {
        if (!place.object) place = SelectionStart();
        status = Create(HostNewElement, document_, definition, place);
    }
    if (status || !made) return status;
    return HostSetId(document_, made, PropertyCode::ElementDef, definition);
}

// A change list, rule or clause inside another object.
int32_t ObjectMaker::MakeFormatRule() {
    if (!asked_.parent) return Missing("ParentObject");
    // The property says which list of the parent gets the new object. A rule under a clause goes
    // to SubFmtRule, and a rule under something else goes to TextFmtRules. ruleList overrides
    // both, but is read only for rules; change lists and clauses have one property each.
    HostProperty list = PropertyCode::FmtChangeList;
    if (asked_.type == ObjectType::FmtRuleClause) {
        list = PropertyCode::FmtRuleClauses;
    } else if (asked_.type == ObjectType::FmtRule) {
        const bool inClause = HostTypeOf(asked_.parent) == ObjectType::FmtRuleClause;
        list = inClause ? PropertyCode::SubFmtRule : PropertyCode::TextFmtRules;
        if (asked_.ruleList) list = asked_.ruleList;
    }
    return Create(HostNewSubObject, document_, asked_.parent, list);
}

int32_t ObjectMaker::AddRows() {
    if (!asked_.table) return Missing("Table");
    // A reference row must belong to the given table, because HostAddRows is told only the row and
    // would add to whatever table holds it.
    if (asked_.row && !IsRowOfTable(document_, asked_.row, asked_.table))
        return Status::InvalidObject;
    // A count of zero or less adds nothing and succeeds. Without a reference row the table's first
    // row stands in, since the host needs some row to find the table.
    const auto add = [&](int32_t count, int32_t place, HostId row) {
        if (count <= 0) return 0;
        if (!row) row = HostGetId(document_, asked_.table, PropertyCode::FirstRowInTbl);
        return row ? HostAddRows(document_, row, place, count) : Status::MissingObject;
    };
    // The three kinds are added in turn until one fails; rows added before that stay. With 1
    // heading row, 2 body rows and no reference row, the first call adds a heading row and the
    // second adds two rows to the body. With a reference row, the body rows go in the given
    // direction from it instead.
    int32_t status = add(asked_.headingRows, HostConstant::Heading, 0);
    if (!status)
        status =
            add(asked_.bodyRows, asked_.row ? asked_.direction : HostConstant::Body, asked_.row);
    if (!status) status = add(asked_.footingRows, HostConstant::Footing, 0);
    return status;
}

int32_t ObjectMaker::AddColumns() {
    if (!asked_.table) return Missing("Table");
    if (asked_.columns <= 0) return 0;
    return HostAddColumns(document_, asked_.table, asked_.startColumn, asked_.direction,
                          asked_.columns);
}

// Fills in the book or document that the options leave out.
int32_t FindHome(ObjectRequest& asked) {
    if (asked.type == ObjectType::Book) return 0;
    if (asked.type == ObjectType::BookComponent) {
        // A place in a book says which one.
        if (!asked.book && HostTypeOf(asked.document) == ObjectType::Book)
            asked.book = asked.document;
        if (!asked.book) asked.book = HostGetId(0, 0, PropertyCode::ActiveBook);
        if (!asked.book) return HostErrors::BadDocId;
        return JoinDocument(&asked.book, asked.documentOfObjects);
    }
    if (!asked.document) asked.document = HostGetId(0, 0, PropertyCode::ActiveDoc);
    return asked.document ? 0 : HostErrors::BadDocId;
}

}  // namespace

// Reads the options, finds the home and makes the object, then assigns the variable and applies
// the remaining options as properties. Failures before the making return at once. After it the
// later steps still run, because an object may exist even though a step such as setting its format
// failed.
int32_t NewHostObject(THRSTR* run, ZymCommand* command, int32_t type) {
    ObjectRequest asked(static_cast<HostObjectType>(type));
    if (int32_t status = asked.Read(run, command)) return status;
    if (int32_t status = FindHome(asked)) return status;

    ObjectMaker maker(run, command, asked);
    int32_t status = maker.Make();

    // The home is the document or book in which the new id holds: for a new book the book itself,
    // and for a component its book.
    HostId home = asked.document;
    if (type == ObjectType::Book) home = maker.made;
    if (type == ObjectType::BookComponent) home = asked.book;
    // The variable is set even when nothing was made; it then holds an id of 0 instead of its
    // earlier value.
    if (asked.newVar) KeepFirstFailure(status, SetVarAsId(run, asked.newVar, {home, maker.made}));
    if (maker.made) KeepFirstFailure(status, ApplyPropertyOptions(run, command, home, maker.made));
    if (maker.made && type == ObjectType::Flow) {  // what was made is its text frame
        // The options are applied to the frame first and then to its flow, because a property in
        // the statement may belong to either of them.
        const HostId flow = HostGetId(home, maker.made, PropertyCode::Flow);
        KeepFirstFailure(status, ApplyPropertyOptions(run, command, home, flow));
    }
    return status;
}

HostId DefaultPgfFlow(HostId document) {
    if (HostId flow = HostGetId(document, document, PropertyCode::MainFlowInDoc)) return flow;
    HostId flow = HostGetId(document, document, PropertyCode::FirstFlowInDoc);
    // Looks only at the first text frame of each flow. The break leaves flow at the one found;
    // running off the end leaves it 0, which is the answer for "none".
    while (flow) {
        const HostId frame = HostGetId(document, flow, PropertyCode::FirstTextFrameInFlow);
        if (frame && FramePageKind(document, frame) == ObjectType::BodyPage) break;
        flow = HostGetId(document, flow, PropertyCode::NextFlowInDoc);
    }
    return flow;
}

HostObjectType FramePageKind(HostId document, HostId frame) {
    // The starting value only gets the loop going: it has to lie outside the range from BodyPage
    // to HiddenPage. It is also the answer when the frame has no parent at all.
    HostObjectType kind = ObjectType::TextFrame;
    while (kind < ObjectType::BodyPage || kind > ObjectType::HiddenPage) {
        HostId parent = HostGetId(document, frame, PropertyCode::FrameParent);
        // A frame directly on a page has no parent frame, so its page is asked for next. A text
        // frame inside a page's frame takes two rounds: the first finds the outer frame, the
        // second finds no FrameParent and gets the page, whose type ends the loop.
        if (!parent) parent = HostGetId(document, frame, PropertyCode::PageFramePage);
        if (!parent) break;
        kind = HostTypeOf(parent);
        frame = parent;
    }
    return kind;
}
