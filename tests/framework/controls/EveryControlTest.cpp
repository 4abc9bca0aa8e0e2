// Every control that layouts build, in a few windows, and a person who uses one after the other.
// What was typed or chosen is then its value, and is seen: the control looks as one that a program
// has given that value, and not as it did before. Nothing is left around it.
//
// Only classes without anything to type or choose are missing, such as progress bars.
//
// Pictures: build/pictures/every-*.png.
#include <sstream>

#include "framework/controls/CComboBox.h"
#include "framework/controls/CEditNumber.h"
#include "framework/controls/CFlyoutPopup.h"
#include "framework/controls/CIconButton.h"
#include "framework/controls/CListBox.h"
#include "framework/controls/CMenuBarPane.h"
#include "framework/controls/CSizeBar.h"
#include "framework/controls/CSwitchPopup.h"
#include "framework/controls/CTabbedFrame.h"
#include "framework/controls/CToolButton.h"
#include "framework/controls/CToolGrid.h"
#include "framework/controls/CZoomPanel.h"
#include "framework/draw/CDrawTools.h"
#include "framework/menus/CMenu.h"
#include "framework/panes/CGroupPane.h"
#include "framework/panes/CListSheet.h"
#include "framework/panes/CStaticText.h"
#include "framework/panes/CZoomPane.h"
#include "tests/support/ControlsTest.h"

namespace Vantor {
namespace {

std::string Text(const CString& text) { return std::string(text.GetUTF8()); }
// Two decimals at most and no zeros at the end, as the tables expect: 5.5 gives 5.5 and 42.0 gives
// 42. Counts and button values come through here too, turned into a double.
std::string Text(double number) { return Text(FormatNumber(number, 2, false)); }

// Sheets whose names are edited in place, after a double click.
template <typename Sheet>
struct NameSheet : Sheet {
  using Sheet::Sheet;

