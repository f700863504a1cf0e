// Where the materials of recipes come from, and the quests that lead there: one for each material.
#pragma once

#include <vector>

#include "base/OrderedMap.h"
#include "data/IES/IESClass.h"
#include "frontend/items/Icon.h"
#include "wire/Packet/Message/Quest.h"

namespace ViewModel {

struct CraftMaterial {
  Ptr<IES::IESClass> Item;
  int32_t Count = 0;  // for one craft
};
using CraftQuest = Packet::Message::PKS_CZ_CREATE_CRAFT_QUEST::QUEST;

// Where the player looks for materials: a place each, by their class ids. He can choose others while quests run, for the recipe of those.
struct CraftQuestChoice final : Counted {
  OrderedMap<int32_t, CraftQuest> CraftQuestList;
  bool ChangedCraftQuest = false;  // since quests were last started

  // Unless he has chosen others already.
  void TakeRunningQuests();
  // If the player has chosen none, those that suit his level.
  void StartQuest(const IES::IESClass& craft, const Str& itemName, const std::vector<CraftMaterial>& materials);
};
void StopCraftQuest();
// The recipe whose quests run; 0 if none do.
int32_t RunningCraftQuest();
// Whether the player follows the quests for that recipe.
bool IsCraftQuestFollowed(const Str& recipe);

// A place where the material can be had.
struct CraftObtainInfoViewModel final : ViewModelBase {
  Ref<ViewModel::IconViewModel> IconViewModel;  // of a monster
  Str ObtainIconTextureName;                    // of all else
  Str ZoneName, MonsterName;
  int32_t Level = 0;
  bool IsWarning = false;  // dangerous for the player
  CraftQuest Quest;
  PROP(bool, IsProcess, IfChanged)  // the player looks there
  Func<void()> Click;
};

// All of them, for one material.
class CraftRouteInfoPopupViewModel final : public ViewModelBase {
 public:
  explicit CraftRouteInfoPopupViewModel(const Ref<CraftQuestChoice>& choice) : choice_(choice) {}

  Str TargetName;
  int32_t CurCount = 0, RequestedCount = 0;
  Ref<IconViewModel> ItemView;
  PROP(Seq<Ref<CraftObtainInfoViewModel>>, InfoList, Always)

  // False if there is no place to be told.
  bool InitPopup(IES::IESClass& material, int32_t held, int32_t needed);

 private:
  void OnClickCraftQuest(CraftObtainInfoViewModel& place);
  void Choose(CraftObtainInfoViewModel& place);

  const Ref<CraftQuestChoice> choice_;
};

}  // namespace ViewModel
