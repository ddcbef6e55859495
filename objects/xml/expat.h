// The library that parses XML for scripts. It is loaded when it is first needed, since the engine
// does without it otherwise.
#pragma once

#include <expat.h>

#define EXPAT_FUNCTIONS(FUNCTION)                                                           \
    FUNCTION(ParserCreate)                                                                  \
    FUNCTION(ParserFree) FUNCTION(Parse) FUNCTION(StopParser) FUNCTION(SetUserData)         \
        FUNCTION(GetErrorCode) FUNCTION(ErrorString) FUNCTION(GetCurrentLineNumber)         \
            FUNCTION(SetStartElementHandler) FUNCTION(SetEndElementHandler)                 \
                FUNCTION(SetCharacterDataHandler) FUNCTION(SetProcessingInstructionHandler) \
                    FUNCTION(SetCommentHandler) FUNCTION(SetStartCdataSectionHandler)       \
                        FUNCTION(SetEndCdataSectionHandler) FUNCTION(SetDefaultHandler)     \
                            FUNCTION(SetDefaultHandlerExpand)                               \
                                FUNCTION(SetExternalEntityRefHandler)                       \
                                    FUNCTION(SetExternalEntityRefHandlerArg)

struct ExpatLibrary {
#define EXPAT_FIELD(name) decltype(&XML_##name) name;
    EXPAT_FUNCTIONS(EXPAT_FIELD)
#undef EXPAT_FIELD
};

// Null when the library isn't there.
const ExpatLibrary* LoadExpat();
