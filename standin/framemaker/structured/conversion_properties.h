// What attributes of the source say of tables, graphics and references, as properties that clients
// can read and change before the host makes the object.
#pragma once

#include "standin/framemaker/structured/conversion.h"

namespace framemaker {

void SetPropertiesFromAttributes(ConversionObject& object);
// Whichever of the two a client has changed last counts.
void SetPropertyAndAttribute(ConversionObject& object, int32_t property, const std::string& value);

}  // namespace framemaker
