// What an extension hears of the editor. `ZedOVOved::Tell` tells it, from wherever something
// happens; without an extension nothing is told.
//
// An event that answers true has been handled: the editor leaves out what it would have done
// itself. After most events there is nothing left to do.
#pragma once

#include <cstdint>
#include <string>

class ExtensionAPI;
class FilePath;
class LexedDocument;

class Extension {
  public:
    virtual ~Extension() = default;

    // ---- Its own life ----
    virtual bool Start(ExtensionAPI& editor) = 0;  // the editor's window has been made
    virtual bool Finish() = 0;                     // and is about to go; nothing follows
    // Settings are read for another file: what was loaded for the last one no longer counts.
    virtual bool ClearScripts() = 0;
    virtual bool LoadScript(const FilePath& path) = 0;  // "extension." names it for the file

    // ---- Buffers, by their place in the table ----
    virtual bool BufferAdded(int32_t /*index*/) { return false; }  // for a file
    virtual bool BufferActivated(int32_t /*index*/) { return false; }
    virtual bool BufferRemoved(int32_t /*index*/) { return false; }

    // ---- Files ----
    virtual bool FileOpened(const FilePath& /*path*/) { return false; }
    virtual bool FileSwitched(const FilePath& /*path*/) { return false; }
    virtual bool FileSaving(const FilePath& /*path*/) { return false; }  // true: it has written it
    virtual bool FileSaved(const FilePath& /*path*/) { return false; }

    // ---- What the panes tell ----
    virtual bool CharAdded(int32_t /*character*/) { return false; }
    virtual bool SavePointReached() { return false; }
    virtual bool SavePointLeft() { return false; }
    // Only of files that have no language. `style` is that of the character above the range.
    virtual bool StyleNeeded(int32_t /*start*/, int32_t /*length*/, int32_t /*style*/,
                             LexedDocument& /*text*/) {
        return false;
    }
    virtual bool DoubleClicked() { return false; }
    virtual bool UpdatedUI() { return false; }
    virtual bool MarginClicked() { return false; }
    // From a list of type 3 or above.
    virtual bool UserListSelected(int32_t /*type*/, const std::string& /*text*/) { return false; }

    // ---- Commands, macros and settings ----
    virtual bool CommandRun(const std::string& /*command*/) { return false; }
    // "macro:record" and the like: pane/macros.h.
    virtual bool MacroEvent(const std::string& /*verb*/, const std::string& /*text*/) {
        return false;
    }
    virtual bool PropertyChanged(const std::string& /*text*/) { return false; }  // "dyn:key=value"
};
