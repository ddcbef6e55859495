#include "standin/framemaker/books/conditions.h"

#include <functional>
#include <span>

#include "base/strings.h"
#include "host/symbols/numbers.h"
#include "standin/framemaker/books/book_files.h"
#include "standin/framemaker/call_families.h"
#include "standin/framemaker/objects/contents.h"
#include "standin/framemaker/objects/parameter_lists.h"
#include "standin/framemaker/objects/properties.h"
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

// Changes the documents of a book. 0, or `failure` when one of them can't be opened or saved: the
// others are changed all the same.
int32_t ChangeDocuments(HostId book, int32_t failure,
                        const std::function<void(Contents& contents)>& change) {
    if (HostTypeOf(book) != ObjectType::Book) return 0;
    BookFiles documents(book);
    for (const BookFile& file : documents.files) {
        if (!file.document) continue;
        change(*FindContents(file.document));
        MarkModified(file.document);
    }
    const bool areSaved = documents.Save();
    return areSaved && !documents.Missing() ? 0 : Fail(failure);
}

// Names and expressions follow each other in one list.
void ChangeExpressions(Conditions& conditions, const std::vector<std::string>& changed,
                       const std::vector<std::string>& deleted) {
    for (size_t i = 0; i + 1 < changed.size(); i += 2)
        conditions.expressions[changed[i]] = changed[i + 1];
    for (const std::string& name : deleted) {
        conditions.expressions.erase(name);
        if (conditions.active == name) conditions.active.clear();
    }
}

int32_t ApplyBookBuildExpressions(HostId book, const HostPropValList& parameters) {
    Conditions* conditions = Find(book);
    if (!conditions) return TheSession().error;
    const auto changed = TextsParameter(parameters, ExpressionParameter::AddEditExpressions);
    const auto deleted = TextsParameter(parameters, ExpressionParameter::DeleteExpressions);
    ChangeExpressions(*conditions, changed, deleted);
    MarkModified(book);
    return ChangeDocuments(book, HostErrors::CannotEditExpressions, [&](Contents& contents) {
        ChangeExpressions(contents.conditions, changed, deleted);
    });
}

void ShowConditions(const Contents& contents, const std::vector<std::string>& names, bool isShown) {
    for (const std::string& name : names)
        if (Object* condition = contents.FindNamed(ObjectType::CondFmt, name))
            condition->Set(PropertyCode::CondFmtIsShown, Value::Integer(isShown));
}

void ApplySettings(Contents& contents, const HostPropValList& settings) {
    using namespace ConditionalSetting;
    ShowConditions(contents, TextsParameter(settings, ConditionalSetting::ShowConditions), true);
    ShowConditions(contents, TextsParameter(settings, HideConditions), false);
    ChangeExpressions(contents.conditions, TextsParameter(settings, ConditionalExpressions), {});
    std::string& active = contents.conditions.active;
    if (FindParameter(settings, ActiveConditionalExpression))
        active = TextParameter(settings, ActiveConditionalExpression);
    if (const HostTypedValue* state = FindParameter(settings, ShowState)) {
        // Settings that were read name the expression whether it counts or not.
        if (state->integer != HostConstant::ShowAsPerExpression) active.clear();
        contents.file.Set(PropertyCode::ShowAll,
                          Value::Integer(state->integer == HostConstant::ShowAll));
    }
    if (const HostTypedValue* indicators = FindParameter(settings, ShowConditionIndicators))
        contents.file.Set(PropertyCode::ShowCondIndicators, Value::Integer(indicators->integer));
}

int32_t ApplyBookConditionalSettings(HostId book, const HostPropValList& settings) {
    Conditions* conditions = Find(book);
    if (!conditions) return TheSession().error;
    for (const HostPropVal& setting : std::span(settings.items, settings.count))
        if (setting.identifier.number)
            conditions->settings[setting.identifier.number] = Value::Of(setting.value);
    MarkModified(book);
    return ChangeDocuments(book, HostErrors::CannotApplyToComponents,
                           [&](Contents& contents) { ApplySettings(contents, settings); });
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
