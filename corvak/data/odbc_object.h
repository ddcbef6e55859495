// What database objects share: the error that ODBC reported last.
#pragma once

#include "corvak/data/odbc.h"
#include "corvak/iface/ext_object.h"

namespace corvak {

class OdbcObject : public ExtObject {
  public:
    using ExtObject::ExtObject;

    // Keeps what ODBC says of the handle's last call. An error always has a code other than 0.
    void KeepError(SQLSMALLINT handleType, SQLHANDLE handle) {
        if (!handle) return KeepError("08003", "Connection not open");
        const OdbcDiagnostic diagnostic = GetOdbcDiagnostic(handleType, handle);
        if (!diagnostic.found) return KeepError("00000", "Unknown Error");
        odbcError_ = diagnostic.state;
        SetError(diagnostic.nativeError ? diagnostic.nativeError : -1, diagnostic.message);
    }
    // The same for a call that did its work.
    void KeepWarning(SQLSMALLINT handleType, SQLHANDLE handle) {
        const OdbcDiagnostic diagnostic = GetOdbcDiagnostic(handleType, handle);
        odbcError_ = diagnostic.state;
        SetError(diagnostic.nativeError, diagnostic.message);
    }
    void KeepError(const char* state, const char* message) {
        odbcError_ = state;
        SetError(-1, message);
    }
    // Keeps an error when the driver would get a text without some of its characters.
    bool CanSend(SQLHDBC connection, const std::string& text) {
        const char* const refusal = !ReachesWindowsWhole(text) ? notUtf8Message
                                    : !KeepsText(connection, SystemTextToWide(text))
                                        ? "The driver can't take a character of this text"
                                        : nullptr;
        if (refusal) KeepError("22021", refusal);
        return !refusal;
    }

  protected:
    std::string odbcError_;  // its SQLSTATE
};

}  // namespace corvak
