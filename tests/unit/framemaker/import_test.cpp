// Files that go into a document, and what documents take over from each other.
#include <span>

#include "base/strings.h"
#include "hostkit/error_word.h"
#include "hostkit/metrics.h"
#include "tests/unit/framemaker/file_fixture.h"

namespace {

using namespace PropertyCode;
using namespace std::string_literals;

// Brings text, documents, tables and graphics into a document, then carries formats from one
// document to another, and checks ids, status codes and contents. Import makes one call with the
// host's defaults and the given numbers, and leaves the status codes in the fixture. Text or a
// document taken in by copy gives the id 0, while by reference the inset is returned. The tests of
// formats reopen a saved file as a new document and put it into `document`, so they keep the
// former id to read from and to close.
class Imports : public FileFixture {
  protected:
    // Overwrites the status of the import before, so a test must look at that first.
    HostId Import(const char* name, int32_t offset, Numbers numbers = {}) {
        Parameters import(HostGetImportDefaults(), numbers);
        HostId id = HostImport(document, {first, offset}, Path(name).c_str(), import.list.record,
                               &import.returned.record);
        status = import.Status();
        return id;
    }
    static constexpr std::pair<int32_t, int32_t> byReference{ImportParameter::HowToImport,
                                                             HostConstant::DoByRef};
};

TEST_F(Imports, TextGoesInOrStaysAnInset) {
    // A carriage return with a line feed makes a single paragraph break.
    Store("a.txt", "one\r\ntwo");
    HostAddText(document, {first, 0}, "<>");
    EXPECT_EQ(Import("a.txt", 1), 0u);
    EXPECT_EQ(status,
              (std::vector<int32_t>{ImportStatus::ImportedText, ImportStatus::ImportedByCopy}));
    EXPECT_EQ(TextFrom(first), "<one|two>");
    HostId inset = Import("a.txt", 1, {byReference});
    EXPECT_EQ(HostTypeOf(inset), static_cast<HostObjectType>(ObjectType::TiText));
    // The inset goes in at 1, before the copy already there, so its last paragraph runs into the
    // copy's first one: "twoone".
    EXPECT_EQ(TextFrom(first), "<one|twoone|two>");
    EXPECT_EQ(TextAndFree(HostGetString(document, inset, TiFile)), Path("a.txt"));
    HostDeleteObject(document, inset);
    // Deleting the inset takes its text along and closes the gap.
    EXPECT_EQ(TextFrom(first), "<one|two>");
}

TEST_F(Imports, DocumentsGoInWithTheirFormats) {
    HostAddText(document, {first, 0}, "one\ntwo");
    HostSetString(document, first, Name, "Title");
    HostNewAnchoredObject(document, ObjectType::Marker, {first, 1});
    // The file holds the state before the imports, so each of them adds the same "one|two".
    Save(document, "a.fm");
    EXPECT_EQ(Import("a.fm", 0), 0u);
    EXPECT_EQ(TextFrom(first), "one|twoone|two");
    HostId inset = Import("a.fm", 0, {byReference});
    EXPECT_EQ(HostTypeOf(inset), static_cast<HostObjectType>(ObjectType::TiFlow));
    EXPECT_EQ(TextFrom(first), "one|twoone|twoone|two");
    EXPECT_EQ(TextAndFree(HostGetString(document, first, Name)), "Title");
    // The file read for an import mustn't stay behind as an open document.
    EXPECT_EQ(HostGetId(0, document, NextOpenDocInSession), 0u);
    // Markers don't show in the text compared above, so they are counted: the original, the one
    // copied and the one in the inset.
    int markers = 0;
    for (HostId marker = HostGetId(document, document, FirstMarkerInDoc); marker;
         marker = HostGetId(document, marker, NextMarkerInDoc))
        ++markers;
    EXPECT_EQ(markers, 3);
}

TEST_F(Imports, TextBecomesATable) {
    // By default a line makes a row and a tab starts a new cell. The widest row sets the number of
    // columns and shorter ones get empty cells, so "c" becomes "c,". A heading row takes the first
    // line, unless it is to stay empty, which adds a row. With NumColumns each paragraph fills one
    // cell instead, and the tab stays inside it as the character \b.
    const struct {
        Numbers parameters;
        const char* cells;
    } cases[] = {
        {{}, "a,b|c,|d,"},
        {{{ImportParameter::TblNumHeadingRows, 1}}, "a,b|c,|d,"},
        {{{ImportParameter::TblNumHeadingRows, 1}, {ImportParameter::LeaveHeadingRowsEmpty, 1}},
         ",|a,b|c,|d,"},
        {{{ImportParameter::NumColumns, 2}}, "a\bb,c|d,"},
    };
    Store("a.txt", "a\tb\nc\nd");
    for (auto& [parameters, cells] : cases) {
        Parameters import(HostGetImportDefaults(), parameters);
        // The entry is changed in the list itself, which is then passed on to the import.
        for (HostPropVal& entry : std::span(import.list.record.items, import.list.record.count))
            if (entry.identifier.number == ImportParameter::HowToImport)
                entry.value.integer = HostConstant::DoImportAsTable;
        // The tables pile up in the same paragraph, but the walk below starts from the returned id
        // and so sees only the new one.
        const HostId table = HostImport(document, {first, 0}, Path("a.txt").c_str(),
                                        import.list.record, &import.returned.record);
        EXPECT_EQ(import.Status(), std::vector<int32_t>{ImportStatus::ImportedTextTable});
        std::string text;
        for (HostId row = HostGetId(document, table, FirstRowInTbl); row;
             row = HostGetId(document, row, NextRowInTbl)) {
            // An empty text marks the first row. That holds even for a row of empty cells, because
            // its second cell adds a comma.
            text += text.empty() ? "" : "|";
            for (HostId cell = HostGetId(document, row, FirstCellInRow); cell;
                 cell = HostGetId(document, cell, NextCellInRow)) {
                if (HostGetId(document, cell, PrevCellInRow)) text += ',';
                text += TextFrom(HostGetId(document, cell, FirstPgf));
            }
        }
        EXPECT_EQ(text, cells);
    }
}

TEST_F(Imports, GraphicsStandInAnchoredFrames) {
    // The length is given because the data ends in a zero byte, which would be lost if the literal
    // were read as a C string.
    Store("a.gif", std::string("GIF89a\0", 7));
    HostId inset = Import("a.gif", 0, {byReference});
    EXPECT_EQ(TextAndFree(HostGetString(document, inset, InsetFile)), Path("a.gif"));
    HostId frame = HostGetId(document, inset, FrameParent);
    // The import made this frame itself and anchored it in the paragraph named as the place.
    EXPECT_EQ(HostGetTextLocation(document, frame, TextLoc).object, first);

    Parameters exported(HostGetExportDefaults());
    const auto exportIt = [&] {
        // Frees the list of the call before, which the next call would overwrite.
        FreeRecord(exported.returned.record);
        return HostExport(document, inset, Path("b.gif").c_str(), exported.list.record,
                          &exported.returned.record);
    };
    // The default file type isn't accepted for this export, and the refusal must leave no file
    // behind.
    EXPECT_EQ(exportIt(), HostErrors::BadFilterType);
    EXPECT_EQ(exported.Status(), std::vector<int32_t>{ExportStatus::InvalidExportFilter});
    EXPECT_FALSE(std::filesystem::exists(Path("b.gif")));
    // The list owns its texts, so the new hint has to be an allocated copy, and the old one is
    // freed as it is swapped out.
    for (HostPropVal& each : std::span(exported.list.record.items, exported.list.record.count))
        if (each.identifier.number == ExportParameter::ExportFileTypeHint)
            HostFree(std::exchange(each.value.text, StrDup("Export  GIF  image")));
    EXPECT_EQ(exportIt(), 0);
    EXPECT_NE(Stored("b.gif"), "");
}

TEST_F(Imports, GraphicsAreAsLargeAsTheirPictures) {
    // The suffix s keeps the zero bytes inside the data, at which a plain literal would be cut
    // off.
    const std::pair<const char*, std::string> pictures[] = {
        {"a.png", "\x89PNG\r\n\x1A\n\0\0\0\rIHDR\0\0\1\0\0\0\0\x48"s},
        {"a.gif", "GIF89a\0\1\x48\0"s},
        {"a.bmp", "BM" + std::string(16, 0) + "\0\1\0\0\xB8\xFF\xFF\xFF"s},
        {"a.jpg", "\xFF\xD8\xFF\xE0\0\4xx\xFF\xC0\0\x11\x8\0\x48\1\0"s},
    };
    for (const auto& [name, bytes] : pictures) {
        Store(name, bytes);
        // At 144 dots to the inch a dot is half a point, so pictures of 256 by 72 dots come to 128
        // by 36 points.
        const HostId inset = Import(name, 0, {byReference, {ImportParameter::GraphicDpi, 144}});
        // The frame must be exactly as large as the graphic, with no margin round it.
        for (HostId object : {inset, HostGetId(document, inset, FrameParent)}) {
            EXPECT_EQ(HostGetMetric(document, object, Width), 128 * HostOnePoint) << name;
            EXPECT_EQ(HostGetMetric(document, object, Height), 36 * HostOnePoint) << name;
        }
    }
}

TEST_F(Imports, WhatCannotGoInLeavesTheDocument) {
    Store("a.txt", "text");
    // Saving leaves the document unmodified, which the last check in the loop needs to show that a
    // failed import changed nothing.
    Save(document, "a.fm");
    // Offset 7 lies beyond the end of the empty paragraph, so that case fails although its file
    // can be read.
    const struct {
        const char* file;
        int32_t offset;
        Numbers parameters;
        int32_t error;
        int32_t status;
    } cases[] = {
        {"none.txt", 0, {}, HostErrors::MissingFile, ImportStatus::ImportFileNotReadable},
        {"a.txt", 7, {}, HostErrors::OffsetNotFound, ImportStatus::InsertionPointNotInText},
        {"a.fm",
         0,
         {{ImportParameter::DisallowDoc, 1}},
         HostErrors::BadFileType,
         ImportStatus::DisallowedImportType},
        {"",
         0,
         {{ImportParameter::ShowBrowser, 1}},
         HostErrors::Canceled,
         ImportStatus::CancelImportBrowser},
    };
    for (auto& [file, offset, parameters, error, code] : cases) {
        // Without this an error from the case before could pass for the one expected here.
        session.error = 0;
        EXPECT_EQ(Import(file, offset, parameters), 0u) << file;
        EXPECT_EQ(HostError(), error) << file;
        EXPECT_EQ(status, std::vector<int32_t>{code}) << file;
        EXPECT_EQ(HostGetInt(document, document, DocIsModified), 0) << file;
    }
}

TEST_F(Imports, ParagraphsFollowTheirFormats) {
    constexpr uint32_t paragraphs = 1, removeExceptions = 32768;
    HostAddText(document, {first, 0}, "a\nb");
    const HostId second = HostGetId(document, first, NextPgfInFlow);
    HostSetMetric(document, second, FontSize, 5 << 16);  // its own
    Save(document, "target.fm");
    const HostId body = HostGetNamedObject(document, ObjectType::PgfFmt, "Body");
    // Changed only after saving, so the file still has the old size and the import has something
    // to bring.
    HostSetMetric(document, body, FontSize, 20 << 16);
    const HostId source = document;
    Parameters open(HostGetOpenDefaults(), {{OpenParameter::NewDoc, 1}});
    // The ids first and second serve for the reopened document too, since paragraphs keep theirs
    // in the file.
    document = HostOpen(Path("target.fm").c_str(), open.list.record, &open.returned.record);
    HostImportFormats(document, source, paragraphs);
    // The paragraph without a size of its own follows the format, while second keeps its 5 points.
    EXPECT_EQ(HostGetMetric(document, first, FontSize), 20 << 16);
    EXPECT_EQ(HostGetMetric(document, second, FontSize), 5 << 16);
    // A document can be its own source. Here that drops the exceptions, and second falls back to
    // the 20 points of its format.
    HostImportFormats(document, document, removeExceptions);
    EXPECT_EQ(HostGetMetric(document, second, FontSize), 20 << 16);
    // `document` names the reopened file by now, so the original is closed through source.
    HostClose(source, true);
}

TEST_F(Imports, FormatsAreTakenOverByName) {
    // Saved before the changes below, so the reopened file has none of them.
    Save(document, "other.fm");
    HostId body = HostGetNamedObject(document, ObjectType::PgfFmt, "Body");
    HostId red = HostGetNamedObject(document, ObjectType::Color, "Red");
    HostSetId(document, body, Color, red);
    HostNewNamedObject(document, ObjectType::PgfFmt, "New");
    HostNewNamedObject(document, ObjectType::CharFmt, "Loud");
    HostNewNamedObject(document, ObjectType::MasterPage, "Wide");
    HostId definition = HostNewNamedObject(document, ObjectType::ElementDef, "Item");
    HostId rule = HostNewSubObject(document, definition, TextFmtRules);
    HostId clause = HostNewSubObject(document, rule, FmtRuleClauses);
    HostSetString(document, clause, Specification, "first");
    HostId source = document;
    Parameters open(HostGetOpenDefaults(), {{OpenParameter::NewDoc, 1}});
    document = HostOpen(Path("other.fm").c_str(), open.list.record, &open.returned.record);

    // Character formats aren't asked for, which is why Loud must be missing afterwards.
    constexpr uint32_t paragraphs = 1, pages = 4;
    EXPECT_EQ(HostImportFormats(document, source, paragraphs | pages), 0);
    EXPECT_EQ(HostImportElementDefs(document, source, 0), 0);
    // The color has to be the target's own Red, so the reference is checked against the id found
    // there by name.
    EXPECT_EQ(HostGetId(document, HostGetNamedObject(document, ObjectType::PgfFmt, "Body"), Color),
              HostGetNamedObject(document, ObjectType::Color, "Red"));
    EXPECT_NE(HostGetNamedObject(document, ObjectType::PgfFmt, "New"), 0u);
    EXPECT_NE(HostGetNamedObject(document, ObjectType::MasterPage, "Wide"), 0u);
    EXPECT_EQ(HostGetNamedObject(document, ObjectType::CharFmt, "Loud"), 0u);
    HostId copy = HostGetNamedObject(document, ObjectType::ElementDef, "Item");
    // Rules and clauses are objects of their own, so the copy must reach down through both levels
    // and give them ids that are valid in the target.
    OwnedRecord<HostIntList> rules(HostGetInts(document, copy, TextFmtRules));
    // Ends the test when there is no rule, as item 0 is read next.
    ASSERT_EQ(rules.record.count, 1u);
    OwnedRecord<HostIntList> clauses(HostGetInts(document, rules.record.items[0], FmtRuleClauses));
    ASSERT_EQ(clauses.record.count, 1u);
    EXPECT_EQ(TextAndFree(HostGetString(document, clauses.record.items[0], Specification)),
              "first");
    HostClose(source, true);
}

}  // namespace
