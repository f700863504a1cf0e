#include "frontend/lobby/BarrackMain.h"

#include "client/Account/CharacterInventory.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/FurnitureInventory.h"
#include "client/Session/Client.h"
#include "client/Session/ZoneConnections.h"
#include "foundation/Logger/Log.h"
#include "foundation/Stowlet/Kv7InternalStorage.h"
#include "frontend/house/Barrack.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Tables.h"
#include "frontend/kit/Text.h"
#include "frontend/rules/Names.h"
#include "frontend/windows/OpenUI.h"

using namespace ClientLib;
namespace Log = Logger::Log;
using ServiceCommon::StringNames::ChannelType;

namespace ViewModel {

namespace {

constexpr char kLogger[] = "BarrackMainViewModel";

// Null, and a line in the log, if there is nobody.
Family::CharacterInventory::Info Hero(int32_t slot) {
  const auto hero = client().FamilyData->Chars->GetOrDefault(slot);
  if (slot == -1) {
    Log::Error(kLogger, "Not Selected Character");
  } else if (!hero) {
    Log::Error(kLogger, "Not Found Chars _ target Slot : {0}", slot);
  }
  return hero;
}

// The first piece in the house whose row says so; 0 if there is none.
template <class Says>
uint64_t FindInHouse(Says says) {
  for (const auto& [guid, piece] : client().FamilyData->FurnitureInven->GetListToBarrack())
    if (says(*piece->IES)) return guid;
  return 0;
}
uint64_t FindFacility(const char* type) {
  return FindInHouse([type](const IES::IESClass& row) { return row.GetStringOrDefault("FacilityType") == type; });
}

}  // namespace

void BarrackMainViewModel::Init() {
  const auto& family = *client().FamilyData;
  FamilyName(family.FamilyName);
  FamilyLevel(family.FamilyLevel);
  Refresh();
  CheckHouse();
}

void BarrackMainViewModel::Refresh() {
  const auto& family = *client().FamilyData;
  CurSlotCount(static_cast<int32_t>(family.Chars->All().size()));
  MaxSlotCount(family.MaxCharSlot);
}

void BarrackMainViewModel::CheckHouse() {
  CookFurnitureGuid = FindFacility("Cook");
  TaskFurnitureGuid = FindFacility("Task");
  IsCookFurnitureInBarrack(CookFurnitureGuid != 0);
  IsTaskFurnitureInBarrack(TaskFurnitureGuid != 0);
  IsUnlockBGM(FindInHouse([](const IES::IESClass& row) { return row.GetBoolOrDefault("Sound"); }) != 0);
  CheckUnlock();
}

// Tells once of what is new to the family.
void BarrackMainViewModel::CheckUnlock() {
  using Stowlet::EKeyType;
  const auto& family = *client().FamilyData;
  IsUnlockRoom(family.GetOrDefault("Unlock_Room", 0) == 1);
  for (const auto& [name, value] : family.Props()) {
    const bool isOfHouse = name.view().starts_with("Unlock_QuestTask_") || name.view().starts_with("Unlock_Room");
    const auto row = isOfHouse && value != 0 ? IES::IESTableManager::GetClass("Unlock", name) : nullptr;
    if (!row || Globals::Stowlet().GetInt(EKeyType::Account, name) != 0) continue;
    Globals::Stowlet().Set(EKeyType::Account, name, value);
    if (row->ContainsKey("UnlockText")) OpenUI::Tutorial("Barrack");
  }
}

void BarrackMainViewModel::BarrackUpdate() {
  const auto& family = *client().FamilyData;
  Meet(BarrackUIUtil::GetMeatValue());
  Grain(BarrackUIUtil::GetGrainValue());
  Fruit(BarrackUIUtil::GetFruitsValue());
  Tp(family.Tp + family.BonusTp);
}

// The hero who plays, and the channel.

void BarrackMainViewModel::ActionToSelectedCharacter(int32_t slot) {
  if (!Hero(slot)) return;
  SelectedCharacterSlotIndex = slot;
  SelectChanel(true);
}

ChannelType BarrackMainViewModel::ClampServerSelect() const {
  const auto hero = Hero(SelectedCharacterSlotIndex);
  const auto zone = hero ? IES::IESTableManager::GetClass("Zone", hero->ZoneId) : nullptr;
  return zone ? zone->GetEnumOrDefault("ChannelType", ChannelType::BothAvailable) : ChannelType::BothAvailable;
}
void BarrackMainViewModel::SelectChanel(bool toPublic) {
  const ChannelType type = ClampServerSelect();
  EnterToPublic(type == ChannelType::BothAvailable ? toPublic : type == ChannelType::PublicOnly);
}

bool BarrackMainViewModel::CanChooseChanel() const {
  return SelectedCharacterSlotIndex != -1 && ClampServerSelect() == ChannelType::BothAvailable;
}

bool BarrackMainViewModel::GameStart() {
  if (SelectedCharacterSlotIndex != -1 && (client().State() != NetState::DISCONNECTED || client().Connection() != ConnectType::None))
    return false;
  const auto hero = Hero(SelectedCharacterSlotIndex);
  if (!hero) return false;
  if (hero->Deleted) return Toast(Text(1933)), false;
  LastPlayCharcaterSlot(hero->Slot);
  Globals::Stowlet().Save();
  Enter(hero->Name);
  return true;
}

// Errors that come at once, such as without a login, end it like later ones.
void BarrackMainViewModel::Enter(const Str& hero) {
  const bool isPublic = EnterToPublic();
  Once(
      ResponseStartGame, [isPublic, hero] { return isPublic ? BarrackToPublic(client(), hero) : BarrackToLocal(client(), hero); },
      [this] { StartGame(true); })
      .Catch(IfAlive([this, isPublic](const std::exception& error) {
        if (isPublic) Toast(Text(688));
        Log::Error(isPublic ? "EnterPublicZone" : "EnterLocalServer", "{0}", error.what());
        StartGame(false);
      }));
}

}  // namespace ViewModel
