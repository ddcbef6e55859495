#include "engine/state/late_events.h"

#include <string>
#include <utility>
#include <vector>

#include "base/strings.h"
#include "host/symbols/numbers.h"
#include "hostkit/calls.h"

namespace {

struct Change {
    uint32_t document;
    std::string file;
    int32_t parameter;
};

int32_t holders = 0;
std::vector<Change> changes;

}  // namespace

LateEvents::LateEvents() {
    ++holders;
}

LateEvents::~LateEvents() {
    if (--holders) return;
    for (const Change& change : std::exchange(changes, {}))
        HostNotify(Notification::NoteDirtyDoc, change.document, change.file.c_str(),
                   change.parameter);
}

bool LateEvents::Keep(int32_t code, uint32_t document, const char* text, int32_t parameter) {
    if (!holders || code != Notification::NoteDirtyDoc) return false;
    changes.push_back({document, std::string(View(text)), parameter});
    return true;
}
