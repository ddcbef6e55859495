// What the examine window shows: the variables of a paused run and the values of watched
// expressions, level by level. Every value comes from an expression that the run evaluates, so the
// window shows what a statement would see at that point.
#pragma once

#include <string>
#include <vector>

struct THRSTR;

enum class ExamineItemKind {
    WatchGroup = 2,
    DataSpace = 3,
    GlobalVariables = 4,
    ScriptVariables = 5,
    LocalVariables = 6,
    Parameters = 7,
    Message = 9,
    Character = 11,
    Expression = 12,
    Watch = 13,
};

struct ExamineItem {
    ExamineItemKind kind;
    std::string label;
    std::string expression;  // of a character, the character
    // The list of variables that it comes from: a name may stand for another variable where the run
    // is at the moment.
    ExamineItemKind list = ExamineItemKind::LocalVariables;
};

struct ExamineView {
    std::string text;
    bool hasChildren;
};
ExamineView ViewExamineItem(THRSTR* run, const ExamineItem& item);
// Of a long text or list, the first ones and how many are left.
std::vector<ExamineItem> ChildrenOfExamineItem(THRSTR* run, const ExamineItem& item);
