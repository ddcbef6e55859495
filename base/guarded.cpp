#include "base/guarded.h"

#include <cstdio>
#include <exception>
#include <new>

#include "base/program_info.h"
#include "base/status.h"

static Thrown Describe(int32_t status, const char* text) {
    Thrown thrown{.status = status};
    std::snprintf(thrown.text, sizeof thrown.text, "%s", text ? text : "unknown exception");
    return thrown;
}

Thrown LookAtThrown() noexcept {
    try {
        throw;
    } catch (const std::bad_alloc&) {
        return Describe(Status::MemoryFailure, "Memory Failure");
    } catch (const std::exception& exception) {
        return Describe(Status::InternalError, exception.what());
    } catch (...) {
        return Describe(Status::InternalError, nullptr);
    }
}

int32_t TellThrown() noexcept {
    const Thrown thrown = LookAtThrown();
    programServices.tellThrown(thrown);
    return thrown.status;
}
