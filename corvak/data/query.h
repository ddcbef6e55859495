// `EQUERY`: runs a statement, or asks for tables and columns, on a connection, and walks through
// the rows of the result. The fields of the current row stand in its field list.
#pragma once

#include "corvak/data/odbc_object.h"
#include "corvak/data/query_fields.h"

namespace corvak {

class EDb;

class EQuery : public OdbcObject {
  public:
    EQuery();
    ~EQuery() override;

    const Members& GetMembers() const override { return members; }
    std::string Text() const override { return "EQUERY{" + select_ + "}"; }
    int32_t SetProperty(std::string_view name, const Value& value) override;
    int32_t GetByIndex(const Value& index, Result& result) override;
    void MarkChildren() override;

    // The result ends here, and the connection is free of this query.
    void DropStatement();

    SQLHSTMT Statement() const { return statement_; }
    TextConversion DefaultConversion() const { return defaultConversion_; }
    bool Translates() const;

  private:
    // ---- Running ----
    int32_t RunQuery(const std::optional<std::string>& select, std::optional<bool> getFirst);
    int32_t RunSqlTables(const std::optional<std::string>& types,
                         const std::optional<std::string>& table,
                         const std::optional<std::string>& catalog,
                         const std::optional<std::string>& schema, std::optional<bool> getFirst);
    int32_t RunSqlColumns(const std::optional<std::string>& table,
                          const std::optional<std::string>& column,
                          const std::optional<std::string>& catalog,
                          const std::optional<std::string>& schema, std::optional<bool> getFirst);
    // `texts` are all that the call sends.
    template <class Call>
    int32_t RunCall(const std::string& texts, Call call, std::optional<bool> getFirst);
    int32_t AllocateStatement();
    void Close();

    // ---- Walking ----
    template <SQLSMALLINT orientation>
    int32_t Move(Result& result);
    int32_t GetRecord(int32_t number, Result& result);
    int32_t Fetch(SQLSMALLINT orientation, int32_t number = 0);

    // ---- Properties ----
    int32_t GetDatabase(Result& result);
    int32_t SetDatabase(const Value& value);
    const ExtObject* GetFields() const { return fields_.get(); }
    int32_t GetFieldCount() const { return fields_->Count(); }
    int32_t GetCurrentField(Result& result);
    int32_t GetCurrentNumber() const { return fields_->CurrentNumber(); }
    void SetCurrentNumber(int32_t number) { fields_->SetCurrentNumber(number); }
    std::string GetCurrentName() const { return fields_->CurrentName(); }
    void SetCurrentName(const std::string& name) { fields_->SetCurrentName(name); }
    std::string GetCursorName() const;
    void SetCursorName(const std::string& name);
    const char* GetConversion() const { return TextConversionName(defaultConversion_); }
    void SetConversion(const std::string& name) { SetTextConversion(defaultConversion_, name); }

    static const Property properties[];
    static const Method methods[];
    static const Members members;

    ObjectLink<EDb> database_;
    SQLHSTMT statement_ = nullptr;
    OwnedObject<EQueryFieldList> fields_;
    bool hasResult_ = false;
    bool atEnd_ = false;
    bool atStart_ = false;
    std::string select_;
    std::string tableTypes_;
    TextConversion defaultConversion_ = TextConversion::Default;
};

}  // namespace corvak
