// Every data type: its value is made, copied, outlives its source, and is freed.
#include <gtest/gtest.h>

#include <functional>

#include "core/collector.h"
#include "core/conversions.h"
#include "core/data_list.h"
#include "core/data_space.h"
#include "core/engine_services.h"
#include "core/reference.h"
#include "core/shared_script.h"
#include "core/strings.h"
#include "hostkit/record_copies.h"

namespace {

using Value = DPKTSTR::Value;

// The host structs declare their texts as char*, so literals need the cast. Nothing may write
// through the result, because writing to a literal is undefined.
char* Text(const char* text) {
    return const_cast<char*>(text);
}

// Sources that live on the stack of a test: setters have to copy them.
struct Sources {
    // The second entry is null on purpose: a list of two strings built from this array has a
    // missing text that a copy has to get past while still counting two.
    char* twoTexts[2] = {Text("one"), nullptr};
    int32_t numbers[2] = {3, 4};
    HostTab tabs[2] = {{65536, 2, Text("."), 0}, {131072, 1, nullptr, 0}};
    HostAttribute attribute{Text("Id"), {2, twoTexts}, 1, 2};
    HostAttributeEx attributeEx{Text("Ex"), {2, twoTexts}, {1, twoTexts}, 1, 2, 3};
    // Several members point at twoTexts of this same object. A copied Sources would still point
    // into the first one, which is why the setters take it by reference.
    HostAttributeDef definition{Text("Def"),  1,         0,      2, {2, twoTexts},
                                {0, nullptr}, Text("1"), nullptr};
    HostPropVal property{{7, Text("Prop")}, {DataType::Strings, {}}};
    HostTextItem item{5, 1, {Text("item")}};
    // The list is assigned after the members are initialized, replacing the empty value that
    // property got above.
    Sources() { property.value.strings = {2, twoTexts}; }
};

// One row of the table. The set function fills a cell and returns a status, read brings back a
// text from somewhere inside the value, and size is what GetValueSize must give: 3 for "abc", the
// count for lists, otherwise 1.
struct TypeCase {
    uint32_t type;
    std::function<int32_t(DPKTSTR&, Sources&)> set;
    std::function<std::string(const Value&)> read;
    int32_t size = 1;
};

template <class List>
std::string CountAnd(const List& list, const char* text) {
    // Joins the count and a text, so the strings case reads "2one". A copy that dropped the null
    // entry would show up as another count.
    return std::to_string(list.count) + std::string(View(text));
}

const TypeCase cases[] = {
    {DataType::String, [](DPKTSTR& cell, Sources&) { return cell.SetString("abc"); },
     [](const Value& value) { return std::string(value.text); }, 3},
    {DataType::VarName, [](DPKTSTR& cell, Sources&) { return cell.SetVarName("name"); },
     [](const Value& value) { return std::string(value.text); }},
    {DataType::LibVar, [](DPKTSTR& cell, Sources&) { return cell.SetLibVar("lib"); },
     [](const Value& value) { return std::string(value.library.path); }},
    {DataType::Strings,
     [](DPKTSTR& cell, Sources& from) {
         // The list header is a local of the lambda and dies when it returns, before the array it
         // points at does. A setter that kept the pointer would fail even earlier than one that
         // kept the items.
         const HostStringList list{2, from.twoTexts};
         return cell.SetStrings(&list);
     },
     [](const Value& value) { return CountAnd(value.strings, value.strings.items[0]); }, 2},
    {DataType::Ints,
     [](DPKTSTR& cell, Sources& from) {
         // The read function looks at the last number, 4, so copying just the first item would not
         // be enough.
         const HostIntList list{2, from.numbers};
         return cell.SetInts(&list);
     },
     [](const Value& value) { return std::to_string(value.ints.items[1]); }, 2},
    {DataType::Tab, [](DPKTSTR& cell, Sources& from) { return cell.SetTab(from.tabs[0]); },
     [](const Value& value) { return std::string(value.tab.leader); }},
    {DataType::Tabs,
     [](DPKTSTR& cell, Sources& from) {
         // The second tab has no leader. The copy must accept that and still give "2." from the
         // count and the first leader.
         const HostTabList list{2, from.tabs};
         return cell.SetTabs(&list);
     },
     [](const Value& value) { return CountAnd(value.tabs, value.tabs.items[0].leader); }, 2},
    {DataType::Attribute,
     [](DPKTSTR& cell, Sources& from) { return cell.SetAttribute(&from.attribute); },
     [](const Value& value) { return CountAnd(value.attribute.values, value.attribute.name); }},
    {DataType::Attributes,
     [](DPKTSTR& cell, Sources& from) {
         // Reading goes through the list, its attribute and the attribute's values to "one", so a
         // shallow copy at any of these levels would leave a pointer into the dead Sources.
         const HostAttributeList list{1, &from.attribute};
         return cell.SetAttributes(&list);
     },
     [](const Value& value) { return std::string(value.attributes.items->values.items[0]); }},
    {DataType::AttributeEx,
     [](DPKTSTR& cell, Sources& from) { return cell.SetAttributeEx(&from.attributeEx); },
     [](const Value& value) {
         // Two string lists sit side by side in this type. The expected text, "oneEx", comes from
         // one of them and the name, which checks that both survive.
         return std::string(value.attributeEx.originalValues.items[0]) + value.attributeEx.name;
     }},
    {DataType::AttributeDef,
     [](DPKTSTR& cell, Sources& from) { return cell.SetAttributeDef(&from.definition); },
     [](const Value& value) {
         return CountAnd(value.attributeDef->choices, value.attributeDef->rangeMinimum);
     }},
    {DataType::AttributeDefs,
     [](DPKTSTR& cell, Sources& from) {
         const HostAttributeDefList list{1, &from.definition};
         return cell.SetAttributeDefs(&list);
     },
     [](const Value& value) { return std::string(value.attributeDefs.items->name); }},
    {DataType::Property,
     [](DPKTSTR& cell, Sources& from) { return cell.SetProperty(9, &from.property); },
     [](const Value& value) {
         // The value inside the property has a type of its own, so the copy has to follow that
         // inner type to reach the strings. The result is "2Prop".
         return CountAnd(value.property.property.value.strings,
                         value.property.property.identifier.name);
     }},
    {DataType::PropertyList,
     [](DPKTSTR& cell, Sources& from) {
         const HostPropValList list{1, &from.property};
         return cell.SetPropertyList(9, &list);
     },
     [](const Value& value) {
         return std::string(value.propertyList.list.items->value.strings.items[0]);
     }},
    {DataType::TextItem,
     [](DPKTSTR& cell, Sources& from) { return cell.SetTextItem(9, &from.item); },
     [](const Value& value) { return std::string(value.textItem.item.text); }},
    {DataType::TextItemList,
     [](DPKTSTR& cell, Sources& from) {
         // Here the number 9 is part of the record handed over, while SetTextItem above takes it
         // as a separate argument.
         const TextItemListValue list{9, {1, &from.item}};
         return cell.SetTextItemListRecord(&list);
     },
     [](const Value& value) { return std::string(value.textItems.list.items->text); }},
    {DataType::SubVar,
     [](DPKTSTR& cell, Sources&) { return cell.SetSubVarByName("S", "Sub", nullptr, nullptr); },
     [](const Value& value) { return std::string(value.sub.scriptName) + value.sub.subName; }},
    {DataType::ScriptVar,
     [](DPKTSTR& cell, Sources&) { return cell.SetScriptVar("p", nullptr, 2); },
     [](const Value& value) { return std::string(value.script.path); }},
    {DataType::DataRecord,
     [](DPKTSTR& cell, Sources&) {
         // The record is on the stack and frees its variables when the lambda ends, so the cell
         // needs a full copy of it.
         ZymDataRecord record(3);
         SetOrCreateStringVar(&record, nullptr, "Town", "Ulm", EVar::OwnName);
         return cell.SetDataRecord(&record);
     },
     [](const Value& value) {
         // The variable was stored as "Town". Finding it as "TOWN" shows that names in a record
         // are compared without regard to case, in the copy too.
         return std::string(FindVarValueByName(value.record, "TOWN")->value.text);
     }},
    {DataType::DataList,
     [](DPKTSTR& cell, Sources&) {
         ZymDataList list(1, 1);
         list.AppendString(nullptr, "a");
         list.AppendString(nullptr, "b");
         // The two appended texts are cells inside the list, so copying it means copying them as
         // well. Positions count from 1: reading position 2 gives "b".
         return cell.SetDataList(&list);
     },
     [](const Value& value) { return std::string(value.list->GetValueAt(nullptr, 2)->value.text); },
     2},
    {DataType::FrameObjectReference,
     [](DPKTSTR& cell, Sources&) {
         const int32_t status = cell.MakeFrameObjectReferenceTo({1, 2}, nullptr);
         // framePointer may be used only after the reference was made, so a failing status leaves
         // before the next line touches it.
         if (status) return status;
         // The index key is a slot inside the value. It takes over the loose cell made here, and a
         // copy of the reference needs a key of its own to outlive this one.
         cell.value.framePointer->indexKey.SetData(nullptr,
                                                   MakeResultString(nullptr, nullptr, "key"));
         return 0;
     },
     [](const Value& value) { return std::string(value.framePointer->GetIndexKey()->value.text); }},
};

class DataTypes : public testing::Test {
  protected:
    DataTypes() {
        // A made-up pointer that is merely not null. It answers the question for the current run,
        // but nothing reached by these tests may read through it.
        engineServices.currentRun = [] { return reinterpret_cast<THRSTR*>(1); };
    }
    // The slots of the test body are gone by now, so after a full collection any packet still
    // counted is a leak. The services are reset last because the collection still runs with them
    // in place.
    ~DataTypes() override {
        CollectAllGarbage();
        EXPECT_EQ(CountLivePackets(), 0);
        engineServices = {};
    }
};

TEST_F(DataTypes, CopiesOutliveTheirSource) {
    for (const TypeCase& each : cases) {
        SCOPED_TRACE(each.type);
        EVarData first, second;
        // The slot takes over the loose cell, and the setter then writes straight into it through
        // first.data.
        first.SetData(nullptr, AcquireDataPacket());
        std::string expected;
        {
            // The inner scope ends the sources before anything is read, so a value that still
            // pointed at them would be caught.
            Sources sources;
            // A fatal check: after a failed setter the read function would look at a part of the
            // value that was not filled for its type.
            ASSERT_EQ(each.set(*first.data, sources), 0);
        }
        ASSERT_EQ(first.GetDataType(), each.type);
        EXPECT_EQ(GetValueSize(first.data), each.size);
        expected = each.read(first.data->value);
        // The cell is bound to first, so second gets a copy instead of the cell itself.
        EXPECT_EQ(second.SetData(nullptr, first.data), 0);
        // Copying a cell onto itself must not free the old value before it has been read.
        first.data->SetCopyOf(*first.data);
        EXPECT_EQ(each.read(first.data->value), expected);
        first.ReleaseData();
        // Once first has let go and a collection has run, the second value stands alone. Anything
        // it shared with the first without holding it would be gone here.
        CollectGarbage();
        EXPECT_EQ(each.read(second.data->value), expected);
        EXPECT_EQ(second.GetDataType(), each.type);
    }
}

TEST_F(DataTypes, MissingSourcesGiveNull) {
    DPKTSTR* cell = MakeResultString(nullptr, nullptr, "old");
    // A missing list is an error for the setter, yet the cell is changed: "old" is dropped and the
    // cell reads null.
    EXPECT_EQ(cell->SetInts(nullptr), -2505);
    EXPECT_TRUE(cell->IsNull());
    int32_t error = 1;
    // The maker treats the same missing list as a null result without an error. The 1 put into
    // error beforehand proves that 0 was really written.
    EXPECT_TRUE(MakeResultInts(nullptr, nullptr, nullptr, &error)->IsNull());
    EXPECT_EQ(error, 0);
}

TEST_F(DataTypes, HostValuesComeAndGo) {
    Sources sources;
    HostElementRange elements{{1, 2, 3}, {4, 5, 6}};
    HostTypedValue host{DataType::ElementRange, {}};
    host.elementRange = &elements;
    // No slot owns this cell, so the guard keeps it through the whole test.
    PacketGuard cell(AcquireDataPacket());
    cell->SetFromHostValue(8, &host);
    // The 8 is the first argument of the call and the 6 is the last number of the range, so the
    // cell joins both into one value.
    EXPECT_EQ(cell->value.elementRange.document, 8u);
    EXPECT_EQ(cell->value.elementRange.endOffset, 6);
    // The pointer set above is still there, but this type turns the cell to null with status 0 and
    // leaves nothing of the earlier range.
    host.type = 16;
    EXPECT_EQ(cell->SetFromHostValue(8, &host), 0);
    EXPECT_TRUE(cell->IsNull());

    // Zeroed first, because the call compares against what the property already holds and would
    // otherwise meet a stray pointer.
    HostPropVal property{};
    cell->SetString("text");
    EXPECT_EQ(PacketToHostValue(cell.Get(), &property), 0);
    const char* stored = property.value.text;
    EXPECT_EQ(PacketToHostValue(cell.Get(), &property), 0);
    EXPECT_EQ(property.value.text, stored) << "an equal text stays where it is";
    cell->SetReal(1.5);
    EXPECT_EQ(PacketToHostValue(cell.Get(), &property), 0);
    EXPECT_EQ(property.value.type, DataType::Metric);
    // A real goes out as a fixed-point number with 16 fraction bits: 1.5 * 65536 = 98304.
    EXPECT_EQ(property.value.metric, 98304);
    cell->SetHandle(1);
    // A handle has no form among the host's values, so the conversion reports an error.
    EXPECT_EQ(PacketToHostValue(cell.Get(), &property), -2511);
}

TEST_F(DataTypes, NamesOfTypesLeadToCodesAndBack) {
    EXPECT_STREQ(DataTypeNameByCode(7), "PointList");
    // Code 7 is reached by "points" although its own name is "PointList": several names may lead
    // to one code.
    EXPECT_EQ(DataTypeCodeByName("points"), 7u);
    EXPECT_EQ(DataTypeCodeByName("VarDataPointer"), 203u);
    // Codes and names are not a strict round trip. The name "VarDataPointer" gives 203, yet code
    // 202 also answers with that name, and 201 has none.
    EXPECT_STREQ(DataTypeNameByCode(202), "VarDataPointer");
    EXPECT_EQ(DataTypeNameByCode(201), nullptr);
    EXPECT_EQ(FindDataTypeCode("strings"), 6u);
    // FindDataTypeCode is a separate lookup with its own set of names: it knows "strings" but
    // gives 0 for "Real".
    EXPECT_EQ(FindDataTypeCode("Real"), 0u);
}

// A script that values own lives as long as one of them.
TEST_F(DataTypes, AnOwnedScriptGoesWithItsLastValue) {
    // A local class may use a static local but no ordinary one, and it cannot have static data
    // members. The reset below matters when the test is repeated in one process.
    static int alive;
    struct Script : SharedScript {
        Script() { ++alive; }
        ~Script() override { --alive; }
    };
    alive = 0;
    // The pointer is first turned into its SharedScript base, so that casting the ZymScript
    // pointer back gives the right address.
    auto* script = reinterpret_cast<ZymScript*>(static_cast<SharedScript*>(new Script));
    EVarData owner, copy, name;
    owner.SetData(nullptr, MakeResultOwnedScriptVar(nullptr, nullptr, script));
    copy.SetData(nullptr, owner.data);
    // This value names the script without owning it, so it does not count towards the script's
    // life.
    name.SetData(nullptr, MakeResultScriptVar(nullptr, nullptr, "path", script));
    owner.ReleaseData();
    EXPECT_EQ(name.data->Script(), script);
    EXPECT_EQ(alive, 1);
    // The last owner destroys the script at once, without a collection. The value that merely
    // names it then finds null instead of a dead pointer.
    copy.ReleaseData();
    EXPECT_EQ(alive, 0);
    EXPECT_EQ(name.data->Script(), nullptr);
}

TEST_F(DataTypes, ArgumentsAreUsedUp) {
    NamedArgList list(2);
    // A text that holds a number is converted when it is taken as an int.
    list.Set(0, "a", MakeResultString(nullptr, nullptr, "42"));
    list.Set(1, "b", MakeResultHandle(nullptr, nullptr, 1));
    int32_t error = 1;
    EXPECT_EQ(TakeArgAsInt(nullptr, &list, 0, &error), 42);
    // Taking empties the argument, so its type is 0 and a second take gives 0 without an error.
    EXPECT_EQ(GetArgType(&list, 0), 0u);
    EXPECT_EQ(TakeArgAsInt(nullptr, &list, 0, &error), 0);
    EXPECT_EQ(error, 0);
    // With two arguments, index 2 is past the end. That reads like an absent argument and is no
    // error.
    EXPECT_EQ(TakeArgAsInt(nullptr, &list, 2, &error), 0);
    EXPECT_EQ(TakeArgAsInt(nullptr, &list, 1, &error), 0);
    EXPECT_EQ(error, -2511);
    // A failed conversion does not use the argument up: the handle is still there for another try.
    EXPECT_EQ(GetArgType(&list, 1), DataType::Handle);

    EVarData variable;
    variable.SetData(nullptr, MakeResultString(nullptr, nullptr, "mine"));
    // The cell belongs to the variable. Taking the text from the list must therefore hand out a
    // separate one, which HeapText frees while the variable keeps "mine".
    list.Set(0, "a", variable.data);
    EXPECT_STREQ(HeapText(TakeArgStringNoCopy(nullptr, &list, 0)).get(), "mine");
    EXPECT_STREQ(variable.data->value.text, "mine");

    DataPacket holder(variable.data);
    // The holder points at a cell bound to a variable, so setting a number has to give it another
    // cell instead of overwriting the variable's value.
    holder.SetInt(nullptr, 1);
    EXPECT_STREQ(variable.data->value.text, "mine");
    EXPECT_NE(holder.packet, variable.data);
}

}  // namespace
