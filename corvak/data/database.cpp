#include "corvak/data/database.h"

#include <utility>

#include "corvak/data/query.h"
#include "corvak/iface/ext_types.h"

namespace corvak {

EDb::EDb() : OdbcObject(ExtTypeId::Database) {}

EDb::~EDb() {
    Close();
}

// ---- Members ----

// The debugger shows no passwords.
static const char* const shown[] = {"IsOpen",      "DataSource", "ODBCError", "User",
                                    "DBMSName",    "QuoteChar",  "Translate", "CanUpdate",
                                    "UnicodeText", nullptr};

const Property EDb::properties[] = {
    {"IsOpen", Reads<&EDb::isOpen_>},
    {"DataSource|DSN", Reads<&EDb::dataSource_>, Writes<&EDb::SetWhenClosed<&EDb::dataSource_>>},
    {"ConnectString", Reads<&EDb::connectString_>,
     Writes<&EDb::SetWhenClosed<&EDb::connectString_>>},
    {"ODBCConnectString", Reads<&EDb::CompleteString>},
    {"OdbcError", Reads<&EDb::odbcError_>},
    {"User|UserId", Reads<&EDb::user_>, Writes<&EDb::SetWhenClosed<&EDb::user_>>},
    {"Pass|Password", Reads<&EDb::password_>, Writes<&EDb::SetWhenClosed<&EDb::password_>>},
    {"DbmsName", Reads<&EDb::dbmsName_>},
    {"QuoteChar", Reads<&EDb::quoteCharacter_>},
    {"Translate", Reads<&EDb::translate_>, Writes<&EDb::translate_>},
    {"CanUpdate", Reads<&EDb::canUpdate_>, Writes<&EDb::canUpdate_>},
    {"UnicodeText", Reads<&EDb::unicodeText_>, Writes<&EDb::unicodeText_>},
};
const Method EDb::methods[] = {
    {"Open", Calls<&EDb::Open>},
    {"Close", Calls<&EDb::Close>},
    {"SqlCommand", Calls<&EDb::SqlCommand>, "Command, Unicode", LastDecides},
};
const Members EDb::members{properties, methods, shown};

// ---- The connection ----

std::string EDb::ConnectionString() const {
    std::string text = connectString_;
    auto add = [&](const char* keyword, const std::string& value) {
        if (value.empty()) return;
        if (!text.empty() && text.back() != ';') text += ';';
        text += keyword + ConnectionStringValue(value);
    };
    add("DSN=", dataSource_);
    add("UID=", user_);
    add("PWD=", password_);
    return text;
}

int32_t EDb::Open(Arguments settings) {
    for (const extension::NamedArg& value : settings)
        if (value.name) SetProperty(value.name, Value(value.value));
    const bool hadConnection = connection_.Handle();
    const std::string text = ConnectionString();
    if (!CanSend(Connection(), text)) return 0;
    const SQLRETURN code = connection_.Open(text);
    if (code == SQL_NO_DATA)
        KeepError("00000", "Open Canceled");
    else if (code == SQL_SUCCESS_WITH_INFO)
        KeepWarning(SQL_HANDLE_DBC, connection_.Handle());
    else if (code != SQL_SUCCESS)
        KeepError(SQL_HANDLE_DBC, connection_.Handle());
    if (hadConnection) return 0;
    // A driver that got a part of the name has opened another file.
    if (!SQL_SUCCEEDED(code) || !CanSend(Connection(), text)) {
        connection_.Close();
        return 0;
    }
    isOpen_ = true;
    quoteCharacter_ = connection_.Info(SQL_IDENTIFIER_QUOTE_CHAR);
    dbmsName_ = connection_.Info(SQL_DBMS_NAME);
    return 0;
}

void EDb::Close() {
    for (EQuery* query : std::exchange(queries_, {})) query->DropStatement();
    connection_.Close();
    isOpen_ = false;
}

int32_t EDb::SqlCommand(const std::string& command, bool unicode) {
    if (command.empty() || !CanSend(Connection(), command)) return 0;
    std::wstring text = unicode ? TextToWide(command) : SystemTextToWide(command);
    SQLHSTMT statement = nullptr;
    if (!SQL_SUCCEEDED(SQLAllocHandle(SQL_HANDLE_STMT, Connection(), &statement))) {
        KeepError(SQL_HANDLE_DBC, Connection());
        return 0;
    }
    if (!Succeeded(SQLExecDirectW(statement, text.data(), SQL_NTS)))
        KeepError(SQL_HANDLE_STMT, statement);
    SQLFreeHandle(SQL_HANDLE_STMT, statement);
    return 0;
}

}  // namespace corvak