  // Just the address of the name is kept, so the name has to stay where it is until the edit ends;
  // OnSheetValue then writes the text back through it.
  void Edit(CString& name, const CRect& area) {
    edited = &name;
    field = this->StartEdit(area, *CDrawTools::Get()->GetUIFont(), name, kAlign_Left, true);
  }
  void DrawName(const CString& name, CRect area, bool isSelected) {
    CDrawTools& tools = *CDrawTools::Get();
    this->GetPort()->FillRect(area,
                              isSelected ? *tools.GetSelectionBrush() : *tools.GetWhiteBrush());
    area.left += 2;
    this->GetPort()->DrawTextInRect(name, area, *tools.GetUIFont(), kAlign_Left, kAlign_Center);
  }
  bool OnSheetValue(const CValueMessage& message) override {
    // The text is taken over at the end of the edit and not at each key, so until then the sheet
    // still holds the old name.
    if (message.GetID() == kSheetEditField && message.GetCode() == kValueEditEnds) {
      *edited = field->GetText();
    }
    return true;
  }
  CString* edited = nullptr;
  CEditString* field = nullptr;
};

// Lists, trees and radio popups are filled from these, in this order, and the tables count on it:
// 2 Floor is the second name, and key End in a popup reaches Ceiling.
constexpr const char* kNames[] = {"Wall", "Floor", "Ceiling"};

struct NameList : NameSheet<CListBox> {
  struct Name : CListBoxItem {
    explicit Name(const char* text) : text(text) {}
    CPoint GetSize() const override { return {80, 0}; }
    void Draw(CCellSheet& sheet, std::int32_t, const CRect& cell, const CRect&,
              CCellDamage& damage) override {
      dynamic_cast<NameList&>(sheet).DrawName(text, cell, IsSelected());
      // Takes the cell out of what is still to be painted, so that the list does not fill over the
      // name just drawn.
      damage.rest.Subtract(cell, damage.rest);
    }
    bool MultiClick(CCellSheet& sheet, const CMouseButtonEvent&, std::uint32_t, std::int32_t index,
                    CPoint) override {
      dynamic_cast<NameList&>(sheet).Edit(text, sheet.GetCellRect(sheet.CellFromIndex(index)));
      return true;
    }
    CString text;
  };
  NameList(CView* parent, CViewParams& params) : NameSheet(parent, params) {
    for (const char* name : kNames) AppendItem(std::make_unique<Name>(name), false, false);
    Rebuild(false);
  }
  CString& NameAt(std::uint32_t number) { return dynamic_cast<Name&>(*GetItemAt(number)).text; }
};
// Makes the class known to layouts under this name, so that a table can write NameList(@, width:
// 100). As a global it is there before the first test runs.
const OwnBuilder<NameList, CListBox> listBuilder("NameList");

struct NameTree : NameSheet<CListSheet> {
  struct Name : CListSheetSlot {
    explicit Name(const char* text) : text(text) {}
    CPoint MeasureRow() override { return {80, 16}; }
    void DrawContent(CListSheet& sheet, const CRect& row, std::int32_t) override {
      dynamic_cast<NameTree&>(sheet).DrawName(text, row, IsSelected());
    }
    bool MultiClick(CListSheet& sheet, const CMouseButtonEvent&, std::uint32_t, CPoint) override {
      CRect row;
      GetRowRect(sheet, row);
      dynamic_cast<NameTree&>(sheet).Edit(text, row);
      return true;
    }
    CString text;
  };
  NameTree(CView* parent, CViewParams& params) : NameSheet(parent, params) {
    for (const char* name : kNames) {
      GetRoot()->AppendChild(std::make_unique<Name>(name), false, false);
    }
  }
  // number counts from 1, as in the tables, while the children of the root count from 0.
  CString& NameAt(std::uint32_t number) {
    return dynamic_cast<Name&>(*GetRoot()->GetChild(number - 1)).text;
  }
};
const OwnBuilder<NameTree, CListSheet> treeBuilder("NameTree");

// How a program reads and sets what a control holds.
struct Access {
  // fits has to be asked first: get and set cast to the class by reference and throw std::bad_cast
  // at a view of another one.
  std::function<bool(const CView&)> fits;
  std::function<std::string(CView&)> get;
  std::function<void(CView&, const std::string&)> set;
};

template <typename Control>
Access To(std::string (*get)(Control&), void (*set)(Control&, const std::string&)) {
  // Wraps functions for one class into functions for any CView. The caller has to name Control,
  // because the lambdas in the table below must first be converted to these function pointers and
  // the compiler cannot deduce the class through that.
  return {
      [](const CView& view) { return dynamic_cast<const Control*>(&view) != nullptr; },
      [get](CView& view) { return get(dynamic_cast<Control&>(view)); },
      [set](CView& view, const std::string& value) { set(dynamic_cast<Control&>(view), value); }};
}

std::uint32_t FindText(const CRadioPopup& popup, const std::string& text) {
  // Runs from the last item down, so 0 comes out when no item has the text, and of two equal items
  // the later one wins. With Wall, Floor and Ceiling the text Floor gives 2 and Loft gives 0.
  std::uint32_t number = popup.GetItemCount();
  while (number > 0 && Text(popup.GetItemText(number)) != text) --number;
  return number;
}

CToolButton& ToolAt(const CToolGrid& grid, std::uint32_t index) {
  return dynamic_cast<CToolButton&>(*grid.GetSubview(index));
}

// "2 Floor": the selected name with its number.
template <typename Sheet>
std::uint32_t SetName(Sheet& sheet, const std::string& value) {
  // stoi stops at the blank, and the name begins one after it: 2 Floor gives the number 2 and the
  // name Floor. The name replaces the one in the sheet, as an edit by hand would, and the number
  // is returned for the selection.
  const auto number = static_cast<std::uint32_t>(std::stoi(value));
  sheet.NameAt(number) = CString(value.substr(value.find(' ') + 1).c_str());
  return number;
}

const Access& AccessTo(const CView& view) {
  // The first entry that fits is taken, so a class has to stand before the one it is derived from:
  // CComboBox and CSwitchPopup are also radio popups, and behind CRadioPopup they would never be
  // reached. The table is built at the first call and stays, so the reference given out remains
  // valid.
  static const Access all[] = {
      To<CComboBox>([](CComboBox& box) { return Text(box.GetItemOrEditText(box.GetValue())); },
                    [](CComboBox& box, const std::string& text) {
                      // FindText gives 0 for a text that is no item, and then the text goes into
                      // the edit part: Floor selects item 2, Loft is written as free text.
                      box.SetValue(FindText(box, text), false);
                      if (box.GetValue() == 0) box.SetEditText(text.c_str(), false, false);
                    }),
      To<CSwitchPopup>(
          [](CSwitchPopup& popup) { return Text(popup.GetItemText(popup.GetValue())); },
          [](CSwitchPopup& popup, const std::string& text) {
            popup.SelectCaseIndex(FindText(popup, text));
            popup.SyncCase();
          }),
      To<CRadioPopup>([](CRadioPopup& popup) { return Text(popup.GetItemText(popup.GetValue())); },
                      [](CRadioPopup& popup, const std::string& text) {
                        popup.SetValue(FindText(popup, text), false);
                      }),
      To<CEditNumber>(
          [](CEditNumber& field) { return Text(field.GetValue()); },
          [](CEditNumber& field, const std::string& value) { field.SetValue(std::stod(value)); }),
      To<CEditString>(
          [](CEditString& field) { return Text(field.GetText()); },
          [](CEditString& field, const std::string& text) { field.SetText(text.c_str()); }),
      To<CStaticText>(
          [](CStaticText& label) { return Text(label.GetText()); },
          [](CStaticText& label, const std::string& text) { label.SetText(text.c_str(), false); }),
      To<CButtonControl>([](CButtonControl& button) { return Text(button.GetValue()); },
                         [](CButtonControl& button, const std::string& value) {
                           button.SetValue(static_cast<EButtonValue>(std::stoi(value)));
                         }),
      To<CSliderControl>([](CSliderControl& slider) { return Text(slider.GetValue()); },
                         [](CSliderControl& slider, const std::string& value) {
                           slider.AssignValue(std::stod(value));
                         }),
      To<CGroupPane>(
          [](CGroupPane& group) {
            // A group's value is the id of the chosen button, but the tables want its place from
            // 0: with the second button chosen the loop stops at 1. If no subview has that id, the
            // count of subviews comes out, which matches no place.
            std::uint32_t index = 0;
            while (index < group.CountSubviews() &&
                   group.GetSubview(index)->GetID() != group.GetValue()) {
              ++index;
            }
            return Text(index);
          },
          [](CGroupPane& group, const std::string& index) {
            group.SetValue(group.GetSubview(std::stoi(index))->GetID());
          }),
      To<CToolGrid>(
          [](CToolGrid& grid) {
            // The loop ends at the first checked button, so the grid has to hold the button of the
            // current tool.
            std::uint32_t index = 0;
            while (!ToolAt(grid, index).IsChecked()) ++index;
            return Text(index);
          },
          [](CToolGrid& grid, const std::string& index) {
            CToolButton& button = ToolAt(grid, std::stoi(index));
            button.GetToolSet()->SetCurrentTool(button.GetTool());
          }),
      To<CTabbedFrame>([](CTabbedFrame& tabs) { return Text(tabs.GetCurrentTab()->GetTitle()); },
                       [](CTabbedFrame& tabs, const std::string& title) {
                         // Unlike FindText this stops at 1 without comparing, so a title that no
                         // tab has selects the first tab.
                         std::uint32_t index = tabs.CountCases();
                         while (index > 1 && Text(tabs.GetTab(index)->GetTitle()) != title) --index;
                         tabs.SelectTab(index);
                       }),
      To<NameList>(
          [](NameList& list) {
            const std::uint32_t number = list.GetSelectedPosition();
            return number ? Text(number) + " " + Text(list.NameAt(number)) : "";
          },
          [](NameList& list, const std::string& name) {
            list.SelectPosition(SetName(list, name), false);
          }),
      To<NameTree>(
          [](NameTree& tree) {
            CListSheetSlot* row = tree.GetFocusRow();
            // IndexOfChild counts from 0. Adding 1 brings the row to the numbers of the tables and
            // leaves 0 free for no row at all.
            const std::uint32_t number = row ? tree.GetRoot()->IndexOfChild(row) + 1 : 0;
            return number ? Text(number) + " " + Text(tree.NameAt(number)) : "";
          },
          [](NameTree& tree, const std::string& name) {
            tree.SetFocusRow(tree.GetRoot()->GetChild(SetName(tree, name) - 1), false);
          }),
      To<CSizeBar>(
          [](CSizeBar& bar) { return Text(bar.GetPosition()); },
          [](CSizeBar& bar, const std::string& place) { bar.SetPosition(std::stoi(place)); }),
      To<CZoomPane>(
          [](CZoomPane& pane) { return Text(pane.GetZoom()); },
          [](CZoomPane& pane, const std::string& zoom) { pane.SetZoom(std::stod(zoom)); }),
      To<CScrollPane>([](CScrollPane& pane) { return Text(pane.GetScrollPosition().y); },
                      [](CScrollPane& pane, const std::string& y) {
                        pane.ScrollTo({0, std::stoi(y)}, true);
                      }),
  };
  for (const Access& access : all) {
    if (access.fits(view)) return access;
  }
  // Reached when a table gives '@' to a view whose class has no entry above. A new kind of control
  // needs its entry there before a table can use it.
  throw std::runtime_error("this view holds nothing");
}

class EveryControlTest : public ControlsTest {
 protected:
  struct Line {
    std::string layout;
    std::string script;
    std::string value;
  };

