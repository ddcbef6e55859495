// Lets another program, the director, follow the editor and steer it. They speak in lines of the
// form "verb:argument", which WM_COPYDATA carries:
//
//     director.hwnd=1234                      the editor's properties name the director's window
//     < identity:5678                         the editor's window for the director
//     > open:C:\\scripts\\a.dvq               a director command (shell/command_line.h)
//     < opened:C:\\scripts\\a.dvq
//     > :4321:askfilename:                    asked for the window 4321
//     < :4321:filename:C:\\scripts\\a.dvq     to which the answer goes
//     > closing:                              the director leaves
//
// A backslash begins an escape, such as "\t". Only windows of the director's process may command;
// whoever asks for itself may ask, but no more.
//
// Most events come out of the middle of something, such as a save. What the director answers to
// them waits until that is done, and so does everything while a question is open. What it answers
// to commands and macros, it answers at once.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "editor/extensions/extension.h"

struct HWND__;

class DirectorExtension : public Extension, public std::enable_shared_from_this<DirectorExtension> {
  public:
    explicit DirectorExtension(HWND__* editorWindow) : editorWindow_(editorWindow) {}
    ~DirectorExtension() override { DirectorExtension::Finish(); }

    // When there is none: "director.hwnd" may have changed. A window that has gone doesn't come
    // back with the next event, so each value counts once.
    void LookForDirector();

    bool Start(ExtensionAPI& editor) override;
    bool Finish() override;
    bool ClearScripts() override { return false; }
    bool LoadScript(const FilePath&) override { return false; }
    bool FileOpened(const FilePath& path) override;
    bool FileSwitched(const FilePath& path) override;
    bool FileSaved(const FilePath& path) override;
    bool CommandRun(const std::string& command) override;
    bool MacroEvent(const std::string& verb, const std::string& text) override;
    bool PropertyChanged(const std::string& text) override;

    // ---- What its window hears ----
    void Hear(std::string_view text, HWND__* sender);
    void HandleWaitingLines();

  private:
    struct Line {
        std::string text;
        HWND__* sender;
    };

    HWND__* Director();  // null when it has gone
    bool Notify(const std::string& verb, const std::string& text);
    void Send(const std::string& text);
    void SendTo(HWND__* receiver, const std::string& text) const;

    bool IsBusy() const;
    void HandleLine(const Line& line);
    bool MayCommand(HWND__* sender, HWND__* correspondent, std::string_view command);
    void Perform(const std::string& command);
    void MeetDirector(HWND__* window);
    void LoseDirector();

    HWND__* const editorWindow_;
    ExtensionAPI* editor_ = nullptr;  // while started
    HWND__* window_ = nullptr;        // hears the director
    HWND__* director_ = nullptr;
    HWND__* correspondent_ = nullptr;  // while a line is handled that names one
    std::string lastValue_;            // of "director.hwnd"
    bool startedByDirector_ = false;   // then the editor closes with the director
    bool shuttingDown_ = false;
    int notifying_ = 0;
    std::vector<Line> waiting_;
};
