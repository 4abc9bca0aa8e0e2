// A user at the editor's dialog, over the picture of a room. The canvas is as large as the picture
// unless told otherwise, so that at 100 % positions in the window are those in the picture.
#pragma once

#include <deque>
#include <filesystem>
#include <memory>
#include <optional>
#include <set>
#include <sstream>
#include <string>
#include <utility>
#include <vector>

#include "editor/CanvasViewPane.h"
#include "editor/EditorManagers.h"
#include "editor/PDialog.h"
#include "editor/ToolSet.h"
#include "engine/measure/MeasurementManager.h"
#include "engine/tools/SurfacesModeManager.h"
#include "framework/foundation/CService.h"
#include "framework/panes/CSizeBox.h"
#include "framework/window/CProcess.h"
#include "host/DisplayPixels.h"
#include "platform/Keys.h"
#include "tests/engine/image/RoomImage.h"
#include "tests/platform/PlayedUser.h"
#include "tests/support/Picture.h"
#include "tests/support/ScriptedDesktop.h"

namespace Project {

struct TestHost final : EditorHost {
  explicit TestHost(Calvora::IntSize size = {1000, 800}, bool deep = false)
      : document(&MakeEditorManagers), tools(document), size(size), deep(deep) {
    document.GetData().SetSourceImage(MakePicture());
    document.GetData().SetTool(Calvora::ToolID::kEditPlane);
  }

  std::unique_ptr<Calvora::SourceImage> MakePicture() const {
    std::unique_ptr<Calvora::ImageVariant> picture;
    if (deep) {
      picture = std::make_unique<Calvora::ImageVariant>(
          Calvora::PaintRoom<Calvora::ImagePixel16>(scene, size, 255));
    } else {
      picture = std::make_unique<Calvora::ImageVariant>(
          Calvora::PaintRoom<Calvora::ImagePixel>(scene, size, 255));
    }
    return std::make_unique<Calvora::SourceImage>(std::move(picture), u"");
  }

  Calvora::Document& GetDocument() override { return document; }
  std::int32_t GetColorSpace() const override { return 0; }
  bool CanPickColor() const override { return true; }
  std::optional<Vantor::CColor> PickColor(Vantor::CColor) override { return pickedColor; }
  void DisplayPixels(const Calvora::PixelBuffer& buffer, const Vantor::CRect& source,
                     Vantor::CSystemPort& port, std::int32_t x, std::int32_t y) override {
    const Calvora::IntSize bufferSize = buffer.GetSize();
    Canvara::PixelMap map{};
    map.version = 1;
    map.bounds = {0, 0, bufferSize.height, bufferSize.width};
    map.imageMode = Canvara::kRGBColor;
    map.rowStep = static_cast<std::int32_t>(buffer.GetRowBytes());
    map.columnStep = 4;
    map.planeStep = -1;
    map.pixels = buffer.GetData() + 2;
    const Canvara::Rect32 part{source.top, source.left, source.bottom, source.right};
    ::DisplayPixels(&map, &part, y, x, port.GetDC());
  }
  void StoreDocument() override {
    if (storeFails) throw std::runtime_error("The host has no memory left.");
    const auto stream = document.OpenWriteStream();
    document.WritePlanes(*stream);
    stored = stream->str();
  }
  HostContent ReadHostContent() override {
    if (readFails) throw std::runtime_error("The host can't be read.");
    return {MakePicture(), stored.empty() ? std::nullopt : std::optional(stored)};
  }
  void ResetSettings() override { document.GetData().SetTool(Calvora::ToolID::kEditPlane); }

