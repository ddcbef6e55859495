// `EEdit`, `EMEdit` and `ERichEdit`: fields for text, of one line, of many, and with looks.
//
// Scripts count characters from 1, in the text that they read. This file counts places from 0, in
// units of UTF-16: of the window's text, or of the stored one without a window. `CharactersUpTo`
// and `PlaceOf` lead from one to the other.
//
// Windows shows a line's end only where there is CR LF, or CR in a rich edit. Scripts write LF
// alone as well. So the window gets what it needs, and a script reads the line ends that it wrote.
#pragma once

#include <optional>
#include <string>

#include "corvak/forms/control.h"
#include "corvak/forms/controls/text_in_file.h"

namespace corvak {

class ETextControl : public EControl {
  public:
    explicit ETextControl(int32_t typeId);

    void MarkChildren() override;
    int32_t ContentWidth() const override;
    int32_t ContentHeight() const override;
    void OnWindowMade() override;
    void SaveWindowState() override;
    void RestoreWindowState() override;
    bool OnCommand(int32_t code) override;

  protected:
    struct Selection {
        int32_t start = 0;
        int32_t end = 0;
    };

    // The window's line end; null when it has one line only.
    virtual const wchar_t* LineEnd() const = 0;
    // The text as the window counts its places.
    virtual std::wstring Shown() const;
    virtual void Show(const std::wstring& text);
    virtual void ReplaceSelection(const std::wstring& text);
    virtual int32_t LineOf(int32_t place) const;
    // A line of it, from 0 on.
    std::wstring ShownLine(int32_t line) const;
    int32_t StartOfLine(int32_t line) const;

    Selection GetSelection() const;
    void SetSelection(Selection selection);
    void Insert(const std::wstring& text);
    int32_t CharactersUpTo(int32_t place) const;
    int32_t PlaceOf(int32_t characters) const;
    // What the user did, not what was restored.
    bool FireChange(const EventHandler& handler) { return !restoring_ && FireHandler(handler); }

    static const Members members;
    static const Members membersWithLines;  // for those with several

  private:
    std::wstring ForWindow(const std::wstring& text) const;
    std::wstring ForScript(const std::wstring& text) const;
    void NoteLineEnds(const std::wstring& text);
    std::wstring GetWideText() const;
    std::wstring GetStoredSelection() const;
    void ReplaceStored(Selection selection, const std::wstring& text);

    std::string GetText() const;
    void SetText(const std::string& text);
    void Correct(const std::wstring& text);
    std::string GetSelectedText() const;
    void SetSelectedText(const std::string& text);
    bool GetModified() const;
    void SetModified(bool modified);
    int32_t GetStart() const { return CharactersUpTo(GetSelection().start) + 1; }
    void SetStart(int32_t position);
    int32_t GetEnd() const { return CharactersUpTo(GetSelection().end) + 1; }
    void SetEnd(int32_t position);

    int32_t GetLineCount() const;
    int32_t GetCurrentLine() const;
    void SetCurrentLine(int32_t line);
    int32_t GetCurrentColumn() const;
    void SetCurrentColumn(int32_t column);
    int32_t GetLine(const std::optional<int32_t>& number, Result& result);

    void InsertText(const std::optional<std::string>& text);
    void Undo(Result& result);
    void Clear(Result& result);
    void Cut(Result& result);
    void Copy(Result& result);
    void Paste(Result& result);
    void SelectAll(Result& result);
    int32_t LoadTextFromFile(const std::optional<std::string>& fileName);
    int32_t SaveTextToFile(Arguments arguments);

    static const Property properties[];
    static const Method methods[];
    static const Property lineProperties[];
    static const Method lineMethods[];

    std::wstring text_;
    Selection selection_;
    bool modified_ = false;
    int32_t lineCount_ = 0;
    bool feedsOnly_ = false;  // the script writes LF alone
    bool restoring_ = false;
    bool changing_ = false;  // `onChange_` is running, and may change the text itself
    TextFile file_;
    EventHandler onChange_;
};

class EEdit : public ETextControl {
  public:
    using ETextControl::ETextControl;
    const Members& GetMembers() const override { return members; }
    const char* ClassName() const override { return "EEdit"; }
    const wchar_t* WindowClass() const override { return L"EDIT"; }
    DWORD WindowStyle() const override;
    KeyUse UseCharacter(wchar_t character, bool ctrl) override;

  protected:
    const wchar_t* LineEnd() const override { return nullptr; }

    bool horizontalScroll_ = false;
    bool verticalScroll_ = false;

  private:
    static const Property properties[2];

    template <bool EEdit::*flag, DWORD bit>
    int32_t SetFlag(const Value& value) {
        const int32_t status = ToggleStyleBit(value, this->*flag, bit);
        ReapplyStyle();  // which may have the bit anyway
        return status;
    }

    static const Members members;
};

class EMEdit : public EEdit {
  public:
    using EEdit::EEdit;
    const Members& GetMembers() const override { return members; }
    const char* ClassName() const override { return "EMEdit"; }
    DWORD WindowStyle() const override;
    KeyUse UseCharacter(wchar_t character, bool ctrl) override;

  protected:
    const wchar_t* LineEnd() const override { return L"\r\n"; }

  private:
    // Its window breaks the lines as it did when it was made.
    template <bool EEdit::*flag>
    int32_t SetScroll(const Value& value) {
        return SetFixedFlag(value, this->*flag);
    }

    static const Property properties[2];
    static const Members members;
};

class ERichEdit : public ETextControl {
  public:
    using ETextControl::ETextControl;
    const Members& GetMembers() const override { return members; }
    const char* ClassName() const override { return "ERichEdit"; }
    void MarkChildren() override;
    const wchar_t* WindowClass() const override;
    DWORD WindowStyle() const override;
    void OnWindowMade() override;
    bool OnNotify(NMHDR& notification, LRESULT& answer) override;

  protected:
    const wchar_t* LineEnd() const override { return L"\r"; }
    std::wstring Shown() const override;
    void Show(const std::wstring& text) override;
    void ReplaceSelection(const std::wstring& text) override;
    int32_t LineOf(int32_t place) const override;

  private:
    void Put(const std::wstring& text, DWORD flags);
    void PasteRtf(Result& result);
    int32_t FindText(Arguments arguments, Result& result);

    static const Property properties[];
    static const Method methods[];
    static const Members members;

    EventHandler onSelChange_;
};

}  // namespace corvak
