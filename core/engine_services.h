// What the value core asks of the engine. The engine fills the table at its start; until then every
// service answers as if there were no run, no script and no host, so that the core works alone.
#pragma once

#include "core/packet.h"
#include "core/status.h"

struct NamedArgList;
class ZymParmDataSpace;

// A procedure of a script, by its name.
struct ScriptProcedure {
    const char* scriptName;
    ZymScript* script;
    ZymProc* procedure;
};
enum class FontPart { Family, Variation, Weight, Angle };
// What a conversion object of structured import or export is, and the event that it is at; null for
// what has no name.
struct StructObjectNames {
    const char* type;
    const char* event;
};

struct EngineServices {
    // Runs. `currentRun` stands in wherever a run is left out.
    THRSTR* (*currentRun)() = [] { return static_cast<THRSTR*>(nullptr); };
    void (*setErrorCode)(THRSTR* run, int32_t code) = [](THRSTR*, int32_t) {};
    bool (*mustDeclareVariables)(THRSTR* run) = [](THRSTR*) { return false; };
    // Does the current run keep its texts in the Windows code page? They are converted on their way
    // to the host and back then.
    bool (*usesPlatformEncoding)() = [] { return false; };

    int32_t (*callSub)(THRSTR* run, DPKTSTR* sub, NamedArgList* arguments) =
        [](THRSTR*, DPKTSTR*, NamedArgList*) { return 0; };

    // The procedure of that name in the run's current script, which may have none.
    ScriptProcedure (*findProcedure)(THRSTR* run, const char* name) = [](THRSTR*, const char*) {
        return ScriptProcedure{};
    };
    // The file of a channel of the current run, as a new heap text; null without a run.
    char* (*channelFileName)(int32_t channel) = [](int32_t) { return static_cast<char*>(nullptr); };

    // Names and members, in the sense of the expression evaluator.
    DPKTSTR* (*resolveIdentifier)(THRSTR* run, DPKTSTR* name, int32_t* error,
                                  bool create) = &NoMember;
    DPKTSTR* (*getValueElement)(THRSTR* run, DPKTSTR* value, DPKTSTR* index,
                                int32_t* error) = &NoMember;
    DPKTSTR* (*getValueProperty)(THRSTR* run, DPKTSTR* value, DPKTSTR* name,
                                 int32_t* error) = &NoMember;
    int32_t (*setValueProperty)(THRSTR* run, DPKTSTR* target, DPKTSTR* value, DPKTSTR* index,
                                DPKTSTR* name, DPKTSTR* secondIndex) =
        [](THRSTR*, DPKTSTR*, DPKTSTR*, DPKTSTR*, DPKTSTR*, DPKTSTR*) {
            return Status::InternalError;
        };
    bool (*isReservedName)(const char* name) = [](const char*) { return false; };
    bool (*isPointerKeyword)(const DPKTSTR* name) = [](const DPKTSTR*) { return false; };

    // Properties of FrameMaker's objects. Reading answers 0, or the host's error.
    int32_t (*readHostProperty)(THRSTR* run, IdValue id, const HostPropertyRow* property,
                                HostTypedValue* value) =
        [](THRSTR*, IdValue, const HostPropertyRow*, HostTypedValue*) { return -1; };
    int32_t (*setHostProperty)(THRSTR* run, IdValue id, const HostPropertyRow* property,
                               DPKTSTR* value) = [](THRSTR*, IdValue, const HostPropertyRow*,
                                                    DPKTSTR*) { return Status::InternalError; };
    const char* (*hostPropertyName)(const HostPropertyRow* property) = [](const HostPropertyRow*) {
        return "";
    };
    // A text property of an object, as a new heap text; null when there is none.
    char* (*readHostText)(uint32_t document, uint32_t object, uint32_t property) =
        [](uint32_t, uint32_t, uint32_t) { return static_cast<char*>(nullptr); };
    // What the host calls things; null for what has no name.
    const char* (*objectTypeName)(uint32_t objectType) = &NoName;
    const char* (*textItemName)(uint32_t itemType) = &NoName;
    const char* (*propertyNameByCode)(uint32_t property) = &NoName;
    const char* (*fontName)(FontPart part, uint32_t index) = [](FontPart, uint32_t) {
        return static_cast<const char*>(nullptr);
    };
    StructObjectNames (*structReadNames)(uint64_t object) = [](uint64_t) {
        return StructObjectNames{};
    };
    StructObjectNames (*structWriteNames)(uint64_t object) = [](uint64_t) {
        return StructObjectNames{};
    };

    // The object that shows a call's parameters to scripts.
    ZymObjectInterface* (*newArgListObject)(ZymParmDataSpace* parameters) = [](ZymParmDataSpace*) {
        return static_cast<ZymObjectInterface*>(nullptr);
    };
    // Marks the service objects for a collection.
    void (*markServiceObjects)() = [] {};
    void (*printToConsole)(const char* text) = [](const char*) {};
    void (*showNote)(const char* text) = [](const char*) {};  // with a button to go on

  private:
    static const char* NoName(uint32_t) { return nullptr; }
    static DPKTSTR* NoMember(THRSTR*, DPKTSTR*, DPKTSTR*, int32_t* error) {
        if (error) *error = Status::InternalError;
        return nullptr;
    }
    static DPKTSTR* NoMember(THRSTR*, DPKTSTR*, int32_t* error, bool) {
        if (error) *error = Status::InternalError;
        return nullptr;
    }
};

extern EngineServices engineServices;

inline THRSTR* RunOrCurrent(THRSTR* run) {
    return run ? run : engineServices.currentRun();
}
