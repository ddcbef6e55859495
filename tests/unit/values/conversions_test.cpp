// Values turned into other types, into texts, and ordered.
#include "values/conversions.h"

#include <gtest/gtest.h>

#include <vector>

#include "base/strings.h"
#include "host/symbols/numbers.h"
#include "hostkit/calls.h"
#include "hostkit/error_word.h"
#include "hostkit/record_copies.h"
#include "hostkit/records.h"
#include "values/called_values.h"
#include "values/data_list.h"
#include "values/data_space.h"
#include "values/engine_services.h"
#include "values/reference.h"

namespace {

// Host records take char*, but these are literals: they may be copied from, never written to or
// freed.
char* Text(const char* text) {
    return const_cast<char*>(text);
}

// The list only points at the array, which has to live as long as the list is used. Its length
// comes from the type of the array.
template <class Item, size_t N>
HostList<Item> ListOf(Item (&items)[N]) {
    return {N, items};
}

// ---- Ways to make values ----

Value Metric(HostMetric metric) {
    return Value::Metric(metric);
}
// The vector ends with this call, so the value must have its own copy of the numbers. The same
// holds for the lists made below.
Value Ints(std::vector<int32_t> numbers) {
    return Value::CopyOf<DataType::Ints>({static_cast<uint32_t>(numbers.size()), numbers.data()});
}
Value Strings(std::vector<const char*> texts) {
    return Value::CopyOf<DataType::Strings>(
        {static_cast<uint32_t>(texts.size()), const_cast<char**>(texts.data())});
}
Value Points(std::vector<HostPoint> points) {
    return Value::CopyOf<DataType::Points>({static_cast<uint32_t>(points.size()), points.data()});
}
Value Id(uint32_t document, uint32_t object) {
    return Value(IdValue{document, object});
}

std::string TextOf(const Value& value) {
    return TextOfValue(nullptr, value);
}

// A document in front with a selection in its paragraph 31, and elements over its text.
namespace Host {
// Expected texts show ids in hex without leading zeros, so these two appear as 4000001 and
// 1F000001.
constexpr HostId document = 0x04000001;
constexpr HostId paragraph = 0x1F000001;
// Read by GetTextRange. The fixture sets it for each test, so a test that clears it doesn't affect
// the next.
bool hasSelection;

// Knows just the active document and the first paragraph; every other property gives the id 0.
HostId GetId(HostId, HostId, HostProperty property) {
    return property == PropertyCode::ActiveDoc       ? document
           : property == PropertyCode::FirstPgfInDoc ? paragraph
                                                     : 0;
}
// With no selection the range is empty and the error word says why, so a caller has to look at the
// error as well.
HostTextRange GetTextRange(HostId, HostId, HostProperty) {
    if (hasSelection) return {{paragraph, 2}, {paragraph, 5}};
    HostSetError(-78);
    return {};
}
// Adds 1 to the offset, and ToElements takes 1 away and puts in the parent 7. A real host needn't
// do so, but these odd numbers in a result prove that the call was made.
HostTextLocation ToText(HostId, const HostElementLocation& location) {
    return {location.child, location.offset + 1};
}
HostElementLocation ToElements(HostId, HostTextLocation location) {
    return {7, location.object, location.offset - 1};
}
}  // namespace Host

// Fills a table of host calls but doesn't connect it: a test works without a host until it calls
// StartHost. Thus one test can check both states.
class Conversions : public testing::Test {
  protected:
    Conversions() {
        // Conversions may only compare this pointer with null or pass it on. There is no object at
        // address 1, so following it would crash.
        engineServices.currentRun = [] { return reinterpret_cast<THRSTR*>(1); };
        // Errors of the host calls land in the fixture itself, not in a word shared between tests.
        host_.errorWord = &errorWord_;
        host_.GetId = Host::GetId;
        host_.GetTextRange = Host::GetTextRange;
        host_.ElementToTextLocation = Host::ToText;
        host_.TextToElementLocation = Host::ToElements;
        Host::hasSelection = true;
    }
    // The global pointer leads into this object, so it has to be cleared before the object goes,
    // or later tests would call through a dead table.
    ~Conversions() override {
        hostCalls = nullptr;
        engineServices = {};
    }
    void StartHost() { hostCalls = &host_; }

