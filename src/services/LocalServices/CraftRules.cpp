// What becomes other items: materials, what is recycled, and boxes. The tables here are the
// stand-in's own; their ids are those of the game's items.
#include <algorithm>

#include "services/LocalServices/Rules.h"

namespace LocalServices {

using namespace WebGameService::Contracts;
using namespace WebGameService::Contracts::Models::Persistency;

struct Recipe {
  std::string_view Name;
  int32_t MaterialId, MaterialCount, Money, ResultId;
};
static constexpr int32_t kOre = 40, kPotion = 50, kBox = 60;
static constexpr Recipe kRecipes[] = {{"Potion", kOre, 2, 5, kPotion}};
static constexpr int32_t kMoneyInBox = 3;  // beside an ore
static constexpr int32_t kLootBox = 1;     // has an ore, for money

void WebGameServer::AddCraftRules() {
  const auto gain = [this](Account& account, int32_t classId, int32_t count, Seq<DbItemObject>& created, Seq<DbItemObject>& updated) {
    Gain(account, classId, count, created, updated);
  };
  On<CharItemCraft>([gain](Account& account, const CharItemCraft& request) {
    using enum CharItemCraft::Response::ResultCode;
    CharItemCraft::Response answer;
    answer.Result = Failed;
    answer.GameMoney = account.Family.CurrentGameMoney;
    const auto* recipe = std::ranges::find(kRecipes, request.CraftName.view(), &Recipe::Name);
    if (recipe == std::end(kRecipes) || request.CraftCount < 1) return answer;

    const int64_t price = int64_t{recipe->Money} * request.CraftCount;
    int64_t missing = int64_t{recipe->MaterialCount} * request.CraftCount;
    Dict<uint64_t, int32_t> taken{empty};
    for (const DbItemObject& item : account.Player().Items) {
      if (item.ClassId != recipe->MaterialId || missing == 0) continue;
      missing -= taken.Set(item.Guid, static_cast<int32_t>(std::min<int64_t>(item.StackCount(), missing)));
    }
    answer.Result = missing > 0 ? FailedNotEnoughMaterial : answer.GameMoney < price ? FailedNotEnoughGold : Success;
    if (answer.Result != Success) return answer;

    Pay(account, static_cast<int32_t>(price));
    answer.GameMoney = account.Family.CurrentGameMoney;
    for (const auto& [guid, count] : taken) {
      TakeItem(account, guid, count);
      const DbItemObject* left = FindItem(account, guid);
      answer.ResultMatCounts.Set(guid, left ? left->StackCount() : 0);
    }
    Seq<DbItemObject> updated(empty);
    gain(account, recipe->ResultId, request.CraftCount, answer.CreatedResultItems, updated);
    for (const DbItemObject& item : updated) answer.UpdatedResultItems.Set(item.Guid, item.StackCount());
    return answer;
  });
  // Each becomes an ore. All or nothing.
  On<CharItemRecycle>([gain](Account& account, const CharItemRecycle& request) {
    using enum CharItemRecycle::Response::ErrorCode;
    CharItemRecycle::Response answer;
    const Seq<DbItemObject> before = account.Player().Items.Copy();
    int32_t count = 0;
    for (const CharItemModel& each : request.Items) {
      const DbItemObject* item = FindItem(account, each.Guid);
      answer.Error = !item ? NotFoundItem : item->ClassId == kOre ? InvalidItem : each.Count < 1 ? InvalidRequest : Ok;
      if (answer.Error == Ok && !TakeItem(account, each.Guid, each.Count)) answer.Error = NotEnoughCount;
      if (answer.Error != Ok) {
        account.Player().Items = before;
        return answer;
      }
      count += each.Count;
    }
    for (const CharItemModel& each : request.Items) {
      if (const DbItemObject* left = FindItem(account, each.Guid)) {
        answer.UpdateItems.Add(*left);
      } else {
        answer.DeleteItems.Add(each.Guid);
      }
    }
    gain(account, kOre, count, answer.CreateItems, answer.UpdateItems);
    return answer;
  });

  const auto open = [gain]<class Answer>(Account& account, uint64_t guid, bool all, Answer answer) {
    using Code = typename Answer::ErrorCode;
    const DbItemObject* box = FindItem(account, guid);
    answer.Error = !box ? Code::FailedNotFoundItem : box->ClassId != kBox ? Code::FailedUsable : Code::Success;
    if (answer.Error != Code::Success) return answer;
    const int32_t count = all ? box->StackCount() : 1;
    TakeItem(account, guid, count);
    const DbItemObject* left = FindItem(account, guid);
    auto& changed = left ? answer.UpdatedItem : answer.DeletedItem;
    changed = left ? Ref<DbIESObject>::New(*left) : Ref<DbIESObject>::New();
    changed->Guid = guid;
    gain(account, kOre, count, answer.CreatedDropItem, answer.UpdatedDropItem);
    answer.RewardItemDic.Set("Ore", count);
    answer.RewardGameMoney = kMoneyInBox * count;
    answer.CurrentGameMoney = account.Family.CurrentGameMoney += answer.RewardGameMoney;
    return answer;
  };
  On<CharItemUse>(
      [open](Account& account, const CharItemUse& request) { return open(account, request.ItemGuid, false, CharItemUse::Response()); });
  On<CharItemUseAll>([open](Account& account, const CharItemUseAll& request) {
    return open(account, request.ItemGuid, true, CharItemUseAll::Response());
  });
  On<LootBoxRequest>([gain](Account& account, const LootBoxRequest& request) {
    using enum LootBoxRequest::Response::ResultCode;
    LootBoxRequest::Response answer;
    answer.Result = request.LootBoxId != kLootBox ? InvalidRequest : Pay(account) ? Success : NotEnoughGamemoney;
    answer.CurrentGameMoney = account.Family.CurrentGameMoney;
    if (answer.Result != Success) return answer;
    gain(account, kOre, 1, answer.Created, answer.Updated);
    answer.Rewarded = {kOre};
    return answer;
  });

  // Whether the target is bound, the game's tables say: the zone has looked. The answer can
  // only tell that the key is gone, so one of a stack opens nothing.
  On<CharItemBindUnlock>([](Account& account, const CharItemBindUnlock& request) {
    using enum CharItemBindUnlock::Response::ErrorCode;
    CharItemBindUnlock::Response answer;
    const DbItemObject* key = FindItem(account, request.UnlockItemGuid);
    DbItemObject* target = FindItem(account, request.TargetItemGuid);
    answer.Error = !key || !target ? NotFoundItem : key == target || key->StackCount() != 1 ? NotMatchItem : Ok;
    if (answer.Error != Ok) return answer;
    answer.UpdatedKey = target->GetOrDefault("BindOnFamily", 0) ? "BindOnFamily" : "BindOnChar";
    target->Props.Set(answer.UpdatedKey, answer.UpdatedValue);
    answer.UpdatedItemGuid = request.TargetItemGuid;
    answer.DeletedItemGuid = request.UnlockItemGuid;
    RemoveItem(account, request.UnlockItemGuid);
    return answer;
  });
}

}  // namespace LocalServices
