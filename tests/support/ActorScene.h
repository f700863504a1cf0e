// A scene for actors, and what of them is to be seen.
#pragma once

#include <gtest/gtest.h>

#include <set>

#include "base/Format.h"
#include "base/Text.h"
#include "engine/Drawing/Meshes.h"
#include "frontend/actors/Actor.h"
#include "frontend/actors/ActorResourceManager.h"
#include "frontend/actors/ReusableActorQueue.h"
#include "tests/support/EmptyScene.h"

namespace Tests {

// All meshes by the alphabet: "wolf" or, on a bone, "sword@HoldR".
inline std::string MeshesOf(const Actor& actor) {
  std::set<std::string> seen;
  for (const engine::Renderer* renderer : actor.Object().GetComponentsBelow<engine::Renderer>()) {
    if (!renderer->IsMesh || !renderer->IsActive()) continue;
    const engine::GameObject& object = renderer->Object();
    seen.insert(object.Parent() == &actor.Object() || object.Parent() == actor.ModelRoot()
                    ? std::string(object.Name)
                    : Format("{0}@{1}", object.Name, object.Parent()->Name));
  }
  return Join(" ", seen);
}

struct ActorScene : testing::Test {
  ActorScene() {
    EmptyScene();
    ReusableActorQueue::Clear();  // what other tests have used is none of an empty scene's
    ActorResourceManager::Clear(INT32_MAX);
    AssetBundleManager::ShowLog(AssetBundleManager::LogMode::JustErrors);
    AssetBundleManager::Initialize();
    engine::Scene::RunFrame(0);
  }
  ~ActorScene() override {
    ReusableActorQueue::Clear();
    ActorResourceManager::Clear(INT32_MAX);
    engine::Scene::Clear();
    engine::Scene::RunFrame(0);
    AssetBundleManager::Clear();
  }
  static void Run(float seconds) {
    for (; seconds > 0; seconds -= .1f) engine::Scene::RunFrame(.1f);
  }
};

}  // namespace Tests
