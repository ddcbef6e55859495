#include "corvak/iface/events.h"
#include "corvak/iface/ext_types.h"
#include "corvak/iface/system_texts.h"
#include "tests/unit/corvak/fake_engine.h"

using ObjectsTest = CorvakTest;

TEST_F(ObjectsTest, AnnounceTheirTypes) {
    EXPECT_EQ(extension::EOBJgetObjCount(), 34);
    char name[16] = "unchanged";
    int32_t id = 0;
    EXPECT_EQ(extension::EOBJgetObjName(35, name, sizeof name, &id), -2408);
    EXPECT_EQ(extension::EOBJgetObjName(0, name, sizeof name, &id), -2408);
    EXPECT_STREQ(name, "unchanged");
    EXPECT_EQ(extension::EOBJgetObjName(1, name, sizeof name, &id), 0);
    EXPECT_STREQ(name, "EDATETIME");
    EXPECT_EQ(id, 40003);
    EXPECT_EQ(extension::EOBJgetObjName(35 - 1, name, 5, &id), 0);
    EXPECT_STREQ(name, "EACT");

    for (const char* type : {"EODBCINFO", "EQUERYFIELDITEM", "ENothing"}) {
        EXPECT_FALSE(New(type).Handle());
        EXPECT_EQ(lastStatus, -2521) << type;
    }
}

TEST_F(ObjectsTest, HaveEightProperties) {
    const Object object = New("etimespan"), other = New("EDateTime");
    EXPECT_EQ(object["OBJECTNAME"], "ETIMESPAN");
    EXPECT_EQ(object["ErrorMsg"], "No Error");
    EXPECT_EQ(object.Set("ErrorCode", 7), 0);
    EXPECT_EQ(object["ErrorCode"], 7);
    EXPECT_EQ(object["ErrorMsg"], "No Error");
    EXPECT_EQ(object.Set("ErrorMsg", "x"), -2523);
    EXPECT_EQ(object.Set("ObjectName", "x"), -2523);
    EXPECT_EQ(object.Set("ObjectSize", 5), 0);
    EXPECT_EQ(object["ObjectSize"], 1);
    EXPECT_EQ(object["UserString"], "");
    EXPECT_EQ(object.Set("UserString", 12), 0);
    EXPECT_EQ(object.Set("UserString", other), -2511);
    EXPECT_EQ(object["UserString"], "12");
    EXPECT_EQ(object.Set("UserInteger", Texts()), -2511);
    EXPECT_EQ(object["UserInteger"], 0);
    EXPECT_EQ(object["UserData"], std::monostate());
    EXPECT_EQ(object.Set("UserData", other), 0);
    EXPECT_EQ(object["UserData"], Thing(other));
    EXPECT_EQ(object.Set("UserData", object["UserData"]), 0);
    object.Set("UserData", New("EDateTime"));
    CollectGarbage();
    EXPECT_EQ(Object(object["UserData"])["Status"], 0);
    EXPECT_EQ(object.Set("UserData", other), 0);
    other.Delete();
    EXPECT_EQ(object["UserData"], std::monostate());

    const Texts base = {"ObjectName", "ErrorCode",   "ErrorMsg",   "UserData",
                        "UserString", "UserInteger", "TempString", "ObjectSize"};
    EXPECT_EQ(object.PropertyNames(0).front(), "Value");
    EXPECT_EQ(object.PropertyNames(1), base);
    EXPECT_EQ(object.PropertyNames(2), Texts());
}

TEST_F(ObjectsTest, DoNothingWithoutAHandle) {
    const Object none(nullptr);
    EXPECT_EQ(none["Year"], Nothing());
    EXPECT_EQ(lastStatus, 0);
    EXPECT_EQ(none.Call("Add"), Nothing());
    EXPECT_EQ(lastStatus, 0);
    EXPECT_EQ(none.PropertyNames(), Texts());
}

// The engine has handles for them, too.
TEST_F(ObjectsTest, AreNotTakenForThoseOfAnotherLibrary) {
    char others[] = "whatever it is";
    int32_t error = 0;
    const auto* session = corvak::engine.session;
    const Object foreign(
        session->SessionApiRegisterObject(nullptr, others, "EBell", 70001, 0, &error));
    const Object date = New("EDateTime", {{"Value", "20240229"}});
    date.Call("Add", {{"Value", foreign}});
    EXPECT_EQ(date["Value"], "20240229000000");
    EXPECT_EQ(foreign["Year"], Nothing());
    session->SessionApiUnregisterObject(foreign.Handle());
}

