#include "vm/values/text_operations.h"

#include "base/strings.h"
#include "host/operations/given_properties.h"
#include "host/operations/host_calls.h"
#include "host/operations/objects.h"
#include "host/symbols/numbers.h"
#include "hostkit/error_word.h"
#include "vm/values/fields.h"
#include "vm/values/names.h"

namespace KyxFm {

KyxHandle ObjectOrSpecial(const KYxSessionT& session, HostId document, HostId object) {
    return object && !HostError() ? MakeVmObject(session, document, object)
                                  : session.NewSpecialValue();
}

KyxHandle TextLocOrSpecial(const KYxSessionT& session, const TextLocValue& place) {
    return place.location.object ? MakeVmTextLoc(session, place) : session.NewSpecialValue();
}

HostId FindOrMakeElementDef(HostId document, const std::string& name) {
    HostId definition = ConvGetNamedObject(document, ObjectType::ElementDef, name.c_str());
    HostSetError(0);
    if (!definition)
        definition = ConvNewNamedObject(document, ObjectType::ElementDef, name.c_str());
    return HostError() ? 0 : definition;
}

namespace {

template <class Record>
Record Own(const VmCall& call) {
    Record record = {};
    ReadFields(call.session, call.self, record);
    return record;
}

std::string RequiredName(const VmCall& call) {
    std::string name = call.TextAt(0);
    if (name.empty()) throw VmError{KyxStatus::MissingParm};
    return name;
}

HostTextLocation ToText(HostId document, const HostElementLocation& place) {
    return HostElementToTextLocation(document, place);
}
HostElementLocation ToElement(HostId document, const HostTextLocation& place) {
    return HostTextToElementLocation(document, place);
}

KyxHandle AddTextAt(const VmCall& call, HostId document, HostTextLocation place) {
    if (call.Has(0) && !InsertText(call, document, place)) return 0;
    return TextLocOrSpecial(call.session, {document, place});
}

KyxHandle AddTextAt(const VmCall& call, HostId document, const HostElementLocation& element) {
    HostTextLocation place = ToText(document, element);
    if (call.Has(0) && !InsertText(call, document, place)) return 0;
    return MakeVmElementLoc(call.session, {document, ToElement(document, place)});
}

}  // namespace

bool InsertText(const VmCall& call, HostId document, HostTextLocation& place) {
    if (call.session.IsNull(call.Argument(0))) return false;
    const std::string text = call.TextAt(0);
    if (!text.empty()) place = ConvAddText(document, place, text.c_str());
    return true;
}

// ---- Adding text: to the end of a range, or in front of it ----

KyxHandle AddTextAtLoc(VmCall& call) {
    const auto own = Own<TextLocValue>(call);
    return AddTextAt(call, own.document, own.location);
}
KyxHandle AddTextToRange(VmCall& call) {
    const auto own = Own<TextRangeValue>(call);
    return AddTextAt(call, own.document, own.range.end);
}
KyxHandle AppendTextToRange(VmCall& call) {
    const auto own = Own<TextRangeValue>(call);
    return AddTextAt(call, own.document, own.range.begin);
}
KyxHandle AddTextAtElementLoc(VmCall& call) {
    const auto own = Own<ElementLocValue>(call);
    return call.Has(0) ? AddTextAt(call, own.document, own.location)
                       : MakeVmElementLoc(call.session, own);
}
KyxHandle AddTextToElementRange(VmCall& call) {
    const auto own = Own<ElementRangeValue>(call);
    return AddTextAt(call, own.document, own.range.end);
}
KyxHandle AppendTextToElementRange(VmCall& call) {
    const auto own = Own<ElementRangeValue>(call);
    return AddTextAt(call, own.document, own.range.begin);
}

// ---- Properties of text ----

KyxHandle GetTextProp(VmCall& call) {
    const KYxSessionT& session = call.session;
    const auto own = Own<TextLocValue>(call);
    const std::string name = call.TextAt(0);
    if (name.empty()) return session.NewSpecialValue();
    bool found = false;
    const auto code = TypedPropertyCode::Of(PropertyCodeByName(name, found));
    if (!found) return session.NewInteger(0);
    HostSetError(0);
    const OwnedRecord<HostTypedValue> value(
        ConvGetTextProperty(own.document, own.location, code.property));
    if (HostError()) return ErrorResult(session);
    try {
        return MakeVmFromTypedValue(session, own.document, true, value.record);
    } catch (const VmError& error) {
        call.status = error.status;
        return session.NewSpecialValue();
    }
}

KyxHandle GetTextProps(VmCall& call) {
    const auto own = Own<TextLocValue>(call);
    HostSetError(0);
    OwnedRecord<HostPropValList> list(ConvGetTextProperties(own.document, own.location));
    return HostError() || !list.record.count
               ? ErrorResult(call.session)
               : MakeVmPropVals(call.session, own.document, list.record);
}

// An empty range stands for the character behind it.
KyxHandle SetTextProp(VmCall& call) {
    const auto own = Own<TextRangeValue>(call);
    bool found = false;
    const int32_t code = call.Has(1) ? PropertyCodeByName(call.TextAt(0), found) : 0;
    if (!found) return 0;
    const auto [type, number] = TypedPropertyCode::Of(code);
    OwnedRecord<HostPropVal> property({{number, nullptr}, {}});
    HostSetError(0);
    const bool isTaken =
        ReadVmProperty(call.session, call.Argument(1), type, own.document, property.record.value);
    if (isTaken) ConvSetTextProperty(own.document, own.range, property.record);
    return ErrorResult(call.session);
}

KyxHandle SetTextProps(VmCall& call) {
    const auto own = Own<TextRangeValue>(call);
    if (!call.Has(0)) return 0;
    const KyxHandle source = call.Argument(0);
    if (call.session.IsInstanceOf(source, u"Struct")) {
        FmPropValsBuilder properties(PropertyListKind::Properties);
        properties.FillFromStruct(call.session, source);
        HostSetError(GiveProperties({properties.document, properties.list.record},
                                    ConvSetTextProperties, own.document, own.range));
    } else if (const FmPropValsBuilder* properties = PropertyListOf(call.session, source)) {
        HostSetError(GiveProperties({properties->document, properties->list.record},
                                    ConvSetTextProperties, own.document, own.range));
    }
    return 0;
}

// ---- Files and searches ----

KyxHandle ImportFile(VmCall& call) {
    const auto own = Own<TextLocValue>(call);
    const std::string file = call.TextAt(0);
    if (!own.document || file.empty()) return 0;
    FmPropValsBuilder parameters(PropertyListKind::Import);
    parameters.StartWithDefaults();
    parameters.FillFromArguments(call, 1);
    HostSetError(0);
    OwnedRecord<HostPropValList> returned;
    const HostId object = ConvImport(own.document, own.location, file.c_str(),
                                     parameters.list.record, &returned.record);
    return object && !HostError() ? MakeVmObject(call.session, own.document, object)
                                  : ErrorResult(call.session);
}

KyxHandle FindFromLoc(VmCall& call) {
    const auto own = Own<TextLocValue>(call);
    if (!own.document) return 0;
    FmPropValsBuilder wanted(PropertyListKind::Find);
    wanted.FillFromArguments(call, 0);
    HostSetError(0);
    const HostTextRange found = ConvFindText(own.document, own.location, wanted.list.record);
    if (HostError()) return ErrorResult(call.session);
    if (found.begin.object || found.end.object)
        return MakeVmTextRange(call.session, {own.document, found});
    // What was found is an element, which the host has selected.
    return MakeVmElementRange(
        call.session,
        {own.document, HostGetElementRange(0, own.document, PropertyCode::ElementSelection)});
}

// ---- New objects ----

namespace {

HostId MakeMarker(const TextLocValue& at, const std::string& typeName) {
    const HostId marker = HostNewAnchoredObject(at.document, ObjectType::Marker, at.location);
    if (!marker || HostError() || typeName.empty()) return marker;
    const HostId type = ConvGetNamedObject(at.document, ObjectType::MarkerType, typeName.c_str());
    if (type) HostSetId(at.document, marker, PropertyCode::MarkerTypeId, type);
    HostSetError(0);  // a marker of another type is a marker
    return marker;
}

HostId MakeElement(const TextLocValue& at, const std::string& name) {
    const HostId definition =
        name.empty() ? 0 : ConvGetNamedObject(at.document, ObjectType::ElementDef, name.c_str());
    if (!definition) throw VmError{KyxStatus::MissingParm};
    return HostNewElement(at.document, definition, at.location);
}

HostId MakeOfType(HostObjectType type, const TextLocValue& at, const std::string& name) {
    switch (type) {
        case ObjectType::AFrame:
        case ObjectType::Fn:
        case ObjectType::TiApiClient:
            return HostNewAnchoredObject(at.document, type, at.location);
        case ObjectType::Marker:
            return MakeMarker(at, name);
        case ObjectType::XRef:
        case ObjectType::Var:
            if (name.empty()) throw VmError{KyxStatus::MissingParm};
            return ConvNewAnchoredFormattedObject(at.document, type, name.c_str(), at.location);
        case ObjectType::Element:
            return MakeElement(at, name);
        default:
            return 0;
    }
}

}  // namespace

KyxHandle MakeAtLoc(VmCall& call) {
    const auto own = Own<TextLocValue>(call);
    const std::string name = call.TextAt(0);
    HostSetError(0);
    return ObjectOrSpecial(call.session, own.document, MakeOfType(call.tag, own, name));
}

KyxHandle MakeTable(VmCall& call) {
    const auto own = Own<TextLocValue>(call);
    const std::string format =
        call.Has(0) ? call.session.FindString(call.Argument(0)).value_or("") : "";
    int32_t counts[] = {5, 3, 1, 0};  // columns; rows of the body, heading and footing
    try {
        for (int32_t i = 0; i < 4; ++i) counts[i] = call.IntegerAt(i + 1, counts[i]);
    } catch (const VmError&) {
        throw VmError{KyxStatus::MissingParm};
    }
    HostSetError(0);
    const HostId table = ConvNewTable(own.document, format.empty() ? nullptr : format.c_str(),
                                      counts[0], counts[1], counts[2], counts[3], own.location);
    return ObjectOrSpecial(call.session, own.document, table);
}

KyxHandle MakeElementInHierarchy(VmCall& call) {
    const auto own = Own<ElementLocValue>(call);
    const HostId definition = FindOrMakeElementDef(own.document, RequiredName(call));
    if (!definition) throw VmError{KyxStatus::InvalidDataType};
    const HostId element = HostNewElementInHierarchy(own.document, definition, own.location);
    return ObjectOrSpecial(call.session, own.document, element);
}

KyxHandle MakeBookComponentInHierarchy(VmCall& call) {
    const auto own = Own<ElementLocValue>(call);
    const std::string name = RequiredName(call);
    HostSetError(0);
    const HostId component = ConvNewBookComponent(own.document, name.c_str(), own.location, 0);
    return ObjectOrSpecial(call.session, own.document, component);
}

// ---- Between text and structure ----

KyxHandle TextLocToElementLoc(VmCall& call) {
    const auto own = Own<TextLocValue>(call);
    if (call.Has(0)) return 0;
    return MakeVmElementLoc(call.session, {own.document, ToElement(own.document, own.location)});
}
KyxHandle ElementLocToTextLoc(VmCall& call) {
    if (call.Has(0)) throw VmError{KyxStatus::ReadOnly};
    const auto own = Own<ElementLocValue>(call);
    return TextLocOrSpecial(call.session, {own.document, ToText(own.document, own.location)});
}
KyxHandle TextRangeToElementRange(VmCall& call) {
    const auto own = Own<TextRangeValue>(call);
    return MakeVmElementRange(call.session, {own.document,
                                             {ToElement(own.document, own.range.begin),
                                              ToElement(own.document, own.range.end)}});
}
KyxHandle ElementRangeToTextRange(VmCall& call) {
    const auto own = Own<ElementRangeValue>(call);
    const HostTextLocation begin = ToText(own.document, own.range.begin);
    const HostTextLocation end = ToText(own.document, own.range.end);
    return begin.object && end.object ? MakeVmTextRange(call.session, {own.document, {begin, end}})
                                      : call.session.NewSpecialValue();
}

// ---- The text of a range ----

KyxHandle ListTextItems(VmCall& call) {
    const auto own = Own<TextRangeValue>(call);
    const uint32_t kinds = call.FlagsFrom(0, UINT32_MAX);
    HostSetError(0);
    const OwnedRecord<HostTextItemList> items(ConvGetTextForRange(own.document, own.range, kinds));
    return HostError() ? call.session.NewSpecialValue()
                       : MakeVmTextItemArray(call.session, own.document, items.record);
}

KyxHandle ReadText(VmCall& call) {
    const auto own = Own<TextRangeValue>(call);
    const OwnedRecord<HostTextItemList> items(ConvGetTextForRange(
        own.document, own.range, TextItemType::String | TextItemType::LineBegin));
    const HeapText text(TextItemsToString(items.record));
    return call.session.NewString(View(text.get()));
}

KyxHandle DeleteRange(VmCall& call) {
    const auto own = Own<TextRangeValue>(call);
    return call.session.NewInteger(HostDeleteText(own.document, own.range));
}
KyxHandle ScrollToRange(VmCall& call) {
    const auto own = Own<TextRangeValue>(call);
    return call.session.NewInteger(HostScrollToText(own.document, own.range, false));
}

}  // namespace KyxFm
