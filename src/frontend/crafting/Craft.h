// What the player can make: the recipes of a category, the chosen one with its materials, and how many.
//
// The model tells of "CraftList", and of "SelectedCraftItem" whenever anything has changed that concerns the chosen recipe.
#pragma once

#include <optional>
#include <vector>

#include "frontend/crafting/CraftFilter.h"
#include "frontend/crafting/CraftQuests.h"

namespace ViewModel {

// A recipe.
struct CraftSlotModel final : Counted {
  Ptr<IES::IESClass> CraftIes, CraftResultItemClass;  // and the first thing that it makes
  Ref<IconViewModel> TargetIconViewModel;             // of that
  std::vector<CraftMaterial> Materials;               // four at most
  bool AbleCraftItem = false;                         // one of it, now
  bool NoHaveCraftRecipe = true;                      // the family doesn't know it
  bool IsFirstCraft = false;
  bool IsNewCraftItem = false;  // the player hasn't seen it in the list before

  Str Name() const;  // of what it makes
  int32_t CostGameMoney() const { return CraftIes->GetIntOrDefault("CostGameMoney"); }
  bool IsPluralCraftAble() const { return CraftIes->GetBoolOrDefault("IsPluralCraftAble"); }
};

class CraftViewModel final : public ViewModelBase {
 public:
  // Anew each time that the player comes to make something.
  void Init();

  // The list.
  std::optional<ViewModel::CraftFilter> CraftFilter;
  PROP(bool, IsFiltering, IfChanged)  // the player changes it
  const Str& CurrentCategory() const { return category_; }
  void CurrentCategory(const Str& category);  // one of PureFormula::CraftUtil::ECategory; nothing for others
  void UpdateCraftList();
  PROP(Seq<Ref<CraftSlotModel>>, CraftList, Always)
  Ref<CraftSlotModel> Find(std::string_view recipe) const;  // null if the list doesn't show it

  // The chosen recipe, or null.
  const Ref<CraftSlotModel>& SelectedCraftItem() const { return chosen_; }
  void Select(const Ref<CraftSlotModel>& recipe);
  // Of what it may make, without what is hidden.
  Seq<Ref<IconViewModel>> CraftResultItemList() const;
  ENUM(InValidCraftType, int32_t, None, NotEnoughMaterial, NotEnoughGameMoney, IsProceedingCraftQuest);
  InValidCraftType CurInValidCraftType() const;
  bool IsProceedingCraftQuest() const;
  // The materials are missing, and they are to be had where it is dangerous for the player.
  bool CraftItemObtainWarring() const;
  // How to come by one that the family doesn't know.
  struct ObtainRecipe {
    Str Zone = "-", Type = "-";
    int32_t RecommendedLevel = -1;
  };
  ObtainRecipe GetObtainRecipe() const;

  // How many.
  int32_t CraftRequestCount() const { return count_; }
  void CraftRequestCount(int64_t count);  // nothing if the materials don't suffice for it
  void SetMaxCount();
  int64_t RequiredCraftMoney() const { return chosen_ ? int64_t{count_} * chosen_->CostGameMoney() : 0; }
  void RequestCraft();

  // Quests for its materials.
  const Ref<CraftQuestChoice> Quests = Ref<CraftQuestChoice>::New();
  const Ref<CraftRouteInfoPopupViewModel> CraftRouteInfoPopupVM = Ref<CraftRouteInfoPopupViewModel>::New(Quests);
  void StartQuest();
  // Anew, once the player has chosen other places for the recipe whose quests run.
  void ApplyChangedPlaces();
  void StopQuest();

  // The player's items, money, recipes or quests have changed.
  void Refresh();

 private:
  InValidCraftType AbleToCraft(const CraftSlotModel& recipe, int64_t count) const;
  void Refresh(CraftSlotModel& recipe);
  void OnPropChangedSelectedCraftItem() { OnPropertyChanged("SelectedCraftItem"); }

  std::vector<Ref<CraftSlotModel>> recipes_;  // of all categories, by their class ids
  Ref<CraftSlotModel> chosen_;
  Str category_;
  int32_t count_ = 1;
};

}  // namespace ViewModel
