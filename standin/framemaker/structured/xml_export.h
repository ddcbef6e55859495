// The walk through a structured document that writes XML. The host writes what an object says when
// a client, or nobody, asks for the usual processing of its event.
#pragma once

#include <set>
#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "standin/framemaker/documents/elements.h"
#include "standin/framemaker/structured/client_events.h"
#include "standin/framemaker/structured/conversion.h"
#include "standin/framemaker/structured/write_kinds.h"

namespace framemaker {

class XmlExport final : public Conversion {
  public:
    XmlExport(HostId document, const std::string& file, const std::string& application,
              StructClient client = {});

    bool Export();
    // Remembers what is written for the entities, so that later exports know whether it has
    // changed.
    void LearnEntities();
    std::string Whole() const;
    // What there is and XML has no room for; "" when all was written.
    const std::string& Lost() const { return lost_; }

    int32_t Convert(ConversionObject& object) override;
    void Write(int32_t context, const std::string& xml) override;
    int32_t Scan(HostId element) override;

  private:
    Contents& DocumentContents() const { return contents_; }

    void Tell(HostWriteEvent event, ConversionObject& object);
    void TellOf(int32_t type, ConversionObject& object) { Tell({.type = type}, object); }

    void WriteText(const TextObject& text);
    // To the end of the text, or only to that of the element that begins there.
    void WriteFrom(Place begin, bool isElementOnly);
    bool EndsBefore(HostId anchored, const Paragraph& paragraph) const;
    void CloseEnded(const Paragraph& paragraph);
    void WriteRun(const TextHolder& holder, int32_t offset, const Run& run);
    void WriteCharacters(const TextHolder& holder, int32_t offset, const Run& run);
    // Those of a text begin and end in it.
    void ChangeConditions(std::vector<HostId> conditions);
    void WriteVariable(const Object& variable);
    void WriteMarker(const Object& marker);
    void WriteReference(const Object& made, const std::string& tag);
    void WriteFootnote(const TextObject& footnote);

    void BeginElement(const Element& element);
    void EndElement(const Element& element);
    WriteKind KindOf(const Element& element) const;
    bool IsTransparent(const Element& element) const;
    ConversionObject& BeginObject(const WriteKind& kind, const std::string& tag,
                                  const Object* element, bool isInline);
    // Tells of the begin; false when the client wants nothing of the content.
    bool TellBegin(int32_t type, ConversionObject& object);
    void EndObject();
    void DescribeReference(ConversionObject& object);
    void DescribeObject(ConversionObject& object, const Element& element);

    void WriteTable(const TextObject& table);
    void WriteTitle(const TextObject& table);
    void WriteColumns(const Object& table);
    void WriteTablePart(const Object& table, const PartKind& part);
    void WriteRow(const Object& row);
    void DescribeCell(ConversionObject& object, const Object& cell);

    // The usual processing.
    void WriteStartTag(ConversionObject& object);
    void WriteEndTag(ConversionObject& object);
    void WriteItem(const ConversionText& item);
    std::string EntityText(const std::string& variable);
    // What has just been written, if an entity begins or ends with it.
    void NoteItem(HostId item, size_t begin);
    // References in the place of entities whose text is still the same.
    void ReferToEntities(const ConversionObject& around);

    void Append(std::string_view xml);
    std::string TagOf(const Object* element) const;

    // Scripts may change or close the document at each event.
    const DelayedDeletion delayed_;
    Contents& contents_;
    StructClient client_;
    std::string content_;
    std::string declared_;  // beside what the document declares already
    std::string firstTag_;
    std::string lost_;
    std::vector<HostId> conditions_;            // that the text is under that is being written
    std::set<HostId> hidden_;                   // those of them, in any text, that aren't shown
    const ConversionObject* around_ = nullptr;  // what the text belongs to that is being written
    std::unordered_set<HostId> begun_;          // elements of this text that haven't ended
    bool isTagOpen_ = false;                    // its end depends on whether something follows
    HostId skipped_ = 0;                        // the element or field whose content isn't written

    struct Span {
        HostId around;  // the element
        size_t begin;
        size_t end;
    };
    std::unordered_map<HostId, Span> entityEnds_;  // the first and last items of entities
    std::unordered_set<HostId> aroundEntities_;
    bool isLearning_ = false;
};

}  // namespace framemaker
