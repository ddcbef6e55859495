// Properties as one object or text has them, given to another one, also of another document.
//
// Formats, colours and conditions are numbers that mean something else in every document. So they
// become those of the same name there, and what the document lacks is left out. Only conditions
// that a script has put into the list stay the numbers that they are; their entry has a name.
#pragma once

#include <deque>
#include <vector>

#include "hostkit/calls.h"
#include "hostkit/error_word.h"
#include "values/value.h"

// The object's number in another document. Answers the host's error when that has no format, colour
// or condition of the name, and -2505 for what can be in one document only.
int32_t FindInDocument(HostId document, IdValue id, HostId* found);
// The same for an object that may lie in the document already, or in none.
int32_t TakeIntoDocument(HostId document, IdValue id, HostId* taken);

class GivenProperties {
  public:
    // As something in `document` gets them. They live as long as the given ones.
    GivenProperties(const PropertyListValue& given, HostId document);
    GivenProperties(const GivenProperties&) = delete;
    GivenProperties& operator=(const GivenProperties&) = delete;

    HostPropValList List() const {
        return {static_cast<uint32_t>(list_.size()), const_cast<HostPropVal*>(list_.data())};
    }
    // With a name beside its number the host would take a property for a facet.
    HostPropValList ForHost();
    int32_t Error() const { return error_; }  // for the first that the document lacks

  private:
    std::vector<HostPropVal> list_;
    std::deque<std::vector<int32_t>> conditions_;  // a list may name them more than once
    int32_t error_ = 0;
};

// Puts what a script gives into a list, in place of what that has so far, and takes it over.
// `document` is the one that the value belongs to; 0 for conditions that will mean the document
// that gets them. A list means the objects of one document: what it has of another one becomes what
// has the same names there. Answers the host's error when that lacks one, which the list loses.
int32_t PutProperty(PropertyListValue& properties, HostPropVal& property, HostId document);

// `set` is the host's call for an object or for text.
template <class Call, class Target>
int32_t GiveProperties(const PropertyListValue& given, const Call& set, HostId document,
                       const Target& target) {
    GivenProperties properties(given, document);
    const int32_t error = HostErrorOf(set, document, target, properties.ForHost());
    return error ? error : properties.Error();
}
