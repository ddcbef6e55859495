/* For extension_test: a library whose author keeps addresses too long, frees twice and forgets half
   of a list. It is built with nothing but the folder include/.

       New ECareless NewVar(vCareless);
       vCareless.Keep{vObject}; */
#include <string.h>

#include <string>

#include "zym_extension.h"

using namespace extension;

static const PacketCallbacks* packets;
static const SessionCallbacks* session;
static ZymObjectWinDll* library;

// There is one slot for all objects: EOBJnew registers its address for each of them. Exchange
// fills it, and EOBJgetDataPointer answers with it.
static EVarData slot;

/* What an earlier call was given. */
static struct {
    // Filled by Keep and read by UseKept in a later call, so Keep has to run first.
    THRSTR* run;
    ZymScript* script;
    ZymObjectInterface* object;
    DPKTSTR* cell;
} kept;

// A method answers in one of two ways: with a text, which EOBJrun turns into a string, or with an
// empty text after it has put a cell into `result` itself.
typedef std::string Method(THRSTR* run, ZymScript* script, NamedArgList* arguments,
                           DataPacket* result);

static std::string Keep(THRSTR* run, ZymScript* script, NamedArgList* arguments, DataPacket*) {
    // Expects an object as the first argument, and keeps both its cell and the object in it.
    DPKTSTR* cell = arguments->items[0].value;
    kept = {run, script, cell->value.object, cell};
    return "kept";
}

static std::string UseKept(THRSTR*, ZymScript*, NamedArgList*, DataPacket*) {
    int32_t error = 0;
    std::string told;
    // The answer is a row of five numbers, each followed by a space, in the order of the calls
    // below.
    const auto tell = [&told](int64_t number) { told += std::to_string(number) + ' '; };
    DPKTSTR* cell = packets->PacketApiNewPacket();
    // Tells 1 if a value came back and 0 if none did.
    tell(session->SessionApiRunRoutine(kept.run, kept.script, "Hear", nullptr) != nullptr);
    packets->PacketApiSetScriptVar(cell, "gone.dvq", kept.script);
    // Uses the same cell again, and passes the script's address where a routine is expected.
    packets->PacketApiSetSubVarByName(cell, "gone.dvq", "Hear", kept.script,
                                      reinterpret_cast<ZymProc*>(kept.script));
    DataPacket routine = {cell};
    tell(session->SessionApiCallSubReference(kept.run, &routine, nullptr));
    packets->PacketApiMarkObject(kept.object);
    packets->PacketApiResultSubVar(kept.run, cell, kept.object, "Clear", &error, ZymReuseCell);
    packets->PacketApiSetZymObject(cell, kept.object);
    // The type code shows what the cell holds after the calls that were given the kept object.
    tell(cell->typeCode);
    // Writes to the kept cell and reads its type back, which tells whether the number got there.
    packets->PacketApiSetInteger(kept.cell, 5);
    tell(kept.cell->typeCode);
    tell(packets->PacketApiFreeValue(kept.cell));
    return told;
}

static std::string FreeTwice(THRSTR*, ZymScript*, NamedArgList*, DataPacket*) {
    DPKTSTR* cell = packets->PacketApiNewPacket();
    packets->PacketApiFreeValue(cell);
    packets->PacketApiFreeValue(cell);
    // If the second free had put the cell up for use twice, both of these could be the same cell.
    // Two different ones give 1 + 2 = 3; one and the same would hold 2 at the end and give 4.
    DPKTSTR* one = packets->PacketApiNewPacket();
    DPKTSTR* other = packets->PacketApiNewPacket();
    packets->PacketApiSetInteger(one, 1);
    packets->PacketApiSetInteger(other, 2);
    return std::to_string(one->value.integer + other->value.integer);
}

