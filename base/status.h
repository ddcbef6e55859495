// What the engine's operations answer: 0 for success, or one of these codes. Scripts see them as
// numbers, reports print the messages of the engine's error table.
#pragma once

#include <cstdint>

namespace Status {
inline constexpr int32_t CommandFailure = -2001;
inline constexpr int32_t ParameterError = -2003;  // already reported
inline constexpr int32_t RunError = -2004;        // already reported
inline constexpr int32_t MissingScript = -2201;
inline constexpr int32_t MissingScriptFile = -2202;
inline constexpr int32_t CommandError = -2203;
inline constexpr int32_t CompileError = -2205;
inline constexpr int32_t BadIo = -2402;
inline constexpr int32_t MissingFile = -2404;
inline constexpr int32_t MissingSubroutine = -2405;
inline constexpr int32_t MissingCalledScript = -2406;
inline constexpr int32_t MissingRequiredParameter = -2407;
inline constexpr int32_t InvalidParameter = -2408;
inline constexpr int32_t FileOperation = -2409;
inline constexpr int32_t NoIndex = -2410;
inline constexpr int32_t VariableNotFound = -2502;
inline constexpr int32_t WrongDataType = -2505;
inline constexpr int32_t UnknownProperty = -2506;
inline constexpr int32_t ExpressionError = -2509;
inline constexpr int32_t InvalidOperation = -2510;
inline constexpr int32_t InvalidDataType = -2511;
inline constexpr int32_t InvalidObject = -2521;
inline constexpr int32_t MissingObject = -2522;
inline constexpr int32_t ReadOnly = -2523;
inline constexpr int32_t InvalidVariableName = -2525;
inline constexpr int32_t DuplicateName = -2526;
inline constexpr int32_t InvalidProperty = -2527;
inline constexpr int32_t OutOfRange = -2528;
inline constexpr int32_t ItemNotFound = -2529;
inline constexpr int32_t RegularExpressionError = -2530;
inline constexpr int32_t PacketNotPresent = -2599;
inline constexpr int32_t MemoryFailure = -2801;
inline constexpr int32_t SignonFailure = -2802;
inline constexpr int32_t Cancelled = -2803;
inline constexpr int32_t InternalError = -2804;
inline constexpr int32_t StopRun = -2999;
}  // namespace Status

// Of several steps that are all taken, the first failure counts.
inline void KeepFirstFailure(int32_t& status, int32_t answer) {
    if (!status) status = answer;
}
