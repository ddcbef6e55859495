/*
 * Decides whether text under conditions is hidden, puts conditions on text or takes them off, and
 * deletes a condition from a document. The conditions are a list of ids in the InCond property of
 * runs, table rows and columns, which ConditionsOf reads and SetCondition writes.
 * DeleteConditionTag, which is entered in the host's call table, first settles what becomes of the
 * text, cuts it if so decided, takes the tag off what is left, and deletes the condition last.
 */
#include "standin/framemaker/documents/conditional_text.h"

#include <algorithm>
#include <ranges>
#include <utility>

#include "host/symbols/numbers.h"
#include "standin/framemaker/documents/boolean_expression.h"
#include "standin/framemaker/documents/editing.h"
#include "standin/framemaker/documents/rules.h"
#include "standin/framemaker/session.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

// ---- Deleting a condition: its text goes or loses the tag. Text under another one stays ----

class Removal {
  public:
    Removal(Contents& contents, HostId condition) : contents_(contents), condition_(condition) {}

    bool IsUsed() const {
        bool isUsed = false;
        ForEachText([&](TextHolder& holder) {
            isUsed = isUsed || std::ranges::any_of(holder.runs.All(), [&](const Run& run) {
                         return Has(run.properties);
                     });
        });
        for (HostObjectType type : {ObjectType::Row, ObjectType::Column})
            ForEach(type, [&](Object& object) { isUsed = isUsed || Has(object.properties); });
        return isUsed;
    }

    void DeleteText() {
        // Cutting gathers the ids of objects that lost all their text; they are deleted after the
        // walk, which finds each next object from the id of the one before.
        std::vector<HostId> doomed;
        auto goes = [&](const Run& run) { return HasOnly(run.properties); };
        ForEachText([&](TextHolder& holder) {
            CutRuns(contents_, holder, 0, holder.runs.Length(), goes, doomed);
        });
        DeleteFrom(contents_.file.id, std::move(doomed));
        DeleteTableRows();
    }

    void RemoveTag() {
        ForEachText([&](TextHolder& holder) {
            if (std::ranges::none_of(holder.runs.All(),
                                     [&](const Run& run) { return Has(run.properties); }))
                return;
            holder.runs.ChangeProperties(0, holder.runs.Length(),
                                         [&](PropertyBag& look) { RemoveFrom(look); });
        });
        for (HostObjectType type : {ObjectType::Row, ObjectType::Column})
            ForEach(type, [&](Object& object) { RemoveFrom(object.properties); });
    }

  private:
    template <class Visit>
    void ForEach(HostObjectType type, Visit visit) const {
        for (Object* object = contents_.First(type); object; object = contents_.Next(object->id))
            visit(*object);
    }
    template <class Visit>
    void ForEachText(Visit visit) const {
        for (HostObjectType type : {ObjectType::Pgf, ObjectType::TextLine})
            ForEach(type, [&](Object& object) { visit(static_cast<TextHolder&>(object)); });
    }

    bool Has(const PropertyBag& properties) const { return IsUnder(properties, condition_); }
    // True for the list {7} when condition 7 goes, but not for {7, 9}: such text stays and merely
    // loses the tag.
    bool HasOnly(const PropertyBag& properties) const {
        return ConditionsOf(properties) == std::vector{condition_};
    }
    void RemoveFrom(PropertyBag& properties) const { SetCondition(properties, condition_, false); }

    // A table goes with its last row.
    void DeleteTableRows() {
        std::vector<HostId> rows;
        ForEach(ObjectType::Row, [&](Object& row) {
            if (HasOnly(row.properties)) rows.push_back(row.id);
        });
        HostId document = contents_.file.id;
        for (HostId id : rows) {
            HostId table = contents_.Find(id)->Id(RowTbl);
            // The count is read anew for each row. If all three rows of a table go, two are
            // deleted singly and the third, by then the last, takes the table along.
            if (contents_.Find(table)->Int(TblNumRows) == 1)
                DeleteFrom(document, table);
            else
                Services().DeleteRows(document, table, id, 1);
        }
    }

    Contents& contents_;
    HostId condition_;
};

// A cancelled question yields the result of Fail, which the caller tells from an action by its
// being negative.
int32_t AskForAction(const Object& condition) {
    constexpr int32_t yesNoCancel = 6;
    std::string question = "Keep the text with the condition " + condition.Text(Name) + "?";
    switch (Services().Alert(question.c_str(), yesNoCancel)) {
        case 0:
            return MakeUnconditional;
        case 1:
            return DeleteConditionalText;
        default:
            return Fail(HostErrors::Canceled);
    }
}

int32_t DeleteConditionTag(HostId document, HostId id, int32_t action) {
    Object* condition = FindObject(document, id, ObjectType::CondFmt);
    if (!condition) return TheSession().error;
    if (action < AskUser || action > DeleteConditionalText) return Fail(HostErrors::BadParameter);
    Contents& contents = *FindContents(document);
    Removal removal(contents, id);
    // Nobody is asked about a condition that nothing uses; AskUser then acts like
    // MakeUnconditional.
    if (action == AskUser && removal.IsUsed()) action = AskForAction(*condition);
    if (action < 0) return action;
    if (action == DeleteConditionalText) removal.DeleteText();
    // Needed after DeleteText too: text, rows and columns that it left may still name the
    // condition, and must not do so once that is deleted.
    removal.RemoveTag();
    DeleteFrom(document, id);
    MarkModified(document);
    return 0;
}

}  // namespace

