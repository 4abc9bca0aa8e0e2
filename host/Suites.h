// What the host lends to filters by name.
#pragma once

#include "plugin/HostInterface.h"

namespace Suites {

extern const Canvara::BasicSuite kBasicSuite;

// Offers a suite, in place of an earlier one of that name. Null withdraws it.
void Offer(const char* name, std::int32_t version, const void* suite);

template <typename Suite>
void Offer(const Suite* suite) {
  Offer(Suite::kName, Suite::kVersion, suite);
}

int CountLent();

}  // namespace Suites
