// What the value core asks of the engine. The engine fills the table at its start; until then every
// service answers as if there were no run, no script and no host, so that the core works alone.
#pragma once

#include "core/status.h"
#include "core/value.h"

class ZymParmDataSpace;
class ZymScript;
class ZymProc;
struct HostPropertyRow;
struct THRSTR;

// A procedure of a script, by its name.
struct ScriptProcedure {
    std::string scriptName;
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

    // The procedure of that name in the run's current script, which may have none.
    ScriptProcedure (*findProcedure)(THRSTR* run, std::string_view name) =
        [](THRSTR*, std::string_view) { return ScriptProcedure{}; };
    // The file of a channel of the current run, as a new heap text; null without a run.
    char* (*channelFileName)(int32_t channel) = [](int32_t) { return static_cast<char*>(nullptr); };

    // Stores a value in the place that a reference names.
    int32_t (*assignThrough)(THRSTR* run, const Value& reference, Value value) =
        [](THRSTR*, const Value&, Value) { return Status::InternalError; };
    bool (*isReservedName)(std::string_view name) = [](std::string_view) { return false; };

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
};

extern EngineServices engineServices;

inline THRSTR* RunOrCurrent(THRSTR* run) {
    return run ? run : engineServices.currentRun();
}
