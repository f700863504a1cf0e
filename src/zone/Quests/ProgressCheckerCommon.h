// Base of the steps of all quests: a state, a count that grows, and the packets that
// tell the client of both.
#pragma once

#include <memory>

#include "base/Event.h"
#include "base/Ref.h"
#include "base/Sym.h"
#include "data/IES/MessageTarget.h"
#include "rules/GameCommon/Fwd.h"
#include "zone/Contracts/Scripting/IProgressCheckerScript.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::NonFieldObjects {

// Properties of a step besides its row: the state of its player's progress.
namespace StepProps {
inline const Sym Status("Status"), Value("Value"), IsNew("IsNew"), IsLoad("IsLoad");
}  // namespace StepProps

class ProgressCheckerCommon : public IMessageTarget {
 public:
  using Script = std::shared_ptr<Scripting::IProgressCheckerScript>;

  // The count at which the step is done.
  const int32_t CompleteValue;

  ~ProgressCheckerCommon();

  // The places of its group's quests; null if it has none.
  virtual Ptr<IProgressCheckerExtender> Extender() { return {}; }

  ProgressCheckerState State();
  void State(ProgressCheckerState value);
  bool IsCancel();
  int32_t Value() const;
  void Value(int32_t value);
  Ptr<IESClass> Row() const;

  // Tells the client of the step, and from now on of its changes.
  void ProgressChecker_InitRx();
  Ref<PKS_ZC_IESOBJECT> Packet();

 protected:
  ProgressCheckerCommon(const Ref<IESClass>& row, FieldObject& owner, const Script& script, GameCommon::EIdspace idspace);

  // Whether the client may be sent the property.
  virtual bool IsConditionFulfilled(GameCommon::EPropId propId, double value) const { return true; }
  // Removes the step from the client; `result` is one of PKS_ZC_PLAYER_QUEST_END.
  template <class Result>
  void SendDbIESObjectRemovePacket(Result result) {
    SendDbIESObjectRemovePacket(static_cast<int32_t>(result));
  }
  void SendDbIESObjectRemovePacket(int32_t result);
  // The player's count of the item that the row names.
  int32_t CountTriggerItem() const;
  // True if the row's quest doesn't count on this map; the client is then told.
  bool IsRefusedHere() const;

  FieldObject& m_ownerPC;
  const Script m_script;

 private:
  void PropertyValueChanged(Sym name);

  const GameCommon::EIdspace idspace_;
  Subscription changes_;
};

}  // namespace ZoneServerLib::NonFieldObjects
