# The cursors.
embed_resources(${program} ${CMAKE_SOURCE_DIR}/resources)
