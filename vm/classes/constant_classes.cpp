/*
 * Finds a host constant from a name that carries its kind in front, by cutting off the prefix and
 * asking the lookup that belongs to it.
 */
#include "vm/classes/constant_classes.h"

#include "base/strings.h"
#include "vm/values/names.h"

namespace KyxFm {

MemberRow FindPrefixedConstant(const std::string& name) {
    struct PrefixRow {
        std::string_view prefix;
        MemberRow (*find)(const std::string& name);
    };
    constexpr PrefixRow rows[] = {
        {"FV", FindConstant<HostConstantByName>},
        {"FF", FindConstant<ExtraConstantByName>},
        {"FA", FindConstant<NotificationCodeByName>},
        {"FC", FindConstant<FCodeByName>},
        {"FTI", FindConstant<TextItemCodeByName>},
        {"FTF", FindConstant<CharPropsFlagCodeByName>},
    };
    // The first matching prefix decides: if its lookup doesn't know the rest, no other is tried.
    for (const PrefixRow& row : rows)
        if (EqualNoCase(name.substr(0, row.prefix.size()), row.prefix))
            return row.find(name.substr(row.prefix.size()));
    return {};
}

}  // namespace KyxFm
