// Every data type: its value is made, copied, changed apart from its copies, and freed.
#include <gtest/gtest.h>

#include "base/strings.h"
#include "values/arguments.h"
#include "values/called_values.h"
#include "values/conversions.h"
#include "values/data_list.h"
#include "values/data_space.h"
#include "values/list_items.h"
#include "values/reference.h"

namespace {

// Only lets literals into records with char* members. Nothing may write to or free these texts.
char* Text(const char* text) {
    return const_cast<char*>(text);
}

// Sources that live on the stack of a test: values have to copy them.
struct Sources {
    // The records below point at this array in the same object, so a copied Sources would still
    // point into the first one. The null entry makes every copy of the list deal with a missing
    // text.
    char* twoTexts[2] = {Text("one"), nullptr};
    int32_t numbers[2] = {3, 4};
    // The second tab has no leader text, so copying has to cope with null there too.
    HostTab tabs[2] = {{65536, 2, Text("."), 0}, {131072, 1, nullptr, 0}};
    HostAttribute attribute{Text("Id"), {2, twoTexts}, 1, 2};
    HostAttributeEx attributeEx{Text("Ex"), {2, twoTexts}, {1, twoTexts}, 1, 2, 3};
    HostAttributeDef definition{Text("Def"),  1,         0,      2, {2, twoTexts},
                                {0, nullptr}, Text("1"), nullptr};
    HostPropVal property{{7, Text("Prop")}, {DataType::Strings, {}}};
    HostTextItem item{5, 1, {Text("item")}};
    ZymDataRecord record;
    ZymDataList list;
    Sources() {
        // Set here because the braces above give the property only its type and an otherwise empty
        // value.
        property.value.strings = {2, twoTexts};
        SetOrCreateVar(record, nullptr, "Town", Value("Ulm"));
        for (const char* text : {"a", "b"}) list.Append(Value(text), 1);
    }
};

// Gives one value for each type listed. CopyOf must duplicate what it is given, since it points
// into the sources; Adopt takes over a finished value. Both tests below use this list, so a type
// added here is checked for copying, and for changing if it has a branch there.
std::vector<Value> MakeValues(Sources& from) {
    return {
        Value("abc"),
        Value::Name("name"),
        Value::Adopt<DataType::LibVar>({"lib"}),
        Value::CopyOf<DataType::Strings>({2, from.twoTexts}),
        Value::CopyOf<DataType::Ints>({2, from.numbers}),
        Value::CopyOf<DataType::Tab>(from.tabs[0]),
        Value::CopyOf<DataType::Tabs>({2, from.tabs}),
        Value::CopyOf<DataType::Attribute>(from.attribute),
        Value::CopyOf<DataType::Attributes>({1, &from.attribute}),
        Value::CopyOf<DataType::AttributeEx>(from.attributeEx),
        Value::CopyOf<DataType::AttributesEx>({1, &from.attributeEx}),
        Value::CopyOf<DataType::AttributeDef>(from.definition),
        Value::CopyOf<DataType::AttributeDefs>({1, &from.definition}),
        Value::CopyOf<DataType::Property>({9, from.property}),
        Value::CopyOf<DataType::PropertyList>({9, {1, &from.property}}),
        Value::CopyOf<DataType::TextItem>({9, from.item}),
        Value::CopyOf<DataType::TextItemList>({9, {1, &from.item}}),
        MakeSubValue("S", "Sub", nullptr, nullptr),
        Value::Adopt<DataType::ScriptVar>(ScriptVarValue("p", nullptr)),
        Value::CopyOf<DataType::DataRecord>(from.record),
        Value::CopyOf<DataType::DataList>(from.list),
        AddKey(ReferenceTo(IdValue{1, 2}, nullptr), {Value("key"), true}),
    };
}

TEST(DataTypes, CopiesOutliveTheirSource) {
    std::vector<Value> values;
    std::vector<std::string> texts;
    {
        // The block ends the life of the sources before the copies are used. The texts have to be
        // taken inside it, while the originals are certainly intact.
        Sources sources;
        values = MakeValues(sources);
        for (const Value& value : values) texts.push_back(TextOfValue(nullptr, value));
    }
    for (size_t i = 0; i < values.size(); ++i) {
        SCOPED_TRACE(texts[i]);
        const Value copy = values[i];
        EXPECT_EQ(copy.Type(), values[i].Type());
        // Drops the original, so the copy alone has to keep the contents alive. A copy that only
        // borrowed them would now read freed memory.
        values[i] = Value();
        EXPECT_EQ(TextOfValue(nullptr, copy), texts[i]);
    }
}

TEST(DataTypes, NobodySeesAnothersChange) {
    Sources sources;
    for (Value& value : MakeValues(sources)) {
        const std::string text = TextOfValue(nullptr, value);
        SCOPED_TRACE(text);
        // Made before the change, so that both may share their contents. The change must then
        // reach only one of them.
        const Value copy = value;
        // Each branch makes a change that shows in the text, such as moving the tab from 65536 to
        // 0. Lists get their last item again at the front, which makes even a list of one longer.
        // Types without a branch are skipped.
        if (value.Is(DataType::String))
            value.AppendText("x");
        else if (value.Is(DataType::DataRecord))
            value.Change<DataType::DataRecord>().DeleteAll();
        else if (value.Is(DataType::DataList))
            (void)value.Change<DataType::DataList>().PopLast();
        else if (value.Is(DataType::Tab))
            value.Change<DataType::Tab>().position = 0;
        else if (IsHostList(value.Type()))
            InsertListItem(value, 0, ListItem(value, CountListItems(value) - 1));
        else
            continue;
        EXPECT_NE(TextOfValue(nullptr, value), text);
        EXPECT_EQ(TextOfValue(nullptr, copy), text);
    }
}

TEST(DataTypes, HostValuesComeAndGo) {
    HostElementRange elements{{1, 2, 3}, {4, 5, 6}};
    HostTypedValue host{DataType::ElementRange, {}};
    host.elementRange = &elements;
    const ElementRangeValue range = Value::FromHost(8, host).As<DataType::ElementRange>();
    EXPECT_EQ(range, (ElementRangeValue{8, elements}));
    // A type that isn't known here gives a null value, not an error, though the record still holds
    // its pointer.
    host.type = 16;
    EXPECT_TRUE(Value::FromHost(8, host).IsNull());

    HostPropVal property{};
    EXPECT_EQ(ValueToHostProperty(Value("text"), &property), 0);
    EXPECT_STREQ(property.value.text, "text");
    // The same property is used again, so its type has to change with the value. A real goes to
    // the host as a metric: 1.5 * 65536 = 98304.
    EXPECT_EQ(ValueToHostProperty(Value(1.5), &property), 0);
    EXPECT_EQ(property.value.type, DataType::Metric);
    EXPECT_EQ(property.value.metric, 98304);
    EXPECT_EQ(ValueToHostProperty(Value::Handle(1), &property), -2511);
}

// Names and codes don't pair up one to one. "points" leads to 7, but 7 is called "PointList";
// "VarDataPointer" leads to 203, yet 202 also has that name. A code without a name gives null.
TEST(DataTypes, NamesOfTypesLeadToCodesAndBack) {
    EXPECT_STREQ(DataTypeNameByCode(7), "PointList");
    EXPECT_EQ(DataTypeCodeByName("points"), 7u);
    EXPECT_EQ(DataTypeCodeByName("VarDataPointer"), 203u);
    EXPECT_STREQ(DataTypeNameByCode(202), "VarDataPointer");
    EXPECT_EQ(DataTypeNameByCode(201), nullptr);
}

// A script that values own lives as long as one of them.
TEST(DataTypes, AnOwnedScriptGoesWithItsLastValue) {
    // Static because a local class can't use the ordinary variables of its function.
    static int alive;
    struct Script : SharedScript {
        Script() { ++alive; }
        ~Script() override { --alive; }
    };
    // The value outlasts the test, which may run a second time in the same process.
    alive = 0;
    ZymScript* script = SharedScript::AsScript(new Script);
    Value owner = Value::Adopt<DataType::ScriptVar>(ScriptVarValue(script));
    Value copy = owner;
    // Holds a path beside the script and doesn't keep the script alive. It has to notice when the
    // script goes, and then give null.
    const ScriptVarValue name("path", script);
    // The copy still owns the script, so nothing may be deleted yet. Only dropping the copy as
    // well brings the count to 0.
    owner = Value();
    EXPECT_EQ(name.Script(), script);
    EXPECT_EQ(alive, 1);
    copy = Value();
    EXPECT_EQ(alive, 0);
    EXPECT_EQ(name.Script(), nullptr);
}

TEST(DataTypes, ArgumentsAreConverted) {
    const NamedArgument text{"a", Value("42")}, handle{"b", Value::Handle(1)}, missing{};
    // All calls share this variable, so their order matters: it must still be 0 after the good and
    // the missing argument, before the handle sets it. A missing argument counts as 0 without an
    // error, so only the error tells a failed conversion from it.
    int32_t error = 0;
    EXPECT_EQ(TakeArgAsInt(nullptr, text, &error), 42);
    EXPECT_EQ(TakeArgAsInt(nullptr, missing, &error), 0);
    EXPECT_EQ(error, 0);
    EXPECT_EQ(TakeArgAsInt(nullptr, handle, &error), 0);
    EXPECT_EQ(error, -2511);
}

}  // namespace
