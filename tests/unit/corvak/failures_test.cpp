/*
 * Lets a script routine throw when a button is clicked, and expects the exception to end as one
 * printed error line before it can leave the library's window procedure.
 */
#include <stdexcept>

#include "tests/unit/corvak/shown_form.h"

using CorvakFailures = ShownFormTest;

// It must not reach Windows, which called for it.
TEST_F(CorvakFailures, EndInTheFormsOwnWindow) {
    const Object button = Control("EBUTTON", {{"Caption", "Go"}, {"OnClick", Routine{"Go"}}});
    Show();
    fakeEngine.onCall = [](const Routine&, const NamedThings&) -> int32_t {
        throw std::logic_error("nobody expected this");
    };
    SendMessageW(WindowOf(button), BM_CLICK, 0, 0);
    EXPECT_EQ(fakeEngine.printed, "CorvakW_64--Internal Error (nobody expected this)\n");
    fakeEngine.onCall = nullptr;
    Close();
}
