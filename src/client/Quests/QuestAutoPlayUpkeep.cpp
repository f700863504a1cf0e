// Tasks of automatic play that run at intervals to keep the character fit.
#include <algorithm>

#include "base/Format.h"
#include "base/Numbers.h"
#include "base/Promise.h"
#include "base/Text.h"
#include "client/Account/Character.h"
#include "client/Account/CharacterInstances.h"
#include "client/Account/DailyContents.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/FamilyInventories.h"
#include "client/Account/FellowInventory.h"
#include "client/Account/ItemInventory.h"
#include "client/Control/ItemHelper.h"
#include "client/Quests/QuestAutoPlayScript.h"
#include "client/Session/Client.h"
#include "client/Session/ZoneRequests.h"
#include "client/Web/ContentsRequests.h"
#include "client/Web/MailRequests.h"
#include "client/World/FieldMap.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Util/Time.h"
#include "rules/PureFormula/DailyEventUtil.h"
#include "rules/PureFormula/ItemStats.h"
#include "rules/PureFormula/ItemUtil.h"
#include "rules/PureFormula/Pure.h"
#include "rules/ServiceCommon/Mail.h"

namespace ClientLib::Behaviors {

using IES::IESTableManager::GetClass;

namespace {

// Below this count CheckUnusableItems sells nothing, however many spare items there are.
constexpr int32_t kSellingFrom = 40;  // items
// Counts different items over all categories together, as each one goes into the request with an
// amount of 1.
constexpr size_t kMaxMaterials = 6;

using Groups = OrderedMap<Str, std::vector<Ref<ItemInstance>>>;

// What a player buys to use it or to look good in it.
bool IsForUseOrLooks(const ItemInstance& item) {
  using namespace PureFormula::ItemUtil;
  // Keeps an item from being sold in CheckUnusableItems. CheckAbleToItemLevelUp doesn't ask this
  // and goes by IsLevelUpMaterials instead.
  return IsConsumable(item) || IsCostume(item) || item.GetStringOrDefault("ItemType") == "Consume";
}
int32_t OverAllPoint(const ItemInstance& item) { return item.GetIntOrDefault("OverAllPoint"); }

}  // namespace

// Picks the best item of each SubCategory among those that the current job can wear or that count
// as valuable for it. The other checks use the result both as candidates for levelling and as the
// list of what must not be used up or sold.
QuestAutoPlayScript::Valuables QuestAutoPlayScript::QueryValuableEquipments() const {
  const auto job = client_.Character->Job();
  // Pairs compare by Grade first, and OverAllPoint decides only between equal grades: (3, 100)
  // ranks above (2, 900).
  const auto rank = [](const ItemInstance& item) { return std::pair(item.GetIntOrDefault("Grade"), OverAllPoint(item)); };
  Valuables best;
  for (const auto& item : *client_.ItemInventory) {
    if (!item->CanEquip() || !(ItemHelper::IsAvailableEquip(item.get(), job) || ItemHelper::IsValuableEquipments(item.get(), job)))
      continue;
    // A new SubCategory starts with an empty reference, which the next line fills at once. No
    // entry stays empty, and CheckAbleToItemLevelUp relies on that when it reads the levels.
    Ref<ItemInstance>& held = best[item->GetStringOrDefault("SubCategory")];
    // Of two items with the same rank, the one that comes first in the inventory stays.
    if (!held || rank(*item) > rank(*held)) held = item;
  }
  return best;
}

// Neither worn nor valuable.
bool QuestAutoPlayScript::IsSpare(const ItemInstance& item, const Valuables& valuables) const {
  // Worn items are matched by handle, valuable ones by address. The valuables must therefore hold
  // the very instances of the inventory, as QueryValuableEquipments returns them, and not copies.
  return std::ranges::none_of(client_.Character->EquipSlots(), [&](const auto& slot) { return slot.second == item.Handle; }) &&
         std::ranges::none_of(valuables, [&](const auto& entry) { return entry.second.get() == &item; });
}

// The price depends on the material that is used up, not on the item that gains the level. Without
// the table it counts as 0, and then the number of materials is what limits a request as long as
// the player has any money.
int32_t QuestAutoPlayScript::LevelUpCost(const ItemInstance& material) {
  const auto table = IES::IESTableManager::GetTable("ItemLevelUpReward");
  return table ? ToInt(PureFormula::Pure::CalcItemLevelUpCostGameMoney(material.Level(), material.GetIntOrDefault("Grade"),
                                                                       PureFormula::ItemUtil::ConvertToCategory(material), *table))
               : 0;
}

// Feeds spare items to the valuable item with the lowest level. True means that a request has been
// sent, false that nothing was to be done.
bool QuestAutoPlayScript::CheckAbleToItemLevelUp() {
  if (!client_.FamilyData->GetBool("Unlock_ItemLevelUp")) return false;
  const Valuables valuables = QueryValuableEquipments();
  Ref<ItemInstance> target;
  // Items at their maximum level are left out. Among equal levels the first one in the order of
  // the valuables wins. The target is itself one of the valuables, so IsSpare keeps it from
  // becoming its own material.
  for (const auto& [kind, item] : valuables)
    if (item->Level() < PureFormula::ItemUtil::GetMaxLevel(*item) && (!target || item->Level() < target->Level())) target = item;
  if (!target) return false;

  Groups groups;
  for (const auto& item : *client_.ItemInventory)
    if (!Contains(item->Category(), "Test") && PureFormula::ItemUtil::IsLevelUpMaterials(*item, item->Category()) &&
        IsSpare(*item, valuables))
      groups[item->Category()].push_back(item);
  Dict<int32_t, int32_t> materials;
  int64_t total = 0;
  for (auto& [category, items] : groups) {
    std::ranges::stable_sort(items, {}, [](const auto& item) { return item->ClassId(); });
    // After the sort this is the item with the highest ClassId. A list comes into being only with
    // its first item, so there is one to take off; a category with a single item gives no
    // material.
    items.pop_back();  // one of each kind stays
    for (const auto& item : items) {
      const int64_t sum = total + LevelUpCost(*item);
      // The sum has to stay below the player's money: with 1000 in hand and 600 planned, a cost of
      // 399 is accepted and one of 400 is not. The break ends only this category, so a cheaper
      // material of a later one can still be added.
      if (materials.size() == kMaxMaterials || sum >= client_.FamilyData->GameMoney) break;
      total = sum;
      materials.Set(item->Handle, 1);
    }
  }
  if (materials.empty()) return false;
  ReqZoneItemLevelUp(client_, target->Handle, materials);
  return true;
}

// Makes room in a well-filled inventory by selling at most one stack of each category per call.
// What is left over waits for later calls.
bool QuestAutoPlayScript::CheckUnusableItems() {
  if (client_.ItemInventory->Count() < kSellingFrom) return false;
  const Valuables valuables = QueryValuableEquipments();
  Groups groups;
  for (const auto& item : *client_.ItemInventory) {
    const Str& category = item->Category();
    // Only full stacks qualify, so a stack that is still growing is kept. An item that doesn't
    // stack, with a maximum of 1, counts as full.
    if (category != "BossCard" && !Contains(category, "Test") && item->StackCount() >= item->MaxStackCount() && !IsForUseOrLooks(*item) &&
        IsSpare(*item, valuables))
      groups[category].push_back(item);
  }
  Dict<int32_t, int32_t> sold;
  for (const auto& [category, items] : groups) {
    // Five full stacks of a material category are kept: with 5 nothing is sold, with 6 one goes.
    // For other categories the limit is 0, so a single stack is enough.
    if (items.size() <= (Contains(category, "Material") ? 5u : 0u)) continue;
    // The lowest ClassId decides here; no price is read.
    const auto& cheapest = *std::ranges::min_element(items, {}, [](const auto& item) { return item->ClassId(); });
    sold.Set(cheapest->Handle, cheapest->StackCount());
  }
  if (sold.empty()) return false;
  ReqZoneItemsSell(client_, sold);
  return true;
}

// Levels the jobs evenly by changing to the one with the lowest level. With levels 12, 9 and 30
// and a maximum of 30, the job at 30 is left out and the one at 9 is chosen.
bool QuestAutoPlayScript::CheckJobChange() {
  const auto current = client_.Character->Job();
  if (client_.Character->Jobs().size() < 2 || !current) return false;
  Ref<JobInstance> lowest;
  for (const auto& job : client_.Character->Jobs())
    if (job->JobLevel() < job->GetIntOrDefault("JobMaxLevel", 30) && (!lowest || job->JobLevel() < lowest->JobLevel())) lowest = job;
  // Nothing is sent if all jobs are at their maximum or the lowest is already the current one.
  if (!lowest || lowest.get() == current.get()) return false;
  ReqZoneJobChange(client_, lowest->Handle);
  return true;
}

// Finds for each slot the item with the most points that beats what is worn there, then sends one
// request per slot. An item is considered only for the first slot of its range.
bool QuestAutoPlayScript::CheckAbleToItemEquipments() {
  const auto job = client_.Character->Job();
  OrderedMap<int32_t, Ref<ItemInstance>> better;  // by slot
  for (const auto& item : *client_.ItemInventory) {
    const int32_t point = OverAllPoint(*item), slot = item->EquipSlotRange.min;
    if (!item->CanEquip() || point < 1 || !ItemHelper::IsAvailableEquip(item.get(), job)) continue;
    const int32_t* worn = client_.Character->EquipSlots().Find(slot);
    const Ref<ItemInstance> other = worn ? client_.ItemInventory->FindByHandle(*worn) : nullptr;
    // Equal points are no reason to change, which keeps two items of the same worth from replacing
    // each other on every call.
    if (other && (other == item || OverAllPoint(*other) >= point)) continue;
    Ref<ItemInstance>& best = better[slot];
    if (!best || point > OverAllPoint(*best)) best = item;
  }
  // A weapon for both hands leaves none for a shield.
  const int32_t* held = client_.Character->EquipSlots().Find(0);
  // The weapon that will be held counts: the new one if slot 0 is to change, otherwise the one
  // worn now. The test with contains comes first because better[0] would add an empty entry, which
  // the loop below would then dereference.
  const auto weapon = better.contains(0) ? better[0] : held ? client_.ItemInventory->FindByHandle(*held) : nullptr;
  if (weapon && PureFormula::ItemUtil::IsTHWeapon(*weapon)) better.Remove(1);
  for (const auto& [slot, item] : better) ReqZoneItemEquip(client_, item->Handle, slot);
  return !better.empty();
}

bool QuestAutoPlayScript::CheckConsumeCategoryItems() {
  static constexpr std::string_view kCategories[] = {"Dungeon_ExchangeTickets", "Box", "Box_Contents"};
  // The search ends at the first item for which Consume returns true, so later items wait for
  // another call.
  return std::ranges::any_of(*client_.ItemInventory,
                             [&](const auto& item) { return std::ranges::count(kCategories, item->Category().view()) && Consume(*item); });
}

bool QuestAutoPlayScript::CheckPlayerDead() {
  if (client_.Player->IsAlive()) return false;
  if (client_.ItemInventory->GetStackCountByClassName("Soul_Crystal") > 0) return ReqZoneResurrectChoice(client_, "1", true);
  Order("@@createitem 84001 20");
  return false;
}

// Kupoles and fellows.

bool QuestAutoPlayScript::CheckVidaruEquip() {
  const auto& vidarus = client_.FamilyData->FamilyVidarus;
  // The test for an empty list must come before max_element, whose result is dereferenced below.
  if (client_.Player->EquipVidaruId || vidarus.empty()) return false;
  // The highest ClassId is taken as the best choice.
  ReqVidaruEquip(client_, std::ranges::max_element(vidarus, {}, &Family::FamilyInfo::VidaruInfo::ClassId)->ClassId);
  return true;
}

// Summons the unlocked fellow with the most stamina, and only while none is out. Stamina is
// therefore restored here just after a summon, not for a fellow that is already out.
bool QuestAutoPlayScript::CheckFellowSummon() {
  const auto& fellows = client_.FamilyData->Fellows->All();
  if (client_.FamilyData->Fellows->EquipFellowHandle()) return false;
  const Family::FellowItem* fittest = nullptr;
  for (const auto& [id, fellow] : fellows)
    if (!fellow->Locked() && (!fittest || fellow->Stamina() > fittest->Stamina())) fittest = fellow.get();
  if (!fittest) return false;
  ReqFellowSummon(client_, fittest->ClassId());
  // A fellow with 50 gets no item, one with 49 does.
  if (fittest->Stamina() > 49) return true;
  for (const auto& [id, item] : client_.FamilyData->FamilyItems->All()) {
    const auto row = item.Count > 0 ? GetClass("FamilyItem", id) : nullptr;
    if (!row || row->Category() != "Fellow_Stamina") continue;
    ReqFellowStaminaRecoveryByItem(client_, fittest->ClassId(), id);
    // One item per summon, the first that fits in the order of the family's items.
    break;
  }
  return true;
}

// Rewards.

bool QuestAutoPlayScript::CheckAchievementRewards() { return client_.FamilyData->GetBool("Unlock_Achievement"); }
bool QuestAutoPlayScript::CheckFieldAchievementRewards() {
  return client_.FamilyData->GetBool("Unlock_FieldAchievement") && !client_.CurrentFieldMap->IsDungeon();
}

bool QuestAutoPlayScript::CheckDailyEventRewards() {
  if (!client_.FamilyData->GetBool("Unlock_Event") || !client_.IsAuthorized()) return false;
  // The answer comes later, so the method's result says only that the list was asked for. The
  // callback refers to the client and not to this script.
  WebReqDailyEventsList(client_).Then([&client = client_](const auto& events) {
    const DateTime now = DateTime::Now();
    for (const auto& status : events) {
      const auto row = GetClass("DailyEvents", status.EventId);
      // The difference is added to the present time to get the day of the last clearing, and an
      // event cleared today is skipped. At 10:00, -3600 seconds gives 09:00 today and is skipped;
      // -39600 gives 23:00 yesterday and goes on.
      if (!row || !PureFormula::DailyEventUtil::IsOpen(*row) || now.AddSeconds(status.ClearTimeDiffSec).Date() == now.Date()) continue;
      const Str type = row->GetStringOrDefault("EventType");
      if (type == "Period" || type == "Continuous") ReqZoneCheckEvent(client, row->ClassId());
    }
  });
  return true;
}

bool QuestAutoPlayScript::CheckCharacterMails() {
  if (!client_.IsAuthorized()) return false;
  // The ids of all listed mails are gathered first and then fetched with one request.
  WebReqCharacterMailList(client_, 0).Then([&client = client_](const auto& answer) {
    Seq<uint64_t> mails{empty};
    for (const auto& mail : answer.MailList) mails.Add(mail.MailGuid);
    ReqZoneRecvMails(client, mails);
  });
  return true;
}

// Until it has an answer, once a minute.
void QuestAutoPlayScript::QueryCashShop_Consume() {
  const double now = Util::Time::GetBootTime();
  if (!cashShopConsumeList_.empty() || now < nextShopQuery_ || !client_.IsAuthorized()) return;
  // Set before the request goes out, so that calls made while the answer is pending don't ask
  // again: asked at 100, the next try is at 160 at the earliest. An empty list counts as no answer
  // and leads to another try.
  nextShopQuery_ = now + 60;
  // The callback writes to this script, which must still exist when the answer arrives.
  WebReqShopOpen(client_, "CashShop_Consume").Then([this](const auto& answer) { cashShopConsumeList_ = answer.ItemList; });
}

}  // namespace ClientLib::Behaviors
