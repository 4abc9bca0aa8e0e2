target_link_libraries(${program} PRIVATE host_parts)
