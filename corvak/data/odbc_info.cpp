#include "corvak/data/odbc_info.h"

#include "corvak/iface/ext_types.h"

namespace corvak {

static OwnedObject<EOdbcInfo> theInfo;

// Nobody's run: it outlives them all.
EOdbcInfo& EOdbcInfo::Get() {
    const CallScope scope(nullptr, nullptr);
    if (!theInfo) theInfo.reset(new EOdbcInfo);
    return *theInfo;
}

void EOdbcInfo::Drop() {
    theInfo.reset();
}

EOdbcInfo::EOdbcInfo() : ExtObject(ExtTypeId::OdbcInfo, false) {}

const Property EOdbcInfo::properties[] = {
    {"DriverList", Reads<&EOdbcInfo::GetList<SQLDriversW, Column::Name>>},
    {"DriverAttrList", Reads<&EOdbcInfo::GetList<SQLDriversW, Column::Description>>},
    {"DsnList", Reads<&EOdbcInfo::GetList<SQLDataSourcesW, Column::Name>>},
    {"DsnDescList", Reads<&EOdbcInfo::GetList<SQLDataSourcesW, Column::Description>>},
    {"OdbcVersion", Reads<&EOdbcInfo::GetVersion>},
};
const Members EOdbcInfo::members{properties};

int32_t EOdbcInfo::GetProperty(std::string_view name, Result& result) {
    const int32_t status = ExtObject::GetProperty(name, result);
    return status == Status::UnknownProperty ? Status::InvalidProperty : status;
}

// A driver's attributes come as texts one after the other, each with its end.
static std::wstring JoinTexts(const wchar_t* texts) {
    std::wstring joined;
    for (; *texts; texts += std::wcslen(texts) + 1) {
        if (!joined.empty()) joined += L'|';
        joined += texts;
    }
    return joined;
}

template <auto list, EOdbcInfo::Column column>
int32_t EOdbcInfo::GetList(Result& result) {
    if (!OdbcEnvironment()) return result.Set(0);
    std::vector<std::string> texts;
    std::vector<wchar_t> name(400), description(4000);
    const auto next = [&](SQLUSMALLINT direction) {
        std::fill(description.begin(), description.end(), 0);
        return SQL_SUCCEEDED(list(OdbcEnvironment(), direction, name.data(),
                                  static_cast<SQLSMALLINT>(name.size()), nullptr,
                                  description.data(),
                                  static_cast<SQLSMALLINT>(description.size() - 2), nullptr));
    };
    for (bool more = next(SQL_FETCH_FIRST); more; more = next(SQL_FETCH_NEXT))
        texts.push_back(SystemTextFromWide(column == Column::Name ? std::wstring(name.data())
                                                                  : JoinTexts(description.data())));
    return texts.empty() ? 0 : result.Set(texts);
}

}  // namespace corvak
