// New Text: puts text into a document.
#include <optional>

#include "host/operations/host_calls.h"
#include "host/symbols/numbers.h"
#include "hostkit/error_word.h"
#include "hostkit/records.h"
#include "statements/forms.h"
#include "statements/new/makers.h"
#include "values/conversions.h"
#include "values/documents.h"

namespace {

struct NewText {
    ZymCommand* command;
    TextLocValue place{};
    std::optional<Value> text;
    const ZymCommandOption* newVar = nullptr;
};

int32_t TakeLocation(THRSTR* run, ZymCommandOption& option, NewText& made) {
    const int32_t error = TakePlace(run, option, &made.place, NoneGiven::AsCursor);
    return error ? ReportRunError(run, made.command, "TextLoc", error) : 0;
}
int32_t TakeObject(THRSTR* run, ZymCommandOption& option, NewText& made) {
    const int32_t offset = made.place.location.offset;  // may stand before the object
    const int32_t error = TakePlace(run, option, &made.place, NoneGiven::AsCursor);
    made.place.location.offset = offset;
    return error ? ReportRunError(run, made.command, "Pgf Object", error) : 0;
}
int32_t TakeOffset(THRSTR* run, ZymCommandOption& option, NewText& made) {
    const int32_t error = TakeOption<GetArgAsPosition>(run, option, &made.place.location.offset);
    return error ? ReportRunError(run, made.command, "Text Offset", error) : 0;
}
int32_t TakeText(THRSTR* run, ZymCommandOption& option, NewText& made) {
    Value given;
    int32_t error = TakeValue(run, option, &given);
    // The name or the value of its option was forgotten: the text would come to the cursor.
    const bool isPlace =
        IsOfDocument(given.Type()) || (made.text && (given.NamesNothing() || given.WasNeverSet()));
    if (!error && isPlace && option.IsPositional()) return InvalidOption(run, made.command, option);
    if (!error)
        error = Keep(ConvertValue(run, DataType::String, std::move(given)), made.text.emplace());
    return error ? ReportRunError(run, made.command, "Text", error) : 0;
}

constexpr OptionRow<NewText> Options[] = {
    {"Location", TakeLocation},
    {"TextLoc", TakeLocation},
    {"Object", TakeObject},
    {"Offset", TakeOffset},
    {"Value", TakeText, nullptr, Takes::Last},
    {"Val", TakeText, nullptr, Takes::Last},
    {PositionalOptionName, TakeText, nullptr, Takes::Last},
    {"NewVar", FillTarget<&NewText::newVar>},
    {"EndTextLoc", FillTarget<&NewText::newVar>},
};

}  // namespace

int32_t NewTextCommand(THRSTR* run, ZymCommand* command, int32_t) {
    NewText made{command};
    if (int32_t status = FillFromOptions(run, command, Options, made, command->options.first))
        return status;

    HostId& document = made.place.document;
    if (!document) document = HostGetId(0, 0, PropertyCode::ActiveDoc);
    if (!document) return HostErrors::BadDocId;
    if (!made.place.location.object) {
        HostSetError(0);
        made.place.location =
            HostGetTextRange(document, document, PropertyCode::TextSelection).begin;
        if (HostError()) return HostError();
    }
    if (!made.text) return ReportCommandParmError(run, command, nullptr, "Text");

    HostSetError(0);
    const HostTextLocation end =
        ConvAddText(document, made.place.location, made.text->Characters());
    if (HostError()) return ReportRunError(run, command, "Add Text", HostError());
    return made.newVar ? SetVarAsTextLoc(run, made.newVar, {document, end}) : 0;
}
