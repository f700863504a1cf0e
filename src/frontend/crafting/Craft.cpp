#include "frontend/crafting/Craft.h"

#include <algorithm>
#include <limits>

#include "base/Text.h"
#include "client/Account/CraftInventory.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/ItemInventory.h"
#include "client/Session/Client.h"
#include "client/Session/ZoneRequests.h"
#include "client/World/FieldObject.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "foundation/Stowlet/DefinitionWord.h"
#include "foundation/Stowlet/Kv7InternalStorage.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Tables.h"
#include "frontend/kit/Text.h"
#include "frontend/rules/Descriptions.h"
#include "rules/PureFormula/CraftUtil.h"

using IES::IESClass, IES::IESTableManager::GetByCategory, IES::IESTableManager::GetClass;

namespace ViewModel {

namespace {

constexpr char kLog[] = "CraftViewModelExtension";

// Null if the tables lack what it makes or needs.
Ref<CraftSlotModel> ReadRecipe(IESClass& row) {
  const Str name = PureFormula::CraftUtil::GetCraftFirstResultItem(row);
  if (name.empty()) {
    Logger::Log::Error(kLog, "empty column ResultItem [craft classId : {0}] ", row.ClassId());
    return nullptr;
  }
  const auto recipe = Ref<CraftSlotModel>::New();
  recipe->CraftIes = &row;
  recipe->CraftResultItemClass = FindRow("Item", name);
  if (!recipe->CraftResultItemClass) return nullptr;
  for (int n = 1; n <= 4; ++n) {
    const Str column = Format("Material{0}", n), material = row.GetStringOrDefault(column);
    if (material.empty()) break;
    const auto item = FindRow("Item", material);
    if (!item) return nullptr;
    recipe->Materials.push_back({item, row.GetIntOrDefault(Format("{0}Count", column))});
  }
  return recipe;
}

// The recipes that the player was shown as new.
struct SeenRecipes {
  SeenRecipes() {
    for (const int32_t id : ids_) known_.Add(id);
  }
  ~SeenRecipes() {
    if (isChanged_ && !client().FamilyData->FamilyName.empty()) ClientLib::Globals::Stowlet().Set(kScope, kName, ids_);
  }
  bool Add(int32_t id) {
    if (!known_.Add(id)) return false;
    ids_.Add(id);
    return isChanged_ = true;
  }

