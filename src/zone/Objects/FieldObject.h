// The one class of everything on a map. What an object is, its tags say; what it can do
// follows from its components, its row and the row's script. An operation that needs a
// component which the object lacks does nothing, or gives the neutral answer.
#pragma once

#include <memory>
#include <vector>

#include "foundation/Util/Clock.h"
#include "rules/GameCommon/ActionFSMRule.h"
#include "zone/Contracts/ICollectingResource.h"
#include "zone/Contracts/INetworkingObject.h"
#include "zone/Contracts/IPC.h"
#include "zone/Contracts/IStaticNpc.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib {

class FieldObject final : public IPC,
                          public ICollectingResource,
                          public IStaticNpc,
                          public INetworkingObject,
                          public std::enable_shared_from_this<FieldObject> {
 public:
  struct Descriptor {
    int32_t handle, classId;
    Str className, name;
  };

  // Times are in seconds, those of events in the object's own time.
  double HitDelay = 0;
  double JumpCooldown = 0, LastJumpUseTime = 0;
  // Whether the behaviour tree may run.
  bool BTEnabled = true;
  // What brought the object onto the map; gone when the generators are loaded anew.
  std::weak_ptr<IMongen> Generator;
  // Handles of those who want to hear of this object's death.
  std::vector<int32_t> ObjToSendDeadMsg;
  // The way to another channel or out of the world: see FieldObjectTravel.h.
  bool AlreadySaved = false, IsRunning_LeaveChannel = false, RunMoveToDungeon = false;

  // A bare object: the factory gives it a handle, a row and a script.
  static std::shared_ptr<FieldObject> NewInstance(GameEngine& engine, int32_t compCapacity = 0);
  explicit FieldObject(GameEngine& engine);
  ~FieldObject();
  // Once, when the object leaves the world. Its memory stays until the end of the frame.
  void Dispose();

  Str Name() override;
  Descriptor Desc();
  Str ToString() const override;
  Ptr<GameEngine> GetEngine() const { return &engine_; }
  Ptr<ZoneServerLib::Client> Client() const { return client_; }
  // Throws if the object has one already.
  void Client(Ptr<ZoneServerLib::Client> value);
  Ptr<FieldMap> CurrentMap() const { return map_; }
  void CurrentMap(Ptr<FieldMap> value) { map_ = value.get(); }
  bool IsOnField() const { return map_; }
  // Kept by the map, which passes over objects that are about to leave it or to move to another one.
  bool IsAsleep() const { return hot_.asleep; }
  bool IsLeaving() const { return hot_.removalQueued || hot_.movesToOtherMap; }
  bool RemovalQueued() const { return hot_.removalQueued; }
  void RemovalQueued(bool value) { hot_.removalQueued = value; }
  bool MovesToOtherMap() const { return hot_.movesToOtherMap; }
  void MovesToOtherMap(bool value) { hot_.movesToOtherMap = value; }
  int32_t GenerateDialogHandle() override { return ++lastIssuedDialogHandle_; }
  int32_t LastIssuedDialogHandle() const { return lastIssuedDialogHandle_; }

  // Place. Setting what is less than 0.001 away changes nothing.
  Vec2 Position() override { return hot_.position; }
  void Position(Vec2 value) override;
  Vec2 LookDirection() override { return lookDir_; }
  void LookDirection(Vec2 value) override;
  Vec2 Front() override { return lookDir_; }
  Vec2 Back() override { return -lookDir_; }
  Vec2 Right() override { return {lookDir_.Y, -lookDir_.X}; }
  Vec2 Left() override { return {-lookDir_.Y, lookDir_.X}; }
  double Radius() override { return hot_.radius >= 0 ? hot_.radius : ReadRadius(); }
  // The null sector outside the grid.
  Ptr<ISector> Sector() override;
  // Null outside the grid.
  ZoneServerLib::Sector* GridSector() const { return sector_; }
  void GridSector(ZoneServerLib::Sector* value);
  // -1 outside the grid.
  int32_t SectorX() const { return hot_.sectorX; }
  int32_t SectorY() const { return hot_.sectorY; }

  // Tags.
  bool HasTag(EFOTag tag) override { return hot_.tags >> static_cast<int32_t>(tag) & 1; }
  void AddTag(EFOTag tag) override;
  void RemoveTag(EFOTag tag) override;
  int32_t TagBitFlags() const { return hot_.tags; }
  bool HasTag(std::string_view tag) override;
  void AddTag(std::string_view tag) override;
  void RemoveTag(std::string_view tag) override;
  const std::vector<Str>& Tags() const { return tags_; }

  // Components, at most one of each class, in the order in which they were added. None may
  // come or go while the object passes a call to all of them. `Actual` stands in for T.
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
  // By the name of the class.
  FOComponent* GetComp(std::string_view name) const;
  const std::vector<std::unique_ptr<FOComponent>>& GetCompList() const { return comps_; }

  FocBTHost* BTHostComponent() const { return GetComp<FocBTHost>(); }
  FocNavigator* NavigatorComponent() const { return GetComp<FocNavigator>(); }
  FocActionAgent* ActionAgentComponent() const { return GetComp<FocActionAgent>(); }
  FocSynchronize* SynchronizeComponent() const { return GetComp<FocSynchronize>(); }
  FocBuffInventory* BuffInventoryComponent() const { return GetComp<FocBuffInventory>(); }
  FocSkillInventory* SkillInventoryComponent() const { return GetComp<FocSkillInventory>(); }
  FocSkillCaster* SkillCasterComponent() const { return GetComp<FocSkillCaster>(); }
  FocAggro* AggroTableComponent() const { return GetComp<FocAggro>(); }
  FocTaskScheduler* TaskSchedulerComponent() const { return GetComp<FocTaskScheduler>(); }
  FocFieldCharBattle* FieldCharBattleComponent() const { return GetComp<FocFieldCharBattle>(); }
  FocFieldCharMove* FieldCharMoveComponent() const { return GetComp<FocFieldCharMove>(); }
  FocDialogManager* DialogManagerComponent() const { return GetComp<FocDialogManager>(); }
  FocAbilityInventory* AbilityInventoryComponent() const { return GetComp<FocAbilityInventory>(); }
  FocFellowAbilityInventory* FellowAbilityInventoryComponent() const { return GetComp<FocFellowAbilityInventory>(); }
  FocItemInventory* ItemInventoryComponent() const { return GetComp<FocItemInventory>(); }
  FocFamilyVidarus* VidaruInventoryComponent() const { return GetComp<FocFamilyVidarus>(); }
  FocFamilyFellowInventory* FellowInventoryComponent() const { return GetComp<FocFamilyFellowInventory>(); }
  FocFellow* FellowComponent() const { return GetComp<FocFellow>(); }
  FocCollider* ColliderComponent() const { return GetComp<FocCollider>(); }
  FocFieldSkill* FieldSkillComponent() const { return GetComp<FocFieldSkill>(); }
  FocLocalRewards* LocalRewardsComponent() const { return GetComp<FocLocalRewards>(); }
  FocFamilyBuffInventory* FamilyBuffInventoryComponent() const { return GetComp<FocFamilyBuffInventory>(); }
  FocFamilyCash* FamilyCashComponent() const { return GetComp<FocFamilyCash>(); }
  FocQuestMain* QuestMainComponent() const { return GetComp<FocQuestMain>(); }
  FocQuestSub* QuestSubComponent() const { return GetComp<FocQuestSub>(); }
  FocCharInventory* CharInvenComponent() const { return GetComp<FocCharInventory>(); }
  FocPersist* PersistComponent() const { return GetComp<FocPersist>(); }
  FocPlayWikiChecker* PlayWikiComponent() const { return GetComp<FocPlayWikiChecker>(); }
  FocJobInventory* JobInventoryComponent() const { return GetComp<FocJobInventory>(); }
  FocAchievement* AchievementComponent() const { return GetComp<FocAchievement>(); }
  FocMasterAchievement* MasterAchievementComponent() const { return GetComp<FocMasterAchievement>(); }
  FocDailyQuest* DailyQuestComponent() const { return GetComp<FocDailyQuest>(); }
  FamilyProperty* FamilyPropComponent() const { return GetComp<FamilyProperty>(); }
  CheatHandler* CheatComponent() const { return GetComp<CheatHandler>(); }
  FocTraceLogCollector* EventTracer() const { return GetComp<FocTraceLogCollector>(); }

  // The same for scripts. What has no component yet is null.
  Ptr<INavigator> Navigator() override;
  Ptr<IMobility> Mobility() override;
  Ptr<IFieldSkill> FieldSkill() override;
  Ptr<IVidaruInventory> VidaruInventory() override;
  Ptr<IEquipFellow> FellowInventory() override;
  Ptr<IFellowComponent> FellowComp() override;
  Ptr<ILocalRewards> LocaRewards() override;
  Ptr<IFamilyBuffInventory> FamilyBuffInventory() override;
  Ptr<IFocFamilyCash> FamilyCash() override;
  Ptr<IFocQuestMain> QuestMain() override;
  Ptr<IFocQuestSub> QuestSub() override;
  Ptr<ICharInventory> CharInven() override;
  Ptr<IPartner> Parter() override;
  Ptr<IFamilyItemInventory> FamilyItemInventory() override;
  Ptr<IJobInventory> JobInventory() override;
  Ptr<Contracts::Component::IFieldItem> FieldItem() override;
  Ptr<IFocAICombat> AICombat() override;
  Ptr<IReferenceFieldObject> ReferenceFieldObject() override;
  Ptr<IPersist> Persist() override;
  Ptr<IBuffInventory> Buffs() override;
  Ptr<ITaskScheduler> Tasks() override;
  Ptr<IDialogManager> DialogManager() override;
  Ptr<IRanking> Ranking() override;
  Ptr<Contracts::Items> Items() override;
  Ptr<IJobInstance> CurrentJob() override;
  Ptr<ISkillInventory> SkillInventory() override;
  Ptr<IAggroTable> AggroTable() override;
  Ptr<IFieldCharBattle> BattleInfo() override;
  Ptr<IAchievement> Achievement() override;
  Ptr<ICompanionInstance> EquippedCompanion() override;
  int32_t CurrCraftQuestId() override;

  // Properties.
  bool HasHP();
  // Reading may write: what is above MaxHP is cut to it.
  double HP() override;
  // Ignored at or below 0 if that is what it is already.
  void HP(double value) override;
  double MaxHP() override;
  void MaxHP(double value) override;
  double MP() override;
  void MP(double value) override;
  double MaxMP() override;
  void MaxMP(double value) override;
  int32_t Level() override;
  int32_t StatusPoint() override;
  void StatusPoint(int32_t value) override;
  int64_t Exp() override;
  int64_t OrgExp() override;
  int32_t Title() override;
  void Title(int32_t value) override;
  Str CollisionRelation();
  bool HasFaction();
  Str Faction() override;
  void Faction(std::string_view value) override;
  int32_t FactionId() override;
  // The same name, to compare.
  Sym FactionName();
  double MoveSpeed() override;
  double CheckRange();
  int32_t GameMoney() override;
  int32_t Cash() override;
  Ptr<IESObject> familyIES() override;
  Dict<int32_t, int32_t> ContributionList() override;
  void ContributionList(const Dict<int32_t, int32_t>& value) override { contributionList_ = value; }
  double LastHPRegenTime() override { return lastHPRegenTime_; }
  void LastHPRegenTime(double value) override { lastHPRegenTime_ = value; }
  double LastSPRegenTime() override { return lastSPRegenTime_; }
  void LastSPRegenTime(double value) override { lastSPRegenTime_ = value; }
  double RegenHpInterval() override { return regenHpInterval_; }
  void RegenHpInterval(double value) override { regenHpInterval_ = value; }
  double RegenSpInterval() override { return regenSpInterval_; }
  void RegenSpInterval(double value) override { regenSpInterval_ = value; }
  double StayDuration() override { return stayDuration_; }
  void StayDuration(double value) override { stayDuration_ = value; }
  bool IsResurrected() override { return isResurrected_; }
  void IsResurrected(bool value) override { isResurrected_ = value; }
  bool UpdateEnabled() override { return updateEnabled_; }
  void UpdateEnabled(bool value) override { updateEnabled_ = value; }
  bool IsAlive() override;

  // The frame, as the map runs it: PostUpdate of all objects, then Update, then LateUpdate.
  // What the map doesn't need to update falls asleep after 2 seconds.
  void PostUpdate();
  void Update(double dtSec, bool needToUpdate);
  void LateUpdate(double dtSec, bool needToUpdate);
  double Time_Total() override { return hot_.time; }

  // States are asked for; the next update enters the most urgent one that is allowed.
  void SetStateTrigger(GameCommon::ACTIONFSMSTATE state) override;
  void ResetTriggers() override { triggers_.Reset(); }
  void InitState() { ResetTriggers(); }

  // Scripts and messages.
  Ptr<Scripting::IFieldObjectScript> ScriptClass() override { return script_.get(); }
  void ScriptClass(std::shared_ptr<Scripting::IFieldObjectScript> value);
  void OnReceiveScriptMsg(std::string_view msgId) override;
  void OnReceiveScriptMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<ScriptMsgBase> msgBody = {}) override;
  void OnReceiveBattleMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) override;
  void OnReceiveQuestMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) override;
  void RecalcByQueue(const Seq<Str>& msgId) override;
  // "All" without a relation.
  Seq<Ptr<IFieldChar>> GetFieldCharInRange(std::string_view collisionRelation, double checkRange);
  void AddDeadMsgLookUpObject(int32_t handle) override { ObjToSendDeadMsg.push_back(handle); }
  void OnChangedParentScript();
  // By the factory: the components and the row are there; everything is there.
  void FOCreated();
  void FOInitialized();

  // To the object's own client, to everyone on the map, to those who see the object.
  bool SendPacket(const Packet::PKS_BASE& pks) override;
  void BroadcastPacket(const Packet::PKS_BASE& pks);
  bool BroadcastPacket_InRange(const Packet::PKS_BASE& pks) override;

  // Rewards, quests, warps.
  void SendRewardMessage(int32_t targetHandle, Ptr<Messages::SendRewardMessage> msgBody) override;
  void SendDungeonRewardMessage(const DungeonRewardMessage& msgBody);
  void SendItemGetMessage(std::string_view itemType, std::string_view subCategory, std::string_view group, int32_t grade,
                          int32_t addedCount) override;
  void SendCollectionResourceKillMessage() override;
  void Collect(int32_t attacker, int32_t damage) override;
  void StartQuest(std::string_view questName, std::string_view groupName);
  void CompleteQuest(std::string_view questName, std::string_view groupName);
  void Warp(Ptr<WarpDestMessage> message, bool offmesh = false) override;
  // Of the player's fellow.
  void Resurrect() override;
  void FreeResurrection() override;
  void Suicide() override;
  void RefreshAbilities() override;
  void RefreshSkill() override;
  bool IsVisible(Ptr<IPC> pc) override;
  void SetGameMoney(int32_t gameMoney, bool sendGetMonenyMessageToFoc = false, bool sendSpendMonenyMessageToFoc = true) override;

  // Relations and targets.
  int32_t GetOwnerHandle();
  Sym GetOwnerFaction();
  GameCommon::Relation GetRelation(Ptr<IFieldChar> target) override;
  bool IsEffectiveByRelation(Ptr<IFieldChar> target, std::string_view relation) override;
  Seq<Ptr<IFieldChar>> EnumerateFieldCharByRelation(double range, std::string_view relation,
                                                    const Func<bool(IFieldChar&)>& predicate = {}) override;
  Seq<Ptr<IFieldChar>> EnumerateFieldCharByRelation(Vec2 position, double range, std::string_view relation,
                                                    const Func<bool(IFieldChar&)>& predicate = {}) override;
  int32_t EnumerateFieldCharByRelationCount(double range, std::string_view relation,
                                            const Func<bool(IFieldChar&)>& predicate = {}) override;
  Ptr<IFieldChar> FindNearestAliveFieldCharByRelation(double range, std::string_view relation, bool notInCombatOnly = false) override;
  bool ComparePartnerID(Ptr<IFieldObject> fo) override;
  bool IgnoreTargeting() override;
  int32_t ChaseTargetHandle() override;
  Ptr<IFieldObject> ChaseTarget() override;
  void ChaseTarget(Ptr<IFieldObject> value) override;
  void SetTarget(int32_t targetHandle) override;
  void SetTarget(int32_t targetHandle, double range) override;
  void SetTarget(Ptr<IFieldObject> target, double range) override;
  void ClearTarget() override;
  int32_t ChosenSkillClassId() override;
  void ChosenSkillClassId(int32_t value) override;
  Ptr<ISkill> CurrentSkillInstance() override;
  void AddAggro(int32_t targetHandle, double value);
  Seq<Ptr<IFieldChar>> GetWhoAreTargetingMe() override;
  bool IsInRange(Vec2 pos, double range) override;
  bool IsTargetInMaxTargetRangeOfGivenSkill(Ptr<ISkill> skillInst, Ptr<IFieldChar> target) override;
  bool IsTargetCloserThanMinTargetRange(Ptr<ISkill> skill, Ptr<IFieldChar> target) override;
  double GetDistanceToTarget() override;
  bool NeedToCalcNextTargetPos(Ptr<IFieldChar> target) override;
  Vec2 CalcNextTargetPos(Ptr<IFieldChar> target) override;
  Vec2 CalcSkillPosWithHitTime(Ptr<IFieldChar> target, Vec2 nextTargetPos, int32_t skillClassId) override;
  void GetSlots(Seq<Vec2>& outBuffer, double desiredDistance) override;
  void LookTarget(int32_t targetHandle) override;
  bool TryAttackTarget(int32_t targetHandle) override;
  bool TryUseSkillOnTarget(int32_t targetHandle, int32_t cidSkill) override;
  bool TryUseSkill(int32_t cidSkill) override;
  bool TryUseItem(std::string_view className) override;

  // What it does and can do now.
  GameCommon::ACTIONFSMSTATE CurrentAction() override;
  GameCommon::CasterState CasterState() override;
  bool IsInAction() override;
  bool IsStanding() override;
  bool IsInAttack() override;
  bool IsInJump() override;
  bool IsInKnockback();
  bool IsInQuickMove();
  bool IsFreeze();
  bool IsAttached();
  bool IsStun();
  bool IsFlinch();
  bool IsInMove() override;
  bool IsInCombat() override;
  bool IsPlayer();
  bool IsCurrentAttackHolding() override;
  bool IsAbleToToAttack();
  bool IsAbleToCastSkill();
  bool IsAbleToUseItem();
  bool IsAbleToCancelSkill();
  bool IsAbleToMove() override;
  bool IsAbleToJump();
  bool IsAbleToAttached() override;
  bool IsAbleToTargeting() override;
  bool IsAbleToUseCompanion();
  bool IsAbleToChangeLookdir(Vec2 dir);
  bool IsknockBackImmune();
  bool IgnoreAttached();
  bool IgnoreFlinch();
  bool IgnoreAggro();
  bool IgnoreTargetChange();
  bool IsDetecting();
  bool IsWatchingMovie() override;
  // Seconds since the last jump.
  double JumpElapsedCooltime() const { return hot_.time - LastJumpUseTime; }
  void ResetState() override;
  void StopAction() override;
  void StopMove() override;

  // Passed on to the components.
  void ApplyBuffs(Ptr<IFieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody) override;
  void ApplyAbilities(Ptr<IFieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody) override;
  void ApplyItemEquipments(Ptr<IFieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody) override;
  void ApplyVidaruEquipment(Ptr<IFieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody) override;
  bool HasBuff(int32_t classid) override;
  bool HasBuff(std::string_view classname) override;
  bool HasBuffTag(std::string_view buffTagName) override;
  bool HasBuffGroup(std::string_view buffGroup) override;
  bool HasDebuff() override;
  int32_t DebuffCount() override;
  Str GetCustomize() override;
  Ptr<IStance> GetCurrentStance() override;
  Seq<Ptr<IStance>> GetStanceList() override;
  Str CurrentStanceName() override;
  bool ChangeStanceByIndex(int32_t index) override;
  bool ChangeStanceByName(std::string_view name) override;
  void SetPosition(Vec2 dest) override;
  void MoveToBeginPosFadeInOut(Ptr<IFieldMap> zone, float inDuration, float outDuration, float waitTime) override;
  Vec3 GetAgentPos() override;
  int32_t GetPolyId() override;
  int32_t Gender() override;
  int32_t ItemInventoryMaxSlots() override;
  bool HasCompanion(std::string_view companionName) override;
  int32_t FellowHandle() override;
  void AddTmpFellowHandle(int32_t handle) override;
  void RemoveAllAndSuicideTmpFellow() override;
  void Resurrection(std::string_view choice) override;
  bool FindDistrictObj(std::string_view districtObjName) override;
  Ptr<IProgressChecker> GetProgressChecker(std::string_view className) override;
  bool IsUnlockedButNotStartQuest(std::string_view className) override;
  void SetPacketPropertyCategory(std::string_view category) override;
  void SetGameMoneyByZone(int32_t gameMoney) override;
  void SetCash(const ServiceCommon::CashSimpleInfo& info) override;
  Seq<std::pair<int32_t, Ptr<IStorageItemInstance>>> StorageDisplaySlots() override;
  int32_t TokenMulLocalRewardValue() override;
  void SendSanctumWarShopItemUsed(int32_t shopId, double timestamp, std::string_view error) override;
  void SetBehavior(std::string_view fileName) override;

 protected:
  void OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) override;
  Ptr<IFieldMap> CurrentMapView() override;
  Ptr<IGameEngine> EngineView() override;
  Ptr<IClient> ClientView() override;

 private:
  // What the map's passes and those who look around read of an object, in one cache line.
  struct alignas(64) Hot {
    Vec2 position;
    double radius = -1;  // below 0: not read yet
    double time = 0, lastChecked = 0;
    int32_t tags = 0;
    int16_t sectorX = -1, sectorY = -1;
    bool removalQueued = false, movesToOtherMap = false, asleep = false, positionChanged = false;
  };
  // The last known values of properties that each frame needs; empty: not read yet.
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
  uint8_t recalculations_ = 0;  // a bit for each that was asked for

  void* places_[static_cast<size_t>(ComponentId::Count)] = {};
  std::vector<FOComponent*> updated_, lateUpdated_, receivers_;
  std::vector<std::unique_ptr<FOComponent>> comps_;
  std::vector<ComponentId> compTypes_;  // beside comps_
  int32_t compPasses_ = 0;              // calls to all components that are under way

  std::shared_ptr<Scripting::IFieldObjectScript> script_;
  // Both may still be at work when they are given up, so they stay as long as the object.
  std::shared_ptr<Scripting::IFieldObjectScript> disposedScript_;
  std::vector<std::unique_ptr<FOComponent>> removedComps_;
  Util::Clock scriptClock_, rangeClock_;
  double scriptDeltaTime_ = 0;
  Subscription propertyChanges_;
  Watched watched_;
  std::vector<std::weak_ptr<FieldObject>> fieldCharsInRange_;  // also those who have left the map since
  std::vector<Str> tags_;
  Ref<IESObject> titleObject_;
  Dict<int32_t, int32_t> contributionList_;
  int32_t lastIssuedDialogHandle_ = 0;
  double lastHPRegenTime_ = 0, regenHpInterval_ = 0, lastSPRegenTime_ = 0, regenSpInterval_ = 0, stayDuration_ = 0;
};

}  // namespace ZoneServerLib
