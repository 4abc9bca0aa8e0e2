#include "framework/controls/CTabPane.h"

#include "framework/draw/CDrawTools.h"
#include "framework/foundation/StandardIDs.h"

namespace Vantor {
namespace {

constexpr CPoint kPanelSize = {206, 96};  // the usual one
constexpr std::uint32_t kNumberedPanes = 100;

const CPaneBuilder<CTabPane> builder("CTabPane");
const CPaneBuilder<CTabEnclosurePane> enclosureBuilder("CTabEnclosurePane");

}  // namespace

CTabPane::CTabPane(CView* parent, CViewParams& params)
    : CPane(parent, params, params.GetFrameInterior(parent),
            params.GetViewOptions(0, 0, kView_Invisible | kView_Target), kBind_FixedTopLeft,
            params.GetViewID(kTabPane)) {}

void CTabPane::SetIndex(std::uint32_t index) {
  index_ = index;
  const bool isNumbered = GetID().GetValue() - kTabPane.GetValue() < kNumberedPanes;
  if (isNumbered) SetID(CObjID(kTabPane.GetValue() + index));
}

CTabEnclosurePane::CTabEnclosurePane(CView* parent, CViewParams& params)
    : CPane(parent, params, params.GetFrameInterior(parent),
            params.GetViewOptions(0, 0, kView_Target), params.GetViewBinding(0),
            params.GetViewID({})),
      index_(static_cast<std::uint32_t>(params.GetEnclosureIndex(0))) {}

void CTabEnclosurePane::Draw(const CDrawRequest& request) {
  GetPort()->FillRegion(request.GetRegion(), *CDrawTools::Get()->GetWorkspaceBrush());
}

void CPaneBuilder<CTabPane>::RegisterConstants(CViewParams& params) {
  params.DefineConstant("kTab_DefaultPanelWidth", kPanelSize.x);
  params.DefineConstant("kTab_DefaultPanelHeight", kPanelSize.y);
}

CView* CPaneBuilder<CTabPane>::Build(CView* parent, CViewParams& params) {
  return new CTabPane(parent, params);
}

void CPaneBuilder<CTabEnclosurePane>::ResolveSize(CWindow* context, CViewParams& params) {
  params.CompleteSize(kPanelSize.x, params.GetField(LayoutField::kHeight));
  CPaneBuilder<CPane>::ResolveSize(context, params);
}

CView* CPaneBuilder<CTabEnclosurePane>::Build(CView* parent, CViewParams& params) {
  return new CTabEnclosurePane(parent, params);
}

}  // namespace Vantor
