// Several extensions in the place of one. Each event goes to them in the order in which they were
// registered, and what one can handle ends with the first that does.
#pragma once

#include <memory>
#include <vector>

#include "editor/extensions/extension.h"

class MultiplexExtension : public Extension {
  public:
    ~MultiplexExtension() override { MultiplexExtension::Finish(); }

    // A second time it does nothing. Starts the extension when the others have started.
    bool Register(std::shared_ptr<Extension> extension);

    bool Start(ExtensionAPI& editor) override;
    bool Finish() override;  // the last one first
    bool ClearScripts() override;
    bool LoadScript(const FilePath& path) override;
    bool BufferAdded(int32_t index) override;
    bool BufferActivated(int32_t index) override;
    bool BufferRemoved(int32_t index) override;
    bool FileOpened(const FilePath& path) override;
    bool FileSwitched(const FilePath& path) override;
    bool FileSaving(const FilePath& path) override;
    bool FileSaved(const FilePath& path) override;
    bool CharAdded(int32_t character) override;
    bool SavePointReached() override;
    bool SavePointLeft() override;
    bool StyleNeeded(int32_t start, int32_t length, int32_t style, LexedDocument& text) override;
    bool DoubleClicked() override;
    bool UpdatedUI() override;
    bool MarginClicked() override;
    bool UserListSelected(int32_t type, const std::string& text) override;
    bool CommandRun(const std::string& command) override;
    bool MacroEvent(const std::string& verb, const std::string& text) override;
    bool PropertyChanged(const std::string& text) override;

  private:
    template <class Event, class... Arguments>
    bool TellAll(Event event, Arguments&... arguments);
    template <class Event, class... Arguments>
    bool TellUntilHandled(Event event, Arguments&... arguments);

    std::vector<std::shared_ptr<Extension>> extensions_;
    ExtensionAPI* editor_ = nullptr;  // while started
};
