// Open, New, Close, Save, Import and Export choose a form by their first word, which the forms get
// as `word`. It is null when the statement has none.
#pragma once

#include "engine/run/executor.h"

enum class FileObject {
    None,
    Document,  // or a book
    TextFile,
    File,
    Formats,
    ElementDefs,
    Object,
    AllBookComponents,
    BookComponent
};
FileObject FileObjectOf(const ZymCommand* command);

// `isNew`: for New Document and New TextFile.
int32_t ExecOpenCommand(THRSTR* run, ZymCommand* command, bool isNew);
int32_t OpenTextFileChannel(THRSTR* run, ZymCommand* command, bool isNew,
                            const ZymCommandOption* word);
int32_t OpenAllBookComponents(THRSTR* run, ZymCommand* command, const ZymCommandOption* word);
int32_t OpenBookComponent(THRSTR* run, ZymCommand* command, const ZymCommandOption* word);
