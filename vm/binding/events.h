// The host's events for the scripts of the second language. In every session they go to the event
// manager, which knows the methods that wait for them; a session without one hears nothing.
#pragma once

#include <cstdint>

namespace KyxFm {

// The method gets the code, and a list: the document or null, the text, the parameter.
void NotifySessions(int32_t code, uint32_t document, const char* text, int32_t parameter);
void SendMessageToSessions(const char* text);
// False when no script made the command.
bool RunCommandInSessions(int32_t number);

}  // namespace KyxFm
