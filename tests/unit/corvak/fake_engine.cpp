/*
 * Plays the script engine for the library under test. It fills the three callback tables with
 * functions that keep values in Cells and objects in Handles, and CorvakTest hands these tables
 * over before each test. In the other direction Object, New and GetDefaultObject wrap the
 * library's EOBJ functions, pack arguments into cells and leave the returned status in lastStatus.
 * The sets of cells and handles are shared by all of this, so the end of a test can tell which
 * values and objects were never given back.
 */
#include "tests/unit/corvak/fake_engine.h"

#include <algorithm>
#include <cstring>
#include <ostream>
#include <set>

#include "base/strings.h"
#include "hostkit/encodings.h"
#include "tests/checking_heap/checking_heap.h"

using namespace extension;

// ---- Cells ----

namespace {

// The library sees the DPKTSTR part, while thing owns the content. Texts and number lists in value
// point into thing, so the two may only be changed together, through Store.
struct Cell : DPKTSTR {
    Thing thing;
};
// Every cell that is in use. An entry left over at the end of a test is a leak, and a missing one
// at release was freed before.
std::set<Cell*> cells;

// What stands for an object of the library. It stays until the test ends, as values may refer to
// it.
struct Handle {
    void* object;  // null once it is gone
    std::string type;
    // Whether CollectGarbage may delete the object when nothing refers to it.
    bool collectable;
    // How many Objects of the test refer to it. These are the roots for CollectGarbage.
    int32_t holders = 0;
    bool marked = false;
};
std::set<Handle*> handles;
// The library gets a Handle's address under another type and only hands it back, so the cast
// merely undoes the one made at registration.
Handle* HandleOf(ZymObjectInterface* handle) {
    return reinterpret_cast<Handle*>(handle);
}
bool IsLive(ZymObjectInterface* object) {
    return object && HandleOf(object)->object;
}

template <class Item>
HostList<Item> View(const std::vector<Item>& items) {
    // Nothing is copied, so the list is valid only as long as the vector lives unchanged.
    return {static_cast<uint32_t>(items.size()), const_cast<Item*>(items.data())};
}

uint32_t TypeOf(const Thing& thing) {
    // Indexed by the position of the alternative in Thing, so both orders have to agree. A new
    // alternative needs its entry at the same place.
    constexpr uint32_t types[] = {
        ZymTypeNull,    0,           ZymTypeInteger, ZymTypeReal,   ZymTypeString,
        ZymTypeStrings, ZymTypeInts, ZymTypeUInts,   ZymTypeHandle, ZymTypeZymObject,
        ZymTypeSubVar};
    return types[thing.index()];
}

void FreeTexts(Cell* cell) {
    // Lists of strings are the one content with memory of its own outside thing.
    if (cell->typeCode == ZymTypeStrings) FreeHostStringList(&cell->value.strings);
}

// The old list is freed first, while typeCode still tells that there is one. The new thing is
// moved into the cell before value is filled, because value has to point at the cell's copy and
// not at the parameter.
int32_t Store(DPKTSTR* packet, Thing thing) {
    const PausedFailures pause;
    auto* cell = static_cast<Cell*>(packet);
    FreeTexts(cell);
    cell->thing = std::move(thing);
    cell->typeCode = TypeOf(cell->thing);
    cell->value = {};
    // Null, nothing and routines leave value zeroed, and their type code says enough.
    std::visit(
        [cell](const auto& content) {
            using Content = std::decay_t<decltype(content)>;
            if constexpr (std::is_same_v<Content, int32_t>) cell->value.integer = content;
            if constexpr (std::is_same_v<Content, double>) cell->value.real = content;
            if constexpr (std::is_same_v<Content, std::string>) cell->value.text = content.c_str();
            if constexpr (std::is_same_v<Content, uint64_t>) cell->value.handle = content;
            if constexpr (std::is_same_v<Content, ZymObjectInterface*>)
                cell->value.object = content;
            if constexpr (std::is_same_v<Content, Texts>)
                cell->value.strings = MakeHostStringList(content);
            if constexpr (std::is_same_v<Content, Numbers>) cell->value.ints = View(content);
            if constexpr (std::is_same_v<Content, std::vector<uint32_t>>)
                cell->value.uints = View(content);
        },
        cell->thing);
    return 0;
}

// Memory is short in the library only.
DPKTSTR* AcquireDataPacket(Thing thing = {}) {
    const PausedFailures pause;
    auto* cell = new Cell{};
    cells.insert(cell);
    Store(cell, std::move(thing));
    return cell;
}

// A bound cell belongs to a slot and stays. The results 4, 3 and 2 stand for no cell, a bound one
// and a freed one.
int32_t ReleaseDataPacket(DPKTSTR* packet) {
    if (!packet) return 4;
    if (packet->binding) return 3;
    auto* cell = static_cast<Cell*>(packet);
    EXPECT_TRUE(cells.erase(cell)) << "freed twice";
    FreeTexts(cell);
    delete cell;
    return 2;
}

// No cell at all reads as Nothing, which a test can tell from a cell that holds Null.
const Thing& ThingOf(const DPKTSTR* packet) {
    static const Thing nothing = Nothing();
    return packet ? static_cast<const Cell*>(packet)->thing : nothing;
}

// What the engine converts, as far as the tests need it.
Thing Converted(const Thing& thing, uint32_t type) {
    const auto* number = std::get_if<int32_t>(&thing);
    const auto* text = std::get_if<std::string>(&thing);
    const auto* real = std::get_if<double>(&thing);
    // A value that already has the type is returned as it is. Otherwise 7.9 becomes 7, text
    // becomes the number it starts with or 0, and text that starts with Sub becomes a routine.
    // Every other pair gives Nothing, which Convert reports as an error.
    if (TypeOf(thing) == type) return thing;
    if (type == ZymTypeString && number) return std::to_string(*number);
    if (type == ZymTypeReal && number) return static_cast<double>(*number);
    if (type == ZymTypeInteger && real) return static_cast<int32_t>(*real);
    if (type == ZymTypeInteger && text) return std::atoi(text->c_str());
    if (type == ZymTypeStrings && text) return Texts{*text};
    if (type == ZymTypeSubVar && text && text->starts_with("Sub")) return Routine{*text};
    return Nothing();
}

DPKTSTR* Convert(THRSTR*, uint32_t type, DPKTSTR* packet, int32_t* error, int32_t mode) {
    Thing converted = Converted(ThingOf(packet), type);
    *error = converted == Thing(Nothing()) ? -2511 : 0;
    // On failure the cell that was passed keeps its old value. On success it is overwritten,
    // unless a new cell was asked for.
    if (*error) return nullptr;
    if (mode == ZymNewCell) return AcquireDataPacket(std::move(converted));
    Store(packet, std::move(converted));
    return packet;
}

// The cell that was offered is used again, unless it is a slot's.
DPKTSTR* Answer(DPKTSTR* packet, int32_t* error, Thing thing) {
    *error = 0;
    // Writing into a slot's cell would change the variable behind it, so that case gets a new
    // cell.
    if (!packet || packet->binding) return AcquireDataPacket(std::move(thing));
    Store(packet, std::move(thing));
    return packet;
}

Texts CopyTexts(const HostStringList& list) {
    Texts texts;
    for (uint32_t i = 0; i < list.count; ++i) texts.emplace_back(list.items[i]);
    return texts;
}

// ---- Events ----

int32_t CallRoutine(THRSTR* run, DataPacket* routine, extension::NamedArgList* list) {
    fakeEngine.lastRun = run;
    const Thing thing = ThingOf(routine->packet);
    // Anything else in the event's place, such as Null, counts as no handler, and the event is
    // answered with 0.
    if (!std::holds_alternative<Routine>(thing)) return 0;
    // The values are copied before the first cell is released, so onCall can still use all of
    // them.
    NamedThings variables;
    for (int32_t i = 0; i < list->count; ++i)
        variables.emplace_back(list->items[i].name, ThingOf(list->items[i].value));
    // The first variable is the routine's from now on.
    if (list->count) ReleaseDataPacket(std::exchange(list->items[0].value, nullptr));
    return fakeEngine.onCall ? fakeEngine.onCall(thing.As<Routine>(), variables) : 0;
}

// ---- The tables ----

template <class Item>
int32_t NewList(int32_t count, HostList<Item>* list) {
    *list = {};
    // An empty list is no allocation: the result is 0 and the list stays zeroed.
    if (count < 1) return 0;
    *list = {static_cast<uint32_t>(count),
             static_cast<Item*>(HostAllocateZeroed(count, sizeof(Item)))};
    return 1;
}

HostMemoryCallbacks MemoryTable() {
    HostMemoryCallbacks table{1, 14};
    // One byte more than the length, for the terminating zero.
    table.HostMemNewString = [](uint32_t length) {
        return static_cast<char*>(HostAllocateZeroed(length + 1, 1));
    };
    table.HostMemFree = [](void* block) {
        HostFree(block);
        return 0;
    };
    table.HostMemNewStringList = NewList<char*>;
    return table;
}

// The Set functions overwrite the cell they are given. The Result functions go through Answer,
// which may return another cell than the one offered, so the library has to use what comes back.
PacketCallbacks PacketTable() {
    PacketCallbacks table{1, 43};
    table.PacketApiNewPacket = [] { return AcquireDataPacket(); };
    table.PacketApiClear = [](DPKTSTR* cell) { return Store(cell, {}); };
    table.PacketApiSetInteger = [](DPKTSTR* cell, int32_t number) { return Store(cell, number); };
    table.PacketApiSetReal = [](DPKTSTR* cell, double number) { return Store(cell, number); };
    table.PacketApiSetString = [](DPKTSTR* cell, const char* text) { return Store(cell, text); };
    table.PacketApiSetUInts = [](DPKTSTR* cell, const HostUIntList* list) {
        return Store(cell, std::vector<uint32_t>(list->items, list->items + list->count));
    };
    table.PacketApiSetZymObject = [](DPKTSTR* cell, ZymObjectInterface* object) {
        return Store(cell, object);
    };
    table.PacketApiSetHandle = [](DPKTSTR* cell, uint64_t handle) { return Store(cell, handle); };
    table.PacketApiConvert = Convert;
    table.PacketApiFreeValue = ReleaseDataPacket;
    table.PacketApiCopyValue = [](DPKTSTR* cell) { return AcquireDataPacket(ThingOf(cell)); };
    table.PacketApiResultNull = [](THRSTR*, DPKTSTR* cell, int32_t* error, int32_t) {
        return Answer(cell, error, {});
    };
    table.PacketApiResultInteger = [](THRSTR*, DPKTSTR* cell, int32_t number, int32_t* error,
                                      int32_t) { return Answer(cell, error, number); };
    table.PacketApiResultReal = [](THRSTR*, DPKTSTR* cell, double number, int32_t* error, int32_t) {
        return Answer(cell, error, number);
    };
    table.PacketApiResultString = [](THRSTR*, DPKTSTR* cell, const char* text, int32_t* error,
                                     int32_t) { return Answer(cell, error, text); };
    // The list changes hands: its texts are copied into the answer, and then it is freed here. The
    // caller must not free it again.
    table.PacketApiResultAdoptStrings = [](THRSTR*, DPKTSTR* cell, HostStringList* list,
                                           int32_t* error, int32_t) {
        DPKTSTR* answer = Answer(cell, error, CopyTexts(*list));
        FreeHostStringList(list);
        return answer;
    };
    table.PacketApiResultInts = [](THRSTR*, DPKTSTR* cell, const HostIntList* list, int32_t* error,
                                   int32_t) {
        return Answer(cell, error, Numbers(list->items, list->items + list->count));
    };
    table.PacketApiResultZymObject = [](THRSTR*, DPKTSTR* cell, ZymObjectInterface* object,
                                        int32_t* error,
                                        int32_t) { return Answer(cell, error, object); };
    table.PacketApiResultSubVar = [](THRSTR*, DPKTSTR* cell, ZymObjectInterface*,
                                     const char* method, int32_t* error,
                                     int32_t) { return Answer(cell, error, Routine{method}); };
    table.PacketApiResultHandle = [](THRSTR*, DPKTSTR* cell, uint64_t handle, int32_t* error,
                                     int32_t) { return Answer(cell, error, handle); };
    // A cell may still name an object that has been deleted. Its Handle is kept, so this can be
    // seen, and the cell becomes Null.
    table.PacketApiDropDeadObject = [](DPKTSTR* cell) {
        if (cell->typeCode == ZymTypeZymObject && !IsLive(cell->value.object)) Store(cell, {});
        return 0;
    };
    table.PacketApiMarkObject = [](ZymObjectInterface* object) {
        // The mark is set before the children are visited. Objects that refer to each other thus
        // don't go round for ever, since the second visit stops here.
        if (!IsLive(object) || std::exchange(HandleOf(object)->marked, true)) return;
        EOBJmarkChildren(object);
    };
    // A function in the table can't capture the table itself, so it takes MarkObject from a fresh
    // one.
    table.PacketApiMarkValue = [](DPKTSTR* cell) {
        if (cell && cell->typeCode == ZymTypeZymObject)
            PacketTable().PacketApiMarkObject(cell->value.object);
    };
    return table;
}

SessionCallbacks SessionTable() {
    SessionCallbacks table{1, 10};
    table.SessionApiPrint = [](const char* text) {
        fakeEngine.printed += text;
        return 0;
    };
    table.SessionApiCallSubReference = CallRoutine;
    // The address of the new Handle is all that the library learns about it.
    table.SessionApiRegisterObject = [](ZymObjectWinDll*, void* object, const char* type, int32_t,
                                        int32_t collectable, int32_t* error) {
        const PausedFailures pause;
        *error = 0;
        auto* handle = new Handle{object, type, collectable != 0};
        handles.insert(handle);
        return reinterpret_cast<ZymObjectInterface*>(handle);
    };
    table.SessionApiGetObjectHandle = [](ZymObjectInterface* object, int32_t* error) {
        *error = 0;
        return object ? HandleOf(object)->object : nullptr;
    };
    table.SessionApiUnregisterObject = [](ZymObjectInterface* object) {
        // Only the object goes, while the Handle stays for values that still refer to it. Taking
        // away the same object twice fails the test.
        EXPECT_TRUE(std::exchange(HandleOf(object)->object, nullptr));
        return 0;
    };
    table.SessionApiConversionEncoding = [](THRSTR*) -> int32_t { return fakeEngine.encoding; };
    table.SessionApiToWide = [](THRSTR*, const char* text) {
        const std::wstring wide = HostTextToWide(text, fakeEngine.encoding);
        // The size is in bytes and includes the terminating zero: three characters need four
        // places. The memory comes from the host's allocator, as the library frees it.
        const size_t size = (wide.size() + 1) * sizeof(wchar_t);
        return static_cast<uint16_t*>(std::memcpy(HostAllocate(size), wide.c_str(), size));
    };
    table.SessionApiFromWide = [](THRSTR*, const uint16_t* text) {
        return StrDup(
            HostTextFromWide(reinterpret_cast<const wchar_t*>(text), fakeEngine.encoding));
    };
    return table;
}

// Built once, before any test runs. The library gets their addresses, so they have to live as long
// as the program.
const HostMemoryCallbacks memoryTable = MemoryTable();
const PacketCallbacks packetTable = PacketTable();
const SessionCallbacks sessionTable = SessionTable();

// ---- Calls into the library ----

THRSTR* const run = reinterpret_cast<THRSTR*>(0x1000);
// Like run, a number without memory behind it. Both are only passed on here and may not be
// dereferenced.
ZymScript* const script = reinterpret_cast<ZymScript*>(0x2000);

// A value that goes into the library, or comes out of it.
class Holder : public DataPacket {
  public:
    Holder() : DataPacket{} {}
    // The cell is remembered, because the library may put another one into packet.
    explicit Holder(const Thing& thing) : DataPacket{AcquireDataPacket(thing)}, given_(packet) {}
    // If packet was exchanged, there are two cells to release, otherwise one. A null packet is
    // fine, as for a result that never came.
    ~Holder() {
        ReleaseDataPacket(packet);
        if (given_ && given_ != packet) ReleaseDataPacket(given_);
    }
    // A copy would release the same cells a second time.
    Holder(const Holder&) = delete;
    Thing Get() const { return ThingOf(packet); }

