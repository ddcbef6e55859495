/* The interface between the engine and libraries that bring it object types.

   The engine looks for one library: `CorvakW_64.dll`, beside `zym.dll`. So yours has that name, and
   stands in the place of the one that comes along. Its forms, databases, automation, dates and file
   information are not there then.

   The engine loads the library, calls its EOBJ exports, and hands it three tables of functions.
   Neither side links against the other. This folder is all that both share; it is plain C. In C++
   the exports are defined in the namespace of their declarations: `int32_t extension::EOBJinit(...)`.

   In the engine's order of calls, a library
   - gets the tables with EOBJsetCallbackFunctions and starts with EOBJinit;
   - names its types with EOBJgetObjCount and EOBJgetObjName;
   - makes an object with EOBJnew, registers it with SessionApiRegisterObject, which answers the
     engine's object that stands for it, and puts that into the result;
   - from then on gets that engine's object with every call, and finds its own again with
     SessionApiGetObjectHandle;
   - says in EOBJmarkChildren which values and objects it keeps alive;
   - destroys its object in EOBJdelete and tells the engine with SessionApiUnregisterObject.

   Scripts call a method in two ways. `Run vBell.Ring Times(2)` comes to EOBJrun as it is.
   `vBell.Ring{2}` first reads vBell.Ring: so EOBJgetValueByProperty answers PacketApiResultSubVar
   for the name of a method. EOBJrun then gets the arguments as FuncArg1, FuncArg2 ...

   Every export may be missing, and so may every entry of a table; test it before you call it.
   Everything happens on the thread of FrameMaker's windows. Running a script's routine can call any
   export again before it returns, and can delete the very object that called it.

   A run, a script, a script object or a cell may be gone when a library comes back with its address.
   The engine then does what it does for null.

   Texts, lists and blocks that cross the border are made and freed with HostMemoryCallbacks.
   Status words are 0 for success or one of the engine's negative error codes (ZymStatus). */
#ifndef ZYM_EXTENSION_H
#define ZYM_EXTENSION_H

#include "host_records.h"

/* The engine's own. A library keeps and passes on their addresses. */
typedef struct THRSTR THRSTR;                         /* a run; null means the current one */
typedef struct ZymScript ZymScript;                   /* the script that the run is in */
typedef struct ZymProc ZymProc;                       /* one of its procedures */
typedef struct ZymObjectInterface ZymObjectInterface; /* a script object */
typedef struct ZymObjectWinDll ZymObjectWinDll;       /* what the engine knows of the library */

