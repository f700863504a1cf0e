/*
 * Turns the server's data on fellows into FellowItem objects and works out their stats, abilities,
 * rank-up cost and stamina. Load and Update both pass each record to Set, which fills the fields
 * and then derives cost and stats from rank and level, and they tell listeners through
 * InvenChanged afterwards. Stamina is kept as the last reported value and a start time, from which
 * StaminaAt computes the current amount without storing it.
 */
#include "client/Account/FellowInventory.h"

#include <algorithm>
#include <cmath>

#include "client/Account/FamilyInfo.h"
#include "client/Account/FamilyInventories.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "rules/PureFormula/Pure.h"
#include "services/WebGameService/Partners.h"

namespace ClientLib::Family {

using IES::IESTableManager::GetByCategory;
using IES::IESTableManager::GetClass;

namespace {

// The first row of a category that has this value, or null.
Ptr<IES::IESClass> FindRow(const char* table, std::string_view category, const char* column, int32_t value) {
  for (const auto row : GetByCategory(table, category))
    if (row->GetInt(column) == value) return row;
  return nullptr;
}

// Reads the fellow's rank, so that must be set before. Without a row for the rank the item name is
// empty and the cost 0, and RankUpItemCount then gives 0.
void SetRankUpCost(FellowItem& fellow) {
  const auto row = FindRow("FellowRankUp", fellow.BaseClass->GetStringOrDefault("RankUpCategory"), "Rank", fellow.Rank());
  const auto [item, count] = row ? Util::StringParserNew::ToStringInt(row->GetString("CostItem")) : std::pair<Str, int32_t>();
  fellow.RankUpCostItem = item;
  fellow.RankUpCost(count);
}

Seq<Str> AbilitiesAt(const IES::IESClass& fellow, int32_t rank) {
  Seq<Str> names(empty);
  for (const auto& [name, needed] : IES::GetStringIntDictionary(fellow, "Abilities")) {
    // Relies on the abilities being listed by rising rank: with needs of 1, 3 and 5, rank 3 gives
    // the first two. One that is listed after a higher need would be missed.
    if (needed > rank) break;
    names.Add(name);
  }
  return names;
}

void RecalcStatus(FellowItem& fellow) {
  fellow.Status.clear();
  // The row for the level supplies just the names of the stats; the values come from FellowStatAt.
  // Without such a row the status stays empty.
  if (const auto base = FindRow("FellowStatus", "Fellow_BaseStatus", "CharLevel", fellow.Level()))
    for (const auto& [name, value] : base->Properties())
      if (const std::string_view stat = name.Text(); stat != "ClassId" && stat != "CharLevel")
        fellow.Status[stat] = FellowStatAt(*fellow.BaseClass, fellow.Rank(), fellow.Level(), stat);
  fellow.OnPropertyChanged("Status");
}

}  // namespace

Seq<Str> FellowItem::Abilities() const { return AbilitiesAt(*BaseClass, rank_); }

double FellowStatAt(const IES::IESClass& fellow, int32_t rank, int32_t level, std::string_view stat) {
  double value = PureFormula::Pure::GetFellowStatus(fellow.GetStringOrDefault("StatusCategoryName"), rank, level, stat);
  for (const Str& name : AbilitiesAt(fellow, rank)) {
    const auto ability = GetClass("Ability", name);
    if (!ability || ability->Category() != "Fellow_Common" || ability->GetStringOrDefault("MulStatusName") != stat) continue;
    // Each bonus is rounded up before the next is applied, so they compound: 101 with 10 percent
    // gives 112, and 5 percent on that gives 118, where a single rounding at the end would give
    // 117.
    value = std::ceil((1 + ability->GetIntOrDefault("BaseStatusValue") * 0.01) * value);
  }
  return value;
}

// One point is regained per full ResumeStamina seconds: 40 points, 60 seconds per point and 150
// seconds of rest give 42. The gain stops at the maximum, but a stored value above it is returned
// unchanged. The time passed in must be UTC, as restsSince_ is.
int32_t FellowItem::StaminaAt(DateTime now) const {
  const int32_t most = MaxStamina(), seconds = BaseClass->GetIntOrDefault("ResumeStamina");
  if (FOHandle != 0 || seconds <= 0 || stamina_ >= most) return stamina_;
  // A time before restsSince_ would give a negative gain, so it counts as 0.
  const double gain = std::max(0., std::floor((now - restsSince_).TotalSeconds() / seconds));
  return static_cast<int32_t>(std::min<double>(most, stamina_ + gain));
}
void FellowItem::Stamina(int32_t value) {
  // A default restsSince_ means that no value has come yet, so the first call starts the clock
  // even if the value equals the initial one.
  if (value == stamina_ && restsSince_ != DateTime()) return;  // he has rested since, which the zone doesn't count
  restsSince_ = DateTime::UtcNow();
  SetField(stamina_, value, "Stamina");
}
void FellowItem::Equip(bool value) {
  // The clock restarts only when the state really changes. Repeating the same state must not
  // discard the rest gained so far.
  if (equip_ != value) restsSince_ = DateTime::UtcNow();
  SetField(equip_, value, "Equip");
}

int32_t RankUpItemCount(const FamilyInfo& family, const FellowItem& fellow) {
  const auto item = fellow.RankUpCostItem.empty() ? nullptr : GetClass("FamilyItem", fellow.RankUpCostItem);
  return item ? family.FamilyItems->GetCount(item->ClassId()) : 0;
}

// An exception is logged here and goes no further, so one bad record doesn't stop Load from taking
// the others.
void FellowInventory::Set(const FellowData& data, int32_t foHandle) try {
  // A fellow that is known already is updated in place, so references held elsewhere see the new
  // values.
  auto fellow = GetFellowData(data.ClassId);
  if (!fellow) {
    const auto row = GetClass("Fellow", data.ClassId);
    if (!row) {
      Logger::Log::Error("FellowInventory", "not found fellow in FellowTable : {0}", data.ClassId);
      return;
    }
    fellow = Ref<FellowItem>::New(row);
  }
  fellow->Exp(static_cast<int32_t>(data.Exp));
  fellow->Level(data.Level);
  fellow->Rank(data.Rank);
  fellow->Stamina(data.Stamina);
  fellow->Locked(data.Locked);
  fellow->Equip(data.Summoned);
  fellow->FOHandle = foHandle;
  // Both steps read the rank, and the second also the level, so they must follow the setters
  // above.
  SetRankUpCost(*fellow);
  RecalcStatus(*fellow);
  // Stored last, so a new fellow whose setup throws doesn't get into the list.
  fellows_[data.ClassId] = fellow;
} catch (const std::exception& error) {
  Logger::Log::Error("FellowInventory", "{0} : {1}", data.ClassId, error.what());
}

void FellowInventory::Load(const Seq<FellowData>& fellowList) {
  Clear();
  for (const FellowData& data : fellowList) Set(data, 0);
  InvenChanged(EChanged::Load, 0);
}

void FellowInventory::Update(const FellowData& data, int32_t foHandle) {
  // Must be decided before Set, which adds the fellow and would make every change look like an
  // update.
  const EChanged change = fellows_.Find(data.ClassId) ? EChanged::Update : EChanged::Add;
  Set(data, foHandle);
  InvenChanged(change, data.ClassId);
}

void FellowInventory::Equip(int32_t fellowId, int32_t foHandle) {
  equipFellow_ = fellowId;
  OnPropertyChanged("EquipFellowId");
  const auto fellow = GetFellowData(fellowId);
  // The id is remembered even if the fellow is unknown or has no handle yet; his own state changes
  // only when both are there.
  if (!fellow || foHandle <= 0) return;
  fellow->Equip(true);
  fellow->FOHandle = foHandle;
}

int32_t FellowInventory::EquipFellowHandle() const {
  const auto fellow = EquipFellow();
  return fellow ? fellow->FOHandle : 0;
}

Ref<FellowItem> FellowInventory::GetFellowData(int32_t classId) const {
  const auto* fellow = fellows_.Find(classId);
  return fellow ? *fellow : nullptr;
}

}  // namespace ClientLib::Family
