/*
 * Turns stored or static data into the state of a new character's components. LoadPc does it for
 * players: it goes through synchronisation, progress, family data, jobs, skills, items, stances
 * and buffs, and then sets properties and place. The Load templates pair a component with its data
 * and skip the pair if either is null, so the same code serves characters with different
 * components. The other functions that callers can reach are separate entry points for look and
 * stance, default skills and default items.
 */
#include "zone/Objects/FieldObjectLoader.h"

#include "data/IES/GUID.h"
#include "data/IES/IESObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "services/WebGameService/StoredFamily.h"
#include "services/WebGameService/StoredItem.h"
#include "zone/Combat/FocAbilityInventory.h"
#include "zone/Combat/FocBuffInventory.h"
#include "zone/Combat/FocJobInventory.h"
#include "zone/Combat/FocSkillInventory.h"
#include "zone/Combat/FocStanceManager.h"
#include "zone/Combat/JobInstance.h"
#include "zone/Contracts/FOCreationSettings.h"
#include "zone/Engine/Client.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Items/FamilyProperty.h"
#include "zone/Items/FocCharInventory.h"
#include "zone/Items/FocCraftInventory.h"
#include "zone/Items/FocFamilyBuffInventory.h"
#include "zone/Items/FocFamilyCash.h"
#include "zone/Items/FocFamilyCompanions.h"
#include "zone/Items/FocFamilyFellowInventory.h"
#include "zone/Items/FocFamilyFurnitures.h"
#include "zone/Items/FocFamilyItems.h"
#include "zone/Items/FocFamilyStorage.h"
#include "zone/Items/FocFamilyVidarus.h"
#include "zone/Items/FocItemInventory.h"
#include "zone/Items/FocLocalRewards.h"
#include "zone/Items/ItemInstance.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Objects/FocSynchronize.h"
#include "zone/Persistency/FocPersist.h"
#include "zone/Quests/FocAchievement.h"
#include "zone/Quests/FocDailyQuest.h"
#include "zone/Quests/FocFieldAchievement.h"
#include "zone/Quests/FocPlayWikiChecker.h"
#include "zone/Quests/FocQuestCraft.h"
#include "zone/Quests/FocQuestMain.h"
#include "zone/Quests/FocQuestSub.h"

