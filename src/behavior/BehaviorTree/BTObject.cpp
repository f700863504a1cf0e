#include "behavior/BehaviorTree/BTObject.h"

#include <algorithm>

#include "behavior/BehaviorTree/History.h"

namespace BehaviorTree {

BTObject::BTObject() = default;
BTObject::~BTObject() = default;

Ptr<IES::IESObject> BehaviorContext::Table() const { return BT->DataTable(); }

void BTObject::Behave(BehaviorOwner behavior, double deltaTime) {
  const Ref<BTObject> self = this;  // a task may make the host drop the tree
  std::swap(lastlyRunningLeaves_, reserve_);
  lastlyRunningLeaves_.clear();
  if (!Root) return;
  LastResult = Root->Behave({.BT = this, .Owner = behavior, .DeltaTime = deltaTime});

  const auto isRunning = [this](const Leaf* leaf) {
    return std::find(lastlyRunningLeaves_.begin(), lastlyRunningLeaves_.end(), leaf) != lastlyRunningLeaves_.end();
  };
  if (lastlyRunningLeaves_ == reserve_) return;
  if (lastlyRunningLeaves_.size() != reserve_.size() || !std::all_of(reserve_.begin(), reserve_.end(), isRunning)) OnTransitionOccur();
}

void BTObject::Ran(const Leaf& leaf, ReturnCode result) {
  if (result == ReturnCode::Running) {
    lastlyRunningLeaves_.push_back(&leaf);
  } else if (leaf.LastResult == ReturnCode::Running) {
    std::erase(lastlyRunningLeaves_, &leaf);  // ended in the pass in which it ran
  }
}

void BTObject::ResetState() {
  if (Root) BTNodeExtender::ResetState(Root);
}

Ref<BTObject> BTObject::DeepClone() const {
  auto copy = Ref<BTObject>::New();
  if (!Root) return copy;
  const NodeArena arena;
  copy->Root = Root->DeepClone();
  copy->FileName(fileName_.view());  // a text of its own: the copy may belong to another thread
  return copy;
}

}  // namespace BehaviorTree
