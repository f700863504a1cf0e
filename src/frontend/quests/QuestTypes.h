// What the kinds of quests are about, as the HUD shows it.
#pragma once

#include "base/Str.h"
#include "data/IES/Fwd.h"

// What a tap on it leads to.
enum class QuestWay : uint8_t {
  Play,  // the hero does it by himself
  Craft,
  CraftGroup,
  Upgrade,  // of an item that he has
  LevelUp,
  Job,
  Partner,
  Inventory,
  Dungeon,
  Quest,  // another one comes first
  Quests,
  Told,  // to have seen what the tap opens is all that it takes
  None
};

struct QuestKind {
  const char* Type;
  const char* Target = "";         // the table that knows what the trigger names; "caption": it says so itself
  const char* Progress = "Value";  // the checker's property
  const char* Color = "";          // of the target's name; empty: that of quests
  const char* Icon = "icon_quest";
  QuestWay Way = QuestWay::Play;
};
// The default for kinds that need nothing of their own.
const QuestKind& QuestKindOf(const Str& questType);

Str QuestSuffix(const Str& questType);  // what is to be done with the target
Str CraftResultName(const IES::IESClass& craft);
Str CraftQuestName(const IES::IESClass& craft);
