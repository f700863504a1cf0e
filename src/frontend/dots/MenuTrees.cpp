#include "frontend/dots/MenuTrees.h"

#include "frontend/kit/Client.h"

namespace Dots {

void MenuTree::Init(Func<void(Dots::Tree&)> bind) {
  bind_ = bind;
  if (IsActive()) bind_(Tree);
}

void MenuTree::OnShown() {
  if (!current_) current_ = this;
  Build();
  if (bind_) bind_(Tree);
  Tree.Invalidate();
  Hear();
  watch_.emplace([this](Sym property) { return DependsOn(property.Text()); }, [this] { Tree.Invalidate(); });
}
void MenuTree::OnHidden() {
  if (current_.get() == this) current_ = {};
  watch_.reset();
  Tree.Clear();
}
void MenuTree::Update() {
  if (client().Player) Tree.Update();
}

}  // namespace Dots

namespace {

engine::Live<Dots::MenuTree> redDots, newDots;

Ptr<Dots::Tree> TreeOf(const engine::Live<Dots::MenuTree>& behaviour) { return behaviour ? &behaviour->Tree : nullptr; }

}  // namespace

RedDotTreeBehaviour::RedDotTreeBehaviour() : MenuTree(redDots) {}
NewDotTreeBehaviour::NewDotTreeBehaviour() : MenuTree(newDots) {}

Ptr<Dots::Tree> RedDots() { return TreeOf(redDots); }
Ptr<Dots::Tree> NewDots() { return TreeOf(newDots); }
