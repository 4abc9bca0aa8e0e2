// Multiple selection over objects that a derived manager owns. Which of them are selected is kept
// in the objects themselves.
//
// Every change is one call of ToggleItems with exactly the items that change, even when there are
// none: a derived manager overrides it to announce the change.
#pragma once

#include <vector>

#include "engine/geometry/Selectable.h"

namespace Calvora {

class SelectionManager {
 public:
  using Items = std::vector<Selectable*>;

  virtual ~SelectionManager() = default;

  virtual void SelectAll();
  virtual void DeselectAll();
  virtual void SetSelection(const Items& wanted);  // selects these and no others
  virtual void ToggleItems(const Items& items);    // an item listed twice is toggled twice

  // In the order of GetItems.
  virtual Items GetSelected() const;

  // All that can be selected now, in the manager's own order.
  virtual Items GetItems() const = 0;
};

}  // namespace Calvora