  private:
    DPKTSTR* given_ = nullptr;
};

// A text that is marked as the name of a variable, which is how the library is told a property's
// name. The mark is taken off before Holder's destructor releases the cell.
class Name : public Holder {
  public:
    explicit Name(const char* name) : Holder(Thing(name)) { packet->typeCode = ZymTypeVarName; }
    ~Name() { packet->typeCode = ZymTypeString; }
};

class ArgumentList : public extension::NamedArgList {
  public:
    // The names are not copied but point into things, which has to outlive the list. For a call
    // this holds, as the arguments live until it returns.
    explicit ArgumentList(const NamedThings& things) : NamedArgList{} {
        const PausedFailures pause;
        for (const auto& [name, thing] : things)
            list_.push_back({const_cast<char*>(name.c_str()), AcquireDataPacket(thing)});
        count = static_cast<int32_t>(list_.size());
        // Taken after the last push_back, since a growing vector moves its items.
        items = list_.data();
    }
    ~ArgumentList() {
        for (const NamedArg& item : list_) ReleaseDataPacket(item.value);
    }

  private:
    std::vector<NamedArg> list_;
};

}  // namespace

// ---- Things and objects ----

Thing::Thing(const Object& object) : variant(object.Handle()) {}

// Tells Null and nothing apart in the messages of failed tests.
std::ostream& operator<<(std::ostream& out, const Thing& thing) {
    std::visit(
        [&out](const auto& content) {
            using Content = std::decay_t<decltype(content)>;
            if constexpr (std::is_same_v<Content, Nothing>)
                out << "nothing";
            else if constexpr (std::is_same_v<Content, std::monostate>)
                out << "Null";
            else if constexpr (std::is_same_v<Content, Routine>)
                out << "routine " << content.name;
            else
                out << testing::PrintToString(content);
        },
        thing);
    return out;
}

