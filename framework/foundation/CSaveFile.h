// Asks the user for the folder and name of a file to save, in the system's dialog.
//
//   CSaveFile dialog(CExecutable::GetModalExecutable());
//   dialog.AddFileKind(FileKind::Create("$$$/.../3ds=3ds (.3ds)", '3ds '));
//   dialog.SetTitle("$$$/.../Title=Export 3ds");
//   if (dialog.Ask(folder, name)) ...
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "framework/foundation/CDirectory.h"
#include "framework/foundation/CString.h"

namespace Vantor {

class CMessenger;

// A kind of file that can be chosen.
struct FileKind {
  // An extension is a code of up to four characters, the first one in the highest byte, ended early
  // by a blank or any byte below; 0 stands for none. The description may be a localisable key.
  // The system's dialogs don't ask for the type and the creator.
  static std::shared_ptr<const FileKind> Create(const CString& description, std::uint32_t extension,
                                                std::uint32_t type = 0, std::uint32_t creator = 0);

  CString description;
  std::vector<std::uint32_t> extensions;
  std::vector<std::uint32_t> types{};
  std::vector<std::uint32_t> creators{};
};

// What the file dialogs have in common.
class CNavigator {
 public:
  void AddFileKind(std::shared_ptr<const FileKind> kind) { kinds_.push_back(std::move(kind)); }
  void ClearFileKinds() { kinds_.clear(); }

  void SetTitle(CString title) { title_ = title.Localize(); }  // empty: the system's own
  void ClearTitle() { title_.Clear(); }

  // Texts for dialogs that have room for them; those of the system don't.
  enum EText { kText_Prompt, kText_NameLabel, kText_Accept, kText_Cancel };
  void SetText(EText which, CString text) { texts_[which] = text.Localize(); }
  void ClearText(EText which) { texts_[which].Clear(); }
  const CString& GetText(EText which) const { return texts_[which]; }

  void SetFolder(const CVolEntry& folder) { folder_ = folder.GetWidePath(); }  // to begin in
  void ClearFolder() { folder_.clear(); }

  // The kinds as the system's dialogs take them: description and patterns in turn, a NUL behind
  // each and one more at the end.
  std::u16string BuildFilter() const;
  std::string BuildFilterA() const;  // in the system's code page

 protected:
  explicit CNavigator(CMessenger* owner) : owner_(owner) {}

  CMessenger* owner_;  // whose window the dialog belongs to; may be null
  std::vector<std::shared_ptr<const FileKind>> kinds_;
  CString title_;
  std::array<CString, 4> texts_;
  std::u16string folder_;
};

class CSaveFile : public CNavigator {
 public:
  // The type and the creator are those of the file to come.
  explicit CSaveFile(CMessenger* owner, std::uint32_t type = 0, std::uint32_t creator = 0)
      : CNavigator(owner), type_(type), creator_(creator) {}

  std::uint32_t GetType() const { return type_; }
  std::uint32_t GetCreator() const { return creator_; }

  // `name` is proposed. True when the user has chosen a file, which may exist: the user has agreed
  // to replace it. False leaves folder and name alone.
  bool Ask(CDirectory& folder, CString& name) const;

 private:
  std::uint32_t type_;
  std::uint32_t creator_;
};

}  // namespace Vantor
