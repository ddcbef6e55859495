// Formats of variables and cross-references: text with building blocks such as <$paratext>.
#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace framemaker {

// `block` answers what stands for a block, by its name without "<$" and ">"; the name can have a
// tag, as in "paratext[Title]". Other things in angle brackets name character formats and are left
// out.
std::string ExpandBlocks(std::string_view format,
                         const std::function<std::string(std::string_view block)>& expand);

// Years, months, days and times of the moment; empty for other blocks.
std::string DateBlock(std::string_view block);

}  // namespace framemaker
