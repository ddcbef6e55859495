// The status codes that the value core answers. 0 is success; the texts stand in the engine's error
// table.
#pragma once

#include <cstdint>

namespace Status {
inline constexpr int32_t BadIo = -2402;
inline constexpr int32_t MissingSubroutine = -2405;
inline constexpr int32_t InvalidParameter = -2408;
inline constexpr int32_t NoIndex = -2410;
inline constexpr int32_t WrongDataType = -2505;
inline constexpr int32_t InvalidDataType = -2511;
inline constexpr int32_t InvalidObject = -2521;
inline constexpr int32_t ReadOnly = -2523;
inline constexpr int32_t InvalidVariableName = -2525;
inline constexpr int32_t InvalidProperty = -2527;
inline constexpr int32_t OutOfRange = -2528;
inline constexpr int32_t PacketNotPresent = -2599;
inline constexpr int32_t MemoryFailure = -2801;
inline constexpr int32_t InternalError = -2804;
}  // namespace Status
