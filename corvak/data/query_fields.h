// The columns of a query's result and their values in the current row: `EQUERYFIELDLIST` and its
// `EQUERYFIELDITEM`s. They belong to the query.
#pragma once

#include <vector>

#include "corvak/data/odbc.h"
#include "corvak/iface/ext_object.h"

namespace corvak {

class EQuery;
class EQueryFieldList;

// What a text column becomes.
enum class TextConversion {
    Default,   // a text in the encoding of the script
    Ansi,      // one in the Windows code page
    UIntList,  // the numbers of its UTF-16 characters
    Utf8,
};
// By name, ignoring case. An unknown name changes nothing.
void SetTextConversion(TextConversion& conversion, const std::string& name);
const char* TextConversionName(TextConversion conversion);

class EQueryFieldItem : public ExtObject {
  public:
    EQueryFieldItem(EQueryFieldList& list, int32_t number);

    int32_t Create(Arguments) override { return 0; }
    const Members& GetMembers() const override { return members; }
    bool CanDelete() const override { return false; }  // the list does that
    int32_t GetFlags() const override { return 1; }
    int32_t GetDefaultValue(Result& result) override { return result.Set(value_); }
    int32_t GetDataPointer(Result& result) override { return result.SetReference(value_); }
    int32_t ToText(int32_t type, Result& result) override;
    void MarkChildren() override;

    const std::string& Name() const { return name_; }
    // Reads the column's value in the statement's current row.
    void Fetch(EQuery& query);

    // Learns from the driver what the column is.
    void Describe(const EQuery& query);

    // How the value is fetched. Ids need every digit, so what is too large for an Integer, or is no
    // number, stays a text.
    enum class Form { Text, Integer, IntegerOrText, Real, Binary };

  private:
    void FetchNumber(EQuery& query);
    void FetchText(EQuery& query);
    bool StoreInteger(const std::wstring& text);
    void StoreText(const std::wstring& text, bool translate);
    int32_t GetSize() const;
    const char* GetSqlTypeName() const;
    const char* GetConversion() const { return TextConversionName(conversion_); }
    void SetConversion(const std::string& name) { SetTextConversion(conversion_, name); }

    static const Property properties[];
    static const Members members;

    ObjectLink<EQueryFieldList> list_;
    std::string name_;
    int32_t number_;
    int32_t size_ = 0;
    int32_t sqlType_ = 0;
    int32_t decimals_ = 0;
    bool nullable_ = false;
    Form form_ = Form::Text;
    TextConversion conversion_ = TextConversion::Default;
    EVarData value_;
};

class EQueryFieldList : public ExtObject {
  public:
    explicit EQueryFieldList(EQuery& query);

    int32_t Create(Arguments) override { return 0; }
    std::string Text() const override;
    bool CanDelete() const override { return false; }  // the query does that
    int32_t GetByIndex(const Value& index, Result& result) override;
    int32_t GetProperty(std::string_view name, Result& result) override;
    int32_t SetProperty(std::string_view, const Value&) override { return Status::ReadOnly; }
    void MarkChildren() override;

    void Build(const EQuery& query, int32_t columns);
    void Empty();
    void FetchRow(EQuery& query);

    int32_t Count() const { return static_cast<int32_t>(items_.size()); }
    EQueryFieldItem* Current() const;
    int32_t CurrentNumber() const { return current_; }  // from 1
    std::string CurrentName() const { return Current() ? Current()->Name() : ""; }
    void SetCurrentNumber(int32_t number);
    void SetCurrentName(const std::string& name);

  private:
    int32_t NumberOf(const std::string& name) const;  // 0 for an unknown name

    ObjectLink<EQuery> query_;
    std::vector<OwnedObject<EQueryFieldItem>> items_;
    int32_t current_ = -1;
};

}  // namespace corvak
