// Books and conditions, called as the engine calls them.
#include "hostkit/error_word.h"
#include "hostkit/files.h"
#include "tests/unit/framemaker/file_fixture.h"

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

// An element goes with all that is below it.
TEST_F(Books, ElementsGoWithTheirChildren) {
    const HostId definition = HostNewNamedObject(book, ObjectType::ElementDef, "Part");
    const HostId root = HostNewElementInHierarchy(book, definition, {});
    const HostId part = HostNewElementInHierarchy(book, definition, {root, 0, 0});
    const HostId child = HostNewElementInHierarchy(book, definition, {part, 0, 0});
    EXPECT_EQ(HostDeleteObject(book, part), 0);
    EXPECT_FALSE(HostIsValidObject(book, child));
    const HostElementRange gone{{part, child, 0}, {part, 0, 0}};
    EXPECT_NE(HostSetElementRange(book, book, ElementSelection, gone), 0);
    EXPECT_NE(HostPromoteElement(book), 0);
}

// ---- Updating ----

class BookUpdates : public FileFixture {
  protected:
    void SetUp() override {
        FileFixture::SetUp();
        HostClose(document, true);
        book = HostNewBook();
        Save(book, "book.book");
    }
    void TearDown() override {
        HostClose(0, true);
        FileFixture::TearDown();
    }
    // "Title:text" for each paragraph; the tag is optional.
    void Write(const char* name, const std::vector<std::string>& paragraphs, int markers = 0) {
        document = HostNewCustomDocument({612 << 16, 792 << 16, 1, 0, 0, 0, 0, 0, 0, false});
        HostId paragraph = HostGetId(document, document, FirstPgfInDoc);
        for (const std::string& text : paragraphs) {
            const size_t colon = text.find(':');
            if (&text != &paragraphs.front())
                paragraph = HostNewSeriesObject(document, ObjectType::Pgf, paragraph);
            HostSetString(document, paragraph, PropertyCode::Name, text.substr(0, colon).c_str());
            HostAddText(document, {paragraph, 0}, text.substr(colon + 1).c_str());
        }
        for (; markers < static_cast<int>(indexed.size()); ++markers) {
            const HostId marker =
                HostNewAnchoredObject(document, ObjectType::Marker, {paragraph, 0});
            HostSetId(document, marker, MarkerTypeId,
                      HostGetNamedObject(document, ObjectType::MarkerType, "Index"));
            HostSetString(document, marker, MarkerText, indexed[markers].c_str());
        }
        Save(document, name);
        HostClose(document, true);
        HostNewBookComponent(book, name, {}, 0);
    }
    HostId AddList(const char* name, int32_t type, std::vector<const char*> tags) {
        const HostId component = HostNewBookComponent(book, name, {}, 0);
        HostSetInt(book, component, BookComponentType, type);
        const HostStringList list{static_cast<uint32_t>(tags.size()),
                                  const_cast<char**>(tags.data())};
        HostSetStrings(book, component, ExtractTags, list);
        return component;
    }
    int32_t Update(Numbers numbers = {}) {
        Parameters update(HostGetUpdateBookDefaults(), numbers);
        const int32_t error = HostUpdateBook(book, update.list.record, &update.returned.record);
        status = update.Status();
        return error;
    }
    std::string TextOfFile(const char* name) {
        document = Open(name);
        return document ? TextFrom(HostGetId(document, document, FirstPgfInDoc)) : "none";
    }

    HostId book = 0;
    std::vector<std::string> indexed;
};

TEST_F(BookUpdates, ListsHaveTheEntriesOfAllFiles) {
    Write("one.fm", {"Title:First", "Body:text", "Head:A"});
    Write("two.fm", {"Title:Second", "Head:B"});
    HostSetInt(book, HostGetId(0, book, FirstComponentInBook), PageNumStyle,
               HostConstant::PAGENUMROMANLC);
    AddList("toc.fm", HostConstant::BKTOC, {"Title", "Head"});
    AddList("heads.fm", HostConstant::BKLISTPGFALPHA, {"Title"});
    EXPECT_EQ(Update({{UpdateBookParameter::MakeVisible, 0}}), 0);
    EXPECT_EQ(HostGetId(0, 0, FirstOpenDoc), 0u);
    EXPECT_EQ(TextOfFile("toc.fm"), "First i|A i|Second 2|B 2");
    const HostId entry = HostGetId(document, document, FirstPgfInDoc);
    EXPECT_EQ(TextAndFree(HostGetString(document, entry, PropertyCode::Name)), "TitleTOC");
    EXPECT_EQ(TextOfFile("heads.fm"), "First i|Second 2");

    // Made anew, with the formats that the file has for its entries, and shown.
    HostId format = HostGetNamedObject(document, ObjectType::PgfFmt, "TitleAPL");
    HostSetInt(document, format, KeepWithNext, 1);
    Write("three.fm", {"Title:Before"});
    EXPECT_EQ(HostGenerateBookFiles(book, false, true), 0);
    EXPECT_EQ(TextOfFile("heads.fm"), "Before 1|First i|Second 2");
    EXPECT_EQ(HostGetInt(document, HostGetId(document, document, FirstPgfInDoc), KeepWithNext), 1);
}

