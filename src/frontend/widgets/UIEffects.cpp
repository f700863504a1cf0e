/*
 * Looks an effect up in its table and plays it on a new child of the given object, which has the
 * parent's layer.
 */
#include "frontend/widgets/UIEffects.h"

#include "data/IES/IESTableManager.h"

Ptr<engine::UiParticles> LoadUIEffect(std::string_view name, engine::GameObject& parent) {
  const auto row = IES::IESTableManager::GetClass("UIEffectTable", name);
  if (!row) return nullptr;
  engine::GameObject& object = engine::GameObject::Create(name, &parent);
  object.Layer = parent.Layer;
  auto& effect = object.AddComponent<engine::UiParticles>();
  // Scale and path are set before Play; a row without "Metre" counts as 100.
  effect.Scale = static_cast<float>(row->GetOrDefault("Metre", 100));
  effect.Name(row->GetStringOrDefault("Path"));
  effect.Play();
  return &effect;
}
