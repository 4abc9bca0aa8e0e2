# Readers of the exported formats that know nothing of us.
target_link_libraries(${program} PRIVATE 3ds tinyxml2)
