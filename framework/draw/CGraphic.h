// Something small that can be drawn on a port, such as the face of a button or a frame:
//
//   port.DrawGraphic(graphic);
//
// Classes of graphics can be made by name, so that a layout can choose a look.
#pragma once

#include <memory>
#include <string>

namespace Vantor {

class CSystemPort;

class CGraphic {
 public:
  using Factory = std::unique_ptr<CGraphic> (*)();

  virtual ~CGraphic() = default;
  virtual void Draw(CSystemPort& port) const = 0;

  // The first registration of a name stays until it is taken back.
  static void RegisterClass(const std::string& name, Factory factory);
  static void UnregisterClass(const std::string& name);
  static std::unique_ptr<CGraphic> Create(const std::string& name);  // null for an unknown name

 protected:
  CGraphic() = default;
  CGraphic(const CGraphic&) = default;
  CGraphic& operator=(const CGraphic&) = default;
};

}  // namespace Vantor
