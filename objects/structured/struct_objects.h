// eSrw, eXRCvt and eXWCvt: how scripts take part in structured import and export.
//
// Each stands for itself, and keeps nothing: what it tells is FrameMaker's state at that moment.
// The methods of the two conversion types are members of the conversion objects, too, which scripts
// get with the events: `eXRCvt.Convert{pvSrObject}` is `pvSrObject.Convert{}`.
#pragma once

#include "base/status.h"
#include "values/zym_object.h"

class StructService : public ZymObjectInterface {
  public:
    StructService(const char* typeName, int32_t objectKind) : ZymObjectInterface(typeName, false) {
        kind = objectKind;
    }
    // Scripts change the conversion by methods alone.
    int32_t SetValueByProperty(THRSTR*, const Value&, Value) override {
        return Status::InvalidProperty;
    }
};

// A whole import or export: errors, files, declarations, output, the log.
class ESrwZymObject : public StructService {
  public:
    ESrwZymObject() : StructService("eSrw", ObjectKind::eSrw) {}
    const ObjectMembers& Members() const override;
};

// What becomes of one thing that is imported.
class EXRConvZymObject : public StructService {
  public:
    EXRConvZymObject() : StructService("eXRCvt", ObjectKind::eXRCvt) {}
    const ObjectMembers& Members() const override;
};

// What becomes of one thing that is exported.
class EXWConvZymObject : public StructService {
  public:
    EXWConvZymObject() : StructService("eXWCvt", ObjectKind::eXWCvt) {}
    const ObjectMembers& Members() const override;
};
