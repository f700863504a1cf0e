// The big banners over the field: new levels, quests that begin, the hero's power. Raise one by hudState().NoticeList.
#pragma once

#include "frontend/kit/View.h"

// A banner that draws more than its "label_level" is a class of its own, which its layout names.
struct NoticeBanner {
  virtual void UpdateInfo(const Str& text) = 0;
  virtual void EndEffect() {}

 protected:
  ~NoticeBanner() = default;
};

bool IsLevelUpPopupOpened();
bool IsJobLevelUpPopupOpened();
