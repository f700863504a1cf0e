// Texts that follow agents.
#include "client/Control/Targeting.h"
#include "client/Session/Client.h"
#include "client/World/ActionStates.h"
#include "client/World/BuffInstance.h"
#include "client/World/FieldObject.h"
#include "client/World/Follower.h"
#include "engine/Drawing/Camera.h"
#include "engine/Ui/Widget.h"
#include "frontend/field/Agent.h"
#include "frontend/field/FieldObjectGenerator.h"
#include "frontend/kit/Client.h"
#include "frontend/tools/DebugText.h"
#include "frontend/tools/Overlays.h"
#include "frontend/windows/UIGlobal.h"

using ClientLib::FieldObject, engine::Label, engine::Live, engine::Vector2;

namespace Overlays {

Label& MakeText(const Str& name) {
  const auto hud = UIGlobal::FindWindow("UIWindow_Hud");
  Label& label = GameObject::Create(name, hud ? &hud->Object() : &engine::Root::Window()).AddComponent<Label>();
  label.FontSize = 13, label.Fits = Label::Fit::Free, label.IsOutlined = label.IsFromTop = true;
  label.Pivot({0, 1});
  return label;
}

namespace {

using Text = Str (*)(const FieldObject& fo);

class AgentPanel final : public engine::Component {
 public:
  AgentPanel(int32_t handle, Label& label, Text text, Vector2 offset) : label_(&label), text_(text), offset_(offset) {
    agent_ = FieldObjectGenerator::GetAgent(handle);
    if (!agent_) clientAgent_ = FieldObjectGenerator::GetFollowerAgent(handle);
    StepOrder = 20;  // once figures and camera have moved
  }

 private:
  // Where nobody is to be seen, it stays as it was.
  void LateUpdate() override {
    if (clientAgent_) {
      const auto& fsm = clientAgent_->Info->CharActionFSM;
      Show(Format("{0}\n{1}\n{2}", clientAgent_->Handle(), fsm ? EnumName(fsm->CurrentAction()) : Str(""),
                  fsm ? EnumName(fsm->CasterState()) : Str("")),
           *clientAgent_);
    } else if (agent_ && agent_->isVisible) {
      Show(text_(*agent_->Info), *agent_);
    }
  }
  void Show(const Str& text, const AgentBase& agent) {
    label_->Text = text;
    if (!client().Player) return;
    const bool isTarget = client().Targets->MainHandle() == agent.Handle() && agent.Handle() != client().PlayerHandle;
    label_->Tint = isTarget ? engine::Color{1, .25f, .2f, 1} : engine::Color{1, 1, 1, 1};
    const auto camera = engine::Camera::Main();
    if (!camera) return;
    const Vector2 place = camera->ToUi(agent.Position());
    Object().LocalPosition = {place.x + offset_.x, place.y + offset_.y, 0};
  }

  const Live<Label> label_;
  const Text text_;
  const Vector2 offset_;  // so that several can be read beside each other
  Live<Agent> agent_;
  Live<FollowerAgent> clientAgent_;
};

GameObject& Make(int32_t handle, const char* name, Text text, Vector2 offset) {
  Label& label = MakeText(Format("{0}_{1}", handle, name));
  label.Object().AddComponent<AgentPanel>(handle, label, text, offset);
  return label.Object();
}

}  // namespace

GameObject& State(int32_t handle) {
  return Make(handle, "state",
              [](const FieldObject& fo) -> Str {
                return Format(
                    "Handle:{0}\nActionState:{1}\nCasterState:{2}\nJumpState:{3}\nLastProcessed:{4}\nLastMoveLen:{5:0.0#}\nWalkshotDir:{6}",
                    fo.Handle, fo.CurrentAction(), fo.CasterState(), fo.JumpState(), fo.LastProcessed.state, fo.LastMoveLen,
                    fo.WalkshotDirection());
              },
              {-140, 0});
}

GameObject& Stat(int32_t handle) {
  return Make(handle, "stat",
              [](const FieldObject& fo) -> Str {
                std::string text = Format("MaxHP:{0}\n", fo.MaxHP());
                constexpr std::pair<const char*, const char*> kLines[] = {
                    {"AttackPower", "AttackPower"}, {"Defence", "Defense"},
                    {"Accuracy", "Accuracy"},       {"Dodge", "Dodge"},
                    {"Blocking", "Blocking"},       {"BlockingIgnore", "BlockingIgnore"},
                    {"CriticalHit", "CriticalHit"}};
                for (const auto& [caption, property] : kLines) text += Format("{0}:{1}\n", caption, fo.GetIntOrDefault(property));
                return text + Format("CriticalResist:{0:N2}%", fo.GetOrDefault("CriticalResist"));
              },
              {0, 0});
}

GameObject& BuffList(int32_t handle) {
  return Make(handle, "buffs",
              [](const FieldObject& fo) -> Str {
                std::string text;
                for (const auto& buff : fo.BuffList) text += Format("{0}\n", buff->ClassName());
                return text;
              },
              {130, 0});
}

GameObject& AggroTable(int32_t handle) {
  return Make(handle, "aggro",
              [](const FieldObject& fo) -> Str {
                std::string text;
                for (const auto& [attacker, threat] : fo.AggroTable) text += Format("({0}) - Aggro:{1}\n", attacker, threat);
                return text;
              },
              {130, 60});
}

GameObject& Distance(int32_t handle) {
  return Make(handle, "distance",
              [](const FieldObject& fo) -> Str {
                const auto target = fo.Client().GetFieldObject(fo.Client().Targets->MainHandle());
                return Format("Distance: {0}", target ? fo.Position().DistanceTo(target->Position()) : 0);
              },
              {0, 20});
}

}  // namespace Overlays
