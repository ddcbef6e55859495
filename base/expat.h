// The library that parses XML. It is loaded when it is first needed, since most runs do without it.
#pragma once

#include <expat.h>

// clang-format off
#define EXPAT_FUNCTIONS(FUNCTION)                                                          \
    FUNCTION(ParserCreate) FUNCTION(ExternalEntityParserCreate) FUNCTION(ParserFree)       \
    FUNCTION(Parse) FUNCTION(StopParser) FUNCTION(SetUserData)                             \
    FUNCTION(SetParamEntityParsing)                                                        \
    FUNCTION(GetErrorCode) FUNCTION(ErrorString)                                           \
    FUNCTION(GetCurrentLineNumber) FUNCTION(GetCurrentByteIndex)                           \
    FUNCTION(GetSpecifiedAttributeCount) FUNCTION(FreeContentModel)                        \
    FUNCTION(SetXmlDeclHandler) FUNCTION(SetDoctypeDeclHandler)                            \
    FUNCTION(SetElementDeclHandler) FUNCTION(SetAttlistDeclHandler)                        \
    FUNCTION(SetEntityDeclHandler) FUNCTION(SetNotationDeclHandler)                        \
    FUNCTION(SetStartElementHandler) FUNCTION(SetEndElementHandler)                        \
    FUNCTION(SetCharacterDataHandler) FUNCTION(SetProcessingInstructionHandler)            \
    FUNCTION(SetCommentHandler)                                                            \
    FUNCTION(SetStartCdataSectionHandler) FUNCTION(SetEndCdataSectionHandler)              \
    FUNCTION(SetDefaultHandler) FUNCTION(SetDefaultHandlerExpand)                          \
    FUNCTION(SetExternalEntityRefHandler) FUNCTION(SetExternalEntityRefHandlerArg)
// clang-format on

struct ExpatLibrary {
#define EXPAT_FIELD(name) decltype(&XML_##name) name;
    EXPAT_FUNCTIONS(EXPAT_FIELD)
#undef EXPAT_FIELD
};

// Null when the library isn't there.
const ExpatLibrary* LoadExpat();
