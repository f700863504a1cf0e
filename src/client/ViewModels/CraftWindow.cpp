/*
 * Turns the recipes that the player knows into entries for the craft window. Each recipe becomes a
 * CraftViewModel, which looks up its result and materials in the tables and answers from the
 * client's current data whether it is worth recommending, can be worn and can be paid for.
 * UpdateCraftList filters these entries by shown_ and fills CraftList and FilterList.
 * UpdateRecommendList pays no heed to shown_ and puts at most one recipe into Recommend. Points of
 * results are computed from the tables, while worn items carry theirs in "OverAllPoint".
 */
#include "client/ViewModels/CraftWindow.h"

#include "client/Account/Character.h"
#include "client/Account/CharacterInstances.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/ItemInventory.h"
#include "client/Quests/ProgressChecker.h"
#include "client/Quests/QuestLog.h"
#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "rules/PureFormula/ItemStats.h"
#include "rules/PureFormula/ItemUtil.h"

namespace ClientLib::ViewModels {

using IES::IESTableManager::GetTable;
using PureFormula::ItemUtil::IsAbleToEquipItem;

static int32_t PointOf(const IESClass& item) { return PureFormula::ItemUtil::GetItemOverAllPoint(item, GetTable("EquipmentQuality")); }

CraftViewModel::CraftViewModel(Client& client, const CraftRecipeInfo& recipe)
    : BaseClass(recipe.BaseClass.get()), First(recipe.First()), Lock(recipe.Lock()), client_(&client) {
  const IESTable& items = *GetTable("Item");
  ResultClass = items.Get(recipe.FirstResultItem);
  OverAllPoint = PointOf(*ResultClass);
  for (const auto& [name, count] : PureFormula::CraftUtil::GetMaterialItem(*GetTable("Craft"), recipe.ClassId()))
    Materials.emplace_back(items.Get(name), count);
}

bool CraftViewModel::ShowRecommend() const {
  using enum WebGameService::Contracts::Models::Item::ItemTypes;
  // A result without a type counts as recommended; one with a type has to be player equipment.
  if (!ResultClass->ContainsKey("ItemType")) return true;
  if (PureFormula::ItemUtil::ConvertStringToItemType(ResultClass->GetStringOrDefault("ItemType")) != PLAYER_EQUIPMENT) return false;
  const int32_t* handle = client_->Character->EquipSlots().Find(IES::GetIntRange(*ResultClass, "EquipSlot").min);
  // With nothing worn in the slot there is nothing to compare with, so the result is recommended.
  if (!ResultClass->ContainsKey("EquipSlot") || !handle) return true;
  const auto worn = client_->ItemInventory->FindByHandle(*handle);
  // A tie is enough: 500 points against 500 worn pass, 499 don't. A handle whose item isn't in the
  // inventory gives false.
  return worn && OverAllPoint >= worn->GetIntOrDefault("OverAllPoint");
}
bool CraftViewModel::AbleToEquip() const { return client_->Player && IsAbleToEquipItem(client_->Player->JobClass, ResultClass); }
bool CraftViewModel::AbleToCraft() const {
  // Stacks are counted by class: with 3 needed and 2 held the craft fails here, before the money
  // is looked at. Both checks are for a single craft.
  for (const auto& [item, count] : Materials)
    if (client_->ItemInventory->GetStackCountByClassId(item->ClassId()) < count) return false;
  return client_->FamilyData->GameMoney >= CostGameMoney();
}

void CraftWindowViewModel::Shows(const Shown& value) {
  // The same filters again don't rebuild the list. After a change of inventory, money or quests,
  // UpdateCraftList has to be called directly.
  if (shown_ == value) return;
  shown_ = value;
  UpdateCraftList();
}

void CraftWindowViewModel::UpdateCraftList() {
  using enum ECategory;
  const auto groups = PureFormula::CraftUtil::GetCategories(shown_.Category);
  // In these three categories OnlyEquipable has no effect, so its default of true doesn't empty
  // them.
  const bool isWorn = shown_.Category != Manufactured && shown_.Category != Consume && shown_.Category != BossCard;
  const auto isQuestOn = [this](const Seq<Str>& quests) {
    // A recipe that names no quests passes; otherwise one attached quest out of those named is
    // enough.
    return quests.empty() || First(client_.Quests->Attached(), [&](const auto& quest) { return quests.Contains(quest.ClassName()); });
  };
  CraftList.clear();
  FilterList.clear();
  for (const auto& recipe : client_.CraftInventory->GetCraftListByGroupList(Seq<Str>(groups.begin(), groups.end()))) {
    CraftViewModel craft(client_, *recipe);
    if (shown_.OnlyRecommended && !craft.ShowRecommend()) continue;
    if (shown_.OnlyEquipable && isWorn && !craft.AbleToEquip()) continue;
    if (shown_.OnlyCraftable && !craft.AbleToCraft()) continue;
    if (!isQuestOn(recipe->GetStringArray("ReqQuest"))) continue;
    // Comes after all the filters, so that FilterList names just the kinds that are in CraftList,
    // each once.
    if (const Str kind = craft.ResultItemSubCategory(); !std::ranges::count(FilterList, kind)) FilterList.push_back(kind);
    CraftList.push_back(craft);
  }
  // Sorts from the lowest points to the highest and raises "CraftList" itself. Both lists are
  // complete by then, so a listener may read either of them.
  SortCraftList(&CraftViewModel::OverAllPoint);
  OnPropertyChanged("FilterList");
}

CraftWindowViewModel::RecommendResult CraftWindowViewModel::UpdateRecommendList() {
  // Whether an item can be worn depends on the player's job, so without a player there is no
  // answer.
  if (!client_.Player) return {};
  OrderedMap<Str, int32_t> worn;  // points by group
  for (int32_t slot = 0; slot < 10; ++slot) {
    const int32_t* handle = client_.Character->EquipSlots().Find(slot);
    // An empty slot is looked up as handle 0; a slot counts only if the lookup finds an item.
    if (const auto item = client_.ItemInventory->FindByHandle(handle ? *handle : 0))
      worn.TryAdd(item->Group(), item->GetIntOrDefault("OverAllPoint"));
  }
  RecommendResult found;
  Ptr<const CraftRecipeInfo> best;
  for (const auto& [id, recipe] : client_.CraftInventory->All()) {
    const auto item = recipe->FirstResultClass;
    // Recipes whose result has no class are passed over here, before a CraftViewModel is made of
    // one, since its constructor throws for a missing item.
    if (!item || !IsAbleToEquipItem(client_.Player->JobClass, item)) continue;
    const int32_t points = PointOf(*item), *others = worn.Find(item->Group());
    const int32_t gain = points - (others ? *others : found.LastOverAllPoint);
    if (gain <= 0 || gain <= found.LastOverAllPoint) continue;
    best = recipe.get();
    found = {true, gain, points};
  }
  // Recommend is written only on success, so callers have to go by isFound.
  if (!best) return {};
  Recommend = {CraftViewModel(client_, *best)};
  OnPropertyChanged("Recommend");
  return found;
}

}  // namespace ClientLib::ViewModels
