/*
 * Looks names up by binary search, so the rows of HostConstantNames must keep the order that
 * BinarySearchRow expects.
 */
#include "editor/lexers/host_names.h"

#include "base/code_names.h"

const HostNameRow* FindHostName(const char* name) {
    return BinarySearchRow<HostNameRow>(HostConstantNames, name);
}

bool FindHostConstant(const char* name, uint32_t& category) {
    const HostNameRow* row = FindHostName(name);
    if (row) category = row->category;
    return row != nullptr;
}