  // One control a line: its layout, what a person does with it, and the value that it then has. A
  // line without a value goes on in the next one.
  //
  // In the layout '@' stands for a name, and "(@" gives it to a control: to that whose value it is.
  // Where none has it, a label below them has. It shows what they command: the rest of the
  // command's name, after '@/'. Places in the script are from the upper left corner.
  static std::vector<Line> ReadTable(const std::string& table) {
    // The last entry is the one being filled. A new one is opened after each full line, so an
    // empty one is left at the end and taken off again; layout text after the last script would go
    // with it.
    std::vector<Line> lines(1);
    std::istringstream text(table);
    for (std::string line; std::getline(text, line);) {
      std::string& layout = lines.back().layout;
      const std::size_t script = line.find(" | ");
      const std::string part = line.substr(0, script);
      // Blanks before the separator are dropped. For a blank line find_last_not_of gives npos, and
      // npos + 1 is 0, so nothing is added.
      layout += part.substr(0, part.find_last_not_of(' ') + 1);
      if (script == std::string::npos) continue;
      const std::size_t value = line.rfind(" | ");
      if (!layout.ends_with("}")) layout += ";";
      for (std::size_t at; (at = layout.find("(@")) != std::string::npos;) {
        // The closing quote goes in first, behind at, so that at still points to the bracket for
        // the second insert. CEditString(@, height: 34) becomes CEditString(view_id: '@', height:
        // 34), and (@/go) becomes (view_id: '@/go'). After that no (@ is left there, which ends
        // the loop.
        layout.insert(layout.find_first_of(",)", at), "'");
        layout.insert(at + 1, "view_id: '");
      }
      // '@/go' does not match, since no quote follows its @, so a push button that sends a command
      // gets a label, while a field called '@' is read itself.
      if (layout.find("'@'") == std::string::npos) layout += kLabel;
      // The first separator ends the layout and the last one starts the value. In A | click 1 2 |
      // 3 they are at 1 and 13, so the script is 13 - 1 - 3 = 9 characters long, from 4 on, and
      // the value begins at 16.
      lines.back().script = line.substr(script + 3, value - script - 3);
      lines.back().value = line.substr(value + 3);
      lines.emplace_back();
    }
    lines.pop_back();
    return lines;
  }

