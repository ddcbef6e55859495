// Settings that the editor reads once and keeps, since keys and repaints ask for them. They are
// read anew for each file that is shown (editor/shell/settings_pass.cpp); a new one is a field here
// and a row there. Everything else is looked up when it is needed.
#pragma once

#include <cstdint>
#include <string>

inline constexpr char DefaultWordCharacters[] =
    "_abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ";

// "10 If Loop": words that count where the text has this style.
struct StyleWordSet {
    int32_t style = 0;
    std::string words;
};
StyleWordSet ReadStyleAndWords(const std::string& value);

struct EditorOptions {
    // Characters
    std::string wordCharacters = DefaultWordCharacters;
    std::string whitespaceCharacters;
    int32_t codePage = 0;  // of the editor pane; 65001 is UTF-8
    int32_t characterSet = 1;

    // Braces
    int32_t braceStyle = 0;
    bool bracesCheck = false, bracesSloppy = false;

    // Indentation
    bool indentOpening = false, indentClosing = false, indentMaintain = false;
    int32_t statementLookback = 0;
    StyleWordSet statementIndent, statementEnd, blockStart, blockEnd;

    // Preprocessor words
    char preprocessorSymbol = 0;
    std::string preprocessorStart, preprocessorMiddle, preprocessorEnd;  // between blanks

    // Call tips and completion
    bool callTipIgnoreCase = false;
    std::string callTipWordCharacters = DefaultWordCharacters;
    std::string callTipParametersStart = "(", callTipParametersEnd = ")";
    std::string callTipParametersSeparators = ",;", callTipEndDefinition;
    std::string autoCompleteStartCharacters, autoCompleteFillUps;
    bool autoCompleteIgnoreCase = false;

    // Wrapping and margins
    bool wrap = false, wrapOutput = false;
    int32_t wrapStyle = 1;
    bool lineNumbers = false, lineNumbersExpand = false;
    int32_t lineNumbersWidth = 4;  // in digits
    bool margin = false, foldMargin = false;
    int32_t marginWidth = 20, foldMarginWidth = 14;
    bool indentationWhitespaceVisible = true;

    // The window
    bool splitVertical = false;  // the output pane stands beside the editor pane
    bool toolbarVisible = false, tabbarVisible = false, statusbarVisible = false;
    bool tabbarMultiline = false, tabbarHideOne = false;
    bool checkIfAlreadyOpen = false;

    // Tools
    bool clearBeforeExecute = false, timeCommands = false;
    // 0: the output pane doesn't scroll along; 1: it does, and goes back when the tool has ended;
    // 2: it stays at the end.
    int32_t outputScroll = 1;
};
