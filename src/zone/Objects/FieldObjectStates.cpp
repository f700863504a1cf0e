// FieldObject: whether it may act, and calls that go on to its components.
#include <cmath>

#include "behavior/BehaviorTree/IBehavior.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/MATH.h"
#include "rules/PureFormula/LocalRewardsLimitation.h"
#include "rules/ServiceCommon/BarrackUtil.h"
#include "services/WebGameService/Logging.h"
#include "wire/Packet/Message/Shop.h"
#include "zone/Ai/FocBTHost.h"
#include "zone/Combat/AbilityInstance.h"
#include "zone/Combat/FocAbilityInventory.h"
#include "zone/Combat/FocActionAgent.h"
#include "zone/Combat/FocBuffInventory.h"
#include "zone/Combat/FocFieldCharBattle.h"
#include "zone/Combat/FocFieldCharMove.h"
#include "zone/Combat/FocNavigator.h"
#include "zone/Combat/FocSkillCaster.h"
#include "zone/Combat/FocSkillInventory.h"
#include "zone/Combat/FocStanceManager.h"
#include "zone/Combat/SkillInstance.h"
#include "zone/Combat/StanceInstance.h"
#include "zone/Contracts/IPersistencyClient.h"
#include "zone/Engine/Client.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Items/FamilyBuffInstance.h"
#include "zone/Items/FocFamilyBuffInventory.h"
#include "zone/Items/FocFamilyCash.h"
#include "zone/Items/FocFamilyCompanions.h"
#include "zone/Items/FocFamilyFellowInventory.h"
#include "zone/Items/FocFamilyStorage.h"
#include "zone/Items/FocFamilyVidarus.h"
#include "zone/Items/FocFellowAbilityInventory.h"
#include "zone/Items/FocItemInventory.h"
#include "zone/Items/FocLocalRewards.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Objects/FocSynchronize.h"
#include "zone/Quests/FocPlayWikiChecker.h"
#include "zone/Quests/FocQuestMain.h"
#include "zone/Quests/FocQuestSub.h"
#include "zone/Quests/ProgressCheckerCommon.h"

