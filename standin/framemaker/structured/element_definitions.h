// The definitions of the elements of an import, made from what the file shows of them.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "standin/framemaker/objects/contents.h"
#include "standin/framemaker/structured/conversion.h"

namespace framemaker {

class ElementDefinitions {
  public:
    ElementDefinitions(Contents& contents, const std::vector<SourceEvent>& events);

    // The one of that name, or a new one of that type (of HostConstant: FOCONTAINER, ...).
    const Object& Get(const std::string& tag, int32_t type);
    // Whether the definition says the same of an attribute that the file left out.
    bool IsUsual(const std::string& tag, const ConversionAttribute& attribute) const;

  private:
    struct Known {
        std::vector<SourceAttribute> attributes;
        bool isInline = false;
        HostId definition = 0;
    };

    Object& Make(const std::string& tag, int32_t type, const Known& known);

    Contents& contents_;
    std::map<std::string, Known> known_;  // by tag
};

}  // namespace framemaker
