# Turns the name tables in this folder's text files into C++:
#   numbers.h   a constant for every name, such as PropertyCode::FirstPgfInDoc
#   tables.h    the tables that names and codes are looked up in
#   tables.cpp
# It runs at build time: cmake -DFROM=this folder -DTO=folder -P generate.cmake
#
# A group of rows begins with "[Name] 12 rows: columns". The columns are
#   code name        a constant and a row of the table
#   code name text   the same, with a text that isn't the constant's name
#   code text        a row only
#   code type name   a constant and a typed row, for parameters
#   type name        a typed row whose code is that of the property; "[Doc 4]" names the object type
# ", sorted" puts the rows into the order that a search by name needs.

set(constants "")
set(declarations "")
set(definitions "")
set(object_types "")

function(add_group heading rows)
  if(NOT heading MATCHES "^\\[([A-Za-z]+) ?([0-9]*)\\] ([0-9]+) rows: ([a-z ]+)(, sorted)?$")
    message(FATAL_ERROR "No heading of a group: ${heading}")
  endif()
  set(group ${CMAKE_MATCH_1})
  set(object_type "${CMAKE_MATCH_2}")
  set(expected ${CMAKE_MATCH_3})
  set(columns ${CMAKE_MATCH_4})
  set(sorted "${CMAKE_MATCH_5}")

  set(number "^(-?[0-9]+|0x[0-9A-F]+)")
  set(word "([A-Za-z0-9]+)")
  # Rows become "name TAB the row in C++", so that they can be sorted by name.
  if(columns STREQUAL "code name")
    set(row "${number} ${word}$")
    set(constant "\\2 = \\1")
    set(entry "\\2\t{\\1, \"\\2\"}")
  elseif(columns STREQUAL "code name text")
    set(row "${number} ${word} (.+)$")
    set(constant "\\2 = \\1")
    set(entry "\\3\t{\\1, \"\\3\"}")
  elseif(columns STREQUAL "code text")
    set(row "${number} (.+)$")
    set(constant "")
    set(entry "\\2\t{\\1, \"\\2\"}")
  elseif(columns STREQUAL "code type name")
    set(row "${number} ${word} ${word}$")
    set(constant "\\3 = \\1")
    set(entry "\\3\t{\"\\3\", DataType::\\2, \\1}")
  elseif(columns STREQUAL "type name")
    set(row "^${word} ${word}$")
    set(constant "")
    set(entry "\\2\t{\"\\2\", DataType::\\1, PropertyCode::\\2}")
  else()
    message(FATAL_ERROR "[${group}] has unknown columns: ${columns}")
  endif()

  list(LENGTH rows count)
  if(NOT count EQUAL expected)
    message(FATAL_ERROR "[${group}] has ${count} rows, not ${expected}")
  endif()
  set(strange ${rows})
  list(FILTER strange EXCLUDE REGEX "${row}")
  if(strange)
    message(FATAL_ERROR "[${group}] has rows without the columns ${columns}: ${strange}")
  endif()

  # Numbers written in hexadecimal are flags; the tables hold them with a sign.
  set(type int32_t)
  if(rows MATCHES "^0x")
    set(type uint32_t)
    string(REPLACE "{\\1" "{static_cast<int32_t>(\\1)" entry "${entry}")
  endif()
  if(constant)
    set(names ${rows})
    list(TRANSFORM names REPLACE "${row}" "${constant}")
    list(JOIN names ",\n    " names)
    string(APPEND constants "\nnamespace ${group} {\ninline constexpr ${type}\n    ${names};\n}\n")
  endif()

  list(TRANSFORM rows REPLACE "${row}" "${entry}")
  if(sorted OR NOT object_type STREQUAL "")
    list(SORT rows COMPARE STRING CASE INSENSITIVE)
  endif()
  list(TRANSFORM rows REPLACE "^[^\t]+\t" "")
  if(columns MATCHES "type name")
    set(table "const HostPropertyRow ${group}Table[${count}]")
  else()
    # Tables of codes and names end with a row that has no name.
    list(APPEND rows "{0, nullptr}")
    math(EXPR count "${count} + 1")
    set(table "const CodeNameRow ${group}Table[${count}]")
  endif()
  list(JOIN rows ",\n    " rows)
  string(APPEND declarations "extern ${table};\n")
  string(APPEND definitions "\n${table} = {\n    ${rows}};\n")
  if(NOT object_type STREQUAL "")
    string(APPEND object_types "    {${object_type}, ${count}, ${group}Table},\n")
  endif()

  foreach(result constants declarations definitions object_types)
    set(${result} "${${result}}" PARENT_SCOPE)
  endforeach()
endfunction()

file(GLOB files ${FROM}/*.txt)
list(REMOVE_ITEM files ${FROM}/CMakeLists.txt)
foreach(file ${files})
  set(heading "")
  set(rows "")
  file(STRINGS ${file} lines REGEX "^[^#]")
  foreach(line IN LISTS lines)
    if(NOT line MATCHES "^\\[")
      list(APPEND rows "${line}")
      continue()
    endif()
    if(heading)
      add_group("${heading}" "${rows}")
    endif()
    set(heading "${line}")
    set(rows "")
  endforeach()
  add_group("${heading}" "${rows}")
endforeach()

set(note "// Made from the text files in host/symbols.\n")
file(WRITE ${TO}/numbers.h "${note}#pragma once\n\n#include <cstdint>\n${constants}")
file(WRITE ${TO}/tables.h "${note}#pragma once\n\n#include \"host/symbols/symbols.h\"\n\n"
  "${declarations}")
file(WRITE ${TO}/tables.cpp "${note}#include \"host/symbols/tables.h\"\n\n"
  "#include \"base/data_types.h\"\n#include \"host/symbols/numbers.h\"\n${definitions}\n"
  "const HostObjectTypeRow HostObjectTypeIndex[] = {\n${object_types}};\n")
