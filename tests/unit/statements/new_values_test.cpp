#include "base/text_settings.h"
#include "tests/unit/statements/shortage.h"
#include "values/conversions.h"

namespace {

class NewValues : public StatementsWithObjects {
  protected:
    // The type of the variable v and its text, on one line.
    static std::string Made(ScriptRun& script) {
        const Value value = script.Get("v");
        if (value.IsNull()) return "nothing";
        return OnOneLine(std::to_string(value.Type()) + " " + TextOfValue(&script.run, value));
    }
    // What the alerts complain about.
    static std::string Reports() {
        constexpr std::string_view begin = "[Dorvish: ";
        const std::string& shown = RecordingHost::shown;
        std::string reports;
        for (size_t at = 0; (at = shown.find(begin, at)) != std::string::npos;) {
            at += begin.size();
            reports += reports.empty() ? "" : "|";
            reports += shown.substr(at, shown.find(" on command", at) - at);
        }
        return reports;
    }
};

constexpr std::pair<const char*, const char*> Values[] = {
    {"New Integer NewVar(v) Value(3) Value('7')", "1 7"},
    {"New Integer NewVar(v) CharValue('A')", "1 65"},
    {"New Metric NewVar(v) IntValue(3)", "2 3.000000pts"},
    {"New Real NewVar(v) 2.5", "100 2.500000"},
    {"New String NewVar(v) IntValue(66)", "3 B"},
    {"New String NewVar(v)", "3 "},
    {"New StringList NewVar(v) Value('a') IntValue(98) CharValue('cd')",
     "6 STRINGLIST Count(3)|a|b|cd"},
    {"New IntList NewVar(v) Value(1) CharValue('A') Value(3)", "13 INTLIST Count(3)|1|65|3"},
    {"New UByteList NewVar(v) Value(257)", "14 UBYTELIST Count(1)|1"},
    {"New Tab NewVar(v)", "107 {Offset=1.000000,TypeLeft,Leader=,Decimalchar=.}"},
    {"New Tab NewVar(v) X(2) Leader('.') Leader('-') TabDecimal(',') Type(4)",
     "107 {Offset=2.000000,TypeDecimal,Leader=.,Decimalchar=,}"},
    {"New Point NewVar(v) X(1) Y(2)", "108 {x=1.000000,y=2.000000}"},
    {"New PointList NewVar(v) Y(2) X(1) X(3)",
     "7 POINTLIST Count(2)|{x=1.000000,y=2.000000}|{x=3.000000,y=0.000000}"},
    {"New TabList NewVar(v) Type(3) Tab(1) Leader('.') Tab(2)",
     "8 TABLIST Count(2)|{Offset=1.000000,TypeRight,Leader=.,Decimalchar=.}"
     "|{Offset=2.000000,TypeLeft,Leader=,Decimalchar=.}"},
    {"New PropertyList NewVar(v) SpaceAbove(6) KeepWithNext",
     "102 PROPERTYLIST Count(2)|PROPERTY SpaceAbove(6.000000pts)|PROPERTY KeepWithNext(0)"},
    {"New LibVar NewVar(v) Path('c:/lib')", "131 Library {c:/lib}"},
    {"New ScriptVar NewVar(v) File('a.dvq')", "130 Script File{a.dvq}"},
    {"New ScriptVar NewVar(v) ScriptText('Sub A; EndSub;')", "130 Script {Memory}"},
    {"New SubVar NewVar(v) SubName('A')", "132 Sub {(test).A} "},
    {"New SubVar NewVar(v) SubName('A') File('b.dvq')", "132 Sub {(b.dvq).A} "},
    {"New Attribute NewVar(v) Value('1') AttrName('Id') AllowSpecial(1)",
     "115 ATTR Id=1 flags=0 Allow=1"},
    {"New AttributeList NewVar(v) AttrName('A') Value('1') AttrName('B') Value('2')",
     "18 ATTRLIST Count(2)|ATTR A=1 flags=0 Allow=0|ATTR B=2 flags=0 Allow=0"},
    {"New AttributeEx NewVar(v) AttrName('A') Value('1') OrigValue('2') OFlag(2)",
     "122 ATTREX A=1 flags=0 Allow=0 Overridden=ConrefDuct|  Orig Values=2"},
    {"New AttributeDef NewVar(v) AttrDefName('A') Flag(1) Flag(4) Required(3) Choice('x')",
     "116 ATTRDef A Type=0 flags=5 Required|  Choices-x|  Default Values(0)"},
    {"New DataRecord NewVar(v) Size(3) Bold", "134 DataRecord Count(2)|Size(3)|Bold(1)"},
    {"New DataList NewVar(v) Value(1) 'b' Other(3)", "135 DataList Count(3)|1|b|3"},
    {"New EStructure NewVar(v) A(4)", "112 EStructure"},
};

TEST_F(NewValues, AreMadeFromOptions) {
    for (auto [text, made] : Values) {
        ScriptRun script(std::string(text) + ";");
        EXPECT_EQ(Made(script), made) << text;
        EXPECT_EQ(host.shown, "") << text;
        host.shown.clear();
    }
}

// Alone and in a list a character has the same code.
TEST_F(NewValues, ReadCharactersInTheEnginesEncoding) {
    const Scoped utf8(textSettings.EncodingMode, EncodingModes::Utf8);
    for (auto [text, made] : {
             std::pair{"New String NewVar(v) IntValue(233)", "3 \xC3\xA9"},
             {"New StringList NewVar(v) IntValue(233)", "6 STRINGLIST Count(1)|\xC3\xA9"},
             {"New Integer NewVar(v) CharValue('\xC3\xA9')", "1 233"},
             {"New IntList NewVar(v) CharValue('\xC3\xA9')", "13 INTLIST Count(1)|233"},
         }) {
        ScriptRun script(std::string(text) + ";");
        EXPECT_EQ(Made(script), made) << text;
    }
}

TEST_F(NewValues, PlacesInDocuments) {
    constexpr char ids[] =
        "New Object NewVar(vDoc) IntValue(67108865) DocObject(0);"
        "New Object NewVar(p) IntValue(5) DocObject(vDoc);"
        "New Object NewVar(c) IntValue(6) DocObject(vDoc);"
        "New Object NewVar(other) IntValue(7);";
    const std::pair<const char*, const char*> cases[] = {
        {"New TextLoc NewVar(v) Object(p) Offset(3)", "9 TEXTLOC {4000001,{5,3}}"},
        {"New TextRange NewVar(v) Object(p) Offset(0) Offset(5)",
         "10 TEXTRANGE {4000001 {5,0} {5,5}}"},
        {"New TextRange NewVar(v) Object(p) Object(c) Offset(5)",
         "10 TEXTRANGE {4000001 {5,0} {6,5}}"},
        {"New ElementLoc NewVar(v) Parent(p) Child(c) Offset(1)",
         "113 ELEMENTLOC {4000001,{5,6,1}}"},
        {"New ElementRange NewVar(v) Parent(p) Child(c) Child(p)",
         "19 ELEMENTRANGE {4000001 {5,6,0} {0,5,0}}"},
        {"New ElementRange NewVar(v) Parent(p) Offset(1) Offset(2)",
         "19 ELEMENTRANGE {4000001 {5,0,1} {0,0,2}}"},
    };
    for (auto [text, made] : cases) {
        ScriptRun script(std::string(ids) + text + ";");
        EXPECT_EQ(Made(script), made) << text;
        EXPECT_EQ(host.shown, "") << text;
        host.shown.clear();
    }
}

TEST_F(NewValues, ReportWhatIsWrong) {
    const std::pair<const char*, const char*> cases[] = {
        {"New Integer NewVar(v) Valeu(3)",
         "Invalid Option(Valeu) Value(3)|Missing Parm (Data Name)"},
        {"New Integer Value(3)", "Missing Parm (Data Name)"},
        {"New ScriptVar File('a')", "Missing Parm (Script Value)"},
        {"New ScriptVar NewVar(v)", "Missing Parm (File Name)"},
        {"New LibVar NewVar(v)", "Missing Parm (Path Name)"},
        {"New SubVar NewVar(v)", "Missing Parm (Sub Name)"},
        {"New TextLoc NewVar(v) Offset(3)", "Run Error (Missing Object) (Object Missing)"},
        {"New TextRange NewVar(v) Offset(3)", "Missing Parm (Object)"},
        {"New ElementRange NewVar(v) Offset(3)", "Missing Parm (Object)"},
        {"New PropertyList NewVar(v) NoSuchProperty(3)", "Run Error (Invalid Property)"},
        {"New Attribute NewVar(v)", "Missing Parm (Missing Name )"},
        {"New Attribute NewVar(v) AttrName('A') AttrName('B')", "Missing Parm (Duplicate Names)"},
        {"New DataRecord A(1)", "Run Error (Missing Subroutine)"},
        {"New DataRecord NewVar(v) A(1 + )", "Run Error (Missing Subroutine)"},
        {"New DataList NewVar(v) (1 + )", "Run Error (Missing Subroutine)"},
        // Behind a forgotten semicolon.
        {"New EVector NewVar(v)\n v.PushBack Value(1)", "Invalid Option(v.PushBack)"},
        {"New EVector NewVar(a); a.PushBack Value(1)\n a.PushBack Value(2)",
         "Invalid Option(a.PushBack)"},
    };
    for (auto [text, report] : cases) {
        ScriptRun script(std::string(text) + ";");
        EXPECT_EQ(Made(script), "nothing") << text;
        EXPECT_EQ(Reports(), report) << text;
        host.shown.clear();
    }
}

// The statement fails then, or makes the whole value; nothing is lost.
TEST_F(NewValues, BearEveryShortageOfMemory) {
    // Answers whether there is such an allocation.
    const auto runWithout = [](int64_t allocation, const char* text, const char* made) {
        ScriptRun script("", nullptr);
        const StarvedStatement statement(script, text, allocation);
        const std::string result = Made(script);
        const bool isUntouched = result == "nothing" || result == "1 0";
        EXPECT_TRUE(result == made || (statement.WasStarved() && isUntouched))
            << result << ", failed at\n"
            << statement.Where();
        return statement.WasStarved();
    };
    for (const auto& [text, made] : Values)
        ForEachAllocation(text,
                          [&](int64_t allocation) { return runWithout(allocation, text, made); });
}

}  // namespace
