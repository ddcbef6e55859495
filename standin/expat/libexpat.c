/* expat for Windows programs: every call is passed on to the distribution's own library, and every
   event back. The two sides pass arguments in different registers, so a program's handler stays in
   a record beside the parser, and expat calls a function here that calls it.

   Windows programs hold the record where others hold the parser. Allocators of their own are not
   served. */
#include <expat.h>
#include <stdlib.h>

/* Marks functions and function pointers that use the calling convention of 64-bit Windows. What a
   Windows program calls or supplies needs it; the functions given to expat must do without, since
   expat calls them by the platform's own convention. */
#define WINDOWS __attribute__((ms_abi))

/* The events whose first argument is the user's data: name, parameters, arguments passed on. */
#define EVENTS(EVENT)                                                                             \
    EVENT(StartElement, (void* user, const char* name, const char** attributes),                  \
          (parser->argument, name, attributes))                                                   \
    EVENT(EndElement, (void* user, const char* name), (parser->argument, name))                   \
    EVENT(CharacterData, (void* user, const char* text, int length),                              \
          (parser->argument, text, length))                                                       \
    EVENT(ProcessingInstruction, (void* user, const char* target, const char* data),              \
          (parser->argument, target, data))                                                       \
    EVENT(Comment, (void* user, const char* text), (parser->argument, text))                      \
    EVENT(StartCdataSection, (void* user), (parser->argument))                                    \
    EVENT(EndCdataSection, (void* user), (parser->argument))                                      \
    EVENT(Default, (void* user, const char* text, int length), (parser->argument, text, length))  \
    EVENT(DefaultHandlerExpand, (void* user, const char* text, int length),                       \
          (parser->argument, text, length))                                                       \
    EVENT(StartDoctypeDecl,                                                                       \
          (void* user, const char* name, const char* system_id, const char* public_id,            \
           int has_subset),                                                                       \
          (parser->argument, name, system_id, public_id, has_subset))                             \
    EVENT(EndDoctypeDecl, (void* user), (parser->argument))                                       \
    EVENT(ElementDecl, (void* user, const char* name, XML_Content* model),                        \
          (parser->argument, name, model))                                                        \
    EVENT(AttlistDecl,                                                                            \
          (void* user, const char* element, const char* attribute, const char* type,              \
           const char* value, int required),                                                      \
          (parser->argument, element, attribute, type, value, required))                          \
    EVENT(EntityDecl,                                                                             \
          (void* user, const char* name, int is_parameter, const char* value, int length,         \
           const char* base, const char* system_id, const char* public_id, const char* notation), \
          (parser->argument, name, is_parameter, value, length, base, system_id, public_id,       \
           notation))                                                                             \
    EVENT(UnparsedEntityDecl,                                                                     \
          (void* user, const char* name, const char* base, const char* system_id,                 \
           const char* public_id, const char* notation),                                          \
          (parser->argument, name, base, system_id, public_id, notation))                         \
    EVENT(NotationDecl,                                                                           \
          (void* user, const char* name, const char* base, const char* system_id,                 \
           const char* public_id),                                                                \
          (parser->argument, name, base, system_id, public_id))                                   \
    EVENT(XmlDecl, (void* user, const char* version, const char* encoding, int standalone),       \
          (parser->argument, version, encoding, standalone))                                      \
    EVENT(StartNamespaceDecl, (void* user, const char* prefix, const char* uri),                  \
          (parser->argument, prefix, uri))                                                        \
    EVENT(EndNamespaceDecl, (void* user, const char* prefix), (parser->argument, prefix))         \
    EVENT(SkippedEntity, (void* user, const char* name, int is_parameter),                        \
          (parser->argument, name, is_parameter))

/* What a program's handler for unknown encodings fills in. */
typedef struct {
    /* The members stand in the same order as in expat's XML_Encoding, since the program fills them
       in by that layout. Only the convention of the two functions differs. */
    int map[256];
    void* data;
    int(WINDOWS* convert)(void* data, const char* bytes);
    void(WINDOWS* release)(void* data);
} Encoding;

