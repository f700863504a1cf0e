// The kinds of nodes that steer a pass. All share one rule: a node that is passed with
// Abort set ends what runs below it and answers Failure.
#pragma once

#include "behavior/BehaviorTree/BTNode.h"

namespace BehaviorTree {

// Runs its children one after the other until one gives the deciding result. While one is
// running, the next pass goes on with it.
class OrderedComposite : public Composite {
 public:
  ReturnCode Behave(const BehaviorContext& context) final;

 protected:
  OrderedComposite(NodeKind kind, ReturnCode decisive, bool isRandom = false) : Composite(kind), decisive_(decisive), isRandom_(isRandom) {}

 private:
  BTNode* Current() const;

  const ReturnCode decisive_;
  const bool isRandom_;
  uint32_t index_ = 0;
  // The children's positions as this run takes them, for random kinds.
  std::vector<int32_t, NodeAllocator<int32_t>> shuffle_;
};

// The first child that succeeds; Failure if none does.
struct Selector final : OrderedComposite {
  Selector() : OrderedComposite(NodeKind::Selector, ReturnCode::Success) {}
};
// All children until one fails.
struct Sequence final : OrderedComposite {
  Sequence() : OrderedComposite(NodeKind::Sequence, ReturnCode::Failure) {}
};
// The same in an order that is drawn anew for each run.
struct RSelector final : OrderedComposite {
  RSelector() : OrderedComposite(NodeKind::RSelector, ReturnCode::Success, true) {}
};
struct RSequence final : OrderedComposite {
  RSequence() : OrderedComposite(NodeKind::RSequence, ReturnCode::Failure, true) {}
};

// Runs all its children in each pass until one gives the deciding result; that one ends the others.
class ParallelComposite : public Composite {
 public:
  ReturnCode Behave(const BehaviorContext& context) final;

 protected:
  ParallelComposite(NodeKind kind, ReturnCode decisive) : Composite(kind), decisive_(decisive) {}

 private:
  void AbortRunning(const BehaviorContext& context);

  const ReturnCode decisive_;
};

struct PSelector final : ParallelComposite {
  PSelector() : ParallelComposite(NodeKind::PSelector, ReturnCode::Success) {}
};
struct PSequence final : ParallelComposite {
  PSequence() : ParallelComposite(NodeKind::PSequence, ReturnCode::Failure) {}
};

// Stands for its first child.
struct Prefab final : Composite {
  Prefab() : Composite(NodeKind::Prefab) {}
  ReturnCode Behave(const BehaviorContext& context) override;
};

// Where a link gets its trees. Trees that link to each other in a ring would grow until the
// stack ends: a link that finds itself in one gives up for good.
class LinkedTrees {
 public:
  static constexpr int32_t MaxExpansions = 64, MaxDepth = 1000;

  // The root of a new copy, or null.
  Ref<BTNode> NewRoot(BTNode& link, std::string_view name, const BehaviorContext& context);

 private:
  bool isRing_ = false;
};

// Runs the tree that a value on the blackboard names. It keeps each tree that it has
// met, so one that was left running goes on when its name comes back.
class DynamicLink final : public Composite {
 public:
  Sym LinkedNameKey;

  DynamicLink() : Composite(NodeKind::DynamicLink) {}
  ReturnCode Behave(const BehaviorContext& context) override;
  Ref<BTNode> DeepClone() const override;

 private:
  // The names of the children's trees, in their order.
  std::vector<Sym, NodeAllocator<Sym>> linkedRoots_;
  Sym nameOfLastlyTickedNode_;
  LinkedTrees trees_;
};

// Success and Failure change places.
struct Inverter final : Decorator {
  Inverter() : Decorator(NodeKind::Inverter) {}
  ReturnCode Behave(const BehaviorContext& context) override;
};
// Success whatever the child answers, once it has finished.
struct Succeeder final : Decorator {
  Succeeder() : Decorator(NodeKind::Succeeder) {}
  ReturnCode Behave(const BehaviorContext& context) override;
};
// Starts its child again until it fails, which is this node's success.
struct UntilFail final : Decorator {
  UntilFail() : Decorator(NodeKind::UntilFail) {}
  ReturnCode Behave(const BehaviorContext& context) override;
};

// Runs its child with the probability Ratio. A child that was started is seen through.
class Chance final : public Decorator {
 public:
  // Evenly spread numbers from 0 to below 1.
  class IRandomizer {
   public:
    virtual double GetNext() = 0;

   protected:
    ~IRandomizer() = default;
  };

  double Ratio = 0;
  double LastChance = 0;  // the latest draw
  // Not owned; without one the node draws from the thread's own generator.
  Ptr<IRandomizer> Randomizer;

  Chance() : Decorator(NodeKind::Chance) {}
  ReturnCode Behave(const BehaviorContext& context) override;
  Ref<BTNode> DeepClone() const override;
};

// Puts a copy of the named tree in its own place when it is first reached.
class Link final : public Leaf {
 public:
  Sym LinkedName;

  explicit Link(Sym linkedName = {}) : Leaf(NodeKind::Link), LinkedName(linkedName) {}
  ReturnCode Behave(const BehaviorContext& context) override;
  Ref<BTNode> DeepClone() const override;

 private:
  LinkedTrees trees_;
};

}  // namespace BehaviorTree
