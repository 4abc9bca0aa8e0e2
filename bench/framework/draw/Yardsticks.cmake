# Scaling is measured against OpenCV where it is installed.
include(${CMAKE_SOURCE_DIR}/bench/engine/image/Yardsticks.cmake)
