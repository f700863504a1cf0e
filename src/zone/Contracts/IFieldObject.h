// Anything on a map: player, NPC, resource, item on the ground, skill object, warp point.
// What it is, its tags say; what it can do, its components. A component that it lacks is null.
#pragma once

#include "base/Dict.h"
#include "base/Event.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "data/IES/MessageTarget.h"
#include "foundation/Util/Vec2.h"
#include "zone/Contracts/Enums.h"
#include "zone/Contracts/IBattleCompReceiver.h"

namespace ZoneServerLib::Contracts {

class IFieldObject : public IMessageTarget, public IBattleCompReceiver {
 public:
  // The same object as a character and as a player. Every object of a map can serve as both, so ask the tags
  // what it is.
  virtual Ptr<IFieldChar> AsFieldChar() { return {}; }
  virtual Ptr<IPC> AsPC() { return {}; }

  virtual bool IsAlive() { return {}; }
  virtual bool IsInJump() { return {}; }
  virtual bool IsInMove() { return {}; }
  virtual bool IsInAttack() { return {}; }
  // Alive, and no buff forbids it.
  virtual bool IsAbleToTargeting() { return {}; }
  virtual bool IsAbleToAttached() { return {}; }

  // Setting what is less than 0.001 away changes nothing.
  virtual Vec2 Position() { return {}; }
  virtual void Position(Vec2 value) {}
  // Of length 1. Near zero is no direction and is ignored.
  virtual Vec2 LookDirection() { return {}; }
  virtual void LookDirection(Vec2 value) {}
  virtual double Radius() { return {}; }
  // Null between two maps.
  Ptr<IFieldMap> CurrentMap() { return CurrentMapView(); }
  // Setting a name that the faction table lacks throws.
  virtual Str Faction() { return {}; }
  virtual void Faction(std::string_view value) {}
  virtual int32_t FactionId() { return {}; }
  virtual int32_t Level() { return {}; }
  virtual double MoveSpeed() { return {}; }
  // Seconds: the object's own clock.
  virtual double Time_Total() { return {}; }
  virtual Vec2 Front() { return {}; }
  virtual Vec2 Right() { return {}; }
  virtual Vec2 Left() { return {}; }
  virtual Vec2 Back() { return {}; }

  // The script of the object's row. A message to it is handled within the call.
  virtual Ptr<Scripting::IFieldObjectScript> ScriptClass() { return {}; }
  virtual void OnReceiveScriptMsg(std::string_view msgId) {}
  virtual void OnReceiveScriptMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<ScriptMsgBase> msgBody = {}) {}

  // Never read above MaxHP.
  virtual double HP() { return {}; }
  virtual void HP(double value) {}
  virtual double MP() { return {}; }
  virtual void MP(double value) {}
  virtual int64_t Exp() { return {}; }
  // At the last save.
  virtual int64_t OrgExp() { return {}; }
  virtual double MaxHP() { return {}; }
  virtual void MaxHP(double value) {}
  virtual double MaxMP() { return {}; }
  virtual void MaxMP(double value) {}
  // Seconds; SP stands for MP here.
  virtual double LastHPRegenTime() { return {}; }
  virtual void LastHPRegenTime(double value) {}
  virtual double LastSPRegenTime() { return {}; }
  virtual void LastSPRegenTime(double value) {}
  virtual double RegenHpInterval() { return {}; }
  virtual void RegenHpInterval(double value) {}
  virtual double RegenSpInterval() { return {}; }
  virtual void RegenSpInterval(double value) {}
  // Damage taken from each attacker, by handle; its holders share it. See FieldObjectExtensions.h.
  virtual Dict<int32_t, int32_t> ContributionList() { return {}; }
  virtual void ContributionList(const Dict<int32_t, int32_t>& value) {}

  // Besides the fixed tags an object can carry any text as one.
  virtual bool HasTag(std::string_view tag) { return {}; }
  virtual bool HasTag(EFOTag tag) { return {}; }
  virtual void AddTag(std::string_view tag) {}
  virtual void AddTag(EFOTag tag) {}
  virtual void RemoveTag(std::string_view tag) {}
  virtual void RemoveTag(EFOTag tag) {}