/* Made by wrap and released by ParserFree. Expat is given the functions of this side with the
   record as their data; the program's own handlers and arguments stay here and are read at each
   event. */
typedef struct Parser {
    /* Must stay the first member, because that macro reads the pointer at the very start of the
       record. */
    void* user_data; /* the header's XML_GetUserData reads it here */
    void* argument;  /* what handlers receive first: the user's data or this record */
    XML_Parser expat;
/* EVENTS is expanded three times: into these fields, into the functions that expat calls and into
   the setters. An entry added to the list gets all three. */
#define FIELD(name, parameters, arguments) void(WINDOWS * name) parameters;
    EVENTS(FIELD)
    int(WINDOWS* NotStandalone)(void* user);
    int(WINDOWS* ExternalEntityRef)(void* parser, const char* context, const char* base,
                                    const char* system_id, const char* public_id);
    /* Null stands for the record itself, so a copied record needs no correction here. */
    void* external_argument;
    int(WINDOWS* UnknownEncoding)(void* data, const char* name, Encoding* encoding);
    void* encoding_data;
} Parser;

static XML_Parser expat_of(Parser* parser) {
    return parser ? parser->expat : NULL;
}

/* ---- events ---- */

#define PASS_ON(name, parameters, arguments) \
    static void on_##name parameters {       \
        Parser* parser = user;               \
        parser->name arguments;              \
    }
/* Each function takes the record from its first argument, where connect put it, and calls the
   field with the record's own argument instead. The fields aren't tested: a setter that stores
   null also takes the function away from expat. */
EVENTS(PASS_ON)

#define XML_SetDefaultHandlerExpandHandler XML_SetDefaultHandlerExpand
#define SETTER(name, parameters, arguments)                                      \
    void WINDOWS Set##name(Parser* parser, void(WINDOWS * handler) parameters) { \
        if (!parser) return;                                                     \
        parser->name = handler;                                                  \
        XML_Set##name##Handler(parser->expat, handler ? on_##name : NULL);       \
    }
EVENTS(SETTER)

#define PAIR(name, first, second)                                    \
    void WINDOWS Set##name(Parser* parser, void* start, void* end) { \
        Set##first(parser, start);                                   \
        Set##second(parser, end);                                    \
    }
PAIR(Element, StartElement, EndElement)
PAIR(CdataSection, StartCdataSection, EndCdataSection)
PAIR(DoctypeDecl, StartDoctypeDecl, EndDoctypeDecl)
PAIR(NamespaceDecl, StartNamespaceDecl, EndNamespaceDecl)

static int on_NotStandalone(void* user) {
    Parser* parser = user;
    return parser->NotStandalone(parser->argument);
}

/* Written out because its handler returns an int, which goes back to expat; those in EVENTS return
   nothing. */
void WINDOWS SetNotStandalone(Parser* parser, int(WINDOWS* handler)(void*)) {
    if (!parser) return;
    parser->NotStandalone = handler;
    XML_SetNotStandaloneHandler(parser->expat, handler ? on_NotStandalone : NULL);
}

/* expat hands over the parser, or what was set instead of it: here always the record. */
static int on_ExternalEntityRef(XML_Parser record, const char* context, const char* base,
                                const char* system_id, const char* public_id) {
    Parser* parser = (Parser*)record;
    void* first = parser->external_argument ? parser->external_argument : parser;
    return parser->ExternalEntityRef(first, context, base, system_id, public_id);
}

void WINDOWS SetExternalEntityRef(Parser* parser, void* handler) {
    if (!parser) return;
    parser->ExternalEntityRef = handler;
    XML_SetExternalEntityRefHandler(parser->expat, handler ? on_ExternalEntityRef : NULL);
}

void WINDOWS SetExternalEntityRefArg(Parser* parser, void* argument) {
    /* Expat isn't told: its argument must remain the record, or on_ExternalEntityRef couldn't find
       the handler. Setting null goes back to passing the record. */
    if (parser) parser->external_argument = argument;
}

/* ---- encodings that expat doesn't know ---- */

