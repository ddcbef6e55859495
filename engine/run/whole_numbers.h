// Arithmetic on 32-bit whole numbers as scripts see it.
#pragma once

#include "engine/run/prepared_expression.h"

// 32-bit arithmetic wraps.
inline int32_t Wrap(int64_t value) {
    return static_cast<int32_t>(static_cast<uint32_t>(value));
}

// The operators whose result follows from two whole numbers alone. False for the others.
[[gnu::always_inline]] inline bool CombineIntegers(int32_t code, int32_t a, int32_t b,
                                                   int32_t* result) {
    switch (code) {
        case Operator::Add:
            *result = Wrap(int64_t{a} + b);
            return true;
        case Operator::Subtract:
            *result = Wrap(int64_t{a} - b);
            return true;
        case Operator::Multiply:
            *result = Wrap(int64_t{a} * b);
            return true;
        case Operator::Divide:
            *result = b ? b == -1 ? Wrap(-int64_t{a}) : a / b : 0;
            return true;
        case Operator::Remainder:
            *result = b ? b == -1 ? 0 : a % b : 0;
            return true;
        case Operator::Greater:
            *result = a > b;
            return true;
        case Operator::GreaterOrEqual:
            *result = a >= b;
            return true;
        case Operator::Less:
            *result = a < b;
            return true;
        case Operator::LessOrEqual:
            *result = a <= b;
            return true;
        case Operator::NotEqual:
            *result = a != b;
            return true;
        case Operator::Equal:
            *result = a == b;
            return true;
        case Operator::And:
            *result = a && b;
            return true;
        case Operator::Or:
            *result = a || b;
            return true;
        case Operator::BitAnd:
            *result = a & b;
            return true;
        case Operator::BitOr:
            *result = a | b;
            return true;
        case Operator::ShiftLeft:
            *result = static_cast<int32_t>(static_cast<uint32_t>(a) << (b & 31));
            return true;
        case Operator::ShiftRight:
            *result = a >> (b & 31);
            return true;
        default:
            return false;
    }
}
