/*
 * Links the panel of a tab to its dock and its host, and gives tab content a pane to live in. A
 * panel takes its place from the dock when its parent is one, hands its sizes and itself to the
 * host, and reports later changes of size there. An enclosure pane owns its content, lays it out
 * after a resize unless the layout is to be kept, and releases it before its own disposal.
 */
#include "framework/controls/CTabPane.h"

#include <utility>

#include "framework/draw/CDrawTools.h"
#include "framework/foundation/StandardIDs.h"

namespace Vantor {
namespace {

constexpr CPoint kPanelSize = {206, 96};  // the usual one
constexpr std::uint32_t kNumberedPanes = 100;

const CPaneBuilder<CTabPane> builder("CTabPane");
const CPaneBuilder<CTabEnclosurePane> enclosureBuilder("CTabEnclosurePane");

CPoint GetSizeOf(const CPane& pane) {
  return {pane.GetBounds().GetWidth(), pane.GetBounds().GetHeight()};
}

CRect GetPlace(const CView* parent, const CViewParams& params) {
  const auto* dock = dynamic_cast<const CTabDock*>(parent);
  return dock ? dock->GetPanelRect(params.GetFrameInteriorWidth(parent),
                                   params.GetFrameInteriorHeight(parent))
              : params.GetFrameInterior(parent);
}

}  // namespace

CTabPane::CTabPane(CView* parent, CViewParams& params)
    : CPane(parent, params, GetPlace(parent, params),
            params.GetViewOptions(0, 0, kView_Invisible | kView_Target), kBind_FixedTopLeft,
            params.GetViewID(kTabPane)),
      dock_(dynamic_cast<CTabDock*>(parent)),
      host_(params.GetTabHost()) {
  if (!host_) return;
  StoreIndex(host_->GetIndex());
  const CPoint size = GetSizeOf(*this);
  // Limits that aren't given default to the size the panel has: one of 206 by 96 without any has
  // that as its minimum and maximum too.
  host_->SetSizes(size,
                  {params.GetInt("panel_min_x", size.x), params.GetInt("panel_min_y", size.y)},
                  {params.GetInt("panel_max_x", size.x), params.GetInt("panel_max_y", size.y)});
  host_->SetPanel(this);
}

void CTabPane::Dispose() {
  // host_ is null before the host is told, so nothing that this sets off reaches the host through
  // the panel, and a second call skips it.
  if (CTabHost* host = std::exchange(host_, nullptr)) host->SetPanel(nullptr);
  CPane::Dispose();
}

void CTabPane::StoreIndex(std::uint32_t index) {
  index_ = index;
  // Identifiers from kTabPane to kTabPane + 99 follow the index: index 3 gives kTabPane + 3. One
  // beyond them stays as it is.
  const bool isNumbered = GetID().GetValue() - kTabPane.GetValue() < kNumberedPanes;
  if (isNumbered) SetID(CObjID(kTabPane.GetValue() + index));
}

void CTabPane::SetIndex(std::uint32_t index) {
  StoreIndex(index);
  if (host_) host_->SetIndex(index);
}

void CTabPane::Select() {
  if (!dock_ || dock_->GetCurrentPanel() == this) return;
  dock_->SetCurrentPanel(this);
  dock_->UpdateTabs();
}

void CTabPane::ReportSize() {
  if (!host_) return;
  CPoint size = GetSizeOf(*this);
  // Here the width alone is news: a panel of 300 by 80 whose host has a height of 96 is reported
  // as 300 by 96.
  if (dock_ && dock_->KeepsPanelHeights()) size.y = host_->GetSize().y;
  host_->SetSize(size);
}

void CTabPane::ResizeWithParent(const CRect& delta) {
  CPane::ResizeWithParent(delta);
  if (IsShown() && dock_ && dock_->ReportsPanelSizes()) ReportSize();
}

CPoint CTabEnclosure::GetSize() { return GetSizeOf(*GetPane()); }

CTabEnclosurePane::CTabEnclosurePane(CView* parent, CViewParams& params)
    : CPane(parent, params, params.GetFrameInterior(parent),
            params.GetViewOptions(0, 0, kView_Target), params.GetViewBinding(0),
            params.GetViewID({})),
      index_(static_cast<std::uint32_t>(params.GetEnclosureIndex(0))) {}

void CTabEnclosurePane::Dispose() {
  content_.reset();
  CPane::Dispose();
}

void CTabEnclosurePane::SetContent(std::unique_ptr<CTabContent> content) {
  // The former content is destroyed here, before ContentChanged runs. Null is possible, and
  // ResizeWithParent checks for it.
  content_ = std::move(content);
  ContentChanged();
}

void CTabEnclosurePane::ResizeWithParent(const CRect& delta) {
  CPane::ResizeWithParent(delta);
  // Comes after the base class, so that the layout works with the pane's new size.
  if (content_ && !KeepsContentLayout()) content_->LayOut();
}

void CTabEnclosurePane::Draw(const CDrawRequest& request) {
  GetPort()->FillRegion(request.GetRegion(), *CDrawTools::Get()->GetWorkspaceBrush());
}

void CPaneBuilder<CTabPane>::RegisterConstants(CViewParams& params) {
  params.DefineConstants(
      {{"kTab_DefaultPanelWidth", kPanelSize.x}, {"kTab_DefaultPanelHeight", kPanelSize.y}});
}

CView* CPaneBuilder<CTabPane>::Build(CView* parent, CViewParams& params) {
  return new CTabPane(parent, params);
}

void CPaneBuilder<CTabEnclosurePane>::ResolveSize(CWindow* context, CViewParams& params) {
  // Offers the usual width, but as height the one the parameters already hold, so no usual height
  // is put in.
  params.CompleteSize(kPanelSize.x, params.GetField(LayoutField::kHeight));
  CPaneBuilder<CPane>::ResolveSize(context, params);
}

CView* CPaneBuilder<CTabEnclosurePane>::Build(CView* parent, CViewParams& params) {
  return new CTabEnclosurePane(parent, params);
}

}  // namespace Vantor
