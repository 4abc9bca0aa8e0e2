// From a layout text to a window with its views.
#include <iostream>

#include "framework/foundation/Module.h"
#include "framework/foundation/ScopeExit.h"
#include "framework/layout/CIxaGenerator.h"
#include "framework/layout/CViewBuilder.h"
#include "framework/layout/CViewParams.h"
#include "framework/layout/LayoutConstants.h"
#include "framework/layout/StandardRecord.h"
#include "framework/window/CWindow.h"

namespace Vantor {
namespace {

// Turns a layout text into views, whether the text comes from the caller or from a resource of the
// module. All ways in lead to BuildText, which creates a generator, has the constants defined and
// then lets the root scope parse the text. BuildInto wraps the same calls for a window that the
// caller already has, and targetWindow_ names that window while they run. The generator and the
// window pointers last for one build and are cleared however it ends.
constexpr const char* kLayoutType = "IXAf";

// A NUL ends the text, wherever it is.
std::string_view GetLayoutText(const CBlock& block) {
  const std::string_view text(block.As<char>(), static_cast<std::size_t>(block.GetSize()));
  // Without a NUL, find gives npos and substr keeps the whole text. The result points into the
  // block, which must outlive it.
  return text.substr(0, text.find('\0'));
}

}  // namespace

CViewParams::CViewParams() : record_(MakeStandardRecord()) {}

CViewParams::~CViewParams() = default;

void CViewParams::DefineConstants(std::initializer_list<NamedNumber> constants) {
  // The numbers go into the root scope of the running build; outside a build there is no generator
  // and they are dropped.
  if (!generator_) return;
  for (const auto& [name, number] : constants) {
    generator_->GetRootScope().DefineNumber(name, number);
  }
}

CView* CViewParams::Build(const char* text) { return text ? BuildText(text) : nullptr; }

CView* CViewParams::BuildFromResource(std::uint16_t id) {
  CMemoryBlock block;
  if (LoadResourceById(GetResourceModule(), block, kLayoutType, id, true)) {
    // The block stays alive until BuildText has returned, as the text is not copied out of it
    // here.
    return BuildText(GetLayoutText(block));
  }
  std::cerr << "layout: there is no layout " << id << '\n';
  return nullptr;
}

CView* CViewParams::BuildFromResource(const char* name) {
  CMemoryBlock block;
  if (LoadResourceByName(GetResourceModule(), block, kLayoutType, name, true)) {
    return BuildText(GetLayoutText(block));
  }
  std::cerr << "layout: there is no layout " << name << '\n';
  return nullptr;
}

CView* CViewParams::BuildText(std::string_view text) {
  // Runs when the function is left, after the catch block, which still needs builtWindow_.
  const ScopeExit forget([this] {
    generator_.reset();
    builtWindow_ = currentWindow_ = nullptr;
  });

  // Comes before the constants, because DefineConstants ignores them while there is no generator.
  generator_ = std::make_unique<CIxaGenerator>(*this);
  DefineFrameworkConstants(*this);
  CViewBuilderBase::RegisterAllConstants(*this);
  try {
    CView* view = generator_->GetRootScope().ParseLayout(text);
    if (currentWindow_) currentWindow_->ResetDrawState();  // texts have been measured there
    return view;
  } catch (...) {
    // A target window belongs to the caller and survives a failed build.
    if (!targetWindow_) delete builtWindow_;  // nobody else knows it yet
    throw;
  }
}

// When the layout describes the window itself, it is placed by its state and complete.
void CViewParams::BuildInto(CWindow& window, const std::function<CView*()>& build) {
  // Also runs when the build throws, so a later Build doesn't take this window for its target.
  const ScopeExit forget([this] { targetWindow_ = nullptr; });
  targetWindow_ = &window;
  // Null or any other view ends it here, with the window's state not applied.
  if (build() != &window) return;
  window.ApplyWindowState();
  window.FinishCreateTree();
}

void CViewParams::BuildWindow(const char* text, CWindow& window) {
  BuildInto(window, [&] { return Build(text); });
}
void CViewParams::BuildWindow(const CString& text, CWindow& window) {
  BuildInto(window, [&] { return BuildText(text.GetUTF8()); });
}
void CViewParams::BuildWindowFromResource(std::uint16_t id, CWindow& window) {
  BuildInto(window, [&] { return BuildFromResource(id); });
}
void CViewParams::BuildWindowFromResource(const char* name, CWindow& window) {
  BuildInto(window, [&] { return BuildFromResource(name); });
}

}  // namespace Vantor
