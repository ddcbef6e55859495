// `EFILEINFO`: walks through the files that match a name or a pattern, and tells about each.
#pragma once

#include "base/windows_api.h"

#include "corvak/iface/ext_object.h"

namespace corvak {

class EFileInfo : public ExtObject {
  public:
    EFileInfo();
    ~EFileInfo() override { EndSearch(); }

    int32_t Create(Arguments values) override;
    const Members& GetMembers() const override { return members; }
    std::string Text() const override { return "EFILEINFO{" + GetPath() + "}"; }
    int32_t GetProperty(std::string_view name, Result& result) override;
    int32_t SetProperty(std::string_view name, const Value& value) override;
    int32_t Run(std::string_view method, Arguments arguments, Result& result) override;

  private:
    void SetPattern(const std::string& pattern);
    void StartSearch();
    void EndSearch();
    int32_t GetNext(Result& result);
    int32_t Refresh(Result& result);

    std::string GetName() const;
    std::string GetTitle() const;
    std::string GetPath() const;
    std::string GetUrl() const { return "file://" + GetPath(); }
    int32_t GetLength(Result& result) const;
    bool IsDots() const;
    template <FILETIME WIN32_FIND_DATAW::*time>
    int32_t GetTime(Result& result);
    template <DWORD attribute>
    bool HasAttribute() const {
        return file_.dwFileAttributes & attribute;
    }

    static const Property properties[];
    static const Method methods[];
    static const Members members;

    std::string pattern_;
    std::string root_;  // the folder that is searched
    HANDLE search_ = INVALID_HANDLE_VALUE;
    WIN32_FIND_DATAW file_{};  // the current file
    WIN32_FIND_DATAW next_{};
    bool found_ = false;    // the search began with a file
    bool present_ = false;  // there is a current file
    bool hasNext_ = false;
};

}  // namespace corvak
