// What one screen or window tells others, and what a screen is opened with:
//
//   struct UIElement_RankingView final : UIElement, Hears<RankingViewOpenMessage>, Hears<UIEvent_SubTabClear> {
//     void On(const RankingViewOpenMessage& message) override { ... }
//     void On(const UIEvent_SubTabClear&) override { ... }
//   };
//   Open("Ranking", RankingViewOpenMessage{UIContentName::Dungeon, 5});
//   Broadcast(UIEvent_SubTabClear{});
//
// Hidden screens hear it too.
#pragma once

#include <type_traits>

#include "base/Str.h"
#include "engine/Scene.h"

namespace kit {

template <class Event>
struct Hears {
  virtual void On(const Event& event) = 0;

 protected:
  ~Hears() = default;
};

// For the length of a call: whatever is told.
class AnyEvent {
 public:
  template <class Event>
  requires(!std::is_convertible_v<const Event&, std::string_view>) AnyEvent(const Event& event) : event_(&event), tell_(&Tell<Event>) {}
  AnyEvent(const Str& text) : event_(&text), tell_(&Tell<Str>) {}

  // An error there is logged, and the others hear it all the same.
  void TellTo(engine::Component& component) const;

 private:
  template <class Event>
  static void Tell(const void* event, engine::Component& component) {
    if (auto* hearer = dynamic_cast<Hears<Event>*>(&component)) hearer->On(*static_cast<const Event*>(event));
  }

  const void* const event_;
  void (*const tell_)(const void* event, engine::Component& component);
};

}  // namespace kit

using namespace kit;
