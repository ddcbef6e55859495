// A new document, and texts written so that a test can compare them.
#pragma once

#include "standin/framemaker/objects/open_files.h"
#include "tests/unit/framemaker/host_fixture.h"

class DocumentFixture : public HostFixture {
  protected:
    static constexpr int32_t endOffset = HostConstant::OBJENDOFFSET;

    void SetUp() override {
        // Lengths are points with 16 bits of fraction, 72 points to the inch. The page of 612 by
        // 792 points is thus 8.5 by 11 inches.
        constexpr HostMetric inch = 72 * 65536;
        document = HostNewCustomDocument(
            {612 * 65536, 792 * 65536, 1, inch / 4, inch, inch, inch, inch, 0, true});
        first = HostGetId(0, document, PropertyCode::FirstPgfInDoc);
    }
    // Closes whatever document names at the end. A test that opens further ones closes them itself
    // or hands one over to this field.
    void TearDown() override { framemaker::CloseAndForget(document); }

    std::string TextOf(HostId paragraph) {
        std::string text;
        HostTextItemList items = HostGetTextItems(document, paragraph, 1, 0);
        // A paragraph may give its text in several items, which are joined here.
        for (uint32_t i = 0; i < items.count; ++i) text += items.items[i].text;
        FreeRecord(items);
        return text;
    }
    // "one|two" for two paragraphs.
    std::string TextFrom(HostId paragraph) {
        std::string text = TextOf(paragraph);
        // The id 0 behind the last paragraph ends the loop.
        while ((paragraph = HostGetId(document, paragraph, PropertyCode::NextPgfInFlow)))
            text += '|' + TextOf(paragraph);
        return text;
    }

    HostId document = 0;
    HostId first = 0;  // paragraph
};
