// The client's picture of one object of the zone: a player, an NPC or monster, a dropped item, a skill object.
#pragma once

#include <optional>
#include <vector>

#include "client/World/BuffInstance.h"
#include "client/World/IESProxy.h"
#include "client/World/MoveInfo.h"
#include "client/World/PropNames.h"
#include "foundation/Util/Shapes.h"
#include "navigation/PathFinder/NavigationPoint.h"
#include "rules/GameCommon/ActionFSMRule.h"
#include "rules/GameCommon/SkillData.h"
#include "zone/Contracts/CollisionData.h"

namespace BehaviorTree {
class BTObject;
}
namespace Packet::Message {
struct PKS_ZC_FIELDOBJECT_ACTIONFSM;
struct PKS_ZC_FIELDOBJECT_FIXEDMOVE_INFO;
struct PKS_ZC_FIELDOBJECT_MOVE_INFO;
struct PKS_ZC_FIELDOBJECT_STATE_INFO_ATTACK;
struct PKS_ZC_IESOBJECT;
}  // namespace Packet::Message

namespace ClientLib {

ENUM(JumpState, int32_t, None, Start, Fall, End);
// Where a character walks while it shoots, by the keys of a numeric keypad around it; Dir5 is standing.
ENUM(WalkshotDirection, int32_t, Dir1, Dir12, Dir2, Dir23, Dir3, Dir36, Dir6, Dir69, Dir9, Dir89, Dir8, Dir78, Dir7, Dir47, Dir4, Dir14,
     Dir5, None);

namespace Shared {
struct HitData {
  double timeStamp = 0;
};
}  // namespace Shared

class FieldObject final : public IESProxy {
 public:
  using ACTIONFSMSTATE = GameCommon::ACTIONFSMSTATE;
  using CollisionData = ZoneServerLib::Contracts::CollisionData;

  // What the player does with a skill: its target is in reach (Cast), can be followed (Chase), or neither (Miss).
  ENUM(SkillAction, int32_t, Cast, Chase, Miss);
  struct EquipItemInfo {
    int32_t ItemId = 0, ItemHandle = 0, Level = 0, Reinforce = 0, Durability = 0;
  };
  // The last blows between the object, the player and its enemies.
  struct FoContext {
    int32_t LastDamageTakenFromPlayer = 0, LastDamageGivenToPlayer = 0, LastDamageTakenFromHostile = 0;
    double TimeOfLastDamageTakenFromPlayer = 0, TimeOfLastDamageGivenToPlayer = 0, TimeOfLastDamageTakenFromHostile = 0;
    int32_t HandleOfLastDamageTakenFromHostile = 0;
  };
  class ActionStates;  // ActionStates.h

  FieldObject(Ptr<IESClass> row, int32_t handle, ClientLib::Client& client);
  ~FieldObject();

  ClientLib::Client& Client() const { return client_; }

  // Life (FieldObject.cpp).

  // Call it once the front end shows the object: raises OnAddBuff for the buffs so far.
  void LateInit();
  void Update(double deltaTime);
  // After all objects' Update.
  void PostUpdate(double elapsedTime);
  void OnRemove();
  void Dispose();
  void ResetPathAgent();
  void LoadProperties(const Seq<Packet::Message::PKS_ZC_PROPERTY>& list) override;
  void InitAnimControllerInfo();
  Str ToString() const override;
  Str FullDump() const;

  Str WorldName, FamilyName, Name;
  int32_t FactionColor = 0;  // as RGB, 0 for none
  double BaseMoveSpeed = 0;
  int32_t Gender = 0;
  Str Customize;
  // Set for the front end, which clears them.
  bool NeedRefresh = false, EquipmentRefresh = false, EquipmentCompanionRefresh = false;
  bool IsAgentInitialized = false;
  Ptr<IESClass> Stance, JobClass;
  Ref<CompanionInstance> EquipmentCompanion;
  Ref<ClientLib::NpcGimmickDirector> NpcGimmickDirector;
  OrderedMap<int32_t, EquipItemInfo> Equipments;  // by slot id
  Ref<BehaviorTree::BTObject> BT;
  uint64_t UpdateCount = 0;
  int32_t EquipVidaruId = 0;  // 0 for none
  OrderedMap<int32_t, Ref<AbilityInstance>> Abilities;
  FoContext Context;
  std::vector<Shared::HitData> RecentHitList;
  int32_t KillerHandle = 0;
  Dict<int32_t, double> AggroTable;  // attacker's handle to threat
  bool AggroTableDebugMode = false;
  GameCommon::Battle::AttachedInfo AttachInfo;
  int32_t PartnerId = 0;
  Util::Vec2 dummyPosForEffect;
  int32_t LastCancelRequestedSkillHandle = 0;

  // Properties.

