// The host calls that carry texts, with the conversion that a run may ask for: ConvAlert is
// HostAlert (hostkit/calls.h), and so on. Calls without texts are made directly.
//
// Texts and lists go to the host as converted copies, so the caller's stay as they are; results are
// converted before the caller gets them. Results through pointers begin empty.
#pragma once

#include <string_view>

#include "host/operations/text_conversion.h"
#include "hostkit/calls.h"

// ---- How each kind of parameter passes the border ----

template <class Parameter>
class HostArgument {  // numbers, ids and places go as they are
  public:
    HostArgument(Parameter value, bool) : value_(value) {}
    Parameter Get() const { return value_; }
    bool IsComplete() const { return true; }
    void Receive() {}

  private:
    Parameter value_;
};

template <>
class HostArgument<const char*> : public ToHost<char*> {
  public:
    HostArgument(const char* text, bool convert) : ToHost(const_cast<char*>(text), convert) {}
    void Receive() {}
};

template <class Record>
class HostArgument<const Record&> : public ToHost<Record> {
  public:
    using ToHost<Record>::ToHost;
    void Receive() {}
};

template <class Record>
class HostArgument<Record*> {  // a result
  public:
    HostArgument(Record* result, bool) : result_(result) {
        if (result) *result = {};
    }
    Record* Get() const { return result_; }
    bool IsComplete() const { return true; }
    void Receive() {
        if (result_) ConvertFromHostInPlace(*result_);
    }

  private:
    Record* result_;
};

// ---- The calls ----

// What the user typed stays in the host's character set.
template <auto Entry>
inline constexpr bool convertsResults = true;
template <>
inline constexpr bool convertsResults<&HostCallTable::PromptString> = false;

// Without memory for the copies the call isn't made: the host would get a part of the texts.
int32_t RefuseHostCall();

template <auto Entry>
struct ConvertedCall;

template <class Result, class... Parameters, Result (*HostCallTable::*Entry)(Parameters...)>
struct ConvertedCall<Entry> {
    Result operator()(Parameters... parameters) const {
        const bool convert = ConvertsTexts();
        return Call(convert, HostArgument<Parameters>(parameters, convert)...);
    }

  private:
    template <class... Arguments>
    static Result Call(bool convert, Arguments&&... arguments) {
        if (!(arguments.IsComplete() && ...)) {
            const int32_t status = RefuseHostCall();
            if constexpr (std::is_same_v<Result, int32_t>) return status;
            return {};
        }
        Result result = HostCallFunction<Entry>()(arguments.Get()...);
        if (convert && convertsResults<Entry>) {
            ConvertFromHostInPlace(result);
            (arguments.Receive(), ...);
        }
        return result;
    }
};

#define HOST_CALL(result, name, ...) \
    inline constexpr ConvertedCall<&HostCallTable::name> Conv##name{};
#include "hostkit/call_rows.inc"
#undef HOST_CALL

inline HostTextItemList ConvGetText(HostId document, HostId object, uint32_t itemBits) {
    return ConvGetTextItems(document, object, itemBits, 0);
}
inline HostTextItemList ConvGetTextForRange(HostId document, const HostTextRange& range,
                                            uint32_t itemBits) {
    return ConvGetTextItemsInRange(document, range, itemBits, 0);
}
// As ConvCallClient, for a message that may hold NULs; the client finds two behind it.
int32_t SendToClient(const char* client, std::string_view message);

// Takes the path as the script has it.
bool ConvPathExists(const char* path);
