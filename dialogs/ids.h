// The numbers by which the editor's code and the library of resources know each other. The library
// may be a translator's, and older than the code: a number stays what it is.
#pragma once

// ---- Dialogs; the others have names ----
#define IDD_EXAMINE 107
#define IDD_CATALOGUE 109
#define IDD_CARET_COMMAND 112
#define IDD_INCREMENTAL_SEARCH 255
#define IDD_FIND 400
#define IDD_REPLACE 401
#define IDD_FIND_ADVANCED 403
#define IDD_REPLACE_ADVANCED 404

// ---- Find, replace, and find in files ----
#define IDC_FIND_TEXT 222
#define IDC_FILE_PATTERNS 223
#define IDC_DIRECTORY 224
#define IDC_REPLACE_TEXT 231
#define IDC_WHOLE_WORD 232
#define IDC_MATCH_CASE 233
#define IDC_UP 234
#define IDC_DOWN 235
#define IDC_REPLACE 236
#define IDC_REPLACE_ALL 237
#define IDC_REPLACE_IN_SELECTION 238
#define IDC_REGULAR_EXPRESSION 239
#define IDC_WRAP_AROUND 240
#define IDC_ESCAPES 241
#define IDC_BROWSE 243
#define IDC_REPLACE_IN_BUFFERS 244
#define IDC_MARK_ALL 245
#define IDC_REPLACEMENTS 248
#define IDC_PARENT_DIRECTORY 249
#define IDC_FIND_IN_STYLE 250
#define IDC_STYLE 251

// ---- Incremental search ----
#define IDC_SEARCH_TEXT 253
#define IDC_SEARCH_NEXT 254

// ---- Go to line ----
#define IDC_LINE 220
#define IDC_CURRENT_LINE 225
#define IDC_LINE_COUNT 226
#define IDC_COLUMN 246
#define IDC_CURRENT_COLUMN 247

// ---- Insert abbreviation ----
#define IDC_ABBREVIATION 244

// ---- Indentation ----
#define IDC_TAB_SIZE 228
#define IDC_INDENT_SIZE 229
#define IDC_USE_TABS 230
#define IDC_CONVERT_INDENTATION 252

// ---- Parameters ----
#define IDC_COMMAND 242
#define IDC_PARAMETER_1 300
#define IDC_PARAMETER_2 301
#define IDC_PARAMETER_3 302
#define IDC_PARAMETER_4 303

// ---- About ----
#define IDC_ABOUT_TEXT 221

// ---- Windows that stay open beside the editor ----
#define IDC_CLOSE_WINDOW 101
#define IDC_CATALOGUE_TREE 102
#define IDC_CATALOGUE_INSERT 103
#define IDC_CATALOGUE_TABS 1010
#define IDC_EXAMINE_TREE 1003
#define IDC_EXAMINE_CLOSE 1004
#define IDC_ADD_WATCH 1005
#define IDC_REMOVE_WATCH 1006
#define IDC_CARET_COMMAND_LIST 1008
#define IDC_CARET_COMMAND_REFRESH 1009

// ---- Pictures of the toolbar ----
#define IDB_CLOSE 100
#define IDB_RUN 101

// ---- Commands that property files can't name; the others stand in command_rows.inc ----
#define IDM_CATALOGUE 417
#define IDM_CARET_COMMAND 418
#define IDM_DEBUG_START 601
#define IDM_DEBUG_STOP 602
#define IDM_DEBUG_STEP_OVER 603
#define IDM_DEBUG_STEP 604
#define IDM_TOGGLE_BREAKPOINT 606
#define IDM_CLEAR_BREAKPOINTS 607
#define IDM_DEBUG_RUN_TO_CURSOR 610
#define IDM_DEBUG_EXAMINE 611
