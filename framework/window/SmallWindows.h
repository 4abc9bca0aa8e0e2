// The kinds of windows that differ little from a plain one.
#pragma once

#include "framework/window/CWindow.h"

namespace Vantor {

class CFloater : public CWindow {
 public:
  CFloater(CExecutable* parent, std::uint32_t options, const CWindowState& state, CObjID id)
      : CWindow(parent, kWin_Palette, options, state, id) {}
  ~CFloater() override { Dispose(); }
};

class CToolbar : public CWindow {
 public:
  CToolbar(CExecutable* parent, std::uint32_t options, const CWindowState& state, CObjID id)
      : CWindow(parent, kWin_Toolbar, options, state, id) {}
  ~CToolbar() override { Dispose(); }

  bool HandleKey(const CKeyboardMessage& message) override;  // Enter gives the keyboard back
};

// The view in an MDI frame that owns the native client window.
class CMDIClientView {
 public:
  virtual HWND GetMDIClientWindow() const = 0;

 protected:
  ~CMDIClientView() = default;
};

class CMDIFrame : public CWindow {
 public:
  // Gets the process's menu bar, when there is one.
  CMDIFrame(CExecutable* parent, std::uint32_t options, const CWindowState& state, CObjID id,
            CObjID paneID);
  ~CMDIFrame() override { Dispose(); }

  CMDIClientView* GetMDIPane() const;
  HWND GetMDIClient() const override;                           // null without the pane
  bool HandleCommand(const CCommandMessage& message) override;  // its close box ends the program

 private:
  CObjID paneID_;
};

// What its windows show. It closes, with all of them, when one is asked to close by its box or by
// the command.
class CDocument : public CExecutable {
 public:
  explicit CDocument(CExecutable* parent, CObjID id = CObjID(), bool opensWithParent = false,
                     bool deletesWhenClosed = false)
      : CExecutable(parent, id, true, false, opensWithParent, deletesWhenClosed) {}
};

// In an MDI frame when the parent has one with a client window, else a window of its own.
class CDocumentWindow : public CWindow {
 public:
  CDocumentWindow(CExecutable* parent, std::uint32_t options, const CWindowState& state, CObjID id);
  ~CDocumentWindow() override { Dispose(); }

  bool HandleCommand(const CCommandMessage& message) override;
  bool HandleMenu(const CMenuMessage& message) override;
};

}  // namespace Vantor
