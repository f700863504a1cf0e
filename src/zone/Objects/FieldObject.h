// The one class of everything on a map. The tags say what kind an object is; its abilities
// follow from its components, its row and the row's script. An operation that needs a
// component which the object lacks does nothing, or gives the neutral answer.
#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "base/Dict.h"
#include "base/Func.h"
#include "base/Seq.h"
#include "data/IES/MessageTarget.h"
#include "foundation/Util/Clock.h"
#include "foundation/Util/Vec2.h"
#include "foundation/Util/Vec3.h"
#include "rules/GameCommon/ActionFSMRule.h"
#include "zone/Contracts/Enums.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib {

class FieldObject final : public IMessageTarget, public std::enable_shared_from_this<FieldObject> {
 public:
  // Raised once, when the object is disposed of.
  base::Event<> Disposed;

  struct Descriptor {
    int32_t handle, classId;
    Str className, name;
  };

  // Times are in seconds, those of events in the object's own time.
  double HitDelay = 0;
  double JumpCooldown = 0, LastJumpUseTime = 0;
  // Whether the behaviour tree may run.
  bool BTEnabled = true;
  // The monster generator that spawned the object; gone when the generators are loaded anew.
  std::weak_ptr<IMongen> Generator;
  // Handles of the objects that are told of this object's death.
  std::vector<int32_t> ObjToSendDeadMsg;
  // Moves to another channel or out of the world: see FieldObjectTravel.h.
  bool AlreadySaved = false, IsRunning_LeaveChannel = false, RunMoveToDungeon = false;

  // A bare object: FieldObjectFactory gives it a handle, a row and a script.
  static std::shared_ptr<FieldObject> NewInstance(GameEngine& engine, int32_t compCapacity = 0);
  explicit FieldObject(GameEngine& engine);
  ~FieldObject();
  // Call it once, when the object leaves the world. Its memory stays until the end of the frame.
  void Dispose();

  Str Name();
  Descriptor Desc();
  Str ToString() const override;
  Ptr<GameEngine> GetEngine() const { return &engine_; }
  Ptr<ZoneServerLib::Client> Client() const { return client_; }
  // Throws if the object has a client already.
  void Client(Ptr<ZoneServerLib::Client> value);
  Ptr<FieldMap> CurrentMap() const { return map_; }
  void CurrentMap(Ptr<FieldMap> value) { map_ = value.get(); }
  bool IsOnField() const { return map_; }
  // Flags that the map sets. It skips objects that are about to leave it or to move to another one.
  bool IsAsleep() const { return hot_.asleep; }
  bool IsLeaving() const { return hot_.removalQueued || hot_.movesToOtherMap; }
  bool RemovalQueued() const { return hot_.removalQueued; }
  void RemovalQueued(bool value) { hot_.removalQueued = value; }
  bool MovesToOtherMap() const { return hot_.movesToOtherMap; }
  void MovesToOtherMap(bool value) { hot_.movesToOtherMap = value; }
  // Counts up from 1.
  int32_t GenerateDialogHandle() { return ++lastIssuedDialogHandle_; }
  int32_t LastIssuedDialogHandle() const { return lastIssuedDialogHandle_; }

  // Place. A change of less than 0.001 is ignored.
  Vec2 Position() { return hot_.position; }
  void Position(Vec2 value);
  // A vector of length 1. Values near zero are ignored.
  Vec2 LookDirection() { return lookDir_; }
  void LookDirection(Vec2 value);
  Vec2 Front() { return lookDir_; }
  Vec2 Back() { return -lookDir_; }
  Vec2 Right() { return {lookDir_.Y, -lookDir_.X}; }
  Vec2 Left() { return {-lookDir_.Y, lookDir_.X}; }
  double Radius() { return hot_.radius >= 0 ? hot_.radius : ReadRadius(); }
  // Null outside the grid.
  Ptr<ZoneServerLib::Sector> Sector() const { return sector_; }
  void Sector(Ptr<ZoneServerLib::Sector> value);
  // -1 outside the grid.
  int32_t SectorX() const { return hot_.sectorX; }
  int32_t SectorY() const { return hot_.sectorY; }

