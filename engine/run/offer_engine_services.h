// What the engine offers to the value core (core/engine_services.h). Called once, at the start.
#pragma once

void OfferEngineServices();
