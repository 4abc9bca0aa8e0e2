/*
 * Reduces a request to the items whose flag must flip, because ToggleItems only inverts and would
 * deselect what is selected already.
 */
#include "engine/document/SelectionManager.h"

#include <algorithm>

namespace Calvora {

void SelectionManager::SelectAll() {
  Items items = GetItems();
  std::erase_if(items, [](const Selectable* item) { return item->IsSelected(); });
  ToggleItems(items);
}

void SelectionManager::DeselectAll() { ToggleItems(GetSelected()); }

// With A and B selected and B and C wanted, changes holds C, then A; B is left alone. An
// unselected item listed twice in wanted would flip back.
void SelectionManager::SetSelection(const Items& wanted) {
  Items changes = wanted;
  std::erase_if(changes, [](const Selectable* item) { return item->IsSelected(); });
  for (Selectable* item : GetSelected()) {
    if (std::find(wanted.begin(), wanted.end(), item) == wanted.end()) changes.push_back(item);
  }
  ToggleItems(changes);
}

void SelectionManager::ToggleItems(const Items& items) {
  for (Selectable* item : items) item->SetSelected(!item->IsSelected());
}

SelectionManager::Items SelectionManager::GetSelected() const {
  Items items = GetItems();
  std::erase_if(items, [](const Selectable* item) { return !item->IsSelected(); });
  return items;
}

}  // namespace Calvora