  // Tags.
  bool HasTag(EFOTag tag) { return hot_.tags >> static_cast<int32_t>(tag) & 1; }
  void AddTag(EFOTag tag);
  void RemoveTag(EFOTag tag);
  int32_t TagBitFlags() const { return hot_.tags; }
  // Besides the fixed tags an object can have any text as a tag.
  bool HasTag(std::string_view tag);
  void AddTag(std::string_view tag);
  void RemoveTag(std::string_view tag);
  const std::vector<Str>& Tags() const { return tags_; }

  // Components, at most one of each class, in the order in which they were added. None may be added
  // or removed while the object calls all of them. `Actual` is a class derived from T.
  template <class T, class Actual = T, class... Args>
  Actual& AddComp(Args&&... args) {
    auto comp = std::make_unique<Actual>(static_cast<Args&&>(args)...);
    Actual& added = *comp;
    AddComp(kComponentId<T>, static_cast<T*>(&added), std::move(comp), Components::Hooks::Of<Actual>());
    return added;
  }
  template <class T>
  T* GetComp() const {
    static_assert(kComponentId<T> != ComponentId::Count, "Components.def lacks this class");
    return static_cast<T*>(places_[static_cast<size_t>(kComponentId<T>)]);
  }
  template <class T>
  bool HasComp() const {
    return GetComp<T>();
  }
  template <class T>
  bool RemoveComp() {
    return RemoveComp(kComponentId<T>);
  }
  bool RemoveComp(ComponentId type);
  // Finds a component by the name of its class.
  FOComponent* GetComp(std::string_view name) const;
  const std::vector<std::unique_ptr<FOComponent>>& GetCompList() const { return comps_; }

  // A getter for each component, by its name in Components.def, such as Buffs(). Null if the object has none.
#define COMPONENT(Space, Class, Getter) \
  Ptr<Class> Getter() const { return GetComp<Class>(); }
#include "zone/Objects/Components.def"
#undef COMPONENT

  // Shortcuts to the contents of components, by their names; null or 0 if there is none.
  Ptr<BuffInstance> FindBuff(std::string_view name);
  int32_t BuffLevel(std::string_view name);
  Seq<Ptr<BuffInstance>> BuffList();
  Ptr<SkillInstance> FindSkill(std::string_view name);
  Ptr<SkillInstance> FindSkill(int32_t classId);
  int32_t JobLevel(std::string_view job);
  int32_t ItemCount(std::string_view name);
  Ptr<ItemInstance> EquippedItem(int32_t slot);
  // Whether the equipment has all these subcategories; also true for an object that carries no items.
  bool Wears(const Seq<Str>& subCategories);
  Ptr<JobInstance> CurrentJob();
  Ptr<CompanionInstance> EquippedCompanion();
  int32_t CurrCraftQuestId();

