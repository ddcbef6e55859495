// The host's property lists, filled by scripts: properties of an object, or the parameters of an
// operation on files. A script describes them with a Struct whose members have their names.
#pragma once

#include "vm/values/objects.h"

namespace KyxFm {

enum class PropertyListKind : int32_t { Properties, Open, Save, Import, Export, UpdateBook, Find };

class FmPropValsBuilder {
  public:
    explicit FmPropValsBuilder(PropertyListKind kind, HostId document = 0)
        : kind(kind), document(document) {}

    // Of an operation on files; the other lists begin empty.
    void StartWithDefaults();
    void FillFromStruct(const KYxSessionT& session, KyxHandle structure);
    // Every Struct among the arguments. The others are passed over.
    void FillFromArguments(const VmCall& call, int32_t first);

    // Converts the value first: the list changes only when that succeeds.
    void SetEntry(const KYxSessionT& session, HostProperty number, uint32_t type, KyxHandle value);
    // Takes over what the value owns.
    void SetEntry(HostProperty number, HostTypedValue& value);
    HostPropVal* Find(HostProperty number);

    const PropertyListKind kind;
    HostId document;  // that the properties belong to
    OwnedRecord<HostPropValList> list;

  private:
    void SetMember(const KYxSessionT& session, const std::string& name, KyxHandle value);
    void SetFilter(const std::string& format);
    void SetFindFlag(const std::string& name, bool truth);
    void SetFindTexts(const KYxSessionT& session, KyxHandle value);
};

}  // namespace KyxFm