// Counting the holder keeps the object alive through CollectGarbage for as long as the test has
// this Object.
Object::Object(ZymObjectInterface* handle) : handle_(handle) {
    if (handle_) ++HandleOf(handle_)->holders;
}

// A value that is no object fails the test here and leaves an Object with a null handle.
Object::Object(const Thing& thing)
    : Object(std::holds_alternative<ZymObjectInterface*>(thing) ? thing.As<ZymObjectInterface*>()
                                                                : nullptr) {
    EXPECT_TRUE(handle_) << "no object: " << thing;
}

Object::~Object() {
    if (handle_) --HandleOf(handle_)->holders;
}

bool Object::IsLive() const {
    return ::IsLive(handle_);
}

Thing Object::operator[](const char* property) const {
    // Each access writes lastStatus anew, so a test has to look at it before it reads another
    // property.
    Name name(property);
    Holder result;
    lastStatus = EOBJgetValueByProperty(run, script, handle_, &name, &result);
    return result.Get();
}

Thing Object::operator[](const Thing& index) const {
    // Takes a number or a text as the index and asks for an element, whereas the operator above
    // asks for a property.
    Holder number(index), result;
    lastStatus = EOBJgetValueByIndex(run, script, handle_, &number, &result);
    return result.Get();
}

int32_t Object::Set(const char* property, const Thing& value) const {
    Name name(property);
    Holder holder(value);
    return lastStatus = EOBJsetValueByProperty(run, script, handle_, &name, &holder);
}

