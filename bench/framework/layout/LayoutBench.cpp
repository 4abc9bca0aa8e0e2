// Reading a layout as large as the editor's and placing its views, without making them. It happens
// while the user waits for the dialog. The yardstick is the least that a reader does: finding the
// text's words and looking each of them up.
#include <cctype>
#include <memory>
#include <string>
#include <unordered_map>

#include "bench/Ratio.h"
#include "framework/foundation/CService.h"
#include "framework/layout/CViewBuilder.h"
#include "framework/window/CWindow.h"
#include "platform/Clock.h"
#include "platform/Desktop.h"

namespace Vantor {
namespace {

class BoxBuilder : public CPaneBuilderBase {
 public:
  using CPaneBuilderBase::CPaneBuilderBase;
  void ResolveSize(CWindow*, CViewParams& params) override { params.CompleteSize(40, 16); }
  CView* Build(CView* parent, CViewParams& params) override {
    benchmark::DoNotOptimize(params.GetFrameInterior(parent));
    return parent;
  }
};
const BoxBuilder builder("Box");

// Two columns of tools and the canvas, and ten cases of options with a label and a field each.
std::string MakeLayout() {
  const std::string keys =
      "horizontal: align_left, vertical: align_center,"
      "view_binding: kBind_FixedTopLeft";
  std::string text =
      "CDialog(placement: place_row, margin: 0, window_title: '$$$/Editor/Title=Editor') {"
      "text_font = kFont_UIMicro; label_font = kFont_UIMicro; control_font = kFont_UIMicro;"
      "menu_font = kFont_UIMicro; kControlSpacing = 30; kComboWidth = 85; kLabelSpace = 2;"
      "Box(placement: place_column, margin: 5, spacing: 2) {";
  for (int i = 0; i < 16; ++i) {
    text += "Box(" + keys + ", tool_set: 'editor/tools', view_id: 'editor/tool/" +
            std::to_string(i) + "', view_tip: '$$$/Editor/Tips/Tool=A tool with a short text');";
  }
  text += "} Box(placement: place_offscreen, horizontal: align_fill) {";
  for (int i = 0; i < 10; ++i) {
    text += "Box(" + keys + ") { Box(placement: place_row, spacing: kControlSpacing) {";
    for (int item = 0; item < 5; ++item) {
      const std::string id = std::to_string(i) + "/" + std::to_string(item);
      text += "Box(placement: place_row, spacing: kLabelSpace, view_target: true," + keys +
              ") { Box(" + keys + ", view_id: 'editor/label/" + id +
              "', text: '$$$/Editor/Label=Opacity:', view_tip: '$$$/Editor/Tip=What it does',"
              "text_align_x: kAlign_Right); Box(" +
              keys + ", view_id: 'editor/field/" + id +
              "', slider_value: 100, slider_minimum: 0, slider_maximum: 100, minor_increment: 1,"
              "major_increment: 10, max_characters: 3, text_digits: 3); }";
    }
    text += "} }";
  }
  return text + "} }";
}

void LookUpWords(const std::string& text) {
  const auto isPart = [](char c) {
    return std::isalnum(static_cast<unsigned char>(c)) || c == '_';
  };
  std::unordered_map<std::string_view, int> words;
  for (auto end = text.begin(); end != text.end();) {
    const auto start = std::find_if(end, text.end(), isPart);
    end = std::find_if_not(start, text.end(), isPart);
    ++words[{start, end}];
  }
  benchmark::DoNotOptimize(words);
}

void ReadLayout(benchmark::State& state) {
  Platform::UseVirtualClock();
  Platform::ResetDesktop();
  const std::string text = MakeLayout();
  {
    CWindow window(nullptr, kWin_Dialog, 0, CWindowState(kWinState_Normal, {0, 0, 800, 600}),
                   CObjID());
    window.BuildNativeWindow();
    MeasureRatio(
        state, [&] { CViewParams().BuildWindow(text.c_str(), window); }, [&] { LookUpWords(text); },
        "finding the words");
  }
  CService::DestroyAll();
}
BENCHMARK(ReadLayout)->Iterations(1);

}  // namespace
}  // namespace Vantor
