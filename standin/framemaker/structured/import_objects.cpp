// What an import makes of elements, references and text, and where it goes.
#include <charconv>
#include <utility>

#include "standin/framemaker/call_families.h"
#include "standin/framemaker/documents/editing.h"
#include "standin/framemaker/documents/fields.h"
#include "standin/framemaker/documents/tracked_changes.h"
#include "standin/framemaker/files/disk.h"
#include "standin/framemaker/files/picture_size.h"
#include "standin/framemaker/structured/element_attributes.h"
#include "standin/framemaker/structured/element_kinds.h"
#include "standin/framemaker/structured/xml_characters.h"
#include "standin/framemaker/structured/xml_import.h"

namespace framemaker {

using namespace PropertyCode;
using namespace StructReadEvent;
using namespace StructReadObject;

int32_t NumberFrom(const std::string& text, int32_t usual) {
    int32_t number = usual;
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

HostTextLocation LocationIn(const Element& element) {
    const Place place = ContentBegin(element);
    return {place.holder->id, place.offset};
}

// ---- Places ----

// Behind all that the innermost element holds, so that scripts may change what is there already.
Place XmlImport::EndOfContent(ConversionObject* around) {
    Contents& contents = DocumentContents();
    HostId text = contents.file.Id(MainFlowInDoc);
    for (; around; around = around->parent) {
        if (contents.Find(around->text)) {
            text = around->text;
            break;
        }
        // What a file says before the rows of a table stays before them.
        const TableImport* table = around->type == SrObjTable ? OpenTable() : nullptr;
        if (table && table->Table() == around->object && !table->HasRows())
            return FindPlace(contents, RangeOf(*FindTextObject(contents, table->Table())).begin);
        const Element* element = FindElement(contents, around->element);
        if (element && element->begin) return ContentEnd(*element);
    }
    const TextObject* container = FindTextObject(contents, text);
    if (!container) return {};
    const Element* root = FindElement(contents, container->Id(HighestLevelElement));
    if (root) return ContentEnd(*root);
    return {container->last, container->last->runs.Length()};
}

Place XmlImport::PlaceFor(ConversionObject& object) {
    constexpr int32_t amongElements = 3, marker = 4;
    const HostInsertLocation& wanted = object.insertLocation;
    Contents& contents = DocumentContents();
    if (object.isPlaced && wanted.kind == amongElements) {
        Place place = ToPlace(contents, {wanted.object, wanted.child, wanted.offset});
        if (place.holder) return place;
    }
    if (object.isPlaced && wanted.kind == marker) {
        Object* found = contents.Find(wanted.object);
        if (found && found->Type() == ObjectType::Marker) {
            const HostTextRange range = RangeOf(static_cast<Anchored&>(*found));
            return FindPlace(contents, range.end);
        }
    }
    return EndOfContent(object.parent);
}

// ---- Elements ----

void XmlImport::SetAttributes(Object& element, const ConversionObject& object) {
    std::vector<ConversionAttribute> set = object.attributes;
    std::erase_if(set, [&](const ConversionAttribute& attribute) {
        return definitions_->IsUsual(object.texts.at(ElementTag), attribute);
    });
    if (!set.empty()) StoreAttributes(element, set);
}

Element& XmlImport::MakeElement(ConversionObject& object, int32_t definitionType) {
    Contents& contents = DocumentContents();
    const Object& definition = definitions_->Get(object.texts[ElementTag], definitionType);
    Element& element = InsertElement(contents, definition, PlaceFor(object), !object.isInline);
    SetAttributes(element, object);
    object.element = element.id;
    return element;
}

HostId XmlImport::MakeTextlessElement(const ConversionObject& object, int32_t definitionType,
                                      HostId ofObject) {
    Contents& contents = DocumentContents();
    const Object& definition = definitions_->Get(object.texts.at(ElementTag), definitionType);
    auto& element = contents.Make<Element>(ObjectType::Element);
    element.Set(ElementDef, Value::Id(definition.id));
    element.Set(PropertyCode::Object, Value::Id(ofObject));
    SetAttributes(element, object);
    return element.id;
}

HostId XmlImport::AttachObject(ConversionObject& object, HostId made) {
    Contents& contents = DocumentContents();
    if (!made) return 0;
    contents.Find(made)->Set(PropertyCode::Element, Value::Id(object.element));
    contents.Find(object.element)->Set(PropertyCode::Object, Value::Id(made));
    return object.object = made;
}

int32_t XmlImport::Make(ConversionObject& object) {
    bool isUnwrapped = object.flags & StructProcessing::Unwrap;
    if (isUnwrapped && object.flags & StructProcessing::DropContent) return 0;
    if (isUnwrapped && isNeeded_) {
        LogConversion(file + ':' + std::to_string(line),
                      object.texts[ElementTag] + " isn't unwrapped: it holds the whole document");
        isUnwrapped = false;
    }
    switch (object.type) {
        case SrObjTable:
            if (!isUnwrapped) MakeTable(object);
            return 0;
        case SrObjTableHeading:
        case SrObjTableBody:
        case SrObjTableFooting:
        case SrObjTableRow:
            MakeTablePart(object);
            return 0;
        case SrObjTableCell:
            MakeCell(object);
            return 0;
        case SrObjTableTitle:
            MakeTitle(object);
            return 0;
        case SrObjColSpec:
        case SrObjSpanSpec:
            KeepTableMarkup(object);
            return 0;
        case SrObjFootnote:
            if (!isUnwrapped) MakeFootnote(object);
            return 0;
        case SrObjXRef:
            if (!isUnwrapped) MakeXRef(object);
            return 0;
        case SrObjGraphic:
            if (!isUnwrapped) MakeGraphic(object);
            return 0;
        default:
            if (object.texts[ElementTag] == "tgroup" && TableAround()) KeepTableMarkup(object);
            if (!isUnwrapped) MakeElement(object, HostConstant::FOCONTAINER);
            return 0;
    }
}

// ---- Other objects ----

// The text of a footnote has an uppermost element of its own, of the same kind.
void XmlImport::MakeFootnote(ConversionObject& object) {
    object.isInline = true;
    const Element& element = MakeElement(object, HostConstant::FOFOOTNOTE);
    const HostId made = Services().NewAnchoredObject(document, ObjectType::Fn, LocationIn(element));
    if (!AttachObject(object, made)) return;
    object.text = made;
    Contents& contents = DocumentContents();
    TextObject& footnote = *FindTextObject(contents, made);
    const Object& definition =
        definitions_->Get(object.texts[ElementTag], HostConstant::FOFOOTNOTE);
    InsertElement(contents, definition, {footnote.first, 0}, true);
}

void XmlImport::MakeXRef(ConversionObject& object) {
    object.isInline = true;
    const Element& element = MakeElement(object, HostConstant::FOXREF);
    Contents& contents = DocumentContents();
    const std::string& wanted = object.properties[StructProperty::XRefFormat];
    const Object* format = contents.FindNamed(ObjectType::XRefFmt, wanted);
    if (!format) format = contents.First(ObjectType::XRefFmt);
    if (!format) return;
    const HostId made = Services().NewAnchoredFormattedObject(
        document, ObjectType::XRef, format->Text(Name).c_str(), LocationIn(element));
    if (!AttachObject(object, made)) return;
    Object& xref = *contents.Find(made);
    xref.Set(XRefSrcIsElem, Value::Integer(1));
    xref.Set(
        XRefSrcText,
        Value::String(object.AttributeValue(KindOfElement(object.texts[ElementTag]).attribute)));
}

void XmlImport::MakeGraphic(ConversionObject& object) {
    const Element& element = MakeElement(object, HostConstant::FOGRAPHIC);
    const HostId frame =
        Services().NewAnchoredObject(document, ObjectType::AFrame, LocationIn(element));
    if (!AttachObject(object, frame)) return;
    const std::string name =
        object.AttributeValue(KindOfElement(object.texts[ElementTag]).attribute);
    const HostId id = Services().NewGraphicObject(document, ObjectType::Inset, frame);
    if (!id) return;
    Object& inset = *DocumentContents().Find(id);
    const std::string path = FullName(name, file);
    inset.Set(InsetFile, Value::String(path));
    TakeSizeOfPicture(DocumentContents(), inset, ReadBegin(path, 1 << 18), 0);
}

// ---- Text ----

int32_t XmlImport::InsertText(ConversionObject& object) {
    Contents& contents = DocumentContents();
    Place place = PlaceFor(object);
    if (!place.holder) return StructApiError::CouldNotWriteToDocument;
    // Text after a paragraph begins another one.
    if (object.parent && std::exchange(object.parent->endsInParagraph, false))
        place = {&SplitParagraph(contents, static_cast<Paragraph&>(*place.holder), place.offset),
                 0};
    PropertyBag look = LookOfNewText(contents, place);
    if (const std::string& format = object.texts[CharFormat]; !format.empty())
        look.Set(CharTag, Value::String(format));
    const std::string& text = object.texts[FmText];
    if (!text.empty()) InsertRuns(contents, place, {Run::Of(text, look)});
    return 0;
}

int32_t XmlImport::InsertVariable(ConversionObject& object) {
    const std::string& name = object.texts[VariableName];
    const Place place = PlaceFor(object);
    if (!place.holder || name.empty()) return StructApiError::InvalidValue;
    Contents& contents = DocumentContents();
    const Object* format = contents.FindNamed(ObjectType::VarFmt, name);
    if (!format) {
        // A client may have chosen another name for the entity.
        auto known = declarations.mereTexts.find(name);
        if (known == declarations.mereTexts.end())
            known =
                declarations.mereTexts.find(static_cast<const HostReadEvent*>(object.event)->text);
        const std::string text = known != declarations.mereTexts.end() ? known->second
                                 : name[0] == '#'                      ? "?"
                                                                       : '&' + name + ';';
        Object* made =
            contents.Find(Services().NewNamedObject(document, ObjectType::VarFmt, name.c_str()));
        if (!made) return StructApiError::CouldNotWriteToDocument;
        made->Set(Fmt, Value::String(text));
        format = made;
    }
    auto& variable = contents.Make<Anchored>(ObjectType::Var);
    variable.Set(VarFmt, Value::Id(format->id));
    AnchorAt(contents, variable, AfterField(place));
    RefreshField(contents, variable);
    object.object = variable.id;
    return 0;
}

// Before and after the uppermost element there is no text to put them in.
int32_t XmlImport::InsertMarker(ConversionObject& object) {
    Contents& contents = DocumentContents();
    const std::string& type = object.properties[StructProperty::MarkerType];
    const std::string& text = object.properties[StructProperty::Markertext];
    if (!FindOfType(SrObjElement)) {
        std::string& around = hasBegun_ ? contents.markup.after : contents.markup.before;
        around += MarkerToXml(type, text) + '\n';
        return 0;
    }
    const Place place = PlaceFor(object);
    if (!place.holder) return StructApiError::CouldNotWriteToDocument;
    const Object* markerType = contents.FindNamed(ObjectType::MarkerType, type);
    const HostId typeId =
        markerType ? markerType->id
                   : Services().NewNamedObject(document, ObjectType::MarkerType, type.c_str());
    auto& marker = contents.Make<Anchored>(ObjectType::Marker);
    marker.Set(MarkerTypeId, Value::Id(typeId));
    marker.Set(MarkerText, Value::String(text));
    AnchorAt(contents, marker, AfterField(place));
    object.object = marker.id;
    return 0;
}

}  // namespace framemaker
