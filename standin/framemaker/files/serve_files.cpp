/*
 * Fills the host's call table with the file calls by handing it to eight families.
 */
#include "standin/framemaker/files/files.h"

namespace framemaker {

void ServeFiles(HostCallTable& calls) {
    ServeComparing(calls);
    ServeFormats(calls);
    ServeImporting(calls);
    ServeNewXml(calls);
    ServeOpening(calls);
    ServePrinting(calls);
    ServeSaving(calls);
    ServeUpdating(calls);
}

}  // namespace framemaker