namespace ZoneServerLib {

using GameCommon::CasterState;
using enum GameCommon::ACTIONFSMSTATE;

namespace {

template <class... States>
bool IsAnyOf(GameCommon::ACTIONFSMSTATE state, States... states) {
  // The fold compares the state with each listed value and stops at the first match. An empty list
  // would give false.
  return ((state == states) || ...);
}

// Whether a buff has this effect.
bool HasFlag(const FieldObject& fo, bool (FocBuffInventory::*flag)() const) {
  // An object without a buff component has no buffs, so each flag reads as false for it. The
  // callers then need no null test of their own.
  const auto buffs = fo.Buffs();
  return buffs && ((*buffs).*flag)();
}

}  // namespace

// The current action.

GameCommon::ACTIONFSMSTATE FieldObject::CurrentAction() {
  // An object without an action agent, or whose agent has no state machine, counts as IDLE. It
  // therefore passes the state tests below as if it were standing still.
  auto agent = ActionAgent();
  return agent && agent->ActionFsm() ? agent->ActionFsm()->StateKey() : IDLE;
}

// None also stands for a missing skill caster. IsAbleToCancelSkill counts None among the states
// that a move may interrupt.
GameCommon::CasterState FieldObject::CasterState() {
  auto caster = SkillCaster();
  return caster ? caster->CasterState() : CasterState::None;
}

// MOVE is no action here: an object that walks is neither in an action nor standing, because
// IsStanding accepts IDLE alone.
bool FieldObject::IsInAction() { return !IsAnyOf(CurrentAction(), IDLE, MOVE); }
bool FieldObject::IsStanding() { return CurrentAction() == IDLE; }
bool FieldObject::IsInAttack() { return CurrentAction() == ATTACK; }
bool FieldObject::IsInJump() { return CurrentAction() == JUMP; }
bool FieldObject::IsInKnockback() { return CurrentAction() == KNOCKBACK; }
bool FieldObject::IsInQuickMove() { return CurrentAction() == QUICKMOVE; }
bool FieldObject::IsFreeze() { return CurrentAction() == FREEZE; }
bool FieldObject::IsAttached() { return CurrentAction() == ATTACHED; }
bool FieldObject::IsStun() { return CurrentAction() == STUN; }
bool FieldObject::IsFlinch() { return CurrentAction() == FLINCH; }

// Reads the movement request, not the action state. The two are separate sources, so code that
// needs the MOVE state must ask CurrentAction instead.
bool FieldObject::IsInMove() {
  auto move = Mobility();
  return move && move->CurrentMovementType() != MovementRequestType::None;
}

bool FieldObject::IsInCombat() {
  auto battle = Battle();
  return battle && battle->IsInCombat();
}

// Having a client is not enough: the player of that client must carry the same handle as this
// object.
bool FieldObject::IsPlayer() { return client_ && client_->Player() && client_->Player()->Handle() == Handle(); }

// After an attack animation event the object is held for AttackHoldDuration. With
// LastAnimUsageTime 10.0 and a duration of 0.5, the hold lasts while TimeTotal is below 10.5 and
// is over at exactly 10.5. During Cast there is no hold, and without a current skill there is none
// either.
bool FieldObject::IsCurrentAttackHolding() {
  auto skills = SkillInventory();
  auto caster = SkillCaster();
  return skills && caster && skills->CurrentSkillInstance() && caster->CasterState() != CasterState::Cast &&
         skills->TimeTotal() < caster->LastAnimUsageTime + caster->DelayedAnimEvent.AttackHoldDuration;
}

// Permissions of the current state.

bool FieldObject::IsFreeToAttack() {
  // ATTACK is not in the list, so a new attack may follow the running one as soon as its hold is
  // over. Buffs are not asked here; the two methods below add the test that fits their case.
  return IsAlive() && !IsAnyOf(CurrentAction(), FREEZE, QUICKMOVE, KNOCKBACK, FLINCH, JUMP, ATTACHED, STUN) && !IsCurrentAttackHolding();
}

bool FieldObject::IsAbleToToAttack() { return IsFreeToAttack() && !HasFlag(*this, &FocBuffInventory::UnableToAttack); }

// Shares the state rules with normal attacks but asks for another buff flag. A buff that blocks
// only one of the two leaves the other possible.
bool FieldObject::IsAbleToCastSkill() {
  auto buffs = Buffs();
  return IsFreeToAttack() && !(buffs && buffs->UnusableActiveSkill());
}

// The action state plays no part: a living object may use items while it is stunned or frozen,
// unless a buff forbids it.
bool FieldObject::IsAbleToUseItem() { return IsAlive() && !HasFlag(*this, &FocBuffInventory::UnusableConsumeItem); }

bool FieldObject::IsAbleToCancelSkill() {
  // Outside ATTACK there is no skill to interrupt, so the answer is yes without a look at the
  // inventory.
  if (CurrentAction() != ATTACK) return true;
  auto skills = SkillInventory();
  const auto skill = skills ? skills->CurrentSkillInstance() : nullptr;
  // In ATTACK without a current skill the answer is no, and IsAbleToMove then refuses as well. The
  // skill inventory can also veto before the caster state is considered.
  if (!skill || !skills->MoveCanBeCancelCurrentSkill()) return false;
  // Before a cast and in Shot the skill gives way, in Channelingshot it does not. The remaining
  // states, such as Cast and Channeling, leave the choice to the skill itself through
  // AllowMoveOnCast.
  switch (CasterState()) {
    case CasterState::None:
    case CasterState::Shot:
      return true;
    case CasterState::Channelingshot:
      return false;
    default:
      return skill->AllowMoveOnCast();
  }
}

// Even without a blocking state or buff, a speed of 0 or less forbids movement.
// IsAbleToCancelSkill decides whether a move may break into an attack; for the other states it
// answers true.
bool FieldObject::IsAbleToMove() {
  return IsAlive() && HasTag(EFOTag::FieldChar) && !IsAnyOf(CurrentAction(), FREEZE, QUICKMOVE, KNOCKBACK, FLINCH) &&
         !HasFlag(*this, &FocBuffInventory::UnableToMove) && IsAbleToCancelSkill() && MoveSpeed() > 0;
}

bool FieldObject::IsAbleToJump() {
  auto skills = SkillInventory();
  // CancelCurrentSkillByJump comes last, so it is not called for a dead object or before the
  // cooldown has passed. An object without a skill inventory has nothing to cancel and may jump.
  return IsAlive() && JumpElapsedCooltime() >= JumpCooldown && (!skills || skills->CancelCurrentSkillByJump());
}

// An object that is already ATTACHED is refused, so it cannot be attached a second time before it
// has left that state.
bool FieldObject::IsAbleToAttached() { return IsAlive() && !IsAnyOf(CurrentAction(), FREEZE, ATTACHED) && !IgnoreAttached(); }
bool FieldObject::IsAbleToTargeting() { return IsAlive() && !IgnoreTargeting(); }
bool FieldObject::IsAbleToUseCompanion() { return true; }

bool FieldObject::IsAbleToChangeLookdir(Vec2 dir) {
  const auto action = CurrentAction();
  if (!IsAlive() || !HasTag(EFOTag::FieldChar) || IsAnyOf(action, FREEZE, QUICKMOVE, KNOCKBACK)) return false;
  // Outside an attack the look direction is free. The rest of the method deals with turning during
  // a skill.
  if (action != ATTACK) return true;
  auto skills = SkillInventory();
  const auto skill = skills ? skills->CurrentSkillInstance() : nullptr;
  if (!skill) return false;
  const auto data = skill->ChannelingData();
  auto battle = Battle();
  // The angle limit holds just for a skill of the direction type while the caster is in
  // Channeling. Other skills may turn freely, and without a battle component there is no fixed
  // direction to measure from.
  if (!data || data->ChannelingType != GameCommon::ChannelingData::EChannelingType::direction || CasterState() != CasterState::Channeling ||
      !battle)
    return true;
  // The limit is the full width of the cone, so half of it lies on each side of the fixed attack
  // direction. With the default of 45, an angle of -20 passes and one of 30 fails, because 22.5 is
  // the border. The outer abs lets a negative setting work like a positive one.
  const double limit = std::abs(skill->GetOrDefault("AutoAlignLimitAngle", 45));
  return std::abs(Util::MATH::AngleWithTwoDirection(battle->FixedAttackDirection, dir)) <= limit / 2;
}

// Immunity has two sources, the object's own property and a buff against the debuff group. Either
// one is enough.
bool FieldObject::IsknockBackImmune() {
  auto buffs = Buffs();
  return GetBoolOrDefault("KnockBackImmune") || (buffs && buffs->ImmuneDebuffGroup("KnockBack"));
}

bool FieldObject::IgnoreAttached() { return HasFlag(*this, &FocBuffInventory::IgnoreAttached); }
bool FieldObject::IgnoreFlinch() { return HasFlag(*this, &FocBuffInventory::IgnoreFlinch); }
bool FieldObject::IgnoreAggro() { return HasFlag(*this, &FocBuffInventory::IgnoreAggro); }
bool FieldObject::IgnoreTargeting() { return HasFlag(*this, &FocBuffInventory::IgnoreTargeting); }
bool FieldObject::IgnoreTargetChange() { return HasFlag(*this, &FocBuffInventory::IgnoreTargetChange); }
bool FieldObject::IsDetecting() { return HasFlag(*this, &FocBuffInventory::IsDetecting); }
bool FieldObject::IsWatchingMovie() { return HasFlag(*this, &FocBuffInventory::IsWatchingMovie); }

// Sends the same IDLE trigger as StopAction. Neither method calls the movement component; StopMove
// does that.
void FieldObject::ResetState() { SetStateTrigger(IDLE); }
void FieldObject::StopAction() { SetStateTrigger(IDLE); }
void FieldObject::StopMove() {
  if (auto move = Mobility()) move->StopMove();
}

// Battle events.

void FieldObject::ApplyBuffs(Ptr<FieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody) {
  if (auto buffs = Buffs()) buffs->ApplyBuffs(target, msgId, msgBody);
}

void FieldObject::ApplyAbilities(Ptr<FieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody) {
  // The message id becomes a single bit, which is tested against the event mask of each ability.
  // An ability that listens to several events needs just one matching bit to run.
  const Scripting::BattleEvents event = Bit(Scripting::FindBattleEvent(msgId));
  // Copies of the pointers, because scripts may learn and forget abilities.
  const auto apply = [&](const std::vector<std::shared_ptr<AbilityInstance>>& abilities) {
    // The loop uses an index and reads size() anew on each turn, because Apply may change the
    // list. Iterators could become invalid when the vector grows; an index does not, and abilities
    // added at the end are still reached.
    for (size_t i = 0; i < abilities.size(); ++i)
      if (abilities[i]->IsActivated() && abilities[i]->Events() & event) std::shared_ptr(abilities[i])->Apply(target, msgId, msgBody);
  };
  // The object's own abilities run before those of its fellow. Both lists get the same target and
  // message, so effects of the first pass are already in place for the second.
  if (auto abilities = AbilityInventory()) apply(abilities->Abilities());
  if (auto abilities = FellowAbilityInventory()) apply(abilities->Abilities());
}

Ptr<ItemInstance> FieldObject::EquippedItem(int32_t slot) {
  auto items = Items();
  return items ? items->GetEquipItem(slot) : nullptr;
}
bool FieldObject::CreateItemByHuntAndCollect(std::string_view className, Vec2 dropPos, bool overstack, int32_t stackCount) {
  auto items = Items();
  return items && items->CreateItemByHuntAndCollect(className, dropPos, overstack, stackCount);
}
// Tells whether each required category is worn. With Sword and Shield worn, a demand for Sword
// passes and one for Sword and Bow fails. Contains does not count, so one worn Sword also
// satisfies a list that names Sword twice.
bool FieldObject::Wears(const Seq<Str>& subCategories) {
  auto items = Items();
  // An empty demand is met by everyone. An object without an item inventory also passes, so
  // equipment conditions do not bind it.
  if (subCategories.empty() || !items) return true;
  Seq<Str> worn{empty};
  for (const auto item : items->EnumerateEquippedItems()) worn.Add(item->GetStringOrDefault("SubCategory"));
  return std::all_of(subCategories.begin(), subCategories.end(), [&](const Str& each) { return worn.Contains(each); });
}
int32_t FieldObject::ItemCount(std::string_view name) {
  auto items = Items();
  return items ? items->GetItemStackCount(name) : 0;
}
void FieldObject::ApplyItemEquipments(Ptr<FieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody) {
  if (auto items = Items()) items->Apply(target, msgId, msgBody);
}

void FieldObject::ApplyVidaruEquipment(Ptr<FieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody) {
  if (auto vidarus = VidaruInventory()) vidarus->Apply(target, msgId, msgBody);
}

// Buffs and stances.

bool FieldObject::HasBuff(int32_t classid) {
  // The buff component is optional. The queries here answer false, 0, null or an empty sequence
  // without it, so a caller cannot tell a missing component from one without matching buffs.
  auto buffs = Buffs();
  return buffs && buffs->HasBuff(classid);
}
bool FieldObject::HasBuff(std::string_view classname) {
  auto buffs = Buffs();
  return buffs && buffs->HasBuff(classname);
}
bool FieldObject::HasBuffTag(std::string_view buffTagName) {
  auto buffs = Buffs();
  return buffs && buffs->HasBuffTag(buffTagName);
}
bool FieldObject::HasBuffGroup(std::string_view buffGroup) {
  auto buffs = Buffs();
  return buffs && buffs->HasBuffGroup(buffGroup);
}
bool FieldObject::HasDebuff() { return HasFlag(*this, &FocBuffInventory::HasDebuff); }
Ptr<BuffInstance> FieldObject::FindBuff(std::string_view name) {
  auto buffs = Buffs();
  return buffs ? buffs->FindBuffClassName(name) : nullptr;
}
Seq<Ptr<BuffInstance>> FieldObject::BuffList() {
  auto buffs = Buffs();
  return buffs ? buffs->GetEnumerator() : Seq<Ptr<BuffInstance>>(empty);
}
int32_t FieldObject::BuffLevel(std::string_view name) {
  auto buffs = Buffs();
  return buffs ? buffs->GetBuffLevel(name) : 0;
}
int32_t FieldObject::DebuffCount() {
  auto buffs = Buffs();
  return buffs ? buffs->DebuffCount() : 0;
}

Ptr<StanceInstance> FieldObject::GetCurrentStance() {
  // Stances follow the same pattern as buffs: without a manager there is no current stance, the
  // list and the name are empty, and a change reports false.
  auto stances = StanceManager();
  return stances ? stances->CurrentStance() : nullptr;
}
Seq<Ptr<StanceInstance>> FieldObject::GetStanceList() {
  auto stances = StanceManager();
  return stances ? stances->GetStanceList() : Seq<Ptr<StanceInstance>>(empty);
}
Str FieldObject::CurrentStanceName() {
  auto stances = StanceManager();
  return stances ? stances->CurrentStanceName() : Str();
}
bool FieldObject::ChangeStanceByIndex(int32_t index) {
  auto stances = StanceManager();
  return stances && stances->ChangeStanceByIndex(index);
}
bool FieldObject::ChangeStanceByName(std::string_view name) {
  auto stances = StanceManager();
  return stances && stances->ChangeStanceByName(name);
}

// Place.

void FieldObject::SetPosition(Vec2 dest) {
  // The present look direction goes along, so a change of position does not turn the object.
  // Without a movement component the call has no effect.
  if (auto move = Mobility()) move->WarpToDest(dest, lookDir_);
}

void FieldObject::MoveToBeginPosFadeInOut(Ptr<FieldMap> zone, float inDuration, float outDuration, float waitTime) {
  // The map is passed on by reference, so a null pointer has to be ruled out before the cast.
  // Objects without a client are skipped, since the client carries out the move.
  if (client_ && zone) client_->MoveSafeSectorFadeInOut(static_cast<FieldMap&>(*zone), inDuration, outDuration, waitTime);
}

Vec3 FieldObject::GetAgentPos() {
  auto navigator = Navigator();
  // The zero vector stands for a missing navigator. It looks the same as a real position at the
  // origin, so callers who need the difference must ask for Navigator().
  return navigator ? navigator->AgentPos() : Vec3::zero;
}
int32_t FieldObject::GetPolyId() {
  auto navigator = Navigator();
  return navigator ? navigator->PolyId() : 0;
}

void FieldObject::SetBehavior(std::string_view fileName) {
  auto host = BTHost();
  // A tree that already runs from the same file is left alone. Repeated calls with one name
  // therefore do not set the behavior anew.
  if (host && !(host->BT() && host->BT()->FileName() == fileName)) host->SetBehavior(fileName);
}

// The look that clients see.

Str FieldObject::GetCustomize() {
  auto sync = Synchronize();
  return sync ? sync->Customize() : Str();
}
int32_t FieldObject::Gender() {
  auto sync = Synchronize();
  return sync ? sync->Gender() : 0;
}
void FieldObject::SetPacketPropertyCategory(std::string_view category) {
  if (auto sync = Synchronize()) sync->SetPacketPropertyCategory(category);
}

// A player's possessions.

int32_t FieldObject::ItemInventoryMaxSlots() {
  auto buffs = FamilyBuffInventory();
  // The slot count depends on the object and on its family token. A null token is passed when
  // there is no family buff inventory.
  return ServiceCommon::Util::InventoryUtil::GetMaxInventorySlot(*this, buffs ? buffs->Token() : nullptr);
}

bool FieldObject::HasCompanion(std::string_view companionName) {
  auto companions = FamilyCompanions();
  return companions && companions->Find(companionName);
}

Seq<std::pair<int32_t, Ptr<StorageItemInstance>>> FieldObject::StorageDisplaySlots() {
  auto storage = FamilyStorage();
  return storage ? storage->GetDisplaySlots() : Seq<std::pair<int32_t, Ptr<StorageItemInstance>>>(empty);
}

int32_t FieldObject::TokenMulLocalRewardValue() {
  auto buffs = FamilyBuffInventory();
  // The neutral factor is 1, not 0: the value goes into the earnings limit in SetGameMoneyByZone
  // as a multiplier.
  return buffs ? buffs->TokenMulLocalRewardValue() : 1;
}

void FieldObject::SetCash(const ServiceCommon::CashSimpleInfo& info) {
  if (auto cash = FamilyCash()) cash->SetCash(info);
}

// The argument is the wanted total, not an increase. With 1000 in hand and 1500 wanted, the
// difference is 500; if the limit lets 200 through, the new total is 1200 and AddGameMoneyByZone
// gets 200.
void FieldObject::SetGameMoneyByZone(int32_t gameMoney) {
  const int32_t current = GameMoney();
  // Inside the client the earnings of a period are limited.
  if (const auto limits = engine_.IsLocal() ? IES::IESTableManager::GetTable("LocalRewards") : nullptr) {
    auto rewards = LocalRewards();
    const int32_t added = PureFormula::LocalRewardsLimitation::ClampAddGameMoney(
        *limits, gameMoney - current, rewards ? rewards->GameMoney() : 0, Level(), TokenMulLocalRewardValue());
    // The allowed amount, not the wanted one, is added to the period's earnings. The next call
    // passes that sum to the clamp again.
    if (rewards) rewards->AddGameMoney(added);
    gameMoney = current + added;
  }
  auto cash = FamilyCash();
  if (!cash) return;
  // The message carries the new total, while the booking below takes the difference to the old
  // one. Mixing up the two would book the whole balance as income.
  cash->SendgameMoneyMessageToFocComponent(gameMoney, true, false);
  cash->AddGameMoneyByZone(gameMoney - current);
}

void FieldObject::Resurrection(std::string_view choice) {
  // The request goes out through the persistency client, so without a client or its service there
  // is nothing to do. The method itself only sends a log entry and does not change the object's
  // state.
  const auto service = client_ ? client_->PersistencyClient() : nullptr;
  if (!service) return;
  auto items = Items();
  service->Send(Web::PlayerResurrectionLogging{choice, static_cast<float>(hot_.position.X), static_cast<float>(hot_.position.Y),
                                               items ? items->GetItemStackCount("Soul_Crystal") : 0});
}

void FieldObject::SendSanctumWarShopItemUsed(int32_t shopId, double timestamp, std::string_view error) {
  using enum Packet::Message::PKS_ZC_SANCTUM_WAR_SHOP_BUY::RESULT;
  // Maps the error texts of the caller to the result codes of the packet. A new error text needs a
  // line here to reach the client as its own code.
  static constexpr std::pair<std::string_view, Packet::Message::PKS_ZC_SANCTUM_WAR_SHOP_BUY::RESULT> results[] = {
      {"invalid_classId", INVALID_CLASSID},
      {"invalid_faction", INVALID_FACTION},
      {"invalid_cooldownType", INVALID_COOLDOWN_TYPE},
      {"failed_availableTime", FAILED_AVAILABLETIME},
      {"failed_hasBuffGroup", FAILED_BUFFGROUP},
      {"failed_remainCooldown", FAILED_COOLDOWN},
      {"failed_resourcePoint", FAILED_RESOURCE}};
  if (!client_) return;
  Packet::Message::PKS_ZC_SANCTUM_WAR_SHOP_BUY answer;
  answer.shopClassId = shopId;
  answer.timestamp = timestamp;
  // A text that is not in the table leaves the result at the value with which the packet was
  // created.
  for (const auto& [text, result] : results)
    if (text == error) answer.result = result;
  client_->SendPacket(answer);
}

// Fellows.

int32_t FieldObject::FellowHandle() {
  // 0 means no fellow. For objects that are not a PC this is normal and stays silent, but a PC is
  // expected to have the inventory, so its absence is logged.
  if (!HasTag(EFOTag::PC)) return 0;
  if (auto fellows = FellowInventory()) return fellows->EquipFellowHandle();
  Logger::Log::Error("FieldObject", "{0} - FieldObject is PC but has no FocFellowOwner", ToString());
  return 0;
}

void FieldObject::AddTmpFellowHandle(int32_t handle) {
  auto fellows = HasTag(EFOTag::PC) ? FellowInventory() : nullptr;
  if (fellows) fellows->AddTempFellow(handle);
}

void FieldObject::RemoveAllAndSuicideTmpFellow() {
  auto fellows = HasTag(EFOTag::PC) ? FellowInventory() : nullptr;
  // Without a map the handles cannot be resolved, so the list stays as it is.
  if (!fellows || !map_) return;
  // The loop runs over a copy of the handles, because removing a fellow from the map may change
  // the list itself. Handles that the map no longer knows are skipped, and ClearTempFellow drops
  // them afterwards with the others.
  for (const int32_t handle : std::vector(fellows->TmpFellowHandles()))
    if (const auto fellow = map_->GetFieldObject(handle)) map_->RemoveFieldObject(*fellow, true);
  fellows->ClearTempFellow();
}

// Quests and discoveries.

bool FieldObject::FindDistrictObj(std::string_view districtObjName) {
  auto wiki = PlayWiki();
  return wiki && wiki->FindDistrictObj(districtObjName);
}

Ptr<ProgressCheckerCommon> FieldObject::GetProgressChecker(std::string_view className) {
  auto main = QuestMain();
  // Main quests are asked first. A sub quest's checker is returned only if the main quests have
  // none under this name.
  if (const auto checker = main ? main->GetProgressChecker(className) : nullptr) return checker;
  auto sub = QuestSub();
  return sub ? sub->GetProgressChecker(className) : nullptr;
}

bool FieldObject::IsUnlockedButNotStartQuest(std::string_view className) {
  auto quests = QuestSub();
  // The quest component works with class ids, so the name is translated through the table first. A
  // non-null row also proves that quests is not null, which the next line relies on. Unknown names
  // give false.
  const auto row = quests ? IES::IESTableManager::GetClass("Quest", className) : nullptr;
  return row && quests->IsUnlockedButNotStartQuest(row->ClassId());
}

}  // namespace ZoneServerLib
