// Runs the tests on the checking heap. A test that leaves blocks behind is run again, and fails
// when it always does so (tests/unit/support/leaks.h says why). So every test must be able to run
// twice.
#pragma once

// In place of RUN_ALL_TESTS.
int RunTestsOnCheckingHeap();
