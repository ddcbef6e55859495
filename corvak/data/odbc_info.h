// `EODBCINFO`: the drivers and data sources of this machine. Scripts name the type itself; there is
// one object, which is the library's.
#pragma once

#include "corvak/data/odbc.h"
#include "corvak/iface/ext_object.h"

namespace corvak {

class EOdbcInfo : public ExtObject {
  public:
    static EOdbcInfo& Get();
    static void Drop();

    int32_t Create(Arguments) override { return 0; }
    const Members& GetMembers() const override { return members; }
    int32_t GetProperty(std::string_view name, Result& result) override;
    int32_t SetProperty(std::string_view, const Value&) override { return Status::InvalidProperty; }
    bool CanDelete() const override { return false; }

  private:
    EOdbcInfo();

    // The names, or what is said about each.
    enum class Column { Name, Description };
    template <auto list, Column column>
    int32_t GetList(Result& result);
    int32_t GetVersion() const { return OdbcVersion(); }

    static const Property properties[];
    static const Members members;
};

}  // namespace corvak
