#include "framework/layout/WindowBuilders.h"

#include "framework/window/CDialog.h"
#include "framework/window/CPopup.h"
#include "framework/window/SmallWindows.h"

namespace Vantor {

template <>
CWindow* CWindowBuilder<CMDIFrame>::Build(CWindow* parent, CViewParams& params) {
  return FinishWindow(
      std::make_unique<CMDIFrame>(parent, params.GetWindowFeatures(0), ReadWindowState(params),
                                  params.GetViewID(CObjID()), params.GetObjID("mdi_id", CObjID())),
      params);
}

template <>
CWindow* CWindowBuilder<CPopup>::Build(CWindow* parent, CViewParams& params) {
  return FinishWindow(std::make_unique<CPopup>(parent, nullptr, params.GetWindowFeatures(0),
                                               ReadWindowState(params), params.GetViewID(CObjID())),
                      params);
}

namespace {

const CWindowBuilder<CWindow> windowBuilder("CWindow");
const CWindowBuilder<CDialog> dialogBuilder("CDialog");
const CWindowBuilder<CPopup> popupBuilder("CPopup");
const CWindowBuilder<CMDIFrame> frameBuilder("CMDIFrame");
const CWindowBuilder<CToolbar> toolbarBuilder("CToolbar");
const CWindowBuilder<CFloater> floaterBuilder("CFloater");
const CWindowBuilder<CDocumentWindow> documentBuilder("CDocumentWindow");

}  // namespace

CWindowState ReadWindowState(const CViewParams& params) {
  const auto getSize = [&params](const char* key, LayoutField field) {
    return params.GetInt(key, params.IsGiven(field) ? params.GetField(field) : 0);
  };
  const auto getRect = [&params](const char* left, const char* top, const char* right,
                                 const char* bottom) -> CRect {
    return {params.GetInt(left, 0), params.GetInt(top, 0), params.GetInt(right, 0),
            params.GetInt(bottom, 0)};
  };
  CWindowState state;
  state.state = params.GetFlags("window_state", kWinState_Default);
  state.monitor = params.GetFlags("window_monitor", kMonitor_Main);
  state.size = {getSize("window_size_x", LayoutField::kWidth),
                getSize("window_size_y", LayoutField::kHeight)};
  state.position = {params.GetInt("window_position_x", 0), params.GetInt("window_position_y", 0)};
  state.slopX = static_cast<std::int16_t>(params.GetInt("window_slop_x", state.slopX));
  state.slopY = static_cast<std::int16_t>(params.GetInt("window_slop_y", state.slopY));
  state.last =
      getRect("window_last_left", "window_last_top", "window_last_right", "window_last_bottom");
  state.user =
      getRect("window_user_left", "window_user_top", "window_user_right", "window_user_bottom");
  return state;
}

CWindow* FinishWindow(std::unique_ptr<CWindow> window, const CViewParams& params) {
  window->SetOpensWithParent(params.GetWindowAutoOpen(false));
  params.ApplyTips(*window);
  return window.release();
}

CWindow* CWindowBuilder<CWindow>::Build(CWindow* parent, CViewParams& params) {
  return FinishWindow(
      std::make_unique<CWindow>(
          parent, static_cast<EWindowKind>(params.GetWindowStyle(kWin_Document)),
          params.GetWindowFeatures(0), ReadWindowState(params), params.GetViewID(CObjID())),
      params);
}

void CWindowBuilderBase::InitWindow(CWindow* window, CViewParams& params) {
  const std::int32_t width = params.GetField(LayoutField::kWidth);
  const std::int32_t height = params.GetField(LayoutField::kHeight);
  CWindowState state = window->GetWindowState();
  state.FillDefaultSize(width, height);
  window->SetWindowState(state);
  window->SetClientSize(width, height);
  CString title;
  if (params.FindString("window_title", title)) window->SetTitle(title);
}

}  // namespace Vantor
