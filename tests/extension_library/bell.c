/* A small library for extension_test: bells that scripts ring, and that ring back.

       New EBell Tone('high') NewVar(vBell);
       vBell.OnRing = 'Hear';
       Run vBell.Ring Times(2);

   `ETower` stands for the one bell that is always there. */
#include <string.h>

#include "zym_extension.h"

/* These four are null until the host has called EOBJsetCallbackFunctions and the init export;
   everything below relies on them. */
static const HostMemoryCallbacks* memory;
static const PacketCallbacks* packets;
static const SessionCallbacks* session;
static ZymObjectWinDll* library;

/* Comes zeroed from HostMemCalloc: a new bell has an empty tone, has not rung, and holds null in
   both slots. */
typedef struct Bell {
    ZymObjectInterface* handle;
    char tone[20];
    int32_t rung;
    EVarData onRing;
    EVarData gift; /* any value */
} Bell;

/* Made when it is first asked for, and spared by EOBJdelete. */
static Bell* tower;
static int32_t gone; /* bells that were destroyed */

/* ---- Values ---- */

static void Store(EVarData* slot, DPKTSTR* cell) {
    /* The slot gets its new cell before the former one is unbound and freed, so it never points to
       a freed cell. `cell` may be null to empty the slot, but must not be the cell that is already
       in it. */
    DPKTSTR* former = slot->data;
    slot->data = cell;
    if (cell) cell->binding = slot;
    if (!former) return;
    former->binding = NULL;
    packets->PacketApiFreeValue(former);
}

static int32_t AnswerNumber(DataPacket* result, int32_t number) {
    int32_t error = 0;
    /* The call is offered the present cell for reuse, but what counts is the cell that it returns. */
    result->packet =
        packets->PacketApiResultInteger(NULL, result->packet, number, &error, ZymReuseCell);
    return error;
}

static int32_t AnswerText(DataPacket* result, const char* text) {
    int32_t error = 0;
    result->packet =
        packets->PacketApiResultString(NULL, result->packet, text, &error, ZymReuseCell);
    return error;
}

static int32_t AnswerBell(DataPacket* result, const Bell* bell) {
    int32_t error = 0;
    result->packet =
        packets->PacketApiResultZymObject(NULL, result->packet, bell->handle, &error, ZymReuseCell);
    return error;
}

static void SetTone(Bell* bell, DPKTSTR* value) {
    /* A value that is no text leaves the tone as it was, without an error. */
    if (value->typeCode != ZymTypeString || !value->value.text) return;
    /* Copies at most 19 bytes and fills up with zeros, so 'high' leaves nothing of a longer tone
       before it. The last byte stays zero from the start and ends the text. */
    strncpy(bell->tone, value->value.text, sizeof bell->tone - 1);
}

/* ---- The exports ---- */

int32_t EOBJsetCallbackFunctions(const HostMemoryCallbacks* m, const PacketCallbacks* p,
                                 const SessionCallbacks* s, intptr_t reserved, intptr_t more) {
    memory = m;
    packets = p;
    session = s;
    return (int32_t)(reserved + more);
}

/* `_EOBJinit` is found, too. */
EOBJ_EXPORT int32_t _EOBJinit(ZymObjectWinDll* context, NamedArgList* arguments) {
    library = context;
    return arguments->count;
}

int32_t EOBJgetObjCount(void) {
    return 3;
}

int32_t EOBJgetObjName(int32_t index, char* name, int32_t size, int32_t* typeId) {
    /* Types are counted from 1: 1 is EBell with 70001, 3 is ETower with 70003. EOBJgetObjCount
       still counts this one in the middle. */
    if (index == 2) return -1; /* gives no type */
    strncpy(name, index == 1 ? "EBell" : "ETower", (size_t)size);
    *typeId = 70000 + index;
    return 0;
}

static Bell* MakeBell(int32_t collectable) {
    int32_t error = 0;
    Bell* bell = memory->HostMemCalloc(1, sizeof(Bell));
    /* Registers the bell's address along with the object; BellOf gets it back from there.
       `collectable` is 1 for bells made by New and 0 for the tower. */
    bell->handle =
        session->SessionApiRegisterObject(library, bell, "EBell", 70001, collectable, &error);
    return bell;
}

int32_t EOBJnew(THRSTR* run, ZymScript* script, int32_t typeId, const char* typeName,
                NamedArgList* values, DataPacket* result) {
    Bell* bell = MakeBell(1);
    (void)run, (void)script, (void)typeId, (void)typeName;
    /* Names are compared without regard to case. One that isn't known has its name set to NULL,
       which is the only trace it leaves in the list. */
    for (int32_t i = 0; i < values->count; ++i) {
        if (!_stricmp(values->items[i].name, "Tone"))
            SetTone(bell, values->items[i].value);
        else
            values->items[i].name = NULL;
    }
    return AnswerBell(result, bell);
}

int32_t EOBJgetDefaultObject(THRSTR* run, ZymScript* script, int32_t typeId, const char* typeName,
                             NamedArgList* values, DataPacket* result) {
    (void)run, (void)script, (void)typeName, (void)values;
    if (typeId != 70003) return ZymInvalidObject;
    /* Later calls answer the same bell, with the tone and count it has by then. */
    if (!tower) tower = MakeBell(0);
    return AnswerBell(result, tower);
}

static Bell* BellOf(ZymObjectInterface* object) {
    int32_t error = 0;
    return session->SessionApiGetObjectHandle(object, &error);
}

