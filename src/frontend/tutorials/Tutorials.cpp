#include "frontend/tutorials/Tutorials.h"

void TutorialPopup(const Str&, int32_t, bool) {}
void CloseTutorialPopup() {}
void OpenTutorialTips(int32_t) {}
void CloseTutorialTips(int32_t) {}
void TutorialTipPopup(const Str&, int32_t) {}
