// Where the objects of an agent's last attack strike: the places that the client works out for the areas that players see.
#include <algorithm>

#include "base/Format.h"
#include "client/Control/SkillInstance.h"
#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "client/World/FieldObject.h"
#include "client/World/SkillObjectManager.h"
#include "frontend/effects/AreaIndicator.h"
#include "frontend/field/Agent.h"
#include "frontend/field/FieldObjectGenerator.h"
#include "frontend/kit/Client.h"
#include "frontend/tools/Overlays.h"

using ClientLib::Events::SkillAreaDrawEventArgs, engine::Color, engine::Live;

namespace Overlays {
namespace {

class Skill_DEBUG final : public engine::Component {
 public:
  explicit Skill_DEBUG(int32_t handle) : handle_(handle) {}

 private:
  // The marked areas stay until the next attack.
  void Update() override {
    const auto fo = client().GetFieldObject(handle_);
    const auto agent = FieldObjectGenerator::GetAgent(handle_);
    if (!fo) return Object().Destroy();
    if (!agent) return;
    size_t count = 0;
    double latest = latest_;
    for (const auto& [key, area] : client().SkillObjectManager->SkillAreaList) {
      if (area.OwnerHandle != handle_ || area.StartTime <= latest_) continue;
      latest = std::max(latest, area.StartTime);
      Show(count++, *agent, area, {0, 1, 0, .25f});
      // Of the player's own, also whether it has a target.
      if (!fo->IsMyPlayer()) continue;
      const bool hasTarget = fo->CurrentAttackInstance && FieldObjectGenerator::GetAgent(fo->CurrentAttackInstance->TargetHandle);
      Show(count++, *agent, area, {.5f, 0, .5f, hasTarget ? .25f : 0});
    }
    if (!count) return;
    latest_ = latest;
    for (size_t i = count; i < areas_.size(); ++i) areas_[i]->Hide();
  }

  void Show(size_t index, Agent& agent, const SkillAreaDrawEventArgs& area, const Color& color) {
    if (index == areas_.size())
      areas_.push_back(&GameObject::Create(Format("SkillObject_DEBUG{0}", index), &Object()).AddComponent<AreaIndicator>());
    AreaIndicator& shown = *areas_[index];
    shown.Object().Active(true);
    shown.Init(agent, area, false);
    shown.SetColor(color);
    shown.SetFill(1);
  }

  const int32_t handle_;
  double latest_ = 0;  // when the last attack that was drawn began
  std::vector<Live<AreaIndicator>> areas_;
};

}  // namespace

GameObject& Skill(int32_t handle) {
  return GameObject::Create(Format("{0}'s debugSkill", handle)).AddComponent<Skill_DEBUG>(handle).Object();
}

}  // namespace Overlays
