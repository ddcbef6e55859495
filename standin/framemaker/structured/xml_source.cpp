/*
 * Turns the bytes of an XML file into a flat list of events, together with the declarations,
 * warnings and the first error. ReadXml runs one Parsing, whose handlers Expat calls; nested
 * parsers for external files and for the text of entities add to the same list. The stack open_
 * pairs begin and end events by index, files_ tells which file is being read, and expanding_ which
 * entities are being unfolded. References stay visible as begin and end events around what they
 * bring in, so that a reader of the list can tell entity content from the rest.
 */
#include "standin/framemaker/structured/xml_source.h"

#include <algorithm>
#include <cstring>
#include <exception>
#include <optional>
#include <set>
#include <utility>

#include "base/expat.h"
#include "standin/framemaker/files/disk.h"
#include "standin/framemaker/structured/xml_characters.h"

namespace framemaker {

namespace {

using namespace StructReadEvent;

// Expat gives null for an id, version or encoding that is absent, and a std::string can't be made
// from null.
std::string Text(const char* text) {
    return text ? text : "";
}

// About as many bytes as it takes in a file.
size_t SizeOf(const SourceEvent& event) {
    constexpr size_t markup = 3;
    size_t size = markup + event.text.size();
    for (const SourceAttribute& attribute : event.attributes)
        size += markup + attribute.name.size() + attribute.value.size();
    return size;
}

// No exception may pass through the parser: it is kept, and thrown when the parser has stopped.
class Parsing {
  public:
    // findFile is kept by reference and has to live as long as this object. The main file stays at
    // the front of files_ throughout.
    Parsing(XmlSource& source, std::string file, const FindEntityFile& findFile)
        : source_(source), files_{std::move(file)}, findFile_(findFile) {}

    void Run(std::string_view bytes) {
        const std::string text = FileToUtf8(bytes);
        // text_ only views the local string, so it holds good until Run returns. It has the very
        // bytes that the parser gets, which lets byte positions from Expat be used on it.
        text_ = text;
        Parse(expat_.ParserCreate("UTF-8"), text);
        // By now the parsers are freed, so the exception can travel on without leaving one behind.
        if (failure_) std::rethrow_exception(failure_);
        if (source_.error.empty() && !open_.empty()) Fail("an entity ends in the wrong place");
    }

  private:
    static Parsing& Of(void* data) { return *static_cast<Parsing*>(data); }
    template <class Handle>
    void Try(Handle handle) {
        // Expat may still call some handlers after it was told to stop; these do nothing once
        // there is a failure.
        if (failure_) return;
        try {
            handle();
        } catch (...) {
            failure_ = std::current_exception();
            expat_.StopParser(parser_, false);
        }
    }
    void Fail(std::string why) {
        // The first error wins. After Stop, Expat reports that parsing was aborted, and this keeps
        // that message from replacing the real reason.
        if (!source_.error.empty()) return;
        source_.error = std::move(why);
        source_.errorFile = files_.back();
        source_.errorLine = parser_ ? expat_.GetCurrentLineNumber(parser_) : 0;
    }
    void Stop(std::string why) {
        Fail(std::move(why));
        expat_.StopParser(parser_, false);
    }

    // Parses a whole text at once with the given parser, and frees it. Handlers can call this
    // again for nested texts; the outer parser is put aside in the meantime and is the current one
    // again afterwards.
    void Parse(XML_Parser parser, std::string_view text) {
        // In a nested call this is caught by Try around the outer handler.
        if (!parser) throw std::bad_alloc();
        XML_Parser outer = std::exchange(parser_, parser);
        SetHandlers();
        if (!expat_.Parse(parser, text.data(), static_cast<int32_t>(text.size()), true))
            Fail(expat_.ErrorString(expat_.GetErrorCode(parser)));
        expat_.ParserFree(parser);
        parser_ = outer;
    }
    void SetHandlers();

