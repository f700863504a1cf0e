// Explanations that lie over the screens.
#pragma once

#include "base/Str.h"

// The pages of a tutorial, from that one on. False if there is nothing to show.
bool TutorialPopup(const Str& tutorial, int32_t page, bool isReplay);
// Something more urgent comes. It counts as read.
void CloseTutorialPopup();
bool IsTutorialOpen();
// There is news of what is open to the family.
bool IsUnlockOpen();
// The family has seen it.
void CompleteTutorial(const Str& familyProperty);
// To the screens: one is about to point at something, so what lies over that goes.
struct UIEvent_TutorialPrepares {};

// Tips come and go with these screens.
enum class TipsOf : uint8_t { Nothing, MainUI, BarrackMain };
void OpenTutorialTips(TipsOf screen);
void CloseTutorialTips(TipsOf screen);
// One of the main UI's. Unless it is sure, the family must have something to learn from it.
void TutorialTipPopup(const Str& tip, bool isSure = false);
