# Resampling and feathering are measured against OpenCV.
find_path(OPENCV_HEADERS opencv2/imgproc.hpp PATH_SUFFIXES opencv4)
if(OPENCV_HEADERS)
  target_include_directories(${program} SYSTEM PRIVATE ${OPENCV_HEADERS})
  target_link_libraries(${program} PRIVATE opencv_core opencv_imgproc)
endif()
