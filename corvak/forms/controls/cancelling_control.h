// For controls that ask before something happens: a handler refuses by setting CancelOp.
#pragma once

#include "corvak/forms/control.h"

namespace corvak {

class ECancellingControl : public EControl {
  public:
    using EControl::EControl;

  protected:
    // False without a handler. `refused` is what CancelOp says afterwards.
    bool AskHandler(const EventHandler& handler, NamedVarArray& variables, bool& refused) {
        cancelOp_ = 0;
        const bool fired = FireHandler(handler, variables);
        refused = cancelOp_ != 0;
        cancelOp_ = 0;
        return fired;
    }

    static const Members members;

  private:
    static const Property properties[1];

    int32_t cancelOp_ = 0;
};

inline const Property ECancellingControl::properties[] = {
    {"CancelOp", Reads<&ECancellingControl::cancelOp_>, Writes<&ECancellingControl::cancelOp_>}};
inline const Members ECancellingControl::members{properties, {}, nullptr, &EControl::members};

}  // namespace corvak