TEST_F(BookUpdates, AnIndexIsSortedAndHasLevels) {
    indexed = {
        "pears",     "apples:red;Fruit",       "apples", "<$startrange>figs", "\\:colon", "7up",
        "zebra[aa]", "<$nopage>nuts:see fruit"};
    Write("one.fm", {"Body:x"});
    indexed = {"apples:green", "<$endrange>figs", "pears", "fruit<Emphasis>s", "\x80pfel"};
    Write("two.fm", {"Body:y"});
    AddList("index.fm", HostConstant::BKINDEXSTAN, {});
    EXPECT_EQ(Update(), 0);
    EXPECT_EQ(TextOfFile("index.fm"),
              "Symbols|:colon 1|Numerics|7up 1|A|zebra 1|\x80"
              "pfel 2|apples 1|green 2|red 1|F|figs 1\xD0"
              "2|Fruit 1|fruits 2|N|nuts|see fruit|P|pears 1, 2");
}

TEST_F(BookUpdates, NumbersGoOnFromFileToFile) {
    for (const char* name : {"one.fm", "two.fm", "three.fm"}) Write(name, {"Head:h", "Head:i"});
    const HostId second =
        HostGetId(book, HostGetId(0, book, FirstComponentInBook), NextComponentInBook);
    HostSetInt(book, second, PgfNumComputeMethod, HostConstant::NUMRESTART);
    HostSetInt(book, second, ChapterNumStyle, HostConstant::NUMSTYLEROMANUC);
    for (const char* name : {"one.fm", "two.fm", "three.fm"}) {
        document = Open(name);
        for (HostId one = HostGetId(document, document, FirstPgfInDoc); one;
             one = HostGetId(document, one, NextPgfInDoc)) {
            HostSetInt(document, one, PgfIsAutoNum, 1);
            HostSetString(document, one, AutoNumString, "<$chapnum>.<n+>\\t");
        }
        Save(document, name);
        HostClose(document, true);
    }
    EXPECT_EQ(Update(), 0);
    const std::pair<const char*, const char*> files[] = {
        {"one.fm", "1.2\b"}, {"two.fm", "II.2\b"}, {"three.fm", "3.4\b"}};
    int32_t number = 0;
    for (auto [name, last] : files) {
        document = Open(name);
        EXPECT_EQ(HostGetInt(document, document, ChapterNumber), ++number);
        EXPECT_EQ(HostGetInt(document, document, FirstPageNum), number);
        const HostId paragraph =
            HostGetId(document, HostGetId(document, document, FirstPgfInDoc), NextPgfInDoc);
        EXPECT_EQ(TextAndFree(HostGetString(document, paragraph, PgfNumber)), last);
    }
    EXPECT_EQ(HostGetInt(book, second, ChapterNumber), 2);
}

TEST_F(BookUpdates, ConditionalSettingsReachAllFiles) {
    Write("one.fm", {"Body:x"});
    char* hidden[] = {const_cast<char*>("Comment")};
    HostPropVal entry{{ConditionalSetting::HideConditions, nullptr}, {.type = DataType::Strings}};
    entry.value.strings = {1, hidden};
    EXPECT_EQ(HostApplyBookConditionalSettings(book, {1, &entry}), 0);
    document = Open("one.fm");
    const HostId comment = HostGetNamedObject(document, ObjectType::CondFmt, "Comment");
    EXPECT_EQ(HostGetInt(document, comment, CondFmtIsShown), 0);
    HostNewBookComponent(book, "missing.fm", {}, 0);
    EXPECT_EQ(HostApplyBookConditionalSettings(book, {1, &entry}),
              HostErrors::CannotApplyToComponents);
}

