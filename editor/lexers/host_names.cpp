#include "editor/lexers/host_names.h"

#include "core/code_names.h"

bool FindHostConstant(const char* name, uint32_t& category) {
    const HostNameRow* row = BinarySearchRow<HostNameRow>(HostConstantNames, name);
    if (row) category = row->category;
    return row != nullptr;
}
