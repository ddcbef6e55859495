// The errors that the host gives. `return Fail(Error::BadObject);` is the usual way out of a call.
#pragma once

#include <cstdint>

namespace framemaker {

namespace Error {
inline constexpr int32_t BadDocument = -2;  // closed, or never there
inline constexpr int32_t BadObject = -3;
inline constexpr int32_t BadProperty = -4;
inline constexpr int32_t BadType = -5;
inline constexpr int32_t ReadOnly = -6;
inline constexpr int32_t OutOfRange = -7;
inline constexpr int32_t NameNotFound = -20;
inline constexpr int32_t BadOffset = -21;
inline constexpr int32_t BadNotification = -30;
inline constexpr int32_t DuplicateName = -32;
inline constexpr int32_t BadRange = -36;
inline constexpr int32_t BadParameter = -43;
inline constexpr int32_t Canceled = -44;
inline constexpr int32_t WantsCustom = -46;
inline constexpr int32_t WantsLandscape = -47;
inline constexpr int32_t WantsPortrait = -48;
inline constexpr int32_t BadSelection = -59;
inline constexpr int32_t NotSet = -78;
inline constexpr int32_t FileMissing = -84;
inline constexpr int32_t CanceledByClient = -86;
inline constexpr int32_t NothingFound = -95;
}  // namespace Error

// Sets the error word and answers the code.
int32_t Fail(int32_t code);

}  // namespace framemaker
