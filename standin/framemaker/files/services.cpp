#include "standin/framemaker/files/files.h"

namespace framemaker {

void ServeFiles(HostCallTable& calls) {
    ServeOpening(calls);
    ServeSaving(calls);
}

}  // namespace framemaker
