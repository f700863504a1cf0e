/*
 * Works out what the panel shows for drawing an item's options anew, and sends the request.
 * ReadStep turns the target into lines, material needs and a price, which depend on the slots in
 * locked_. FixAction changes that set and calls Update; ReqEnchant looks up the materials once
 * more and hands them to the zone with the locked slots. IsRequestRunning stays on after a request
 * that went out and is lowered here when none did.
 */
#include "frontend/items/Enchant.h"

#include <algorithm>

#include "base/Text.h"
#include "client/Account/ItemInventory.h"
#include "client/Session/Client.h"
#include "client/Session/ZoneRequests.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "frontend/items/ItemValidCheck.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Text.h"
#include "rules/PureFormula/ItemUpgrade.h"

namespace ViewModel {

namespace Log = Logger::Log;
namespace ItemUtil = PureFormula::ItemUtil;
using ClientLib::ItemInstance, IES::IESTableManager::GetClass, IES::IESTableManager::GetTable;

namespace {

constexpr size_t kMostOptions = 5;

bool IsLegend(const IES::IESClass& option) { return option.GetStringOrDefault("OptionType") == "Legend"; }
Str OptionDesc(const IES::IESClass& option, const Str& value) {
  const Str text = Replace(option.GetStringOrDefault("Description"), "{Arg1}", value);
  return IsLegend(option) ? Format("[FF8600]{0}[-]", text) : text;
}
// Stable, so that within the legends and within the rest the lines keep their order.
template <class Options>
void LegendsFirst(Options begin, Options end) {
  std::stable_partition(begin, end, [](const EnchantOption& option) { return option.IsLegend; });
}

}  // namespace

bool EnchantViewModel::IsTarget(const ItemInstance& item) const { return ItemValidCheck::AbleToEnchant(item); }

void EnchantViewModel::ReadOptions() {
  OptionInfos.clear();
  if (!HasTarget()) return;
  const ItemInstance& item = *TargetItemInstance();
  // A slot whose option isn't found still gets a line, an empty one with Index -1. Only a random
  // option's line carries its slot number and can therefore be locked.
  const auto add = [&](const char* slot, int32_t i) {
    const auto option = GetClass("ItemOption", item.GetIntOrDefault(Format("{0}{1}", slot, i)));
    EnchantOption& line = OptionInfos.emplace_back();
    if (!option) return;
    line.Text = OptionDesc(*option, Format("{0:f1}", item.GetOrDefault(Format("{0}Value{1}", slot, i))));
    line.IsLegend = IsLegend(*option);
    if (std::string_view(slot) != "OptionSlot") return;
    line.Index = i;
    line.IsLocked = locked_.Contains(i);
  };
  // Fixed options take up part of MaxOptionCount: with 5 places and 2 fixed ones, the random slots
  // are 0 to 2. A fixed slot holding 0 gets no line but is still counted.
  const auto fixed = static_cast<int32_t>(item.GetStringArray("FixedOption").size());
  for (int32_t i = 0; i < fixed; ++i)
    if (item.GetIntOrDefault(Format("FixedOptionSlot{0}", i)) != 0) add("FixedOptionSlot", i);
  // An offset rather than an iterator, since the lines added next may move the vector's storage.
  const auto first = static_cast<ptrdiff_t>(OptionInfos.size());
  for (int32_t i = 0; i < item.GetIntOrDefault("MaxOptionCount") - fixed; ++i) add("OptionSlot", i);
  LegendsFirst(OptionInfos.begin() + first, OptionInfos.end());
  OptionInfos.resize(std::min(OptionInfos.size(), kMostOptions));
}

// Keeps at least one lockable line open for the draw. With 3 of them, a second lock passes (1 + 1
// < 3) and a third is refused (2 + 1 >= 3); a single one can't be locked at all. A refusal returns
// before Update, as nothing has changed.
void EnchantViewModel::FixAction(const EnchantOption& option) {
  if (option.Index < 0) return;
  const auto count = [this](auto is) { return std::ranges::count_if(OptionInfos, is); };
  if (option.IsLocked) {
    locked_.Remove(option.Index);
  } else if (count([](const auto& each) { return each.IsLocked; }) + 1 >= count([](const auto& each) { return each.Index >= 0; })) {
    return Warn(Text(1922));
  } else {
    locked_.Add(option.Index);
  }
  Update();
}

void EnchantViewModel::ReadStep() {
  ReadOptions();
  // Both needs are emptied first, so an early return leaves nothing of the previous target in
  // them.
  Material.Read({});
  FixedCost.Read({});
  const auto items = GetTable("Item"), costs = GetTable("EnchantCost_Material"), prices = GetTable("EnchantCost_GameMoney");
  if (!HasTarget() || !items || !costs || !prices) return;
  const ItemInstance& item = *TargetItemInstance();
  const int32_t grade = item.GetIntOrDefault("Grade", 1), locks = static_cast<int32_t>(locked_.size());
  Dict<int32_t, int32_t> materials, forLocks;
  client().ItemInventory->FindEnchantMaterials(&item, locks, materials, forLocks);
  Material.Read(ItemUtil::GetEnchantMaterialSet(*items, *costs, grade, locks));
  FixedCost.Read(ItemUtil::GetEnchantFixedOptionMaterialSet(*items, *costs, grade, locks), materials);
  RequiredMoney = ItemUtil::CalcEnchantCost(*prices, locks, item.GetIntOrDefault("EnchantCount", 1), grade);
}

void EnchantViewModel::CleanUp() {
  // The locks are slot numbers of the old target and would hit unrelated options on the next one.
  locked_ = Seq<int32_t>(empty);
  IsRequestRunning(false);
  UpgradeViewModel::CleanUp();
}

// Tells one thing at a time: money, then the draw's material, then the cost of the locks. It
// expects a target whose step isn't ready.
Str EnchantViewModel::Shortage() const {
  if (!IsAffordable) return Text(51);
  return Format("{0} {1}", (Material.Suffices ? FixedCost : Material).Icon->ItemName(), Text(171));
}

void EnchantViewModel::ReqEnchant() {
  IsRequestRunning(true);
  Dict<int32_t, int32_t> materials, fixedCost;
  const bool isPaid = HasTarget() && client().ItemInventory->FindEnchantMaterials(
                                         TargetItemInstance().get(), static_cast<int32_t>(locked_.size()), materials, fixedCost);
  if (!isPaid) Log::Debug("EnchantInfoViewModel", "not enough material items.");
  // Once the request is out the flag stays on until the zone's answer lowers it; the other ways
  // out lower it at once.
  if (isPaid && ClientLib::ReqZoneItemEnchant(client(), TargetItemInstance()->Handle, locked_, materials, fixedCost)) return;
  if (isPaid) Toast(Text(1241));
  IsRequestRunning(false);
}

std::vector<Str> EnchantViewModel::AttachableOptions() const {
  if (!HasTarget()) return {};
  const ItemInstance& item = *TargetItemInstance();
  const char* source = item.GetIntOrDefault("Born") == 1 ? "Craft" : "Drop";
  const auto types = GetTable(Format("EquipmentOptionType_{0}", source)), ranks = GetTable(Format("EquipmentOptionRank_{0}", source));
  if (!types || !ranks) return {};
  std::vector<EnchantOption> options;
  // EnchantOption just carries the legend mark through the sorting here. The value's place in the
  // text is taken by a range such as 5.0 ~ 12.5.
  for (const auto& [option, least, most] : ItemUtil::GetAttachableOptions(
           *types, *ranks, *GetTable("ItemOption"), item.GetStringOrDefault("Group"), item.GetIntOrDefault("Grade", 1)))
    options.push_back({OptionDesc(*option, Format("{0:f1} ~ {1:f1}", least, most)), IsLegend(*option)});
  LegendsFirst(options.begin(), options.end());
  std::vector<Str> texts;
  for (const EnchantOption& option : options) texts.push_back(option.Text);
  return texts;
}

}  // namespace ViewModel
