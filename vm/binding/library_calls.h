// The library's functions, one Vm<name> for each row of vm/library/entries.inc. Nothing else reads
// the table.
//
// An entry that is missing, or a whole library, does no harm: the status is InternalError then, and
// the result 0.
#pragma once

#include "vm/library/function_table.h"

// Null until a library has handed it over.
inline KYxFuncTableT kyxFunctionTable = nullptr;

template <size_t index, KyxForm form, class Signature>
class VmFunction;

template <size_t index, KyxForm form, class Signature>
auto FindVmFunction() {
    const void* entry = kyxFunctionTable ? kyxFunctionTable[index] : nullptr;
    return reinterpret_cast<typename KyxFunctionType<form, Signature>::Type>(
        const_cast<void*>(entry));
}

template <size_t index, class Result, class... Parameters>
class VmFunction<index, KyxForm::A, Result(Parameters...)> {
  public:
    Result operator()(Parameters... parameters, int32_t* status = nullptr) const {
        const auto function = FindVmFunction<index, KyxForm::A, Result(Parameters...)>();
        int32_t own = function ? KyxStatus::Success : KyxStatus::InternalError;
        const Result result = function ? function(parameters..., &own) : Result();
        if (status) *status = own;
        return result;
    }
};

template <size_t index, class... Parameters>
class VmFunction<index, KyxForm::B, int32_t(Parameters...)> {
  public:
    int32_t operator()(Parameters... parameters) const {
        const auto function = FindVmFunction<index, KyxForm::B, int32_t(Parameters...)>();
        return function ? function(parameters...) : KyxStatus::InternalError;
    }
};

template <size_t index, class Result, class... Parameters>
class VmFunction<index, KyxForm::C, Result(Parameters...)> {
  public:
    Result operator()(Parameters... parameters) const {
        const auto function = FindVmFunction<index, KyxForm::C, Result(Parameters...)>();
        return function ? function(parameters...) : Result();
    }
};

#define KYX_ENTRY(index, name, form, result, ...) \
    inline constexpr VmFunction<index, KyxForm::form, result(__VA_ARGS__)> Vm##name{};
#include "vm/library/entries.inc"
#undef KYX_ENTRY

// Finds the library, loads it and gets its table. NotFound without a file; NotInitialized for a
// library that can't be used.
int32_t KyxLoadLibrary();
