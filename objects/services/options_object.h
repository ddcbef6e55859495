// ZymSession: the engine's settings. Every script may read them; to change them takes a privilege
// that the product's own scripts have. They reach the options file with `SaveToFile`.
#pragma once

#include "base/status.h"
#include "values/zym_object.h"

class OptionsZymObject : public ZymObjectInterface {
  public:
    OptionsZymObject() : ZymObjectInterface("ZymSession", false) { kind = ObjectKind::ZymSession; }

    const ObjectMembers& Members() const override;
    Result GetValueByProperty(THRSTR* run, const Value& name) override;
    int32_t SetValueByProperty(THRSTR* run, const Value& name, Value value) override;
    Result GetValueByIndex(THRSTR*, const Value&) override { return Failure{Status::OutOfRange}; }
    int32_t SetValueByIndex(THRSTR*, const Value&, Value) override { return Status::OutOfRange; }

  private:
    Result SaveToFile(THRSTR* run, Arguments arguments);
};
