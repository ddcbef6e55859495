// Files of a test's own, opened and saved as the engine does it.
#pragma once

#include <utility>
#include <vector>

#include "hostkit/record_copies.h"
#include "tests/unit/framemaker/document_fixture.h"
#include "tests/unit/support/test_folder.h"

// Parameters by their codes, and what the operation answered.
struct Parameters {
    // Starts from the host's defaults and overwrites the integer of each entry whose code is
    // given. A code that the defaults lack changes nothing.
    explicit Parameters(const HostPropValList& defaults,
                        std::initializer_list<std::pair<int32_t, int32_t>> numbers = {})
        : list(defaults) {
        for (auto [code, number] : numbers)
            for (uint32_t i = 0; i < list.record.count; ++i)
                if (list.record.items[i].identifier.number == static_cast<uint32_t>(code))
                    list.record.items[i].value.integer = number;
    }
    // The codes are the third entry of the answer, so this may be called only after the operation
    // has filled returned. They are copied and outlive the record.
    std::vector<int32_t> Status() const {
        const HostIntList& codes = returned.record.items[2].value.ints;
        return {codes.items, codes.items + codes.count};
    }
    OwnedRecord<HostPropValList> list;
    OwnedRecord<HostPropValList> returned;
};

// Open and Save take names within the test's folder, pass the parameters as the host wants them,
// and return its id, 0 for a failure.
class FileFixture : public WithFolder<DocumentFixture> {
  protected:
    using Numbers = std::initializer_list<std::pair<int32_t, int32_t>>;
    HostId Open(const char* name, Numbers numbers = {}) {
        Parameters open(HostGetOpenDefaults(), numbers);
        HostId id = HostOpen(Path(name).c_str(), open.list.record, &open.returned.record);
        status = open.Status();
        return id;
    }
    HostId Save(HostId file, const char* name, Numbers numbers = {}) {
        Parameters save(HostGetSaveDefaults(), numbers);
        HostId id = HostSave(file, Path(name).c_str(), save.list.record, &save.returned.record);
        status = save.Status();
        return id;
    }

    // Codes of the latest Open or Save; each call replaces them.
    std::vector<int32_t> status;
};
