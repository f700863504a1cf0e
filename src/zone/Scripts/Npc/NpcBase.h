// The base of all scripts of monsters and of NPCs that can fight: stats, buffs from the start, regeneration, and
// rewards for a kill. A script overrides the parts in which it differs:
//
//   NPC(MinionCommon) {
//     void OnUpdate(double elapsedTime) override {
//       NpcBase::OnUpdate(elapsedTime);
//       if (!Self->CurrentMap()->GetFieldObject(Self->GetInt("OwnerHandle"))) Self->Suicide();
//     }
//   };
#pragma once

#include <optional>

#include "rules/GameCommon/Enums.h"
#include "zone/Contracts/Messages/HitMessage.h"
#include "zone/Contracts/Scripting/INpcScript.h"
#include "zone/Contracts/Scripting/ScriptClass.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Scripting::Npc {

class NpcBase : public INpcScript {
 public:
  using INpcScript::Owner;
  // Only characters can have such a script.
  void Owner(Ptr<IMessageTarget> value) override;

  void OnInitialize() override;
  void OnUpdate(double elapsedTime) override;
  float OnDead(Ptr<FieldObject> killer) override;
  bool OnPostDead() override { return true; }
  void OnLevelChanged() override { ReCalcCP(); }

  // Both recalculate the NPC's stats where a message asks for it, and pass the rest on to OnMessage and OnScriptMessage.
  void OnRecv(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) final;
  void OnReceiveScriptMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<ScriptMsgBase> msgBody = {}) final;

 protected:
  // The base's reports hits to OnReceiveHit, and adds the row's buffs on each map.
  virtual void OnMessage(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody);
  virtual void OnScriptMessage(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<ScriptMsgBase> msgBody) {}
  // A hit or a tick of damage that the NPC has taken.
  virtual void OnReceiveHit(Ptr<IMessageTarget> sender, Messages::DamageMessage& damage) {}
  // Computes the stats anew, also those of the NPC's skills.
  virtual void ReCalcCP();
  virtual void ReCalcSkills() {}

  Ptr<FieldObject> Self;

 private:
  friend class KillRewards;

  // The last hit taken, not counting ticks.
  struct LastHit {
    bool IsTargetKill = false, IsCritical = false;
    GameCommon::EDamageType DamageType{};
  };

  void SetNpcBaseProperty();
  void MetaBuffInitialize();
  bool Recalculates(std::string_view msgId);

  std::optional<LastHit> lastHit_;
};

#define NPC(Name, ...) SCRIPT_CLASS(::ZoneServerLib::Scripting::Npc::NpcBase, Name __VA_OPT__(, ) __VA_ARGS__)

}  // namespace ZoneServerLib::Scripting::Npc
