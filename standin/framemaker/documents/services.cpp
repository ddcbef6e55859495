#include "standin/framemaker/services.h"

namespace framemaker {

void ServeDocuments(HostCallTable&) {}

}  // namespace framemaker
