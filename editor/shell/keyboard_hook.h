// Offers every key that the thread's loops take to a function. What that takes is handed on as an
// empty message.
#pragma once

struct tagMSG;

void InstallKeyboardHook(bool (*router)(tagMSG* message));
void RemoveKeyboardHook();
