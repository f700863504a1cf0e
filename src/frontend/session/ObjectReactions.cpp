// Objects of the player that come, change and go: items, quests, recipes, partners, buffs.
#include "base/OrderedMap.h"
#include "base/Text.h"
#include "client/Account/Character.h"
#include "client/Account/CharacterInstances.h"
#include "client/Account/ItemInventory.h"
#include "client/Control/ItemHelper.h"
#include "client/Quests/CurrentQuest.h"
#include "client/Quests/ProgressChecker.h"
#include "client/Quests/QuestLog.h"
#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "client/World/FieldMap.h"
#include "client/World/FieldObject.h"
#include "client/World/TaskManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "data/IES/TryGet.h"
#include "foundation/Logger/Log.h"
#include "foundation/Stowlet/Kv7InternalStorage.h"
#include "frontend/effects/ClientUtil.h"
#include "frontend/effects/DropItem.h"
#include "frontend/field/FieldObjectGenerator.h"
#include "frontend/hud/UIWindow_Hud.h"
#include "frontend/items/ItemState.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Popups.h"
#include "frontend/kit/Rewards.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/kit/Tables.h"
#include "frontend/kit/Text.h"
#include "frontend/quests/HudQuests.h"
#include "frontend/quests/QuestState.h"
#include "frontend/session/Events.h"
#include "frontend/session/ZelkorNetworkHandler.h"
#include "rules/GameCommon/Idspace.h"
#include "rules/PureFormula/CraftUtil.h"
#include "services/WebGameService/QuestNames.h"
#include "wire/Packet/Message/DataObject.h"

using namespace Packet::Message;
using GameCommon::EIdspace, GameCommon::EPropId;

