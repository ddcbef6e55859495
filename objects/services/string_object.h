// eStr: operations on texts. A text has them as members, too: `vText.ToUpperCase{}`.
#pragma once

#include "values/zym_object.h"

class EStringZymObject : public ZymObjectInterface {
  public:
    EStringZymObject() : ZymObjectInterface("eStr", false) { kind = ObjectKind::eStr; }
    const ObjectMembers& Members() const override;
};
