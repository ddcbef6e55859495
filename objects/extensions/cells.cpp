#include "objects/extensions/cells.h"

#include <algorithm>
#include <span>
#include <vector>

#include "values/called_values.h"
#include "values/data_list.h"
#include "values/data_space.h"
#include "values/reference.h"
#include "values/type_table.h"
#include "values/zym_object.h"

namespace {

struct Cell : DPKTSTR {
    Value content;
    uint64_t number = 0;  // in the order in which cells were made; 0 for one that is gone
    // The place in the ring of loose cells, the newest one first. A slot's cell leaves it when
    // somebody comes by.
    Cell* next = nullptr;
    Cell** link = nullptr;
    uint32_t holders = 0;  // the engine's `PassedCell`s, and the list that the cell stands in
    std::vector<DPKTSTR*> elements;  // of a list

    // What a library may read of the value.
    void Show();
    void Unlink();
};

// ---- Their memory ----

class CellMemory {
  public:
    Cell* Take() {
        if (waiting_ < FewestWaiting) MakeRoom();
        --waiting_;
        Cell* cell = first_;
        first_ = std::exchange(cell->next, nullptr);
        return cell;
    }
    void GiveBack(Cell* cell) {
        cell->next = nullptr;
        (waiting_++ ? last_->next : first_) = cell;
        last_ = cell;
    }
    bool Holds(const DPKTSTR* address) const {
        return std::ranges::any_of(blocks_, [address](std::span<Cell> block) {
            const uintptr_t offset =
                reinterpret_cast<uintptr_t>(address) - reinterpret_cast<uintptr_t>(block.data());
            return offset < block.size_bytes() && offset % sizeof(Cell) == 0;
        });
    }

  private:
    // So many others are made before one that is gone becomes another.
    static constexpr size_t FewestWaiting = 500;

    // As much as there is, so that few blocks suffice for any number of cells.
    void MakeRoom() {
        size_t count = 2 * FewestWaiting;
        for (std::span<Cell> block : blocks_) count += block.size();
        blocks_.reserve(blocks_.size() + 1);
        blocks_.emplace_back(new Cell[count]{}, count);
        for (Cell& cell : blocks_.back()) GiveBack(&cell);
    }

    std::vector<std::span<Cell>> blocks_;
    Cell* first_ = nullptr;
    Cell* last_ = nullptr;
    size_t waiting_ = 0;
};
CellMemory memory;

// ---- One cell ----

Cell* newest = nullptr;
uint64_t made = 0;

Cell* FindCell(DPKTSTR* address) {
    auto* cell = static_cast<Cell*>(address);
    return address && memory.Holds(address) && cell->number ? cell : nullptr;
}

void Destroy(Cell* cell) {
    cell->Unlink();
    cell->number = 0;
    cell->content = {};
    cell->Show();
    memory.GiveBack(cell);
}

// The engine needs a cell no longer that it has passed on. The library may have kept it.
void LetGo(DPKTSTR* passed) {
    auto* cell = static_cast<Cell*>(passed);
    if (--cell->holders == 0 && !cell->binding) Destroy(cell);
}

// ---- What a library sees of it ----

// As it stands in the value; what is larger, by its address. The engine's own classes say nothing.
template <uint32_t code>
void ShowContent(const Value& value, void* place) {
    using Content = ContentOf<code>;
    if constexpr (std::is_trivially_copyable_v<Content>) {
        const Content* const content = &value.As<code>();
        if constexpr (sizeof(Content) <= sizeof(DPKTSTR::value))
            std::memcpy(place, content, sizeof(Content));
        else
            std::memcpy(place, &content, sizeof content);
    }
}
#define SHOW(type, content) {DataType::type, ShowContent<DataType::type>},
constexpr TypeTable<void (*)(const Value& value, void* place)> showContent = {VALUE_CONTENTS(SHOW)};
#undef SHOW

void Cell::Show() {
    for (DPKTSTR* element : std::exchange(elements, {})) LetGo(element);
    typeCode = content.Type();
    value = {};
    if (content.Is(DataType::String) || content.Is(DataType::VarName)) {
        value.text = content.Characters();
    } else if (!content.Is(DataType::ZymObject)) {
        if (const auto show = showContent[typeCode]) show(content, &value);
    } else if (ZymObjectInterface* object = content.AsObject()) {
        ShowOutside(object);
        value.object = object;
    } else {
        typeCode = DataType::Null;
    }
}

void Cell::Unlink() {
    if (!link) return;
    *link = next;
    if (next) next->link = link;
    link = nullptr;
}

}  // namespace

DPKTSTR* AcquireDataPacket(Value value) {
    Cell* cell = memory.Take();
    cell->binding = nullptr;
    cell->holders = 0;
    cell->content = std::move(value);
    cell->number = ++made;
    cell->next = newest;
    cell->link = &newest;
    if (newest) newest->link = &cell->next;
    newest = cell;
    cell->Show();
    return cell;
}

DPKTSTR* FindDataPacket(DPKTSTR* address) {
    return FindCell(address);
}

const Value& ValueIn(DPKTSTR* address) {
    static const Value null;
    const Cell* cell = FindCell(address);
    return cell ? cell->content : null;
}

void SetCell(DPKTSTR* cell, Value value) {
    static_cast<Cell*>(cell)->content = std::move(value);
    static_cast<Cell*>(cell)->Show();
}

void ShowElements(DPKTSTR* address) {
    auto* cell = static_cast<Cell*>(address);
    const ZymDataList& list = cell->content.As<DataType::DataList>();
    std::vector<DPKTSTR*>& elements = cell->elements;
    elements.reserve(list.count);
    for (int32_t i = static_cast<int32_t>(elements.size()); i < list.count; ++i) {
        elements.push_back(AcquireDataPacket(list.GetValueAt(i + 1).Take()));
        ++static_cast<Cell*>(elements.back())->holders;
    }
    cell->value.list = {static_cast<uint32_t>(elements.size()), elements.data()};
}

int32_t ReleaseDataPacket(DPKTSTR* address) {
    Cell* cell = FindCell(address);
    if (!cell) return 4;
    if (cell->binding) return 3;
    if (!cell->holders) Destroy(cell);
    return 2;
}

CellScope::CellScope() : first_(made) {}

CellScope::~CellScope() {
    for (Cell *cell = newest, *next; cell && cell->number > first_; cell = next) {
        next = cell->next;
        if (cell->binding)
            cell->Unlink();
        else if (!cell->holders)
            Destroy(cell);
    }
}

PassedCell::PassedCell(Value value) : cell_(AcquireDataPacket(std::move(value))) {
    ++static_cast<Cell*>(cell_)->holders;
}

PassedCell::~PassedCell() {
    LetGo(cell_);
}
