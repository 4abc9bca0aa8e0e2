#include "platform/windows/WindowTree.h"

#include <algorithm>

#include "platform/system/Failure.h"

namespace Platform {
namespace {

struct Tree {
  std::vector<std::unique_ptr<Window>> windows;  // by handle; the first is the root
  std::vector<std::unique_ptr<Window>> buried;
};

// Never destroyed: windows may still stand when the program ends.
Tree& TheTree() {
  static Tree& tree = *new Tree;
  return tree;
}

constexpr std::uintptr_t kFirstHandle = 0x10010;
constexpr std::uintptr_t kHandleStep = 2;

std::size_t IndexOf(HWND handle) {
  return (reinterpret_cast<std::uintptr_t>(handle) - kFirstHandle) / kHandleStep;
}

bool IsTopmost(const Window& window) {
  if (window.exStyle & WS_EX_TOPMOST) return true;
  const Window* owner = window.owner ? FindWindowOf(window.owner) : nullptr;
  return owner && IsTopmost(*owner);
}

// Puts `window` into `order` behind all that it owns.
void Emit(Window* window, std::vector<Window*>& waiting, std::vector<Window*>& order) {
  std::erase(waiting, window);
  const std::vector<Window*> candidates = waiting;
  for (Window* other : candidates) {
    if (other->owner == window->handle && std::ranges::count(waiting, other)) {
      Emit(other, waiting, order);
    }
  }
  order.push_back(window);
}

void KeepOwnersBehind(std::vector<Window*>& siblings) {
  std::vector<Window*> waiting = siblings;
  std::vector<Window*> order;
  order.reserve(siblings.size());
  while (!waiting.empty()) Emit(waiting.front(), waiting, order);
  std::ranges::stable_partition(order, [](const Window* window) { return IsTopmost(*window); });
  siblings = std::move(order);
}

}  // namespace

Window::~Window() {
  if (context) DeleteWindowContext(context);
  if (frameContext) DeleteWindowContext(frameContext);
}

bool Window::IsTopLevel() const { return parent && !parent->parent; }

Window& RootWindow() {
  Tree& tree = TheTree();
  if (tree.windows.empty()) AddWindow().style = WS_VISIBLE;
  return *tree.windows.front();
}

Window* FindWindowOf(HWND handle) {
  RootWindow();
  const auto& windows = TheTree().windows;
  const std::size_t index = IndexOf(handle);
  Window* found = reinterpret_cast<std::uintptr_t>(handle) >= kFirstHandle && index < windows.size()
                      ? windows[index].get()
                      : nullptr;
  return found && found->handle == handle ? found
                                          : Fail<Window*>(ERROR_INVALID_WINDOW_HANDLE, nullptr);
}

Window& AddWindow() {
  auto& windows = TheTree().windows;
  auto window = std::make_unique<Window>();
  window->handle = reinterpret_cast<HWND>(kFirstHandle + kHandleStep * windows.size());
  return *windows.emplace_back(std::move(window));
}

void BuryWindow(Window& window) {
  window.alive = false;
  if (window.parent) std::erase(window.parent->children, &window);
  Tree& tree = TheTree();
  tree.buried.push_back(std::move(tree.windows[IndexOf(window.handle)]));
}

void FreeBuriedWindows() { TheTree().buried.clear(); }

std::vector<HWND> HandlesOf(const std::vector<Window*>& windows) {
  std::vector<HWND> handles;
  handles.reserve(windows.size());
  for (const Window* window : windows) handles.push_back(window->handle);
  return handles;
}

Window& TopLevelOf(Window& window) {
  Window* top = &window;
  while (top->parent && top->parent->parent) top = top->parent;
  return *top;
}

bool IsShown(const Window& window) {
  for (const Window* at = &window; at; at = at->parent) {
    if (!(at->style & WS_VISIBLE) || !at->alive) return false;
    if (at != &window && at->style & WS_MINIMIZE) return false;
  }
  return true;
}

bool IsUsable(const Window& window) {
  for (const Window* at = &window; at; at = at->parent) {
    if (at->style & WS_DISABLED) return false;
  }
  return true;
}

bool IsEnding(const Window& window) {
  for (const Window* at = &window; at; at = at->parent) {
    if (at->ending) return true;
  }
  return false;
}

bool Contains(const Window& ancestor, const Window& window) {
  for (const Window* at = &window; at; at = at->parent) {
    if (at == &ancestor) return true;
  }
  return false;
}

bool IsOwnedBy(const Window& window, HWND owner) {
  for (const Window* at = &window; at && at->owner; at = FindWindowOf(at->owner)) {
    if (at->owner == owner) return true;
  }
  return false;
}

POINT ScreenCorner(const Window& window) {
  POINT corner{window.frame.left, window.frame.top};
  for (const Window* at = window.parent; at; at = at->parent) {
    corner.x += at->frame.left + at->client.left;
    corner.y += at->frame.top + at->client.top;
  }
  return corner;
}

POINT ClientCorner(const Window& window) {
  const POINT corner = ScreenCorner(window);
  return {corner.x + window.client.left, corner.y + window.client.top};
}

RECT ScreenFrame(const Window& window) {
  return Moved({0, 0, window.Width(), window.Height()}, ScreenCorner(window));
}

Region OutlineOf(const Window& window) {
  Region outline(window.frame);
  if (window.shape) {
    outline.Intersect(Region(*window.shape).Offset(window.frame.left, window.frame.top));
  }
  return outline;
}

void RaiseWindow(Window& window) {
  Window* owner = window.owner ? FindWindowOf(window.owner) : nullptr;
  if (owner && owner->parent == window.parent) RaiseWindow(*owner);
  PlaceBehind(window, HWND_TOP);
}

void PlaceBehind(Window& window, HWND after) {
  std::vector<Window*>& siblings = window.parent->children;
  std::erase(siblings, &window);
  auto place = after == HWND_BOTTOM ? siblings.end() : siblings.begin();
  const auto sibling = std::ranges::find(siblings, after, &Window::handle);
  if (sibling != siblings.end()) place = sibling + 1;
  siblings.insert(place, &window);
  KeepOwnersBehind(siblings);
}

}  // namespace Platform

