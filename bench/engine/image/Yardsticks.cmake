# Resampling, feathering and healing are measured against OpenCV where it is installed:
#   apt-get install libopencv-dev
find_package(OpenCV QUIET COMPONENTS core imgproc)
if(OpenCV_FOUND)
  target_link_libraries(${program} PRIVATE ${OpenCV_LIBS})
  target_compile_definitions(${program} PRIVATE HAVE_OPENCV)
else()
  message(STATUS "${program}: no OpenCV (libopencv-dev), so no comparison with it")
endif()
