// Turning items into others: crafting, recycling and opening boxes. What boxes hold is the
// stand-in's own; the ids are those of the game's items.
#include <algorithm>
#include <map>

#include "foundation/Util/RAND.h"
#include "foundation/Util/StringParserNew.h"
#include "rules/PureFormula/ItemUtil.h"
#include "services/LocalServices/Rules.h"

namespace LocalServices {

using namespace WebGameService::Contracts;
using namespace WebGameService::Contracts::Models::Persistency;

static constexpr int32_t kOre = 40, kBox = 60;
static constexpr int32_t kMoneyInBox = 3;  // beside an ore

// Draws one of the recipe's items, by their chances in 1/10000; the last one if they don't add up, and 0 if it has none.
static int32_t DrawResult(const GameData& data, const GameData::Row& recipe) {
  const GameData::Row* result = nullptr;
  int32_t drawn = Util::RAND::RangeInt(0, 10000);
  for (const auto* row : data.OfCategory("CraftResult", recipe.Text("CraftResult"))) {
    result = data.Find("Item", row->Text("RewardClassName"));
    if ((drawn -= row->Int("Probability")) < 0) break;
  }
  return result ? result->ClassId : 0;
}

// One of a box's rewards, by their weights.
template <class Rows>
static const GameData::Row* DrawReward(const Rows& offered) {
  int32_t sum = 0;
  for (const auto* row : offered) sum += row->Int("Weight", 1);
  int32_t drawn = Util::RAND::RangeInt(0, sum);
  for (const auto* row : offered)
    if ((drawn -= row->Int("Weight", 1)) < 0) return row;
  return offered.back();
}

void WebGameServer::AddCraftRules() {
  // Once for each recipe of a category that the family knows.
  const auto rewardFirst = [this](Account& account, const GameData::Row& recipe, CharItemCraft::Response& answer) {
    const auto* category = options_.Data.Find("CraftCategory", recipe.Category);
    auto* known = category ? Find(account.Family.CraftCategories, category->ClassId, &DbCraftInfo::CraftCategory) : nullptr;
    if (!known || known->FirstRewardCraft.Contains(recipe.ClassName)) return;
    known->FirstRewardCraft.Add(recipe.ClassName);
    answer.FirstReward = true;

    const auto [name, count] = Util::StringParserNew::ToStringInt(recipe.Text("RewardItem"));
    if (const auto* item = options_.Data.Find("Item", name)) {
      Gain(account, item->ClassId, count, answer.CreatedRewardItems, answer.UpdatedRewardItems);
      answer.FirstRewardItems = {item->ClassId};
    }
    answer.FirstRewardJobExp = recipe.Int("RewardJobExp");
    answer.CurrentJobExp = GainJobExp(account, options_.Data, answer.FirstRewardJobExp);
  };
  On<CharItemCraft>([this, rewardFirst](Account& account, const CharItemCraft& request) {
    using enum CharItemCraft::Response::ResultCode;
    CharItemCraft::Response answer;
    answer.Result = Failed;
    answer.GameMoney = account.Family.CurrentGameMoney;
    const auto* recipe = options_.Data.Find("Craft", request.CraftName);
    if (!recipe || !DrawResult(options_.Data, *recipe) || request.CraftCount < 1) return answer;

    std::map<int32_t, int64_t> needs;
    for (int n = 1;; ++n) {
      const std::string column = "Material" + std::to_string(n);
      const auto* material = options_.Data.Find("Item", recipe->Text(column));
      if (!material) break;
      needs[material->ClassId] += int64_t{recipe->Int(column + "Count")} * request.CraftCount;
    }
    Dict<uint64_t, int32_t> taken{empty};
    for (const DbItemObject& item : account.Player().Items) {
      const auto need = needs.find(item.ClassId);
      if (need == needs.end() || need->second == 0) continue;
      need->second -= taken.Set(item.Guid, static_cast<int32_t>(std::min<int64_t>(item.StackCount(), need->second)));
    }
    const int64_t price = int64_t{recipe->Int("CostGameMoney")} * request.CraftCount;
    const bool isMissing = std::ranges::any_of(needs, [](const auto& need) { return need.second > 0; });
    answer.Result = isMissing ? FailedNotEnoughMaterial : answer.GameMoney < price ? FailedNotEnoughGold : Success;
    if (answer.Result != Success) return answer;

    std::map<int32_t, int32_t> results;
    for (int32_t i = 0; i < request.CraftCount; ++i) ++results[DrawResult(options_.Data, *recipe)];
    Pay(account, static_cast<int32_t>(price));
    answer.GameMoney = account.Family.CurrentGameMoney;
    for (const auto& [guid, count] : taken) {
      TakeItem(account, guid, count);
      const DbItemObject* left = FindItem(account, guid);
      answer.ResultMatCounts.Set(guid, left ? left->StackCount() : 0);
    }
    Seq<DbItemObject> updated(empty);
    for (const auto& [item, count] : results) Gain(account, item, count, answer.CreatedResultItems, updated);
    for (const DbItemObject& item : updated) answer.UpdatedResultItems.Set(item.Guid, item.StackCount());
    rewardFirst(account, *recipe, answer);
    // Enchanting gives what somebody has made other options than what was found.
    for (DbItemObject& made : answer.CreatedResultItems.Edit())
      if (const auto* row = options_.Data.Find("Item", made.ClassId); row && PureFormula::ItemUtil::IsAbleToEnchant(row->Text("Group"))) {
        made.Props.Set("Born", 1);
        FindItem(account, made.Guid)->Props = made.Props;
      }
    return answer;
  });
  // Each becomes what its row says ("AlderBark:2"), or an ore. All or nothing.
  On<CharItemRecycle>([this](Account& account, const CharItemRecycle& request) {
    using enum CharItemRecycle::Response::ErrorCode;
    CharItemRecycle::Response answer;
    const Seq<DbItemObject> before = account.Player().Items.Copy();
    std::map<int32_t, int32_t> gained;
    for (const CharItemModel& each : request.Items) {
      const DbItemObject* item = FindItem(account, each.Guid);
      const auto* row = item ? options_.Data.Find("Item", item->ClassId) : nullptr;
      answer.Error = !item ? NotFoundItem : item->ClassId == kOre ? InvalidItem : each.Count < 1 ? InvalidRequest : Ok;
      if (answer.Error == Ok && !TakeItem(account, each.Guid, each.Count)) answer.Error = NotEnoughCount;
      if (answer.Error != Ok) {
        account.Player().Items = before;
        return answer;
      }
      const auto [name, count] = Util::StringParserNew::ToStringInt(row ? Str(row->Text("RecycleItem")) : Str(""));
      const auto* material = name.empty() ? nullptr : options_.Data.Find("Item", name.view());
      gained[material ? material->ClassId : kOre] += each.Count * (material ? std::max(count, 1) : 1);
    }
    for (const CharItemModel& each : request.Items) {
      if (const DbItemObject* left = FindItem(account, each.Guid)) {
        answer.UpdateItems.Add(*left);
      } else {
        answer.DeleteItems.Add(each.Guid);
      }
    }
    for (const auto& [material, count] : gained) Gain(account, material, count, answer.CreateItems, answer.UpdateItems);
    return answer;
  });

  // Usual ones have an ore and money, others all that is in them, what the player chooses, or one thing by chance.
  const auto open = [this]<class Answer>(Account& account, uint64_t guid, bool all, const Seq<int32_t>& choices, Answer answer) {
    using Code = typename Answer::ErrorCode;
    const DbItemObject* box = FindItem(account, guid);
    const auto* row = box ? options_.Data.Find("Item", box->ClassId) : nullptr;
    const auto offered = options_.Data.OfCategory("ItemBoxGroupChoice", row ? row->Text("ItemBoxGroupChoice") : "-");
    const bool isChoice = row && row->Text("BoxKind") == "Choice", isLucky = row && row->Text("BoxKind") == "Probability";
    const auto isWasted = [&](const GameData::Row* reward) {
      const auto* fellow = reward->Text("RewardType") == "Fellow" ? options_.Data.Find("Fellow", reward->Text("RewardClassName")) : nullptr;
      return fellow && choices.Contains(reward->Int("Index")) && Find(account.Family.FamilyFellows, fellow->ClassId, &FellowData::ClassId);
    };
    const bool isOpened = offered.empty() ? box && box->ClassId == kBox
                          : isChoice      ? !all && static_cast<int32_t>(choices.size()) == row->Int("ItemBoxGroupChoiceCount") &&
                                           std::ranges::none_of(offered, isWasted)
                                     : true;
    answer.Error = !box ? Code::FailedNotFoundItem : !isOpened ? Code::FailedUsable : Code::Success;
    if (answer.Error != Code::Success) return answer;
    const int32_t count = all ? box->StackCount() : 1;
    TakeItem(account, guid, count);
    const DbItemObject* left = FindItem(account, guid);
    auto& changed = left ? answer.UpdatedItem : answer.DeletedItem;
    changed = left ? Ref<DbIESObject>::New(*left) : Ref<DbIESObject>::New();
    changed->Guid = guid;
    const auto give = [&](int32_t item, std::string_view name, int32_t number) {
      Gain(account, item, number, answer.CreatedDropItem, answer.UpdatedDropItem);
      answer.RewardItemDic.Set(name, number);
    };
    std::map<const GameData::Row*, int32_t> drawn;  // how often
    for (int32_t i = 0; isLucky && i < count; ++i) ++drawn[DrawReward(offered)];
    for (const auto* reward : offered) {
      const int32_t times = isLucky ? drawn[reward] : !isChoice ? count : choices.Contains(reward->Int("Index")) ? 1 : 0;
      if (times == 0) continue;
      const auto* item = options_.Data.Find("Item", reward->Text("RewardClassName"));
      const int32_t number = reward->Int("RewardCount", 1) * times;
      if (reward->Text("RewardType") == "GameMoney") answer.RewardGameMoney += number;
      if (item) give(item->ClassId, item->ClassName, number);
      const auto* fellow = reward->Text("RewardType") == "Fellow" ? options_.Data.Find("Fellow", reward->Text("RewardClassName")) : nullptr;
      if (fellow && !Find(account.Family.FamilyFellows, fellow->ClassId, &FellowData::ClassId))
        answer.FellowDataList.Add(account.Family.FamilyFellows.Add({.ClassId = fellow->ClassId, .Level = 1, .Rank = 1, .Stamina = 100}));
      const auto* companion =
          reward->Text("RewardType") == "Companion" ? options_.Data.Find("Companion", reward->Text("RewardClassName")) : nullptr;
      if (companion && !Find(account.Family.FamilyCompanions, companion->ClassId, &DbCompanionInfo::ClassId)) {
        DbCompanionInfo& joined = FindOrAdd(account.Family.FamilyCompanions, companion->ClassId, &DbCompanionInfo::ClassId);
        joined.Level = 1;
        if (answer.CompanionDataList.IsNull()) answer.CompanionDataList = Seq<DbCompanionInfo>{empty};
        answer.CompanionDataList.Add(joined);
      }
    }
    if (offered.empty()) {
      give(kOre, "Ore", count);
      answer.RewardGameMoney = kMoneyInBox * count;
    }
    answer.CurrentGameMoney = account.Family.CurrentGameMoney += answer.RewardGameMoney;
    return answer;
  };
  On<CharItemUse>([open](Account& account, const CharItemUse& request) {
    return open(account, request.ItemGuid, false, request.Choices, CharItemUse::Response());
  });
  On<CharItemUseAll>([open](Account& account, const CharItemUseAll& request) {
    return open(account, request.ItemGuid, true, {}, CharItemUseAll::Response());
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