Thing Object::Call(const char* method, const NamedThings& arguments) const {
    ArgumentList list(arguments);
    Holder result;
    lastStatus = EOBJrun(run, script, handle_, method, &list, &result);
    return result.Get();
}

Thing Object::Default() const {
    Holder result;
    lastStatus = EOBJgetDefaultValue(run, script, handle_, &result);
    return result.Get();
}

Thing Object::ToText(int32_t type) const {
    Holder result;
    lastStatus = EOBJconvertToDataType(run, script, handle_, type, &result);
    return result.Get();
}

Texts Object::PropertyNames(int32_t kind) const {
    Texts names;
    const char* const* list = EOBJgetPropertyNameList(run, script, handle_, kind);
    // The list ends with a null pointer, and no list at all gives no names.
    for (; list && *list; ++list) names.emplace_back(*list);
    return names;
}

void Object::Delete() const {
    lastStatus = EOBJdelete(0, handle_, 0);
}

Object New(const char* type, const NamedThings& values) {
    ArgumentList list(values);
    Holder result;
    lastStatus = EOBJnew(run, script, 0, type, &list, &result);
    // No cell means that nothing was made. The test then gets an empty Object and can check the
    // handle and lastStatus without failing here.
    return result.packet ? Object(result.Get()) : Object();
}

