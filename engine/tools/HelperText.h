// The line of help below the canvas. Each tool has a text; trackers put others in its place for a
// moment. The program makes one object that shows them; without it nothing is shown.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace Calvora {

// The texts, in the order of their table. The first ones belong to the tools.
enum HelperTextID : std::uint32_t {
  kNoHelp,
  kHelpEditPlane,
  kHelpCreatePlane,
  kHelpMarquee,
  kHelpCloneStamp,
  kHelpPaintBrush,
  kHelpTransform,
  kHelpEyedropper,
  kHelpMeasure,
  kHelpHand,
  kHelpZoom,

  kHelpSelectPlane,
  kHelpMovePlane,
  kHelpStretchPlane,
  kHelpRotatePlane,
  kHelpReformPlane,
  kHelpTearOffPlane,

  kHelpMoveSelection,
  kHelpFloatSelection,
  kHelpMoveFloatingTransform,
  kHelpMoveFloating,
  kHelpFillFromSource,
  kHelpRotateFloating,
  kHelpScaleFloating,

  kHelpCreatingPlane,
  kHelpCreatingPlaneNode,
  kHelpSelectionSize,  // ^0 by ^1
  kHelpPlaneSize,      // likewise
  kHelpPlaneAngle,     // ^0

  kHelpSelectMeasurement,
  kHelpMoveMeasurement,
  kHelpCreateMeasurement,
  kHelpEditMeasurement,
  kHelpDragMeasurementEnd,

  kHelpTextCount
};

class HelperText {
 public:
  using Parameters = std::vector<std::u16string>;

  static constexpr std::uint32_t kTextCount = kHelpTextCount;

  // The text as a localisable string, "$$$/key=default".
  static const char* GetLocalizable(std::uint32_t id);

  static HelperText& Get();

  HelperText(const HelperText&) = delete;
  HelperText& operator=(const HelperText&) = delete;

  // The tool has changed.
  void SetText(std::uint32_t id);

  // The parameters take the places of ^0, ^1 and so on.
  void ShowTemporary(std::uint32_t id, const Parameters& parameters = {});
  void Restore();  // the tool's text

 protected:
  HelperText();
  virtual ~HelperText();

  virtual void Show(std::uint32_t id, const Parameters& parameters) = 0;

 private:
  std::uint32_t current_ = 0;  // the tool's
  std::uint32_t shown_ = 0;
};

}  // namespace Calvora
