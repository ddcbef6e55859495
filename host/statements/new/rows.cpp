#include "host/statements/new_rows.h"
#include "host/statements/open_close.h"

namespace {

int32_t NewFile(THRSTR* run, ZymCommand* command, int32_t) {
    return ExecOpenCommand(run, command, true);
}

constexpr NewRow Rows[] = {
    {"Document", NewFile},        {"Doc", NewFile},        {"TextFile", NewFile}, {"Rubi", nullptr},
    {"CombinedFontDef", nullptr}, {"KeyCatalog", nullptr},
};

}  // namespace

const std::span<const NewRow> NewHostObjectRows = Rows;
