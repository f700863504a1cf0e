/*
 * Runs one ability of a character: it owns the ability's property object and its script, and
 * decides whether the ability is active. RefreshActivate checks job, equipment, stats, HP and MP
 * against the conditions in the row, stores the outcome and tells the script. Update, Apply and
 * OnChangedLevel pass events on to the script and do nothing without one. Level, reinforcement and
 * activation live in the property object, from which the packets are made. LoadInstance creates an
 * ability from the id of its class.
 */
#include "zone/Combat/AbilityInstance.h"

#include <algorithm>

#include "base/Numbers.h"
#include "data/IES/GUID.h"
#include "data/IES/IESObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/StringParserNew.h"
#include "rules/ServiceCommon/PropNames.h"
#include "rules/ServiceCommon/TableNames.h"
#include "zone/Combat/FocJobInventory.h"
#include "zone/Combat/JobInstance.h"
#include "zone/Combat/SkillData.h"
#include "zone/Contracts/Scripting/IAbilityScript.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Objects/FocSynchronize.h"
#include "zone/Scripting/ScriptProxy.h"

namespace ZoneServerLib {

using namespace ServiceCommon::IESNames;

static const Sym kActivated{"Activated"}, kReinforce{"Reinforce"}, kReinforceCondition{"ActivateStatReinforceCondition"},
    kHPCondition{"ActivateHPCondition"}, kMPCondition{"ActivateMPCondition"};

AbilityInstance::AbilityInstance(FieldObject& owner, IESClass& row, int32_t level)
    : owner_(owner),
      updateInterval_(row.GetOrDefault("UpdateInterval")),
      script_(Scripting::NewScript<Scripting::IAbilityScript>(*owner.GetEngine(), row.GetStringOrDefault("Script"))),
      packetSync_(owner.GetEngine()->LookupModule(), LookUpKey::Ability) {
  // The property object and the handle come first, because the script receives this ability in
  // Self and may use them in OnInitialize.
  IES(Ref<IESObject>::New(&row));
  Handle(IES::GUIDGroup::CreateHandleTemporary());
  if (script_) {
    events_ = script_->Events();
    script_->Self(this);
    script_->OnInitialize();
  } else {
    Logger::Log::Warn("AbilityInstance", "Ability script not exist(skill:{0}, script:{1})", row.ClassName(),
                      row.GetStringOrDefault("Script"));
  }
  // Read after OnInitialize, so a value that the script has set there counts.
  isActivated_ = GetIntOrDefault(kActivated) == 1;
  // Only writes the property. OnChangedLevel isn't called, neither here nor by the setter, so
  // whoever changes the level later must call it.
  Level(level);
  packetSync_.PostInit(*IES());
}

AbilityInstance::~AbilityInstance() {
  // The ability leaves its owner's live object, so that the owner's formulas no longer sum it.
  if (const auto owner = IES()->GetParent()) {
    // The script hears of the removal while the ability is still a child of the owner's object. If
    // it has no parent, OnRemove isn't called.
    if (script_) script_->OnRemove();
    owner->RemoveChild(IES());
  }
  // Gives back the temporary handle that the constructor drew.
  IES::GUIDGroup::RemoveHandleTemporary(Handle());
}

Ptr<FieldObject> AbilityInstance::Owner() { return &owner_; }
int32_t AbilityInstance::Level() { return GetIntOrDefault(PropNames::Level); }
void AbilityInstance::Level(int32_t value) { Set(PropNames::Level, value); }
bool AbilityInstance::IsMaxLevel() { return Level() == GetIntOrDefault(PropNames::MaxLevel); }
void AbilityInstance::IsActivated(bool value) {
  // The field mirrors the property so that IsActivated() needs no lookup. Change both through this
  // setter: writing the property alone would leave the field behind.
  isActivated_ = value;
  Set(kActivated, value ? 1 : 0);
}
int32_t AbilityInstance::Reinforce() { return GetIntOrDefault(kReinforce); }
void AbilityInstance::Reinforce(int32_t value) { Set(kReinforce, value); }
Ref<PKS_ZC_IESOBJECT> AbilityInstance::GetAddPacket() { return packetSync_.GetAddPacket(*IES(), Handle(), true); }
Ref<PKS_ZC_IESOBJECT> AbilityInstance::GetUpdatePacket() { return packetSync_.GetUpdatePacket(*IES(), Handle()); }

// The script.

void AbilityInstance::Update(double timeElapsed) {
  timeElapsed_ += timeElapsed;
  // With an interval of 0.5 and steps of 0.2, the script is called at 0.2, which sets the next
  // time to 0.7, and then at 0.8. The interval counts from the actual call, so delays aren't
  // caught up.
  if (!script_ || !(updateInterval_ > 0) || !(timeElapsed_ > nextUpdateTime_)) return;
  // Passes the length of this step, not the time since the script's last update.
  script_->OnUpdate(timeElapsed);
  nextUpdateTime_ = timeElapsed_ + updateInterval_;
}
void AbilityInstance::OnChangedLevel() {
  if (script_) script_->OnChangedLevel();
}
void AbilityInstance::Apply(Ptr<FieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody) {
  if (script_) script_->OnApply(target, msgId, msgBody);
}

// Activation.

void AbilityInstance::RefreshActivate() {
  bool fits = FitsJob() && FitsEquipment();
  // An ability that is reinforced by stats or job levels tells its script at each refresh.
  bool isReinforced = false;
  if (fits) {
    // Types not named below add no condition on stats. The two reinforcing types never make the
    // ability inactive; they only set its count.
    const Str type = GetStringOrDefault("ActivateStatConditionType");
    if (type == "Default") {
      fits = FitsStats();
    } else if (type == "Sum") {
      fits = FitsStatSum();
    } else if (type == "ReinforceByStat" || (type == "ReinforceByJobLevel" && owner_.IES()->IdSpace() == "PC")) {
      // The old count is read before the new one replaces it. For owners other than a "PC",
      // ReinforceByJobLevel does nothing and the count stays.
      const int32_t count = CountReached(type == "ReinforceByJobLevel"), before = Reinforce();
      Reinforce(count);
      // The old count matters for a fall to 0: from 2 to 0 the script is still told, and at the
      // next refresh with 0 and 0 it no longer is.
      isReinforced = count > 0 || before > 0;
    }
  }
  const bool fitsHP = FitsRatio(kHPCondition, owner_.HP(), owner_.MaxHP());
  const bool fitsMP = FitsRatio(kMPCondition, owner_.GetIntOrDefault(PropNames::MP), owner_.GetIntOrDefault(PropNames::MaxMP));
  fits = fits && fitsHP && fitsMP;
  if (!isReinforced && fits == isActivated_) return;
  // Stored before the script is called, so that OnChangedActivate sees the new state and the new
  // count.
  IsActivated(fits);
  if (script_) script_->OnChangedActivate();
}

bool AbilityInstance::FitsJob() const {
  const auto jobs = GetStringArray(*this, "ActivateJobCondition");
  const auto current = jobs.empty() ? nullptr : owner_.CurrentJob();
  // An empty list fits every job. So does an owner without a current job, or one whose job has no
  // class name.
  return !current || current->ClassName().empty() || jobs.Contains(current->ClassName());
}

bool AbilityInstance::FitsEquipment() const { return owner_.Wears(GetStringArray(*this, "ActivateEquipmentsCondition")); }

// Every listed stat must reach its own minimum; an empty list fits.
bool AbilityInstance::FitsStats() const {
  for (const auto& [stat, minimum] : GetStringIntDictionary(*this, "ActivateStatCondition"))
    if (owner_.GetIntOrDefault(stat) < minimum) return false;
  return true;
}
// Only the total counts here, so a high stat can make up for a low one: 30 and 5 reach a required
// 35.
bool AbilityInstance::FitsStatSum() const {
  int32_t sum = 0;
  for (const Str& stat : GetStringArray(*this, "ActivateStatSumCondition")) sum += owner_.GetIntOrDefault(stat);
  return sum >= GetIntOrDefault("ActivateStatSumValue");
}

// Adds up the reached thresholds over all names. With thresholds 10, 20 and 30, a value of 25
// counts 2. The names are jobs or stats, depending on `ofJobs`.
int32_t AbilityInstance::CountReached(bool ofJobs) const {
  const auto jobs = ofJobs ? owner_.JobInventory() : nullptr;
  int32_t count = 0;
  for (const auto& [name, thresholds] : Util::StringParserNew::ToStringIntListDictionary(GetStringOrDefault(kReinforceCondition))) {
    const auto job = jobs ? jobs->Find(name) : nullptr;
    // A job that the owner lacks adds nothing. Without this line its name would be looked up as a
    // stat.
    if (ofJobs && !job) continue;
    const int32_t value = job ? job->JobLevel() : owner_.GetIntOrDefault(name);
    count += static_cast<int32_t>(std::count_if(thresholds.begin(), thresholds.end(), [&](int32_t each) { return value >= each; }));
  }
  return count;
}

bool AbilityInstance::FitsRatio(Sym column, double value, double max) const {
  // No column means no condition.
  if (!ContainsKey(column)) return true;
  const auto [sign, wanted] = Util::StringParserNew::ToStringInt(GetString(column));
  // A maximum of 0 gives 0 percent instead of a division by zero. With "lt:30", 250 of 1000 is 25
  // percent and fits.
  const int32_t percent = max > 0 ? ToInt(value * 100 / max) : 0;
  if (sign == "lt") return percent < wanted;
  if (sign == "gt") return percent > wanted;
  if (sign == "le") return percent <= wanted;
  if (sign == "ge") return percent >= wanted;
  if (sign == "eq") return percent == wanted;
  if (sign == "ne") return percent != wanted;
  Logger::Log::Warn("AbilityInstance", "Check{0} condition value is invalid. {1}:{2}", column, sign, wanted);
  // An unknown sign counts as not met, so the ability stays inactive and each check logs a
  // warning.
  return false;
}

}  // namespace ZoneServerLib

namespace ZoneServerLib::AbilityFactory {

std::shared_ptr<AbilityInstance> LoadInstance(FieldObject& owner, int32_t classId, int32_t level) {
  if (const auto row = IES::IESTableManager::GetClass(TableNames::Ability, classId))
    return std::make_shared<AbilityInstance>(owner, *row, level);
  // Not every owner has this component, so the log line falls back to an empty family name.
  auto sync = owner.Synchronize();
  Logger::Log::Warn("LoadInstance", "[{0}]{1} - class not found. idspace:{2}, classid:{3}", sync ? sync->FamilyName() : Str(), owner.Name(),
                    "Ability", classId);
  return nullptr;
}

}  // namespace ZoneServerLib::AbilityFactory
