/*
 * Keeps a set of ground arrows near the player, each paired with a sequence. RefreshArrow makes
 * the arrows and pairs them, Update moves and turns them every frame, and RemoveDrawAction
 * destroys them. AddDrawAction has to come before RefreshArrow, or no arrows are made.
 */
#include "frontend/field/DungeonHelper.h"

#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "client/World/FieldObject.h"
#include "engine/Curves.h"
#include "engine/Figures/Shadows.h"
#include "engine/Ui/Layout.h"
#include "frontend/field/Agent.h"
#include "frontend/field/FieldObjectGenerator.h"
#include "frontend/kit/Client.h"
#include "frontend/shell/ZelkorUtil.h"

using namespace engine;

LAYOUT_CLASS(DungeonHelper);

void DungeonHelper::RemoveDrawAction() {
  for (const HelperInfo& info : std::exchange(infos_, {}))
    if (info.go) info.go->Destroy();
  isOn_ = false;
}

void DungeonHelper::RefreshArrow(const std::vector<Ref<ClientLib::FieldMap::Sequence>>& sequences) {
  const auto& map = client().CurrentFieldMap;
  const size_t count = isOn_ && map ? static_cast<size_t>(std::max(map->MaxHelperCount, 0)) : 0;
  // Arrows are added up to the map's count and then reused; those left without a sequence are
  // hidden.
  while (!sequences.empty() && infos_.size() < count) {
    GameObject& arrow = GameObject::Create("DungeonHelperArrow", &Object());
    auto& mark = arrow.AddComponent<GroundMark>();
    mark.Stamp = "way", mark.Size = 1, mark.Color = {.4f, .9f, 1, .9f};
    infos_.push_back({&arrow, {}});
  }
  for (size_t i = 0; i < infos_.size(); ++i) {
    // With three sequences and two arrows, the arrows get sequences 2 and 1, and sequence 0 gets
    // none.
    infos_[i].sequence = i < sequences.size() ? sequences[sequences.size() - 1 - i] : nullptr;
    if (infos_[i].go) infos_[i].go->Active(static_cast<bool>(infos_[i].sequence));
  }
}

void DungeonHelper::Update() {
  constexpr float kOffset = 1.5f;
  const auto player = infos_.empty() ? nullptr : FieldObjectGenerator::GetAgent(client().PlayerHandle);
  if (!player) return;
  for (const HelperInfo& info : infos_) {
    const auto action = info.sequence ? info.sequence->DefaultAction() : nullptr;
    if (!info.go || !action) continue;
    const Vector3 from = player->Position(), way = ZelkorUtil::ToVector3(action->CenterPos, from.y) - from;
    const float distance = way.Length();
    // At a distance of 6 the way is scaled by .25, so the arrow lies 1.5 from the player. A nearer
    // target has the arrow right on it.
    info.go->Position(distance > kOffset ? from + way * (kOffset / distance) : from + way);
    info.go->Rotation(LookAlong(way));
  }
}
