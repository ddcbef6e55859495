// Structured import and export as clients see them: events, each with a conversion object that says
// what the host will make of it. A client changes the object, or has the event processed as usual.
//
// Conversions are nested, as when a script opens a file while another one is being saved.
#pragma once

#include <list>
#include <map>
#include <memory_resource>
#include <string>
#include <vector>

#include "hostkit/calls.h"
#include "hostkit/structured_records.h"
#include "standin/framemaker/structured/xml_source.h"

namespace framemaker {

struct ConversionAttribute {
    std::string name;
    std::vector<std::string> values;
    uint32_t flags = 0;  // of StructAttributeFlag

    std::string Value() const;  // all of them, with blanks between
};

inline constexpr uint32_t plainText = 1, numericReference = 2, namedReference = 3,
                          entityReference = 4;
struct ConversionText {
    uint32_t kind;  // as in HostStructTextItem
    std::string text;
};

// What an object says of its result, by the slots of the functions that read it.
enum ConversionField {
    PrevStructuredGi = 40,
    BookFilePath = 43,
    BookCompFilePath = 49,
    ElementTag = 53,
    LineBrkInfo = 61,
    FmText = 63,
    TableCellStartsNewRow = 78,
    VariableName = 79,
    FmChar = 81,
    CharFormat = 83,
    RefElemTag = 94,
    TextInsetFilePath = 96,
    TextInsetPageSpace = 98,
    TextInsetFormatting = 100,
    TextInsetFlowTag = 102,
    ImportFileHint = 104,
    BookPi = 110,
    BookCompEntityFilePath = 113,
    BookCompPi = 115,
    StructuredGi = 118,
    EntityName = 129,
    ProcessingInstruction = 131,
    GfxEntityName = 143,
    GfxPubId = 145,
    GfxSysId = 147,
    GfxNotation = 151,
    ExportFileFormat = 155,
    ExportFilePath = 157,
};

struct ConversionObject {
    explicit ConversionObject(int32_t type) : type(type) {}
    ConversionObject(const ConversionObject&) = delete;
    ~ConversionObject();

    ConversionAttribute* FindAttribute(std::string_view name);
    std::string AttributeValue(std::string_view name);  // "" without one
    uint64_t Handle() const { return reinterpret_cast<uint64_t>(this); }

    const int32_t type;  // of StructReadObject or StructWriteObject
    ConversionObject* parent = nullptr;
    ConversionObject* child = nullptr;
    ConversionObject* table = nullptr;  // of an import: the innermost one around it, or itself
    int32_t depth = 0;                  // of an import: how many tables and footnotes it is in
    const void* event = nullptr;        // the record of the event that it is at
    int32_t flags = 0;                  // of StructProcessing
    std::vector<ConversionAttribute> attributes;
    std::vector<ConversionText> content;
    std::map<int32_t, std::string> texts;
    std::map<int32_t, int32_t> numbers;
    std::map<int32_t, std::string> properties;     // by StructProperty
    std::map<int32_t, std::string> insertedParts;  // of a table: names of elements
    TableScanOrder scanOrder{};
    HostInsertLocation insertLocation{};
    bool isPlaced = false;         // a client chose the location
    char* privateData = nullptr;   // the client's
    HostId element = 0;            // that was made, or is written
    HostId object = 0;             // the table, row, cell, marker, graphic
    HostId text = 0;               // of an import: the text that begins with it, as in a cell
    bool isInline = false;         // it stands in the text around it
    bool endsInParagraph = false;  // its last child was a paragraph
    bool hasText = false;
    int32_t entityUse = -1;  // of an import: which one the object is, if it is an external entity
    bool hasItems = false;   // and whether something was in it
    size_t begin = 0;        // of an export: where its start tag stands
    size_t contentBegin = 0;
    std::string openTag;   // of an export: the name in its start tag, until it ends
    int32_t endEvent = 0;  // of an export: tells of its end
};

class Conversion {
  public:
    Conversion(bool isReading, HostId document, std::string file);
    Conversion(const Conversion&) = delete;
    virtual ~Conversion();

    // The innermost one of its direction; null when there is none.
    static Conversion* Current(bool isReading);
    // Null, with the error code set, when no conversion has such an object.
    static ConversionObject* Find(uint64_t handle);

    // The usual processing of the event that an object is at: 0 or a code of StructApiError.
    virtual int32_t Convert(ConversionObject& object) = 0;
    // Only an export writes: into its declarations or its content.
    virtual void Write(int32_t /*context*/, const std::string& /*xml*/) {}
    // Writes an element with all that is in it.
    virtual int32_t Scan(HostId /*element*/) { return StructApiError::CommandFailure; }

    ConversionObject* Innermost() { return open_.empty() ? nullptr : &open_.back(); }
    ConversionObject* FindOfType(int32_t type);
    // Whether it still has its document: a client may have closed it.
    bool IsAlive() const;

    const bool isReading;
    HostId document;
    const std::string file;
    std::string application;  // also the name of the script that hears of the events
    XmlDeclarations declarations;
    HostReadSettings readSettings{};  // the texts are in the two strings
    HostWriteSettings writeSettings{.includeDtd = 1, .canOverwriteFiles = 1};
    std::string tableRulingStyle;
    std::string docTypeSysId;
    std::string docTypePubId;
    int32_t line = 0;  // of the file that is being read
    bool isCancelled = false;

  protected:
    ConversionObject& Open(int32_t type);
    void Close();

  private:
    // Together in large blocks: Wine's heap takes long to find room for very many of this size.
    std::pmr::unsynchronized_pool_resource memory_;
    std::pmr::list<ConversionObject> open_{&memory_};
    static std::vector<Conversion*>& All();
};

// For the record of an event, which goes with it.
HostStructAttributeList MakeAttributeRecords(const std::vector<ConversionAttribute>& attributes);
void FreeAttributeRecords(HostStructAttributeList& attributes);
struct AttributeRecords {
    explicit AttributeRecords(const std::vector<ConversionAttribute>& attributes)
        : list(MakeAttributeRecords(attributes)) {}
    AttributeRecords(const AttributeRecords&) = delete;
    ~AttributeRecords() { FreeAttributeRecords(list); }

    HostStructAttributeList list;
};

// The error code of the functions, which stays until a client clears it.
int32_t& StructError();
int32_t FailStruct(int32_t code);

// In the log of imports and exports: on the console if the session says so.
void LogConversion(const std::string& place, const std::string& text);

}  // namespace framemaker
