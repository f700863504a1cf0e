#include "frontend/effects/EventPlayer.h"

#include "data/IES/IESClass.h"

void EventPlayer::Fire(Ptr<IES::IESClass> row, float late) {
  catchedEvent = row;
  elapsedTime = late;
}
Str EventPlayer::Handle() const { return !m_handle.empty() || !catchedEvent ? m_handle : catchedEvent->GetStringOrDefault("EventHandle"); }
float EventPlayer::LifeTime() const { return catchedEvent ? static_cast<float>(catchedEvent->GetOrDefault("LifeTime")) : 0; }
void EventPlayer::Update() {
  if (selfUpdate) OnUpdate(engine::Time::deltaTime());
}
void EventPlayer::OnDestroy() {
  if (instanceGo) instanceGo->Destroy();
}