namespace ZoneServerLib::Extensions::FieldObjectLoader {

using WebGameService::Contracts::Models::Persistency::CooldownData;
using WebGameService::Contracts::Models::Persistency::DbJobObject;

namespace {

// Calls `call` if both the component and the data exist.
template <class Comp, class Data, class Call>
void Load(Ptr<Comp> comp, const Data& data, const Call& call) {
  // Null data leaves the component untouched, while an empty list is still passed on to it.
  if (comp && !data.IsNull()) call(*comp, data);
}
template <class Comp, class Data>
void Load(Ptr<Comp> comp, const Data& data) {
  Load(comp, data, [](Comp& to, const Data& from) { to.Load(from); });
}

void SetProgressCheckers(FieldObject& player, const Seq<DbIESObject>& questProgressCheckers,
                         const Seq<DbIESObject>& craftProgressCheckers) {
  // Made empty rather than null, so both components are loaded even if no checker belongs to them.
  Seq<DbIESObject> main{empty}, sub{empty};
  for (const DbIESObject& checker : questProgressCheckers) {
    const auto quest = IES::IESTableManager::GetClass("Quest", checker.ClassId);
    // A checker whose ClassId has no Quest class is logged and left out; the rest still load.
    if (quest)
      (quest->GetBoolOrDefault("MainQuest") ? main : sub).Add(checker);
    else
      Logger::Log::Warn("SetProgressCheckers", "[{0}]{1} - class not found. idspace: {2}, clssid: {3}",
                        player.Client() ? player.Client()->FamilyName() : Str(), player.Name(), "Quest", checker.ClassId);
  }
  if (auto quests = player.QuestMain()) quests->LoadProgressChecker(main);
  if (auto quests = player.QuestCraft()) quests->LoadProgressChecker(craftProgressCheckers);
  if (auto quests = player.QuestSub()) quests->LoadProgressChecker(sub);
}

void SetFamilyInfo(FieldObject& player, const FamilyLoadInfo& family, const PcLoadInfo& charInfo) {
  Load(player.CraftInventory(), family.CraftCategories, [](auto& to, auto& from) { to.LoadRecipe(from); });
  auto properties = player.FamilyProps();
  Load(properties, family.Props, [&](auto& to, auto& from) {
    to.LoadProperty(from, true);
    // Inside this call, RestPoint is set only when family.Props exists, and after the stored
    // properties.
    to.SetFamilyPropertySync("RestPoint", family.RestPoint);
  });
  Load(properties, family.Unlocks, [](auto& to, auto& from) { to.LoadUnlock(from); });
  if (auto cash = player.FamilyCash()) {
    // Cash may be absent and is then not loaded; game money is loaded in either case.
    if (family.CurrentCash) cash->LoadCash(*family.CurrentCash);
    cash->LoadGameMoney(family.CurrentGameMoney);
  }
  // These record nothing before Load, and a new family has no lists yet.
  if (auto wiki = player.PlayWiki()) wiki->Load(family.WikiList);
  if (auto quests = player.DailyQuest()) quests->Load(family.DailyQuestList);
  Load(player.FamilyItems(), family.FamilyItems);
  Load(player.VidaruInventory(), family.FamilyVidarus, [&](auto& to, auto& from) { to.Load(from, charInfo.EquipVidaruId); });
  Load(player.FellowInventory(), family.FamilyFellows, [&](auto& to, auto& from) { to.Load(charInfo.SummonedFellowId, from); });
  Load(player.FamilyCompanions(), family.FamilyCompanions);
  Load(player.FamilyStorage(), family.FamilyStorage, [&](auto& to, auto& from) { to.Load(from, family.FamilyStorageDisplaySlots); });
  Load(player.FamilyFurnitures(), family.FamilyFurnitures);
  Load(player.Achievement(), family.Achievements);
  if (auto achievements = player.FieldAchievement()) achievements->Load(family.FieldAchievements, family.MapfogCompleteList);
}

void Equip(FocItemInventory& items, ItemInstance& item, int32_t slot) {
  // A slot that is taken keeps its first item; the later one stays in the inventory unequipped.
  if (items.GetEquipSlot(slot)) return Logger::Log::Error("FieldObjectFactory", "Item Equip Failed");
  if (item.ItemType() != ItemTypes::PLAYER_EQUIPMENT) return;
  // EquipItem goes by handle, so the item must already be loaded. If it is refused, the slot is
  // cleared again.
  if (items.EquipItem(item.Handle(), slot, false, false) != GameCommon::EquipResponse::SUCCESS) items.Unequip(slot, true);
}

void SetItemInventory(FieldObject& player, const Seq<DbItemObject>& stored, const Seq<CooldownData>& groupItemCooldowns) {
  auto items = player.Items();
  if (!items) return;
  for (const DbItemObject& from : stored) {
    const auto item = ItemFactory::LoadInstance(*player.GetEngine(), from);
    if (!item) continue;
    items->LoadItem(item);
    if (from.IsEquipped) Equip(*items, *item, from.Slot);
  }
  // Set after the loop, when the items have been loaded.
  if (!groupItemCooldowns.empty()) items->SetItemCooldown(groupItemCooldowns);
}

}  // namespace

// The order matters: some components read what others have loaded.
void LoadPc(FieldObject& character, const FamilyLoadInfo& family, const PcLoadInfo& charInfo) {
  if (auto sync = character.Synchronize()) sync->UpdatePcInfo(charInfo, family);
  character.Title(charInfo.CharTitleId);
  const auto setHpMp = [&] {
    // HpMp may be absent; HP and MP then stay as they are.
    if (!charInfo.HpMp) return;
    character.HP(charInfo.HpMp->Hp);
    character.MP(charInfo.HpMp->Mp);
  };
  setHpMp();
  if (auto persist = character.Persist()) persist->SyncExpByWeb(charInfo.Exp);
  SetProgressCheckers(character, charInfo.QuestProgressCheckers, charInfo.CraftProgressCheckers);
  Load(character.AbilityInventory(), charInfo.Abilities, [](auto& to, auto& from) { to.LoadAbilities(from); });
  SetFamilyInfo(character, family, charInfo);
  Load(character.CharInventory(), family.PlayerInfos);

  Ptr<JobInstance> job;
  if (auto jobs = character.JobInventory()) {
    Seq<DbJobObject> stored = charInfo.Jobs;
    for (DbJobObject& each : stored.Edit())
      if (each.Guid == 0) each.Guid = IES::GUIDGen::CreateGUID().Value;
    jobs->Load(stored, charInfo.JobId);
    // The skills below are loaded with this job, so jobs must come first; it stays null without a
    // job inventory.
    job = jobs->CurrentJob();
  }
  Load(character.SkillInventory(), charInfo.Skills, [&](auto& to, auto& from) { to.Load(*from, job); });
  SetItemInventory(character, charInfo.Items, charInfo.GroupItemCooldowns);
  // Takes no data as argument and runs once jobs, skills and items are in place.
  if (auto stances = character.StanceManager()) stances->Load();
  Load(character.FamilyBuffInventory(), family.FamilyBuffList, [](auto& to, auto& from) { to.LoadBuffs(from); });
  // Gets the buff component before the stored buffs of the next line are in it, so swapping the
  // two lines changes what it finds there.
  if (auto properties = character.FamilyProps()) properties->LoadExp(character.Buffs(), family.Exp);
  Load(character.Buffs(), charInfo.BuffList, [](auto& to, auto& from) { to.LoadBuffs(from); });
  for (const auto& [name, value] : charInfo.Props) {
    // A stored value must not overwrite a property that a formula decides, so it is only logged.
    if (!character.IES()->IsCP(name))
      character.Set(name, value);
    else
      Logger::Log::Warn("FieldObjectLoader", "{0}: a formula decides {1}, which was stored as {2}.", character.Name(), name, value);
  }
  // Again: any read of HP and MP before all bonuses were loaded has cut them to the lower maximum.
  setHpMp();

  character.Position({charInfo.PosX, charInfo.PosY});
  // Read after the stored properties, so a StartDir among them counts. The direction starts at (1,
  // 0), which an angle of 0 leaves as it is.
  character.LookDirection(Vec2(1, 0).RotateAngle(character.GetOrDefault("StartDir")));
  Load(character.LocalRewards(), charInfo.LocalRewards, [](auto& to, auto& from) { to.Load(*from); });
}

void SetCharLoadInfo(FieldObject& character, const CharLoadInfo& info) {
  auto sync = character.Synchronize();
  // Without the synchronize component the stance is not set either.
  if (!sync) return;
  sync->UpdateCharInfo(info);
  sync->UpdateStancePacketInfo(info.JobId, info.StanceId);
  if (auto stances = character.StanceManager()) stances->SetStanceByClassId(info.StanceId);
}

void DefaultActiveSkillFromData(FieldObject& fo, bool init) {
  if (auto skills = fo.SkillInventory()) skills->DefaultActiveSkill(init);
}

void TakeAndEquipDefaultItems(FieldObject& fo) {
  auto items = fo.Items();
  auto sync = fo.Synchronize();
  // Checked before anything is made, so no item is added that UpdateEquipmentsInfo could not
  // report.
  if (!items || !sync) return;
  // Read from the base class, so a DefaultItems property set on the object itself has no effect.
  for (const Str& className : GetStringArray(*fo.IES()->GetBaseClass(), "DefaultItems")) {
    const auto item = ItemFactory::CreateInstance(*fo.GetEngine(), className);
    if (!item) continue;
    items->AddItem(item, {.Save = false, .Sync = false});
    // A slot of -1 means that none fits: the item stays in the inventory unequipped.
    if (const int32_t slot = items->FindEquipableSlotIndex(item); slot != -1) items->Equip(slot, item, false);
  }
  // One update after the loop covers the default items, which were added with Sync off.
  sync->UpdateEquipmentsInfo(*items);
}

}  // namespace ZoneServerLib::Extensions::FieldObjectLoader