  float HP() const { return static_cast<float>(GetOrDefault(PropNames::HP)); }
  float MaxHP() const { return static_cast<float>(GetOrDefault(PropNames::MaxHP)); }
  int32_t MP() const { return GetIntOrDefault(PropNames::MP); }
  int32_t MaxMP() const { return GetIntOrDefault(PropNames::MaxMP); }
  int32_t Level() const { return GetIntOrDefault(PropNames::Level); }
  double MoveSpeed() const { return GetOrDefault(PropNames::MoveSpeed); }
  double Radius() const;
  Str Faction() const { return GetStringOrDefault(PropNames::Faction); }
  void Faction(const Str& value);
  Str GuildName() const { return GetStringOrDefault("GuildName"); }
  void GuildName(const Str& value) { Set("GuildName", value.IsNull() ? Str("") : value); }
  int32_t GuildEmblemIdx() const { return GetIntOrDefault("GuildEmblemId"); }
  void GuildEmblemIdx(int32_t value) { Set("GuildEmblemId", value); }
  int32_t GuildSymbolPoint() const { return GetIntOrDefault("GuildSymbolPoint"); }
  void GuildSymbolPoint(int32_t value) { Set("GuildSymbolPoint", value); }

  bool IsPlayer() const { return IdSpace() == "PC"; }
  bool IsMyPlayer() const;
  bool IsAlive() const;
  Util::Vec2 Position() const { return LastProcessed.pos; }
  void Position(Util::Vec2 value) { LastProcessed.pos = value; }
  Str StanceName() const;
  Str JobName() const;
  Str JobCategory() const;
  bool IsAbleToUseCompanion() const { return true; }
  bool CheckMP(const SkillInstance& skill) const;
  Str HealingPotionSlotName() const;
  Str ManaPotionSlotName() const;

  // Relations.

  // Of this object to the target.
  GameCommon::Relation GetRelation(const FieldObject& target) const;
  // Kept until the factions change.
  GameCommon::Relation RelationWithPlayer() const;
  void OnChangeRelation() { relationWithPlayer_.reset(); }
  // Kept for the frame.
  double DistanceWithPlayer() const;
  // Whether a row of the table "RelationGroup" allows the relation.
  bool IsEffectiveByRelation(const FieldObject& target, const Str& relation) const;
  std::vector<Ptr<FieldObject>> GetPartners() const;
  // Whether an enemy hit the object within the last `window` seconds.
  bool IsBeingAttacked(double window, double& damage, int32_t& attackerHandle) const;

  // Movement (FieldObjectMovement.cpp).

  void MoveEnqueue(const Packet::Message::PKS_ZC_FIELDOBJECT_MOVE_INFO& info);
  void SetFixedMoveInfo(const Packet::Message::PKS_ZC_FIELDOBJECT_FIXEDMOVE_INFO& info);
  // Where the fixed move has come to; false if something stopped it there.
  bool FixedMoveCalculation(double elapsedTime, Util::Vec2& resultPos) const;
  void StartFixedMove();
  void EndFixedMove();
  void ProcessMoveQueue(double elapsedTime);
  void ChangeDirection();
  // Instead of the one that it may have. None if the crowd is full.
  void InitPathAgent(Util::Vec2 pos);
  // Puts it there, or as near as its agent can stand.
  void MoveTo(Util::Vec2 pos);
  // The player's own moves are shown before the zone has answered.
  void PredictMoveDir(Util::Vec2 moveDir);
  void PredictMoveDest(const PathFinder::NavigationPoint& point);
  void PredictMoveDestStop();
  bool IsAbleToMove() const;
  bool IsInMove() const { return LastProcessed.state == 1; }
  Util::Vec2 LookDir() const { return lookDir_; }
  void LookDir(Util::Vec2 value) { lookDir_ = value.Normalize(); }
  Util::Vec2 MoveDir() const { return moveDir_; }
  void MoveDir(Util::Vec2 value) { moveDir_ = value.Normalize(); }

  Util::Vec2 CurrentVelocity;
  std::vector<Models::LookInfo> LookQueue;
  Models::FixedMoveInfo FixedMoveInfo;
  base::Event<> StartMoveActionEvent, EndMoveActionEvent;
  Models::MoveInfo GoalMoveInfo = Models::MoveInfo::Null, LastProcessed = Models::MoveInfo::Null;
  Ref<PathFinder::PathAgent> PathAgent;
  double LastMoveLen = 0;

  // Actions and attacks (FieldObjectActions.cpp).