static int convert(void* data, const char* bytes) {
    Encoding* encoding = data;
    /* Called by expat in its own convention, this calls the program's function in the Windows one.
       It is installed only if that function exists. */
    return encoding->convert(encoding->data, bytes);
}

static void release(void* data) {
    Encoding* encoding = data;
    /* The program's function is optional, but the block from on_UnknownEncoding must be freed in
       any case, so expat is given this one even without it. */
    if (encoding->release) encoding->release(encoding->data);
    free(encoding);
}

static int on_UnknownEncoding(void* user, const char* name, XML_Encoding* info) {
    /* This is the record, given to expat at registration. The program's own data for this handler
       comes from encoding_data. */
    Parser* parser = user;
    /* Zeroed, so that functions the program leaves out are null and can be tested. The block must
       outlive this call, because expat keeps it as the data for convert and release. */
    Encoding* encoding = calloc(1, sizeof *encoding);
    if (!encoding) return XML_STATUS_ERROR;
    if (!parser->UnknownEncoding(parser->encoding_data, name, encoding)) {
        /* Expat hasn't been given release yet, so the block is freed here. */
        free(encoding);
        return XML_STATUS_ERROR;
    }
    for (int i = 0; i < 256; ++i) info->map[i] = encoding->map[i];
    info->data = encoding;
    /* Null tells expat that there is no function for sequences of several bytes. Handing over
       convert regardless would make it call a null pointer as soon as expat used it. */
    info->convert = encoding->convert ? convert : NULL;
    info->release = release;
    return XML_STATUS_OK;
}

void WINDOWS SetUnknownEncoding(Parser* parser, void* handler, void* data) {
    if (!parser) return;
    parser->UnknownEncoding = handler;
    parser->encoding_data = data;
    XML_SetUnknownEncodingHandler(parser->expat, handler ? on_UnknownEncoding : NULL, parser);
}

/* ---- life of a parser ---- */

static void connect(Parser* parser) {
    /* Expat now hands the record back with every event, whatever data the program sets. Both
       settings are needed, because the handler for external entities has an argument of its own. */
    XML_SetUserData(parser->expat, parser);
    XML_SetExternalEntityRefHandlerArg(parser->expat, parser);
}

/* Takes over the expat parser: on success the record holds it, and if there is no memory for the
   record it is freed here. A failed creation comes in as null and goes out as null, as freeing a
   null parser does nothing. With a model, its handlers and arguments are copied. */
static Parser* wrap(XML_Parser expat, const Parser* model) {
    Parser* parser = expat ? calloc(1, sizeof *parser) : NULL;
    if (!parser) {
        XML_ParserFree(expat);
        return NULL;
    }
    if (model) *parser = *model;
    /* If the model passes itself to handlers, its copy must pass the new record and not the old
       one. Data of the program is kept as it is. */
    if (model && model->argument == model) parser->argument = parser;
    /* Comes after the copy, which brought the model's expat parser along; otherwise both records
       would hold the same one. */
    parser->expat = expat;
    /* A parser made from another inherits its user data, which is the old record, so it must be
       connected to the new one. */
    connect(parser);
    return parser;
}

Parser* WINDOWS ParserCreate(const char* encoding) {
    return wrap(XML_ParserCreate(encoding), NULL);
}

Parser* WINDOWS ParserCreateNS(const char* encoding, char separator) {
    return wrap(XML_ParserCreateNS(encoding, separator), NULL);
}

/* The new parser has the handlers and the user's data of the old one. */
Parser* WINDOWS ExternalEntityParserCreate(Parser* parser, const char* context,
                                           const char* encoding) {
    if (!parser) return NULL;
    /* The new expat parser inherits the functions registered with the old one, so copying the
       record's fields is enough and no setter is called. */
    return wrap(XML_ExternalEntityParserCreate(parser->expat, context, encoding), parser);
}

