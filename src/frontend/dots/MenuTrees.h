// The trees of the main menu: red dots for what waits to be taken or done, new dots for what the player hasn't looked at yet.
//
// The menu puts them on the object above its own, for they go on while it is closed:
//   Attach<RedDotTreeBehaviour>(parent).Init([this](Dots::Tree& dots) { dots.Bind(dots.Find("Menu", "Mail"), ...); });
// Screens reach them by RedDots() and NewDots(), which are null while there is no menu.
#pragma once

#include <optional>

#include "frontend/dots/Tree.h"
#include "frontend/kit/PlayerWatch.h"
#include "frontend/kit/View.h"

namespace Dots {

class MenuTree : public View {
 public:
  Dots::Tree Tree;

  // Binds the menu's own handlers, now and whenever the tree is built anew.
  void Init(Func<void(Dots::Tree&)> bind);

 protected:
  explicit MenuTree(engine::Live<MenuTree>& current) : current_(current) {}
  virtual void Build() = 0;
  virtual void Hear() = 0;
  // Whether dots depend on that property of the player.
  virtual bool DependsOn(std::string_view property) const = 0;

  template <class... Events>
  void InvalidateOn(Events&... events) {
    (Listen(events, [this](const auto&...) { Tree.Invalidate(); }), ...);
  }

 private:
  void OnShown() override;
  void OnHidden() override;
  void Update() override;

  engine::Live<MenuTree>& current_;  // the one in use
  Func<void(Dots::Tree&)> bind_;
  std::optional<PlayerWatch> watch_;
};

}  // namespace Dots

class RedDotTreeBehaviour final : public Dots::MenuTree {
 public:
  RedDotTreeBehaviour();

 private:
  void Build() override;
  void Hear() override;
  bool DependsOn(std::string_view property) const override;
};
class NewDotTreeBehaviour final : public Dots::MenuTree {
 public:
  NewDotTreeBehaviour();

 private:
  void Build() override;
  void Hear() override;
  bool DependsOn(std::string_view property) const override;
};

Ptr<Dots::Tree> RedDots();
Ptr<Dots::Tree> NewDots();
