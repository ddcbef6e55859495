#include "tests/unit/vm/session_fixture.h"
class Try : public SessionFixture {};
TEST_F(Try, It) {
    std::printf("%s", Run(std::getenv("TRY")).c_str());
}