  void InitFSM();
  void UpdateActionRequest();
  void UpdateStateTransition();
  // Asks for a state, which is entered in the next Update if it may follow the current one.
  void SetStateTrigger(ACTIONFSMSTATE state) { actTriggers_.Request(state); }
  void ResetTriggers() { actTriggers_.Reset(); }
  ACTIONFSMSTATE CurrentAction() const;
  double StateElapsedTime() const;
  bool IsInKnockback() const { return CurrentAction() == ACTIONFSMSTATE::KNOCKBACK; }
  bool IsInQuickMove() const { return CurrentAction() == ACTIONFSMSTATE::QUICKMOVE; }
  bool IsInAttack() const { return CurrentAction() == ACTIONFSMSTATE::ATTACK; }
  bool IsAttached() const { return CurrentAction() == ACTIONFSMSTATE::ATTACHED; }
  bool IsInMoveFSM() const { return CurrentAction() == ACTIONFSMSTATE::MOVE; }
  bool IsInJump() const { return CurrentAction() == ACTIONFSMSTATE::JUMP; }
  bool IsFreeze() const { return CurrentAction() == ACTIONFSMSTATE::FREEZE || CurrentAction() == ACTIONFSMSTATE::FLINCH; }
  bool IsStun() const { return CurrentAction() == ACTIONFSMSTATE::STUN; }
  bool IsInSkillCast() const;
  bool IsAbleToToAttack() const;
  bool IsAbleToCastSkill() const;
  bool IsAbleToUseItem() const;
  bool IsAbleToAreaIndicatorShow() const;
  bool IsAbleToMove_ToUseSkill() const;
  // The current attack puts off the next one, or a move.
  bool IsCurrentAttackHolding() const;
  bool IsCurrentMoveHolding() const;
  void OnAttack(const Packet::Message::PKS_ZC_FIELDOBJECT_STATE_INFO_ATTACK& attack);
  // Takes the times of the state's animation from the tables.
  void OverwriteAttackInstance(SkillInstance& attackInst, GameCommon::CasterState key, int32_t animIndex);
  GameCommon::CasterState CasterState() const { return casterState_; }
  void CasterState(GameCommon::CasterState value);
  ClientLib::JumpState JumpState() const { return jumpState_; }
  void JumpState(ClientLib::JumpState value);
  ClientLib::WalkshotDirection WalkshotDirection() const { return walkshotDirection_; }
  void WalkshotDirection(ClientLib::WalkshotDirection value);
  void InitWalkshot();
  // Each component brought to one of nine values. Not of length 1.
  static Util::Vec2 CalibratedDirection(Util::Vec2 dir);

  Ref<ActionStates> ActionFSM;  // absent for items and skill objects
  std::vector<Ref<Packet::Message::PKS_ZC_FIELDOBJECT_ACTIONFSM>> ActionRequest;
  Ref<SkillInstance> CurrentAttackInstance, NextAttackInstance;
  Ref<ClientLib::FellowSkillInventory> FellowSkillInventory;  // of fellows only
  GameCommon::CasterState PrevCasterState{};
  double LastAnimUsageTime = 0;
  GameCommon::AnimEvent DelayedAnimEvent;
  Ptr<IESClass> AnimList;
  Ptr<IESTable> AnimMoveTable, AnimEventTable;
  // The second one lets the animation go on where it is.
  base::Event<> ChangeActionState, ChangeActionState_AnimationTimeMaintain;

  // Buffs (FieldObjectBuffs.cpp).

  void AddBuff(const Packet::Message::PKS_ZC_IESOBJECT& buff);
  void UpdateBuff(const Packet::Message::PKS_ZC_IESOBJECT& buff);
  void RemoveBuff(int32_t handle);
  void RemoveBuff(const Ref<BuffInstance>& buff);
  void RemoveAllBuff();
  void ResetBuffEvent();
  void UpdateBuffProperties();
  bool HasBuff(std::string_view className) const;
  bool HasBuff(int32_t classId) const;
  bool HasBuffTag(std::string_view tag) const;
  // The first buff of that name is piled so high. True without a name.
  bool HasStackBuff(const std::pair<Str, int32_t>& nameAndStacks) const;
  bool UnableToAttack() const { return AnyBuff(&BuffInstance::UnableToAttack); }
  bool UnableToMove() const { return AnyBuff(&BuffInstance::UnableToMove); }
  bool UnusableConsumeItem() const { return AnyBuff(&BuffInstance::UnusableConsumeItem); }
  bool IgnoreAttached() const { return AnyBuff(&BuffInstance::IgnoreAttached); }
  bool IgnoreTargeting() const { return AnyBuff(&BuffInstance::IgnoreTargeting); }
  bool IgnoreTargetChange() const { return AnyBuff(&BuffInstance::IgnoreTargetChange); }
  bool IsHiding() const { return AnyBuff(&BuffInstance::IsHiding); }
  // Some buffs spare the skills that they name: the current attack, or the given one.
  bool UnableToActiveSkill() const { return IsForbidden(&BuffInstance::UnusableActiveSkill, CurrentAttackInstance.get()); }
  bool UnableToActiveSkillByBuff(Ptr<const SkillInstance> skill) const { return IsForbidden(&BuffInstance::UnusableActiveSkill, skill); }
  bool UnableToAttackByBuff(Ptr<const SkillInstance> skill) const { return IsForbidden(&BuffInstance::UnableToAttack, skill); }

