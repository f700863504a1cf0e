/*
 * Keeps the client's picture of the family in step with the incoming packets: properties, money,
 * titles, items, storage, companions and guild. Nearly all handlers write to client_.FamilyData,
 * and some then raise an event on the client once the data is in place. Several lists come either
 * whole or in part: a whole one, marked by a loaded flag or the type Load, replaces what was
 * there, and a partial one is merged into it. Entries whose class isn't in the tables are skipped
 * where a row or an instance is needed, and the rest of the packet still counts.
 */
#include <algorithm>

#include "client/Account/CharacterInstances.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/FamilyInventories.h"
#include "client/Account/FellowInventory.h"
#include "client/Session/Client.h"
#include "client/Session/ClientPacketDispatcher.h"
#include "client/Session/PlaySeqLog.h"
#include "client/Web/GuildRequests.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "rules/GameCommon/Idspace.h"
#include "rules/PureFormula/Pure.h"
#include "services/WebGameService/GuildInfo.h"
#include "services/WebGameService/Partners.h"
#include "wire/Packet/Message/Achievement.h"
#include "wire/Packet/Message/Crafting.h"
#include "wire/Packet/Message/DataObject.h"
#include "wire/Packet/Message/Family.h"
#include "wire/Packet/Message/Item.h"
#include "wire/Packet/Message/Partner.h"
#include "wire/Packet/Message/Shop.h"
#include "wire/Packet/Message/Social.h"

namespace ClientLib::ClientPacketDispatchers {

using namespace Packet::Message;
using IES::IESTableManager::GetClass;

namespace {

// Makes an item from its class and handle and adds it last, once its properties and cards are set.
// A class the factory can't make adds nothing. Card is optional, and without it the item's slots
// aren't touched.
void AddToStorage(Family::FamilyStorage& storage, const PKS_ZC_ITEM_OBJECT& object) {
  const auto item = ItemFactory::CreateInstance(object.Object->classid, object.Object->handle);
  if (!item) return;
  item->LoadProperties(object.Object->properties);
  if (object.Card) item->ChangedCardSlot(*object.Card);
  storage.Add(item);
}

}  // namespace

// Properties, currencies and titles.

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_FAMILY_PROPERTY_CHANGE& pks) {
  using Property = PKS_ZC_FAMILY_PROPERTY_CHANGE::Property;
  Family::FamilyInfo& family = *client_.FamilyData;
  if (pks.Key == Property::FAMILY_POINT) {
    family.FamilyPoint = pks.Value;
    // The old level must be saved before the next line computes the new one, or both fields would
    // hold the same level and a rise couldn't be told.
    family.PrevFamilyLevel = family.FamilyLevel;
    family.FamilyLevel = PureFormula::Pure::CalcFamilyLevel(IES::IESTableManager::GetTable("Exp"), static_cast<double>(pks.Value));
  } else if (pks.Key == Property::STORAGE_EXTEND) {
    family.Set("StorageExtend", static_cast<int32_t>(pks.Value));
  }
  // Raised for each packet, also when its key is neither of the two above.
  client_.OnChangeFamilyProperty();
}

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_FAMILY_PROPERTY_UPDATE& pks) {
  // Sets the properties by name and, unlike the handler above, raises no event.
  for (const auto& [name, value] : pks.Properties) client_.FamilyData->Set(name, value);
}
void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_CHARACTERTITLE& pks) { client_.FamilyData->AddTitle(pks.Titles); }
// A package's titles: the zone doesn't know what is in it.
void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_SHOP_TRADERESULT& pks) {
  const bool isPackage = pks.result == PKS_ZC_SHOP_TRADERESULT::RESULT::SUCCESS && pks.IdSpace == GameCommon::EIdspace::Package;
  const auto package = isPackage ? GetClass("Package", pks.ClassId) : nullptr;
  // Covers failed purchases and goods that aren't packages too, since package is null for them.
  if (!package) return;
  const Seq<Str> tables = IES::GetStringArray(*package, "BundleTypeList");
  size_t i = 0;
  for (const auto& [name, count] : IES::GetStringIntDictionary(*package, "BundleList")) {
    // The two lists run in step: the entry at i in tables gives the kind of the bundle at the same
    // place. With the kinds Item, CharacterTitle and the bundles A, B, A is passed over and B is
    // looked up as a title. The bound is checked before i moves on, so bundles beyond the end of
    // tables are skipped.
    const auto title = i < tables.size() && tables[i++] == "CharacterTitle" ? GetClass("CharacterTitle", name) : nullptr;
    if (title) client_.FamilyData->AddTitle({title->ClassId()});
  }
}
void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_GAME_MONEY& pks) { client_.FamilyData->GameMoney = pks.Money; }
void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_FAMILY_CASH& pks) {
  client_.FamilyData->Tp = pks.Tp;
  client_.FamilyData->BonusTp = pks.BonusTp;
}

