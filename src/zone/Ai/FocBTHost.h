// An NPC's behaviour tree. Its blackboard is the NPC's own live object, so what a task
// writes is a property of the NPC, and outlives a change of tree.
#pragma once

#include "base/Ref.h"
#include "base/Sym.h"
#include "foundation/Util/Clock.h"
#include "zone/Fwd.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::AI::Component {

class FocBTHost : public FOComponent {
 public:
  // When the tree runs: once in 0.2 seconds, unless the provider of the trees wants it otherwise.
  Util::Clock BTClock{0.2f};

  FocBTHost();
  ~FocBTHost();

  Ptr<BehaviorTree::IBehavior> BT();
  bool IsInSleep() const { return isInSleep_; }
  bool IsForceSleep() const { return isForceSleep_; }
  // Without effect while it is forced to sleep.
  void Sleep() { isInSleep_ |= !isForceSleep_; }
  void Awake() { isInSleep_ &= isForceSleep_; }
  void ForceSleep() { isInSleep_ = isForceSleep_ = true; }
  void ForceAwake() { isInSleep_ = isForceSleep_ = false; }

  // The end of the NPC's creation: it gets the tree that its properties name.
  void FOInitialized();
  // Also takes over the properties of the row.
  void InitBehaviorTreeSet();
  // False, and the old tree runs on, if there is no tree of that name. Of a tree that came as text the same name gives a new one.
  bool SetBehavior(const Str& fileName);
  // The tree remembers who began.
  void StartBattle(int32_t handle);
  // A number that the tree's tasks read.
  void SetDataTable(Sym key, double value);
  void Tick(double dtSec);

  void OnLateUpdate(double elapsedTime) override { Tick(elapsedTime); }
  void OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) override;

 private:
  Ref<BehaviorTree::BTObject> tree_;
  bool isInSleep_ = true, isForceSleep_ = false;
};

}  // namespace ZoneServerLib::AI::Component
