// What the editor asks of the program that runs it. The plug-in's filter implements it over the
// host's interface.
//
//   PDialog dialog(&filter, filter);
//   dialog.SetWindowState(saved);
//   dialog.Open();
//   LoadHostDocument(...); ReadStoredPlanes(document, &filter);  // see StoredPlanes.h
//   dialog.Run();
//   saved = dialog.GetWindowState();
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/document/Document.h"
#include "engine/image/PixelBuffer.h"
#include "framework/draw/CSystemPort.h"
#include "framework/foundation/CColor.h"

namespace Project {

// The document as the host holds it.
struct HostContent {
  std::unique_ptr<Calvora::SourceImage> picture;  // never null
  std::optional<std::string> savedPlanes;         // none when the host has none, or several
};

class EditorHost {
 public:
  virtual Calvora::Document& GetDocument() = 0;

  // Draws a rectangle of the buffer with its corner at the port's (x, y), in the host's colours.
  // The buffer holds ImagePixels, whose alpha doesn't count. Only the rectangle is read, and the
  // buffer may change after the call.
  virtual void DisplayPixels(const Calvora::PixelBuffer& buffer, const Vantor::CRect& source,
                             Vantor::CSystemPort& port, std::int32_t x, std::int32_t y) = 0;

  // The host's way of choosing colours. Components are red, green and blue; in a grey document only
  // the first counts.
  static constexpr std::int32_t kGraySpace = 4;
  virtual std::int32_t GetColorSpace() const = 0;
  virtual bool CanPickColor() const = 0;
  // Modal. None when the user changes his mind.
  virtual std::optional<Vantor::CColor> PickColor(Vantor::CColor color) = 0;

  // The user accepts the edit. Stores picture and planes, and remembers that it has been applied.
  // When it throws, the host's document is as it was, and the dialog stays open.
  virtual void StoreDocument() = 0;

  // For starting over. Reading changes nothing in the editor's document.
  virtual HostContent ReadHostContent() = 0;
  virtual void ResetSettings() = 0;  // the defaults; the tool is that of plane editing

 protected:
  ~EditorHost() = default;
};

}  // namespace Project
