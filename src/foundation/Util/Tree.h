// A tree of named and numbered nodes. Nothing keeps names or numbers unique: look-ups give
// the first node in their order.
#pragma once

#include <vector>

#include "base/Func.h"
#include "base/Ref.h"
#include "base/Str.h"

namespace Util::Tree {

class Node {
 public:
  const Str Name;
  const int32_t Id;
  Ptr<Node> Parent;
  std::vector<Ref<Node>> Children;

  Node(Str name, int32_t id) noexcept : Name(name), Id(id) {}
  Node(const Node&) = delete;
  ~Node();

  // Doesn't take the child from another parent's list.
  void AddChild(Ref<Node> child);
  // False if it isn't a child. The node and all below it lose their parents.
  bool RemoveChild(Ptr<Node> child);
  // Among the children, or null.
  Ptr<Node> GetChild(std::string_view name) const;
  Ptr<Node> FindChild(std::string_view name, int32_t id) const;
  // Among this node and all below it, the highest first.
  Ptr<Node> Find(std::string_view name, int32_t id);
  // The number of nodes above.
  int32_t GetDepth() const noexcept;
  Str ToString() const;  // Root:0
  void Dispose();
};

class Tree {
 public:
  const Ref<Node> Root = Ref<Node>::New("Root", 0);

  const Ref<Node>& GetRoot() const noexcept { return Root; }
  Ref<Node> CreateNode(Node& parent, Str name, int32_t id);
  Ptr<Node> FindNode(std::string_view name, int32_t id) const { return Root->Find(name, id); }
  // A line for each node, indented by its depth; to standard output without a callback.
  void Print(const Func<void(std::string_view)>& line) const;
  void Print() const;
  void Clear() { Root->Children.clear(); }
};

// Calls the first action on entering a node, the second on leaving it; either may be missing.
namespace NodeTraverse {
using Action = Func<void(Node&)>;
using Test = Func<bool(Node&)>;  // false stops

void DepthFirstTraverse(Node& self, const Action& preAction, const Action& postAction);
// On the way back from where it stopped, nodes are still left. `abort` tells that it stopped.
void DepthFirstTraverse(Node& self, const Test& preAction, const Test& postAction, bool& abort);
// A node is left before those below it are entered.
void BreadthFirstTraverse(Node& self, const Test& preAction, const Test& postAction);
}  // namespace NodeTraverse

}  // namespace Util::Tree
