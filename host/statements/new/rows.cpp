#include "host/statements/new_rows.h"

namespace {

constexpr NewRow Rows[] = {
    {"Rubi", nullptr},
    {"CombinedFontDef", nullptr},
    {"KeyCatalog", nullptr},
};

}  // namespace

const std::span<const NewRow> NewHostObjectRows = Rows;
