// The place and size of what has none of its own: lines follow their points, and groups their
// members. Whoever moves or stretches them does so to the points and members.
#include <algorithm>
#include <cmath>
#include <span>

#include "host/symbols/numbers.h"
#include "standin/framemaker/layout/layout.h"
#include "standin/framemaker/objects/contents.h"
#include "standin/framemaker/objects/properties.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

// What sets one axis apart from the other, so that measuring and fitting are written once and
// serve both.
struct Direction {
    HostProperty begin;
    HostProperty size;
    HostMetric HostPoint::*coordinate;
};
// These constants have static storage, which lets Get, Set and AddRules take them by reference as
// template arguments.
constexpr Direction across{LocX, Width, &HostPoint::x};
constexpr Direction down{LocY, Height, &HostPoint::y};

// In 64 bits because a distance between two 32-bit places can be too large for 32: from
// -2000000000 to 2000000000 it is 4000000000.
struct Extent {
    int64_t begin;
    int64_t size;
};

std::span<const HostPoint> PointsOf(const Object& graphic) {
    const Value* points = graphic.Find(Points);
    if (!points) return {};
    return {points->Record().points.items, points->Record().points.count};
}

// Members are reached through the group's own chain, and an object without a first member is
// simply not visited. This lets the callers treat lines and groups alike.
template <class Visit>
void ForEachMember(const Contents& contents, const Object& group, Visit visit) {
    for (Object* member = contents.Find(group.Id(FirstGraphicInGroup)); member;
         member = contents.Find(member->Id(NextGraphicInGroup)))
        visit(*member);
}

// Spans the object's own points and, by calling itself, all that its members span. Points at 10,
// 40 and 25 give a begin of 10 and a size of 30.
Extent ExtentOf(const Contents& contents, const Object& graphic, const Direction& direction) {
    int64_t begin = INT64_MAX, end = INT64_MIN;
    for (const HostPoint& point : PointsOf(graphic)) {
        begin = std::min<int64_t>(begin, point.*direction.coordinate);
        end = std::max<int64_t>(end, point.*direction.coordinate);
    }
    ForEachMember(contents, graphic, [&](const Object& member) {
        const Extent one = ExtentOf(contents, member, direction);
        begin = std::min(begin, one.begin);
        end = std::max(end, one.begin + one.size);
    });
    // Begin is still above end when there were neither points nor members, and the stored numbers
    // count then. A single point makes them equal and gives size 0.
    if (begin <= end) return {begin, end - begin};
    return {graphic.Int(direction.begin), graphic.Int(direction.size)};
}

// Clamps before the cast, because converting a double that doesn't fit the integer type is
// undefined.
HostMetric ToMetric(double length) {
    return static_cast<HostMetric>(std::clamp<double>(std::round(length), INT32_MIN, INT32_MAX));
}

// What was within one extent is within another one afterwards. Points that had no distance are
// spread over the new one.
void Fit(const Contents& contents, Object& graphic, const Direction& direction, Extent from,
         Extent to) {
    // Going from begin 10 and size 30 to begin 100 and size 60, the scale is 2 and a point at 25
    // moves to 130. A size of 0 can't be divided by, so the scale is 0 and all places fall on the
    // new begin.
    const double scale = from.size ? double(to.size) / double(from.size) : 0;
    const auto moved = [&](HostMetric place) {
        return double(to.begin) + double(place - from.begin) * scale;
    };
    if (!PointsOf(graphic).empty()) {
        HostTypedValue copy = graphic.Find(Points)->Copy();
        const std::span points(copy.points.items, copy.points.count);
        // Four points on one spot that get a size of 30 are set 10 apart, at 0, 10, 20 and 30 from
        // the new begin. A lone point gets no step, as that would divide by 0.
        const double step =
            from.size || points.size() < 2 ? 0 : double(to.size) / (points.size() - 1);
        for (size_t i = 0; i < points.size(); ++i)
            points[i].*direction.coordinate =
                ToMetric(moved(points[i].*direction.coordinate) + step * double(i));
        graphic.Set(Points, Value(copy));
    }
    // Members get the extents of the whole group and not their own, so that they keep their places
    // relative to each other.
    ForEachMember(contents, graphic,
                  [&](Object& member) { Fit(contents, member, direction, from, to); });
    // The stored numbers are moved as well, since members without points, such as rectangles, have
    // nothing else to show their place. With no old size to scale, they take the whole new one.
    const double size = from.size ? graphic.Int(direction.size) * scale : double(to.size);
    graphic.Set(direction.begin, Value::Metric(ToMetric(moved(graphic.Int(direction.begin)))));
    graphic.Set(direction.size, Value::Metric(ToMetric(size)));
}

template <const Direction& direction, int64_t Extent::*part>
Value Get(const Target& target) {
    const Extent extent = ExtentOf(*FindContents(target.document), *target.object, direction);
    return Value::Metric(static_cast<HostMetric>(extent.*part));
}
// Changes one of the two numbers and keeps the other: a new begin shifts everything, a new size
// stretches it from the begin. A size of 0 is allowed, and a negative one is refused before
// anything moves.
template <const Direction& direction, int64_t Extent::*part>
int32_t Set(const Target& target, const Value& value) {
    const Contents& contents = *FindContents(target.document);
    const Extent from = ExtentOf(contents, *target.object, direction);
    Extent to = from;
    to.*part = value.Record().metric;
    if (to.size < 0) return HostErrors::OutOfRange;
    Fit(contents, *target.object, direction, from, to);
    return 0;
}

template <const Direction& direction>
void AddRules(PropertyRules& rules, HostObjectType type) {
    rules.Derive(type, direction.begin, Get<direction, &Extent::begin>,
                 Set<direction, &Extent::begin>);
    rules.Derive(type, direction.size, Get<direction, &Extent::size>,
                 Set<direction, &Extent::size>);
}

}  // namespace

void AddExtentRules(PropertyRules& rules) {
    for (HostObjectType type :
         {ObjectType::Line, ObjectType::Polyline, ObjectType::Polygon, ObjectType::Group}) {
        AddRules<across>(rules, type);
        AddRules<down>(rules, type);
    }
}

}  // namespace framemaker
