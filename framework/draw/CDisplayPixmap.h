// The pixmap behind an image port: one plane in a bitmap section that the port draws into.
//
// It has pixels only while it is attached to a port. An attached pixmap is resized through
// CImagePort::ChangePixmap, which takes the section out of the port's context meanwhile.
#pragma once

#include <cstdint>

#include "framework/draw/CBasicPixmap.h"
#include "platform/Drawing.h"

namespace Vantor {

class CImagePort;

class CDisplayPixmap : public CBasicPixmap {
 public:
  CDisplayPixmap(std::int32_t bitsPerPixel, std::int32_t width, std::int32_t height);
  CDisplayPixmap(CImagePort& port, std::int32_t width, std::int32_t height);  // of its depth
  CDisplayPixmap(const CDisplayPixmap&) = delete;
  ~CDisplayPixmap() override;

  // Attaches the pixmap to a port, which must outlive it or be taken away first, or to none. The
  // pixels are lost.
  void SetPort(CImagePort* port);

  HBITMAP GetBitmap() const { return section_.bitmap; }
  std::uint8_t* GetBaseAddress() const override { return section_.bits; }

 protected:
  void MakeStorage(const Layout& layout) override;

 private:
  struct Section {
    HBITMAP bitmap = nullptr;
    std::uint8_t* bits = nullptr;
  };

  Section MakeSection(const CImagePort& port, const Layout& layout) const;
  void DeleteSection();
  void Detach();

  CImagePort* port_ = nullptr;
  Section section_;
};

}  // namespace Vantor
