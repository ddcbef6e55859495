// The bytes of a text, one after the other: from memory, or from a file that is read in parts.
// Behind the end they are 0.
#pragma once

#include <cstdint>
#include <cstdio>
#include <memory>
#include <string>
#include <string_view>

#include "base/file_path.h"

class GenInputTextStream {
  public:
    virtual ~GenInputTextStream() = default;

    bool AtEnd();
    char PeekChar() { return AtEnd() ? '\0' : part_[index_]; }
    char GetChar() { return AtEnd() ? '\0' : part_[index_++]; }
    std::string Read(size_t most);
    std::string ReadString();  // up to a 0, which goes, too
    std::string ReadLine();    // without its end
    int32_t ReadInt32();       // the lowest byte first

    void Skip(size_t bytes);
    void Seek(size_t offset);
    void Rewind() { Seek(0); }

  protected:
    virtual std::string_view Fill() = 0;  // the next part; empty behind the last
    virtual void GoTo(size_t offset) = 0;

  private:
    std::string_view part_;
    size_t index_ = 0;
};

// The text isn't copied.
class GenMemBufInputTextStream : public GenInputTextStream {
  public:
    explicit GenMemBufInputTextStream(std::string_view text) : text_(text), rest_(text) {}
    // Read from the next `Rewind` on.
    void SetSource(std::string_view text) { text_ = text; }

  private:
    std::string_view Fill() override;
    void GoTo(size_t offset) override;

    std::string_view text_, rest_;
};

class GenFileInputTextStream : public GenInputTextStream {
  public:
    explicit GenFileInputTextStream(const FilePath& path, size_t capacity = 0x4000);
    // Otherwise it is empty.
    bool IsOpen() const { return file_ != nullptr; }

  private:
    std::string_view Fill() override;
    void GoTo(size_t offset) override;

    struct Closer {
        void operator()(FILE* file) const { fclose(file); }
    };
    std::unique_ptr<FILE, Closer> file_;
    std::string buffer_;
};
