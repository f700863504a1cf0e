/*
 * Keeps a player's recipes and tells the client about them. Recipes are learned by category: Learn
 * turns a category's rows into recipes and returns their add packets, which AddRecipe sends and
 * LoadRecipe drops, since GetRecord can build them again. A change of the first-reward flag is
 * only noted in changed_, and the next OnUpdate sends all noted recipes in one list.
 */
#include "zone/Items/FocCraftInventory.h"

#include <algorithm>

#include "data/IES/GUID.h"
#include "data/IES/IESObject.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "rules/GameCommon/Idspace.h"
#include "rules/PureFormula/CraftUtil.h"
#include "rules/PureFormula/IESCache.h"
#include "services/WebGameService/StoredFamily.h"
#include "wire/Packet/Message/DataObject.h"
#include "zone/Combat/SkillData.h"
#include "zone/Engine/Client.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Objects/PacketSyncCache.h"

namespace ZoneServerLib::NonFieldObjects {

static const Sym kFirst{"First"};

// A recipe for the client.
class CraftRecipeInfo final : public IES::MessageTarget {
 public:
  CraftRecipeInfo(const Modules::LookupModule& lookUp, IESClass& row, bool first)
      : IES::MessageTarget(Ref<IESObject>::New(&row)), packetSync_(lookUp, LookUpKey::Craft) {
    // The destructor gives this handle back, so removing a recipe from recipes_ is enough to free
    // it.
    Handle(IES::GUIDGroup::CreateHandleTemporary());
    IES()->Set(kFirst, int32_t{first});
    packetSync_.PostInit(*IES());
  }
  ~CraftRecipeInfo() { IES::GUIDGroup::RemoveHandleTemporary(Handle()); }

  // False if the value doesn't change.
  bool First(bool value) {
    if (GetBoolOrDefault(kFirst) == value) return false;
    IES()->Set(kFirst, int32_t{value});
    return true;
  }
  Ref<PKS_ZC_IESOBJECT> GetAddPacket() { return packetSync_.GetAddPacket(*IES(), Handle(), true); }
  Ref<PKS_ZC_IESOBJECT> GetUpdatePacket() { return packetSync_.GetUpdatePacket(*IES(), Handle()); }

 private:
  PacketSyncCache packetSync_;
};

}  // namespace ZoneServerLib::NonFieldObjects

