// The walk through an XML file that fills a document. The host makes what an object says when a
// client, or nobody, asks for the usual processing of its event.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "standin/framemaker/documents/elements.h"
#include "standin/framemaker/structured/client_events.h"
#include "standin/framemaker/structured/conversion.h"
#include "standin/framemaker/structured/element_definitions.h"
#include "standin/framemaker/structured/table_rows.h"

namespace framemaker {

class XmlImport final : public Conversion {
  public:
    XmlImport(HostId document, const std::string& file, const std::string& name)
        : Conversion(true, document, file) {
        application = name;
    }
    ~XmlImport() override { ForgetTableParts(document); }

    bool Read(std::string_view bytes);
    bool Import();
    int32_t Convert(ConversionObject& object) override;

  private:
    Contents& DocumentContents() const { return *FindContents(document); }

    void Tell(const SourceEvent& source, ConversionObject& object);
    void TellOf(int32_t type, ConversionObject& object) { Tell({.type = type}, object); }
    // An event that is over at once.
    ConversionObject& OpenFor(const SourceEvent& source, int32_t type, ConversionField field);

    // These answer the number of the next event.
    size_t Handle(size_t index);
    size_t BeginElement(size_t index);
    size_t BeginEntity(size_t index);
    void EndElement(const SourceEvent& source);
    // Closes the innermost object, which may be in an entity.
    void CloseItem();

    int32_t TypeOf(size_t index);
    bool IsTable(size_t index) const;
    // Whether it has nothing in it but another element.
    bool IsMereWrapper(size_t index) const;
    void DescribeTable(ConversionObject& object, size_t index) const;

    // The usual processing of each kind of object.
    int32_t Make(ConversionObject& object);
    Element& MakeElement(ConversionObject& object, int32_t definitionType);
    void MakeTable(ConversionObject& object);
    TableImport* OpenTable();
    void MakeTablePart(ConversionObject& object);
    HostId MakeRoot(ConversionObject& object, int32_t definitionType);
    void MakeCell(ConversionObject& object);
    void MakeTitle(ConversionObject& object);
    void MakeFootnote(ConversionObject& object);
    void MakeXRef(ConversionObject& object);
    void MakeGraphic(ConversionObject& object);
    void KeepTableMarkup(ConversionObject& object);
    int32_t InsertText(ConversionObject& object);
    int32_t InsertVariable(ConversionObject& object);
    int32_t InsertMarker(ConversionObject& object);

    Place PlaceFor(ConversionObject& object);
    Place EndOfContent(ConversionObject* around);
    void SetAttributes(Object& element, const ConversionObject& object);
    HostId MakeTextlessElement(const ConversionObject& object, int32_t definitionType,
                               HostId ofObject);
    // Makes the object that an element stands for, and links the two.
    HostId AttachObject(ConversionObject& object, HostId made);
    ConversionObject* TableAround() { return Innermost() ? Innermost()->table : nullptr; }

    StructClient client_;
    XmlSource source_;
    std::optional<ElementDefinitions> definitions_;
    std::vector<TableImport> tables_;  // that are open, the inner one last
    std::map<std::string, std::pair<std::string, std::string>> spans_;  // names of columns
    std::string previousTag_;
    bool hasBegun_ = false;  // the uppermost element
    bool isNeeded_ = false;  // the element that begins: without it there would be several such
    std::vector<EntityUse> entityUses_;
};

// Where the content of an element begins.
HostTextLocation LocationIn(const Element& element);
// A number that a file gives; `usual` when it gives none.
int32_t NumberFrom(const std::string& text, int32_t usual);

}  // namespace framemaker