  Calvora::PinholeScene scene;
  std::optional<Vantor::CColor> pickedColor;  // none: the user cancels
  Calvora::Document document;
  ToolSet tools;
  Calvora::IntSize size;
  bool deep;
  std::string stored;
  bool storeFails = false;
  bool readFails = false;
};

// The dialog on an empty desktop, and nobody at it yet. Its window is so large that the canvas has
// the size asked for; the layout sets a least one.
class EditorDesktop {
 public:
  explicit EditorDesktop(TestHost& host, Vantor::CPoint canvas = {1000, 800},
                         const std::string& script = "")
      : EditorDesktop(host, script, GetSurroundings(), canvas) {}

  PDialog& GetDialog() { return dialog_; }
  VantorFrameworkView& GetCanvas() { return *dialog_.GetCanvasView(); }

  // Where the canvas begins in the window.
  static Vantor::CPoint GetCanvasCorner() {
    return {GetSurroundings().left, GetSurroundings().top};
  }

 protected:
  static constexpr Vantor::CPoint kCorner{20, 40};  // of the window's inside

 private:
  EditorDesktop(TestHost& host, const std::string& script, const Vantor::CRect& around,
                Vantor::CPoint canvas)
      : desktop_(script), dialog_(&process_, host) {
    const Vantor::CPoint end{kCorner.x + around.left + canvas.x + around.right,
                             kCorner.y + around.top + canvas.y + around.bottom};
    Platform::SetMonitorSize(end.x + 20, end.y + 20);
    dialog_.SetWindowState({Vantor::kWinState_Normal, {kCorner.x, kCorner.y, end.x, end.y}});
  }

  // How much of the window lies on each side of the canvas.
  static const Vantor::CRect& GetSurroundings() {
    static const Vantor::CRect around = [] {
      TestHost host({1, 1});
      EditorDesktop desktop(host, "", {}, {1000, 800});
      desktop.dialog_.Open();
      const Vantor::CRect window = desktop.dialog_.GetBounds();
      const VantorFrameworkView& canvas = desktop.GetCanvas();
      const Vantor::CPoint corner = canvas.LocalToContext(Vantor::CPoint{});
      const Vantor::CRect& bounds = canvas.GetBounds();
      return Vantor::CRect{corner.x, corner.y, window.right - corner.x - bounds.GetWidth(),
                           window.bottom - corner.y - bounds.GetHeight()};
    }();
    return around;
  }

 protected:
  struct Services {
    ~Services() { Vantor::CService::DestroyAll(); }
  } services_;
  ScriptedDesktop desktop_;
  struct Process : Vantor::CProcess {
    void MakeSizeBox(Vantor::CWindow& window) override { new Vantor::CSizeBox(window); }
  } process_;
  PDialog dialog_;
};

// A user whose every action can be looked at. Positions are those of the canvas.
class EditorSession : public EditorDesktop, private PlayedUser {
 public:
  using Kind = Platform::UserAction::Kind;

  explicit EditorSession(TestHost& host, Vantor::CPoint canvas = {1000, 800})
      : EditorDesktop(host, canvas) {
    Platform::SetUser(this);
    dialog_.Open();
    dialog_.SwitchTarget(false);
    Settle();
  }

