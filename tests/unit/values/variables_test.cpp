// Lists of variables find by an index once they are long.
#include <gtest/gtest.h>

#include <string>

#include "values/data_space.h"

namespace {

TEST(Variables, AreFoundHoweverManyThereAre) {
    EVarList list;
    for (int32_t i = 0; i < 300; ++i) {
        const std::string name = "vName" + std::to_string(i);
        EXPECT_EQ(list.Find(NameKey(name)), nullptr) << name;
        SetOrCreateVar(list, nullptr, name, Value(i));
        EVar* variable = list.Find(NameKey(name));
        ASSERT_NE(variable, nullptr) << name;
        EXPECT_EQ(variable->GetData().AsInteger(), i);
    }
    EXPECT_EQ(list.Count(), 300);
}

}  // namespace
