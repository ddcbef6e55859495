// The host calls that carry texts, with the conversion that a run may ask for: ConvAlert is
// HostAlert (hostkit/calls.h), and so on. Calls without texts are made directly.
//
// Texts and lists go to the host as converted copies, so the caller's stay as they are; results are
// converted before the caller gets them. Results through pointers begin empty.
#pragma once

#include <string_view>

#include "host/operations/text_conversion.h"
#include "hostkit/calls.h"

// ---- How each kind of parameter passes the border ----

template <class Parameter>
class HostArgument {  // numbers, ids and places go as they are
  public:
    HostArgument(Parameter value, bool) : value_(value) {}
    Parameter Get() const { return value_; }
    bool IsComplete() const { return true; }
    void Receive() {}

  private:
    Parameter value_;
};

template <>
class HostArgument<const char*> : public ToHost<char*> {
  public:
    HostArgument(const char* text, bool convert) : ToHost(const_cast<char*>(text), convert) {}
    void Receive() {}
};

template <class Record>
class HostArgument<const Record&> : public ToHost<Record> {
  public:
    using ToHost<Record>::ToHost;
    void Receive() {}
};

template <class Record>
class HostArgument<Record*> {  // a result
  public:
    HostArgument(Record* result, bool) : result_(result) {
        if (result) *result = {};
    }
    Record* Get() const { return result_; }
    bool IsComplete() const { return true; }
    void Receive() {
        if (result_) ConvertFromHostInPlace(*result_);
    }

  private:
    Record* result_;
};

// ---- The calls ----

namespace HostResults {
inline constexpr bool Converted = true;
inline constexpr bool AsTheyAre = false;
}  // namespace HostResults

// Without memory for the copies the call isn't made: the host would get a part of the texts.
int32_t RefuseHostCall();

template <auto Entry, bool Results = HostResults::Converted>
struct ConvertedCall;

template <class Result, class... Parameters, Result (*HostCallTable::*Entry)(Parameters...),
          bool Results>
struct ConvertedCall<Entry, Results> {
    Result operator()(Parameters... parameters) const {
        const bool convert = ConvertsTexts();
        return Call(convert, HostArgument<Parameters>(parameters, convert)...);
    }

  private:
    template <class... Arguments>
    static Result Call(bool convert, Arguments&&... arguments) {
        if (!(arguments.IsComplete() && ...)) {
            const int32_t status = RefuseHostCall();
            if constexpr (std::is_same_v<Result, int32_t>) return status;
            return {};
        }
        Result result = HostCallFunction<Entry>()(arguments.Get()...);
        if (convert && Results) {
            ConvertFromHostInPlace(result);
            (arguments.Receive(), ...);
        }
        return result;
    }
};

// Session and dialogs
inline constexpr ConvertedCall<&HostCallTable::PrintToConsole> ConvConsolePrint;
inline constexpr ConvertedCall<&HostCallTable::GetClientDirectory> ConvClientDir;
inline constexpr ConvertedCall<&HostCallTable::GetClientName> ConvClientName;
inline constexpr ConvertedCall<&HostCallTable::RunHypertextCommand> ConvHypertextCommand;
inline constexpr ConvertedCall<&HostCallTable::Alert> ConvAlert;
inline constexpr ConvertedCall<&HostCallTable::PromptInt> ConvPromptInt;
inline constexpr ConvertedCall<&HostCallTable::PromptMetric> ConvPromptMetric;
// What the user typed stays in the host's character set.
inline constexpr ConvertedCall<&HostCallTable::PromptString, HostResults::AsTheyAre>
    ConvPromptString;
inline constexpr ConvertedCall<&HostCallTable::ScrollBox> ConvScrollBox;
inline constexpr ConvertedCall<&HostCallTable::QuickKeys> ConvQuickKeys;
inline constexpr ConvertedCall<&HostCallTable::StartUndo> ConvStartUndo;
inline constexpr ConvertedCall<&HostCallTable::ChooseFile> ConvChooseFileEx;
inline int32_t ConvChooseFile(char** path, const char* title, const char* directory,
                              const char* defaultName, int32_t mode, const char* helpLink) {
    return ConvChooseFileEx(path, title, directory, defaultName, mode, helpLink, nullptr);
}
// The message may hold NULs; the client finds two behind it.
int32_t ConvCallClient(const char* client, std::string_view message);

// Menus
inline constexpr ConvertedCall<&HostCallTable::DefineMenu> ConvDefineMenu;
inline constexpr ConvertedCall<&HostCallTable::DefineCommand> ConvDefineCommand;

