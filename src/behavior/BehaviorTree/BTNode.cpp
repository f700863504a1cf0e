/*
 * Builds, edits, copies and walks node trees. A child list and the children's parent pointers must
 * always agree, so Insert, RemoveChild and ReplaceNode change both together, after their checks
 * and before they raise StructureChanged. AddChild and InsertChild of the families go through
 * Insert. Parent pointers don't own anything; the lists hold the references that keep children
 * alive.
 */
#include "behavior/BehaviorTree/BTNode.h"

#include <algorithm>

#include "base/Errors.h"
#include "base/Format.h"
#include "behavior/BehaviorTree/Nodes.h"
#include "behavior/BehaviorTree/Task.h"

namespace BehaviorTree {
namespace {

constexpr char kHasParent[] = "동시에 서로 다른 두 노드의 자식이 될 수 없음. It has another parent.";
constexpr char kNoChild[] = "'{0}'은 해당 노드의 자식 노드가 아님. It is no child of this node.";

// Gives the constructors of all kinds one signature, so that they fit in a table.
template <class T>
Ref<BTNode> Make() {
  return Ref<T>::New();
}

// In the order of NodeKind.
constexpr Ref<BTNode> (*kMake[])() = {Make<DynamicLink>, Make<Prefab>,    Make<PSelector>, Make<PSequence>, Make<RSelector>,
                                      Make<RSequence>,   Make<Selector>,  Make<Sequence>,  Make<Chance>,    Make<Inverter>,
                                      Make<Succeeder>,   Make<UntilFail>, Make<Link>,      Make<Task>};

}  // namespace

// The kind is the index, without a range check: Selector is number 6 and must be the seventh
// entry.
Ref<BTNode> BTNode::New(NodeKind kind) { return kMake[static_cast<size_t>(kind)](); }

// Carries over only kind, label and children. A kind with settings of its own has to override this
// to keep them.
Ref<BTNode> BTNode::DeepClone() const {
  Ref<BTNode> copy = New(Kind);
  DeepCloneCommon(*this, *copy);
  return copy;
}

void BTNode::DeepCloneCommon(const BTNode& from, BTNode& to) {
  to.Label = from.Label;
  // Leaves stop here, before Writable could touch the list they all share.
  if (!from.HasChild()) return;
  to.Writable().reserve(from.Children().size());
  for (const auto& child : from.Children()) to.AddChild(child->DeepClone());
}

Ptr<BTNode> BTNode::GetChild(size_t index) const { return index < Children().size() ? Children()[index].get() : nullptr; }

// Compares identity, not content. Null gives -1 too, since Insert lets no null into a list.
int32_t BTNode::IndexOf(Ptr<BTNode> node) const {
  const NodeList& children = Children();
  const auto at = std::find(children.begin(), children.end(), node.get());
  return at == children.end() ? -1 : static_cast<int32_t>(at - children.begin());
}

void BTNode::Insert(size_t index, Ref<BTNode> child) {
  if (!child) throw ArgumentNullError("child");
  // A node has one parent at most, so moving one means removing it from its old place first.
  if (child->parent_) throw InvalidOperationError(kHasParent);
  NodeList& children = Writable();
  // An index equal to the size is allowed and appends.
  if (index > children.size()) throw OutOfRangeError("index");
  child->parent_ = this;
  children.insert(children.begin() + static_cast<ptrdiff_t>(index), std::move(child));
  RaiseStructureChanged();
}

bool BTNode::RemoveChild(Ptr<BTNode> child) {
  const int32_t index = IndexOf(child);
  // Also the way out for leaves, which never have a match and so don't get to Writable.
  if (!child || index < 0) return false;
  child->parent_ = nullptr;
  NodeList& children = Writable();
  // Holds the list's reference until the listeners have been told. The node may be destroyed on
  // return if nobody else holds it.
  const Ref<BTNode> removed = std::move(children[index]);
  children.erase(children.begin() + index);
  RaiseStructureChanged();
  return true;
}

void BTNode::ReplaceNode(Ptr<BTNode> oldNode, Ref<BTNode> newNode) {
  if (!oldNode) throw ArgumentNullError("oldNode");
  if (!newNode) throw ArgumentNullError("newNode");
  // Must come before the parent check, which would refuse the node because it already has this
  // parent.
  if (newNode == oldNode.get()) return;
  const int32_t index = IndexOf(oldNode);
  if (index < 0) throw InvalidOperationError(Format(kNoChild, oldNode->Kind));
  if (newNode->parent_) throw InvalidOperationError(kHasParent);
  oldNode->parent_ = nullptr;
  newNode->parent_ = this;
  // The new node takes the old one's position: X for B turns A B C into A X C. The swap leaves the
  // old node in the parameter, alive until the event has been raised.
  std::swap(Writable()[index], newNode);
  RaiseStructureChanged();
}

// Climbs from the changed node to the root, and each node on the way raises its own event with
// itself as argument. Listening at the root is thus enough to hear of changes anywhere below.
void BTNode::RaiseStructureChanged() {
  for (BTNode* node = this; node; node = node->parent_) node->StructureChanged(node);
}

void BTNode::LeaveChildren() noexcept {
  for (const auto& child : Children()) child->parent_ = nullptr;
}

// Done here and not in ~BTNode, because by then children_ is gone and the call to Children() would
// no longer reach this class. A child that someone still holds becomes a root instead of pointing
// at a dead parent.
Composite::~Composite() { LeaveChildren(); }

void Composite::AddChild(Ref<BTNode> child) { Insert(children_.size(), std::move(child)); }

void Composite::InsertChild(size_t index, Ref<BTNode> child) { Insert(index, std::move(child)); }

void Composite::SwapChild(Ptr<BTNode> child1, Ptr<BTNode> child2) {
  if (!child1) throw ArgumentNullError("child1");
  if (!child2) throw ArgumentNullError("child2");
  const int32_t index1 = IndexOf(child1), index2 = IndexOf(child2);
  // If neither is a child, the message names child1.
  if (index1 < 0 || index2 < 0) throw InvalidOperationError(Format(kNoChild, index1 < 0 ? "child1" : "child2"));
  std::swap(children_[index1], children_[index2]);
  RaiseStructureChanged();
}

Decorator::~Decorator() { LeaveChildren(); }

void Decorator::AddChild(Ref<BTNode> child) {
  // Null is let through so that Insert reports it as a missing argument, whether or not there is a
  // child already.
  if (child && HasChild()) throw InvalidOperationError("decorator 는 1개의 child만 가질 수 있음. A decorator has one child.");
  Insert(0, std::move(child));
}

const NodeList& Leaf::Children() const {
  static const NodeList none;
  return none;
}

void Leaf::AddChild(Ref<BTNode>) { throw InvalidOperationError("leaf node 는 child 를 가질 수 없음. A leaf has no children."); }

DepthFirst& DepthFirst::operator++() {
  const BTNode& node = *open_.back();
  open_.pop_back();
  const NodeList& children = node.Children();
  // Pushed in reverse so that the first child is on top. For A with children B and C, the stack
  // holds C, B after A, and everything below B comes before C. The node just visited must still
  // exist at this point.
  for (size_t i = children.size(); i-- > 0;) open_.push_back(children[i].get());
  return *this;
}

namespace BTNodeExtender {
namespace {

BTNode& Get(Ptr<BTNode> self) {
  if (!self) throw ArgumentNullError("self");
  return *self;
}

}  // namespace

void ResetState(Ptr<BTNode> self) {
  BTNode& node = Get(self);
  // The walk goes on below running nodes too, so finished nodes under them are reset.
  if (node.LastResult != ReturnCode::Running) node.LastResult = ReturnCode::Invalid;
  for (const auto& child : node.Children()) ResetState(child);
}

bool ContainsChild(Ptr<BTNode> self, Ptr<BTNode> node) {
  // Called only for its null check on self.
  Get(self);
  while (node && node != self) node = node->Parent();
  return static_cast<bool>(node);
}

int32_t GetDepth(Ptr<BTNode> self) {
  int32_t depth = 0;
  for (Ptr<BTNode> node = Get(self).Parent(); node; node = node->Parent()) ++depth;
  return depth;
}

void CollectNodeByDepth(Ptr<BTNode> self, int32_t depth, std::vector<Ptr<BTNode>>& result) {
  for (BTNode& node : Get(self).DepthFirstTraversal()) {
    // Depth counts from the root of the whole tree, not from self: if self is at depth 2, asking
    // for 2 finds just self and asking for 1 finds nothing.
    if (GetDepth(&node) == depth) result.emplace_back(&node);
  }
}

void CopyChildrenFrom(Ptr<BTNode> self, Ptr<BTNode> node) {
  BTNode& to = Get(self);
  // The count is taken beforehand, so a composite can copy its own children: two become four, and
  // the loop ends.
  for (size_t i = 0, count = node->ChildrenCount(); i < count; ++i) to.AddChild(node->GetChild(i)->DeepClone());
}

}  // namespace BTNodeExtender
}  // namespace BehaviorTree
