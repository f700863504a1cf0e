#include "frontend/hud/Recommendations.h"

#include <algorithm>

#include "client/Account/Character.h"
#include "client/Account/CharacterInstances.h"
#include "client/Account/CraftInventory.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/FellowInventory.h"
#include "client/Account/ItemInventory.h"
#include "client/Quests/AutoProgressManager.h"
#include "client/Session/Client.h"
#include "client/ViewModels/DungeonSelection.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "data/IES/TryGet.h"
#include "engine/Log.h"
#include "foundation/Util/StringParserNew.h"
#include "frontend/items/ItemValidCheck.h"
#include "frontend/kit/Client.h"
#include "frontend/windows/OpenUI.h"
#include "rules/PureFormula/CraftUtil.h"

namespace RecommendContents {

namespace {

using IES::IESClass, IES::IESTableManager::GetClass;

void TakePicture(Recommendation& to, const IES::IPropertyView& row) {
  to.AssetBundleName = row.GetStringOrDefault("TexturePath");
  to.AssetName = row.GetStringOrDefault("Icon");
}
// With the name of what it is about, or its value if there is no such row.
void SetTitle(Recommendation& to, const IESClass& row, Ptr<const IES::IPropertyView> subject) {
  to.TitleText = Format(row.GetStringOrDefault("RecommendTitle"), subject ? IES::GetName(*subject) : to.PropValue);
}

// The kinds. Each completes a recommendation, and says whether it applies.

// To the grade and level that suit the hero: "SR:10"
bool LevelUpItem(Recommendation& to, const IESClass& row, int32_t slot) {
  constexpr std::string_view kGrades[] = {"N", "R", "S", "SR", "SSR", "UR"};
  const int32_t* worn = client().Character->EquipSlots().Find(slot);
  const auto item = worn ? client().ItemInventory->FindByHandle(*worn) : nullptr;
  SetTitle(to, row, item.get());
  if (!item) return false;
  TakePicture(to, *item);
  to.OnClick = [handle = item->Handle] { OpenUI::OpenItemInventoryUI("LevelUp", handle); };
  const auto [letters, level] = Util::StringParserNew::ToStringInt(to.PropValue);
  const auto* found = std::ranges::find(kGrades, letters.view());
  if (found == std::end(kGrades) || !ItemValidCheck::AbleToLevelUp(*item)) return false;
  const auto wanted = static_cast<int32_t>(found - kGrades) + 1, grade = item->GetIntOrDefault("Grade");
  return grade < wanted || (grade == wanted && item->Level() < level);
}

bool ClearDungeon(Recommendation& to, const IESClass& row, int32_t) {
  const auto dungeon = GetClass("Dungeon", to.PropValue);
  SetTitle(to, row, dungeon);
  if (!dungeon) return false;
  const auto entrance = GetClass("DungeonEntranceInfo", dungeon->ClassId());
  if (const auto boss = entrance ? GetClass("Npc", entrance->GetStringOrDefault("Monster")) : nullptr) TakePicture(to, *boss);
  to.OnClick = [dungeon] { OpenUI::ShowDungeonGateway({"Adventure", dungeon->Category(), dungeon->SubCategory(), dungeon->ClassName()}); };
  return ClientLib::ViewModels::DungeonData(client(), 0, dungeon->ClassId()).IsUnLock();
}

// The hero walks there by himself.
bool GoToField(Recommendation& to, const IESClass& row, int32_t) {
  const auto zone = GetClass("Zone", to.PropValue), here = GetClass("Zone", client().ZoneId());
  SetTitle(to, row, zone);
  to.OnClick = [zone, key = std::pair<Str, int32_t>(row.Idspace(), row.ClassId())] {
    if (!zone) return;
    const auto way = Ref<ClientLib::Shared::AutoProgressData>::New();
    way->ProgressType = ClientLib::Shared::AutoProgressData::AutoProgressType::EnterZone;
    way->TargetZoneId = zone->ClassId();
    way->ProgressInfo = key;
    client().AutoProgressManager->SetAutoProgressStatus(way);  // at another level it may be another land
    client().AutoProgressManager->SwitchCurrentAutoProgress(key.first, key.second, true);
  };
  return !here || here->ClassName() != to.PropValue;
}

bool CraftForTheFirstTime(Recommendation& to, const IESClass& row, int32_t) {
  const auto craft = GetClass("Craft", to.PropValue);
  SetTitle(to, row, craft);
  if (const auto item = craft ? GetClass("Item", PureFormula::CraftUtil::GetCraftFirstResultItem(*craft)) : nullptr) TakePicture(to, *item);
  to.OnClick = [recipe = to.PropValue] { OpenUI::ShowCraftItem(recipe); };
  const auto known = client().CraftInventory->GetCraftByClassName(to.PropValue);
  return client().FamilyData->GetBool("Unlock_Craft") && known && known->First();
}

bool FindFellow(Recommendation& to, const IESClass& row, int32_t) {
  to.TitleText = row.GetStringOrDefault("RecommendTitle");
  to.OnClick = [category = to.PropValue] { OpenUI::FieldAchievement(category); };
  const auto job = client().Character->Job();
  const auto wanted = job ? IES::GetStringArray(*job->BaseClass, "RecommendFellowCategory") : Seq<Str>();
  return std::ranges::none_of(client().FamilyData->Fellows->All(),
                              [&](const auto& fellow) { return wanted.Contains(fellow.second->BaseClass->Category()); });
}

struct Kind {
  std::string_view StatusChecker;
  bool (*Complete)(Recommendation& to, const IESClass& row, int32_t slot);
  int32_t Slot = 0;
};
constexpr Kind kKinds[] = {
    {"EquipWeapon", LevelUpItem, 0},  {"EquipShirts", LevelUpItem, 2}, {"EquipPants", LevelUpItem, 3}, {"EquipGloves", LevelUpItem, 4},
    {"EquipBoots", LevelUpItem, 5},   {"Dungeon", ClearDungeon},       {"Field", GoToField},           {"FirstCraft", CraftForTheFirstTime},
    {"HasFellowCategory", FindFellow}};

Str CommentOn(const Str& type) {
  const auto& player = client().Player;
  const auto kupole = player ? GetClass("Vidaru", player->EquipVidaruId) : nullptr;
  const Str who = kupole ? kupole->GetStringOrDefault("RecommendDialogCategory") : Str("Luta");
  const auto words = GetClass("VidaruRecommendDialog", Str(Format("{0}_{1}", who, type)));
  return words ? words->GetStringOrDefault("Dialog") : Str("");
}

constexpr size_t kMost = 4;
std::vector<Recommendation> recommended;

}  // namespace

const std::vector<Recommendation>& Recommend() {
  recommended.clear();
  const auto table = IES::IESTableManager::TryGetTable("RecommendCondition");
  const auto job = client().Character->Job();
  const auto levels =
      IES::IESTableManager::TryGetClass("RecommendLevelSheet", Str(Format("Level{0}", client().Player ? client().Player->Level() : 0)));
  if (!table || !levels) return recommended;
  const auto suits = [](const Str& wanted, const Str& own) { return wanted.empty() || wanted == own; };
  for (const auto& row : table->Rows()) {
    Recommendation next{.Group = row->GetStringOrDefault("GroupName"),
                        .PropValue = levels->GetStringOrDefault(row->GetStringOrDefault("LevelSheet")),
                        .Type = row->GetStringOrDefault("RecommendType")};
    const bool isKnown = std::ranges::any_of(recommended, [&](const Recommendation& each) { return each.Group == next.Group; });
    if (next.Group.empty() || isKnown || next.PropValue.empty() ||
        !suits(row->GetStringOrDefault("ValidateJobCategory"), job ? job->Category() : Str("")) ||
        !suits(row->GetStringOrDefault("ValidateJob"), job ? job->ClassName() : Str("")))
      continue;
    const Str checker = row->GetStringOrDefault("StatusChecker");
    const auto* kind = std::ranges::find(kKinds, checker.view(), &Kind::StatusChecker);
    if (kind == std::end(kKinds)) {
      engine::Log::Error(Format("recommend checker not found. {0}", row->ClassName()));
      continue;
    }
    TakePicture(next, *row);
    next.DescriptionText = CommentOn(next.Type);
    next.ActionText = row->GetStringOrDefault("RecommendActionText");
    if (kind->Complete(next, *row, kind->Slot)) recommended.push_back(next);
    if (recommended.size() == kMost) break;
  }
  return recommended;
}

void OnClick(const Str& group) {
  for (const Recommendation& each : std::vector(recommended))
    if (each.Group == group) each.OnClick();
}

}  // namespace RecommendContents
