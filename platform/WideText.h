// ToUtf8 and ToUtf16 are with the other text functions.
#pragma once

#include "platform/Text.h"
