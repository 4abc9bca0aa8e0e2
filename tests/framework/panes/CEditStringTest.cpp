// Text fields: what the user types and what they tell.
#include "framework/menus/CMenu.h"
#include "framework/menus/MenuMessages.h"
#include "framework/panes/CEditString.h"
#include "framework/panes/CPushButton.h"
#include "tests/support/ControlsTest.h"

namespace Vantor {
namespace {

// Plays scripts of mouse and keyboard input against edit fields built from layout text, and checks
// what comes of it. Play takes a callback that prepares the window before the script and one that
// looks at it afterwards, and returns the log of messages. Some tests compare that log, where a
// view's name, alone or with a number, stands for one message; others read the field's text, frame
// or picture in the callbacks.
class CEditStringTest : public ControlsTest {
 protected:
  // Fields at (10, 10) and below, 18 pixels high, and a default button.
  static std::string Fields(const std::string& keys = "") {
    return "CEditString(view_id: 'name', width: 120, height: 18" + keys +
           ");"
           "CEditString(view_id: 'next', width: 120, height: 18);"
           "CPushButton(view_id: 'ok', button_label: 'OK', default_button: true);";
  }

  static std::string GetText(Window& window, const char* id = "name") {
    return std::string(window.Find<CEditString>(id)->GetText().GetUTF8());
  }

