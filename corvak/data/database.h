// `EDB`: a connection to a database.
//
// What the database says of an error stands in the object (ErrorCode, ErrorMsg, ODBCERROR); the
// methods answer 0 even so, and the script goes on.
#pragma once

#include <vector>

#include "corvak/data/odbc_object.h"

namespace corvak {

class EQuery;

class EDb : public OdbcObject {
  public:
    EDb();
    ~EDb() override;

    const Members& GetMembers() const override { return members; }
    std::string Text() const override { return "EDB{" + dataSource_ + "}"; }

    // What the connection is opened with.
    std::string ConnectionString() const;
    SQLHDBC Connection() const { return connection_.Handle(); }
    bool Translates() const { return translate_; }

    // Queries with a statement on this connection. They lose it when the connection closes.
    void Join(EQuery& query) { queries_.push_back(&query); }
    void Leave(EQuery& query) { std::erase(queries_, &query); }

  private:
    int32_t Open(Arguments settings);
    void Close();
    int32_t SqlCommand(const std::string& command, bool unicode);
    std::string CompleteString() const { return connection_.CompleteString(); }

    // What belongs to a connection can't change while it is open.
    template <std::string EDb::*text>
    int32_t SetWhenClosed(const std::string& value) {
        if (isOpen_) return Status::ReadOnly;
        this->*text = value;
        return 0;
    }

    static const Property properties[];
    static const Method methods[];
    static const Members members;

    OdbcConnection connection_;
    std::vector<EQuery*> queries_;
    bool isOpen_ = false;
    std::string dataSource_;
    std::string user_;
    std::string password_;
    std::string connectString_;
    std::string dbmsName_;
    std::string quoteCharacter_;
    bool translate_ = true;
    bool canUpdate_ = false;
    bool unicodeText_ = false;
};

}  // namespace corvak
