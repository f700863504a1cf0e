// The base of windows. A window holds screens, one above the other: the newest is on top, and what it has hidden comes back when it goes.
//
//   struct UIWindow_Menu final : Follows<UIWindow, MenuViewModel> { ... };
//   WINDOW(UIWindow_Menu, MenuUI);
//
// Its layout is that of its class. OnShown and OnHidden are told as for every view, Update runs while it is shown.
#pragma once

#include <vector>

#include "frontend/kit/Screen.h"

#define WINDOW(Class, Category)                                                           \
  static const ::kit::WindowClass Class##_Window(#Class, ::kit::WindowCategory::Category, \
                                                 [](GameObject& object) -> UIWindow& { return engine::Attach<Class>(object); })

namespace kit {

class UIWindow : public View {
 public:
  static constexpr bool kMakesItsModel = true;
  enum class AnimationType : uint8_t { None, Fade };

  // Set by a class in its constructor.
  AnimationType WindowAnimationType{}, WindowAnimationTypeByFocus{};  // as it opens and closes; as it comes back after a focus window
  float fadeDuration = 0.5f;
  int32_t Depth = 0;          // among all windows; 0: above those that were there before
  bool TakesTouches = false;  // also those beside its parts; else each screen says whether it does
  NotchOpenType UINotchOpenType{};
  Str OpenBannerKey, CloseBannerKey;

  WindowCategory windowCategory{};
  // It was opened for the sake of a screen, and closes with the last one.
  bool IsWarp = false;

  bool IsOpen() const;
  // The screen on top, or null.
  Ptr<UIElement> Peek() const;
  size_t ElementStackCount() const;
  bool Holds(const UIElement& screen) const;  // shown, or below another one
  std::vector<UIElement*> ChildElements() const { return Object().GetComponentsBelow<UIElement>(); }

  // What a window may do beside its screens. `OnShowWindow` also comes when it is opened once more.
  virtual void OnShowWindow() {}
  virtual void OnHideWindow() {}             // not when all windows go at once
  virtual bool HideCheck() { return true; }  // whether it lets itself be closed
  virtual void OnBeforeOpenChildElement(UIElement& screen) {}
  virtual void OnOpenChildElement(UIElement& screen) {}
  virtual void OnHideChildElement(UIElement& screen) {}
  virtual void OnChildElementAllClosed() {}
  virtual void OnHideAllChildElements() {}

  // The steps of windows/UIGlobal.h, which others call.
  void Active();
  bool InActive(bool doHideAction, bool hideForce);
  void Open(UIElement& screen, Ptr<const AnyEvent> message, Opening how);
  void Pop();
  void PopAll(bool doHideAction);
  Ptr<UIElement> CloseTargetElement(std::string_view name);
  bool IsWarpEnd() const { return IsWarp && stackForWarpDepth_.empty(); }
  // Out of sight behind a focus window, and back.
  void SetActiveWindow(bool isActive);
  // Also behind a focus window.
  bool IsWanted() const { return isOpen_; }

 private:
  using Stack = std::vector<engine::Live<UIElement>>;
  void Fade(AnimationType type, bool isIn);
  void Push(UIElement& screen, Opening how);
  void Show(UIElement& screen);
  void Hide(UIElement& screen, bool isLast, bool doHideAction);
  void ShowBelow(UIElement& gone);
  Stack& Screens() { return IsWarp ? stackForWarpDepth_ : stack_; }

  Stack stack_, stackForWarpDepth_;
  bool isOpen_ = false;
};

}  // namespace kit
