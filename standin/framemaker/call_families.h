// Who answers which calls. Each family enters its functions into the table, under the names and
// with the types of hostkit/call_rows.inc:
//
//     void ServeText(HostCallTable& calls) {
//         calls.AddText = AddText;
//         calls.DeleteText = DeleteText;
//     }
//
// The client gets another table, which writes the journal, grants a test's wishes and then calls
// the function entered here. A call that nobody serves checks its ids and answers 0 or what a test
// has set.
#pragma once

#include "hostkit/calls.h"

namespace framemaker {

void ServeClient(HostCallTable& calls);          // shell/client.cpp
void ServeDialogs(HostCallTable& calls);         // shell/dialogs.cpp
void ServeMenus(HostCallTable& calls);           // shell/menus.cpp
void ServeFunctions(HostCallTable& calls);       // shell/functions.cpp
void ServeProperties(HostCallTable& calls);      // objects/properties.cpp
void ServeCatalogue(HostCallTable& calls);       // objects/catalogue.cpp
void ServeParameterLists(HostCallTable& calls);  // objects/parameter_lists.cpp
void ServeBooks(HostCallTable& calls);           // books/
void ServeBookUpdates(HostCallTable& calls);     // books/book_updates.cpp
void ServeConditions(HostCallTable& calls);      // books/conditions.cpp
void ServeLayout(HostCallTable& calls);          // layout/
void ServeClipboard(HostCallTable& calls);       // clipboard/
void ServeDocuments(HostCallTable& calls);       // documents/
void ServeFiles(HostCallTable& calls);           // files/

// Offered by files/ to the end of the session: 0, or why one stays open.
int32_t CloseAllDocuments(bool dropChanges);

// What was entered, for a family that needs a call of another. Entries can be null.
const HostCallTable& Services();

// The table that the client receives.
const HostCallTable& ClientCalls();

}  // namespace framemaker
