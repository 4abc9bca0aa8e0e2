// The person in front of the screen: the desktop in one resizable SDL window, which is that of the
// program's foremost window.
#pragma once

#include <deque>
#include <string>
#include <vector>

#include "platform/User.h"

struct SDL_Window;
union SDL_Event;
struct SDL_KeyboardEvent;
struct SDL_WindowEvent;

namespace Platform {

class ScreenUser : public User {
 public:
  // Opens the window, which gives the desktop its size. Throws std::runtime_error, with a text for
  // the user, when there is no screen.
  explicit ScreenUser(const std::string& title);
  ~ScreenUser() override;
  ScreenUser(const ScreenUser&) = delete;
  ScreenUser& operator=(const ScreenUser&) = delete;

  std::optional<UserAction> NextAction() override;
  void Wait(std::uint64_t milliseconds) override;
  void Show(const Raster& desktop, const Region& changed) override;
  void Entitle(const std::u16string& title, SIZE smallest) override;
  void FitTo(SIZE window) override;
  std::optional<std::u16string> SharedClipboard() override;
  void ShareClipboard(const std::u16string& text) override;

 private:
  void Handle(const SDL_Event& event);
  void HandleWindow(const SDL_WindowEvent& event);
  void HandleKey(const SDL_KeyboardEvent& event);
  void HandleText(const std::string& text);
  void HandleMotion(int x, int y);  // in the screen's pixels
  void MoveTo(POINT position);
  void ReleaseLostButtons();

  SIZE GetFirstSize() const;
  void SetSize(SIZE size, bool sizable);
  void Resize();
  void Repaint();
  void Copy(const Raster& source, POINT sourceCorner, const RECT& target);
  void Enlarge(const Raster& source, POINT sourceCorner, const RECT& target);
  void CopyPixels(const Raster& source, POINT sourceCorner, const RECT& target);
  void RefreshCursor();
  void DrawCursor();
  void Flush();  // shows what Copy has changed

  SDL_Window* window_ = nullptr;
  bool isOpen_ = false;  // it stays hidden until there is something to show
  SIZE fitted_{};        // the size of the only window, if this one has taken it
  int scale_ = 1;        // the screen's pixels for each of the desktop's, across and down
  std::deque<UserAction> actions_;  // done, but not asked for yet
  POINT mouse_{};
  unsigned heldButtons_ = 0;      // SDL's mask
  std::int32_t lastKeyCode_ = 0;  // SDL's, of the key pressed last
  bool hasAltGr_ = false;         // the right Alt key; known once it has typed something
  bool mouseInside_ = false;

  std::vector<RECT> fresh_;  // copied, but not shown yet; in the screen's pixels

  // What is on the screen now. The rectangle is empty while there is no cursor.
  HCURSOR shownCursor_ = nullptr;
  POINT shownPosition_{};
  RECT cursorRect_{};
};

}  // namespace Platform
