#include <ole2.h>

#include "corvak/data/active_x_object.h"
#include "tests/unit/corvak/fake_engine.h"

using AutomationTest = CorvakTest;

static Object Start(const char* program) {
    return New("EActiveXObject", {{"PROGID", program}});
}

TEST_F(AutomationTest, CallsByName) {
    const Object words = Start("Scripting.Dictionary");
    EXPECT_EQ(words["ErrorMsg"], "No Error");
    EXPECT_EQ(words.ToText(), "EActiveXObject{Scripting.Dictionary}");
    EXPECT_EQ(words.Call("Add", {{"a", "one"}, {"b", 1}}), std::monostate());
    words.Call("Add", {{"FuncArg1", "pi"}, {"FuncArg2", 3.14}});
    EXPECT_EQ(words["Count"], 2);
    EXPECT_EQ(words.Call("Exists", {{"a", "one"}}), 1);
    EXPECT_EQ(words.Call("Exists", {{"a", "two"}}), 0);
    EXPECT_EQ(words.Call("Item", {{"a", "pi"}}), 3.14);  // a property with an argument
    EXPECT_EQ(words.Set("CompareMode", 1), 0);           // not while there are words
    EXPECT_NE(words["ErrorCode"], 0);

    EXPECT_EQ(words["NoSuch"], Nothing());
    EXPECT_EQ(lastStatus, -2527);
    EXPECT_EQ(words.Set("NoSuch", 1), -2527);
    words.Call("NoSuch");
    EXPECT_EQ(lastStatus, -2405);
    EXPECT_EQ(words["Add"], Routine{"Add"});
    EXPECT_EQ(words.Call("Add", {{"a", "one"}, {"b", 1}}), Nothing());  // it is there already
    EXPECT_EQ(lastStatus, 0);
    // Its own reason, not why it can't be read as a property.
    EXPECT_EQ(words["ErrorCode"], static_cast<int32_t>(DISP_E_EXCEPTION));
    EXPECT_NE(words["ErrorMsg"], "No Error");
}

TEST_F(AutomationTest, CallsByIndexAndNumber) {
    const Object words = Start("Scripting.Dictionary");
    words.Call("ZymSetPropertyByIndex", {{"a", "one"}, {"b", 1}});
    EXPECT_EQ(words[Thing("one")], 1);
    EXPECT_EQ(words.Call("ZymGetPropertyByIndex", {{"a", "one"}}), 1);
    const Thing count = words.Call("ZymGetIdFromName", {{"a", "Count"}});
    EXPECT_EQ(words.Call("ZymGetProperty", {{"a", count}}), 1);
    EXPECT_EQ(words.Call("ZymGetProperty", {{"a", "Count"}}), 1);
    EXPECT_EQ(words.Call("ZymRunMethod", {{"a", "Exists"}, {"b", "one"}}), 1);
    EXPECT_EQ(words.Call("ZymGetIdFromName", {{"a", "NoSuch"}}), -1);
    EXPECT_EQ(words.Call("ZymGetIdFromName", {{"a", 5}}), 5);
    words.Call("ZymRunMethod", {{"a", 1.5}});
    EXPECT_EQ(lastStatus, -2527);
    EXPECT_EQ(words["ErrorCode"], -2405);
    words.Call("ZymSetProperty", {{"a", "CompareMode"}});
    EXPECT_EQ(lastStatus, -2407);
    EXPECT_EQ(words.Set("ZymRunMethod", 1), -2523);
    EXPECT_EQ(words["zymrunmethod"], Routine{"zymrunmethod"});
}

TEST_F(AutomationTest, HandsObjectsOnAndBack) {
    const Object outer = Start("Scripting.Dictionary");
    {
        const Object inner =
            Start("{ee09b103-97e0-11cf-978f-00a02463e06f}");  // the same by its class
        inner.Call("Add", {{"a", "key"}, {"b", "value"}});
        outer.Call("Add", {{"a", "inner"}, {"b", inner}});
    }
    CollectGarbage();
    EXPECT_EQ(Object(outer[Thing("inner")])[Thing("key")], "value");

    const Object document = Start("MSXML2.DOMDocument");
    EXPECT_EQ(document.Call("loadXML", {{"a", "<a b='\xFC'><c/></a>"}}), 1);
    const Object root = document["documentElement"];
    EXPECT_EQ(root["nodeName"], "a");
    EXPECT_EQ(root.Call("getAttribute", {{"a", "b"}}), "\xFC");
    EXPECT_EQ(root["nextSibling"], std::monostate());
    // Its lists know an index by its place only.
    EXPECT_EQ(Object(Object(root["childNodes"])[Thing(0)])["nodeName"], "c");
    fakeEngine.encoding = 16;
    EXPECT_EQ(root.Call("getAttribute", {{"a", "b"}}), "\xC3\xBC");
    root.Call("setAttribute", {{"a", "b"}, {"b", "\xE2\x82\xAC"}});
    EXPECT_EQ(root.Call("getAttribute", {{"a", "b"}}), "\xE2\x82\xAC");
}

