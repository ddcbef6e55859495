#include "objects/xml/event_parser.h"

#include <utility>

#include "base/expat.h"
#include "base/format.h"
#include "base/streams.h"
#include "base/strings.h"

namespace {

constexpr char Success[] = "Success";
// Long pieces are read again with every block, so blocks aren't small.
constexpr size_t BlockSize = 64 * 1024;

void Tell(void* parser, XmlEvent event, std::initializer_list<XmlArgument> arguments) {
    static_cast<XmlEventParser*>(parser)->Tell(event, {arguments.begin(), arguments.size()});
}

std::string Text(const char* text) {
    return std::string(View(text));
}

// ---- What the library calls ----

void OnElementStart(void* parser, const char* name, const char** attributes) {
    std::vector<std::string> texts;
    for (; *attributes; ++attributes) texts.emplace_back(*attributes);
    Tell(parser, XmlEvent::ElementStart,
         {{"pvEltName", {name}}, {"pvAttrList", std::move(texts), true}});
}
void OnElementEnd(void* parser, const char* name) {
    Tell(parser, XmlEvent::ElementEnd, {{"pvEltName", {name}}});
}
void OnCharData(void* parser, const char* text, int length) {
    Tell(parser, XmlEvent::CharData, {{"pvCharData", {std::string(text, length)}}});
}
void OnPI(void* parser, const char* target, const char* data) {
    Tell(parser, XmlEvent::PI, {{"pvTarget", {target}}, {"pvData", {data}}});
}
void OnComment(void* parser, const char* text) {
    Tell(parser, XmlEvent::Comment, {{"pvData", {text}}});
}
void OnStartCData(void* parser) {
    Tell(parser, XmlEvent::StartCDataSection, {});
}
void OnEndCData(void* parser) {
    Tell(parser, XmlEvent::EndCDataSection, {});
}
template <XmlEvent Event>
void OnDefault(void* parser, const char* text, int length) {
    Tell(parser, Event, {{"pvData", {std::string(text, length)}}});
}
// The parse ends here: nobody reads the entity's file.
int OnExternalEntityRef(XML_Parser parser, const char* context, const char* base,
                        const char* systemId, const char* publicId) {
    Tell(parser, XmlEvent::ExternalEntityRef,
         {{"pvContext", {Text(context)}},
          {"pvBase", {Text(base)}},
          {"pvSystemId", {Text(systemId)}},
          {"pvPublicId", {Text(publicId)}}});
    return XML_STATUS_ERROR;
}

void Register(const ExpatLibrary& expat, XML_Parser parser, XmlEvent event) {
    switch (event) {
        case XmlEvent::ElementStart:
            return expat.SetStartElementHandler(parser, OnElementStart);
        case XmlEvent::ElementEnd:
            return expat.SetEndElementHandler(parser, OnElementEnd);
        case XmlEvent::CharData:
            return expat.SetCharacterDataHandler(parser, OnCharData);
        case XmlEvent::PI:
            return expat.SetProcessingInstructionHandler(parser, OnPI);
        case XmlEvent::Comment:
            return expat.SetCommentHandler(parser, OnComment);
        case XmlEvent::StartCDataSection:
            return expat.SetStartCdataSectionHandler(parser, OnStartCData);
        case XmlEvent::EndCDataSection:
            return expat.SetEndCdataSectionHandler(parser, OnEndCData);
        case XmlEvent::Default:
            return expat.SetDefaultHandler(parser, OnDefault<XmlEvent::Default>);
        case XmlEvent::DefaultExpand:
            return expat.SetDefaultHandlerExpand(parser, OnDefault<XmlEvent::DefaultExpand>);
        case XmlEvent::ExternalEntityRef:
            return expat.SetExternalEntityRefHandler(parser, OnExternalEntityRef);
        case XmlEvent::Count:
            return;
    }
}

}  // namespace

void XmlEventParser::Tell(XmlEvent event, std::span<const XmlArgument> arguments) {
    if (thrown_) return;
    try {
        listener_(event, arguments);
    } catch (...) {
        thrown_ = std::current_exception();
        LoadExpat()->StopParser(parser_, XML_FALSE);
    }
}

void XmlEventParser::Hear(XmlEvent event, bool isHeard) {
    isHeard_[static_cast<size_t>(event)] = isHeard;
    if (event == XmlEvent::ElementStart && parser_)
        LoadExpat()->SetStartElementHandler(parser_, isHeard ? OnElementStart : nullptr);
}

// ---- A document's way ----

bool XmlEventParser::Begin() {
    if (parser_) return true;
    const ExpatLibrary* expat = LoadExpat();
    parser_ = expat ? expat->ParserCreate(nullptr) : nullptr;
    if (!parser_) return false;
    expat->SetUserData(parser_, this);
    expat->SetExternalEntityRefHandlerArg(parser_, this);
    for (size_t i = 0; i < std::size(isHeard_); ++i)
        if (isHeard_[i]) Register(*expat, parser_, static_cast<XmlEvent>(i));
    return true;
}

void XmlEventParser::End() {
    if (parser_) LoadExpat()->ParserFree(std::exchange(parser_, nullptr));
}

std::string XmlEventParser::Parse(std::string_view text, bool isLast) {
    const ExpatLibrary& expat = *LoadExpat();
    isParsing_ = true;
    const XML_Status status =
        expat.Parse(parser_, text.data(), static_cast<int>(text.size()), isLast);
    isParsing_ = false;
    if (thrown_) {
        End();
        std::rethrow_exception(std::exchange(thrown_, nullptr));
    }
    if (status != XML_STATUS_ERROR) return Success;
    const XML_Error error = expat.GetErrorCode(parser_);
    errorCode_ = error;
    return FormatText("%s at line %ld\n", expat.ErrorString(error),
                      expat.GetCurrentLineNumber(parser_));
}

namespace {

constexpr char Nested[] = "Parser is in use";
constexpr char Missing[] = "libexpat.dll is missing";

}  // namespace

std::string XmlEventParser::ParseBuffer(std::optional<std::string_view> text, bool isLast) {
    if (isParsing_) return Nested;
    errorCode_ = 0;
    if (!text) return Success;
    if (!Begin()) return Missing;
    std::string result = Parse(*text, isLast);
    if (isLast) End();
    return result;
}

std::string XmlEventParser::ParseFile(const char* path) {
    if (isParsing_) return Nested;
    errorCode_ = 0;
    if (!path) return Success;
    FileInputTextStream file;
    if (file.Open(path, BlockSize)) return "File Open Error";
    if (!Begin()) return Missing;
    std::string block;
    std::string result = Success;
    do {
        block.resize(BlockSize);
        block.resize(file.ReadBlock(block.data(), BlockSize));
        result = Parse(block, block.size() < BlockSize);
    } while (result == Success && block.size() == BlockSize);
    End();
    return result;
}
