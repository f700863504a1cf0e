// An evening of play, step by step. Each step does what a player would, from wherever the hero stands in the field, tells
// what has come of it, and throws Failure if that isn't what was to be expected. A step may be played alone, after a
// failure once more, and by a hero who has played it on another evening: it goes on from what it finds.
#pragma once

#include <span>
#include <string_view>

namespace Terminal {

class Session;

struct Step {
  std::string_view Name;
  void (*Act)(Session& session);

  // A hero that has died gets up first.
  void Play(Session& session) const;
};
// All of them, in their order, for a hero in the field. In the end it is there again.
std::span<const Step> Evening();

// To the land where the steps find what they need: an earlier evening may have ended in another one.
void ReturnToMeadow(Session& session);

// Quests.

// Plays the main quest that is under way, the way that automatic play leads. False if the last one is done.
bool FollowQuest(Session& session);
// As long as it plays in the meadow.
void FollowMainQuest(Session& session);

// The hero's abilities, jobs and equipment.

// As well as befits the hero's level.
void LearnAbility(Session& session);
// To a second one; from then on from one to the other.
void ChangeJob(Session& session);
void EquipSword(Session& session);
// Into the cloak: weapons have no sockets.
void SocketCard(Session& session);
// False if there was none.
bool TakeCardOut(Session& session);

// Goods.

// From veins and from kills, until there is enough of it for what follows.
void WinOre(Session& session);
void BrewPotion(Session& session);
// Once something has hurt the hero.
void DrinkPotion(Session& session);
void ReinforceSword(Session& session);
void SellItem(Session& session);

// Fights.

void WinFight(Session& session);
void FightWithAutoCombat(Session& session);
void DieAndResurrect(Session& session);

// Partners.

void SummonFellow(Session& session);
// False if there was none.
bool DismissFellow(Session& session);
void SummonCompanion(Session& session);

// Dungeons and achievements.

void ClearDungeon(Session& session);
// False if no entries are left for today.
bool EnterDungeon(Session& session, std::string_view className);
// By automatic play. Whether it is cleared; false if it has failed.
bool FightThroughDungeon(Session& session);
void LeaveDungeon(Session& session);
void CollectAchievement(Session& session);

// Mails and chat.

// Takes all that the family's mails carry.
void TakeMails(Session& session);
void Chat(Session& session);

// The way home.

void LeaveAndComeBack(Session& session);

}  // namespace Terminal