using namespace Platform;

BOOL IsWindow(HWND window) { return FindWindowOf(window) != nullptr; }

HWND GetDesktopWindow() { return RootWindow().handle; }

HWND GetParent(HWND handle) {
  const Window* window = FindWindowOf(handle);
  if (!window) return nullptr;
  if (window->style & WS_POPUP) return window->owner;
  return window->style & WS_CHILD ? window->parent->handle : nullptr;
}

HWND GetWindow(HWND handle, UINT relation) {
  const Window* window = FindWindowOf(handle);
  if (!window) return nullptr;
  if (relation == GW_OWNER) return window->owner;
  if (relation == GW_CHILD) {
    return window->children.empty() ? nullptr : window->children.front()->handle;
  }
  if (!window->parent) return nullptr;
  const auto& siblings = window->parent->children;
  const auto self = std::ranges::find(siblings, window);
  switch (relation) {
    case GW_HWNDFIRST:
      return siblings.front()->handle;
    case GW_HWNDLAST:
      return siblings.back()->handle;
    case GW_HWNDNEXT:
      return self + 1 == siblings.end() ? nullptr : self[1]->handle;
    case GW_HWNDPREV:
      return self == siblings.begin() ? nullptr : self[-1]->handle;
    default:
      return Fail<HWND>(ERROR_INVALID_PARAMETER);
  }
}

BOOL IsChild(HWND parent, HWND handle) {
  const Window* ancestor = FindWindowOf(parent);
  const Window* window = FindWindowOf(handle);
  return ancestor && window && ancestor != window && !window->IsTopLevel() &&
         Contains(*ancestor, *window);
}

int GetDlgCtrlID(HWND window) { return static_cast<int>(GetWindowLongPtrW(window, GWLP_ID)); }

namespace {

BOOL Enumerate(const std::vector<HWND>& snapshot, WNDENUMPROC callback, LPARAM parameter) {
  for (HWND window : snapshot) {
    if (IsWindow(window) && !callback(window, parameter)) return FALSE;
  }
  return TRUE;
}

void CollectDescendants(const Window& window, std::vector<HWND>& found) {
  for (const Window* child : window.children) {
    found.push_back(child->handle);
    CollectDescendants(*child, found);
  }
}

}  // namespace

BOOL EnumWindows(WNDENUMPROC callback, LPARAM parameter) {
  return Enumerate(HandlesOf(RootWindow().children), callback, parameter);
}

BOOL EnumThreadWindows(DWORD thread, WNDENUMPROC callback, LPARAM parameter) {
  if (thread != GetCurrentThreadId()) return FALSE;
  return EnumWindows(callback, parameter);
}

BOOL EnumChildWindows(HWND parent, WNDENUMPROC callback, LPARAM parameter) {
  const Window* window = parent ? FindWindowOf(parent) : &RootWindow();
  if (!window) return FALSE;
  std::vector<HWND> found;
  CollectDescendants(*window, found);
  return Enumerate(found, callback, parameter);
}

DWORD GetWindowThreadProcessId(HWND window, DWORD* process) {
  if (!IsWindow(window)) return 0;
  if (process) *process = GetCurrentProcessId();
  return GetCurrentThreadId();
}
