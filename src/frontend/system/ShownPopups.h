// The popups as the player sees them. Each kind stands in a file of its own.
#pragma once

#include "frontend/kit/Popups.h"

struct ShownPopups final : Popups {
  void Show(const Notice& notice) override;                     // Messages.cpp
  void Show(const Question& question) override;                 // Question.cpp
  void Show(const Rewards& rewards, const Str& text) override;  // shop/RewardPopup.cpp
  void Show(const Purchase& purchase) override;                 // shop/PurchasePopup.cpp
  void Show(const Gain& gain) override;                         // shop/ResultPopup.cpp

 private:
  void ShowCover(bool isShown) override;  // Waiting.cpp
  void ShowWaiting(const Waiting& how) override;
};

// The one that is asked now needs no answer any more.
void CloseQuestion();