namespace {

constexpr char kBookmarks[] = "QuestBookMark";

enum class EInvoke { Add, Updated, Removed };

const double* Find(const PKS_ZC_IESOBJECT& object, EPropId property) {
  for (const PKS_ZC_PROPERTY& each : object.properties)
    if (each.propId == property) return &each.value;
  return nullptr;
}

// Tells the lists that show such objects.
void IESObjectInvoke(EIdspace idspace, EInvoke kind, int32_t handle) {
  const auto pick = [kind](auto add, auto updated, auto removed) {
    return kind == EInvoke::Add ? add : kind == EInvoke::Updated ? updated : removed;
  };
  using Items = InventoryChangedEventArgs::E_EVT;
  using Companions = CompanionChangedEventArgs::E_EVT;
  using Quests = QuestChangedEventArgs::E_EVT;
  switch (idspace) {
    case EIdspace::Item:
      return InventoryChangedEventHandler({pick(Items::ADDED, Items::UPDATED, Items::REMOVED), handle});
    case EIdspace::Companion:
      return CompanionChangedEventHandler(
          {pick(Companions::EQUIP, Companions::UPDATED, Companions::UNEQUIP), kind == EInvoke::Removed ? handle : 0});
    case EIdspace::Quest:
      if (kind == EInvoke::Add) QuestChangedEventHandler({Quests::ADDED});
      return;
    case EIdspace::CraftQuest:
      if (kind != EInvoke::Updated) CraftQuestChangedEventHandler({pick(Quests::ADDED, Quests::UPDATED, Quests::CLEAR)});
      return;
    case EIdspace::QuestRecord:
      if (kind != EInvoke::Removed) RecordChangedEventHandler({pick(Quests::ADDED, Quests::UPDATED, Quests::CLEAR)});
      return;
    default:
      return;
  }
}

// Something of that kind was won, in the bag or on top of what was there.
void ShowItem(const ClientLib::ItemInstance& item, int32_t count) {
  if (item.BaseClass->GetStringOrDefault("RareDropEffect").empty())
    itemState().NewItemList.push_back({"Item", item.ClassId(), item.Handle, count});
  else
    ItemPopup(item.BaseClass.get(), "", count);
}
// If it lay on the ground, it is seen to come from there. Only this packet tells: the item remembers where it lay once.
bool FliesFromGround(const PKS_ZC_IESOBJECT& object, const Ref<ClientLib::ItemInstance>& item) {
  const double *x = Find(object, EPropId::dropX), *y = Find(object, EPropId::dropY);
  if (!x || !y) return false;
  if (const Util::Vec2 place{*x, *y}; place != Util::Vec2()) DropItem::Add(item, ClientUtil::GetGroundPosition(place));
  return true;
}

// False if it was opened at once, so that there is nothing to tell of.
bool AddItem(const PKS_ZC_IESOBJECT& object) {
  const auto item = client().ItemInventory->FindByHandle(object.handle);
  if (!item || !client().Player) return true;
  const bool isUsed = item->GetBoolOrDefault("UseOnAcquire");
  if (isUsed) {
    client().ItemInventory->UseItemBox(item.get(), {});
  } else {
    itemState().NewItemLog.Add("Item", item->ClassId(), item->StackCount());
  }
  if (FliesFromGround(object, item) || item->GetBoolOrDefault("NoEffect")) return true;
  if (!isUsed) ShowItem(*item, item->StackCount());
  return !isUsed;
}

void UpdateItem(const PKS_ZC_IESOBJECT& object) {
  const auto item = client().ItemInventory->FindByHandle(object.handle);
  if (!item || !item->IsStackable() || !Find(object, EPropId::StackCount) || Find(object, EPropId::StackItemMerge)) return;
  const int32_t gain = item->StackCount() - item->PrevStackCount;
  if (gain <= 0) return;
  if (!FliesFromGround(object, item)) ShowItem(*item, gain);
  if (!item->GetBoolOrDefault("UseOnAcquire")) itemState().NewItemLog.Add("Item", item->ClassId(), gain);
}

Ref<ClientLib::ProgressChecker> CheckerOf(int32_t classId) {
  for (const auto& checker : client().Quests->Attached())
    if (checker->ClassId() == classId) return checker;
  return nullptr;
}

// Quests for a new job and those that teach the game become the current one, once.
void FollowIfNew(ClientLib::ProgressChecker& checker) {
  const Str& kind = checker.BaseClass->SubCategory();
  if (!(Contains(kind, "Job") || Contains(kind, "Tuto")) || checker.GetIntOrDefault("IsNew") != 1) return;
  SetCurrQuest(client(), checker.ClassId(), checker.IdSpace());
  checker.Set("IsNew", 0.0);
  RemoveIsNewFromPlayerPrefs(checker.ClassName(), GetIsNewCategory(checker.Category()));
}

void AddQuest(int32_t classId) {
  CheckQuestTypeWhenAddQuestByIESPks(classId);
  UpdateQuestByIESPks(classId);
  const auto checker = CheckerOf(classId);
  if (!checker) return;
  const auto& map = client().CurrentFieldMap;
  const bool isInReach = !checker->GetBoolOrDefault("IsChildQuest") || (map && checker->GetStringOrDefault("Zone") == map->ClassName());
  if (isInReach && !questState().AutoStartQuest.HasData() && checker->GetIntOrDefault("IsLoad") == 0 &&
      checker->GetBoolOrDefault("AutoStart") && checker->State() == WebGameService::Contracts::Models::Quest::ProgressCheckerState::Started)
    questState().AutoStartQuest = AutoStartQuestData(checker->BaseClass.get(), 0);
  FollowIfNew(*checker);
}

// Not one that the hero has come into the world with.
bool HasJustBegun(const PKS_ZC_IESOBJECT& quest) {
  const double* isNew = Find(quest, EPropId::IsNew);
  return isNew && *isNew == 1;
}

void Bookmark(const PKS_ZC_IESOBJECT& object) {
  const auto quest = IES::IESTableManager::GetClass("Quest", object.classid);
  if (!quest || quest->GetBoolOrDefault("IsChildQuest") || !HasJustBegun(object)) return;
  auto& settings = ClientLib::Globals::Stowlet();
  Seq<Str> quests = settings.GetStringList(Stowlet::EKeyType::Object, kBookmarks);
  if (quests.Contains(quest->ClassName())) return;
  quests.Add(quest->ClassName());
  settings.Set(Stowlet::EKeyType::Object, kBookmarks, quests);
  settings.Save();
}
void RemoveBookmark(const Str& quest) {
  auto& settings = ClientLib::Globals::Stowlet();
  Seq<Str> quests = settings.GetStringList(Stowlet::EKeyType::Object, kBookmarks);
  if (quests.Remove(quest)) settings.Set(Stowlet::EKeyType::Object, kBookmarks, quests);
}

// False for what the player can't use, of which nothing is told.
bool AddRecipe(int32_t classId) {
  const auto craft = FindRow("Craft", classId);
  const Str name = craft ? PureFormula::CraftUtil::GetCraftFirstResultItem(*craft) : Str("");
  if (name.empty() || name == "Buff_ExtortMoney") return true;  // no item
  const auto item = FindRow("Item", name);
  if (!item) return false;
  const Str group = item->GetStringOrDefault("Group");
  const auto& job = client().Character->Job();
  if ((group == "Weapon" || group == "SubWeapon") &&
      !ClientLib::Behaviors::ItemHelper::IsAvailableEquip(item, job ? job->BaseClass.get() : nullptr))
    return false;
  // A recipe has no picture of its own.
  Rewards rewards;
  rewards.push_back({.Type = RewardType::Craft, .Count = 1, .Row = item});
  ShowRewards(rewards, Text(1166, IES::GetName(*item)));
  return true;
}

bool IESObjectAdd(const PKS_ZC_IESOBJECT& object, bool isLoaded) {
  switch (object.idspace) {
    case EIdspace::Skill:
      if (client().Player)
        if (const auto skill = IES::IESTableManager::GetClass("Skill", object.classid))
          SystemMsgPopup(Format("{0}{1}", IES::GetName(*skill), Text(6)));
      break;
    case EIdspace::Item:
      if (!AddItem(object)) return false;
      break;
    case EIdspace::Companion:
    case EIdspace::Vidaru:
      FieldObjectGenerator::AddFollower(object.handle);
      break;
    case EIdspace::Quest:
      AddQuest(object.classid);
      break;
    case EIdspace::CraftQuest:
      UpdateCraftQuestByIESPks(object.classid, HasJustBegun(object));
      if (const auto checker = CheckerOf(object.classid)) FollowIfNew(*checker);
      break;
    case EIdspace::QuestRecord:
      Bookmark(object);
      break;
    case EIdspace::Craft:
      if (!isLoaded && !AddRecipe(object.classid)) return false;
      break;
    default:
      break;
  }
  IESObjectAddedEventHandler(object);
  return true;
}

void IESObjectUpdate(const PKS_ZC_IESOBJECT& object) {
  if (object.idspace == EIdspace::Item) UpdateItem(object);
  if (object.idspace == EIdspace::Vidaru)
    if (const double* skill = Find(object, EPropId::VidaruUseSkillClassId)) Hud::AgentUseSkill(object.handle, static_cast<int32_t>(*skill));
  if (object.idspace == EIdspace::Quest) UpdateQuestByIESPks(object.classid);
  if (object.idspace == EIdspace::CraftQuest) UpdateCraftQuestByIESPks(object.classid, false);
  if (object.idspace == EIdspace::QuestRecord) Bookmark(object);
  IESObjectUpdatedEventHandler(object);
}

void IESObjectRemove(const IESObjectRemovedEventArgs& object) {
  if (object.Idspace == EIdspace::Companion || object.Idspace == EIdspace::Vidaru) FieldObjectGenerator::RemoveFollower(object.ObjHandle);
  if (object.Idspace == EIdspace::Quest)
    if (const auto quest = IES::IESTableManager::GetClass("Quest", object.ObjClassId)) {
      RemoveBookmark(quest->ClassName());
      RemoveIsNewFromPlayerPrefs(quest->ClassName(), "Sub");  // when it comes again, it is new again, and followed
      if (const Str episode = quest->GetStringOrDefault("EpisodeCategoryName"); !episode.empty()) EpisodePopup(episode);
    }
  if (object.Idspace == EIdspace::CraftQuest)
    if (const auto item = IES::IESTableManager::GetClass("Item", object.ObjClassId)) {
      RemoveBookmark(item->ClassName());
      RemoveIsNewFromPlayerPrefs(item->ClassName(), "Craft");  // the next search for it is new again, and listed
    }
  IESObjectRemovedEventHandler(object);
}

// Many at once: first each by itself, then the lists hear of each once, kind by kind.
class Updates {
 public:
  explicit Updates(EInvoke kind) : kind_(kind) {}

