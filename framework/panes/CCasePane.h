// One case of a pane that shows one of several. Its title names it in menus and tabs.
#pragma once

#include "framework/panes/CPane.h"

namespace Vantor {

class CCasePane : public CPane {
 public:
  CCasePane(CView* parent, CViewParams& params);

  virtual CString GetTitle() const { return title_; }
  virtual void SetTitle(const CString& title) { title_ = title; }

 private:
  CString title_;
};

template <>
class CPaneBuilder<CCasePane> : public CPaneBuilder<CPane> {
 public:
  using CPaneBuilder<CPane>::CPaneBuilder;
  CView* Build(CView* parent, CViewParams& params) override;
};

}  // namespace Vantor