// Items and the storage.

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_FAMILY_ITEMS& pks) {
  Family::FamilyInventory& items = *client_.FamilyData->FamilyItems;
  // A loaded packet replaces the whole inventory; otherwise only the classes named in it are
  // updated and the others stay.
  if (pks.loaded) {
    items.Load(pks.classIdCount);
  } else {
    for (const auto& [classId, count] : pks.classIdCount) items.Update(classId, count);
  }
  // The event carries the packet's entries, so after a partial update listeners see just the
  // classes that came, not the whole inventory.
  client_.OnChangeFamilyItem({pks.classIdCount});
}

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_FAMILY_STORAGE_IESOBJECT_LIST& pks) {
  using EType = PKS_ZC_FAMILY_STORAGE_IESOBJECT_LIST::EType;
  Family::FamilyStorage& storage = *client_.FamilyData->Storage;
  // Only Load empties the storage first. Add uses the same path below but keeps what is there.
  if (pks.Type == EType::Load) storage.Clear();
  for (const auto& object : pks.Objects) {
    if (pks.Type == EType::Load || pks.Type == EType::Add) {
      AddToStorage(storage, object);
    } else if (pks.Type == EType::Remove) {
      storage.Remove(object.Object->handle);
    } else if (pks.Type == EType::Update) {
      // An update for a handle that isn't in the storage is dropped; it doesn't create the item.
      if (const auto item = storage.Find(object.Object->handle)) item->LoadProperties(object.Object->properties);
    }
  }
  // Display slots refer to items by handle, so they are set after the loop has added the items.
  if (pks.Type == EType::Load)
    for (const auto& [slot, handle] : pks.DisplaySlots) storage.SetStorageDisplaySlot(slot, handle);
  // Raised once for the whole packet, so listeners don't see a list half done.
  client_.OnChangeFamilyStorage();
}

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_FAMILY_DISPLAY_SLOT_SET& pks) {
  if (pks.Result == PKS_ZC_FAMILY_DISPLAY_SLOT_SET::ResultCode::Success)
    client_.FamilyData->Storage->SetStorageDisplaySlot(pks.SlotIndex, pks.StorageItemHandle);
}

