// Members of the conversion objects, which scripts get with the events of structured import and
// export: the event, the object's place, and what becomes of it.
//
// FrameMaker may refuse what is assigned; eSrw.ErrorCode tells.
#include <string>

#include "base/strings.h"
#include "base/text.h"
#include "engine/members/value_members.h"
#include "engine/state/engine_state.h"
#include "engine/state/file_channels.h"
#include "engine/state/run_state.h"
#include "engine/state/struct_contexts.h"
#include "engine/state/struct_values.h"
#include "host/operations/text_conversion.h"
#include "host/symbols/symbols.h"
#include "values/conversions.h"
#include "values/engine_services.h"
#include "values/object_manager.h"
#include "values/zym_object.h"

namespace {

uint64_t HandleOf(const Value& object) {
    return object.As<DataType::Handle>();
}
Value TextOrEmpty(const char* text) {
    return text ? ValueOfStruct(text) : Value("");
}
// Of an object in that document; Null unless there are both.
Value ObjectIn(HostId document, HostId object) {
    return document && object ? Value(IdValue{document, object}) : Value();
}

// ---- A function that reads and one that writes ----

template <auto get>
Result GetField(THRSTR*, const Value& object) {
    return ValueOfStruct(get(HandleOf(object)));
}
template <auto set>
int32_t SetNumber(THRSTR*, Value& object, const Value& number) {
    set(HandleOf(object), number.AsInteger());
    return 0;
}
template <auto set>
int32_t SetText(THRSTR*, Value& object, const Value& text) {
    const ToHost<char*> converted(const_cast<char*>(text.Characters()));
    if (!converted.IsComplete()) throw std::bad_alloc();
    set(HandleOf(object), converted.Get());
    return 0;
}
template <auto set>
int32_t SetPath(THRSTR* run, Value& object, const Value& path) {
    set(HandleOf(object), HostPathOf(RunOrCurrent(run), path.Characters()).get());
    return 0;
}

template <auto get, auto set>
constexpr Member Number(const char* name) {
    return {name, GetField<get>, DataType::Integer, SetNumber<set>};
}
template <auto get, auto set>
constexpr Member Text(const char* name) {
    return {name, GetField<get>, DataType::String, SetText<set>};
}
template <auto get, auto set>
constexpr Member Path(const char* name) {
    return {name, GetField<get>, DataType::String, SetPath<set>};
}

// Another conversion object.
template <uint32_t Type, auto get>
Result GetRelative(THRSTR*, const Value& object) {
    return ConversionObject<Type>(get(HandleOf(object)));
}

template <auto getType, auto nameByCode>
Result GetTypeName(THRSTR*, const Value& object) {
    const char* name = nameByCode(getType(HandleOf(object)), nullptr);
    return Value(name ? name : "Unknown");
}

// ---- What becomes of the object's content ----

constexpr char normalProcessing[] = "Normal";

template <auto get>
Result GetProcessing(THRSTR*, const Value& object) {
    StructApiSetErrorCode(0);
    const int32_t flags = get(HandleOf(object));
    if (StructApiGetErrorCode()) return Value("");
    return Value(flags ? ProcessingFlagNameByCode(flags) : normalProcessing);
}
template <auto set>
int32_t SetProcessing(THRSTR* run, Value& object, const Value& name) {
    uint32_t found = 0;
    const int32_t flags = ProcessingFlagCodeByName(name.Characters(), &found);
    if (found || StrEqualNoCase(name.Characters(), normalProcessing))
        set(HandleOf(object), flags);
    else
        engineServices.warn(RunOrCurrent(run),
                            FormatText("There is no CVProcessingFlags %s", name.Characters()));
    return 0;
}

// ---- A text that the script keeps with the object: it never leaves the engine ----

template <auto get>
Result GetPrivateData(THRSTR*, const Value& object) {
    return Value(static_cast<const char*>(get(HandleOf(object))));
}
template <auto get, auto set>
int32_t SetPrivateData(THRSTR*, Value& object, const Value& text) {
    HeapText data(text.AsText().empty() ? nullptr : StrDup(text.AsText()));
    const HeapText former(get(HandleOf(object)));
    StructApiSetErrorCode(0);
    set(HandleOf(object), data.get());
    // An object that is gone keeps nothing.
    if (!StructApiGetErrorCode()) data.release();
    return 0;
}

// ---- Settings, which are read and stored as a whole ----

struct ReadSettings {
    static auto Fetch() {
        return GiveBackLater<StructApiFreeReadSettings>(StructApiGetReadSettings());
    }
    static constexpr auto Store = StructApiSetReadSettings;
};
struct WriteSettings {
    static auto Fetch() {
        return GiveBackLater<StructApiFreeWriteSettings>(StructApiGetWriteSettings());
    }
    static constexpr auto Store = StructApiSetWriteSettings;
};

template <class Settings, auto field>
Result GetSetting(THRSTR*, const Value&) {
    const auto settings = Settings::Fetch();
    const auto setting = (*settings).*field;
    if constexpr (std::is_same_v<decltype(setting), char* const>)
        return ValueOfStruct(static_cast<const char*>(setting));
    else
        return Value(setting);
}
template <class Settings, auto field>
int32_t SetSwitch(THRSTR*, Value&, const Value& number) {
    auto settings = Settings::Fetch();
    (*settings).*field = number.AsInteger() != 0;
    Settings::Store(&*settings);
    return 0;
}
template <class Settings, auto field>
int32_t SetSettingText(THRSTR*, Value&, const Value& text) {
    const ToHost<char*> converted(const_cast<char*>(text.Characters()));
    char* copy = converted.IsComplete() ? StructApiDupString(converted.Get()) : nullptr;
    if (!copy) throw std::bad_alloc();
    auto settings = Settings::Fetch();
    const StructOwned<char> former(std::exchange((*settings).*field, copy));
    Settings::Store(&*settings);
    return 0;
}
template <class Settings, auto field>
constexpr Member Switch(const char* name) {
    return {name, GetSetting<Settings, field>, DataType::Integer, SetSwitch<Settings, field>};
}
template <class Settings, auto field>
constexpr Member SettingText(const char* name) {
    return {name, GetSetting<Settings, field>, DataType::String, SetSettingText<Settings, field>};
}

// ---- Events ----

const HostReadEvent* ReadEventOf(THRSTR* run, const Value& object) {
    return GetStructReadContext(RunOrCurrent(run), HandleOf(object));
}
const HostWriteEvent* WriteEventOf(THRSTR* run, const Value& object) {
    return GetStructWriteContext(RunOrCurrent(run), HandleOf(object));
}

// Is it still being read or written?
template <auto eventOf>
Result IsAlive(THRSTR* run, const Value& object) {
    return Value(int32_t{eventOf(run, object) != nullptr});
}
template <auto eventOf>
Result GetEventType(THRSTR* run, const Value& object) {
    const auto* event = eventOf(run, object);
    return Value(event ? event->type : 0);
}
template <auto eventOf, auto nameByCode>
Result GetEventTypeName(THRSTR* run, const Value& object) {
    const auto* event = eventOf(run, object);
    if (!event) return Value();
    const char* name = nameByCode(event->type, nullptr);
    return Value(name ? name : "Unknown");
}

// The event's text, for events of these types.
template <int32_t... types>
Result GetSourceText(THRSTR* run, const Value& object) {
    const HostReadEvent* event = ReadEventOf(run, object);
    return event && ((event->type == types) || ...) ? TextOrEmpty(event->text) : Value();
}
Result GetSourceElementName(THRSTR* run, const Value& object) {
    using namespace StructReadEvent;
    Result name = GetSourceText<SrEvtBeginElement, SrEvtEndElement>(run, object);
    return name->Is(DataType::String) && name->AsText().empty() ? Value() : name;
}

// ---- What an import fills ----

Result GetReadDocument(THRSTR*, const Value&) {
    return ValueOfStruct(GetSrDocObject());
}
// A document or a book is named by itself or by anything in it.
template <auto set, HostObjectType type>
int32_t SetWhole(THRSTR*, Value& object, const Value& value) {
    const IdValue id = value.AsId();
    const HostId whole = id.document                     ? id.document
                         : HostTypeOf(id.object) == type ? id.object
                                                         : HostId{0};
    if (whole) set(HandleOf(object), whole);
    return 0;
}
Result GetReadFlow(THRSTR*, const Value&) {
    return ObjectIn(GetSrDocObject(), GetSrFlowObject());
}
int32_t SetReadFlow(THRSTR*, Value& object, const Value& value) {
    const HostId flow = value.AsId().object;
    if (HostTypeOf(flow) == ObjectType::Flow) StructApiSetCVFlow(HandleOf(object), flow);
    return 0;
}
Result GetReadElement(THRSTR*, const Value& object) {
    return ObjectIn(GetSrDocOrBookObject(), StructApiGetCVElement(HandleOf(object)));
}
Result GetReadObject(THRSTR*, const Value& object) {
    return ObjectIn(GetSrDocObject(), StructApiGetCVFmObj(HandleOf(object)));
}

namespace InsertPlace {
constexpr int32_t Flow = 1, Book = 2, Element = 3, Marker = 4;
}

Result GetInsertPlace(THRSTR*, const Value& object) {
    const HostInsertLocation place = StructApiGetCVInsertLoc(HandleOf(object));
    const HostId document = GetSrDocObject();
    if (place.kind == InsertPlace::Flow || place.kind == InsertPlace::Marker)
        return ObjectIn(document, place.object);
    if (place.kind != InsertPlace::Element) return Value();
    return Value(ElementLocValue{document, {place.object, place.child, place.offset}});
}
Result GetInsertPlaceKind(THRSTR*, const Value& object) {
    return Value(StructApiGetCVInsertLoc(HandleOf(object)).kind);
}

// The kind is 0 for an object that nothing can be put into.
HostInsertLocation InsertPlaceIn(HostId object) {
    switch (HostTypeOf(object)) {
        case ObjectType::Flow:
            return {InsertPlace::Flow, object, 0, 0};
        case ObjectType::Marker:
            return {InsertPlace::Marker, object, 0, 0};
        case ObjectType::Book:
        case ObjectType::BookComponent:
            return {InsertPlace::Book, 0, 0, 0};
    }
    return {};
}
int32_t SetInsertPlace(THRSTR* run, Value& object, const Value& value) {
    HostInsertLocation place{};
    if (value.Is(DataType::Id)) {
        place = InsertPlaceIn(value.AsId().object);
    } else {
        const Result converted = ConvertValue(run, DataType::ElementLoc, value);
        if (!converted) return converted.Status();
        const auto& [parent, child, offset] = converted->As<DataType::ElementLoc>().location;
        place = {InsertPlace::Element, parent, child, offset};
    }
    if (place.kind) StructApiSetCVInsertLoc(HandleOf(object), &place);
    return 0;
}

int32_t SetStartsNewRow(THRSTR*, Value& object, const Value& number) {
    StructApiSetCVTableCellStartsNewRow(HandleOf(object), number.AsInteger() != 0);
    return 0;
}
Result GetStartsNewRow(THRSTR*, const Value& object) {
    return Value(int32_t{StructApiGetCVTableCellStartsNewRow(HandleOf(object)) != 0});
}

// The first character of a text as one number, with a byte for each of its own.
int32_t CharacterCode(const char* text) {
    uint32_t code = 0;
    for (uint32_t i = 0; i < GetCharByteLength(text); ++i)
        code = code << 8 | static_cast<uint8_t>(text[i]);
    return static_cast<int32_t>(code);
}
Value CharacterText(int32_t code) {
    std::string text;
    for (auto rest = static_cast<uint32_t>(code); rest; rest >>= 8)
        text.insert(text.begin(), static_cast<char>(rest));
    return ValueOfStruct(text.c_str());
}
Result GetCharacter(THRSTR*, const Value& object) {
    const int32_t code = StructApiGetCVFmChar(HandleOf(object));
    return code ? CharacterText(code) : Value();
}
int32_t SetCharacter(THRSTR*, Value& object, const Value& text) {
    const ToHost<char*> converted(const_cast<char*>(text.Characters()));
    if (!converted.IsComplete()) throw std::bad_alloc();
    StructApiSetCVFmChar(HandleOf(object), CharacterCode(converted.Get()));
    return 0;
}

using namespace StructReadEvent;

constexpr Member readRows[] = {
    {"Valid", IsAlive<ReadEventOf>, 0, RefuseChange, "IsValidFrameObject"},
    {"CVObjType", GetField<StructApiGetReadCVObjType>},
    {"CVObjTypeName", GetTypeName<StructApiGetReadCVObjType, SrObjNameByCode>},
    {"CVDocObject", GetReadDocument, DataType::Id,
     SetWhole<StructApiSetReadCVDoc, ObjectType::Doc>},
    {"CVBookObject", GetField<StructApiGetReadCVBook>, DataType::Id,
     SetWhole<StructApiSetReadCVBook, ObjectType::Book>},
    {"CVFlowObject", GetReadFlow, DataType::Id, SetReadFlow},
    {"CVElementObject", GetReadElement},
    Text<StructApiGetCVElementTag, StructApiSetCVElementTag>("CVElementTag"),
    {"CVInsertLoc", GetInsertPlace, 0, SetInsertPlace},
    {"CVInsertLocType", GetInsertPlaceKind},
    Path<StructApiGetCVBookFilePath, StructApiSetCVBookFilePath>("CVBookFilePath"),
    Path<StructApiGetCVBookCompFilePath, StructApiSetCVBookCompFilePath>("CVBookCompFilePath"),
    Path<StructApiGetCVTextInsetFilePath, StructApiSetCVTextInsetFilePath>("CVTextInsetFilePath"),
    {"CVProcessingFlags", GetProcessing<StructApiGetReadProcessingFlags>, DataType::String,
     SetProcessing<StructApiSetReadProcessingFlags>},
    Number<StructApiGetCVLineBrkInfo, StructApiSetCVLineBrkInfo>("CVLineBrkInfo"),
    Text<StructApiGetCVFmText, StructApiSetCVFmText>("CVFmText"),
    {"CVFmObjObject", GetReadObject},
    {"CVTableCellStartsNewRow", GetStartsNewRow, DataType::Integer, SetStartsNewRow},
    Number<StructApiGetCVTextInsetPageSpace, StructApiSetCVTextInsetPageSpace>(
        "CVTextInsetPageSpace"),
    Number<StructApiGetCVTextInsetFormatting, StructApiSetCVTextInsetFormatting>(
        "CVTextInsetFormatting"),
    {"CVFmChar", GetCharacter, DataType::String, SetCharacter},
    Text<StructApiGetCVVariableName, StructApiSetCVVariableName>("CVVariableName"),
    Text<StructApiGetCVCharFmt, StructApiSetCVCharFmt>("CVCharFmt"),
    Text<StructApiGetCVRefElemTag, StructApiSetCVRefElemTag>("CVRefElemTag"),
    Text<StructApiGetCVTextInsetFlowTag, StructApiSetCVTextInsetFlowTag>("CVTextInsetFlowTag"),
    Text<StructApiGetCVImportFileHint, StructApiSetCVImportFileHint>("CVImportFileHint"),
    {"SrcEventType", GetEventType<ReadEventOf>},
    {"SrcEventTypeName", GetEventTypeName<ReadEventOf, SrEvtNameByCode>},
    {"SrcElementName", GetSourceElementName},
    {"SrcCData", GetSourceText<SrEvtCData>},
    {"SrcEntName", GetSourceText<SrEvtBeginEntity, SrEvtEndEntity>},
    {"SrcPI", GetSourceText<SrEvtPI>},
    {"SrcComment", GetSourceText<SrEvtComment>},
    {"PrivateData", GetPrivateData<StructApiGetReadPrivateData>, DataType::String,
     SetPrivateData<StructApiGetReadPrivateData, StructApiSetReadPrivateData>},
    {"Parent", GetRelative<DataType::StructReadObject, StructApiGetReadParent>},
    {"Child", GetRelative<DataType::StructReadObject, StructApiGetReadChild>},
    {"PrevStructuredGi", GetField<StructApiGetPrevStructuredGi>},
    {"IsBatchMode", GetSetting<ReadSettings, &HostReadSettings::isBatchMode>},
    SettingText<ReadSettings, &HostReadSettings::tableRulingStyle>("TableRulingStyle"),
    Switch<ReadSettings, &HostReadSettings::canOverwriteFiles>("CanOverwriteFiles"),
};

// ---- The event of an export ----

// A part of the event, where there is one.
template <class Part>
Result PartOfWriteEvent(THRSTR* run, const Value& object, Part part) {
    const HostWriteEvent* event = WriteEventOf(run, object);
    return event ? part(*event) : Value();
}
Result GetSourceElement(THRSTR* run, const Value& object) {
    return PartOfWriteEvent(run, object, [](const HostWriteEvent& event) {
        return ObjectIn(GetSwDocOrBookObject(), event.element);
    });
}
Result GetSourceTextLoc(THRSTR* run, const Value& object) {
    return PartOfWriteEvent(run, object, [](const HostWriteEvent& event) {
        const HostId document = GetSwDocObject();
        if (!document || !event.textObject) return Value();
        return Value(TextLocValue{document, {event.textObject, event.textOffset}});
    });
}
Result GetSourceObject(THRSTR* run, const Value& object) {
    return PartOfWriteEvent(run, object, [](const HostWriteEvent& event) {
        return ObjectIn(GetSwDocObject(), event.object);
    });
}
Result GetWrittenText(THRSTR* run, const Value& object) {
    return PartOfWriteEvent(run, object,
                            [](const HostWriteEvent& event) { return TextOrEmpty(event.text); });
}
Result GetWrittenCharacter(THRSTR* run, const Value& object) {
    return PartOfWriteEvent(run, object, [](const HostWriteEvent& event) {
        // The record has room for the first byte; the text that it begins has the others.
        return CharacterText(event.character && event.text ? CharacterCode(event.text)
                                                           : event.character);
    });
}
Result GetWrittenCharacterTag(THRSTR* run, const Value& object) {
    return PartOfWriteEvent(
        run, object, [](const HostWriteEvent& event) { return TextOrEmpty(event.characterTag); });
}
Result GetWrittenDocument(THRSTR*, const Value&) {
    return ValueOfStruct(GetSwDocObject());
}
Result GetBookPi(THRSTR*, const Value& object) {
    const Value text = ValueOfStruct(StructApiGetCVBookPi(HandleOf(object)));
    return text.IsNull() ? Value("") : text;
}

constexpr Member writeRows[] = {
    {"Valid", IsAlive<WriteEventOf>, 0, RefuseChange, "IsValidFrameObject"},
    {"CVObjType", GetField<StructApiGetWriteCVObjType>},
    {"CVObjTypeName", GetTypeName<StructApiGetWriteCVObjType, SwObjNameByCode>},
    {"CVProcessingFlags", GetProcessing<StructApiGetWriteProcessingFlags>, DataType::String,
     SetProcessing<StructApiSetWriteProcessingFlags>},
    {"CVBookPi", GetBookPi, DataType::String, SetText<StructApiSetCVBookPi>},
    Text<StructApiGetCVBookCompPi, StructApiSetCVBookCompPi>("CVBookCompPi"),
    Text<StructApiGetCVStructuredGi, StructApiSetCVStructuredGi>("CVStructuredGi"),
    Text<StructApiGetCVEntityName, StructApiSetCVEntityName>("CVEntityName"),
    Text<StructApiGetCVPI, StructApiSetCVPI>("CVPI"),
    Text<StructApiGetCVGfxEntityName, StructApiSetCVGfxEntityName>("CVGfxEntityName"),
    Text<StructApiGetCVGfxPubId, StructApiSetCVGfxPubId>("CVGfxPubId"),
    Text<StructApiGetCVGfxSysId, StructApiSetCVGfxSysId>("CVGfxSysId"),
    Text<StructApiGetCVGfxNotation, StructApiSetCVGfxNotation>("CVGfxNotation"),
    Text<StructApiGetCVExportFileFormat, StructApiSetCVExportFileFormat>("CVExportFileFormat"),
    Path<StructApiGetCVBookCompEntityFilePath, StructApiSetCVBookCompEntityFilePath>(
        "CVBookCompEntityFilePath"),
    Path<StructApiGetCVExportFilePath, StructApiSetCVExportFilePath>("CVExportFilePath"),
    {"SrcEventType", GetEventType<WriteEventOf>},
    {"SrcEventTypeName", GetEventTypeName<WriteEventOf, SwEvtNameByCode>},
    {"SrcElement", GetSourceElement},
    {"SrcTextLoc", GetSourceTextLoc},
    {"SrcObject", GetSourceObject},
    {"SrcText", GetWrittenText},
    {"SrcCharCode", GetWrittenCharacter},
    {"SrcCharTag", GetWrittenCharacterTag},
    {"SrcDocObject", GetWrittenDocument},
    {"SrcBookObject"},
    {"PrivateData", GetPrivateData<StructApiGetWritePrivateData>, DataType::String,
     SetPrivateData<StructApiGetWritePrivateData, StructApiSetWritePrivateData>},
    {"Parent", GetRelative<DataType::StructWriteObject, StructApiGetWriteParent>},
    {"Child", GetRelative<DataType::StructWriteObject, StructApiGetWriteChild>},
    Switch<WriteSettings, &HostWriteSettings::includeDtd>("IncludeDtd"),
    Switch<WriteSettings, &HostWriteSettings::includeSgmlDecl>("IncludeSgmlDecl"),
    SettingText<WriteSettings, &HostWriteSettings::docTypeSysId>("DocTypeSysId"),
    SettingText<WriteSettings, &HostWriteSettings::docTypePubId>("DocTypePubId"),
    Switch<WriteSettings, &HostWriteSettings::canOverwriteFiles>("CanOverwriteFiles"),
};

// `pvSrObject.Convert{}` is `eXRCvt.Convert{pvSrObject}`.
template <int32_t kind>
Result GetMethod(THRSTR*, const Value& object, const Value& name) {
    if (!name.Is(DataType::VarName) || !HandleOf(object)) return NoMember;
    ZymObjectManager* manager = engineState ? engineState->objectManager : nullptr;
    ZymObjectInterface* service = manager ? manager->FindService(kind) : nullptr;
    if (!service || !service->Members().FindMethod(name.AsText())) return NoMember;
    return MakeMethodValue(service, name.AsText(), object);
}

}  // namespace

constinit const ValueMembers structReadMembers{"StructReadObject", readRows,
                                               GetMethod<ObjectKind::eXRCvt>};
constinit const ValueMembers structWriteMembers{"StructWriteObject", writeRows,
                                                GetMethod<ObjectKind::eXWCvt>};
