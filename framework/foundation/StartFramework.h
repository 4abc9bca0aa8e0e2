// What the framework does around a filter run. Its services live until CService::DestroyAll.
#pragma once

namespace Vantor {

// Before each filter object is made.
void StartFramework();

}  // namespace Vantor
