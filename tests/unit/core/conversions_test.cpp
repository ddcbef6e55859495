// Values turned into other types, into texts, and ordered.
#include "core/conversions.h"

#include <gtest/gtest.h>

#include <functional>

#include "core/collector.h"
#include "core/data_list.h"
#include "core/data_space.h"
#include "core/engine_services.h"
#include "core/reference.h"
#include "core/strings.h"
#include "host/symbols/numbers.h"
#include "hostkit/calls.h"
#include "hostkit/kit.h"

namespace {

using SetValue = std::function<void(DPKTSTR& cell)>;

char* Text(const char* text) {
    return const_cast<char*>(text);
}

template <class Item, size_t N>
HostList<Item> ListOf(Item (&items)[N]) {
    return {N, items};
}

// ---- Ways to make values ----

SetValue Null() {
    return [](DPKTSTR& cell) { cell.SetNull(); };
}
SetValue Int(int32_t number) {
    return [=](DPKTSTR& cell) { cell.SetInteger(number); };
}
SetValue Real(double number) {
    return [=](DPKTSTR& cell) { cell.SetReal(number); };
}
SetValue Metric(HostMetric metric) {
    return [=](DPKTSTR& cell) { cell.SetMetric(metric); };
}
SetValue String(const char* text) {
    return [=](DPKTSTR& cell) { cell.SetString(text); };
}
SetValue Id(IdValue id) {
    return [=](DPKTSTR& cell) { cell.SetId(id); };
}
SetValue Ints(std::vector<int32_t> numbers) {
    return [=](DPKTSTR& cell) mutable {
        const HostIntList list{static_cast<uint32_t>(numbers.size()), numbers.data()};
        cell.SetInts(&list);
    };
}
SetValue Strings(std::vector<const char*> texts) {
    return [=](DPKTSTR& cell) mutable {
        const HostStringList list{static_cast<uint32_t>(texts.size()),
                                  const_cast<char**>(texts.data())};
        cell.SetStrings(&list);
    };
}
SetValue Points(std::vector<HostPoint> points) {
    return [=](DPKTSTR& cell) mutable {
        const HostPointList list{static_cast<uint32_t>(points.size()), points.data()};
        cell.SetPoints(&list);
    };
}

std::string TextOf(DPKTSTR* cell) {
    if (!cell) return "nothing";
    const HeapText text(cell->GetTextCopy(nullptr));
    return text ? text.get() : "no text";
}

// A document in front with a selection in its paragraph 31, and elements over its text.
namespace Host {
constexpr HostId document = 0x04000001;
constexpr HostId paragraph = 0x1F000001;
bool hasSelection;

HostId GetId(HostId, HostId, HostProperty property) {
    return property == PropertyCode::ActiveDoc       ? document
           : property == PropertyCode::FirstPgfInDoc ? paragraph
                                                     : 0;
}
HostTextRange GetTextRange(HostId, HostId, HostProperty) {
    if (hasSelection) return {{paragraph, 2}, {paragraph, 5}};
    HostSetError(-78);
    return {};
}
HostTextLocation ToText(HostId, const HostElementLocation& location) {
    return {location.child, location.offset + 1};
}
HostElementLocation ToElements(HostId, HostTextLocation location) {
    return {7, location.object, location.offset - 1};
}
}  // namespace Host

class Conversions : public testing::Test {
  protected:
    Conversions() {
        engineServices.currentRun = [] { return reinterpret_cast<THRSTR*>(1); };
        engineServices.objectTypeName = [](uint32_t type) { return type == 31 ? "Pgf" : nullptr; };
        host_.errorWord = &errorWord_;
        host_.GetId = Host::GetId;
        host_.GetTextRange = Host::GetTextRange;
        host_.ElementToTextLocation = Host::ToText;
        host_.TextToElementLocation = Host::ToElements;
        Host::hasSelection = true;
    }
    ~Conversions() override {
        hostCalls = nullptr;
        CollectAllGarbage();
        EXPECT_EQ(CountLivePackets(), 0);
        engineServices = {};
    }
    void StartHost() { hostCalls = &host_; }

