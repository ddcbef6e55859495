// Another program that asks for a script: dde_client SERVICE TOPIC FILE sends the file's bytes and
// ends with what it was told: 1 done, 2 busy, 3 not processed, 4 no connection.
//
// It speaks the protocol's own messages: the library for clients doesn't tell busy from refused.
#include "base/windows_api.h"

#include <dde.h>

#include <algorithm>
#include <fstream>
#include <iterator>
#include <string>

static HWND server = nullptr;
static int answer = 0;

static LRESULT CALLBACK Hear(HWND window, UINT message, WPARAM sender, LPARAM parameter) {
    if (message != WM_DDE_ACK) return DefWindowProcW(window, message, sender, parameter);
    if (!server) {
        server = reinterpret_cast<HWND>(sender);
        return 0;
    }
    UINT_PTR status = 0, data = 0;
    UnpackDDElParam(WM_DDE_ACK, parameter, &status, &data);
    answer = (status & 0x8000) ? 1 : (status & 0x4000) ? 2 : 3;
    return 0;
}

int main(int, char** words) {
    HWND window =
        CreateWindowW(L"STATIC", nullptr, 0, 0, 0, 0, 0, nullptr, nullptr, nullptr, nullptr);
    SetWindowLongPtrW(window, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(Hear));
    SendMessageW(HWND_BROADCAST, WM_DDE_INITIATE, reinterpret_cast<WPARAM>(window),
                 MAKELPARAM(GlobalAddAtomA(words[1]), GlobalAddAtomA(words[2])));
    if (!server) return 4;

    std::ifstream file(words[3], std::ios::binary);
    const std::string bytes{std::istreambuf_iterator<char>(file), {}};
    HGLOBAL block = GlobalAlloc(GHND | GMEM_DDESHARE, bytes.size());
    std::ranges::copy(bytes, static_cast<char*>(GlobalLock(block)));
    GlobalUnlock(block);
    PostMessageW(server, WM_DDE_EXECUTE, reinterpret_cast<WPARAM>(window),
                 reinterpret_cast<LPARAM>(block));
    for (MSG message; !answer && GetMessageW(&message, nullptr, 0, 0) > 0;)
        DispatchMessageW(&message);
    return answer;
}
