// Texts that are no scripts, and clients that make no sense: the machine answers with an error and
// works on.
#include <functional>

#include "tests/checking_heap/checking_heap.h"
#include "tests/unit/kyx/machine_fixture.h"
#include "tests/unit/support/mutator.h"

namespace {

// Adds one check to the fixture: after some abuse, an ordinary script must still give its ordinary
// output.
class Attack : public MachineFixture {
  protected:
    // In calls such as ExpectWorking(Run(text)) the abusive script runs first, because arguments
    // are evaluated before the call. What it printed then serves as the message of a failure. The
    // script here computes 20 + 1 = 21 and prints 21 * 2, so "42".
    void ExpectWorking(const std::string& after) {
        // A count left over from a test that cancels scripts would otherwise stop this one too.
        stepsToCancel = -1;
        ASSERT_EQ(Run("x = 20 + 1; print(x * 2)"), "42") << after;
    }
};

// Seeds for the mutator. Between them they use functions, classes, loops, errors, imports and text
// that goes on after a backslash, so that mutations start from constructs the machine accepts.
const std::vector<std::string> Scripts = {
    "def f(a, b)\n  if a < 2\n    return a\n  end\n  return f(a - 1) + f(a - "
    "2)\nend\nprint(f(5))\n",
    "class A\n  def onInit(x)\n    self.x = x\n  end\n  cdef make(); return A([1, 'two', 3.5]); "
    "end\n"
    "  def toString(); return 'A' + self.x; end\nend\nclass B : A\nend\na = A.make()\n"
    "print(a, a.x[1], B(1).classTree())\n",
    "i = 0\nwhile true\n  i = i + 1 // up\n  if i > 5 & i != 7; break\n  elseif i == 3; print(i)\n"
    "  else; x = -i * (2 % i) / 3\n  end\nend\n",
    "try\n  y = [1, 2][3] + undefined.foo\nend\ncatch e\n  print(e.kind, e.message, "
    "e.status)\nend\n",
    "import('FmEventManager')\nm = FmEventManager.make()\ndef g(e); print(e); end\n"
    "m.updateNotifyWatcher(5, MethodRef.make(null, g))\nm.fireNotify(5, [1])\n"
    "s = Struct()\ns.a = \"x\\\ny\"; s.b = s; /* all */ print(s.getInstProps(), s.a.toInteger())\n",
};
// Fragments for the mutator, chosen to unbalance a text: single brackets and quotes, comment
// marks, keywords, runs of operators, the largest 64-bit integer, a two-byte UTF-8 character and
// the byte FF, which can't occur in UTF-8.
const std::vector<std::string> Pieces = {
    "end\n",      "(",          ")",          "[",          "]",
    ".",          ",",          "=",          "==",         "'",
    "\"",         "\\\n",       "/*",         "*/",         "//",
    ";",          "\n",         " def ",      " cdef ",     " class ",
    " if ",       " while ",    " try ",      " catch e ",  " return ",
    " break ",    " self",      " null ",     " - ",        " ! ",
    "((((((((((", "[[[[[[[[[[", "!!!!!!!!!!", "----------", "9223372036854775807",
    "0",          ".size",      ".run",       ".make",      ".onInit",
    "\xC3\xA4",   "\xFF",       "\r",         "\t",
};

// One instance runs all 1000 texts, so damage done by one of them can show in a later one.
TEST_F(Attack, SurvivesAnyText) {
    Mutator<std::string> mutator(Scripts, Pieces);
    for (int i = 0; i < 1000; ++i) {
        const std::string script = mutator.Next();
        SetHeapNote(script);
        // A mutated loop may have no end. With 2, IsCancelled answers no twice and yes at the
        // third question. It counts down as it is asked, so the value has to be set again for each
        // text.
        stepsToCancel = 2;
        const std::string output = Run(script);
        // Whoever isn't told a status is told no error, and the other way round.
        ASSERT_EQ(status != 0, output.find("Error: ") != output.npos && output.ends_with('\n'))
            << script << "\n"
            << status << output;
        // This happens for i = 0, 200, 400, 600 and 800. It leaves stepsToCancel at -1, which the
        // next round sets back to 2.
        if (i % 200 == 0) ExpectWorking(script);
    }
}

// A parser that recurses has to notice its own depth here, or the process dies of a stack overflow
// and no assertion is reached.
TEST_F(Attack, SurvivesDeepNesting) {
    const UncheckedBlocks unchecked;  // there are very many
    const auto repeat = [](const char* piece, int count) {
        std::string text;
        for (; count > 0; --count) text += piece;
        return text;
    };
    // Each piece leaves something open, be it a bracket, an operand or a block, and nothing closes
    // it. 20000 of them in a row therefore make that many levels.
    for (const char* piece : {"(", "[", "!", "-", "f(", "if 1 ", "a.b[", "def f()\n", "1 + ",
                              "x.y.", "if 0\nelse\n", "try\n"})
        ExpectWorking(Run("x = 1\n" + repeat(piece, 20000)));
    // These are long chains rather than open brackets, but a tree built from them can be just as
    // deep. The output is cut to 100 characters to keep a failure's message short.
    for (const std::string& text : {"x = 1" + repeat(" + 1", 50000), "x = []" + repeat(".y", 50000),
                                    "if 0\n" + repeat("elseif 0\n", 50000) + "end"})
        ExpectWorking(Run(text).substr(0, 100));
    // Values can nest deeper than any text.
    ExpectWorking(Run("a = []\ni = 0\nwhile i < 5000; a = [a]; i = i + 1; end\nprint(a)"));
    // The list contains itself, so printing it must stop by some other rule than reaching the
    // innermost value.
    ExpectWorking(Run("a = []\na.append(a)\nprint(a)"));
    // The length doubles each round and the host cancels nothing here, so the loop ends only when
    // the machine refuses a longer text.
    ExpectWorking(Run("s = 'x'\nwhile true; s = s + s; end"));
}

// Calls every entry with whatever the machine has given out, and with what it has not.
class RandomClient {
  public:
    explicit RandomClient(KyxInstance instance) : instance_(instance) {}

