#include "editor/extensions/multiplex_extension.h"

#include <algorithm>
#include <utility>

bool MultiplexExtension::Register(std::shared_ptr<Extension> extension) {
    if (std::ranges::count(extensions_, extension)) return true;
    extensions_.push_back(extension);
    if (editor_) extension->Start(*editor_);
    return true;
}

// ---- To whom ----

// An extension may register another one meanwhile.
template <class Event, class... Arguments>
bool MultiplexExtension::TellAll(Event event, Arguments&... arguments) {
    for (size_t i = 0; i < extensions_.size(); ++i) (extensions_[i].get()->*event)(arguments...);
    return false;
}
template <class Event, class... Arguments>
bool MultiplexExtension::TellUntilHandled(Event event, Arguments&... arguments) {
    for (size_t i = 0; i < extensions_.size(); ++i)
        if ((extensions_[i].get()->*event)(arguments...)) return true;
    return false;
}

// ---- What ----

bool MultiplexExtension::Start(ExtensionAPI& editor) {
    Finish();
    editor_ = &editor;
    return TellAll(&Extension::Start, editor);
}
bool MultiplexExtension::Finish() {
    if (!std::exchange(editor_, nullptr)) return false;
    for (size_t i = extensions_.size(); i-- > 0;) extensions_[i]->Finish();
    return false;
}

bool MultiplexExtension::ClearScripts() {
    return TellAll(&Extension::ClearScripts);
}
bool MultiplexExtension::BufferAdded(int32_t index) {
    return TellAll(&Extension::BufferAdded, index);
}
bool MultiplexExtension::BufferActivated(int32_t index) {
    return TellAll(&Extension::BufferActivated, index);
}
bool MultiplexExtension::BufferRemoved(int32_t index) {
    return TellAll(&Extension::BufferRemoved, index);
}
bool MultiplexExtension::PropertyChanged(const std::string& text) {
    return TellAll(&Extension::PropertyChanged, text);
}

bool MultiplexExtension::LoadScript(const FilePath& path) {
    return TellUntilHandled(&Extension::LoadScript, path);
}
bool MultiplexExtension::FileOpened(const FilePath& path) {
    return TellUntilHandled(&Extension::FileOpened, path);
}
bool MultiplexExtension::FileSwitched(const FilePath& path) {
    return TellUntilHandled(&Extension::FileSwitched, path);
}
bool MultiplexExtension::FileSaving(const FilePath& path) {
    return TellUntilHandled(&Extension::FileSaving, path);
}
bool MultiplexExtension::FileSaved(const FilePath& path) {
    return TellUntilHandled(&Extension::FileSaved, path);
}
bool MultiplexExtension::CharAdded(int32_t character) {
    return TellUntilHandled(&Extension::CharAdded, character);
}
bool MultiplexExtension::SavePointReached() {
    return TellUntilHandled(&Extension::SavePointReached);
}
bool MultiplexExtension::SavePointLeft() {
    return TellUntilHandled(&Extension::SavePointLeft);
}
bool MultiplexExtension::StyleNeeded(int32_t start, int32_t length, int32_t style,
                                     LexedDocument& text) {
    return TellUntilHandled(&Extension::StyleNeeded, start, length, style, text);
}
bool MultiplexExtension::DoubleClicked() {
    return TellUntilHandled(&Extension::DoubleClicked);
}
bool MultiplexExtension::UpdatedUI() {
    return TellUntilHandled(&Extension::UpdatedUI);
}
bool MultiplexExtension::MarginClicked() {
    return TellUntilHandled(&Extension::MarginClicked);
}
bool MultiplexExtension::UserListSelected(int32_t type, const std::string& text) {
    return TellUntilHandled(&Extension::UserListSelected, type, text);
}
bool MultiplexExtension::CommandRun(const std::string& command) {
    return TellUntilHandled(&Extension::CommandRun, command);
}
bool MultiplexExtension::MacroEvent(const std::string& verb, const std::string& text) {
    return TellUntilHandled(&Extension::MacroEvent, verb, text);
}
