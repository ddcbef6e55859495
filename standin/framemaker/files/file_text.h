// The text in which documents and books are saved: words, numbers and texts in quotes with blanks
// or line ends between them. What a record consists of is said once and serves both ways:
//
//     template <class File>
//     void Transfer(File& file, HostPoint& point) {
//         file(point.x, point.y);
//     }
//
// A reader that meets anything else than it expects has failed: all that it reads from then on is
// empty.
#pragma once

#include <charconv>
#include <concepts>
#include <string>
#include <string_view>

#include "hostkit/calls.h"
#include "standin/framemaker/objects/value.h"

namespace framemaker {

class FileWriter {
  public:
    static constexpr bool reads = false;

    template <class... Parts>
    void operator()(Parts&... parts) {
        (Write(parts), ...);
    }
    void Word(std::string_view word) { (text += word) += ' '; }
    void Id(HostId id);  // "Pgf 5", or 0
    void EndLine() { text.back() = '\n'; }

    std::string text;

  private:
    void Write(std::integral auto& number) {
        char digits[24];
        char* end = std::to_chars(digits, digits + sizeof digits, +number).ptr;
        Word({digits, end});
    }
    void Write(char*& given);
    void Write(const std::string& given) { Quote(given); }
    template <class Item>
    void Write(HostList<Item>& list) {
        Write(list.count);
        for (uint32_t i = 0; i < list.count; ++i) Write(list.items[i]);
    }
    template <class Record>
    void Write(Record& record) {
        Transfer(*this, record);
    }
    void Quote(std::string_view given);
};

class FileReader {
  public:
    static constexpr bool reads = true;

    explicit FileReader(std::string_view text) : rest_(text) {}

    template <class... Parts>
    void operator()(Parts&... parts) {
        (Read(parts), ...);
    }
    std::string_view Word();
    void Id(HostId& id);

    bool AtEnd() const { return rest_.find_first_not_of(" \n") == std::string_view::npos; }
    bool HasFailed() const { return failed_; }
    void Fail() {
        failed_ = true;
        rest_ = {};
    }

  private:
    template <std::integral Number>
    void Read(Number& number) {
        std::string_view word = Word();
        auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), number);
        if (error == std::errc() && end == word.data() + word.size()) return;
        number = 0;
        Fail();
    }
    void Read(char*& wanted);
    void Read(std::string& wanted);
    template <class Item>
    void Read(HostList<Item>& list) {
        list = {};
        uint32_t count = 0;
        Read(count);
        if (count > rest_.size()) return Fail();  // each item takes a byte or more
        if (count) list.items = static_cast<Item*>(HostAllocateZeroed(count, sizeof(Item)));
        if (list.items)
            for (list.count = count; count > 0; --count) Read(list.items[list.count - count]);
    }
    template <class Record>
    void Read(Record& record) {
        Transfer(*this, record);
    }

    std::string_view rest_;
    bool failed_ = false;
};

template <class File>
void Transfer(File& file, HostPoint& point) {
    file(point.x, point.y);
}
template <class File>
void Transfer(File& file, HostTab& tab) {
    file(tab.position, tab.alignment, tab.leader, tab.decimal);
}
template <class File>
void Transfer(File& file, HostElementCatalogEntry& entry) {
    file.Id(entry.object);
    file(entry.flags);
}
template <class File>
void Transfer(File& file, HostAttribute& attribute) {
    file(attribute.name, attribute.values, attribute.flags, attribute.allowed);
}
template <class File>
void Transfer(File& file, HostAttributeEx& attribute) {
    file(attribute.name, attribute.values, attribute.originalValues, attribute.flags,
         attribute.allowed, attribute.overrideKind);
}
template <class File>
void Transfer(File& file, HostAttributeDef& definition) {
    file(definition.name, definition.required, definition.flags, definition.type,
         definition.choices, definition.defaults, definition.rangeMinimum, definition.rangeMaximum);
}
template <class File>
void Transfer(File& file, HostTextLocation& location) {
    file.Id(location.object);
    file(location.offset);
}
template <class File>
void Transfer(File& file, HostTextRange& range) {
    file(range.begin, range.end);
}
template <class File>
void Transfer(File& file, HostElementLocation& location) {
    file.Id(location.parent);
    file.Id(location.child);
    file(location.offset);
}
template <class File>
void Transfer(File& file, HostElementRange& range) {
    file(range.begin, range.end);
}

template <class File>
void Transfer(File& file, HostTypedValue& value) {
    file(value.type);
    switch (value.type) {
        case DataType::Bad:
            return;
        case DataType::Integer:
        case DataType::Metric:
            return file(value.integer);
        case DataType::String:
            return file(value.text);
        case DataType::Id:
            return file.Id(value.object);
        case DataType::Metrics:
            return file(value.metrics);
        case DataType::Strings:
            return file(value.strings);
        case DataType::Points:
            return file(value.points);
        case DataType::Tabs:
            return file(value.tabs);
        case DataType::TextLoc:
            return file(value.location);
        case DataType::TextRange:
            return file(value.range);
        case DataType::ElementCatalog:
            return file(value.elementCatalog);
        case DataType::Ints:
            return file(value.ints);
        case DataType::UBytes:
            return file(value.bytes);
        case DataType::UInts:
            return file(value.uints);
        case DataType::AttributeDefs:
            return file(value.attributeDefs);
        case DataType::Attributes:
            return file(value.attributes);
        case DataType::ElementRange: {
            HostElementRange range = value.elementRange ? *value.elementRange : HostElementRange{};
            file(range);
            if constexpr (File::reads) {
                value.elementRange = &range;
                MakeOwnCopy(value.elementRange);
            }
            return;
        }
        case DataType::AttributesEx:
            return file(value.attributesEx);
        default:
            if constexpr (File::reads) {
                value = {};
                file.Fail();
            }
    }
}

inline void Transfer(FileWriter& file, const Value& value) {
    file(const_cast<HostTypedValue&>(value.Record()));
}
inline void Transfer(FileReader& file, Value& value) {
    HostTypedValue record{};
    file(record);
    value = Value(record);
}

}  // namespace framemaker
