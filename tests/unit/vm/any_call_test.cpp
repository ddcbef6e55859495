// Calls every method of every class with whatever values there are, on whatever object. Scripts do
// such things by mistake, and all they may get is an error.
#include <random>

#include "host/symbols/symbols.h"
#include "tests/checking_heap/checking_heap.h"
#include "tests/unit/vm/session_fixture.h"

namespace {

using namespace KyxFm;

// Keeps one pool of values from which the object, the arguments and the values to assign are all
// drawn, whatever their types.
class AnyCall : public SessionFixture {
  protected:
    // The limit must not be 0, so Pick needs a list that has something in it.
    size_t Below(size_t limit) { return random_() % limit; }
    template <class List>
    const auto& Pick(const List& list) {
        return list[Below(std::size(list))];
    }

    void Fill() {
        // The script must run without output. A failed assertion leaves Fill but not the test,
        // which would go on with an empty pool.
        ASSERT_EQ(
            RunText("d = FmDoc.makeDocByType('A4', false)\np = d.firstPgfInMainFlow\n"
                    "p.addText('some text')\nl = p.toTextLoc(3)\nt = l.makeTable()\n"
                    "x = d.makeElementDef('X')\ne = p.toTextLoc(0).makeElement('X')\n"
                    "b = FmBook.make('x.book')\nbc = b.makeBookComp('a.fm')\n"
                    "m = FM.makeMenu('M', 'M')\nk = FM.makeMenuCommand('K', 'K')\n"
                    "el = FmElementLoc(e, null, 0)\ns = Struct()\ns.FontSize = 5\ns.Name = 'x'\n"
                    "s.Text = 'text'\nv = FmPropVals(s)\ndef f(q); return q; end\n"
                    "r = MethodRef.make(null, f)\nc = t.firstCellInTbl\nrow = t.firstRowInTbl\n"
                    "a = FmAttribute('Id', ['x', 'y'])\nad = d.MainFlowInDoc\npt = FmPoint(1, 2)\n"
                    "tab = FmTab(1)\nti = p.textItems()[2]\ntr = p.textRange\npage = p.page"),
            "");
        // These are the variables that the script above has set, so the two lists have to be
        // changed together.
        for (const char16_t* name :
             {u"d", u"p", u"l", u"t", u"e",   u"x", u"b",  u"bc", u"m",   u"k",  u"el", u"s",
              u"v", u"f", u"r", u"c", u"row", u"a", u"ad", u"pt", u"tab", u"ti", u"tr", u"page"})
            values_.push_back(vm->FindMember(0, 0, name));
        for (const ClassRow& row : ClassRows) values_.push_back(vm->FindMember(0, 0, row.name));
        // Takes out zero handles before the plain values are added, so that Pick does not hand
        // them out.
        std::erase(values_, 0u);
        Add(vm->NewNull());
        Add(vm->NewSpecialValue());
        Add(vm->NewBoolean(true));
        for (const int64_t number : {0, 1, 2, -1, 1240, 0x7FFFFFFF}) Add(vm->NewInteger(number));
        // This number and 1e300 below do not fit into 32 bits, so methods that take smaller
        // numbers have to cope with them.
        Add(vm->NewInteger(INT64_MAX));
        Add(vm->NewReal(1.5));
        Add(vm->NewReal(1e300));
        for (const char* text : {"", "x", "Body", "FontSize", "Text", "\xFF"})
            Add(vm->NewString(text));
        // Each array gets up to three values and then joins the pool itself, so a later one can
        // contain an earlier one.
        for (int i = 0; i < 6; ++i) {
            const KyxHandle array = vm->NewArray(3);
            for (size_t n = Below(4); n; --n) vm->ArrayAppend(array, Pick(values_));
            Add(array);
        }
    }
    void Add(KyxHandle value) { values_.push_back(value); }

    // The choices depend on this seed alone, so the same gtest random seed picks the same numbers
    // again.
    std::mt19937 random_{GTEST_FLAG_GET(random_seed) + 3u};
    std::vector<KyxHandle> values_;
};

TEST_F(AnyCall, GetsAnAnswer) {
    // They end the session, or make the test wait.
    const std::u16string_view forbidden[] = {u"quit", u"sleep", u"close"};
    // The current folder belongs to the whole process, so it is put back at the end for the tests
    // that follow.
    const std::filesystem::path former = std::filesystem::current_path();
    std::filesystem::current_path(folder_);  // for the files that they make
    Fill();
    std::vector<std::u16string> names;
    for (const ClassRow& row : ClassRows)
        for (const MethodRow& method : row.methods) names.push_back(method.name);
    for (const char16_t* member :
         {u"page", u"pgf", u"textRange", u"CommandNum", u"cellTbl", u"currentPgf",
          u"docVarFmtNameList", u"nextSelectedCellInTbl", u"errorMsg"})
        names.push_back(member);
    const HostObjectTypeRow& types = HostObjectTypeIndex[0];
    // Names of host properties join those of the methods, so that calls also hit members that are
    // no methods.
    for (uint32_t i = 0; i < types.rowCount; ++i)
        names.push_back(ToVmText(types.properties[i].name));

    for (int i = 0; i < 10000; ++i) {
        const KyxHandle object = Pick(values_);
        std::u16string name = Pick(names);
        constexpr int32_t none = 1;
        // Most names would not fit a value picked at random. Up to 30 picks look for one that the
        // object has. If none turns up, the last pick is called all the same, so unknown members
        // are tried as well.
        for (int tries = 0;
             tries < 30 && VmGetMemberKind(vm->Instance(), 0, object, name.c_str()) == none;
             ++tries)
            name = Pick(names);
        // Looked at after the search, because each new pick can bring up a forbidden name. The
        // round is then skipped.
        if (std::ranges::count(forbidden, name)) continue;
        std::vector<KyxHandle> arguments;
        // Passes none to three arguments, no matter how many the method takes.
        for (size_t n = Below(4); n; --n) arguments.push_back(Pick(values_));
        SetHeapNote(FromVmText(name));
        const OpenCall open(*vm);
        // The status is not checked, since an error is a valid answer. The test is about getting
        // through all the calls.
        int32_t status = 0;
        VmCallMethod(vm->Instance(), 0, object, name.c_str(),
                     static_cast<int32_t>(arguments.size()), arguments.data(), &status);
        // About one round in fifty also assigns a value to the member, which leaves the object
        // changed for later rounds.
        if (Below(50) == 0) VmSetMember(vm->Instance(), 0, object, name.c_str(), Pick(values_));
        if (i % 5000 == 0) host.console.clear();
    }
    // After all those calls the session must still run a script and give the right result.
    EXPECT_EQ(RunText("print(FmPoint(1, 2))"), "FmPoint(1.000000,2.000000)");
    std::filesystem::current_path(former);
}

}  // namespace
