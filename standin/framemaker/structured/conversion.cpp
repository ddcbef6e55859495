#include "standin/framemaker/structured/conversion.h"

#include <algorithm>
#include <ranges>

#include "standin/framemaker/session.h"

namespace framemaker {

std::string ConversionAttribute::Value() const {
    std::string whole;
    for (const std::string& value : values) whole += (whole.empty() ? "" : " ") + value;
    return whole;
}

// A client keeps its text in a block of the common heap, and hears of no end.
ConversionObject::~ConversionObject() {
    HostFree(privateData);
}

ConversionAttribute* ConversionObject::FindAttribute(std::string_view name) {
    auto found = std::ranges::find(attributes, name, &ConversionAttribute::name);
    return found != attributes.end() ? &*found : nullptr;
}

std::string ConversionObject::AttributeValue(std::string_view name) {
    const ConversionAttribute* attribute = FindAttribute(name);
    return attribute ? attribute->Value() : "";
}

std::vector<Conversion*>& Conversion::All() {
    static std::vector<Conversion*> all;
    return all;
}

Conversion::Conversion(bool isReading, HostId document, std::string file)
    : isReading(isReading), document(document), file(std::move(file)) {
    All().push_back(this);
}

Conversion::~Conversion() {
    std::erase(All(), this);
}

Conversion* Conversion::Current(bool isReading) {
    for (Conversion* one : All() | std::views::reverse)
        if (one->isReading == isReading) return one;
    return nullptr;
}

ConversionObject* Conversion::Find(uint64_t handle) {
    for (Conversion* one : All())
        for (ConversionObject& object : one->open_ | std::views::reverse)
            if (object.Handle() == handle) return &object;
    FailStruct(StructApiError::InvalidConversionObject);
    return nullptr;
}

ConversionObject* Conversion::FindOfType(int32_t type) {
    for (ConversionObject& object : open_ | std::views::reverse)
        if (object.type == type) return &object;
    return nullptr;
}

bool Conversion::IsAlive() const {
    return !isCancelled && SessionObjects().Find(document);
}

ConversionObject& Conversion::Open(int32_t type) {
    using namespace StructReadObject;
    ConversionObject* around = Innermost();
    ConversionObject& made = open_.emplace_back(type);
    if (around) {
        made.parent = around;
        around->child = &made;
        made.table = around->table;
        const bool holdsTexts = around->type == SrObjTable || around->type == SrObjFootnote;
        made.depth = around->depth + (isReading && holdsTexts);
    }
    if (isReading && type == SrObjTable) made.table = &made;
    return made;
}

void Conversion::Close() {
    open_.pop_back();
    if (ConversionObject* around = Innermost()) around->child = nullptr;
}

int32_t& StructError() {
    static int32_t error = 0;
    return error;
}

int32_t FailStruct(int32_t code) {
    return StructError() = code;
}

void LogConversion(const std::string& place, const std::string& text) {
    const std::string line = (place.empty() ? "" : place + ": ") + text;
    TheSession().journal.Note(line);
    if (SessionObject().Int(PropertyCode::UseFMConsoleForErrorLog)) PrintOnConsole(line + '\n');
}

}  // namespace framemaker
