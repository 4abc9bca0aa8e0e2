/*
 * Builds the zoom menu from a single table and translates between its commands and its rows. A
 * row's index serves as the choice number and as the offset of its command from kZoomCommands, so
 * the constructor, GetChoice and GetFactor agree as long as they all count in table order.
 */
#include "editor/PZoomMenu.h"

#include <array>

#include "editor/EditorIDs.h"

namespace Project {

using namespace Vantor;

namespace {

struct Entry {
  const char* text;
  double factor;  // 0 for one that fits the picture
  bool separatorNext = false;
};

// Rows 16 and 17 must stay the two that fit the picture, as PZoomMenu::Choice names them by
// number. A row put in before them shifts both, and also the commands of the rows after it.
constexpr std::array<Entry, 18> kEntries{{
    {"$$$/Quadrane/ZoomMenu/6=6%", 0.0625},
    {"$$$/Quadrane/ZoomMenu/12=12%", 0.125},
    {"$$$/Quadrane/ZoomMenu/25=25%", 0.25},
    {"$$$/Quadrane/ZoomMenu/33=33%", 1.0 / 3},
    {"$$$/Quadrane/ZoomMenu/50=50%", 0.5},
    {"$$$/Quadrane/ZoomMenu/66=66%", 2.0 / 3, true},
    {"$$$/Quadrane/ZoomMenu/100=100%", 1, true},
    {"$$$/Quadrane/ZoomMenu/200=200%", 2},
    {"$$$/Quadrane/ZoomMenu/300=300%", 3},
    {"$$$/Quadrane/ZoomMenu/400=400%", 4},
    {"$$$/Quadrane/ZoomMenu/600=600%", 6},
    {"$$$/Quadrane/ZoomMenu/800=800%", 8},
    {"$$$/Quadrane/ZoomMenu/1000=1000%", 10},
    {"$$$/Quadrane/ZoomMenu/1200=1200%", 12},
    {"$$$/Quadrane/ZoomMenu/1600=1600%", 16, true},
    {"$$$/Quadrane/ZoomMenu/Actual=Actual Pixels", 1},
    {"$$$/Quadrane/ZoomMenu/FitView=Fit in View", 0},
    {"$$$/Quadrane/ZoomMenu/FitScreen=Fit on Screen", 0},
}};

}  // namespace

PZoomMenu::PZoomMenu() : CMenu(kZoomMenu, kMenuItem_EnabledByDefault) {
  std::uint32_t command = kZoomCommands.GetValue();
  for (const Entry& entry : kEntries) {
    new CCommandItem(this, entry.text, CCommandID(command++), 0);  // the menu owns its items
    if (entry.separatorNext) new CSeparatorItem(this);
  }
}

std::optional<std::uint32_t> PZoomMenu::GetChoice(CCommandID command) {
  // The subtraction is unsigned, so a command below kZoomCommands wraps to a huge number and the
  // one comparison turns away both sides. The base plus 6 gives choice 6, which is 100%; the base
  // plus 18 gives none.
  const std::uint32_t choice = command.GetValue() - kZoomCommands.GetValue();
  return choice < kEntries.size() ? std::optional(choice) : std::nullopt;
}

// The index isn't checked, so it should come from GetChoice. Choices 16 and 17 yield 0, which is
// no zoom factor.
double PZoomMenu::GetFactor(std::uint32_t choice) { return kEntries[choice].factor; }

}  // namespace Project
