// eUtl: what it asks FrameMaker.
#include <optional>

#include "host/operations/host_calls.h"
#include "host/operations/objects.h"
#include "host/symbols/numbers.h"
#include "host/symbols/symbols.h"
#include "hostkit/error_word.h"
#include "hostkit/record_copies.h"
#include "hostkit/records.h"
#include "objects/services/given.h"
#include "objects/services/utility_object.h"
#include "values/documents.h"
#include "values/engine_services.h"

namespace {

class HostGiven : public Given {
  public:
    using Given::Given;
    IdValue Id(size_t index) {
        if (!IsGiven(index)) return {};
        const Result id = ConvertGiven(run, DataType::Id, arguments[index].value);
        if (!id) status = id.Status();
        return id ? id->AsId() : IdValue{};
    }
    // Null counts as not given, an object that isn't there doesn't.
    bool IsGiven(size_t index) const {
        return Has(index) || (index < Count() && arguments[index].value.NamesNothing());
    }
    // An object of that type: -2407 when there is none, -2511 for another type.
    IdValue Id(size_t index, HostObjectType type) {
        const IdValue id = Id(index);
        if (!status && !id.object) status = Status::MissingRequiredParameter;
        if (!status && HostTypeOf(id.object) != type) status = Status::InvalidDataType;
        return id;
    }
};

// Clears the error word before, and reads it behind.
template <class Call>
Value ErrorWordOf(Call call) {
    HostSetError(0);
    call();
    return Value(HostError());
}

Value TextValue(char* text) {
    return text ? Value::FromHeapText(text) : Value("");
}

// ---- Places: what isn't given is the user's own ----

struct Places {
    Places(THRSTR* run, Arguments arguments) : given(run, arguments) {
        const auto isNull = [&](size_t index) {
            return index < given.Count() && !given.IsGiven(index);
        };
        document = isNull(0) ? HostGetId(0, 0, PropertyCode::ActiveDoc) : given.Id(0).document;
        object =
            isNull(1) && document
                ? HostGetTextRange(document, document, PropertyCode::TextSelection).begin.object
                : Object(1);
        offset = given.Integer(2);
    }
    HostId Object(size_t index) {
        const IdValue id = given.Id(index);
        KeepFirstFailure(given.status, JoinDocument(&document, id.document));
        return id.object;
    }
    HostGiven given;
    HostId document;
    HostId object;
    int32_t offset;
};

UTILITY(TextLoc) {
    const Places places(run, arguments);
    return places.given.Answer(
        Value(TextLocValue{places.document, {places.object, places.offset}}));
}
UTILITY(TextRange) {
    Places places(run, arguments);
    const HostId end = places.given.IsGiven(3) ? places.Object(3) : places.object;
    const int32_t endOffset = places.given.Integer(4, places.offset);
    return places.given.Answer(
        Value(TextRangeValue{places.document, {{places.object, places.offset}, {end, endOffset}}}));
}

// ---- Tables ----

Result ObjectOf(HostId document, HostId object) {
    return object ? Value(IdValue{document, object}) : Value::Missing();
}

UTILITY(GetTableRow) {
    HostGiven given(run, arguments);
    const IdValue table = given.Id(0, ObjectType::Tbl);
    const int32_t index = given.Integer(1, -1);
    if (given.status) return Failure{given.status};
    if (index < 0) return Failure{Status::InvalidParameter};
    return ObjectOf(table.document, GetNthRowInTable(table.document, table.object, index));
}

// The row itself, or its number.
HostId TakeRow(HostGiven& given, IdValue table) {
    const Value& row = given.arguments[1].value;
    if (!row.Is(DataType::Id) && !row.NamesNothing()) {
        const int32_t index = given.Integer(1, 0);
        if (index < 0) KeepFirstFailure(given.status, Status::InvalidParameter);
        return given.status ? 0 : GetNthRowInTable(table.document, table.object, index);
    }
    const auto [document, object] = given.Id(1, ObjectType::Row);
    const bool isOfTable =
        document == table.document && IsRowOfTable(document, object, table.object);
    if (!isOfTable) KeepFirstFailure(given.status, Status::InvalidObject);
    return object;
}

UTILITY(GetTableCell) {
    HostGiven given(run, arguments);
    const IdValue table = given.Id(0, ObjectType::Tbl);
    const int32_t column = given.Integer(2, -1);
    HostId row = 0;
    if (!given.status && given.Count() > 1) row = TakeRow(given, table);
    if (given.status) return Failure{given.status};
    if (column < 0) return Failure{Status::InvalidParameter};
    return ObjectOf(table.document, row ? GetNthCellInRow(table.document, row, column) : 0);
}

UTILITY(GetTableColumn) {
    HostGiven given(run, arguments);
    const IdValue table = given.Id(0, ObjectType::Tbl);
    const int32_t column = given.Integer(1, -1);
    if (given.status) return Failure{given.status};
    if (column < 0) return Failure{Status::InvalidParameter};
    return ObjectOf(table.document, HostGetTableColumn(table.document, table.object, column));
}

// ---- Facets of imported graphics ----

// The facet's value in the type that is asked for, or in the first that it has; Null without one.
Value ReadFacet(IdValue inset, const char* name, std::optional<uint32_t> type) {
    const auto wants = [type](uint32_t code) { return !type || *type == code; };
    Value value;
    HostSetError(0);
    if (wants(DataType::Integer)) {
        value = Value(HostGetIntByName(inset.document, inset.object, name));
        if (HostError() == 0) return value;
    }
    HostSetError(0);
    if (wants(DataType::Metric)) {
        value = Value::Metric(HostGetMetricByName(inset.document, inset.object, name));
        if (HostError() == 0) return value;
    }
    HostSetError(0);
    if (!wants(DataType::UBytes)) return Value();
    value = Value::Adopt<DataType::UBytes>(
        GetWholeUBytesProp(inset.document, inset.object, {.name = const_cast<char*>(name)}));
    return HostError() == 0 ? value : Value();
}

// The host keeps a facet open until another one is asked for.
Result FacetOf(THRSTR* run, Arguments arguments) {
    HostGiven given(run, arguments);
    const IdValue inset = given.Id(0, ObjectType::Inset);
    const std::string name = given.Text(1);
    const std::string typeName = given.Text(2);
    if (given.status == Status::InvalidDataType) return Failure{given.status};
    if (given.status || name.empty()) return Value();
    std::optional<uint32_t> type;
    if (given.Has(2)) type = DataTypeCodeByName(typeName.c_str());
    Value value = ReadFacet(inset, name.c_str(), type);
    HostGetIntByName(inset.document, inset.object, "");
    HostSetError(0);
    return value;
}

UTILITY(GetFacet) {
    return FacetOf(run, arguments);
}
UTILITY(HasFacet) {
    const Result facet = FacetOf(run, arguments);
    return facet ? Value(int32_t{!facet->IsNull()}) : facet;
}

UTILITY(GetFacetNameList) {
    HostGiven given(run, arguments);
    const IdValue inset = given.Id(0, ObjectType::Inset);
    if (given.status) return Failure{given.status};
    HostPropValList list = ConvGetProps(inset.document, inset.object);
    std::vector<std::string> names;
    for (uint32_t i = 0; i < list.count; ++i)
        if (list.items[i].identifier.name) names.emplace_back(list.items[i].identifier.name);
    FreeRecord(list);
    return names.empty() ? Value() : StringsValue(names);
}

// ---- Documents and what is in them ----

UTILITY(UpdateXRef) {
    HostGiven given(run, arguments);
    const IdValue document = given.Id(0, ObjectType::Doc), source = given.Id(1, ObjectType::Doc),
                  reference = given.Id(2, ObjectType::XRef);
    if (given.status) return Failure{given.status};
    return ErrorWordOf([&] { HostUpdateXRef(source.object, document.object, reference.object); });
}

UTILITY(MoveComponent) {
    HostGiven given(run, arguments);
    const IdValue book = given.Id(0, ObjectType::Book),
                  component = given.Id(1, ObjectType::BookComponent);
    const int32_t count = given.Integer(2, 1);
    if (given.status) return Failure{given.status};
    if (component.document != book.object) return Failure{Status::InvalidObject};
    return ErrorWordOf([&] { HostMoveComponent(book.object, component.object, count); });
}

// A document, or an object in one; a second argument can name the object, too.
struct DocumentOrObject {
    DocumentOrObject(THRSTR* run, Arguments arguments) {
        HostGiven given(run, arguments);
        const IdValue first = given.Id(0);
        const bool isDocument = HostTypeOf(first.object) == ObjectType::Doc;
        document = isDocument ? first.object : first.document;
        const IdValue second = given.Id(1);
        object = given.Has(1) ? second.object : isDocument ? 0 : first.object;
        status = given.status ? given.status : JoinDocument(&document, second.document);
        if (!status && !document) status = Status::MissingRequiredParameter;
    }
    HostId document = 0;
    HostId object = 0;
    int32_t status;
};

template <auto Entry>
UTILITY(OnObject) {
    const DocumentOrObject place(run, arguments);
    if (place.status) return Failure{place.status};
    if (!place.object) return Value();
    return Value(HostCallFunction<Entry>()(place.document, place.object));
}
template <auto Entry, bool HasAnswer = true>
UTILITY(OnDocument) {
    const DocumentOrObject place(run, arguments);
    if (place.status) return Failure{place.status};
    const int32_t status = HostCallFunction<Entry>()(place.document);
    return HasAnswer ? Value(status) : Value();
}

UTILITY(UpdateMenus) {
    HostRefreshMenus();
    return Value();
}

UTILITY(MakeBook) {
    const HostId book = HostNewBook();
    return book ? Value(IdValue{book, book}) : Value();
}

UTILITY(DeleteUnusedFormats) {
    HostGiven given(run, arguments);
    const HostId document = given.Id(0).object;
    const std::string type = given.Text(1);
    if (given.status) return Failure{given.status};
    if (!document || !given.Has(1)) return Failure{Status::MissingRequiredParameter};
    uint32_t isKnown = 0;
    const int32_t code = ObjectTypeCodeByName(type.c_str(), &isKnown);
    if (isKnown) HostDeleteUnusedFormats(document, code);
    return Value();
}

UTILITY(ApplyFitToFrame) {
    HostGiven given(run, arguments);
    if (!given.Has(0)) return Value();
    const IdValue inset = given.Id(0, ObjectType::Inset);
    const int32_t mode = given.Integer(1);
    if (given.status) return Failure{given.status};
    HostSetError(0);
    const int32_t status = HostFitToFrame(inset.document, inset.object, mode);
    return HostError() == 0 ? Value(status) : Value();
}

// ---- Conditional text ----

// A document and the texts that a method must have.
struct Expression {
    Expression(THRSTR* run, Arguments arguments, size_t texts) {
        HostGiven given(run, arguments);
        document = given.Id(0, ObjectType::Doc).object;
        name = given.Text(1);
        text = given.Text(2);
        status = given.status;
        for (size_t i = 1; i <= texts; ++i)
            if (!status && !given.Has(i)) status = Status::MissingRequiredParameter;
    }
    HostId document;
    std::string name;
    std::string text;
    int32_t status;
};

UTILITY(AddNewBuildExpr) {
    const Expression given(run, arguments, 2);
    if (given.status) return Failure{given.status};
    return Value(ConvAddBuildExpression(given.document, given.name.c_str(), given.text.c_str()));
}
template <auto& Call>
UTILITY(OnBuildExpr) {
    const Expression given(run, arguments, 1);
    if (given.status) return Failure{given.status};
    return Value(Call(given.document, given.name.c_str()));
}
UTILITY(GetActiveBuildExpr) {
    const Expression given(run, arguments, 0);
    return given.status ? Result(Failure{given.status})
                        : TextValue(ConvGetActiveBuildExpression(given.document));
}
UTILITY(GetBuildExpr) {
    const Expression given(run, arguments, 1);
    if (given.status) return Failure{given.status};
    return TextValue(ConvGetBuildExpression(given.document, given.name.c_str()));
}
UTILITY(GetBuildExprCatalog) {
    const Expression given(run, arguments, 0);
    if (given.status) return Failure{given.status};
    HostStringList names = ConvGetBuildExpressionNames(given.document);
    if (names.count == 0) return Value("");
    return Value::Adopt<DataType::Strings>(names);
}

// These take a document or a book, and do something for one of them.
struct DocumentOrBook {
    DocumentOrBook(THRSTR* run, Arguments arguments) {
        HostGiven given(run, arguments);
        id = given.Id(0).object;
        isBook = HostTypeOf(id) == ObjectType::Book;
        status = given.status;
        if (!status && !isBook && HostTypeOf(id) != ObjectType::Doc)
            status = Status::InvalidDataType;
    }
    HostId id;
    bool isBook;
    int32_t status;
};

UTILITY(ReevaluateConditions) {
    const DocumentOrBook given(run, arguments);
    if (given.status) return Failure{given.status};
    return given.isBook ? Value() : ErrorWordOf([&] { HostReevaluateConditions(given.id); });
}
UTILITY(NormalizeFonts) {
    const DocumentOrBook given(run, arguments);
    if (given.status) return Failure{given.status};
    return given.isBook ? Value() : Value(HostNormalizeFonts(given.id));
}
UTILITY(GetConditionalSettings) {
    const DocumentOrBook given(run, arguments);
    if (given.status) return Failure{given.status};
    return given.isBook ? Value(0) : Value();
}
UTILITY(CheckDocumentOrBook) {
    const DocumentOrBook given(run, arguments);
    return given.status ? Result(Failure{given.status}) : Value();
}
UTILITY(GetBookConditionalBuildExpression) {
    const DocumentOrBook place(run, arguments);
    if (place.status) return Failure{place.status};
    if (arguments.size() < 2) return Failure{Status::MissingRequiredParameter};
    Given given(run, arguments);
    const std::string name = given.Text(1);
    if (!place.isBook || name.empty()) return Value();
    constexpr ConvertedCall<&HostCallTable::GetBookBuildExpression> get;
    return TextValue(get(place.id, name.c_str()));
}

// ---- Projects and workspaces ----

// Only with as many texts as the call takes.
template <auto Entry, size_t Count>
UTILITY(OnProject) {
    Given given(run, arguments);
    const std::string first = given.Text(0), second = given.Text(1);
    if (given.status || given.Has(0) != (Count > 0) || (Count > 0 && given.Has(1) != (Count > 1)))
        return Value();
    constexpr ConvertedCall<Entry> call;
    return ErrorWordOf([&] {
        if constexpr (Count == 0) call();
        if constexpr (Count == 1) call(first.c_str());
        if constexpr (Count == 2) call(first.c_str(), second.c_str());
    });
}
UTILITY(NewProject) {
    Given given(run, arguments);
    const std::string name = given.Text(0), location = given.Text(1);
    if (given.status || !given.Has(0) || !given.Has(1)) return Value();
    constexpr ConvertedCall<&HostCallTable::NewProject> call;
    return TextValue(call(name.c_str(), location.c_str()));
}
UTILITY(GetWorkspaceName) {
    if (Given(run, arguments).Has(0)) return Value();
    constexpr ConvertedCall<&HostCallTable::GetWorkspaceName> call;
    return TextValue(call());
}

// Names that the host has no operation for.
UTILITY(DoNothing) {
    return Value();
}

constexpr ObjectMethod Methods[] = {
    {"TextLoc", TextLoc},
    {"TextRange", TextRange},
    {"GetTableCell", GetTableCell},
    {"GetTblCell", GetTableCell},
    {"GetTableRow", GetTableRow},
    {"GetTblRow", GetTableRow},
    {"GetTableColumn", GetTableColumn},
    {"GetTblColumn", GetTableColumn},
    {"HasFacet", HasFacet},
    {"GetFacet", GetFacet},
    {"GetFacetNameList", GetFacetNameList},
    {"UpdateXRef", UpdateXRef},
    {"MoveComponent", MoveComponent},
    {"ApplyAttributeExpr", OnObject<&HostCallTable::ApplyAttributeExpression>},
    {"FixUpDitamapResourceManager", OnDocument<&HostCallTable::FixUpDitamap>},
    {"RepopulateDitamapResourceManager", OnDocument<&HostCallTable::RepopulateDitamap>},
    {"TrackChangesAcceptAll", OnDocument<&HostCallTable::AcceptAllChanges, false>},
    {"TrackChangesRejectAll", OnDocument<&HostCallTable::RejectAllChanges, false>},
    {"ConvertTIToText", OnObject<&HostCallTable::ConvertTextInsetToText>},
    {"ForceUpdateXrefAltText", OnObject<&HostCallTable::UpdateXRefAltText>},
    {"UpdateMenus", UpdateMenus},
    {"ProgressBar", DoNothing},
    {"NewBook", MakeBook},
    {"SearchForReferences", DoNothing},
    {"ApplyAttributeExpressionAsCondition", DoNothing},
    {"PreviewAttributeExpression", DoNothing},
    {"ApplyCondTagsToSelection", DoNothing},
    {"DeleteUnusedFmts", DeleteUnusedFormats},
    {"DeleteUnusedFormats", DeleteUnusedFormats},
    {"AddNewBuildExpr", AddNewBuildExpr},
    {"DeleteBuildExpr", OnBuildExpr<ConvDeleteBuildExpression>},
    {"SetActiveBuildExpr", OnBuildExpr<ConvSetActiveBuildExpression>},
    {"GetActiveBuildExpr", GetActiveBuildExpr},
    {"GetBuildExpr", GetBuildExpr},
    {"GetBuildExprCatalog", GetBuildExprCatalog},
    {"ReevaluateConditions", ReevaluateConditions},
    {"GetConditionalSettings", GetConditionalSettings},
    {"ApplyConditionalSettings", CheckDocumentOrBook},
    {"ManageConditionalExpressions", CheckDocumentOrBook},
    {"GetBookConditionalBuildExpression", GetBookConditionalBuildExpression},
    {"NormalizeFonts", NormalizeFonts},
    {"NewProject", NewProject},
    {"OpenProject", OnProject<&HostCallTable::OpenProject, 1>},
    {"SaveProject", OnProject<&HostCallTable::SaveProject, 0>},
    {"AddLocationToProject", OnProject<&HostCallTable::AddLocationToProject, 2>},
    {"DeleteComponentFromProject", OnProject<&HostCallTable::DeleteProjectComponent, 1>},
    {"EditComponentOfProject", OnProject<&HostCallTable::EditProjectComponent, 1>},
    {"ExploreComponentofProject", OnProject<&HostCallTable::ExploreProjectComponent, 1>},
    {"RenameComponentofProject", OnProject<&HostCallTable::RenameProjectComponent, 2>},
    {"GetWorkspaceName", GetWorkspaceName},
    {"SetCurrentWorkspace", OnProject<&HostCallTable::SetCurrentWorkspace, 1>},
    {"ApplyFitToFrame", ApplyFitToFrame},
};

}  // namespace

std::span<const ObjectMethod> HostUtilities() {
    return Methods;
}
