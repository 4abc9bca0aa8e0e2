// The filter in the hands of the real host, on a fresh desktop whose user answers every message
// box. The editor's dialog is a small one that does what the test says, step by step, in its event
// loop.
#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "framework/window/CDialog.h"
#include "host/FilterSession.h"
#include "host/Suites.h"
#include "platform/Text.h"
#include "plugin/DispatchPluginSelector.h"
#include "plugin/PFilter.h"
#include "tests/platform/PlayedUser.h"

namespace Project {

class ScriptedDialog : public Vantor::CDialog {
 public:
  using Step = std::function<void(ScriptedDialog&)>;

  ScriptedDialog(PFilter& owner, const std::vector<Step>& steps)
      : CDialog(&owner, Vantor::kWin_CanClose,
                {Vantor::kWinState_Normal, Vantor::CRect{10, 10, 210, 110}}, Vantor::CObjID()),
        filter(owner),
        steps_(steps) {}
  ~ScriptedDialog() override { Dispose(); }

  void Run() override {
    for (const Step& step : steps_) {
      filter.PostProcessEvent(std::make_unique<Event>([this, &step] { step(*this); }));
    }
    filter.PostProcessEvent(std::make_unique<Event>([this] { SetCloseRequest(true); }));
    CDialog::Run();
  }

  // What the OK button does.
  void Accept() {
    filter.StoreDocument();
    SetCloseRequest(true);
  }

  PFilter& filter;

 private:
  class Event : public Vantor::CProcessEvent {
   public:
    explicit Event(std::function<void()> action) : CProcessEvent(0), action_(std::move(action)) {}
    void Run() override { action_(); }

   private:
    std::function<void()> action_;
  };

  const std::vector<Step>& steps_;
};

class HostedFilter : public DesktopTest {
 protected:
  HostedFilter() {
    Platform::SetUser(&clerk_);
    PFilter::SetDialogMaker(
        [this](PFilter& owner) { return std::make_unique<ScriptedDialog>(owner, steps); });
  }
  ~HostedFilter() override {
    PFilter::SetDialogMaker(nullptr);
    Platform::SetUser(&user);
    EXPECT_EQ(Memory::GetLent(), Memory::Lent{});
    EXPECT_EQ(Suites::CountLent(), 0);
  }

  static void Entry(std::int16_t selector, void* block, std::intptr_t* data,
                    Canvara::Result* result) {
    Vantor::DispatchPluginSelector(selector, block, data, result, PFilter::Create);
  }

  static void Accept(ScriptedDialog& dialog) { dialog.Accept(); }

  // A picture of noise, each sample different from its neighbours. Full intensity and opacity, and
  // none, come up too.
  static Photograph MakeNoise(int width, int height, int depth, bool hasAlpha) {
    Photograph noise{
        .width = width, .height = height, .depth = depth, .isColor = true, .hasAlpha = hasAlpha};
    std::uint32_t state = 1;
    for (int plane = 0; plane < 3 + hasAlpha; ++plane) {
      std::vector<std::uint8_t>& bytes =
          noise.planes.emplace_back(std::size_t(width) * height * (depth / 8));
      for (std::size_t i = 0; i < bytes.size(); ++i) {
        if (i % (depth / 8) == 0) state = state * 1664525 + 1013904223;
        const std::uint32_t kind = state >> 28;
        bytes[i] = kind == 0   ? 0
                   : kind == 1 ? 255
                               : static_cast<std::uint8_t>(state >> (8 + i % 2));
      }
    }
    return noise;
  }

  std::vector<ScriptedDialog::Step> steps;
  std::vector<std::string> notices;  // message boxes

 private:
  class Clerk : public PlayedUser {
   public:
    explicit Clerk(HostedFilter& test) : test_(test) {}
    std::optional<std::u16string> TakeAnswer() override { return u"OK"; }
    void Notice(const std::u16string& text) override {
      test_.notices.push_back(Platform::ToUtf8(text));
    }

   private:
    HostedFilter& test_;
  };

  Clerk clerk_{*this};
};

}  // namespace Project