static std::string CountOnly(THRSTR* run, ZymScript* script, NamedArgList* arguments,
                             DataPacket* result) {
    int32_t error = 0;
    // Both lists claim three entries and have a null pointer for them. They go to each call that
    // takes such a list: first the variables of a routine, then the texts.
    NamedArgList variables = {3, nullptr};
    HostStringList texts = {3, nullptr};
    // The first argument serves twice: as the routine to call, and afterwards as the cell that is
    // to take the texts.
    DataPacket routine = {arguments->items[0].value};
    session->SessionApiCallSubReference(run, &routine, &variables);
    session->SessionApiRunRoutine(run, script, "Hear", &variables);
    packets->PacketApiSetStrings(routine.packet, &texts);
    result->packet =
        packets->PacketApiResultAdoptStrings(run, result->packet, &texts, &error, ZymReuseCell);
    return "";
}

/* Answers what the slot held before, in the very cell. */
static std::string Exchange(THRSTR*, ZymScript*, NamedArgList* arguments, DataPacket* result) {
    // The old cell goes out before the new one comes in. The first call answers null, as the slot
    // is still empty; after Exchange of 1, an Exchange of 2 answers the cell with 1.
    result->packet = slot.data;
    // The cell belongs to the result from now on, so it no longer names the slot as its place.
    if (slot.data) slot.data->binding = nullptr;
    // The argument's cell is the caller's, so the slot gets a copy and is entered as its binding.
    slot.data = packets->PacketApiCopyValue(arguments->items[0].value);
    slot.data->binding = &slot;
    return "";
}

/* A new value, made of what can be read of the given one. */
static std::string Copy(THRSTR*, ZymScript*, NamedArgList* arguments, DataPacket* result) {
    const DPKTSTR* given = arguments->items[0].value;
    // `copy` and the result are the same cell, so whatever is set below is already the answer.
    DPKTSTR* copy = result->packet = packets->PacketApiNewPacket();
// COPY(Point, point) becomes the case ZymTypePoint, which calls PacketApiSetPoint with the address
// of value.point. It fits only types whose setter has the type's name and takes an address; the
// three written out below pass the value itself.
#define COPY(type, field)                                       \
    case ZymType##type:                                         \
        packets->PacketApiSet##type(copy, &given->value.field); \
        break;
    // A type that isn't listed leaves the new cell as PacketApiNewPacket made it.
    switch (given->typeCode) {
        COPY(TextLoc, textLoc)
        COPY(TextRange, textRange)
        COPY(ElementLoc, elementLoc)
        COPY(ElementRange, elementRange)
        COPY(Metrics, metrics)
        COPY(PropertyList, propertyList)
        COPY(Property, property)
        COPY(Point, point)
        COPY(Points, points)
        COPY(Tab, tab)
        COPY(Tabs, tabs)
        COPY(Attribute, attribute)
        COPY(Attributes, attributes)
        COPY(UBytes, ubytes)
        case ZymTypeAttributeDef:
            packets->PacketApiSetAttributeDef(copy, given->value.attributeDef);
            break;
        case ZymTypeMetric:
            packets->PacketApiSetMetric(copy, given->value.metric);
            break;
        case ZymTypeId:
            // The one case where the field isn't named after the type: an id is read from
            // `handle`.
            packets->PacketApiSetId(copy, given->value.handle);
            break;
    }
    return "";
}

/* How many elements can be read of a list before and after it is converted, and what they are. */
static std::string Elements(THRSTR* run, ZymScript*, NamedArgList* arguments, DataPacket*) {
    int32_t error = 0;
    DPKTSTR* given = arguments->items[0].value;
    // The count in front is there only if the value was a list already. A list of 1 and 2 that
    // converts to the same gives "2: 1 2 ".
    std::string told =
        given->typeCode == ZymTypeDataList ? std::to_string(given->value.list.count) + ": " : "";
    // Asks for a new cell, so the argument stays as it is and the list is freed below. Its
    // elements are read as integers, whatever their type.
    DPKTSTR* list = packets->PacketApiConvert(run, ZymTypeDataList, given, &error, ZymNewCell);
    for (uint32_t i = 0; i < list->value.list.count; ++i)
        told += std::to_string(list->value.list.items[i]->value.integer) + ' ';
    packets->PacketApiFreeValue(list);
    return told;
}