Object GetDefaultObject(const char* type) {
    Holder result;
    lastStatus = EOBJgetDefaultObject(run, script, 0, type, nullptr, &result);
    return result.packet ? Object(result.Get()) : Object();
}

// ---- A test ----

CorvakTest::CorvakTest() {
    // Whatever the test before set, such as the encoding or onCall, is gone. The callbacks have to
    // be known before EOBJinit runs.
    fakeEngine = {};
    EOBJsetCallbackFunctions(&memoryTable, &packetTable, &sessionTable, 0, 0);
    EOBJinit(nullptr, nullptr);
}

CorvakTest::~CorvakTest() {
    // Collects while the library still runs, since EOBJterm ends it. Only afterwards can an object
    // that is still there, or a value in cells, count as a leak.
    CollectGarbage();
    EOBJterm();
    // The set is emptied along with its handles, so that the next test starts with none.
    for (Handle* handle : std::exchange(handles, {})) {
        EXPECT_FALSE(handle->object) << handle->type;
        delete handle;
    }
    EXPECT_TRUE(cells.empty()) << cells.size() << " values, the first one "
                               << (*cells.begin())->thing;
}

// Clears all marks, marks everything that can be reached from an object the test holds, and
// deletes the collectable rest. Both later loops run over a copy of the set, as the library is
// called in between and could register objects.
void CorvakTest::CollectGarbage() {
    for (Handle* handle : handles) handle->marked = false;
    for (Handle* handle : std::set(handles))
        if (handle->holders)
            packetTable.PacketApiMarkObject(reinterpret_cast<ZymObjectInterface*>(handle));
    // Deleting one object may take others with it, so each one is checked for being there just
    // before its turn.
    for (Handle* handle : std::set(handles))
        if (handle->object && handle->collectable && !handle->marked)
            EOBJdelete(0, reinterpret_cast<ZymObjectInterface*>(handle), 0);
}

void CorvakTest::DropLooseValues() {
    // Runs over a copy, because each release takes its cell out of the set. Bound cells are
    // refused by ReleaseDataPacket and stay.
    for (Cell* cell : std::set(cells)) ReleaseDataPacket(cell);
}