    int32_t errorWord_ = 0;
    HostCallTable host_{};
};

struct ConversionCase {
    SetValue source;
    uint32_t target;
    const char* text;  // of the result; null: none
    int32_t error = 0;
};

void Check(std::initializer_list<ConversionCase> cases) {
    for (const ConversionCase& each : cases) {
        const PacketGuard source(AcquireDataPacket());
        each.source(*source.Get());
        SCOPED_TRACE(TextOf(source.Get()) + " to " + std::to_string(each.target));
        const std::string before = TextOf(source.Get());
        int32_t error = 1;
        DPKTSTR* copy =
            ConvertPacketToType(nullptr, each.target, source.Get(), &error, ResultMode::Fresh);
        EXPECT_EQ(error, each.error);
        EXPECT_EQ(copy ? TextOf(copy) : "", each.text ? each.text : "");
        EXPECT_EQ(copy != nullptr, each.text != nullptr);
        EXPECT_NE(copy, source.Get());
        EXPECT_EQ(TextOf(source.Get()), before);
        if (source->typeCode == each.target) continue;
        DPKTSTR* same =
            ConvertPacketToType(nullptr, each.target, source.Get(), &error, ResultMode::Reuse);
        EXPECT_EQ(same ? TextOf(same) : "", each.text ? each.text : "");
    }
}

TEST_F(Conversions, NumbersAndLengths) {
    Check({
        {Metric(98304), DataType::Integer, "1"},
        {Metric(98304), DataType::Real, "1.500000"},
        {Real(1.5), DataType::Metric, "1.500000pts"},
        {Real(3e9), DataType::Integer, "-2147483648"},
        {Real(-1.9), DataType::Integer, "-1"},
        {String("12abc"), DataType::Integer, "12"},
        {String(nullptr), DataType::Integer, "0"},
        {String(" -2.5"), DataType::Real, "-2.500000"},
        {String("2in"), DataType::Metric, "144.000000pts"},
        {String("2"), DataType::Metric, "2.000000pts"},
        {Strings({"7", "8"}), DataType::Integer, "7"},
        {Strings({}), DataType::Real, "0.000000"},
        {Ints({-3, 4}), DataType::Metric, "-3.000000pts"},
        {Id({1, 0x1F000001}), DataType::Real, "520093697.000000"},
        {Null(), DataType::Integer, "0"},
        {Int(7), DataType::Point, "{x=7.000000,y=7.000000}\n"},
        {Points({{65536, 131072}}), DataType::Point, "{x=1.000000,y=2.000000}\n"},
        {Int(7), DataType::Tab, "{Offset=7.000000,TypeLeft,Leader=,Decimalchar=}"},
        {[](DPKTSTR& cell) { cell.SetHandle(5); }, DataType::Integer, nullptr, -2511},
    });
}

TEST_F(Conversions, Places) {
    const char* selection = "TEXTLOC {4000001,{1F000001,2}}";
    Check({{Int(3), DataType::TextLoc, nullptr, -2511}});
    StartHost();
    Check({
        {String(""), DataType::Id, "OBJ (NULL)"},
        {String("abc"), DataType::Id, nullptr, -2511},
        {Real(0.9), DataType::Id, "OBJ (NULL)"},
        {Int(3), DataType::Id, nullptr, -2511},
        {Null(), DataType::TextLoc, selection},
        {Int(9), DataType::TextLoc, selection},
        {Id({1, 0x1F000009}), DataType::TextLoc, "TEXTLOC {1,{1F000009,0}}"},
        {[](DPKTSTR& cell) {
             cell.SetElementLoc({1, 2, 0x1F000003, 4});
         },
         DataType::TextLoc, "TEXTLOC {1,{1F000003,5}}"},
        {Int(1), DataType::TextRange, "TEXTRANGE {4000001 {1F000001,1} {1F000001,5}}"},
        {[](DPKTSTR& cell) {
             cell.SetTextLoc({1, 0x1F000003, 4});
         },
         DataType::ElementRange, "ELEMENTRANGE {1 {7,1F000003,3} {7,1F000003,3}}"},
        {Id({0, 42}), DataType::ElementLoc, "ELEMENTLOC {4000001,{0,2A,0}}"},
    });
    Host::hasSelection = false;
    Check({{Int(1), DataType::TextRange, "TEXTRANGE {4000001 {1F000001,1} {1F000001,1}}"},
           {Int(1), DataType::TextLoc, nullptr, -2511}});
}

TEST_F(Conversions, Lists) {
    HostAttribute plain{Text("Id"), {}, 1, 2};
    const auto attribute = [&](DPKTSTR& cell) { cell.SetAttribute(&plain); };
    const auto record = [](DPKTSTR& cell) {
        ZymDataRecord values(3);
        SetOrCreateStringVar(&values, nullptr, "Town", "Ulm", EVar::OwnName);
        cell.SetDataRecord(&values);
    };
    Check({
        {String("a\n\nb\n"), DataType::Strings, "STRINGLIST Count(3)\na\n\nb\n"},
        {Ints({1, 2}), DataType::Strings, "STRINGLIST Count(2)\n1\n2\n"},
        {Ints({}), DataType::Strings, "STRINGLIST Count(0)\n"},
        {record, DataType::Strings, "STRINGLIST Count(1)\nTown(Ulm)\n\n"},
        {Strings({"a", nullptr}), DataType::Strings, "STRINGLIST Count(2)\na\n\n"},
        {Ints({1, 2}), DataType::Metrics, "METRICLIST Count(2)\n1.000000pts\n2.000000pts\n"},
        {Strings({"1in"}), DataType::Metrics, "METRICLIST Count(1)\n72.000000pts\n"},
        {Points({{65536, 0}}), DataType::Metrics, "METRICLIST Count(1)\n1.000000pts\n"},
        {Int(1), DataType::Points, "POINTLIST Count(1)\n{x=1.000000,y=1.000000}\n"},
        {Ints({1, 2}), DataType::Tabs,
         "TABLIST Count(2)\n{Offset=1.000000,TypeLeft,Leader=,Decimalchar=}\n"
         "{Offset=2.000000,TypeLeft,Leader=,Decimalchar=}\n"},
        {attribute, DataType::Metrics, nullptr, -2511},
        {attribute, DataType::Attributes, "ATTRLIST Count(1)\nATTR Id=??? flags=1 Allow=2\n"},
        {attribute, DataType::AttributeEx, "ATTREX Id=??? flags=1 Allow=2 Overridden=Default\n"},
        {String("Name"), DataType::Attribute, "ATTR Name=??? flags=0 Allow=0\n"},
        {Int(5), DataType::Attributes, "ATTRLIST Count(0)\n"},
        {Int(5), DataType::Attribute, nullptr},
        {Int(5), DataType::Ints, nullptr, -2511},
        {[](DPKTSTR& cell) { cell.SetFile(1); }, DataType::File, nullptr},
    });
}

TEST_F(Conversions, AFreeCellIsReusedAndAVariableIsNot) {
    DPKTSTR* loose = MakeResultInteger(nullptr, nullptr, 5);
    EXPECT_EQ(ConvertPacketToType(nullptr, DataType::Real, loose, nullptr, 2), loose);
    EVarData variable;
    variable.SetData(nullptr, MakeResultInteger(nullptr, nullptr, 5));
    EXPECT_NE(ConvertPacketToType(nullptr, DataType::Real, variable.data, nullptr, 2),
              variable.data);
    EXPECT_EQ(variable.GetDataType(), DataType::Integer);
}

TEST_F(Conversions, HostValuesTakeTheTypeTheyHave) {
    DPKTSTR* cell = MakeResultInteger(nullptr, nullptr, 3);
    HostTypedValue value{.type = DataType::String};
    value.text = StrDup("old");
    EXPECT_EQ(ConvertPacketToHostValue(nullptr, cell, &value), 0);
    EXPECT_STREQ(value.text, "3");
    EXPECT_STREQ(cell->value.text, "3");
    FreeRecord(value);
    value.type = DataType::AttributeDefs;
    EXPECT_EQ(ConvertPacketToHostValue(nullptr, cell, &value), -2506);
    value.type = DataType::Id;
    EXPECT_EQ(ConvertPacketToHostValue(nullptr, cell, &value), -2511);
}

// ---- Texts ----

TEST_F(Conversions, Texts) {
    char* twoTexts[] = {Text("one"), Text("two")};
    const HostStringList two = ListOf(twoTexts);
    HostAttribute attributes[] = {{Text("Id"), two, 1, 2}};
    HostAttributeEx extended[] = {{Text("Ex"), two, two, 1, 2, 2}};
    HostAttributeDef definition{Text("Def"), 1, 0, 2, {1, twoTexts}, two, Text("0"), nullptr};
    HostTextItem items[] = {{5, TextItemType::String, {Text("x")}}, {6, 8, {}}};
    HostPropVal property{{0, Text("Own")}, {DataType::Integer, {7}}};
    HostTab tab{65536, 2, Text("."), 0};
    uint32_t numbers[] = {4000000000};
    const struct {
        SetValue set;
        const char* text;
    } cases[] = {
        {[&](DPKTSTR& cell) { cell.SetAttribute(&attributes[0]); },
         "ATTR Id flags=1 Allow=2\n  Values(2):one     |\ntwo    \n"},
        {[&](DPKTSTR& cell) {
             const HostAttributeList list = ListOf(attributes);
             cell.SetAttributes(&list);
         },
         "ATTRLIST Count(1)\nATTR Id flags=1 Allow=2\n  Values(2):\n    one |\n    two\n"},
        {[&](DPKTSTR& cell) { cell.SetAttributeEx(&extended[0]); },
         "ATTREX Ex flags=1 Allow=2 Overridden=ConrefDuct\n  Values(2):one|two\n"
         "  Orig Values=one|two\n"},
        {[&](DPKTSTR& cell) { cell.SetAttributeDef(&definition); },
         "ATTRDef Def Type=2 flags=0 Required\n  Minimum-\"0\"\n  Choices-one\n"
         "  Default Values(2)\n    one |\n    two\n"},
        {[&](DPKTSTR& cell) { cell.SetTextItem(9, &items[0]); },
         "TextItem {DocId=9,Offset=5,Type=UNKNOWN,String=x}"},
        {[&](DPKTSTR& cell) {
             const TextItemListValue list{9, ListOf(items)};
             cell.SetTextItemListRecord(&list);
         },
         "TEXTITEMLIST Count(2)\nDocId=9\n{Offset=5,Type=UNKNOWN,String=x}"
         "{Offset=6,Type=UNKNOWN,Id=0}"},
        {[&](DPKTSTR& cell) { cell.SetProperty(9, &property); }, "PROPERTY Own(7)"},
        {[&](DPKTSTR& cell) { cell.SetTab(tab); },
         "{Offset=1.000000,TypeCenter,Leader=.,Decimalchar=}"},
        {[&](DPKTSTR& cell) {
             const HostUIntList list = ListOf(numbers);
             cell.SetUInts(&list);
         },
         "UINTLIST Count(1)\n4000000000\n"},
        {[](DPKTSTR& cell) { cell.SetFont({}); }, "Font-NONAME Unknown Unknown \n"},
        {[](DPKTSTR& cell) { cell.SetSubVarByName(nullptr, "Do", nullptr, nullptr); }, "Sub {Do} "},
        {[](DPKTSTR& cell) { cell.SetSubVarByName("S", nullptr, nullptr, nullptr); },
         "Sub {(S).$Main} "},
        {[](DPKTSTR& cell) { cell.SetScriptVar("a.dvq", nullptr, 2); }, "Script File{a.dvq}"},
        {[](DPKTSTR& cell) { cell.SetFile(1); }, "File {EMPTY}"},
        {[](DPKTSTR& cell) { cell.SetStructReadObject(0); }, "Struct Read Converion Object{NULL}"},
        {[](DPKTSTR& cell) { cell.SetOperatorToken(1); }, "no text"},
    };
    for (const auto& each : cases) {
        const PacketGuard cell(AcquireDataPacket());
        each.set(*cell.Get());
        EXPECT_EQ(TextOf(cell.Get()), each.text);
    }
}

// Values that reach themselves, and long chains of pointers, still have a text that ends.
TEST_F(Conversions, TextsOfPointersEnd) {
    EVarData ring;
    ring.SetData(nullptr, MakeResultVarDataPointer(nullptr, nullptr, &ring));
    EXPECT_EQ(TextOf(ring.data), "Pointer->{VarData=Pointer->{...}}");
    std::vector<EVarData> chain(100000);
    for (size_t i = 1; i < chain.size(); ++i)
        chain[i].SetData(nullptr, MakeResultVarDataPointer(nullptr, nullptr, &chain[i - 1]));
    EXPECT_NE(TextOf(chain.back().data).find("..."), std::string::npos);
}

// ---- Order ----

TEST_F(Conversions, Orders) {
    const auto range = [](int32_t end) {
        return [=](DPKTSTR& cell) { cell.SetTextRange({1, 2, 3, 4, end}); };
    };
    const auto path = [](DPKTSTR& cell) { cell.SetScriptVar(nullptr, nullptr, 2); };
    const struct {
        SetValue a, b;
        int32_t order, reverse;
    } cases[] = {
        {Int(1), Real(1), -2, -2},
        {Null(), Null(), 0, 0},
        {Int(-1), Int(1), -1, 1},
        {String("A"), String("b"), -1, 1},
        {String(nullptr), String(""), 0, 0},
        {path, path, -1, -1},
        {Ints({9}), Ints({1, 2}), -1, 1},
        {Strings({"a", "b"}), Strings({"a", "c"}), -1, 1},
        {Points({{1, 2}}), Points({{1, 3}}), -1, -1},
        {range(5), range(6), -2, -2},
        {range(5), range(5), 0, 0},
        {Id({1, 2}), Id({2, 1}), -1, 1},
    };
    for (const auto& each : cases) {
        const PacketGuard a(AcquireDataPacket()), b(AcquireDataPacket());
        each.a(*a.Get());
        each.b(*b.Get());
        SCOPED_TRACE(TextOf(a.Get()) + " and " + TextOf(b.Get()));
        int32_t error = 1;
        EXPECT_EQ(ComparePackets(a.Get(), b.Get(), &error, 1, 0), each.order);
        EXPECT_EQ(error, 0);
        EXPECT_EQ(ComparePackets(b.Get(), a.Get(), nullptr, 1, 0), each.reverse);
    }
    const PacketGuard a(MakeResultString(nullptr, nullptr, "Town"));
    const PacketGuard b(MakeResultString(nullptr, nullptr, "tOWN"));
    EXPECT_EQ(ComparePackets(a.Get(), b.Get(), nullptr, 0, 0), 0);
    EXPECT_NE(ComparePackets(a.Get(), b.Get(), nullptr, 1, 0), 0);
}

// ---- Views ----

TEST_F(Conversions, Views) {
    const std::string longText(1000, 'x');
    const struct {
        SetValue set;
        std::string line;
        int32_t children;
    } cases[] = {
        {String("abc"), "v(String) 'abc'", 3},
        {String(longText.c_str()), "v(String) '" + longText.substr(0, 798), 1000},
        {Ints({1, 2}), "v(Ints) Count(2)", 2},
        {Id({1, 0x1F000002}), "v(Object) Pgf {1,1F000002}", 0},
        {Points({{1, 1}}), "v(PointList) Count(1)", 1},
        {Null(), "v(Null) Null", 0},
        {[](DPKTSTR& cell) { cell.SetOperatorToken(1); }, "", 0},
    };
    for (const auto& each : cases) {
        const PacketGuard cell(AcquireDataPacket());
        each.set(*cell.Get());
        EXPECT_EQ(FormatValueForExamine(cell.Get(), "v"), each.line);
        int32_t children = 1;
        GetValueChildCount(cell.Get(), &children);
        EXPECT_EQ(children, each.children) << each.line;
    }
}

}  // namespace