/* The engine has classes of some of these names, so in C++ they stand in a namespace. */
#ifdef __cplusplus
namespace extension {
extern "C" {
#endif

/* The errors that a library answers. Scripts and their users are told in the engine's words. */
enum ZymStatus {
    ZymMissingSubroutine = -2405, /* there is no such method */
    ZymMissingRequiredParameter = -2407,
    ZymInvalidDataType = -2511, /* a value that doesn't convert */
    ZymInvalidObject = -2521,   /* it can't do that now */
    ZymReadOnly = -2523,
    ZymInvalidProperty = -2527, /* there is no such property */
    ZymOutOfRange = -2528,      /* an index */
    ZymMemoryFailure = -2801
};

/* ---- Values ---- */

/* The codes of data types. */
enum ZymType {
    ZymTypeInteger = 1,
    ZymTypeMetric = 2,
    ZymTypeString = 3,
    ZymTypeId = 4,
    ZymTypeMetrics = 5,
    ZymTypeStrings = 6,
    ZymTypePoints = 7,
    ZymTypeTabs = 8,
    ZymTypeTextLoc = 9,
    ZymTypeTextRange = 10,
    ZymTypeElementCatalog = 12,
    ZymTypeInts = 13,
    ZymTypeUBytes = 14,
    ZymTypeUInts = 15,
    ZymTypeAttributeDefs = 17,
    ZymTypeAttributes = 18,
    ZymTypeElementRange = 19,
    ZymTypeAttributesEx = 21,
    ZymTypeReal = 100,
    ZymTypeProperty = 101,
    ZymTypePropertyList = 102,
    ZymTypeTextItem = 103,
    ZymTypeTextItemList = 104,
    ZymTypeTab = 107,
    ZymTypePoint = 108,
    ZymTypeFile = 110,
    ZymTypeFont = 111,
    ZymTypeZymObject = 112,
    ZymTypeElementLoc = 113,
    ZymTypeFontList = 114,
    ZymTypeAttribute = 115,
    ZymTypeAttributeDef = 116,
    ZymTypeCombinedFont = 118,
    ZymTypeCombinedFontList = 119,
    ZymTypeElementCatalogEntry = 120,
    ZymTypeAttributeEx = 122,
    ZymTypeScriptVar = 130,
    ZymTypeLibVar = 131,
    ZymTypeSubVar = 132, /* a routine: what event handlers are */
    ZymTypeHandle = 133,
    ZymTypeDataRecord = 134,
    ZymTypeDataList = 135,
    ZymTypeVarName = 201, /* the name of a property or a variable */
    ZymTypeNull = 999
};

/* What values hold that name a place in a document or stand in one: the document, then the host's
   record. */
typedef struct TextLocValue {
    uint32_t document;
    HostTextLocation location;
} TextLocValue;

typedef struct TextRangeValue {
    uint32_t document;
    HostTextRange range;
} TextRangeValue;

typedef struct ElementLocValue {
    uint32_t document;
    HostElementLocation location;
} ElementLocValue;

typedef struct ElementRangeValue {
    uint32_t document;
    HostElementRange range;
} ElementRangeValue;

typedef struct ElementCatalogEntryValue {
    uint32_t document;
    HostElementCatalogEntry entry;
} ElementCatalogEntryValue;

typedef struct ElementCatalogValue {
    uint32_t document;
    HostElementCatalogList list;
} ElementCatalogValue;

typedef struct TextItemValue {
    uint32_t document;
    HostTextItem item;
} TextItemValue;

typedef struct TextItemListValue {
    uint32_t document;
    HostTextItemList list;
} TextItemListValue;

typedef struct PropertyValue {
    uint32_t document;
    HostPropVal property;
} PropertyValue;

typedef struct PropertyListValue {
    uint32_t document;
    HostPropValList list;
} PropertyListValue;

typedef struct CombinedFontValue {
    uint32_t document;
    HostCombinedFont font;
} CombinedFontValue;

typedef struct CombinedFontListValue {
    uint32_t document;
    HostCombinedFontList list;
} CombinedFontListValue;

struct DPKTSTR;
struct EVarData;
typedef struct DPKTSTR DPKTSTR;
typedef struct EVarData EVarData;

/* The elements of a list: cells that belong to the list's. A DataList seems empty until you call
   PacketApiConvert to DataList, which also takes an EVector, EArray, EStackList or ECollection. */
typedef struct ZymCellList {
    uint32_t count;
    DPKTSTR** items;
} ZymCellList;

/* A value cell. The engine makes all cells, and more of it may follow what stands here. A library
   reads the type and the value, and changes cells through PacketCallbacks alone. What the value
   points to is the cell's: copy what you keep. Types that have no line below hold what only the
   engine reads; PacketApiConvert can turn many of them into a String.

   A cell that stands in no slot lives until somebody gives it back, or until the call that it was
   made in has returned. So a library keeps values in slots. A cell that is gone reads Null, for a
   while, and the engine takes it for none. */
struct DPKTSTR {
    uint32_t typeCode;
    uint32_t flags;    /* the engine's */
    EVarData* binding; /* the library's slot that owns the cell; written by that slot only */
    union {
        int32_t integer; /* Integer, File */
        HostMetric metric;
        double real;
        const char* text; /* String, VarName; may be null, which is an empty text */
        uint64_t handle;  /* Handle; Id, with the document in the low half */
        ZymObjectInterface* object;
        HostStringList strings;
        HostIntList ints;
        HostUIntList uints;
        HostByteList ubytes;
        HostMetricList metrics;
        HostPoint point;
        HostPointList points;
        HostTab tab;
        HostTabList tabs;
        HostFont font;
        HostFontList fontList;
        HostAttribute attribute;
        HostAttributeList attributes;
        HostAttributeEx attributeEx;
        HostAttributeExList attributesEx;
        const HostAttributeDef* attributeDef;
        HostAttributeDefList attributeDefs;
        TextLocValue textLoc;
        TextRangeValue textRange;
        ElementLocValue elementLoc;
        ElementRangeValue elementRange;
        ElementCatalogEntryValue elementCatalogEntry;
        ElementCatalogValue elementCatalog;
        TextItemValue textItem;
        TextItemListValue textItemList;
        PropertyValue property;
        PropertyListValue propertyList;
        CombinedFontValue combinedFont;
        CombinedFontListValue combinedFontList;
        ZymCellList list; /* DataList, from PacketApiConvert alone */
        uint64_t words[6];
    } value;
};

/* Holds a cell, or none, for an operation that reads, replaces or sets it. It owns nothing. */
typedef struct DataPacket {
    DPKTSTR* packet;
} DataPacket;

/* Named values: the arguments of a method, the first values of an object, the variables of an
   event. Whoever takes a value out sets the entry's `value` to null; whoever made the list frees
   the names and gives back the values that are left. */
typedef struct NamedArg {
    char* name;
    DPKTSTR* value;
} NamedArg;

typedef struct NamedArgList {
    int32_t count;
    NamedArg* items;
} NamedArgList;

/* A place for one value, in a library's memory. Begin with all zeros.

   To store a cell, set its `binding` to the slot. A cell that another slot owns is copied instead.
   To give a cell up, set its `binding` to null before PacketApiFreeValue. Mark the cell in
   EOBJmarkChildren. */
struct EVarData {
    DPKTSTR* data;
    uint32_t declaredType; /* 0, or the type that the library converts values to */
    uint32_t flags;        /* the library's */
};

/* ---- What the engine offers ----

   Each table begins with two words that nobody needs. The place of an entry never changes. */

typedef struct HostMemoryCallbacks {
    int32_t version;
    int32_t count;
    /* 0 */ char* (*HostMemNewString)(uint32_t length);
    /* 1 */ void* (*HostMemAlloc)(uint32_t size);
    /* 2 */ void* (*HostMemCalloc)(uint32_t count, uint32_t size);
    /* 3 */ int32_t (*HostMemFree)(void* block);
    /* 4 */ char* (*HostMemCopyString)(const char* text);
    /* 5 */ int32_t (*HostMemNewStringList)(int32_t count, HostStringList* list);
    /* 6 */ void (*HostMemFreeStringList)(HostStringList* list);
    /* 7 */ HostStringList* (*HostMemCopyStringList)(HostStringList* to, const HostStringList*);
    /* 8 */ int32_t (*HostMemNewIntList)(int32_t count, HostIntList* list);
    /* 9 */ void (*HostMemFreeIntList)(HostIntList* list);
    /* 10 */ HostIntList* (*HostMemCopyIntList)(HostIntList* to, const HostIntList*);
    /* 11 */ int32_t (*HostMemNewUIntList)(int32_t count, HostUIntList* list);
    /* 12 */ void (*HostMemFreeUIntList)(HostUIntList* list);
    /* 13 */ HostUIntList* (*HostMemCopyUIntList)(HostUIntList* to, const HostUIntList*);
} HostMemoryCallbacks;

/* How PacketApiConvert and the PacketApiResult entries treat the cell that they are given. */
enum ZymCellMode {
    ZymReuseCell = 2, /* change it where that is possible; without a cell make one */
    ZymNewCell = 3
};

/* Setters copy what they are given; those named Adopt take it over. Every setter frees the cell's
   former value.

   The PacketApiResult entries answer the cell that holds the result. It takes the place of the one
   that the caller passed, usually that of a result holder. */
typedef struct PacketCallbacks {
    int32_t version;
    int32_t count;
    /* 0 */ DPKTSTR* (*PacketApiNewPacket)(void);
    /* 1 */ int32_t (*PacketApiResetToNull)(DPKTSTR*);
    /* 2 */ void (*absent)(void);
    /* 3 */ int32_t (*PacketApiClear)(DPKTSTR*);
    /* 4 */ int32_t (*PacketApiSetInteger)(DPKTSTR*, int32_t number);
    /* 5 */ int32_t (*PacketApiSetReal)(DPKTSTR*, double number);
    /* 6 */ int32_t (*PacketApiSetMetric)(DPKTSTR*, HostMetric metric);
    /* 7 */ int32_t (*PacketApiSetString)(DPKTSTR*, const char* text);
    /* 8 */ int32_t (*PacketApiAdoptString)(DPKTSTR*, char* text);
    /* 9 */ int32_t (*PacketApiSetId)(DPKTSTR*, uint64_t id); /* document in the low half */
    /* 10 */ int32_t (*PacketApiSetTextLoc)(DPKTSTR*, const TextLocValue*);
    /* 11 */ int32_t (*PacketApiSetTextRange)(DPKTSTR*, const TextRangeValue*);
    /* 12 */ int32_t (*PacketApiSetElementLoc)(DPKTSTR*, const ElementLocValue*);
    /* 13 */ int32_t (*PacketApiSetElementRange)(DPKTSTR*, const ElementRangeValue*);
    /* 14 */ int32_t (*PacketApiSetAttribute)(DPKTSTR*, const HostAttribute*);
    /* 15 */ int32_t (*PacketApiSetAttributes)(DPKTSTR*, const HostAttributeList*);
    /* 16 */ int32_t (*PacketApiSetAttributeDef)(DPKTSTR*, const HostAttributeDef*);
    /* 17 */ int32_t (*PacketApiSetAttributeDefs)(DPKTSTR*, const HostAttributeDefList*);
    /* 18 */ int32_t (*PacketApiSetElementCatalogEntry)(DPKTSTR*, const ElementCatalogEntryValue*);
    /* 19 */ int32_t (*PacketApiSetElementCatalog)(DPKTSTR*, const ElementCatalogValue*);
    /* 20 */ int32_t (*PacketApiNoOp)(void);
    /* 21 */ int32_t (*PacketApiSetPoint)(DPKTSTR*, const HostPoint*);
    /* 22 */ int32_t (*PacketApiSetTab)(DPKTSTR*, const HostTab*);
    /* 23 */ int32_t (*PacketApiSetUInts)(DPKTSTR*, const HostUIntList*);
    /* 24 */ int32_t (*PacketApiSetMetrics)(DPKTSTR*, const HostMetricList*);
    /* 25 */ int32_t (*PacketApiSetStrings)(DPKTSTR*, const HostStringList*);
    /* 26 */ int32_t (*PacketApiAdoptStrings)(DPKTSTR*, HostStringList*);
    /* 27 */ int32_t (*PacketApiSetPoints)(DPKTSTR*, const HostPointList*);
    /* 28 */ int32_t (*PacketApiSetTabs)(DPKTSTR*, const HostTabList*);
    /* 29 */ HostTabList* (*PacketApiCopyTabs)(HostTabList* to, const HostTabList*);
    /* 30 */ int32_t (*PacketApiSetInts)(DPKTSTR*, const HostIntList*);
    /* 31 */ int32_t (*PacketApiSetUBytes)(DPKTSTR*, const HostByteList*);
    /* 32 */ int32_t (*PacketApiSetTextItem)(DPKTSTR*, const TextItemValue*);
    /* 33 */ int32_t (*PacketApiSetTextItemList)(DPKTSTR*, const TextItemListValue*);
    /* 34 */ int32_t (*PacketApiSetProperty)(DPKTSTR*, const PropertyValue*);
    /* 35 */ int32_t (*PacketApiSetPropertyList)(DPKTSTR*, const PropertyListValue*);
    /* 36 */ int32_t (*PacketApiSetFromHostValue)(DPKTSTR*, uint32_t document,
                                                  const HostTypedValue*);
    /* 37 */ int32_t (*PacketApiSetFile)(DPKTSTR*, int32_t channel);
    /* 38 */ int32_t (*PacketApiSetZymObject)(DPKTSTR*, ZymObjectInterface*);
    /* 39 */ int32_t (*PacketApiSetFont)(DPKTSTR*, const HostFont*);
    /* 40 */ int32_t (*PacketApiSetFontList)(DPKTSTR*, const HostFontList*);
    /* 41 */ int32_t (*PacketApiSetCombinedFont)(DPKTSTR*, const CombinedFontValue*);
    /* 42 */ int32_t (*PacketApiSetCombinedFontList)(DPKTSTR*, const CombinedFontListValue*);
    /* 43 */ int32_t (*PacketApiSetLibVar)(DPKTSTR*, const char* path);
    /* 44 */ int32_t (*PacketApiSetScriptVar)(DPKTSTR*, const char* path, ZymScript*);
    /* 45 */ int32_t (*PacketApiSetSubVarByName)(DPKTSTR*, const char* script, const char* routine,
                                                 ZymScript*, ZymProc*);
    /* 46 */ int32_t (*PacketApiSetSubVar)(DPKTSTR*, ZymObjectInterface*, const char* method);
    /* 47 */ int32_t (*PacketApiGetBoolean)(DPKTSTR*);
    /* 48 */ int32_t (*PacketApiNotSupported)(void);
    /* Null when the value has no such form. */
    /* 49 */ DPKTSTR* (*PacketApiConvert)(THRSTR*, uint32_t type, DPKTSTR*, int32_t* error,
                                          int32_t mode);
    /* 50 */ DPKTSTR* (*PacketApiNewValue)(int32_t* error);
    /* 51 */ int32_t (*PacketApiFreeValue)(DPKTSTR*);
    /* 52 */ DPKTSTR* (*PacketApiCopyValue)(DPKTSTR*);
    /* The value of an expression, as in a statement's argument. It is also the way to the value of a
       Function: "Twice{21}". */
    /* 53 */ DPKTSTR* (*GetArgValue)(THRSTR*, const char* expression, int32_t* error,
                                     int32_t flags);
    /* 54 */ DPKTSTR* (*PacketApiResultNull)(THRSTR*, DPKTSTR*, int32_t* error, int32_t mode);
    /* 55 */ DPKTSTR* (*PacketApiResultInteger)(THRSTR*, DPKTSTR*, int32_t number, int32_t* error,
                                                int32_t mode);
    /* 56 */ DPKTSTR* (*PacketApiResultReal)(THRSTR*, DPKTSTR*, double number, int32_t* error,
                                             int32_t mode);
    /* 57 */ DPKTSTR* (*PacketApiResultString)(THRSTR*, DPKTSTR*, const char* text, int32_t* error,
                                               int32_t mode);
    /* 58 */ DPKTSTR* (*PacketApiResultAdoptString)(THRSTR*, DPKTSTR*, char* text, int32_t* error,
                                                    int32_t mode);
    /* 59 */ DPKTSTR* (*PacketApiResultStrings)(THRSTR*, DPKTSTR*, const HostStringList*,
                                                int32_t* error, int32_t mode);
    /* 60 */ DPKTSTR* (*PacketApiResultAdoptStrings)(THRSTR*, DPKTSTR*, HostStringList*,
                                                     int32_t* error, int32_t mode);
    /* 61 */ DPKTSTR* (*PacketApiResultInts)(THRSTR*, DPKTSTR*, const HostIntList*, int32_t* error,
                                             int32_t mode);
    /* 62 */ DPKTSTR* (*PacketApiResultAdoptInts)(THRSTR*, DPKTSTR*, HostIntList*, int32_t* error,
                                                  int32_t mode);
    /* The value in the slot. With ZymReuseCell that is the slot's own cell: what a script assigns to
       a part of the value that EOBJgetDataPointer answers, goes there. */
    /* 63 */ DPKTSTR* (*PacketApiResultVarDataReference)(THRSTR*, DPKTSTR*, EVarData*,
                                                         int32_t* error, int32_t mode);
    /* 64 */ DPKTSTR* (*PacketApiResultZymObject)(THRSTR*, DPKTSTR*, ZymObjectInterface*,
                                                  int32_t* error, int32_t mode);
    /* 65 */ DPKTSTR* (*PacketApiResultSubVar)(THRSTR*, DPKTSTR*, ZymObjectInterface*,
                                               const char* method, int32_t* error, int32_t mode);
    /* 66 */ DPKTSTR* (*PacketApiResultHandle)(THRSTR*, DPKTSTR*, uint64_t handle, int32_t* error,
                                               int32_t mode);
    /* 67 */ int32_t (*PacketApiSetHandle)(DPKTSTR*, uint64_t handle);
    /* A value whose object is gone becomes Null. */
    /* 68 */ int32_t (*PacketApiDropDeadObject)(DPKTSTR*);
    /* 69 */ void (*PacketApiMarkValue)(DPKTSTR*);
    /* 70 */ void (*PacketApiMarkObject)(ZymObjectInterface*);
} PacketCallbacks;

/* The text functions work in the encoding that the engine runs in. Positions of characters count
   from 0; a length of -1 means the whole text. The texts that they answer belong to the caller. */
typedef struct SessionCallbacks {
    int32_t version;
    int32_t count;
    /* 0 */ int32_t (*SessionApiPrint)(const char* text);
    /* 1 */ int32_t (*SessionApiAlert)(const char* message, int32_t type);
    /* Runs a Sub or an Event of the script. Answers what its Return statement gave, an Integer, or
       0. Both calls take the values out of the list of variables. */
    /* 2 */ DPKTSTR* (*SessionApiRunRoutine)(THRSTR*, ZymScript*, const char* routine,
                                             NamedArgList* variables);
    /* Runs the routine that the value names, if it names one, and answers its status. */
    /* 3 */ int32_t (*SessionApiCallSubReference)(THRSTR*, DataPacket* routine,
                                                  NamedArgList* variables);
    /* A collectable object gets EOBJdelete once no value reaches it. */
    /* 4 */ ZymObjectInterface* (*SessionApiRegisterObject)(ZymObjectWinDll*, void* object,
                                                            const char* typeName, int32_t typeId,
                                                            int32_t collectable, int32_t* error);
    /* 5 */ void* (*SessionApiGetObjectHandle)(ZymObjectInterface*, int32_t* error);
    /* 6 */ int32_t (*SessionApiUnregisterObject)(ZymObjectInterface*);
    /* 7 */ char* (*SessionApiFindFile)(const char* name, const char* extensions);
    /* While it is set, the run's Debug statements don't stop in the debugger. Answers what was. */
    /* 8 */ int32_t (*SessionApiSwapDebugSuppress)(THRSTR*, int32_t suppress);
    /* 9 */ int32_t (*SessionApiEncodingMode)(void);
    /* 10 */ int32_t (*SessionApiConversionEncoding)(THRSTR*);
    /* 11 */ uint32_t (*SessionApiCharByteLength)(const char* at);
    /* 12 */ uint32_t (*SessionApiEncodeChar)(uint32_t code, char* buffer, uint32_t size);
    /* 13 */ uint32_t (*SessionApiDecodeChar)(const char* at);
    /* 14 */ const char* (*SessionApiNextChar)(const char* at);
    /* 15 */ const char* (*SessionApiPrevChar)(const char* at, const char* start);
    /* 16 */ int32_t (*SessionApiCopyChar)(const char* at, char* buffer, uint32_t size);
    /* 17 */ int32_t (*SessionApiCompareChar)(const char* a, const char* b, int32_t mode);
    /* 18 */ const char* (*SessionApiCharPointer)(const char*, int32_t index, int32_t length);
    /* 19 */ char* (*SessionApiDupChar)(const char*, int32_t index, int32_t length);
    /* 20 */ int32_t (*SessionApiCharIndex)(const char*, const char* at);
    /* 21 */ int32_t (*SessionApiCountChars)(const char*);
    /* 22 */ int32_t (*SessionApiCharsByteLength)(const char*, int32_t count);
    /* 23 */ int32_t (*SessionApiCompareText)(const char* a, const char* b);
    /* 24 */ int32_t (*SessionApiCompareTextNoCase)(const char* a, const char* b);
    /* 25 */ int32_t (*SessionApiCompareTextN)(const char* a, const char* b, int32_t n);
    /* 26 */ int32_t (*SessionApiCompareTextNNoCase)(const char* a, const char* b, int32_t n);
    /* 27 */ int32_t (*SessionApiTextEquals)(const char* a, const char* b, int32_t ignored);
    /* 28 */ int32_t (*SessionApiTextEqualsNoCase)(const char* a, const char* b, int32_t ignored);
    /* 29 */ int32_t (*SessionApiTextEqualsN)(const char* a, const char* b, int32_t n);
    /* 30 */ int32_t (*SessionApiTextEqualsNNoCase)(const char* a, const char* b, int32_t n);
    /* 31 */ void (*SessionApiToHostCharset)(char* text);
    /* 32 */ void (*SessionApiFromHostCharset)(char* text);
    /* 33 */ int32_t (*SessionApiUpperCaseChar)(const char* at, char* buffer, uint32_t size);
    /* 34 */ int32_t (*SessionApiLowerCaseChar)(const char* at, char* buffer, uint32_t size);
    /* 35 */ char* (*SessionApiUpperCaseCopy)(const char*);
    /* 36 */ char* (*SessionApiLowerCaseCopy)(const char*);
    /* 37 */ char* (*SessionApiSubstring)(const char*, int32_t first, int32_t last);
    /* 38 */ char* (*SessionApiDeleteChars)(const char*, int32_t first, int32_t last);
    /* 39 */ char* (*SessionApiInsertText)(const char*, const char* insert, int32_t position);
    /* 40 */ uint16_t* (*SessionApiToWide)(THRSTR*, const char* text); /* to UTF-16 */
    /* 41 */ char* (*SessionApiFromWide)(THRSTR*, const uint16_t* text);
} SessionCallbacks;

/* ---- What a library exports ----

   `object` is what SessionApiRegisterObject answered. The engine passes the run and its script to
   every call that has them; both can be null. */

#define EOBJ_EXPORT __declspec(dllexport)

EOBJ_EXPORT int32_t EOBJgetComponentType(void);
EOBJ_EXPORT int32_t EOBJgetVersion(int32_t* major, int32_t* minor);
EOBJ_EXPORT int32_t EOBJsetCallbackFunctions(const HostMemoryCallbacks*, const PacketCallbacks*,
                                             const SessionCallbacks*, intptr_t reserved,
                                             intptr_t alsoReserved);
EOBJ_EXPORT int32_t EOBJinit(ZymObjectWinDll* library, NamedArgList* arguments);
EOBJ_EXPORT int32_t EOBJterm(void);
EOBJ_EXPORT int32_t EOBJgetObjCount(void);
EOBJ_EXPORT int32_t EOBJgetObjName(int32_t index, char* name, int32_t size, int32_t* typeId);

/* Both put the object into the result.

   EOBJnew sets the `name` of an entry to null when the object has no use for it, and so may
   EOBJrun: the engine warns of that option. With an error and an object, scripts get the object,
   and hear of the error. */
EOBJ_EXPORT int32_t EOBJnew(THRSTR*, ZymScript*, int32_t typeId, const char* typeName,
                            NamedArgList* values, DataPacket* result);
EOBJ_EXPORT int32_t EOBJgetDefaultObject(THRSTR*, ZymScript*, int32_t typeId, const char* typeName,
                                         NamedArgList* values, DataPacket* result);
EOBJ_EXPORT int32_t EOBJdelete(intptr_t reserved, ZymObjectInterface* object,
                               intptr_t alsoReserved);
EOBJ_EXPORT int32_t EOBJdeleteAll(THRSTR*, intptr_t reserved); /* a run has ended */

EOBJ_EXPORT int32_t EOBJrun(THRSTR*, ZymScript*, ZymObjectInterface* object, const char* method,
                            NamedArgList* arguments, DataPacket* result);
EOBJ_EXPORT int32_t EOBJgetValueByIndex(THRSTR*, ZymScript*, ZymObjectInterface* object,
                                        DataPacket* index, DataPacket* result);
EOBJ_EXPORT int32_t EOBJsetValueByIndex(THRSTR*, ZymScript*, ZymObjectInterface* object,
                                        DataPacket* index, DataPacket* value);
EOBJ_EXPORT int32_t EOBJgetValueByProperty(THRSTR*, ZymScript*, ZymObjectInterface* object,
                                           DataPacket* name, DataPacket* result);
EOBJ_EXPORT int32_t EOBJsetValueByProperty(THRSTR*, ZymScript*, ZymObjectInterface* object,
                                           DataPacket* name, DataPacket* value);

/* These three answer 5 for an object that has no value of its own. */
#define EOBJ_NOT_SUPPORTED 5
EOBJ_EXPORT int32_t EOBJgetDefaultValue(THRSTR*, ZymScript*, ZymObjectInterface* object,
                                        DataPacket* result);
EOBJ_EXPORT int32_t EOBJsetDefaultValue(THRSTR*, ZymScript*, ZymObjectInterface* object,
                                        DataPacket* value);
EOBJ_EXPORT int32_t EOBJgetDataPointer(THRSTR*, ZymScript*, ZymObjectInterface* object,
                                       DataPacket* result);

/* These three answer -2405 where the engine's own way will do. */
#define EOBJ_USE_DEFAULT (-2405)
EOBJ_EXPORT int32_t EOBJconvertToDataType(THRSTR*, ZymScript*, ZymObjectInterface* object,
                                          int32_t type, DataPacket* result);
EOBJ_EXPORT int32_t EOBJcompareObjects(THRSTR*, ZymScript*, ZymObjectInterface* object,
                                       ZymObjectInterface* other);
EOBJ_EXPORT int32_t EOBJgetBoolean(THRSTR*, ZymScript*, ZymObjectInterface* object);

EOBJ_EXPORT int32_t EOBJcopyObject(THRSTR*, ZymScript*, ZymObjectInterface* object,
                                   DataPacket* source);
EOBJ_EXPORT int32_t EOBJclearObject(THRSTR*, ZymScript*, ZymObjectInterface* object);
/* 1: what EOBJgetDataPointer gives may be indexed. */
EOBJ_EXPORT int32_t EOBJgetFlags(ZymObjectInterface* object);
/* Names that stay where they are, and a null. */
EOBJ_EXPORT const char* const* EOBJgetPropertyNameList(THRSTR*, ZymScript*,
                                                       ZymObjectInterface* object, int32_t kind);
EOBJ_EXPORT void EOBJmarkChildren(ZymObjectInterface* object);

#ifdef __cplusplus
}
}  // namespace extension
#endif
#endif
