// What is under way in the shop, and with the loot boxes and events that it offers.
#pragma once

#include "frontend/session/SessionState.h"

namespace UI {

struct ShopState {
  bool ShopBuyResult = false;   // a purchase waits for its answer
  bool EnableItemPopup = true;  // not while a loot box opens
  bool isWatchingGachaMovie = false;
  bool IsEventShown = false;  // what is on at present: once in each visit
};
inline ShopState& shopState() { return OfSession<ShopState>(); }

}  // namespace UI