TEST_F(BookUpdates, AMissingFileLeavesAllAsItWas) {
    Write("one.fm", {"Title:First"});
    HostNewBookComponent(book, "missing.fm", {}, 0);
    AddList("toc.fm", HostConstant::BKTOC, {"Title"});
    const std::string before = Stored("one.fm");
    EXPECT_EQ(Update(), HostErrors::MissingFile);
    EXPECT_EQ(status, std::vector<int32_t>{UpdateBookStatus::FileInBookNotOpened});
    EXPECT_EQ(Stored("one.fm"), before);
    EXPECT_FALSE(std::filesystem::exists(Path("toc.fm")));

    HostSetInt(0, book, PrintToFile, 1);
    HostSetString(0, book, PrintFileName, "printed.ps");
    EXPECT_EQ(HostPrint(book), HostErrors::MissingFile);
    EXPECT_FALSE(std::filesystem::exists(Path("printed.ps")));
}

TEST_F(BookUpdates, AListReplacesNoOtherFile) {
    Write("one.fm", {"Title:First"});
    AddList("toc.fm", HostConstant::BKTOC, {"Title"});
    const std::string picture("\x89PNG\0\1\2", 7);
    Store("toc.fm", picture);
    EXPECT_EQ(HostGenerateBookFiles(book, false, false), HostErrors::MissingFile);
    EXPECT_EQ(Stored("toc.fm"), picture);

    std::filesystem::remove(Path("toc.fm"));
    EXPECT_EQ(HostGenerateBookFiles(book, false, false), 0);
    const std::string list = Stored("toc.fm");
    using std::filesystem::perms;
    std::filesystem::permissions(Path("toc.fm"), perms::owner_read);
    EXPECT_EQ(HostGenerateBookFiles(book, false, false), HostErrors::SystemError);
    EXPECT_EQ(Stored("toc.fm"), list);
    std::filesystem::permissions(Path("toc.fm"), perms::owner_all);
}

TEST_F(BookUpdates, BooksCanBeSavedAsTheirText) {
    Write("one.fm", {"Title:First"});
    Write("two.fm", {"Title:Second"});
    for (int32_t type : {HostConstant::SaveFmtPdf, HostConstant::SaveFmtText}) {
        EXPECT_EQ(Save(book, "book.txt", {{SaveParameter::FileType, type}}), book);
        EXPECT_EQ(Stored("book.txt"), "First\r\nSecond\r\n");
    }
    // Without one of its files it would be another book.
    std::filesystem::remove(Path("two.fm"));
    EXPECT_EQ(Save(book, "book.txt", {{SaveParameter::FileType, HostConstant::SaveFmtPdf}}), 0u);
    EXPECT_EQ(HostError(), HostErrors::MissingFile);
    EXPECT_EQ(Stored("book.txt"), "First\r\nSecond\r\n");
    EXPECT_EQ(TextAndFree(HostGetString(book, book, PropertyCode::Name)), Path("book.book"));
}

// What isn't FrameMaker's own stays what it is, whatever the update changes.
TEST_F(BookUpdates, TextsStayTexts) {
    Write("one.fm", {"Title:First"});
    Store("two.txt", "Second");
    HostNewBookComponent(book, "two.txt", {}, 0);
    EXPECT_EQ(Update(), 0);
    EXPECT_EQ(Stored("two.txt"), "Second");
}

TEST_F(BookUpdates, AListThatCannotBeWrittenIsTold) {
    Write("one.fm", {"Title:First"});
    AddList("toc.fm", HostConstant::BKTOC, {"Title"});
    Update({{UpdateBookParameter::MakeVisible, 0}});
    const std::string before = Stored("toc.fm");
    HostFailNext(HostChannelCall::Write);
    const Numbers onlyLists = {{UpdateBookParameter::UpdateBookNumbering, 0},
                               {UpdateBookParameter::UpdateBookTextReferences, 0},
                               {UpdateBookParameter::MakeVisible, 0}};
    EXPECT_EQ(Update(onlyLists), HostErrors::SystemError);
    EXPECT_EQ(status, std::vector<int32_t>{UpdateBookStatus::FileInBookNotSaved});
    EXPECT_EQ(Stored("toc.fm"), before);
}

TEST_F(BookUpdates, ComparedBooksTellOfTheirFiles) {
    Write("one.fm", {"Title:First"});
    Write("two.fm", {"Title:Second"});
    const HostId older = book;
    book = HostNewBook();
    Write("three.fm", {"Title:Third"});
    HostNewBookComponent(book, Path("two.fm").c_str(), {}, 0);
    Save(book, "other.book");
    const HostComparison made = HostCompareDocuments(older, book, 0, "", "", "", 75);
    document = made.summary;
    EXPECT_EQ(TextFrom(HostGetId(document, document, FirstPgfInDoc)),
              "Deleted file: one.fm|Inserted file: three.fm|File: " + Path("two.fm") +
                  "|Insertions: 0, deletions: 0");
    document = made.composite;
    EXPECT_EQ(TextFrom(HostGetId(document, document, FirstPgfInDoc)), "Second");
}

}  // namespace
