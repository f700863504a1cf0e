#include "zone/Combat/FocStanceManager.h"

#include <algorithm>

#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "rules/ServiceCommon/TableNames.h"
#include "services/WebGameService/Partners.h"
#include "zone/Combat/FocSkillCaster.h"
#include "zone/Combat/FocSkillInventory.h"
#include "zone/Combat/JobInstance.h"
#include "zone/Combat/StanceInstance.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Items/CompanionInstance.h"
#include "zone/Items/FocFamilyCompanions.h"
#include "zone/Items/FocItemInventory.h"
#include "zone/Items/ItemInstance.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Objects/FocSynchronize.h"

namespace ZoneServerLib::Components::Basic {

using namespace ServiceCommon::IESNames;
using IES::IESTableManager::GetClass;
using WebGameService::Contracts::Models::ECompanionStatus;

static constexpr std::string_view kLogger = "FocStanceManager";

FocStanceManager::FocStanceManager() {}
FocStanceManager::~FocStanceManager() = default;

Str FocStanceManager::CurrentStanceName() const { return currentStance_ ? currentStance_->ClassName() : Str(); }

const std::vector<StanceInstance*>& FocStanceManager::CurrentStances() const {
  static const std::vector<StanceInstance*> none;
  for (const auto& [row, stances] : characterStanceSet_)
    if (row == currentStanceSet_) return stances;
  return none;
}
Seq<Ptr<StanceInstance>> FocStanceManager::GetStanceList() const {
  Seq<Ptr<StanceInstance>> list{empty};
  for (auto* stance : CurrentStances()) list.Add(stance);
  return list;
}

// Sets of stances.

void FocStanceManager::Load() {
  enteringInit_ = true;
  InitStanceSet();
  UpdateStanceSet();
  const auto job = Parent()->CurrentJob();
  if (auto sync = Parent()->Synchronize())
    sync->UpdateStancePacketInfo(job ? job->ClassId() : 0, currentStance_ ? currentStance_->ClassId() : 0);
  invalidateStance_ = false;
}

void FocStanceManager::InitStanceSet() {
  FieldObject& owner = *Parent();
  if (currentStance_) currentStance_->Leave(owner);
  const auto job = owner.CurrentJob();
  const Str category =
      job && job->ContainsKey("StanceCategory") ? job->GetString("StanceCategory") : owner.GetStringOrDefault("StanceCategory");
  if (category.empty()) return;
  const auto warn = [&] {
    Logger::Log::Warn(kLogger, "{0} - InitStanceSet() : Could not find any Stance in Category \"{1}\".", owner.ToString(), category);
  };
  const auto rows = IES::IESTableManager::GetByCategory(TableNames::StanceSet, category);
  if (rows.empty()) return warn();

  characterStanceSet_.clear();
  charStanceTable_.clear();
  currentStance_ = nullptr;
  currentStanceSet_ = nullptr;
  for (const auto row : rows) {
    auto& stances = characterStanceSet_.emplace_back(row.get(), std::vector<StanceInstance*>()).second;
    for (const char* column : {"Stance0", "Stance1", "Stance2", "Stance3", "Stance4"}) {
      if (!row->ContainsKey(column)) continue;
      const Str name = row->GetString(column);
      auto& stance = charStanceTable_[name];
      if (!stance) stance = StanceFactory::CreateInstance(*GetEngine(), name);
      if (stance) stances.push_back(stance.get());
    }
  }
  if (std::any_of(characterStanceSet_.begin(), characterStanceSet_.end(), [](const auto& set) { return !set.second.empty(); })) return;
  characterStanceSet_.clear();
  charStanceTable_.clear();
  invalidateStance_ = false;
  warn();
}

// The kind of the item that is in the slot for items of that row.
static Str KindInSlotOf(const FieldObject& owner, std::string_view itemName) {
  const auto row = GetClass(TableNames::Item, itemName);
  auto items = owner.Items();
  const auto item = items && row ? items->GetEquipSlot(GetIntRange(*row, "EquipSlot").min) : nullptr;
  return item ? item->GetStringOrDefault("SubCategory") : Str("None");
}

static Ptr<CompanionInstance> FindMount(const FieldObject& owner) {
  auto companions = owner.FamilyCompanions();
  const auto companion = companions ? companions->EquipCompanion() : nullptr;
  return companion && companion->Status() == static_cast<int32_t>(ECompanionStatus::Ride) ? companion : nullptr;
}

IESClass* FocStanceManager::FindSet(bool isRide) const {
  const Str right = KindInSlotOf(*Parent(), "Weapon"), left = KindInSlotOf(*Parent(), "SubWeapon");
  for (const auto& [row, stances] : characterStanceSet_)
    if (row->GetStringOrDefault("RHItemSubCategory", "None") == right && row->GetStringOrDefault("LHItemSubCategory", "None") == left &&
        row->GetBoolOrDefault("IsRide") == isRide)
      return row;
  return nullptr;
}
bool FocStanceManager::HasEquipInfoStance(bool isRide) { return FindSet(isRide); }

bool FocStanceManager::UpdateStanceSet() {
  if (characterStanceSet_.empty()) return false;
  const auto mount = FindMount(*Parent());
  StanceInstance* const previous = currentStance_;
  currentStanceSet_ = FindSet(mount != nullptr);
  const auto& stances = CurrentStances();
  if (currentStanceSet_) {
    currentStance_ = stances.empty() ? nullptr : stances.front();
    const auto job = Parent()->CurrentJob();
    if (std::exchange(enteringInit_, false) && job)
      for (auto* stance : stances)
        if (stance->ClassId() == job->JobLastStanceClassId()) currentStance_ = stance;
  } else {
    currentStance_ = charStanceTable_.begin()->second.get();
  }
  if (mount && currentStance_ && !currentStance_->IsRide)
    Parent()->FamilyCompanions()->ChangeCompanionStatus(mount->Handle(), ECompanionStatus::Equip);
  return OnChangedStance(previous, currentStance_);
}

void FocStanceManager::OnUpdate(double deltaTime) {
  if (!std::exchange(invalidateStance_, false) || !UpdateStanceSet()) return;
  if (auto sync = Parent()->Synchronize()) sync->SyncStanceInfo();
}

void FocStanceManager::OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) {
  if (msgId != ServerMsg::jobChanged) return;
  InitStanceSet();
  UpdateStanceSet();
  if (auto sync = Parent()->Synchronize()) sync->SyncStanceInfo();
}