    // The parameter types are deduced from the entry's own signature, so an entry added to the
    // table is covered without a change here. Make supplies one argument for each type, and the
    // overloads of Keep sort out the result.
    template <class Result, class... Parameters>
    void Call(Result (*function)(Parameters...)) {
        Keep(function(Make<Parameters>()...));
    }

  private:
    // The limit must not be 0, as it is a divisor.
    size_t Below(size_t limit) { return random_() % limit; }

    // For a 64-bit parameter, three calls in four give a kept handle, one in six the instance and
    // one in twelve a random number. Other types get a fitting value or null, and plain numbers
    // are 0 to 3.
    template <class Parameter>
    Parameter Make() {
        static const char16_t* const names[] = {nullptr,   u"",        u"print",  u"Array",
                                                u"String", u"Integer", u"Object", u"x",
                                                u"run",    u"z$"};
        if constexpr (std::is_same_v<Parameter, uint64_t>)
            return Below(4) ? handles_[Below(handles_.size())] : Below(3) ? instance_ : random_();
        else if constexpr (std::is_same_v<Parameter, const char16_t*>)
            return names[Below(std::size(names))];
        else if constexpr (std::is_same_v<Parameter, char16_t*>)
            return Below(2) ? buffer_ : nullptr;
        else if constexpr (std::is_same_v<Parameter, const KyxHandle*>)
            return handles_.data();
        else if constexpr (std::is_same_v<Parameter, KyxNative>)
            return Below(9) ? &Echo : nullptr;
        else if constexpr (std::is_same_v<Parameter, int32_t*>)
            return Below(2) ? &cell_ : nullptr;
        else if constexpr (std::is_pointer_v<Parameter>)
            return nullptr;
        else
            return static_cast<Parameter>(Below(4));
    }
    // Slot 0 is left out, so it keeps its initial 0 and a null handle stays among the choices.
    // With 12 slots, results go to 1 to 11 and push out older ones.
    void Keep(uint64_t result) { handles_[1 + Below(handles_.size() - 1)] = result; }
    void Keep(double) {}
    void Keep(int64_t) {}
    void Keep(int32_t) {}

    // A native function that hands its object back as the result and the frame's tag as its
    // answer.
    static int32_t Echo(KYxCallFrameT* frame) {
        frame->result = frame->self;
        return frame->tag;
    }

    const KyxInstance instance_;
    // The seed follows gtest's flag, so the same flag value repeats the same sequence. The added 7
    // keeps it apart from the generator that picks the entries.
    std::mt19937_64 random_{GTEST_FLAG_GET(random_seed) + 7u};
    // Twelve zero handles; in braces, the 12 would be a single element. Plain numbers stay below
    // 4, so a count passed beside this array remains within it.
    std::vector<KyxHandle> handles_ = std::vector<KyxHandle>(12);
    char16_t buffer_[8];
    int32_t cell_;
};

// The random calls are aimed at an instance of their own, while the final check runs on the
// fixture's instance.
TEST_F(Attack, SurvivesAnyClient) {
    const KyxInstance victim = KyxCreateInstance(nullptr, nullptr, nullptr, 0, 0, 0, 0);
    RandomClient client(victim);
    // Including the table with this macro makes one closure for each entry, in the table's order.
    // The test on the index below depends on that order.
    const std::function<void()> calls[] = {
#define KYX_ENTRY(index, name, form, result, ...) [&] { client.Call(Kyx##name); },
#include "vm/library/entries.inc"
#undef KYX_ENTRY
    };
    std::mt19937 random(GTEST_FLAG_GET(random_seed) + 1u);
    for (int i = 0; i < 100000; ++i) {
        const size_t index = random() % std::size(calls);
        if (index > 2) calls[index]();  // the first ones make and end instances
    }
    KyxDestroyInstance(victim);
    ExpectWorking("random calls");
}

// Handles and instances are checked against their owner: a value of one instance means nothing to
// another, and an ended instance answers with an error.
TEST_F(Attack, RefusesWhatHasEnded) {
    int32_t code = 0;
    const KyxInstance other = KyxCreateInstance(nullptr, nullptr, nullptr, 0, 0, 0, 0);
    const KyxHandle text = KyxNewString(other, u"x", nullptr);
    KyxHoldValue(other, text);
    EXPECT_EQ(Held(), "2");  // and the root of the fixture
    EXPECT_EQ(KyxHoldValue(instance, text), KyxStatus::InvalidHdl);
    // The text is still held at this point. Ending its instance must drop it from the count, as
    // the fixture's destructor expects "0".
    EXPECT_EQ(KyxDestroyInstance(other), 0);
    KyxNewNull(other, &code);
    EXPECT_EQ(code, KyxStatus::InvalidHdl);
    EXPECT_EQ(KyxDestroyInstance(other), KyxStatus::InvalidHdl);

    // A new value isn't held yet, so releasing it draws the complaint.
    const KyxHandle own = Text("x");
    KyxReleaseValue(instance, own);
    EXPECT_EQ(printed, "A value was released that nobody holds\n");
    // Makes up for the release above, so that the count of held values is balanced when the
    // fixture checks it.
    KyxHoldValue(instance, own);
}

}  // namespace
