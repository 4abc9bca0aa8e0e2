// The palette of mouse tools: a set has groups, a group has tools, and both know the current one.
//
// Nothing here owns anything. A tool enters its group and a group its set when it is made, and
// leaves it when it goes; whoever stays behind forgets the other.
#pragma once

#include <cstdint>
#include <vector>

#include "framework/draw/CIcon.h"
#include "framework/foundation/Events.h"
#include "framework/foundation/Identifiers.h"

namespace Vantor {

class CToolGroup;
class CToolSet;
class CView;

// What a tool does with an event over a view. The first two set the cursor.
enum class EToolEvent : std::uint32_t {
  kAdjustCursor,
  kAdjustContextCursor,
  kEnter,
  kWithin,
  kLeave,
  kShowTip,
  kShowHelp
};

class CTool {
 public:
  CTool(CToolGroup* group, const char* iconName, CObjID id);
  CTool(const CTool&) = delete;
  CTool& operator=(const CTool&) = delete;
  virtual ~CTool();

  CToolGroup* GetGroup() const { return group_; }  // null after the group has gone
  void OwnerGone(const CToolGroup* group);
  void SetID(CObjID id) { id_ = id; }
  CObjID GetID() const { return id_; }
  virtual const CIcon& GetIcon() const { return icon_; }

  // Events go to the tool that this one names for them, or to its own handlers.
  void DispatchEvent(EToolEvent kind, CView* view, const CEventInfo& event);
  bool DispatchButton(CView* view, const CMouseButtonEvent& event, std::uint32_t count);

  // The tool's own button was clicked.
  virtual void Clicked(CView*, const CMouseButtonEvent&) {}
  virtual bool MultiClicked(CView*, std::uint32_t) { return false; }

 protected:
  virtual CTool* FindSubTool(const CEventInfo&) { return nullptr; }
  virtual void HandleEvent(EToolEvent kind, CView* view, const CEventInfo& event);
  virtual bool HandleButton(CView*, const CMouseButtonEvent&, std::uint32_t) { return false; }

 private:
  CToolGroup* group_;
  CObjID id_;
  CIcon icon_;
};

class CToolGroup {
 public:
  CToolGroup(CToolSet* set, CObjID id);
  CToolGroup(const CToolGroup&) = delete;
  CToolGroup& operator=(const CToolGroup&) = delete;
  virtual ~CToolGroup();

  CToolSet* GetSet() const { return set_; }
  void OwnerGone(const CToolSet* set);
  void SetID(CObjID id) { id_ = id; }
  CObjID GetID() const { return id_; }

  const std::vector<CTool*>& GetTools() const { return tools_; }
  void AddTool(CTool* tool) { tools_.push_back(tool); }
  void RemoveTool(CTool* tool);
  CTool* FindTool(CObjID id) const;
  CTool* GetCurrentTool() const;  // the first one as long as none has been made current
  void SetCurrentTool(CTool* tool);

 protected:
  virtual void CurrentToolChanged(CTool* /*tool*/, CTool* /*former*/) {}

 private:
  CToolSet* set_;
  CObjID id_;
  std::vector<CTool*> tools_;
  CTool* current_ = nullptr;
};

// What shows a tool set: the grids of tool buttons.
class CToolSetClient {
 public:
  virtual void ShowCurrentTool(CToolGroup* group, CTool* tool, bool redraw) = 0;
  virtual void ToolSetGone(CToolSet* set) = 0;
  virtual CView* GetClientView() { return nullptr; }  // the button, if it is one for a single tool

 protected:
  ~CToolSetClient() = default;
};

class CToolSet {
 public:
  explicit CToolSet(CObjID id);
  CToolSet(const CToolSet&) = delete;
  CToolSet& operator=(const CToolSet&) = delete;
  virtual ~CToolSet();

  static CToolSet* FindToolSet(CObjID id);  // the oldest of that name, or null

  void SetID(CObjID id) { id_ = id; }
  CObjID GetID() const { return id_; }

  const std::vector<CToolGroup*>& GetGroups() const { return groups_; }
  void AddGroup(CToolGroup* group) { groups_.push_back(group); }
  void RemoveGroup(CToolGroup* group);
  void AddClient(CToolSetClient* client) { clients_.push_back(client); }
  void RemoveClient(CToolSetClient* client);

  // A group of that name (and no tool), or the tool with its group; both null when there is none.
  void FindTool(CObjID id, CToolGroup*& group, CTool*& tool) const;
  CToolGroup* FindGroup(CObjID id) const;
  CTool* FindToolByID(CObjID id) const;

  CToolGroup* GetCurrentGroup() const;
  CTool* GetCurrentTool() const;
  void SetCurrentTool(CTool* tool);
  void SelectToolByID(CObjID id) { SetCurrentTool(FindToolByID(id)); }
  void NotifyClients();

  // All buttons whose view bears the tool's identifier.
  void SetButtonsEnabled(CObjID id, bool enabled);

 protected:
  virtual void ToolChanged(CToolGroup* /*group*/, CTool* /*tool*/, CToolGroup* /*formerGroup*/,
                           CTool* /*formerTool*/) {}

 private:
  CObjID id_;
  std::vector<CToolGroup*> groups_;
  std::vector<CToolSetClient*> clients_;
  CToolGroup* current_ = nullptr;
};

}  // namespace Vantor
