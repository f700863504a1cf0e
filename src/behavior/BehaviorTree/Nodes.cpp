#include "behavior/BehaviorTree/Nodes.h"

#include "behavior/BehaviorTree/BTObject.h"
#include "behavior/BehaviorTree/BTObjectManager.h"
#include "data/IES/IESObject.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/MATH.h"

namespace BehaviorTree {

using enum ReturnCode;

BTNode* OrderedComposite::Current() const {
  if (!isRandom_) return GetChild(index_).get();
  return index_ < shuffle_.size() ? GetChild(static_cast<size_t>(shuffle_[index_])).get() : nullptr;
}

ReturnCode OrderedComposite::Behave(const BehaviorContext& context) {
  if (context.Abort) {
    BTNode* child = Current();
    if (!child) return Failure;
    if (child->LastResult == Running) {
      child->Behave(context);
      index_ = 0;
      return LastResult = Failure;
    }
  }
  if (isRandom_ && index_ == 0 && LastResult != Running) {
    shuffle_.resize(children_.size());
    for (size_t i = 0; i < shuffle_.size(); ++i) shuffle_[i] = static_cast<int32_t>(i);
    Util::MATH::Shuffle(shuffle_);
  }
  ReturnCode result = decisive_ == Success ? Failure : Success;
  while (BTNode* child = Current()) {
    const ReturnCode answer = child->Behave(context);
    if (answer == Running) return LastResult = Running;
    if (answer == decisive_) {
      result = decisive_;
      break;
    }
    ++index_;
  }
  index_ = 0;
  return LastResult = result;
}

void ParallelComposite::AbortRunning(const BehaviorContext& context) {
  for (size_t i = 0; i < children_.size(); ++i) {
    if (children_[i]->LastResult == Running) children_[i]->Behave(context);
  }
}

ReturnCode ParallelComposite::Behave(const BehaviorContext& context) {
  if (context.Abort) {
    AbortRunning(context);
    // An aborted PSelector still counts as running.
    return decisive_ == Success ? Failure : LastResult = Failure;
  }
  ReturnCode result = decisive_ == Success ? Failure : Success;
  for (size_t i = 0; i < children_.size(); ++i) {
    const ReturnCode answer = children_[i]->Behave(context);
    if (answer == Running) result = Running;
    if (answer != decisive_) continue;
    BehaviorContext abort = context;
    abort.DeltaTime = 0;
    abort.Abort = true;
    AbortRunning(abort);
    return LastResult = decisive_;
  }
  return LastResult = result;
}

ReturnCode Prefab::Behave(const BehaviorContext& context) { return HasChild() ? children_[0]->Behave(context) : Failure; }

ReturnCode Inverter::Behave(const BehaviorContext& context) {
  const ReturnCode answer = HasChild() ? children_[0]->Behave(context) : Success;
  return LastResult = answer == Success ? Failure : answer == Failure ? Success : Running;
}

ReturnCode Succeeder::Behave(const BehaviorContext& context) {
  if (!HasChild()) return Success;
  return LastResult = children_[0]->Behave(context) == Running ? Running : Success;
}

ReturnCode UntilFail::Behave(const BehaviorContext& context) {
  if (!HasChild()) return LastResult = Failure;
  const ReturnCode answer = children_[0]->Behave(context);
  return LastResult = answer == Success || answer == Running ? Running : Success;
}

ReturnCode Chance::Behave(const BehaviorContext& context) {
  if (!HasChild()) return LastResult = Failure;
  if (LastResult != Running) {
    LastChance = Randomizer ? Randomizer->GetNext() : Util::RAND::Inst().NextDouble();
    if (!(LastChance < Ratio)) return LastResult = Failure;
  }
  return LastResult = children_[0]->Behave(context);
}

Ref<BTNode> Chance::DeepClone() const {
  auto copy = Ref<Chance>::New();
  copy->Ratio = Ratio;
  DeepCloneCommon(*this, *copy);
  return copy;
}

Ref<BTNode> LinkedTrees::NewRoot(BTNode& link, std::string_view name, const BehaviorContext& context) {
  if (isRing_) return nullptr;
  if (context.Expansions >= MaxExpansions || BTNodeExtender::GetDepth(&link) >= MaxDepth) {
    isRing_ = true;
    Logger::Log::Error("BehaviorTree", "{0} - the trees link in a ring: {1}", context.BT->Name, name);
    return nullptr;
  }
  const Ref<BTObject> tree = BTObjectManager::Instantiate(name);
  return tree ? tree->Root : nullptr;
}

ReturnCode Link::Behave(const BehaviorContext& context) {
  const Ref<BTNode> root = trees_.NewRoot(*this, LinkedName, context);
  if (!root) return LastResult = Failure;
  const Ref<BTNode> self = this;  // its last holder lets go of it now
  if (Parent()) {
    Parent()->ReplaceNode(this, root);
  } else {
    context.BT->Root = root;
  }
  context.BT->LinkExpanded(root);
  BehaviorContext below = context;
  ++below.Expansions;
  return root->Behave(below);
}

Ref<BTNode> Link::DeepClone() const {
  auto copy = Ref<Link>::New(LinkedName);
  DeepCloneCommon(*this, *copy);
  return copy;
}

ReturnCode DynamicLink::Behave(const BehaviorContext& context) {
  if (context.Abort) {
    for (size_t i = 0; i < children_.size(); ++i) {
      if (children_[i]->LastResult == Running) children_[i]->Behave(context);
    }
    nameOfLastlyTickedNode_ = {};
    return LastResult = Failure;
  }
  const Ptr<IES::IESObject> table = context.Table();
  const Str name = table && LinkedNameKey ? table->GetStringOrDefault(LinkedNameKey) : Str();
  if (name.empty()) return Failure;

  BehaviorContext below = context;
  size_t at = 0;
  while (at < linkedRoots_.size() && linkedRoots_[at] != name.view()) ++at;
  if (at == linkedRoots_.size()) {
    const Ref<BTNode> root = trees_.NewRoot(*this, name, context);
    if (!root) return Failure;
    AddChild(root);
    linkedRoots_.emplace_back(name);
    ++below.Expansions;
  }
  const Sym linked = linkedRoots_[at];
  if (nameOfLastlyTickedNode_ && nameOfLastlyTickedNode_ != linked && LastResult == Running) {
    Logger::Log::Warn("BehaviorTree", "Dynamic Link is changed from {0} to {1} when LastResult is Running", nameOfLastlyTickedNode_,
                      linked);
  }
  nameOfLastlyTickedNode_ = linked;
  return LastResult = children_[at]->Behave(below);
}

Ref<BTNode> DynamicLink::DeepClone() const {
  auto copy = Ref<DynamicLink>::New();
  copy->LinkedNameKey = LinkedNameKey;
  copy->linkedRoots_ = linkedRoots_;
  copy->nameOfLastlyTickedNode_ = nameOfLastlyTickedNode_;
  DeepCloneCommon(*this, *copy);
  return copy;
}

}  // namespace BehaviorTree
