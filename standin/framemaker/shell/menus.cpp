#include "standin/framemaker/services.h"

namespace framemaker {

void ServeMenus(HostCallTable&) {}

}  // namespace framemaker
