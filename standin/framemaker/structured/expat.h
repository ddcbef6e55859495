// The XML parser: a library that stands beside the program, as on a user's machine.
#pragma once

#include <cstdint>

namespace framemaker {

using ExpatParser = void*;

// Fields are named like the library's functions without their prefix, because Load builds the
// exported name from the field's. A new function needs a field here and a line there. LoadExpat
// gives out only a full table, so single fields need no check for null.
struct Expat {
    // A null encoding leaves it to the document to say.
    ExpatParser (*ParserCreate)(const char* encoding);
    // For use within the external entity handler, with the context it was given. The new parser
    // takes over the handlers of the first and has to be freed by itself.
    ExpatParser (*ExternalEntityParserCreate)(ExpatParser, const char* context,
                                              const char* encoding);
    void (*ParserFree)(ExpatParser);
    // Gives 0 on an error. The last piece may be empty, but it must come, or an unfinished
    // document goes unnoticed.
    int32_t (*Parse)(ExpatParser, const char* bytes, int32_t count, int32_t isLast);
    // With 0 the parse ends as an error, otherwise it is suspended.
    int32_t (*StopParser)(ExpatParser, uint8_t canGoOn);
    int32_t (*GetErrorCode)(ExpatParser);
    const char* (*ErrorString)(int32_t code);
    int32_t (*GetCurrentLineNumber)(ExpatParser);
    int32_t (*GetCurrentByteIndex)(ExpatParser);
    // Specified attributes come first in the list, then those by default. If two of three were
    // specified this gives 4, and the default's name stands at index 4.
    int32_t (*GetSpecifiedAttributeCount)(ExpatParser);  // names and values count
    // The handler for element declarations owns the model it gets and frees it with this.
    void (*FreeContentModel)(ExpatParser, void* model);

    void (*SetUserData)(ExpatParser, void* data);
    // Standalone is -1 if the declaration doesn't mention it.
    void (*SetXmlDeclHandler)(ExpatParser, void (*)(void* data, const char* version,
                                                    const char* encoding, int32_t standalone));
    void (*SetDoctypeDeclHandler)(ExpatParser,
                                  void (*begin)(void* data, const char* name, const char* systemId,
                                                const char* publicId, int32_t hasSubset),
                                  void (*end)(void* data));
    void (*SetElementDeclHandler)(ExpatParser, void (*)(void* data, const char* name, void* model));
    // A null usual value means required or implied, depending on isRequired. With a value,
    // isRequired means fixed.
    void (*SetAttlistDeclHandler)(ExpatParser, void (*)(void* data, const char* element,
                                                        const char* name, const char* type,
                                                        const char* usual, int32_t isRequired));
    // The text has no closing zero, so length counts. It is null for external entities.
    void (*SetEntityDeclHandler)(ExpatParser,
                                 void (*)(void* data, const char* name, int32_t isParameter,
                                          const char* text, int32_t length, const char* base,
                                          const char* systemId, const char* publicId,
                                          const char* notation));
    void (*SetNotationDeclHandler)(ExpatParser,
                                   void (*)(void* data, const char* name, const char* base,
                                            const char* systemId, const char* publicId));
    // Names and values alternate, with a null at the end.
    void (*SetElementHandler)(ExpatParser,
                              void (*begin)(void* data, const char* name, const char** attributes),
                              void (*end)(void* data, const char* name));
    // One stretch of text can arrive in several calls, without a closing zero.
    void (*SetCharacterDataHandler)(ExpatParser,
                                    void (*)(void* data, const char* text, int32_t length));
    void (*SetProcessingInstructionHandler)(ExpatParser, void (*)(void* data, const char* target,
                                                                  const char* text));
    void (*SetCommentHandler)(ExpatParser, void (*)(void* data, const char* text));
    void (*SetCdataSectionHandler)(ExpatParser, void (*begin)(void* data), void (*end)(void* data));
    // Hears of what has no handler of its own, and of references to entities with a text.
    void (*SetDefaultHandler)(ExpatParser, void (*)(void* data, const char* text, int32_t length));
    // A result of 0 makes the outer parse fail.
    void (*SetExternalEntityRefHandler)(ExpatParser,
                                        int32_t (*)(void* argument, const char* context,
                                                    const char* base, const char* systemId,
                                                    const char* publicId));
    // Without this the handler gets the parser itself as its argument.
    void (*SetExternalEntityRefHandlerArg)(ExpatParser, void* argument);
};

// Null when the library isn't there.
const Expat* LoadExpat();

}  // namespace framemaker
