/*
 * Runs one buff on its owner, from its creation out of a table row to its removal. Init ties it to
 * the owner and AddedBuff follows; then Update drives the script until it returns false, and
 * Remove unties it. While it is attached owner_ is set, and most methods use that as their test,
 * because script calls may remove the buff midway. Its level, times and stacks are properties of
 * its IES object, so scripts and override properties can change them. IdleUntil tells how long
 * Update may be left out, and a changed property wakes the owner's inventory early.
 */
#include "zone/Combat/BuffInstance.h"

#include <algorithm>
#include <cmath>

#include "data/IES/GUID.h"
#include "data/IES/IESObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "rules/ServiceCommon/PropNames.h"
#include "wire/Packet/Message/DataObject.h"
#include "zone/Combat/FocBuffInventory.h"
#include "zone/Combat/SkillData.h"
#include "zone/Contracts/IScriptProvider.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Scripting/IBuffScript.h"
#include "zone/Contracts/Scripting/ScriptClass.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Maps/Sector.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Objects/LookupModule.h"
#include "zone/Scripting/ScriptProxy.h"

namespace ZoneServerLib {

using GameCommon::ACTIONFSMSTATE;
using namespace ServiceCommon::IESNames;

namespace {

const Sym kCreatedTime{"CreatedTime"}, kActiveCount{"ActiveCount"}, kInfinite{"Infinite"}, kTargetState{"TargetState"};

// Pairs each column with the flag it fills, so the constructor reads them all in one loop. A new
// flag of this kind needs only a line here.
const struct {
  Sym column;
  bool BuffInstance::Flags::*flag;
} kFlags[] = {
    {Sym("UnableToAttack"), &BuffInstance::Flags::unableToAttack},
    {Sym("UnusableActiveSkill"), &BuffInstance::Flags::unusableActiveSkill},
    {Sym("UnableToMove"), &BuffInstance::Flags::unableToMove},
    {Sym("UnusableConsumeItem"), &BuffInstance::Flags::unusableConsumeItem},
    {Sym("IgnoreAttached"), &BuffInstance::Flags::ignoreAttached},
    {Sym("IgnoreFlinch"), &BuffInstance::Flags::ignoreFlinch},
    {Sym("IgnoreTargeting"), &BuffInstance::Flags::ignoreTargeting},
    {Sym("IgnoreTargetChange"), &BuffInstance::Flags::ignoreTargetChange},
    {Sym("IgnoreAggro"), &BuffInstance::Flags::ignoreAggro},
    {Sym("IsWatchingMovie"), &BuffInstance::Flags::isWatchingMovie},
    {Sym("IsAttach"), &BuffInstance::Flags::isAttach},
    {Sym("Detectable"), &BuffInstance::Flags::isDetectable},
    {Sym("RemainOnDeath"), &BuffInstance::Flags::remainOnDeath},
    {Sym("IsDebuff"), &BuffInstance::Flags::isDebuff},
};

void RecalcOwner(FieldObject& owner) {
  // The stats and the base values of skills can both depend on buffs, so the two are always queued
  // together.
  static const Seq<Str> all{ScriptMsg::recalcStat, ScriptMsg::recalcSkillBase};
  owner.RecalcByQueue(all);
}

// 0 without updates, or if the script has nothing to do in them.
double UpdateInterval(GameEngine& engine, const IESClass& row) {
  const Str name = row.GetStringOrDefault("Script");
  const auto script = name.empty() ? nullptr : engine.ScriptProvider()->GetScriptFunc(Scripting::IBuffScript::Category, name);
  return script && script->HasOnUpdate && row.GetBoolOrDefault("Update") ? row.GetOrDefault("UpdateInterval") : 0;
}

}  // namespace

BuffInstance::BuffInstance(GameEngine& engine, IESClass& row, int32_t level)
    : updateInterval_(UpdateInterval(engine, row)), engine_(engine), packetSync_(engine.LookupModule(), LookUpKey::Buff) {
  // The object comes first, since the level and the creation time are stored in it as properties.
  IES(Ref<IESObject>::New(&row));
  Handle(IES::GUIDGroup::CreateHandleTemporary());
  Level(level);
  CreatedTime(engine.Timestamp());

  for (const auto& [column, flag] : kFlags) flags_.*flag = row.GetBoolOrDefault(column);
  // The exceptions matter only while skills are barred, so otherwise the list stays empty.
  if (flags_.unusableActiveSkill) ignoreUnusableActiveSkill_ = GetStringArray(row, "IgnoreUnusableActiveSkill");
  immuneDeBuffGroup_ = row.GetStringOrDefault("ImmuneDebuffGroup");
  buffTags_ = GetStringArray(row, "BuffTag");
  buffGroup_ = row.GetStringOrDefault("BuffGroup");
  hidingType_ = row.GetStringOrDefault("HidingType");
  visibility_ = row.GetStringOrDefault("Visibility");
  detectingRange_ = row.GetOrDefault("DetectionRange");
  // Without the column the field keeps its initial value.
  if (row.ContainsKey(kTargetState)) targetState_ = row.GetEnum<ACTIONFSMSTATE>(kTargetState);

  script_ = Scripting::NewScript<Scripting::IBuffScript>(engine, row.GetStringOrDefault("Script"));
  // A buff without a script is valid, which is why each later use of script_ is guarded.
  if (!script_) return;
  // The script gets its buff before it is asked for its events.
  script_->Self(this);
  events_ = script_->Events();
}

BuffInstance::~BuffInstance() = default;

// The order matters: the owner is set and the override properties are written before the life time
// is read and the script starts, since both steps rely on them.
void BuffInstance::Init(FieldObject& owner, const Dict<Str, IESProperty>& overrideProps, bool save) {
  owner_ = &owner;
  owner.IES()->AddChild(IES());
  for (const auto& [name, value] : overrideProps) Set(name, value);
  // A buff that prevents targeting tells the objects of the sector at once, so that they can react
  // to the owner.
  if (const auto sector = flags_.ignoreTargeting ? owner.Sector() : nullptr)
    for (const auto fo : sector->GetObjects()) fo->OnReceiveBattleMsg(&owner, FieldBattleMsg::IgnoreTargeting, nullptr);
  // Read before and after the script's start, because the script may set or clear the life time. A
  // buff that was timed at either moment counts as timed: with 10 in the row and 0 from the
  // script, it ends as soon as any time has passed.
  isTimed_ = LifeTime() != 0;
  if (script_) script_->OnInitialize(Level());
  isTimed_ |= LifeTime() != 0;
  // A buff with neither a life time nor a target state has nothing to end it and so becomes
  // infinite. The |= keeps a value that OnLoaded has set.
  isInfinite_ |= !isTimed_ && targetState_ == ACTIONFSMSTATE::NONE;
  save_ = save;
  Set(kActiveCount, 0);
  Set(kInfinite, isInfinite_ ? 1 : 0);
  // Monsters that were spawned together search at different times.
  const double part = script_ && script_->SearchesAround() ? (Handle() % 16 + 1) / 16.0 : 1;
  // Handle 35 gives (3 + 1) / 16 = 0.25, so with an interval of 2 seconds the first update is due
  // after half a second. Later ones come at the full interval.
  nextUpdate_ = engine_.Timestamp() + updateInterval_ * part;
  packetSync_.PostInit(*IES());
  // Subscribed last, so that the properties written above don't wake the inventory.
  changes_ = IES()->PropertyValueChanged().Subscribe([this](Sym, const IESProperty&, const IESProperty&) {
    if (owner_) owner_->Buffs()->Wake();
  });
}

void BuffInstance::OnLoaded(FieldObject& owner, double duration, bool isInfinite, bool isNotSaved) {
  // Set before Init, which only ever adds to this flag and also writes it to the properties.
  isInfinite_ = isInfinite;
  // The duration is the time that was left. With a life time of 30 and 12 left, the elapsed time
  // becomes 18 and the creation time lies 18 seconds back. Init has to come first, as the setter
  // needs an owner.
  Init(owner, {}, !isNotSaved);
  // As before the save, the script may have made the life time longer than the row's.
  ElapsedTime(LifeTime() - duration);
}

void BuffInstance::AddedBuff() {
  if (script_) script_->OnAdded();
  // Follows the script, whose OnAdded may change what is calculated or even remove the buff.
  if (owner_) RecalcOwner(*owner_);
}

// False means that the buff is over; it isn't removed here.
bool BuffInstance::Update() {
  if (!owner_) return false;
  const double now = engine_.Timestamp();
  if (script_ && updateInterval_ > 0 && now > nextUpdate_) {
    // Counted from now and not from the planned time, so a late update isn't made up for by
    // several quick ones.
    nextUpdate_ = now + updateInterval_;
    if (!script_->OnUpdate(ElapsedTime())) return false;
  }
  // The script may have removed the buff.
  if (!owner_) return false;
  // Infinite buffs skip the tests for life time and death, so only the script can end them from
  // here.
  if (isInfinite_) return true;
  const double lifeTime = LifeTime();
  // A script may give the buff a life time later on. Once timed it stays timed, so setting the
  // life time to 0 ends it.
  isTimed_ |= lifeTime != 0;
  if (isTimed_ && ElapsedTime() > lifeTime) return false;
  if (!flags_.remainOnDeath && !owner_->IsAlive()) return false;
  // The state is triggered again at each update, which is why IdleUntil grants such a buff no
  // rest.
  if (targetState_ != ACTIONFSMSTATE::NONE) owner_->SetStateTrigger(targetState_);
  return true;
}

double BuffInstance::IdleUntil() const {
  // 0 lies in the past, so these buffs are updated every time.
  if (IsDetecting() || (!isInfinite_ && targetState_ != ACTIONFSMSTATE::NONE)) return 0;
  const double update = script_ && updateInterval_ > 0 ? nextUpdate_ : INFINITY;
  // The earlier of the two times counts: created at 100 with a life time of 10 and the next update
  // at 104, the buff can rest until 104. An infinite one without updates can rest for good.
  return isInfinite_ ? update : std::min(update, CreatedTime() + GetOrDefault(PropNames::LifeTime));
}

void BuffInstance::Remove() {
  // A second call does nothing, so a script may remove the buff while it is already being removed.
  if (!owner_) return;
  // Ended first, so that changes during the removal no longer wake the inventory.
  changes_.End();
  owner_->IES()->RemoveChild(IES());
  // The script still has the owner here and can undo its work on it. The owner is tested again
  // afterwards, as the script may have caused a nested removal.
  if (script_) script_->OnRemove();
  if (owner_) RecalcOwner(*owner_);
  owner_ = nullptr;
  packetSync_.Dispose();
}

bool BuffInstance::CheckIgnoreUnusableActiveSkill(std::string_view name) const { return ignoreUnusableActiveSkill_.Contains(name); }

void BuffInstance::Apply(Ptr<FieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody) {
  // Events that arrive after the removal are dropped.
  if (owner_ && script_) script_->OnApply(target, msgId, msgBody);
}

Ptr<FieldObject> BuffInstance::Owner() { return owner_; }

// Properties.

int32_t BuffInstance::Level() { return GetInt(PropNames::Level); }
void BuffInstance::Level(int32_t value) { Set(PropNames::Level, value); }
void BuffInstance::LevelUp(int32_t level) {
  // Set before the call, so the script already sees the new level.
  Level(level);
  if (script_) script_->OnLevelUp();
}

bool BuffInstance::IsInfinite() { return isInfinite_; }
void BuffInstance::IsInfinite(bool value) {
  isInfinite_ = value;
  // IdleUntil depends on this flag, so the inventory must work out its waiting time again.
  if (owner_) owner_->Buffs()->Wake();
}
double BuffInstance::CreatedTime() const { return Get(kCreatedTime); }
void BuffInstance::CreatedTime(double value) { Set(kCreatedTime, value); }
double BuffInstance::LifeTime() { return GetOrDefault(PropNames::LifeTime); }
void BuffInstance::LifeTime(double value) { Set(PropNames::LifeTime, value); }
// Not stored but derived from the creation time; setting it moves that time instead. Without an
// owner it is 0.
double BuffInstance::ElapsedTime() { return owner_ ? engine_.Timestamp() - CreatedTime() : 0; }
void BuffInstance::ElapsedTime(double value) { CreatedTime(owner_ ? engine_.Timestamp() - value : 0); }
// Below 0 once the buff is overdue, and also for one without a life time.
double BuffInstance::DurationTime() { return LifeTime() - ElapsedTime(); }
void BuffInstance::ResetTime() {
  CreatedTime(0);
  nextUpdate_ = engine_.Timestamp() + updateInterval_;
}

int32_t BuffInstance::StackCount() { return GetIntOrDefault(PropNames::StackCount); }
void BuffInstance::StackCount(int32_t value) { Set(PropNames::StackCount, value); }
int32_t BuffInstance::MaxStackCount() { return GetIntOrDefault(PropNames::MaxStackCount); }
// Stacking is left to the script, so a buff without one answers 0.
int32_t BuffInstance::IsAbleToAddStack(Ptr<MessageBase> msgBody) { return script_ ? script_->IsAbleToAddStack(msgBody) : 0; }

// Packets.

Ref<PKS_ZC_IESOBJECT> BuffInstance::GetAddPacket() { return packetSync_.GetAddPacket(*IES(), Handle(), true); }
Ref<PKS_ZC_IESOBJECT> BuffInstance::GetUpdatePacket() { return packetSync_.GetUpdatePacket(*IES(), Handle()); }

namespace BuffFactory {

// Null for an unknown name. The new buff belongs to the caller and has no owner until Init or
// OnLoaded is called.
std::unique_ptr<BuffInstance> CreateInstance(GameEngine& engine, std::string_view buffName, int32_t buffLevel) {
  const auto row = IES::IESTableManager::GetClass("Buff", buffName);
  return row ? std::make_unique<BuffInstance>(engine, *row, buffLevel) : nullptr;
}

}  // namespace BuffFactory

}  // namespace ZoneServerLib
