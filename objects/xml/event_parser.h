// Parses XML and tells what it meets, event by event, to whoever listens.
//
// A document may come in several texts. A listener may do anything but parse with the same parser:
// that is refused, since the parser would go away under its own event.
#pragma once

#include <cstdint>
#include <exception>
#include <functional>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

struct XML_ParserStruct;

enum class XmlEvent : uint8_t {
    ElementStart,
    ElementEnd,
    CharData,  // a text may come in several pieces
    PI,
    Comment,
    StartCDataSection,
    EndCDataSection,
    Default,        // what nobody else hears of, with entities left as they are
    DefaultExpand,  // the same with entities replaced; of the two this one is told
    ExternalEntityRef,
    Count,
};

struct XmlArgument {
    const char* name;  // as a script's sub gets it
    std::vector<std::string> texts;
    bool isList = false;  // otherwise there is one text
};

class XmlEventParser {
  public:
    using Listener = std::function<void(XmlEvent, std::span<const XmlArgument>)>;
    explicit XmlEventParser(Listener listener) : listener_(std::move(listener)) {}
    XmlEventParser(const XmlEventParser&) = delete;
    XmlEventParser& operator=(const XmlEventParser&) = delete;
    ~XmlEventParser() { End(); }

    // Takes effect with the next document; for `ElementStart` at once.
    void Hear(XmlEvent event, bool isHeard);

    // "Success", or what is wrong and in which line. The last part ends the document. Without a
    // text or a path nothing is parsed.
    std::string ParseBuffer(std::optional<std::string_view> text, bool isLast = true);
    std::string ParseFile(const char* path);
    int32_t ErrorCode() const { return errorCode_; }  // the library's, of the last parse

    // For the library's handlers.
    void Tell(XmlEvent event, std::span<const XmlArgument> arguments);

  private:
    bool Begin();
    void End();
    std::string Parse(std::string_view text, bool isLast);

    Listener listener_;
    bool isHeard_[static_cast<size_t>(XmlEvent::Count)] = {};
    XML_ParserStruct* parser_ = nullptr;
    bool isParsing_ = false;
    std::exception_ptr thrown_;  // by the listener: nothing may fly through the library
    int32_t errorCode_ = 0;
};
