#include "standin/framemaker/books/conditions.h"

#include <span>

#include "core/strings.h"
#include "host/symbols/numbers.h"
#include "hostkit/record_copies.h"
#include "standin/framemaker/objects/contents.h"
#include "standin/framemaker/objects/parameter_lists.h"
#include "standin/framemaker/objects/properties.h"
#include "standin/framemaker/services.h"
#include "standin/framemaker/session.h"

namespace framemaker {

namespace {

// Null, with the error word set, when the document or book isn't open.
Conditions* Find(HostId file) {
    Contents* contents = FindContents(file);
    return contents ? &contents->conditions : nullptr;
}

std::string* FindExpression(HostId file, const char* name) {
    Conditions* conditions = Find(file);
    if (!conditions) return nullptr;
    auto expression = conditions->expressions.find(name ? name : "");
    if (expression != conditions->expressions.end()) return &expression->second;
    Fail(HostErrors::ExpressionNotFound);
    return nullptr;
}

int32_t AddBuildExpression(HostId document, const char* name, const char* expression) {
    Conditions* conditions = Find(document);
    if (!conditions) return TheSession().error;
    if (!name || !*name) return Fail(HostErrors::BadName);
    if (!conditions->expressions.emplace(name, expression ? expression : "").second)
        return Fail(HostErrors::DupName);
    MarkModified(document);
    return 0;
}

int32_t DeleteBuildExpression(HostId document, const char* name) {
    if (!FindExpression(document, name)) return TheSession().error;
    Conditions& conditions = *Find(document);
    conditions.expressions.erase(name);
    if (conditions.active == name) conditions.active.clear();
    MarkModified(document);
    return 0;
}

int32_t SetActiveBuildExpression(HostId document, const char* name) {
    if (!FindExpression(document, name)) return TheSession().error;
    Find(document)->active = name;
    MarkModified(document);
    return 0;
}

char* GetActiveBuildExpression(HostId document) {
    Conditions* conditions = Find(document);
    return conditions && !conditions->active.empty() ? StrDup(conditions->active) : nullptr;
}

char* GetBuildExpression(HostId file, const char* name) {
    std::string* expression = FindExpression(file, name);
    return expression ? StrDup(*expression) : nullptr;
}

HostStringList GetBuildExpressionNames(HostId document) {
    Conditions* conditions = Find(document);
    if (!conditions) return {};
    std::vector<std::string> names;
    for (auto& [name, expression] : conditions->expressions) names.push_back(name);
    return Value::Strings(names).Release().strings;
}

// Names and expressions follow each other in one list.
int32_t ApplyBookBuildExpressions(HostId book, const HostPropValList& parameters) {
    Conditions* conditions = Find(book);
    if (!conditions) return TheSession().error;
    auto changed = TextsParameter(parameters, ExpressionParameter::AddEditExpressions);
    for (size_t i = 0; i + 1 < changed.size(); i += 2)
        conditions->expressions[changed[i]] = changed[i + 1];
    for (auto& name : TextsParameter(parameters, ExpressionParameter::DeleteExpressions))
        conditions->expressions.erase(name);
    MarkModified(book);
    return 0;
}

int32_t ApplyBookConditionalSettings(HostId book, const HostPropValList& settings) {
    Conditions* conditions = Find(book);
    if (!conditions) return TheSession().error;
    for (const HostPropVal& setting : std::span(settings.items, settings.count))
        if (setting.identifier.number)
            conditions->settings[setting.identifier.number] = Value::Of(setting.value);
    MarkModified(book);
    return 0;
}

HostPropValList GetBookConditionalSettings(HostId book) {
    Conditions* conditions = Find(book);
    if (!conditions) return {};
    HostPropValList list = MakeParameterList(conditions->settings.size());
    for (auto& [code, value] : conditions->settings) AppendParameter(list, code, value);
    return list;
}

}  // namespace

void ServeConditions(HostCallTable& calls) {
    calls.AddBuildExpression = AddBuildExpression;
    calls.DeleteBuildExpression = DeleteBuildExpression;
    calls.SetActiveBuildExpression = SetActiveBuildExpression;
    calls.GetActiveBuildExpression = GetActiveBuildExpression;
    calls.GetBuildExpression = GetBuildExpression;
    calls.GetBuildExpressionNames = GetBuildExpressionNames;
    calls.GetBookBuildExpression = GetBuildExpression;
    calls.ApplyBookBuildExpressions = ApplyBookBuildExpressions;
    calls.ApplyBookConditionalSettings = ApplyBookConditionalSettings;
    calls.GetBookConditionalSettings = GetBookConditionalSettings;
}

}  // namespace framemaker
