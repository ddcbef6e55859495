// Books and conditions, called as the engine calls them.
#include "tests/unit/framemaker/host_fixture.h"

namespace {

using namespace PropertyCode;

class Books : public HostFixture {
  protected:
    HostId Add(const char* name) { return HostNewBookComponent(book, name, {}, 0); }
    std::string Names() {
        return Walk(book, HostGetId(0, book, FirstComponentInBook), NextBookComponentInDFSOrder);
    }

    HostId book = HostNewBook();
};

TEST_F(Books, ComponentsKeepTheirOrder) {
    HostId one = Add("one");
    HostId two = Add("two");
    HostId three = Add("three");
    EXPECT_EQ(Names(), "one two three");
    HostId zero = HostNewSeriesObject(book, ObjectType::BookComponent, 0);
    HostSetString(book, zero, Name, "zero");
    EXPECT_EQ(Names(), "zero one two three");
    HostMoveComponent(book, one, 1);
    EXPECT_EQ(Names(), "zero two one three");
    HostMoveComponent(book, three, -99);
    EXPECT_EQ(Names(), "three zero two one");
    EXPECT_EQ(HostDeleteObject(book, two), 0);
    EXPECT_EQ(Names(), "three zero one");
    EXPECT_EQ(HostGetId(book, one, PrevBookComponentInDFSOrder), zero);
    EXPECT_EQ(HostGetInt(0, book, BookIsModified), 1);
}

TEST_F(Books, TheLatestBookIsActive) {
    EXPECT_EQ(HostGetId(0, 0, ActiveBook), book);
    HostId other = HostNewBook();
    EXPECT_EQ(HostGetId(0, 0, ActiveBook), other);
    EXPECT_EQ(HostGetId(0, book, NextOpenBookInSession), other);
    HostSetId(0, 0, ActiveBook, book);
    EXPECT_EQ(HostGetId(0, 0, ActiveBook), book);
}

TEST_F(Books, ConditionalSettingsAndExpressions) {
    char* changes[] = {const_cast<char*>("print"), const_cast<char*>("\"paper\"")};
    HostPropVal entry{{ExpressionParameter::AddEditExpressions, nullptr}, {.type = 6}};
    entry.value.strings = {2, changes};
    HostApplyBookBuildExpressions(book, {1, &entry});
    EXPECT_EQ(TextAndFree(HostGetBookBuildExpression(book, "print")), "\"paper\"");
    EXPECT_EQ(TextAndFree(HostGetBookBuildExpression(book, "web")), "null");
    EXPECT_EQ(HostError(), HostErrors::ExpressionNotFound);

    entry = {{ConditionalSetting::ShowState, nullptr}, {.type = 1, .integer = 1}};
    HostApplyBookConditionalSettings(book, {1, &entry});
    HostPropValList settings = HostGetBookConditionalSettings(book);
    ASSERT_EQ(settings.count, 1u);
    EXPECT_EQ(settings.items[0].value.integer, 1);
    FreeRecord(settings);
}

TEST_F(Books, WorkThatTheHostOnlyNotesIsAnnounced) {
    session.client.notify = [](int32_t code, uint32_t, const char*, int32_t) {
        HostPrintToConsole((std::to_string(code) + " ").c_str());
        if (code == Notification::NotePrePrint) HostSetReply(-10001);
    };
    for (int32_t code = 0; code <= 171; ++code) HostRequestNotification(code, true);
    EXPECT_EQ(HostGenerateBookFiles(book, false, false), 0);
    EXPECT_EQ(HostPrint(book), HostErrors::CanceledByClient);
    EXPECT_EQ(HostPrint(book + 99), HostErrors::BadDocId);
    EXPECT_EQ(session.console, "78 79 48 ");
}

TEST_F(Books, DefaultListsHoldEveryParameter) {
    HostPropValList list = HostGetSaveDefaults();
    EXPECT_EQ(list.count, 84u);
    FreeRecord(list);
}

}  // namespace
