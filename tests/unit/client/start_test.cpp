// Starts and ends of the engine, with real files.
#include <fstream>
#include <thread>

#include "base/encodings.h"
#include "base/status.h"
#include "base/windows_api.h"
#include "engine/client/installed_scripts.h"
#include "engine/client/menus.h"
#include "engine/client/options_file.h"
#include "engine/state/run_state.h"
#include "objects/services/system_object.h"
#include "tests/unit/client/client_fixture.h"
#include "values/object_manager.h"

namespace {

class Sessions : public Client {
  protected:
    std::string Options(const char* from) {
        const std::string text = Stored(OptionsFile);
        return text.substr(std::min(text.find(from), text.size()));
    }
};

// Without a file of its own the engine takes the options of the version before, and keeps them.
TEST_F(Sessions, TheFirstReadsFormerOptionsAndRunsTheInitialScripts) {
    Store("Client/esysinit.dv",
          "gvSystem = 5; New DataRecord NewVar(gvShared) Runs(0); New DataList NewVar(gvList); "
          "Write InstallName;");
    Store("first.dvq", "gvSystem = gvSystem + 1; gvName = 'Anna'; Write InstallName;");
    Store("User/Norvane/Zym/v7/dorvis.ini",
          "ignored=1\n[General]\nSignonScreen= no \nSignonMessage=NO\n[Files\nInitScript=" +
              Path("first.dvq") + "\n[Objects]\nLogFile=never\n[ErrorHandling]\n" +
              "RunErrorDisplay=No\n[Unheard of]\nRunErrorLogFile=No\n[MRU]\n2=b\n1=a\n");
    StartWithoutOptions();
    EXPECT_EQ(Console(), "InitialSysScript\nInitialScript\n");
    // What they made is there for everybody, and stays what it is, but all can put something in it.
    EXPECT_EQ(Run("Write gvSystem; gvSystem = 1; Write ErrorCode + ' ' + gvSystem;"),
              "6\n"
              "Dorvish: Run Error (Read Only Variable) on command (SET) At Line(1) "
              "in File(MemScriptExt)\r\n"
              "-2523 6\n");
    EXPECT_EQ(Run("gvName[1] = 'H'; Write ErrorCode + gvName;").substr(0, 42),
              "Dorvish: Run Error (Read Only Variable) on");
    EXPECT_EQ(Run("gvShared.Runs = gvShared.Runs + 1; Add Member('a') To(gvList);"), "");
    EXPECT_EQ(Run("Write gvShared.Runs + gvList[1];"), "1a\n");
    EXPECT_EQ(
        Run("vPointer = @gvList; vPointer.P[1] = 'b'; Add Member('c') To(vPointer.P); "
            "Write gvList[1] + gvList[2]; vPointer.P = 1; Write ErrorCode + ' ' + gvList.Size;"),
        "bc\n"
        "Dorvish: Run Error (Read Only Variable) on command (SET) At Line(1) "
        "in File(MemScriptExt)\r\n"
        "-2523 2\n");
    EXPECT_EQ(Options("LogFile=").substr(0, 10), "LogFile=\r\n");
    EXPECT_EQ(Options("RunErrorLogFile").substr(0, 18), "RunErrorLogFile=No");
    EXPECT_EQ(Options("[MRU]"), "[MRU]\r\n1=b\r\n2=a\r\n\r\n");
}

TEST_F(Sessions, NameTheLibraryThatIsMissing) {
    Start();
    const std::string console = Run("New EForm NewVar(vF);");
    EXPECT_NE(console.find("There is no type EForm; "), std::string::npos) << console;
    EXPECT_NE(console.find("\\CorvakW_64.dll, which has more types"), std::string::npos) << console;
}

// Installed for ever means: written down, installed again, and gone once it is uninstalled.
TEST_F(Sessions, InstallTheScriptsThatTheOptionsList) {
    Store("event.dvq",
          "Event Initialize; Write 'here'; EndEvent Event Terminate; Write 'gone'; "
          "EndEvent");
    Store("a, b.dvq", "Write 'chosen';");
    Start("[EventScriptsToInstall]\n1=" + Path("event.dvq") + "\n2=" + Path("missing.dvq") + "\n");
    EXPECT_EQ(Console(),
              "here\n"
              "Dorvish: Error Processing Install Command ERRCODE(-2406)\n"
              "Dorvish: " +
                  Path("missing.dvq") + " can't be installed\n");
    RegisterInstalledScript({.path = Path("a, b.dvq"),
                             .name = "B",
                             .label = "Say \"a, b\"",
                             .menuName = "ZYMMMENU",
                             .alwaysInstall = true});
    Quit();
    const std::string listed = "[EventScriptsToInstall]\r\n1=" + Path("missing.dvq") +
                               "\r\n2=" + Path("event.dvq") + ",ProgramScriptName1\r\n\r\n";
    EXPECT_EQ(Options("[EventScriptsToInstall]"),
              listed + "[StandardScriptsToInstall]\r\n1=\"" + Path("a, b.dvq") +
                  "\",B,\"Say \"\"a, b\"\"\",,1,Menu,ZYMMMENU\r\n\r\n[MRU]\r\n\r\n");

    StartAgain();
    EXPECT_EQ(Run("Write InstalledScriptList.Count;"), "2\n");
    framemaker::ChooseCommand(nextCommandNumber - 1);
    EXPECT_EQ(Console(), "chosen\n");
    EXPECT_NE(session.journal.Lines("DefineCommand").back().find("Say \"a, b\""),
              std::string::npos);
    UninstallInstalledScript("b");
    UninstallInstalledScript("programscriptname1");
    EXPECT_EQ(Console(), "gone\n");
    Quit();
    EXPECT_EQ(Options("[EventScriptsToInstall]"),
              "[EventScriptsToInstall]\r\n1=" + Path("missing.dvq") +
                  "\r\n\r\n[StandardScriptsToInstall]"
                  "\r\n\r\n[MRU]\r\n\r\n");
}

// The drive with the scripts is offline, and a new script is just being copied.
TEST_F(Sessions, TellOnceOfAllScriptsThatCantBeInstalled) {
    Store("new.dvq", "// soon\n");
    const std::string listed =
        "[EventScriptsToInstall]\r\n1=" + Path("gone.dvq,G") +
        "\r\n\r\n[StandardScriptsToInstall]\r\n1=" + Path("new.dvq,N,Label,,1,Menu,ZYMMMENU") +
        "\r\n\r\n";
    Start(listed);
    const std::string empty = Path("new.dvq") + " has no statements, so it can't be installed";
    EXPECT_EQ(session.journal.Lines("Alert"),
              std::vector{"Alert(\"" + Path("gone.dvq") + " can't be installed\\n" + empty +
                          "\", 2) = 0"});
    programInfo.optionsChanged = true;
    EXPECT_TRUE(SaveOptionsIfDirty(*engineState));
    EXPECT_EQ(Options("[EventScriptsToInstall]"), listed + "[MRU]\r\n\r\n");
    EXPECT_NE(Run("Install Script File('" + Path("new.dvq") + "');").find(empty),
              std::string::npos);
    Store("new.dvq", "Write 'copied';");
    Quit();
    StartAgain();
    Console();
    framemaker::ChooseCommand(nextCommandNumber - 1);
    EXPECT_EQ(Console(), "copied\n");
}

// Nobody is told that nothing could be saved when nothing but a choice has changed.
TEST_F(Sessions, EndQuietlyWithOptionsThatNobodyMayWrite) {
    Store("event.dvq", "Sub X; EndSub");
    Store("run.dvq", "Write 'ran';");
    const std::string options =
        "[General]\nSignonScreen=No\nSignonMessage=No\n[EventScriptsToInstall]\n1=" +
        Path("event.dvq") + "\n";
    Store(OptionsFile, options);
    std::filesystem::permissions(Path(OptionsFile), std::filesystem::perms::owner_read);
    StartWithoutOptions();
    framemaker::Control("answer file " + Path("run.dvq"));
    framemaker::ChooseCommand(ProductCommand::Run);
    Quit();
    EXPECT_EQ(Console(), "ran\n");
    EXPECT_EQ(session.journal.Lines("Alert"), std::vector<std::string>());
    EXPECT_EQ(Stored(OptionsFile), options);
    StartAgain();
    UninstallInstalledScript("ProgramScriptName1");
    Quit();
    EXPECT_NE(Console().find("The options file can't be written"), std::string::npos);
    std::filesystem::permissions(Path(OptionsFile), std::filesystem::perms::all);
}

// Somebody has written the encoding into a file from before UTF-8.
TEST_F(Sessions, ReadOldLinesOfOptionsInTheWindowsCodePage) {
    const std::filesystem::path folder = folder_ / L"B\u00FCro";
    std::filesystem::create_directories(folder);
    std::ofstream(folder / L"event.dvq") << "Event Initialize; Write 'here'; EndEvent";
    Start("[EventScriptsToInstall]\n1=" + Path("B\xFCro\\event.dvq,Pr\xFC") +
          "fung\n[General]\nEncoding=UTF-8\n[MENUNAMES]\nRunMenuItem=Ausf\xFChren\n");
    EXPECT_EQ(Console(), "here\n");
    EXPECT_EQ(Run("Write InstalledScriptList[1];"), "Pr\u00FCfung\n");
    programInfo.optionsChanged = true;
    EXPECT_TRUE(SaveOptionsIfDirty(*engineState));
    EXPECT_NE(Options("RunMenuItem=Ausf").find("Ausf\u00FChren"), std::string::npos);
}

// Another program has the options for a moment, or all the time. Then they stay as they are.
TEST_F(Sessions, NeverWriteOverOptionsThatWereNotRead) {
    Store("event.dvq", "Event Initialize; Write 'here'; EndEvent");
    const std::string options =
        "\xEF\xBB\xBF[General]\r\nSignonScreen=No\r\nSignonMessage=No\r\n"
        "[EventScriptsToInstall]\r\n1=" +
        Path("event.dvq") + ",E\r\n";
    Store(OptionsFile, options);
    const auto hold = [this] {
        HANDLE file = CreateFileA(Path(OptionsFile).c_str(), GENERIC_READ, 0, nullptr,
                                  OPEN_EXISTING, 0, nullptr);
        EXPECT_NE(file, INVALID_HANDLE_VALUE);
        return file;
    };
    const auto releaseSoon = [](HANDLE file) {
        return std::jthread([=] {
            Sleep(300);
            CloseHandle(file);
        });
    };
    {
        const std::jthread holder = releaseSoon(hold());
        StartWithoutOptions();
        EXPECT_EQ(Console(), "here\n");
    }
    {
        const std::jthread holder = releaseSoon(hold());
        programInfo.optionsChanged = true;
        Quit();
    }
    EXPECT_NE(Options("[EventScriptsToInstall]").find("event.dvq,E\r\n"), std::string::npos);

    Store(OptionsFile, options);
    HANDLE file = hold();
    StartAgain();
    EXPECT_NE(Console().find("dorvis.ini can't be read"), std::string::npos);
    CloseHandle(file);
    programInfo.optionsChanged = true;
    Quit();
    EXPECT_NE(Console().find("The options file can't be written"), std::string::npos);
    EXPECT_EQ(Stored(OptionsFile), options);
}

// Another FrameMaker has installed and uninstalled scripts meanwhile, and changed options.
TEST_F(Sessions, KeepWhatOthersChanged) {
    for (const char* name : {"a.dvq", "b.dvq", "c.dvq", "d.dvq"}) Store(name, "Sub X; EndSub");
    Store("s.dvq", "Write 1;");
    const auto labelled = [this](const char* label) {
        return "[StandardScriptsToInstall]\r\n1=" + Path("s.dvq,S,") + label + ",,1\r\n\r\n";
    };
    const auto list = [this](std::initializer_list<const char*> lines) {
        std::string text = "[EventScriptsToInstall]\r\n";
        int32_t number = 0;
        for (const char* line : lines) text += std::to_string(++number) + "=" + Path(line) + "\r\n";
        return text;
    };
    Start(list({"a.dvq", "b.dvq,B", "c.dvq,C"}) + labelled("Old"));
    engineState->menus.run.label = "Ours";
    UninstallInstalledScript("c");
    RegisterInstalledScript({.path = Path("d.dvq"), .name = "D", .alwaysInstall = true});
    Store(OptionsFile, "[MENUNAMES]\r\nRunMenuItem=Theirs\r\nInstallMenuItem=Theirs\r\n" +
                           list({"a.dvq,ProgramScriptName1", "c.dvq,C", "e.dvq,E"}) +
                           labelled("New") + "[ScriptSearchPath]\r\n1=X:\\\r\n");
    for (int times = 0; times < 2; ++times) {
        programInfo.optionsChanged = true;
        EXPECT_TRUE(SaveOptionsIfDirty(*engineState));
        EXPECT_TRUE(
            Options("[EventScriptsToInstall]")
                .starts_with(list({"a.dvq,ProgramScriptName1", "d.dvq,D", "e.dvq,E"}) + "\r\n"))
            << Options("[EventScriptsToInstall]");
        EXPECT_TRUE(Options("[StandardScriptsToInstall]").starts_with(labelled("New")));
        EXPECT_TRUE(Options("[ScriptSearchPath]").starts_with("[ScriptSearchPath]\r\n1=X:\\\r\n"));
        EXPECT_TRUE(Options("RunMenuItem=Ours").find("InstallMenuItem=Theirs") !=
                    std::string::npos);
    }
    Store(OptionsFile, "");  // somebody has emptied it, which uninstalls nothing
    programInfo.optionsChanged = true;
    EXPECT_TRUE(SaveOptionsIfDirty(*engineState));
    EXPECT_TRUE(Options("[EventScriptsToInstall]")
                    .starts_with(list({"a.dvq,ProgramScriptName1", "b.dvq,B", "d.dvq,D"}) + "\r\n"))
        << Options("[EventScriptsToInstall]");
}

// The folders have accents, and everything beside the engine is found all the same.
TEST_F(Sessions, KeepPathsAndLabelsWhenTheEncodingChanges) {
    const std::filesystem::path folder = folder_ / L"Caf\u00E9";
    const std::string path = WideToUtf8(folder.wstring());
    const auto store = [&](const char* name, const std::string& text) {
        std::ofstream(folder / name, std::ios::binary) << text;
    };
    std::filesystem::create_directories(folder);
    store("ZymReg.ini", "[General]\r\nProductName=Writer\r\n");
    store("dorvis.ini",
          "[General]\nSignonScreen=No\nSignonMessage=No\n[ErrorHandling]\nRunErrorDisplay=No\n");
    store("esysinit.dv", "Write 'begun';");
    store("event.dvq", "Event Initialize; Write 'here'; EndEvent");
    store("item.dvq", "Write 'item';");
    session.self.SetEncoding("UTF-8");
    StartWithoutOptions(path);
    EXPECT_EQ(Console(), "begun\n");
    EXPECT_EQ(programInfo.productName, "Writer");
    const auto install = [&](const char* file, const char* name) {
        RegisterInstalledScript({.path = path + file,
                                 .name = name,
                                 .label = "\u00DCber",
                                 .alwaysInstall = true,
                                 .inPlatformEncoding = true});
    };
    install("\\event.dvq", "E");
    install("\\item.dvq", "I");
    EXPECT_EQ(Console(), "here\n");
    engineState->SetEncoding("FrameRoman");
    Quit();
    const std::string ansi = WideToCodePage(folder.wstring());
    const std::string listed = Options("[EventScriptsToInstall]");
    EXPECT_NE(listed.find("1=" + ansi + "\\event.dvq,E\r\n"), std::string::npos) << listed;
    EXPECT_NE(listed.find("1=" + ansi +
                          "\\item.dvq,I,\xDC"
                          "ber,"),
              std::string::npos)
        << listed;
    StartAgain();
    EXPECT_EQ(Console(), "here\n");
}

// Scripts have them in FrameMaker's characters, where \x9F is a u with a diaeresis.
TEST_F(Client, NamesOfScriptsAreTheSameEverywhere) {
    Start();
    Store("gr\xFCn.dvq", "Write 'ran';");
    const std::string file = "'" + Path("gr\x9Fn.dvq") + "'";
    EXPECT_EQ(Run("Install Script File(" + file +
                  ") Name('Gr\x9Fn');"
                  "Write InstalledScriptList[1];"
                  "Write eUtl.GetScriptFileName{'Gr\x9Fn'} = " +
                  file +
                  ";"
                  "Uninstall Script Name('Gr\x9Fn');"
                  "Write InstalledScriptList.Count;"
                  "Execute Script File(" +
                  file + ");"),
              "Gr\x9Fn\n1\n0\nran\n");
}

// In a run that asked for the Windows code page, where that letter is \xFC.
TEST_F(Client, FoldersAreInTheCharactersOfTheRun) {
    Store("B\xFCro/a.txt", "");
    StartWithoutOptions(Path("B\x9Fro"));
    const std::string folder = "'" + Path("B\xFCro") + "'";
    EXPECT_EQ(Run("PlatformEncodingMode = 1; Write ClientDir = " + folder +
                  "; Session.FMCurrentDir = ClientDir;"
                  "Loop ForEach(File) LoopVar(vFile); Write vFile = " +
                  folder + " + '\\a.txt'; EndLoop"),
              "1\n1\n");
}

// It stays listed until somebody uninstalls it.
TEST_F(Sessions, KeepAListedScriptThatLeavesWhileItIsInstalled) {
    Store("event.dvq", "Event Initialize; Write 'not now'; LeaveScript; EndEvent");
    const std::string line = "1=" + Path("event.dvq") + ",shy\r\n";
    Start("[EventScriptsToInstall]\n" + line);
    programInfo.optionsChanged = true;
    Quit();
    EXPECT_NE(Options("[EventScriptsToInstall]").find(line), std::string::npos);
    StartAgain();
    EXPECT_EQ(Console(), "not now\n");
    EXPECT_EQ(Run("Write InstalledScriptList.Count;"), "0\n");
    // The menu's script is told of it.
    Store("Client/SysScripts/UninstallScript.dvq", "Uninstall Script Name(vWaiting[1]);");
    framemaker::ChooseCommand(ProductCommand::Uninstall);
    // At once: FrameMaker may crash.
    EXPECT_EQ(Options("[EventScriptsToInstall]").find("shy"), std::string::npos);
    Quit();
}

TEST_F(Sessions, GoOnWhileAScriptIsAgainstTheEnd) {
    Store("event.dvq",
          "Event Message; gvDone = MESSAGE = 'done'; EndEvent "
          "Event CanTerminate; Return gvDone; EndEvent "
          "Event Terminate; Write 'bye'; Uninstall Script Name('guard'); EndEvent");
    Start("[EventScriptsToInstall]\n1=" + Path("event.dvq") + ",guard\n");
    EXPECT_NE(Quit(), 0);
    EXPECT_EQ(Run("Write 'still here';"), "still here\n");
    framemaker::CallBack([&] { session.client.message("guard done", 0, 0); });
    EXPECT_EQ(Quit(), 0);
    EXPECT_EQ(Console(), "bye\n");
    // What comes now finds no engine.
    framemaker::ChooseCommand(ProductCommand::Run);
    EXPECT_EQ(session.journal.Lines("Alert").back(), "Alert(\"Internal Error\", 3) = 0");
    EXPECT_EQ(ZYMrunmemscript("Write 1;", nullptr), Status::MemoryFailure);
}

TEST_F(Sessions, RememberTheScriptsThatWereChosen) {
    Store("a.dvq", "Write 'a';");
    Store("b.dvq", "Write 'b';");
    Start();
    for (const char* name : {"a.dvq", "b.dvq", "b.dvq"}) {
        framemaker::Control("answer file " + Path(name));
        framemaker::ChooseCommand(ProductCommand::Run);
    }
    framemaker::ChooseCommand(ProductCommand::FirstRecentScript + 1);
    framemaker::ChooseCommand(ProductCommand::FirstRecentScript + 2);
    EXPECT_EQ(Console(), "a\nb\nb\na\n");
    std::filesystem::rename(Path("a.dvq"), Path("c.dvq"));
    framemaker::ChooseCommand(ProductCommand::FirstRecentScript + 1);
    EXPECT_EQ(session.journal.Lines("Alert").back(),
              "Alert(\"Cannot find script--" + Path("a.dvq") + "\", 3) = 0");
    // So is the command of an installed one.
    session.journal.Clear();
    Run("Install Script File('" + Path("b.dvq") + "');");
    std::filesystem::rename(Path("b.dvq"), Path("d.dvq"));
    framemaker::ChooseCommand(nextCommandNumber - 1);
    EXPECT_EQ(session.journal.Lines("Alert").back(),
              "Alert(\"Cannot find script--" + Path("b.dvq") + "\", 3) = 0");
    std::filesystem::rename(Path("d.dvq"), Path("b.dvq"));
    std::filesystem::rename(Path("c.dvq"), Path("a.dvq"));

    framemaker::Control("answer file " + Path("a.dvq"));
    framemaker::Control("answer file " + Path("compiled.dvp"));
    framemaker::ChooseCommand(ProductCommand::Compile);
    EXPECT_EQ(session.journal.Lines("Alert").back(),
              "Alert(\"Output to " + Path("compiled.dvp") + " complete\", 2) = 0");
    EXPECT_EQ(Run("Run '" + Path("compiled.dvp") + "';"), "a\n");
    Quit();
    EXPECT_EQ(Options("[MRU]"),
              "[MRU]\r\n1=" + Path("b.dvq") + "\r\n2=" + Path("a.dvq") + "\r\n\r\n");
}

}  // namespace

TEST_F(Sessions, TellWhenAScriptsOptionsCantBeSaved) {
    Start();
    ZymObjectInterface* options = engineState->objectManager->FindService(ObjectKind::ZymSession);
    THRSTR run("test", nullptr);
    run.SetPrivilegeCell(RequiredPrivilege);
    EXPECT_TRUE(options->RunMethod(&run, "SaveToFile", {}));
    EXPECT_EQ(run.GetErrorCode(), 0);
    const std::string path = std::exchange(engineState->userOptionsPath, Path("none\\a.ini"));
    EXPECT_TRUE(options->RunMethod(&run, "SaveToFile", {}));
    EXPECT_EQ(run.GetErrorCode(), Status::BadIo);
    engineState->userOptionsPath = path;
}
