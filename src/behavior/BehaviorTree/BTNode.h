// The nodes of behaviour trees: the base, and the three families. A node owns its
// children; the kinds are in Nodes.h and Task.h.
#pragma once

#include <vector>

#include "base/Event.h"
#include "base/Ref.h"
#include "base/Sym.h"
#include "behavior/BehaviorTree/BehaviorContext.h"
#include "behavior/BehaviorTree/NodeMemory.h"

namespace BehaviorTree {

// Named as the elements of the tree files.
ENUM(NodeKind, uint8_t, DynamicLink, Prefab, PSelector, PSequence, RSelector, RSequence, Selector, Sequence, Chance, Inverter, Succeeder,
     UntilFail, Link, Task);

using NodeList = std::vector<Ref<BTNode>, NodeAllocator<Ref<BTNode>>>;
class DepthFirst;

class BTNode : public Counted {
 public:
  const NodeKind Kind;
  // Of the pass before; Running means that the next pass goes on here.
  ReturnCode LastResult = ReturnCode::Invalid;
  // The author's description of the node.
  Sym Label;
  // Raised with the node itself when its children or those below it changed.
  base::Event<Ptr<BTNode>> StructureChanged;

  BTNode(const BTNode&) = delete;
  virtual ~BTNode() = default;

  virtual bool CanHaveChild() const = 0;
  virtual const NodeList& Children() const = 0;
  virtual ReturnCode Behave(const BehaviorContext& context) = 0;
  virtual void AddChild(Ref<BTNode> child) = 0;
  // A node of the same kind, label and settings with copies of the children. It has never run.
  virtual Ref<BTNode> DeepClone() const;

  Ptr<BTNode> Parent() const { return parent_; }
  bool IsRoot() const { return !parent_; }
  size_t ChildrenCount() const { return Children().size(); }
  bool HasChild() const { return !Children().empty(); }
  Ptr<BTNode> FirstChild() const { return GetChild(0); }
  Ptr<BTNode> GetChild(size_t index) const;
  // -1 if it is no child.
  int32_t IndexOf(Ptr<BTNode> node) const;
  bool CanHaveSibling() const { return parent_ && parent_->CanHaveChild(); }

  bool RemoveChild(Ptr<BTNode> child);
  void ReplaceNode(Ptr<BTNode> oldNode, Ref<BTNode> newNode);

  // The node, then everything below it, parents first and children in order.
  // Children are read when the walk moves on from their parent.
  DepthFirst DepthFirstTraversal();

  // A new node of that kind, without settings.
  static Ref<BTNode> New(NodeKind kind);
  // Copies the label and the children.
  static void DeepCloneCommon(const BTNode& from, BTNode& to);

  static void* operator new(size_t size) { return NodeArena::Allocate(size); }
  static void operator delete(void* place) noexcept { NodeArena::Free(place); }

 protected:
  explicit BTNode(NodeKind kind) : Kind(kind) {}

  void Insert(size_t index, Ref<BTNode> child);
  void RaiseStructureChanged();
  // For the end of a node whose children others may still hold.
  void LeaveChildren() noexcept;

 private:
  // Never called for a leaf, whose list is shared.
  NodeList& Writable() { return const_cast<NodeList&>(Children()); }

  BTNode* parent_ = nullptr;
};

// Children in order, as many as there may be.
class Composite : public BTNode {
 public:
  ~Composite() override;
  bool CanHaveChild() const final { return true; }
  const NodeList& Children() const final { return children_; }
  void AddChild(Ref<BTNode> child) final;
  void InsertChild(size_t index, Ref<BTNode> child);
  void SwapChild(Ptr<BTNode> child1, Ptr<BTNode> child2);

 protected:
  using BTNode::BTNode;

  NodeList children_;
};

// At most one child.
class Decorator : public BTNode {
 public:
  ~Decorator() override;
  bool CanHaveChild() const final { return children_.empty(); }
  const NodeList& Children() const final { return children_; }
  void AddChild(Ref<BTNode> child) final;

 protected:
  using BTNode::BTNode;

  NodeList children_;
};

class Leaf : public BTNode {
 public:
  bool CanHaveChild() const final { return false; }
  const NodeList& Children() const final;
  void AddChild(Ref<BTNode> child) final;

 protected:
  using BTNode::BTNode;
};

class DepthFirst {
 public:
  explicit DepthFirst(BTNode& root) : open_{&root} {}

  struct End {};
  DepthFirst begin() { return static_cast<DepthFirst&&>(*this); }
  End end() const { return {}; }
  BTNode& operator*() const { return *open_.back(); }
  DepthFirst& operator++();
  friend bool operator==(const DepthFirst& at, End) { return at.open_.empty(); }

 private:
  std::vector<BTNode*> open_;
};

inline DepthFirst BTNode::DepthFirstTraversal() { return DepthFirst(*this); }

// Each throws ArgumentNullError for a node that is missing.
namespace BTNodeExtender {
// Forgets the results of all nodes but the running ones, which so go on in the next pass.
void ResetState(Ptr<BTNode> self);
// Whether the node is `self` or below it.
bool ContainsChild(Ptr<BTNode> self, Ptr<BTNode> node);
// 0 for a root.
int32_t GetDepth(Ptr<BTNode> self);
// Adds what is at or below `self` and that deep in the tree.
void CollectNodeByDepth(Ptr<BTNode> self, int32_t depth, std::vector<Ptr<BTNode>>& result);
void CopyChildrenFrom(Ptr<BTNode> self, Ptr<BTNode> node);
}  // namespace BTNodeExtender

}  // namespace BehaviorTree