    SourceEvent& Add(int32_t type, std::string text) {
        SourceEvent& event = source_.events.emplace_back();
        event.type = type;
        event.text = std::move(text);
        event.line = expat_.GetCurrentLineNumber(parser_);
        return event;
    }
    // Opens a pair that End has to close. With a begin event at 4 and its end at 9, End sets the
    // partner of 4 to 9 and that of 9 to 4.
    void Begin(int32_t type, std::string text) {
        open_.push_back(source_.events.size());
        Add(type, std::move(text));
    }
    void End(int32_t type, std::string text) {
        // open_ must not be empty here; callers have begun something or have checked it.
        const size_t begin = open_.back();
        open_.pop_back();
        source_.events[begin].partner = source_.events.size();
        Add(type, std::move(text)).partner = begin;
    }

    // ---- What the file declares ----

    void BeginDocType(const char* name, const char* systemId, const char* publicId,
                      bool hasSubset) {
        // Set before the return below, since comments and instructions among declarations have to
        // be left out in nested parses as well.
        isDeclaring_ = true;
        XmlDeclarations& declared = source_.declarations;
        // Only the declaration in the main file counts, not the one that Expand puts before the
        // text of an entity.
        if (files_.size() > 1 || expanding_.size()) return;
        declared.docType = NameFromXml(name);
        declared.systemId = NameFromXml(Text(systemId));
        declared.publicId = NameFromXml(Text(publicId));
        // Expat stands at the opening bracket, so the subset begins one byte later. 0 means that
        // there is none.
        subsetBegin_ = hasSubset ? expat_.GetCurrentByteIndex(parser_) + 1 : 0;
    }
    void EndDocType() {
        isDeclaring_ = false;
        if (!subsetBegin_ || files_.size() > 1 || expanding_.size()) return;
        // Expat stands at the closing angle bracket, so the search goes backwards. In <!DOCTYPE a
        // [<!ENTITY b "c">]> the subset begins at 13 and the bracket is at 28, which gives the 15
        // bytes of the entity's declaration.
        const size_t end = text_.rfind(']', expat_.GetCurrentByteIndex(parser_));
        source_.declarations.subset = text_.substr(subsetBegin_, end - subsetBegin_);
    }
    void DeclareAttribute(const char* element, const char* name, std::string_view type,
                          bool isFixed) {
        using namespace StructAttributeFlag;
        // The prefixes take in the plural types IDREFS and NMTOKENS. Lists of allowed values and
        // the other types count as plain character data.
        uint32_t flags = type.starts_with("IDREF")     ? IsIDRef
                         : type == "ID"                ? IsId
                         : type.starts_with("NMTOKEN") ? IsNameToken
                                                       : IsCData;
        // A blank can't be part of a name, so the joined key is unambiguous. Names are used just
        // as the parser gives them, and FlagsOf has to look them up in the same form.
        attributeFlags_[Text(element) + ' ' + name] = flags | (isFixed ? IsFixed : 0);
    }

    // The text of an entity is read with the same declarations again.
    void DeclareName(std::vector<std::string> XmlDeclarations::*names, const char* name) {
        if (expanding_.empty()) (source_.declarations.*names).push_back(NameFromXml(name));
    }

    // ---- What it holds ----

