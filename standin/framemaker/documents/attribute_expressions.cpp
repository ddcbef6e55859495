// Showing elements by their attributes: an expression says which of them a reader is to see, or
// which of them get a condition.
#include <algorithm>

#include "standin/framemaker/documents/boolean_expression.h"
#include "standin/framemaker/documents/conditional_text.h"
#include "standin/framemaker/documents/elements.h"
#include "standin/framemaker/documents/rules.h"
#include "standin/framemaker/session.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

// NotConcerned is kept apart from No because hiding acts on No: an element that has none of the
// attributes must stay visible.
enum class Match { Yes, No, NotConcerned, WrongExpression };

// An element without any of the attributes isn't concerned.
Match MatchOf(const Contents& contents, const Object& element, const std::string& expression) {
    // GetAttributes answers the default values of the definition too, so an element can be
    // concerned by an attribute that was never set on it.
    const OwnedRecord<HostAttributeList> attributes(
        Services().GetAttributes(contents.file.id, element.id));
    // Set as a side effect while the expression is evaluated, so it may be read only after
    // Evaluate has returned.
    bool isConcerned = false;
    const auto result = Evaluate(expression, [&](const BooleanTerm& term) {
        for (const HostAttribute& one :
             std::span(attributes.record.items, attributes.record.count)) {
            // An attribute without values counts as absent. A term without a value asks just for
            // presence; otherwise one equal value is enough, so with the values Novice and Expert
            // a term that wants Expert is true.
            if (term.name != one.name || !one.values.count) continue;
            isConcerned = true;
            if (!term.value) return true;
            return std::ranges::any_of(std::span(one.values.items, one.values.count),
                                       [&](const char* value) { return *term.value == value; });
        }
        return false;
    });
    // The wrong expression has to be sorted out first, as there is no result to read then. Not
    // being concerned outweighs whatever the expression came to.
    if (!result) return Match::WrongExpression;
    return !isConcerned ? Match::NotConcerned : *result ? Match::Yes : Match::No;
}

// Null, with the error word set, when it is no expression of the document, or a wrong one.
Object* FindExpression(HostId document, HostId id) {
    Object* expression = FindObject(document, id, ObjectType::AttrCondExpr);
    if (!expression) return nullptr;
    // A trial run without an element. What the terms answer doesn't matter, just whether Evaluate
    // has a result at all.
    const bool isRight = Evaluate(expression->Text(AttrCondExprStr), [](const BooleanTerm& term) {
                             return term.value.has_value();
                         }).has_value();
    if (isRight) return expression;
    Fail(HostErrors::BadExpression);
    return nullptr;
}

template <class Visit>
void ForEachElement(const Contents& contents, const std::string& expression, Visit visit) {
    for (Object* element = contents.First(ObjectType::Element); element;
         element = contents.Next(element->id)) {
        // Elements that aren't in a text have no range for Mark. The next element is looked up by
        // this one's id after the visit, so a visit must not delete the element.
        auto& anchored = static_cast<Element&>(*element);
        if (anchored.begin) visit(anchored, MatchOf(contents, *element, expression));
    }
}

// The range runs from the begin item to behind the end item, so elements nested in this one are
// marked along with it, whatever their own attributes say.
void Mark(const Element& element, HostId condition, bool isUnder) {
    const HostTextRange range = RangeOf(element);
    SetCondition({element.begin, range.begin.offset}, {element.end, range.end.offset}, condition,
                 isUnder);
}

// From all text, whatever elements it is in.
void TakeAway(const Contents& contents, HostId condition) {
    for (Object* paragraph = contents.First(ObjectType::Pgf); paragraph;
         paragraph = contents.Next(paragraph->id)) {
        auto& holder = static_cast<Paragraph&>(*paragraph);
        // Paragraphs in which no run has the condition are left alone.
        const bool isThere = std::ranges::any_of(
            holder.runs.All(), [&](const Run& run) { return IsUnder(run.properties, condition); });
        if (isThere) SetCondition({&holder, 0}, {&holder, holder.runs.Length()}, condition, false);
    }
}

// Made on first use and found by its name from then on, so a document gets one however often
// expressions are applied.
HostId HidingCondition(Contents& contents) {
    Object* condition = contents.FindNamed(ObjectType::CondFmt, hidingCondition);
    if (!condition) {
        condition = &contents.Make(ObjectType::CondFmt);
        condition->Set(Name, Value::String(hidingCondition));
    }
    return condition->id;
}

int32_t ApplyAttributeExpression(HostId document, HostId id) {
    Object* expression = FindExpression(document, id);
    if (!expression) return TheSession().error;
    Contents& contents = *FindContents(document);
    // Sets the flag on this expression and clears it on the others, so one at most is active.
    for (Object* one = contents.First(ObjectType::AttrCondExpr); one; one = contents.Next(one->id))
        one->Set(AttrCondExprIsActive, Value::Integer(one == expression));
    const HostId condition = HidingCondition(contents);
    // Has to come before the marking. Done afterwards it would wipe out the new marks, and left
    // out it would keep hidden what an earlier expression had hidden.
    TakeAway(contents, condition);
    // Just the elements that fail are hidden; those not concerned stay as they are.
    ForEachElement(contents, expression->Text(AttrCondExprStr), [&](Element& element, Match match) {
        if (match == Match::No) Mark(element, condition, true);
    });
    MarkModified(document);
    return 0;
}

int32_t ApplyAttributeExpressionAsCondition(HostId document, HostId id, HostId conditionId,
                                            bool remove) {
    const Object* expression = FindExpression(document, id);
    // The condition isn't looked up when the expression has failed, so the error word still tells
    // of the expression, and the one check below covers both.
    const Object* condition =
        expression ? FindObject(document, conditionId, ObjectType::CondFmt) : nullptr;
    if (!condition) return TheSession().error;
    Contents& contents = *FindContents(document);
    // Without remove the marks add up: text that got the condition earlier keeps it even if its
    // element doesn't match now.
    if (remove) TakeAway(contents, conditionId);
    // The other way round from hiding: here the elements that match get the condition.
    ForEachElement(contents, expression->Text(AttrCondExprStr), [&](Element& element, Match match) {
        if (match == Match::Yes) Mark(element, conditionId, true);
    });
    MarkModified(document);
    return 0;
}

// What shows is found out whenever somebody asks.
int32_t ReevaluateConditions(HostId document) {
    // Nothing is stored that would have to be brought up to date, so this just checks that the
    // document exists.
    return FindContents(document) ? 0 : TheSession().error;
}

}  // namespace

void ServeAttributeExpressions(HostCallTable& calls) {
    calls.ApplyAttributeExpression = ApplyAttributeExpression;
    calls.ApplyAttributeExpressionAsCondition = ApplyAttributeExpressionAsCondition;
    calls.ReevaluateConditions = ReevaluateConditions;
}

}  // namespace framemaker
