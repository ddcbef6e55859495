#include "host/statements/values/value_options.h"
#include "host/statements/values/values.h"
#include "hostkit/metrics.h"

using namespace ValueOption;

namespace {

constexpr HostTab BlankTab = {0, 1, nullptr, '.'};

// What a tab has beside its position. The first leader counts.
int32_t TakeTabPart(THRSTR* run, int32_t code, ZymCommandOption& option, HostTab& tab) {
    switch (code) {
        case TabLeader:
            return tab.leader ? 0 : TakeOption<GetArgAsString>(run, option, &tab.leader);
        case TabDecimal:
            return TakeOption<ArgAs<uint8_t, GetArgAsFirstByte>>(run, option, &tab.decimal);
        case TabType:
            return TakeOption<ArgAs<uint8_t, GetArgAsInt>>(run, option, &tab.alignment);
    }
    return 0;
}

int32_t CompleteTab(HostTab& tab) {
    if (!tab.leader) tab.leader = StrDup("");
    return tab.leader ? 0 : Status::MemoryFailure;
}

}  // namespace

int32_t NewTabValue(THRSTR* run, ZymCommand* command, int32_t) {
    const ZymCommandOption* target = nullptr;
    OwnedRecord<HostTab> tab(BlankTab);
    const int32_t status =
        WalkValueOptions(run, command, &target, [&](int32_t code, ZymCommandOption& option) {
            switch (code) {
                case Given:
                case IntValue:
                case CharValue:
                case X:
                case TabPosition:
                    return TakeOption<GetArgAsMetric>(run, option, &tab.record.position);
            }
            return TakeTabPart(run, code, option, tab.record);
        });
    if (status || !target) return MissingParameter(run, command, "Data Name");
    if (!tab.record.position) tab.record.position = HostOnePoint;
    const int32_t error = CompleteTab(tab.record);
    return error ? error : AssignValue<DataType::Tab>(run, target, tab.record);
}

int32_t NewPointValue(THRSTR* run, ZymCommand* command, int32_t) {
    const ZymCommandOption* target = nullptr;
    HostPoint point{};
    const int32_t status =
        WalkValueOptions(run, command, &target, [&](int32_t code, ZymCommandOption& option) {
            switch (code) {
                case Given:
                case IntValue:
                case CharValue:
                case X:
                case TabPosition:
                    return TakeOption<GetArgAsMetric>(run, option, &point.x);
                case Y:
                    return TakeOption<GetArgAsMetric>(run, option, &point.y);
            }
            return 0;
        });
    if (status || !target) return MissingParameter(run, command, "Data Name");
    return AssignValue<DataType::Point>(run, target, point);
}

int32_t NewPointListValue(THRSTR* run, ZymCommand* command, int32_t) {
    const ZymCommandOption* target = nullptr;
    ItemSeries<HostPoint> points;
    int32_t status =
        WalkValueOptions(run, command, &target, [&](int32_t code, ZymCommandOption& option) {
            switch (code) {
                case Given:
                case X:
                    if (const int32_t error = points.BeginItem()) return error;
                    return TakeOption<GetArgAsMetric>(run, option, &points.current.record.x);
                case Y:
                    return TakeOption<GetArgAsMetric>(run, option, &points.current.record.y);
            }
            return 0;
        });
    if (!status) status = points.CloseItem();
    if (status || !target) return MissingParameter(run, command, "Data Name");
    return AssignValue<DataType::Points>(run, target, points.items.record);
}

int32_t NewTabListValue(THRSTR* run, ZymCommand* command, int32_t) {
    const ZymCommandOption* target = nullptr;
    ItemSeries<HostTab> tabs(BlankTab);
    int32_t status =
        WalkValueOptions(run, command, &target, [&](int32_t code, ZymCommandOption& option) {
            switch (code) {
                case Given:
                case X:
                case TabPosition:
                    if (const int32_t error = tabs.BeginItem()) return error;
                    return TakeOption<GetArgAsMetric>(run, option, &tabs.current.record.position);
            }
            return TakeTabPart(run, code, option, tabs.current.record);
        });
    if (!status) status = tabs.CloseItem();
    if (status || !target) return MissingParameter(run, command, "Data Name");
    HostTabList& list = tabs.items.record;
    for (uint32_t i = 0; i < list.count; ++i)
        if (const int32_t error = CompleteTab(list.items[i])) return error;
    return AssignValue<DataType::Tabs>(run, target, list);
}
