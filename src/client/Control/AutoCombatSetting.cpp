#include "client/Control/AutoCombatSetting.h"

#include <algorithm>

#include "base/Format.h"
#include "client/Session/Globals.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "foundation/Stowlet/DefinitionWord.h"
#include "foundation/Stowlet/Kv7InternalStorage.h"
#include "foundation/Util/MATH.h"

namespace ClientLib {

namespace Keys = Stowlet::DefinitionWord::AutoCombat;
namespace SkillKeys = Stowlet::DefinitionWord::SkillAutoCombat;
using Logger::Log::Debug;
using Stowlet::EKeyType;
using Util::MATH::Clamp;

namespace {

template <class Owner, class T>
struct Option {
  T Owner::*value;
  const char* key;
};

using S = AutoCombatSetting;
constexpr Option<S, bool> kSwitches[] = {{&S::TargetLock, Keys::TargetLock},
                                         {&S::WeightOnHostileNpc, Keys::WeightOnHostileNpc},
                                         {&S::WeightOnQuestNpc, Keys::WeightOnQuestNpc},
                                         {&S::EnableSkillChase, Keys::EnableSkillChase},
                                         {&S::EnableAutoTargeting, Keys::EnableAutoTargeting},
                                         {&S::EnableGroundSkillAutoMode, Keys::EnableGroundSkillAutoMode},
                                         {&S::EnableAutoCombatStartOnHit, Keys::EnableAutoCombatStartOnHit}};
constexpr Option<S, int32_t> kPercentages[] = {{&S::HpPotionUsageCondition_HpRatio, Keys::HpPotionUsageCondition_HpRatio},
                                               {&S::MpPotionUsageCondition_MpRatio, Keys::MpPotionUsageCondition_MpRatio}};
struct Bounded {
  float S::*value;
  const char* key;
  float min, max;
  const char *logger = nullptr, *tooLarge = nullptr;
};
constexpr Bounded kNumbers[] = {
    {&S::SearchRange, Keys::SearchRange, S::SearchRangeMin, S::SearchRangeMax, "SearchRange",
     "SearchRange가 섹터 사이즈(15)보다 클 수 없습니다! It is larger than a sector."},
    {&S::FixedTargetRange, Keys::FixedTargetRange, S::FixedTargetInRangeMin, S::FixedTargetInRangeMax, "FixedTargetRange",
     "FixedTargetInRangeMin가 FixedTargetInRangeMax(8)보다 클 수 없습니다! It is larger than its maximum."},
    {&S::GroundSkillAreaRatio, Keys::GroundSkillAreaRatio, S::GroundSkillAreaRatioMin, S::GroundSkillAreaRatioMax}};

using K = SkillAutoCombatSetting;
constexpr Option<K, bool> kSkillSwitches[] = {{&K::Enabled, SkillKeys::Enabled}};
constexpr Option<K, int32_t> kSkillNumbers[] = {{&K::UsageCondition_Cooldown, SkillKeys::UsageCondition_Cooldown},
                                                {&K::UsageCondition_HpRatio, SkillKeys::UsageCondition_HpRatio},
                                                {&K::UsageCondition_MpRatio, SkillKeys::UsageCondition_MpRatio}};

const char* KeyOf(const auto& options, auto option) {
  return std::ranges::find(options, option, [](const auto& each) { return each.value; })->key;
}

void Keep(std::string_view key, const auto& value) { Globals::Stowlet().Set(EKeyType::Object, key, value); }
// A value that the device doesn't have stays as it is.
template <class T>
void Read(std::string_view key, T& value) {
  value = Globals::Stowlet().Get(EKeyType::Object, key, value);
}

Str KeyFor(const char* key, int32_t skillClassId) { return Format("{0}_{1}", key, skillClassId); }

void DumpLine(const char* logger, const char* name, const auto& value) { Debug(logger, "{0}: {1}", name, value); }

}  // namespace

void AutoCombatSetting::Set(bool AutoCombatSetting::*option, bool value) {
  if (this->*option == value) return;
  this->*option = value;
  Keep(KeyOf(kSwitches, option), value);
}

void AutoCombatSetting::Set(int32_t AutoCombatSetting::*option, int32_t percent) {
  if (this->*option == percent) return;
  this->*option = Clamp(percent, 0, 100);
  Keep(KeyOf(kPercentages, option), this->*option);
}

void AutoCombatSetting::Set(float AutoCombatSetting::*option, float value) {
  if (this->*option == value) return;
  const Bounded& number = *std::ranges::find(kNumbers, option, &Bounded::value);
  if (value > number.max && number.tooLarge) Logger::Log::Error(number.logger, number.tooLarge);
  this->*option = Clamp(value, number.min, number.max);
  Keep(number.key, this->*option);
}

void AutoCombatSetting::Init() {
  const bool targetLock = TargetLock;
  *this = {.HpPotionUsageCondition_HpRatio = 60,
           .MpPotionUsageCondition_MpRatio = 30,
           .SearchRange = 4,
           .FixedTargetRange = 8,
           .TargetLock = targetLock,
           .EnableAutoTargeting = true,
           .EnableSkillChase = true,
           .EnableGroundSkillAutoMode = true,
           .GroundSkillAreaRatio = 0.5f};
}

void AutoCombatSetting::Load(Ptr<FieldObject> player) {
  const auto constant = [](const char* name) {
    return static_cast<float>(IES::IESTableManager::GetClass("SystemConstant", name)->Get("Value"));
  };
  TargetLock = player->JobClass && player->JobClass->GetBoolOrDefault("DefaultTargetLockActive");
  SearchRange = constant("AutoCombatPrioritySearchRangeMax");
  FixedTargetRange = constant("AutoCombatSearchRangeMax");
  for (const auto& [value, key] : kSwitches) Read(key, this->*value);
  for (const auto& [value, key] : kPercentages) Read(key, this->*value);
  Read(Keys::GroundSkillAreaRatio, GroundSkillAreaRatio);
  for (auto& [classId, skill] : SkillAutoSettings) skill.Load();
}

void AutoCombatSetting::Dump() const {
  constexpr char kLogger[] = "AutoCombatSetting";
  Debug(kLogger, "Dump");
  DumpLine(kLogger, "HpPotionUsageCondition_HpRatio", HpPotionUsageCondition_HpRatio);
  DumpLine(kLogger, "MpPotionUsageCondition_MpRatio", MpPotionUsageCondition_MpRatio);
  DumpLine(kLogger, "SearchRange", SearchRange);
  DumpLine(kLogger, "WeightOnHostileNpc", WeightOnHostileNpc);
  DumpLine(kLogger, "WeightOnQuestNpc", WeightOnQuestNpc);
  DumpLine(kLogger, "EnableSkillChase", EnableSkillChase);
  DumpLine(kLogger, "_enableAutoTargeting", EnableAutoTargeting);
  DumpLine(kLogger, "EnableGroundSkillAutoMode", EnableGroundSkillAutoMode);
  DumpLine(kLogger, "EnableAutoCombatStartOnHit", EnableAutoCombatStartOnHit);
  for (const auto& [classId, skill] : SkillAutoSettings) {
    Debug(kLogger, "Skill {0}", classId);
    skill.Dump();
  }
}

// For one skill.

void SkillAutoCombatSetting::Set(bool SkillAutoCombatSetting::*option, bool value) {
  if (this->*option == value) return;
  this->*option = value;
  Keep(KeyFor(KeyOf(kSkillSwitches, option), SkillClassId), value);
}

void SkillAutoCombatSetting::Set(int32_t SkillAutoCombatSetting::*option, int32_t value) {
  if (this->*option == value) return;
  this->*option = option == &SkillAutoCombatSetting::UsageCondition_Cooldown ? std::max(0, value) : Clamp(value, 0, 100);
  Keep(KeyFor(KeyOf(kSkillNumbers, option), SkillClassId), this->*option);
}

void SkillAutoCombatSetting::Load() {
  for (const auto& [value, key] : kSkillSwitches) Read(KeyFor(key, SkillClassId), this->*value);
  for (const auto& [value, key] : kSkillNumbers) Read(KeyFor(key, SkillClassId), this->*value);
}

void SkillAutoCombatSetting::Dump() const {
  constexpr char kLogger[] = "SkillAutoCombatSetting";
  Debug(kLogger, "Dump");
  DumpLine(kLogger, "Enabled", Enabled);
  DumpLine(kLogger, "UsageCondition_Cooldown", UsageCondition_Cooldown);
  DumpLine(kLogger, "UsageCondition_HpRatio", UsageCondition_HpRatio);
  DumpLine(kLogger, "UsageCondition_MpRatio", UsageCondition_MpRatio);
}

}  // namespace ClientLib
