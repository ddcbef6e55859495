// A host of a few properties and one journal, for what asks or tells it little.
#pragma once

#include <map>
#include <string>
#include <utility>

#include "base/program_info.h"
#include "base/text_settings.h"
#include "hostkit/calls.h"
#include "hostkit/encodings.h"
#include "hostkit/error_word.h"
#include "hostkit/records.h"

struct FakeHost {
    FakeHost() {
        textSettings.EncodingMode = EncodingModes::FrameRoman;
        calls.GetId = [](HostId, HostId object, HostProperty property) {
            return static_cast<HostId>(Read(object, property));
        };
        calls.GetInt = [](HostId, HostId object, HostProperty property) {
            return static_cast<int32_t>(Read(object, property));
        };
        calls.GetTextLocation = [](HostId, HostId object, HostProperty property) {
            return HostTextLocation{static_cast<HostId>(Read(object, property)), 0};
        };
        calls.GetTextRange = [](HostId, HostId object, HostProperty property) {
            const HostTextLocation begin = {static_cast<HostId>(Read(object, property)), 0};
            return HostTextRange{begin, begin};
        };
        calls.errorWord = &errorWord;
        hostCalls = &calls;
        HostSetError(0);
    }
    ~FakeHost() {
        hostCalls = nullptr;
        textSettings = {};
        programServices = {};
        properties.clear();
    }

    static int64_t Read(HostId object, HostProperty property) {
        auto found = properties.find({object, property});
        if (found == properties.end()) HostSetError(-4);
        return found == properties.end() ? 0 : found->second;
    }

    static inline std::map<std::pair<HostId, HostProperty>, int64_t> properties;
    HostCallTable calls = {};
    int32_t errorWord = 0;
};

constexpr HostId Object(int32_t type, uint32_t number) {
    return static_cast<HostId>(type) << 24 | number;
}
