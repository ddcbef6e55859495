// New structured documents: the document type is the name of the uppermost element.
#include "standin/framemaker/documents/classes.h"
#include "standin/framemaker/documents/elements.h"
#include "standin/framemaker/documents/new_document.h"
#include "standin/framemaker/files/files.h"
#include "standin/framemaker/files/operation.h"
#include "standin/framemaker/objects/open_files.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

HostId NewXmlDocument(const HostPropValList& parameters, HostPropValList* returned) {
    std::string name = TextParameter(parameters, NewXmlParameter::Doctype);
    HostPageLayout layout = UsualPageLayout();
    layout.visible = false;
    HostId id = NewDocument(layout);
    UnfinishedFile unfinished(id);
    Contents& contents = *FindContents(id);
    Object& definition = contents.Add(MakeObject(contents.NextId(ObjectType::ElementDef)));
    definition.Set(Name, Value::String(name.empty() ? "Document" : name));
    definition.Set(ValidHighestLevel, Value::Integer(1));
    Paragraph& paragraph = *FindTextObject(contents, contents.file.Id(MainFlowInDoc))->first;
    AddElement(contents, definition.id, {&paragraph, 0}, {&paragraph, 0});
    contents.selection.text = {{paragraph.id, 1}, {paragraph.id, 1}};
    constexpr std::pair<int32_t, HostProperty> kept[] = {
        {NewXmlParameter::StructuredApplication, StructuredApplication},
        {NewXmlParameter::Doctype, XmlDocType},
        {NewXmlParameter::PublicId, XmlPublicId},
        {NewXmlParameter::SystemId, XmlSystemId},
    };
    for (auto [parameter, property] : kept)
        contents.file.Set(property, Value::String(TextParameter(parameters, parameter)));
    if (IntParameter(parameters, NewXmlParameter::Visible)) Show(id);
    *returned = MakeReturnList("", 0, {FileSupportStatus::FileSupported});
    return unfinished.Finish();
}

}  // namespace

void ServeNewXml(HostCallTable& calls) {
    calls.NewXmlDocument = NewXmlDocument;
}

}  // namespace framemaker
