// EExPatXml: parses XML and calls a script's procedures with what it meets.
#pragma once

#include "base/link.h"
#include "objects/xml/event_parser.h"
#include "values/object_manager.h"
#include "values/zym_object.h"

class ExPatZymObject : public ZymObjectInterface {
  public:
    ExPatZymObject();
    // Each initial value is that of a property.
    int32_t SetUp(THRSTR* run, Arguments arguments);

    const ObjectMembers& Members() const override;
    // A name that is no member reads Null.
    Result GetValueByProperty(THRSTR* run, const Value& name) override;
    void MarkChildren() override;

  private:
    static constexpr size_t EventCount = static_cast<size_t>(XmlEvent::Count);

    void Tell(XmlEvent event, std::span<const XmlArgument> arguments);
    template <XmlEvent Event>
    Result GetHandler(THRSTR*) {
        return handlers_[static_cast<size_t>(Event)];
    }
    template <XmlEvent Event>
    int32_t SetHandler(THRSTR* run, Value value);
    Result GetSize(THRSTR*) { return Value(1); }
    Result GetErrorCode(THRSTR*) { return Value(parser_.ErrorCode()); }
    Result ParseBuffer(THRSTR* run, Arguments arguments);
    Result ParseFile(THRSTR* run, Arguments arguments);

    Value handlers_[EventCount];
    Link<THRSTR> run_;  // that made the object; its procedures are called there while it lives
    XmlEventParser parser_;
};

using ExPatObjectFactory = NewObjectFactory<ExPatZymObject>;
