// What the lines of quests over the field have in common: their colours, how far it is, and what a tap asks first.
#pragma once

#include "engine/Math.h"
#include "frontend/kit/Asking.h"
#include "frontend/quests/QuestState.h"

struct QuestColor {
  const char* Tag;     // of the title
  engine::Color Tint;  // of the sign
  bool IsStory = false;
};
inline constexpr QuestColor OrangeQuest{"[FFC358]", {0.917f, 0.513f, 0.33f}, true}, YellowQuest{"[FFE400]", {1, 0.796f, 0.192f}, true},
    VioletQuest{"[C800FF]", {0.784f, 0, 1}}, SkyblueQuest{"[74CAFF]", {0.309f, 0.713f, 1}}, GrayQuest{"[C3C8D6]", {0.76f, 0.78f, 0.84f}};
// The main story, and what leads on with it, stands out.
const QuestColor& GetColor(Ptr<const IES::IESClass> quest);

// With the way that the hero has to go: "[FFE400]A greeting (12m)".
Str GetQuestTitle(const QuestColor& color, const Str& title, const IES::IESClass& quest);

// Once a second, each line in a frame of its own.
class DistanceClock {
 public:
  bool IsDue();

 private:
  float waited_ = NextStart();
  static float NextStart();
};

// Goes on with the quest, unless its caption says that nobody knows it yet. It isn't to start by itself any more.
void CheckLabelAndPlayAuto(AutoStartQuestData data, const Str& caption, bool needToChangeMode);

// Of the HUD's list, the one that goes on with that quest.
Ref<UI::QuestInfo> GetChildQuest(const Str& group);
// Goes on with the quest. Where that leads to another land, the player is asked first, unless the hero is at it already.
void GoOnWith(const UI::QuestInfo& quest, Func<void()> play);