TEST_F(AutomationTest, SaysWhenThereIsNoServer) {
    const Object missing = Start("No.Such.Program");
    EXPECT_EQ(missing["ErrorCode"], static_cast<int32_t>(CO_E_CLASSSTRING));
    EXPECT_EQ(missing["ErrorMsg"], "CO_E_CLASSSTRING ($800401F3)");
    EXPECT_EQ(missing["Count"], std::monostate());
    EXPECT_EQ(lastStatus, -2521);
    EXPECT_EQ(missing.Call("Add"), std::monostate());
    EXPECT_EQ(lastStatus, -2521);
    EXPECT_EQ(New("EActiveXObject", {{"CLASSID", "{x}"}}).ToText(), "EActiveXObject{{x}}");
}

// Counts who refers to it.
class CountingServer : public IDispatch {
  public:
    ULONG references = 1;
    HRESULT WINAPI QueryInterface(REFIID id, void** object) override {
        if (id != IID_IUnknown && id != IID_IDispatch) return E_NOINTERFACE;
        AddRef();
        *object = this;
        return S_OK;
    }
    ULONG WINAPI AddRef() override { return ++references; }
    ULONG WINAPI Release() override { return --references; }
    HRESULT WINAPI GetTypeInfoCount(UINT*) override { return E_NOTIMPL; }
    HRESULT WINAPI GetTypeInfo(UINT, LCID, ITypeInfo**) override { return E_NOTIMPL; }
    HRESULT WINAPI GetIDsOfNames(REFIID, LPOLESTR*, UINT, LCID, DISPID* id) override {
        *id = 7;
        return S_OK;
    }
    HRESULT WINAPI Invoke(DISPID, REFIID, LCID, WORD, DISPPARAMS*, VARIANT* result, EXCEPINFO*,
                          UINT*) override {
        result->vt = VT_DISPATCH;
        result->pdispVal = this;
        AddRef();
        return S_OK;
    }
};

TEST_F(AutomationTest, UsesARunningServerAndLetsItGo) {
    OleInitialize(nullptr);
    CountingServer server;
    const CLSID id{0x12345678, 0, 0, {1, 2, 3, 4, 5, 6, 7, 8}};
    DWORD registration = 0;
    ASSERT_EQ(RegisterActiveObject(&server, id, ACTIVEOBJECT_STRONG, &registration), S_OK);
    const ULONG before = server.references;
    {
        const Object running = Start("{12345678-0000-0000-0102-030405060708}");
        const Object answer = running["Anything"];
        EXPECT_EQ(Object(answer.Call("Other", {{"a", running}}))["ObjectName"], "EACTIVEXOBJECT");
        EXPECT_GT(server.references, before);
    }
    CollectGarbage();
    EXPECT_EQ(server.references, before);
    RevokeActiveObject(registration, nullptr);
    OleUninitialize();
}

// Tells what it was given, and answers nothing.
class ListeningServer : public CountingServer {
  public:
    std::string heard;
    HRESULT WINAPI Invoke(DISPID, REFIID, LCID, WORD, DISPPARAMS* given, VARIANT*, EXCEPINFO*,
                          UINT*) override {
        heard = given->cArgs ? Describe(given->rgvarg[0]) : "";
        return S_OK;
    }

  private:
    static std::string Describe(VARIANT value) {
        if (value.vt & VT_ARRAY) {
            std::string text;
            for (ULONG i = 0; i < value.parray->rgsabound[0].cElements; ++i)
                text += '[' + Describe(static_cast<VARIANT*>(value.parray->pvData)[i]) + ']';
            return text;
        }
        const std::string type = std::to_string(value.vt);
        if (value.vt == VT_DATE) value.vt = VT_R8;  // the number of days
        VARIANT text{};
        if (FAILED(VariantChangeType(&text, &value, 0, VT_BSTR))) return type;
        const std::string described = type + ' ' + corvak::SystemTextFromWide(text.bstrVal);
        VariantClear(&text);
        return described;
    }
};

TEST_F(AutomationTest, HandsOnWhatOtherProgramsUnderstand) {
    ListeningServer server;
    {
        const Object listener(
            (new corvak::EActiveXObject(corvak::ComReference<IDispatch>(&server)))->Handle());
        const std::pair<Thing, const char*> rows[] = {
            {5, "3 5"},
            {1.5, "5 1.5"},
            {uint64_t{7}, "3 7"},
            {Texts{"a", "b"}, "[8 a][8 b]"},
            {Numbers{1, 2}, "[3 1][3 2]"},
            {New("EDateTime", {{"Value", "20240229120000"}}), "7 45351.5"},
            {New("ETimeSpan", {{"Days", 2}}), "5 2"},
            {std::monostate(), "1"},
        };
        for (const auto& [value, heard] : rows) {
            EXPECT_EQ(listener.Set("Value", value), 0);
            EXPECT_EQ(server.heard, heard);
        }
        server.heard = "nothing";
        listener.Set("Value", New("EFileInfo"));
        EXPECT_EQ(server.heard, "nothing");
        EXPECT_EQ(listener["ErrorMsg"], "DISP_E_TYPEMISMATCH ($80020005)");

        // Where a server has nothing, a variable doesn't keep what it held.
        EXPECT_EQ(listener["Value"], std::monostate());
        EXPECT_EQ(lastStatus, 0);
    }
    CollectGarbage();
}
