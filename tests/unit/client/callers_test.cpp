// Another client of FrameMaker runs a script, with values of its own.
#include "tests/unit/client/client_fixture.h"

namespace {

// A list as that client makes it: all entries are Integers.
class CallerValues {
  public:
    explicit CallerValues(std::initializer_list<const char*> names)
        : list_(ZYMallocatePropVals(static_cast<uint32_t>(names.size()))) {
        HostPropVal* entry = list_.items;
        for (const char* name : names) {
            // The names are copies because the destructor gives the whole list to
            // ZYMdeallocatePropVals.
            entry->identifier.name = ZYMstrCopyString(name);
            entry++->value.type = DataType::Integer;
        }
    }
    // A copy would hold the same items, and they would be deallocated twice.
    CallerValues(const CallerValues&) = delete;
    ~CallerValues() { ZYMdeallocatePropVals(&list_); }

    void Run(const char* script) {
        framemaker::CallBack([&] { EXPECT_EQ(ZYMrunmemscript(script, &list_), 0); });
    }
    const HostTypedValue& operator[](int place) const { return list_.items[place].value; }

  private:
    HostPropValList list_;
};

}  // namespace

TEST_F(Client, OtherClientsGetTheValuesOfTheirVariables) {
    Start();
    Console();
    CallerValues values{"vReal", "vLength", "vText", "vList", "vLarge"};
    values.Run(
        "vReal = -12.5; vLength = 2pt; vText = 'x'; New EVector NewVar(vList); "
        "vLarge = 1.5 * 100000;");
    EXPECT_EQ(values[0].type, DataType::Real);
    // Real and Metric values are fixed-point numbers with 16 bits for the fraction: -12.5 becomes
    // -819200, and 2pt becomes 131072.
    EXPECT_EQ(values[0].integer, -12.5 * 65536);
    EXPECT_EQ(values[1].type, DataType::Metric);
    EXPECT_EQ(values[1].metric, 2 * 65536);
    EXPECT_STREQ(values[2].text, "x");
    EXPECT_EQ(values[3].type, DataType::Integer);  // there is no form for it
    EXPECT_EQ(values[4].type, DataType::Integer);
    // 150000 is beyond 32767, the largest whole number that 32 bits with a 16-bit fraction can
    // hold, so the entry stays an Integer and the console tells why.
    EXPECT_NE(Console().find("vLarge is too large for the caller: 150000.000000"),
              std::string::npos);

    // The same list goes in again, so the script starts with the values that the first one left in
    // it.
    values.Run("Write vReal + ' ' + vText;");
    EXPECT_EQ(Console(), "-12.500000 x\n");
}
