// The host's colour services: lets the user choose a colour.
#pragma once

#include "plugin/HostInterface.h"

Canvara::Result ChooseColor(Canvara::ColorServicesRecord* record);
