// The handlers of the statements that work on FrameMaker, files, dialogs and variables. Each takes
// the run and its statement and answers a status.
#pragma once

#include "engine/run/executor.h"

// Hands them to the executor.
void RegisterHostStatements();

int32_t ExecSetCommand(THRSTR* run, ZymCommand* command);
int32_t ExecLocalVarCommand(THRSTR* run, ZymCommand* command);
int32_t ExecGlobalVarCommand(THRSTR* run, ZymCommand* command);
int32_t ExecNewCommand(THRSTR* run, ZymCommand* command);
int32_t ExecReturnCommand(THRSTR* run, ZymCommand* command);
int32_t ExecWriteCommand(THRSTR* run, ZymCommand* command);
int32_t ExecDisplayCommand(THRSTR* run, ZymCommand* command);
int32_t ExecReadCommand(THRSTR* run, ZymCommand* command);
int32_t ExecOpenCommand(THRSTR* run, ZymCommand* command);
int32_t ExecCloseCommand(THRSTR* run, ZymCommand* command);
int32_t ExecSaveCommand(THRSTR* run, ZymCommand* command);
int32_t ExecQuitCommand(THRSTR* run, ZymCommand* command);
int32_t ExecFindCommand(THRSTR* run, ZymCommand* command);
int32_t ExecGetCommand(THRSTR* run, ZymCommand* command);
int32_t ExecImportCommand(THRSTR* run, ZymCommand* command);
int32_t ExecExportCommand(THRSTR* run, ZymCommand* command);
int32_t ExecDialogBoxCommand(THRSTR* run, ZymCommand* command);
int32_t ExecDeleteCommand(THRSTR* run, ZymCommand* command);
int32_t ExecInstallCommand(THRSTR* run, ZymCommand* command);
int32_t ExecUninstallCommand(THRSTR* run, ZymCommand* command);
int32_t ExecAddCommand(THRSTR* run, ZymCommand* command);
int32_t ExecRemoveCommand(THRSTR* run, ZymCommand* command);
int32_t ExecReplaceCommand(THRSTR* run, ZymCommand* command);
int32_t ExecSortCommand(THRSTR* run, ZymCommand* command);
int32_t ExecClipboardCommand(THRSTR* run, ZymCommand* command);
int32_t ExecPopClipboardCommand(THRSTR* run, ZymCommand* command);
int32_t ExecPushClipboardCommand(THRSTR* run, ZymCommand* command);
int32_t ExecPrintCommand(THRSTR* run, ZymCommand* command);
int32_t ExecUpdateCommand(THRSTR* run, ZymCommand* command);
int32_t ExecGenerateCommand(THRSTR* run, ZymCommand* command);
int32_t ExecApplyCommand(THRSTR* run, ZymCommand* command);
int32_t ExecExecuteCommand(THRSTR* run, ZymCommand* command);
int32_t ExecSelectCommand(THRSTR* run, ZymCommand* command);
int32_t ExecStraddleCommand(THRSTR* run, ZymCommand* command);
int32_t ExecElementCommand(THRSTR* run, ZymCommand* command);
int32_t ExecCallClientCommand(THRSTR* run, ZymCommand* command);
int32_t ExecDocCompareCommand(THRSTR* run, ZymCommand* command);

// Texts of more than 250 bytes go to the host's console in pieces.
void PrintLongConsoleText(const char* text);