  EveryControlTest() {
    for (const char* name : {"hand", "zoom"}) {
      tools_.push_back(std::make_unique<CTool>(
          &group_, (std::string("TB_") + name + ".png").c_str(), CObjID(name)));
    }
  }

  // The parameters are those of all controls of the table.
  void PlayAll(const std::string& name, const CPoint& cell, const std::string& parameters,
               const std::string& table) {
    const std::vector<Line> lines = ReadTable(table);
    // The field rest belongs to no line of the table. The pause below clicks into it, which takes
    // the keyboard away from the control used last.
    std::string layout = parameters + "CEditString(view_id: 'rest', width: 100, height: 20);";
    std::string script;
    for (std::size_t i = 0; i < lines.size(); ++i) {
      layout += Name("CFramePane(view_id: '@/cell', width: " + std::to_string(cell.x) +
                         ", height: " + std::to_string(cell.y) + ", child_vertical: align_top) {" +
                         lines[i].layout + "}",
                     i);
      // The script is moved by GetPlace, and Prepare puts the cell's frame at the same place. If
      // one of the two changes alone, the mouse misses the controls.
      script += Shift(lines[i].script, GetPlace(i, cell));
    }
    const std::string cues = "key Alt+X\n";  // from now on the letters that buttons listen to show
    // The keyboard is in the window's own field, the mouse nowhere, and all has come to rest.
    const std::string pause = "click 100 20\nmove 300 5\nwait 500";
    const auto control = [](Window& window, std::size_t i) -> CView& {
      return *window.Find<CView>(Name("@", i).c_str());
    };

    Play(
        layout, cues + pause + Shot(name + "-before") + script + pause + Shot(name),
        [&](Window& window) { Prepare(window, lines.size(), cell); },
        [&](Window& window) {
          // The values are read after the whole script, so a control must also have kept its value
          // while those after it were used.
          for (std::size_t i = 0; i < lines.size(); ++i) {
            CView& view = control(window, i);
            EXPECT_EQ(AccessTo(view).get(view), lines[i].value) << lines[i].layout << "\n"
                                                                << lines[i].script;
          }
        });
    // The tools live in the fixture and not in the window, so the choice made in the first round
    // would still hold in the second. The first tool is made current again before that window is
    // built.
    group_.SetCurrentTool(tools_.front().get());
    Play(
        layout, cues + pause + Shot(name + "-set"),
        [&](Window& window) {
          Prepare(window, lines.size(), cell);
          for (std::size_t i = 0; i < lines.size(); ++i) {
            CView& view = control(window, i);
            AccessTo(view).set(view, lines[i].value);
          }
        },
        [&](Window& window) {
          const SavedPicture before(name + "-before"), used(name), set(name + "-set");
          for (std::size_t i = 0; i < lines.size(); ++i) {
            const CPane& place = *window.Find<CPane>(Name("@/cell", i).c_str());
            const CRect rect = place.LocalToContext(place.GetBounds());
            Looks looks;
            for (const SavedPicture* picture : {&before, &used, &set}) looks.Add(*picture, rect);
            // abb: the look has changed with use, and it is the same as when a program sets the
            // value. aab would mean that use left nothing to see, abc that something stayed
            // behind, such as a highlight. The whole cell is compared, with the space around the
            // control.
            EXPECT_EQ(looks.Take(), "abb") << lines[i].layout << "\n" << lines[i].script;
          }
        });
  }