    uint32_t FlagsOf(const std::string& element, const std::string& name) const {
        auto declared = attributeFlags_.find(element + ' ' + name);
        if (declared != attributeFlags_.end()) return declared->second;
        // Without a declaration the usual names decide, so that ids and references work in files
        // that have no DTD.
        if (name == "id" || name == "xml:id") return StructAttributeFlag::IsId;
        return name == "linkend" ? StructAttributeFlag::IsIDRef : StructAttributeFlag::IsCData;
    }
    void BeginElement(const char* name, const char** attributes) {
        // Passes over the wrapper that Expand puts around the text of an entity, and only over
        // that one element.
        if (std::exchange(isWrapped_, false)) return;
        Begin(SrEvtBeginElement, NameFromXml(name));
        // Expat counts names and values, written ones first. With two written attributes and one
        // from a default it answers 4: those at 0 and 2 are specified, the one at 4 is not.
        const int32_t specified = expat_.GetSpecifiedAttributeCount(parser_);
        std::vector<SourceAttribute>& list = source_.events.back().attributes;
        for (int32_t i = 0; attributes[i]; i += 2)
            list.push_back(
                {NameFromXml(attributes[i]), NameFromXml(attributes[i + 1]),
                 FlagsOf(name, attributes[i]) |
                     (i < specified ? uint32_t{StructAttributeFlag::ValueSpecified} : 0)});
    }
    void EndElement(const char* name) {
        // The wrapper had no begin event, so at its end the innermost open event is that of the
        // entity. Calling End then would close the entity too early.
        const bool isWrapper = open_.empty() || source_.events[open_.back()].type !=
                                                    static_cast<int32_t>(SrEvtBeginElement);
        if (!isWrapper) End(SrEvtEndElement, NameFromXml(name));
    }
    void AddText(std::string_view text) {
        for (TextPiece& piece : SplitText(text)) {
            if (piece.character) {
                // Such a character becomes a reference without content, just like one to an entity
                // that is a mere text.
                Begin(SrEvtBeginEntity, ReferenceName(piece.character));
                End(SrEvtEndEntity, ReferenceName(piece.character));
            } else if (!source_.events.empty() && source_.events.back().type == SrEvtCData) {
                source_.events.back().text += piece.text;
            } else {
                Add(SrEvtCData, std::move(piece.text));
            }
        }
    }

    // Those among the declarations stay there.
    void AddMarkup(int32_t type, std::string text) {
        if (!isDeclaring_) Add(type, std::move(text));
    }

    // ---- Entities ----