  // Properties.
  bool HasHP();
  // Reading may change it: HP above MaxHP are cut.
  double HP();
  // A value of 0 or below is ignored if the HP are that already.
  void HP(double value);
  double MaxHP();
  void MaxHP(double value);
  double MP();
  void MP(double value);
  double MaxMP();
  void MaxMP(double value);
  int32_t Level();
  int32_t StatusPoint();
  void StatusPoint(int32_t value);
  int64_t Exp();
  // The experience at the last save.
  int64_t OrgExp();
  // A row of CharacterTitle.
  int32_t Title();
  void Title(int32_t value);
  Str CollisionRelation();
  bool HasFaction();
  // Setting a name that the faction table lacks throws.
  Str Faction();
  void Faction(std::string_view value);
  int32_t FactionId();
  // The same name, for comparisons.
  Sym FactionName();
  double MoveSpeed();
  double CheckRange();
  int32_t GameMoney();
  int32_t Cash();
  Ptr<IESObject> familyIES();
  // Damage taken from each attacker, by handle; its holders share it. See FieldObjectExtensions.h.
  Dict<int32_t, int32_t> ContributionList();
  void ContributionList(const Dict<int32_t, int32_t>& value) { contributionList_ = value; }
  // Seconds. SP is the same as MP here.
  double LastHPRegenTime() { return lastHPRegenTime_; }
  void LastHPRegenTime(double value) { lastHPRegenTime_ = value; }
  double LastSPRegenTime() { return lastSPRegenTime_; }
  void LastSPRegenTime(double value) { lastSPRegenTime_ = value; }
  double RegenHpInterval() { return regenHpInterval_; }
  void RegenHpInterval(double value) { regenHpInterval_ = value; }
  double RegenSpInterval() { return regenSpInterval_; }
  void RegenSpInterval(double value) { regenSpInterval_ = value; }
  // Seconds that the player has been idle.
  double StayDuration() { return stayDuration_; }
  void StayDuration(double value) { stayDuration_ = value; }
  // True from a resurrection until the script has handled it.
  bool IsResurrected() { return isResurrected_; }
  void IsResurrected(bool value) { isResurrected_ = value; }
  bool UpdateEnabled() { return updateEnabled_; }
  void UpdateEnabled(bool value) { updateEnabled_ = value; }
  bool IsAlive();

  // The frame, as the map runs it: PostUpdate of all objects, then Update, then LateUpdate.
  // An object that the map doesn't need to update falls asleep after 2 seconds.
  void PostUpdate();
  void Update(double dtSec, bool needToUpdate);
  void LateUpdate(double dtSec, bool needToUpdate);
  // Seconds: the object's own clock.
  double Time_Total() { return hot_.time; }

  // Requests a state; the next update enters the most urgent one that is allowed.
  void SetStateTrigger(GameCommon::ACTIONFSMSTATE state);
  // Drops the requests of SetStateTrigger.
  void ResetTriggers() { triggers_.Reset(); }
  void InitState() { ResetTriggers(); }

