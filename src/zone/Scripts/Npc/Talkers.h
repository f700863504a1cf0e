// NPCs that give buffs to players near by, and NPCs that can fight but also answer clicks.
#pragma once

#include "zone/Contracts/Messages/ScriptMessages.h"
#include "zone/Scripts/Npc/NpcBase.h"

namespace ZoneServerLib::Scripting::Npc {

// Statues and the like differ only in their row; see ScriptRows.h.
struct EnterInRangeNpc : NpcBase {
  struct Row {
    std::string_view Name{};
    std::string_view InRangeBuff{};       // of players, while they are near
    std::string_view EnteredOwnerBuff{};  // of the owner, while the NPC lives
    int32_t EnteredOwnerBuffLevel = 1;
    std::string_view EnteredTarget{}, EnteredTargetBuff{};  // for good
    std::string_view Invulnerable_infinityTarget{};         // can't be hurt while the NPC lives
    std::string_view Invulnerable_infinitySelf{};           // the object that makes the NPC itself invulnerable
  };
  static const Row kNothing;
  const Row* row = &kNothing;

  void OnEnteredMap() override;
  float OnDead(Ptr<FieldObject> killer) override;
  void OnEnterInRange(Ptr<FieldObject> target) override;
  void OnLeaveInRange(Ptr<FieldObject> target) override;

 private:
  Ptr<FieldObject> OwnerObject();
};

struct TalkableNpc : NpcBase {
  void OnScriptMessage(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<ScriptMsgBase> msgBody) override;
  // A click that is for no quest.
  virtual void OnRecv_click(FieldObject& pc);

 protected:
  void ShowDialogAndMovieWithoutTrigger(FieldObject& pc, std::string_view dialog, std::string_view movie);

 private:
  void ProcessClickMsg(FieldObject& pc, const InteractionMessage& message);
  void OnTriggerQuest_click(FieldObject& pc, const IESClass& quest);
};

}  // namespace ZoneServerLib::Scripting::Npc
