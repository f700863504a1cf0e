// Stances tell the character's abilities and buffs when it mounts its companion and when it
// gets off.
#include "zone/Combat/BattleMsg.h"
#include "zone/Combat/StanceInstance.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Scripting/IStanceScript.h"
#include "zone/Contracts/Scripting/ScriptClass.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::Scripting::Stance {

#define STANCE(Name, ...) SCRIPT_CLASS(IStanceScript, Name __VA_OPT__(, ) __VA_ARGS__)

STANCE(StanceBase) {
  void OnEnter(Ptr<FieldObject> owner) override { Announce(owner, ApplyMsg::RideCompanion); }
  void OnLeave(Ptr<FieldObject> owner) override { Announce(owner, ApplyMsg::TakeOffCompanion); }

 private:
  void Announce(Ptr<FieldObject> owner, std::string_view msgId) {
    if (Self()->GetBoolOrDefault("IsRide")) BattleMsg::ApplyAttackBuffAndAbility(owner, owner, msgId, nullptr);
  }
};

// For rows whose stances have no script of their own.
STANCE(Archer_Bow, StanceBase) {};
STANCE(Cleric_Hammer, StanceBase) {};
STANCE(Mage_THstaff, StanceBase) {};
STANCE(Scout_Dagger, StanceBase) {};
STANCE(Warrior_Sword, StanceBase) {};
STANCE(Warrior_Sword_HighGuard, StanceBase) {};
STANCE(Warrior_THsword, StanceBase) {};

}  // namespace ZoneServerLib::Scripting::Stance
