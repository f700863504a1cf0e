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

// Tips for what is on the screen of that content.
void OpenTutorialTips(int32_t contentFilter);
void CloseTutorialTips(int32_t contentFilter);
// Opens one tip, while that content shows. Unless it is sure, the family must have something to learn from it.
void TutorialTipPopup(const Str& tip, int32_t contentFilter, bool isSure = false);
