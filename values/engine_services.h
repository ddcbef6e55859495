// What values ask of the engine, which is built on them. It fills the table at its start; until
// then every service answers as if there were no run, no script and no host, so that values work
// alone.
#pragma once

#include "base/status.h"
#include "values/value.h"

class ZymParmDataSpace;
class ZymScript;
class ZymProc;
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
    // Tells of a probable mistake, and leaves `ErrorCode` as it is.
    void (*warn)(THRSTR* run, const std::string& text) = [](THRSTR*, const std::string&) {};
    bool (*mustDeclareVariables)(THRSTR* run) = [](THRSTR*) { return false; };

    // The procedure of that name in the run's current script, which may have none.
    ScriptProcedure (*findProcedure)(THRSTR* run, std::string_view name) =
        [](THRSTR*, std::string_view) { return ScriptProcedure{}; };
    // The file of a channel of the current run, as a new heap text; null without a run.
    char* (*channelFileName)(int32_t channel) = [](int32_t) { return static_cast<char*>(nullptr); };

    // Stores a value in the place that a reference names.
    int32_t (*assignThrough)(THRSTR* run, const Value& reference, Value value) =
        [](THRSTR*, const Value&, Value) { return Status::InternalError; };
    bool (*isReservedName)(std::string_view name) = [](std::string_view) { return false; };

    // A text property of an object, as a new heap text; null when there is none.
    char* (*readHostText)(uint32_t document, uint32_t object, uint32_t property) =
        [](uint32_t, uint32_t, uint32_t) { return static_cast<char*>(nullptr); };
    // What the host calls a font's parts; null for what has no name.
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
};

extern EngineServices engineServices;

inline THRSTR* RunOrCurrent(THRSTR* run) {
    return run ? run : engineServices.currentRun();
}
