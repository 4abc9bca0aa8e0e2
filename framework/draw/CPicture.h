// A shared picture, decoded from one of the library's PNG resources. A missing resource is no
// error: the picture is empty, and drawing it draws nothing.
#pragma once

#include <cstdint>
#include <memory>

namespace Vantor {

class CMemoryPixmap;

class CPicture {
 public:
  CPicture();
  explicit CPicture(const char* name) { LoadPNG(name); }  // of the type "PNGf"

  // Each empties the picture first and tells whether the resource was found. Damaged data raises
  // the PNG decoder's error.
  bool LoadPNG(const char* name) { return LoadResource("PNGf", name); }
  bool LoadResource(const char* type, std::uint16_t id);
  bool LoadResource(const char* type, const char* name);
  void Clear();

  const CMemoryPixmap* GetPixmap() const { return pixmap_.get(); }  // null when empty
  std::int32_t GetWidth() const;
  std::int32_t GetHeight() const;

  // Multiplies the alpha, where there is one. Other holders of the picture keep theirs.
  void Fade(double factor);

 private:
  std::shared_ptr<CMemoryPixmap> pixmap_;
};

}  // namespace Vantor
