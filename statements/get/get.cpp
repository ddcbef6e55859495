#include <algorithm>
#include <iterator>

#include "statements/get/forms.h"
#include "statements/option_rows.h"

namespace {

struct GetForm {
    const char* name;
    int32_t (*get)(THRSTR* run, ZymCommand* command);
};
constexpr GetForm Forms[] = {
    {"Member", GetMember},
    {"Object", GetObjectByName},
    {"String", GetStringPiece},
    {"TextList", GetTextList},
    {"TextProperties", GetTextProperties},
    {"CondSettings", GetCondSettings},
    {"BookConditionalSettings", GetCondSettings},
    {"BookConditionalBuildExpression", GetBookCondExpression},
};

}  // namespace

int32_t ExecGetCommand(THRSTR* run, ZymCommand* command) {
    const ZymCommandOption* word = command->options.first;
    if (!word) return ReportCommandParmError(run, command, nullptr, "");
    const GetForm* form =
        std::find_if(std::begin(Forms), std::end(Forms), [&](const GetForm& each) {
            return word->IsPositional() && StrEqualNoCase(each.name, word->value.c_str());
        });
    if (form != std::end(Forms)) return form->get(run, command);
    TellKnownNames(word->value, Forms);
    return InvalidOption(run, command, *word);
}
