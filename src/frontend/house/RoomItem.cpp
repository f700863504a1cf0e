#include "frontend/house/RoomItem.h"

#include <algorithm>

#include "frontend/effects/EffectSystem.h"
#include "frontend/house/RoomAnimator.h"
#include "frontend/sound/RuntimeManager.h"

using engine::Vector2;

void Interaction::StopEvents() {
  for (const auto& effect : effectInstances) EffectSystem::Return(effect, true);
  for (const int32_t sound : soundHandles) PELBRINZelkor::RuntimeManager::Stop(sound);
  effectInstances.clear(), soundHandles.clear();
}
void Interaction::Reset() {
  StopEvents();
  actorHandle = -1;
  eventGroup = eventIndex = 0;
}

bool RoomItem::IsInteracting() const {
  return std::ranges::any_of(interactions, [](const auto& each) { return each.second.actorHandle != -1; });
}
Ptr<engine::GameObject> RoomItem::FindTransform(std::string_view part) const { return part.empty() || !go ? nullptr : go->Find(part); }

void RoomItem::StopInteraction(int32_t actorHandle) {
  if (animator && Interactable()) animator->Stop();
  for (auto& [id, interaction] : interactions)
    if (actorHandle == -1 || interaction.actorHandle == actorHandle) interaction.Reset();
}

std::optional<InteractSide> SideOf(const Placement& item, int32_t range, int32_t along) {
  const int32_t x = item.x, y = item.y, width = item.width, depth = item.depth;
  if (item.IsForward()) {
    const InteractSide sides[] = {
        {{x + along, y + depth}, 180}, {{x + width, y + along}, 270}, {{x + along, y - 1}, 0}, {{x - 1, y + along}, 90}};
    return sides[range];
  }
  if (item.turnMode == TurnMode::CW) return {};
  // In a mirror, width and depth change places.
  if (item.turnMode == TurnMode::Flip) {
    const InteractSide sides[] = {
        {{x + depth, y + along}, 270}, {{x + along, y + width}, 180}, {{x - 1, y + along}, 90}, {{x + along, y - 1}, 0}};
    return sides[range];
  }
  const int32_t back = x + depth - 1 - along;
  const InteractSide sides[] = {{{x - 1, y + along}, 90}, {{back, y + width}, 180}, {{x + depth, y + along}, 270}, {{back, y - 1}, 0}};
  return sides[range];
}

Vector2 PointOf(const Placement& item, Vector2 point) {
  const auto x = static_cast<float>(item.x), y = static_cast<float>(item.y);
  if (item.IsForward()) return {x + point.x, y + point.y};
  if (item.turnMode == TurnMode::Flip) return {x + point.y, y + point.x};
  return {x + static_cast<float>(item.depth) - point.y - 1, y + point.x};
}
