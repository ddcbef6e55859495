#include "corvak/iface/ext_types.h"

#include "corvak/data/active_x_object.h"
#include "corvak/data/database.h"
#include "corvak/data/date_time.h"
#include "corvak/data/file_info.h"
#include "corvak/data/query.h"
#include "corvak/data/time_span.h"
#include "corvak/forms/button.h"
#include "corvak/forms/controls/animation_control.h"
#include "corvak/forms/controls/date_time_control.h"
#include "corvak/forms/controls/grid_control.h"
#include "corvak/forms/controls/list_control.h"
#include "corvak/forms/controls/range_controls.h"
#include "corvak/forms/controls/tab_control.h"
#include "corvak/forms/controls/text_control.h"
#include "corvak/forms/controls/tree_control.h"
#include "corvak/forms/form.h"
#include "corvak/forms/menu.h"
#include "corvak/forms/static_controls.h"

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
    {ExtTypeId::Form, "EFORM", Make<EForm>},
    {ExtTypeId::Panel, "EPanel", Make<EPanel>},
    {40120, "EBUTTON", Make<EButton>},
    {40121, "EEDIT", Make<EEdit>},
    {40134, "EMEdit", Make<EMEdit>},
    {40135, "ERichEdit", Make<ERichEdit>},
    {40122, "ELABEL", Make<ELabel>},
    {40139, "ERectCtrl", Make<ERectCtrl>},
    {40140, "EImageBox", Make<EImageBox>},
    {40123, "ELISTBOX", Make<EListbox>},
    {40124, "ESCROLLBAR", Make<EScrollbar>},
    {40125, "ECHECKBOX", Make<ECheckbox>},
    {40126, "ERADIOBUTTON", Make<ERadioButton>},
    {40127, "EGROUPBOX", Make<EGroupbox>},
    {ExtTypeId::DropDownBox, "EDROPDOWNBOX", Make<EDropdownbox>},
    {40141, "ETABCTRL", Make<ETabCtrl>},
    {40142, "EGridCtrl", Make<EGridCtrl>},
    {40129, "EPROGRESSBAR", Make<EProgressbar>},
    {40136, "ETreeCtrl", Make<ETreeCtrl>},
    {40137, "EAnimateCtrl", Make<EAnimateCtrl>},
    {40138, "EDateTimeCtrl", Make<EDateTimeCtrl>},
    {ExtTypeId::MenuBar, "EMENUBAR", Make<EMenu>},
    {40131, "EMENU", Make<EMenu>},
    {40132, "EMENUITEM", Make<EMenuItem>},
    {ExtTypeId::MenuSeparator, "EMENUSEPARATOR", Make<EMenuItem>},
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
