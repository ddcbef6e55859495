// The stand-in's way between Windows programs and the parser.
#include <expat.h>
#include <gtest/gtest.h>

#include <string>
#include <string_view>

namespace {

struct Parse {
    XML_Parser parser = XML_ParserCreate(nullptr);
    std::string events;

    Parse() { XML_SetUserData(parser, this); }
    ~Parse() { XML_ParserFree(parser); }
    XML_Status Read(std::string_view text, bool final = true) {
        return XML_Parse(parser, text.data(), static_cast<int>(text.size()), final);
    }
};

std::string& EventsOf(void* user) {
    return static_cast<Parse*>(user)->events;
}

void ListenToContent(XML_Parser parser) {
    XML_SetElementHandler(
        parser,
        [](void* user, const char* name, const char** attributes) {
            EventsOf(user) += std::string("<") + name;
            for (; *attributes; attributes += 2)
                EventsOf(user) += std::string(" ") + attributes[0] + "=" + attributes[1];
        },
        [](void* user, const char*) { EventsOf(user) += ">"; });
    XML_SetCharacterDataHandler(parser, [](void* user, const char* text, int length) {
        EventsOf(user).append(text, length);
    });
}

}  // namespace

TEST(Expat, TellsEventsErrorsAndPlaces) {
    Parse parse;
    ListenToContent(parse.parser);
    EXPECT_EQ(parse.Read("<a x='1'>t&lt;\n<b/>", false), XML_STATUS_OK);
    EXPECT_EQ(parse.Read("</c>"), XML_STATUS_ERROR);
    EXPECT_EQ(parse.events, "<a x=1t<\n<b>");
    EXPECT_EQ(XML_GetErrorCode(parse.parser), XML_ERROR_TAG_MISMATCH);
    EXPECT_STREQ(XML_ErrorString(XML_GetErrorCode(parse.parser)), "mismatched tag");
    EXPECT_EQ(XML_GetCurrentLineNumber(parse.parser), 2u);

    XML_ParserReset(parse.parser, nullptr);
    EXPECT_EQ(XML_GetUserData(parse.parser), nullptr);
    EXPECT_EQ(parse.Read("<a/>"), XML_STATUS_OK);
}

TEST(Expat, ReadsDeclarationsAndEntitiesOfOtherFiles) {
    Parse parse;
    ListenToContent(parse.parser);
    XML_SetEntityDeclHandler(
        parse.parser, [](void* user, const char* name, int, const char* value, int length,
                         const char*, const char* systemId, const char*, const char*) {
            EventsOf(user) += std::string(name) + ":" +
                              (value ? std::string(value, length) : std::string(systemId)) + ";";
        });
    XML_SetExternalEntityRefHandler(parse.parser, [](XML_Parser parser, const char* context,
                                                     const char*, const char*, const char*) {
        XML_Parser inner = XML_ExternalEntityParserCreate(parser, context, nullptr);
        const XML_Status status = XML_Parse(inner, "<i/>", 4, true);
        XML_ParserFree(inner);
        return static_cast<int>(status);
    });
    EXPECT_EQ(parse.Read("<!DOCTYPE a [<!ENTITY e 'v'><!ENTITY f SYSTEM 'f.xml'>]><a>&e;&f;</a>"),
              XML_STATUS_OK);
    EXPECT_EQ(parse.events, "e:v;f:f.xml;<av<i>>");
}

TEST(Expat, ReadsEncodingsThatAProgramDescribes) {
    Parse parse;
    ListenToContent(parse.parser);
    int released = 0;
    XML_SetUnknownEncodingHandler(
        parse.parser,
        [](void* data, const char*, XML_Encoding* encoding) {
            for (int i = 0; i < 256; ++i) encoding->map[i] = i < 128 ? i : -2;
            encoding->data = data;
            encoding->convert = [](void*, const char* bytes) { return 0x400 + (bytes[1] & 0xFF); };
            encoding->release = [](void* data) { ++*static_cast<int*>(data); };
            return static_cast<int>(XML_STATUS_OK);
        },
        &released);
    EXPECT_EQ(parse.Read("<?xml version='1.0' encoding='pairs'?><a>\x81\x10</a>"), XML_STATUS_OK);
    EXPECT_EQ(parse.events, "<a\xD0\x90>");
    XML_ParserReset(parse.parser, nullptr);
    EXPECT_EQ(released, 1);
}
