/*
 * Keeps a registry of tool sets and the links between sets, groups, tools and clients, all as
 * plain pointers that each side withdraws in its destructor. An event given to a tool passes down
 * through sub-tools until one handles it itself. Choosing a tool through the set updates its group
 * first, then tells the clients, and calls the set's own hook last. Lookups go by identifier in
 * the order of insertion, so the earliest of several equal ones is found.
 */
#include "framework/window/CTool.h"

#include <algorithm>

#include "framework/draw/CCursor.h"
#include "framework/window/CView.h"

namespace Vantor {
namespace {

// Made at the first call, which comes from a set's constructor, so that a static set finds the
// list ready and can still leave it at exit.
std::vector<CToolSet*>& GetToolSets() {
  static std::vector<CToolSet*> sets;
  return sets;
}

template <typename T>
T* FindFirst(const std::vector<T*>& list, CObjID id) {
  const auto place = std::ranges::find(list, id, &T::GetID);
  return place == list.end() ? nullptr : *place;
}

template <typename T>
T* First(const std::vector<T*>& list) {
  return list.empty() ? nullptr : list.front();
}

}  // namespace

// CTool

CTool::CTool(CToolGroup* group, const char* iconName, CObjID id)
    : group_(group), id_(id), icon_(iconName) {
  if (group_) group_->AddTool(this);
}

CTool::~CTool() {
  if (group_) group_->RemoveTool(this);
}

// AddTool can put a tool into a list without changing group_, so only the group that the tool
// points to may clear the link.
void CTool::OwnerGone(const CToolGroup* group) {
  if (group_ == group) group_ = nullptr;
}

// The sub-tool is asked in turn, so a chain of any depth is followed; null or the tool itself ends
// it.
void CTool::DispatchEvent(EToolEvent kind, CView* view, const CEventInfo& event) {
  CTool* other = FindSubTool(event);
  if (other && other != this) return other->DispatchEvent(kind, view, event);
  HandleEvent(kind, view, event);
}

bool CTool::DispatchButton(CView* view, const CMouseButtonEvent& event, std::uint32_t count) {
  CTool* other = FindSubTool(event);
  if (other && other != this) return other->DispatchButton(view, event, count);
  return HandleButton(view, event, count);
}

void CTool::HandleEvent(EToolEvent kind, CView*, const CEventInfo&) {
  if (kind == EToolEvent::kAdjustCursor) CSystemCursor::GetArrow().Set();
  if (kind == EToolEvent::kAdjustContextCursor) CSystemCursor::GetMenuArrow().Set();
}

// CToolGroup

CToolGroup::CToolGroup(CToolSet* set, CObjID id) : set_(set), id_(id) {
  if (set_) set_->AddGroup(this);
}

CToolGroup::~CToolGroup() {
  for (CTool* tool : tools_) tool->OwnerGone(this);
  if (set_) set_->RemoveGroup(this);
}

void CToolGroup::OwnerGone(const CToolSet* set) {
  if (set_ == set) set_ = nullptr;
}

void CToolGroup::RemoveTool(CTool* tool) {
  if (current_ == tool) current_ = nullptr;
  std::erase(tools_, tool);
}

CTool* CToolGroup::FindTool(CObjID id) const { return FindFirst(tools_, id); }
CTool* CToolGroup::GetCurrentTool() const { return current_ ? current_ : First(tools_); }

// With tools A and B and none chosen, A already counts as current: choosing A stores it without
// calling the hook, and choosing B then reports B with A as the former.
void CToolGroup::SetCurrentTool(CTool* tool) {
  if (!tool || tool == current_) return;
  CTool* former = GetCurrentTool();
  current_ = tool;
  if (tool != former) CurrentToolChanged(tool, former);
}

// CToolSet

CToolSet::CToolSet(CObjID id) : id_(id) { GetToolSets().push_back(this); }

CToolSet::~CToolSet() {
  std::erase(GetToolSets(), this);
  for (CToolGroup* group : groups_) group->OwnerGone(this);
  // Clients may leave the list when they are told.
  const std::vector<CToolSetClient*> clients = clients_;
  for (CToolSetClient* client : clients) client->ToolSetGone(this);
}

CToolSet* CToolSet::FindToolSet(CObjID id) { return FindFirst(GetToolSets(), id); }

void CToolSet::RemoveGroup(CToolGroup* group) {
  if (current_ == group) current_ = nullptr;
  std::erase(groups_, group);
}

void CToolSet::RemoveClient(CToolSetClient* client) { std::erase(clients_, client); }

// Each group is compared before its own tools, and an earlier group's tool wins over a later group
// of the same identifier. FindToolByID, in contrast, looks at tools only.
void CToolSet::FindTool(CObjID id, CToolGroup*& group, CTool*& tool) const {
  for (CToolGroup* candidate : groups_) {
    group = candidate;
    tool = candidate->GetID() == id ? nullptr : candidate->FindTool(id);
    if (tool || candidate->GetID() == id) return;
  }
  group = nullptr;
  tool = nullptr;
}

CToolGroup* CToolSet::FindGroup(CObjID id) const { return FindFirst(groups_, id); }

CTool* CToolSet::FindToolByID(CObjID id) const {
  for (const CToolGroup* group : groups_) {
    if (CTool* tool = group->FindTool(id)) return tool;
  }
  return nullptr;
}

CToolGroup* CToolSet::GetCurrentGroup() const { return current_ ? current_ : First(groups_); }

CTool* CToolSet::GetCurrentTool() const {
  const CToolGroup* group = GetCurrentGroup();
  return group ? group->GetCurrentTool() : nullptr;
}

// The former pair is read before anything changes. Moving to the first tool of a group with no
// choice yet leaves that group's hook silent, but clients and ToolChanged still hear of it,
// because the group differs.
void CToolSet::SetCurrentTool(CTool* tool) {
  if (!tool || !tool->GetGroup()) return;
  CToolGroup* formerGroup = GetCurrentGroup();
  CTool* formerTool = GetCurrentTool();
  current_ = tool->GetGroup();
  current_->SetCurrentTool(tool);
  if (current_ == formerGroup && tool == formerTool) return;
  NotifyClients();
  ToolChanged(current_, tool, formerGroup, formerTool);
}

void CToolSet::NotifyClients() {
  for (CToolSetClient* client : clients_) {
    client->ShowCurrentTool(GetCurrentGroup(), GetCurrentTool(), true);
  }
}

void CToolSet::SetButtonsEnabled(CObjID id, bool enabled) {
  for (CToolSetClient* client : clients_) {
    CView* view = client->GetClientView();
    if (view && view->GetID() == id) view->SetEnabled(enabled);
  }
}

}  // namespace Vantor
