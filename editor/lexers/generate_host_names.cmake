# Turns host_names.txt into host_name_rows.cpp, sorted as the search for a name needs it.
# It runs at build time: cmake -DFROM=host_names.txt -DTO=host_name_rows.cpp -P this file

set(rows "")
set(expected 0)
file(STRINGS ${FROM} lines REGEX "^[^#]")
foreach(line IN LISTS lines)
  if(line MATCHES "^\\[([A-Za-z ]+)\\] ([0-9]+) names$")
    math(EXPR expected "${expected} + ${CMAKE_MATCH_2}")
    string(REPLACE " " " | NameCategory::" categories "NameCategory::${CMAKE_MATCH_1}")
  elseif(line MATCHES "^[A-Za-z0-9]+$")
    # The name stands in front as long as the rows are sorted.
    list(APPEND rows "${line}\t{\"${line}\", ${categories}}")
  else()
    message(FATAL_ERROR "Neither a name nor the heading of a group: ${line}")
  endif()
  list(LENGTH rows count)
  if(count GREATER expected)
    message(FATAL_ERROR "The group of ${line} has more names than its heading says")
  endif()
endforeach()
if(NOT count EQUAL expected)
  message(FATAL_ERROR "There are ${count} names, but the headings say ${expected}")
endif()

list(SORT rows COMPARE STRING CASE INSENSITIVE)
list(TRANSFORM rows REPLACE "^[^\t]+\t" "")
list(JOIN rows ",\n    " rows)
file(WRITE ${TO} "// Made from editor/lexers/host_names.txt.\n#include \"editor/lexers/host_names.h\"\n\n#include <iterator>\n\n"
  "const HostNameRow HostConstantNames[${count}] = {\n    ${rows}};\n"
  "static_assert(std::size(HostConstantNames) == HostNameCount);\n")
