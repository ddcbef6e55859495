#include "corvak/data/query.h"

#include <utility>

#include "corvak/data/database.h"
#include "corvak/iface/ext_types.h"

namespace corvak {

EQuery::EQuery() : OdbcObject(ExtTypeId::Query), fields_(new EQueryFieldList(*this)) {}

EQuery::~EQuery() {
    DropStatement();
}

// ---- Members ----

static const char* const shown[] = {
    "Fields",    "CurrField", "CurrFieldNum", "CurrFieldName",     "AtEOF",
    "AtBOF",     "Select",    "TableTypes",   "Database",          "NumCols",
    "ODBCError", "QueryRun",  "CursorName",   "DefStringDataType", nullptr};

const Property EQuery::properties[] = {
    {"Select", Reads<&EQuery::select_>, Writes<&EQuery::select_>},
    {"Database|EDB", Reads<&EQuery::GetDatabase>, Writes<&EQuery::SetDatabase>},
    {"NCols|NumCols", Reads<&EQuery::GetFieldCount>},
    {"QueryRun", Reads<&EQuery::hasResult_>},
    {"OdbcError", Reads<&EQuery::odbcError_>},
    {"AtEof", Reads<&EQuery::atEnd_>},
    {"AtBof", Reads<&EQuery::atStart_>},
    {"Fields|Flds", Reads<&EQuery::GetFields>},
    {"CurrField", Reads<&EQuery::GetCurrentField>},
    {"CurrFieldNum", Reads<&EQuery::GetCurrentNumber>, Writes<&EQuery::SetCurrentNumber>},
    {"CurrFieldName", Reads<&EQuery::GetCurrentName>, Writes<&EQuery::SetCurrentName>},
    {"TableTypes", Reads<&EQuery::tableTypes_>, Writes<&EQuery::tableTypes_>},
    {"CursorName", Reads<&EQuery::GetCursorName>, Writes<&EQuery::SetCursorName>},
    {"DefStringDataType", Reads<&EQuery::GetConversion>, Writes<&EQuery::SetConversion>},
};
const Method EQuery::methods[] = {
    {"GetNext", Calls<&EQuery::Move<SQL_FETCH_NEXT>>},
    {"GetFirst", Calls<&EQuery::Move<SQL_FETCH_FIRST>>},
    {"GetLast", Calls<&EQuery::Move<SQL_FETCH_LAST>>},
    {"GetPrev", Calls<&EQuery::Move<SQL_FETCH_PRIOR>>},
    {"GetRecord", Calls<&EQuery::GetRecord>, "RecordNumber", LastDecides},
    {"RunQuery", Calls<&EQuery::RunQuery>, "Select, GetFirst", LastDecides},
    {"RunSqlTables", Calls<&EQuery::RunSqlTables>,
     "TableType|TableTypes, TableName, CatalogName, SchemaName, GetFirst", LastDecides},
    {"RunSqlColumns", Calls<&EQuery::RunSqlColumns>,
     "TableName, ColumnName, CatalogName, SchemaName, GetFirst", LastDecides},
    {"Close", Calls<&EQuery::Close>},
};
const Members EQuery::members{properties, methods, shown};

// A value that can't be had changes nothing, and nobody hears of it.
int32_t EQuery::SetProperty(std::string_view name, const Value& value) {
    const int32_t status = ExtObject::SetProperty(name, value);
    return status == Status::ReadOnly || status == Status::UnknownProperty ? status : 0;
}

int32_t EQuery::GetByIndex(const Value& index, Result& result) {
    return fields_->GetByIndex(index, result);
}

void EQuery::MarkChildren() {
    if (const EDb* database = database_.Get()) MarkHostObject(database->Handle());
    MarkHostObject(fields_->Handle());
}

int32_t EQuery::GetDatabase(Result& result) {
    return result.Set(database_.Get());
}

int32_t EQuery::SetDatabase(const Value& value) {
    EDb* database = value.Object<EDb>();
    if (!database) return Status::InvalidDataType;
    DropStatement();
    database_ = database;
    return 0;
}

int32_t EQuery::GetCurrentField(Result& result) {
    const EQueryFieldItem* field = fields_->Current();
    return field ? result.Set(field) : Status::OutOfRange;
}

std::string EQuery::GetCursorName() const {
    wchar_t name[200] = {};
    if (statement_) SQLGetCursorNameW(statement_, name, std::size(name), nullptr);
    return SystemTextFromWide(name);
}

void EQuery::SetCursorName(const std::string& name) {
    std::wstring text = SystemTextToWide(name);
    if (statement_) SQLSetCursorNameW(statement_, text.data(), SQL_NTS);
}

bool EQuery::Translates() const {
    const EDb* database = database_.Get();
    return database && database->Translates();
}

// ---- Running ----

int32_t EQuery::AllocateStatement() {
    DropStatement();
    EDb* database = database_.Get();
    if (!database) return Status::MissingObject;
    if (!SQL_SUCCEEDED(SQLAllocHandle(SQL_HANDLE_STMT, database->Connection(), &statement_))) {
        KeepError(SQL_HANDLE_DBC, database->Connection());
        return Status::RunError;
    }
    // Rows can be had in any order then. A driver that can't do that goes forwards only.
    SQLSetStmtAttr(statement_, SQL_ATTR_CURSOR_TYPE,
                   reinterpret_cast<SQLPOINTER>(SQL_CURSOR_STATIC), 0);
    database->Join(*this);
    return 0;
}

void EQuery::DropStatement() {
    fields_->Empty();
    hasResult_ = false;
    if (!statement_) return;
    SQLFreeHandle(SQL_HANDLE_STMT, std::exchange(statement_, nullptr));
    if (EDb* database = database_.Get()) database->Leave(*this);
}

void EQuery::Close() {
    fields_->Empty();
    hasResult_ = false;
    if (statement_) SQLFreeStmt(statement_, SQL_CLOSE);
}

// A statement without columns has no rows to get.
template <class Call>
int32_t EQuery::RunCall(const std::string& texts, Call call, std::optional<bool> getFirst) {
    atStart_ = false;
    atEnd_ = true;
    if (const int32_t status = AllocateStatement()) return status;
    if (!CanSend(database_.Get()->Connection(), texts)) return 0;
    if (!Succeeded(call())) {
        KeepError(SQL_HANDLE_STMT, statement_);
        return 0;
    }
    hasResult_ = true;
    SQLSMALLINT columns = 0;
    SQLNumResultCols(statement_, &columns);
    atEnd_ = columns == 0;
    fields_->Build(*this, columns);
    return columns && getFirst.value_or(true) ? Fetch(SQL_FETCH_NEXT) : 0;
}

int32_t EQuery::RunQuery(const std::optional<std::string>& select, std::optional<bool> getFirst) {
    const std::string script = select.value_or(select_);
    std::wstring text = SystemTextToWide(script);
    return RunCall(
        script, [&] { return SQLExecDirectW(statement_, text.data(), SQL_NTS); }, getFirst);
}

// A name for a catalogue call. One that isn't given matches everything.
class CatalogueName {
  public:
    explicit CatalogueName(const std::optional<std::string>& name)
        : name_(name.value_or("")), text_(SystemTextToWide(name_)), given_(name) {}
    SQLWCHAR* Text() { return given_ ? text_.data() : nullptr; }
    SQLSMALLINT Length() const { return given_ ? SQL_NTS : 0; }
    friend std::string operator+(const std::string& others, const CatalogueName& name) {
        return others + ' ' + name.name_;
    }