int32_t EOBJdelete(intptr_t reserved, ZymObjectInterface* object, intptr_t more) {
    Bell* bell = BellOf(object);
    (void)reserved, (void)more;
    /* The tower stays, and an object without a bell has nothing to free; both count as success. */
    if (!bell || bell == tower) return 0;
    session->SessionApiUnregisterObject(object);
    ++gone;
    /* The cells point back into the bell through their binding, so they go before its memory does. */
    Store(&bell->onRing, NULL);
    Store(&bell->gift, NULL);
    return memory->HostMemFree(bell);
}

void EOBJmarkChildren(ZymObjectInterface* object) {
    const Bell* bell = BellOf(object);
    if (!bell) return;
    /* The host can't look into a Bell, so the values held there are named to it. Either may be
       null. */
    packets->PacketApiMarkValue(bell->onRing.data);
    packets->PacketApiMarkValue(bell->gift.data);
}

int32_t EOBJgetValueByProperty(THRSTR* run, ZymScript* script, ZymObjectInterface* object,
                               DataPacket* name, DataPacket* result) {
    const Bell* bell = BellOf(object);
    const char* property = name->packet->value.text;
    int32_t error = 0;
    (void)run, (void)script;
    if (!_stricmp(property, "Tone")) return AnswerText(result, bell->tone);
    if (!_stricmp(property, "Rung")) return AnswerNumber(result, bell->rung);
    if (!_stricmp(property, "Gone")) return AnswerNumber(result, gone);
    if (!_stricmp(property, "Gift")) {
        /* Hands out the very cell from the slot, not a copy; it is null while no gift was set. */
        result->packet = bell->gift.data;
        return 0;
    }
    /* "Ring" is answered with a reference to the subroutine, not a value. OnRing can be set but
       not read, and ends here as an invalid property. */
    if (_stricmp(property, "Ring")) return ZymInvalidProperty;
    result->packet =
        packets->PacketApiResultSubVar(NULL, result->packet, object, "Ring", &error, ZymReuseCell);
    return error;
}

int32_t EOBJsetValueByProperty(THRSTR* run, ZymScript* script, ZymObjectInterface* object,
                               DataPacket* name, DataPacket* value) {
    Bell* bell = BellOf(object);
    const char* property = name->packet->value.text;
    int32_t error = 0;
    (void)script;
    if (!_stricmp(property, "Tone")) {
        SetTone(bell, value->packet);
    } else if (!_stricmp(property, "Gift")) {
        /* The slot gets a copy of its own, as the cell in `value` is the caller's. */
        Store(&bell->gift, packets->PacketApiCopyValue(value->packet));
    } else if (!_stricmp(property, "OnRing")) {
        /* Converted before Store is called, so that a value which is no subroutine leaves the
           former handler in place. */
        DPKTSTR* routine =
            packets->PacketApiConvert(run, ZymTypeSubVar, value->packet, &error, ZymNewCell);
        if (!routine) return error;
        Store(&bell->onRing, routine);
    } else {
        return ZymInvalidProperty;
    }
    return 0;
}

/* A cracked bell gives a number, whatever it is asked for. */
int32_t EOBJconvertToDataType(THRSTR* run, ZymScript* script, ZymObjectInterface* object,
                              int32_t type, DataPacket* result) {
    const Bell* bell = BellOf(object);
    (void)run, (void)script, (void)type;
    return strcmp(bell->tone, "cracked") ? EOBJ_USE_DEFAULT : AnswerNumber(result, bell->rung);
}

/* Tells the handler, which may change the bell or delete it. */
int32_t EOBJrun(THRSTR* run, ZymScript* script, ZymObjectInterface* object, const char* method,
                NamedArgList* arguments, DataPacket* result) {
    int32_t times = 1, status = 0;
    (void)script;
    if (_stricmp(method, "Ring")) return ZymMissingSubroutine;
    /* Only the first argument counts, whatever its name. If it is missing or no integer, the bell
       rings once; with 0 or less it doesn't ring, and the answer is 0. */
    if (arguments && arguments->count && arguments->items[0].value->typeCode == ZymTypeInteger)
        times = arguments->items[0].value->value.integer;
    /* The bell is looked up anew each time, since the handler may have deleted it. With Times(2) a
       new bell tells vNumber 1, then 2; if it is gone after the first, the loop ends there. */
    while (times-- > 0 && BellOf(object)) {
        Bell* bell = BellOf(object);
        NamedArg variables[] = {
            {memory->HostMemCopyString("vBell"), packets->PacketApiNewPacket()},
            {memory->HostMemCopyString("vNumber"), packets->PacketApiNewPacket()},
        };
        NamedArgList list = {2, variables};
        /* Borrows the cell from the bell. Without a handler it is null, and the call is made all
           the same. */
        DataPacket handler = {bell->onRing.data};
        packets->PacketApiSetZymObject(variables[0].value, object);
        /* Counted before the call, so the handler already finds the new number in Rung. */
        packets->PacketApiSetInteger(variables[1].value, ++bell->rung);
        status = session->SessionApiCallSubReference(run, &handler, &list);
        /* From here on `bell` may be gone, so only the list is touched. Names and packets were
           made for this one ring and are freed with it. */
        for (int i = 0; i < 2; ++i) {
            memory->HostMemFree(variables[i].name);
            if (variables[i].value) packets->PacketApiFreeValue(variables[i].value);
        }
    }
    /* The status of the last call is the value that the script gets; the return value only tells
       whether that answer could be made. */
    return AnswerNumber(result, status);
}
