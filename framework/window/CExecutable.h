// What is opened and closed as a unit and can be run modally: the process, windows, dialogs.
//
// Executables form a tree. Opening one opens the children that are marked to open with it, closing
// closes all of them, the last first. A request to close is granted after the next event step of a
// modal loop, unless the executable or an open one below it refuses.
//
//   CMyDialog dialog(process);
//   dialog.Run();  // until somebody calls dialog.SetCloseRequest(true)
#pragma once

#include <cstdint>
#include <vector>

#include "framework/foundation/CMessenger.h"

namespace Vantor {

class CExecutable : public virtual CMessenger {
 public:
  // The parent may be null. It doesn't own its children, but deletes those that are marked
  // `deletesWhenClosed` when it closes.
  CExecutable(CExecutable* parent, bool opensWithParent, bool deletesWhenClosed);
  CExecutable(CExecutable* parent, CObjID id, bool active, bool enabled, bool opensWithParent,
              bool deletesWhenClosed);
  ~CExecutable() override;

  // The one whose modal loop is innermost; null outside every modal loop.
  static CExecutable* GetModalExecutable();

  // Opens, handles events until a close request is granted, and closes.
  virtual void Run();
  virtual void RunModalLoop();

  virtual void Open();  // when it is open already: takes back a close request
  virtual void Close();
  void SetOpen(bool open) { open ? Open() : Close(); }
  void ToggleOpen() { SetOpen(!IsOpen()); }
  bool IsOpen() const { return open_; }
  bool IsClosed() const { return !open_; }

  // SetCloseRequest asks this executable alone, RequestClose all those above it as well.
  virtual void SetCloseRequest(bool request) { closeRequested_ = request; }
  void RequestClose(bool request);
  bool IsCloseRequested() const { return open_ && closeRequested_; }

  bool OpensWithParent() const { return opensWithParent_; }
  void SetOpensWithParent(bool opens) { opensWithParent_ = opens; }
  bool DeletesWhenClosed() const { return deletesWhenClosed_; }
  void SetDeletesWhenClosed(bool deletes) { deletesWhenClosed_ = deletes; }

  // Closes what was asked to close, here and below. `requested` says whether a close is asked for
  // by the caller, and becomes false when it is refused. The answer is whether this is still open.
  bool ProcessCloseRequest(bool& requested);

  // The application becomes inactive (children first) and active again (parents first).
  virtual void SuspendTree();
  virtual void ResumeTree(bool activate);

  CExecutable* GetParentExecutable() const { return parent_; }
  CExecutable* GetExecutable() override { return this; }
  CMessenger* FindChildByID(CObjID id) override;

 protected:
  virtual bool CanClose() { return true; }
  virtual bool CanStart() { return true; }  // false: Run opens and closes it only
  virtual void AfterModalLoop() {}
  virtual void OnOpen() {}
  virtual void OnClose() {}  // the children have been closed
  virtual void ChildClosed(CExecutable*) {}
  // Offers a close to the open children, the last first. `granted` says whether this executable is
  // about to close; one that refuses makes it false.
  virtual void ProcessChildCloseRequests(bool& granted);
  virtual void OnSuspend() {}
  virtual void OnResume(bool) {}

 private:
  // Each calls visit(child) for the children that are there now and still there at their turn:
  // children may delete one another meanwhile.
  template <typename Visit>
  void VisitChildren(Visit visit);
  template <typename Visit>
  void VisitLastFirst(Visit visit);
  bool HasChild(const CExecutable* child) const;
  void FinishChild(CExecutable* child, bool wasOpen, bool deletes);

  CExecutable* parent_;
  std::vector<CExecutable*> children_;  // in the order of their construction
  bool open_ = false;
  bool closeRequested_ = false;
  bool opensWithParent_;
  bool deletesWhenClosed_;
};

}  // namespace Vantor
