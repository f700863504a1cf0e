// Improvements of equipment, for money and materials. The service decides on the outcome.
#include <algorithm>
#include <cmath>

#include "data/IES/IESObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "rules/PureFormula/ItemStats.h"
#include "rules/PureFormula/ItemUpgrade.h"
#include "rules/PureFormula/Pure.h"
#include "rules/ServiceCommon/PropNames.h"
#include "rules/ServiceCommon/TableNames.h"
#include "services/WebGameService/Equipment.h"
#include "wire/Packet/Message/DataObject.h"
#include "wire/Packet/Message/Item.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Messages/QuestMessages.h"
#include "zone/Items/Confirm.h"
#include "zone/Items/FocItemInventory.h"
#include "zone/Items/NumberedNames.h"
#include "zone/Objects/FocSynchronize.h"
#include "zone/Quests/FocAchievement.h"
#include "zone/Quests/FocDailyQuest.h"
#include "zone/Quests/FocMasterAchievement.h"

namespace ZoneServerLib::Components::Basic {

using namespace Packet::Message;
using namespace PureFormula;
using namespace ServiceCommon::IESNames;

namespace {

// Items to be used up. An unknown handle gives a null item.
struct Material {
  ItemPtr item;
  int32_t count;
};
using Materials = std::vector<Material>;

// Keeps one entry per handle, even for unknown handles and counts of zero. Nothing is refused
// here, so each check below has to reject null items before the list reaches ToGuids, which reads
// the item's guid.
Materials Resolve(const FocItemInventory& items, const Dict<int32_t, int32_t>& handleCounts) {
  Materials materials;
  for (const auto& [handle, count] : handleCounts) materials.push_back({items.Get(handle), count});
  return materials;
}

// The counts by guid, for the service. The same stack may be listed twice, or with nothing taken from it.
Dict<uint64_t, int32_t> ToGuids(const Materials& materials) {
  // A Dict can also be null, as the IsNull tests below show, so this one is created empty. Without
  // materials the result is an empty dictionary, not a null one.
  Dict<uint64_t, int32_t> guids{empty};
  // Adding instead of assigning merges a stack that is listed twice: 2 as enchant material and 3
  // as fixed-option material become 5 under one guid.
  for (const auto& [item, count] : materials)
    if (count > 0) guids.Edit()[item->Guid()] += count;
  return guids;
}

// Duplicates stay in: a stack named in both enchantment lists appears twice in the result.
std::vector<ItemPtr> ToItems(const Materials& materials) {
  std::vector<ItemPtr> items;
  for (const Material& material : materials) items.push_back(material.item);
  return items;
}

// Adds in 64 bits because the counts have 32: two counts of 2,000,000,000 give 4,000,000,000,
// which an int32_t cannot hold. The total spans all stacks, so whether a single stack holds enough
// must be tested separately.
int64_t Sum(const Materials& materials) {
  int64_t sum = 0;
  for (const Material& material : materials) sum += material.count;
  return sum;
}

// Matches by class id, so different stacks of a listed class are equally good. An empty set
// matches nothing.
bool IsOneOf(ItemInstance& item, const ItemUtil::MaterialSet& set) {
  return std::ranges::any_of(set.items, [&](const auto row) { return row->ClassId() == item.ClassId(); });
}

// Returns an empty table for a missing one.
Ref<IESTable> Table(std::string_view idspace) {
  // Callers dereference the result at once. An empty table in place of a missing one lets their
  // lookups find no row instead of going through a null pointer.
  const auto table = IES::IESTableManager::GetTable(idspace);
  return table ? Ref<IESTable>(table) : IES::IESTableManager::CreateTable(idspace);
}

// Does nothing if Achievement() is null. The amount is 1 per action, except for level-ups, which
// pass the number of levels gained.
void CountAchievement(FieldObject& player, std::string_view source, int32_t amount = 1) {
  if (auto achievements = player.Achievement()) achievements->UpdateAchievement(source, "Count", amount);
}
void CountMasterAchievement(FieldObject& player, std::string_view name) {
  if (auto achievements = player.MasterAchievement()) achievements->UpdateRequest(name, 1);
}

}  // namespace

// An item that is not worn returns at once and leaves the player's values alone. For a worn one,
// UpdateChild comes before ReCalc so that the recalculation works with the item's new properties,
// and the script message goes out when both are done.
void FocItemInventory::ItemUpdated(const ItemPtr& item) {
  if (!item->IsEquipped()) return;
  Parent()->IES()->UpdateChild(item->IES());
  ReCalc();
  Parent()->OnReceiveScriptMsg(ScriptMsg::itemupdated);
}

void FocItemInventory::OnItemInfoUpdated(const ItemPtr& item) {
  // A null result means that there are no changes to send, so no packet goes out.
  if (const auto changes = item->GetUpdatePacket()) {
    PKS_ZC_IESOBJECT_UPDATE update;
    update.ownerHandle = Parent()->Handle();
    update.obj = changes;
    Parent()->SendPacket(update);
  }
  // Runs whether or not a packet was sent, but only has an effect for a worn item and if
  // Synchronize() is not null.
  auto view = Parent()->Synchronize();
  if (item->IsEquipped() && view) view->SyncEquipmentsInfo(*this);
}

// The step shared by all four upgrades. Callers must first store the new options, level,
// transcendence or reinforcement in the item, since everything here works from its current
// properties. OnRecalcCp goes first so that the two calls after it also pass on what it changed.
void FocItemInventory::Improved(const ItemPtr& item) {
  item->OnRecalcCp();
  ItemUpdated(item);
  OnItemInfoUpdated(item);
}

// New options.

// SUCCESS if it may be; sets what it costs.
static PKS_ZC_ITEM_ENCHANT_RESULT::RESULT CheckEnchantment(FieldObject& player, const PKS_CZ_ITEM_ENCHANT& request, const ItemPtr& item,
                                                           const Materials& enchantMaterials, const Materials& fixedMaterials,
                                                           const Materials& all, int32_t& cost) {
  using Code = PKS_ZC_ITEM_ENCHANT_RESULT::RESULT;
  if (!item) return Code::FAILED_NULL_ITEM;
  if (!ItemUtil::IsAbleToEnchant(*item)) return Code::FAILED_NOT_ENCHANTITEM;
  // Only null dictionaries fail here. An empty one goes on, and is accepted later if its material
  // set asks for a count of 0.
  if (request.enchantMaterials.IsNull() || request.fixedOptionMaterials.IsNull()) return Code::FAILED_NOTENOUGH_MATERIAL;
  if (item->IsAwaitWebResponse()) return Code::DUPLICATED_REQUEST;
  // Static, so that names such as "OptionSlot0" are built on first use and kept for later calls.
  static NumberedNames optionSlot{"OptionSlot"};
  const int32_t slotCount = item->GetIntOrDefault(PropNames::MaxOptionCount);
  // The range test must stand before optionSlot[slot]: NumberedNames takes an unsigned number and
  // grows its list up to it, so -1 would become a huge index. With a slotCount of 4, slots 0 to 3
  // pass, provided that the option stored in the slot has a row in the ItemOption table.
  for (const int32_t slot : request.FixedOptionSlot)
    if (slot < 0 || slot >= slotCount || !Table(TableNames::ItemOption)->TryGet(item->GetIntOrDefault(optionSlot[slot])))
      return Code::FAILED_NOT_EXISTING_OPTION_CLASSID;

  const auto fixedCount = static_cast<int32_t>(request.FixedOptionSlot.size());
  const int32_t grade = item->GetIntOrDefault(PropNames::Grade, 1);
  // Set in the caller's variable even if a later test refuses the request, so the cost means
  // something only together with SUCCESS.
  cost = ItemUtil::CalcEnchantCost(*Table(TableNames::EnchantCost_GameMoney), fixedCount, item->GetIntOrDefault(PropNames::EnchantCount, 1),
                                   grade);
  if (player.GameMoney() < cost) return Code::FAILED_NOTENOUGH_GAMEMONEY;
  const auto costs = Table(TableNames::EnchantCost_Material);
  const auto set = ItemUtil::GetEnchantMaterialSet(*Table(TableNames::Item), *costs, grade, fixedCount);
  const auto fixedSet = ItemUtil::GetEnchantFixedOptionMaterialSet(*Table(TableNames::Item), *costs, grade, fixedCount);
  if (!set || !fixedSet) return Code::FAILED_NOTENOUGH_GAMEMONEY;
  // The sum must match exactly: if 5 are wanted, stacks giving 3 and 2 fit, while 6 pieces are
  // refused. Transcendence and reinforcement accept a surplus instead. The null test leads the
  // chain because IsOneOf needs a real item, and the item to be enchanted cannot be its own
  // material.
  const auto fits = [&](const Materials& materials, const ItemUtil::MaterialSet& wanted) {
    return Sum(materials) == wanted.count && std::ranges::all_of(materials, [&](const Material& each) {
             return each.item && each.item != item && IsOneOf(*each.item, wanted);
           });
  };
  // Must run before the loop below, which dereferences each material and relies on null items
  // having been refused here.
  if (!fits(enchantMaterials, *set) || !fits(fixedMaterials, *fixedSet)) return Code::FAILED_NOTENOUGH_MATERIAL;
  // A stack may be named in both lists, so its demand is summed over all entries. Taking 3 as
  // enchant material and 3 as fixed-option material from a stack of 5 needs 6 and is refused,
  // though each entry alone would pass.
  for (const Material& material : all) {
    int64_t needed = 0;
    for (const Material& other : all) needed += other.item == material.item ? other.count : 0;
    if (material.item->StackCount() < needed) return Code::FAILED_NOTENOUGH_MATERIAL;
  }
  return Code::SUCCESS;
}

// Resolves the handles, runs the check, then gives Confirm the payment, the request and a handler
// for the answer. The new options, stack counts and balance are set only in that handler, and only
// on Success; a failed check is answered at once.
void FocItemInventory::EnchantItemByWeb(const PKS_CZ_ITEM_ENCHANT& request) {
  using Code = PKS_ZC_ITEM_ENCHANT_RESULT::RESULT;
  using Response = Web::CharItemEnchant::Response;
  const auto result = [](Code code) {
    PKS_ZC_ITEM_ENCHANT_RESULT packet;
    packet.result = code;
    return packet;
  };
  const ItemPtr item = Get(request.itemHandle);
  const Materials enchantMaterials = Resolve(*this, request.enchantMaterials),
                  fixedMaterials = Resolve(*this, request.fixedOptionMaterials);
  // A stack in both lists stays here twice; CheckEnchantment and ToGuids add its entries up.
  Materials all = enchantMaterials;
  all.insert(all.end(), fixedMaterials.begin(), fixedMaterials.end());
  int32_t cost = 0;

  // Tested before the other conditions, so a second request during a running enchantment gets
  // DUPLICATED_REQUEST whatever it contains.
  if (IsRunning(Kind::Enchant, "EnchantItemByWeb")) return Reply(result(Code::DUPLICATED_REQUEST));
  const Code code = CheckEnchantment(*Parent(), request, item, enchantMaterials, fixedMaterials, all, cost);
  if (code != Code::SUCCESS) return Reply(result(code));

  // Both lambdas capture copies, so they do not depend on the locals of this method. The handler
  // gets the inventory as self and works through that rather than through this.
  Confirm(
      Kind::Enchant, {item}, StorePayment(ToItems(all), cost), "{0} EnchantItemByWeb Error {1}", result(Code::FAILED_ENCHANT),
      [=, fixedSlots = request.FixedOptionSlot](IPersistencyClient& to) {
        // The cost is not part of the message; it goes only to StorePayment.
        return to.Send(Web::CharItemEnchant{item->Guid(), fixedSlots, ToGuids(all)}, kNoResult);
      },
      [=](FocItemInventory& self, const Response& answer) {
        using enum Response::ResultCode;
        FieldObject& player = *self.Parent();
        if (answer.Error == Success) {
          // The answer holds the new balance itself, not a difference, so the cost must not be
          // subtracted here as well.
          player.SetGameMoney(answer.CurrentGameMoney);
          // Has to precede Improved, which recalculates the item and sends it with the options
          // stored here.
          self.SetPropsByWeb(item, answer.ResultEnchantItemProps);
          self.RemoveItems(answer.DeletedMaterialItems);
          self.SetStackCountsByWeb(answer.UpdatedMaterialItems);
          self.Improved(item);
          self.NotifyProgress(QuestMsg::NotifyItemEnchanted, *item);
          CountAchievement(player, "EnchantItem");
          CountMasterAchievement(player, "ItemEnchant");
        }
        // The last argument is the code for answers that the list does not name.
        return result(Translate({{Success, Code::SUCCESS},
                                 {FailedNullItem, Code::FAILED_NULL_ITEM},
                                 {FailedNotEnoughMaterial, Code::FAILED_NOTENOUGH_MATERIAL},
                                 {FailedNotEnoughGameMoney, Code::FAILED_NOTENOUGH_GAMEMONEY}},
                                answer.Error, Code::FAILED_ENCHANT));
      });
}

// Transcendence raises the level that an item can reach.

// SUCCESS if it may be; sets what it costs.
static PKS_ZC_ITEM_TRANSCENDENCE_RESULT::RESULT CheckTranscendence(FieldObject& player, const ItemPtr& item, const ItemPtr& target,
                                                                   const Materials& materials, int32_t& cost) {
  using Code = PKS_ZC_ITEM_TRANSCENDENCE_RESULT::RESULT;
  // all_of is true for an empty list, so a request without materials passes here and is refused
  // only after the item and the target have been tested. The later lines rely on the materials not
  // being null.
  if (!std::ranges::all_of(materials, [](const Material& each) { return bool(each.item); })) return Code::FAILED_NULL_MATERIAL;
  // An item that still awaits an answer is reported with the same code as a missing one; so is
  // such a target on the next line.
  if (!item || item->IsAwaitWebResponse()) return Code::FAILED_NULL_ITEM;
  if (!target || target == item || target->IsAwaitWebResponse()) return Code::FAILED_NULL_TARGETITEM;
  // Items of the same class match at once. Different classes need the same group, and the empty
  // test matters: two items without a group would otherwise count as equal.
  if (target->ClassId() != item->ClassId()) {
    const Str group = item->GetStringOrDefault(PropNames::TranscendenceGroup);
    if (group.empty() || group != target->GetStringOrDefault(PropNames::TranscendenceGroup)) return Code::FAILED_NOT_EQUALITY_ITEM_TYPE;
  }
  if (materials.empty()) return Code::FAILED_NULL_MATERIAL;
  // All entries come from one dictionary, where a handle occurs once, so comparing each with its
  // own stack is enough. Enchantment has two dictionaries and must add up. Neither the item nor
  // the target can serve as material too.
  for (const auto& [material, count] : materials)
    if (material == item || material == target || material->StackCount() < count) return Code::FAILED_NULL_MATERIAL;

  // The limit is the highest transcendence that the item can reach, while value is what it has
  // now. A limit of 0 marks an item that cannot be transcended at all.
  const int32_t limit = item->GetIntOrDefault(PropNames::TranscendenceCount);
  const int32_t value = item->GetIntOrDefault(PropNames::TranscendenceValue), grade = item->GetIntOrDefault(PropNames::Grade, 1);
  if (limit == 0) return Code::FAILED_BAD_TRANDSCENDENCE_ITEM;
  // The level must equal the maximum that belongs to the present transcendence value, so each step
  // requires the item to be levelled to its end first.
  if (item->GetIntOrDefault(PropNames::Level) !=
      ItemUtil::GetMaxLevel(*item, item->GetIntOrDefault(PropNames::TranscendenceMultipleValue, 1), value))
    return Code::FAILED_NOT_ENOUGH_ITEM_LEVEL;
  if (value >= limit) return Code::FAILED_ALREADY_MAX_TRANSCENDENCE;
  // Looks up the step to be taken, not the one reached: an item with value 2 pays the price for 3.
  const auto price = ItemUtil::GetTranscendenceCost(*Table(TableNames::TranscendenceCost), grade, value + 1);
  if (!price) {
    Logger::Log::Error(FocItemInventory::kLogger, "ItemTranscendenceByWeb - not found TranscendenceCost, grade:{0}, next:{1}", grade,
                       value + 1);
    return Code::FAILED_NULL_MATERIAL;
  }
  cost = price->GetIntOrDefault(PropNames::CostGameMoney);
  if (player.GameMoney() < cost) return Code::FAILED_NOTENOUGH_GOLD;
  // A row that asks for 0 pieces is refused rather than treated as free. A surplus passes: if 5
  // are wanted, 7 are accepted, and all 7 are sent to the service.
  const int32_t wanted = price->GetIntOrDefault("CostItemCount");
  if (wanted == 0 || Sum(materials) < wanted) return Code::FAILED_NULL_MATERIAL;
  // Matches by class name against the list in the price row, unlike IsOneOf, which compares class
  // ids.
  const Seq<Str> names = IES::GetStringArray(*price, "CostItemSet");
  for (const Material& material : materials)
    if (!names.Contains(material.item->ClassName())) return Code::FAILED_NULL_MATERIAL;
  return Code::SUCCESS;
}

void FocItemInventory::ItemTranscendenceByWeb(const PKS_CZ_ITEM_TRANSCENDENCE& request) {
  using Code = PKS_ZC_ITEM_TRANSCENDENCE_RESULT::RESULT;
  using Response = Web::UserItemTranscendence::Response;
  const auto result = [](Code code) {
    PKS_ZC_ITEM_TRANSCENDENCE_RESULT packet;
    packet.result = code;
    return packet;
  };
  const ItemPtr item = Get(request.mainItemHandle), target = Get(request.targetItemHandle);
  const Materials materials = Resolve(*this, request.materialHandleCounts);
  int32_t cost = 0;

  if (IsRunning(Kind::Transcendence, "ItemTranscendenceByWeb")) return Reply(result(Code::DUPLICATED_REQUEST));
  if (const Code code = CheckTranscendence(*Parent(), item, target, materials, cost); code != Code::SUCCESS) return Reply(result(code));

  // The target and the materials go to Confirm along with the item, whereas enchantment and
  // reinforcement pass the item alone.
  Things things{item, target};
  for (const Material& material : materials) things.push_back(material.item);
  Confirm(
      Kind::Transcendence, things, StorePayment(ToItems(materials), cost), "{0} TranscendenceItemByWeb Error {1}",
      result(Code::FAILED_TRANSCENDENCE),
      [=](IPersistencyClient& to) {
        return to
            .Send(Web::UserItemTranscendence{.TargetGuid = target->Guid(), .MainItemGuid = item->Guid(), .Materials = ToGuids(materials)},
                  kNoResult)
            .Then([](const Response& answer) {
              // Logs every answer, successful or not, and returns it unchanged for the handler
              // below.
              Logger::Log::Info("TranscendenceItem", "result:{0}, gameMoney:{1}, item transcendence:{2}", answer.Result, answer.GameMoney,
                                answer.TranscendenceValue);
              return answer;
            });
      },
      [=](FocItemInventory& self, const Response& answer) {
        using enum Response::ResultCode;
        FieldObject& player = *self.Parent();
        if (answer.Result == Success) {
          // Must be stored before Improved is called, so that the recalculation and the update
          // contain the new value.
          item->SetTranscendence(answer.TranscendenceValue);
          self.SetStackCountsByWeb(answer.UpdatedItems);
          self.RemoveItems(answer.RemovedItems);
          // The target is used up as well, and is taken out by its handle in addition to whatever
          // RemovedItems lists.
          self.RemoveItemByHandle(target->Handle());
          player.SetGameMoney(answer.GameMoney);
          self.Improved(item);
          self.NotifyProgress(QuestMsg::NotifyItemTranscendence, *item);
          CountAchievement(player, "TranscendenceItem");
        }
        // The service may refuse for reasons that CheckTranscendence does not test, such as
        // unequal grades. Answers outside the list become FAILED_NULL_ITEM.
        return result(Translate({{Success, Code::SUCCESS},
                                 {FailedNullItem, Code::FAILED_NULL_ITEM},
                                 {FailedNullMaterial, Code::FAILED_NULL_MATERIAL},
                                 {FailedNullTargetItem, Code::FAILED_NULL_TARGETITEM},
                                 {FailedNotEqualityItemGrade, Code::FAIELD_NOT_EQUALITY_ITEM_GRADE},
                                 {FailedNotEqualityItemType, Code::FAILED_NOT_EQUALITY_ITEM_TYPE},
                                 {FailedBadTranscendenceItem, Code::FAILED_BAD_TRANDSCENDENCE_ITEM},
                                 {FailedAlreadyMaxTranscendence, Code::FAILED_ALREADY_MAX_TRANSCENDENCE},
                                 {FailedNotEnoughItemLevel, Code::FAILED_NOT_ENOUGH_ITEM_LEVEL},
                                 {FailedNotEnoughGold, Code::FAILED_NOTENOUGH_GOLD}},
                                answer.Result, Code::FAILED_NULL_ITEM));
      });
}

// Level-ups by other equipment as material.

void FocItemInventory::LevelUpItemByWeb(const PKS_CZ_ITEM_LEVEL_UP& request) {
  using Code = PKS_ZC_ITEM_LEVEL_UP_RESULT::RESULT;
  using Response = Web::CharEquipItemLevelUp::Response;
  // The handle stays 0 when the check refuses the request. The failure reply given to Confirm and
  // the replies to an answer carry the item's handle.
  const auto result = [](Code code, int32_t handle = 0) {
    PKS_ZC_ITEM_LEVEL_UP_RESULT packet;
    packet.result = code;
    packet.itemHandle = handle;
    return packet;
  };
  const ItemPtr item = Get(request.itemHandle);
  const Materials materials = Resolve(*this, request.materialHandleCounts);
  int64_t cost = 0;

  // Captures by reference and adds to cost while it walks the materials, so it may run only once
  // per request: a second call would double the price.
  const auto check = [&] {
    if (IsRunning(Kind::LevelUp, "LevelUpItemByWeb")) return Code::DUPLICATED_REQUEST;
    if (request.materialHandleCounts.IsNull()) return Code::INVALID_REQUEST;
    if (!item || materials.empty() || item->IsAwaitWebResponse()) return Code::FAILED_NULL_ITEM;
    const auto prices = Table(TableNames::ItemLevelUpReward);
    for (const auto& [material, count] : materials) {
      if (!material || material == item) return Code::FAILED_NULL_ITEM;
      if (material->IsAwaitWebResponse()) return Code::WAIT_WEB_RESPONSE;
      if (material->IsEquipped()) return Code::FAILED_ITEM_EQUIPED;
      // Cards are refused even where IsLevelUpMaterials accepts them.
      if (!ItemUtil::IsLevelUpMaterials(*material, material->Category()) || material->ItemType() == ItemTypes::CARD)
        return Code::FAILED_BAD_ITEM;
      if (material->StackCount() < count) return Code::FAILED_ITEM_STACKCOUNT;
      // This is the price of one piece, and its fraction is dropped before the multiplication: 3
      // pieces at 10.9 cost 30, not 32.
      const double price =
          Pure::CalcItemLevelUpCostGameMoney(material->GetIntOrDefault(PropNames::Level), material->GetIntOrDefault(PropNames::Grade),
                                             ItemUtil::ConvertToCategory(*material), *prices);
      cost += count * static_cast<int64_t>(price);
    }
    // Stands after the loop, so an unsuitable material is reported before a maximum level.
    if (item->GetIntOrDefault(PropNames::Level) >= ItemUtil::GetMaxLevel(*item)) return Code::FAILED_MAX_LEVEL;
    return Parent()->GameMoney() < cost ? Code::FAILED_NOTENOUGH_GOLD : Code::SUCCESS;
  };
  if (const Code code = check(); code != Code::SUCCESS) return Reply(result(code));

  Things things{item};
  for (const Material& material : materials) things.push_back(material.item);
  Confirm(
      Kind::LevelUp, things, StorePayment(ToItems(materials), cost), "{0} LevelUpItemByWeb Error {1}",
      result(Code::FAILED_LEVEL_UP, item->Handle()),
      [=](IPersistencyClient& to) {
        return to.Send(Web::CharEquipItemLevelUp{.MatGuids = ToGuids(materials), .ItemGuid = item->Guid()}, kNoResult);
      },
      [=](FocItemInventory& self, const Response& answer) {
        using enum Response::ResultCode;
        FieldObject& player = *self.Parent();
        if (answer.Error == Success) {
          // Must be computed before SetLevel overwrites the old level: going from 10 to 13 gives
          // 3.
          const int32_t gained = answer.ItemLevel - item->GetIntOrDefault(PropNames::Level);
          item->SetLevel(answer.ItemLevel, answer.ItemExp);
          self.Improved(item);
          player.SetGameMoney(answer.CurrentGameMoney);
          self.RemoveItems(answer.RemoveItems);
          self.SetStackCountsByWeb(answer.UpdatedItems);
          NotifyItemLevelUpMessage message;
          message.level = answer.ItemLevel;
          // The message is a local variable, so a receiver may use the pointer only during this
          // call. It is sent on each success, even if no level was gained.
          player.OnReceiveQuestMsg(item.get(), QuestMsg::NotifyItemLevelUp, &message);
          // An answer may add experience without a new level; gained is then 0 and neither the
          // achievement nor the daily quest moves.
          if (gained > 0) {
            CountAchievement(player, "ItemLevelUp", gained);
            if (auto quests = player.DailyQuest()) quests->UpdateDailyQuestCount("ItemLevelUpCount", gained);
          }
        }
        return result(Translate({{Success, Code::SUCCESS},
                                 {InvalidParameters, Code::FAILED_BAD_ITEM},
                                 {FailedBadItem, Code::FAILED_BAD_ITEM},
                                 {FailedBadMaterial, Code::FAILED_BAD_ITEM},
                                 {FailedNotEnoughGold, Code::FAILED_NOTENOUGH_GOLD}},
                                answer.Error, Code::FAILED_LEVEL_UP),
                      item->Handle());
      });
}

// Reinforcement: it may fail, and destroy the item.

void FocItemInventory::ItemReinforceByWeb(const PKS_CZ_ITEM_REINFORCE& request) {
  using Code = PKS_ZC_ITEM_REINFORCE_RESULT::EError;
  using Response = Web::CharEquipItemReinforce::Response;
  const auto result = [](Code code) {
    PKS_ZC_ITEM_REINFORCE_RESULT packet;
    packet.Error = code;
    return packet;
  };
  const ItemPtr item = Get(request.MainItemHandle);
  const Materials materials = Resolve(*this, request.materialHandleCounts);
  int32_t cost = 0;

  const auto check = [&] {
    if (IsBusy(Kind::Reinforce)) return Code::DUPLICATED_REQUEST;
    if (!item) return Code::FAILED_NULL_ITEM;
    if (!ItemUtil::IsAbleToReinforce(*item)) return Code::FAILED_CAN_NOT_REINFORCE;
    if (item->IsAwaitWebResponse()) return Code::WAIT_WEB_RESPONSE;
    if (request.materialHandleCounts.IsNull()) return Code::FAILED_NULL_ITEM;
    const int32_t reinforce = item->GetIntOrDefault(PropNames::Reinforce), grade = item->GetIntOrDefault(PropNames::Grade, 1);
    // The optional keeps an item without a durability property apart from one whose durability is
    // 0, so that CalcReinforceCost can treat them differently.
    const auto durability =
        item->ContainsKey(PropNames::Durability) ? std::optional(item->GetIntOrDefault(PropNames::Durability)) : std::nullopt;
    const auto costs = Table(TableNames::ItemReinforceCost);
    cost = ItemUtil::CalcReinforceCost(*costs, *item, reinforce, grade, durability);
    if (Parent()->GameMoney() < cost) return Code::FAILED_NOT_ENOUGH_GAME_MONEY;
    // Depends on the present reinforcement, so the wanted materials can change from step to step.
    // The null test below must precede the loop, which dereferences the set.
    const auto set = ItemUtil::GetReinforceMaterialSet(*Table(TableNames::Item), *costs, *item, grade, reinforce);
    if (!set) return Code::FAILED_NULL_ITEM;
    for (const auto& [material, count] : materials) {
      if (!material || material == item) return Code::FAILED_NULL_ITEM;
      if (material->StackCount() < count || !IsOneOf(*material, *set)) return Code::FAILED_NOT_ENOUGH_MATERIAL;
    }
    // At least the wanted count is needed, so a surplus passes: if 3 are wanted, 2 are refused,
    // while 3 or 4 are accepted.
    return Sum(materials) < set->count ? Code::FAILED_NOT_ENOUGH_MATERIAL : Code::SUCCESS;
  };
  if (const Code code = check(); code != Code::SUCCESS) return Reply(result(code));

  Confirm(
      Kind::Reinforce, {item}, StorePayment(ToItems(materials), cost), "ReinforceItem error - {1}", result(Code::FAILED),
      [=](IPersistencyClient& to) {
        return to.Send(Web::CharEquipItemReinforce{.ItemGuid = item->Guid(), .Materials = ToGuids(materials)});
      },
      [=](FocItemInventory& self, const Response& answer) {
        using enum Response::ErrorCode;
        FieldObject& player = *self.Parent();
        // A failed roll and a disassembled item change the inventory and the balance just as a
        // success does, so all three are carried out. For other errors nothing is applied here.
        if (answer.Error == Ok || answer.Error == FailedRate || answer.Error == Disassemble) self.ResponseReinforce(answer, item);
        // Disassemble is left out on purpose of the counters: it adds to neither the success nor
        // the failure achievement, nor to the master achievement.
        if (answer.Error == Ok || answer.Error == FailedRate) {
          CountAchievement(player, answer.Error == Ok ? "ItemReinforceSuccess" : "ItemReinforceFail");
          CountMasterAchievement(player, "ItemReinforce");
        }
        auto packet = result(Translate({{Ok, Code::SUCCESS},
                                        {CannotReinforce, Code::FAILED_CAN_NOT_REINFORCE},
                                        {NotEnoughGameMoney, Code::FAILED_CAN_NOT_REINFORCE},
                                        {NotEnoughMaterial, Code::FAILED_NOT_ENOUGH_MATERIAL},
                                        {Disassemble, Code::DISASSEMBLE},
                                        {FailedRate, Code::FAILED_RATE}},
                                       answer.Error, Code::FAILED));
        packet.DisassembleItemId = answer.DisassembleItemId;
        packet.DisassembleItemCount = answer.DisassembleItemCount;
        return packet;
      });
}

void FocItemInventory::ResponseReinforce(const Web::CharEquipItemReinforce::Response& answer, const ItemPtr& item) {
  Parent()->SetGameMoney(answer.CurrentGameMoney);
  ReflectionItems(answer.CreatedItems, {}, true);
  RemoveItems(answer.RemoveItems);
  SetStackCountsByWeb(answer.UpdatedItems);
  // An answer without MainItem means that the item is gone. RemoveItems may already have taken it
  // out, so it is removed here only if its handle still leads to the same item.
  if (!answer.MainItem) {
    if (Get(item->Handle()) == item) RemoveItem(item, false, true);
    return;
  }
  item->Set(PropNames::Durability, answer.MainItem->Durability);
  // Durability is stored before this test because it can change while the reinforcement stays the
  // same. With 5 before and 5 after, the method ends here; with 6 after, the new value is set and
  // Improved runs.
  if (item->GetIntOrDefault(PropNames::Reinforce) == answer.MainItem->Reinforce) return;
  item->SetReinforce(answer.MainItem->Reinforce);
  Improved(item);
}

}  // namespace ZoneServerLib::Components::Basic