 private:
  static constexpr const char* kLabel = "CStaticText(view_id: '@', width: 60, text: '-');";
  static constexpr std::int32_t kColumns = 4;
  static constexpr std::int32_t kGap = 10;
  // Leaves a strip above the cells for the field rest and for the places where the pause clicks
  // and parks the mouse, at heights 20 and 5.
  static constexpr std::int32_t kFirstRow = 40;

  static CPoint GetPlace(std::size_t number, const CPoint& cell) {
    // Four cells a row, filled from the left. Number 5 with cells of 160 by 50 is in column 1 of
    // row 1, both from 0: x = 10 + 1 * 170 = 180 and y = 40 + 1 * 60 = 100.
    const auto index = static_cast<std::int32_t>(number);
    return {kGap + index % kColumns * (cell.x + kGap),
            kFirstRow + index / kColumns * (cell.y + kGap)};
  }

  static std::string Name(std::string text, std::size_t number) {
    // Goes on until no @ is left, so '@/cell' becomes 'control 5/cell'. The new text may not have
    // an @ in it, or the loop would not end.
    for (std::size_t at; (at = text.find('@')) != std::string::npos;) {
      text.replace(at, 1, "control " + std::to_string(number));
    }
    return text;
  }

  // One command a line, in the coordinates of the window.
  static std::string Shift(const std::string& script, const CPoint& place) {
    std::istringstream commands(script);
    std::string shifted;
    for (std::string command; std::getline(commands >> std::ws, command, ';');) {
      std::istringstream words(command);
      std::string word;
      words >> word;
      // drag has two places, click, doubleclick and move have one, and the rest, such as type or
      // key, have none. A new command with a place has to be added here, or its numbers stay those
      // of the cell. For the cell at 180, 100 the command drag 10 28 17 28 becomes drag 190 128
      // 197 128.
      const int places = word == "drag" ? 2 : word.ends_with("click") || word == "move" ? 1 : 0;
      shifted += word;
      for (int i = 0; i < places; ++i) {
        CPoint p;
        words >> p.x >> p.y;
        shifted += " " + std::to_string(p.x + place.x) + " " + std::to_string(p.y + place.y);
      }
      std::string rest;
      std::getline(words, rest);
      shifted += rest + "\n";
    }
    return shifted;
  }

  // What a program gives the controls: items, menus, and answers to their commands.
  void Prepare(Window& window, std::size_t count, const CPoint& cell) {
    Platform::SetMonitorSize(1024, 768);
    // The end of the last column in the last row, also when that row is not full. Six lines give 5
    // / 4 * 4 + 3 = 7, the fourth place of the second row; with cells of 160 by 50 the window is
    // then 690 by 160. count has to be at least 1, since it is unsigned and 1 is taken off.
    const CPoint end = GetPlace((count - 1) / kColumns * kColumns + kColumns - 1, cell) + cell;
    window.SetClientSize(end.x + kGap, end.y + kGap);
    menus_.clear();
    for (std::size_t i = 0; i < count; ++i) {
      auto menu = std::make_unique<CMenu>(CMenuID("menu"), kMenuItem_EnabledByDefault);
      // bar is the entry Plane with the same two commands as menu. It goes into a menu of its own
      // further down, because a menu bar pane is given the menu that holds its entries.
      auto* bar = new CMenu(CMenuID("bar"), kMenuItem_Enabled | kMenuItem_EnabledByDefault);
      bar->SetText("Plane");
      for (const char* item : {"first", "second"}) {
        window.names.push_back(Name(std::string("@/") + item, i));
        const CCommandID id(window.names.back().c_str());
        new CCommandItem(menu.get(), item, id, kMenuItem_EnabledByDefault);
        new CCommandItem(bar, item, id, kMenuItem_EnabledByDefault);
      }
      menus_.push_back(std::make_unique<CMenu>(CMenuID("bar"), kMenuItem_EnabledByDefault));
      menus_.back()->AppendItem(bar);
      auto& place = *window.Find<CPane>(Name("@/cell", i).c_str());
      const CPoint corner = GetPlace(i, cell);
      place.SetFrame({corner.x, corner.y, corner.x + cell.x, corner.y + cell.y});
      // The controls are given the address of the menu. Moving the unique_ptr into menus_
      // afterwards leaves the menu itself where it is, and menus_ keeps it until the next Prepare.
      Fill(place, *menu, *menus_.back());
      menus_.push_back(std::move(menu));
    }
    window.answer = [&window](const std::string& name) {
      // control 3/second is split into the label control 3 and its new text second. A command for
      // which no label is found changes nothing.
      const std::size_t slash = name.find('/');
      auto* label = window.Find<CStaticText>(name.substr(0, slash).c_str());
      if (label) label->SetText(name.substr(slash + 1).c_str(), true);
    };
  }

