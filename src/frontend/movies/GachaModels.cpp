/*
 * Builds actors for a scene, keeps them hidden until they are wanted, and uses them again in later
 * draws. Load hands out an idle model with the same preset or starts a new build, whose end sets
 * IsBuilt and hides the actor. The scene waits for AreBuilt and then calls GiveUp, which drops
 * what isn't ready. After that the models are placed and played until ReturnAll resets them and
 * marks them idle.
 */
#include "frontend/movies/GachaModels.h"

#include <algorithm>

#include "base/Format.h"
#include "engine/Curves.h"
#include "engine/Layers.h"
#include "engine/Log.h"
#include "frontend/movies/GachaStage.h"

using engine::GameObject, engine::Vector3;

namespace {

constexpr const char* kStand = "std";

}  // namespace

void GachaModel::Play(const Str& animation) {
  if (actor && !animation.empty()) actor->PlayAnimation(animation);
}
void GachaModel::PlayLastFrame(const Str& animation) {
  Play(animation);
  // Done even when the name is empty; the animation that is already playing then jumps to its end.
  if (actor) actor->SkipToLastFrame();
}
void GachaModel::Freeze(const Str& pose) {
  if (!actor) return;
  // The pose has to be started before the actor is frozen. ReturnAll undoes both the freeze and
  // the speed of 0.
  actor->PlayAnimation(pose, false);
  actor->Freeze(true);
  actor->animationSpeed = 0;
}
void GachaModel::ApplyGrayscale() {
  if (!actor) return;
  actor->ColorizeBody(Colorize::Type::Grayscale, 0, {1, 1, 1, 1}, 0, .2f, true);
  // Laid over the gray, this halves each color channel, so white ends up as mid gray.
  actor->ColorizeBody(Colorize::Type::Multiply, 0, {.5f, .5f, .5f, 1}, 0, .2f, true);
}
void GachaModel::Place(Vector3 place, Vector3 turn, float scale) {
  if (!Root) return;
  Root->Position(place);
  Root->LocalRotation = TurnOf(turn);
  Root->LocalScale = {scale, scale, scale};
}

Ref<GachaModel> GachaModels::Load(const Str& preset, bool isFlat) {
  if (preset.empty()) return engine::Log::Error("Fail Load Actor. actorPresetName is null."), Ref<GachaModel>();
  for (const auto& idle : all_) {
    // Flatness is settled when an actor is built, so a model of the other sort can't stand in even
    // if its preset matches.
    if (idle->IsUsed || !(idle->Preset == preset) || !idle->Root || idle->actor->Is2D() != isFlat) continue;
    idle->IsUsed = true;
    return idle;
  }
  const auto model = all_.emplace_back(Ref<GachaModel>::New());
  model->Preset = preset;
  GameObject& root = GameObject::Create(preset, &owner_.Object());
  GameObject& object = GameObject::Create("Actor", &root);
  object.Layer = engine::LayerOf(Gacha::kLayer);
  Actor& actor = object.AddComponent<Actor>();
  model->Root = &root, model->actor = &actor;
  actor.isInTown = actor.isInGacha = true;
  actor.EnableSilhouette(false);
  actor.applyLightMap = false;
  actor.buildCallbacks.onBuildFinish.SubscribeForever([model = model.get(), isFlat](Actor& built) {
    // Only the first build sets the actor up. A later one mustn't hide a figure that is already on
    // show.
    if (model->IsBuilt) return;
    model->IsBuilt = true;
    built.Is2D(isFlat);
    built.Object().LocalPosition = {};
    built.ChangeAnimationParameter(Kv7AnimatorParameters::IGNORETRANSITION, true);
    built.PlayAnimation(kStand);
    built.ResetFaceLook();
    built.HideActor();
  });
  // Comes last, so that the flags and the callback are in place however soon the build ends.
  actor.BuildActorViaPresetName(preset);
  return model;
}
bool GachaModels::AreBuilt() const {
  // True for an empty list, so a scene that asked for nothing doesn't wait.
  return std::ranges::all_of(all_, [](const auto& model) { return model->IsBuilt; });
}
void GachaModels::GiveUp() {
  for (const auto& model : all_) {
    if (model->IsBuilt) continue;
    engine::Log::Error(Format("TimeOut. Fail load Model. presetName : {0}", model->Preset));
    if (model->Root) model->Root->Destroy();
  }
  // Once these are gone AreBuilt is true again, and a later draw with the same preset tries a
  // fresh build.
  std::erase_if(all_, [](const auto& model) { return !model->IsBuilt; });
}

void GachaModels::Update(float seconds) {
  // Hidden models stand still, which saves work and keeps their animation from running on before
  // they are shown.
  for (const auto& model : all_)
    if (model->actor && model->actor->IsActive() && model->actor->IsVisible()) model->actor->Update_Animation(seconds);
}
void GachaModels::ReturnAll() {
  for (const auto& model : all_) {
    model->IsUsed = false;
    if (!model->actor) continue;
    model->Hide();
    // The defaults also take back turn and size, not just the place.
    model->Place({});
    model->actor->Freeze(false);
    model->actor->animationSpeed = 1;
    model->actor->ClearColoring(true, false, false, true);
    model->Play(kStand);
  }
}
