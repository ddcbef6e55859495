// Hundreds of edits in any order leave a document whose parts fit together: links between
// paragraphs, anchors, and a tree of elements that is the nesting in the text. It is
// the same when it is read from its file.
#include <map>
#include <random>

#include "standin/framemaker/documents/anchors.h"
#include "standin/framemaker/documents/elements.h"
#include "standin/framemaker/files/saved_document.h"
#include "tests/unit/framemaker/document_fixture.h"

namespace {

using namespace framemaker;
using namespace PropertyCode;

class RandomEdits : public DocumentFixture {
  protected:
    int Below(int limit) { return static_cast<int>(random() % limit); }
    HostId Any(HostObjectType type) {
        std::vector<HostId> all;
        for (auto* each = contents->First(type); each; each = contents->Next(each->id))
            all.push_back(each->id);
        return all.empty() ? 0 : all[Below(static_cast<int>(all.size()))];
    }
    HostTextLocation AnyPlace() {
        HostId paragraph = Any(ObjectType::Pgf);
        return {paragraph, Below(FindParagraph(*contents, paragraph)->runs.Length() + 1)};
    }
    void SelectText() {
        HostTextLocation begin = AnyPlace(), end = AnyPlace();
        HostSetTextRange(document, document, TextSelection, {begin, Below(2) ? begin : end});
    }
    void SelectElements() {
        HostId element = Any(ObjectType::Element);
        if (!element) return;
        HostId parent = HostGetId(document, element, ParentElement);
        HostId next = HostGetId(document, element, NextSiblingElement);
        if (next && Below(2)) next = HostGetId(document, next, NextSiblingElement);
        HostSetElementRange(document, document, ElementSelection,
                            {{parent, element, 0}, {parent, next, 0}});
    }

    void Edit(int edit) {
        constexpr HostObjectType deletable[] = {ObjectType::Pgf,    ObjectType::Element,
                                                ObjectType::Marker, ObjectType::Fn,
                                                ObjectType::Tbl,    ObjectType::Var};
        switch (edit) {
            case 0:
                return void(HostAddText(document, AnyPlace(), "ab\nc"));
            case 1:
                return void(HostDeleteText(document, {AnyPlace(), AnyPlace()}));
            case 2:
                return void(HostDeleteObject(document, Any(deletable[Below(6)])));
            case 3:
                return void(HostNewSeriesObject(document, ObjectType::Pgf, Any(ObjectType::Pgf)));
            case 4:
                return void(HostNewAnchoredObject(document, ObjectType::Marker, AnyPlace()));
            case 5:
                return void(HostNewAnchoredObject(document, ObjectType::Fn, AnyPlace()));
            case 6:
                return void(HostNewTable(document, "", 1, 1, 0, 0, AnyPlace()));
            case 7:
                return void(HostNewAnchoredFormattedObject(document, ObjectType::Var, "Page Count",
                                                           AnyPlace()));
            case 8:
                return void(HostNewElement(document, definition, AnyPlace()));
            case 9:
                return SelectText(), void(HostWrapElement(document, definition));
            case 10:
                return SelectText(), void(HostSplitElement(document));
            case 11:
                return SelectText(), void(HostCutSelection(document, 0));
            case 12:
                return SelectText(), void(HostPaste(document, 0));
            case 13:
                return SelectElements(), void(HostDemoteElement(document));
            case 14:
                return SelectElements(), void(HostPromoteElement(document));
            case 15:
                return SelectElements(), void(HostMergeIntoFirst(document));
            case 16:
                return SelectElements(), void(HostMergeIntoLast(document));
            case 17:
                return SelectElements(), void(HostUnwrapElement(document));
        }
    }

    // What is wrong with the text of a flow, cell or footnote; nothing in a sound document.
    std::string Fault(const TextObject& text) {
        std::vector<HostId> open{0};
        std::map<HostId, HostId> lastChild;
        for (const Paragraph* paragraph = text.first; paragraph; paragraph = paragraph->next) {
            if (paragraph->container != &text) return "container";
            if (paragraph->next ? paragraph->next->previous != paragraph ||
                                      paragraph->next->rank <= paragraph->rank
                                : text.last != paragraph)
                return "links of paragraphs";
            for (const auto& run : paragraph->runs.All()) {
                if (!run.item) continue;
                auto* object = static_cast<Anchored*>(contents->Find(run.object));
                if (!object) return "item without an object";
                bool isEnd = IsEndItem(run.item) && !IsSingleItem(run.item);
                if ((isEnd ? object->end : object->begin) != paragraph) return "place of an anchor";
                Anchored* next = NextAnchored(*object);
                if (next && !InTextOrder()(object, next)) return "order of anchors";
                if (object->Type() != ObjectType::Element) continue;
                if (isEnd) {
                    if (open.back() != object->id) return "nesting";
                    if (object->Id(LastChildElement) != lastChild[object->id]) return "last child";
                    open.pop_back();
                    continue;
                }
                HostId previous = std::exchange(lastChild[open.back()], object->id);
                if (object->Id(ParentElement) != open.back()) return "parent";
                if (object->Id(PrevSiblingElement) != previous) return "previous element";
                if (previous && contents->Find(previous)->Id(NextSiblingElement) != object->id)
                    return "next element";
                open.push_back(object->id);
            }
        }
        return open.size() == 1 ? "" : "element without an end";
    }

    std::string Fault() {
        for (HostObjectType type : {ObjectType::Flow, ObjectType::Cell, ObjectType::Fn})
            for (auto* text = contents->First(type); text; text = contents->Next(text->id))
                if (auto fault = Fault(static_cast<TextObject&>(*text)); !fault.empty())
                    return fault;
        return "";
    }

    std::mt19937 random;
    Contents* contents = nullptr;
    HostId definition = 0;
};

TEST_F(RandomEdits, LeaveADocumentWhole) {
    for (int round = 0; round < 40; ++round) {
        TearDown();
        SetUp();
        random.seed(round);
        contents = FindContents(document);
        definition = HostNewNamedObject(document, ObjectType::ElementDef, "Part");
        for (int step = 0; step < 60; ++step) {
            int edit = Below(18);
            Edit(edit);
            ASSERT_EQ(Fault(), "") << "round " << round << ", step " << step << ", edit " << edit;
        }
        std::string saved = SavedText(contents->file);
        CloseAndForget(document);
        framemaker::Object& copy = OpenNew(ObjectType::Doc, false);
        document = copy.id;
        contents = copy.contents.get();
        ASSERT_TRUE(ReadSaved(saved, copy)) << "round " << round;
        ASSERT_EQ(Fault(), "") << "file of round " << round;
        ASSERT_TRUE(SavedText(copy) == saved) << "round " << round;
    }
}

}  // namespace
