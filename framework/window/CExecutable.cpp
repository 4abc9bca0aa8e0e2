#include "framework/window/CExecutable.h"

#include <algorithm>

#include "framework/foundation/CReporter.h"
#include "framework/window/CProcess.h"

namespace Vantor {
namespace {

constinit CExecutable* innermostModal = nullptr;

// Makes an executable the innermost modal one. What the system asked of the program goes on to
// whoever started the outermost loop.
class ModalLoopScope {
 public:
  ModalLoopScope(CExecutable* executable, CProcess& process)
      : process_(process), outer_(innermostModal) {
    innermostModal = executable;
  }
  ~ModalLoopScope() {
    innermostModal = outer_;
    if (!outer_) process_.PassQuitOn();
  }

 private:
  CProcess& process_;
  CExecutable* outer_;
};

}  // namespace

CExecutable::CExecutable(CExecutable* parent, bool opensWithParent, bool deletesWhenClosed)
    : parent_(parent), opensWithParent_(opensWithParent), deletesWhenClosed_(deletesWhenClosed) {
  SetSupervisor(parent);
  if (parent_) parent_->children_.push_back(this);
}

CExecutable::CExecutable(CExecutable* parent, CObjID id, bool active, bool enabled,
                         bool opensWithParent, bool deletesWhenClosed)
    : CExecutable(parent, opensWithParent, deletesWhenClosed) {
  CMessenger::SetID(id);
  CMessenger::SetActive(active);
  CMessenger::SetEnabled(enabled);
}

CExecutable::~CExecutable() {
  try {
    CExecutable::Close();
  } catch (...) {
    ReportCurrentException();
  }
  for (CExecutable* child : children_) {
    child->parent_ = nullptr;
    if (child->GetSupervisor() == this) child->SetSupervisor(nullptr);
  }
  if (parent_) std::erase(parent_->children_, this);
}

CExecutable* CExecutable::GetModalExecutable() { return innermostModal; }

CMessenger* CExecutable::FindChildByID(CObjID id) {
  for (CExecutable* child : children_) {
    if (CMessenger* found = child->FindByID(id)) return found;
  }
  return nullptr;
}

// Children

bool CExecutable::HasChild(const CExecutable* child) const {
  return std::ranges::find(children_, child) != children_.end();
}

template <typename Visit>
void CExecutable::VisitChildren(Visit visit) {
  for (CExecutable* child : std::vector(children_)) {
    if (HasChild(child)) visit(child);
  }
}

template <typename Visit>
void CExecutable::VisitLastFirst(Visit visit) {
  const std::vector<CExecutable*> children(children_.rbegin(), children_.rend());
  for (CExecutable* child : children) {
    if (HasChild(child)) visit(child);
  }
}

void CExecutable::FinishChild(CExecutable* child, bool wasOpen, bool deletes) {
  if (wasOpen && HasChild(child)) ChildClosed(child);
  if (deletes && HasChild(child)) delete child;
}

// Opening and closing

void CExecutable::Open() {
  const bool wasOpen = open_;
  open_ = true;
  closeRequested_ = false;
  if (wasOpen) return;
  try {
    OnOpen();
    if (!open_ || closeRequested_) return;
    VisitChildren([](CExecutable* child) {
      if (child->OpensWithParent()) child->Open();
    });
  } catch (...) {
    open_ = closeRequested_ = false;
    throw;
  }
}

void CExecutable::Close() {
  if (open_) {
    VisitLastFirst([this](CExecutable* child) {
      const bool deletes = child->DeletesWhenClosed();
      const bool wasOpen = child->IsOpen();
      if (wasOpen) child->Close();
      FinishChild(child, wasOpen, deletes);
    });
    OnClose();
  }
  open_ = closeRequested_ = false;
}

void CExecutable::RequestClose(bool request) {
  for (CExecutable* executable = this; executable; executable = executable->parent_) {
    executable->SetCloseRequest(request);
  }
}

bool CExecutable::ProcessCloseRequest(bool& requested) {
  if (!open_) return false;
  const bool asked = requested || IsCloseRequested();
  bool granted = asked && CanClose();
  ProcessChildCloseRequests(granted);
  if (!open_) return false;
  if (granted) {
    Close();
    return false;
  }
  // Only a refusal takes requests back: one that has just been made, here or above, still counts.
  if (asked) RequestClose(false);
  requested = false;
  return true;
}

void CExecutable::ProcessChildCloseRequests(bool& granted) {
  VisitLastFirst([this, &granted](CExecutable* child) {
    const bool deletes = child->DeletesWhenClosed();
    if (child->IsOpen() && !child->ProcessCloseRequest(granted)) FinishChild(child, true, deletes);
  });
}

// Modal runs

void CExecutable::Run() {
  Open();
  try {
    if (CanStart()) {
      RunModalLoop();
      AfterModalLoop();
    }
  } catch (...) {
    Close();
    throw;
  }
  Close();
}

void CExecutable::RunModalLoop() {
  CProcess& process = *CProcess::GetProcess();
  const ModalLoopScope scope(this, process);
  std::uint32_t quitCount = process.GetQuitCount();
  bool requested = false;
  do {
    process.DoEventStep();
    if (quitCount != process.GetQuitCount()) {
      quitCount = process.GetQuitCount();
      SetCloseRequest(true);
    }
    requested = IsCloseRequested();
  } while (ProcessCloseRequest(requested));
}

// Activation of the application

void CExecutable::SuspendTree() {
  VisitChildren([](CExecutable* child) { child->SuspendTree(); });
  OnSuspend();
}

void CExecutable::ResumeTree(bool activate) {
  OnResume(activate);
  VisitChildren([activate](CExecutable* child) { child->ResumeTree(activate); });
}

}  // namespace Vantor
