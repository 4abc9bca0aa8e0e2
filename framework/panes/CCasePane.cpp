#include "framework/panes/CCasePane.h"

namespace Vantor {
namespace {

const CPaneBuilder<CCasePane> builder("CCasePane");

}  // namespace

CCasePane::CCasePane(CView* parent, CViewParams& params)
    : CPane(parent, params, params.GetFrameInterior(parent),
            params.GetViewOptions(0, 0, kView_Target), params.GetViewBinding(0),
            params.GetViewBoundsWidth(0), params.GetViewBoundsHeight(0),
            params.GetViewID(CObjID())),
      title_(params.GetTitle(CString())) {
  title_.Localize();
}

CView* CPaneBuilder<CCasePane>::Build(CView* parent, CViewParams& params) {
  return new CCasePane(parent, params);  // the parent owns it
}

}  // namespace Vantor