namespace ZoneServerLib::Components::Basic {

using namespace Packet::Message;

// Null if there is no craft table as well as if the item belongs to no category.
static Ptr<IESClass> CategoryOf(std::string_view keyItem) {
  const auto crafts = PureFormula::IESCache::Craft();
  return crafts ? crafts->GetClassByKeyItem(keyItem) : nullptr;
}

// Constructor and destructor are defined here because the header only declares CraftRecipeInfo,
// and unique_ptr needs the whole type to delete it.
FocCraftInventory::FocCraftInventory() = default;
FocCraftInventory::~FocCraftInventory() = default;

void FocCraftInventory::OnDispose() { recipes_.clear(); }

// Learning.

Seq<PKS_ZC_IESOBJECT> FocCraftInventory::Learn(int32_t categoryId, const Seq<Str>& rewarded) {
  Seq<PKS_ZC_IESOBJECT> added{empty};
  // A known category gives an empty list, for which AddRecipe sends no packet.
  if (categories_.contains(categoryId)) return added;
  const auto category = IES::IESTableManager::GetClass("CraftCategory", categoryId);
  if (!category) {
    const auto client = Parent()->Client();
    Logger::Log::Error("Craft", "[{0}]{1} - AddRecipe error - not found classId in CraftCategoryTable : {2}",
                       client ? client->FamilyName() : Str(), client ? client->CharacterName : Str(), categoryId);
    return added;
  }
  if (const auto crafts = IES::IESTableManager::GetTable("Craft"))
    for (const auto& row : crafts->GetByCategory(category->ClassName())) {
      // A recipe that is already held keeps its object, handle and flag.
      if (recipes_.contains(row->ClassId())) continue;
      // `rewarded` names the recipes whose first reward is gone, so a missing name means that it
      // is still to come. AddRecipe passes no names, so its new recipes all start with the flag
      // set.
      const bool first = std::ranges::find(rewarded, row->ClassName()) == rewarded.end();
      auto& recipe = recipes_[row->ClassId()];
      recipe = std::make_unique<CraftRecipeInfo>(GetEngine()->LookupModule(), *row, first);
      added.Add(*recipe->GetAddPacket());
    }
  categories_.Add(categoryId);
  return added;
}

void FocCraftInventory::LoadRecipe(const Seq<DbCraftInfo>& categories) {
  // Both must be emptied, or Learn would skip the categories it still takes for known and leave
  // their recipes out.
  recipes_.clear();
  categories_ = {};
  for (const DbCraftInfo& info : categories) Learn(info.CraftCategory, info.FirstRewardCraft);
}

void FocCraftInventory::AddRecipe(const Seq<int32_t>& categoryIds) {
  for (const int32_t id : categoryIds) {
    PKS_ZC_IESOBJECT_ADD_LIST list;
    list.ownerHandle = Parent()->Handle();
    list.objects = Learn(id, {});
    if (!list.objects.empty()) Parent()->SendPacket(list);
  }
}
void FocCraftInventory::AddRecipe(const Seq<Str>& categoryNames) {
  for (const Str& name : categoryNames)
    if (const auto row = IES::IESTableManager::GetClass("CraftCategory", name)) AddRecipe(Seq<int32_t>{row->ClassId()});
}

bool FocCraftInventory::NeedLearnFromItem(const Seq<Str>& classNames) const {
  return std::ranges::any_of(classNames, [&](const Str& name) {
    // Items that belong to no category don't count as something to learn.
    const auto row = CategoryOf(name);
    return row && !categories_.contains(row->ClassId());
  });
}
void FocCraftInventory::AddRecipeFromItem(const Seq<Str>& classNames) {
  for (const Str& name : classNames)
    if (const auto row = CategoryOf(name)) AddRecipe(Seq<int32_t>{row->ClassId()});
}

void FocCraftInventory::ClearRecipe() {
  PKS_ZC_IESOBJECT_REMOVE_LIST list;
  Seq<PKS_ZC_IESOBJECT_REMOVE_LIST::Obj> removed{empty};
  // The client needs the handles to remove the recipes, so the list is built and sent before they
  // are cleared.
  for (const auto& [classId, recipe] : recipes_) removed.Add({Parent()->Handle(), recipe->Handle(), classId});
  list.RemoveList.Set(GameCommon::EIdspace::Craft, removed);
  Parent()->SendPacket(list);
  recipes_.clear();
  categories_ = {};
}

// Packets for the client.

void FocCraftInventory::UpdateRecipe(int32_t craftClassId, bool first) {
  const auto* recipe = recipes_.Find(craftClassId);
  // Setting the value that a recipe already has isn't noted, so it causes no packet.
  if (recipe && (*recipe)->First(first)) changed_.push_back(craftClassId);
}

Seq<Ref<PKS_ZC_IESOBJECT>> FocCraftInventory::GetRecord() {
  Seq<Ref<PKS_ZC_IESOBJECT>> record{empty};
  for (const auto& [classId, recipe] : recipes_) record.Add(recipe->GetAddPacket());
  return record;
}

void FocCraftInventory::OnUpdate(double elapsedTime) {
  if (changed_.empty()) return;
  PKS_ZC_IESOBJECT_UPDATE_LIST list;
  list.ownerHandle = Parent()->Handle();
  for (const int32_t classId : std::exchange(changed_, {})) {
    // Looked up again because the recipe may have been cleared after it was noted.
    const auto* recipe = recipes_.Find(classId);
    if (const auto update = recipe ? (*recipe)->GetUpdatePacket() : nullptr) list.objects.Add(*update);
  }
  if (!list.objects.empty()) Parent()->SendPacket(list);
}

}  // namespace ZoneServerLib::Components::Basic
