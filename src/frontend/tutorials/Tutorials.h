// Explanations that lie over the screens.
#pragma once

#include "base/Func.h"
#include "base/Str.h"

// The pages of a tutorial, from that one on. False if there is nothing to show.
bool TutorialPopup(const Str& tutorial, int32_t page, bool isReplay);
// Something more urgent comes: who hasn't read it to its end sees it again later.
void CloseTutorialPopup();
bool IsTutorialOpen();
// A tutorial that points at the field's own windows. It waits until they are seen, the hero has nothing to do, and what it is about is
// there.
void FieldTutorial(
    const Str& tutorial, Func<bool()> isThere = [] { return true; });
// The family has seen it.
void CompleteTutorial(const Str& familyProperty);
// To the screens: one is about to point at something, so what lies over that goes.
struct UIEvent_TutorialPrepares {};

// Tips for what is on the screen of that content.
void OpenTutorialTips(int32_t contentFilter);
void CloseTutorialTips(int32_t contentFilter);
// Opens one tip, while that content shows. Unless it is sure, the family must have something to learn from it.
void TutorialTipPopup(const Str& tip, int32_t contentFilter, bool isSure = false);
