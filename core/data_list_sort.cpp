// Sorting the elements of a list.
#include <algorithm>
#include <cmath>
#include <new>
#include <numeric>

#include "core/conversions.h"
#include "core/data_list.h"
#include "core/engine_services.h"
#include "core/status.h"

namespace {

// Adjacent elements change places until a pass finds nothing more to change. The first pass meets
// every pair of unlike types, which ends the sort; what remains then is left as it stands. Types
// that have a complete order need that pass only to find out: a stable sort does the rest.
class Sorter {
  public:
    Sorter(const EVarData* slots, std::vector<int32_t>& order, uint32_t ascending,
           uint32_t caseFlag, uint32_t plain)
        : slots_(slots), order_(order), ascending_(ascending), caseFlag_(caseFlag), plain_(plain) {}

    int32_t Run() {
        for (size_t limit = order_.size(); limit > 1 && !status_; --limit) {
            if (!Pass(limit)) break;
            if (!status_ && HasCompleteOrder()) {
                std::stable_sort(order_.begin(), order_.end(),
                                 [this](int32_t a, int32_t b) { return MustChange(b, a); });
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
        DPKTSTR* a = slots_[first].data;
        DPKTSTR* b = slots_[second].data;
        if (!a || !b) return a != nullptr;  // empty elements travel to the front
        const int32_t order =
            a->typeCode == b->typeCode ? ComparePackets(a, b, nullptr, caseFlag_, plain_) : -2;
        if (order == -2) {
            status_ = Status::WrongDataType;
            return false;
        }
        return ascending_ ? order > 0 : order < 0;
    }
    bool HasCompleteOrder() const {
        const DPKTSTR* last = slots_[order_.back()].data;
        if (!last) return true;
        switch (last->typeCode) {
            case DataType::Integer:
            case DataType::Metric:
            case DataType::String:
                return true;
            case DataType::Real:
                return std::none_of(order_.begin(), order_.end(), [this](int32_t place) {
                    const DPKTSTR* value = slots_[place].data;
                    return value && std::isnan(value->value.real);
                });
        }
        return false;
    }

    const EVarData* slots_;
    std::vector<int32_t>& order_;
    uint32_t ascending_, caseFlag_, plain_;
    int32_t status_ = 0;
};

}  // namespace

// Values that cannot be ordered end the sort without failing it; the run's ErrorCode tells.
static int32_t ReportSort(THRSTR* run, int32_t status) {
    if (status != Status::WrongDataType) return status;
    engineServices.setErrorCode(RunOrCurrent(run), status);
    return 0;
}

// The order that the sort found when it ended, with what ended it.
int32_t ZymVarDataList::SortOrder(uint32_t ascending, uint32_t caseFlag, uint32_t plain,
                                  std::vector<int32_t>& order) {
    try {
        order.resize(count);
    } catch (const std::bad_alloc&) {
        return Status::MemoryFailure;
    }
    std::iota(order.begin(), order.end(), 0);
    return storage ? Sorter(storage.get(), order, ascending, caseFlag, plain).Run() : 0;
}

int32_t ZymVarDataList::Sort(THRSTR* run, uint32_t ascending, uint32_t caseFlag, uint32_t plain) {
    if (!storage || count < 2) return 0;
    std::vector<int32_t> order;
    const int32_t status = SortOrder(ascending, caseFlag, plain, order);
    if (status == Status::MemoryFailure) return status;
    std::vector<DPKTSTR*> values(count);
    for (int32_t i = 0; i < count; ++i) values[i] = storage[order[i]].data;
    for (int32_t i = 0; i < count; ++i) storage[i].PlaceData(values[i]);
    return ReportSort(run, status);
}

int32_t ZymVarDataList::SortIndirect(THRSTR* run, uint32_t ascending, uint32_t caseFlag,
                                     uint32_t plain, DataPacket* holder) {
    std::vector<int32_t> order;
    if (int32_t status = SortOrder(ascending, caseFlag, plain, order))
        return ReportSort(run, status);
    for (int32_t& position : order) ++position;
    const HostIntList positions{static_cast<uint32_t>(order.size()), order.data()};
    return holder->SetInts(run, &positions);
}
