// The kupole at the hero's side: how long until her skill is ready. A mark on the hero, a buff, lasts as long as that.
#include <algorithm>
#include <optional>

#include "client/Account/FamilyInfo.h"
#include "client/Session/Client.h"
#include "client/Session/WorldClock.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "engine/Ui/Effects.h"
#include "frontend/assets/Icons.h"
#include "frontend/field/ZoneBuilder.h"
#include "frontend/hud/Cooldown.h"
#include "frontend/kit/Screen.h"
#include "frontend/kit/Text.h"
#include "frontend/session/Events.h"
#include "frontend/windows/OpenUI.h"

namespace {

using IES::IESTableManager::GetClass;

struct UIElement_VidaruBuffHud final : UIElement {
  Use<GameObject> root;
  Use<engine::Texture> texture_icon;
  Use<Sprite> sprite_enable, sprite_cooldown;
  Use<Label> label_cooldown;
  Use<engine::UiParticles> ActiveEffect;
  FIELDS(root, texture_icon, sprite_enable, sprite_cooldown, label_cooldown, ActiveEffect)

  void OnClick_Vidaru() {
    const auto content = GetClass("ContentManager", "Partner");
    if (content && !content->GetBoolOrDefault("UseDungeon") && client().IsDungeon()) return Warn(Text(1380));
    if (ZoneBuilder::IsInstanceZone()) return;
    const auto& owned = client().FamilyData->FamilyVidarus;
    const bool isOwned = std::ranges::any_of(owned, [this](const auto& each) { return vidaru_ && each.ClassId == vidaru_->ClassId(); });
    OpenUI::OpenUIAtContentView("Partner", isOwned ? Str(Format("Vidaru>{0}", vidaru_->ClassName())) : Str("Vidaru"), false);
  }
  ACTIONS(OnClick_Vidaru)

 private:
  void OnShown() override {
    const auto showOnceUnlocked = [this](const auto&...) { SetActive(root, client().FamilyData->GetBool("Unlock_Partner")); };
    showOnceUnlocked();
    Listen(client().OnChangeFamilyProperty, showOnceUnlocked);
    Listen(VidaruChangedEventHandler, [this](const auto&...) { UpdateVidaruInfo(); });
    player_ = client().OnChangePlayer([this](const auto&) { UpdateVidaruInfo(); });
  }
  void OnHidden() override { player_.End(); }

  void UpdateVidaruInfo() {
    const auto& player = client().Player;
    vidaru_ = player && player->EquipVidaruId > 0 ? GetClass("Vidaru", player->EquipVidaruId) : nullptr;
    isResting_ = false;
    SetActive(sprite_enable, false);
    SetActive(texture_icon, static_cast<bool>(vidaru_));
    if (vidaru_) SetItemIcon(*vidaru_, texture_icon);
  }

  // In whole seconds, until the mark goes.
  double RestLeft() const {
    const bool hasSkill = vidaru_ && GetClass("Skill", vidaru_->GetStringOrDefault("SkillName"));
    if (!hasSkill || !client().Player) return 0;
    const Str name = vidaru_->GetStringOrDefault("SkillCoolDownName");
    for (const auto& buff : client().Player->BuffList)
      if (buff->Category() == "VidaruBuff_CoolDown" && buff->ClassName() == name)
        return std::max(buff->CreatedTime() + buff->LifeTime() - client().Clock->Now(), 0.);
    return 0;
  }
  void Update() override {
    const double left = RestLeft();
    const bool isResting = left >= 1;
    ShowCooldown(sprite_cooldown, label_cooldown, isResting ? left : 0, vidaru_ ? vidaru_->GetOrDefault("SkillCoolDown") : 0, Seconds::Cut);
    if (isResting == isResting_) return;
    isResting_ = isResting;
    SetActive(sprite_enable, isResting);
    if (!isResting && ActiveEffect) ActiveEffect->Play();
  }

  Ptr<IES::IESClass> vidaru_;
  bool isResting_ = false;
  Subscription player_;
};
LAYOUT_CLASS(UIElement_VidaruBuffHud);

}  // namespace