/* A Function gives its value to an expression, and only there. */
static std::string Twice(THRSTR* run, ZymScript*, NamedArgList*, DataPacket* result) {
    int32_t error = 0;
    // The cell that comes from the expression is the answer itself; it isn't copied.
    result->packet = packets->GetArgValue(run, "Twice{21}", &error, 0);
    return "";
}

// EOBJrun looks methods up here by name, so a further one needs only its function and a row.
static const struct {
    const char* name;
    Method* run;
} methods[] = {{"Keep", Keep},           {"UseKept", UseKept},   {"FreeTwice", FreeTwice},
               {"CountOnly", CountOnly}, {"Exchange", Exchange}, {"Copy", Copy},
               {"Twice", Twice},         {"Elements", Elements}};

/* ---- The exports ---- */

int32_t extension::EOBJsetCallbackFunctions(const HostMemoryCallbacks*, const PacketCallbacks* p,
                                            const SessionCallbacks* s, intptr_t, intptr_t) {
    packets = p;
    session = s;
    return 0;
}

int32_t extension::EOBJinit(ZymObjectWinDll* context, NamedArgList*) {
    library = context;
    return 0;
}

int32_t extension::EOBJgetObjCount() {
    // With a single type, EOBJgetObjName needn't look at the index.
    return 1;
}

int32_t extension::EOBJgetObjName(int32_t, char* name, int32_t, int32_t* typeId) {
    // Writes ten bytes with the closing zero, so the host's buffer must have room for them.
    strcpy(name, "ECareless");
    *typeId = 71000;
    return 0;
}

int32_t extension::EOBJnew(THRSTR* run, ZymScript*, int32_t typeId, const char* typeName,
                           NamedArgList*, DataPacket* result) {
    int32_t error = 0;
    // What is registered is the address of the common slot, so a second object shares its value
    // with the first.
    ZymObjectInterface* object =
        session->SessionApiRegisterObject(library, &slot, typeName, typeId, 1, &error);
    result->packet =
        packets->PacketApiResultZymObject(run, result->packet, object, &error, ZymReuseCell);
    return error;
}

int32_t extension::EOBJgetValueByProperty(THRSTR* run, ZymScript*, ZymObjectInterface* object,
                                          DataPacket* name, DataPacket* result) {
    int32_t error = 0;
    // Any name is answered with a reference to a method, known or not. An unknown one is noticed
    // only in EOBJrun, which answers -2405.
    result->packet = packets->PacketApiResultSubVar(run, result->packet, object,
                                                    name->packet->value.text, &error, ZymReuseCell);
    return error;
}

int32_t extension::EOBJrun(THRSTR* run, ZymScript* script, ZymObjectInterface*, const char* name,
                           NamedArgList* arguments, DataPacket* result) {
    for (const auto& method : methods) {
        if (_stricmp(method.name, name)) continue;
        int32_t error = 0;
        const std::string told = method.run(run, script, arguments, result);
        // An empty text leaves `result` alone, as the method may have put its own cell there; a
        // string would replace it.
        if (!told.empty())
            result->packet = packets->PacketApiResultString(run, result->packet, told.c_str(),
                                                            &error, ZymReuseCell);
        return error;
    }
    return -2405;
}

/* The value in the slot, for scripts that use a part of it. */
int32_t extension::EOBJgetFlags(ZymObjectInterface*) {
    return 1;
}

int32_t extension::EOBJgetDataPointer(THRSTR* run, ZymScript*, ZymObjectInterface*,
                                      DataPacket* result) {
    int32_t error = 0;
    // Passes the address of the slot and not the cell in it, since Exchange puts another cell
    // there each time.
    result->packet =
        packets->PacketApiResultVarDataReference(run, result->packet, &slot, &error, ZymReuseCell);
    return error;
}
