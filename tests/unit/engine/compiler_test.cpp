#include "engine/language/compiler.h"

#include <gtest/gtest.h>

#include "tests/unit/engine/script_fixture.h"

namespace {

std::string ErrorsOf(const CompiledText& compiled) {
    std::string text;
    for (const ZymErrorListItem& error : Items<ZymErrorListItem>(compiled.errors)) {
        EStrBuf line;
        error.FormatWithPosition(line, true);
        text += line.String() + "\n";
    }
    return text;
}

TEST(Compiler, BuildsProceduresAndStatements) {
    struct {
        const char* source;
        const char* listing;
    } cases[] = {
        {"Set a = a + 1 b=2; Set x;\nSet y",
         "Sub $MAIN  // with 4 statements\n"
         "(1,1)   SET   a = a+1\n"
         "(1,15)   SET   b = 2\n"
         "(1,20)   SET   x = 0\n"
         "(2,1)   SET   y = 0\n"
         "EndSub\n"},
        {"Open Document File(vPath)\n NewVar(vDoc); MyProc Parm(3); Fn{1, 'a'}; DoIt\n;",
         "Sub $MAIN  // with 4 statements\n"
         "(1,1)   Open\n"
         "               Document \n"
         "               File(vPath) \n"
         "               NewVar(vDoc) \n"
         "(2,16)   RUN MyProc  Parm(3) \n"
         "(2,32)   CALLFUNC\n"
         "               Fn{1,'a'} \n"
         "(2,44)   RUN DoIt \n"
         "EndSub\n"},
        {"If a b=1; ElseIf (c=2) and d e=3; Else f=4; EndIf g=5",
         "Sub $MAIN  // with 2 statements\n"
         "(1,1)   IF a\n"
         "(1,6)      SET   b = 1\n"
         "        Else\n"
         "(1,11)      ELSEIF (c=2)&d\n"
         "(1,30)         SET   e = 3\n"
         "           Else\n"
         "(1,40)         SET   f = 4\n"
         "(1,45)      EndIf\n"
         "        EndIf\n"
         "(1,51)   SET   g = 5\n"
         "EndSub\n"},
        // An End closes the block; an EndSub the procedure, whatever is open.
        {"a=1; Sub S If x End Loop Forever; EndSub If b c=2; End Event E End",
         "Sub $MAIN  // with 2 statements\n"
         "(1,1)   SET   a = 1\n"
         "(1,42)   IF b\n"
         "(1,47)      SET   c = 2\n"
         "(1,52)   EndIf\n"
         "EndSub\n\n"
         "Sub S  // with 2 statements\n"
         "(1,12)   IF x\n"
         "(1,17)   EndIf\n"
         "(1,21)   LOOP Forever \n"
         "        EndLoop\n"
         "EndSub\n\n"
         "Event E  // with 0 statements\n"
         "EndEvent\n"},
        // Three keywords name options as well, directly before the bracket.
        {"New TextRange Begin(a) End(b); Apply X Remove(1) Select (c)",
         "Sub $MAIN  // with 3 statements\n"
         "(1,1)   New\n"
         "               TextRange \n"
         "               Begin(a) \n"
         "               End(b) \n"
         "(1,32)   Apply\n"
         "               X \n"
         "               Remove(1) \n"
         "(1,50)   Select\n"
         "               (c) \n"
         "EndSub\n"},
        {"Write vA, vB 'a', 'b' v[1].Begin (x) .5; x = 'open\ny = 9 / / 3",
         "Sub $MAIN  // with 3 statements\n"
         "(1,1)   Write\n"
         "               vA \n"
         "               vB \n"
         "               'a' \n"
         "               'b' \n"
         "               v[1].Begin(x).5 \n"
         "(1,42)   SET   x = 'open'\n"
         "(2,1)   SET   y = 9/ /3\n"
         "EndSub\n"},
    };
    for (const auto& c : cases) {
        CompiledText compiled(c.source);
        EXPECT_EQ(compiled.status, 0) << c.source;
        EXPECT_EQ(ErrorsOf(compiled), "") << c.source;
        EXPECT_EQ(Listing(compiled.script), c.listing) << c.source;
    }
}

TEST(Compiler, KeepsTheDefaultsOfParameters) {
    CompiledText compiled("Function F a, BYREF b, c = 5 + 1, d('x,y'); EndFunc");
    std::string parameters;
    for (const ZymCommandOption& option : compiled.script.FindProc("f")->parameters) {
        parameters += option.name + "=" + option.value + " ";
    }
    EXPECT_EQ(parameters, "PARM$$EXPR=a PARM$$EXPR=BYREF PARM$$EXPR=b c=5+1 d='x,y' ");
}

TEST(Compiler, PlacesDebuggerStatements) {
    CompiledText compiled("Loop Forever; If x EndIf EndLoop Sub S End a=1", IncludeTexts(), true);
    EXPECT_EQ(Listing(compiled.script),
              "Sub $MAIN  // with 5 statements\n"
              "(1,1)   Debug  Type-BeforeCommand  SourceFile-test\n"
              "(1,1)   LOOP Forever \n"
              "(1,15)      Debug  Type-BeforeCommand  SourceFile-test\n"
              "(1,15)      IF x\n"
              "(1,20)         Debug  Type-EndOfIf  SourceFile-test\n"
              "(1,20)      EndIf\n"
              "(1,26)      Debug  Type-EndOfLoop  SourceFile-test\n"
              "(1,26)   EndLoop\n"
              "(1,44)   Debug  Type-BeforeCommand  SourceFile-test\n"
              "(1,44)   SET   a = 1\n"
              "(1,47)   Debug  Type-EndOfScript  SourceFile-test\n"
              "EndSub\n\n"
              "Sub S  // with 1 statements\n"
              "(1,40)   Debug  Type-EndOfSub  SourceFile-test\n"
              "EndSub\n");
    const ZymCommand* marker = compiled.script.FindProc("$main")->commands.First();
    EXPECT_EQ(static_cast<const ZymLoopCommand*>(marker->next)->debugCommand, marker);

    CompiledText included("<#INCLUDE 'sub'>;", IncludeTexts(Texts{{"sub", "Sub S Write 'x' End"}}),
                          true);
    EXPECT_EQ(Listing(included.script),
              "Sub S  // with 3 statements\n"
              "(1,7)   Debug  Type-BeforeCommand  SourceFile-sub\n"
              "(1,7)   Write\n"
              "               'x' \n"
              "(1,17)   Debug  Type-EndOfSub  SourceFile-sub\n"
              "EndSub\n");
}

TEST(Compiler, ReportsErrorsWithTheirPlace) {
    std::string deep;
    for (int depth = 0; depth < 51; ++depth) deep += "If x ";
    struct {
        std::string source;
        int32_t code;
        const char* message;
    } cases[] = {
        {"x = f(a]", -2, "Mismatched bracket in expression-Matched to ( (Line(1) Col(8)"},
        {"x = a}", -2,
         "Right brace without corresponding left brace in expression (Line(1) Col(6)"},
        {"\n  EndIf", -3, "Block command-EndIf, Outside of a Procedure (Line(2) Col(3)"},
        {"Sub S EndIf", -3, "Block command-EndIf, Outside of a block (Line(1) Col(7)"},
        {"If x Else Else", -3, "Two ELSE blocks in a row (Line(1) Col(11)"},
        {"Loop Forever; EndIf", -3, "Expecting ENDLOOP, found EndIf (Line(1) Col(15)"},
        {"If x EndLoop", -3, "Expecting ENDIF, ELSE or ELSEIF, found EndLoop (Line(1) Col(6)"},
        {"Sub 'a'", -5, "Expecting a Sub name, found 'a' (Line(1) Col(5)"},
        {"Sub S End Sub Sub T", -5, "Expecting a Sub name, found Sub (Line(1) Col(15)"},
        {"Sub S\n T 'a';", -2, "Expecting a parameter, found 'a' (Line(2) Col(4)"},
        {"a=1; ) b=2", -1, "Expecting a Command name, found ) (Line(1) Col(6)"},
        {deep, -99, "Error Creating nested block- Limit of 50 reached (Line(1) Col(251)"},
    };
    for (const auto& c : cases) {
        CompiledText compiled(c.source);
        EXPECT_EQ(ErrorsOf(compiled), std::string(c.message) + " in File(test))\n");
        EXPECT_EQ(compiled.errors.lastCode, c.code) << c.source;
        EXPECT_EQ(compiled.script.errorCode, -2205);
    }
}

// A statement that would be lost as a part of the one before it.
TEST(Compiler, MissesSemicolons) {
    struct {
        const char* source;
        const char* lost;  // with its place; null when nothing is
    } cases[] = {
        // Heads of procedures: one parameter a line, with defaults.
        {"Function F a\n b = 5\n c('x')\n d = f{g};", nullptr},
        {"Function F w h\n a = w * h;", "a@(Line(2) Col(2)"},
        {"Function F w\n a = w.Size;", "a@(Line(2) Col(2)"},
        {"Function F w\n w = 5;", "w@(Line(2) Col(2)"},
        {"Function F\n Result = 5;", "Result@(Line(2) Col(2)"},
        {"Function F\n a = 5;", nullptr},
        {"Function F\n a = a + 1;", "a@(Line(2) Col(2)"},
        {"Function F\n a = 5,\n b = 6;", nullptr},
        {"Function F w\n a = a + 1;", "a@(Line(2) Col(2)"},
        {"Function F w\n a[1] = 5;", "a@(Line(2) Col(2)"},
        {"Sub S w\n a = 5;", "a@(Line(2) Col(2)"},
        {"Sub S w\n s.Trim{w};", "s.Trim@(Line(2) Col(2)"},
        {"Sub T\n S\n End Sub S; End", "S@(Line(2) Col(2)"},
        // Assignments.
        {"f{1}\n a = 2;", "a@(Line(2) Col(2)"},
        {"Loop While(a)\n a = 0;", "a@(Line(2) Col(2)"},
        {"Write a,\n b = 2, c\n <= 3\n d == 4\n e <= 5\n (f = 6)\n s.a[1].b = 7;",
         "s.a[1].b@(Line(7) Col(2)"},
        // Calls, but not the words of a statement.
        {"Sub S; End\n Local a\n S;", "S@(Line(3) Col(2)"},
        {"Sub S EndSub\n T S, a(1)\n S a(2);", "S@(Line(3) Col(2)"},
        {"MsgBox 'a'\n f.Show{};", "f.Show{}@(Line(2) Col(2)"},
        {"MsgBox Mode(a)\n f{a}\n 'a';", nullptr},
        {"Sub S End Write a\n S;", "S@(Line(2) Col(2)"},
        {"Sub S End New Doc NewVar(a)\n S;", "S@(Line(2) Col(2)"},
        {"Sub Landscape End New Doc NewVar(a)\n Landscape;", nullptr},
        {"Sub S End New DataList NewVar(a),\n S;", nullptr},
        // What is never reached can't be lost. But Return goes on in a Sub.
        {"Function F; Return a\n b = 5; LoopNext\n b = 5; LeaveScript\n b = 5;", nullptr},
        {"Function F; Return\n b = 5;", "b@(Line(2) Col(2)"},
        {"Sub S Return a\n b = 5;", "b@(Line(2) Col(2)"},
        {"Sub S Return a\n f{b};", "f{b}@(Line(2) Col(2)"},
        {"Sub S Return\n T; End Sub T", "T@(Line(2) Col(2)"},
    };
    for (const auto& c : cases) {
        std::string message;
        if (const std::string lost = c.lost ? c.lost : ""; !lost.empty()) {
            const size_t place = lost.find('@');
            message = "Expecting ; before " + lost.substr(0, place) +
                      ", or a comma if it goes on with the statement " + lost.substr(place + 1) +
                      " in File(test))\n";
        }
        EXPECT_EQ(ErrorsOf(CompiledText(c.source)), message) << c.source;
    }
}

TEST(Compiler, FollowsIncludeFiles) {
    IncludeTexts files(Texts{{"a",
                              "\xEF\xBB\xBF"
                              "a = 1 +"},
                             {"b", "b = 2 <#INCLUDE 'a'> 3 // the end"},
                             {"loop", "<#include 'loop'>"},
                             {"open", "'"}});
    CompiledText compiled("x = 0 <#INCLUDE 'b'> c=4", files);
    EXPECT_EQ(ErrorsOf(compiled), "");
    EXPECT_EQ(Listing(compiled.script),
              "Sub $MAIN  // with 4 statements\n"
              "(1,1)   SET   x = 0\n"
              "(1,1)   SET   b = 2\n"
              "(1,1)   SET   a = 1+3\n"
              "(1,22)   SET   c = 4\n"
              "EndSub\n");

    struct {
        const char* source;
        const char* message;
    } errors[] = {
        {"<#INCLUDE 'loop'>",
         "Circular Include File Reference - loop (Line(1) Col(11) in File(loop))\n"},
        {"<#INCLUDE 'c'>", "Include File - c -- Not Found (Line(1) Col(11) in File(test))\n"},
        {"<#INCLUDE a>",
         "Expecting a string with an enclosed file name, found - a (Line(1) Col(11) in "
         "File(test))\n"},
        {"<#INCLUDE 'a' ; x = 1",
         "Expecting an ending bracket(>), found ; (Line(1) Col(15) in File(test))\n"},
        {"<#DEFINE 'a'>", "Invalid Compiler Directive - DEFINE (Line(1) Col(3) in File(test))\n"},
        {"<# 'a'>",
         "Expecting a Compiler Directive name, found - 'a' (Line(1) Col(4) in File(test))\n"},
    };
    for (const auto& c : errors) EXPECT_EQ(ErrorsOf(CompiledText(c.source, files)), c.message);
}

}  // namespace
