#include "framework/panes/CCasePane.h"

namespace Vantor {
namespace {

const CPaneBuilder<CCasePane> builder("CCasePane");

}  // namespace

CCasePane::CCasePane(CView* parent, CViewParams& params)
    : CPane(parent, params), title_(params.GetTitle(CString())) {
  title_.Localize();
}

CView* CPaneBuilder<CCasePane>::Build(CView* parent, CViewParams& params) {
  return new CCasePane(parent, params);  // the parent owns it
}

}  // namespace Vantor
