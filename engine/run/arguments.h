// How statement handlers read their arguments and deliver their results.
//
// A handler walks the options of its statement, and hands an option whose value it wants to one of
// the getters; options such as NewVar(...) hold a target expression, to which one of the setters
// assigns. `error` may be null everywhere; it is set to 0 or to a negative code.
#pragma once

#include "core/packet.h"
#include "core/result_packets.h"

struct ZymCommandOption;
class PreparedExpression;
struct PreparedSlot;

// An expression: a text, or an option, which keeps what was prepared at its first evaluation.
class Expression {
  public:
    Expression(const char* text) : text_(text) {}
    Expression(const ZymCommandOption* option);
    Expression(const char* text, PreparedSlot* prepared) : text_(text), prepared_(prepared) {}

    const char* Text() const { return text_; }
    PreparedSlot* Prepared() const { return prepared_; }

  private:
    const char* text_ = nullptr;
    PreparedSlot* prepared_ = nullptr;
};

// The value of an expression. `EvalExpr` leaves references as they are, `EvalExprValue` follows
// them, `EvalExprToTarget` answers a reference to what the expression names, for an assignment. The
// caller releases the cell with `ReleasePacket`, which leaves a variable's own cell alone.
DPKTSTR* EvalExpr(THRSTR* run, Expression expression, int32_t* error = nullptr);
DPKTSTR* EvalExprToTarget(THRSTR* run, Expression expression, int32_t* error = nullptr);
DPKTSTR* EvalExprValue(THRSTR* run, Expression expression, int32_t* error = nullptr);
int32_t AssignToExprTarget(THRSTR* run, Expression target, DPKTSTR* value);
DPKTSTR* DerefZymObjectValue(THRSTR* run, DPKTSTR* packet, int32_t* error);

// Getters: the value converted to the wanted type; 0, null or an empty record with a negative code.
DPKTSTR* GetArgValue(THRSTR* run, Expression expression, int32_t* error = nullptr);
int32_t GetArgAsBool(THRSTR* run, Expression expression, int32_t* error = nullptr);
int32_t GetArgAsInt(THRSTR* run, Expression expression, int32_t* error = nullptr);
double GetArgAsReal(THRSTR* run, Expression expression, int32_t* error = nullptr);
HostMetric GetArgAsMetric(THRSTR* run, Expression expression, int32_t* error = nullptr);
HostPoint GetArgAsPoint(THRSTR* run, Expression expression, int32_t* error = nullptr);
HostTab GetArgAsTab(THRSTR* run, Expression expression, int32_t* error = nullptr);
char* GetArgAsString(THRSTR* run, Expression expression, int32_t* error = nullptr);
IdValue GetArgAsId(THRSTR* run, Expression expression, int32_t* error = nullptr);
uint32_t DocOrBookOf(IdValue id);  // 0 when it names neither
IdValue GetArgAsDocOrBookId(THRSTR* run, Expression expression, int32_t* error = nullptr);
TextLocValue GetArgAsTextLoc(THRSTR* run, Expression expression, int32_t* error = nullptr);
TextRangeValue GetArgAsTextRange(THRSTR* run, Expression expression, int32_t* error = nullptr);
int32_t GetArgAsFileChannel(THRSTR* run, Expression expression, int32_t* error = nullptr);
HostStringList GetArgAsStrings(THRSTR* run, Expression expression, int32_t* error = nullptr);
HostIntList GetArgAsInts(THRSTR* run, Expression expression, int32_t* error = nullptr);
PropertyListValue GetArgAsPropertyList(THRSTR* run, Expression expression,
                                       int32_t* error = nullptr);
ElementLocValue GetArgAsElementLoc(THRSTR* run, Expression expression, int32_t* error = nullptr);
ElementRangeValue GetArgAsElementRange(THRSTR* run, Expression expression,
                                       int32_t* error = nullptr);
