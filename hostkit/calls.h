// The engine's side of the border to FrameMaker: one plain function Host<name> for every row of
// hostkit/call_rows.inc, and the four callbacks that FrameMaker calls.
//
// The functions lead into a table that the host hands over when it registers the client, so the
// engine links with nothing of the host. Before that, and in programs without a host, a call does
// nothing and answers 0, null or an empty list.
#pragma once

#include <cstdint>

#include "hostkit/records.h"

// The top byte of an id is the type of its object.
using HostId = uint32_t;
using HostProperty = uint32_t;
using HostObjectType = uint32_t;

inline constexpr HostObjectType HostTypeOf(HostId object) {
    return object >> 24;
}

// The page of a new custom document.
struct HostPageLayout {
    HostMetric width;
    HostMetric height;
    int32_t columns;
    HostMetric columnGap;
    HostMetric topMargin;
    HostMetric bottomMargin;
    HostMetric leftInsideMargin;
    HostMetric rightOutsideMargin;
    int32_t sidedness;  // 0 single-sided, 1 first page right, 2 first page left
    bool visible;
};

// The two documents that a comparison makes; 0 when one wasn't asked for.
struct HostComparison {
    HostId summary;
    HostId composite;
};

// While TrackChangesOn is set, deleted text stays in its document under this condition, until
// somebody accepts or rejects the changes.
inline constexpr char DeletedTextCondition[] = "Deleted Text";
inline constexpr char AddedTextCondition[] = "Added Text";

struct HostCallTable {
    uint32_t size;       // of this record, so that an older partner is noticed
    int32_t* errorWord;  // host and engine share one
#define HOST_CALL(result, name, ...) result (*name)(__VA_ARGS__);
#include "hostkit/call_rows.inc"
#undef HOST_CALL
};

extern const HostCallTable* hostCalls;  // null until a host has registered the client

template <auto Entry>
struct HostCallFunction;
template <class Result, class... Parameters, Result (*HostCallTable::*Entry)(Parameters...)>
struct HostCallFunction<Entry> {
    Result operator()(Parameters... arguments) const {
        return hostCalls ? (hostCalls->*Entry)(arguments...) : Result();
    }
};

#define HOST_CALL(result, name, ...) \
    inline constexpr HostCallFunction<&HostCallTable::name> Host##name{};
#include "hostkit/call_rows.inc"
#undef HOST_CALL

// What the host calls, always on its user-interface thread, also while a script is running.
void HostInitialize(int32_t code);  // 1 the client starts, 3 the host has finished its own start
void HostNotify(int32_t code, uint32_t document, const char* text, int32_t parameter);
void HostCommand(int32_t number);
void HostMessage(const char* text, uint32_t document, uint32_t object);

struct HostCallbacks {
    decltype(&HostInitialize) initialize;
    decltype(&HostNotify) notify;
    decltype(&HostCommand) command;
    decltype(&HostMessage) message;
};

// The library's registration entry: takes the host's calls and answers with the callbacks.
// 0, or -1 when the two sides were not built for each other.
extern "C" int32_t F_ApiClientInit(const HostCallTable* calls, HostCallbacks* callbacks);
using HostClientEntry = decltype(&F_ApiClientInit);
