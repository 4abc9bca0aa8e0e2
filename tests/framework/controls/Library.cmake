# The pictures of the real looks.
embed_resources(${program} ${CMAKE_SOURCE_DIR}/resources)
