// A player with everything that it can own, and behind the zone the stand-in of the web game
// service, which stores it:
//
//   Owner owner;
//   const ItemPtr ore = owner.Give("Ore", 5);
//   owner.Settle();
//   EXPECT_EQ(owner.Stored(), "Ore:5");
#pragma once

#include "base/ProjectDir.h"
#include "services/LocalServices/WebGameServer.h"
#include "tests/support/Fight.h"
#include "zone/Items/FamilyProperty.h"
#include "zone/Items/FocFamilyBuffInventory.h"
#include "zone/Items/FocFamilyCash.h"
#include "zone/Items/FocItemInventory.h"
#include "zone/Items/FocLocalRewards.h"
#include "zone/Persistency/LocalPersistencyClient.h"

namespace Tests {

struct Owner : Fight {
  LocalServices::WebGameServer Service{LocalServices::WebGameServer::Options::OfData(std::string(ProjectDir) + "/content")};
  ZoneServerLib::Persistency::Local::LocalPersistencyClient Persistency;
  ZoneServerLib::FocItemInventory& Items;
  ZoneServerLib::FocLocalRewards& Rewards;
  ZoneServerLib::FocFamilyCash& Cash;
  ZoneServerLib::FocFamilyBuffInventory& Buffs;
  ZoneServerLib::FamilyProperty& Family;

  Owner();

  // As if it had been won, and stored at once.
  ZoneServerLib::ItemPtr Give(std::string_view className, int32_t count = 1);
  // Until nothing is on its way to the service any more, nor waits for its turn.
  void Settle();

  // What the zone and the service have: "Sword Ore:5 100$", sorted, with slots: "Sword@0".
  std::string Held();
  std::string Stored();
};

}  // namespace Tests
