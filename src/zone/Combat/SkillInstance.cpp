/*
 * Runs a character's skill: its properties, cooldown, use count, skill objects and animations.
 * Values that can change live in its IES object, the fixed ones in row_. A script, if there is
 * one, is asked or told at the stages of a use. OnStart and OnEnd set the use count to 0,
 * UseSkillMessage raises it and CheckUseSkill compares it with the channelling loops. GetUse gives
 * out a copy whose columns are kept until a listed property changes. The factories at the end turn
 * a failed construction into null.
 */
#include "zone/Combat/SkillInstance.h"

#include <algorithm>

#include "base/Errors.h"
#include "data/IES/GUID.h"
#include "data/IES/IESObject.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "rules/GameCommon/AnimEvents.h"
#include "rules/ServiceCommon/PropNames.h"
#include "rules/ServiceCommon/TableNames.h"
#include "zone/Combat/FocFieldSkill.h"
#include "zone/Combat/JobInstance.h"
#include "zone/Combat/SkillColumns.h"
#include "zone/Contracts/Messages/BattleMessages.h"
#include "zone/Contracts/Scripting/ISkillScript.h"
#include "zone/Contracts/SkillUseInfo.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Scripting/ScriptProxy.h"

namespace ZoneServerLib {

using namespace GameCommon;
using namespace ServiceCommon::IESNames;
using GameCommon::CasterState;

namespace {

const Sym kCooldown{"Cooldown"}, kCooldownTime{"CooldownTime"}, kSkillUseCount{"SkillUseCount"}, kPriority{"Priority"},
    kBoostSkillSpeed{"BoostSkillSpeed"}, kBaseAttackSpeed{"BaseAttackSpeed"}, kSkillTargetRelation{"SkillTargetRelation"},
    kIsToggle{"IsToggle"}, kIsTownUsable{"IsTownUsable"};

// These keys serve both the accessors and the test for changed columns in the constructor, so the
// two can't drift apart.
#define SKILL_PROPERTY(Type, Name) const Sym k##Name{#Name};
#include "zone/Contracts/SkillNumbers.def"

}  // namespace

// row_ gets a null Info, so its columns may be read but not its bonuses; those come from the live
// object.
SkillInstance::SkillInstance(GameEngine& engine, IESClass& row, int32_t cooldown)
    : row_(row, nullptr),
      name_(row.GetString(PropNames::Name)),
      usableStance_(row.ContainsKey("UsableStance") ? GetStringArray(row, "UsableStance") : nullptr),
      autoUseTargetRange_(GetDoubleRange(row, "AutoUseTargetRange")),
      packetSync_(engine.LookupModule(), LookUpKey::Skill(row_.ActiveType())) {
  if (row.ContainsKey("CooldownActivateType")) cooldownActivateType_ = row.GetEnum<ECooldownActivateType>("CooldownActivateType", true);
  // The order has to match the values of EAnimEventType, as the position becomes the event's type
  // here and Find turns the type back into a position.
  constexpr const char* animNames[] = {"AnimNameAtShot", "AnimNameAtChanneling", "AnimNameAtCast", "AnimNameAtLoop"};
  for (size_t i = 0; i < animations_.size(); ++i) {
    animations_[i].names = GetStringArray(row, animNames[i]);
    animations_[i].event.AnimEventType = static_cast<EAnimEventType>(i);
  }

  IES(Ref<IESObject>::New(&row));
  propertyChanges_ = IES()->PropertyValueChanged().Subscribe([this](Sym name, const IESProperty&, const IESProperty&) {
    bool isColumn = name == kSkillTargetRelation;
#define SKILL_PROPERTY(Type, Name) isColumn |= name == k##Name;
#include "zone/Contracts/SkillNumbers.def"
    // Copies that were given out hold their own reference to the old columns and stay as they
    // were. The next GetUse builds new ones.
    if (isColumn) columns_ = nullptr;
  });
  const Str script = row.GetString("Script");
  Handle(IES::GUIDGroup::CreateHandleTemporary());
  if (cooldown >= 1) RemainCoolTime(cooldown);
  ResetSkillUseCount();
  // Comes last, so that the script is given a skill whose handle, cooldown and use count are set.
  // It may be null: such a skill passes the script's checks and the notifications do nothing.
  script_ = Scripting::NewScript<Scripting::ISkillScript>(engine, script);
  if (script_) script_->Self(this);
}

SkillInstance::~SkillInstance() {
  // The skill leaves its owner's live object, so that the owner's formulas no longer sum it.
  if (const auto owner = IES()->GetParent()) owner->RemoveChild(IES());
  // Returns the handle that the constructor took.
  IES::GUIDGroup::RemoveHandleTemporary(Handle());
}

SkillData SkillInstance::GetUse() {
  // Reading these calculated properties tells clients of a change.
  GroundShapeMax();
  RegenSPPerHit();
  RegenSPUseSkill();
  // Comes after the reads above: if one of them changes a listed column, the old columns are
  // already dropped here. Uses without a change in between share the same columns, while the
  // property info is made anew each time.
  if (!columns_) columns_ = Ref<SkillData::Columns>::New(*this);
  return SkillData(columns_, Ref<SkillPropertyInfo>::New(*this));
}

void SkillInstance::OnInitialize() {
  // The script goes first, so what it sets is there when packetSync_ gets the object.
  if (script_) script_->OnInitialize();
  packetSync_.PostInit(*IES());
}
void SkillInstance::OnRecalcCp() {
  if (script_) script_->OnRecalcCp();
}

// The columns of the skill's row.

#define SKILL_ROW(Type, Name) \
  Type SkillInstance::Name() { return row_.Name(); }
// Unlike the row's accessors, these read the live object, so a value that was set during play
// counts.
#define SKILL_PROPERTY(Type, Name) \
  Type SkillInstance::Name() { return ReadColumn<Type>(*this, k##Name); }
#define SKILL_BONUS(Type, Name)                       \
  SkillValue<Type> SkillInstance::Name() {            \
    static const Sym name{#Name};                     \
    return ReadColumn<SkillValue<Type>>(*this, name); \
  }
// Expands to nothing, so an entry of this kind needs an accessor written by hand.
#define SKILL_CALCULATED(Type, Name)
#include "zone/Contracts/SkillNumbers.def"

bool SkillInstance::IsToggle() { return GetBoolOrDefault(kIsToggle); }
bool SkillInstance::IsTownUsable() { return GetBoolOrDefault(kIsTownUsable); }
Str SkillInstance::ActiveCondition() { return row_.ActiveCondition(); }
CasterState SkillInstance::ActiveType() { return row_.ActiveType(); }
Ptr<GameCommon::MovementData> SkillInstance::MovementData() { return row_.MovementData(); }
Ptr<GameCommon::ChargeData> SkillInstance::ChargeData() { return row_.ChargeData(); }
Ptr<GameCommon::ChannelingData> SkillInstance::ChannelingData() { return row_.ChannelingData(); }
Str SkillInstance::SkillClassName() { return ClassName(); }
Str SkillInstance::SkillTargetRelation() { return GetString(kSkillTargetRelation); }
double SkillInstance::MaxTargetRange() { return Get(PropNames::MaxTargetRange); }
Util::Range<double> SkillInstance::AutoUseTargetRange() { return autoUseTargetRange_; }
double SkillInstance::MulAttackPower() { return GetOrDefault("SkillMulAttackPower"); }
double SkillInstance::MulHealPower() { return GetOrDefault("SkillMulHealPower"); }
double SkillInstance::MulHateValue() { return GetOrDefault("SkillMulHateValue"); }
double SkillInstance::HealPower() { return GetIntOrDefault(PropNames::HealPower); }
int32_t SkillInstance::Priority() { return ContainsKey(kPriority) ? GetInt(kPriority) : GetIntOrDefault("Layer"); }
// A key of 2 looks up SkillTransition2. An empty text means that no skill follows.
Str SkillInstance::NextSkillClassName(int32_t transitionKey) {
  const Str key = Format("SkillTransition{0}", transitionKey);
  return ContainsKey(key) ? GetString(key) : Str();
}

// A higher speed shortens the interval: 300 at a speed of 1.5 gives 200. A speed of 0 leaves it as
// it is, which also avoids the division.
double SkillInstance::LoopInterval() {
  const double interval = GetOrDefault("LoopInterval"), speed = BoostSkillSpeed();
  return speed == 0 ? interval : interval / speed;
}

// The user's attack speed counts if the skill allows it and the player's job or the fellow has a
// base speed above 0; otherwise the property stands alone. With a base of 500, an attack speed of
// 3 is divided by 1000 / 500 = 2, so the skill's speed is multiplied by 1.5. A normal attack is
// multiplied by the whole 3.
double SkillInstance::BoostSkillSpeed() {
  const double speed = GetOrDefault(kBoostSkillSpeed);
  if (!EffectOnAttackSpeed() || !user_) return speed;
  double base = 0;
  if (user_->HasTag(EFOTag::PC)) {
    if (const auto job = user_->CurrentJob()) base = job->GetOrDefault(kBaseAttackSpeed);
  } else if (user_->HasTag(EFOTag::Fellow)) {
    base = user_->GetOrDefault(kBaseAttackSpeed);
  }
  if (base <= 0) return speed;
  const double attackSpeed = user_->GetOrDefault(PropNames::AttackSpeed);
  return speed * (SkillType() == ESkillType::NormalAttack ? attackSpeed : attackSpeed / (1000 / base));
}

// Cooldown.

double SkillInstance::CooldownTime() const { return GetOrDefault(kCooldownTime); }
double SkillInstance::RemainCoolTime() const { return GetOrDefault(kCooldown); }
void SkillInstance::RemainCoolTime(double value) { Set(kCooldown, value); }
// Marks a use and clears the remaining time, while the overload with a cooldown sets it. Both pass
// the stamp on to the cooldown groups if there are some.
void SkillInstance::SetCooldownStamp(double curTime) {
  lastUsageTime_ = curTime;
  RemainCoolTime(0);
  if (CooldownGroupMgr) CooldownGroupMgr->SetCooldownStamp(this, curTime);
}
void SkillInstance::SetCooldownStamp(double curTime, double cooldown) {
  // A reduction that goes below 0 counts as no cooldown.
  cooldown = std::max(cooldown, 0.0);
  lastUsageTime_ = curTime;
  if (CooldownGroupMgr) CooldownGroupMgr->SetCooldownStamp(this, curTime, cooldown);
  RemainCoolTime(cooldown);
}
// The answer comes from the cooldown groups and not from the Cooldown property, so it is 0 without
// a manager even if RemainCoolTime isn't.
double SkillInstance::GetRestCooldown(double curTime) { return CooldownGroupMgr ? CooldownGroupMgr->GetRestCooldown(*this, curTime) : 0; }

// A use.

bool SkillInstance::CheckUseSkill() {
  if (script_ && !script_->CheckUseSkill()) return false;
  // Using an active toggle again switches it off: its objects go, and the refusal keeps a new use
  // from starting.
  if (IsToggle() && !GetReferencedFieldSkillList().empty()) {
    RemoveAllReferencedFieldSkill();
    return false;
  }
  if (ActiveType() != CasterState::Channeling) return true;
  const int32_t loops = ChannelingLoopCount();
  // 0 loops means no limit. With 3 loops, the counts 0, 1 and 2 pass and 3 is refused.
  return loops == 0 || SkillUseCount() < loops;
}
void SkillInstance::OnStart(double curTime) {
  lastUsageTime_ = curTime;
  ResetSkillUseCount();
  if (script_) script_->OnStart();
}
void SkillInstance::OnCastingComplete() {
  if (script_) script_->OnCastingComplete();
}
bool SkillInstance::OnUpdate(double dt, CasterState casterState) { return !script_ || script_->OnUpdate(casterState); }
void SkillInstance::UseSkillMessage(Ptr<MessageBase> message) {
  if (script_) script_->UseSkillMsg(As<SkillUseMessage>(message));
  // Counted after the script's call, so during the first message the script still reads 0.
  Set(kSkillUseCount, SkillUseCount() + 1);
}
void SkillInstance::OnEnd() {
  // The script can still read the number of uses here, before it is reset.
  if (script_) script_->OnEnd();
  ResetSkillUseCount();
}
int32_t SkillInstance::SkillUseCount() { return GetIntOrDefault(kSkillUseCount); }
void SkillInstance::ResetSkillUseCount() { Set(kSkillUseCount, 0); }

// Its skill objects.

Ref<CreateSkillObjects> SkillInstance::CreateCustomSkillObjects() { return script_ ? script_->CreateCustomSkillObjects() : nullptr; }
// Toggles and the two held kinds of channelling keep track of their objects, since these have to
// be found again to be removed.
bool SkillInstance::IsReferenceToFieldSkill() {
  using Type = ChannelingData::EChannelingActiveType;
  const auto channeling = ChannelingData();
  return IsToggle() ||
         (channeling && (channeling->ChannelingActiveType == Type::hold || channeling->ChannelingActiveType == Type::holdnopressed));
}
// Held weakly, so the skill doesn't keep an object alive that has left. For other skills the call
// does nothing.
void SkillInstance::AddReferencedFieldSkill(Ptr<FocFieldSkill> fieldSkill) {
  if (auto* object = fieldSkill ? dynamic_cast<FieldObject*>(fieldSkill->Self().get()) : nullptr; object && IsReferenceToFieldSkill())
    referencedFieldSkills_.push_back(object->weak_from_this());
}
Seq<Ptr<FocFieldSkill>> SkillInstance::GetReferencedFieldSkillList() {
  Seq<Ptr<FocFieldSkill>> list{empty};
  for (const auto& each : referencedFieldSkills_)
    if (const auto object = each.lock())
      if (const auto fieldSkill = object->FieldSkill()) list.Add(fieldSkill);
  return list;
}
void SkillInstance::RemoveAllReferencedFieldSkill() {
  const auto removed = GetReferencedFieldSkillList();
  // Emptied before the objects are removed: if a removal leads back to this skill, it finds no
  // entries and can't disturb the loop.
  referencedFieldSkills_.clear();
  for (const auto fieldSkill : removed) fieldSkill->Remove();
}
// Also drops the entries of objects that no longer exist. The shared pointer keeps the found
// object alive until its removal, which waits until the pass over the list is done.
void SkillInstance::RemoveReferencedFieldSkill(int32_t handle) {
  std::shared_ptr<FieldObject> removed;
  std::erase_if(referencedFieldSkills_, [&](const std::weak_ptr<FieldObject>& each) {
    const auto object = each.lock();
    if (object && object->Handle() == handle) removed = object;
    return !object || object == removed;
  });
  if (const auto fieldSkill = removed ? removed->FieldSkill() : nullptr) fieldSkill->Remove();
}

// Its animations.

const SkillInstance::Animation* SkillInstance::Find(EAnimEventType key) const {
  const auto place = static_cast<size_t>(key);
  return place < animations_.size() ? &animations_[place] : nullptr;
}
Str SkillInstance::GetAnimEventName(EAnimEventType key, int32_t index) {
  // Remembered even if there is no name for this index and the result is empty.
  casterStateAnimIndex_ = index;
  const auto* animation = Find(key);
  return animation && index >= 0 && index < AnimCount(key) ? animation->names[static_cast<size_t>(index)] : Str("");
}
void SkillInstance::SetAnimEvent(EAnimEventType key, const AnimEvent& animEvent) {
  // An event of an unknown type is ignored, and reading one gives the empty event below.
  if (Find(key)) animations_[static_cast<size_t>(key)].event = animEvent;
}
const AnimEvent& SkillInstance::GetAnimEvent(EAnimEventType key) const {
  static const AnimEvent none;
  const auto* animation = Find(key);
  return animation ? animation->event : none;
}
const AnimEvent& SkillInstance::GetAnimEvent(CasterState key) const { return GetAnimEvent(AnimEventOf(key)); }
AnimEvent SkillInstance::ApplyHitDelay(const AnimEvent& animEvent, int32_t hitIndex) {
  const auto& delays = animEvent.HitDelayArray;
  const double delay = hitIndex >= 0 && static_cast<size_t>(hitIndex) < delays.size() ? delays[static_cast<size_t>(hitIndex)] : 0;
  if (!(delay > 0)) return animEvent;
  AnimEvent delayed = animEvent;
  for (double& time : delayed.HitTimeArray.Edit()) time += delay;
  delayed.AttackHoldDuration += delay;
  delayed.MoveHoldDuration += delay;
  delayed.AnimLength += delay;
  delayed.SkillLength += delay;
  return delayed;
}

// Packets for the player's client.

Ref<PKS_ZC_IESOBJECT> SkillInstance::GetAddPacket() { return packetSync_.GetAddPacket(*IES(), Handle(), true); }
Ref<PKS_ZC_IESOBJECT> SkillInstance::GetUpdatePacket() { return packetSync_.GetUpdatePacket(*IES(), Handle()); }

}  // namespace ZoneServerLib

namespace ZoneServerLib::SkillFactory {

// Serves both numbers and names as the id. Callers have to expect null, for an unknown id as well
// as for a row that the constructor can't read.
template <class Id>
static std::shared_ptr<SkillInstance> Create(GameEngine& engine, Id id, int32_t cooldown) {
  const auto row = IES::IESTableManager::GetClass(TableNames::Skill, id);
  if (!row) {
    Logger::Log::Error("SkillFactory", "CreateInstance is fail. not found skillId : {0}", id);
    return nullptr;
  }
  try {
    return std::make_shared<SkillInstance>(engine, *row, cooldown);
  } catch (const std::exception& error) {  // of a value that is missing or can't be read: who has the skill does without it
    Logger::Log::Error("SkillFactory", "CreateInstance is fail. skillId : {0}, {1}", id, error.what());
    return nullptr;
  }
}
std::shared_ptr<SkillInstance> CreateInstance(GameEngine& engine, int32_t classId, int32_t cooldown) {
  return Create(engine, classId, cooldown);
}
std::shared_ptr<SkillInstance> CreateInstance(GameEngine& engine, std::string_view className, int32_t cooldown) {
  return Create(engine, className, cooldown);
}

}  // namespace ZoneServerLib::SkillFactory
