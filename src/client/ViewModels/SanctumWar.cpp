#include "client/ViewModels/SanctumWar.h"

#include <algorithm>

#include "base/Format.h"
#include "base/Numbers.h"
#include "client/Session/Client.h"
#include "client/World/FieldMap.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "rules/GameCommon/FactionTable.h"

namespace ClientLib::ViewModels {

namespace {

using Board = SanctumWarScoreboardViewModel;

constexpr int32_t kMaxPlayers = 12;

// A number of the scoreboard and the map's property that it comes from.
struct Source {
  const char* property;
  int32_t Board::*value;
  const char* name;
};
#define SOURCE(property, member) \
  { property, &Board::member, #member }
constexpr Source kSources[] = {
    SOURCE("SanctumWarSequence", SanctumWarSequenceIndex),
    SOURCE("GoddessTeamScore", SanctumWarTeamScore_Goddess),
    SOURCE("DemonTeamScore", SanctumWarTeamScore_Demon),
    SOURCE("HumanTeamScore", SanctumWarTeamScore_Human),
    SOURCE("SanctumWar_KillPoint_Goddess", SanctumWarTeamKillPoint_Goddess),
    SOURCE("SanctumWar_KillPoint_Demon", SanctumWarTeamKillPoint_Demon),
    SOURCE("SanctumWar_KillPoint_Human", SanctumWarTeamKillPoint_Human),
    SOURCE("SanctumWar_DeathPoint_Goddess", SanctumWarTeamDeathPoint_Goddess),
    SOURCE("SanctumWar_DeathPoint_Demon", SanctumWarTeamDeathPoint_Demon),
    SOURCE("SanctumWar_DeathPoint_Human", SanctumWarTeamDeathPoint_Human),
    SOURCE("SanctumUnit_Center_HP", SanctumUnit_Center_Hp),
    SOURCE("SanctumUnit_Center_MaxHP", SanctumUnit_Center_MaxHp),
    SOURCE("SanctumUnit_OuterA_HP", SanctumUnit_OuterA_Hp),
    SOURCE("SanctumUnit_OuterA_MaxHP", SanctumUnit_OuterA_MaxHp),
    SOURCE("SanctumUnit_OuterB_HP", SanctumUnit_OuterB_Hp),
    SOURCE("SanctumUnit_OuterB_MaxHP", SanctumUnit_OuterB_MaxHp),
    SOURCE("SanctumUnit_OuterC_HP", SanctumUnit_OuterC_Hp),
    SOURCE("SanctumUnit_OuterC_MaxHP", SanctumUnit_OuterC_MaxHp),
};
#undef SOURCE

}  // namespace

void SanctumWarPlayerViewModel::Update(const FieldMap& map, int32_t number) {
  const auto read = [&](const char* name) { return map.GetOrDefault(Format("SanctumPlayer_{0}_{1}", number, name)); };
  SetField(KillPoint, ToInt(read("KillPoint")), "KillPoint");
  SetField(DeathPoint, ToInt(read("DeathPoint")), "DeathPoint");
  SetField(ResourcePoint, ToInt(read("ResourcePoint")), "ResourcePoint");
  SetField(PositionX, static_cast<float>(read("PositionX")), "PositionX");
  SetField(PositionY, static_cast<float>(read("PositionY")), "PositionY");
  SetField(MaxHP, ToInt(read("MaxHP")), "MaxHP");
  SetField(HP, ToInt(read("HP")), "HP");
  SetField(Level, ToInt(read("Level")), "Level");
}

void SanctumWarShopItemViewModel::Update(double elapsed, double timestamp) {
  SetField(IsAvailableItem, AvailableTime <= 0 || elapsed >= AvailableTime, "IsAvailableItem");
  SetField(RemainCooldown, LastUsedTimestamp > 0 ? std::max(0.0, CooldownTime - (timestamp - LastUsedTimestamp)) : 0, "RemainCooldown");
}

void Board::InitializeViewModel() {
  ShopItemList.clear();
  if (!IES::IESTableManager::Contains("SanctumWarShop")) return;
  for (const auto row : IES::IESTableManager::GetTable("SanctumWarShop")->Rows()) {
    const auto item = Ref<SanctumWarShopItemViewModel>::New();
    item->ClassId = row->ClassId();
    item->Name = IES::GetName(*row);
    item->Description = row->GetStringOrDefault("Description");
    item->AvailableTime = row->GetOrDefault("AvailableTime");
    item->CooldownTime = row->GetOrDefault("CoolDown");
    item->ResourcePoint = row->GetIntOrDefault("ResourcePoint");
    ShopItemList.push_back(item);
  }
}

void Board::UpdateViewModel(const FieldMap& map) {
  SetField(IsSanctumWar, map.IsDungeon() && map.ContainsKey("SanctumWarSequence"), "IsSanctumWar");
  if (!IsSanctumWar) return;
  for (const auto& [property, value, name] : kSources) SetField(this->*value, map.GetIntOrDefault(property), name);
  SetField(SanctumWarSequenceStartTimestamp, map.GetIntOrDefault("SanctumWarSequence_StartTimestamp"), "SanctumWarSequenceStartTimestamp");
  const auto setOwner = [&](Str& unit, const char* name) {
    SetField(unit, GameCommon::FactionTable::GetFactionName(map.GetIntOrDefault(name)), name);
  };
  setOwner(SanctumUnit_Center, "SanctumUnit_Center");
  setOwner(SanctumUnit_OuterA, "SanctumUnit_OuterA");
  setOwner(SanctumUnit_OuterB, "SanctumUnit_OuterB");
  setOwner(SanctumUnit_OuterC, "SanctumUnit_OuterC");

  for (int32_t number = 1; number <= kMaxPlayers; ++number) {
    const int32_t handle = map.GetIntOrDefault(Format("SanctumPlayer_{0}_Handle", number));
    const auto found = std::ranges::find(PlayerList, handle, [](const auto& player) { return player->Handle; });
    if (found != PlayerList.end()) (*found)->Update(map, number);
  }
}

void Board::UpdateTimestamp(double timestamp) {
  const bool isRunning = SanctumWarSequenceIndex == 1 && SanctumWarSequenceStartTimestamp > 0;
  SetField(SanctumWarSequenceStartElapsedTime, isRunning ? timestamp - SanctumWarSequenceStartTimestamp : 0,
           "SanctumWarSequenceStartElapsedTime");
  for (const auto& item : ShopItemList) item->Update(SanctumWarSequenceStartElapsedTime, timestamp);
}

}  // namespace ClientLib::ViewModels
