// New dots: what the player hasn't looked at yet.
#include "base/Text.h"
#include "client/Account/Character.h"
#include "client/Account/CharacterInstances.h"
#include "client/Account/CraftInventory.h"
#include "client/Account/DungeonModel.h"
#include "client/Account/FellowInventory.h"
#include "client/Account/FriendSession.h"
#include "client/World/FieldObject.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "frontend/dots/AbilityDots.h"
#include "frontend/dots/MenuTrees.h"
#include "frontend/dots/Rows.h"
#include "frontend/dots/Rules.h"
#include "frontend/kit/Client.h"
#include "frontend/session/Events.h"
#include "rules/GameCommon/Idspace.h"
#include "rules/PureFormula/CraftUtil.h"
#include "rules/PureFormula/ItemUtil.h"
#include "wire/Packet/Message/DataObject.h"

using Dots::Family, Dots::IsUnlocked, Dots::Node, Dots::RowOf, Dots::RowsOf;

namespace {

SEEN(CharacterTitleNode, "", Dots::kSeenTitles)
SEEN(CompanionNode, "", Dots::kSeenCompanions)
SEEN(FellowNode, "Unlock_Partner", Dots::kSeenFellows)
SEEN(VidaruNode, "Unlock_Partner", Dots::kSeenVidarus)
SEEN(DungeonCategoryNode, Format("Unlock_{0}", Name), Dots::kSeenDungeonCategories)

NODE(FriendNode) { return client().Friend->RequestMeCount() > 0; }

// A recipe for something that the character can wear.
NODE(CraftNode) {
  const auto& player = client().Player;
  const auto& job = client().Character->Job();
  const auto craft = IES::IESTableManager::GetClass("Craft", Id);
  const auto item = craft ? RowOf("Item", PureFormula::CraftUtil::GetCraftFirstResultItem(*craft)) : nullptr;
  if (!player || !job || !item || !IsUnlocked("Unlock_Craft")) return false;
  if (const int32_t gender = item->GetIntOrDefault("AvailableGender"); gender != 0 && gender != player->Gender) return false;
  const bool isForHands = Parent()->Name == "Weapon" || Parent()->Name == "SubWeapon";
  if (isForHands && !PureFormula::ItemUtil::IsAbleToEquipItem(job->BaseClass.get(), item)) return false;
  return !Dots::kSeenRecipes.Has(Id);
}

// Below the tab where the craft screen lists it.
Ptr<Node> AddRecipe(Dots::Tree& tree, const ClientLib::CraftRecipeInfo& recipe) {
  const auto item = recipe.FirstResultClass;
  if (!item || item->GetStringOrDefault("Group").empty()) return nullptr;
  const std::string_view category = PureFormula::ItemUtil::GetCategory(*item);
  const auto tab = tree.Find("Menu", "Craft", category == "Material" ? "Manufactured" : category);
  return tab ? &tree.Add<CraftNode>(*tab, recipe.ClassName(), recipe.ClassId()) : nullptr;
}

// Adds nodes for what was won since the tree was built; the same may be won again.
template <class Kind, class Ids>
void AddNew(Dots::Tree& tree, const char* menu, const char* table, const Ids& ids) {
  const auto parent = tree.Find("Menu", menu, table);
  for (const int32_t id : ids)
    if (const auto row = IES::IESTableManager::GetClass(table, id)) {
      if (!parent->Find(id)) tree.Add<Kind>(*parent, row->ClassName(), id);
    } else {
      Logger::Log::Error("NewDotTreeBehaviour", "Not Found {0}Class! : {1}", table, id);
    }
  tree.CalcNodeActivity(parent);
}

}  // namespace

