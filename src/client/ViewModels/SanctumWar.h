// The scoreboard of the battleground of three teams, as its map reports it.
#pragma once

#include <vector>

#include "base/Str.h"
#include "client/Fwd.h"
#include "client/PropertyChanged.h"

namespace ClientLib::ViewModels {

// Screens only read these models; the Update... functions change them and raise the events.

struct SanctumWarPlayerViewModel final : PropertyChanged {
  int32_t Handle = 0;
  Str Name;
  int32_t FactionId = 0, JobId = 0;
  int32_t KillPoint = 0, DeathPoint = 0, ResourcePoint = 0;  // the last is the shop's currency
  float PositionX = 0, PositionY = 0;
  int32_t MaxHP = 0, HP = 0, Level = 0;

  // Of the player with that number on the map.
  void Update(const FieldMap& map, int32_t number);
};

struct SanctumWarShopItemViewModel final : PropertyChanged {
  int32_t ClassId = 0;
  Str Name, Description;
  double AvailableTime = 0, CooldownTime = 0;  // seconds after the start, and between two purchases
  int32_t ResourcePoint = 0;                   // the price
  bool IsAvailableItem = false;
  double LastUsedTimestamp = 0;  // of the client's clock; 0: never bought
  double RemainCooldown = 0;

  void Update(double elapsed, double timestamp);
};

class SanctumWarScoreboardViewModel final : public PropertyChanged {
 public:
  bool IsSanctumWar = false;
  int32_t SanctumWarSequenceIndex = 0;
  double SanctumWarSequenceStartTimestamp = 0, SanctumWarSequenceStartElapsedTime = 0;  // seconds; the latter in the first sequence only
  int32_t SanctumWarTeamScore_Goddess = 0, SanctumWarTeamScore_Demon = 0, SanctumWarTeamScore_Human = 0;
  int32_t SanctumWarTeamKillPoint_Goddess = 0, SanctumWarTeamKillPoint_Demon = 0, SanctumWarTeamKillPoint_Human = 0;
  int32_t SanctumWarTeamDeathPoint_Goddess = 0, SanctumWarTeamDeathPoint_Demon = 0, SanctumWarTeamDeathPoint_Human = 0;
  // The factions that hold the units.
  Str SanctumUnit_Center, SanctumUnit_OuterA, SanctumUnit_OuterB, SanctumUnit_OuterC;
  int32_t SanctumUnit_Center_Hp = 0, SanctumUnit_Center_MaxHp = 0, SanctumUnit_OuterA_Hp = 0, SanctumUnit_OuterA_MaxHp = 0;
  int32_t SanctumUnit_OuterB_Hp = 0, SanctumUnit_OuterB_MaxHp = 0, SanctumUnit_OuterC_Hp = 0, SanctumUnit_OuterC_MaxHp = 0;
  std::vector<Ref<SanctumWarPlayerViewModel>> PlayerList;
  std::vector<Ref<SanctumWarShopItemViewModel>> ShopItemList;

  // Fills the shop from the table "SanctumWarShop".
  void InitializeViewModel();
  void UpdateViewModel(const FieldMap& map);
  void UpdateTimestamp(double timestamp);
};

}  // namespace ClientLib::ViewModels
