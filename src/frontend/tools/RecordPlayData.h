// For balancing the game: how each hero that is played in the editor gets on, in a file beside the game's data.
#pragma once

#include <vector>

#include "base/OrderedMap.h"
#include "base/Str.h"

namespace RecordPlayData {

// How a hero stood at one time, as it was written.
struct CharInfo {
  Str ClassName, JobName, Name, OverAllPoint, TotalGainEquipItem, PlayTime, Time, QuestName, QuestExp, QuestMoney, QuestBonusTp, Level, Exp,
      JobLevel, JobExp, MonsterKillCount, CurrentZone, TP, BonusTP, GameMoney, TotalGameMoney;
  OrderedMap<Str, Str> AbilityList, invenItemList;  // levels, and how many
  struct Item {
    Str Name = "-", Level = "0";
  };
  std::vector<Item> itemList;  // by the slots that equipment is worn in
};

// Adds how the player stands, and what has just happened. Elsewhere than in the editor it does nothing.
void SaveCharInfo(const Str& questName, const Str& questExp = "0", const Str& questMoney = "0", const Str& questTP = "0");
// All that was recorded of the player's hero, the oldest first. A file that can't be read is an error.
std::vector<CharInfo> LoadCharInfo();

}  // namespace RecordPlayData