  // If `react` fails with one object, the others are still told of.
  template <class F>
  void Add(EIdspace idspace, int32_t handle, F react) {
    try {
      react();
    } catch (const std::exception& error) {
      Logger::Log::Error("ZelkorNetworkHandler", "{0} {1}: {2}", idspace, handle, error.what());
    }
    handles_[idspace].Add(handle);
  }
  void Tell() const {
    for (const auto& [idspace, handles] : handles_)
      for (const int32_t handle : handles) IESObjectInvoke(idspace, kind_, handle);
  }

 private:
  const EInvoke kind_;
  OrderedMap<EIdspace, OrderedSet<int32_t>> handles_;
};

}  // namespace

void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_IESOBJECT_ADD& packet) {
  if (IESObjectAdd(*packet.obj, false)) IESObjectInvoke(packet.obj->idspace, EInvoke::Add, packet.obj->handle);
}
void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_IESOBJECT_UPDATE& packet) {
  IESObjectUpdate(*packet.obj);
  IESObjectInvoke(packet.obj->idspace, EInvoke::Updated, packet.obj->handle);
}
void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_IESOBJECT_REMOVE& packet) {
  IESObjectRemove({packet.idspace, packet.ownerHandle, packet.objHandle, packet.ObjClassId});
  IESObjectInvoke(packet.idspace, EInvoke::Removed, packet.objHandle);
}

void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_IESOBJECT_ADD_LIST& packet) {
  Updates updates(EInvoke::Add);
  for (const auto& object : packet.objects) updates.Add(object.idspace, object.handle, [&] { IESObjectAdd(object, packet.Load); });
  updates.Tell();
}
void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_IESOBJECT_UPDATE_LIST& packet) {
  Updates updates(EInvoke::Updated);
  for (const auto& object : packet.objects) updates.Add(object.idspace, object.handle, [&] { IESObjectUpdate(object); });
  updates.Tell();
}
void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_IESOBJECT_REMOVE_LIST& packet) {
  Updates updates(EInvoke::Removed);
  for (const auto& [idspace, objects] : packet.RemoveList)
    for (const auto& object : objects)
      updates.Add(idspace, object.ObjHandle, [&] { IESObjectRemove({idspace, object.OwnerHandle, object.ObjHandle, object.ObjClassId}); });
  updates.Tell();
}
