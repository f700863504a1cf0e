#include "frontend/dots/Tree.h"

#include <algorithm>
#include <utility>

#include "base/Format.h"
#include "foundation/Logger/Log.h"

namespace Dots {

Node::~Node() {
  for (const Ref<Node>& child : children_) child->parent_ = nullptr;
}

template <class F>
Ptr<Node> Node::FindIf(F fits) {
  std::vector<Node*> nodes{this};
  for (size_t i = 0; i < nodes.size(); ++i) {
    if (fits(*nodes[i])) return nodes[i];
    for (const Ref<Node>& child : nodes[i]->children_) nodes.push_back(child.get());
  }
  return nullptr;
}
Ptr<Node> Node::Find(std::string_view name) {
  return FindIf([&](const Node& node) { return node.Name == name; });
}
Ptr<Node> Node::Find(int32_t id) {
  return FindIf([&](const Node& node) { return node.Id == id; });
}

void Node::CalcActivity() {
  const bool was = Activity();
  for (const Ref<Node>& child : children_) child->CalcActivity();
  activitySelf_ = IsActivitySelf();
  CountActiveChildren();
  if (Activity() != was) shown_.reset();
}
void Node::CountActiveChildren() {
  activeChildren_ = static_cast<int32_t>(std::ranges::count_if(children_, [](const Ref<Node>& child) { return child->Activity(); }));
}

void Tree::Append(Node& parent, const Ref<Node>& child) {
  child->parent_ = &parent;
  parent.children_.push_back(child);
}
void Tree::RemoveChildren(Node& node) {
  for (const Ref<Node>& child : std::exchange(node.children_, {})) {
    UnbindAll(child.get());
    std::erase_if(polled_, [&](const Ref<Node>& polled) { return child->FindIf([&](const Node& n) { return &n == polled.get(); }); });
    child->parent_ = nullptr;
  }
}

void Tree::Bind(Ptr<Node> node, const Ref<NodeActivityHandler>& handler) {
  if (!node) return;
  Unbind(node);
  node->handler_ = handler;
  node->shown_.reset();
  bound_.push_back(node.get());
}
void Tree::Unbind(Ptr<Node> node) {
  if (!node || !node->handler_) return;
  const Ref<NodeActivityHandler> handler = std::exchange(node->handler_, nullptr);
  std::erase(bound_, Ref<Node>(node));
  handler->InActive(*node);
}
void Tree::UnbindAll(Ptr<Node> node) {
  if (!node) return;
  Unbind(node);
  for (const Ref<Node>& child : std::vector(node->children_)) UnbindAll(child.get());
}

void Tree::Invalidate() {
  isInvalid_ = true;
  for (const Ref<Node>& node : bound_) node->shown_.reset();
}

void Tree::CalcNodeActivity(Ptr<Node> node) {
  if (!node) return Logger::Log::Warn("Tree", "CalcNodeActivity() - target is null!");
  bool was = node->Activity();
  node->CalcActivity();
  for (Node* at = node.get(); at->Activity() != was && at->parent_;) {
    at = at->parent_;
    was = at->Activity();
    at->CountActiveChildren();
    if (at->Activity() != was) at->shown_.reset();
  }
}

void Tree::Tell(Node& node) {
  const Ref<NodeActivityHandler> handler = node.handler_;
  const bool activity = node.Activity();
  if (handler && handler->OnActivityChanged(node) && handler == node.handler_) node.shown_ = activity;
}
void Tree::Reactivate() {
  for (size_t i = 0; i < bound_.size(); ++i) Tell(*Ref<Node>(bound_[i]));
}
void Tree::Update() {
  for (size_t i = 0; i < polled_.size(); ++i)
    if (polled_[i]->OnUpdate(*this)) Invalidate();
  if (std::exchange(isInvalid_, false)) Root->CalcActivity();
  for (size_t i = 0; i < bound_.size(); ++i)
    if (!bound_[i]->shown_) Tell(*Ref<Node>(bound_[i]));
}

std::string Tree::Print() const {
  std::string lines;
  const auto print = [&](const auto& self, const Node& node, size_t depth) -> void {
    lines += Format("{0}{1}({2}), {3}:{4}\n", std::string(depth * 2, ' '), node.Name, node.Id, node.Activity(), node.activeChildren_);
    for (const Ref<Node>& child : node.children_) self(self, *child, depth + 1);
  };
  print(print, *Root, 0);
  return lines;
}

}  // namespace Dots