std::vector<HostId> ConditionsOf(const PropertyBag& properties) {
    const Value* conditions = properties.Find(InCond);
    if (!conditions) return {};
    const HostIntList& ids = conditions->Record().ints;
    return {ids.items, ids.items + ids.count};
}

bool IsUnder(const PropertyBag& properties, HostId condition) {
    return std::ranges::count(ConditionsOf(properties), condition) != 0;
}

void SetCondition(PropertyBag& properties, HostId condition, bool isUnder) {
    if (IsUnder(properties, condition) == isUnder) return;
    std::vector<HostId> ids = ConditionsOf(properties);
    if (isUnder)
        ids.push_back(condition);
    else
        std::erase(ids, condition);
    HostTypedValue value{.type = DataType::Ints};
    value.ints = {static_cast<uint32_t>(ids.size()), reinterpret_cast<int32_t*>(ids.data())};
    properties.Set(InCond, Value::Of(value));
}

// Works by name: a term holds if the text is under a condition so named. Text under A alone is
// hidden while the active expression asks for B. Text without conditions is shown, and so is all
// text if the expression is missing or gives no value.
static bool IsHiddenByExpression(const Contents& contents, const PropertyBag& properties) {
    const Conditions& conditions = contents.conditions;
    auto active = conditions.expressions.find(conditions.active);
    if (active == conditions.expressions.end()) return false;
    std::vector<std::string> names;
    for (HostId id : ConditionsOf(properties))
        if (const Object* condition = contents.Find(id)) names.push_back(condition->Text(Name));
    const auto isShown = Evaluate(active->second, [&](const BooleanTerm& term) {
        return std::ranges::count(names, term.name) != 0;
    });
    return !names.empty() && !isShown.value_or(true);
}

// From offset 4 of one paragraph to offset 3 of the second after it, this changes the first from 4
// to its end, the one between as a whole, and the last from 0 to 3. A holder that isn't a
// paragraph has no next one, so the walk ends with it.
void SetCondition(Place begin, Place end, HostId condition, bool isUnder) {
    for (TextHolder* holder = begin.holder; holder;) {
        const int32_t from = holder == begin.holder ? begin.offset : 0;
        const int32_t to = holder == end.holder ? end.offset : holder->runs.Length();
        if (from < to)
            holder->runs.ChangeProperties(
                from, to, [&](PropertyBag& look) { SetCondition(look, condition, isUnder); });
        if (holder == end.holder || holder->Type() != ObjectType::Pgf) return;
        holder = static_cast<Paragraph*>(holder)->next;
    }
}

// The order of the tests matters. The hiding condition wins even over ShowAll, and ShowAll over
// the active expression. Without an expression, one shown condition is enough to show the text.
// Ids that lead to no condition don't count, so text with no others is shown.
bool IsHidden(const Contents& contents, const PropertyBag& properties) {
    for (HostId id : ConditionsOf(properties))
        if (const Object* condition = contents.Find(id);
            condition && condition->Text(Name) == hidingCondition)
            return true;
    if (contents.file.Int(ShowAll)) return false;
    if (!contents.conditions.active.empty()) return IsHiddenByExpression(contents, properties);
    bool hasHidden = false;
    for (HostId id : ConditionsOf(properties)) {
        const Object* condition = contents.Find(id);
        if (condition && condition->Int(CondFmtIsShown)) return false;
        hasHidden = hasHidden || condition;
    }
    return hasHidden;
}

// Items and empty runs don't count as text, so an empty paragraph isn't hidden.
bool IsHidden(const Contents& contents, const TextHolder& holder) {
    bool hasText = false;
    for (const Run& run : holder.runs.All()) {
        if (run.item || !run.length) continue;
        if (!IsHidden(contents, run.properties)) return false;
        hasText = true;
    }
    return hasText;
}

// Backwards, so that the offsets before a cut stay true.
void CutRuns(Contents& contents, TextHolder& holder, int32_t begin, int32_t end,
             const std::function<bool(const Run&)>& goes, std::vector<HostId>& doomed) {
    const std::vector<Run> runs = holder.runs.Copy(begin, end);
    int32_t offset = end;
    int32_t last = end;  // of what goes together
    // Neighbouring runs that go are cut in one piece, so that an object with both ends among them
    // goes too. With lengths 3, 2 and 4, of which the middle one stays, 5 to 9 is cut first, then
    // last becomes 3, and the final call cuts 0 to 3.
    auto cutFrom = [&](int32_t first) {
        if (first < last) CutText(contents, {&holder, first}, {&holder, last}, doomed);
    };
    for (const Run& run : runs | std::views::reverse) {
        if (!goes(run)) {
            cutFrom(offset);
            last = offset - run.length;
        }
        offset -= run.length;
    }
    cutFrom(begin);
}

void ServeConditionalText(HostCallTable& calls) {
    calls.DeleteConditionTag = DeleteConditionTag;
}

}  // namespace framemaker