    // A reference in the content, whose entity the parser leaves to us.
    void Refer(std::string_view reference) {
        if (open_.empty() || reference.size() < 3 || reference[0] != '&') return;
        const std::string name = NameFromXml(reference.substr(1, reference.size() - 2));
        Begin(SrEvtBeginEntity, name);
        // Taken behind the begin event, so that it marks only the content of the entity.
        const size_t begin = source_.events.size();
        // Each entity is parsed at most once with success. Later references copy its events, or
        // add none if it is a mere text.
        if (const auto known = unfolded_.find(name); known != unfolded_.end())
            Repeat(known->second);
        else if (!source_.declarations.mereTexts.contains(name))
            Unfold(name);
        if (CountExpanded(SizeSince(begin, name))) End(SrEvtEndEntity, name);
    }
    // A few lines can declare entities of entities that would fill the memory. So there is the
    // limit that the parser has for those that it replaces itself. False beyond it, or after an
    // error.
    bool CountExpanded(size_t bytes) {
        // The larger limit holds: for a file of 50,000 bytes it is 8,388,608, for one of 1,000,000
        // bytes it is 100,000,000. The sum is never reset, so many small references add up too.
        constexpr size_t always = 8 << 20, timesTheFile = 100;
        expanded_ += bytes;
        if (expanded_ > std::max(always, timesTheFile * text_.size()))
            Stop("the entities are too large");
        return source_.error.empty();
    }
    // Of what a reference has brought in.
    size_t SizeSince(size_t begin, const std::string& name) const {
        const auto text = source_.declarations.mereTexts.find(name);
        // A mere text leaves no events behind, yet each reference to it will bring it in again, so
        // its length counts every time.
        size_t size = text != source_.declarations.mereTexts.end() ? text->second.size() : 0;
        for (size_t i = begin; i < source_.events.size(); ++i) size += SizeOf(source_.events[i]);
        return size;
    }
    // What the entity held at an earlier reference.
    void Repeat(std::pair<size_t, size_t> stretch) {
        // Partners are positions in the whole list and have to move along. If the stretch from 10
        // to 14 is repeated at 30, the shift is 20, and a pair 10 and 13 becomes 30 and 33.
        const size_t shift = source_.events.size() - stretch.first;
        for (size_t i = stretch.first; i < stretch.second; ++i) {
            SourceEvent event = source_.events[i];
            event.partner += shift;
            source_.events.push_back(std::move(event));
        }
    }
    // Adds what the entity holds, if there is markup in it. Mere references make a text.
    void Unfold(const std::string& name) {
        const SourceEntity* entity = source_.declarations.FindEntity(name);
        if (!entity || entity->isExternal) return;
        std::optional<std::string> text = NameFromXml(entity->text);
        // Only a text with one of these characters can hold markup or references; any other is
        // taken as it is, without a parser.
        if (entity->text.find_first_of("<&") != std::string::npos) {
            const size_t begin = source_.events.size();
            Expand(*entity);
            if (!source_.error.empty()) return;
            if (!(text = MereText(begin))) {
                // The events stay where they are, as the content of this first reference, and
                // serve as the pattern for Repeat.
                unfolded_[name] = {begin, source_.events.size()};
                return;
            }
            // Drops the events of a mere text, which leaves the reference empty. No stretch in
            // unfolded_ can be cut off by this: an entity with markup makes any entity that refers
            // to it one with markup.
            source_.events.resize(begin);
        }
        source_.declarations.mereTexts[name] = *text;
    }
    // The text that the events from begin onwards make up, or nothing if there is markup. If b is
    // "x", then "a &b; c" gives "a x c", while a reference to something undeclared stays as it was
    // written.
    std::optional<std::string> MereText(size_t begin) const {
        const XmlDeclarations& declared = source_.declarations;
        std::string text;
        for (size_t i = begin; i < source_.events.size(); ++i) {
            const SourceEvent& event = source_.events[i];
            const auto known = declared.mereTexts.find(event.text);
            if (event.type == SrEvtCData)
                text += event.text;
            else if (event.type == SrEvtBeginEntity && known != declared.mereTexts.end())
                text += known->second;
            else if (event.type == SrEvtBeginEntity && !declared.FindEntity(event.text))
                text += '&' + event.text + ';';
            else if (event.type != SrEvtEndEntity)
                return std::nullopt;
        }
        // <...> would be a building block of the variable that the reference becomes.
        const bool hasBlock = text.find('>', text.find('<')) != text.npos;
        return hasBlock ? std::nullopt : std::optional(text);
    }
    // Its text can refer to all that the file declares.
    void Expand(const SourceEntity& entity) {
        // Each text gets a parser of its own, so Expat can't notice such a circle. If a refers to
        // b and b to a, this finds a on the second visit.
        if (std::ranges::count(expanding_, entity.name))
            return Stop("the entity " + entity.name + " holds itself");
        const XmlDeclarations& declared = source_.declarations;
        const std::string text = DocTypeToXml("x", "", declared.systemId, declared.subset) + "<x>" +
                                 entity.text + "</x>";
        // The declarations are parsed again for each entity, so their size counts against the
        // limit as well.
        if (!CountExpanded(text.size())) return;
        expanding_.push_back(entity.name);
        // The entity belongs to the main file for messages and relative names. The second entry
        // also keeps the handlers from taking this small document for the main one.
        files_.push_back(files_.front());
        isWrapped_ = true;
        Parse(expat_.ParserCreate("UTF-8"), text);
        // Needed if the parser stopped before it came to the wrapper; the next real element would
        // be lost otherwise.
        isWrapped_ = false;
        files_.pop_back();
        expanding_.pop_back();
        // The outer parser knows nothing of the error in the inner one and would go on.
        if (!source_.error.empty()) expat_.StopParser(parser_, false);
    }

    // Several can have one file. The parser doesn't name those with declarations; of the others its
    // context has the names, with form feeds between them.
    const SourceEntity* FindEntityOf(const std::string& file, const char* context) const {
        // Form feeds at both ends make whole names match: "ab" isn't found in a context that only
        // has "abc".
        const std::string names = context ? '\f' + NameFromXml(context) + '\f' : "";
        for (const SourceEntity& one : source_.declarations.entities)
            if (one.isExternal && one.systemId == file && one.isParameter == !context &&
                (!context || names.find('\f' + one.name + '\f') != std::string::npos))
                return &one;
        return nullptr;
    }

