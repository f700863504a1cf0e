// The lobby: the hero that is chosen to play, where it goes, and what the family has.
#pragma once

#include "frontend/kit/ViewModelBase.h"
#include "rules/ServiceCommon/StringNames.h"

namespace ViewModel {

struct BarrackMainViewModel final : ViewModelBase {
  int32_t SelectedCharacterSlotIndex = -1;
  bool ResponseStartGame = false;  // he is on his way

  // Below 0: not known yet.
  PROP(int32_t, Meet, IfChanged, -1)
  PROP(int32_t, Grain, IfChanged, -1)
  PROP(int32_t, Fruit, IfChanged, -1)
  PROP(int32_t, Tp, IfChanged, -1)
  PROP(int32_t, CurSlotCount, Always)
  PROP(int32_t, MaxSlotCount, Always)
  PROP(int32_t, FamilyLevel, Always)
  PROP(Str, FamilyName, Always)
  PROP(bool, EnterToPublic, Always)  // to other players, or into the zone of this process
  PROP(bool, IsIndoor, Always, true)
  PROP(bool, StartGame, Always)  // told when he has left, or when he couldn't

  // What the house has, and what the family may do there by now.
  PROP(bool, IsUnlockRoom, Always)
  PROP(bool, IsUnlockBGM, Always)
  PROP(bool, IsCookFurnitureInBarrack, Always)
  PROP(bool, IsTaskFurnitureInBarrack, Always)
  uint64_t CookFurnitureGuid = 0, TaskFurnitureGuid = 0;

  void Init();
  void Refresh();  // how many heroes there are
  void CheckHouse();
  void BarrackUpdate();

  void ActionToSelectedCharacter(int32_t slot);
  // Within what his zone allows.
  void SelectChanel(bool toPublic);
  bool CanChooseChanel() const;
  // False if he can't set out now.
  bool GameStart();

 private:
  ServiceCommon::StringNames::ChannelType ClampServerSelect() const;
  void Enter(const Str& hero);
  void CheckUnlock();
};

}  // namespace ViewModel
