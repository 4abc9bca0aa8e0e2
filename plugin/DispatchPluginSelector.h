// Serves one call of the host: decides when there is a filter object, and turns every outcome into
// the host's result.
//
// Parameters, prepare and start share one object, which lives on until finish or a failure. About
// has its own. The framework starts before each new object; its services end with the object.
#pragma once

#include <cstdint>
#include <memory>

#include "plugin/CCanvaraFilter.h"

namespace Vantor {

using FilterMaker = std::unique_ptr<CCanvaraFilter> (*)();

void DispatchPluginSelector(std::int16_t selector, void* block, std::intptr_t* data,
                            Canvara::Result* result, FilterMaker make) noexcept;

}  // namespace Vantor
