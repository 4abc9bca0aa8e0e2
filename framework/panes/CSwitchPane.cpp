#include "framework/panes/CSwitchPane.h"

namespace Vantor {
namespace {

const CPaneBuilder<CSwitchPane> builder("CSwitchPane");

}  // namespace

CSwitchPane::CSwitchPane(CView* parent, CViewParams& params)
    : CPane(parent, params), currentCase_(params.GetObjID("case_id", CObjID())) {}

std::vector<CCasePane*> CSwitchPane::GetCases() const {
  std::vector<CCasePane*> cases;
  for (std::uint32_t i = 0; i < CountSubviews(); ++i) {
    if (auto* pane = dynamic_cast<CCasePane*>(GetSubview(i))) cases.push_back(pane);
  }
  return cases;
}

std::uint32_t CSwitchPane::CountCases() const {
  return static_cast<std::uint32_t>(GetCases().size());
}

CCasePane* CSwitchPane::GetCaseByIndex(std::uint32_t index) const {
  const auto cases = GetCases();
  return index > 0 && index <= cases.size() ? cases[index - 1] : nullptr;
}

CCasePane* CSwitchPane::FindCase(CObjID id) const {
  if (id == CObjID()) return nullptr;
  for (CCasePane* pane : GetCases()) {
    if (pane->GetID() == id) return pane;
  }
  return nullptr;
}

// By value: the argument may be the stored one.
void CSwitchPane::SetCurrentCase(CObjID id) {
  currentCase_ = CObjID();
  for (CCasePane* pane : GetCases()) {
    const bool shows = id != CObjID() && pane->GetID() == id;
    if (shows) currentCase_ = id;
    pane->SetVisible(shows);
  }
}

CCasePane* CSwitchPane::GetCaseAtPosition(std::uint32_t position) const {
  return position > 0 ? GetCaseByIndex(PositionToIndex(position)) : nullptr;
}

CObjID CSwitchPane::GetCaseIDAt(std::uint32_t position) const {
  const CCasePane* pane = GetCaseAtPosition(position);
  return pane ? pane->GetID() : CObjID();
}

std::uint32_t CSwitchPane::GetCasePosition(CObjID id) const {
  if (id == CObjID()) return 0;
  std::uint32_t index = 0;
  for (const CCasePane* pane : GetCases()) {
    ++index;
    if (pane->GetID() == id) return IndexToPosition(index);
  }
  return 0;
}

void CSwitchPane::SetCurrentCaseAtPosition(std::uint32_t position) {
  const CCasePane* current = GetCaseAtPosition(position);
  currentCase_ = current ? current->GetID() : CObjID();
  for (CCasePane* pane : GetCases()) pane->SetVisible(pane == current);
}

CView* CPaneBuilder<CSwitchPane>::Build(CView* parent, CViewParams& params) {
  return new CSwitchPane(parent, params);  // the parent owns it
}

}  // namespace Vantor
