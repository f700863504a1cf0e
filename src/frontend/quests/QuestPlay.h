// What a tap on a quest leads to: the screen where it is done, its dungeon, or the hero goes on with it by himself.
#pragma once

#include "base/Func.h"
#include "base/Str.h"
#include "client/Fwd.h"
#include "data/IES/Fwd.h"

// Does what the quest needs, if the action button was pressed; else the hero stops. Whatever would skip another quest is asked about first.
// False unless it is a quest that the hero can go on with by himself.
bool OnAutoLogic(Ptr<IES::IESClass> quest, bool actionButtonPressed = false, bool needToChangeMode = true);
// Starts it, or ends it if the hero is at it.
void PlayAuto(IES::IESClass& quest, bool needToChangeMode);

// Whether it would skip a quest that isn't completed.
bool QuestSkipCheck(const IES::IESClass& quest);
void AskToSkipQuest(Func<void()> yes, const IES::IESClass& quest);
// The hero has come to the NPC with which the quest goes on. False if the player is asked first.
bool TriggerTarget_QuestSkipCheck(ClientLib::FieldObject& target);

// Travelling.

// The class id of the statue in the quest's zone, once the family has found it; else 0.
int32_t IsWarpAvailable(const IES::IESClass& quest);
// To the statue of the zone where the quest goes on, for game money. If there is none, or the player doesn't want to, the hero walks.
void AskWarpToQuestZone(const ClientLib::AutoProgressStatus& status);
// To the place in that zone which the quest is about, if the player agrees.
void QuestWarp(const ClientLib::ProgressChecker& checker, Ptr<const IES::IESClass> zone);
// Into a dungeon of the quest's own. The player is told what he lacks, and asked; while quests are played automatically, he isn't.
void EnterMissionPopup(const Str& dungeon);
void EnterMission(const Str& dungeon);
