// Long texts get several lines by themselves, and pictures their whole size. But forms were made
// when both were cut, so that happens only where nothing else loses anything by it: no control may
// be covered, pushed out of the window or its panel, or get another size.
#pragma once

namespace corvak {

class EForm;

// Tells the form's controls whether they may grow (`EControl::MayGrow`). They stay where they are
// until the next layout, which gives the form another size unless it keeps that.
void ChooseGrowth(EForm& form, bool keepsSize);

}  // namespace corvak