TEST_F(ObjectsTest, AreThereWithoutTheEngine) {
    extension::EOBJsetCallbackFunctions(nullptr, nullptr, nullptr, 0, 0);
    extension::DataPacket result{};
    EXPECT_EQ(extension::EOBJnew(nullptr, nullptr, 0, "ETIMESPAN", nullptr, &result), 0);
    EXPECT_FALSE(result.packet);
    corvak::ExtObject::Destroy(corvak::liveObjects.first);
}

TEST_F(ObjectsTest, NameTheErrorsOfCom) {
    const std::pair<uint32_t, const char*> cases[] = {
        {0x80004001, "E_NOTIMPL ($80004001)"},
        {0, "S_OK ($00000000)"},
        {0x8004017F, "range: CACHE_E_FIRST...CACHE_E_LAST ($8004017F)"},
        {0x80091234, "severity: SEVERITY_ERROR, facility: <Unknown Facility> ($80091234)"},
        {0x00071234, "severity: SEVERITY_SUCCESS, facility: FACILITY_WIN32 ($00071234)"},
    };
    for (const auto& [code, text] : cases)
        EXPECT_EQ(corvak::HResultText(static_cast<int32_t>(code)), text);
}

// ---- Objects with events ----

// Rings as often as it is told, and tells its handler.
class Bell : public corvak::ExtObject {
  public:
    Bell() : ExtObject(40010) {}
    ~Bell() override { ++destroyed; }
    int32_t Create(corvak::Arguments) override { return 0; }
    const corvak::Members& GetMembers() const override { return members; }
    void MarkChildren() override { onRing_.MarkData(); }

    static inline int destroyed = 0;

  private:
    int32_t Ring(std::optional<int32_t> times, const std::string& tone, corvak::Result& result) {
        int32_t status = 0;
        for (int32_t i = 1; i <= times.value_or(1); ++i) {
            corvak::NamedVarArray variables;
            variables.Add("EBELL", this);
            variables.Add("ETONE", tone);
            variables.Add("ETIME", i);
            status = FireEvent(*this, onRing_, variables);
            rung_ = i;
        }
        result.Set(rung_);
        return status;
    }

    static const corvak::Property properties[];
    static const corvak::Method methods[];
    static const corvak::Members members;

    corvak::EventHandler onRing_;
    int32_t rung_ = 0;
};
const corvak::Property Bell::properties[] = {
    {"OnRing", corvak::Reads<&Bell::onRing_>, corvak::Writes<&Bell::onRing_>}};
const corvak::Method Bell::methods[] = {{"Ring", corvak::Calls<&Bell::Ring>, "Times, Tone"}};
const corvak::Members Bell::members{properties, methods};

TEST_F(ObjectsTest, CallTheirHandlers) {
    const Object bell((new Bell)->Handle());
    EXPECT_EQ(bell.Call("Ring"), 1);
    EXPECT_EQ(bell["OnRing"], std::monostate());
    EXPECT_EQ(bell.Set("OnRing", 5), -2511);
    EXPECT_EQ(bell.Set("OnRing", "no routine"), -2511);
    EXPECT_EQ(bell.Set("OnRing", "SubRung"), 0);
    EXPECT_EQ(bell["OnRing"], Routine{"SubRung"});

    NamedThings heard;
    fakeEngine.onCall = [&](const Routine&, const NamedThings& variables) {
        heard = variables;
        return -17;
    };
    EXPECT_EQ(bell.Call("Ring", {{"FuncArg1", 3}, {"Tone", "high"}, {"Colour", 1}}), 3);
    EXPECT_EQ(lastStatus, -17);
    EXPECT_EQ(heard, (NamedThings{{"EBELL", bell}, {"ETONE", "high"}, {"ETIME", 3}}));
    EXPECT_TRUE(fakeEngine.lastRun);
}

TEST_F(ObjectsTest, OutliveTheirRunningMethod) {
    const Object bell((new Bell)->Handle());
    bell.Set("OnRing", "SubRung");
    Bell::destroyed = 0;
    fakeEngine.onCall = [&](const Routine&, const NamedThings&) {
        bell.Delete();
        EXPECT_FALSE(bell.IsLive());
        EXPECT_EQ(Bell::destroyed, 0);
        return 0;
    };
    EXPECT_EQ(bell.Call("Ring", {{"Times", 2}}), 2);
    EXPECT_EQ(Bell::destroyed, 1);
}
