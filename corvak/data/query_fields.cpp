#include "corvak/data/query_fields.h"

#include <algorithm>
#include <charconv>
#include <memory>
#include <span>

#include "base/format.h"
#include "corvak/data/query.h"
#include "corvak/iface/ext_types.h"
#include "hostkit/encodings.h"

namespace corvak {

// ---- Conversions of text columns ----

static const char* const conversionNames[] = {"Default", "Ansi", "UIntList", "Utf8"};

void SetTextConversion(TextConversion& conversion, const std::string& name) {
    for (size_t i = 0; i < std::size(conversionNames); ++i)
        if (IsOneOf(conversionNames[i], name)) conversion = static_cast<TextConversion>(i);
}

const char* TextConversionName(TextConversion conversion) {
    return conversionNames[static_cast<size_t>(conversion)];
}

// ---- A field ----

EQueryFieldItem::EQueryFieldItem(EQueryFieldList& list, int32_t number)
    : ExtObject(ExtTypeId::QueryFieldItem, false), list_(&list), number_(number) {}

static const char* const shown[] = {"SIZE",    "COUNT",    "COLNAME",    "COLNUM",
                                    "COLSIZE", "SQLTYPE",  "SQLTYPESTR", "ConvertTo",
                                    "DECIMAL", "NULLABLE", nullptr};

const Property EQueryFieldItem::properties[] = {
    {"Size|Count", Reads<&EQueryFieldItem::GetSize>},
    {"ColName", Reads<&EQueryFieldItem::name_>},
    {"ColNum", Reads<&EQueryFieldItem::number_>},
    {"ColSize", Reads<&EQueryFieldItem::size_>},
    {"SqlType", Reads<&EQueryFieldItem::sqlType_>},
    {"SqlTypeStr", Reads<&EQueryFieldItem::GetSqlTypeName>},
    {"ConvertTo", Reads<&EQueryFieldItem::GetConversion>, Writes<&EQueryFieldItem::SetConversion>},
    {"Decimal", Reads<&EQueryFieldItem::decimals_>},
    {"Nullable", Reads<&EQueryFieldItem::nullable_>},
    {"Value", Reads<&EQueryFieldItem::value_>},
};
const Members EQueryFieldItem::members{properties, {}, shown};

struct SqlType {
    SQLSMALLINT number;
    const char* name;
    EQueryFieldItem::Form form = EQueryFieldItem::Form::Text;
};
using Form = EQueryFieldItem::Form;
static constexpr SqlType sqlTypes[] = {
    {SQL_VARCHAR, "VARCHAR"},
    {SQL_LONGVARCHAR, "LONGVARCHAR"},
    {SQL_INTEGER, "INTEGER", Form::Integer},
    {SQL_CHAR, "CHAR"},
    {SQL_NUMERIC, "NUMERIC", Form::Real},
    {SQL_DECIMAL, "DECIMAL", Form::Real},
    {SQL_SMALLINT, "SMALLINT", Form::Integer},
    {SQL_FLOAT, "FLOAT", Form::Real},
    {SQL_REAL, "REAL", Form::Real},
    {SQL_DOUBLE, "DOUBLE", Form::Real},
    {SQL_DATETIME, "DATETIME"},
    {SQL_TYPE_DATE, "TYPE_DATE"},
    {SQL_TYPE_TIME, "TYPE_TIME"},
    {SQL_TYPE_TIMESTAMP, "TYPE_TIMESTAMP"},
    {SQL_TIME, "TIME"},
    {SQL_TIMESTAMP, "TIMESTAMP"},
    {SQL_BINARY, "BINARY", Form::Binary},
    {SQL_VARBINARY, "VARBINARY", Form::Binary},
    {SQL_LONGVARBINARY, "LONGVARBINARY", Form::Binary},
    {SQL_BIGINT, "BIGINT", Form::IntegerOrText},
    {SQL_TINYINT, "TINYINT", Form::IntegerOrText},
    {SQL_BIT, "BIT", Form::IntegerOrText},
    {SQL_WCHAR, "WCHAR"},
    {SQL_WVARCHAR, "WVARCHAR"},
    {SQL_WLONGVARCHAR, "WLONGVARCHAR"},
    {SQL_UNKNOWN_TYPE, "UNKNOWN"},
};

static const SqlType& FindSqlType(int32_t number) {
    static constexpr SqlType unknown{0, "UNKNOWNTYPE"};
    for (const SqlType& type : sqlTypes)
        if (type.number == number) return type;
    return unknown;
}

const char* EQueryFieldItem::GetSqlTypeName() const {
    return FindSqlType(sqlType_).name;
}

int32_t EQueryFieldItem::GetSize() const {
    const Value value(value_.GetData());
    if (!value.Is(extension::ZymTypeString)) return 1;
    std::string text;
    value.Get(text);
    return static_cast<int32_t>(text.size());
}

int32_t EQueryFieldItem::ToText(int32_t type, Result& result) {
    DPKTSTR* cell = value_.GetData();
    if (!cell) return Status::InvalidDataType;
    int32_t error = 0;
    DPKTSTR* converted = ConvertHostValue(type, cell, &error);
    if (converted) result.Take(converted);
    return error;
}

void EQueryFieldItem::MarkChildren() {
    if (const EQueryFieldList* list = list_.Get()) MarkHostObject(list->Handle());
    value_.MarkData();
}

// PostgreSQL's driver declares them as texts, and a "0" would be true.
static bool IsBoolean(SQLHSTMT statement, int32_t column) {
    wchar_t name[20] = {};
    SQLSMALLINT length = 0;
    return SQL_SUCCEEDED(SQLColAttributeW(statement, static_cast<SQLUSMALLINT>(column),
                                          SQL_DESC_TYPE_NAME, name, sizeof name, &length,
                                          nullptr)) &&
           !lstrcmpiW(name, L"bool");
}

void EQueryFieldItem::Describe(const EQuery& query) {
    wchar_t name[200] = {};
    SQLSMALLINT length = 0, type = 0, decimals = 0, nullable = 0;
    SQLULEN size = 0;
    if (!SQL_SUCCEEDED(SQLDescribeColW(query.Statement(), static_cast<SQLUSMALLINT>(number_), name,
                                       std::size(name), &length, &type, &size, &decimals,
                                       &nullable)))
        return;
    name_ = SystemTextFromWide(name);
    sqlType_ = type;
    size_ = static_cast<int32_t>(size);
    decimals_ = decimals;
    nullable_ = nullable == SQL_NULLABLE;
    form_ = IsBoolean(query.Statement(), number_) ? Form::IntegerOrText : FindSqlType(type).form;
    if (form_ == Form::Text || form_ == Form::IntegerOrText)
        conversion_ = query.DefaultConversion();
}

// ---- Its value in the current row ----

void EQueryFieldItem::Fetch(EQuery& query) {
    switch (form_) {
        case Form::Binary:
            return value_.Set(-1);
        case Form::Integer:
        case Form::Real:
            return FetchNumber(query);
        case Form::Text:
        case Form::IntegerOrText:
            return FetchText(query);
    }
}

// A column of integers may hold some that need more than 32 bits: SQLite's do. Every driver can
// give them as doubles.
void EQueryFieldItem::FetchNumber(EQuery& query) {
    double number = 0;
    SQLLEN length = 0;
    const SQLRETURN code = SQLGetData(query.Statement(), static_cast<SQLUSMALLINT>(number_),
                                      SQL_C_DOUBLE, &number, sizeof number, &length);
    if (SQL_SUCCEEDED(code) && length != SQL_NULL_DATA)
        return form_ == Form::Integer ? SetNumber(value_, number) : value_.Set(number);
    value_.SetNull();
    if (!SQL_SUCCEEDED(code)) query.KeepError(SQL_HANDLE_STMT, query.Statement());
}

// A long text comes in pieces; not every driver knows beforehand how long it is.
static SQLRETURN GetText(SQLHSTMT statement, int32_t column, std::wstring& text) {
    wchar_t usual[1024];
    std::unique_ptr<wchar_t[]> larger;
    std::span<wchar_t> piece = usual;
    for (;;) {
        SQLLEN bytes = 0;
        const auto room = static_cast<SQLLEN>(piece.size_bytes());
        const SQLRETURN code = SQLGetData(statement, static_cast<SQLUSMALLINT>(column), SQL_C_WCHAR,
                                          piece.data(), room, &bytes);
        if (code == SQL_NO_DATA) return SQL_SUCCESS;
        if (!SQL_SUCCEEDED(code) || bytes == SQL_NULL_DATA) return code;
        const bool isCut =
            code == SQL_SUCCESS_WITH_INFO && (bytes == SQL_NO_TOTAL || bytes >= room);
        text.append(piece.data(), isCut ? piece.size() - 1 : bytes / sizeof(wchar_t));
        if (!isCut) return code;
        const size_t size = std::min<size_t>(piece.size() * 4, 1 << 20);
        larger.reset(new wchar_t[size]);
        piece = {larger.get(), size};
    }
}

void EQueryFieldItem::FetchText(EQuery& query) {
    std::wstring text;
    if (SQL_SUCCEEDED(GetText(query.Statement(), number_, text))) {
        if (form_ == Form::Text || !StoreInteger(text)) StoreText(text, query.Translates());
        return;
    }
    value_.SetNull();
    query.KeepError(SQL_HANDLE_STMT, query.Statement());
}

// A column without a value reads as an empty text, and is Null like that of every other number.
bool EQueryFieldItem::StoreInteger(const std::wstring& text) {
    if (text.empty()) {
        value_.SetNull();
        return true;
    }
    const std::string digits = IsPlain(text) ? std::string(text.begin(), text.end()) : "";
    const char* const last = digits.data() + digits.size();
    int32_t number = 0;
    const auto [end, error] = std::from_chars(digits.data(), last, number);
    const bool isInteger = !digits.empty() && error == std::errc() && end == last;
    if (isInteger) value_.Set(number);
    return isInteger;
}

// To the host's own characters. A soft hyphen is one there that only shows when a line breaks.
static std::string Translated(std::string text) {
    for (char& character : text) {
        const auto byte = static_cast<uint8_t>(character);
        character = static_cast<char>(byte == 0xAD ? 0x7F : AnsiToFrameRomanByte(byte));
    }
    return text;
}

void EQueryFieldItem::StoreText(const std::wstring& text, bool translate) {
    if (conversion_ == TextConversion::UIntList)
        return value_.Set(std::vector<uint32_t>(text.begin(), text.end()));
    if (IsPlain(text)) return value_.Set(std::string(text.begin(), text.end()));
    const bool utf8 = GetSessionEncoding() == HostEncoding::Utf8;
    if (conversion_ == TextConversion::Utf8) return value_.Set(WideToCodePage(text, CP_UTF8));
    if (conversion_ == TextConversion::Default && utf8) return value_.Set(TextFromWide(text));
    const std::string ansi = WideToCodePage(text);
    value_.Set(translate && !utf8 ? Translated(ansi) : ansi);
}

// ---- The list ----

EQueryFieldList::EQueryFieldList(EQuery& query)
    : ExtObject(ExtTypeId::QueryFieldList, false), query_(&query) {}

void EQueryFieldList::Empty() {
    items_.clear();
    current_ = -1;
}

void EQueryFieldList::Build(const EQuery& query, int32_t columns) {
    Empty();
    for (int32_t number = 1; number <= columns; ++number) {
        OwnedObject<EQueryFieldItem> item(new EQueryFieldItem(*this, number));
        item->Describe(query);
        items_.push_back(std::move(item));
    }
    current_ = items_.empty() ? 0 : 1;
}

void EQueryFieldList::FetchRow(EQuery& query) {
    for (const auto& item : items_) item->Fetch(query);
}

std::string EQueryFieldList::Text() const {
    return items_.empty() ? "FieldList{}" : FormatText("FieldList{Field Count(%d)}", Count());
}

void EQueryFieldList::MarkChildren() {
    if (const EQuery* query = query_.Get()) MarkHostObject(query->Handle());
    for (const auto& item : items_) MarkHostObject(item->Handle());
}

EQueryFieldItem* EQueryFieldList::Current() const {
    return current_ > 0 && current_ <= Count() ? items_[current_ - 1].get() : nullptr;
}

void EQueryFieldList::SetCurrentNumber(int32_t number) {
    if (number > 0 && number <= Count()) current_ = number;
}

void EQueryFieldList::SetCurrentName(const std::string& name) {
    SetCurrentNumber(NumberOf(name));
}

int32_t EQueryFieldList::NumberOf(const std::string& name) const {
    for (int32_t i = 0; i < Count(); ++i)
        if (EqualTextsNoCase(items_[i]->Name(), name)) return i + 1;
    return 0;
}

int32_t EQueryFieldList::GetByIndex(const Value& index, Result& result) {
    int32_t number = 0;
    std::string name;
    const bool isNumber = index.Is(extension::ZymTypeInteger);
    if (const int32_t status = isNumber ? index.Get(number) : index.Get(name)) return status;
    if (!isNumber) number = NumberOf(name);
    if (number < 1) return 0;
    return number > Count() ? Status::OutOfRange : result.Set(items_[number - 1].get());
}

int32_t EQueryFieldList::GetProperty(std::string_view name, Result& result) {
    const int32_t number = NumberOf(std::string(name));
    return number ? result.Set(items_[number - 1].get()) : Status::VariableNotFound;
}

}  // namespace corvak
