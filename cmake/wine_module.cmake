# Puts a Windows face on a library of Linux, so that Windows programs under Wine meet the real
# component where a user's machine has a DLL of that name. Wine takes the face that stands beside the
# program and finds the code behind it through WINEDLLPATH (tools/ground.sh).
#
#   wine_module(NAME SOURCES sources of Linux code LIBRARIES what it is linked with)
#
# Code in C++ is compiled apart and given as OBJECTS.
#
# NAME.spec lists what the DLL exports. Programs link the target NAME; its header comes from HEADERS,
# since the folder of Linux' own headers must stay out of a Windows build.
find_program(WINEGCC winegcc REQUIRED)
find_program(WINEBUILD winebuild REQUIRED)

function(wine_module name)
  cmake_parse_arguments(MODULE "" "" "SOURCES;OBJECTS;LIBRARIES;HEADERS" ${ARGN})
  set(spec ${CMAKE_CURRENT_SOURCE_DIR}/${name}.spec)
  set(headers ${CMAKE_CURRENT_BINARY_DIR}/include)
  set(import ${CMAKE_CURRENT_BINARY_DIR}/${name}.a)
  set(dll ${CMAKE_BINARY_DIR}/product/${name}.dll)
  set(code ${CMAKE_BINARY_DIR}/product/x86_64-unix/${name}.dll.so)
  file(MAKE_DIRECTORY ${CMAKE_BINARY_DIR}/product/x86_64-unix)
  file(COPY ${MODULE_HEADERS} DESTINATION ${headers})

  list(TRANSFORM MODULE_SOURCES PREPEND ${CMAKE_CURRENT_SOURCE_DIR}/)
  add_custom_command(
    OUTPUT ${code}
    COMMAND ${WINEGCC} -m64 -O2 -Wall -Wextra -Werror -shared -o ${code} ${spec} ${MODULE_SOURCES}
            ${MODULE_OBJECTS} ${MODULE_LIBRARIES}
    DEPENDS ${spec} ${MODULE_SOURCES} ${MODULE_OBJECTS}
    COMMENT "Building the Linux side of ${name}.dll")
  add_custom_command(
    OUTPUT ${dll} ${import}
    COMMAND ${WINEBUILD} -m64 --dll --fake-module -E ${spec} -F ${name}.dll -o ${dll}
    COMMAND ${WINEBUILD} -m64 --def -E ${spec} -F ${name}.dll -o ${name}.def
    COMMAND x86_64-w64-mingw32-dlltool -d ${name}.def -l ${import}
    DEPENDS ${spec}
    COMMENT "Making ${name}.dll")
  add_custom_target(${name}_module ALL DEPENDS ${code} ${dll} ${import})
  add_library(${name} INTERFACE)
  target_include_directories(${name} SYSTEM INTERFACE ${headers})
  target_link_libraries(${name} INTERFACE ${import})
  add_dependencies(${name} ${name}_module)
endfunction()
