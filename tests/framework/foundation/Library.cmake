# A library made of the foundation, for the tests to load and unload.
add_library(foundation_library MODULE ${CMAKE_CURRENT_LIST_DIR}/library/Library.cpp)
link_objects(foundation_library ${arg_NEEDS})
target_link_libraries(foundation_library PRIVATE ${arg_LIBRARIES})
define_path(${program} FOUNDATION_LIBRARY $<TARGET_FILE:foundation_library>)
add_dependencies(${program} foundation_library)
