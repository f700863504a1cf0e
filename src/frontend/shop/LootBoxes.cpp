/*
 * Reads price, count, contents and buff from a box's table row, and turns the web service's
 * schedules into the tabs of the box screen. UpdateLootBox sends the request, Read builds one
 * ShopData per schedule, and the finished list goes out through ShopList.
 */
#include "frontend/shop/LootBoxes.h"

#include "client/Account/FamilyInfo.h"
#include "client/Session/Client.h"
#include "client/Web/ContentsRequests.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/StringParserNew.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Tables.h"
#include "frontend/shell/ZelkorUtil.h"
#include "rules/PureFormula/Availability.h"

using IES::IESTableManager::GetClass;

namespace Boxes {

Price PriceOf(const IES::IESClass& box) {
  const Str type = box.GetStringOrDefault("CostType");
  if (type == "TP") return {box.GetBoolOrDefault("IsPurchaseCashTP") ? PriceType::PaidTp : PriceType::Tp, box.GetIntOrDefault("CostTP")};
  if (type == "GameMoney") return {PriceType::GameMoney, box.GetIntOrDefault("CostGameMoney")};
  // Any other CostType is taken as a family item, written as a name with a count. Item is null if
  // no name is given, so callers check it.
  const auto [item, count] = Util::StringParserNew::ToStringInt(box.GetStringOrDefault("CostFamilyItem"));
  return {PriceType::FamilyItem, count, item.empty() ? nullptr : FindRow("FamilyItem", item)};
}
int32_t CountOf(const IES::IESClass& box) {
  // The LootBox table has its own column for the count. A count of 10 with a bonus of 1 gives 11.
  return box.GetIntOrDefault(box.Idspace() == "LootBox" ? "LootBoxCount" : "Count") + box.GetIntOrDefault("BonusCount");
}
Seq<Str> ContentsOf(const IES::IESClass& box) {
  Seq<Str> categories{empty};
  // The box tables differ in their columns, so only those the row has are read.
  for (const char* column : {"LootBoxGroupCategory", "VidaruBoxGroupCategory", "GroupCategory", "BonusGroupCategory"})
    if (box.ContainsKey(column)) categories.Add(box.GetStringOrDefault(column));
  return categories;
}

Ref<ClientLib::Family::FamilyBuffInstance> BuffOf(const IES::IESClass& box) {
  const Str name = box.GetStringOrDefault("CheckFamilyBuffName");
  const auto row = name.empty() ? nullptr : GetClass("FamilyBuff", name);
  const auto buff = row ? client().FamilyData->BuffInventory->Find(row->ClassId()) : nullptr;
  // A buff with no time left counts as none, which also ends the free opening in IsFree.
  return buff && buff->RemainTime() != 0 ? buff : nullptr;
}
bool IsFree(const IES::IESClass& box) {
  const auto buff = BuffOf(box);
  return buff && PureFormula::GachaUtil::IsFreeToday(buff->ExtraValue(), DateTime::Now());
}

}  // namespace Boxes

namespace ViewModel {

Promise<> LootBoxViewModel::UpdateLootBox() {
  return Newest(
      loads_, [] { return WebReqLoadGachaList(client()); },
      [this](const WebGameService::Contracts::LoadGachaList::Response& answer) {
        Seq<Ref<ShopData>> tabs{empty};
        for (const auto& [key, schedule] : answer.GachaList) tabs.Add(Read(key, schedule));
        // Set once with the whole list, so that the screen does not rebuild its tabs for each
        // schedule.
        ShopList(tabs);
      });
}

Ref<ShopData> LootBoxViewModel::Read(const Str& key, const WebGameService::Contracts::LoadGachaList::Response::Gacha& schedule) {
  const auto tab = Ref<ShopData>::New();
  tab->Key = key, tab->GachaId = schedule.GachaSchedulingId;
  tab->Banner = schedule.Banner, tab->PickupCategory = schedule.PickUpClassName;
  const auto row = GetClass("GachaScheduling", schedule.GachaSchedulingId);
  // The table's name goes before the one sent by the service.
  tab->Name = row ? row->GetStringOrDefault("Name") : schedule.Name;
  if (schedule.CloseUtcTime) tab->EndTime = schedule.CloseUtcTime->ToLocalTime();
  tab->QuorraPos = ZelkorUtil::ToVector3(schedule.QuorraPos), tab->QuorraScale = ZelkorUtil::ToVector3(schedule.QuorraScale);
  // A target that can't be parsed is logged and costs the tab only its target, not the whole list.
  // It has to have two parts, table and row name.
  try {
    const Seq<Str> target = schedule.MainTarget.empty() ? Seq<Str>{empty} : Util::StringParserNew::ToStringArray(schedule.MainTarget);
    if (target.size() == 2) tab->MainTarget = FindRow(target[0], target[1]);
  } catch (const std::exception& error) {
    Logger::Log::Error("UIElement_LootBox", "{0}: {1}", schedule.MainTarget, error.what());
  }
  // An unknown table or an id without a row is left out, so a tab may end up with no boxes.
  if (IES::IESTableManager::Contains(schedule.GachaType))
    for (const int32_t id : schedule.BoxList)
      if (const auto box = GetClass(schedule.GachaType, id)) tab->LootShopList.Add(box);
  return tab;
}

}  // namespace ViewModel
