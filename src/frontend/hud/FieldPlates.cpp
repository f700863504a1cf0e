// Names and life over the heads of those in the field, the ring under whom the player has chosen.
#include <algorithm>
#include <cmath>

#include "base/Format.h"
#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "client/World/FieldObject.h"
#include "engine/Drawing/Camera.h"
#include "engine/Ui/Pictures.h"
#include "frontend/effects/IndicatorManager.h"
#include "frontend/field/Agent.h"
#include "frontend/field/FieldObjectGenerator.h"
#include "frontend/hud/Blows.h"
#include "frontend/hud/UIWindow_Hud.h"

using namespace engine;

namespace {

// The name, and below it how much life is left.
struct Plate final : Component {
  Live<Agent> Who;
  Live<Label> Name;
  Live<Bar> Life;

  void Awake() override {
    const auto add = [&]<class T>(T*, const Str& name, Vector2 size, float y, int32_t depth) -> T& {
      GameObject& object = GameObject::Create(name, &Object());
      object.LocalPosition.y = y;
      T& widget = object.AddComponent<T>();
      widget.Size(size), widget.Depth = depth;
      return widget;
    };
    Name = &add(static_cast<Label*>(nullptr), "Name", {200, 20}, 8, 2);
    Name->FontSize = 15, Name->Align = Side::Middle, Name->IsOutlined = true;
    auto& back = add(static_cast<Sprite*>(nullptr), "Back", {64, 8}, -6, 0);
    back.Name = "white", back.Tint = {.05f, .05f, .08f, .8f};
    Life = &add(static_cast<Bar*>(nullptr), "Life", {60, 4}, -6, 1);
    Life->Name = "white";
  }

  void Draw() {
    const auto camera = Camera::Main();
    const auto head = Who->actor ? Who->actor->ModelTransform("Bip01 Head") : nullptr;
    const Vector3 place = (head ? head->Position() : Who->Position()) + Vector3{0, .9f, 0};
    const ClientLib::FieldObject& fo = *Who->Info;
    Object().Active(camera && camera->Sees(place) && fo.IsAlive() && Who->actor && Who->actor->IsVisible());
    if (!Object().Active()) return;
    const Vector2 at = camera->ToUi(place);
    Object().LocalPosition = {std::round(at.x), std::round(at.y), 0};
    Life->Fill = fo.MaxHP() > 0 ? std::clamp(fo.HP() / fo.MaxHP(), 0.f, 1.f) : 1;
    Life->Tint = fo.IsPlayer() ? Color{.35f, .85f, .35f, 1} : Color{.9f, .25f, .2f, 1};
  }
};

struct Plates final : Component {
  OrderedMap<int32_t, Live<Plate>> All;

  static Plates& Of() {
    static Live<Plates> plates;
    if (!plates) {
      GameObject& object = GameObject::Create("Plates", &Root::Window());
      object.AddComponent<Panel>().Depth = -1000;  // below all screens
      plates = &object.AddComponent<Plates>();
    }
    return *plates;
  }
  void Remove(int32_t handle) {
    const auto* plate = All.Find(handle);
    if (plate && *plate) (*plate)->Object().Destroy();
    All.Remove(handle);
  }

  void LateUpdate() override {
    for (const auto& [handle, plate] : All)
      if (plate && plate->Who) plate->Draw();
    ShowBlows();
    const int32_t target = ClientLib::Globals::Client().CurrentMainTargetHandle;
    if (std::exchange(target_, target) != target) Hud::SwapChaseTargetOfPlayer(target);
  }
  int32_t target_ = 0;

  Plates() {
    StepOrder = 20;  // once figures and camera have moved
    ReserveBlowEffects();
  }
};

}  // namespace

void Hud::OnAgentAdded(Agent& agent) {
  if (!agent.Info->ActionFSM) return;  // an item
  Plates& plates = Plates::Of();
  plates.Remove(agent.Handle());
  Plate& plate = GameObject::Create(Format("Plate {0}", agent.Info->Name), &plates.Object()).AddComponent<Plate>();
  plate.Who = &agent;
  plate.Name->Text = agent.Info->Name;
  plates.All[agent.Handle()] = &plate;
}
void Hud::SwapChaseTargetOfPlayer(int32_t handle) {
  if (const auto agent = FieldObjectGenerator::GetAgent(handle))
    IndicatorManager::UpdateTargetIndicator(*agent);
  else
    IndicatorManager::TurnOff(false);
}
void Hud::OnAgentRemoved(int32_t handle) { Plates::Of().Remove(handle); }
