// eSrw, eXRCvt and eXWCvt: how scripts take part in structured import and export.
//
// Each stands for itself, and keeps nothing: what it tells is FrameMaker's state at that moment.
// The methods of the two conversion types are members of the conversion objects, too, which scripts
// get with the events: `eXRCvt.Convert(pvSrObject)` is `pvSrObject.Convert()`.
#pragma once

#include "core/zym_object.h"

// A whole import or export: errors, files, declarations, output, the log.
class ESrwZymObject : public ZymObjectInterface {
  public:
    ESrwZymObject() : ZymObjectInterface("eSrw", false) { kind = ObjectKind::eSrw; }
    const ObjectMembers& Members() const override;
};

// What becomes of one thing that is imported.
class EXRConvZymObject : public ZymObjectInterface {
  public:
    EXRConvZymObject() : ZymObjectInterface("eXRCvt", false) { kind = ObjectKind::eXRCvt; }
    const ObjectMembers& Members() const override;
};

// What becomes of one thing that is exported.
class EXWConvZymObject : public ZymObjectInterface {
  public:
    EXWConvZymObject() : ZymObjectInterface("eXWCvt", false) { kind = ObjectKind::eXWCvt; }
    const ObjectMembers& Members() const override;
};
