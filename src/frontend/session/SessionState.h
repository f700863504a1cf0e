// What a subject of the front end has to remember for all of its files. It is forgotten when the player leaves the world or the game
// starts anew, but for the part that the record calls lasting:
//
//   struct LastingShopState { int32_t Visits = 0; };
//   struct ShopState : LastingShopState {
//     using Lasting = LastingShopState;
//     bool IsBuying = false;
//   };
//   inline ShopState& shopState() { return OfSession<ShopState>(); }
#pragma once

#include "base/Event.h"

namespace UI {

// Whether what lasts is forgotten, too, as if the program had just begun.
inline Event<bool> SessionStatesEnd;

template <class State>
State& OfSession() {
  static State state;
  static const Subscription end = SessionStatesEnd.Subscribe([](bool all) {
    if constexpr (requires { typename State::Lasting; }) {
      if (!all) {
        state = State{typename State::Lasting(state)};
        return;
      }
    }
    state = State{};
  });
  return state;
}

// The player has left the world, or the game starts anew.
void ResetSession();

}  // namespace UI

using namespace UI;
