# The cursors, the host's own way to show pixels, and the user whom the tests play.
embed_resources(${program} ${CMAKE_SOURCE_DIR}/resources)
target_sources(${program} PRIVATE ${CMAKE_SOURCE_DIR}/host/DisplayPixels.cpp)
target_link_libraries(${program} PRIVATE GTest::gtest)
