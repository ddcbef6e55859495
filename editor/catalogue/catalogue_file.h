// A list for the catalogue window: groups of names, to any depth.
//
//     <ItemList>
//       <ItemGroup Label="Open">
//         <Item Label="File" Value="File"/>
//       </ItemGroup>
//     </ItemList>
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "base/file_path.h"

struct CatalogueNode {
    std::string label;
    bool isGroup = false;
    std::string value;  // what is inserted into the script; a group inserts nothing
    std::vector<std::unique_ptr<CatalogueNode>> children;

    CatalogueNode* Add(std::string childLabel, bool childIsGroup, std::string childValue = "");
};

// What was read before a mistake in the file stays; without the file there is nothing.
CatalogueNode ReadCatalogueFile(const FilePath& path);
// All names that scripts know, by what they name.
CatalogueNode ValueCatalogue();