  // Scripts and messages.
  Ptr<Scripting::IFieldObjectScript> ScriptClass() { return script_.get(); }
  void ScriptClass(std::shared_ptr<Scripting::IFieldObjectScript> value);
  void OnReceiveScriptMsg(std::string_view msgId);
  void OnReceiveScriptMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<ScriptMsgBase> msgBody = {});
  void OnReceiveBattleMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody);
  void OnReceiveQuestMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody);
  // Queues recalculations by message id, such as "recalcStat". Each runs once, late in the frame.
  void RecalcByQueue(const Seq<Str>& msgId);
  // Without a relation "All" is used.
  Seq<Ptr<FieldObject>> GetFieldCharInRange(std::string_view collisionRelation, double checkRange);
  // The object with that handle is told when this one dies.
  void AddDeadMsgLookUpObject(int32_t handle) { ObjToSendDeadMsg.push_back(handle); }
  void OnChangedParentScript();
  // Called by the factory: FOCreated when components and row are there, FOInitialized when everything is.
  void FOCreated();
  void FOInitialized();

  // Sends a packet to the object's own client, to all players on the map, or to those who see the object.
  bool SendPacket(const Packet::PKS_BASE& pks);
  void BroadcastPacket(const Packet::PKS_BASE& pks);
  bool BroadcastPacket_InRange(const Packet::PKS_BASE& pks);

  // Rewards, quests, warps.
  void SendRewardMessage(int32_t targetHandle, Ptr<Messages::SendRewardMessage> msgBody);
  void SendDungeonRewardMessage(const DungeonRewardMessage& msgBody);
  void SendItemGetMessage(std::string_view itemType, std::string_view subCategory, std::string_view group, int32_t grade,
                          int32_t addedCount);
  // Gives hunted or collected items to a player, in whose client the limits of local rewards cut the count. False for an unknown item.
  bool CreateItemByHuntAndCollect(std::string_view className, Vec2 dropPos = {}, bool overstack = true, int32_t stackCount = 1);
  // Counts a collected resource for the player's achievements.
  void SendCollectionResourceKillMessage();
  // A collector's hit on a resource.
  void Collect(int32_t attacker, int32_t damage);
  void StartQuest(std::string_view questName, std::string_view groupName);
  void CompleteQuest(std::string_view questName, std::string_view groupName);
  // With `offmesh` the warp leads past the target, behind a faded screen.
  void Warp(Ptr<WarpDestMessage> message, bool offmesh = false);
  // Resurrects the player's fellow.
  void Resurrect();
  // Restores half of the HP, or all of them up to level 5.
  void FreeResurrection();
  // Removes the object from its map at the end of the frame, without a death.
  void Suicide();
  // Also refreshes the abilities of its fellow.
  void RefreshAbilities();
  void RefreshSkill();
  // Whether the player's quests let it see the object.
  bool IsVisible(Ptr<FieldObject> pc);
  // Takes over the amount that the service confirmed. The flags tell the components of a gain or an expense.
  void SetGameMoney(int32_t gameMoney, bool sendGetMonenyMessageToFoc = false, bool sendSpendMonenyMessageToFoc = true);

  // Relations and targets.
  int32_t GetOwnerHandle();
  Sym GetOwnerFaction();
  GameCommon::Relation GetRelation(Ptr<FieldObject> target);
  bool IsEffectiveByRelation(Ptr<FieldObject> target, std::string_view relation);
  // Living, targetable characters, in the map's order; the character itself may be among them.
  Seq<Ptr<FieldObject>> EnumerateFieldCharByRelation(double range, std::string_view relation,
                                                     const Func<bool(FieldObject&)>& predicate = {});
  Seq<Ptr<FieldObject>> EnumerateFieldCharByRelation(Vec2 position, double range, std::string_view relation,
                                                     const Func<bool(FieldObject&)>& predicate = {});
  int32_t EnumerateFieldCharByRelationCount(double range, std::string_view relation, const Func<bool(FieldObject&)>& predicate = {});
  Ptr<FieldObject> FindNearestAliveFieldCharByRelation(double range, std::string_view relation, bool notInCombatOnly = false);
  // Whether both have the same partner id, as a player and its fellow do.
  bool ComparePartnerID(Ptr<FieldObject> fo);
  bool IgnoreTargeting();
  // The chase target, and the range of the chase. The handle is 0 if there is none.
  int32_t ChaseTargetHandle();
  Ptr<FieldObject> ChaseTarget();
  void ChaseTarget(Ptr<FieldObject> value);
  void SetTarget(int32_t targetHandle);
  void SetTarget(int32_t targetHandle, double range);
  void SetTarget(Ptr<FieldObject> target, double range);
  void ClearTarget();
  int32_t ChosenSkillClassId();
  void ChosenSkillClassId(int32_t value);
  Ptr<SkillInstance> CurrentSkillInstance();
  void AddAggro(int32_t targetHandle, double value);
  // The living, targetable object that it hates most; null if there is none.
  Ptr<FieldObject> GetHighestAggroTarget();
  // Objects in the aggro table that are targeting this one.
  Seq<Ptr<FieldObject>> GetWhoAreTargetingMe();
  bool IsInRange(Vec2 pos, double range);
  // Measured to the edge of the target's body.
  bool IsTargetInMaxTargetRangeOfGivenSkill(Ptr<SkillInstance> skillInst, Ptr<FieldObject> target);
  bool IsTargetCloserThanMinTargetRange(Ptr<SkillInstance> skill, Ptr<FieldObject> target);
  // InvalidOperationError without a target.
  double GetDistanceToTarget();
  // Where a moving target will be, and from where the skill would hit it there.
  bool NeedToCalcNextTargetPos(Ptr<FieldObject> target);
  Vec2 CalcNextTargetPos(Ptr<FieldObject> target);
  Vec2 CalcSkillPosWithHitTime(Ptr<FieldObject> target, Vec2 nextTargetPos, int32_t skillClassId);
  // Adds the free standing places on a circle around the object.
  void GetSlots(Seq<Vec2>& outBuffer, double desiredDistance);
  // Does nothing unless the target lives.
  void LookTarget(int32_t targetHandle);
  // Attacks. The Try methods return false if the attack isn't possible now.
  bool TryAttackTarget(int32_t targetHandle);
  bool TryUseSkillOnTarget(int32_t targetHandle, int32_t cidSkill);
  bool TryUseSkill(int32_t cidSkill);
  bool TryUseItem(std::string_view className);
  // Uses the skill even while another is in use.
  void ForcedUseSkill(std::string_view name);

  // Current states and permissions.
  GameCommon::ACTIONFSMSTATE CurrentAction();
  GameCommon::CasterState CasterState();
  // Any state but idle and move.
  bool IsInAction();
  bool IsStanding();
  bool IsInAttack();
  bool IsInJump();
  bool IsInKnockback();
  bool IsInQuickMove();
  bool IsFreeze();
  bool IsAttached();
  bool IsStun();
  bool IsFlinch();
  bool IsInMove();
  bool IsInCombat();
  bool IsPlayer();
  // Whether the animation of the last attack still forbids the next one.
  bool IsCurrentAttackHolding();
  bool IsAbleToToAttack();
  bool IsAbleToCastSkill();
  bool IsAbleToUseItem();
  bool IsAbleToCancelSkill();
  bool IsAbleToMove();
  bool IsAbleToJump();
  bool IsAbleToAttached();
  // Whether the object is alive and no buff forbids targeting it.
  bool IsAbleToTargeting();
  bool IsAbleToUseCompanion();
  bool IsAbleToChangeLookdir(Vec2 dir);
  bool IsknockBackImmune();
  bool IgnoreAttached();
  bool IgnoreFlinch();
  bool IgnoreAggro();
  bool IgnoreTargetChange();
  bool IsDetecting();
  bool IsWatchingMovie();
  // Seconds since the last jump.
  double JumpElapsedCooltime() const { return hot_.time - LastJumpUseTime; }
  void ResetState();
  // Both request the idle state.
  void StopAction();
  void StopMove();

  // These call the component of that name.
  void ApplyBuffs(Ptr<FieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody);
  void ApplyAbilities(Ptr<FieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody);
  void ApplyItemEquipments(Ptr<FieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody);
  void ApplyVidaruEquipment(Ptr<FieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody);
  bool HasBuff(int32_t classid);
  bool HasBuff(std::string_view classname);
  bool HasBuffTag(std::string_view buffTagName);
  bool HasBuffGroup(std::string_view buffGroup);
  bool HasDebuff();
  int32_t DebuffCount();
  // The look that clients see, and the stances.
  Str GetCustomize();
  Ptr<StanceInstance> GetCurrentStance();
  Seq<Ptr<StanceInstance>> GetStanceList();
  Str CurrentStanceName();
  bool ChangeStanceByIndex(int32_t index);
  bool ChangeStanceByName(std::string_view name);
  void SetPosition(Vec2 dest);
  // Durations in seconds.
  void MoveToBeginPosFadeInOut(Ptr<FieldMap> zone, float inDuration, float outDuration, float waitTime);
  // The navigation agent's position, 0 without one.
  Vec3 GetAgentPos();
  int32_t GetPolyId();
  int32_t Gender();
  int32_t ItemInventoryMaxSlots();
  bool HasCompanion(std::string_view companionName);
  // Fellows. The handle is 0 if there is no fellow.
  int32_t FellowHandle();
  void AddTmpFellowHandle(int32_t handle);
  void RemoveAllAndSuicideTmpFellow();
  // `choice` is one of those in the data tables.
  void Resurrection(std::string_view choice);
  // Whether the player has discovered the object.
  bool FindDistrictObj(std::string_view districtObjName);
  // A player's quests.
  Ptr<ProgressCheckerCommon> GetProgressChecker(std::string_view className);
  bool IsUnlockedButNotStartQuest(std::string_view className);
  void SetPacketPropertyCategory(std::string_view category);
  // Adds money that was earned in this zone; in the client it is cut to the limits of local rewards.
  void SetGameMoneyByZone(int32_t gameMoney);
  void SetCash(const ServiceCommon::CashSimpleInfo& info);
  Seq<std::pair<int32_t, Ptr<StorageItemInstance>>> StorageDisplaySlots();
  int32_t TokenMulLocalRewardValue();
  // The answer to a purchase; an empty error is success.
  void SendSanctumWarShopItemUsed(int32_t shopId, double timestamp, std::string_view error);
  // Loads another file for the behaviour tree.
  void SetBehavior(std::string_view fileName);

 protected:
  void OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) override;

 private:
  // The fields that the map's passes and range searches read, in one cache line.
  struct alignas(64) Hot {
    Vec2 position;
    double radius = -1;  // below 0: must be read from the properties
    double time = 0, lastChecked = 0;
    int32_t tags = 0;
    int16_t sectorX = -1, sectorY = -1;
    bool removalQueued = false, movesToOtherMap = false, asleep = false, positionChanged = false;
  };
  // The last known values of properties that each frame needs; empty: must be read.
  struct Watched {
    IESProperty hp, updateInterval, moveSpeed, faction, checkRange;
    Sym factionName;
  };

  void AddComp(ComponentId type, void* place, std::unique_ptr<FOComponent> comp, Components::Hooks hooks);
  void PropertyValueChanged(Sym name, const IESProperty& from, const IESProperty& to);
  const IESProperty& Watch(IESProperty Watched::*value, Sym name);
  double ReadRadius();
  GameCommon::Relation GetRelation(int32_t owner, Sym ownerFaction, FieldObject& other);
  bool IsAwake(bool needToUpdate) const;
  void FallAsleep();
  void UpdateScript(double dtSec);
  void CheckFieldObjectsInRange();
  void UpdateStateTransition();
  bool IsFreeToAttack();
  void AfterResurrection();
  void StopScript(std::string_view format, std::string_view step, const std::exception& error);
  template <class F>
  void ForEachComp(const std::vector<FOComponent*>& comps, const F& call);

  Hot hot_;
  FieldMap* map_ = nullptr;
  ZoneServerLib::Sector* sector_ = nullptr;
  GameEngine& engine_;
  ZoneServerLib::Client* client_ = nullptr;
  Vec2 lookDir_;
  GameCommon::TransitionRequests triggers_;
  bool updateScriptEnabled_ = true, updateEnabled_ = true, isResurrected_ = false, disposed_ = false;
  uint8_t recalculations_ = 0;  // a bit for each recalculation that is requested

  void* places_[static_cast<size_t>(ComponentId::Count)] = {};
  std::vector<FOComponent*> updated_, lateUpdated_, receivers_;
  std::vector<std::unique_ptr<FOComponent>> comps_;
  std::vector<ComponentId> compTypes_;  // the classes of comps_, in the same order
  int32_t compPasses_ = 0;              // the number of calls to all components that are under way

  std::shared_ptr<Scripting::IFieldObjectScript> script_;
  // Kept as long as the object, because they may still be running when they are replaced.
  std::shared_ptr<Scripting::IFieldObjectScript> disposedScript_;
  std::vector<std::unique_ptr<FOComponent>> removedComps_;
  Util::Clock scriptClock_, rangeClock_;
  double scriptDeltaTime_ = 0;
  Subscription propertyChanges_;
  Watched watched_;
  std::vector<std::weak_ptr<FieldObject>> fieldCharsInRange_;  // may include objects that have left the map since
  std::vector<Str> tags_;
  Ref<IESObject> titleObject_;
  Dict<int32_t, int32_t> contributionList_;
  int32_t lastIssuedDialogHandle_ = 0;
  double lastHPRegenTime_ = 0, regenHpInterval_ = 0, lastSPRegenTime_ = 0, regenSpInterval_ = 0, stayDuration_ = 0;
};

}  // namespace ZoneServerLib
