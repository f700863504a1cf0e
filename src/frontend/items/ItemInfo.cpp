/*
 * Works out what the item information shows: texts, options, cards, trade state and the actions
 * that are possible now. SetItemInfo clears the old facts, lets the helpers fill in their parts,
 * and sets TargetItemVm last. Items of the family take a shorter path, without equipment, cards or
 * upgrades. The helpers share the ItemFacts they are given, and some read what an earlier one
 * wrote or returned. UpdateByClientInventory runs it all again for an item that is still held, and
 * ItemInfoCommand starts it from a click.
 */
#include "frontend/items/ItemInfo.h"

#include <algorithm>

#include "base/Text.h"
#include "client/Account/Character.h"
#include "client/Account/CharacterInstances.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/FamilyInventories.h"
#include "client/Account/ItemInventory.h"
#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "frontend/items/Equipment.h"
#include "frontend/items/ItemHelper.h"
#include "frontend/items/ItemTexts.h"
#include "frontend/items/ItemValidCheck.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/LabelColor.h"
#include "frontend/kit/Tables.h"
#include "frontend/kit/Text.h"
#include "frontend/rules/Descriptions.h"
#include "frontend/rules/Items.h"
#include "rules/PureFormula/Availability.h"
#include "rules/PureFormula/ItemUtil.h"

