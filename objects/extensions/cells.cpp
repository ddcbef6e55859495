#include "objects/extensions/cells.h"

namespace {

struct Cell : DPKTSTR, SmallObject {
    Value content;
    uint64_t number;  // in the order in which cells were made
    // The place in the ring of loose cells, the newest one first. A slot's cell leaves it when
    // somebody comes by.
    Cell* next = nullptr;
    Cell** link = nullptr;
    uint32_t holders = 0;  // the engine's `PassedCell`s

    // What a library may read of the value.
    void Show();
    void Unlink();
};

Cell* newest = nullptr;
uint64_t made = 0;

void Cell::Show() {
    typeCode = content.Type();
    value = {};
    switch (typeCode) {
        case DataType::String:
        case DataType::VarName:
            value.text = content.Characters();
            break;
        case DataType::ZymObject:
            value.object = content.AsObject();
            if (!value.object) typeCode = DataType::Null;
            break;
        case DataType::Strings:
            value.strings = content.As<DataType::Strings>();
            break;
        case DataType::Ints:
            value.ints = content.As<DataType::Ints>();
            break;
        case DataType::UInts:
            value.uints = content.As<DataType::UInts>();
            break;
        case DataType::Id:
            value.handle =
                static_cast<uint64_t>(content.AsId().object) << 32 | content.AsId().document;
            break;
        case DataType::Integer:
        case DataType::Metric:
        case DataType::File:
            value.integer = content.AsInteger();
            break;
        case DataType::Real:
            value.real = content.AsReal();
            break;
        case DataType::Handle:
            value.handle = content.As<DataType::Handle>();
            break;
        default:
            break;
    }
}

void Cell::Unlink() {
    if (!link) return;
    *link = next;
    if (next) next->link = link;
    link = nullptr;
}

Cell* CellOf(DPKTSTR* cell) {
    return static_cast<Cell*>(cell);
}

void Destroy(Cell* cell) {
    cell->Unlink();
    delete cell;
}

}  // namespace

DPKTSTR* AcquireDataPacket(Value value) {
    auto* cell = new Cell{};
    cell->content = std::move(value);
    cell->number = ++made;
    cell->next = newest;
    cell->link = &newest;
    if (newest) newest->link = &cell->next;
    newest = cell;
    cell->Show();
    return cell;
}

const Value& ValueIn(const DPKTSTR* cell) {
    static const Value null;
    return cell ? static_cast<const Cell*>(cell)->content : null;
}

void SetCell(DPKTSTR* cell, Value value) {
    CellOf(cell)->content = std::move(value);
    CellOf(cell)->Show();
}

int32_t ReleaseDataPacket(DPKTSTR* packet) {
    Cell* cell = CellOf(packet);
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
    ++CellOf(cell_)->holders;
}

PassedCell::~PassedCell() {
    Cell* cell = CellOf(cell_);
    if (--cell->holders == 0 && !cell->binding) Destroy(cell);
}
