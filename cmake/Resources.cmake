# embed_resources(TARGET FOLDER)
#
# Puts the files of a folder into a library or program at build time. FOLDER/TYPE/NAME.png becomes
# the resource NAME of the type TYPE: the file's extension is dropped, and a type or name made of
# digits is a number. The files are registered with the platform while the module is loaded, from
# before its static objects are made until after they are gone; nothing is exported for it.
#
# TARGET is what is loaded, or an object library inside it. One call for each folder.
function(embed_resources target folder)
  cmake_path(ABSOLUTE_PATH folder BASE_DIRECTORY ${CMAKE_CURRENT_SOURCE_DIR} NORMALIZE)
  file(GLOB files CONFIGURE_DEPENDS LIST_DIRECTORIES false RELATIVE ${folder} ${folder}/*/*)
  if(NOT files)
    message(FATAL_ERROR "${folder} holds no resources")
  endif()

  string(MD5 hash "${target} ${folder}")
  set(prefix resource_${hash})
  set(data "")
  set(symbols "")
  set(rows "")
  set(paths "")
  set(number 0)
  foreach(file ${files})
    cmake_path(GET file PARENT_PATH type)
    cmake_path(GET file STEM LAST_ONLY name)
    set(symbol ${prefix}_${number})
    string(APPEND data
      "    \".balign 16\\n${symbol}:\\n\"\n"
      "    \".incbin \\\"${folder}/${file}\\\"\\n${symbol}_end:\\n\"\n"
      "    \".byte 0\\n.hidden ${symbol}\\n.hidden ${symbol}_end\\n\"\n"
      "    \".globl ${symbol}\\n.globl ${symbol}_end\\n\"\n")
    string(APPEND symbols "extern const unsigned char ${symbol}[], ${symbol}_end[];\n")
    string(APPEND rows "    {\"${type}\", \"${name}\", ${symbol}, ${symbol}_end},\n")
    list(APPEND paths "${folder}/${file}")
    math(EXPR number "${number} + 1")
  endforeach()

  set(source ${CMAKE_CURRENT_BINARY_DIR}/${prefix}.cpp)
  file(CONFIGURE OUTPUT ${source} @ONLY CONTENT [=[
// Written by embed_resources() for @folder@.
#include <iterator>

#include "platform/Modules.h"

asm(".pushsection .rodata\n"
@data@    ".popsection\n");

extern "C" {
@symbols@}

namespace {

const Platform::EmbeddedResource resources[] = {
@rows@};

// The first priority that programs may use: around every static object of the module.
[[gnu::constructor(101)]] void Add() { Platform::AddResources(resources, std::size(resources)); }
[[gnu::destructor(101)]] void Remove() { Platform::RemoveResources(resources); }

}  // namespace
]=])
  set_property(SOURCE ${source} TARGET_DIRECTORY ${target} PROPERTY OBJECT_DEPENDS "${paths}")
  target_sources(${target} PRIVATE ${source})
endfunction()
