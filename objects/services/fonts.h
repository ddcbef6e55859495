// Installed fonts, as FrameMaker's window could show them.
#pragma once

#include <string>
#include <vector>

// The character sets of a font, each once, in the order in which Windows tells them.
std::vector<std::string> GetFontCharsetList(const std::string& font);
// One description for each variant of a font, or of all with an empty name.
std::vector<std::string> GetFontInfo(const std::string& font);