    int32_t errorWord_ = 0;
    HostCallTable host_{};
};

// One row of a table of conversions. A row that expects an error has a null text, and rows without
// an error code expect 0.
struct ConversionCase {
    Value source;
    uint32_t target;
    const char* text;  // of the result; null: none
    int32_t error = 0;
};

// Converts each source and compares status and text. It also takes the text of the source before
// and after, so a conversion that changes its input is caught.
void Check(std::initializer_list<ConversionCase> cases) {
    for (const ConversionCase& each : cases) {
        SCOPED_TRACE(TextOf(each.source) + " to " + std::to_string(each.target));
        const std::string before = TextOf(each.source);
        const Result converted = ConvertValue(nullptr, each.target, each.source);
        EXPECT_EQ(converted.Status(), each.error);
        // The result is read only when there is one. A failure counts as an empty text, and the
        // status above tells it from a success that is empty.
        EXPECT_EQ(converted ? TextOf(*converted) : "", each.text ? each.text : "");
        EXPECT_EQ(TextOf(each.source), before);
    }
}

// Metrics are fixed-point with 65536 to the point: 98304 / 65536 is 1.5, which as an integer is
// cut to 1, just as -1.9 becomes -1. Numbers too large stop at the limit, so 3e9 gives 2147483647.
// Texts are read as far as they are numbers, and a unit counts for metrics: "2in" is 2 * 72 = 144
// points. Lists give their first item, or 0 when empty. An id gives its object, 0x1F000001 =
// 520093697. A handle can't be converted.
TEST_F(Conversions, NumbersAndLengths) {
    Check({
        {Metric(98304), DataType::Integer, "1"},
        {Metric(98304), DataType::Real, "1.500000"},
        {Value(1.5), DataType::Metric, "1.500000pts"},
        {Value(3e9), DataType::Integer, "2147483647"},
        {Value(-1.9), DataType::Integer, "-1"},
        {Value("12abc"), DataType::Integer, "12"},
        {Value(""), DataType::Integer, "0"},
        {Value(" -2.5"), DataType::Real, "-2.500000"},
        {Value("2in"), DataType::Metric, "144.000000pts"},
        {Value("2"), DataType::Metric, "2.000000pts"},
        {Strings({"7", "8"}), DataType::Integer, "7"},
        {Strings({}), DataType::Real, "0.000000"},
        {Ints({-3, 4}), DataType::Metric, "-3.000000pts"},
        {Id(1, 0x1F000001), DataType::Real, "520093697.000000"},
        {Value(), DataType::Integer, "0"},
        {Value(7), DataType::Point, "{x=7.000000,y=7.000000}\n"},
        {Points({{65536, 131072}}), DataType::Point, "{x=1.000000,y=2.000000}\n"},
        {Value(7), DataType::Tab, "{Offset=7.000000,TypeLeft,Leader=,Decimalchar=}"},
        {Value::Handle(5), DataType::Integer, nullptr, -2511},
    });
}

TEST_F(Conversions, Places) {
    const char* selection = "TEXTLOC {4000001,{1F000001,2}}";
    // Must come before StartHost: a number holds no place, and without a host there is no
    // selection to ask for.
    Check({{Value(3), DataType::TextLoc, nullptr, -2511}});
    StartHost();
    // A null or a number gives the start of the selection, whatever the number: 9 still gives
    // offset 2. As a range, 1 keeps the selection's end at 5 but starts at 1. An id keeps its own
    // document unless that is 0, as with Id(0, 42), which gets the active one; 42 shows as 2A.
    // Between elements and text the offset moves by one as in the host calls above: 4 becomes 5
    // one way and 3 the other. For an id, 0.9 counts as 0, while 3 is refused.
    Check({
        {Value(""), DataType::Id, "OBJ (NULL)"},
        {Value("abc"), DataType::Id, nullptr, -2511},
        {Value(0.9), DataType::Id, "OBJ (NULL)"},
        {Value(3), DataType::Id, nullptr, -2511},
        {Value(), DataType::TextLoc, selection},
        {Value(9), DataType::TextLoc, selection},
        {Id(1, 0x1F000009), DataType::TextLoc, "TEXTLOC {1,{1F000009,0}}"},
        {Value(ElementLocValue{1, {2, 0x1F000003, 4}}), DataType::TextLoc,
         "TEXTLOC {1,{1F000003,5}}"},
        {Value(1), DataType::TextRange, "TEXTRANGE {4000001 {1F000001,1} {1F000001,5}}"},
        {Value(TextLocValue{1, {0x1F000003, 4}}), DataType::ElementRange,
         "ELEMENTRANGE {1 {7,1F000003,3} {7,1F000003,3}}"},
        {Id(0, 42), DataType::ElementLoc, "ELEMENTLOC {4000001,{0,2A,0}}"},
    });
    // Without a selection a range falls back to the first paragraph of the document, with both
    // ends at 1, but a single location fails.
    Host::hasSelection = false;
    Check({{Value(1), DataType::TextRange, "TEXTRANGE {4000001 {1F000001,1} {1F000001,1}}"},
           {Value(1), DataType::TextLoc, nullptr, -2511}});
}

TEST_F(Conversions, Lists) {
    HostAttribute plain{Text("Id"), {}, 1, 2};
    const Value attribute = Value::CopyOf<DataType::Attribute>(plain);
    ZymDataRecord values(ZymDataRecord::Attribute);
    SetOrCreateVar(values, nullptr, "Town", Value("Ulm"));
    const Value record = Value::CopyOf<DataType::DataRecord>(values);
    // Splitting keeps the empty line in the middle but adds none for the final newline, so
    // "a\n\nb\n" has three entries. A null string becomes an empty entry. A point gives only its
    // x: {65536, 0} becomes the one metric 1.0. A lone value becomes a list of one where its type
    // allows it. The number 5 shows the difference between the targets: as a list of attributes it
    // is empty without an error, as a single attribute it fails.
    Check({
        {Value("a\n\nb\n"), DataType::Strings, "STRINGLIST Count(3)\na\n\nb\n"},
        {Ints({1, 2}), DataType::Strings, "STRINGLIST Count(2)\n1\n2\n"},
        {Ints({}), DataType::Strings, "STRINGLIST Count(0)\n"},
        {record, DataType::Strings, "STRINGLIST Count(1)\nTown(Ulm)\n\n"},
        {Strings({"a", nullptr}), DataType::Strings, "STRINGLIST Count(2)\na\n\n"},
        {Ints({1, 2}), DataType::Metrics, "METRICLIST Count(2)\n1.000000pts\n2.000000pts\n"},
        {Strings({"1in"}), DataType::Metrics, "METRICLIST Count(1)\n72.000000pts\n"},
        {Points({{65536, 0}}), DataType::Metrics, "METRICLIST Count(1)\n1.000000pts\n"},
        {Value(1), DataType::Points, "POINTLIST Count(1)\n{x=1.000000,y=1.000000}\n"},
        {Ints({1, 2}), DataType::Tabs,
         "TABLIST Count(2)\n{Offset=1.000000,TypeLeft,Leader=,Decimalchar=}\n"
         "{Offset=2.000000,TypeLeft,Leader=,Decimalchar=}\n"},
        {attribute, DataType::Metrics, nullptr, -2511},
        {attribute, DataType::Attributes, "ATTRLIST Count(1)\nATTR Id=??? flags=1 Allow=2\n"},
        {attribute, DataType::AttributeEx, "ATTREX Id=??? flags=1 Allow=2 Overridden=Default\n"},
        {Value("Name"), DataType::Attribute, "ATTR Name=??? flags=0 Allow=0\n"},
        {Value(5), DataType::Attributes, "ATTRLIST Count(0)\n"},
        {Value(5), DataType::Attribute, nullptr, -2511},
        {Value(5), DataType::Ints, nullptr, -2511},
        {Value::File(1), DataType::File, "File {EMPTY}"},
    });
}

TEST_F(Conversions, HostValuesTakeTheTypeTheyHave) {
    HostTypedValue value{.type = DataType::String};
    // On the heap because the record owns its text: the conversion puts "3" in the place of "old",
    // and FreeRecord frees what is there then.
    value.text = StrDup("old");
    EXPECT_EQ(ConvertValueToHost(nullptr, Value(3), &value), 0);
    EXPECT_STREQ(value.text, "3");
    FreeRecord(value);
    // The type set beforehand chooses the conversion. The two failures differ: -2506 for this
    // target type, -2511 below for a text that gives no id.
    value.type = DataType::AttributeDefs;
    EXPECT_EQ(ConvertValueToHost(nullptr, Value("3"), &value), -2506);
    value.type = DataType::Id;
    EXPECT_EQ(ConvertValueToHost(nullptr, Value("3"), &value), -2511);
}

// ---- Texts ----

TEST_F(Conversions, Texts) {
    char* twoTexts[] = {Text("one"), Text("two")};
    const HostStringList two = ListOf(twoTexts);
    // Printed twice, alone and in a list, because the layout of the values differs between the
    // two.
    HostAttribute attributes[] = {{Text("Id"), two, 1, 2}};
    HostAttributeEx extended[] = {{Text("Ex"), two, two, 1, 2, 2}};
    // The choices have a count of 1 over an array of two texts, so only "one" may appear: the
    // count rules, not the array.
    HostAttributeDef definition{Text("Def"), 1, 0, 2, {1, twoTexts}, two, Text("0"), nullptr};
    // The second item has no text. Its type 8 is printed by name, with an id of 0 instead of a
    // string.
    HostTextItem items[] = {{5, TextItemType::String, {Text("x")}}, {6, 8, {}}};
    HostPropVal property{{0, Text("Own")}, {DataType::Integer, {7}}};
    HostTab tab{65536, 2, Text("."), 0};
    // Above 2147483647, so it would come out negative if it were printed as a signed number.
    uint32_t numbers[] = {4000000000};
    const std::pair<Value, const char*> cases[] = {
        {Value::CopyOf<DataType::Attribute>(attributes[0]),
         "ATTR Id flags=1 Allow=2\n  Values(2):one     |\ntwo    \n"},
        {Value::CopyOf<DataType::Attributes>(ListOf(attributes)),
         "ATTRLIST Count(1)\nATTR Id flags=1 Allow=2\n  Values(2):\n    one |\n    two\n"},
        {Value::CopyOf<DataType::AttributeEx>(extended[0]),
         "ATTREX Ex flags=1 Allow=2 Overridden=ConrefDuct\n  Values(2):one|two\n"
         "  Orig Values=one|two\n"},
        {Value::CopyOf<DataType::AttributeDef>(definition),
         "ATTRDef Def Type=2 flags=0 Required\n  Minimum-\"0\"\n  Choices-one\n"
         "  Default Values(2)\n    one |\n    two\n"},
        {Value::CopyOf<DataType::TextItem>({9, items[0]}),
         "TextItem {DocId=9,Offset=5,Type=String,String=x}"},
        {Value::CopyOf<DataType::TextItemList>({9, ListOf(items)}),
         "TEXTITEMLIST Count(2)\nDocId=9\n{Offset=5,Type=String,String=x}"
         "{Offset=6,Type=PgfBegin,Id=0}"},
        {Value::CopyOf<DataType::Property>({9, property}), "PROPERTY Own(7)"},
        {Value::CopyOf<DataType::Tab>(tab), "{Offset=1.000000,TypeCenter,Leader=.,Decimalchar=}"},
        {Value::CopyOf<DataType::UInts>(ListOf(numbers)), "UINTLIST Count(1)\n4000000000\n"},
        {Value::CopyOf<DataType::Font>({}), "Font-NONAME Unknown Unknown \n"},
        {MakeSubValue("", "Do", nullptr, nullptr), "Sub {Do} "},
        {MakeSubValue("S", "", nullptr, nullptr), "Sub {(S).$Main} "},
        {Value::Adopt<DataType::ScriptVar>(ScriptVarValue("a.dvq", nullptr)), "Script File{a.dvq}"},
        {Value::File(1), "File {EMPTY}"},
        {Value::CopyOf<DataType::StructReadObject>(0), "Struct Read Converion Object{NULL}"},
    };
    for (const auto& [value, text] : cases) EXPECT_EQ(TextOf(value), text);
}

// Values that reach themselves, and long chains of pointers, still have a text that ends.
TEST_F(Conversions, TextsOfPointersEnd) {
    // The variable holds a pointer to itself. The text goes round once and then shows "..." for
    // the rest.
    EVarData ring;
    ring.SetData(nullptr, Value::Adopt<DataType::VarDataPointer>(Reference(&ring)));
    EXPECT_EQ(TextOf(ring.GetData()), "Pointer->{VarData=Pointer->{...}}");
    // Each variable points at the one before it, and the first is empty. The vector has its full
    // size from the start, so the addresses stay valid. Following all 100000 pointers by recursion
    // could use up the stack, so the text must break off with "...".
    std::vector<EVarData> chain(100000);
    for (size_t i = 1; i < chain.size(); ++i)
        chain[i].SetData(nullptr, Value::Adopt<DataType::VarDataPointer>(Reference(&chain[i - 1])));
    EXPECT_NE(TextOf(chain.back().GetData()).find("..."), std::string::npos);
}

TEST_F(Conversions, TextsOfPointersShowTargetAndKeys) {
    EVar variable(Value::Name("v"), Value(5));
    Value pointer = Value::Adopt<DataType::VarDataPointer>(Reference(&variable));
    EXPECT_EQ(TextOf(pointer), "Pointer->{Name(v)-VarData=5}");
    // The flag of a key decides how it is written: true gives an index in brackets, [1], and false
    // a name after a dot, .Name. Keys appear in the order they were added, after the target.
    pointer = AddKey(AddKey(pointer, {Value(1), true}), {Value::Name("Name"), false});
    EXPECT_EQ(TextOf(pointer), "Pointer->{Name(v)-VarData=5[1].Name}");
}

// ---- Order ----

TEST_F(Conversions, Orders) {
    // Ranges that differ only in their end, to show that they can be equal or unequal but have no
    // order.
    const auto range = [](int32_t end) { return Value(TextRangeValue{1, {{2, 3}, {4, end}}}); };
    const Value path = Value::Adopt<DataType::ScriptVar>(ScriptVarValue("", nullptr));
    // Both directions are listed because they aren't always opposite. -2 both ways means that
    // there is no order, as between an integer and a real even when both are 1. Points that differ
    // give -1 both ways. For lists of numbers the length counts before the items, so {9} comes
    // before {1, 2}; ids compare the document before the object.
    const struct {
        Value a, b;
        int32_t order, reverse;
    } cases[] = {
        {Value(1), Value(1.0), -2, -2},
        {Value(), Value(), 0, 0},
        {Value(-1), Value(1), -1, 1},
        {Value("A"), Value("b"), -1, 1},
        {Value(""), Value(""), 0, 0},
        {path, path, 0, 0},
        {Ints({9}), Ints({1, 2}), -1, 1},
        {Strings({"a", "b"}), Strings({"a", "c"}), -1, 1},
        {Points({{1, 2}}), Points({{1, 3}}), -1, -1},
        {range(5), range(6), -2, -2},
        {range(5), range(5), 0, 0},
        {Id(1, 2), Id(2, 1), -1, 1},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(TextOf(each.a) + " and " + TextOf(each.b));
        EXPECT_EQ(CompareValues(each.a, each.b, true), each.order);
        EXPECT_EQ(CompareValues(each.b, each.a, true), each.reverse);
    }
    // The last argument says whether case matters: the same two words are equal without it and
    // differ with it.
    EXPECT_EQ(CompareValues(Value("Town"), Value("tOWN"), false), 0);
    EXPECT_NE(CompareValues(Value("Town"), Value("tOWN"), true), 0);
}

// ---- Views ----

TEST_F(Conversions, Views) {
    // Longer than a line of the view may be. The line is cut after 798 characters and loses its
    // closing quote, yet the child count still covers all 1000.
    const std::string longText(1000, 'x');
    const struct {
        Value value;
        std::string line;
        int32_t children;
    } cases[] = {
        {Value("abc"), "v(String) 'abc'", 3},
        {Value(longText.c_str()), "v(String) '" + longText.substr(0, 798), 1000},
        {Ints({1, 2}), "v(Ints) Count(2)", 2},
        {Id(1, 0x1F000002), "v(Object) Pgf {1,1F000002}", 0},
        {Points({{1, 1}}), "v(PointList) Count(1)", 1},
        {Value(), "v(Null) Null", 0},
    };
    for (const auto& each : cases) {
        EXPECT_EQ(FormatValueForExamine(each.value, "v"), each.line);
        // Starts at 1, so the rows that expect 0 fail if the call leaves it alone.
        int32_t children = 1;
        GetValueChildCount(each.value, &children);
        EXPECT_EQ(children, each.children) << each.line;
    }
}

}  // namespace
