// Sorting the elements of a list.
#include <algorithm>
#include <cmath>
#include <numeric>

#include "values/conversions.h"
#include "values/data_list.h"
#include "values/engine_services.h"

namespace {

// Adjacent elements change places until a pass finds nothing more to change. The first pass meets
// every pair of unlike types, which ends the sort; what remains then is left as it stands. Types
// that have a complete order need that pass only to find out: a stable sort does the rest.
class Sorter {
  public:
    Sorter(const ValueRow& values, std::vector<int32_t>& order, bool ascending, bool withCase)
        : values_(values), order_(order), ascending_(ascending), withCase_(withCase) {}

    int32_t Run() {
        for (size_t limit = order_.size(); limit > 1 && !status_; --limit) {
            if (!Pass(limit)) break;
            if (!status_ && HasCompleteOrder()) {
                SortAtOnce();
                break;
            }
        }
        return status_;
    }

  private:
    bool Pass(size_t limit) {
        bool changed = false;
        for (size_t i = 1; i < limit && !status_; ++i) {
            if (!MustChange(order_[i - 1], order_[i])) continue;
            std::swap(order_[i - 1], order_[i]);
            changed = true;
        }
        return changed;
    }
    bool MustChange(int32_t first, int32_t second) {
        const Value& a = At(first);
        const Value& b = At(second);
        if (a.IsEmpty() || b.IsEmpty()) return !a.IsEmpty();  // empty elements travel to the front
        const int32_t order = CompareValues(a, b, withCase_);
        if (order == NoOrder) {
            status_ = Status::WrongDataType;
            return false;
        }
        return ascending_ ? order > 0 : order < 0;
    }
    void SortAtOnce() {
        const Value& last = At(order_.back());
        if (last.Is(DataType::Integer)) return SortNumbers<DataType::Integer>();
        if (last.Is(DataType::Metric)) return SortNumbers<DataType::Metric>();
        if (last.Is(DataType::Real)) return SortNumbers<DataType::Real>();
        std::stable_sort(order_.begin(), order_.end(),
                         [this](int32_t a, int32_t b) { return MustChange(b, a); });
    }
    // Taken out of their values, numbers are compared much faster.
    template <uint32_t Type>
    void SortNumbers() {
        using Number = std::remove_cvref_t<decltype(At(0).template As<Type>())>;
        struct Element {
            Number number;
            int32_t place;
        };
        const auto first = std::stable_partition(
            order_.begin(), order_.end(), [this](int32_t place) { return At(place).IsEmpty(); });
        std::vector<Element> elements;
        elements.reserve(order_.end() - first);
        for (auto place = first; place != order_.end(); ++place)
            elements.push_back({At(*place).template As<Type>(), *place});
        std::stable_sort(elements.begin(), elements.end(),
                         [this](const Element& a, const Element& b) {
                             return ascending_ ? a.number < b.number : b.number < a.number;
                         });
        std::ranges::transform(elements, first, &Element::place);
    }
    bool HasCompleteOrder() const {
        const Value& last = At(order_.back());
        switch (last.Type()) {
            case DataType::Integer:
            case DataType::Metric:
            case DataType::Handle:
            case DataType::String:
            case DataType::Id:
            case DataType::TextLoc:
                return true;
            case DataType::Real:
                return std::none_of(values_.begin(), values_.end(), [](const Value& value) {
                    return value.Is(DataType::Real) && std::isnan(value.AsReal());
                });
        }
        return last.IsEmpty();
    }
    const Value& At(int32_t place) const {
        static const Value empty = Value::Empty();
        return static_cast<uint32_t>(place) < values_.Count() ? values_[place] : empty;
    }

    const ValueRow& values_;
    std::vector<int32_t>& order_;
    const bool ascending_, withCase_;
    int32_t status_ = 0;
};

// Values that cannot be ordered end the sort without failing it; the run's ErrorCode tells.
void ReportSort(THRSTR* run, int32_t status) {
    if (status) engineServices.setErrorCode(RunOrCurrent(run), status);
}

}  // namespace

int32_t ZymVarDataList::Sort(THRSTR* run, bool ascending, bool withCase) {
    if (count < 2 || !values.Count()) return 0;
    std::vector<int32_t> order(count);
    std::iota(order.begin(), order.end(), 0);
    ValueRow former = values;  // an object's own comparison may change the list
    former.SetCount(count);
    const int32_t status = Sorter(former, order, ascending, withCase).Run();
    ValueRow sorted;
    for (const int32_t place : order) sorted.Add(std::move(former[place]));
    values = std::move(sorted);
    SetCount(static_cast<int32_t>(order.size()));
    ReportSort(run, status);
    return 0;
}

Result ZymVarDataList::SortIndirect(THRSTR* run, bool ascending, bool withCase) const {
    std::vector<int32_t> order(count);
    std::iota(order.begin(), order.end(), 0);
    if (const int32_t status = Sorter(ValueRow(values), order, ascending, withCase).Run()) {
        ReportSort(run, status);
        return Value();
    }
    for (int32_t& position : order) ++position;
    return Value::CopyOf<DataType::Ints>({static_cast<uint32_t>(order.size()), order.data()});
}