    // Values of attributes lose references to what isn't declared. So each of these entities stands
    // for a reference to itself.
    std::string DeclareUnknown() {
        std::string declared = "\n";
        // Names that need no declaration. Each name found is added, so it is declared once however
        // often it occurs.
        std::set<std::string_view> names{"amp", "lt", "gt", "quot", "apos"};
        for (size_t at = text_.find('&'); at != text_.npos; at = text_.find('&', at + 1)) {
            // If none of these follows, end is npos and the name reaches to the end of the text;
            // isReference is false then.
            const size_t end = text_.find_first_of(";& <\"'", at + 1);
            const std::string_view name = text_.substr(at + 1, end - at - 1);
            const bool isReference = end != text_.npos && text_[end] == ';' && IsXmlName(name);
            if (!isReference || !names.insert(name).second ||
                source_.declarations.FindEntity(NameFromXml(name)))
                continue;
            source_.declarations.unknownEntities.push_back(NameFromXml(name));
            // The value is resolved twice. For ab the declaration turns &#38;#38;ab; into
            // &#38;ab;, and its use in an attribute turns that into the plain text &ab;.
            declared.append("<!ENTITY ").append(name).append(" '&#38;#38;").append(name) += ";'>";
        }
        return declared;
    }

    // Without a text the parser would pass over all declarations that follow.
    bool ReadDeclarations(const std::string& given) {
        const SourceEntity* entity = FindEntityOf(given, nullptr);
        const std::string name = FullName(given, entity ? entity->declaredIn : files_.back());
        // Expand makes the parser ask for the same declarations again. Keeping them saves another
        // call of findFile_, and lets DeclareUnknown note its names only once.
        if (!declarationFiles_.contains(name)) {
            const std::string path = entity ? findFile_(*entity, name) : name;
            const auto bytes = ReadWhole(path);
            // A missing file of a parameter entity is replaced by an empty line. Only when the
            // external subset itself is missing are the unknown names declared.
            declarationFiles_[name] = {path, bytes    ? FileToUtf8(*bytes)
                                             : entity ? "\n"
                                                      : DeclareUnknown()};
        }
        const auto& [path, text] = declarationFiles_[name];
        files_.push_back(path);
        // Without a context Expat reads the text as declarations.
        Parse(expat_.ExternalEntityParserCreate(parser_, nullptr, "UTF-8"), text);
        files_.pop_back();
        return source_.error.empty();
    }

    // A file that can't be read leaves the mere reference.
    bool ReadEntityFile(const char* context, const char* systemId) {
        const std::string given = NameFromXml(Text(systemId));
        // Expat gives no context for the external subset and for parameter entities.
        if (!context) return ReadDeclarations(given);
        const SourceEntity* entity = FindEntityOf(given, context);
        // True lets the parser go on as if the entity were empty.
        if (open_.empty() || !entity) return true;
        const std::string name = entity->name;
        const std::string path = findFile_(*entity, FullName(given, entity->declaredIn));
        Begin(SrEvtBeginEntity, name);
        if (auto bytes = ReadWhole(path)) {
            files_.push_back(path);
            const size_t depth = open_.size();
            Parse(expat_.ExternalEntityParserCreate(parser_, context, "UTF-8"), FileToUtf8(*bytes));
            files_.pop_back();
            // The file must close just what it has opened. Otherwise End below would pair the
            // entity with the wrong begin event.
            if (!source_.error.empty() || open_.size() != depth) return false;
        } else {
            const int32_t line = expat_.GetCurrentLineNumber(parser_);
            // Names the file that has the reference, not the one that is missing.
            source_.warnings.emplace_back(files_.back() + ':' + std::to_string(line),
                                          "the file of the entity " + name + " can't be read");
        }
        End(SrEvtEndEntity, name);
        return true;
    }

