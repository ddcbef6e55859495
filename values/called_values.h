// Scripts and procedures as values: what a script keeps in a variable and runs later.
#pragma once

#include "values/shared_script.h"
#include "values/value.h"

class ZymProc;

// A script: named by its path, or one that the value owns together with its copies.
class ScriptVarValue {
  public:
    ScriptVarValue(std::string path, ZymScript* named)
        : path(std::move(path)), link(SharedScript::Of(named)) {}
    explicit ScriptVarValue(ZymScript* owned)
        : link(SharedScript::Of(owned)), owner(SharedScript::Of(owned)) {}

    bool OwnsScript() const { return static_cast<bool>(owner); }
    ZymScript* Script() const { return SharedScript::AsScript(link.Get()); }

    std::string path;
    Link<SharedScript> link;
    SharedScriptHold owner;
};

// A procedure: a method of a script object, or a Sub of a script, by name.
class SubVarValue {
  public:
    ZymScript* Script() const { return SharedScript::AsScript(script.Get()); }
    void MarkValues() const {
        object.Mark();
        methodData.Mark();
    }

    Value object;               // Null for a Sub
    Value methodData;           // goes before the arguments of a method
    Link<SharedScript> script;  // once resolved; `procedure` is valid while it lives
    ZymProc* procedure = nullptr;
    std::string scriptName;
    std::string subName;
};

Value MakeSubValue(std::string_view scriptName, std::string_view subName, ZymScript* script,
                   ZymProc* procedure);
