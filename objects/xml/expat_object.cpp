#include "objects/xml/expat_object.h"

#include <optional>

#include "engine/state/run_state.h"
#include "objects/services/given.h"
#include "values/conversions.h"
#include "values/engine_services.h"

ExPatZymObject::ExPatZymObject()
    : ZymObjectInterface("EExPatXml"),
      parser_([this](XmlEvent event, std::span<const XmlArgument> arguments) {
          Tell(event, arguments);
      }) {
    kind = ObjectKind::EExPatXml;
}

int32_t ExPatZymObject::SetUp(THRSTR* run, Arguments arguments) {
    run_ = Link<THRSTR>(RunOrCurrent(run));
    return ZymObjectInterface::SetUp(run, arguments);
}

const ObjectMembers& ExPatZymObject::Members() const {
    using Parser = ExPatZymObject;
#define HANDLER(name)                                         \
    {                                                         \
        "On" #name, Get<&Parser::GetHandler<XmlEvent::name>>, \
            Set<&Parser::SetHandler<XmlEvent::name>>          \
    }
    static constexpr ObjectProperty properties[] = {
        {"ObjectName", Get<&Parser::GetObjectName>},
        {"ObjectSize", Get<&Parser::GetSize>},
        {"Size", Get<&Parser::GetSize>},
        {"Count", Get<&Parser::GetSize>},
        {"ErrorCode", Get<&Parser::GetErrorCode>},
        HANDLER(ElementStart),
        HANDLER(ElementEnd),
        HANDLER(CharData),
        HANDLER(PI),
        HANDLER(Comment),
        HANDLER(StartCDataSection),
        HANDLER(EndCDataSection),
        HANDLER(Default),
        HANDLER(DefaultExpand),
        HANDLER(ExternalEntityRef),
    };
#undef HANDLER
    static constexpr ObjectMethod methods[] = {
        {"ParseXmlBuffer", Call<&Parser::ParseBuffer>},
        {"ParseXmlFile", Call<&Parser::ParseFile>},
    };
    static constexpr const char* shown[] = {
        "ErrorCode", "OnElementStart",  "OnElementEnd",        "OnCharData",
        "OnPI",      "OnComment",       "OnStartCDataSection", "OnEndCDataSection",
        "OnDefault", "OnDefaultExpand", "OnExternalEntityRef"};
    static constexpr ObjectMembers members{properties, methods, shown};
    return members;
}

Result ExPatZymObject::GetValueByProperty(THRSTR* run, const Value& property) {
    const bool isMember = !property.Is(DataType::VarName) ||
                          Members().FindProperty(property.AsText()) ||
                          Members().FindMethod(property.AsText());
    return isMember ? ZymObjectInterface::GetValueByProperty(run, property) : Value();
}

void ExPatZymObject::MarkChildren() {
    for (const Value& handler : handlers_) handler.Mark();
}

// Null takes the procedure away; a text names one. What a script names without having it is told
// when the event comes.
template <XmlEvent Event>
int32_t ExPatZymObject::SetHandler(THRSTR* run, Value value) {
    if (value.Is(DataType::String)) {
        Result sub = ConvertValue(run, DataType::SubVar, std::move(value));
        if (!sub) return Status::InvalidDataType;
        value = sub.Take();
    }
    if (!value.IsNull() && !value.Is(DataType::SubVar)) return Status::InvalidDataType;
    parser_.Hear(Event, !value.IsNull());
    handlers_[static_cast<size_t>(Event)] = std::move(value);
    return 0;
}

void ExPatZymObject::Tell(XmlEvent event, std::span<const XmlArgument> arguments) {
    THRSTR* run = RunOrCurrent(run_.Get());
    const Value handler = handlers_[static_cast<size_t>(event)];
    if (!run || handler.IsNull()) return;
    std::vector<NamedArgument> named;
    for (const XmlArgument& argument : arguments)
        named.push_back({argument.name, argument.isList ? StringsValue(argument.texts)
                                                        : Value(argument.texts[0])});
    run->CallSubReference(handler, named);
}

// ---- Parsing ----

Result ExPatZymObject::ParseBuffer(THRSTR* run, Arguments arguments) {
    std::optional<std::string> text;
    int32_t isLast = 1, error = 0;
    for (const NamedArgument& argument : arguments) {
        if (IsNamed(argument, {"FuncArg1", "Buffer"}))
            text = TakeArgAsString(run, argument, &error);
        else if (IsNamed(argument, {"FuncArg2", "Done"}))
            isLast = TakeArgAsInt(run, argument, &error);
        else
            return Failure{Status::InvalidParameter};
    }
    return Value(parser_.ParseBuffer(text, isLast));
}

Result ExPatZymObject::ParseFile(THRSTR* run, Arguments arguments) {
    std::optional<std::string> path;
    int32_t error = 0;
    for (const NamedArgument& argument : arguments) {
        if (!IsNamed(argument, {"FuncArg1", "FileName"})) return Failure{Status::InvalidParameter};
        path = TakeArgAsString(run, argument, &error);
    }
    return Value(parser_.ParseFile(path ? path->c_str() : nullptr));
}
