// The user of the forms that scripts show, and of Windows' own questions: presses the buttons that
// were queued (answers.h). Where nobody sits at a display, forms that have none left are closed and
// questions get No; they would wait for ever.
#pragma once

#include <cstdint>

namespace framemaker {

class FormUser {
  public:
    // `encoding` is that of the queued answers.
    FormUser(uint32_t encoding, bool hasDisplay);
    FormUser(const FormUser&) = delete;
    FormUser& operator=(const FormUser&) = delete;
    ~FormUser();

  private:
    uintptr_t timer_;
};

}  // namespace framemaker