  // The text of the first field after the script.
  static std::string Type(const std::string& keys, const std::string& text,
                          const std::string& script) {
    std::string result;
    Play(
        Fields(keys), script,
        [&](Window& window) { window.Find<CEditString>("name")->SetText(text.c_str()); },
        [&](Window& window) { result = GetText(window); });
    return result;
  }
};

// It has the keyboard from the beginning, and commits at the end, when the window closes.
TEST_F(CEditStringTest, TellsTheCourseOfAnEdit) {
  // A click brings name:1, a typed character one name:4, a commit name:5. Enter commits, sends the
  // plain name and leaves the keyboard in the field, so the close commits once more. On Tab or a
  // click elsewhere, the first field commits before the second gets its 1. Height 19 is the middle
  // of the first field, 10 + 18 / 2, and 47 lies in the second.
  const struct {
    const char* script;
    const char* log;
  } cases[] = {
      {"click 100 19", "name:1, name:5"},
      {"click 100 19\ntype ab", "name:1, name:4, name:4, name:5"},
      {"click 100 19\ntype a\nkey Enter", "name:1, name:4, name:5, name, name:5"},
      {"click 100 19\ntype a\nkey Tab", "name:1, name:4, name:5, next:1, next:5"},
      {"click 100 19\nclick 100 47", "name:1, name:5, next:1, next:5"},
      {"click 100 19\nkey Ctrl+C\nkey Left\nkey Home", "name:1, name:5"},
  };
  for (const auto& [script, log] : cases) EXPECT_EQ(Play(Fields(), script), log) << script;
}

TEST_F(CEditStringTest, TakesAndLeavesKeys) {
  // A click at x 100 puts the caret behind these short texts, as "wall!" shows. The limit on
  // characters counts what remains once the selection is replaced: with 4, Shift+Left selects the
  // last l, a takes its place, and b and c find no room, which gives "wala".
  const struct {
    const char* keys;
    const char* text;
    const char* script;
    const char* result;
  } cases[] = {
      {"", "old", "key Tab\nkey Tab\nkey Tab\ntype new", "new"},  // the Tab key selects all
      {"", "wall", "click 100 19\ntype !", "wall!"},
      {"", "wall", "click 100 19\nkey Ctrl+A\nkey Ctrl+X\nkey Ctrl+V\nkey Ctrl+V", "wallwall"},
      {"", "wall", "click 100 19\nkey Ctrl+A\nkey F3\nkey Right\nkey F4", "wallwall"},
      {", text_ignore_fkeys: true", "wall", "click 100 19\nkey Ctrl+A\nkey F2", "wall"},
      {", text_read_only: true", "wall", "click 100 19\ntype a\nkey Ctrl+V\nkey Backspace", "wall"},
      {", max_characters: 5", "wall", "click 100 19\ntype abc", "walla"},
      {", max_characters: 4", "wall", "click 100 19\nkey Shift+Left\ntype abc", "wala"},
      {", text_multi_line: true", "a", "click 100 19\nkey End\nkey Enter\ntype b", "a\r\nb"},
      {", text_multi_line: true, text_return_is_enter: true", "a", "click 100 19\nkey Enter", "a"},
  };
  for (const auto& [keys, text, script, result] : cases) {
    EXPECT_EQ(Type(keys, text, script), result) << keys << "\n" << script;
  }
}

// A menu asks what is possible, and then commands it.
TEST_F(CEditStringTest, AnswersTheEditMenu) {
  Play(Fields(), "click 100 19\ntype wall", {}, [](Window& window) {
    auto* field = window.Find<CEditString>("name");
    // The steps share one field and its clipboard, so their order matters. The first Cut finds
    // nothing selected; after Select All it empties the field, and Paste brings the text back with
    // nothing selected, so Clear is not possible until the next Select All.
    const struct {
      CCommandID command;
      bool isPossible;
      const char* text;
    } steps[] = {
        {kCommandCut, false, "wall"},   {kCommandSelectAll, true, "wall"},
        {kCommandCut, true, ""},        {kCommandPaste, true, "wall"},
        {kCommandClear, false, "wall"}, {kCommandSelectAll, true, "wall"},
        {kCommandClear, true, ""},
    };
    for (const auto& [command, isPossible, text] : steps) {
      CMenu menu(CMenuID("test/menu"), kMenuItem_EnabledByDefault);
      auto* item = new CCommandItem(&menu, "Edit", command, kMenuItem_EnabledByDefault);
      EXPECT_TRUE(
          field->HandleMenu(CMenuMessage(CObjID(command.GetValue()), item, &menu, 1, false)));
      EXPECT_EQ(item->IsEnabled(), isPossible);
      // The field claims a command even when it is not possible at the moment, and then leaves the
      // text alone.
      EXPECT_TRUE(field->HandleCommand(CCommandMessage(command)));
      EXPECT_EQ(GetText(window), text);
    }
    EXPECT_FALSE(field->HandleCommand(CCommandMessage(kCommandUndo)));  // others' matter
  });
}

// An Enter that nobody answers presses the default button; one that is refused stays.
TEST_F(CEditStringTest, CommitsWithEnter) {
  const std::string script = "click 100 19\nkey Enter";
  const std::string nameless =
      "CEditString(width: 120, height: 18);"
      "CPushButton(view_id: 'ok', button_label: 'OK', default_button: true);";
  EXPECT_EQ(Play(nameless, script), "ok");

  // Refuses whatever it is asked. The log then ends at name:1: neither Enter nor the closing
  // window gets a name:5, and Enter sends no plain name either.
  const auto refuse = [](Window& window) {
    window.Find<CEditString>("name")->SetValidator([](CEditString&, bool) { return false; });
  };
  EXPECT_EQ(Play(Fields(), script, refuse), "name:1");
}

TEST_F(CEditStringTest, MayGoInItsOwnMessage) {
  // Each round deletes the field from within a different message: on gaining the keyboard, on the
  // first typed character, on the commit, and on the Enter itself. The rest of the script then
  // plays without the field.
  for (const char* goneAt : {"name:1", "name:4", "name:5", "name"}) {
    Play(Fields(), "click 100 19\ntype ab\nkey Enter\nkey Tab", [goneAt](Window& window) {
      window.answer = [&window, goneAt](const std::string&) {
        if (!window.log.ends_with(goneAt)) return;
        window.answer = {};
        delete window.Find<CEditString>("name");
      };
    });
  }
}

TEST_F(CEditStringTest, GrowsWithItsText) {
  Play(Fields(), "", [](Window& window) {
    auto* field = window.Find<CEditString>("name");
    // The third limit, 60, caps the text's share of the width, and 6 more come on top in each
    // case. The right edge stays at 10 + 120 = 130, so the long text puts the left edge at 130 -
    // 66 = 64.
    field->SetGrowLimits(2, 1, 60, 0, 0);
    field->SetAutoGrow(true);
    const CRect least = field->GetFrame();
    EXPECT_EQ(least.right, 130);  // the anchor
    EXPECT_EQ(least.GetWidth(), 3 + 6);
    field->SetText("Wall");
    const std::int32_t width = field->GetFrame().GetWidth();
    EXPECT_EQ(width, field->GetPort()->GetTextWidth("Wall", *field->GetFont()) + 4 + 6);
    field->SetText("A wall that is much too long");
    EXPECT_EQ(field->GetFrame(), (CRect{130 - 66, least.top, 130, least.bottom}));
  });
}

// Lines that the width breaks count too. The middle of the field stays where it is.
TEST_F(CEditStringTest, GrowsByLines) {
  Play(Fields(", text_multi_line: true"), "", [](Window& window) {
    auto* field = window.Find<CEditString>("name");
    field->SetFrame({10, 110, 130, 128});
    const CRect before = field->GetFrame();
    const std::int32_t line = field->GetPort()->GetFontInfo(*field->GetFont()).GetLineHeight();
    // Equal limits of 60 fix the width, so the words without line breaks wrap into three lines.
    // The last two limits keep the height between 2 and 4 lines: empty text still takes 2, and the
    // text with five breaks, six lines in all, stops at 4.
    field->SetGrowLimits(3, 60, 60, 2, 4);
    field->SetAutoGrow(true);
    const struct {
      const char* text;
      std::int32_t lines;
    } cases[] = {{"", 2},
                 {"a\r\nb\r\nc", 3},
                 {"wall floor wall floor wall floor", 3},
                 {"a\r\n\r\n\r\n\r\n\r\nb", 4},
                 {"a", 2}};
    for (const auto& [text, lines] : cases) {
      field->SetText(text);
      const CRect frame = field->GetFrame();
      EXPECT_EQ(frame.GetHeight(), lines * line + 6) << text;
      // Top plus bottom is twice the middle, 110 + 128 = 238 at first, so a tolerance of 3 lets
      // the middle move by a pixel and a half when a height cannot be halved evenly.
      EXPECT_NEAR(frame.top + frame.bottom, before.top + before.bottom, 3) << text;
    }
  });
}

TEST_F(CEditStringTest, TakesBackWhatWasTyped) {
  Play(
      Fields(), "click 100 19\nkey End\ntype !",
      [](Window& window) { window.Find<CEditString>("name")->SetText("wall"); },
      [](Window& window) {
        auto* field = window.Find<CEditString>("name");
        EXPECT_EQ(GetText(window), "wall!");
        field->Undo();
        EXPECT_EQ(GetText(window), "wall");
        EXPECT_TRUE(window.log.ends_with("name:4"));
      });
}

TEST_F(CEditStringTest, LeavesAPicture) {
  const std::string fields = R"(
    CEditString(view_id: 'name', text_characters: 10, text_align: kAlign_Center);
    CEditString(text_characters: 10, text_align: kAlign_Right);
    CEditString(text_characters: 10, text_password: true);
    CEditString(text_characters: 10, text_read_only: true);
    CEditString(text_characters: 10, text_framed: false);
    CEditString(text_characters: 10, text_lines: 3, text_multi_line: true, text_can_scroll: true);
  )";
  Play(
      fields,
      "click 40 170\nkey Ctrl+End\nwait 600" + Shot("edit-fields-focus") +
          "key Shift+Up\nwait 600" + Shot("edit-fields"),
      [](Window& window) {
        for (std::uint32_t i = 0; i < window.CountSubviews(); ++i) {
          dynamic_cast<CEditString*>(window.GetSubview(i))
              ->SetText(i == 5 ? "First line\r\nsecond, longer line\r\nthird" : "Wall & floor");
        }
      },
      [](Window& window) {
        Looks looks;
        LookAt("edit-fields-focus", window, looks);
        LookAt("edit-fields", window, looks);
        // Six fields in two pictures give twelve letters. The first five repeat, and only the last
        // goes from f to g, because Shift+Up changes the selection in the multi-line field alone.
        EXPECT_EQ(looks.Take(), "abcdefabcdeg");
      });
}

}  // namespace
}  // namespace Vantor
