#include "corvak/data/odbc.h"

#include <algorithm>
#include <cwchar>
#include <utility>
#include <vector>

#include "corvak/forms/host_window.h"
#include "corvak/iface/callbacks.h"

namespace corvak {

// ---- The environment ----

static int32_t version = 0;

static SQLHENV MakeEnvironment() {
    SQLHENV environment = nullptr;
    if (!SQL_SUCCEEDED(SQLAllocHandle(SQL_HANDLE_ENV, SQL_NULL_HANDLE, &environment)))
        return nullptr;
    SQLSetEnvAttr(environment, SQL_ATTR_ODBC_VERSION, reinterpret_cast<SQLPOINTER>(SQL_OV_ODBC3),
                  0);
    SQLGetEnvAttr(environment, SQL_ATTR_ODBC_VERSION, &version, sizeof version, nullptr);
    return environment;
}

SQLHENV OdbcEnvironment() {
    static SQLHENV environment = nullptr;
    if (!environment) environment = MakeEnvironment();
    return environment;
}

int32_t OdbcVersion() {
    OdbcEnvironment();
    return version;
}

// ---- Diagnostics ----

OdbcDiagnostic GetOdbcDiagnostic(SQLSMALLINT handleType, SQLHANDLE handle) {
    wchar_t state[6] = {};
    SQLINTEGER nativeError = 0;
    std::vector<wchar_t> message(SQL_MAX_MESSAGE_LENGTH);
    SQLSMALLINT length = 0;
    auto ask = [&] {
        return SQLGetDiagRecW(handleType, handle, 1, state, &nativeError, message.data(),
                              static_cast<SQLSMALLINT>(message.size()), &length);
    };
    SQLRETURN code = ask();
    if (code == SQL_SUCCESS_WITH_INFO && length >= static_cast<SQLSMALLINT>(message.size())) {
        message.resize(length + 1);
        code = ask();
    }
    if (!SQL_SUCCEEDED(code)) return {};
    return {true, SystemTextFromWide(state), nativeError, SystemTextFromWide(message.data())};
}

// ---- A connection ----

SQLRETURN OdbcConnection::Open(const std::string& connectionString) {
    if (handle_ || !OdbcEnvironment()) return SQL_ERROR;
    const SQLRETURN code = SQLAllocHandle(SQL_HANDLE_DBC, OdbcEnvironment(), &handle_);
    if (!SQL_SUCCEEDED(code)) return code;
    std::wstring text = SystemTextToWide(connectionString);
    std::vector<wchar_t> complete(8192);
    const auto connect = [&](HWND owner, SQLUSMALLINT completion) {
        return SQLDriverConnectW(handle_, owner, text.data(), SQL_NTS, complete.data(),
                                 static_cast<SQLSMALLINT>(complete.size()), nullptr, completion);
    };
    // As a rule nothing is missing. Otherwise the driver may ask above FrameMaker's window. For a
    // data source that isn't there (IM002) no driver could; and where unixODBC is the driver
    // manager, it takes the window for something else then, and never comes back.
    SQLRETURN connected = connect(nullptr, SQL_DRIVER_NOPROMPT);
    HWND owner = FindHostMainWindow();
    if (!SQL_SUCCEEDED(connected) && owner &&
        GetOdbcDiagnostic(SQL_HANDLE_DBC, handle_).state != "IM002")
        connected = connect(owner, SQL_DRIVER_COMPLETE);
    if (SQL_SUCCEEDED(connected)) completeString_ = SystemTextFromWide(complete.data());
    return connected;
}

void OdbcConnection::Close() {
    const SQLHDBC handle = std::exchange(handle_, nullptr);
    if (!handle) return;
    if (!SQL_SUCCEEDED(SQLDisconnect(handle))) {
        SQLEndTran(SQL_HANDLE_DBC, handle, SQL_ROLLBACK);
        SQLDisconnect(handle);
    }
    SQLFreeHandle(SQL_HANDLE_DBC, handle);
}

std::string OdbcConnection::Info(SQLUSMALLINT item) const {
    wchar_t text[300] = {};
    SQLGetInfoW(handle_, item, text, sizeof text, nullptr);
    return SystemTextFromWide(text);
}

// For a driver without Unicode functions the driver manager converts. unixODBC knows no pairs of
// UTF-16 then, and drops everything from the first one on.
bool KeepsText(SQLHDBC connection, std::wstring_view text) {
    const auto isFirstHalf = [](wchar_t unit) { return IS_HIGH_SURROGATE(unit); };
    if (std::ranges::none_of(text, isFirstHalf)) return true;
    wchar_t probe[] = L"a\U0001F600b", arrived[20] = {};
    const SQLRETURN code =
        SQLNativeSqlW(connection, probe, SQL_NTS, arrived, std::size(arrived), nullptr);
    return !SQL_SUCCEEDED(code) || std::wcscmp(arrived, probe) == 0;
}

// Is every "}" inside the outer braces doubled?
static bool StandsInBraces(const std::string& value) {
    if (value.size() < 2 || value.front() != '{' || value.back() != '}') return false;
    for (size_t i = 1; i + 1 < value.size(); ++i)
        if (value[i] == '}' && (i + 2 >= value.size() || value[++i] != '}')) return false;
    return true;
}

std::string ConnectionStringValue(const std::string& value) {
    if (value.find_first_of(";{") == value.npos || StandsInBraces(value)) return value;
    std::string quoted = "{";
    for (const char character : value) quoted.append(character == '}' ? 2 : 1, character);
    return quoted + '}';
}

}  // namespace corvak
