#include "frontend/dungeons/DungeonTower.h"

#include <algorithm>

#include "base/Numbers.h"
#include "client/ViewModels/ViewModel.h"
#include "frontend/dungeons/DungeonEntry.h"
#include "frontend/dungeons/DungeonState.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Popups.h"
#include "frontend/kit/Tables.h"
#include "frontend/kit/Text.h"
#include "frontend/tools/DebugOverlays.h"

using Look = DungeonTowerSlot::Look;

void DungeonTowerSlot::Init(const Floor& floor) {
  floor_ = floor;
  const int32_t number = floor.Index + 1;
  SetLabelText(Label_Floor, floor.Is == Look::ComingSoon ? Str(Format("{0} {1}", number, Text(1726))) : Str(Format("{0}", number)));
  ShowOnly(number % 2, Obj_Left, Obj_Right);
  SetActive(Obj_SpecialFloor, number % 5 == 0);
  ShowOnly(static_cast<size_t>(floor.Is == Look::ComingSoon ? Look::Lock : floor.Is), Sprite_Open, Sprite_Lock, Sprite_Close);
}
void DungeonTowerSlot::OnClick_ShowDungeonTowerInfo() { floor_.Is == Look::ComingSoon ? Warn(Text(2126)) : Choose(floor_.Index); }

std::vector<DungeonTowerSlot::Floor> FloorsOf(const std::vector<bool>& areUnlocked, bool isLastCleared) {
  constexpr int32_t kShown = 5;
  const auto count = static_cast<int32_t>(areUnlocked.size()),
             open = static_cast<int32_t>(std::ranges::find(areUnlocked, false) - areUnlocked.begin());
  std::vector<DungeonTowerSlot::Floor> floors;
  if (isLastCleared && open == count) {
    for (int32_t i = std::max(count - kShown + 1, 0); i < count; ++i) floors.push_back({i, Look::Close});
    floors.push_back({count, Look::ComingSoon});
    return floors;
  }
  const int32_t current = open - 1, first = std::max(current, 0) / kShown * kShown;
  for (int32_t i = first; i < first + kShown; ++i)
    floors.push_back({i, i >= count ? Look::ComingSoon : i == current ? Look::Open : i < current ? Look::Close : Look::Lock});
  return floors;
}

int32_t FloorAfter(int32_t dungeonId) {
  bool isNext = false;
  for (const auto& floor : IES::IESTableManager::GetByCategory("Dungeon", "InfiniteDungeon")) {
    if (isNext) return floor->ClassId();
    isNext = floor->ClassId() == dungeonId;
  }
  return 0;
}

void DungeonTower::SetDungeonTowerSlot() {
  const auto category = ClientLib::Globals::ViewModel().dungeonUI.CurCategory();
  if (!category || category->DungeonSlotList.empty()) return;
  const auto dungeonOf = [](const auto& slot) {
    const auto row = IES::IESTableManager::GetClass("Dungeon", slot.ClassName);
    return row ? row->ClassId() : 0;
  };
  std::vector<bool> areUnlocked;
  for (const auto& slot : category->DungeonSlotList) areUnlocked.push_back(slot.IsUnlock());
  const bool isLastCleared = std::ranges::count(client().DungeonData->ClearedList(), dungeonOf(category->DungeonSlotList.back())) > 0;
  const auto floors = FloorsOf(areUnlocked, isLastCleared);
  dungeonState().InfiniteDungeonAllCleared = floors.back().Is == Look::ComingSoon && isLastCleared;
  const auto next = std::ranges::find(floors, Look::Open, &DungeonTowerSlot::Floor::Is);
  dungeonState().CurInfiniteDungeonFloorClassId = next == floors.end() ? 0 : dungeonOf(category->DungeonSlotList[next->Index]);

  Grid.Fill(floors, [this](DungeonTowerSlot& slot, const DungeonTowerSlot::Floor& floor) {
    slot.Choose = IfAlive([this](int32_t index) { Select(index); });
    slot.Init(floor);
  });
  const auto selected = ClientLib::Globals::ViewModel().dungeonUI.CurDungeonSlot();
  for (DungeonTowerSlot* slot : Grid->Object().GetComponentsBelow<DungeonTowerSlot>()) slot->Select(selected ? selected->Index : -1);
}
void DungeonTower::Select(int32_t index) {
  ClientLib::Globals::ViewModel().SelectDungeonSlot(index);
  ClientLib::Globals::ViewModel().SelectDungeonData(0);
}
void DungeonTower::SelectSlotInfo() {
  const auto category = ClientLib::Globals::ViewModel().dungeonUI.CurCategory();
  int32_t floor = 0;
  if (category && TryParse(CheatLabel->Value, floor) && floor > 0 && floor < std::ssize(category->DungeonSlotList)) Select(floor - 1);
}
void DungeonTower::SelectSlotEnterDungeon() {
  SelectSlotInfo();
  if (const auto dungeon = ClientLib::Globals::ViewModel().dungeonUI.CurDungeon()) StartDungeon(dungeon->ClassId);
}
void DungeonTower::OnShown() { SetActive(Cheat, GameManager::DebugModeInfiniteTowerScrollCheat); }
void DungeonTower::OnHidden() {
  dungeonState().CurInfiniteDungeonFloorClassId = 0;
  dungeonState().InfiniteDungeonAllCleared = false;
}