namespace ViewModel {

using ClientLib::ItemInstance, IES::IESTableManager::GetClass;

namespace {

constexpr char kLog[] = "ItemInfoViewModel";

// Dereferenced without a check, so FamilyData must be there before an item is described.
const ClientLib::Family::FamilyInfo& Family() { return *client().FamilyData; }
bool IsOfFamily(const ItemInstance& item) { return item.IdSpace() == "FamilyItem"; }

// "All jobs", or the hero's own kind; the first one in red if his isn't among them.
Str JobText(const IES::IESClass& item) {
  const IES::RowList jobs = AvailableJobs(item);
  // A missing "Job" table gives an empty list as well, so the table can be dereferenced below.
  if (jobs.empty()) return "";
  const Seq<Str> kinds = IES::IESTableManager::GetTable("Job")->GetCategoryList();
  // AvailableJobs gives at most one row for a category and none for "Extends". With six
  // categories, "Extends" among them, five jobs therefore mean all.
  if (jobs.size() == kinds.size() - (kinds.Contains("Extends") ? 1 : 0)) return Text(737);
  const auto name = [](const IES::IESClass& job) -> Str { return Format("{0} {1}", IES::GetName(job), Text(1984)); };
  const auto& own = client().Character->Job();
  for (const auto& job : jobs)
    if (own && own->Category() == job->Category()) return name(*job);
  return AppendColor(name(*jobs[0]), LabelColorType::LightRed);
}

// Main status.

// Boots and gloves have one of several; the first one that this item has counts. Jewels have none.
Str MainStat(const ItemInstance& item) {
  const ItemGroupForInfo group = GetItemGroupForItemInfo(item.GetStringOrDefault("Group"));
  if (group == ItemGroupForInfo::Weapon || group == ItemGroupForInfo::Armor) return GetPrimaryStatClassName(item);
  if (group != ItemGroupForInfo::SubEquipment) return "";
  // LevelUpProp names the candidates; the one whose "Base" column isn't 0 is taken.
  for (const Str& stat : IES::GetStringArray(item, "LevelUpProp"))
    if (item.GetOrDefault(Format("Base{0}", stat)) != 0) return stat;
  return "";
}
// "120 (100 +20)"
Str MainStatText(double base, double now) {
  if (base == 0 && now == 0) return "";
  // A current value below the base isn't shown: 100 and 90 give just "100".
  if (base >= now) return Format("{0}", base);
  return Format("{0} [sub]({1} {2}+{3}[-])[/sub]", now, base, GetColorTag(LabelColorType::SkyBlue), now - base);
}

// Options.

// Which status it raises, as its name says: "Add_AttackPower". Null, and logged, if there is no such option.
Str StatOf(const ItemInstance& item, const Str& place) {
  const int32_t id = item.GetIntOrDefault(place);
  const auto option = GetClass("ItemOption", id);
  if (!option) {
    Logger::Log::Error(kLog, "Not Found ItemOption In Table _ ItemHandle : {0}, Option Property {1}, optionClassId {2}", item.Handle, place,
                       id);
    return {};
  }
  const Str name = option->ClassName();
  // The name must have exactly two parts. One like "Add_Attack_Power" has three, so it is logged
  // and gives null.
  const auto words = Split(name, '_');
  if (words.size() == 2) return words[1];
  Logger::Log::Error(kLog, "InValid ItemOption _ TargetClassId : {0}", name);
  return {};
}

// Returns how much they raise the main status.
int32_t SetEnchantOptions(ItemFacts& facts, const ItemInstance& item, const Str& mainStat) {
  // The fixed options take their places out of this total: with 4 places and 2 fixed ones, only
  // OptionSlot0 and OptionSlot1 are read below.
  const int32_t places = item.GetIntOrDefault("MaxOptionCount");
  int32_t fixed = 0, raised = 0;
  for (; fixed < places && item.ContainsKey(Format("FixedOptionSlot{0}", fixed)); ++fixed) {
    const Str place = Format("FixedOptionSlot{0}", fixed);
    if (item.GetIntOrDefault(place) == 0 || StatOf(item, place).IsNull()) return 0;  // nobody knows which of the others count
  }
  for (int32_t i = 0; i < places - fixed; ++i) {
    const Str place = Format("OptionSlot{0}", i);
    const int32_t id = item.GetIntOrDefault(place), value = item.GetIntOrDefault(Format("OptionSlotValue{0}", i));
    // An empty place is skipped and the next ones are still read, whereas an option that can't be
    // resolved ends the loop and keeps the lines found so far.
    if (id == 0) continue;
    const Str stat = StatOf(item, place);
    if (stat.IsNull()) break;
    if (stat == mainStat) raised += value;
    // GetClass can be dereferenced here, since StatOf has just found the same option.
    facts.EnchantOptionList.push_back({GetItemOptionDescription(value, id), GetClass("ItemOption", id)->GetStringOrDefault("OptionType")});
  }
  // Stable, so that within the legends and within the rest the order of the slots is kept.
  std::ranges::stable_partition(facts.EnchantOptionList, [](const auto& option) { return option.Type == "Legend"; });
  return raised;
}

// The options that an item has from the start: the fixed ones, then all of its base status but `mainStat`.
void SetMainOptions(ItemFacts& facts, const ItemInstance& item, const Str& mainStat) {
  std::string lines;
  const auto add = [&](const Str& line) { lines += line.empty() ? "" : lines.empty() ? std::string(line) : "\n" + std::string(line); };
  const Str group = item.GetStringOrDefault("Group");
  // For bracelets and necklaces the count stays 0.
  if (group != "Bracelet" && group != "Necklace") facts.MaxEnchantOptionCount = item.GetIntOrDefault("MaxOptionCount");
  for (int32_t i = 0; i < 4 && item.ContainsKey(Format("FixedOptionSlot{0}", i)); ++i) {
    const int32_t id = item.GetIntOrDefault(Format("FixedOptionSlot{0}", i));
    if (id == 0) continue;
    add(AppendColor(GetItemOptionDescription(item.GetIntOrDefault(Format("FixedOptionSlotValue{0}", i)), id), LabelColorType::S));
    // Each filled fixed place leaves one less for enchanting: 5 places with 2 fixed options give
    // 3. The lower bound keeps the 0 of bracelets and necklaces from going negative.
    facts.MaxEnchantOptionCount = std::max(facts.MaxEnchantOptionCount - 1, 0);
  }
  const IES::RowList stats = IES::IESTableManager::GetByCategory("Dictionary", "Item.StatList");
  if (stats.empty()) Logger::Log::Error(kLog, "Not Found Dictionary");
  // Values come from the base class, so what this one item has gained isn't in these lines. The
  // main status is left out because SetEquipment shows it on its own; with an empty mainStat, as
  // for costumes, the name compared is just "Base".
  for (const auto& stat : stats)
    if (const int32_t value = item.BaseClass->GetIntOrDefault(stat->ClassName());
        value != 0 && stat->ClassName() != Format("Base{0}", mainStat))
      add(Format(stat->GetStringOrDefault("Description"), value));
  facts.MainOptionList = lines.empty() ? Str("") : AppendColor(lines, LabelColorType::Khaki);
}

void SetCards(ItemFacts& facts, const ItemInstance& item) {
  facts.MaxCardSlot = item.GetIntOrDefault("CardSlot");
  std::string lines;
  // A card whose row isn't found adds neither picture nor text, so CardPaths can be shorter than
  // Cards. MaxCardSlot counts the sockets, filled or not.
  for (const ItemInstance::Card& card : item.Cards) {
    const auto row = FindRow("Item", card.ClassId);
    if (!row) continue;
    facts.CardPaths.push_back(row->GetStringOrDefault("BossCardImage"));
    if (!lines.empty()) lines += '\n';
    lines += GetDescriptionCalcProperty(*row, "Description2", card.Level, true);
  }
  facts.CardOptionDescription = lines;
}

// Trade.

void SetTrade(ItemFacts& facts, const ItemInstance& item) {
  using enum ItemFacts::TradeState;
  using enum ItemFacts::TeamStorageState;
  // Free to trade and store unless one of the cases below applies; a type or way of binding that
  // isn't named there changes nothing.
  facts.ItemTradeState = TradeAble;
  facts.StorageAble = StoraeAble;
  const Str type = item.GetStringOrDefault("BindType"), way = item.GetStringOrDefault("BindWay");
  const bool isOfHero = type == "character", isForGood = item.GetBoolOrDefault("BindLock");
  if (IsOfFamily(item)) {
    facts.ItemTradeState = TradeUnable_BindLock;
    facts.StorageAble = StorageUnable;
  } else if ((isOfHero || type == "family") && (way == "equip" || way == "pick")) {
    // With "pick" it counts as bound at once. With "equip" the flag decides: a "character" item
    // with BindOnChar unset and BindLock set becomes TradeAble_BeforeEquipBindLock and can still
    // be stored.
    const bool isBound = way == "pick" || item.GetBoolOrDefault(isOfHero ? "BindOnChar" : "BindOnFamily");
    facts.ItemTradeState = isBound ? (isForGood ? TradeUnable_BindLock : TradeUnable_BindAble)
                                   : (isForGood ? TradeAble_BeforeEquipBindLock : TradeAble_BeforeEquip);
    // An item bound to the family can still go to the storage; only one bound to the hero can't.
    if (isOfHero && isBound) facts.StorageAble = StorageUnable;
  }
}

// The upgrades that the item can have now.

void SetUpgrades(ItemFacts& facts, const ItemInstance& item) {
  facts.IsLevelUpUnlock = Family().GetBool("Unlock_ItemLevelUp");
  facts.AbleToLevelUp = ItemValidCheck::AbleToLevelUp(item);
  facts.AbleToReinforce = ItemValidCheck::AbleToReinforceItem(item);
  facts.AbleToTranscendence = ItemValidCheck::AbleToTranscendence(item);
  facts.AbleToEnchant = ItemValidCheck::AbleToEnchant(item);
  facts.AbleToFusion = ItemValidCheck::AbleToFusion(item);
  // Reads what SetCards wrote, so SetCards has to run first.
  facts.AbleToCard = facts.MaxCardSlot > 0;
  facts.AbleToCardEquip = item.BaseClass->Category() == "BossCard";
}

void SetUses(ItemFacts& facts, const ItemInstance& item) {
  const auto& player = client().Player;
  // Items of the family are never looked up among the worn ones.
  const bool isOfFamily = IsOfFamily(item), isWorn = !isOfFamily && ItemValidCheck::IsEquipped(item);
  const int32_t gender = item.GetIntOrDefault("AvailableGender");
  const Str type = item.GetStringOrDefault("ItemType"), group = item.GetStringOrDefault("Group");
  facts.AbleToUnEquip = isWorn;
  // A gender of 0 or less fits everyone. If the item asks for one and there is no player, it can't
  // be equipped.
  facts.AbleToEquip = !isWorn && (type == "Equip" || type == "Card") && (gender <= 0 || (player && gender == player->Gender)) &&
                      IsAvailableEquip(*item.BaseClass);
  facts.AbleToSell = isOfFamily ? PureFormula::FamilyItemUtil::AbleToSell(item) : ItemValidCheck::AbleToSell(item);
  facts.AbleToDisassemble = !isWorn && PureFormula::ItemUtil::IsAbleToRecycle(&item);
  facts.AbleToUse = isOfFamily ? PureFormula::FamilyItemUtil::AbleToUse(item)
                               : item.ClassName() != "Soul_Crystal" && (group == "Consume" || group == "Box" || group == "BindUnlock");
  // The family's items are counted by class in its own inventory, the hero's by the stack itself.
  const int32_t count = isOfFamily ? Family().FamilyItems->GetCount(item.ClassId()) : item.StackCount();
  const int32_t most = item.GetBoolOrDefault("EnableUseBundle") ? item.GetIntOrDefault("UseBundleCount") : 0;
  facts.AbleToUseAll = count > 1 && item.GetBoolOrDefault("EnableUseAll");
  // Never more than there are: 7 items with a bundle of 10 give 7. A single item, or a bundle of 1
  // or less, gives 0.
  facts.UseBundleCount = count > 1 && most > 1 ? std::min(count, most) : 0;
}

void SetEquipment(ItemFacts& facts, const ItemInstance& item) {
  const bool isCostume = item.GetStringOrDefault("InventorySortIndex") == "Costume";
  facts.ItemInfoViewType = isCostume ? ItemFacts::ViewType::Costume : ItemFacts::ViewType::Equipable;
  Str mainStat = "";
  // A costume keeps this empty, so none of its options count as a raise and no main status is
  // written.
  if (!isCostume) mainStat = MainStat(item);
  SetMainOptions(facts, item, mainStat);
  const int32_t raised = SetEnchantOptions(facts, item, mainStat);
  if (!mainStat.empty()) {
    facts.MainStatName = TextIn("Stat", mainStat, "Name");
    // What the enchant options add is taken out first, so that the brackets show only the other
    // gains: base 100, now 135 and 15 from options give "120 (100 +20)".
    facts.MainStatStr = MainStatText(item.GetOrDefault(Format("Base{0}", mainStat)), item.GetIntOrDefault(mainStat) - raised);
  }
}

}  // namespace

void ItemInfoViewModel::SetItemInfo(const Ref<ItemInstance>& item) {
  // Resets the facts alone; Actions and the callbacks that the screen has set stay. Without it,
  // lists such as CardPaths would grow with each item.
  static_cast<ItemFacts&>(*this) = {};
  if (!item) return TargetItemVm(Ref<IconViewModel>::New());
  Job = JobText(*item->BaseClass);
  ItemType = KindOf(*item);
  ItemAttribute = item->GetStringOrDefault("WeaponAttribute");
  SetTrade(*this, *item);
  SetUses(*this, *item);
  if (IsOfFamily(*item)) {
    Name = item->Name();
    Description = Lines({GetDescriptionStringProperty(*item, "Description"), item->GetStringOrDefault("Description2")});
    return TargetItemVm(IconOf(item));
  }
  Name = Format("{0}{1}[-]", GetColorTagByGrade(item->GetIntOrDefault("Grade")), item->Name());
  Description = DescriptionOf(*item);
  OverAll = GetItemOverAllPoint(*item);
  // Each transcendence adds two levels: a base of 30 with 3 of them gives 36.
  MaxLevel = item->GetIntOrDefault("BaseMaxLevel") + 2 * item->GetIntOrDefault("TranscendenceCount");
  Durability = GetItemDurability(*item);
  // An item that can be equipped has durability even at 0, but not if its slot range begins at 6
  // or above.
  HasDurability = (Durability != 0 || item->CanEquip()) && item->EquipSlotRange.min < 6;
  if (item->GetStringOrDefault("ItemType") == "Equip") SetEquipment(*this, *item);
  // Before SetUpgrades, which needs MaxCardSlot.
  SetCards(*this, *item);
  SetUpgrades(*this, *item);
  // Set last, so that whoever follows it finds the facts complete.
  TargetItemVm(IconOf(item));
}

void ItemInfoViewModel::UpdateByClientInventory() {
  // A copy, because SetItemInfo replaces the icon that the returned reference points into.
  const Ref<ItemInstance> item = TargetItemInstance();
  // The hero's item is fetched anew by its handle. One of the family keeps its instance as long as
  // the family has at least one of that class.
  const auto held = !item                                                 ? nullptr
                    : !IsOfFamily(*item)                                  ? client().ItemInventory->FindByHandle(item->Handle)
                    : Family().FamilyItems->GetCount(item->ClassId()) > 0 ? item
                                                                          : nullptr;
  if (held) return SetItemInfo(held);
  // Also reached if there was no item at all. The old facts stay as they are, so it is up to the
  // callback to react.
  if (OnTargetItemDisappear) OnTargetItemDisappear();
}

// Both functions hold the inventory by reference, so it must outlive the command.
ClickCommand ItemInfoCommand(InventoryViewModel& inventory) {
  return {[&inventory](IconViewModel& clicked) {
            // An icon without an item leaves the selection and the open information untouched.
            if (!clicked.ItemInstance) return false;
            // The earlier selection is dropped before the new one is made.
            inventory.DeSelectItem();
            inventory.SelectItem(clicked);
            inventory.OpenItemInfo(true);
            inventory.CharacterEquipVM->ItemInfoVM->SetItemInfo(clicked.ItemInstance);
            return true;
          },
          [&inventory](IconViewModel&) {
            inventory.DeSelectItem();
            inventory.OpenItemInfo(false);
            return true;
          }};
}

}  // namespace ViewModel
