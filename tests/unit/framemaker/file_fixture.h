// Files of a test's own, opened and saved as the engine does it.
#pragma once

#include <process.h>

#include <filesystem>
#include <fstream>
#include <iterator>
#include <utility>
#include <vector>

#include "hostkit/record_copies.h"
#include "tests/unit/framemaker/document_fixture.h"

// Parameters by their codes, and what the operation answered.
struct Parameters {
    explicit Parameters(const HostPropValList& defaults,
                        std::initializer_list<std::pair<int32_t, int32_t>> numbers = {})
        : list(defaults) {
        for (auto [code, number] : numbers)
            for (uint32_t i = 0; i < list.record.count; ++i)
                if (list.record.items[i].identifier.number == static_cast<uint32_t>(code))
                    list.record.items[i].value.integer = number;
    }
    std::vector<int32_t> Status() const {
        const HostIntList& codes = returned.record.items[2].value.ints;
        return {codes.items, codes.items + codes.count};
    }
    OwnedRecord<HostPropValList> list;
    OwnedRecord<HostPropValList> returned;
};

class FileFixture : public DocumentFixture {
  protected:
    ~FileFixture() override { std::filesystem::remove_all(folder); }

    std::string Path(const char* name) const { return folder.string() + "\\" + name; }
    void Store(const char* name, const std::string& bytes) const {
        std::ofstream(Path(name), std::ios::binary) << bytes;
    }
    std::string Stored(const char* name) const {
        std::ifstream file(Path(name), std::ios::binary);
        return {std::istreambuf_iterator<char>(file), {}};
    }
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

    std::filesystem::path folder = [] {
        auto path = std::filesystem::temp_directory_path() / ("files " + std::to_string(_getpid()));
        std::filesystem::create_directories(path);
        return path;
    }();
    std::vector<int32_t> status;
};
