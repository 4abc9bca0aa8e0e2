/*
 * Shows a modal window with a folder's contents and a name field, and returns the path chosen
 * there. The constructor reads the request and fills the list before any window exists; Run() then
 * opens the window, makes the controls and waits. Typed text, double-clicked entries and answers
 * from GetUser() all meet in Submit(), which resolves the text, completes the extension, checks
 * the path, and either stores result_ and ends the dialog or leaves it open. Selecting in the list
 * writes into the field, so fileName_ keeps the last file name while the user browses folders.
 */
#include "platform/controls/SaveDialog.h"

#include <algorithm>
#include <filesystem>
#include <utility>

#include "platform/Controls.h"
#include "platform/Dialogs.h"
#include "platform/Drawing.h"
#include "platform/Files.h"
#include "platform/Rects.h"
#include "platform/Text.h"
#include "platform/User.h"
#include "platform/controls/Control.h"
#include "platform/controls/MessageBox.h"

namespace Platform {
namespace {

constexpr SIZE kClient{440, 318};
constexpr int kRowHeight = 18;
constexpr int kRows = 10;
constexpr RECT kFolderLabel{12, 10, 84, 28};
constexpr RECT kFolder{84, 10, 428, 28};
// The 4 is a two-pixel edge above and below, which PaintList() draws and EntryAt() leaves out. The
// list runs from 34 to 218, and its ten rows fill 36 to 216 exactly.
constexpr RECT kList{12, 34, 428, 34 + kRows* kRowHeight + 4};
constexpr int kBarId = 3;  // beside IDOK and IDCANCEL
constexpr int kBarWidth = 16;
constexpr RECT kBar{kList.right - 2 - kBarWidth, kList.top + 2, kList.right - 2, kList.bottom - 2};
constexpr RECT kNameLabel{12, 228, 84, 250};
constexpr RECT kName{84, 228, 428, 250};
constexpr RECT kKindLabel{12, 254, 84, 272};
constexpr RECT kKind{84, 254, 428, 272};
constexpr RECT kSave{256, 282, 338, 306};
constexpr RECT kCancel{346, 282, 428, 306};

// INVALID_FILE_ATTRIBUTES has every bit set, so without the first test a missing path would pass
// for a folder.
bool IsFolder(const std::u16string& path) {
  const DWORD attributes = GetFileAttributesW(path.c_str());
  return attributes != INVALID_FILE_ATTRIBUTES && attributes & FILE_ATTRIBUTE_DIRECTORY;
}

// Without a backslash rfind() gives npos, and npos + 1 is 0, so the whole text is the name. A path
// that ends with a backslash has an empty name.
std::u16string NameOf(const std::u16string& path) { return path.substr(path.rfind(u'\\') + 1); }

bool EndsWith(std::u16string_view text, std::u16string_view end) {
  // The length is tested first because the subtraction would wrap around for a text shorter than
  // the ending.
  return text.size() >= end.size() &&
         std::ranges::equal(text.substr(text.size() - end.size()), end, {}, ToUpper, ToUpper);
}

// Equal names give false in both directions, as std::ranges::sort needs from its comparison.
bool ComesBefore(const std::u16string& a, const std::u16string& b) {
  return CompareStringW(LOCALE_USER_DEFAULT, NORM_IGNORECASE, a.c_str(), -1, b.c_str(), -1) ==
         CSTR_LESS_THAN;
}

}  // namespace

SaveDialog::SaveDialog(const OPENFILENAMEW& request)
    : ModalDialog(request.hwndOwner),
      flags_(request.Flags),
      title_(request.lpstrTitle ? request.lpstrTitle : u"Save As"),
      defaultExtension_(request.lpstrDefExt ? request.lpstrDefExt : u"") {
  LPCWSTR filter = request.lpstrFilter;
  // The filter is a row of string pairs, a description and its patterns, closed by an empty
  // string. Pairs count from 1, and an index of 0 takes the first one too. An index beyond the
  // last pair leaves kind_ and patterns_ empty, which admits every file.
  for (DWORD i = 1; filter && *filter; ++i) {
    const std::u16string description = filter;
    std::u16string_view patterns = filter + description.size() + 1;
    filter = patterns.data() + patterns.size() + 1;
    if (i < request.nFilterIndex) continue;
    kind_ = description;
    // "*.3ds;*.prj" gives "*.3ds" and drops six characters with the semicolon; "*.prj" then has no
    // semicolon, and min() keeps the removal within the five that are left.
    while (!patterns.empty()) {
      patterns_.emplace_back(patterns.substr(0, patterns.find(u';')));
      patterns.remove_prefix(std::min(patterns.size(), patterns_.back().size() + 1));
    }
    break;
  }

  // folder_ is still empty here, so this resolves the bare ".\". It is the fallback when neither
  // the request's folder nor the proposed name's folder can be opened.
  folder_ = Resolve(u".\\");
  if (request.lpstrInitialDir) OpenFolder(Resolve(request.lpstrInitialDir));
  // The proposed name may bring its folder.
  const std::u16string proposed = request.lpstrFile;
  // npos + 1 is 0 when the name brings no folder. For "maps\a.3ds" it is 5, which splits the text
  // into "maps\" and "a.3ds".
  const std::size_t nameStart = proposed.find_last_of(u"\\/") + 1;
  if (nameStart) OpenFolder(Resolve(proposed.substr(0, nameStart)));
  // A folder below the root has at least its ".." entry, so an empty list means that no folder was
  // opened yet, or a root with nothing to show. Listing again is harmless then.
  if (entries_.empty()) OpenFolder(folder_);
  fileName_ = proposed.substr(nameStart);
}

std::u16string SaveDialog::Run() {
  if (!Open(title_, kClient, {.style = WS_POPUP | WS_CAPTION | WS_SYSMENU | WS_CLIPCHILDREN})) {
    return {};
  }
  // The controls are children of Window(), so Open() has to come first.
  MakeControls();
  ModalDialog::Run();
  return result_;
}

// ---- Choosing -----------------------------------------------------------------------------------

void SaveDialog::UseAnswer() {
  // An answer is taken only while the dialog is still open, so one meant for a later dialog is not
  // used up here.
  User* user = IsOver() ? nullptr : GetUser();
  if (const auto answer = user ? user->TakeAnswer() : std::nullopt) Submit(*answer, true);
}

void SaveDialog::Submit(const std::u16string& text, bool isAnswer) {
  std::u16string path = Resolve(text);
  // This comes before AddExtension(), which would turn the folder "maps" into "maps.3ds". An
  // answer does not browse: if it names a folder, it goes on to the checks below.
  if (!isAnswer && IsFolder(path)) {
    OpenFolder(path);
    // The field held the folder's name; the file name from before comes back, ready to be saved in
    // the new folder.
    SetName(fileName_);
    return;
  }
  AddExtension(path);
  if (const std::u16string fault = FindFault(path); !fault.empty()) {
    if (isAnswer) {
      GetUser()->RefuseAnswer(u"the file dialog \"" + title_ + u"\" refuses \"" + text + u"\": " +
                              fault);
    } else {
      MessageBoxW(Window(), (text + u"\n" + fault).c_str(), title_.c_str(), MB_ICONWARNING);
    }
    return;
  }
  // The extension is already on the path, so the question is about the file that would really be
  // written. Anything but Yes leaves the dialog open with result_ empty.
  if (flags_ & OFN_OVERWRITEPROMPT && GetFileAttributesW(path.c_str()) != INVALID_FILE_ATTRIBUTES) {
    const std::u16string question = NameOf(path) + u" already exists.\nDo you want to replace it?";
    constexpr UINT kStyle = MB_YESNO | MB_ICONWARNING | MB_DEFBUTTON2;
    if (MessageBox(Window(), question, title_, kStyle, IDNO).Run() != IDYES) return;
  }
  result_ = path;
  End();
}

std::u16string SaveDialog::FindFault(const std::u16string& path) const {
  const std::u16string name = NameOf(path);
  // An invalid text arrives as an empty path from Resolve() and is caught here, as is a path that
  // ends with a backslash.
  if (name.empty()) return u"This is not the name of a file.";
  if (IsFolder(path)) return u"This is a folder.";
  // Cutting off only the name leaves the folder with its backslash. A missing folder counts as a
  // fault only if the caller asked for OFN_PATHMUSTEXIST.
  const bool isMissing = !IsFolder(path.substr(0, path.size() - name.size()));
  return flags_ & OFN_PATHMUSTEXIST && isMissing ? u"The folder does not exist." : u"";
}

// Linux paths are welcome too.
std::u16string SaveDialog::Resolve(const std::u16string& text) const {
  if (text.empty()) return {};
  if (text[0] == u'/') return FromLinuxPath(ToUtf8(text));
  // A leading backslash or a colon in second place marks a path that stands by itself; other text
  // is taken from folder_, which ends with a backslash.
  const bool isWhole = text[0] == u'\\' || (text.size() > 1 && text[1] == u':');
  const std::string path = ToLinuxPath(isWhole ? text : folder_ + text);
  return path.empty() ? std::u16string() : FromLinuxPath(path);
}

// An extension that the file kind does not know belongs to the name: "house.v2" becomes
// "house.v2.3ds".
void SaveDialog::AddExtension(std::u16string& path) const {
  const std::u16string name = NameOf(path);
  const std::size_t dot = name.rfind(u'.');
  // A dot in first place starts a name and not an extension. When the kind has no patterns or has
  // "*.*", any later dot counts, so "house.v2" stays as it is.
  const bool hasExtension = dot != name.npos && dot != 0 && IsListed(name);
  if (!name.empty() && !hasExtension && !defaultExtension_.empty()) {
    path += u'.' + defaultExtension_;
  }
}

bool SaveDialog::IsListed(const std::u16string& name) const {
  return patterns_.empty() || std::ranges::any_of(patterns_, [&](const std::u16string& pattern) {
           // Dropping the star leaves an ending to compare: "*.3ds" admits "HOUSE.3DS" through
           // ".3ds". "*.*" needs its own test, since as an ending it would ask for a literal ".*".
           return pattern == u"*.*" || EndsWith(name, std::u16string_view(pattern).substr(1));
         });
}

// ---- The list -----------------------------------------------------------------------------------

void SaveDialog::OpenFolder(const std::u16string& path) {
  // A path that is no folder changes nothing, so the old folder and list stay valid.
  if (!IsFolder(path)) return;
  folder_ = path.ends_with(u'\\') ? path : path + u'\\';
  entries_.clear();
  std::error_code error;
  for (std::filesystem::directory_iterator entry(ToLinuxPath(folder_), error), end;
       !error && entry != end; entry.increment(error)) {
    // An entry whose kind can't be found out counts as a file and must then match the patterns,
    // while an error in the iteration itself ends the list early.
    std::error_code unknown;
    const bool isFolder = entry->is_directory(unknown);
    const std::u16string name = NameOf(FromLinuxPath(entry->path().string()));
    if (!name.starts_with(u'.') && (isFolder || IsListed(name)))
      entries_.push_back({name, isFolder});
  }
  std::ranges::sort(entries_, [](const Entry& a, const Entry& b) {
    return a.isFolder != b.isFolder ? a.isFolder : ComesBefore(a.name, b.name);
  });
  // A root such as "C:\" has three characters and no parent. ".." goes in after sorting, so it
  // stays on top.
  const bool isRoot = folder_.size() == 3;
  if (!isRoot) entries_.insert(entries_.begin(), {u"..", true});
  // The old indices belong to the old list, and FitBar() reads first_, so both are reset before it
  // runs.
  selected_ = -1;
  first_ = 0;
  FitBar();
  Redraw();
}

void SaveDialog::Select(int index) {
  if (entries_.empty()) return;
  // The arrow keys stop at the ends. With nothing selected, up asks for -2 and down for 0, and
  // both land on the first entry.
  selected_ = std::clamp(index, 0, static_cast<int>(entries_.size()) - 1);
  // Scrolls no further than needed: from first_ 0, entry 12 gives a clamp to 3..12, so the rows
  // show 3 to 12.
  ScrollTo(std::clamp(first_, selected_ - kRows + 1, selected_));
  // Must come before SetName(), which overwrites what the user typed.
  KeepFileName();
  SetName(entries_[static_cast<std::size_t>(selected_)].name);
}

void SaveDialog::ScrollTo(int first) {
  // 25 entries allow 0 to 15; a list that fits stays at 0. Callers may therefore pass any row.
  first_ = std::clamp(first, 0, std::max(0, static_cast<int>(entries_.size()) - kRows));
  if (bar_) SetScrollPos(bar_, SB_CTL, first_, TRUE);
  Redraw();
}

bool SaveDialog::HasBar() const { return entries_.size() > kRows; }

void SaveDialog::FitBar() {
  // The constructor opens folders before the bar exists; MakeControls() calls this again once it
  // does.
  if (!bar_) return;
  const int last = static_cast<int>(entries_.size()) - 1;
  // With a page of kRows, the bar's last position is last - kRows + 1, the same limit as in
  // ScrollTo(): 24 - 10 + 1 is 15.
  const SCROLLINFO info{sizeof(SCROLLINFO), SIF_ALL, 0, last, kRows, first_, 0};
  SetScrollInfo(bar_, SB_CTL, &info, TRUE);
  ShowWindow(bar_, HasBar() ? SW_SHOWNA : SW_HIDE);
}

int SaveDialog::EntryAt(POINT point) const {
  if (!Holds({kList.left, kList.top + 2, kList.right, kList.bottom - 2}, point)) return -1;
  const int index = first_ + (point.y - kList.top - 2) / kRowHeight;
  return index < static_cast<int>(entries_.size()) ? index : -1;
}

// ---- The window ---------------------------------------------------------------------------------

void SaveDialog::MakeControls() {
  const auto make = [this](LPCWSTR kind, DWORD style, const RECT& place, const std::u16string& text,
                           int id) {
    // For a child window the menu argument carries its id. Only the name field has id 0, which
    // gives it the sunken edge and keeps its notifications apart from IDOK and IDCANCEL.
    return CreateWindowExW(id ? 0 : WS_EX_CLIENTEDGE, kind, text.c_str(),
                           WS_CHILD | WS_VISIBLE | style, place.left, place.top,
                           place.right - place.left, place.bottom - place.top, Window(),
                           reinterpret_cast<HMENU>(INT_PTR{id}), nullptr, nullptr);
  };
  name_ = make(u"EDIT", ES_AUTOHSCROLL, kName, {}, 0);
  save_ = make(u"BUTTON", BS_DEFPUSHBUTTON, kSave, u"Save", IDOK);
  cancel_ = make(u"BUTTON", BS_PUSHBUTTON, kCancel, u"Cancel", IDCANCEL);
  bar_ = make(u"SCROLLBAR", SBS_VERT, kBar, {}, kBarId);
  FitBar();
  SetName(fileName_);
}

void SaveDialog::SetName(const std::u16string& name) {
  SetWindowTextW(name_, name.c_str());
  SelectName();
}

void SaveDialog::SelectName() {
  SendMessageW(name_, EM_SETSEL, 0, -1);
  SetFocus(name_);
}

std::u16string SaveDialog::GetName() const {
  // One more character makes room for the terminator; resizing to the count that was really copied
  // removes it again.
  std::u16string name(static_cast<std::size_t>(GetWindowTextLengthW(name_)) + 1, u'\0');
  name.resize(
      static_cast<std::size_t>(GetWindowTextW(name_, name.data(), static_cast<int>(name.size()))));
  return name;
}

void SaveDialog::KeepFileName() {
  const std::u16string path = Resolve(GetName());
  // Only a file's name is worth keeping: folders, invalid text and an empty field leave the
  // earlier one in place.
  if (!path.empty() && !path.ends_with(u'\\') && !IsFolder(path)) fileName_ = NameOf(path);
}

void SaveDialog::Save() {
  const std::u16string name = GetName();
  if (name.empty()) return;
  Submit(name, false);
  // The dialog is still open after a folder was entered, a fault was shown or replacing was
  // declined.
  if (!IsOver()) SelectName();  // ready to be typed anew
}

void SaveDialog::MoveFocus(bool forward) {
  const HWND stops[] = {name_, save_, cancel_};
  const auto count = std::size(stops);
  const auto at = std::ranges::find(stops, GetFocus()) - stops;
  // Going back adds count - 1 instead of subtracting, which would wrap below zero: from the name,
  // (0 + 2) % 3 is Cancel. If the focus is on none of them, at is 3, and the result is still a
  // valid index.
  SetFocus(stops[(static_cast<std::size_t>(at) + (forward ? 1 : count - 1)) % count]);
}

bool SaveDialog::TakesKey(int key, bool repeated) {
  switch (key) {
    case VK_RETURN:
    case VK_ESCAPE:
      // A key still held from before the dialog neither saves nor cancels.
      if (repeated) return true;
      key == VK_ESCAPE || GetFocus() == cancel_ ? End() : Save();
      return true;
    case VK_TAB:
      // GetKeyState() is negative while the key is down, so Shift with Tab goes backwards.
      MoveFocus(GetKeyState(VK_SHIFT) >= 0);
      return true;
    case VK_UP:
      Select(selected_ - 1);
      return true;
    case VK_DOWN:
      Select(selected_ + 1);
      return true;
    default:
      return false;
  }
}

LRESULT SaveDialog::Handle(UINT message, WPARAM wParam, LPARAM lParam) {
  const int entry =
      message == WM_LBUTTONDOWN || message == WM_LBUTTONDBLCLK ? EntryAt(PointOf(lParam)) : -1;
  switch (message) {
    case WM_SETFOCUS:
      SetFocus(name_);
      return 0;
    case WM_COMMAND:
      if (LOWORD(wParam) == IDOK) Save();
      if (LOWORD(wParam) == IDCANCEL) End();
      return 0;
    case WM_LBUTTONDOWN:
      if (entry >= 0) Select(entry);
      return 0;
    case WM_LBUTTONDBLCLK:
      // The first press of the double click has already put the entry's name into the field, so
      // Save() opens that folder or saves under that name.
      if (entry >= 0) Save();
      return 0;
    case WM_VSCROLL:
      ScrollTo(FirstRowAfter(LOWORD(wParam), static_cast<SHORT>(HIWORD(wParam)), first_, kRows));
      return 0;
    case WM_MOUSEWHEEL:
      // One notch is 120 and moves three rows. Multiplying before dividing lets a finer wheel
      // count too: 40 moves one row. The cast keeps the sign for turning down.
      ScrollTo(first_ - 3 * static_cast<SHORT>(HIWORD(wParam)) / 120);
      return 0;
    default:
      return DefWindowProcW(Window(), message, wParam, lParam);
  }
}

void SaveDialog::Paint(HDC context) {
  const auto draw = [context](LPCWSTR text, RECT rect) {
    constexpr UINT kFormat = DT_VCENTER | DT_SINGLELINE | DT_NOPREFIX | DT_END_ELLIPSIS;
    DrawTextW(context, text, -1, &rect, kFormat);
  };
  draw(u"Save in:", kFolderLabel);
  draw(folder_.c_str(), kFolder);
  draw(u"File name:", kNameLabel);
  if (!kind_.empty()) draw(u"File type:", kKindLabel);
  draw(kind_.c_str(), kKind);
  PaintList(context);
}

void SaveDialog::PaintList(HDC context) const {
  RECT inner = kList;
  // BF_ADJUST shrinks inner by the edge just drawn, so the rows start where EntryAt() expects
  // them.
  DrawEdge(context, &inner, BDR_SUNKENOUTER | BDR_SUNKENINNER, BF_RECT | BF_ADJUST);
  FillRect(context, &inner, GetSysColorBrush(COLOR_WINDOW));
  const int end = std::min(first_ + kRows, static_cast<int>(entries_.size()));
  const int right = HasBar() ? kBar.left : inner.right;
  for (int i = first_; i < end; ++i) {
    const Entry& entry = entries_[static_cast<std::size_t>(i)];
    const int top = inner.top + (i - first_) * kRowHeight;
    RECT row{inner.left, top, right, top + kRowHeight};
    if (i == selected_) FillRect(context, &row, GetSysColorBrush(COLOR_HIGHLIGHT));
    SetTextColor(context, GetSysColor(i == selected_ ? COLOR_HIGHLIGHTTEXT : COLOR_WINDOWTEXT));
    // Moved only after the highlight is filled, which thus spans the whole row.
    row.left += 6;
    const std::u16string text = entry.isFolder ? entry.name + u'\\' : entry.name;
    DrawTextW(context, text.c_str(), -1, &row,
              DT_VCENTER | DT_SINGLELINE | DT_NOPREFIX | DT_END_ELLIPSIS);
  }
}

}  // namespace Platform
