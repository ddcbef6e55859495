#include "host/operations/host_calls.h"
#include "base/program_info.h"

#include <gtest/gtest.h>

#include "host/operations/objects.h"
#include "host/symbols/numbers.h"
#include "hostkit/error_word.h"
#include "tests/unit/operations/fake_host.h"
#include "values/list_values.h"

namespace {

std::string received;

// E acute is E9 for Windows and 8E for the host.
class HostCalls : public testing::Test {
  protected:
    void SetUp() override {
        received.clear();
        programServices.usesPlatformEncoding = [] { return true; };
        host.calls.Alert = [](const char* text, int32_t style) {
            received = text;
            return style;
        };
        host.calls.GetString = [](HostId, HostId, HostProperty) { return StrDup("caf\x8E"); };
    }
    FakeHost host;
};

TEST_F(HostCalls, ConvertTextsBothWaysWhenTheRunWantsIt) {
    EXPECT_EQ(ConvAlert("caf\xE9", 3), 3);
    EXPECT_EQ(received, "caf\x8E");
    EXPECT_STREQ(HeapText(ConvGetString(1, 2, 3)).get(), "caf\xE9");

    programServices.usesPlatformEncoding = [] { return false; };
    ConvAlert("caf\xE9", 3);
    EXPECT_EQ(received, "caf\xE9");

    programServices.usesPlatformEncoding = [] { return true; };
    textSettings.EncodingMode = EncodingModes::Utf8;
    EXPECT_STREQ(HeapText(ConvGetString(1, 2, 3)).get(), "caf\x8E");
}

TEST_F(HostCalls, LeaveTheCallersListsAlone) {
    host.calls.SetProps = [](HostId, HostId, const HostPropValList& list) {
        received = list.items[0].value.attributesEx.items[0].originalValues.items[0];
        return 0;
    };
    HostAttributeEx attribute = {};
    InsertIntoList(attribute.originalValues, "\xE9");
    HostPropVal property = {{1, nullptr}, {DataType::AttributesEx, {}}};
    InsertIntoList(property.value.attributesEx, attribute);
    HostPropValList list = {1, &property};

    ConvSetProps(1, 2, list);
    EXPECT_EQ(received, "\x8E");
    EXPECT_STREQ(property.value.attributesEx.items[0].originalValues.items[0], "\xE9");
    FreeRecord(property);
    FreeRecord(attribute);
}

TEST_F(HostCalls, ConvertResultsThatComeThroughPointers) {
    host.calls.Open = [](const char* file, const HostPropValList&, HostPropValList* returned) {
        HostPropVal name = {{1, nullptr}, {DataType::String, {}}};
        name.value.text = const_cast<char*>(file);
        InsertIntoList(*returned, name);
        return HostId{7};
    };
    HostPropValList returned;
    EXPECT_EQ(ConvOpen("\xE9.fm", {}, &returned), 7u);
    ASSERT_EQ(returned.count, 1u);
    EXPECT_STREQ(returned.items[0].value.text, "\xE9.fm");
    FreeRecord(returned);

    host.calls.PromptString = [](char** text, const char*, const char*) {
        *text = StrDup("\x8E");
        return 0;
    };
    char* entered = nullptr;
    ConvPromptString(&entered, "Name", "");
    EXPECT_STREQ(HeapText(entered).get(), "\x8E");
}

TEST_F(HostCalls, SendMessagesWithTheirNuls) {
    host.calls.CallClient = [](const char*, const char* message) {
        received.assign(message, 5);
        return 0;
    };
    SendToClient("StandIn", std::string_view("\xE9\0\xE9", 3));
    EXPECT_EQ(received, std::string("\x8E\0\x8E\0\0", 5));
}

TEST_F(HostCalls, ReadBytesToTheLastChunk) {
    static int32_t chunks;
    chunks = 3;
    host.calls.GetBytes = [](HostId, HostId, HostProperty) {
        HostByteList chunk = {};
        if (chunks-- > 0) InsertIntoList(chunk, 'a' + chunks);
        return chunk;
    };
    HostByteList bytes = GetWholeUBytesProp(1, 2, {3, nullptr});
    EXPECT_EQ(std::string(bytes.items, bytes.items + bytes.count), "cba");
    FreeRecord(bytes);

    // A host that fails and goes on sending.
    host.calls.GetBytesByName = [](HostId, HostId, const char*) {
        HostByteList chunk = {};
        InsertIntoList(chunk, 'x');
        HostSetError(HostErrors::BadPropNum);
        return chunk;
    };
    char name[] = "Facet";
    EXPECT_EQ(GetWholeUBytesProp(1, 2, {0, name}).count, 0u);
}

}  // namespace
