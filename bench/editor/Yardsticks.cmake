# The cursors, and the host's own way to show pixels.
embed_resources(${program} ${CMAKE_SOURCE_DIR}/resources)
target_sources(${program} PRIVATE ${CMAKE_SOURCE_DIR}/host/DisplayPixels.cpp)
