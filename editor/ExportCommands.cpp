/*
 * Exports the document's planes as DXF, 3DS or QDE. The three public commands differ only in the
 * format's texts and in the functions they hand to the Export template. That template runs the
 * steps in order: count the planes that can go out, tell the user about the others, ask for a
 * file, ask about further files that would be replaced, and write. A refusal at any step ends the
 * export before anything is written.
 */
#include "editor/ExportCommands.h"

#include <algorithm>
#include <string>
#include <vector>

#include "editor/ExportFiles.h"
#include "engine/export/WriteSceneFiles.h"
#include "engine/tools/SurfacesModeManager.h"
#include "framework/foundation/CSaveFile.h"
#include "framework/foundation/SystemAlert.h"
#include "framework/window/CExecutable.h"
#include "framework/window/CWindow.h"

namespace Project {

using namespace Vantor;
using Calvora::Document;
using FileNames = std::vector<std::u16string>;

namespace {

// The texts are localization keys with the default text after the '='.
struct Format {
  const char* untitled;
  const char* kind;
  std::uint32_t extension;
  const char* title;
};

constexpr Format k3DS{"$$$/Quadrane/3dsExport/Untitled=Untitled.3ds",
                      "$$$/Quadrane/FileType/Export/3ds=3ds (.3ds)", 0x33647320,
                      "$$$/Quadrane/3dsExport/Title=Export 3ds"};
constexpr Format kQDE{"$$$/Quadrane/QDEExport/Untitled=Untitled.qde",
                      "$$$/Quadrane/FileType/Export/qde=qde (.qde)", 0x71646520,
                      "$$$/Quadrane/qdeExport/Title=Export qde"};
constexpr Format kDXF{"$$$/Quadrane/DXFExport/Untitled=Untitled.dxf",
                      "$$$/Quadrane/FileType/Export/DXF=DXF (.dxf)", 0x64786620,
                      "$$$/Quadrane/DXFExport/Title=Export DXF"};

constexpr char kAlertTitle[] = "$$$/Quadrane/Export/ReplaceTitle=Export";

// `name` works both ways: it goes into the dialog as the localized suggestion and comes back as
// the user's choice. The caller uses it and `folder` only when the result is true.
bool AskForFile(const Format& format, CDirectory& folder, CString& name) {
  name = format.untitled;
  name.Localize();
  CSaveFile dialog(CExecutable::GetModalExecutable());
  dialog.AddFileKind(FileKind::Create(format.kind, format.extension));
  dialog.SetTitle(format.title);
  return dialog.Ask(folder, name);
}

// The dialog has asked about the file that it named, and not about those that come with it.
bool MayReplace(FileNames names, const CString& chosen, const ExportFiles& files) {
  constexpr std::size_t kMostNames = 5;
  // What stays in the list is what the user hasn't agreed to yet: names other than the chosen one
  // whose files exist. The list is a copy, so the caller's names aren't touched.
  std::erase_if(names, [&](const std::u16string& name) {
    return CString(name).CollateCompare(chosen, false, true, false) == 0 || !files.Exists(name);
  });
  if (names.empty()) return true;
  CString list;
  for (std::size_t i = 0; i < std::min(names.size(), kMostNames); ++i) {
    list.Append(i == 0 ? CString() : CString(", ")).Append(CString(names[i]));
  }
  // With seven files in the way, five are named and an ellipsis stands for the other two.
  if (names.size() > kMostNames) list.Append(CString(u", \u2026"));
  CString message("$$$/Quadrane/Export/Replace=These files are there already: ^0. Replace them?");
  message.Localize().ReplaceParam(0, list);
  return ShowSystemAlert(EAlertButtons::kOkCancel, EAlertIcon::kWarning,
                         EAlertModality::kApplication, {}, message, kAlertTitle,
                         kAlertCancel) == kAlertOk;
}

// `count`, `getNames` and `write` are the engine's functions for one format. `getNames` must list
// each file that `write` will create, since MayReplace can only ask about files it is told of.
template <typename Count, typename GetNames, typename Write>
void Export(Document& document, const Format& format, Count count, GetNames getNames, Write write) {
  if (document.GetData().GetSurfacesModeManager()->IsEmpty()) return;  // the keys ask no menu
  // Comes before the file dialog, so that nobody picks a file for an export that would be empty.
  if (!TellLeftOutPlanes(document, count(document))) return;
  CDirectory folder;
  CString name;
  if (!AskForFile(format, folder, name)) return;
  CWindow::UpdateAllWindows();
  ExportFiles files(folder);
  const std::u16string fileName = name.ToWide();
  if (MayReplace(getNames(document, fileName), name, files)) write(document, fileName, files);
}

}  // namespace

bool TellLeftOutPlanes(const Document& document, std::size_t exported) {
  const std::size_t all = document.GetData().GetSurfacesModeManager()->GetSurfaces().size();
  // No message when nothing is left out. `exported` mustn't be more than `all`, because the
  // unsigned difference below would wrap.
  if (exported == all) return true;
  CString message(
      exported > 0 ? "$$$/Quadrane/Export/LeftOut=Planes that have no place in the scene and are "
                     "left out: ^0 of ^1."
                   : "$$$/Quadrane/Export/Empty=Planes that have no place in the scene: ^0 of "
                     "^1. Nothing is exported.");
  // With 3 of 5 planes exported the message says 2 of 5, and the export goes on. With none
  // exported it says 5 of 5, and the result is false.
  message.Localize().ReplaceParam(0, CString(std::to_string(all - exported).c_str()));
  message.ReplaceParam(1, CString(std::to_string(all).c_str()));
  ShowSystemAlert(EAlertButtons::kOk, EAlertIcon::kWarning, EAlertModality::kApplication, {},
                  message, kAlertTitle, kAlertOk);
  return exported > 0;
}

void Export3DS(Document& document) {
  Export(document, k3DS, Calvora::CountScenePlanes, Calvora::GetSceneFileNames,
         Calvora::WriteSceneFiles);
}

// Takes the same three functions as Export3DS, and the format isn't passed to them.
// WriteSceneFiles can therefore tell the two apart only by the file name.
void ExportQDE(Document& document) {
  Export(document, kQDE, Calvora::CountScenePlanes, Calvora::GetSceneFileNames,
         Calvora::WriteSceneFiles);
}

void ExportDXF(Document& document) {
  // DXF is a single file, wrapped in a list to suit Export. If GetDXFFileName changes the chosen
  // name and a file of that new name exists, MayReplace still asks about it.
  const auto getNames = [](const Document&, const std::u16string& fileName) {
    return FileNames{Calvora::GetDXFFileName(fileName)};
  };
  Export(document, kDXF, Calvora::CountDXFPlanes, getNames, Calvora::WriteDXF);
}

}  // namespace Project