void NewDotTreeBehaviour::Build() {
  Node& menu = Tree.Add(*Tree.Root, "Menu");
  Node& craft = Tree.Add(menu, "Craft");
  for (const auto& category : EnumInfoOf<PureFormula::CraftUtil::ECategory>().Members()) Tree.Add(craft, category.Name);
  for (const auto& [id, recipe] : client().CraftInventory->All()) AddRecipe(Tree, *recipe);

  Node& partners = Tree.Add(menu, "Partner");
  for (const char* kind : {"Vidaru", "Companion", "Fellow"}) Tree.Add(partners, kind);

  Node& dungeons = Tree.Add(menu, "Dungeon");
  for (const char* group : {"Adventure", "Challenge"})
    Dots::AddRows<DungeonCategoryNode>(Tree, Tree.Add(dungeons, group), RowsOf("DungeonCategory", group),
                                       [&](Node& category, const IES::IESClass&) {
                                         if (category.Name == "InfiniteDungeon") return;
                                         for (const auto& slot : RowsOf("DungeonSlot", category.Name)) {
                                           Node& slotNode = Tree.Add(category, slot->ClassName());
                                           for (const Str& name : IES::GetStringArray(*slot, "DungeonList"))
                                             if (const auto dungeon = RowOf("DungeonEntranceInfo", name))
                                               Tree.Add(slotNode, name, dungeon->ClassId());
                                         }
                                       });
  Tree.Add<FriendNode>(Tree.Add(menu, "Friend"), "RequestMe");

  Node& titles = Tree.Add(Tree.Add(menu, "CharacterEquipInfo"), "CharacterTitle");
  for (const int32_t id : client().FamilyData->Titles)
    if (const auto title = IES::IESTableManager::GetClass("CharacterTitle", id))
      Tree.Add<CharacterTitleNode>(titles, title->ClassName(), id);

  Tree.Add(*Tree.Root, "Job");
  for (const auto& job : client().Character->Jobs())
    if (const auto row = RowOf("Job", job->ClassName())) Dots::SetJobNode(Tree, *row);
}

void NewDotTreeBehaviour::Hear() {
  InvalidateOn(MainMenuBtnUpdatedEventHandler, NewDotTreeInvalidateEventHandler, PlayerJobChangedEventHandler,
               PlayerJobAcquiredEventHandler);
  Listen(NewDotTreeReactivateEventHandler, [this] { Tree.Reactivate(); });
  Listen(client().Friend->OnUpdatedRequestMe, [this] { Tree.CalcNodeActivity(Tree.Find("Menu", "Friend")); });
  Listen(IESObjectAddedEventHandler, [this](const PKS_ZC_IESOBJECT& object) {
    if (object.idspace != GameCommon::EIdspace::Job) return;
    if (const auto job = IES::IESTableManager::GetClass("Job", object.classid)) Dots::SetJobNode(Tree, *job);
    Tree.Invalidate();
  });
  Listen(IESObjectUpdatedEventHandler, [this](const PKS_ZC_IESOBJECT& object) {
    if (object.idspace == GameCommon::EIdspace::Ability) Tree.CalcNodeActivity(Tree.Find("Job"));
    if (object.idspace == GameCommon::EIdspace::Job) Tree.Invalidate();
  });
  Listen(client().CraftInventory->OnAddedCraftRecipe, [this](const ClientLib::CraftInventory::CraftRecipeAddedEventArgs& added) {
    const auto recipe = client().CraftInventory->GetCraftByClassId(added.ResultItemClassId);
    if (!recipe || Tree.Find("Menu", "Craft", recipe->ClassId())) return;
    if (const auto node = AddRecipe(Tree, *recipe)) Tree.CalcNodeActivity(node);
  });

  Listen(VidaruChangedEventHandler, [this](const VidaruChangedEventArgs& change) {
    std::vector<int32_t> ids;
    for (const auto& [id, count] : change.itemList) ids.push_back(id);
    if (change.eventAction == VidaruChangedEventArgs::E_EVT::ADDED) AddNew<VidaruNode>(Tree, "Partner", "Vidaru", ids);
  });
  Listen(CompanionChangedEventHandler, [this](const CompanionChangedEventArgs& change) {
    if (change.eventAction == CompanionChangedEventArgs::E_EVT::ADDED) AddNew<CompanionNode>(Tree, "Partner", "Companion", change.itemList);
  });
  using ClientLib::Family::FellowInventory;
  Listen(client().FamilyData->Fellows->InvenChanged, [this](FellowInventory::EChanged change, int32_t id) {
    if (change == FellowInventory::EChanged::Add) AddNew<FellowNode>(Tree, "Partner", "Fellow", std::vector{id});
  });
  Listen(CharacterTitleEventHandler, [this](const CharacterTitleEventArgs& change) {
    AddNew<CharacterTitleNode>(Tree, "CharacterEquipInfo", "CharacterTitle", change.ClassIds);
  });
}

bool NewDotTreeBehaviour::DependsOn(std::string_view property) const {
  return property == "JobLevel" || property == "Level" || Contains(property, "Unlock_");
}
