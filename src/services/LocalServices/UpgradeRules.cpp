// Equipment that becomes better, as the stand-in decides it: at the prices that the panels show, from the same tables.
#include <algorithm>
#include <random>

#include "base/Format.h"
#include "base/Numbers.h"
#include "data/IES/IESTable.h"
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

namespace {

// The row of that category with this value; null if there is none.
const Row* FindRow(const GameData& data, std::string_view table, std::string_view category, std::string_view column, int32_t value) {
  for (const Row* row : data.OfCategory(table, category))
    if (row->Int(column) == value) return row;
  return nullptr;
}

// Whether there are as many materials as the cost names.
bool Suffice(const GameData& data, Account& account, const Dict<uint64_t, int32_t>& materials, const Row& cost) {
  const Seq<Str> names = Util::StringParserNew::ToStringArraySafe(cost.Text("CostItemSet"));
  int64_t sum = 0;
  for (const auto& [guid, count] : materials) {
    const DbItemObject* item = FindItem(account, guid);
    const Row* row = item ? data.Find("Item", item->ClassId) : nullptr;
    if (row && names.Contains(row->ClassName)) sum += count;
  }
  return sum >= cost.Int("CostItemCount");
}

// Each place that isn't locked gets the next of the options that there are, and one place more is filled.
Dict<Str, int32_t> NewOptions(const GameData& data, const Row& row, const DbItemObject& item, const Seq<int32_t>& locked) {
  std::vector<int32_t> options;
  for (const Row* each : data.OfCategory("EquipmentOptionType_Drop", row.Text("Group")))
    if (const Row* option = each->SubCategory == GradeOf(row).view() ? data.Find("ItemOption", each->Text("OptionName")) : nullptr)
      options.push_back(option->ClassId);
  Dict<Str, int32_t> changes{empty};
  if (options.empty()) return changes;
  for (int32_t i = 0; i < row.Int("MaxOptionCount"); ++i) {
    const Str slot = Format("OptionSlot{0}", i), value = Format("OptionSlotValue{0}", i);
    const int32_t before = item.GetOrDefault(slot, 0);
    if (!locked.Contains(i)) {
      const auto at = std::ranges::find(options, before);
      changes.Set(slot, at == options.end() || at + 1 == options.end() ? options.front() : at[1]);
      changes.Set(value, before ? item.GetOrDefault(value, 0) % 5 + 1 : 5);
    }
    changes.Set("OptionCount", i + 1);
    if (!before) break;
  }
  return changes;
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
    DbItemObject* item = FindItem(account, request.MainItemGuid);
    const Row* row = item ? data.Find("Item", item->ClassId) : nullptr;
    const auto locks = static_cast<int32_t>(request.FixedOptionSlots.size());
    const Row* cost = row ? FindRow(data, "EnchantCost_Material", GradeOf(*row), "FixedOptionCount", locks) : nullptr;
    if (!row || !cost) {
      answer.Error = FailedNullItem;
    } else if (const int32_t price = ItemUtil::CalcEnchantCost(data.Table("EnchantCost_GameMoney"), locks,
                                                               item->GetOrDefault("EnchantCount", 1), row->Int("Grade", 1));
               account.Family.CurrentGameMoney < price) {
      answer.Error = FailedNotEnoughGameMoney;
    } else if (!Suffice(data, account, request.Materials, *cost) ||
               !PayWith(account, request.Materials, answer.UpdatedMaterialItems, answer.DeletedMaterialItems, price)) {
      answer.Error = FailedNotEnoughMaterial;
    } else {
      answer.Error = Success;
      item = FindItem(account, request.MainItemGuid);
      answer.ResultEnchantItemProps = NewOptions(data, *row, *item, request.FixedOptionSlots);
      // The next time costs more, up to the last price that there is.
      const int32_t next = item->GetOrDefault("EnchantCount", 1) + 1;
      if (data.Find("EnchantCost_GameMoney", next)) answer.ResultEnchantItemProps.Set("EnchantCount", next);
      for (const auto& [name, value] : answer.ResultEnchantItemProps) item->Props.Set(name, value);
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
    } else if (account.Family.CurrentGameMoney < cost->Int("CostGameMoney")) {
      answer.Result = FailedNotEnoughGold;
    } else if (!Suffice(data, account, request.Materials, *cost) ||
               !PayWith(account, request.Materials, answer.UpdatedItems, answer.RemovedItems, cost->Int("CostGameMoney"))) {
      answer.Result = FailedNotEnoughMaterials;
    } else {
      answer.Result = Success;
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
    int32_t price = 0, exp = 0;
    for (const auto& [guid, count] : request.MatGuids) {
      const DbItemObject* material = FindItem(account, guid);
      const Row* kind = material ? data.Find("Item", material->ClassId) : nullptr;
      if (!kind) continue;
      const auto each = [&](auto& value) {
        return ToInt(value(material->Level, kind->Int("Grade", 1), CategoryOf(*kind), data.Table("ItemLevelUpReward")));
      };
      price += count * each(PureFormula::Pure::CalcItemLevelUpCostGameMoney);
      exp += count * each(PureFormula::Pure::CalcItemLevelUpRewardExp);
    }
    if (!row) {
      answer.Error = FailedBadItem;
    } else if (account.Family.CurrentGameMoney < price) {
      answer.Error = FailedNotEnoughGold;
    } else if (!PayWith(account, request.MatGuids, answer.UpdatedItems, answer.RemoveItems, price)) {
      answer.Error = FailedBadMaterial;
    } else {
      answer.Error = Success;
      DbItemObject& better = *FindItem(account, request.ItemGuid);
      better.Exp += exp;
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
    DbItemObject* item = FindItem(account, request.ItemGuid);
    const Row* row = item ? data.Find("Item", item->ClassId) : nullptr;
    const Row* cost = row ? data.Find("ItemReinforceCost",
                                      ItemUtil::GetItemReinforceCostClassName(CategoryOf(*row), row->Int("Grade", 1), item->Reinforce))
                          : nullptr;
    const Row* wear = data.Find("ItemReinforceCost", "Durability");
    const int32_t* rate = account.Progress.Rates.Find(Rates::Reinforce);
    answer.Error = !row ? DataNull : cost ? Ok : CannotReinforce;
    if (answer.Error == Ok) {
      int32_t durability = item->GetOrDefault("Durability", row->Int("Durability", wear ? wear->Int("DefaultValue") : 30));
      const int32_t price = ItemUtil::CalcReinforceCost(data.Table("ItemReinforceCost"), row->Text("Group"), item->Reinforce,
                                                        row->Int("Grade", 1), durability);
      if (account.Family.CurrentGameMoney < price) {
        answer.Error = NotEnoughGameMoney;
      } else if (!Suffice(data, account, request.Materials, *cost) ||
                 !PayWith(account, request.Materials, answer.UpdatedItems, answer.RemoveItems, price)) {
        answer.Error = NotEnoughMaterial;
      } else if (std::minstd_rand random(static_cast<uint32_t>(NextGuid()));
                 static_cast<int32_t>(random() % 100) < (rate ? *rate : cost->Int("Probability", 100))) {
        ++FindItem(account, request.ItemGuid)->Reinforce;
      } else if (item = FindItem(account, request.ItemGuid); durability == 0 && wear && item->Reinforce >= wear->Int("ReduceLevel")) {
        answer.Error = Disassemble;
        RemoveItem(account, request.ItemGuid);
      } else {
        answer.Error = FailedRate;
        if (item->Reinforce % std::max(cost->Int("ProtectPerLevel", 5), 1) != 0) --item->Reinforce;
        durability = std::max(durability - 1, 0);
        item->Props.Set("Durability", durability);
      }
      if (const DbItemObject* left = FindItem(account, request.ItemGuid))
        answer.MainItem = Ref<CharEquipItemReinforce::Response::MainItemResult>::New(left->Reinforce, durability);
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
      DbItemObject created;
      created.ClassId = better->ClassId;
      created.Guid = NextGuid();
      created.Idspace = "Item";
      RemoveItem(account, request.MainItemGuid);
      RemoveItem(account, request.TargetItemGuid);
      answer.ResultItem = Ref<DbItemObject>::New(account.Player().Items.Add(created));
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
      std::minstd_rand random(static_cast<uint32_t>(NextGuid()));
      answer.Error = static_cast<double>(random() % 100) < chance ? Success : FailedSuccessRate;
      DbItemObject& better = *FindItem(account, request.MainItemGuid);
      if (answer.Error == Success) ++better.Level;
      answer.UpdatedCard = Ref<DbItemObject>::New(better);
    }
    answer.CurrentGameMoney = account.Family.CurrentGameMoney;
    return answer;
  });
}

}  // namespace LocalServices
