#include "engine/state/struct_values.h"

#include "host/operations/text_conversion.h"
#include "host/symbols/numbers.h"

Value ValueOfStruct(const char* text) {
    if (!text) return Value();
    return ConvertsTexts() ? Value::FromHeapText(DupConvertedFromHost(text)) : Value(text);
}
Value ValueOfStruct(char* text) {
    const StructOwned<char> owned(text);
    return ValueOfStruct(static_cast<const char*>(text));
}
Value ValueOfStruct(HostFilePath* path) {
    const StructOwned<HostFilePath> owned(path);
    const HostOwned<char> text = path ? HostTextFromPath(path) : nullptr;
    return ValueOfStruct(static_cast<const char*>(text.get()));
}

// A document is read or written as such, or as a component of a book.
template <auto objectOfType, auto ask>
static HostId AskDocument() {
    for (int32_t type : {StructReadObject::SrObjDocument, StructReadObject::SrObjBookComponent})
        if (const uint64_t object = objectOfType(type)) return ask(object);
    return 0;
}

HostId GetSrDocObject() {
    return AskDocument<StructApiGetCurReadConvObjOfType, StructApiGetReadCVDoc>();
}
HostId GetSrDocOrBookObject() {
    if (const HostId document = GetSrDocObject()) return document;
    const uint64_t book = StructApiGetCurReadConvObjOfType(StructReadObject::SrObjBook);
    return book ? StructApiGetReadCVBook(book) : 0;
}
HostId GetSrFlowObject() {
    return AskDocument<StructApiGetCurReadConvObjOfType, StructApiGetCVFlow>();
}
HostId GetSwDocObject() {
    return AskDocument<StructApiGetCurWriteConvObjOfType, StructApiGetWriteCVDoc>();
}
HostId GetSwDocOrBookObject() {
    if (const HostId document = GetSwDocObject()) return document;
    const bool isBook = StructApiGetCurWriteConvObjOfType(StructWriteObject::SwObjBook);
    return isBook ? StructApiGetMainDocBook() : 0;
}
