/*
 * Fills the table of parser functions at run time, so the program starts without the library too.
 * LoadExpat loads it at the first call and keeps the outcome.
 */
#include "standin/framemaker/structured/expat.h"

#include <string>

#include "core/windows_api.h"

namespace framemaker {

namespace {

// The type of the field decides the cast. Nothing compares it with the library's function, so the
// declarations in Expat must match.
template <class Function>
bool Find(HMODULE library, const char* name, Function& function) {
    function =
        reinterpret_cast<Function>(GetProcAddress(library, (std::string("XML_") + name).c_str()));
    return function != nullptr;
}

bool Load(Expat& expat) {
    HMODULE library = LoadLibraryW(L"libexpat.dll");
    if (!library) return false;
    bool isWhole = true;
// Find stands before the &&, so every field is looked up even after one has failed, and a single
// missing function makes the whole result false.
#define EXPAT_FUNCTION(name) isWhole = Find(library, #name, expat.name) && isWhole;
    EXPAT_FUNCTION(ParserCreate)
    EXPAT_FUNCTION(ExternalEntityParserCreate)
    EXPAT_FUNCTION(ParserFree)
    EXPAT_FUNCTION(Parse)
    EXPAT_FUNCTION(StopParser)
    EXPAT_FUNCTION(GetErrorCode)
    EXPAT_FUNCTION(ErrorString)
    EXPAT_FUNCTION(GetCurrentLineNumber)
    EXPAT_FUNCTION(GetCurrentByteIndex)
    EXPAT_FUNCTION(GetSpecifiedAttributeCount)
    EXPAT_FUNCTION(FreeContentModel)
    EXPAT_FUNCTION(SetUserData)
    EXPAT_FUNCTION(SetXmlDeclHandler)
    EXPAT_FUNCTION(SetDoctypeDeclHandler)
    EXPAT_FUNCTION(SetElementDeclHandler)
    EXPAT_FUNCTION(SetAttlistDeclHandler)
    EXPAT_FUNCTION(SetEntityDeclHandler)
    EXPAT_FUNCTION(SetNotationDeclHandler)
    EXPAT_FUNCTION(SetElementHandler)
    EXPAT_FUNCTION(SetCharacterDataHandler)
    EXPAT_FUNCTION(SetProcessingInstructionHandler)
    EXPAT_FUNCTION(SetCommentHandler)
    EXPAT_FUNCTION(SetCdataSectionHandler)
    EXPAT_FUNCTION(SetDefaultHandler)
    EXPAT_FUNCTION(SetExternalEntityRefHandler)
    EXPAT_FUNCTION(SetExternalEntityRefHandlerArg)
#undef EXPAT_FUNCTION
    return isWhole;
}

}  // namespace

// Both statics are set once, so a failed load isn't tried again. A library that lacks a function
// counts as absent, and callers never get a half-filled table.
const Expat* LoadExpat() {
    static Expat expat;
    static const bool isThere = Load(expat);
    return isThere ? &expat : nullptr;
}

}  // namespace framemaker
