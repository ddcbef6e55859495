#include "host/statements/values/value_options.h"

using namespace ValueOption;

const CodeNameRow ValueOptions[] = {
    {NewVar, "NewVar"},
    {Given, "Value"},
    {Given, "Val"},
    {Given, PositionalOptionName},
    {IntValue, "IntValue"},
    {CharValue, "CharValue"},
    {X, "X"},
    {Y, "Y"},
    {TabPosition, "Tab"},
    {TabLeader, "TabLeader"},
    {TabLeader, "Leader"},
    {TabDecimal, "TabDecimal"},
    {TabDecimal, "Decimal"},
    {TabType, "TabType"},
    {TabType, "Type"},
    {DocObject, "DocObject"},
    {Object, "Object"},
    {Offset, "Offset"},
    {Begin, "Begin"},
    {End, "End"},
    {TextLoc, "TextLoc"},
    {Parent, "Parent"},
    {Child, "Child"},
    {0, nullptr},
};
