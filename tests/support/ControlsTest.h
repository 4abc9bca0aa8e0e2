// A window with the controls of a layout text, a user who follows a script, and a log of what the
// controls tell.
//
//   EXPECT_EQ(Play("CButton(view_id: 'ok')", "click 10 10"), "ok");
#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "framework/foundation/CService.h"
#include "framework/foundation/NumberText.h"
#include "framework/foundation/StandardIDs.h"
#include "framework/layout/CViewParams.h"
#include "framework/panes/CButtonControl.h"
#include "framework/panes/CSliderControl.h"
#include "framework/panes/CValMsg.h"
#include "framework/window/CDialog.h"
#include "framework/window/CProcess.h"
#include "framework/window/CTimer.h"
#include "framework/window/CTracker.h"
#include "tests/support/Looks.h"
#include "tests/support/Picture.h"
#include "tests/support/ScriptedDesktop.h"

namespace Vantor {

// Makes layouts know a class of the test by its name.
template <typename Control, typename Base>
struct OwnBuilder : CPaneBuilder<Base> {
  using CPaneBuilder<Base>::CPaneBuilder;
  void RegisterConstants(CViewParams&) override {}
  CView* Build(CView* parent, CViewParams& params) override { return new Control(parent, params); }
};

class ControlsTest : public testing::Test {
 public:
  class Window : public CDialog {
   public:
    explicit Window(CExecutable* parent)
        : CDialog(parent, kWin_CanMove | kWin_CanTarget | kWin_CanBullseye,
                  {kWinState_Normal, {50, 50, 450, 350}}, CObjID()) {}
    ~Window() override { Dispose(); }

    template <typename Control>
    Control* Find(const char* id) {
      return dynamic_cast<Control*>(FindSubview(CObjID(id), true));
    }

    bool HandleCommand(const CCommandMessage& message) override {
      if (message.GetID() == kWindowCloseBox) {
        isOver = true;  // the script is
      } else if (message.GetID() != kMessageDisposePane) {
        Log(NameOf(message.GetID()));
        Tell(NameOf(message.GetID()));
      }
      return true;
    }
    bool HandleValue(const CValueMessage& message) override {
      // The window's own and those of pop-ups.
      if (message.GetID() == kMessageWindowMove || message.GetID() == kMessageWindowResize) {
        return false;
      }
      const std::string name = NameOf(message.GetID());
      std::string entry = name + ":" + std::to_string(message.GetCode());
      if (const auto* number = dynamic_cast<const CValMsg<CNumber>*>(&message)) {
        for (const double value :
             {number->GetValue(), number->GetOldValue(), number->GetStartValue()}) {
          entry += " " + std::string(FormatNumber(value, 2, false).GetUTF8());
        }
      } else if (const auto* button = dynamic_cast<const CValMsg<EButtonValue>*>(&message)) {
        entry +=
            " " + std::to_string(button->GetOldValue()) + ">" + std::to_string(button->GetValue());
      } else if (const auto* choice = dynamic_cast<const CValMsg<std::uint32_t>*>(&message)) {
        entry +=
            " " + std::to_string(choice->GetOldValue()) + ">" + std::to_string(choice->GetValue());
      }
      Log(entry);
      Tell(name);
      return true;
    }

    // Does it once, as soon as the user is dragging something.
    void InterruptDrag(std::function<void()> action) {
      interruption = std::make_unique<Interruption>(std::move(action));
    }

    void Log(const std::string& entry) { log += (log.empty() ? "" : ", ") + entry; }

    std::string log;
    std::vector<std::string> names;                  // of the identifiers that the log knows
    std::function<void(const std::string&)> answer;  // to a command or value, by name
    bool isOver = false;

    struct Interruption : CTimer {
      explicit Interruption(std::function<void()> action)
          : CTimer(0.05, nullptr), action(std::move(action)) {
        Start();
      }
      void Fire(double, double) override {
        if (!CTracker::GetCurrent()) return;
        Stop();
        action();
      }
      std::function<void()> action;
    };
    std::unique_ptr<Interruption> interruption;  // runs until it has happened

   private:
    void Tell(const std::string& name) {
      if (answer) answer(name);
    }
    std::string NameOf(CObjID id) const {
      for (const std::string& name : names) {
        if (id.IsNamed(name.c_str())) return name;
      }
      return "?";
    }
  };

 protected:
  using Check = std::function<void(Window&)>;

  ~ControlsTest() override { CService::DestroyAll(); }

  // Coordinates of the script are those inside the window. `prepare` runs before it, `check` after
  // it.
  static std::string Play(const std::string& layout, const std::string& script,
                          const Check& prepare = {}, const Check& check = {}) {
    ScriptedDesktop desktop("window \"Controls\"\n" + script);
    CProcess process;
    Window window(&process);
    window.names = FindNames(layout);
    window.BuildNativeWindow();
    CViewParams().BuildWindow(
        ("CDialog(window_title: 'Controls', margin: 10, spacing: 10) {" + layout + "}").c_str(),
        window);
    if (prepare) prepare(window);
    window.Open();
    while (!window.isOver) process.DoEventStep();
    if (check) check(window);
    window.Close();
    CService::DestroyAll();
    return window.log;
  }

  static std::string Shot(const std::string& name) { return WindowShot("Controls", name); }

  // Adds how the subviews of a view look in a picture, with their borders.
  static void LookAt(const std::string& name, const CView& parent, Looks& looks,
                     std::uint32_t first = 0) {
    const SavedPicture picture(name);
    for (std::uint32_t i = first; i < parent.CountSubviews(); ++i) {
      const CView& view = *parent.GetSubview(i);
      looks.Add(picture, view.LocalToContext(view.GetOuterBounds()));
    }
  }

 private:
  static std::vector<std::string> FindNames(const std::string& layout) {
    const std::string key = "view_id: '";
    std::vector<std::string> names;
    for (std::size_t at = layout.find(key); at != std::string::npos; at = layout.find(key, at)) {
      at += key.size();
      names.push_back(layout.substr(at, layout.find('\'', at) - at));
    }
    return names;
  }
};

}  // namespace Vantor
