/*
 * Takes documents, books, structured documents and plain texts through saving, closing and opening
 * again, and compares ids, text, stored bytes and status codes. The tests go through Open and Save
 * of the fixture, which leave the host's codes in status, while Stored and Store reach the bytes
 * of a file directly. Some tests make a write fail or let a client close or refuse something in
 * the middle of an operation. A test that closes the fixture's document usually puts another into
 * document, which TearDown closes.
 */
#include <functional>
#include <span>

#include "hostkit/error_word.h"
#include "hostkit/files.h"
#include "standin/framemaker/files/saved_document.h"
#include "tests/checking_heap/checking_heap.h"
#include "tests/unit/framemaker/file_fixture.h"
#include "tests/unit/support/cpu_time.h"

namespace {

using namespace PropertyCode;

using Files = FileFixture;

TEST_F(Files, DocumentsComeBackWhole) {
    // Quotes, a backslash followed by the letter n, and a byte above 127 have to survive being
    // written as text. Only the single line break in the middle makes a new paragraph.
    HostAddText(document, {first, 0}, "one \"two\"\nthree\\n\xE4");
    HostId second = HostGetId(document, first, NextPgfInFlow);
    HostSetString(document, second, Name, "Heading");
    // Offsets 4 to 9 cover the word "two" with its quotes.
    HostSetTextProperty(document, {{first, 4}, {first, 9}},
                        {{FontWeight, nullptr}, {.type = DataType::Integer, .integer = 1}});
    HostId table = HostNewTable(document, "Format A", 3, 2, 1, 0, {second, 2});
    HostId cell = HostGetId(document, HostGetId(document, table, LastRowInTbl), FirstCellInRow);
    HostAddText(document, {cell, 0}, "cell");
    HostNewNamedObject(document, ObjectType::CharFmt, "Loud");
    HostAddBuildExpression(document, "Draft", "\"A\" or \"B\"");
    ASSERT_EQ(Save(document, "a.fm"), document);
    // Saving clears the mark of changes and gives the document the name of the file.
    EXPECT_EQ(HostGetInt(document, document, DocIsModified), 0);
    EXPECT_EQ(TextAndFree(HostGetString(document, document, Name)), Path("a.fm"));
    std::string saved = Stored("a.fm");

    // Opening a file that is open already gives the same document and tells so by the status.
    EXPECT_EQ(Open("a.fm"), document);
    EXPECT_EQ(status, std::vector<int32_t>{OpenStatus::FileAlreadyOpenThisSession});
    HostClose(document, true);
    document = Open("a.fm");
    ASSERT_NE(document, 0u);
    EXPECT_EQ(HostGetId(0, 0, ActiveDoc), document);
    EXPECT_EQ(HostGetInt(document, document, DocIsModified), 0);
    EXPECT_EQ(TextFrom(first), "one \"two\"|three\\n\xE4");
    EXPECT_EQ(TextAndFree(HostGetString(document, second, Name)), "Heading");
    // The table is still anchored behind "th". Its anchor takes a place in the paragraph but adds
    // nothing to the text compared above.
    EXPECT_EQ(HostGetTextLocation(document, table, TextLoc).offset, 2);
    EXPECT_EQ(HostGetInt(document, table, TblNumCols), 3);
    EXPECT_EQ(TextFrom(HostGetId(document, cell, FirstPgf)), "cell");
    EXPECT_NE(HostGetNamedObject(document, ObjectType::CharFmt, "Loud"), 0u);
    EXPECT_EQ(TextAndFree(HostGetBuildExpression(document, "Draft")), "\"A\" or \"B\"");
    Save(document, "a.fm");
    // Saving what was read has to give the same bytes again, so nothing was lost or reordered on
    // the way. Comparing inside EXPECT_TRUE keeps a failure from printing both files whole.
    EXPECT_TRUE(Stored("a.fm") == saved) << Stored("a.fm").substr(0, 1000);

    // An id stays that of the object that had it.
    HostId made = HostNewSeriesObject(document, ObjectType::Pgf, second);
    EXPECT_EQ(HostGetId(document, second, NextPgfInDoc), made);
    HostDeleteObject(document, made);
    Save(document, "a.fm");
    HostClose(document, true);
    document = Open("a.fm");
    // The deleted paragraph had the id made. The next one gets made + 1 even after reopening, so
    // the file must remember which ids were used, not only those still alive.
    EXPECT_EQ(HostNewSeriesObject(document, ObjectType::Pgf, second), made + 1);
}

TEST_F(Files, LargeDocumentsTakeSeconds) {
    const UncheckedBlocks fast;
    constexpr int count = 100000;
    std::string text;
    for (int i = 0; i < count; ++i) text += "Paragraph " + std::to_string(i) + '\n';
    HostAddText(document, {first, 0}, text.c_str());
    // Only saving, closing and opening are measured, not the making of the text.
    const double start = CpuSeconds();
    Save(document, "large.fm");
    HostClose(document, true);
    document = Open("large.fm");
    EXPECT_LT(CpuSeconds() - start, 5);
    // Counting starts at 0, so the second paragraph is "Paragraph 1".
    EXPECT_EQ(TextOf(HostGetId(document, first, NextPgfInDoc)), "Paragraph 1");
}

TEST_F(Files, StructuredDocumentsComeBack) {
    Parameters xml(HostGetNewXmlDocumentDefaults());
    for (HostPropVal& entry : std::span(xml.list.record.items, xml.list.record.count)) {
        if (entry.identifier.number != NewXmlParameter::Doctype) continue;
        // The list owns its values, so the default is freed before another takes its place.
        // Release hands the new string over to the list.
        FreeRecord(entry.value);
        entry.value = framemaker::Value::String("Book").Release();
    }
    HostClose(document, true);
    document = HostNewXmlDocument(xml.list.record, &xml.returned.record);
    EXPECT_EQ(xml.Status(), std::vector<int32_t>{FileSupportStatus::FileSupported});
    HostId root =
        HostGetId(document, HostGetId(document, document, MainFlowInDoc), HighestLevelElement);
    HostId definition = HostGetId(document, root, ElementDef);
    EXPECT_EQ(TextAndFree(HostGetString(document, definition, Name)), "Book");
    HostId child = HostNewElementInHierarchy(document, definition, {root, 0, 0});
    HostTextRange range = HostGetTextRange(document, child, TextRange);
    // The range starts at the beginning of the element, which takes one offset itself. One further
    // is inside.
    HostAddText(document, {range.begin.object, range.begin.offset + 1}, "text");

    Save(document, "a.fm");
    HostClose(document, true);
    document = Open("a.fm");
    EXPECT_EQ(HostGetId(document, root, FirstChildElement), child);
    EXPECT_EQ(HostGetId(document, child, ParentElement), root);
    // The four characters of "text" moved the end of the child, and the file keeps that.
    EXPECT_EQ(HostGetTextRange(document, child, TextRange).end.offset, range.end.offset + 4);
    // The links must also work for changes after reading: root loses its only child.
    HostDeleteObject(document, child);
    EXPECT_EQ(HostGetId(document, root, FirstChildElement), 0u);
}

TEST_F(Files, PlainTextIsRead) {
    Store("a.txt", "one\r\n\r\ntwo\tmore\nthree\r\n");
    HostClose(document, true);
    document = Open("a.txt");
    EXPECT_EQ(status, std::vector<int32_t>{OpenStatus::FileIsText});
    first = HostGetId(document, document, FirstPgfInDoc);
    // An empty line becomes an empty paragraph, the host holds a tab as \b, and the line break at
    // the end of the file opens no further paragraph.
    EXPECT_EQ(TextFrom(first), "one||two\bmore|three");
    HostTextRange cursor = HostGetTextRange(document, document, TextSelection);
    EXPECT_EQ(cursor.end.object, first);
    EXPECT_EQ(cursor.end.offset, 0);
    EXPECT_EQ(HostGetInt(document, document, DocIsModified), 0);
    // With NewDoc the file is read into a second document without a name, instead of giving the
    // one that is open.
    HostId newDocument = Open("a.txt", {{OpenParameter::NewDoc, 1}});
    EXPECT_NE(newDocument, document);
    EXPECT_EQ(TextAndFree(HostGetString(newDocument, newDocument, Name)), "");
    EXPECT_EQ(Save(document, "b.txt", {{SaveParameter::FileType, HostConstant::SaveFmtText}}),
              document);
    // Tabs come back, and each line ends with \r\n, even the one that had a bare \n in the file
    // read.
    EXPECT_EQ(Stored("b.txt"), "one\r\n\r\ntwo\tmore\r\nthree\r\n");
    // Saving in another format writes a copy: the document keeps its own name.
    EXPECT_EQ(TextAndFree(HostGetString(document, document, Name)), Path("a.txt"));
    HostClose(newDocument, true);
}

TEST_F(Files, TextFilesStayTexts) {
    HostClose(document, true);
    // Different line ends, a last line with or without one, single bytes and UTF-8, with and
    // without its byte order mark, an empty file, and markup. Each has to be written in the manner
    // in which it was read.
    for (const std::string bytes :
         {"", "one\n\ntwo\tmore", "one\r\ntwo\r\n", "one\rtwo\r", "\xE4 \xA0 \x80\r\n",
          "\xC3\xA4 \xC2\xA0\n", "\xEF\xBB\xBF\xC3\xA4\r\n", "<!DOCTYPE a []>\n<a>&b;"}) {
        Store("a.sgm", bytes);
        document = Open("a.sgm");
        HostAddText(document, {HostGetId(document, document, FirstPgfInDoc), 0}, "x");
        EXPECT_EQ(Save(document, "a.sgm"), document) << bytes;
        std::string expected = bytes;
        // The mark is three bytes long and stays at the front. So "one\rtwo\r" becomes
        // "xone\rtwo\r", and a text with the mark gets its "x" at position 3.
        expected.insert(bytes.starts_with('\xEF') ? 3 : 0, "x");  // behind the mark
        EXPECT_EQ(Stored("a.sgm"), expected);
        EXPECT_EQ(HostGetInt(document, document, DocIsModified), 0);
        HostClose(document, true);
    }
    // A text has no room for these. The last one is a character that the host lacks.
    const std::function<void()> changes[] = {
        [&] { HostSetString(document, first, Name, "Heading"); },
        [&] { HostSetMetric(document, first, SpaceAbove, 1); },
        [&] {
            HostSetTextProperty(document, {{first, 0}, {first, 1}},
                                {{FontWeight, nullptr}, {.type = DataType::Integer, .integer = 1}});
        },
        [&] {
            HostNewAnchoredObject(document, ObjectType::Marker, {first, 0});
        },
        [&] {
            HostNewTable(document, "Format A", 1, 1, 0, 0, {first, 0});
        },
        [&] {
            const HostId page = HostGetId(document, document, FirstBodyPageInDoc);
            HostNewGraphicObject(document, ObjectType::Rectangle,
                                 HostGetId(document, page, PageFrame));
        },
        [] {},
    };
    // Taken by reference because the address tells which change it is. The last one does nothing,
    // as there the file itself holds the character in question.
    for (const std::function<void()>& change : changes) {
        const std::string bytes = &change == std::end(changes) - 1 ? "\xCE\xA9" : "one";
        Store("a.txt", bytes);
        document = Open("a.txt");
        first = HostGetId(document, document, FirstPgfInDoc);
        change();
        // The host refuses to write rather than drop something silently, and the file keeps its
        // bytes.
        EXPECT_EQ(Save(document, "a.txt"), 0u) << &change - changes;
        EXPECT_EQ(status, std::vector<int32_t>{SaveStatus::CancelSaveExportedFileInvalid});
        EXPECT_EQ(Stored("a.txt"), bytes);
        EXPECT_EQ(Save(document, "a.fm"), document);  // as a document nothing is lost
        HostClose(document, true);
    }
}

TEST_F(Files, BooksFromBeforeHaveTheirListsMade) {
    const HostId made = HostNewBook();
    HostNewBookComponent(made, "toc.fm", {}, 0);
    Save(made, "old.book");
    HostClose(made, true);
    std::string text = Stored("old.book");
    // The text is changed behind the host's back, so the old proof is cut off and a new one is
    // made for the new text.
    text.resize(text.rfind("end "));
    const std::string_view unknownThen = "GenerateInclude";
    // Puts another property's name in place of the first GenerateInclude, so that the book no
    // longer says anything about it.
    text.replace(text.find(unknownThen), unknownThen.size(), "PrintInclude");
    framemaker::AppendProof(text);
    Store("old.book", text);
    const HostId book = Open("old.book");
    // The missing property reads as 1, not as 0.
    EXPECT_EQ(HostGetInt(book, HostGetId(book, book, FirstComponentInBook), GenerateInclude), 1);
    HostClose(book, true);
}

TEST_F(Files, AnOpenFileIsNotReplacedByAnotherDocument) {
    Save(document, "a.fm");
    const std::string stored = Stored("a.fm");
    // Two documents now come from one file, but only the first is open under its name.
    const HostId other = Open("a.fm", {{OpenParameter::NewDoc, 1}});
    EXPECT_EQ(Save(other, "a.fm"), 0u);
    EXPECT_EQ(status, std::vector<int32_t>{SaveStatus::CancelSaveFileIsInUse});
    EXPECT_EQ(Stored("a.fm"), stored);
    HostClose(document, true);
    EXPECT_EQ(Save(other, "a.fm"), other);
    // The first document is closed, and TearDown takes care of the one that is left.
    document = other;
}

TEST_F(Files, WhatCannotBeOpenedIsToldByCodes) {
    Save(document, "good.fm");
    std::string damaged = Stored("good.fm");
    // One changed bit in the middle is enough for the checksum to fail. The file cut after 900
    // bytes has lost its end and gives the same code.
    damaged[damaged.size() / 2] ^= 1;
    Store("damaged.fm", damaged);
    Store("cut.fm", Stored("good.fm").substr(0, 900));
    // The length is given because the string holds zero bytes, at which it would end otherwise.
    Store("picture.gif", std::string("GIF89a\0\0", 8));
    Store("text.txt", "text");
    const struct {
        const char* file;
        Numbers parameters;
        int32_t error;
        int32_t status;
    } cases[] = {
        {"missing.fm", {}, HostErrors::MissingFile, OpenStatus::FileNotReadable},
        {"", {}, HostErrors::MissingFile, OpenStatus::FileNotReadable},
        {"damaged.fm", {}, HostErrors::BadFileType, OpenStatus::ChecksumDamage},
        {"cut.fm", {}, HostErrors::BadFileType, OpenStatus::ChecksumDamage},
        {"picture.gif", {}, HostErrors::BadFileType, OpenStatus::BadFileType},
        {"text.txt",
         {{OpenParameter::DisallowPlainText, 1}},
         HostErrors::BadFileType,
         OpenStatus::DisallowedType},
        {"",
         {{OpenParameter::ShowBrowser, 1}},
         HostErrors::Canceled,
         OpenStatus::CancelFileBrowser},
    };
    for (auto& [file, parameters, error, code] : cases) {
        // An error left from the case before could hide that this one sets none.
        session.error = 0;
        EXPECT_EQ(Open(file, parameters), 0u) << file;
        EXPECT_EQ(HostError(), error) << file;
        EXPECT_EQ(status, std::vector<int32_t>{code}) << file;
        // The fixture's document must have no other behind it, so a failed opening leaves nothing
        // in the list of open ones.
        EXPECT_EQ(HostGetId(document, document, NextOpenDocInSession), 0u) << file;
    }
}

TEST_F(Files, AFailedSaveLeavesTheOldFile) {
    Save(document, "a.fm");
    std::string before = Stored("a.fm");
    HostAddText(document, {first, 0}, "more");
    // The next flush fails, at a time when the host has already written data. The old file must
    // still be whole, and the document must still count as changed.
    HostFailNext(HostChannelCall::Flush);
    EXPECT_EQ(Save(document, "a.fm"), 0u);
    EXPECT_EQ(HostError(), HostErrors::SystemError);
    EXPECT_EQ(status, std::vector<int32_t>{SaveStatus::FileNotWritable});
    EXPECT_EQ(HostGetInt(document, document, DocIsModified), 1);
    EXPECT_TRUE(Stored("a.fm") == before);
    EXPECT_EQ(Count(), 1u);
}

TEST_F(Files, APrintFileThatCannotBeWrittenIsTold) {
    HostAddText(document, {first, 0}, "text");
    HostSetInt(document, document, PrintToFile, 1);
    HostSetString(document, document, PrintFileName, Path("a.prn").c_str());
    EXPECT_EQ(HostPrint(document), 0);
    const std::string before = Stored("a.prn");
    EXPECT_EQ(before.substr(0, 4), "text");
    HostAddText(document, {first, 0}, "more ");
    // The second print fails while writing, and the file of the first has to stay as it was.
    HostFailNext(HostChannelCall::Write);
    EXPECT_EQ(HostPrint(document), HostErrors::SystemError);
    EXPECT_EQ(Stored("a.prn"), before);
}

// The user's answer, whether the document closes, and whether its change is in the file.
TEST_F(Files, ClosingAsksForUnsavedChanges) {
    const struct {
        const char* answer;
        bool closes;
        bool saves;
    } cases[] = {
        {nullptr, true, false}, {"no", true, false}, {"cancel", false, false}, {"yes", true, true}};
    for (auto [answer, closes, saves] : cases) {
        std::string label = answer ? answer : "default";
        Save(document, "a.fm");
        HostAddText(document, {first, 0}, "change");
        // Without a queued answer the dialog gives its default, which closes and drops the change.
        if (answer) session.answers.Queue(framemaker::Dialog::Close, answer);
        EXPECT_EQ(HostClose(document, false), closes ? 0 : HostErrors::Canceled) << label;
        EXPECT_EQ(HostIsValidObject(document, document), !closes) << label;
        EXPECT_EQ(Stored("a.fm").find("change") != std::string::npos, saves) << label;
        // After "cancel" the same document is still open and goes on into the next round.
        if (closes) document = Open("a.fm");
    }
}

TEST_F(Files, TheClientCanCloseADocumentThatIsSavedToBeClosed) {
    Save(document, "a.fm");
    HostAddText(document, {first, 0}, "change");
    session.answers.Queue(framemaker::Dialog::Close, "yes");
    session.wantedNotifications[Notification::NotePostSaveDoc] = true;
    // The client closes the document while HostClose is still busy saving it. When the
    // notification returns, the outer call finds its document gone and still has to report
    // success.
    session.client.notify = [](int32_t, uint32_t saved, const char*, int32_t) {
        HostClose(saved, true);
    };
    EXPECT_EQ(HostClose(document, false), 0);
    EXPECT_FALSE(HostIsValidObject(document, document));
}

TEST_F(Files, TheClientCanCloseADocumentThatChanges) {
    Save(document, "a.fm");
    session.wantedNotifications[Notification::NoteDirtyDoc] = true;
    session.client.notify = [](int32_t, uint32_t changed, const char*, int32_t) {
        HostClose(changed, true);
    };
    // The document disappears during the call, at the notification of its first change. The
    // location returned is still the one behind the six characters of "change".
    EXPECT_EQ(HostAddText(document, {first, 0}, "change").offset, 6);
    EXPECT_FALSE(HostIsValidObject(document, document));
}

TEST_F(Files, TheClientHearsOfFilesAndCanRefuse) {
    // The client is a plain function that cannot capture, so it shares these with the test as
    // statics. They outlive the test and are therefore set anew at its start.
    static std::string heard;
    static int32_t refused;
    heard.clear();
    refused = 0;
    session.client.notify = [](int32_t code, uint32_t, const char* text, int32_t) {
        // A dash behind the code marks a notification that came without a text.
        heard += std::to_string(code) + (*text ? " " : "- ");
        if (code == refused) HostSetReply(-10001);
    };
    session.wantedNotifications.fill(true);
    session.wantedNotifications[Notification::NotePostActiveDocChange] = false;
    session.wantedNotifications[Notification::NoteClientCall] = false;
    Save(document, "a.fm");
    EXPECT_EQ(Save(document, "a.xml"), 0u);  // it has no elements
    HostClose(document, true);
    document = Open("a.fm");
    // The first save gives 5 and 6. The XML save that fails gives 97 without the 98 that follows
    // it when such a save succeeds, as below.
    EXPECT_EQ(heard, "5 6 97 11 40 1 2 ");
    heard.clear();
    Store("a.xml", "<a/>");
    HostNewCustomDocument({.width = 4, .height = 4, .columns = 1});  // nobody has changed it yet
    const HostId xml =
        Open("a.xml", {{OpenParameter::DontNotifyAPIClients, 1}, {OpenParameter::MakeVisible, 0}});
    // DontNotifyAPIClients keeps the opening silent, though the client wants these codes.
    EXPECT_EQ(heard, "");
    EXPECT_EQ(Save(xml, "a.xml"), xml);
    EXPECT_EQ(heard, "97 98 ");
    Store("b.txt", "text");
    // Each pair names the code that the client will refuse and the call that has to fail because
    // of it. HostClose with 0 names no single document, but asks the client as well.
    const std::pair<int32_t, std::function<void()>> refusals[] = {
        {Notification::NotePreOpenDoc, [&] { EXPECT_EQ(Open("b.txt"), 0u); }},
        {Notification::NotePreSaveDoc, [&] { EXPECT_EQ(Save(document, "b.fm"), 0u); }},
        {Notification::NotePreQuitDoc, [&] { EXPECT_NE(HostClose(document, true), 0); }},
        {Notification::NotePreQuitDoc, [&] { EXPECT_NE(HostClose(0, true), 0); }},
    };
    for (auto& [code, refuse] : refusals) {
        refused = code;
        session.error = 0;
        refuse();
        EXPECT_EQ(HostError(), HostErrors::CanceledByClient) << code;
    }
    // The save was refused before anything was written.
    EXPECT_FALSE(std::filesystem::exists(Path("b.fm")));
    // The client would still refuse the closing in TearDown, as refused keeps the last code.
    session.client.notify = nullptr;
}

}  // namespace
