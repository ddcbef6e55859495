// Questions as real dialogs, for a person at the display.
#pragma once

#include "standin/framemaker/answers.h"

namespace framemaker {

Answer AskPerson(const Question& question);
// Whether the Esc key is pressed in one of the host's windows. They are painted meanwhile, since a
// running script keeps them from their messages.
bool PersonCancels();

}  // namespace framemaker
