// What quests give, as lists and dialogues promise it.
#pragma once

#include "frontend/kit/Rewards.h"

struct QuestRewardData {
  Str title, caption;
  Rewards rewards;
};
// Of the quest with all that go with it: the same part of the main story, or the same group. A skipped one gives only a part of the money,
// the experience and the TP.
QuestRewardData GetQuestRewardData(const Str& quest, bool isSkipped = false);
// Of that one alone.
QuestRewardData GetQuestCompleteRewardData(const Str& quest, bool isSkipped = false);
// For lists of icons: things that don't stack stand there one by one.
Rewards OneByOne(const Rewards& rewards);
// The same as whoever gives a quest names them: TP behind the experience.
Rewards AsOffered(const Rewards& rewards);
