# Scaling is measured against OpenCV, too.
include(${CMAKE_SOURCE_DIR}/bench/engine/image/Yardsticks.cmake)