  static void Fill(CView& view, CMenu& menu, CMenu& bar) {
    if (auto* popup = dynamic_cast<CRadioPopup*>(&view)) {
      // A switch popup shows the titles of its panes, so it is left as the layout made it. The
      // others start on Wall, which makes Floor or Ceiling a change that can be seen.
      if (!dynamic_cast<CSwitchPopup*>(popup)) {
        for (const char* name : kNames) popup->AddItem(name, false, false);
        popup->SetValue(1, false);
      }
    }
    if (auto* popup = dynamic_cast<CMenuPopup*>(&view)) popup->SetMenu(&menu);
    if (auto* button = dynamic_cast<CIconButtonDropDown*>(&view)) button->SetMenu(&menu);
    if (auto* panel = dynamic_cast<CZoomPanel*>(&view)) panel->SetZoomMenu(&menu);
    if (auto* pane = dynamic_cast<CMenuBarPane*>(&view)) pane->SetBarMenu(&bar);
    for (std::uint32_t i = 0; i < view.CountSubviews(); ++i) Fill(*view.GetSubview(i), menu, bar);
  }

  // The order counts: group_ is given set_, and the tools are given group_. They are made in this
  // order and go in the reverse one, the tools before the group and the group before the set.
  CToolSet set_{CObjID("tools")};
  CToolGroup group_{&set_, CObjID("group")};
  std::vector<std::unique_ptr<CTool>> tools_;
  std::vector<std::unique_ptr<CMenu>> menus_;
};

TEST_F(EveryControlTest, Fields) {
  // The values follow from the steps: with four characters allowed Lofty ends as Loft, Up adds 1
  // to 4.5, and a drag of 7 to the right on the label Size makes 7. In the popup slider Right
  // turns 20 into 21 and Shift+Up adds 10, which gives 31.
  PlayAll("every-field", {160, 50}, "width = 120; slider_value = 20; slider_maximum = 100;", R"(
CEditString(@)                      | click 50 10; type Loft; key Tab | Loft
CEditString(@, text_password: true) | click 50 10; type Loft; key Enter | Loft
CEditString(@, text_align: kAlign_Right, max_characters: 4) | click 50 10; type Lofty | Loft
CEditString(@, height: 34, text_multi_line: true)
                                    | click 50 10; type Under the roof | Under the roof
CEditNumber(@, number_maximum: 100) | click 30 10; type 42 | 42
CEditNumber(@, decimal_number: true, show_plus: true) | click 30 10; type 4.5; key Up | 5.5
CEditNumber(@); CStaticText(text: 'Size', scrub_id: '@') | drag 10 28 17 28 | 7
CEditPopupSlider(@)                 | click 20 10; key Ctrl+A; type 42 | 42
CEditPopupSlider(@)                 | click 110 10; key Right; key Shift+Up; click 110 10 | 31
CEditPopupSlider(@)                 | move 110 10; press; wait 600; move 70 35; release | 60
CEditSlider(@, width: 150, height: 40, text_digits: 3)
                                    | click 130 10; key Ctrl+A; type 42; key Enter | 42
CComboBox(@, combo_editable: true)  | click 50 10; key Ctrl+A; type Loft; key Tab | Loft
CComboBox(@, combo_editable: true)  | click 50 10; key Ctrl+A; type Ceiling; key Enter | Ceiling
CComboBox(@, combo_editable: true)  | click 110 10; key Down; key Enter | Floor
CComboBox(@, combo_editable: true)  | click 50 10; key Down | Floor
CComboBox(@)                        | click 50 10; key Down; key Enter | Floor
CRadioPopup(@)                      | click 50 10; click 50 45 | Floor
CRadioPopup(@)                      | click 50 10; key Escape; key End | Ceiling
CSwitchPopup(@, switch_id: '@/cases');
  CSwitchPane(@/cases, case_id: '@/1', placement: place_offscreen) {
    CCasePane(@/1, title: 'One') { CStaticText(text: 'First'); }
    CCasePane(@/2, title: 'Two') { CStaticText(text: 'Second'); }
  }                                 | click 50 10; key Down; key Enter | Two
)");
}

TEST_F(EveryControlTest, FieldsInPanes) {
  // The field and what is done with it are the same throughout, so a line that fails points to the
  // pane around the field.
  PlayAll("every-container", {160, 40}, "width = 90;", R"(
CPane() { CEditString(@); }            | click 50 10; type Loft; key Tab | Loft
CFramePane() { CEditString(@); }       | click 50 10; type Loft; key Tab | Loft
CCasePane() { CEditString(@); }        | click 50 10; type Loft; key Tab | Loft
CScrollPane() { CEditString(@); }      | click 50 10; type Loft; key Tab | Loft
CScalePane() { CEditString(@); }       | click 50 10; type Loft; key Tab | Loft
CZoomPane() { CEditString(@); }        | click 50 10; type Loft; key Tab | Loft
CGroupPane() { CEditString(@); }       | click 50 10; type Loft; key Tab | Loft
CSwitchPane(case_id: '@/1') {
  CCasePane(@/1) { CEditString(@); } } | click 50 10; type Loft; key Tab | Loft
CScroller(width: 130, height: 38, scroller_attributes: kScroller_XBar) {
  CScrollPane(frame_interior: kInterior_ScrollerPane) { CEditString(@); } }
                                       | click 50 10; type Loft; key Tab | Loft
CTabEnclosurePane(width: 120, height: 24) { CEditString(@); }
                                       | click 50 10; type Loft; key Tab | Loft
CGridPane(width: 94, cell_size_x: 90, cell_size_y: 16, frame_size: 2) {
  CEditString(@, frame_interior: 0); } | click 50 10; type Loft; key Tab | Loft
)");
}

TEST_F(EveryControlTest, Buttons) {
  // What the value is depends on the line: go is read from the label, groups and the grid give a
  // place from 0, and check buttons give their button value. In the group a click on the second
  // button and Down from the first both end at 1.
  PlayAll("every-button", {140, 50}, "icon = 'TB_zoom.png';", R"(
CPushButton(@/go, button_label: 'Press')            | click 20 10 | go
CPushButton(@/go, button_label: '&Strike')          | key Alt+S | go
CPane() { CPushButton(@/go, button_label: 'In'); }  | click 20 10; key Enter | go
CCheckButton(@, button_label: 'Check')              | click 20 8 | 1
CCheckButton(@, button_label: 'Check', button_value: kNeutral, tri_state: true)
                                                    | click 20 8; key Space | 0
CGroupPane(@) {
  CRadioButton(@/1, button_label: 'One');
  CRadioButton(@/2, button_label: 'Two'); }         | click 20 24 | 1
CGroupPane(@) {
  CRadioButton(@/1, button_label: 'One');
  CRadioButton(@/2, button_label: 'Two'); }         | click 20 8; key Down | 1
CToolGrid(@, cell_count_x: 2, tool_frame: kToolFrame_RDiv) {
  CToolButton(tool_set: 'tools', view_id: 'hand', frame_interior: 0);
  CToolButton(tool_set: 'tools', view_id: 'zoom', frame_interior: 1); } | click 30 10 | 1
CFramePane(width: 130, height: 40, frame_style: kFramePrimaryGroup, frame_size_top: 16) {
  CFrameInsert(frame_interior: kInterior_FrameInsertTop) {
    CCheckButton(@, button_label: 'Check'); } }     | click 20 8 | 1
CCustomButton(@/go, width: 40, height: 20)          | click 20 10 | go
CButton(@, button_kind: kCheckButton, button_style: kButtonStyle_Disclosure) | click 5 5 | 1
CIconButton(@, button_kind: kCheckButton, button_style: kButtonStyle_Tool) | click 10 10 | 1
CIconButton(@/go, button_style: kButtonStyle_Bevel) | click 10 10 | go
)");
}

TEST_F(EveryControlTest, Menus) {
  // No line here has a control called '@', so the values are what the labels show. One Down
  // reaches first and two reach second. The well sends its own command when clicked at 10 and
  // opens its menu when clicked at 50.
  PlayAll("every-menu", {140, 50}, "icon = 'TB_zoom.png';", R"(
CIconButtonDropDown()                     | click 10 10; key Down; key Down; key Enter | second
CFlyoutPopup()                            | click 5 5; key Down; key Enter | first
CMenuPopup(width: 40, height: 20)         | click 5 5; key Down; key Down; key Enter | second
CWellPopup(width: 60, height: 20)         | click 50 10; key Down; key Enter | first
CWellPopup(@/well, width: 60, height: 20) | click 10 10 | well
CMenuBarPane(width: 100)                  | click 15 8; key Down; key Enter | first
CZoomPanel()                              | click 70 9; key Down; key Enter | first
CZoomProgressCombo(width: 130)            | click 70 9; key Down; key Enter | first
)");
}

TEST_F(EveryControlTest, Sliders) {
  // A drag of 10 takes the first slider from 20 to 30. A key in a line goes before the common one,
  // such as a maximum of 16 in place of 100. On the dial the left end is half way: 50 of 100, or
  // 180 of 360.
  PlayAll("every-slider", {160, 40}, "slider_value = 20; slider_maximum = 100; scroll_page = 20;",
          R"(
CTarvexSlider(@)                            | drag 26 6 36 6 | 30
CTarvexSlider(@, slider_fill: kSliderFill_GradientRGB, slider_style: kSlider_Lumbrel, color1_r: 255)
                                            | drag 26 6 36 6 | 30
CTarvexSlider(@, slider_maximum: 16, control_orient: kControlOrient_Right) | click 6 16 | 5
CAngleSlider(@)                             | click 2 18 | 50
CAngleSlider(@, slider_maximum: 360, angle_slider_clockwise: true) | drag 18 34 2 18 | 180
CPopupSlider(@/slider, icon: 'TB_zoom.png') | click 8 8; key Right; click 8 8 | slider
CScrollBar(@, width: 120)                   | drag 38 8 58 8 | 47
CScrollBar(@, width: 120)                   | click 112 8 | 21
CCustomScrollbar(@, width: 120, scrollbar_style: kScrollbarStyle_Trestle) | click 112 8 | 21
CCustomScrollbar(@, height: 40, width: 9, scrollbar_style: kScrollbarStyle_TrestleMini)
                                            | click 4 25 | 30
)");
}

TEST_F(EveryControlTest, Panes) {
  // Heights 8 and 24 lie in the first and second row. After Loft is typed the click at 24 ends the
  // edit and selects row 2, and Up goes back, which gives 1 Loft. The size bars start at the size
  // of the pane before them and move with the mouse: 70 - 20 = 50, 70 + 20 = 90 and 40 + 20 = 60.
  PlayAll("every-pane", {170, 100}, "view_tabstop = true;", R"(
NameList(@, width: 100, height: 60) | click 30 8; key Down | 2 Floor
NameList(@, width: 100, height: 60) | doubleclick 30 8; type Loft; click 30 24; key Up | 1 Loft
NameTree(@, width: 100, height: 60) | click 30 8; key Down | 2 Floor
NameTree(@, width: 100, height: 60) | doubleclick 30 8; type Loft; click 30 24; key Up | 1 Loft
CTabbedFrame(@, width: 160, height: 90, case_id: '@/1', placement: place_offscreen) {
  CTabbedPane(@/1, title: 'One') { CStaticText(text: 'First'); }
  CTabbedPane(@/2, title: 'Two') { CStaticText(text: 'Second'); } } | click 60 10 | Two
CTabbedFrame(@, width: 160, height: 90, case_id: '@/1', placement: place_offscreen,
             tab_style: kTabStyle_IconBar) {
  CTabbedPane(@/1, title: 'One', icon: 'TB_hand.png') { CStaticText(text: 'First'); }
  CTabbedPane(@/2, title: 'Two', icon: 'TB_zoom.png') { CStaticText(text: 'Second'); } }
                                    | click 40 12 | Two
CPane(placement: place_row) {
  CFramePane(@/1, width: 70, height: 60, frame_style: kFrameIn3D);
  CVerticalSizeBar(@, height: 60, left_id: '@/1', right_id: '@/2');
  CFramePane(@/2, width: 70, height: 60, frame_style: kFrameIn3D); } | drag 73 30 53 30 | 50
CPane(placement: place_row) {
  CFramePane(@/1, width: 70, height: 60, frame_style: kFrameIn3D);
  CSizeBar(@, height: 60, left_id: '@/1', right_id: '@/2');
  CFramePane(@/2, width: 70, height: 60, frame_style: kFrameIn3D); } | drag 73 30 93 30 | 90
CPane() {
  CFramePane(@/1, width: 70, height: 40, frame_style: kFrameIn3D);
  CHorizontalSizeBar(@, width: 70, top_id: '@/1', bottom_id: '@/2');
  CFramePane(@/2, width: 70, height: 40, frame_style: kFrameIn3D); } | drag 30 43 30 63 | 60
CScroller(width: 160, height: 90,
          scroller_attributes: kScroller_AllControls + kScroller_WellFrame) {
  CScrollPane(@, frame_interior: kInterior_ScrollerPane,
              view_binding: kBind_Sizeable + kBind_Scrollable,
              view_bounds_width: 200, view_bounds_height: 300) {
    CPushButton(button_label: 'Half', top_offset: 35, view_binding: kBind_Scrollable); } }
                                    | move 50 60; wheel -1 | 48
CScroller(width: 160, height: 90, scroller_attributes: kScroller_AllControls,
          scrollbar_style: kScrollbarStyle_Trestle) {
  CScrollPane(@, frame_interior: kInterior_ScrollerPane,
              view_binding: kBind_Sizeable + kBind_Scrollable,
              view_bounds_width: 200, view_bounds_height: 300) {
    CPushButton(button_label: 'Half', top_offset: 5, view_binding: kBind_Scrollable); } }
                                    | click 152 65 | 16
CScroller(width: 160, height: 90, scroller_attributes: kScroller_AllControls) {
  CZoomPane(@, frame_interior: kInterior_ScrollerPane,
            view_binding: kBind_Sizeable + kBind_Scrollable,
            view_bounds_width: 200, view_bounds_height: 300); }
                                    | move 71 36; hold Ctrl; click 71 36; let Ctrl | 2
)");
}

}  // namespace
}  // namespace Vantor
