#include "core/list_values.h"

namespace {

template <class To, class From>
HostList<To> ConvertList(const HostList<From>& list, To (*convert)(const From&)) {
    HostList<To> converted = {};
    for (uint32_t i = 0; i < list.count; ++i) {
        To item = convert(list.items[i]);
        if (!AdoptIntoList(converted, item)) FreeRecord(item);
    }
    return converted;
}

template <class Record>
Record OwnCopy(Record record) {
    MakeOwnCopy(record);
    return record;
}

}  // namespace

HostAttribute AttributeFromAttributeEx(const HostAttributeEx& attribute) {
    return OwnCopy(PlainForm(attribute));
}
HostAttributeEx AttributeExFromAttribute(const HostAttribute& attribute) {
    return OwnCopy(ExtendedForm(attribute));
}
HostAttributeList AttributesFromAttributesEx(const HostAttributeExList& list) {
    return ConvertList(list, AttributeFromAttributeEx);
}
HostAttributeExList AttributesExFromAttributes(const HostAttributeList& list) {
    return ConvertList(list, AttributeExFromAttribute);
}

void CompactPropertyList(HostPropValList& list) {
    for (int32_t i = static_cast<int32_t>(list.count) - 1; i >= 0; --i) {
        const HostPropertyIdentifier& identifier = list.items[i].identifier;
        if (!identifier.number && !identifier.name) RemoveFromList(list, i);
    }
}
