// Dresses the panes: fonts, colours and everything else that a `StyleSpec` tells, from the
// definitions "style." + language + "." + number.
#pragma once

#include <cstdint>
#include <string_view>

#include "editor/settings/style_spec.h"

class Pane;
class ZedOVOved;

uint32_t ColourSetting(const ZedOVOved& editor, std::string_view key, uint32_t otherwise);

// Sets what the definition names, and the character set in any case.
void ApplyStyleSpec(const Pane& pane, int32_t style, const StyleSpec& spec, int32_t characterSet);
// Every style of a language but the one that the others are made from.
void ApplyLanguageStyles(const ZedOVOved& editor, const Pane& pane, std::string_view language);
// Both panes, for the current language.
void ApplyFontSettings(const ZedOVOved& editor);
