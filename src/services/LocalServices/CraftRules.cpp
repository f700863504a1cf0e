// Turning items into others: crafting, taking apart and opening boxes.
#include <algorithm>
#include <functional>
#include <map>

#include "foundation/Util/RAND.h"
#include "rules/PureFormula/ItemUtil.h"
#include "rules/ServiceCommon/MailUtil.h"
#include "services/LocalServices/Rules.h"

namespace LocalServices {

using namespace WebGameService::Contracts;
using namespace WebGameService::Contracts::Models::Persistency;
using Row = GameData::Row;
using enum GoodsKind;

// Draws one of the recipe's items, by their chances in 1/10000; the last one if they don't add up, and 0 if it has none.
static int32_t DrawResult(const GameData& data, const Row& recipe) {
  const Row* result = nullptr;
  int32_t drawn = Util::RAND::RangeInt(0, 10000);
  for (const Row* row : data.OfCategory("CraftResult", recipe.Text("CraftResult"))) {
    result = data.Find("Item", row->Text("RewardClassName"));
    // Each chance is taken off the drawn number until it falls below 0. With chances of 7000 and
    // 3000, a draw of 6999 gives -1 at the first row, while 7500 leaves 500 and then -2500 at the
    // second.
    if ((drawn -= row->Int("Probability")) < 0) break;
  }
  // Also 0 if the row drawn names an item that isn't in the data, so callers have to treat 0 as no
  // result.
  return result ? result->ClassId : 0;
}

// Nobody can pay it in a material that there isn't.
static Price PriceOfOne(const GameData& data, const Row& recipe) {
  Price price = PriceOf(data, recipe);
  // Materials are read from "Material1" upwards, and the first empty column ends the list, so a
  // gap in the numbering would drop whatever comes after it.
  for (int n = 1;; ++n) {
    const std::string column = "Material" + std::to_string(n);
    if (recipe.Text(column).empty()) return price;
    const Row* material = data.Find("Item", recipe.Text(column));
    // An unknown material is asked for as one piece of class 0, whatever its count column says; a
    // count of 0 there would make it free.
    price += {.Items = {{material ? material->ClassId : 0, material ? recipe.Int(column + "Count") : 1}}};
  }
}

// One of a box's rewards, by their weights.
static const Row* DrawReward(const std::vector<const Row*>& offered) {
  // The list must not be empty, because the fallback is its last entry; ContentsOf sees to that. A
  // row without a weight counts as 1, so weights of 1 and 3 make a sum of 4, where a draw of 0
  // takes the first row and 1 to 3 the second.
  int32_t sum = 0;
  for (const Row* row : offered) sum += row->Int("Weight", 1);
  int32_t drawn = Util::RAND::RangeInt(0, sum);
  for (const Row* row : offered)
    if ((drawn -= row->Int("Weight", 1)) < 0) return row;
  return offered.back();
}

// What comes out of so many boxes of that kind: all that is in them, what the player has chosen, or one thing of each by chance. Nothing
// if he has chosen too much or too little, or would get what he can't have twice.
static Goods ContentsOf(Account& account, const GameData& data, const Row& box, int32_t count, Seq<int32_t> choices) {
  const std::string_view kind = box.Text("BoxKind");
  // The kind is also the end of the column's name: a "Choice" box has its rewards in the group
  // that "ItemBoxGroupChoice" names.
  const std::string group = "ItemBoxGroup" + std::string(kind);
  std::vector<const Row*> offered;
  if (!box.Text(group).empty()) offered = data.OfCategory(group, box.Text(group));
  // Taken before the list is thinned out below, so that it is limited by what the box offers and
  // not by what was chosen.
  const size_t wanted = std::min<size_t>(offered.size(), box.Int("ItemBoxGroupChoiceCount"));
  const auto brings = [&](const Row* row) { return Brings(account, data, TypedRewardOf(data, *row)); };
  // Whoever has all the fellows that a letter names chooses none of them: it brings what the first one still needs.
  if (kind == "Choice" && choices.empty() &&
      std::ranges::all_of(offered, [](const Row* row) { return row->Text("RewardType") == "Fellow"; }))
    if (const auto first = std::ranges::find_if(offered, brings); first != offered.end()) choices = {(*first)->Int("Index")};
  if (kind == "Choice") std::erase_if(offered, [&](const Row* row) { return !choices.Contains(row->Int("Index")); });
  // An "All" box keeps rewards that bring nothing, and a "Probability" box loses them before the
  // draw, so the chances are shared among the rest. For "Choice" the list is already down to the
  // chosen rows, and a single useless one refuses the box.
  const size_t useless = kind == "All" ? 0 : std::erase_if(offered, std::not_fn(brings));
  Goods goods;
  // Both sizes are compared because either alone can mislead: with two wanted, choices of 1 and 1
  // have the right length but leave one row. An empty list has to stop here, before DrawReward.
  if (offered.empty() || (kind == "Choice" && (useless > 0 || offered.size() != wanted || choices.size() != wanted))) return goods;
  // Each box gets its own draw, so three boxes can give three different things. The other kinds
  // give the same rewards multiplied by the count.
  if (kind == "Probability")
    for (int32_t i = 0; i < count; ++i) goods += TypedRewardOf(data, *DrawReward(offered));
  else
    for (const Row* row : offered) goods += TypedRewardOf(data, *row) *= count;
  // So far the rewards were tested one by one, and those of an "All" box not at all; this tests
  // the sum for all the boxes.
  return Brings(account, data, goods) ? goods : Goods();
}

// Adds to what the dictionary already holds under a name. Ids that the table doesn't know are left
// out.
static void AddNamed(const GameData& data, std::string_view table, const Dict<int32_t, int32_t>& counts, Dict<Str, int32_t>& named) {
  for (const auto& [id, count] : counts)
    if (const Row* row = data.Find(table, id)) named.Edit()[row->ClassName] += count;
}

// The bond that such a key lifts: its row has the name of the property. Null if it is no key.
static const Row* BondOf(const GameData& data, const DbItemObject& key) {
  const Row* item = data.Find("Item", key.ClassId);
  for (const Row* bond : data.All("BindOn"))
    if (item && bond->Text("ItemName") == item->ClassName) return bond;
  return nullptr;
}
// Whether the thing is bound in that way. The zone has looked whether it is at all, which it may know alone.
static bool IsBound(const GameData& data, const DbItemObject& item, std::string_view bond) {
  // The bond asked for wins even if others are set too. The result is false just when another bond
  // is recorded and this one isn't; an item with none recorded counts as bound.
  bool isOther = false;
  for (const Row* each : data.All("BindOn")) {
    if (item.GetOrDefault(each->ClassName, 0) != 1) continue;
    if (each->ClassName == bond) return true;
    isOther = true;
  }
  return !isOther;
}

// Registers the handlers for crafting, recycling, using one or all of a stack, and unlocking a
// bond. They run after this method has returned, so the shared lambdas are captured by copy, and
// the server they hold through this must outlive them. Each handler finishes its checks before it
// takes anything, so a refused request leaves the items as they were.
void WebGameServer::AddCraftRules() {
  // Once for each recipe of a category that the family knows.
  const auto rewardFirst = [this](Account& account, const Row& recipe, CharItemCraft::Response& answer) {
    const Row* category = options_.Data.Find("CraftCategory", recipe.Category);
    auto* known = category ? Find(account.Family.CraftCategories, category->ClassId, &DbCraftInfo::CraftCategory) : nullptr;
    if (!known || known->FirstRewardCraft.Contains(recipe.ClassName)) return;
    // The recipe is noted as rewarded before the reward is given, and a later craft of it stops at
    // the check above.
    known->FirstRewardCraft.Add(recipe.ClassName);
    answer.FirstReward = true;
    const Given given = Give(
        account, MailOthers(account, RewardsOf(options_.Data, recipe), {Item, JobExp}, ServiceCommon::Util::MailUtil::ETitle::Product));
    answer.CreatedRewardItems = given.CreatedItems;
    answer.UpdatedRewardItems = given.UpdatedItems;
    for (const auto& [item, count] : given.ItemCounts) answer.FirstRewardItems.Add(item);
    answer.FirstRewardJobExp = given.JobExp;
    answer.CurrentJobExp = account.Player().JobExp;
  };
  On<CharItemCraft>([this, rewardFirst](Account& account, const CharItemCraft& request) {
    using enum CharItemCraft::Response::ResultCode;
    CharItemCraft::Response answer;
    answer.Result = Failed;
    answer.GameMoney = account.Family.CurrentGameMoney;
    const Row* recipe = options_.Data.Find("Craft", request.CraftName);
    // The item of this trial draw is thrown away; it turns down a recipe without results before
    // anything is paid. A count below 1 would make the price nothing or negative.
    if (!recipe || !DrawResult(options_.Data, *recipe) || request.CraftCount < 1) return answer;
    Price price = PriceOfOne(options_.Data, *recipe);
    const Paid paid = Pay(account, price *= request.CraftCount);
    answer.Result = paid ? Success : paid.Missing == Lack::GameMoney ? FailedNotEnoughGold : FailedNotEnoughMaterial;
    if (!paid) return answer;
    answer.GameMoney = account.Family.CurrentGameMoney;
    answer.ResultMatCounts = paid.UpdatedItems;
    // Stacks that were used up go into the same list as the reduced ones, with a count of 0.
    for (const uint64_t used : paid.RemovedItems) answer.ResultMatCounts.Set(used, 0);

    std::map<int32_t, int32_t> results;
    // One draw for each piece, then equal items are put together: draws of A, B and A become two
    // of A and one of B.
    for (int32_t i = 0; i < request.CraftCount; ++i) ++results[DrawResult(options_.Data, *recipe)];
    Goods goods;
    for (const auto& [item, count] : results) goods.push_back({.Kind = Item, .ClassId = item, .Count = count});
    const Given given = Give(account, goods);
    answer.CreatedResultItems = given.CreatedItems;
    answer.UpdatedResultItems = given.UpdatedCounts();
    rewardFirst(account, *recipe, answer);
    // Enchanting gives what somebody has made other options than what was found.
    for (DbItemObject& made : answer.CreatedResultItems.Edit())
      if (const auto* row = options_.Data.Find("Item", made.ClassId); row && PureFormula::ItemUtil::IsAbleToEnchant(row->Text("Group"))) {
        made.Props.Set("Born", 1);
        // The mark was set on the answer's entry, so it is copied to the item that the account
        // holds; otherwise the two would differ.
        FindItem(account, made.Guid)->Props = made.Props;
      }
    return answer;
  });
  // Each becomes what its row says: "AlderBark:2". All or nothing.
  On<CharItemRecycle>([this](Account& account, const CharItemRecycle& request) {
    using enum CharItemRecycle::Response::ErrorCode;
    CharItemRecycle::Response answer;
    // The price and the parts are summed over the whole request first, so an error at a later item
    // returns before an earlier one is taken.
    Price things;
    Goods parts;
    for (const CharItemModel& each : request.Items) {
      const DbItemObject* item = FindItem(account, each.Guid);
      const Row* row = item ? options_.Data.Find("Item", item->ClassId) : nullptr;
      if (!row) return answer.Error = NotFoundItem, answer;
      if (each.Count < 1) return answer.Error = InvalidRequest, answer;
      Goods ofOne = GoodsIn(options_.Data, *row, "RecycleItem", Item);
      // The family column counts just when the first one gives nothing; a row with both yields
      // ordinary items.
      if (ofOne.empty()) ofOne = GoodsIn(options_.Data, *row, "RecycleFamilyItem", FamilyItem);
      if (ofOne.empty()) return answer.Error = InvalidItem, answer;
      // Three pieces of an item with "AlderBark:2" give six AlderBark.
      parts += ofOne *= each.Count;
      things += {.Stacks = {{each.Guid, each.Count}}};
    }
    const Paid paid = Pay(account, things);
    if (!paid) return answer.Error = NotEnoughCount, answer;
    answer.Error = Ok;
    answer.DeleteItems = paid.RemovedItems;
    const Given given = Give(account, parts);
    answer.CreateItems = given.CreatedItems;
    answer.UpdateItems = given.UpdatedItems;
    // Stacks that were only reduced must be reported too, unless the parts given have already put
    // them on the list. They are looked up after Give, so the answer shows their final state.
    for (const auto& [guid, count] : paid.UpdatedItems)
      if (!Find(answer.UpdateItems, guid, &DbItemObject::Guid)) answer.UpdateItems.Add(*FindItem(account, guid));
    answer.FamilyItems = given.FamilyItems;
    return answer;
  });

  // Shared by using one box and using the whole stack, whose answers are different types with the
  // same field names; the caller passes an empty answer to choose the type.
  const auto open = [this]<class Answer>(Account& account, uint64_t guid, bool all, const Seq<int32_t>& choices, Answer answer) {
    using Code = typename Answer::ErrorCode;
    const DbItemObject* box = FindItem(account, guid);
    const Row* row = box ? options_.Data.Find("Item", box->ClassId) : nullptr;
    if (!row) return answer.Error = Code::FailedNotFoundItem, answer;
    const int32_t count = all ? box->StackCount() : 1;
    // The contents are settled while the box is still there, so a wrong choice or a useless reward
    // doesn't cost it.
    const Goods goods = ContentsOf(account, options_.Data, *row, count, choices);
    if (goods.empty()) return answer.Error = Code::FailedUsable, answer;
    TakeItem(account, guid, count);
    // Looked up again because the box may be gone now. What is left of the stack is reported
    // whole, a box used up as an empty object with just its guid.
    const DbItemObject* left = FindItem(account, guid);
    auto& changed = left ? answer.UpdatedItem : answer.DeletedItem;
    changed = left ? Ref<DbIESObject>::New(*left) : Ref<DbIESObject>::New();
    changed->Guid = guid;

    const Given given = Give(account, MailOthers(account, goods, {Item, FamilyItem, Fellow, Vidaru, Companion, GameMoney, TP, BonusTP},
                                                 ServiceCommon::Util::MailUtil::ETitle::Product));
    answer.CreatedDropItem = given.CreatedItems;
    answer.UpdatedDropItem = given.UpdatedItems;
    answer.CurFamilyItemList = given.FamilyItems;
    AddNamed(options_.Data, "Item", given.ItemCounts, answer.RewardItemDic);
    AddNamed(options_.Data, "FamilyItem", given.FamilyItemCounts, answer.RewardFamilyItemDic);
    answer.FellowDataList = given.Fellows;
    answer.VidaruDataList = given.Vidarus;
    answer.CompanionDataList = given.Companions;
    if (!given.Fellows.empty()) answer.FellowTotalCount = static_cast<int32_t>(account.Family.FamilyFellows.size());
    answer.RewardGameMoney = given.GameMoney;
    answer.CurrentGameMoney = account.Family.CurrentGameMoney;
    answer.RewardCash = given.TP + given.BonusTP;
    // The balance is filled in just when the box gave TP or bonus TP, which are reported as one
    // sum.
    if (answer.RewardCash) answer.CurrentCash = CashOf(account);
    return answer;
  };
  On<CharItemUse>([open](Account& account, const CharItemUse& request) {
    return open(account, request.ItemGuid, false, request.Choices, CharItemUse::Response());
  });
  // No choices can come with this request, so a "Choice" box is refused unless it offers nothing
  // but fellows, where ContentsOf may pick one itself.
  On<CharItemUseAll>([open](Account& account, const CharItemUseAll& request) {
    return open(account, request.ItemGuid, true, {}, CharItemUseAll::Response());
  });

  // The answer can only tell that the key is gone, so one of a stack opens nothing.
  On<CharItemBindUnlock>([this](Account& account, const CharItemBindUnlock& request) {
    using enum CharItemBindUnlock::Response::ErrorCode;
    CharItemBindUnlock::Response answer;
    const DbItemObject* key = FindItem(account, request.UnlockItemGuid);
    DbItemObject* target = FindItem(account, request.TargetItemGuid);
    const Row* bond = key ? BondOf(options_.Data, *key) : nullptr;
    // The order matters: the null checks come first because the later tests read the key and the
    // target. An item can't serve as the key to itself.
    answer.Error = !key || !target                                     ? NotFoundItem
                   : !bond || key == target || key->StackCount() != 1  ? NotMatchItem
                   : !IsBound(options_.Data, *target, bond->ClassName) ? AlreadyBindUnlock
                                                                       : Ok;
    if (answer.Error != Ok) return answer;
    answer.UpdatedKey = bond->ClassName;
    // The value written is the one that the answer carries, so the client is told what the item
    // now holds.
    target->Props.Set(answer.UpdatedKey, answer.UpdatedValue);
    answer.UpdatedItemGuid = request.TargetItemGuid;
    answer.DeletedItemGuid = request.UnlockItemGuid;
    // Comes last, as the key must not be read once it is removed.
    RemoveItem(account, request.UnlockItemGuid);
    return answer;
  });
}

}  // namespace LocalServices
