// The window of GetSaveFileNameW: a folder's contents, and a field for the name.
#pragma once

#include <string>
#include <vector>

#include "platform/FileDialog.h"
#include "platform/ModalDialog.h"

namespace Platform {

class SaveDialog : ModalDialog {
 public:
  explicit SaveDialog(const OPENFILENAMEW& request);

  std::u16string Run();  // the path that was chosen; empty when the user cancelled

 private:
  struct Entry {
    std::u16string name;
    bool isFolder;
  };

  LRESULT Handle(UINT message, WPARAM wParam, LPARAM lParam) override;
  bool TakesKey(int key, bool repeated) override;
  void UseAnswer() override;
  void Paint(HDC context) override;
  void PaintList(HDC context) const;

  void MakeControls();
  void MoveFocus(bool forward);

  // Choosing
  void Submit(const std::u16string& text, bool isAnswer);
  std::u16string FindFault(const std::u16string& path) const;  // empty: it can be saved there
  std::u16string Resolve(const std::u16string& text) const;    // the whole path; empty: not valid
  void AddExtension(std::u16string& path) const;
  bool IsListed(const std::u16string& name) const;  // by the file kind's patterns

  // The list
  void OpenFolder(const std::u16string& path);
  void Select(int index);
  void ScrollTo(int first);
  void FitBar();  // to the entries
  bool HasBar() const;
  int EntryAt(POINT point) const;  // -1: none

  std::u16string GetName() const;
  void SetName(const std::u16string& name);
  void KeepFileName();  // before the list writes into the field
  void SelectName();    // so that typing replaces it
  void Save();

  DWORD flags_;
  std::u16string title_;
  std::u16string defaultExtension_;
  std::u16string kind_;                   // the file kind's description
  std::vector<std::u16string> patterns_;  // "*.a"; none admits everything

  std::u16string folder_;  // ends with a backslash
  std::vector<Entry> entries_;
  int selected_ = -1;
  int first_ = 0;  // the entry in the top row

  std::u16string fileName_;  // comes back when a folder's name has been in the field
  HWND name_ = nullptr;
  HWND save_ = nullptr;
  HWND cancel_ = nullptr;
  HWND bar_ = nullptr;  // beside the list, while that is longer than there is room
  std::u16string result_;
};

}  // namespace Platform
