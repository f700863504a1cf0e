// Whoever can fight: players, monsters, NPCs, fellows. A relation given as text,
// "Enemy" or "Ally", is a row of the table RelationGroup.
#pragma once

#include "base/Func.h"
#include "foundation/Util/Vec3.h"
#include "zone/Contracts/IFieldObject.h"

namespace ZoneServerLib::Contracts {

class IFieldChar : public IFieldObject {
 public:
  Ptr<IFieldChar> AsFieldChar() final { return this; }

  // States.
  virtual GameCommon::ACTIONFSMSTATE CurrentAction() { return {}; }
  virtual GameCommon::CasterState CasterState() { return {}; }
  virtual bool IsStanding() { return {}; }
  // Any state but idle and move.
  virtual bool IsInAction() { return {}; }
  virtual bool IsInCombat() { return {}; }
  virtual bool IsAbleToMove() { return {}; }
  virtual bool IgnoreTargeting() { return {}; }
  virtual bool IsWatchingMovie() { return {}; }
  // From a resurrection until the script has reacted to it.
  virtual bool IsResurrected() { return {}; }
  virtual void IsResurrected(bool value) {}
  virtual bool UpdateEnabled() { return {}; }
  virtual void UpdateEnabled(bool value) {}
  // Both ask for the idle state.
  virtual void StopAction() {}
  virtual void ResetState() {}
  // Forgets what SetStateTrigger asked for.
  virtual void ResetTriggers() {}

  // Place and movement.
  virtual bool IsInRange(Vec2 pos, double range) { return {}; }
  virtual void SetPosition(Vec2 dest) {}
  virtual void StopMove() {}
  // Only towards a living object.
  virtual void LookTarget(int32_t targetHandle) {}
  // Of the navigation agent, 0 without one.
  virtual Vec3 GetAgentPos() { return {}; }
  virtual int32_t GetPolyId() { return {}; }

  // Other characters.
  virtual GameCommon::Relation GetRelation(Ptr<IFieldChar> target) { return {}; }
  virtual bool IsEffectiveByRelation(Ptr<IFieldChar> target, std::string_view relation) { return {}; }
  // Whether both belong together, as a player and its fellow do.
  virtual bool ComparePartnerID(Ptr<IFieldObject> fo) { return {}; }
  // Those that live and can be targeted, in the map's order; the character itself may be among them.
  virtual Seq<Ptr<IFieldChar>> EnumerateFieldCharByRelation(double range, std::string_view relation,
                                                            const Func<bool(IFieldChar&)>& predicate = {}) {
    return {};
  }
  virtual Seq<Ptr<IFieldChar>> EnumerateFieldCharByRelation(Vec2 position, double range, std::string_view relation,
                                                            const Func<bool(IFieldChar&)>& predicate = {}) {
    return {};
  }
  virtual int32_t EnumerateFieldCharByRelationCount(double range, std::string_view relation,
                                                    const Func<bool(IFieldChar&)>& predicate = {}) {
    return {};
  }
  virtual Ptr<IFieldChar> FindNearestAliveFieldCharByRelation(double range, std::string_view relation, bool notInCombatOnly = false) {
    return {};
  }

  // The one it is after, and how near it wants to come. The handle is 0 if there is none.
  virtual int32_t ChaseTargetHandle() { return {}; }
  virtual Ptr<IFieldObject> ChaseTarget() { return {}; }
  virtual void ChaseTarget(Ptr<IFieldObject> value) {}
  virtual void SetTarget(int32_t targetHandle) {}
  virtual void SetTarget(int32_t targetHandle, double range) {}
  virtual void SetTarget(Ptr<IFieldObject> target, double range) {}
  virtual void ClearTarget() {}
  // InvalidOperationError if there is none.
  virtual double GetDistanceToTarget() { return {}; }
  // Those in the aggro table that are after this one.
  virtual Seq<Ptr<IFieldChar>> GetWhoAreTargetingMe() { return {}; }

  // Attacks. What is called Try gives false if it can't be done now.
  virtual bool TryAttackTarget(int32_t targetHandle) { return {}; }
  virtual bool TryUseSkillOnTarget(int32_t targetHandle, int32_t cidSkill) { return {}; }
  virtual bool TryUseSkill(int32_t cidSkill) { return {}; }
  virtual bool TryUseItem(std::string_view className) { return {}; }
  virtual Ptr<ISkill> CurrentSkillInstance() { return {}; }
  // The animation of the last attack doesn't allow the next one yet.
  virtual bool IsCurrentAttackHolding() { return {}; }
  virtual int32_t ChosenSkillClassId() { return {}; }
  virtual void ChosenSkillClassId(int32_t value) {}
  // To the edge of the target's body.
  virtual bool IsTargetInMaxTargetRangeOfGivenSkill(Ptr<ISkill> skillInst, Ptr<IFieldChar> target) { return {}; }
  virtual bool IsTargetCloserThanMinTargetRange(Ptr<ISkill> skill, Ptr<IFieldChar> target) { return {}; }
  // Where a moving target will be, and from where a skill would hit it there.
  virtual bool NeedToCalcNextTargetPos(Ptr<IFieldChar> target) { return {}; }
  virtual Vec2 CalcNextTargetPos(Ptr<IFieldChar> target) { return {}; }
  virtual Vec2 CalcSkillPosWithHitTime(Ptr<IFieldChar> target, Vec2 nextTargetPos, int32_t skillClassId) { return {}; }

  // A battle event, one of ApplyMsg, for everything of this character that may change its body.
  virtual void ApplyBuffs(Ptr<IFieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody) {}
  virtual void ApplyAbilities(Ptr<IFieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody) {}
  virtual void ApplyItemEquipments(Ptr<IFieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody) {}
  virtual void ApplyVidaruEquipment(Ptr<IFieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody) {}

  // Buffs.
  virtual bool HasBuff(int32_t classid) { return {}; }
  virtual bool HasBuff(std::string_view classname) { return {}; }
  virtual bool HasBuffTag(std::string_view buffTagName) { return {}; }
  virtual bool HasBuffGroup(std::string_view buffGroup) { return {}; }
  virtual bool HasDebuff() { return {}; }
  virtual int32_t DebuffCount() { return {}; }

  // Stances.
  virtual Ptr<IStance> GetCurrentStance() { return {}; }
  virtual Str CurrentStanceName() { return {}; }
  virtual Seq<Ptr<IStance>> GetStanceList() { return {}; }
  virtual bool ChangeStanceByIndex(int32_t index) { return {}; }
  virtual bool ChangeStanceByName(std::string_view name) { return {}; }

  // A player's quests.
  virtual Ptr<IProgressChecker> GetProgressChecker(std::string_view className) { return {}; }
  virtual bool IsUnlockedButNotStartQuest(std::string_view className) { return {}; }
  virtual int32_t CurrCraftQuestId() { return {}; }

  // What clients see of it.
  virtual Str GetCustomize() { return {}; }
  virtual void SetPacketPropertyCategory(std::string_view category) {}

  // Components.
  virtual Ptr<Contracts::Items> Items() { return {}; }
  virtual Ptr<IJobInstance> CurrentJob() { return {}; }
  virtual Ptr<ISkillInventory> SkillInventory() { return {}; }
  virtual Ptr<IAggroTable> AggroTable() { return {}; }
  virtual Ptr<IFieldCharBattle> BattleInfo() { return {}; }
};

}  // namespace ZoneServerLib::Contracts
