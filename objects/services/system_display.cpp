// eSys: fonts, encodings, the print setup that is kept, and windows.
#include "base/status.h"
#include "engine/state/engine_state.h"
#include "hostkit/encodings.h"
#include "objects/services/fonts.h"
#include "objects/services/given.h"
#include "objects/services/named.h"
#include "objects/services/printers.h"
#include "objects/services/system_object.h"
#include "objects/services/windows.h"

namespace SystemMethods {

// ---- Fonts ----

static constexpr Named::Names FontName = {"FuncArg1", "FontName"};

SYSTEM_METHOD(GetFontCharsetList) {
    Named given(run, arguments);
    const std::optional<std::string> font = given.Text(FontName);
    if (given.status) return Failure{given.status};
    if (!font) return Failure{Status::MissingRequiredParameter};
    return StringsValue(::GetFontCharsetList(*font));
}
SYSTEM_METHOD(GetFontInfo) {
    Named given(run, arguments);
    const std::string font = given.Text(FontName).value_or("");
    return given.status ? Result(Failure{given.status}) : StringsValue(::GetFontInfo(font));
}

// ---- Encodings ----

static constexpr Named::Names EncodingName = {"FuncArg1", "EncName"};

static std::string CurrentEncoding() {
    if (engineState->encodingName.empty()) engineState->encodingName = "FrameRoman";
    return engineState->encodingName;
}

SYSTEM_METHOD(GetDefFontEncoding) {
    return engineState ? Value(CurrentEncoding()) : Value();
}
SYSTEM_METHOD(SetDefFontEncoding) {
    Named given(run, arguments);
    const std::optional<std::string> name = given.Text(EncodingName);
    if (given.status) return Failure{given.status};
    if (!name || !engineState) return Value();
    const std::string before = CurrentEncoding();
    engineState->SetEncoding(*name);
    return Value(before);
}
SYSTEM_METHOD(GetEncodingForFamily) {
    Named given(run, arguments);
    given.Text(EncodingName);
    return given.status ? Result(Failure{given.status}) : Value();
}
SYSTEM_METHOD(GetSupportedEncodings) {
    return StringsValue(EngineState::GetEncodingNameList());
}
SYSTEM_METHOD(IsEncodingSupported) {
    const std::optional<std::string> name = Named(run, arguments).Text(EncodingName);
    return Value(int32_t{name && HostFindEncoding(*name) >= 0});
}

// ---- The print setup ----

SYSTEM_METHOD(SaveCurrPrintInfo) {
    return Value(::SaveCurrPrintInfo());
}
SYSTEM_METHOD(RestoreCurrPrintInfo) {
    return Value(::RestoreCurrPrintInfo());
}

// ---- Windows ----

static Result ResultOf(const Given& given, std::optional<int32_t> answer) {
    return given.Answer(answer ? Value(*answer) : Value());
}

SYSTEM_METHOD(FindWindow) {
    Given given(run, arguments);
    if (!given.Has(0)) return Value();
    bool ignoresCase = false, isPrefix = false;
    for (size_t i = 1; i < given.Count(); ++i) {
        ignoresCase |= given.Is(i, "NOCASE");
        isPrefix |= given.Is(i, "PREFIX");
    }
    const std::string title = given.Text(0);
    return given.status ? Value() : Value(FindWindowByTitle(title, ignoresCase, isPrefix));
}

SYSTEM_METHOD(SendMessageToWindow) {
    Given given(run, arguments);
    const int32_t window = given.Integer(0);
    const std::string message = given.Text(1);
    const int32_t first = given.Integer(2), second = given.Integer(3);
    if (given.status) return Failure{given.status};
    return ResultOf(given, ::SendMessageToWindow(window, message, first, second));
}

SYSTEM_METHOD(SendMessageToControl) {
    Given given(run, arguments);
    const int32_t dialog = given.Integer(0), control = given.Integer(1);
    const int32_t message = given.Integer(2), first = given.Integer(3);
    std::variant<int32_t, std::string> second;
    if (given.Has(4) && arguments[4].value.Is(DataType::String))
        second = given.Text(4);
    else
        second = given.Integer(4);
    if (given.status) return Failure{given.status};
    return ResultOf(given, ::SendMessageToControl(dialog, control, message, first, second));
}

SYSTEM_METHOD(DrawMenuBar) {
    Given given(run, arguments);
    const int32_t window = given.Integer(0);
    return given.status ? Result(Failure{given.status}) : ResultOf(given, DrawMenuBarOf(window));
}

}  // namespace SystemMethods
