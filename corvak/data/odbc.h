// ODBC as the database objects use it: the environment, connections, diagnostics.
//
// Texts always cross as UTF-16, so that no driver has to guess what the bytes of a script mean.
#pragma once

#include "base/windows_api.h"

#include <sql.h>
#include <sqlext.h>

#include <string>
#include <string_view>

namespace corvak {

// The process's one environment; null when there is no driver manager.
SQLHENV OdbcEnvironment();
int32_t OdbcVersion();  // 0 before there was an environment

// Did a call do what it was asked for? A warning, and "no row was concerned", are no errors.
inline bool Succeeded(SQLRETURN code) {
    return SQL_SUCCEEDED(code) || code == SQL_NO_DATA;
}

// The first thing that ODBC says about the last call.
struct OdbcDiagnostic {
    bool found = false;
    std::string state;  // SQLSTATE
    int32_t nativeError = 0;
    std::string message;
};
OdbcDiagnostic GetOdbcDiagnostic(SQLSMALLINT handleType, SQLHANDLE handle);

class OdbcConnection {
  public:
    OdbcConnection() = default;
    OdbcConnection(const OdbcConnection&) = delete;
    OdbcConnection& operator=(const OdbcConnection&) = delete;
    ~OdbcConnection() { Close(); }

    // SQL_ERROR when there is a connection already. The driver may ask for what the string lacks.
    SQLRETURN Open(const std::string& connectionString);
    // All statements must be gone. What was not committed is undone.
    void Close();

    SQLHDBC Handle() const { return handle_; }
    // With what the driver added.
    const std::string& CompleteString() const { return completeString_; }
    std::string Info(SQLUSMALLINT item) const;

  private:
    SQLHDBC handle_ = nullptr;
    std::string completeString_;
};

// Does the driver of a connection get all of a text?
bool KeepsText(SQLHDBC connection, std::wstring_view text);

// A value for a connection string: one that holds ";" or "{" stands in braces.
std::string ConnectionStringValue(const std::string& value);

}  // namespace corvak
