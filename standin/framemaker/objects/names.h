#pragma once

#include "standin/framemaker/objects/properties.h"

namespace framemaker {

// Gives a format or another object of a catalogue the name. DupName when another one has it.
int32_t Rename(const Target& target, const Value& name);

}  // namespace framemaker
