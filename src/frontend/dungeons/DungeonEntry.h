// Into a dungeon, from any of the screens that lead there.
#pragma once

#include "base/Func.h"
#include "client/Session/ZoneConnections.h"
#include "client/ViewModels/DungeonSelection.h"

using ClientLib::ViewModels::DungeonCategory, ClientLib::ViewModels::DungeonData;

bool IsLimited(const DungeonCategory& category);       // so many entries a day
bool HasExtraReward(const DungeonCategory& category);  // anybody may go in; so many rewards a day
Str FeeText(const DungeonCategory& category);          // what is left of them: "3/20"

// Offers to buy back today's entries, once none is left; then waits for the zone.
void ResetFee(const DungeonCategory& category, Func<void()> then);
// Keys that the family holds for it; -1: it needs none.
int32_t KeysHeld(const DungeonCategory& category);
// A box with keys is in the bag: offers to open it, and calls `then` once the player agrees. False without one.
bool OfferTicket(const DungeonCategory& category, Func<void()> then = {});

// Enters the dungeon, or tells why not. `reEnter`: the hero has just come out of it, and may go straight back in.
void StartDungeon(int32_t dungeonId, bool reEnter = false);
// Says so if it can't begin.
void GoInto(const ClientLib::DungeonEntry& way);
// Why the zone or the service lets nobody in.
void TellDungeonRefusal(const ClientLib::Events::FailedMoveToDungeonArgs& refusal);
