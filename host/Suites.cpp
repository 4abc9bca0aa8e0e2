/*
 * Keeps a table of suites keyed by name and version, which filters reach through kBasicSuite.
 * Offer fills or empties it, while a successful Acquire or Release moves one counter shared by all
 * suites, which CountLent reports.
 */
#include "host/Suites.h"

#include <map>
#include <string>
#include <utility>

namespace Suites {
namespace {

using Key = std::pair<std::string, std::int32_t>;

// Built at the first call, so that static initialisers elsewhere can already offer suites.
std::map<Key, const void*>& Offered() {
  static std::map<Key, const void*> suites;
  return suites;
}

int lent = 0;

Canvara::Result Acquire(const char* name, std::int32_t version, const void** suite) {
  const auto found = Offered().find({name, version});
  if (found == Offered().end()) return Canvara::kBadParameter;
  *suite = found->second;
  ++lent;
  return 0;
}

Canvara::Result Release(const char* name, std::int32_t version) {
  if (!Offered().contains({name, version})) return Canvara::kBadParameter;
  --lent;
  return 0;
}

}  // namespace

const Canvara::BasicSuite kBasicSuite{Acquire, Release};

void Offer(const char* name, std::int32_t version, const void* suite) {
  if (suite) {
    Offered()[{name, version}] = suite;
  } else {
    Offered().erase({name, version});
  }
}

int CountLent() { return lent; }

}  // namespace Suites
