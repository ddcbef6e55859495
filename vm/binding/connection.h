// The one connection to the virtual machine's library: made when a script first asks for it, gone
// at the end of the host's session.
#pragma once

#include <memory>
#include <string>

#include "vm/binding/session.h"

struct HWND__;

namespace KyxFm {

class KYxConnectT {
  public:
    KYxConnectT();
    ~KYxConnectT();
    KYxConnectT(const KYxConnectT&) = delete;

    // Null, and a status, when the library gives no instance.
    std::unique_ptr<KYxSessionT> NewSession(bool registersClasses, int32_t* status = nullptr);
    void SetSearchPath(std::string path);

    // Options of the library itself.
    int32_t GetOption(std::string_view name, std::string& text) const;
    int32_t SetOption(std::string_view name, std::string_view text) const;

  private:
    int32_t runCount_ = 0;
    std::string searchPath_;
    std::string clientFolder_;
    std::string userFolder_, userVersionFolder_, sharedFolder_, sharedVersionFolder_;
    KyxHostBlock host_ = {};
};

// Null without a connection.
KYxConnectT* Connection();
void FinishDisconnecting();

}  // namespace KyxFm

// 0; -1 when there is no library; -2 when it can't be used. The console tells why.
int32_t ConnectToVM();
namespace KyxFm {
HWND__* SetMainWindow(HWND__* window);  // the former one
// Every session loses its instance. While a script of the virtual machine is running, that waits
// until it has ended. False without a connection.
bool Disconnect();
}  // namespace KyxFm
// After a change of the scripts' search path.
int32_t SetVMSearchPath();
