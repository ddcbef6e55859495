#include "editor/core/zed_ovoved.h"

#include "base/ascii_case.h"

std::string ZedOVOved::FileNameForPatterns() const {
    const std::string& override = buffers.ShownBuffer().languageOverride;
    if (!override.empty()) return override;
    std::string name = currentPath.NamePart().Text();
    if (name.empty()) return EditorProperties.Lookup("default.file.ext");
    if (const size_t dot = name.rfind('.'); dot != name.npos)
        name.replace(dot, name.npos, AsciiLower(std::string_view(name).substr(dot)));
    return name;
}

std::string ZedOVOved::LanguageSetting(std::string_view pattern, std::string_view otherwise) const {
    std::string key(pattern);
    const size_t star = key.find('*');
    if (star != key.npos) key.replace(star, 1, language);
    std::string value = EditorProperties.LookupExpanded(key);
    if (value.empty()) value = EditorProperties.LookupExpanded(pattern);
    return value.empty() ? std::string(otherwise) : value;
}

void ZedOVOved::LeaveOutputPane() const {
    if (panes.output.HasFocus()) panes.editor.Send(SCI_GRABFOCUS);
}
