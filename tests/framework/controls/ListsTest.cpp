// List boxes, combo boxes and the menu of a switch pane's cases.
#include <set>

#include "framework/controls/CComboBox.h"
#include "framework/controls/CListBox.h"
#include "framework/controls/CSwitchPopup.h"
#include "framework/draw/CDrawTools.h"
#include "framework/draw/CSystemPort.h"
#include "framework/panes/CSwitchPane.h"
#include "tests/support/ControlsTest.h"

namespace Vantor {
namespace {

// A list item whose only content is its text, so that the tests know its size in advance.
struct Name : CListBoxItem {
  explicit Name(const char* text) : text(text) {}
  // Counts 8 pixels for each character and gives no height of its own. The cells then take the
  // width of the widest item and the height that the list itself has for items.
  CPoint GetSize() const override { return {static_cast<std::int32_t>(text.GetLength()) * 8, 0}; }
  void Draw(CCellSheet& sheet, std::int32_t index, const CRect& cell, const CRect& frame,
            CCellDamage& damage) override {
    // The order matters: the cell comes first, the selection fill covers it, and the text goes on
    // top. Filling any later would hide the text.
    sheet.DrawCell(index, cell, frame, damage);
    CDrawTools& tools = *CDrawTools::Get();
    CFont font = *sheet.GetFont();
    if (IsSelected()) {
      sheet.GetPort()->FillRect(cell, *tools.GetSelectionBrush());
      // The colour is set on the local font object, not through the sheet's pointer.
      font.SetColor(*tools.GetSelectedTextColor());
    }
    sheet.GetPort()->DrawTextInRect(text, cell, font, kAlign_Left, kAlign_Center);
  }
  CString text;
};

class ListsTest : public ControlsTest {
 protected:
  // Gives the combo box 'c' three items, counted from 1. The third, Gamma, is disabled, so a test
  // can show that neither typing nor the arrow keys choose it.
  static void FillCombo(Window& window) {
    auto* combo = window.Find<CComboBox>("c");
    for (const char* text : {"Alpha", "Beta", "Gamma"}) combo->AddItem(text, false, false);
    combo->SetItemEnabled(3, false, false);
  }
};

TEST_F(ListsTest, KeepTheirItemsByPosition) {
  const std::string layout = "CListBox(view_id: 'l', width: 120, height: 60);";
  // Positions 0 and 99 lie outside the valid ones, yet neither item gets lost: three named items
  // and nine doors make the 12 counted below.
  const auto fill = [](Window& window) {
    auto* list = window.Find<CListBox>("l");
    list->InsertItem(std::make_unique<Name>("Floor"), 0, true, false);
    list->InsertItem(std::make_unique<Name>("Wall"), 99, true, false);
    list->PrependItem(std::make_unique<Name>("A very long ceiling"), true, false);
    for (int i = 0; i < 9; ++i) list->AppendItem(std::make_unique<Name>("Door"), false, false);
    list->Rebuild(false);
  };
  Play(layout, "", fill, [](Window& window) {
    auto* list = window.Find<CListBox>("l");  // still full after the window was completed
    EXPECT_EQ(list->GetItemCount(), 12U);
    // "A very long ceiling" has 19 characters, so the widest cell is 19 * 8 = 152 pixels.
    EXPECT_EQ(list->GetCellSize(), (CPoint{19 * 8, list->GetItemHeight()}));
    // This selection is the one that reaches the log, as "l:2".
    list->SelectPosition(3, true);
    EXPECT_EQ(list->GetSelectedPosition(), 3U);
    EXPECT_EQ(window.log, "l:2");
    // Position 0 names no row, but after this call the list has no selected position any more and
    // answers 0.
    list->RemoveItem(0, true, false);
    EXPECT_EQ(list->GetSelectedPosition(), 0U);
    // Looking up an item by position and asking for its position must lead back to the same
    // number.
    EXPECT_EQ(list->GetPositionOf(list->GetItemAt(2)), 2U);
    // A position past the end selects nothing and leaves the answer at 0.
    list->SelectPosition(99, false);
    EXPECT_EQ(list->GetSelectedPosition(), 0U);
    list->RemoveAllItems(false);
    // Removing from an empty list must do no harm, and the count stays 0.
    list->RemoveItem(1, true, false);
    EXPECT_EQ(list->GetItemCount(), 0U);
  });
  // The click selects and is logged once; turning the wheel afterwards adds nothing to the log.
  EXPECT_EQ(Play(layout, "click 40 35\nwheel -1" + Shot("list-box"), fill), "l:2");
}

// What is typed names an item, in any case.
TEST_F(ListsTest, AreTypedInto) {
  const std::string layout =
      "CComboBox(view_id: 'c', width: 120, combo_editable: true);"
      "CPushButton(view_id: 'ok', button_label: 'OK', default_button: true);";
  // In the log, 1 comes when the keyboard arrives and 5 when it leaves. A plain "c:2" stands for
  // one typed letter, and "c:2 0>2" for a change of the item from none to the second. Typing
  // "beta" thus gives four plain entries and then 0>2. "gamma" gives five and no change, because
  // that item is disabled. The third Down key stops at 2 for the same reason.
  const struct {
    const char* script;
    const char* log;
  } cases[] = {
      {"type be\ntype ta", "c:1, c:2, c:2, c:2, c:2, c:2 0>2, c:5"},
      {"type gamma\nkey Enter", "c:1, c:2, c:2, c:2, c:2, c:2, c:5, c, c:5"},
      {"key Down\nkey Down\nkey Down\nkey Up", "c:1, c:2 0>1, c:2 1>2, c:2 2>1, c:5"},
      {"click 120 20\nclick 60 38", "c:1, c:5, c:1, c:2 0>1, c:5"},
      {"type eta\nclick 13 20\ntype b", "c:1, c:2, c:2, c:2, c:2, c:2 0>2, c:5"},
  };
  for (const auto& [script, log] : cases) {
    EXPECT_EQ(Play(layout, script, FillCombo), log) << script;
  }
  // Plays a script on the filled combo box and checks both halves of its state: the number of the
  // item and the text in the field, which need not be spelled alike.
  const auto expect = [&](const char* script, std::uint32_t number, const char* text) {
    Play(layout, script, FillCombo, [=](Window& window) {
      EXPECT_EQ(window.Find<CComboBox>("c")->GetValue(), number);
      EXPECT_EQ(std::string(window.Find<CComboBox>("c")->GetEditText().GetUTF8()), text);
    });
  };
  // A choice from the list brings the item's own spelling into the field.
  expect("click 120 20\nclick 60 38", 1, "Alpha");
  // Enter takes item 2, but the text keeps the small letter that was typed.
  expect("type beta\nkey Alt+Down\nkey Enter", 2, "beta");  // the list opens at what was typed
}

TEST_F(ListsTest, ShowWhatIsTyped) {
  const std::string layout = "CComboBox(width: 120, combo_editable: true);";
  Looks looks;
  for (const char* script : {"", "type Alpha", "type Beta"}) {
    // Each pass saves its picture under the same name, so it has to be read before the next pass
    // replaces it.
    Play(layout, script + Shot("combo-typed"));
    looks.Add(SavedPicture("combo-typed"), CRect{10, 10, 130, 29});
  }
  // Looks gives a new letter to each new look, so "abc" means that the empty field and the two
  // texts all differ.
  EXPECT_EQ(looks.Take(), "abc");

  // The text stays in front also in another window.
  Play("CComboBox(view_id: 'c', width: 120, combo_editable: true);", "", {}, [](Window& window) {
    auto* combo = window.Find<CComboBox>("c");
    Window other(&window);
    other.Open();
    // The combo box leaves its first window before it joins the other. Its text field is a system
    // window of its own and must follow into the new parent.
    window.RemoveSubview(combo);
    other.AddSubview(combo);
    const HWND field = combo->GetSubview(0)->GetFocusWindow();
    // GW_HWNDPREV finds the window just above in the stacking order, which has to be the text
    // field, or the native control would cover it.
    EXPECT_EQ(GetWindow(combo->GetNativeControl(), GW_HWNDPREV), field);
    EXPECT_EQ(GetParent(field), other.GetHandle());
  });

  // One without an identifier keeps quiet about Enter.
  EXPECT_EQ(Play(layout + "CPushButton(view_id: 'ok', button_label: 'OK', default_button: true);",
                 "type a\nkey Enter"),
            "ok");
}

// The text goes with the item that it names; one of its own stays.
TEST_F(ListsTest, ShowTheCurrentItemsText) {
  Play("CComboBox(view_id: 'c', width: 120, combo_editable: true);", "", FillCombo,
       [](Window& window) {
         auto* combo = window.Find<CComboBox>("c");
         const auto text = [combo] { return std::string(combo->GetEditText().GetUTF8()); };
         combo->SetValue(2, false);
         // Removing the current item, Beta, makes the one before it current, and the field shows
         // Alpha.
         combo->RemoveItem(2, true, false);
         EXPECT_EQ(text(), "Alpha");
         // Only the disabled Gamma is left now, and the field becomes empty instead of showing it.
         combo->RemoveItem(1, true, false);
         EXPECT_EQ(text(), "");
         combo->SetEditText("Other", false, false);
         combo->AddItem("Delta", true, false);
         EXPECT_EQ(text(), "Other");
         // Position 0 asks for the field's own text. Gamma answers to 1, since the two items
         // before it are gone.
         EXPECT_EQ(combo->GetItemOrEditText(0), CString("Other"));
         EXPECT_EQ(combo->GetItemOrEditText(1), CString("Gamma"));
       });
}

TEST_F(ListsTest, LetItemsDrawThemselves) {
  // Draws as usual and notes its text in a set that the test owns. The set must outlive the items,
  // and repeated drawing leaves no extra trace in it.
  struct Item : CRadioPopupItem {
    Item(CRadioPopup* popup, const char* text, std::set<std::string>& drawn)
        : CRadioPopupItem(popup, text), drawn(drawn) {}
    void Draw(CRadioPort& port, const CRect& rect, const DRAWITEMSTRUCT& request) override {
      CRadioPopupItem::Draw(port, rect, request);
      drawn.insert(std::string(GetText().GetUTF8()));
    }
    std::set<std::string>& drawn;
  };
  // Builds a combo box with self-drawing items, plays the script and returns the names of those
  // drawn. The set is local, so it is returned only after Play is done with the window.
  const auto play = [](const std::string& keys, const std::string& script) {
    std::set<std::string> drawn;
    Play("CComboBox(view_id: 'c', width: 120, combo_custom_items: true" + keys + ");", script,
         [&drawn](Window& window) {
           auto* combo = window.Find<CComboBox>("c");
           for (const char* text : {"Alpha", "Beta"}) {
             combo->AppendItem(std::make_unique<Item>(combo, text, drawn), true, false);
           }
           combo->SetValue(2, false);
         });
    return drawn;
  };
  const std::set<std::string> all = {"Alpha", "Beta"};
  // While the list is closed, only the current item is drawn; opening it draws both.
  EXPECT_EQ(play("", "wait 100"), std::set<std::string>{"Beta"});
  for (const auto& [keys, name] : {std::pair{"", "combo-items"},
                                   std::pair{", combo_editable: true", "combo-items-editable"}}) {
    EXPECT_EQ(play(keys, "click 120 20\nwait 100" + DesktopShot(name)), all);
  }
}

TEST_F(ListsTest, SwitchCases) {
  // The static text between the cases is no case, so the menu has two items, and 'two' is number
  // 2.
  const std::string layout = R"(
    CSwitchPopup(view_id: 'p', width: 100, switch_id: 's');
    CSwitchPane(view_id: 's', case_id: 'one', width: 100, height: 50) {
      CCasePane(view_id: 'one', title: '$$$/Test/One=Eins');
      CStaticText(text: 'No case');
      CCasePane(view_id: 'two', title: 'Zwei');
    }
  )";
  EXPECT_EQ(Play(layout, "key Down", {},
                 [](Window& window) {
                   auto* popup = window.Find<CSwitchPopup>("p");
                   EXPECT_EQ(popup->GetItemCount(), 2U);
                   // Of a title in the form '$$$/key=text', the menu shows what follows the equals
                   // sign.
                   EXPECT_EQ(std::string(popup->GetItemText(1).GetUTF8()), "Eins");
                   EXPECT_EQ(popup->GetCurrentCaseID(), CObjID("two"));
                   // Selecting by identifier and by index, which counts from 1, must agree on the
                   // same case.
                   popup->SelectCaseID(CObjID("one"));
                   EXPECT_EQ(popup->GetValue(), 1U);
                   popup->SelectCaseIndex(2);
                   EXPECT_EQ(popup->GetCurrentCaseID(), CObjID("two"));
                 }),
            "p:2 1>2");
}

}  // namespace
}  // namespace Vantor