/* Only the handler for unknown encodings stays. */
unsigned char WINDOWS ParserReset(Parser* parser, const char* encoding) {
    /* If expat refuses, the record stays as it was. */
    if (!parser || !XML_ParserReset(parser->expat, encoding)) return XML_FALSE;
    *parser = (Parser){.expat = parser->expat,
                       .UnknownEncoding = parser->UnknownEncoding,
                       .encoding_data = parser->encoding_data};
    /* The reset cleared expat's user data, so the record must be set again before the next event. */
    connect(parser);
    return XML_TRUE;
}

void WINDOWS ParserFree(Parser* parser) {
    /* Expat's parser is read from the record, so the record is freed second. Both calls accept
       null. */
    XML_ParserFree(expat_of(parser));
    free(parser);
}

void WINDOWS SetUserData(Parser* parser, void* data) {
    if (!parser) return;
    /* A new record has null in both, so the argument follows the data. After UseParserAsHandlerArg
       the argument is the record and differs from user_data, so handlers go on receiving the
       record while XML_GetUserData sees the new data. */
    if (parser->argument == parser->user_data) parser->argument = data;
    parser->user_data = data;
}

void WINDOWS UseParserAsHandlerArg(Parser* parser) {
    /* Expat's own function for this isn't called: the functions of this side would then get
       expat's parser and not the record. */
    if (parser) parser->argument = parser;
}

/* ---- calls that are passed on as they are: result, name, further parameters, arguments ---- */

#define CALL(result, name, parameters, arguments) \
    result WINDOWS name parameters {              \
        return XML_##name arguments;              \
    }
#define P expat_of(parser)
/* These change the calling convention and, where there is a parser, exchange the record for
   expat's. A long has 32 bits in Windows programs and 64 on 64-bit Linux, so line numbers, byte
   positions and the salt are declared as int or unsigned, and the compiler converts them. */
CALL(int, Parse, (Parser * parser, const char* text, int length, int final),
     (P, text, length, final))
CALL(void*, GetBuffer, (Parser * parser, int length), (P, length))
CALL(int, ParseBuffer, (Parser * parser, int length, int final), (P, length, final))
CALL(int, StopParser, (Parser * parser, unsigned char resumable), (P, resumable))
CALL(int, ResumeParser, (Parser * parser), (P))
CALL(void, GetParsingStatus, (Parser * parser, XML_ParsingStatus* status), (P, status))
CALL(int, SetEncoding, (Parser * parser, const char* encoding), (P, encoding))
CALL(int, SetBase, (Parser * parser, const char* base), (P, base))
CALL(const char*, GetBase, (Parser * parser), (P))
CALL(void, DefaultCurrent, (Parser * parser), (P))
CALL(void, SetReturnNSTriplet, (Parser * parser, int on), (P, on))
CALL(int, UseForeignDTD, (Parser * parser, unsigned char on), (P, on))
CALL(int, SetParamEntityParsing, (Parser * parser, int when), (P, when))
CALL(int, SetHashSalt, (Parser * parser, unsigned salt), (P, salt))
CALL(int, GetSpecifiedAttributeCount, (Parser * parser), (P))
CALL(int, GetIdAttributeIndex, (Parser * parser), (P))
CALL(int, GetErrorCode, (Parser * parser), (P))
CALL(unsigned, GetCurrentLineNumber, (Parser * parser), (P))
CALL(unsigned, GetCurrentColumnNumber, (Parser * parser), (P))
CALL(int, GetCurrentByteIndex, (Parser * parser), (P))
CALL(int, GetCurrentByteCount, (Parser * parser), (P))
CALL(const char*, GetInputContext, (Parser * parser, int* offset, int* size), (P, offset, size))
CALL(void, FreeContentModel, (Parser * parser, XML_Content* model), (P, model))
CALL(void*, MemMalloc, (Parser * parser, size_t size), (P, size))
CALL(void*, MemRealloc, (Parser * parser, void* block, size_t size), (P, block, size))
CALL(void, MemFree, (Parser * parser, void* block), (P, block))
CALL(const char*, ErrorString, (int code), (code))
CALL(const char*, ExpatVersion, (void), ())
CALL(XML_Expat_Version, ExpatVersionInfo, (void), ())
