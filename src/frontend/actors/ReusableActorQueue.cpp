/*
 * Keeps actors and shadows that are out of use switched off below one object that outlives scene
 * changes, and hands these out before it makes new ones. An actor that comes back first gives up
 * its shadow, so that each waits in its own queue. The queues hold live references: an entry whose
 * object is gone is passed over when its turn comes.
 */
#include "frontend/actors/ReusableActorQueue.h"

#include <algorithm>
#include <deque>

#include "engine/Figures/Shadows.h"
#include "frontend/actors/Actor.h"

using namespace engine;

namespace ReusableActorQueue {
namespace {

// What lies here unused, the first one back first.
template <class T>
struct Idle {
  std::deque<Live<T>> all;

  Ptr<T> Take() {
    while (!all.empty()) {
      const Ptr<T> first = all.front().get();
      all.pop_front();
      if (first) return first;
    }
    return nullptr;
  }
  bool Holds(const T& thing) const {
    return std::ranges::any_of(all, [&thing](const Live<T>& each) { return each.get() == &thing; });
  }
  void Destroy(auto objectOf) {
    // The list is emptied first, so whatever the destroying sets off finds no entry that is about
    // to go.
    for (const Live<T>& each : std::exchange(all, {}))
      if (each) objectOf(*each).Destroy();
  }
};
Idle<Actor> actors;
Idle<GameObject> shadows;

GameObject& Place() {
  static Live<GameObject> place;
  if (!place) {
    place = &GameObject::Create("ReusableActorQueue");
    place->SurvivesSceneChange = true;
  }
  return *place;
}
Actor& MakeActor() { return GameObject::Create("Actor", &Place()).AddComponent<Actor>(); }
GameObject& MakeShadow() {
  GameObject& object = GameObject::Create("Shadow", &Place());
  object.AddComponent<GroundMark>();
  return object;
}
GameObject& PutAway(GameObject& object) {
  object.Active(false);
  object.Parent(&Place(), false);
  return object;
}

}  // namespace

Actor& GetActor() {
  const auto idle = actors.Take();
  Actor& actor = idle ? *idle : MakeActor();
  actor.Object().Active(true);
  return actor;
}
void ReturnActor(Ptr<Actor> actor) {
  // An actor that stood here twice would be handed to two callers.
  if (!actor || actors.Holds(*actor)) return;
  ReturnShadow(*actor);
  actor->Reset();
  PutAway(actor->Object());
  actors.all.push_back(actor);
}

void GetShadow(Actor& actor) {
  if (actor.shadow) return;
  const auto idle = shadows.Take();
  GameObject& shadow = idle ? *idle : MakeShadow();
  shadow.Parent(&actor.Object(), false);
  shadow.LocalPosition = {};
  shadow.Layer = actor.Object().Layer;
  shadow.GetComponent<GroundMark>()->Size = actor.shadowSize;
  actor.shadow = &shadow;
  actor.EnableShadow(true);
}
void ReturnShadow(Actor& actor) {
  // The actor forgets its shadow at once, so a second call queues nothing.
  const auto shadow = std::exchange(actor.shadow, {});
  if (!shadow) return;
  PutAway(*shadow);
  shadows.all.push_back(shadow);
}

void CreateEmpty(int32_t actorCount, int32_t shadowCount) {
  // The count is a total: with 3 idle actors and a wish for 5, two are made. A negative one
  // becomes 0, since the cast would turn it into a huge number.
  while (actors.all.size() < static_cast<size_t>(std::max(actorCount, 0))) {
    Actor& actor = MakeActor();
    PutAway(actor.Object());
    actors.all.push_back(&actor);
  }
  while (shadows.all.size() < static_cast<size_t>(std::max(shadowCount, 0))) shadows.all.push_back(&PutAway(MakeShadow()));
}
void Clear() {
  actors.Destroy([](Actor& actor) -> GameObject& { return actor.Object(); });
  shadows.Destroy([](GameObject& shadow) -> GameObject& { return shadow; });
}

}  // namespace ReusableActorQueue
