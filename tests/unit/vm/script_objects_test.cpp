// The objects KyxVM and KyxObject, as scripts of the engine use them.
#include "vm/binding/script_objects.h"
#include <random>

#include "host/symbols/numbers.h"
#include "tests/unit/client/client_fixture.h"
#include "values/collector.h"
#include "vm/binding/connection.h"

namespace {

class ScriptObjects : public Client {
  protected:
    ScriptObjects() {
        _putenv_s("KyxLoc", KYX_FOLDER);
        ProvideVirtualMachine();
    }
    void SetUp() override {
        Start("RunErrorConsole=Yes\n");
        Store("lib.ulx",
              "def add(a, b); return a + b; end\n"
              "def echo(x); return x; end\n"
              "def kind(x); return x.classTree(); end\n"
              "def call(f, a); return f.run(a, 2); end\n"
              "def keep(f); kept = f; end\nkept = null\n"
              "def again(); return kept.run(5); end\n"
              "def copy(pgf); return pgf.makePgf(pgf.text()); end\n"
              "class Box\n def onInit(x); self.x = x; end\n def twice(); return self.x * 2; "
              "end\nend\n"
              "def box(x); return Box(x); end\ndef list(); return [1, 2, 3]; end\n"
              "class Odd\n def toString(); return 5; end\nend\ndef odd(); return Odd(); end\n"
              "class Busy\n def toString(); kept.run(); return 'own'; end\n"
              " def toInteger(); kept.run(); return 1; end\nend\ndef busy(); return Busy(); end\n"
              "def fail(); return nothing; end\ntitle = 'Library'\n");
    }
    // With the library's functions in vM.
    std::string RunWith(const std::string& script) {
        return Run("New KyxVM NewVar(vM);\nvR = vM.RunKyxScript{'" + Path("lib.ulx") + "'};\n" +
                   script);
    }
};

struct Case {
    const char* script;
    const char* output;
};

TEST_F(ScriptObjects, CallFunctionsOfTheOtherLanguage) {
    const Case cases[] = {
        {"Write vM.add{2, 3}; Write vM.add{'a', 'b'}; Write vM.add{1.5, 1};", "5\nab\n2.500000\n"},
        {"Write vM.title; vM.title = 'New'; Write vM.title;", "Library\nNew\n"},
        {"Run vM.add FuncArg1(2) FuncArg2(3) NewVar(vX); Write vX;", "5\n"},
        {"vF = vM.add; Write vF{1, 1};", "2\n"},
        {"Write vM.ObjectName + vM.CreateFmObjects + vM.ErrorCode;", "KyxVM10\n"},
    };
    for (const Case& c : cases) EXPECT_EQ(RunWith(c.script), c.output) << c.script;
}

TEST_F(ScriptObjects, PassValuesBothWays) {
    const Case cases[] = {
        {"Write vM.kind{2}; Write vM.kind{2.5}; Write vM.kind{'x'}; Write vM.kind{2cm};",
         "Integer<Object<\nNumber<Object<\nString<Object<\nFmMetric<Object<\n"},
        {"New StringList NewVar(vL) 'a' 'b'; Write vM.kind{vL}; Write vM.echo{vL}[1];",
         "Array<Object<\nb\n"},
        {"Write vM.echo{1in} + ' ' + vM.echo{-7} + ' ' + vM.echo{'\xE4'};",
         "72.000000pts -7 \xE4\n"},
        {"New Document NewVar(vD) Portrait; vP = vD.FirstPgfInDoc;\n"
         "Write vM.kind{vP}; Write vM.echo{vP} = vP; New TextLoc NewVar(vT) Object(vP) Offset(3);\n"
         "Write vM.kind{vT}; Write vM.echo{vD} = vD;",
         "FmPgf<FmObject<Object<\n1\nNullClass<Object<\n1\n"},
        // The host's tabs, line ends, blanks and hyphens survive in a copied paragraph.
        {"New Document NewVar(vD) Portrait; vP = vD.FirstPgfInDoc;\n"
         "vT = 'a' + 4s + CharTab + 9s + 16s + 160s + 18s + 21s + 'b'; New Text Object(vP) vT;\n"
         "vC = vM.copy{vP}; Write vC.Text.Size; Write vC.Text = vT;\n"
         "vT = 9s + CharLf; Write vM.echo{vT} = vT;",
         "9\n1\n1\n"},
        // Truths come as numbers, until a script has read the machine's own.
        {"Write vM.echo{vM.echo{1} = 1}; vT = vM.BoolTrueValue; Write vT = vM.BoolTrueValue;\n"
         "If vT Write 'yes' EndIf; If vM.BoolFalseValue Write 'no' EndIf;",
         "1\n1\nyes\n"},
    };
    for (const Case& c : cases) EXPECT_EQ(RunWith(c.script), c.output) << c.script;
}

template <uint32_t... types>
std::vector<Value> EmptyValues() {
    return {Value::Adopt<types>({})...};
}

// Of each type that the machine knows the class is shown, of the others null.
TEST_F(ScriptObjects, TakeEveryType) {
    using namespace DataType;
    const std::vector<Value> values =
        EmptyValues<Metrics, Strings, Points, Tabs, Ints, UInts, UBytes, AttributeDefs, Attributes,
                    AttributesEx, FontList, TextLoc, TextRange, ElementLoc, ElementRange,
                    DataType::Tab, DataType::Point, Attribute, AttributeEx, AttributeDef, Property,
                    PropertyList, TextItem, TextItemList, ElementCatalogEntry, ElementCatalog, Id,
                    Handle>();
    const ObjectReference vm(new KyxVM_ZymObject);
    vm->SetUp(nullptr, {});
    const auto call = [&](const char* method, Value argument) {
        NamedArgument arguments[] = {{NameOfArgument(1), std::move(argument)}};
        return vm->RunMethod(nullptr, method, arguments);
    };
    ASSERT_TRUE(call("RunKyxScript", Value(Path("lib.ulx"))));
    std::string kinds;
    for (const Value& value : values) {
        const Result kind = call("kind", value);
        ASSERT_TRUE(kind && kind->Is(DataType::String));
        kinds += kind->AsText().substr(0, kind->AsText().find('<'));
        kinds += ' ';
        EXPECT_TRUE(call("echo", value));
    }
    EXPECT_EQ(
        kinds,
        "Array Array Array Array Array Array NullClass Array Array Array NullClass NullClass "
        "NullClass NullClass NullClass FmTab FmPoint FmAttribute FmAttributeEx FmAttributeDef "
        "NullClass NullClass NullClass Array NullClass NullClass NullClass NullClass ");
}

TEST_F(ScriptObjects, WrapOtherValues) {
    const Case cases[] = {
        {"vB = vM.box{21}; Write vB.twice{}; Write vB.x; vB.x = 4; Write vB.twice{};",
         "42\n21\n8\n"},
        {"vA = vM.list{}; Write vA[0] + vA[2]; vA[1] = 'x'; Write vA; Write vA.size;",
         "4\n[1, x, 3]\n3\n"},
        {"vB = vM.box{vM.list{}}; Write vB.x = vB.x; Write vB.ObjectName;", "1\nKyxObject\n"},
    };
    for (const Case& c : cases) EXPECT_EQ(RunWith(c.script), c.output) << c.script;
}

TEST_F(ScriptObjects, AreCalledBack) {
    const Case cases[] = {
        {"Write vM.call{Mul, 4};\nFunction Mul vA vB; Local vR(0); Return vA * vB; EndFunc", "8\n"},
        {"vX = vM.call{Tell, 4}; Write 'after';\nSub Tell; Write FuncArg1 + FuncArg2; EndSub",
         "6\nafter\n"},
        {"vX = vM.call{Next, 3}; Write vX;\nFunction Next vA vB;\n If vA > 0\n"
         "  Return vM.call{Next, vA - 1} + vB;\n EndIf\n Return 0; EndFunc",
         "6\n"},
        // While a list is read, which an object's own text empties.
        {"New EVector NewVar(vL); vL.PushBack{'first', vM.busy{}, 'last'}; vX = vM.keep{Empty};\n"
         "vX = eUtl.Convert{vL, 'Strings'}; Write vX[2] + vX[3] + vL.Count;\n"
         "Function Empty; Return vL.ClearAll{}; EndFunc",
         "ownlast0\n"},
        {"New ECollection NewVar(vL); vL.PushBack{'first', vM.busy{}, 'last'}; vX = "
         "vM.keep{Empty};\n"
         "vX = eUtl.Convert{vL, 'Strings'}; Write vX[2] + vX[3] + vL.Count;\n"
         "Function Empty; vL.PopBack{}; Return vL.PopBack{}; EndFunc",
         "ownlast1\n"},
        {"New DataRecord NewVar(vL) a('first'); vX = vM.keep{Empty};\n"
         "vX = vL[vM.busy{}]; Write vX + vL;\nFunction Empty; vL = 0; Return 0; EndFunc",
         "first0\n"},
        // While it gives the form that a list is to get.
        {"New StringList NewVar(vL) 'a' 'b'; vX = vM.keep{Empty}; vL[2] = vM.busy{}; Write vL;\n"
         "Function Empty; vL = 'text'; Return 0; EndFunc",
         "toxt\n"},
        {"New Attribute NewVar(vL) AttrName('a'); vX = vM.keep{Empty}; vL.AttrName = vM.busy{};\n"
         "Write vL.AttrName + vL.ObjectName;\n"
         "Function Empty; New AttributeEx NewVar(vL) AttrName('b'); Return 0; EndFunc",
         "ownAttributeEx\n"},
        {"New StringList NewVar(vL) 'a'; vX = vM.keep{Empty}; Add Member(vM.busy{}) To(vL);\n"
         "Write vL.Size + vL[1];\nFunction Empty; New IntList NewVar(vL) 7; Return 0; EndFunc",
         "9\n"},
    };
    for (const Case& c : cases) EXPECT_EQ(RunWith(c.script), c.output) << c.script;
}

TEST_F(ScriptObjects, TellWhatIsWrong) {
    const Case cases[] = {
        {"Run vM.nothing; Write ErrorCode;", "-2405\n"},
        {"vX = vM.fail{}; Write ErrorCode;", "-2405\n"},
        {"vX = vM.nothing; Write ErrorCode;", "-2527\n"},
        {"vM.ErrorCode = 5; Write ErrorCode;", "-2523\n"},
        {"vX = 'a' + vM.odd{}; Write ErrorCode;", "-2511\n"},
        {"Run vM.GetKyxOption Value('x'); Write ErrorCode;", "-2408\n"},
        {"vX = vM.SetKyxOption{'own', 'text'}; Write vM.GetKyxOption{'own'} + vM.ErrorCode;",
         "text0\n"},
        {"vX = vM.GetKyxOption{'unknown'}; Write vM.ErrorCode;", "2004\n"},
        {"vX = vM.RunKyxScript{'nowhere'}; Write vM.ErrorCode;", "1002\n"},
    };
    for (const Case& c : cases) {
        const std::string output = RunWith(c.script);
        EXPECT_TRUE(output.ends_with(c.output)) << c.script << "\n" << output;
    }
}

TEST_F(ScriptObjects, AreListsOfTexts) {
    int32_t count = 0;
    session.consoleOutput = [&](const char* text) {
        if (std::string(text) != "look") return;
        for (KyxFm::KYxSessionT* vm : KyxFm::KYxSessionT::All()) {
            auto* object = static_cast<KyxVM_ZymObject*>(vm->scriptObject);
            const Value list = object->FromVm(vm->CallMethod(0, 0, u"list"));
            const Result texts = list.AsObject()->ConvertToDataType(nullptr, DataType::Strings);
            ASSERT_TRUE(texts && texts->Is(DataType::Strings));
            count += texts->As<DataType::Strings>().count;
        }
    };
    RunWith("Write 'look';");
    session.consoleOutput = nullptr;
    EXPECT_EQ(count, 3);
}

// A script deletes the object while the machine is calling it: the call comes to its end.
TEST_F(ScriptObjects, OutliveTheirCalls) {
    session.consoleOutput = [&](const char* text) {
        if (std::string(text) != "delete") return;
        const std::vector<KyxFm::KYxSessionT*> all = KyxFm::KYxSessionT::All();
        for (KyxFm::KYxSessionT* vm : all) DeleteZymObject(nullptr, vm->scriptObject);
        EXPECT_EQ(KyxFm::KYxSessionT::All().size(), all.size());
    };
    EXPECT_EQ(RunWith("vB = vM.box{1}; vX = vM.call{Drop, 4}; Write vX; Write vB; Write vM;\n"
                      "Function Drop vA vB; Write 'delete'; Return vM.add{vA, vB}; EndFunc"),
              "delete\n6\n\n\n");
    EXPECT_TRUE(KyxFm::KYxSessionT::All().empty());
    session.consoleOutput = nullptr;
}

// So does an event when its script deletes the object, or uninstalls the script whose own machine
// it is.
TEST_F(ScriptObjects, OutliveTheirEvents) {
    Store("events.ulx", "def listen(f); FM.addEvent('Message', f); end");
    const std::string load = "RunKyxScript{'" + Path("events.ulx") + "'};\n";
    Store("resident.dvq",
          "Sub Initialize; vX = EDefKyxVM." + load + "vX = EDefKyxVM.listen{Leave}; EndSub\n" +
              "Function Leave vEvent; Uninstall Script Name('resident'); Write 'left'; Return 1; " +
              "EndFunc");
    session.consoleOutput = [](const char* text) {
        if (std::string(text) == "say") HostMessage("hello", 0, 0);
    };
    EXPECT_EQ(Run("New KyxVM NewVar(gvM); vX = gvM." + load +
                  "vX = gvM.listen{Drop}; Write 'say'; Write gvM;\n"
                  "Function Drop vEvent; Delete Object(gvM); Write 'dropped'; Return 1; EndFunc"),
              "saydropped\n\n\n");
    EXPECT_EQ(Run("Install Script File('" + Path("resident.dvq") + "') Name('resident');\n" +
                  "Write 'say'; Write InstalledScriptList.Count;"),
              "sayleft\n\n0\n");
    EXPECT_TRUE(KyxFm::KYxSessionT::All().empty());
    session.consoleOutput = nullptr;
}

// Machines and their values go in any order: by a script's Delete, with their last holder, at the
// end of the connection, and while they are called.
TEST_F(ScriptObjects, DieInAnyOrder) {
    std::mt19937 random(GTEST_FLAG_GET(random_seed) + 5u);
    std::vector<Value> values(12);
    const auto any = [&]() -> Value& { return values[random() % values.size()]; };
    const auto call = [&](const Value& object, const char* method, Value argument) {
        ObjectCall called(object.AsObject());
        NamedArgument arguments[] = {{NameOfArgument(1), std::move(argument)}};
        return called ? called->RunMethod(nullptr, method, arguments).Take() : Value();
    };
    for (int i = 0; i < 3000; ++i) {
        switch (random() % 9) {
            case 0: {
                const ObjectReference vm(new KyxVM_ZymObject);
                vm->SetUp(nullptr, {});
                any() = vm.AsValue();
                call(vm.AsValue(), "RunKyxScript", Value(Path("lib.ulx")));
                break;
            }
            case 1:
            case 2:
                any() = call(any(), "box", any());
                break;
            case 3:
                any() = call(any(), "echo", any());
                break;
            case 4:
                DeleteZymObject(nullptr, any().AsObject());
                break;
            case 5:
                any() = Value();
                break;
            case 6:
                CollectGarbage();
                break;
            case 7:
                any() = call(any(), "twice", Value());
                break;
            case 8:
                if (random() % 20 == 0) KyxFm::Disconnect();
        }
    }
    values.clear();
    CollectAllGarbage();
    EXPECT_TRUE(KyxFm::KYxSessionT::All().empty());
}

TEST_F(ScriptObjects, BelongToEveryRun) {
    // A text in memory that begins like this is no script of the engine.
    EXPECT_EQ(Run("//ULX\nFM.consoleln('from memory')"), "from memory\n");
    EXPECT_EQ(
        Run("Write EDefKyxVM.RunKyxScript{'" + Path("lib.ulx") + "'}; Write EDefKyxVM.title;"),
        "\nLibrary\n");
    EXPECT_EQ(Run("New KyxVM NewVar(vM) CreateFmObjects(0); Write vM.CreateFmObjects; Write vM.FM;"
                  "Write ErrorCode;")
                  .substr(0, 2),
              "0\n");
    EXPECT_TRUE(KyxFm::KYxSessionT::All().empty());
}

// What the host tells the engine reaches the scripts of the machine, too, while it is calling.
TEST_F(ScriptObjects, HearTheHost) {
    Store("events.ulx",
          "def opened(e); print(e.code == FANotePostOpenDoc, ' ', e.args[0].classTree(), '\\n'); "
          "end\n"
          "def said(e); print(e.text, '\\n'); end\ndef chosen(e); print('chosen\\n'); end\n"
          "FM.addEvent('NotePostOpenDoc', opened); FM.addEvent('Message', said)\n"
          "d = FmDoc.makeDocByType('A4', false); d.save(folder + 'x.fm'); d.close()\n"
          "s = Struct(); s.MakeVisible = false; FmDoc.open(folder + 'x.fm', s)\n"
          "command = FM.makeMenuCommand('Do', 'KyxDo', '', chosen)\nreturn command.CommandNum");
    session.consoleOutput = [&](const char* text) {
        if (std::string(text) != "choose") return;
        const HostId command = HostGetNamedObject(0, ObjectType::Command, "KyxDo");
        HostCommand(HostGetInt(0, command, PropertyCode::CommandNum));
        HostMessage("hello", 0, 0);
    };
    const std::string output =
        Run("New KyxVM NewVar(vM); vM.folder = '" + Path("") + "';\nvN = vM.RunKyxScript{'" +
            Path("events.ulx") + "'}; Write 'choose';");
    session.consoleOutput = nullptr;
    EXPECT_EQ(output,
              "KyxFm-true FmDoc<FmFile<FmObject<Object<\nchooseKyxFm-chosen\nKyxFm-hello\n\n");
}

// An older library lacks functions; its table is as long.
TEST_F(ScriptObjects, DoWithoutAnyFunction) {
    Run("New KyxVM NewVar(vM);");
    const KYxFuncTableT whole = kyxFunctionTable;
    for (size_t missing = 0; missing < KyxTableLength; ++missing) {
        if (!whole[missing]) continue;
        const void* table[KyxTableLength];
        std::copy_n(whole, KyxTableLength, table);
        table[missing] = nullptr;
        kyxFunctionTable = table;
        RunWith(
            "vB = vM.box{vM.list{}}; Write vB; Write vB.x[0]; vB.x = 5cm; Write vB.twice{};\n"
            "If vM.BoolTrueValue Write vM.call{Mul, 4} EndIf; Write vM.GetKyxOption{'x'};\n"
            "Function Mul vA vB; Return vA * vB; EndFunc");
        kyxFunctionTable = whole;
        VmTerminate();  // whoever could not end its instance
    }
    EXPECT_EQ(RunWith("Write vM.add{1, 1};"), "2\n");
}

TEST_F(ScriptObjects, DoWithoutALibrary) {
    _putenv_s("KyxLoc", "");
    const std::string missing = "KyxFm-Error: Cannot find KYX (NotFound)\n";
    EXPECT_EQ(Run("New KyxVM NewVar(vM); Write vM.RunKyxScript{'x'}; Write vM.GetKyxOption{'x'};"),
              missing + missing + "0\n" + missing + "\n");
}

}  // namespace
