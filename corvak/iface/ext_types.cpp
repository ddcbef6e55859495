#include "corvak/iface/ext_types.h"

#include "corvak/data/active_x_object.h"
#include "corvak/data/database.h"
#include "corvak/data/date_time.h"
#include "corvak/data/file_info.h"
#include "corvak/data/query.h"
#include "corvak/data/time_span.h"

namespace corvak {

template <class Object>
static ExtObject* Make(int32_t id) {
    if constexpr (std::is_constructible_v<Object, int32_t>)
        return new Object(id);
    else
        return new Object;
}

static const ExtType types[] = {
    {ExtTypeId::DateTime, "EDATETIME", Make<EDateTime>},
    {ExtTypeId::TimeSpan, "ETIMESPAN", Make<ETimeSpan>},
    {ExtTypeId::FileInfo, "EFILEINFO", Make<EFileInfo>},
    {40010, "EFORM"},
    {40101, "EPanel"},
    {40120, "EBUTTON"},
    {40121, "EEDIT"},
    {40134, "EMEdit"},
    {40135, "ERichEdit"},
    {40122, "ELABEL"},
    {40139, "ERectCtrl"},
    {40140, "EImageBox"},
    {40123, "ELISTBOX"},
    {40124, "ESCROLLBAR"},
    {40125, "ECHECKBOX"},
    {40126, "ERADIOBUTTON"},
    {40127, "EGROUPBOX"},
    {40128, "EDROPDOWNBOX"},
    {40141, "ETABCTRL"},
    {40142, "EGridCtrl"},
    {40129, "EPROGRESSBAR"},
    {40136, "ETreeCtrl"},
    {40137, "EAnimateCtrl"},
    {40138, "EDateTimeCtrl"},
    {40130, "EMENUBAR"},
    {40131, "EMENU"},
    {40132, "EMENUITEM"},
    {40133, "EMENUSEPARATOR"},
    {ExtTypeId::OdbcInfo, "EODBCINFO", nullptr, false},
    {ExtTypeId::Database, "EDB", Make<EDb>},
    {ExtTypeId::Query, "EQUERY", Make<EQuery>},
    {ExtTypeId::QueryFieldList, "EQUERYFIELDLIST", nullptr, false},
    {ExtTypeId::QueryFieldItem, "EQUERYFIELDITEM", nullptr, false},
    {ExtTypeId::ActiveXObject, "EACTIVEXOBJECT", Make<EActiveXObject>},
};

std::span<const ExtType> ExtTypeTable() {
    return types;
}

const ExtType* FindExtType(int32_t id) {
    for (const ExtType& type : types)
        if (type.id == id) return &type;
    return nullptr;
}

const ExtType* FindExtType(std::string_view name) {
    for (const ExtType& type : types)
        if (IsOneOf(type.name, name)) return &type;
    return nullptr;
}

}  // namespace corvak
