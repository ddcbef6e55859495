#include <gtest/gtest.h>

#include "editor/catalogue/caret_command.h"
#include "tests/unit/support/test_folder.h"

namespace {

std::string Joined(const std::vector<std::string>& lines) {
    std::string text;
    for (const std::string& line : lines) text += line + "|";
    return text;
}

TEST(TokenStream, TellsWhereTokensStand) {
    GenMemBufInputTextStream text("a<#b c>d\t'x\r\n/*\n*/x==//\n");
    GenTokenInputStream stream(text);
    stream.KeepQuotes();
    std::string tokens;
    for (EditorToken token; token.kind != EditorToken::Eos;) {
        token = stream.NextToken();
        const TokenSpan& span = token.span;
        tokens += std::string(EditorToken::KindName(token.kind)) + "[" + token.text + "]" +
                  std::to_string(span.startLine) + "," + std::to_string(span.startColumn) + "-" +
                  std::to_string(span.endLine) + "," + std::to_string(span.endColumn) + " ";
    }
    EXPECT_EQ(tokens,
              "Character[a]0,0-0,1 Directive[b c>]0,1-0,7 Character[d]0,7-0,8 "
              "White Space[]0,8-0,9 String['x']0,9-0,12 Eol[]0,11-0,12 Block Comment[]1,0-2,2 "
              "Character[x]2,2-2,3 Delimiter[=]2,3-2,4 Delimiter[=]2,4-2,5 "
              "Line Comment[]2,5-2,8 Eos[]3,0-3,1 ");
}

class TextStreams : public TestFolder {
  protected:
    static std::string Tokens(GenTokenInputStream& stream) {
        std::string tokens;
        for (EditorToken token; token.kind != EditorToken::Eos;) {
            token = stream.NextToken();
            tokens += token.text + "|";
        }
        return tokens;
    }
};

TEST_F(TextStreams, ReadMemoryAndFilesAlike) {
    const std::string script = "Set x = 'a b';\r\nWrite [x]\n\x01\x02\x03\x04";
    Store("a.dvq", script);
    GenMemBufInputTextStream memory(script);
    GenFileInputTextStream file(Path("a.dvq"), 5);
    for (GenInputTextStream* text :
         {static_cast<GenInputTextStream*>(&memory), static_cast<GenInputTextStream*>(&file)}) {
        GenTokenInputStream stream(*text);
        const std::string tokens = Tokens(stream);
        EXPECT_TRUE(tokens.starts_with("Set||x||=||a b|;||Write||[x]|")) << tokens;
        stream.Restart();
        stream.SetQuotes("");
        stream.SetDelimiters("[]");
        EXPECT_TRUE(Tokens(stream).starts_with("Set||x||=||'a||b';||Write||[|x|]|"));

        text->Rewind();
        EXPECT_EQ(text->ReadLine(), "Set x = 'a b';");
        text->Skip(6);
        EXPECT_EQ(text->Read(3), "[x]");
        EXPECT_EQ(text->ReadLine(), "");
        EXPECT_EQ(text->ReadInt32(), 0x04030201);
        EXPECT_TRUE(text->AtEnd());
        EXPECT_EQ(text->GetChar(), 0);
        text->Seek(16);
        EXPECT_EQ(text->PeekChar(), 'W');
        EXPECT_EQ(text->ReadString(), script.substr(16));
    }
    EXPECT_TRUE(GenFileInputTextStream(Path("none")).AtEnd());
}

TEST(CaretCommand, IsTheStatementAtTheCaret) {
    struct Case {
        const char* text;
        size_t caret;
        CaretStatus status;
        const char* statement;
    };
    for (const Case& each : std::initializer_list<Case>{
             {"Set x = 1\nSet y = 2;", 4, CaretStatus::InStatement, "Set x = 1\n"},
             {"Set x = 1\nSet y = 2;", 10, CaretStatus::InStatement, "Set y = 2;"},
             {"x = 5;\n\n\ny;", 8, CaretStatus::AfterStatement, "x = 5;"},
             {"a EndIf b;", 3, CaretStatus::InStatement, "EndIf"},
             {"a EndIf b;", 1, CaretStatus::InStatement, "a "},
             {"  /* c */ x;", 1, CaretStatus::AfterStatement, ""},
             {"x = 5", 5, CaretStatus::InStatement, "x = 5"},
             {"x = 5;", 6, CaretStatus::AfterStatement, "x = 5;"},
             {"", 0, CaretStatus::Undecided, ""}}) {
        std::string_view text = each.text, before = text.substr(0, each.caret);
        int32_t line = std::count(before.begin(), before.end(), '\n');
        int32_t column = each.caret - (before.rfind('\n') + 1);
        CaretPlace place = FindCaretStatement(text, line, column);
        EXPECT_EQ(place.status, each.status) << text << each.caret;
        EXPECT_EQ(TextOfSpan(text, place.statement), each.statement) << text << each.caret;
    }
}

TEST(CaretCommand, HasOptions) {
    struct Case {
        const char *statement, *lines;
    };
    for (const Case& each : std::initializer_list<Case>{
             {"EndIf", "EndIf 17"},
             {"x = 5;", "SET 5 =x =5"},
             {"Set x;", "Set 5 =x =0"},
             {"Set a(1 + 2).b = 'c' + d;", "Set 5 =a(1+2).b ='c'+d"},
             {"New Var(a) NoWait;", "New 12 Var=a =NoWait"},
             {"If a > (b + 1)", "If 16 =a>(b+1)"},
             {"MsgBox 'a' + b Mode(YesNo, (1)) c-1;", "MsgBox 4 ='a'+b Mode=YesNo,(1) =c-1"},
             {"Display x) (", "Display 6 =x =("}}) {
        CaretCommand command = ParseStatement(each.statement);
        std::string lines = command.name + " " + std::to_string(command.code);
        for (const CaretCommandOption& option : command.options) {
            lines += " " + option.name + "=" + option.value;
        }
        EXPECT_EQ(lines, each.lines);
    }
    std::string_view text = "a;\nEndIf";
    EXPECT_EQ(Joined(DescribeCaret(text, FindCaretStatement(text, 1, 0))),
              "Character|Cursor is IN the command|Command-EndIf Code(17)|   Option Count(0)|"
              "Token Start(1, 0) End(1, 5)|Token String Len-5|EndIf|");
    EXPECT_EQ(
        Joined(DescribeCaret("", {})),
        "Unknown|Cursor is BEFORE any command|Token Start(-1, -1) End(-1, -1)|Get Text Error|");
}

}  // namespace
