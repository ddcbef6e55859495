// A dialog of the editor, made from a template in the library of resources. One class for each; it
// lives as long as its window.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

struct HWND__;
class DialogOwner;

// In the encoding of names and paths.
std::string DialogItemText(HWND__* dialog, int32_t id);

class EditorDialog {
  public:
    explicit EditorDialog(DialogOwner& editor) : editor_(editor) {}
    EditorDialog(const EditorDialog&) = delete;
    EditorDialog& operator=(const EditorDialog&) = delete;
    virtual ~EditorDialog() = default;

    // The result is the command that ended it; -1 when it can't be made, which the user is told.
    int32_t RunModal(const wchar_t* name);
    // Stays open beside the editor. `handle` is the window's for as long as it is there.
    static bool Open(std::unique_ptr<EditorDialog> dialog, const wchar_t* name, HWND__*& handle);

  protected:
    virtual void Initialise() {}
    // A button, or the close box (2). `notification` tells what else happened to a control.
    virtual void Command(int32_t id, int32_t notification) = 0;
    virtual void HotKey(int32_t /*id*/) {}
    void Close(int32_t result);

    // ---- Controls ----
    HWND__* Item(int32_t id) const;
    // Fields for what is searched speak UTF-8; others hold names and paths.
    std::string ReadItemTextUtf8(int32_t id) const;
    void WriteItemTextUtf8(int32_t id, const std::string& text) const;
    std::string ReadItemText(int32_t id) const;
    void WriteItemText(int32_t id, const std::string& text) const;
    std::optional<int32_t> ReadNumber(int32_t id) const;  // nothing without one
    void WriteNumber(int32_t id, int32_t number) const;
    void LimitText(int32_t id, int32_t characters) const;
    bool IsChecked(int32_t id) const;
    void Check(int32_t id, bool on) const;
    void Enable(int32_t id, bool enabled) const;
    void FillCombo(int32_t id, const std::vector<std::string>& texts, bool selectFirst) const;

    DialogOwner& editor_;
    HWND__* window_ = nullptr;

  private:
    static intptr_t __stdcall Procedure(HWND__* window, uint32_t message, uintptr_t first,
                                        intptr_t second);
    static intptr_t Handle(HWND__* window, uint32_t message, uintptr_t first, intptr_t second);
    void TranslateTexts() const;
    void CarryOut(int32_t command, int32_t notification);

    HWND__** handle_ = nullptr;  // of a modeless dialog, which owns itself
    int32_t commands_ = 0;       // that are being carried out
};