  private:
    const std::string name_;
    std::wstring text_;
    bool given_;
};

int32_t EQuery::RunSqlTables(const std::optional<std::string>& types,
                             const std::optional<std::string>& table,
                             const std::optional<std::string>& catalog,
                             const std::optional<std::string>& schema,
                             std::optional<bool> getFirst) {
    const bool areGiven = types && !types->empty();
    if (!areGiven && tableTypes_.empty()) tableTypes_ = "TABLE,VIEW,SYSTEM TABLE";
    CatalogueName c(catalog), s(schema), t(table), kinds(areGiven ? types : tableTypes_);
    return RunCall(
        std::string() + c + s + t + kinds,
        [&] {
            return SQLTablesW(statement_, c.Text(), c.Length(), s.Text(), s.Length(), t.Text(),
                              t.Length(), kinds.Text(), kinds.Length());
        },
        getFirst);
}

int32_t EQuery::RunSqlColumns(const std::optional<std::string>& table,
                              const std::optional<std::string>& column,
                              const std::optional<std::string>& catalog,
                              const std::optional<std::string>& schema,
                              std::optional<bool> getFirst) {
    CatalogueName c(catalog), s(schema), t(table), n(column);
    return RunCall(
        std::string() + c + s + t + n,
        [&] {
            return SQLColumnsW(statement_, c.Text(), c.Length(), s.Text(), s.Length(), t.Text(),
                               t.Length(), n.Text(), n.Length());
        },
        getFirst);
}

// ---- Walking ----

template <SQLSMALLINT orientation>
int32_t EQuery::Move(Result& result) {
    const int32_t status = Fetch(orientation);
    result.Set(status);
    return status;
}

int32_t EQuery::GetRecord(int32_t number, Result& result) {
    const int32_t status = number < 1 ? Status::OutOfRange : Fetch(SQL_FETCH_ABSOLUTE, number);
    result.Set(status);
    return status;
}

// Whatever the reason is why there is no row: a loop over the rows has to end.
int32_t EQuery::Fetch(SQLSMALLINT orientation, int32_t number) {
    atStart_ = orientation == SQL_FETCH_PRIOR;
    atEnd_ = !atStart_;
    if (!hasResult_) return Status::InvalidOperation;
    const SQLRETURN code = SQLFetchScroll(statement_, orientation, number);
    if (SQL_SUCCEEDED(code)) {
        atStart_ = atEnd_ = false;
        fields_->FetchRow(*this);
    } else if (code != SQL_NO_DATA) {
        KeepError(SQL_HANDLE_STMT, statement_);
    }
    return 0;
}

}  // namespace corvak