// The converted cell itself, which the caller releases.
DPKTSTR* GetArgAsAttribute(THRSTR* run, Expression expression, int32_t* error = nullptr);
DPKTSTR* GetArgAsAttributes(THRSTR* run, Expression expression, int32_t* error = nullptr);
DPKTSTR* GetArgAsAttributeEx(THRSTR* run, Expression expression, int32_t* error = nullptr);
DPKTSTR* GetArgAsAttributesEx(THRSTR* run, Expression expression, int32_t* error = nullptr);
DPKTSTR* GetArgAsAttributeDef(THRSTR* run, Expression expression, int32_t* error = nullptr);
DPKTSTR* GetArgAsAttributeDefs(THRSTR* run, Expression expression, int32_t* error = nullptr);
DPKTSTR* GetArgAsFont(THRSTR* run, Expression expression, int32_t* error = nullptr);
DPKTSTR* GetArgAsCombinedFont(THRSTR* run, Expression expression, int32_t* error = nullptr);
ZymObjectInterface* GetArgAsObject(THRSTR* run, Expression expression, int32_t* error = nullptr);
// An object's Id (kind 4, no text) or a text (kind 3); kind 0 with a negative code.
char* GetArgAsIdOrString(THRSTR* run, Expression expression, uint32_t* kind, IdValue* id,
                         int32_t* error = nullptr);

// A file that the run has open or, without a channel, an object of FrameMaker. One getter for both,
// since a second evaluation could open a second file.
inline constexpr int32_t NoChannel = -1;
struct FileOrObject {
    int32_t channel = NoChannel;
    IdValue object{};
};
FileOrObject GetArgAsFileOrObject(THRSTR* run, Expression expression, int32_t* error = nullptr);

// Setters: `SetVarAsInt(run, target, 5)` assigns a new value of that type to what the target names.
// One row is one setter; Adopt... takes over what it is given.
template <auto Setter>
struct VarAssignment;

template <class... Values, int32_t (DPKTSTR::*Setter)(Values...)>
struct VarAssignment<Setter> {
    int32_t operator()(THRSTR* run, Expression target, Values... values) const {
        int32_t error = 0;
        DPKTSTR* packet = AcquirePacket(run, &error);
        if (!packet) {
            DiscardValue<Setter>(values...);
            return error;
        }
        if ((packet->*Setter)(values...) != Status::MemoryFailure)
            return AssignToExprTarget(run, target, packet);
        ReleasePacket(run, packet);
        return Status::MemoryFailure;
    }
};

