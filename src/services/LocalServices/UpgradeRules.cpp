// Equipment that becomes better, as the stand-in decides it: at the prices that the panels show, from the same tables.
#include <algorithm>

#include "base/Format.h"
#include "base/Numbers.h"
#include "data/IES/IESTable.h"
#include "foundation/Util/RAND.h"
#include "foundation/Util/StringParserNew.h"
#include "rules/PureFormula/CardUtil.h"
#include "rules/PureFormula/ItemStats.h"
#include "rules/PureFormula/ItemUpgrade.h"
#include "rules/PureFormula/Pure.h"
#include "services/LocalServices/Rules.h"

namespace LocalServices {

using namespace WebGameService::Contracts;
using Row = GameData::Row;
namespace CardUtil = PureFormula::CardUtil;
namespace ItemUtil = PureFormula::ItemUtil;
using Util::StringParserNew::ToStringArraySafe;

int32_t DurabilityOf(const GameData& data, const Row& row, const DbItemObject& item) {
  const Row* usual = data.Find("ItemReinforceCost", "Durability");
  return item.GetOrDefault("Durability", row.Int("Durability", usual ? usual->Int("DefaultValue") : 30));
}

namespace {

// The row of that category with this value; null if there is none.
const Row* FindRow(const GameData& data, std::string_view table, std::string_view category, std::string_view column, int32_t value) {
  for (const Row* row : data.OfCategory(table, category))
    if (row->Int(column) == value) return row;
  return nullptr;
}

// Each place that isn't locked gets the next of the options that fit the thing, and one place more is filled. Empty if that changes
// nothing.
Dict<Str, int32_t> NewOptions(const GameData& data, const Row& row, const DbItemObject& item, const Seq<int32_t>& locked) {
  const char* origin = item.GetOrDefault("Born", row.Int("Born")) == 1 ? "Craft" : "Drop";
  const auto options = ItemUtil::GetAttachableOptions(data.Table(Format("EquipmentOptionType_{0}", origin)),
                                                      data.Table(Format("EquipmentOptionRank_{0}", origin)), data.Table("ItemOption"),
                                                      row.Text("Group"), row.Int("Grade", 1));
  const auto places = row.Int("MaxOptionCount") - static_cast<int32_t>(ToStringArraySafe(row.Text("FixedOption")).size());
  Dict<Str, int32_t> changes{empty};
  for (int32_t i = 0; i < places && !options.empty(); ++i) {
    const Str slot = Format("OptionSlot{0}", i), value = Format("OptionSlotValue{0}", i);
    const int32_t before = item.GetOrDefault(slot, 0), worth = item.GetOrDefault(value, 0);
    if (!locked.Contains(i)) {
      auto next = std::ranges::find_if(options, [&](const auto& option) { return option.Row->ClassId() == before; });
      if (next == options.end() || ++next == options.end()) next = options.begin();
      const int32_t least = ToInt(next->Least), most = ToInt(next->Most);
      changes.Set(slot, next->Row->ClassId());
      changes.Set(value, !before ? most : worth < least || worth >= most ? least : worth + 1);
      changes.Set("OptionCount", std::max(item.GetOrDefault("OptionCount", 0), i + 1));
    }
    if (!before) break;
  }
  return changes;
}

// Takes what the panel has warned of: durability and a level, from some level on always durability, and then the thing itself if it has
// none.
CharEquipItemReinforce::Response::ErrorCode FailToReinforce(Account& account, const GameData& data, const Row& cost, DbItemObject& item,
                                                            int32_t& durability) {
  using enum CharEquipItemReinforce::Response::ErrorCode;
  const Row* wear = data.Find("ItemReinforceCost", "Durability");
  const bool wears = wear && item.Reinforce >= wear->Int("ReduceLevel");
  const int32_t steps = cost.Int("ProtectPerLevel", 5);
  const bool fallsBack = (steps ? item.Reinforce % steps : item.Reinforce) != 0;
  if (wears && durability == 0) return RemoveItem(account, item.Guid), Disassemble;
  if (fallsBack) --item.Reinforce;
  if (wears || fallsBack) durability = std::max(durability - 1, 0);
  return FailedRate;
}

// Of the same kind, in the next grade. Null if there is none.
const Row* BetterOne(const GameData& data, const Row& item) {
  for (const Row* each : data.All("Item"))
    if (!item.Text("FusionGroup").empty() && each->Text("FusionGroup") == item.Text("FusionGroup") &&
        each->Int("Grade", 1) == item.Int("Grade", 1) + 1)
      return each;
  return nullptr;
}

}  // namespace

void WebGameServer::AddUpgradeRules() {
  On<CharItemEnchant>([this](Account& account, const CharItemEnchant& request) {
    using enum CharItemEnchant::Response::ResultCode;
    CharItemEnchant::Response answer;
    const GameData& data = options_.Data;
    const DbItemObject* item = FindItem(account, request.MainItemGuid);
    const Row* row = item ? data.Find("Item", item->ClassId) : nullptr;
    const auto locks = static_cast<int32_t>(request.FixedOptionSlots.size());
    const Row* cost = row ? FindRow(data, "EnchantCost_Material", GradeOf(*row), "FixedOptionCount", locks) : nullptr;
    Dict<Str, int32_t> changes = row && cost ? NewOptions(data, *row, *item, request.FixedOptionSlots) : Dict<Str, int32_t>(empty);
    answer.Error = row && cost ? Failed : FailedNullItem;
    if (!changes.empty()) {
      const int32_t times = item->GetOrDefault("EnchantCount", 1);
      const Paid paid = PayUpgrade(account, data, *cost, request.Materials,
                                   ItemUtil::CalcEnchantCost(data.Table("EnchantCost_GameMoney"), locks, times, row->Int("Grade", 1)));
      answer.Error = paid ? Success : paid.Missing == Lack::GameMoney ? FailedNotEnoughGameMoney : FailedNotEnoughMaterial;
      answer.UpdatedMaterialItems = paid.UpdatedItems;
      answer.DeletedMaterialItems = paid.RemovedItems;
      // The next time costs more, up to the last price that there is.
      if (data.Find("EnchantCost_GameMoney", times + 1)) changes.Set("EnchantCount", times + 1);
    }
    if (answer.Error == Success) {
      answer.ResultEnchantItemProps = changes;
      for (const auto& [name, value] : changes) FindItem(account, request.MainItemGuid)->Props.Set(name, value);
    }
    answer.CurrentGameMoney = account.Family.CurrentGameMoney;
    return answer;
  });
  On<UserItemTranscendence>([this](Account& account, const UserItemTranscendence& request) {
    using enum UserItemTranscendence::Response::ResultCode;
    UserItemTranscendence::Response answer;
    const GameData& data = options_.Data;
    const DbItemObject* item = FindItem(account, request.MainItemGuid);
    const Row* row = item && FindItem(account, request.TargetGuid) ? data.Find("Item", item->ClassId) : nullptr;
    const Row* cost = row ? FindRow(data, "TranscendenceCost", GradeOf(*row), "Transcendence", item->Transcendence + 1) : nullptr;
    if (!cost || item->Transcendence >= row->Int("TranscendenceCount")) {
      answer.Result = row ? FailedAlreadyMaxTranscendence : FailedNullItem;
    } else {
      const Paid paid = PayUpgrade(account, data, *cost, request.Materials, cost->Int("CostGameMoney"));
      answer.Result = paid ? Success : paid.Missing == Lack::GameMoney ? FailedNotEnoughGold : FailedNotEnoughMaterials;
      answer.UpdatedItems = paid.UpdatedItems;
      answer.RemovedItems = paid.RemovedItems;
    }
    if (answer.Result == Success) {
      RemoveItem(account, request.TargetGuid);
      answer.TranscendenceValue = ++FindItem(account, request.MainItemGuid)->Transcendence;
    }
    answer.GameMoney = account.Family.CurrentGameMoney;
    return answer;
  });
  On<CharEquipItemLevelUp>([this](Account& account, const CharEquipItemLevelUp& request) {
    using enum CharEquipItemLevelUp::Response::ResultCode;
    CharEquipItemLevelUp::Response answer;
    const GameData& data = options_.Data;
    answer.ItemGuid = request.ItemGuid;
    const DbItemObject* item = FindItem(account, request.ItemGuid);
    const Row* row = item ? data.Find("Item", item->ClassId) : nullptr;
    Price price;
    int64_t exp = 0;
    for (const auto& [guid, count] : request.MatGuids) {
      const DbItemObject* material = FindItem(account, guid);
      const Row* kind = material ? data.Find("Item", material->ClassId) : nullptr;
      price.Stacks[guid] = count;
      if (!kind) continue;
      const auto each = [&](auto& value) -> int64_t {
        return ToInt(value(material->Level, kind->Int("Grade", 1), CategoryOf(*kind), data.Table("ItemLevelUpReward")));
      };
      price.GameMoney += count * each(PureFormula::Pure::CalcItemLevelUpCostGameMoney);
      exp += count * each(PureFormula::Pure::CalcItemLevelUpRewardExp);
    }
    const Paid paid = row ? Pay(account, price) : Paid{.Missing = Lack::Item};
    answer.Error = !row ? FailedBadItem : paid ? Success : paid.Missing == Lack::GameMoney ? FailedNotEnoughGold : FailedBadMaterial;
    answer.UpdatedItems = paid.UpdatedItems;
    answer.RemoveItems = paid.RemovedItems;
    if (answer.Error == Success) {
      DbItemObject& better = *FindItem(account, request.ItemGuid);
      better.Exp = static_cast<int32_t>(Grow(better.Exp, exp, INT32_MAX));
      const int32_t maxLevel = ItemUtil::GetMaxLevel(*data.Table("Item").Get(row->ClassId), better.Transcendence);
      for (const Row* level : data.OfCategory("ItemEXPTable", CategoryOf(*row)))
        if (level->Int(GradeOf(*row)) <= better.Exp) better.Level = std::max(better.Level, std::min(level->Int("Condition") + 1, maxLevel));
      answer.ItemLevel = better.Level;
      answer.ItemExp = better.Exp;
    }
    answer.CurrentGameMoney = account.Family.CurrentGameMoney;
    return answer;
  });
  On<CharEquipItemReinforce>([this](Account& account, const CharEquipItemReinforce& request) {
    using enum CharEquipItemReinforce::Response::ErrorCode;
    CharEquipItemReinforce::Response answer;
    const GameData& data = options_.Data;
    const DbItemObject* item = FindItem(account, request.ItemGuid);
    const Row* row = item ? data.Find("Item", item->ClassId) : nullptr;
    const Row* cost = row ? data.Find("ItemReinforceCost",
                                      ItemUtil::GetItemReinforceCostClassName(CategoryOf(*row), row->Int("Grade", 1), item->Reinforce))
                          : nullptr;
    const int32_t* rate = account.Progress.Rates.Find(Rates::Reinforce);
    answer.Error = row ? CannotReinforce : DataNull;
    if (cost) {
      int32_t durability = DurabilityOf(data, *row, *item);
      const Paid paid = PayUpgrade(account, data, *cost, request.Materials,
                                   ItemUtil::CalcReinforceCost(data.Table("ItemReinforceCost"), row->Text("Group"), item->Reinforce,
                                                               row->Int("Grade", 1), durability));
      answer.Error = paid ? Ok : paid.Missing == Lack::GameMoney ? NotEnoughGameMoney : NotEnoughMaterial;
      answer.UpdatedItems = paid.UpdatedItems;
      answer.RemoveItems = paid.RemovedItems;
      if (paid && Util::RAND::RangeInt(0, 100) >= (rate ? *rate : cost->Int("Probability")))
        answer.Error = FailToReinforce(account, data, *cost, *FindItem(account, request.ItemGuid), durability);
      else if (paid)
        ++FindItem(account, request.ItemGuid)->Reinforce;
      if (DbItemObject* left = FindItem(account, request.ItemGuid)) {
        // Also of what had none of its own: else it counts as worn out from now on.
        if (paid) left->Props.Set("Durability", durability);
        answer.MainItem = Ref<CharEquipItemReinforce::Response::MainItemResult>::New(left->Reinforce, durability);
      }
    }
    answer.CurrentGameMoney = account.Family.CurrentGameMoney;
    return answer;
  });
  On<CharItemFusion>([this](Account& account, const CharItemFusion& request) {
    using enum CharItemFusion::Response::ErrorCode;
    CharItemFusion::Response answer;
    const DbItemObject *item = FindItem(account, request.MainItemGuid), *target = FindItem(account, request.TargetItemGuid);
    const Row* row = target ? options_.Data.Find("Item", target->ClassId) : nullptr;
    const Row* cost = row ? options_.Data.Find("FusionCost", row->Int("Grade", 1)) : nullptr;
    const Row* better = row ? BetterOne(options_.Data, *row) : nullptr;
    if (!item || !cost) {
      answer.Result = item ? NullTargetItem : NullMainItem;
    } else if (!better) {
      answer.Result = NullFusionGroup;
    } else if (!Pay(account, cost->Int("PriceGameMoney"))) {
      answer.Result = FailedNotEnoughMoney;
    } else {
      answer.Result = Success;
      RemoveItem(account, request.MainItemGuid);
      RemoveItem(account, request.TargetItemGuid);
      const Given given = Give(account, {{.Kind = GoodsKind::Item, .ClassId = better->ClassId}}, &account.Player());
      answer.ResultItem = Ref<DbItemObject>::New(given.CreatedItems[0]);
    }
    answer.CurrentGameMoney = account.Family.CurrentGameMoney;
    return answer;
  });
  On<CharCardItemFusion>([this](Account& account, const CharCardItemFusion& request) {
    using enum CharCardItemFusion::Response::ErrorCode;
    CharCardItemFusion::Response answer;
    const GameData& data = options_.Data;
    const DbItemObject* card = FindItem(account, request.MainItemGuid);
    const Row* row = card ? data.Find("Item", card->ClassId) : nullptr;
    std::vector<CardUtil::Card> materials;
    for (const uint64_t guid : request.MaterialItemGuids)
      if (const DbItemObject* material = FindItem(account, guid)) materials.push_back({material->Level, material->ClassId});
    const double chance = row ? CardUtil::GetFusionSucceedRate(data.Table("CardExp"), data.Table("Item"), data.Table("CardFusionExp"),
                                                               card->ClassId, card->Level, materials)
                                    .value_or(0)
                              : 0;
    if (!row || materials.empty()) {
      answer.Error = row ? NullTargetItem : NullMainItem;
    } else if (!data.Find("CardFusionExp", card->Level + 1) || !data.Find("CardFusionCost", card->Level)) {
      answer.Error = AlreadyMaxLevel;
    } else if (!Pay(account, CardUtil::GetFusionCostGameMoney(data.Table("CardFusionCost"), row->Int("Grade"), card->Level))) {
      answer.Error = FailedNotEnoughMoney;
    } else {
      for (const uint64_t guid : request.MaterialItemGuids) {
        RemoveItem(account, guid);
        answer.RemoveCards.Add(guid);
      }
      answer.Error = Util::RAND::RangeInt(0, 100) < chance ? Success : FailedSuccessRate;
      DbItemObject& better = *FindItem(account, request.MainItemGuid);
      if (answer.Error == Success) ++better.Level;
      answer.UpdatedCard = Ref<DbItemObject>::New(better);
    }
    answer.CurrentGameMoney = account.Family.CurrentGameMoney;
    return answer;
  });
}

}  // namespace LocalServices
