// Pop-up menus that show their choice.
#include "framework/draw/CDrawTools.h"
#include "framework/panes/CRadioPopup.h"
#include "platform/Controls.h"
#include "tests/support/ControlsTest.h"

namespace Vantor {
namespace {

// Plays scripts on a small window and compares the log of what its controls report. In an entry
// such as "p:2 1>3" the last part is the old and the new value.
class CRadioPopupTest : public ControlsTest {
 protected:
  // At (10, 10), 20 pixels high: 1 One, 2 a separator, 3 Three, 4 a disabled item, 5 Five.
  static std::string Choose(const std::string& script, const std::string& keys = "",
                            std::uint32_t value = 1) {
    // keys lands inside the parentheses of the first view, so it has to begin with a comma. The
    // default button is there to show when Enter passes the pop-up by.
    const std::string layout =
        "CRadioPopup(view_id: 'p', width: 100, height: 20" + keys +
        ");"
        "CPushButton(view_id: 'ok', button_label: 'OK', default_button: true);";
    return Play(layout, script, [value](Window& window) { Fill(window, value); });
  }

  static void Fill(Window& window, std::uint32_t value) {
    auto* popup = window.Find<CRadioPopup>("p");
    popup->AddItem("One", false, false);
    popup->AppendItem(
        std::make_unique<CRadioPopupItem>(popup, CString(), CRadioPopupItem::kSeparator), false,
        false);
    for (const char* text : {"Three", "Four", "Five"}) popup->AddItem(text, false, false);
    // Items are numbered from 1 and the separator counts, so 4 is Four.
    popup->SetItemEnabled(4, false, false);
    // Set without a report, so the log of a script starts empty; the items must exist by now.
    popup->SetValue(value, false);
  }
};

TEST_F(CRadioPopupTest, TellsOfAChoice) {
  // With the list closed, Down chooses at once: from 1 it goes to 3, then past the disabled 4 to
  // 5, and a third press changes nothing. With the list open, moving reports nothing until Enter,
  // and Escape drops the choice. A click at y 38 hits the first row, and one 17 pixels lower the
  // separator.
  const struct {
    const char* script;
    std::uint32_t value;
    const char* log;
  } cases[] = {
      {"key F4\nkey Down\nkey Enter", 1, "p:2 1>3"},  // past the separator
      {"key F4\nkey Down\nkey Down\nkey Up\nkey Up\nkey Down\nkey Enter", 1, "p:2 1>3"},
      {"key F4\nkey Down\nkey Escape", 1, ""},
      {"key F4\nkey Enter", 3, ""},
      {"key Down\nkey Down\nkey Down", 1, "p:2 1>3, p:2 3>5"},
      {"key Up", 1, ""},
      {"click 50 20\nclick 50 38", 3, "p:2 3>1"},
      {"click 50 20\nclick 50 55", 3, ""},  // on the separator
      {"click 50 20\nclick 200 200", 3, ""},
      {"key Enter", 3, "ok"},
  };
  for (const auto& [script, value, log] : cases)
    EXPECT_EQ(Choose(script, "", value), log) << script;
  // Without this key, choosing the current item again is silent, as in the F4 and Enter case
  // above.
  EXPECT_EQ(Choose("key F4\nkey Enter", ", radio_report_all: true", 3), "p:2 3>3");
}

TEST_F(CRadioPopupTest, KeepsItsItemWhileOthersComeAndGo) {
  Play("CRadioPopup(view_id: 'p', width: 100, height: 20);", "", [](Window& window) {
    Fill(window, 3);
    auto* popup = window.Find<CRadioPopup>("p");
    popup->SetItemData(3, 7);
    // The new first item moves the others up by one: the value goes from 3 to 4, the data 7 goes
    // along, the separator becomes 3 and the disabled item 5.
    popup->PrependItem(std::make_unique<CRadioPopupItem>(popup, "Zero"), true, false);
    EXPECT_EQ(popup->GetValue(), 4U);
    EXPECT_EQ(popup->GetItemData(4), 7U);
    EXPECT_TRUE(popup->IsItemSeparator(3) && !popup->IsItemSeparator(4));
    EXPECT_TRUE(popup->IsItemEnabled(4) && !popup->IsItemEnabled(5));
    const auto shown = [popup] {
      return SendMessageW(popup->GetNativeControl(), CB_GETCURSEL, 0, 0);
    };
    // The native combo box counts from 0, so its 3 is item 4.
    EXPECT_EQ(shown(), 3);
    popup->SetItemText(4, "$$$/Test/Three=Drei", true);
    // The part up to the equals sign is a key and does not show in the text.
    EXPECT_EQ(std::string(popup->GetItemText(4).GetUTF8()), "Drei");
    EXPECT_EQ(shown(), 3);
    popup->RemoveItem(4, true, false);  // the one before it becomes current
    // Item 3 is the separator, so removing can make current what a user could not choose.
    EXPECT_EQ(popup->GetValue(), 3U);
    // Five items are left before this call and four after it, so a number past the end still
    // removes one.
    popup->RemoveItem(99, false, false);
    EXPECT_EQ(popup->GetItemCount(), 4U);
    popup->RemoveAllItems(true, false);
    EXPECT_EQ(popup->GetValue(), 0U);
    EXPECT_EQ(popup->GetItemText(1).GetLength(), 0U);
  });
}

TEST_F(CRadioPopupTest, DrawsItsItems) {
  const auto fill = [](Window& window) {
    Fill(window, 3);
    auto* popup = window.Find<CRadioPopup>("p");
    for (std::uint32_t number : {1, 3, 4}) {
      popup->GetItem(number)->SetIcon(*CDrawTools::Get()->GetEyeIcon(), false);
      popup->GetItem(number)->SetIconSpace(18, false);
      popup->GetItem(number)->SetIndent(number == 3 ? 10 : 0, false);
    }
  };
  Play("CRadioPopup(view_id: 'p', width: 120, radio_custom_items: true);",
       "key F4\nkey Down" + DesktopShot("radio-popup-items"), fill);
  // The list stands on the desktop.
  const SavedPicture picture("radio-popup-items");
  Looks looks;
  // Five rows of 17 pixels, from 82 to 167. Looks gives a letter to each new appearance, so
  // "abcde" means that no two rows look alike.
  for (int y = 82; y < 167; y += 17) looks.Add(picture, CRect{62, y, 179, y + 17}, 0);
  EXPECT_EQ(looks.Take(), "abcde");
}

TEST_F(CRadioPopupTest, ShowsWhatCannotBeChosen) {
  const auto fill = [](Window& window) {
    // Five is current, which keeps the highlight off the rows compared below.
    Fill(window, 5);
    window.Find<CRadioPopup>("p")->SetItemText(4, "One", false);
  };
  Play("CRadioPopup(view_id: 'p', width: 120);", "key F4" + DesktopShot("radio-popup"), fill);
  const SavedPicture picture("radio-popup");
  Looks looks;
  for (const int row : {0, 1, 3}) {
    looks.Add(picture, CRect{62, 82 + 17 * row, 179, 99 + 17 * row}, 0);
  }
  EXPECT_EQ(looks.Take(), "abc");  // an item, a separator, and a disabled item of the same name
}

// With an item or without one.
TEST_F(CRadioPopupTest, IsGreyAllOverWhileDisabled) {
  for (const std::uint32_t value : {0, 1}) {
    // substr drops the first character of the shot command, which elsewhere separates it from the
    // commands before it.
    Play("CRadioPopup(view_id: 'p', width: 120, height: 20);",
         DesktopShot("radio-popup-disabled").substr(1), [value](Window& window) {
           Fill(window, value);
           window.Find<CRadioPopup>("p")->SetEnabled(false);
         });
    const SavedPicture picture("radio-popup-disabled");
    const std::uint32_t grey = picture.At(55, 55);  // the window's own
    // Three heights across the control, so that a field or button painted in another colour shows
    // up at one of them.
    for (const int y : {62, 70, 77}) EXPECT_EQ(picture.At(150, y), grey) << value << ' ' << y;
  }
}

}  // namespace
}  // namespace Vantor
