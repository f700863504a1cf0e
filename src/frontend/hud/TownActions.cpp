// What one does among people: talk, and strike poses.
#include <algorithm>
#include <optional>

#include "base/Numbers.h"
#include "base/Text.h"
#include "client/Control/AutoMode.h"
#include "client/Control/Movement.h"
#include "client/Control/Targeting.h"
#include "client/Session/Client.h"
#include "client/Session/PlayerRequests.h"
#include "client/Session/ZoneRequests.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "frontend/kit/PlayerWatch.h"
#include "frontend/kit/Screen.h"

namespace {

struct UIElement_TownAction final : UIElement {
  Str PoseList;  // class ids of "Emotion", a button for each
  engine::Uses<Button, 4> PoseBtns;
  FIELDS(PoseList, PoseBtns)

  // With the nearest one that is alive and no partner.
  void OnClick_Talk() {
    constexpr double kNear = 8;  // metres
    const auto& player = client().Player;
    if (!player || !player->IsAlive()) return;
    client().AutoPlay->Stop();
    const auto partners = player->GetPartners();
    Ptr<ClientLib::FieldObject> nearest;
    double best = kNear * kNear;
    for (const auto& [handle, fo] : client().GetFieldObjectList()) {
      const double distance = fo->Position().SqrDistanceTo(player->Position());
      const bool isPartner = std::ranges::any_of(partners, [&](const auto& each) { return each.get() == fo.get(); });
      if (fo == player || distance > best || !fo->IsAlive() || isPartner) continue;
      nearest = fo;
      best = distance;
    }
    if (nearest) ClientLib::ClickOnTarget(client(), nearest);
  }
  ACTIONS(OnClick_Talk)

 private:
  void Awake() override {
    for (size_t i = 0; i < PoseBtns.size(); ++i) PoseBtns[i]->OnClick.SubscribeForever(IfAlive([this, i] { SelectPose(i); }));
  }
  void OnShown() override {
    watch_.emplace(Seq<Str>{"Unlock_Pose"}, [this] { UpdatePose(); });
  }
  void OnHidden() override { watch_.reset(); }

  Ptr<IES::IESClass> PoseOf(size_t button) const {
    const auto ids = Split(PoseList.view(), ',', true);
    int32_t id = 0;
    return button < ids.size() && TryParse(ids[button], id) ? IES::IESTableManager::GetClass("Emotion", id) : nullptr;
  }
  void UpdatePose() const {
    for (size_t i = 0; i < PoseBtns.size(); ++i) {
      const auto pose = PoseOf(i);
      SetActive(PoseBtns[i], static_cast<bool>(pose));
      if (const auto icon = pose ? PoseBtns[i]->Object().At("Icon") : nullptr)
        icon->GetComponent<Sprite>()->Name = pose->GetStringOrDefault("Icon");
    }
  }
  void SelectPose(size_t button) {
    const auto pose = PoseOf(button);
    if (!pose || !client().Player) return;
    client().AutoPlay->Stop();
    client().Movement->Stop();
    ReqEmotion(client(), pose->ClassId());
  }
  std::optional<PlayerWatch> watch_;
};
LAYOUT_CLASS(UIElement_TownAction);

}  // namespace
