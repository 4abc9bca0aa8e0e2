# The tests stand the filter in front of the real host's parts, and load the finished library.
target_link_libraries(${program} PRIVATE host_parts)
target_compile_definitions(${program} PRIVATE
  FILTER_LIBRARY="$<TARGET_FILE:quadrane_filter>")
add_dependencies(${program} quadrane_filter)
