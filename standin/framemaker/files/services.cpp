/*
 * Has five families of file calls enter their functions in the table.
 */
#include "standin/framemaker/files/files.h"

namespace framemaker {

void ServeFiles(HostCallTable& calls) {
    ServeFormats(calls);
    ServeImporting(calls);
    ServeNewXml(calls);
    ServeOpening(calls);
    ServeSaving(calls);
}

}  // namespace framemaker
