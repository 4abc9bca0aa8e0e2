#include "framework/window/SmallWindows.h"

#include "framework/foundation/StandardIDs.h"
#include "framework/menus/CKeyboardMessage.h"
#include "framework/menus/MenuMessages.h"
#include "framework/window/CProcess.h"

namespace Vantor {
namespace {

EWindowKind ChooseDocumentKind(CExecutable* parent) {
  const auto* frame =
      parent ? dynamic_cast<CMDIFrame*>(CWindow::FromHWND(parent->GetNativeWindow())) : nullptr;
  return frame && frame->GetMDIClient() ? kWin_MDIDocument : kWin_Document;
}

}  // namespace

bool CToolbar::HandleKey(const CKeyboardMessage& message) {
  if (message.IsEnter() && IsUsable() && IsOnDuty()) PassTargetUp(false);
  return CWindow::HandleKey(message);
}

CMDIFrame::CMDIFrame(CExecutable* parent, std::uint32_t options, const CWindowState& state,
                     CObjID id, CObjID paneID)
    : CWindow(parent, kWin_MDIFrame, options, state, id), paneID_(paneID) {
  if (const CProcess* process = CProcess::GetProcess()) SetMenuBar(process->GetMenuBar());
}

CMDIClientView* CMDIFrame::GetMDIPane() const {
  return paneID_.IsNull() ? nullptr : dynamic_cast<CMDIClientView*>(FindSubview(paneID_, true));
}

HWND CMDIFrame::GetMDIClient() const {
  const CMDIClientView* pane = GetMDIPane();
  return pane ? pane->GetMDIClientWindow() : nullptr;
}

bool CMDIFrame::HandleCommand(const CCommandMessage& message) {
  if (message.GetID() != kWindowCloseBox) return CWindow::HandleCommand(message);
  if (CProcess* process = CProcess::GetProcess()) process->SetCloseRequest(true);
  return true;
}

CDocumentWindow::CDocumentWindow(CExecutable* parent, std::uint32_t options,
                                 const CWindowState& state, CObjID id)
    : CWindow(parent, ChooseDocumentKind(parent), options, state, id) {}

bool CDocumentWindow::HandleCommand(const CCommandMessage& message) {
  if (message.GetCommand() != kCommandClose && message.GetID() != kWindowCloseBox) {
    return CWindow::HandleCommand(message);
  }
  CExecutable* document = dynamic_cast<CDocument*>(GetParentExecutable());
  (document ? document : this)->SetCloseRequest(true);
  return true;
}

bool CDocumentWindow::HandleMenu(const CMenuMessage& message) {
  if (message.GetCommand() != kCommandClose) return CWindow::HandleMenu(message);
  message.Enable(true);
  return true;
}

}  // namespace Vantor
