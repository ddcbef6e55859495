// The operations on files. Each family enters its calls.
#pragma once

#include <optional>
#include <string>

#include "standin/framemaker/call_families.h"
#include "standin/framemaker/objects/object.h"

namespace framemaker {

void ServeComparing(HostCallTable& calls);
void ServeFormats(HostCallTable& calls);
void ServeImporting(HostCallTable& calls);
void ServeNewXml(HostCallTable& calls);
void ServeOpening(HostCallTable& calls);
void ServePrinting(HostCallTable& calls);
void ServeSaving(HostCallTable& calls);
void ServeUpdating(HostCallTable& calls);

// Files of such names are XML, whatever they hold.
bool IsXmlFileName(const std::string& name);
bool IsSgmlFileName(const std::string& name);
bool IsMifFileName(const std::string& name);
// What the document is in its file, and stays when it is saved there again: SaveFmtXml...
void SetSaveFormat(Object& file, int32_t format);
// Of a document, or of all documents of a book. Nothing when one of them can't be opened: its text
// would be missing.
std::optional<std::string> PrintedText(HostId file);

}  // namespace framemaker
