// What the engine offers to values (values/engine_services.h). Called once, at the start.
#pragma once

void OfferEngineServices();
