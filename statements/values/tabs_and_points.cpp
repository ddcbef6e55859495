#include "hostkit/metrics.h"
#include "statements/values/value_options.h"
#include "statements/values/values.h"

namespace {

constexpr HostTab BlankTab = {0, 1, nullptr, '.'};

struct NewTab {
    OwnedRecord<HostTab> tab{BlankTab};
    const ZymCommandOption* target = nullptr;

    HostTab& Current() { return tab.record; }
};
struct NewTabs {
    ItemSeries<HostTab> tabs{BlankTab};
    const ZymCommandOption* target = nullptr;

    HostTab& Current() { return tabs.current.record; }
};

template <class Made>
int32_t TakePosition(THRSTR* run, ZymCommandOption& option, Made& made) {
    return TakeOption<GetArgAsMetric>(run, option, &made.Current().position);
}
int32_t BeginTab(THRSTR* run, ZymCommandOption& option, NewTabs& made) {
    const int32_t status = made.tabs.BeginItem();
    return status ? status : TakePosition(run, option, made);
}
// The first leader counts.
template <class Made>
int32_t TakeLeader(THRSTR* run, ZymCommandOption& option, Made& made) {
    char*& leader = made.Current().leader;
    return leader ? 0 : TakeOption<GetArgAsString>(run, option, &leader);
}
template <class Made>
int32_t TakeDecimal(THRSTR* run, ZymCommandOption& option, Made& made) {
    return TakeOption<ArgAs<uint8_t, GetArgAsFirstByte>>(run, option, &made.Current().decimal);
}
template <class Made>
int32_t TakeType(THRSTR* run, ZymCommandOption& option, Made& made) {
    return TakeOption<ArgAs<uint8_t, GetArgAsInt>>(run, option, &made.Current().alignment);
}

constexpr OptionRow<NewTab> TabOptions[] = {
    {"NewVar", FillTarget<&NewTab::target>},
    {"Value", TakePosition},
    {"Val", TakePosition},
    {PositionalOptionName, TakePosition},
    {"IntValue", TakePosition},
    {"CharValue", TakePosition},
    {"X", TakePosition},
    {"Tab", TakePosition},
    {"TabLeader", TakeLeader},
    {"Leader", TakeLeader},
    {"TabDecimal", TakeDecimal},
    {"Decimal", TakeDecimal},
    {"TabType", TakeType},
    {"Type", TakeType},
};
constexpr OptionRow<NewTabs> TabListOptions[] = {
    {"NewVar", FillTarget<&NewTabs::target>},
    {"Value", BeginTab},
    {"Val", BeginTab},
    {PositionalOptionName, BeginTab},
    {"X", BeginTab},
    {"Tab", BeginTab},
    {"TabLeader", TakeLeader},
    {"Leader", TakeLeader},
    {"TabDecimal", TakeDecimal},
    {"Decimal", TakeDecimal},
    {"TabType", TakeType},
    {"Type", TakeType},
};

int32_t CompleteTab(HostTab& tab) {
    if (!tab.leader) tab.leader = StrDup("");
    return tab.leader ? 0 : Status::MemoryFailure;
}

struct NewPoint {
    HostPoint point{};
    const ZymCommandOption* target = nullptr;
};
struct NewPoints {
    ItemSeries<HostPoint> points;
    const ZymCommandOption* target = nullptr;
};

template <auto Coordinate>
int32_t TakeCoordinate(THRSTR* run, ZymCommandOption& option, NewPoint& made) {
    return TakeOption<GetArgAsMetric>(run, option, &(made.point.*Coordinate));
}
int32_t BeginPoint(THRSTR* run, ZymCommandOption& option, NewPoints& made) {
    const int32_t status = made.points.BeginItem();
    return status ? status : TakeOption<GetArgAsMetric>(run, option, &made.points.current.record.x);
}
int32_t TakeHeight(THRSTR* run, ZymCommandOption& option, NewPoints& made) {
    return TakeOption<GetArgAsMetric>(run, option, &made.points.current.record.y);
}

constexpr OptionRow<NewPoint> PointOptions[] = {
    {"NewVar", FillTarget<&NewPoint::target>},
    {"Value", TakeCoordinate<&HostPoint::x>},
    {"Val", TakeCoordinate<&HostPoint::x>},
    {PositionalOptionName, TakeCoordinate<&HostPoint::x>},
    {"IntValue", TakeCoordinate<&HostPoint::x>},
    {"CharValue", TakeCoordinate<&HostPoint::x>},
    {"X", TakeCoordinate<&HostPoint::x>},
    {"Tab", TakeCoordinate<&HostPoint::x>},
    {"Y", TakeCoordinate<&HostPoint::y>},
};
constexpr OptionRow<NewPoints> PointListOptions[] = {
    {"NewVar", FillTarget<&NewPoints::target>}, {"Value", BeginPoint}, {"Val", BeginPoint},
    {PositionalOptionName, BeginPoint},         {"X", BeginPoint},     {"Y", TakeHeight},
};

}  // namespace

int32_t NewTabValue(THRSTR* run, ZymCommand* command, int32_t) {
    NewTab made;
    if (FillFromValueOptions(run, command, TabOptions, made) || !made.target)
        return MissingParameter(run, command, "Data Name");
    HostTab& tab = made.tab.record;
    if (!tab.position) tab.position = HostOnePoint;
    const int32_t error = CompleteTab(tab);
    return error ? error : AssignValue<DataType::Tab>(run, made.target, tab);
}

int32_t NewPointValue(THRSTR* run, ZymCommand* command, int32_t) {
    NewPoint made;
    if (FillFromValueOptions(run, command, PointOptions, made) || !made.target)
        return MissingParameter(run, command, "Data Name");
    return AssignValue<DataType::Point>(run, made.target, made.point);
}

int32_t NewPointListValue(THRSTR* run, ZymCommand* command, int32_t) {
    NewPoints made;
    int32_t status = FillFromValueOptions(run, command, PointListOptions, made);
    if (!status) status = made.points.CloseItem();
    if (status || !made.target) return MissingParameter(run, command, "Data Name");
    return AssignValue<DataType::Points>(run, made.target, made.points.items.record);
}

int32_t NewTabListValue(THRSTR* run, ZymCommand* command, int32_t) {
    NewTabs made;
    int32_t status = FillFromValueOptions(run, command, TabListOptions, made);
    if (!status) status = made.tabs.CloseItem();
    if (status || !made.target) return MissingParameter(run, command, "Data Name");
    HostTabList& list = made.tabs.items.record;
    for (uint32_t i = 0; i < list.count; ++i)
        if (const int32_t error = CompleteTab(list.items[i])) return error;
    return AssignValue<DataType::Tabs>(run, made.target, list);
}