// Objects and properties
inline constexpr ConvertedCall<&HostCallTable::GetNamedObject> ConvGetNamedObject;
inline constexpr ConvertedCall<&HostCallTable::NewNamedObject> ConvNewNamedObject;
inline constexpr ConvertedCall<&HostCallTable::NewAnchoredFormattedObject> ConvNewObjectA;
inline constexpr ConvertedCall<&HostCallTable::NewBookComponent> ConvNewObjectC;
inline HostId ConvNewObjectB(HostId book, const char* file, const HostElementLocation& location) {
    return ConvNewObjectC(book, file, location, 0);
}
inline constexpr ConvertedCall<&HostCallTable::NewTable> ConvNewTable;
inline constexpr ConvertedCall<&HostCallTable::NewInlineComponent> ConvNewInlineComponent;
inline constexpr ConvertedCall<&HostCallTable::GetString> ConvGetString;
inline constexpr ConvertedCall<&HostCallTable::SetString> ConvSetString;
inline constexpr ConvertedCall<&HostCallTable::GetStrings> ConvGetStrings;
inline constexpr ConvertedCall<&HostCallTable::SetStrings> ConvSetStrings;
inline constexpr ConvertedCall<&HostCallTable::GetTabs> ConvGetTabs;
inline constexpr ConvertedCall<&HostCallTable::SetTabs> ConvSetTabs;
inline constexpr ConvertedCall<&HostCallTable::GetAttributeDefs> ConvGetAttributeDefs;
inline constexpr ConvertedCall<&HostCallTable::SetAttributeDefs> ConvSetAttributeDefs;
inline constexpr ConvertedCall<&HostCallTable::GetAttributes> ConvGetAttributes;
inline constexpr ConvertedCall<&HostCallTable::SetAttributes> ConvSetAttributes;
inline constexpr ConvertedCall<&HostCallTable::GetAttributesEx> ConvGetAttributesEx;
inline constexpr ConvertedCall<&HostCallTable::SetAttributesEx> ConvSetAttributesEx;
inline constexpr ConvertedCall<&HostCallTable::DeleteUndefinedAttribute> ConvAttributeCall;
inline constexpr ConvertedCall<&HostCallTable::GetProps> ConvGetProps;
inline constexpr ConvertedCall<&HostCallTable::SetProps> ConvSetProps;

// Text
inline constexpr ConvertedCall<&HostCallTable::AddText> ConvAddText;
inline constexpr ConvertedCall<&HostCallTable::GetTextItems> ConvGetTextItemsEx;
inline constexpr ConvertedCall<&HostCallTable::GetTextItemsInRange> ConvGetTextForRangeEx;
inline HostTextItemList ConvGetText(HostId document, HostId object, uint32_t itemBits) {
    return ConvGetTextItemsEx(document, object, itemBits, 0);
}
inline HostTextItemList ConvGetTextForRange(HostId document, const HostTextRange& range,
                                            uint32_t itemBits) {
    return ConvGetTextForRangeEx(document, range, itemBits, 0);
}
inline constexpr ConvertedCall<&HostCallTable::GetTextProperty> ConvGetTextVal;
inline constexpr ConvertedCall<&HostCallTable::SetTextProperty> ConvSetTextVal;
inline constexpr ConvertedCall<&HostCallTable::GetTextProperties> ConvGetTextProps;
inline constexpr ConvertedCall<&HostCallTable::SetTextProperties> ConvSetTextProps;
inline constexpr ConvertedCall<&HostCallTable::FindText> ConvFind;

// Documents and books
inline constexpr ConvertedCall<&HostCallTable::Open> ConvOpen;
inline constexpr ConvertedCall<&HostCallTable::OpenAllComponents> ConvOpenAllComponents;
inline constexpr ConvertedCall<&HostCallTable::Save> ConvSave;
inline constexpr ConvertedCall<&HostCallTable::Import> ConvImport;
inline constexpr ConvertedCall<&HostCallTable::Export> ConvExport;
inline constexpr ConvertedCall<&HostCallTable::UpdateBook> ConvUpdateBook;
inline constexpr ConvertedCall<&HostCallTable::GetOpenDefaults> ConvGetOpenDefaultParams;
inline constexpr ConvertedCall<&HostCallTable::GetSaveDefaults> ConvGetSaveDefaultParams;
inline constexpr ConvertedCall<&HostCallTable::GetImportDefaults> ConvGetImportDefaultParams;
inline constexpr ConvertedCall<&HostCallTable::GetExportDefaults> ConvGetExportDefaultParams;
inline constexpr ConvertedCall<&HostCallTable::GetUpdateBookDefaults>
    ConvGetUpdateBookDefaultParams;
inline constexpr ConvertedCall<&HostCallTable::GetNewXmlDocumentDefaults>
    ConvGetNewXmlDocumentDefaultParams;
inline constexpr ConvertedCall<&HostCallTable::NewXmlDocument> ConvNewXmlDocument;
inline constexpr ConvertedCall<&HostCallTable::CompareDocuments> ConvCompareDocs;
inline constexpr ConvertedCall<&HostCallTable::ApplyBookConditionalSettings>
    ConvApplyBookConditionalSettings;
inline constexpr ConvertedCall<&HostCallTable::ApplyBookBuildExpressions>
    ConvApplyBookBuildExpressions;
inline constexpr ConvertedCall<&HostCallTable::AddBuildExpression> ConvAddNewBuildExpr;
inline constexpr ConvertedCall<&HostCallTable::DeleteBuildExpression> ConvDeleteBuildExpr;
inline constexpr ConvertedCall<&HostCallTable::SetActiveBuildExpression> ConvSetActiveBuildExpr;
inline constexpr ConvertedCall<&HostCallTable::GetActiveBuildExpression> ConvGetActiveBuildExpr;
inline constexpr ConvertedCall<&HostCallTable::GetBuildExpression> ConvGetBuildExpr;
inline constexpr ConvertedCall<&HostCallTable::GetBuildExpressionNames> ConvGetBuildExprCatalog;
inline constexpr ConvertedCall<&HostCallTable::GetBookBuildExpression> ConvGetBookBuildExpr;
inline constexpr ConvertedCall<&HostCallTable::GetBookConditionalSettings> ConvGetBookCondSettings;

// Takes the path as the script has it.
bool ConvPathExists(const char* path);
