#include "frontend/effects/EventPlayer.h"

#include "data/IES/IESClass.h"
#include "engine/Log.h"
#include "engine/Wait.h"
#include "frontend/actors/Actor.h"
#include "frontend/assets/AssetBundleManager.h"
#include "frontend/shell/Shared.h"

using engine::GameObject, engine::Live, engine::Wait;

void EventPlayer::Fire(Ptr<IES::IESClass> row, float late) {
  catchedEvent = row;
  elapsedTime = late;
}
Str EventPlayer::Handle() const { return !m_handle.empty() || !catchedEvent ? m_handle : catchedEvent->GetStringOrDefault("EventHandle"); }
float EventPlayer::LifeTime() const { return catchedEvent ? static_cast<float>(catchedEvent->GetOrDefault("LifeTime")) : 0; }
void EventPlayer::LetGo() {
  if (LifeTime() == 0) return End();
  selfUpdate = true;
}
void EventPlayer::Update() {
  if (selfUpdate) OnUpdate(engine::Time::deltaTime());
}
void EventPlayer::OnDestroy() {
  if (instanceGo) instanceGo->Destroy();
}

GameObject& EventPlayer::Place(std::string_view bone) const {
  if (!actor) return Object();
  const auto place = actor->ModelTransform(bone);
  return place ? *place : actor->Object();
}

void EventPlayer::Load(const Str& effect, Func<void(GameObject&)> then) {
  if (OVK::Shared::IsNone(effect)) return End();
  StartRoutine(Loading(this, effect, then));
}
base::Routine<Wait> EventPlayer::Loading(Live<EventPlayer> player, Str effect, Func<void(GameObject&)> then) {
  Str bundle, name;
  const auto bar = effect.view().find('|');
  const bool isWhole = bar != std::string_view::npos && effect.view().find('|', bar + 1) == std::string_view::npos;
  bundle = isWhole ? effect.view().substr(0, bar) : "effect", name = isWhole ? effect.view().substr(bar + 1) : effect.view();
  const auto load = AssetBundleManager::LoadAssetAsync(bundle, name, engine::AssetKind::Object);
  if (load) {
    auto wait = Wait::While([load] { return !load->IsDone(); });
    co_yield wait;
  }
  if (!player) co_return;
  const auto asset = load ? load->GetAsset() : Ref<engine::Asset>();
  if (!asset) {
    engine::Log::Error(std::string(effect) + " 생성 실패. There is no such effect.");
    player->End();
    co_return;
  }
  player->instanceGo = &asset->MakeIn(player->Object());
  then(*player->instanceGo);
  player->isReady = true;
}
