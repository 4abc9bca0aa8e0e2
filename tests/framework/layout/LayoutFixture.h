// Layouts with boxes: views that only write down where they were put and what their layout says.
#pragma once

#include <functional>
#include <stdexcept>
#include <string>

#include "framework/foundation/CService.h"
#include "framework/layout/CViewBuilder.h"
#include "framework/window/CWindow.h"
#include "tests/platform/PlayedUser.h"

namespace Vantor {

class LayoutFixture : public DesktopTest {
 protected:
  LayoutFixture() {
    static BoxBuilder builder;  // for as long as there are layouts
    builder.test = this;
  }
  ~LayoutFixture() override { CService::DestroyAll(); }

  // Inside of a window.
  void Build(const std::string& body, const std::string& before = {}) {
    frames_.clear();
    CWindow window(nullptr, kWin_Document, 0, CWindowState(kWinState_Normal, {0, 0, 400, 300}),
                   CObjID());
    CViewParams().BuildWindow((before + "CWindow() {" + body + "}").c_str(), window);
  }
  // Their names and frames, in the order in which they are made.
  std::string BuildFrames(const std::string& body, const std::string& before = {}) {
    Build(body, before);
    return frames_;
  }
  // Empty for a sound layout.
  static std::string GetError(const std::string& layout) {
    CWindow window(nullptr, kWin_Document, 0, {}, CObjID());
    try {
      CViewParams().BuildWindow(layout.c_str(), window);
    } catch (const std::logic_error& error) {
      return error.what();
    }
    return {};
  }

  std::function<void(CViewParams&)> resolve_;
  std::function<void(CViewParams&)> build_;

 private:
  class BoxBuilder : public CPaneBuilderBase {
   public:
    BoxBuilder() : CPaneBuilderBase("Box") {}
    void ResolveSize(CWindow*, CViewParams& params) override {
      if (test->resolve_) test->resolve_(params);
    }
    CView* Build(CView* parent, CViewParams& params) override {
      CString name;
      if (params.FindString("name", name) && name.HasText()) {
        const auto get = [&](LayoutField field) { return std::to_string(params.GetField(field)); };
        test->frames_ += (test->frames_.empty() ? "" : ", ") + std::string(name.GetUTF8()) + " " +
                         get(LayoutField::kLeft) + "," + get(LayoutField::kTop) + " " +
                         get(LayoutField::kWidth) + "x" + get(LayoutField::kHeight);
      }
      if (test->build_) test->build_(params);
      return parent;  // boxes inside find one too
    }

    LayoutFixture* test = nullptr;
  };

  std::string frames_;
};

}  // namespace Vantor
