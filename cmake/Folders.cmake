# add_folder(FOLDER [NEEDS FOLDER...] [LIBRARIES LIBRARY...])
#
# Makes one object library of a source folder, and, where they exist, a test program of
# tests/FOLDER and a benchmark program of bench/FOLDER. The sources are all of the folder's
# *.cpp files. Targets are named after the folder: engine/image gives engine_image,
# test_engine_image and bench_engine_image.
function(add_folder folder)
  cmake_parse_arguments(arg "" "" "NEEDS;LIBRARIES" ${ARGN})
  string(REPLACE "/" "_" target ${folder})

  set(needs "")
  set(libraries ${arg_LIBRARIES})
  foreach(need ${arg_NEEDS})
    string(REPLACE "/" "_" needed ${need})
    get_property(inherited GLOBAL PROPERTY ${needed}_needs)
    get_property(inheritedLibraries GLOBAL PROPERTY ${needed}_libraries)
    list(APPEND needs ${inherited} ${needed})
    list(APPEND libraries ${inheritedLibraries})
  endforeach()
  list(REMOVE_DUPLICATES needs)
  list(REMOVE_DUPLICATES libraries)
  set_property(GLOBAL PROPERTY ${target}_needs "${needs}")
  set_property(GLOBAL PROPERTY ${target}_libraries "${libraries}")

  file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${folder}/*.cpp)
  if(sources)
    add_library(${target} OBJECT ${sources})
    target_link_libraries(${target} PRIVATE ${libraries})
  endif()

  add_test_program(${folder} NEEDS ${needs} ${target} LIBRARIES ${libraries})
  add_bench_program(${folder} NEEDS ${needs} ${target} LIBRARIES ${libraries})
endfunction()

# link_objects(TARGET OBJECT_LIBRARY...): links those of the object libraries that have sources.
function(link_objects program)
  foreach(objects ${ARGN})
    if(TARGET ${objects})
      target_link_libraries(${program} PRIVATE ${objects})
    endif()
  endforeach()
endfunction()

# define_path(TARGET NAME PATH): a macro that is the path as a text. As one of the target's compile
# definitions it would be dropped when there is a # in it.
function(define_path target name path)
  target_compile_options(${target} PRIVATE "-D${name}=\"${path}\"")
endfunction()

function(add_test_program folder)
  cmake_parse_arguments(arg "" "" "NEEDS;LIBRARIES" ${ARGN})
  file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/${folder}/*.cpp)
  if(NOT sources)
    return()
  endif()
  string(REPLACE "/" "_" program test_${folder})
  add_executable(${program} ${sources} ${CMAKE_SOURCE_DIR}/tests/support/PrivateData.cpp)
  link_objects(${program} ${arg_NEEDS})
  target_link_libraries(${program} PRIVATE ${arg_LIBRARIES} GTest::gtest_main PNG::PNG)
  define_path(${program} TEST_DATA ${CMAKE_SOURCE_DIR}/tests/${folder})
  define_path(${program} PICTURES ${CMAKE_SOURCE_DIR}/build/pictures)
  # In four parts, which run side by side.
  foreach(part RANGE 3)
    add_test(NAME ${folder}/${part} COMMAND ${program} --gtest_brief=1)
    set_tests_properties(${folder}/${part} PROPERTIES
      ENVIRONMENT "GTEST_TOTAL_SHARDS=4;GTEST_SHARD_INDEX=${part}")
  endforeach()
  include(${CMAKE_SOURCE_DIR}/tests/${folder}/Library.cmake OPTIONAL)
endfunction()

function(add_bench_program folder)
  cmake_parse_arguments(arg "" "" "NEEDS;LIBRARIES" ${ARGN})
  file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/bench/${folder}/*.cpp)
  find_package(benchmark QUIET)
  if(NOT sources OR NOT benchmark_FOUND OR SANITIZE)
    return()
  endif()
  string(REPLACE "/" "_" program bench_${folder})
  add_executable(${program} EXCLUDE_FROM_ALL ${sources} ${CMAKE_SOURCE_DIR}/bench/Table.cpp)
  link_objects(${program} ${arg_NEEDS})
  target_link_libraries(${program} PRIVATE ${arg_LIBRARIES} benchmark::benchmark)
  if(NOT TARGET benchmarks)
    add_custom_target(benchmarks)
  endif()
  add_dependencies(benchmarks ${program})
  include(${CMAKE_SOURCE_DIR}/bench/${folder}/Yardsticks.cmake OPTIONAL)
endfunction()
