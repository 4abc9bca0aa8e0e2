# The tests stand the filter in front of the real host's parts, and load the finished library.
target_link_libraries(${program} PRIVATE host_parts)
define_path(${program} FILTER_LIBRARY $<TARGET_FILE:quadrane_filter>)
add_dependencies(${program} quadrane_filter)
