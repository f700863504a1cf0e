// The tower's floors: the five among which the next one lies.
#pragma once

#include "frontend/kit/Rows.h"

struct DungeonTowerSlot final : Slot {
  Use<GameObject> Sprite_Open, Sprite_Lock, Sprite_Close, Obj_Selected, Obj_SpecialFloor, Obj_Left, Obj_Right;
  Use<Label> Label_Floor;
  FIELDS(Sprite_Open, Sprite_Lock, Sprite_Close, Obj_Selected, Obj_SpecialFloor, Obj_Left, Obj_Right, Label_Floor)

  // Where the family can go now, can't go yet, has been; and what nobody has built yet.
  enum class Look : uint8_t { Open, Lock, Close, ComingSoon };
  struct Floor {
    int32_t Index = 0;  // of the category's slot
    Look Is{};
  };
  void Init(const Floor& floor);
  void Select(int32_t index) { SetActive(Obj_Selected, floor_.Index == index); }

  Func<void(int32_t index)> Choose;
  void OnClick_ShowDungeonTowerInfo();
  ACTIONS(OnClick_ShowDungeonTowerInfo)

 private:
  Floor floor_;
};

// Which floors the strip shows, from the lowest.
std::vector<DungeonTowerSlot::Floor> FloorsOf(const std::vector<bool>& areUnlocked, bool isLastCleared);

// The dungeon of the next floor; 0 after the last one, and for dungeons elsewhere.
int32_t FloorAfter(int32_t dungeonId);

struct DungeonTower final : View {
  Rows<DungeonTowerSlot> Grid;
  Use<GameObject> Cheat;  // for developers: the number of a floor
  Use<Input> CheatLabel;
  FIELDS(Grid, Cheat, CheatLabel)

  void SelectSlotInfo();
  void SelectSlotEnterDungeon();
  ACTIONS(SelectSlotInfo, SelectSlotEnterDungeon)

  // Of the category that is selected; the next floor is selected, too.
  void SetDungeonTowerSlot();

 private:
  void OnShown() override;
  void OnHidden() override;
  void Select(int32_t index);
};
