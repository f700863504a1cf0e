// The game at home: the family's furniture, and screens of its house.
#pragma once

#include "client/Account/FamilyInfo.h"
#include "client/Account/FurnitureInventory.h"
#include "frontend/house/RoomMessages.h"
#include "tests/support/PlainGame.h"

namespace Tests {

struct House : PlainGame {
  ClientLib::Family::FurnitureInventory& inventory = *client.FamilyData->FurnitureInven;

  House() : PlainGame(true) {}
  ~House() override {
    UIGlobal::CloseAllUI();
    // The next house has a window of its own, and nothing to hear from this one.
    if (const auto window = UIGlobal::FindWindow("UIWindow_BarrackMain")) window->Object().Destroy();
    play->Run(0.1);
    RoomProxy::Clear();
  }
};

}  // namespace Tests
