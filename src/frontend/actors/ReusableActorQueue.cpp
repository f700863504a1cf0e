#include "frontend/actors/ReusableActorQueue.h"

#include "frontend/actors/Actor.h"

namespace ReusableActorQueue {

Actor& GetActor() { return engine::GameObject::Create("Actor").AddComponent<Actor>(); }
void ReturnActor(Ptr<Actor> actor) {
  if (actor) actor->Object().Destroy();
}
void GetShadow(Actor&) {}
void ReturnShadow(Actor&) {}
void CreateEmpty(int32_t, int32_t) {}
void Clear() {}

}  // namespace ReusableActorQueue
