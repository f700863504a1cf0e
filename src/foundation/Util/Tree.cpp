/*
 * Keeps a tree in which each node holds its children and points back to its parent, and walks it
 * depth first or breadth first. Searches, printing and Dispose are built on the same traversals,
 * with lambdas that do the work at each node. Links up and down are kept separately: Dispose cuts
 * only the upward ones.
 */
#include "foundation/Util/Tree.h"

#include <algorithm>
#include <cstdio>
#include <string>

#include "base/Format.h"
#include "foundation/Util/Collections.h"

namespace Util::Tree {

// A child may outlive this node through another Ref, so its way up is cleared. The test spares a
// child that was since added to another parent, because AddChild leaves it in this list too.
Node::~Node() {
  for (const auto& child : Children)
    if (child->Parent == this) child->Parent = nullptr;
}

void Node::AddChild(Ref<Node> child) {
  child->Parent = this;
  Children.push_back(child);
}

bool Node::RemoveChild(Ptr<Node> child) {
  const auto place = std::find_if(Children.begin(), Children.end(), [&](const auto& each) { return each.get() == child.get(); });
  if (place == Children.end()) return false;
  // This reference keeps the node alive once erase has dropped the one in the list, so that
  // Dispose can still run on it.
  const Ref<Node> removed = *place;
  Children.erase(place);
  removed->Dispose();
  return true;
}

Ptr<Node> Node::GetChild(std::string_view name) const {
  return Util::Find(Children, [&](const auto& child) { return child->Name == name; });
}
Ptr<Node> Node::FindChild(std::string_view name, int32_t id) const {
  return Util::Find(Children, [&](const auto& child) { return child->Name == name && child->Id == id; });
}

// The lambda returns false at the first match, which ends the walk before a deeper node could
// replace it. With B:2 both below Root and below Root's child A:1, the one directly below Root is
// found.
Ptr<Node> Node::Find(std::string_view name, int32_t id) {
  Ptr<Node> found;
  NodeTraverse::BreadthFirstTraverse(*this,
                                     [&](Node& node) {
                                       if (node.Name == name && node.Id == id) found = &node;
                                       return !found;
                                     },
                                     {});
  return found;
}

// Counts the steps up to a node without a parent: 0 for the root, 1 for its children, and 0 again
// for any node after Dispose.
int32_t Node::GetDepth() const noexcept {
  int32_t depth = 0;
  for (const Node* above = Parent.get(); above; above = above->Parent.get()) ++depth;
  return depth;
}

Str Node::ToString() const { return Format("{0}:{1}", Name, Id); }

// Children stay in their lists, so a removed branch can still be walked downwards.
void Node::Dispose() {
  NodeTraverse::DepthFirstTraverse(*this, [](Node& node) { node.Parent = nullptr; }, {});
}

Ref<Node> Tree::CreateNode(Node& parent, Str name, int32_t id) {
  const Ref<Node> node = Ref<Node>::New(name, id);
  parent.AddChild(node);
  return node;
}

void Tree::Print(const Func<void(std::string_view)>& line) const {
  line("Printing Tree Start.");
  std::string indent;
  NodeTraverse::DepthFirstTraverse(
      *Root,
      [&](Node& node) {
        line(indent + node.ToString().c_str());
        // Grows on entering a node and shrinks on leaving it, so siblings line up: Root has no
        // indent, its grandchildren have four spaces.
        indent += "  ";
      },
      [&](Node&) { indent.resize(indent.size() - 2); });
  line("Printing Tree End.");
}

void Tree::Print() const {
  // A string_view needn't end in a null character, so the length is passed as the precision.
  Print([](std::string_view line) { std::printf("%.*s\n", static_cast<int>(line.size()), line.data()); });
}

void NodeTraverse::DepthFirstTraverse(Node& self, const Action& preAction, const Action& postAction) {
  if (preAction) preAction(self);
  for (const auto& child : self.Children) DepthFirstTraverse(*child, preAction, postAction);
  if (postAction) postAction(self);
}

// The caller must pass abort as false, since it is only ever set to true here. Once set, the
// remaining siblings return at once.
void NodeTraverse::DepthFirstTraverse(Node& self, const Test& preAction, const Test& postAction, bool& abort) {
  if (abort) return;
  if (preAction && !preAction(self)) {
    abort = true;
    return;
  }
  for (const auto& child : self.Children) DepthFirstTraverse(*child, preAction, postAction, abort);
  if (postAction && !postAction(self)) abort = true;
}

void NodeTraverse::BreadthFirstTraverse(Node& self, const Test& preAction, const Test& postAction) {
  // Visited nodes stay in the vector and i moves past them. An index is used because push_back may
  // move the elements; node refers to the Node itself and stays valid.
  std::vector<Node*> queue = {&self};
  for (size_t i = 0; i < queue.size(); ++i) {
    Node& node = *queue[i];
    if (preAction && !preAction(node)) return;
    for (const auto& child : node.Children) queue.push_back(child.get());
    if (postAction && !postAction(node)) return;
  }
}

}  // namespace Util::Tree
