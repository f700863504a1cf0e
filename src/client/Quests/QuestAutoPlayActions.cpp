// The actions of automatic play for each kind of objective.
#include <algorithm>

#include "base/Format.h"
#include "base/Promise.h"
#include "client/Account/Character.h"
#include "client/Account/CharacterInstances.h"
#include "client/Account/CharacterInventory.h"
#include "client/Account/CraftInventory.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/ItemInventory.h"
#include "client/Chat/ChatOperations.h"
#include "client/Control/ItemHelper.h"
#include "client/Quests/CurrentQuest.h"
#include "client/Quests/ProgressChecker.h"
#include "client/Quests/QuestAutoPlayScript.h"
#include "client/Quests/QuestLog.h"
#include "client/Quests/QuestRequests.h"
#include "client/Session/Client.h"
#include "client/Session/ZoneConnections.h"
#include "client/Session/ZoneRequests.h"
#include "client/World/FieldMap.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/MATH.h"
#include "foundation/Util/StringParserNew.h"
#include "rules/GameCommon/Idspace.h"
#include "rules/PureFormula/CraftUtil.h"
#include "rules/PureFormula/ItemStats.h"
#include "rules/PureFormula/ItemUtil.h"

namespace ClientLib::Behaviors {

using IES::GetStringArray;
using IES::IESTableManager::GetByCategory;
using IES::IESTableManager::GetClass;
using Logger::Log::Error;
using CraftQuest = Packet::Message::PKS_CZ_CREATE_CRAFT_QUEST::QUEST;

namespace {

constexpr char kLog[] = "QuestAutoPlayScript", kPotion[] = "Potion_Healing_01_1", kConsumeShop[] = "CashShop_Consume";
// Seconds. Update adds one second of its own after a step that acted, but the longest wait holds,
// so after a move this one decides.
constexpr double kMoveWait = 5;

void Say(Client& client, const Str& command) { ReqZoneChat(client, 0, command); }

int32_t IdOf(const char* table, std::string_view className) {
  const auto row = className.empty() ? nullptr : GetClass(table, className);
  return row ? row->ClassId() : 0;
}

// The known recipe of the group whose result the job can wear and that is the best.
Str BestRecipe(Client& client, std::string_view group) {
  const auto job = client.Character->Job();
  Str best;
  // Only a higher score replaces it, so an item with 0 points is not chosen and the first of
  // equals stays: 120, 150, 150 picks the second recipe. Without a job nothing passes, and the
  // caller gets an empty name.
  int32_t bestPoint = 0;
  for (const auto& [id, recipe] : client.CraftInventory->All()) {
    const auto item = recipe->FirstResultClass;
    if (recipe->Group() != group || !item || !job || !ItemHelper::IsAvailableEquip(item, job->BaseClass.get())) continue;
    const int32_t point = ItemHelper::GetItemOverAllPoint(*item);
    if (point <= bestPoint) continue;
    bestPoint = point;
    best = recipe->ClassName();
  }
  return best;
}

// Sets the monster that drops the material, and its zone: one in this zone, or else the first that drops it.
void FindSource(CraftQuest& quest, const Seq<Str>& monsters, int32_t zoneId) {
  const auto zone = GetClass("Zone", zoneId);
  const auto zonesOf = [](const Str& monster) {
    const auto info = GetClass("MonsterInfo", monster);
    return info ? GetStringArray(*info, "Zone") : Seq<Str>();
  };
  for (const Str& monster : monsters) {
    if (!zone || !zonesOf(monster).Contains(zone->ClassName())) continue;
    quest.ZoneId = zoneId;
    quest.TargetNpcId = IdOf("Npc", monster);
    if (quest.TargetNpcId) return;
  }
  // Set here only if this zone has such a monster but none of them has an Npc id. The zone alone
  // is then kept, and the fallback below must not put another in its place.
  if (quest.ZoneId) return;
  const Seq<Str> zones = zonesOf(monsters.front());
  quest.TargetNpcId = IdOf("Npc", monsters.front());
  quest.ZoneId = zones.empty() ? 0 : IdOf("Zone", zones.front());
}

}  // namespace

void QuestAutoPlayScript::Order(const Str& command) {
  // A command held back here is lost, not queued. The objective that wanted it is played again on
  // a later pass and orders anew.
  if (client_.QueryAbleToSendPacket<Packet::Message::PKS_CZ_CHAT>(0.5)) Say(client_, command);
}

Str QuestAutoPlayScript::CharacterName() const {
  // Reads the family data rather than the player object, and needs a character in the slot last
  // played. Otherwise it logs an error, and callers check the name before they ask for a dungeon.
  const auto character = client_.FamilyData->Chars->GetOrDefault(client_.LastPlayedCharacterSlot);
  if (character) return character->Name;
  Error("AutoScript", "not found current slot in family data : {0}", client_.LastPlayedCharacterSlot);
  return "";
}

void QuestAutoPlayScript::EnterDungeon(const Str& charName, int32_t dungeonId, const char* reason) {
  // Set before the authorization check, so that a request held back there is also followed by five
  // seconds of rest, not by a retry after one.
  AddWaitTime(kMoveWait);
  if (client_.IsAuthorized())
    ClientLib::EnterDungeon(client_, {.CharName = charName, .DungeonId = dungeonId, .UseFee = true, .IsHost = true, .Reason = reason});
}

bool QuestAutoPlayScript::MoveTo(int32_t zoneId) {
  // True means that a request went out and the caller stops for now. False means that the
  // objective is followed from here, as in a dungeon or in the right zone.
  if (!IsQuestAutoPlayUseWarp || zoneId == client_.ZoneId() || client_.IsDungeon()) return false;
  ReqCheatMoveZone(client_, zoneId);
  return true;
}

// Crafts.

void QuestAutoPlayScript::OnCraftQuest(const ProgressChecker& nextProgress, std::string_view questType) {
  // An attached entry of this idspace comes before any new craft: its zone, then its dungeon, are
  // sought first, and no recipe is looked up while it is there.
  const auto gathering = First(client_.Quests->Attached(), [](const auto& each) { return each.IdSpace() == "CraftQuest"; });
  if (gathering) {
    const int32_t zoneId = gathering->GetIntOrDefault("ZoneId");
    if (zoneId && MoveTo(zoneId)) return AddWaitTime(kMoveWait);
    const auto item = GetClass("Item", gathering->GetIntOrDefault("trigger_id"));
    const Str dungeonName = item ? item->GetStringOrDefault("Dungeon") : "";
    if (dungeonName.empty() || client_.IsDungeon()) {
      OnClickProgressChecker(client_, gathering->IdSpace(), gathering->ClassId(), true);
      return;
    }
    const auto dungeon = GetClass("Dungeon", dungeonName);
    if (!dungeon) return Error("UIElement_Lobby", "Can't find mission class with name: {0}", dungeonName);
    if (const Str name = CharacterName(); !name.empty()) EnterDungeon(name, dungeon->ClassId(), "OnCraftQuest");
    return;
  }

  const Str trigger = nextProgress.Trigger();
  // A Craft objective names one recipe: trigger Sword_01 gives Craft_Sword_01. The group types
  // name a recipe group instead, from which the best result the job can wear is taken.
  const Str name = questType == "Craft" ? Str(Format("Craft_{0}", trigger)) : BestRecipe(client_, trigger);
  if (name.empty()) return Error(kLog, "No Recipe");
  const auto craft = GetClass("Craft", name);
  if (!craft) return Error(kLog, "대상 레시피를 찾을수 없습니다. {0}. There is no such recipe.", name);
  const Str result = PureFormula::CraftUtil::GetCraftFirstResultItem(*craft);
  if (!IdOf("Item", result)) return Error(kLog, "제작 아이템을 찾을수 없습니다. {0}. The recipe makes no known item.", result);
  CraftWithMaterials(*craft);
}

// Or sets out for the materials first.
void QuestAutoPlayScript::CraftWithMaterials(const IES::IESClass& craft) {
  Seq<CraftQuest> quests;
  for (int i = 1; i <= 4; ++i) {
    const Str material = craft.GetStringOrDefault(Format("Material{0}", i));
    const int32_t count = craft.GetIntOrDefault(Format("Material{0}Count", i));
    // The first empty slot ends the list: with Material1 and Material3 filled but Material2 empty,
    // only Material1 is looked at.
    if (material.empty()) break;
    if (client_.ItemInventory->GetStackCountByClassName(material) >= count) continue;
    const int32_t materialId = IdOf("Item", material);
    const auto info = GetClass("ItemInfo", material);
    const Seq<Str> monsters = info ? GetStringArray(*info, "DropMonsters") : Seq<Str>();
    // No monster is listed for it, so it is asked for by command. This goes through Say, as Order
    // could drop the second of two such commands in one pass.
    if (monsters.empty()) {
      Say(client_, Format("@@createitem {0} {1}", materialId, count));
      continue;
    }
    // TriggerCount is what the recipe needs in all, not what is lacking: with 4 of 10 in the
    // inventory it stays 10.
    CraftQuest quest{.TriggerIdspace = GameCommon::EIdspace::Item,
                     .TriggerId = materialId,
                     .TriggerCount = count,
                     .QuestTypeId = IdOf("QuestType", "HaveItem")};
    FindSource(quest, monsters, client_.ZoneId());
    // Either id is enough to go by: no monster but zone 1001 sums to 1001 and is kept, while 0 and
    // 0 is dropped.
    if (quest.TargetNpcId + quest.ZoneId >= 1) quests.Add(quest);
  }
  // Materials asked for by command do not hold up the craft, whose request follows them in the
  // same pass. A single gathering quest does, and the craft is then left to a later pass.
  if (quests.empty())
    ReqZoneItemCraft(client_, craft.ClassId(), 1);
  else
    ReqCreateProgressChecker(client_, craft.ClassId(), quests);
}

// Items and jobs.

void QuestAutoPlayScript::OnItemLevelUpQuest() {
  if (client_.FamilyData->GetOrDefault("Unlock_ItemLevelUp", 0) < 1) return Error("OnItemLevelUpQuest", "not unlocked");
  const ItemInventory& items = *client_.ItemInventory;
  Ref<ItemInstance> target;
  for (int32_t slot = 0; slot <= 5; ++slot) {
    const int32_t* handle = client_.Character->EquipSlots().Find(slot);
    const Ref<ItemInstance> item = handle ? items.FindByHandle(*handle) : nullptr;
    // Picks the lowest level among worn items that can still rise. The earlier slot wins a tie, so
    // levels 7, 3, 3 in slots 0 to 2 give slot 1.
    if (item && item->Level() < PureFormula::ItemUtil::GetMaxLevel(*item) && (!target || item->Level() < target->Level())) target = item;
  }
  if (!target) return;

  const Valuables valuables = QueryValuableEquipments();
  const auto material = std::ranges::find_if(items, [&](const auto& item) {
    return PureFormula::ItemUtil::IsLevelUpMaterials(*item, item->Category()) && IsSpare(*item, valuables);
  });
  if (material == items.end()) {
    const auto rows = GetByCategory("Item", "Material_LevelUp");
    if (!rows.empty()) Order(Format("@@createitem {0} {1}", rows.front()->ClassId(), 1));
    return;
  }
  // Too little money orders just the difference: a cost of 500 with 320 in hand asks for 180. The
  // level-up is then left to a later pass, as it is after ordering a material above.
  const int32_t cost = LevelUpCost(**material), money = client_.FamilyData->GameMoney;
  if (money >= cost)
    ReqZoneItemLevelUp(client_, target->Handle, {{(*material)->Handle, 1}});
  else
    Order(Format("@@addgamemoney {0}", cost - money));
}

void QuestAutoPlayScript::OnJobChange(const ProgressChecker& nextProgress) {
  const Seq<Str> names = Util::StringParserNew::ToStringArraySafe(nextProgress.Trigger());
  if (names.size() != 1) return;  // where there are several to learn, the player chooses
  // A job the player already has is switched to by its handle; only one that is missing is
  // acquired, by class id. An unknown name has id 0 and sends nothing.
  for (const auto& job : client_.Character->Jobs())
    if (job->ClassName() == names[0]) return ReqZoneJobChange(client_, job->Handle);
  if (const int32_t jobId = IdOf("Job", names[0])) ReqZoneJobAcquire(client_, jobId);
}

void QuestAutoPlayScript::UseItem(std::string_view itemName) {
  const Ref<ItemInstance> item = client_.ItemInventory->FindByClassName(itemName);
  if (!item) return;
  if (item->Itemtype == ItemInstance::ItemTypes::PLAYER_EQUIPMENT)
    ReqZoneItemEquip(client_, item->Handle, item->EquipSlotRange.min);
  else if (item->Itemtype == ItemInstance::ItemTypes::CONSUME)
    Consume(*item);
}

// A box that lets the player choose gets a choice by chance.
bool QuestAutoPlayScript::Consume(ItemInstance& item) {
  if (item.GetStringOrDefault("Group") != "Box") return client_.ItemInventory->UseConsumeItem(&item);
  Seq<int32_t> choices{empty};
  if (item.GetStringOrDefault("BoxKind") == "Choice") {
    const auto offered = static_cast<int32_t>(GetByCategory("ItemBoxGroupChoice", item.GetStringOrDefault("ItemBoxGroupChoice")).size());
    // Capped by what is on offer: 3 choices from 2 rows become 2. The test below also keeps the
    // empty range from 1 to 0 away from the draw.
    const int32_t count = std::min(item.GetIntOrDefault("ItemBoxGroupChoiceCount"), offered);
    if (count > 0)
      for (const int32_t choice : Util::MATH::RandIndexChoice({1, offered}, count)) choices.Add(choice);
  }
  return client_.ItemInventory->UseItemBox(&item, choices);
}

void QuestAutoPlayScript::EquipVidaru() {
  const auto& vidarus = client_.FamilyData->FamilyVidarus;
  if (vidarus.empty()) return Error(kLog, "큐폴이 없습니다. The family has no kupole.");
  ReqVidaruEquip(client_, vidarus.front().ClassId);
}

// All that ends in following the objective.

void QuestAutoPlayScript::OnTriggerType(const ProgressChecker& nextProgress, std::string_view questType) {
  // Another one may stand for it.
  const ProgressChecker* step = &nextProgress;
  const auto quest = GetClass("Quest", nextProgress.ClassId());
  // The first attached objective of the group named here takes over the place and the click.
  // Trigger and dungeon are still read from nextProgress.
  if (const Str group = quest ? quest->GetStringOrDefault("QuestExtend") : ""; !group.empty())
    if (const auto other = First(client_.Quests->Attached(), [&](const auto& each) { return each.Group() == group; })) step = other.get();

  if (const Str trigger = nextProgress.Trigger(); trigger == kPotion) return BuyPotion(*step, trigger);
  const int32_t dungeonId = questType == "GatherItem" || questType == "HaveItem" ? nextProgress.GetIntOrDefault("dungeonId") : 0;
  if (dungeonId && !client_.IsDungeon()) {
    if (!GetClass("Dungeon", dungeonId)) return;
    Say(client_, "@@addfamilyproperty BonusTP 100");
    return EnterDungeon(client_.Player->Name, dungeonId, "OnTriggerType");
  }

  if (!dungeonId) {
    // A zone name goes before ZoneId, which is read only if the name is empty. After a move the
    // click below is left to a pass in the new zone.
    const Str zone = step->GetStringOrDefault("Zone");
    const auto row = zone.empty() ? GetClass("Zone", step->GetIntOrDefault("ZoneId")) : GetClass("Zone", zone);
    // An objective without a place is followed here.
    if (row && MoveTo(row->ClassId())) return;
  }
  client_.CurrentFieldMap->IsDungeonHelperActive = false;
  OnClickProgressChecker(client_, step->IdSpace(), step->ClassId(), true);
}

void QuestAutoPlayScript::BuyPotion(const ProgressChecker& step, const Str& itemName) {
  const int32_t count = step.GetIntOrDefault("trigger_count"), itemId = IdOf("Item", itemName);
  const auto goods =
      std::ranges::find_if(cashShopConsumeList_, [&](const auto& each) { return each.Idspace == "Item" && each.ClassId == itemId; });
  // Also the case while the shop list is still empty. The item is then ordered outright instead of
  // bought.
  if (goods == cashShopConsumeList_.end()) return Order(Format("@@createitem {0}", itemId));
  // Widened before the product, as 32 bits could overflow: 99 pieces at 50,000,000 make
  // 4,950,000,000, above 2,147,483,647.
  const int64_t price = int64_t{count} * goods->CostGameMoney;
  if (price < client_.FamilyData->GameMoney)
    ReqZoneShopBuying(client_, kConsumeShop, goods->ShopId, count, {});
  else
    Order(Format("@@addgamemoney {0}", price));
}

}  // namespace ClientLib::Behaviors
