// Memory can run out in this program, too.
#include "tests/engine/image/FailingMemory.cpp"
