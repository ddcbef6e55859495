// What the operations on files have in common. Each has a parameter list, tells the client before
// and after, and answers with a list of its own: the file's name and status codes.
#pragma once

#include <string>
#include <vector>

#include "host/symbols/numbers.h"
#include "standin/framemaker/notifications.h"
#include "standin/framemaker/objects/parameter_lists.h"
#include "standin/framemaker/session.h"

namespace framemaker {

struct Notices {
    int32_t before;
    int32_t after;
};

class Operation {
  public:
    explicit Operation(const HostPropValList& parameters) : parameters_(parameters) {}

    int32_t Number(uint32_t parameter) const { return IntParameter(parameters_, parameter); }
    std::string Text(uint32_t parameter) const { return TextParameter(parameters_, parameter); }

    // A client that must not be told has nothing against it.
    Verdict Ask(Notices notices, HostId document) const {
        return IsSilent() ? Verdict::GoOn : AskClient(notices.before, document, name);
    }
    void Tell(Notices notices, HostId document) const {
        if (!IsSilent()) TellClient(notices.after, document, name);
    }

    // The way out of an operation that is not carried out.
    HostId Refuse(int32_t why, int32_t code) {
        status = {code};
        error = Fail(why);
        return 0;
    }
    HostPropValList Returned() const { return MakeReturnList(name, 0, status); }

    std::string name;  // of the file, with its folder
    std::vector<int32_t> status;
    int32_t error = 0;
    HostPropValList result{};  // made before the work is done for good, or nothing

  private:
    // Every kind of list has it under the same number.
    static_assert(OpenParameter::DontNotifyAPIClients == SaveParameter::DontNotifyAPIClients &&
                  OpenParameter::DontNotifyAPIClients == ImportParameter::DontNotifyAPIClients &&
                  OpenParameter::DontNotifyAPIClients == ExportParameter::DontNotifyAPIClients);
    bool IsSilent() const { return Number(OpenParameter::DontNotifyAPIClients) != 0; }

    const HostPropValList& parameters_;
};

// What a file chooser answers: "" when it was cancelled.
std::string ChooseFileName(const char* title, const std::string& initial, int32_t mode);

// Is there an export filter for the format that the hint names? An empty hint names none.
bool HasExportFilter(const std::string& hint);

}  // namespace framemaker