inline constexpr VarAssignment<&DPKTSTR::SetNull> SetVarToNull;
inline constexpr VarAssignment<&DPKTSTR::SetInteger> SetVarAsInt;
inline constexpr VarAssignment<&DPKTSTR::SetReal> SetVarAsReal;
inline constexpr VarAssignment<&DPKTSTR::SetMetric> SetVarAsMetric;
inline constexpr VarAssignment<&DPKTSTR::SetString> SetVarAsString;
inline constexpr VarAssignment<&DPKTSTR::SetId> SetVarAsId;
inline constexpr VarAssignment<&DPKTSTR::SetFile> SetVarAsFileChannel;
inline constexpr VarAssignment<&DPKTSTR::SetTextLoc> SetVarAsTextLoc;
inline constexpr VarAssignment<&DPKTSTR::SetTextRange> SetVarAsTextRange;
inline constexpr VarAssignment<&DPKTSTR::SetElementLoc> SetVarAsElementLoc;
inline constexpr VarAssignment<&DPKTSTR::SetElementRange> SetVarAsElementRange;
inline constexpr VarAssignment<&DPKTSTR::SetPoint> SetVarAsPoint;
inline constexpr VarAssignment<&DPKTSTR::SetTab> SetVarAsTab;
inline constexpr VarAssignment<&DPKTSTR::SetInts> SetVarAsInts;
inline constexpr VarAssignment<&DPKTSTR::AdoptInts> SetVarAdoptInts;
inline constexpr VarAssignment<&DPKTSTR::SetMetrics> SetVarAsMetrics;
inline constexpr VarAssignment<&DPKTSTR::SetStrings> SetVarAsStrings;
inline constexpr VarAssignment<&DPKTSTR::SetPoints> SetVarAsPoints;
inline constexpr VarAssignment<&DPKTSTR::SetTabs> SetVarAsTabs;
inline constexpr VarAssignment<&DPKTSTR::SetUInts> SetVarAsUInts;
inline constexpr VarAssignment<&DPKTSTR::SetUBytes> SetVarAsUBytes;
inline constexpr VarAssignment<&DPKTSTR::SetTextItemRecord> SetVarAsTextItem;
inline constexpr VarAssignment<&DPKTSTR::SetTextItemListRecord> SetVarAsTextItemList;
inline constexpr VarAssignment<&DPKTSTR::SetProperty> SetVarAsProperty;
inline constexpr VarAssignment<&DPKTSTR::SetPropertyRecord> SetVarAsPropertyRecord;
inline constexpr VarAssignment<&DPKTSTR::SetPropertyList> SetVarAsPropertyList;
inline constexpr VarAssignment<&DPKTSTR::SetPropertyListRecord> SetVarAsPropertyListRecord;
inline constexpr VarAssignment<&DPKTSTR::AttachZymObject> SetVarAsZymObject;
inline constexpr VarAssignment<&DPKTSTR::SetLibVar> SetVarAsLibVar;
inline constexpr VarAssignment<&DPKTSTR::SetSubVarByName> SetVarAsSubVar;
inline constexpr VarAssignment<&DPKTSTR::SetAttribute> SetVarAsAttribute;
inline constexpr VarAssignment<&DPKTSTR::SetAttributes> SetVarAsAttributes;
inline constexpr VarAssignment<&DPKTSTR::AdoptAttributes> SetVarAdoptAttributes;
inline constexpr VarAssignment<&DPKTSTR::SetAttributeEx> SetVarAsAttributeEx;
inline constexpr VarAssignment<&DPKTSTR::SetAttributesEx> SetVarAsAttributesEx;
inline constexpr VarAssignment<&DPKTSTR::SetAttributeDef> SetVarAsAttributeDef;
inline constexpr VarAssignment<&DPKTSTR::SetAttributeDefs> SetVarAsAttributeDefs;
inline constexpr VarAssignment<&DPKTSTR::AdoptAttributeDefs> SetVarAdoptAttributeDefs;
inline constexpr VarAssignment<&DPKTSTR::SetFont> SetVarAsFont;
inline constexpr VarAssignment<&DPKTSTR::AdoptFontList> SetVarAdoptFontList;
inline constexpr VarAssignment<&DPKTSTR::SetCombinedFontRecord> SetVarAsCombinedFont;
inline constexpr VarAssignment<&DPKTSTR::AdoptCombinedFontListRecord> SetVarAdoptCombinedFontList;
inline constexpr VarAssignment<&DPKTSTR::SetElementCatalogEntryRecord> SetVarAsElementCatalogEntry;
inline constexpr VarAssignment<&DPKTSTR::SetElementCatalog> SetVarAsElementCatalog;
inline constexpr VarAssignment<&DPKTSTR::SetDataRecord> SetVarAsDataRecord;
inline constexpr VarAssignment<&DPKTSTR::AdoptDataRecord> SetVarAdoptDataRecord;
inline constexpr VarAssignment<&DPKTSTR::SetDataList> SetVarAsDataList;
inline constexpr VarAssignment<&DPKTSTR::AdoptDataList> SetVarAdoptDataList;
// A script by its path (kind 2), and one that the value owns (kind 5).
int32_t SetVarAsScriptVar(THRSTR* run, Expression target, const char* path, ZymScript* script);
int32_t SetVarAsOwnedScriptVar(THRSTR* run, Expression target, ZymScript* script);

// Assignments from expressions, with their trace lines.
int32_t SetVarFromExpr(THRSTR* run, Expression target, Expression value);
int32_t SetLocalVarFromExpr(THRSTR* run, const char* name, const Expression* value);
int32_t SetGlobalVarFromExpr(THRSTR* run, const char* name, const Expression* value);
int32_t SetHostPropertyFromExpr(THRSTR* run, IdValue id, const char* property, Expression value);