 private:
  static constexpr auto kScope = Stowlet::EKeyType::Account;
  static constexpr auto& kName = Stowlet::DefinitionWord::Craft::New;
  Seq<int32_t> ids_ = ClientLib::Globals::Stowlet().GetIntList(kScope, kName);
  OrderedSet<int32_t> known_;
  bool isChanged_ = false;
};

}  // namespace

Str CraftSlotModel::Name() const {
  const Str name = IES::GetName(*CraftResultItemClass);
  return name.empty() ? Text(1436) : name;
}

void CraftViewModel::Init() {
  CraftFilter.emplace();
  if (const auto& player = client().Player; player && player->JobClass) CraftFilter->LoadFilter(*player->JobClass);
  recipes_.clear();
  if (const auto rows = IES::IESTableManager::GetTable("Craft"))
    for (const auto& row : rows->Rows())
      if (const auto recipe = ReadRecipe(*row)) recipes_.push_back(recipe);
  std::ranges::sort(recipes_, {}, [](const auto& recipe) { return recipe->CraftIes->ClassId(); });
}

// The list.

void CraftViewModel::CurrentCategory(const Str& category) {
  if (!EnumInfoOf<PureFormula::CraftUtil::ECategory>().Find(category)) return;
  category_ = category;
  UpdateCraftList();
}

void CraftViewModel::UpdateCraftList() {
  static const Sym kSubCategory("SubCategory"), kGrade("Grade");
  Select(nullptr);
  Quests->TakeRunningQuests();
  const bool hasKinds = !(category_ == "Manufactured" || category_ == "Consume");
  std::vector<Ref<CraftSlotModel>> found, others;
  SeenRecipes seen;
  for (const auto& recipe : recipes_) {
    const IESClass& item = *recipe->CraftResultItemClass;
    const Str kind = item.GetStringOrDefault(kSubCategory);
    if (!CraftFilter->CategoryCheck(category_, kind)) continue;
    if (const int32_t grade = item.GetIntOrDefault(kGrade); grade > 0 && !CraftFilter->ItemGradeFiltering(grade)) continue;
    if (hasKinds && !CraftFilter->ItemSubCategoryFiltering(category_, kind)) continue;
    Refresh(*recipe);
    if (CraftFilter->AbleCraftFiltering() && !recipe->AbleCraftItem) continue;
    recipe->IsNewCraftItem = !recipe->NoHaveCraftRecipe && seen.Add(recipe->CraftIes->ClassId());
    (recipe->IsNewCraftItem ? found : others).push_back(recipe);
  }
  found.insert(found.end(), others.begin(), others.end());
  CraftList(Seq<Ref<CraftSlotModel>>(found));
}

Ref<CraftSlotModel> CraftViewModel::Find(std::string_view name) const {
  for (const auto& recipe : CraftList())
    if (recipe->CraftIes->ClassName() == name) return recipe;
  return nullptr;
}

void CraftViewModel::Refresh(CraftSlotModel& recipe) {
  const int32_t id = recipe.CraftIes->ClassId();
  recipe.AbleCraftItem = AbleToCraft(recipe, 1) == InValidCraftType::None;
  const auto known = client().CraftInventory->GetCraftByClassId(id);
  recipe.NoHaveCraftRecipe = !known;
  recipe.IsFirstCraft = known && known->First();
  if (!recipe.TargetIconViewModel) {
    recipe.TargetIconViewModel = IconOf(recipe.CraftResultItemClass);
    recipe.TargetIconViewModel->ClickCommand = ClickCommand{[this, &recipe](IconViewModel&) {
                                                              Select(&recipe);
                                                              return chosen_.get() == &recipe;
                                                            },
                                                            {}};
  }
  recipe.TargetIconViewModel->SetForCraft(recipe.AbleCraftItem, recipe.NoHaveCraftRecipe);
  recipe.TargetIconViewModel->ProceedingState(id == RunningCraftQuest());
}

CraftViewModel::InValidCraftType CraftViewModel::AbleToCraft(const CraftSlotModel& recipe, int64_t count) const {
  for (const auto& [item, needed] : recipe.Materials)
    if (client().ItemInventory->GetStackCountByClassId(item->ClassId()) < count * needed) return InValidCraftType::NotEnoughMaterial;
  const bool isShort = client().FamilyData->GameMoney < count * recipe.CostGameMoney();
  return isShort ? InValidCraftType::NotEnoughGameMoney : InValidCraftType::None;
}

// The chosen recipe.

void CraftViewModel::Select(const Ref<CraftSlotModel>& recipe) {
  if (recipe && !FindRow("CraftCategory", recipe->CraftIes->Category())) return;
  if (chosen_) chosen_->TargetIconViewModel->OnlySelected(false);
  chosen_ = recipe;
  count_ = 1;
  if (chosen_) {
    chosen_->TargetIconViewModel->OnlySelected(true);
    chosen_->IsNewCraftItem = false;
  }
  OnPropChangedSelectedCraftItem();
}

Seq<Ref<IconViewModel>> CraftViewModel::CraftResultItemList() const {
  Seq<Ref<IconViewModel>> icons{empty};
  for (const auto& row : GetByCategory("CraftResult", chosen_->CraftIes->GetStringOrDefault("CraftResult"))) {
    if (row->GetBoolOrDefault("IsHidden")) continue;
    const auto item = FindRow("Item", row->GetStringOrDefault("RewardClassName"));
    if (!item) continue;
    const auto& icon = icons.Add(IconOf(item));
    if (!icon->ItemAttribute().empty()) icon->ItemAttribute("Random");
  }
  return icons;
}

bool CraftViewModel::IsProceedingCraftQuest() const { return chosen_ && RunningCraftQuest() == chosen_->CraftIes->ClassId(); }
CraftViewModel::InValidCraftType CraftViewModel::CurInValidCraftType() const {
  return IsProceedingCraftQuest() ? InValidCraftType::IsProceedingCraftQuest : AbleToCraft(*chosen_, count_);
}

static Ptr<IESClass> ZoneOf(const IESClass& category) {
  const Str zone = category.GetStringOrDefault("Zone");
  return zone.empty() ? nullptr : FindRow("Zone", zone);
}

bool CraftViewModel::CraftItemObtainWarring() const {
  if (chosen_->NoHaveCraftRecipe || CurInValidCraftType() != InValidCraftType::NotEnoughMaterial) return false;
  const auto zone = ZoneOf(*FindRow("CraftCategory", chosen_->CraftIes->Category()));
  return zone && client().Player && zone->GetIntOrDefault("RecommendedLevel") > client().Player->Level() + 5;
}

CraftViewModel::ObtainRecipe CraftViewModel::GetObtainRecipe() const {
  const IESClass& category = *FindRow("CraftCategory", chosen_->CraftIes->Category());
  const Str type = category.GetStringOrDefault("Type"), value = category.GetStringOrDefault("Value");
  const auto inOrange = [](const Str& text) { return Str(Format("[FF9300]{0}[-]", text)); };
  const auto zone = ZoneOf(category);
  ObtainRecipe found{zone ? IES::GetName(*zone) : Str(""), "", zone ? zone->GetIntOrDefault("RecommendedLevel") : 0};
  if (type == "TermsDropItem") {
    if (const auto rows = IES::IESTableManager::GetTable("TermsDropItem"))
      for (const auto& row : rows->Rows())
        if (found.Type.empty() && row->GetStringOrDefault("TermsDropItem") == value)
          found.Type = inOrange(GetDescriptionStringProperty(*row, "Description", "ffffff"));
    if (!found.Type.empty()) return found;
  } else if (type == "FieldAchievement") {
    found.Type = Text(1690);
  } else if (const auto* table = type == "KeyItem" ? "Item" : type == "DistrictObj" ? "StaticNpc" : type == "Quest" ? "Quest" : nullptr) {
    if (const auto row = FindRow(table, value)) found.Type = IES::GetName(*row);
  } else {
    return {};
  }
  if (const Str text = category.GetStringOrDefault("Description"); !text.empty())
    found.Type = Replace(text, "{value}", inOrange(found.Type));
  return found;
}

// How many.

void CraftViewModel::CraftRequestCount(int64_t count) {
  if (!chosen_ || count < 1 || count > std::numeric_limits<int32_t>::max()) return;
  if (AbleToCraft(*chosen_, count) == InValidCraftType::NotEnoughMaterial) return;
  count_ = static_cast<int32_t>(count);
  OnPropChangedSelectedCraftItem();
}

// As many as materials and money suffice for; but one, if it is the money that is missing.
void CraftViewModel::SetMaxCount() {
  if (!chosen_) return;
  int64_t most = std::numeric_limits<int32_t>::max();
  bool needsAny = false;
  for (const auto& [item, needed] : chosen_->Materials) {
    if (needed < 1) continue;
    needsAny = true;
    most = std::min<int64_t>(most, client().ItemInventory->GetStackCountByClassId(item->ClassId()) / needed);
  }
  if (!needsAny || most < 1) return;
  if (const int32_t cost = chosen_->CostGameMoney(); cost > 0) most = std::clamp<int64_t>(client().FamilyData->GameMoney / cost, 1, most);
  CraftRequestCount(most);
}

void CraftViewModel::RequestCraft() {
  if (!chosen_) return Logger::Log::Error(kLog, " RequestCraft Fail");
  ReqZoneItemCraft(client(), chosen_->CraftIes->ClassId(), count_);
  count_ = 1;
  OnPropChangedSelectedCraftItem();
}

void CraftViewModel::StartQuest() {
  if (!chosen_) return Logger::Log::Error(kLog, "Selected CraftItem Is Null");
  Quests->CraftQuestList.clear();
  Quests->StartQuest(*chosen_->CraftIes, chosen_->Name(), chosen_->Materials);
}
void CraftViewModel::ApplyChangedPlaces() {
  if (!std::exchange(Quests->ChangedCraftQuest, false)) return;
  for (const auto& recipe : recipes_)
    if (recipe->CraftIes->ClassId() == RunningCraftQuest()) return Quests->StartQuest(*recipe->CraftIes, recipe->Name(), recipe->Materials);
}
void CraftViewModel::StopQuest() {
  Quests->ChangedCraftQuest = false;
  StopCraftQuest();
}

void CraftViewModel::Refresh() {
  for (const auto& recipe : CraftList()) Refresh(*recipe);
  if (!chosen_) return;
  if (AbleToCraft(*chosen_, count_) == InValidCraftType::NotEnoughMaterial) count_ = 1;
  OnPropChangedSelectedCraftItem();
}

}  // namespace ViewModel
