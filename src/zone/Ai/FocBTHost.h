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
  // The interval of the tree's updates: 0.2 seconds, unless IBTProvider overrides it.
  Util::Clock BTClock{0.2f};

  FocBTHost();
  ~FocBTHost();

  Ptr<BehaviorTree::IBehavior> BT();
  bool IsInSleep() const { return isInSleep_; }
  bool IsForceSleep() const { return isForceSleep_; }
  // No effect while the tree is forced to sleep.
  void Sleep() { isInSleep_ |= !isForceSleep_; }
  void Awake() { isInSleep_ &= isForceSleep_; }
  void ForceSleep() { isInSleep_ = isForceSleep_ = true; }
  void ForceAwake() { isInSleep_ = isForceSleep_ = false; }

  // Called at the end of the NPC's creation: sets the tree that its properties name.
  void FOInitialized();
  // Also takes over the properties of the row.
  void InitBehaviorTreeSet();
  // False, and the old tree stays, if there is no tree of that name. For trees from texts, a call with the same name gives a new copy.
  bool SetBehavior(const Str& fileName);
  // Keeps the handle of the object that began the fight for the tree.
  void StartBattle(int32_t handle);
  // Sets a number on the blackboard.
  void SetDataTable(Sym key, double value);
  void Tick(double dtSec);

  void OnLateUpdate(double elapsedTime) override { Tick(elapsedTime); }
  void OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) override;

 private:
  Ref<BehaviorTree::BTObject> tree_;
  bool isInSleep_ = true, isForceSleep_ = false;
};

}  // namespace ZoneServerLib::AI::Component
