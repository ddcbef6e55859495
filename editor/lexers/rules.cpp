// What tells the two languages apart.
#include "editor/lexers/host_names.h"
#include "editor/lexers/lexer.h"

namespace {

using namespace NameCategory;

// The order decides for names of several categories. A name that is a property, an option and a
// type gets 8 here, because the Option row comes before the other two.
constexpr CategoryStyle ScriptStyles[] = {
    {Statement, ScriptStyle::Keyword},
    {Option, 8},
    {NewVariable, 9},
    {SystemVariable, 21},
    {FileParameter, 16},
    {Command, 17},
    {ObjectType | ValueType | TypeName | ObjectClass, 18},
    {Notification, 19},
    {TextItem | CharacterProperty, 20},
    {Property | Member, 14},
    {Constant | FurtherConstant, 15},
};
// FoldKeyword lowers words before it compares them under these rules, so the entries must be in
// lower case. It keeps a count and no pairs: one of the ends closes whichever block is innermost.
constexpr std::string_view ScriptBegins[] = {"if", "loop", "sub", "event", "func", "function"};
constexpr std::string_view ScriptEnds[] = {"endif",    "endloop", "endsub",
                                           "endevent", "endfunc", "endfunction"};

// Scripts of the virtual machine know FrameMaker's names, but none of the statements.
constexpr CategoryStyle VirtualMachineStyles[] = {
    {Property, 14},
    {FileParameter, 16},
    {Command, 17},
    {ObjectType, 18},
    {Notification, 19},
    {TextItem | CharacterProperty, 20},
    {Constant | FurtherConstant, 15},
};
constexpr std::string_view VirtualMachineBegins[] = {"if",  "while", "def",   "cdef", "sub",
                                                     "try", "catch", "class", "func", "function"};
constexpr std::string_view VirtualMachineEnds[] = {"end",      "endif",   "endsub",
                                                   "endevent", "endfunc", "endfunction"};

}  // namespace

// None of the keyword lists gives the Keyword style here. Words that fold get it from the
// Statement row of ScriptStyles.
const LexerRules ScriptLexer = {"dvq",        false,        "'",          false,
                                {7, 8, 9, 0}, ScriptStyles, ScriptBegins, ScriptEnds};
// Here it is the other way round: no category row gives Keyword, so block words must stand in the
// first list to fold, and in the case written above.
const LexerRules VirtualMachineLexer = {"ulx",
                                        true,
                                        "\"'",
                                        true,
                                        {ScriptStyle::Keyword, 8, 9, 7},
                                        VirtualMachineStyles,
                                        VirtualMachineBegins,
                                        VirtualMachineEnds};

const LexerRules* FindLexer(std::string_view language) {
    for (const LexerRules* rules : {&ScriptLexer, &VirtualMachineLexer}) {
        if (rules->language == language) return rules;
    }
    return nullptr;
}