    // Must not be null, which ReadXml makes sure of before it creates a Parsing.
    const ExpatLibrary& expat_ = *LoadExpat();
    XmlSource& source_;
    std::vector<std::string> files_;  // that are being read, the inner one last
    const FindEntityFile& findFile_;
    std::string_view text_;  // of the whole file
    XML_Parser parser_ = nullptr;
    std::exception_ptr failure_;
    bool isDeclaring_ = false;
    int32_t subsetBegin_ = 0;
    std::map<std::string, uint32_t> attributeFlags_;  // by "element attribute"
    std::vector<size_t> open_;                        // the events that have begun
    // Names of the entities whose text is being parsed, the inner one last. While there are any,
    // declarations are only being read again and must not be noted twice.
    std::vector<std::string> expanding_;
    std::map<std::string, std::pair<std::string, std::string>> declarationFiles_;  // path, text
    // Where the events of entities with markup stand, from the first to behind the last.
    std::map<std::string, std::pair<size_t, size_t>> unfolded_;
    size_t expanded_ = 0;     // bytes, for all references
    bool isWrapped_ = false;  // the next element only holds the text of an entity
};

void Parsing::SetHandlers() {
    expat_.SetUserData(parser_, this);
    // Without this Expat wouldn't ask for the external subset at all. A document that says
    // standalone="yes" does without it.
    expat_.SetParamEntityParsing(parser_, XML_PARAM_ENTITY_PARSING_UNLESS_STANDALONE);
    expat_.SetXmlDeclHandler(
        parser_, [](void* data, const char* version, const char* encoding, int32_t standalone) {
            XmlSource& source = Of(data).source_;
            // An external entity can begin with a declaration of version and encoding, too, which
            // must not replace that of the main file.
            if (Of(data).files_.size() > 1) return;
            Of(data).Try([&] {
                source.version = Text(version);
                source.encoding = Text(encoding);
                // Expat gives -1 when the declaration doesn't mention it, 1 for yes and 0 for no.
                source.standalone = standalone < 0 ? HostConstant::XMLSTANDALONENONE
                                    : standalone   ? HostConstant::XMLSTANDALONEYES
                                                   : HostConstant::XMLSTANDALONENO;
            });
        });
    expat_.SetDoctypeDeclHandler(
        parser_,
        [](void* data, const char* name, const char* systemId, const char* publicId,
           int32_t hasSubset) {
            Of(data).Try([&] { Of(data).BeginDocType(name, systemId, publicId, hasSubset); });
        },
        [](void* data) { Of(data).Try([&] { Of(data).EndDocType(); }); });
    expat_.SetElementDeclHandler(parser_, [](void* data, const char* name, XML_Content* model) {
        Of(data).Try([&] { Of(data).DeclareName(&XmlDeclarations::elements, name); });
        // The model belongs to the handler. It is freed outside Try, so that this happens after a
        // failure as well.
        Of(data).expat_.FreeContentModel(Of(data).parser_, model);
    });
    expat_.SetAttlistDeclHandler(parser_, [](void* data, const char* element, const char* name,
                                             const char* type, const char* usual,
                                             int32_t isRequired) {
        // For a fixed attribute Expat gives a default and sets isRequired; a merely required one
        // has no default.
        Of(data).Try([&] { Of(data).DeclareAttribute(element, name, type, usual && isRequired); });
    });
    expat_.SetEntityDeclHandler(parser_, [](void* data, const char* name, int32_t isParameter,
                                            const char* text, int32_t length, const char*,
                                            const char* systemId, const char* publicId,
                                            const char* notation) {
        Of(data).Try([&] {
            XmlDeclarations& declared = Of(data).source_.declarations;
            // In XML the first declaration of an entity counts. Names that DeclareUnknown made up
            // are left out as well, so that FindEntity still doesn't find them.
            if (declared.FindEntity(NameFromXml(name), isParameter) ||
                std::ranges::count(declared.unknownEntities, NameFromXml(name)))
                return;
            // The text doesn't end in a zero byte, so its length is needed. An external entity
            // comes with null and the length 0.
            declared.entities.push_back({NameFromXml(name), std::string(text ? text : "", length),
                                         isParameter != 0, !text, NameFromXml(Text(publicId)),
                                         NameFromXml(Text(systemId)), NameFromXml(Text(notation)),
                                         Of(data).files_.back()});
        });
    });
    expat_.SetNotationDeclHandler(
        parser_, [](void* data, const char* name, const char*, const char*, const char*) {
            Of(data).Try([&] { Of(data).DeclareName(&XmlDeclarations::notations, name); });
        });
    expat_.SetStartElementHandler(
        parser_, [](void* data, const char* name, const char** attributes) {
            Of(data).Try([&] { Of(data).BeginElement(name, attributes); });
        });
    expat_.SetEndElementHandler(parser_, [](void* data, const char* name) {
        Of(data).Try([&] { Of(data).EndElement(name); });
    });
    expat_.SetCharacterDataHandler(parser_, [](void* data, const char* text, int32_t length) {
        Of(data).Try([&] { Of(data).AddText({text, static_cast<size_t>(length)}); });
    });
    expat_.SetProcessingInstructionHandler(
        parser_, [](void* data, const char* target, const char* text) {
            Of(data).Try([&] {
                const std::string rest = NameFromXml(text);
                // The target and the rest become one text, with a blank between them only if there
                // is a rest.
                Of(data).AddMarkup(SrEvtPI, NameFromXml(target) + (rest.empty() ? "" : ' ' + rest));
            });
        });
    expat_.SetCommentHandler(parser_, [](void* data, const char* text) {
        Of(data).Try([&] { Of(data).AddMarkup(SrEvtComment, NameFromXml(text)); });
    });
    expat_.SetStartCdataSectionHandler(parser_, [](void* data) {
        Of(data).Try([&] { Of(data).Add(SrEvtBeginCDataSection, ""); });
    });
    expat_.SetEndCdataSectionHandler(
        parser_, [](void* data) { Of(data).Try([&] { Of(data).Add(SrEvtEndCDataSection, ""); }); });
    // This handler also makes Expat leave internal entities in the content unreplaced and hand
    // over the reference, on which Refer depends. The variant of the function that expands them
    // would bypass it.
    expat_.SetDefaultHandler(parser_, [](void* data, const char* text, int32_t length) {
        Of(data).Try([&] { Of(data).Refer({text, static_cast<size_t>(length)}); });
    });
    expat_.SetExternalEntityRefHandlerArg(parser_, this);
    expat_.SetExternalEntityRefHandler(
        parser_,
        // Of what was set as the argument, whatever its type says.
        [](XML_Parser data, const char* context, const char*, const char* systemId,
           const char*) -> int {
            // Remains false if an exception was caught, which makes Expat end the outer parse with
            // an error.
            bool isRead = false;
            Of(data).Try([&] { isRead = Of(data).ReadEntityFile(context, systemId); });
            return isRead;
        });
}

}  // namespace

// Parameter entities and general ones may have the same name, so the kind has to match as well.
const SourceEntity* XmlDeclarations::FindEntity(std::string_view name, bool isParameter) const {
    for (const SourceEntity& entity : entities)
        if (entity.isParameter == isParameter && entity.name == name) return &entity;
    return nullptr;
}

XmlSource ReadXml(const std::string& file, std::string_view bytes, const FindEntityFile& findFile) {
    XmlSource source;
    if (!LoadExpat()) {
        source.error = "libexpat.dll can't be found";
        return source;
    }
    Parsing(source, file, findFile).Run(bytes);
    // Only a complete parse has a partner for each begin event. It also has to wait until here
    // because Repeat relies on the positions of the events.
    if (source.error.empty()) SettleSpace(source.events);
    return source;
}

// An empty answer means that the text is well-formed, or that there is no parser to tell. line is
// set only along with a reason and otherwise keeps its value.
std::string WhyNotWellFormed(std::string_view utf8, int32_t& line) {
    const ExpatLibrary* expat = LoadExpat();
    XML_Parser parser = expat ? expat->ParserCreate("UTF-8") : nullptr;
    if (!parser) return {};
    std::string why;
    if (!expat->Parse(parser, utf8.data(), static_cast<int32_t>(utf8.size()), true)) {
        why = expat->ErrorString(expat->GetErrorCode(parser));
        line = expat->GetCurrentLineNumber(parser);
    }
    expat->ParserFree(parser);
    return why;
}

}  // namespace framemaker