  // Adds the free standing places on a circle around the object.
  virtual void GetSlots(Seq<Vec2>& outBuffer, double desiredDistance) {}
  Ptr<IGameEngine> GetEngine() { return EngineView(); }
  virtual Ptr<ISector> Sector() { return {}; }
  // Null for all but players.
  Ptr<IClient> Client() { return ClientView(); }
  virtual int32_t Gender() { return {}; }
  // By message id, such as "recalcStat". Done once, late in the frame.
  virtual void RecalcByQueue(const Seq<Str>& msgId) {}
  // Asks for a state at the next update.
  virtual void SetStateTrigger(GameCommon::ACTIONFSMSTATE state) {}
  // Another file of the behaviour tree.
  virtual void SetBehavior(std::string_view fileName) {}
  // 1, 2, 3 ...
  virtual int32_t GenerateDialogHandle() { return {}; }
  // Whom to tell when this object dies.
  virtual void AddDeadMsgLookUpObject(int32_t handle) {}

  // Components.
  virtual Ptr<INavigator> Navigator() { return {}; }
  virtual Ptr<IMobility> Mobility() { return {}; }
  virtual Ptr<IFieldSkill> FieldSkill() { return {}; }
  virtual Ptr<IVidaruInventory> VidaruInventory() { return {}; }
  virtual Ptr<IEquipFellow> FellowInventory() { return {}; }
  virtual Ptr<IFellowComponent> FellowComp() { return {}; }
  virtual Ptr<ILocalRewards> LocaRewards() { return {}; }
  virtual Ptr<IFamilyBuffInventory> FamilyBuffInventory() { return {}; }
  virtual Ptr<IFocFamilyCash> FamilyCash() { return {}; }
  virtual Ptr<IFocQuestMain> QuestMain() { return {}; }
  virtual Ptr<IFocQuestSub> QuestSub() { return {}; }
  virtual Ptr<ICharInventory> CharInven() { return {}; }
  virtual Ptr<IPartner> Parter() { return {}; }
  virtual Ptr<IFamilyItemInventory> FamilyItemInventory() { return {}; }
  virtual Ptr<IJobInventory> JobInventory() { return {}; }
  virtual Ptr<Component::IFieldItem> FieldItem() { return {}; }
  virtual Ptr<IFocAICombat> AICombat() { return {}; }
  virtual Ptr<IReferenceFieldObject> ReferenceFieldObject() { return {}; }
  virtual Ptr<IFocAIInteraction> AIInteraction() { return {}; }
  virtual Ptr<IPersist> Persist() { return {}; }
  virtual Ptr<IBuffInventory> Buffs() { return {}; }
  virtual Ptr<IRallyRunner> RallyRunner() { return {}; }
  virtual Ptr<ITaskScheduler> Tasks() { return {}; }
  virtual Ptr<IDialogManager> DialogManager() { return {}; }
  virtual Ptr<IRanking> Ranking() { return {}; }

  // Also those of its fellow.
  virtual void RefreshAbilities() {}
  virtual void RefreshSkill() {}
  virtual void Resurrect() {}
  // Takes the object off its map at once.
  virtual void Suicide() {}
  // Raised once, when the object is disposed of.
  base::Event<> Disposed;

  // What a player earned: to its achievements and daily quests, and to its screen.
  virtual void SendCollectionResourceKillMessage() {}
  virtual void SendItemGetMessage(std::string_view itemType, std::string_view subCategory, std::string_view group, int32_t grade,
                                  int32_t addedCount) {}
  virtual void SendRewardMessage(int32_t targetHandle, Ptr<Messages::SendRewardMessage> msgBody) {}
  // A blow of a collector at a resource.
  virtual void Collect(int32_t attacker, int32_t damage) {}
  // Off the mesh it leads past the target, behind a faded screen.
  virtual void Warp(Ptr<WarpDestMessage> message, bool offmesh = false) {}

 protected:
  // Behind the getters that the implementing class declares anew with a closer type.
  virtual Ptr<IFieldMap> CurrentMapView() { return {}; }
  virtual Ptr<IGameEngine> EngineView() { return {}; }
  virtual Ptr<IClient> ClientView() { return {}; }
};

}  // namespace ZoneServerLib::Contracts
