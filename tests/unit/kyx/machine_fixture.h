// The machine of the second language by itself, with a host that notes what it prints.
#pragma once

#include <gtest/gtest.h>

#include <deque>
#include <string>

#include "hostkit/encodings.h"
#include "standin/kyx/library.h"
#include "tests/unit/support/test_folder.h"

// One plain function for each entry of the library's table.
#define KYX_ENTRY(index, name, form, result, ...)                                    \
    inline const auto Kyx##name =                                                    \
        reinterpret_cast<KyxFunctionType<KyxForm::form, result(__VA_ARGS__)>::Type>( \
            const_cast<void*>(KYXF_Initialize(nullptr)[index]));
#include "vm/library/entries.inc"
#undef KYX_ENTRY

// The wide text is copied unit by unit, which relies on wchar_t having 16 bits as on Windows.
inline std::u16string Wide(const std::string& text) {
    const std::wstring wide = CodePageToWide(text, 65001);
    return {wide.begin(), wide.end()};
}
// The text must end with a zero and must not be null, so Prompt checks its argument first.
inline std::string Utf8(const char16_t* text) {
    const std::u16string given = text;
    return WideToCodePage(std::wstring(given.begin(), given.end()), 65001);
}

class MachineFixture : public TestFolder {
  protected:
    // The printed text, the answers and the step count are static and outlive a test, so they are
    // reset before the instance can call the host.
    MachineFixture() {
        printed.clear();
        answers.clear();
        stepsToCancel = -1;
        instance = KyxCreateInstance(&status, &host, nullptr, 0, 0, 0, 0);
        // With the test's own folder as the search path, startRun and import find what Store has
        // written there.
        KyxSetOptionString(instance, u"SearchPath", Wide(folder_.string()).c_str());
        KyxSetOptionString(instance, u"SearchExt", u"ulx;dll");
        root = KyxGetRootObject(instance, nullptr);
    }
    // Each test has to give back what it holds: once the root is released, the count must be 0.
    // That is checked before the instance ends, since ending it could hide a value left over.
    ~MachineFixture() override {
        KyxReleaseRootObject(instance, root);
        EXPECT_EQ(Held(), "0");
        KyxDestroyInstance(instance);
        KyxTerminate();
    }

    // Asks with instance 0, as the count spans all instances.
    static std::string Held() {
        char16_t held[20];
        KyxGetOptionString(0, u"Held", held, std::size(held));
        return Utf8(held);
    }
    KyxHandle Text(const std::string& text) {
        return KyxNewString(instance, Wide(text).c_str(), nullptr);
    }
    // Without an object, the function is called by its name alone. Each call overwrites status, so
    // a test must read it before the next call.
    KyxHandle Call(const std::string& function, std::vector<KyxHandle> arguments = {},
                   KyxHandle object = 0) {
        return KyxCallMethod(instance, root, object, Wide(function).c_str(),
                             static_cast<int32_t>(arguments.size()), arguments.data(), &status);
    }
    // What a script prints, its errors included; they name the script "a".
    std::string Run(const std::string& script) {
        // The file has the same name for each script, so a fixture has one current script at a
        // time.
        Store("a.ulx", script);
        printed.clear();
        result = Call("startRun", {Text("a")});
        std::string output = printed;
        const std::string name = Path("a.ulx");
        // The loop ends because the short "a" can't contain the path it replaces.
        for (size_t at; (at = output.find(name)) != output.npos;)
            output.replace(at, name.size(), "a");
        return output;
    }
    // Calls a method itself and so overwrites status. The buffer starts as zeros and takes 1000
    // units, the closing zero included.
    std::string TextOf(KyxHandle value) {
        const KyxHandle text = Call("toString", {}, value);
        char16_t buffer[1000] = {};
        int32_t length;
        KyxToString(instance, text, buffer, std::size(buffer), &length);
        return Utf8(buffer);
    }

    static void Print(void*, const char16_t* text) { printed += Utf8(text); }
    // With no answer queued, the script gets an empty one.
    static void Prompt(void*, const char16_t* prompt, char16_t* answer, int32_t) {
        printed += prompt ? Utf8(prompt) : "?";
        *answer = 0;
        if (answers.empty()) return;
        // copy writes no closing zero, so the next line adds it.
        answers.front().copy(answer, std::u16string::npos);
        answer[answers.front().size()] = 0;
        answers.pop_front();
    }
    // -1 means never. From 3, the answers are no, no, no, yes, and then no again because the count
    // has reached -1.
    static int32_t IsCancelled() { return stepsToCancel >= 0 && stepsToCancel-- == 0; }

    static inline std::string printed;
    static inline std::deque<std::u16string> answers;
    static inline int stepsToCancel;
    // Both print slots lead to the same text, so output and errors keep their order.
    const KyxHostBlock host = {1, 2, Print, Print, IsCancelled, Prompt, Prompt};
    int32_t status = 0;
    KyxInstance instance;
    KyxHandle root;
    KyxHandle result = 0;
};