  std::vector<Ref<BuffInstance>> BuffList;
  int32_t InvisibleCount = 0, ShadowCount = 0, TranslucenceCount = 0;
  GameCommon::BuffHidingType PrevHidingType{}, HidingType{};
  base::Event<const Events::FieldObjectBuffEventArgs&> OnAddBuff, OnUpdateBuff, OnRemoveBuff;

  // Hit shapes (FieldObjectShape.cpp).

  // Read from the properties when it is first asked for; later changes don't count.
  struct ColliderShape {
    Str Type;                                 // "Circle" or "Obb", a box whose width lies along the facing
    float Radius = 0, Width = 0, Height = 0;  // the first one of circles only
    bool IsReversal = false;                  // holds the player inside
  };
  const ColliderShape& Collider();
  // How far this one must move to come free of the other, or back into it.
  CollisionData Test(FieldObject& other, bool reversal);
  // The box stays where the object was at the first collision test.
  void RefreshObb();
  bool ObbOutdated = true;
  std::optional<Util::Convex> Obb;
  Util::Circle BoundingCircle;

  // Potions, skill areas and targets (FieldObjectSkills.cpp).

  // In each frame, for the player: if health or mana is lower than chosen.
  void UsePotion();
  // Shows where each object of the current attack will hit.
  void InitSkillArea();
  // Where effects of an attack aim.
  static Util::Vec2 CalcSkillEndPos(std::string_view shape, double areaMax, Util::Vec2 start, Util::Vec2 direction);
  // The main target if the skill can be used on it, else the nearest one, best of all ahead.
  Ptr<FieldObject> GetSkillTarget(const SkillInstance& skill, Util::Vec2 castDir);
  bool ValidSkillTarget(double maxTargetRange, double chaseSight, const Str& effectiveRelation, Ptr<FieldObject> target) const;
  SkillAction GetCurrentSkillAction(double maxTargetRange, double chaseSight, Ptr<FieldObject> target) const;

  // The object's state on the zone, shown to developers.
  Str ServerActionFSM = "", ServerMoveFSM = "", ServerCasterState = "", ServerSkillNameForDebug;
  Util::Vec2 ServerPosForDebug;
  Util::Vec3 ServerTargetDestinationForDebug;

 private:
  void StopAgentAt(Util::Vec2 pos);
  // Brings `end` to the first wall on the straight way; false if there is one.
  bool CutAtWall(Util::Vec2 start, Util::Vec2& end) const;
  void DrinkPotion(const char* slot, const char* categoryKey);
  Util::Vec2 PlaceAfterMove(const SkillInstance& skill, Util::Vec2 offset, double hitTime) const;
  bool IsWalkingInAttack() const;
  void LookAhead();
  bool IsAbleToAct() const;
  void BeginAttack(const SkillInstance& skill);
  void PrepareAttack(SkillInstance& skill, const Packet::Message::PKS_ZC_FIELDOBJECT_STATE_INFO_ATTACK& attack);
  bool AnyBuff(bool (BuffInstance::*flag)() const) const;
  bool IsForbidden(bool (BuffInstance::*flag)() const, Ptr<const SkillInstance> skill) const;
  int32_t& HidingCount(GameCommon::BuffHidingType type);

  void InitBehavior();
  void InitDialogExtend();
  void UpdateFactionColor();
  // Whose faction decides: the own one, or that of a partner's or summoner's owner.
  Str EffectiveFaction(const char* warning) const;

  ClientLib::Client& client_;
  Ref<IES::IESObject> blackboard_;  // of BT
  Subscription gimmicks_;
  mutable std::optional<double> radius_, distanceWithPlayer_;
  mutable std::optional<GameCommon::Relation> relationWithPlayer_;
  std::optional<ColliderShape> collider_;
  Util::Vec2 lookDir_, moveDir_;
  GameCommon::TransitionRequests actTriggers_;
  GameCommon::CasterState casterState_{};
  ClientLib::JumpState jumpState_{};
  ClientLib::WalkshotDirection walkshotDirection_{};
  std::vector<Events::FieldObjectBuffEventArgs> unusedBuffs_;  // added before there was anything to show them
};

// A copy of the tree that a row names. Null if it names none, or one that isn't there, which the log tells.
Ref<BehaviorTree::BTObject> CreateBehavior(const Str& fileName);

}  // namespace ClientLib
