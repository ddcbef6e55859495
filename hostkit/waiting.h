// Waiting on the thread of FrameMaker's windows. Others may meanwhile send them a message and wait
// for the answer, such as a program that looks for a partner: if what is waited for needs that
// program to go on, neither would ever end.
#pragma once

#include <cstdint>

inline constexpr uint32_t NoTimeLimit = 0xFFFFFFFF;

// Waits for a process, a thread or a mutex, and answers the messages that are sent. False when the
// time is over.
bool HostWaitFor(void* object, uint32_t milliseconds = NoTimeLimit);