// Kupoles, fellows and companions.

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_FAMILY_VIDARUS& pks) {
  auto& vidarus = client_.FamilyData->FamilyVidarus;
  if (pks.loaded) vidarus.clear();
  for (const auto& [classId, exp, rank] : pks.kupoles) {
    const auto row = GetClass("Vidaru", classId);
    if (!row) continue;
    auto vidaru = std::ranges::find(vidarus, classId, &Family::FamilyInfo::VidaruInfo::ClassId);
    // At the end of the list, emplace adds a blank entry and returns its place, so the assignment
    // below serves both new and known ones. If a class comes twice in a packet, the later entry
    // wins.
    if (vidaru == vidarus.end()) vidaru = vidarus.emplace(vidaru);
    *vidaru = {classId, exp, row->GetIntOrDefault("Grade", 1), rank};
  }
  // There may be no player object yet, in which case the equipped id isn't kept here.
  if (client_.Player) client_.Player->EquipVidaruId = pks.equipVidaruId;
}
void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_VIDARU_EQUIP_RESULT& pks) {
  PlaySeqLog::Debug(Format("[VIDARU] 큐폴 장착. {0}", pks.result));
}

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_FELLOW_SUMMON& pks) {
  // Zero for both id and handle stands for no fellow, here as in the list below.
  client_.FamilyData->Fellows->Equip(pks.isSummon ? pks.fellowId : 0, pks.isSummon ? pks.fellowHandle : 0);
}
void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_FAMILY_FELLOWS& pks) {
  Family::FellowInventory& fellows = *client_.FamilyData->Fellows;
  if (pks.Loaded) fellows.Clear();
  // News of the others leaves the one who walks with the player there.
  bool isAnyEquipped = false, tellsOfHim = pks.Loaded;
  for (const auto& fellow : pks.Fellows) {
    // Asked before the table lookup, so news of the current fellow counts even if his class has no
    // row. Either he is named in the packet or somebody else is equipped in his stead.
    tellsOfHim |= fellow.Equipped || fellow.ClassId == fellows.EquipFellowId();
    if (!GetClass("Fellow", fellow.ClassId)) continue;
    fellows.Update({fellow.ClassId, fellow.Exp, fellow.Level, fellow.Rank, fellow.Stamina, fellow.Locked, fellow.Equipped},
                   fellow.FOHandle);
    if (!fellow.Equipped) continue;
    fellows.Equip(fellow.ClassId, fellow.FOHandle);
    isAnyEquipped = true;
  }
  // Say fellow 7 is equipped. A partial packet with only fellow 3, not equipped, leaves 7 in
  // place. One that lists 7 as not equipped takes him off, and so does a full list in which nobody
  // is equipped.
  if (!isAnyEquipped && tellsOfHim) fellows.Equip(0, 0);
}

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_FAMILY_COMPANION_ADD_LIST& pks) {
  auto& companions = client_.FamilyData->FamilyCompanions;
  if (pks.Loaded) companions.clear();
  for (const auto& object : pks.Objects) {
    // A handle that is already there is skipped, so a repeated packet makes no second companion,
    // nor does it change the first one's properties.
    if (std::ranges::any_of(companions, [&](const auto& each) { return each->Handle == object.handle; })) continue;
    const auto companion = CompanionFactory::CreateInstance(object.classid, object.handle);
    if (!companion) continue;
    companions.push_back(companion);
    companion->LoadProperties(object.properties);
  }
}
void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_FAMILY_COMPANION_REMOVE_LIST& pks) {
  // Handles without a companion are passed over.
  for (const int32_t handle : pks.Handles)
    std::erase_if(client_.FamilyData->FamilyCompanions, [&](const auto& each) { return each->Handle == handle; });
}

// The guild.

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_CREATE_GUILD_RESULT& pks) {
  // A refused creation leaves the guild's name alone and raises no event.
  if (pks.Error != PKS_ZC_CREATE_GUILD_RESULT::ErrorCode::SUCCESS) return;
  client_.FamilyData->Guild.Name = pks.GuildName;
  client_.OnChangeGuildInfo({Events::GuildChangeEventArgs::EType::Reload});
}

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_DONATION_MONEY_GUILD_RESULT& pks) {
  if (pks.Error != PKS_ZC_DONATION_MONEY_GUILD_RESULT::ErrorCode::OK) return;
  Family::FamilyInfo& family = *client_.FamilyData;
  family.Guild.GameMoney = pks.CurrentGuildMoney;
  // The guild's money is set either way; the family's own share of the figures needs Asset, which
  // may be null.
  if (family.Asset) {
    family.Asset->GuildSymbol = pks.CurrentFamilyGuildSymbol;
    family.Asset->AccumulateDonationMoney = pks.CurrentAccumulateDonationMoney;
    family.Asset->TodayDonationMoneyAmount = pks.CurrentTodayDonationMoney;
    // Taken from the client's clock, as the packet's fields used here include no time.
    family.Asset->LastMoneyDonationTime = DateTime::Now();
  }
  const auto members = family.Guild.GuildMembers.Edit();
  // The family's own row in the member list is found by its name. If the list doesn't have it, the
  // sum in Asset is still up to date.
  const auto self = std::ranges::find(members, family.FamilyName, &WebGameService::Contracts::Models::GuildMemberInfo::FamilyName);
  if (self != members.end()) self->AccumulateMoney = pks.CurrentAccumulateDonationMoney;
}

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_GUILD_SHOP_BUY_RESULT& pks) {
  // As with donations, the symbols are only written when the purchase went through and Asset is
  // there.
  if (pks.Error == PKS_ZC_GUILD_SHOP_BUY_RESULT::ErrorCode::OK && client_.FamilyData->Asset)
    client_.FamilyData->Asset->GuildSymbol = pks.CurrentGuildSymbol;
}

}  // namespace ClientLib::ClientPacketDispatchers
