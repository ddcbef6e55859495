// Questions as real dialogs, for a person at the display.
#pragma once

#include "standin/framemaker/answers.h"

namespace framemaker {

Answer AskPerson(const Question& question);

}  // namespace framemaker
