// Conditions of a preprocessor, such as "#if" with its "#else" and "#endif", in languages whose
// settings name the words.
#pragma once

#include <string_view>

class ZedOVOved;

enum class PreprocessorLine { None, Start, Middle, End };
PreprocessorLine ClassifyPreprocessorLine(const ZedOVOved& editor, std::string_view line);

// To the next line of the caret's condition, or the one before; past blocks inside.
void GoToMatchingPreprocessorCondition(ZedOVOved& editor, bool forward, bool select);