  void Move(Vantor::CPoint p) { Act({.kind = Kind::kMove, .position = ToDesktop(p)}); }
  void Press(Vantor::CPoint p) {
    Move(p);
    Act({.kind = Kind::kPress, .position = ToDesktop(p)});
  }
  void Release(Vantor::CPoint p) {
    Move(p);
    Act({.kind = Kind::kRelease, .position = ToDesktop(p)});
  }
  void Click(Vantor::CPoint p) {
    Press(p);
    Release(p);
    Wait(1000);  // no double click
  }
  void Drag(Vantor::CPoint from, Vantor::CPoint to) {
    Press(from);
    Move({(from.x + to.x) / 2, (from.y + to.y) / 2});
    Release(to);
    Wait(1000);
  }
  // Pressed at the first place and released at the last one, before the program hears of any of
  // it. Places are the desktop's.
  void DragAhead(const std::vector<Vantor::CPoint>& way) {
    const auto add = [this](Kind kind, Vantor::CPoint p) {
      actions.push_back({.kind = kind, .position = {p.x, p.y}});
    };
    add(Kind::kMove, way.front());
    add(Kind::kPress, way.front());
    for (const Vantor::CPoint& p : way) add(Kind::kMove, p);
    add(Kind::kRelease, way.back());
  }
  void Hold(WORD key) {
    const bool shift = held_.contains(VK_SHIFT);
    const bool control = held_.contains(VK_CONTROL);
    Act({.kind = Kind::kKeyDown,
         .virtualKey = key,
         .text = Platform::TextOfKey(key, shift, control, held_.contains(VK_MENU))});
    held_.insert(key);
  }
  void Let(WORD key) {
    held_.erase(key);
    Act({.kind = Kind::kKeyUp, .virtualKey = key});
  }
  void Key(WORD key) {
    Hold(key);
    Let(key);
  }
  // On keyboards that have no key for it.
  void Type(char16_t character) {
    Act({.kind = Kind::kKeyDown,
         .virtualKey = Platform::kTextWithoutKey,
         .text = std::u16string(1, character)});
    Act({.kind = Kind::kKeyUp, .virtualKey = Platform::kTextWithoutKey});
  }
  // To another program, where keys and buttons are let go of, and back.
  void TurnAway() { Act({.kind = Kind::kFocusLost}); }
  void Return() { Act({.kind = Kind::kFocusGained}); }

  int pictures = 0;                     // that the screen has shown
  std::vector<std::u16string> notices;  // message boxes and sounds
  std::deque<std::u16string> answers;   // to the next dialogs; then a message box gets OK

  // Until the program has dealt with everything.
  void Settle() {
    do {
      process_.DoEventStep(Vantor::CProcess::kStep_NoWait);
    } while (!actions.empty() || process_.HasPendingEvents());
  }

  using PlayedUser::actions;  // that the program hasn't asked for yet
  using PlayedUser::Wait;     // time passes

  // What shows of the window.
  std::vector<std::uint32_t> TakePicture(const std::string& name = "") {
    Platform::Raster picture = Platform::ClientPicture(dialog_.GetHandle());
    if (!name.empty()) SavePicture(name, picture);
    return std::move(picture.pixels);
  }

  // How many pixels a complete painting changes.
  std::size_t CountLeftovers() {
    const std::vector<std::uint32_t> before = TakePicture();
    dialog_.InvalidateAll();
    dialog_.RedrawAll();
    const std::vector<std::uint32_t> after = TakePicture();
    std::size_t count = 0;
    for (std::size_t i = 0; i < before.size(); ++i) count += before[i] != after[i];
    return count;
  }

 private:
  void Act(const Platform::UserAction& action) {
    actions.push_back(action);
    Settle();
  }
  static POINT ToDesktop(Vantor::CPoint p) {
    const Vantor::CPoint place = p + kCorner + GetCanvasCorner();
    return {place.x, place.y};
  }

  void Show(const Platform::Raster&, const Platform::Region&) override { ++pictures; }
  std::optional<std::u16string> TakeAnswer() override {
    if (answers.empty()) return PlayedUser::TakeAnswer();
    std::u16string answer = std::move(answers.front());
    answers.pop_front();
    return answer;
  }
  void Notice(const std::u16string& text) override {
    notices.push_back(text);
    if (answers.empty() && text.starts_with(u"message box")) answers.emplace_back(u"OK");
  }

  std::set<WORD> held_;
};

// A script's lines.
class Script {
 public:
  template <typename... Parts>
  Script& Line(const Parts&... parts) {
    ((text_ << parts << ' '), ...) << '\n';
    return *this;
  }
  Script& Shot(const std::string& name) { return Line(DesktopShot(name)); }
  std::string GetText() const { return "window \"Quadrane\"\n" + text_.str(); }

 private:
  std::ostringstream text_;
};

}  // namespace Project