// The current stance.

bool FocStanceManager::OnChangedStance(Ptr<StanceInstance> prevStance, Ptr<StanceInstance> nextStance) {
  if (!nextStance) {
    Logger::Log::Error("ZoneServerLib", "{0}.{1} - stance was null", "FocStanceManager", "OnChangedStance");
    return false;
  }
  // Clients are told of each mount, even if the stance stays the same.
  if (prevStance == nextStance && nextStance->ClassName().view().find("_Ride") == std::string_view::npos) return false;
  FieldObject& owner = *Parent();
  if (prevStance) prevStance->Leave(owner);
  if (auto skills = owner.SkillInventory()) skills->Reset();
  if (auto caster = owner.SkillCaster()) caster->InitAnimControllerInfo();
  if (const auto job = owner.CurrentJob()) job->JobLastStanceClassId(nextStance->ClassId());
  nextStance->Enter(owner);
  return true;
}

void FocStanceManager::ChangeStance(Ptr<StanceInstance> stance) {
  if (stance == currentStance_) return;
  const Ptr<StanceInstance> previous = std::exchange(currentStance_, stance.get());
  OnChangedStance(previous, stance);
}
void FocStanceManager::ChangeStance(int32_t classId) {
  if (classId < 0 || !currentStance_ || currentStance_->ClassId() == classId) return;
  const auto row = GetClass(TableNames::Stance, classId);
  if (const auto* stance = row ? charStanceTable_.Find(row->ClassName()) : nullptr) ChangeStance(stance->get());
}
bool FocStanceManager::ChangeStanceByIndex(int32_t index) {
  const auto& stances = CurrentStances();
  if (index < 0 || static_cast<size_t>(index) >= stances.size()) return false;
  ChangeStance(stances[static_cast<size_t>(index)]);
  if (auto sync = Parent()->Synchronize()) sync->SyncStanceInfo();
  return true;
}
bool FocStanceManager::ChangeStanceByName(std::string_view name) {
  const auto& stances = CurrentStances();
  const auto found = std::find_if(stances.begin(), stances.end(), [&](auto* stance) { return stance->ClassName() == name; });
  return found != stances.end() && ChangeStanceByIndex(static_cast<int32_t>(found - stances.begin()));
}

void FocStanceManager::SetStanceByClassId(int32_t classId) {
  const auto row = GetClass(TableNames::Stance, classId);
  if (!row) return Logger::Log::Error(kLogger, "SetStanceByClassId error - not found stance : {0}", classId);
  auto& stance = charStanceTable_[row->ClassName()];
  if (stance) return;
  stance = StanceFactory::CreateInstance(*GetEngine(), classId);
  currentStance_ = stance.get();
}

}  // namespace ZoneServerLib::Components::Basic
