/*
 * Runs short scripts in the machine and compares what they print, error messages included. Tables
 * pair a script with its expected output; Run stores the script, starts it and gives back the
 * printed text, while the call's status and result stay in the fixture. Tests that need more
 * prepare it before the run: queued answers for prompts, a number of steps until the host cancels,
 * or a module in the same folder. One instance serves all the scripts of a test.
 */
#include "tests/checking_heap/checking_heap.h"
#include "tests/unit/kyx/machine_fixture.h"
#include "tests/unit/support/cpu_time.h"

namespace {

class Language : public MachineFixture {};

// A script, and what it prints.
struct Case {
    // Stored as a file and then started by name, so it passes through the machine's search for
    // scripts as well.
    const char* script;
    // Compared in full. A mistake's message belongs to it, with the script's path shortened to
    // "a".
    const char* output;
};

// Integers divide to integers, so 7 / 2 is 3, while -7 / 2.0 is -3.5. Elements count from 0: a[1]
// = 5 replaces 'b'. In the loop, 2 takes the empty branch and 5 breaks, which leaves 134. Two
// lists with equal elements are not equal, and neither are '1' and 1, but 1 and 1.0 are.
TEST_F(Language, ComputesAndPrints) {
    const Case cases[] = {
        {"print(1 + 2 * 3, ' ', 7 / 2, ' ', 7 % 4, ' ', -7 / 2.0)", "7 3 3 -3.5"},
        {"print((1 + 2) * 3 == 9 & !false)", "true"},
        {"print(\"a\" + 1 + null + 2.5 + true)", "a1null2.5true"},
        {"print('one\\'s \\\\ \\n', \"x')", "one's \\ \nx"},  // either quote ends a string
        {"x = 1 + \\\n 2; print(x) // a comment\n/* one\n more */ print(x)", "33"},
        {"a = [1, 'b', [2]]; a[1] = 5; a.append(6); print(a, a.size, a[2][0])", "[1, 5, [2], 6]42"},
        {"i = 0\nwhile true\n i = i + 1\n if i == 2\n elseif i > 4; break; else; print(i)\n "
         "end\nend",
         "134"},
        {"s = Struct(); s.b = 1; s.a = 2; print(s.getInstProps(), s.b)", "[b, a]1"},
        {"print(1 == 1.0, 'a' < 'b', null == undefined, [1] == [1], '1' == 1, 2 >= 3)",
         "truetruefalsefalsefalsefalse"},
        {"print('12'.toInteger() + 1, ' ', 2.9.toInteger(), ' ', 5.classTree())",
         "13 2 Integer<Object<"},
        {"", ""},
    };
    for (const Case& c : cases) EXPECT_EQ(Run(c.script), c.output) << c.script;
}

// In the second case f changes the top level's n but keeps m to itself, so the last line fails
// after "32" was printed. The class case gives 1, 10 and 2 before the class tree: B overrides get,
// and A.two is called on the class. The method reference binds s as self, so each call prints its
// argument and then 7. The word end may name a member after a dot, but not a method after def.
TEST_F(Language, HasFunctionsAndClasses) {
    const Case cases[] = {
        {"def f(a, b)\n if a < 2; return a; end\n return f(a - 1) + f(a - 2)\nend\nprint(f(15))",
         "610"},
        // A name is a function's own unless the top level has it.
        {"n = 1\ndef f()\n n = 2; m = 3; return m\nend\nprint(f(), n)\nprint(m)",
         "32a(6): RuntimeError: nothing is named m\n"},
        {"class A\n def onInit(x); self.x = x; end\n def get(); return self.x; end\n"
         " cdef two(); return A(2); end\nend\n"
         "class B : A\n def get(); return self.x * 10; end\nend\n"
         "print(A(1).get(), B(1).get(), A.two().get(), B(1).classTree())",
         "1102B<A<Object<"},
        {"class P\n def onInit(n); self.n = n; end\n def toString(); return 'P' + self.n; "
         "end\nend\n"
         "print(P(1), [P(2)], 'x' + P(3))",
         "P1[P2]xP3"},
        {"def f(x); print(x, self.n); end\ns = Struct(); s.n = 7\nm = MethodRef.make(s, f)\n"
         "m(1); m.run(2)",
         "1727"},
        {"class C; def end(); return 5; end; end",
         "a(1): SyntaxError: expected a name before end\n"},
        {"s = Struct(); s.end = 5; print(s.end)", "5"},
    };
    for (const Case& c : cases) EXPECT_EQ(Run(c.script), c.output) << c.script;
}

TEST_F(Language, TellsMistakesWithTheirLine) {
    const Case cases[] = {
        {"\nprint(y)", "a(2): RuntimeError: nothing is named y\n"},
        {"x = 1 +", "a(1): SyntaxError: expected a value before the end of the text\n"},
        {"if true\n print(1)",
         "a(2): SyntaxError: expected the end of the if of line 1 before the end "
         "of the text\n"},
        {"print(1) print(2)",
         "a(1): SyntaxError: expected the end of the statement before print\n"},
        {"end", "a(1): SyntaxError: end has no beginning\n"},
        {"1 = 2", "a(1): SyntaxError: nothing can be assigned to this expression\n"},
        {"'abc\n", "a(1): SyntaxError: the string has no closing quote\n"},
        {"\n/* ", "a(2): SyntaxError: the comment has no end\n"},
        {"x = 12ab", "a(1): SyntaxError: a letter follows the number 12\n"},
        {"x = 99999999999999999999",
         "a(1): SyntaxError: the number 99999999999999999999 is too large\n"},
        {"x = #", "a(1): SyntaxError: unexpected character #\n"},
        {"x = 1 / 0", "a(1): RuntimeError: division by zero\n"},
        {"x = 9223372036854775807\ny = x + 1", "a(2): RuntimeError: the result is too large\n"},
        {"x = 'a' - 1", "a(1): TypeError: there is no such operation on String and Integer\n"},
        {"x = null < 1", "a(1): TypeError: there is no order between NullClass and Integer\n"},
        {"x = [1]\n\nx[1]", "a(3): RuntimeError: there is no element 1 in an Array of 1\n"},
        {"x = 5\nx.foo()", "a(2): RuntimeError: Integer has no method foo\n"},
        {"x = 5\nx()", "a(2): TypeError: Integer can't be called\n"},
        {"def f(a); end\nf(1, 2)",
         "a(2): TypeError: f has 1 parameters and was given 2 arguments\n"},
        {"Integer()", "a(1): TypeError: there are no objects of class Integer\n"},
        {"class A : Integer; end", "a(1): TypeError: Integer can't be a base class\n"},
        {"def f()\n f()\nend\nf()", "a(2): RuntimeError: the calls are nested too deeply\n"},
        {"startRun('nowhere')", "a(1): RuntimeError: there is no script nowhere\n"},
    };
    for (const Case& c : cases) EXPECT_EQ(Run(c.script), c.output) << c.script;
}

// The caught error is an object with a kind, a message and a status, and a script goes on after
// the catch block.
TEST_F(Language, CatchesErrors) {
    // The catch block returns from the function itself, so the three parts, joined by spaces,
    // reach the print outside.
    EXPECT_EQ(Run("def f()\n try\n  x = 1 / 0\n end\n catch e\n"
                  "  return e.kind + ' ' + e.message + ' ' + e.status\n end\nend\nprint(f())"),
              "RuntimeError division by zero 2002");
    // A text as an index of a list is a matter of type, not of range. The 2 shows that the
    // statement after the block still ran.
    EXPECT_EQ(Run("try\n [1]['a']\nend\ncatch e\n print(e.kind)\nend\nprint(2)"), "TypeError2");
}

// Copying the text at each addition would take minutes, and keeping each copy all memory.
TEST_F(Language, BuildsLongTextsAndLetsThemGo) {
    const UncheckedBlocks fast;
    const double start = CpuSeconds();
    // s grows to 600000 characters. a and b differ only in the last one, so comparing them must
    // look at the whole text. The second loop makes 300 long texts and drops each for the next;
    // the last one has i = 299, which the final comparison confirms.
    EXPECT_EQ(Run("i = 0; s = ''\nwhile i < 300000; s = s + 'ab'; i = i + 1; end\n"
                  "t = s + s; a = s + 'x'; b = s + 'y'\n"
                  "print(t == a, a == b, a == s + 'x', s + s == t)\n"
                  "i = 0\nwhile i < 300; t = s + i; i = i + 1; end\nprint(t == s + '299')"),
              "falsefalsetruetruetrue");
    // The limit covers building, comparing and dropping together.
    EXPECT_LT(CpuSeconds() - start, 5);
}

// The status tells kinds of failure apart that all look like a printed error: an unknown name is a
// plain exception, while a bad text, a missing script and endless recursion have codes of their
// own.
TEST_F(Language, AnswersTheStatusOfTheCall) {
    const std::pair<const char*, int32_t> cases[] = {
        {"return 1", 0},
        {"x = y", KyxStatus::Exception},
        {"x = ", KyxStatus::SyntaxError},
        {"startRun('nowhere')", KyxStatus::NoFile},
        {"def f(); f(); end; f()", KyxStatus::StackOverflow},
    };
    for (const auto& [script, expected] : cases) {
        Run(script);
        EXPECT_EQ(status, expected) << script;
    }
    // What the top level returns becomes the result of the call. It is read before another Run
    // replaces it.
    Run("return [1, 2]");
    EXPECT_EQ(TextOf(result), "[1, 2]");
}

// Both questions are put before print writes anything, so the prompts come first: "Name?", then
// "?" because the empty prompt reaches the host as null. "Ann" and "y" follow, in the order they
// were queued.
TEST_F(Language, AsksItsHost) {
    answers = {u"Ann", u"y"};
    EXPECT_EQ(Run("print(ask('Name?'), askChar(''))"), "Name??Anny");
    // The fourth question to the host is answered with yes. A cancellation must not be caught, or
    // a script could refuse to stop: "no" isn't printed, and the status is UserCancel.
    stepsToCancel = 3;
    EXPECT_EQ(Run("try\n while true; end\nend\ncatch e; print('no'); end"),
              "a(2): RuntimeError: cancelled by the user\n");
    EXPECT_EQ(status, KyxStatus::UserCancel);
}

// Importing runs the module's top level the first time only, and what it defines can then be
// called by the importing script.
TEST_F(Language, ImportsModulesOnce) {
    Store("module.ulx", "print('loaded')\ndef two(); return 2; end");
    EXPECT_EQ(Run("import('module'); import('module'); print(two())"), "loaded2");
    // Event 5 reaches f, which prints "5[1];", and event 7 has no watcher. A second update for 5
    // puts g in the place of f, hence "g5". The watcher returned by the first update still removes
    // it, so the last event prints nothing, 5 is no longer found and 6 still is.
    EXPECT_EQ(Run("import('FmEventManager')\nm = FmEventManager.make()\n"
                  "def f(e); print(e.code, e.args, ';'); end\n"
                  "def g(e); print('g', e.code); end\n"
                  "r = MethodRef.make(null, f)\n"
                  "w = m.updateNotifyWatcher(5, r)\nm.updateNotifyWatcher(6, r)\n"
                  "m.fireNotify(5, [1]); m.fireNotify(7, [1])\n"
                  "m.updateNotifyWatcher(5, MethodRef.make(null, g)); m.fireNotify(5, [])\n"
                  "m.removeWatcher(w); m.fireNotify(5, [2])\n"
                  "print(m.findNotifyWatcher(5), m.findNotifyWatcher(6).code)"),
              "5[1];g5null6");
}

}  // namespace
