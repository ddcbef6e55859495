#include "statements/option_rows.h"

#include "base/utilities.h"
#include "engine/state/run_state.h"

int32_t TakeFileName(THRSTR* run, ZymCommandOption& option, HeapText* name) {
    option.used = 1;
    if (*name) return 0;
    const int32_t status = TakeOption<GetArgAsFileName>(run, option, name);
    if (*name) ConvertSlashesToBackslashes(name->get());
    return status;
}

void TellIgnored(THRSTR* run, ZymCommandOption& option) {
    option.used = 1;
    ReportIgnoredOption(run, run->currentStatement, option);
}
