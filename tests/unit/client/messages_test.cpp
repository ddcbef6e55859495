// What other clients of the host send: texts that start scripts, reach installed ones, or hand on
// the events of structured import and export.
#include "host/operations/struct_functions.h"
#include "tests/unit/client/client_fixture.h"

namespace {

class Messages : public Client {
  protected:
    // The console's text and the reply to the host, if there is one.
    std::string Send(const std::string& text) {
        const auto reply =
            framemaker::CallBack([&] { session.client.message(text.c_str(), 0, 0); });
        return Console() + (reply ? std::to_string(*reply) : "");
    }
    std::string Call(const std::string& text) {
        const int32_t reply = framemaker::CallOwnClient(text.c_str());
        return Console() + std::to_string(reply);
    }
};

TEST_F(Messages, StartScriptsAndReachInstalledOnes) {
    Store("file.dvq", "Write Arg1 + '|' + Arg2 + '|' + Args.Count + InstallName;");
    Store("event.dvq",
          "Event Message; Write MESSAGE; Return Value(3); EndEvent "
          "Event NoteClientCall; Write FILENAME; Return Value(4); EndEvent");
    Start("[EventScriptsToInstall]\n1=" + Path("event.dvq") + ",listener\n");

    EXPECT_EQ(Send("CMD RunFileScript \"" + Path("file.dvq") + "\" a \"b c\" d"),
              "a|b c|3MsgFileScript\n");
    EXPECT_EQ(Call(" cmd  runscripttext \"Write Arg1 + InstallName;\" a"), "aMsgMemScript\n0");
    EXPECT_EQ(Send("LISTENER  good day "), "good day \n3");
    EXPECT_EQ(Call("listener good day"), "good day\n4");
    // Names come in the host's encoding; \x9F is its u with a diaeresis.
    Store("m\xFC.dvq", "Write 'accent';");
    EXPECT_EQ(Send("CMD RunFileScript \"" + Path("m\x9F.dvq") + "\""), "accent\n");
    for (const char* text : {"", " ", "CMD", "CMD RunFileScript", "CMD RunScriptText \"\"",
                             "CMD StructFuncs x", "CMD Sing", "nobody good day"}) {
        EXPECT_EQ(Send(text), "") << text;
        EXPECT_EQ(Call(text), "0") << text;
    }
}

int32_t ReadByDefault(uint64_t event, uint64_t object) {
    return static_cast<int32_t>(event + object);
}
int32_t WriteByDefault(uint64_t event, uint64_t object) {
    return static_cast<int32_t>(event * object);
}

// The host knows the event of a writing object; of a reading one only the script's run does.
constexpr HostReadEvent beginElement = {.type = 9, .text = nullptr, .attributes = {}};
const void* NoEvent(uint64_t) {
    return nullptr;
}
const void* EventOfObject(uint64_t object) {
    return object == 6 ? &beginElement : nullptr;
}
int32_t TypeOfObject(uint64_t object) {
    return static_cast<int32_t>(object) - 1;
}

int32_t changedFlags = 0;
void CountFlags(uint64_t, int32_t) {
    ++changedFlags;
}

TEST_F(Messages, HandOnStructuredEvents) {
    Store("event.dvq",
          "Event StructReadEvent; pvSrObject.CVProcessingFlags = 'unwarp'; "
          "pvSrObject.CVElemntTag = 'a'; Write pvSrObject; Return Cancel; EndEvent "
          "Event StructWriteEvent; Write pvSwObject; Return Value(5); EndEvent "
          "Event StructEntityHandler; Result = pvEntityName + pvEntityScope + '.xml'; EndEvent");
    Store("ansi.dvq",
          "Event Initialize; PlatformEncodingMode = 1; EndEvent "
          "Event StructEntityHandler; Return '\xFC' + pvFileName; EndEvent");
    Start("[EventScriptsToInstall]\n1=" + Path("event.dvq") + ",converter\n2=" + Path("ansi.dvq") +
          ",ansi\n");
    void (*functions[HighestStructSlot + 1])() = {};
    functions[25] = reinterpret_cast<void (*)()>(NoEvent);
    functions[133] = reinterpret_cast<void (*)()>(EventOfObject);
    functions[36] = functions[142] = reinterpret_cast<void (*)()>(TypeOfObject);
    functions[24] = reinterpret_cast<void (*)()>(ReadByDefault);
    functions[56] = reinterpret_cast<void (*)()>(CountFlags);
    functions[109] = reinterpret_cast<void (*)()>(WriteByDefault);
    EXPECT_EQ(Call("CMD StructFuncs " + std::to_string(reinterpret_cast<uintptr_t>(functions))),
              "0");
    // What is no address is passed over.
    EXPECT_EQ(Call("CMD StructFuncs 12345"), "0");
    EXPECT_EQ(Call("CMD ReadStructMsg converter 12345 6"), "0");
    const std::string event = std::to_string(reinterpret_cast<uintptr_t>(&beginElement));
    // What is misspelt changes nothing, but is told.
    const std::string place = ") on command (SET) At Line(1) in File(" + Path("event.dvq") + ")\n";
    EXPECT_EQ(Call("CMD ReadStructMsg converter " + event + " 6"),
              "Dorvish: Warning (There is no CVProcessingFlags unwarp" + place +
                  "Dorvish: Warning (StructReadObject has no CVElemntTag that could be changed" +
                  place +
                  "Struct Read Object {Type=SrObjElement} (Event=SrEvtBeginElement)\n-10001");
    EXPECT_EQ(changedFlags, 0);
    EXPECT_EQ(Call("CMD WriteStructMsg converter 5 6"),
              "Struct Write Object {Type=SwObjElement} (Event=SwEvtBeginElement)\n5");
    EXPECT_TRUE(Call("CMD WriteStructMsg converter 5 7").ends_with("\n5"));

    const struct {
        int32_t version, count;
        int32_t (*read)(const char* script, uint64_t event, uint64_t object);
        int32_t (*write)(const char* script, uint64_t event, uint64_t object);
        char* (*findEntity)(const char* script, const char* entity, int32_t scope,
                            const char* file);
        void (*free)(void* text);
    } * table;
    const auto address = static_cast<uintptr_t>(framemaker::CallOwnClient("CMD GetStructCBFuncs"));
    table = reinterpret_cast<decltype(table)>(address);
    EXPECT_EQ(table->version, 1);
    EXPECT_EQ(table->count, 4);
    EXPECT_EQ(table->read("nobody", 5, 6), 11);
    EXPECT_EQ(table->write("nobody", 5, 6), 30);
    char* file = table->findEntity("converter", "logo", 1, "logo.gif");
    EXPECT_STREQ(file, "logoGeneral.xml");
    table->free(file);
    file = table->findEntity("ansi", "logo", 1, "\x9F.gif");
    EXPECT_STREQ(file, "\x9F\x9F.gif");
    table->free(file);
    EXPECT_EQ(table->findEntity("converter", "logo", 0, "LOGOPARAMETER.XML"), nullptr);
    EXPECT_EQ(table->findEntity("nobody", "logo", 1, "logo.gif"), nullptr);
    SetStructFuncs(nullptr);
}

}  // namespace
