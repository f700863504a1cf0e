#include "rules/PureFormula/Availability.h"

#include "base/DateTime.h"
#include "data/IES/IESTableManager.h"
#include "rules/ServiceCommon/TableNames.h"

namespace PureFormula {

bool FamilyItemUtil::AbleToSell(const IES::IPropertyView& prop) { return prop.GetBoolOrDefault("EnableSell"); }
bool FamilyItemUtil::AbleToUse(const IES::IPropertyView& prop) { return prop.GetBoolOrDefault("Consume"); }

bool DungeonUtil::IsFeeEnterLimit(std::string_view entryType) { return entryType == "LimitTicket" || entryType == "Limit"; }
bool DungeonUtil::IsFeeAdditionalReward(std::string_view entryType) { return entryType == "AdditionalReward"; }
bool DungeonUtil::UseEntranceTicket(std::string_view entryType) { return entryType == "LimitTicket"; }

bool ShopUtil::Display(const DateTime& utcNow, Ptr<const IES::IESClass> iesClass) {
  if (!iesClass) return false;
  const auto read = [&](const char* column) { return DateTime::Parse(iesClass->GetString(column)).ToUniversalTime(); };
  return (!iesClass->ContainsKey("DisplayStartTime") || read("DisplayStartTime") < utcNow) &&
         (!iesClass->ContainsKey("DisplayEndTime") || utcNow < read("DisplayEndTime"));
}

bool GachaUtil::Display(std::string_view className) {
  const auto gacha = IES::IESTableManager::GetClass(ServiceCommon::IESNames::TableNames::GachaScheduling, className);
  return gacha && Display(*gacha);
}

bool GachaUtil::Display(const IES::IESClass& gacha) {
  const Str open = gacha.GetStringOrDefault("OpenDateTime"), close = gacha.GetStringOrDefault("CloseDateTime");
  if (open.empty() || close.empty()) return true;
  const DateTime now = DateTime::UtcNow();
  return DateTime::Parse(open).ToUniversalTime() <= now && now <= DateTime::Parse(close).ToUniversalTime();
}

StorageUtil::ECost StorageUtil::GetCostTp(const IES::IESTable& storageTable, int32_t currentExtendClassId, int32_t increase,
                                          int32_t& costTp, int32_t& nextId) {
  costTp = nextId = 0;
  const auto limit = storageTable.TryGet("LimitAddCount");
  if (!limit) return ECost::InvalidData;
  const int64_t target = int64_t{currentExtendClassId} + increase;
  if (target > limit->GetIntOrDefault("Value")) return ECost::AlreadyMax;
  int32_t sum = 0;
  for (int64_t id = int64_t{currentExtendClassId} + 1; id <= target; ++id) {
    const auto step = storageTable.TryGet(static_cast<int32_t>(id));
    if (!step) return ECost::AlreadyMax;
    sum += step->GetIntOrDefault("CostTP");
  }
  costTp = sum;
  nextId = static_cast<int32_t>(target);
  return ECost::Ok;
}

}  // namespace PureFormula
