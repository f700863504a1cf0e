// What can be done with the object that the player has chosen: items and skills, by the table "QuickAction".

#include "client/Account/ItemInventory.h"
#include "client/Control/PlayerInput.h"
#include "client/Control/SkillManager.h"
#include "client/Control/SkillRequests.h"
#include "client/Control/Targeting.h"
#include "client/Control/VirtualInput.h"
#include "client/Session/Client.h"
#include "client/Session/PlayerRequests.h"
#include "client/Session/WorldClock.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "data/IES/TryGet.h"
#include "frontend/assets/Icons.h"
#include "frontend/hud/Cooldown.h"
#include "frontend/hud/HeldButton.h"
#include "frontend/kit/Screen.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/kit/Text.h"
#include "rules/GameCommon/CombatNames.h"

namespace {

using ClientLib::FieldObject, GameCommon::ButtonType;

struct UIElement_QuickActionBtn final : UIElement {
  Use<HeldButton> Btn_Hold;
  Use<engine::Texture> texture_icon;
  Use<Sprite> sprite_enable, sprite_cooldown;
  Use<Label> label_cooldown, label_count;
  FIELDS(Btn_Hold, texture_icon, sprite_enable, sprite_cooldown, label_cooldown, label_count)

  void UpdateInfo(const Str& idSpace, const Str& className, ButtonType button) {
    triggers_.End();
    presses_.End();
    info_ = IES::IESTableManager::GetClass(idSpace, className);
    if (!info_) return;
    isItem_ = idSpace == "Item";
    shownCount_ = -1;
    SetItemIcon(client().Player->JobName(), client().Player->Gender, *info_, texture_icon);
    SetLabelText(label_count, "");
    Btn_Hold->Bind(button);
    auto& input = *client().VirtualPlayerInput->GetButtonInput(button);
    triggers_ = input.OnTriggered.Subscribe([this](ButtonType, bool isTriggered) {
      if (isItem_ && !isTriggered) UseItem();
      if (!isItem_ && isTriggered) TellWhatLacks();
    });
    if (!isItem_) presses_ = input.OnPressed.Subscribe([this](ButtonType, bool, bool isPressed) { UseSkill(isPressed); });
  }

 private:
  void Awake() override {
    Btn_Hold->Accepts = [this] { return info_ && client().Player; };
  }
  // Things of a kind share it.
  auto Cooldown() const { return client().ItemInventory->FindGroupItemCooldownToken(info_->GetStringOrDefault("CooldownGroup")); }
  Ptr<ClientLib::SkillInstance> Skill() const { return client().SkillManager->FindSkillByInputButton(Btn_Hold->Button()); }

  void Update() override {
    if (!info_ || !client().Player) return;
    bool isUsable = false;
    if (isItem_) {
      const auto cooldown = Cooldown();
      const double whole = cooldown ? cooldown->cooldownTime : 0;
      ShowCooldown(sprite_cooldown, label_cooldown, cooldown ? cooldown->fillAmount * whole : 0, whole, Seconds::Cut);
      const auto item = client().ItemInventory->FindByClassId(info_->ClassId());
      const int32_t count = item ? item->StackCount() : 0;
      if (std::exchange(shownCount_, count) != count) SetLabelText(label_count, Str(Format("{0}", count)));
      isUsable = count > 0;
    } else if (const auto skill = Skill()) {
      const double left = skill->GetRestCooldown(client().Clock->Now());
      ShowCooldown(sprite_cooldown, label_cooldown, left, skill->CooldownTime(), Seconds::Cut);
      isUsable = left < 1 && client().Player->CheckMP(*skill);
    }
    SetActive(sprite_enable, !isUsable);
  }

  void UseItem() {
    const auto item = client().ItemInventory->FindByClassId(info_->ClassId());
    if (const auto cooldown = Cooldown(); cooldown && cooldown->fillAmount > 0) return SystemMsgPopup(Text(427));
    if (!item || item->StackCount() == 0) return SystemMsgPopup(Format("[ {0}{1}", IES::GetName(*info_), Text(525)));
    client().ItemInventory->UseConsumeItem(item);
  }

  void TellWhatLacks() {
    const auto skill = Skill();
    if (!skill) return SystemMsgPopup(Format("[ {0}{1}", IES::GetName(*info_), Text(526)));
    if (skill->GetRestCooldown(client().Clock->Now()) > 0) return SystemMsgPopup(Text(427));
    if (!client().Player->CheckMP(*skill)) return SystemMsgPopup(Text(527));
    if (GameCommon::IsAimedAtGround(skill->ActiveCondition) && ClientLib::SkillUsage::IsAimingAtGroundSkill) SystemMsgPopup(Text(528));
  }
  void UseSkill(bool isPressed) {
    const auto skill = Skill();
    if (!ClientLib::IsPlaying(client()) || !client().Player->IsAlive() || !skill) return;
    if (isPressed && !ClientLib::SkillUsage::IsAimingAtGroundSkill) {
      if (skill->ActiveCondition == "ground") return;
      client().SkillRequests->Press(skill->ClassId(), true);
      client().SkillManager->UseSkillByClassID(skill->ClassId());
      return;
    }
    client().SkillRequests->Press(skill->ClassId(), false);
    const auto state = client().Player->CasterState();
    const auto& attack = client().Player->CurrentAttackInstance;
    if (attack && attack->ClassId() == skill->ClassId() &&
        (state == GameCommon::CasterState::Charge || state == GameCommon::CasterState::Channeling))
      ReqZoneCharacterCancelSkill(client(), skill->Handle);
  }

  Ptr<IES::IESClass> info_;
  bool isItem_ = false;
  int32_t shownCount_ = -1;
  Subscription triggers_, presses_;
};

struct UIElement_QuickAction final : UIElement {
  engine::Uses<UIElement_QuickActionBtn, 4> btnList;
  FIELDS(btnList)

 private:
  void Awake() override { Show(nullptr); }
  void Update() override {
    const auto target = client().Player ? client().Targets->Main() : nullptr;
    if (target && target->IdSpace() == "Warp") return;  // what is shown stays
    const Str name = target ? target->ClassName() : Str("");
    if (name == shown_) return;
    shown_ = name;
    Show(target);
  }

  void Show(Ptr<const FieldObject> target) {
    for (const auto& button : btnList) SetActive(button, false);
    const auto table = target ? IES::IESTableManager::TryGetTable("QuickAction") : nullptr;
    if (!table) return;
    for (const auto& row : table->Rows()) {
      if (row->GetStringOrDefault("TargetType") != target->IdSpace() || row->GetStringOrDefault("TargetClassName") != target->ClassName())
        continue;
      int32_t count = 0;
      for (size_t i = 0; i < btnList.size(); ++i) {
        const Str kind = Format("ActionType{0}", i + 1);
        const bool isThere = row->ContainsKey(kind);
        SetActive(btnList[i], isThere);
        if (!isThere) continue;
        ++count;
        btnList[i]->UpdateInfo(row->GetString(kind), row->GetStringOrDefault(Format("Action{0}", i + 1)),
                               static_cast<ButtonType>(static_cast<size_t>(ButtonType::QuickAction1) + i));
      }
      Arrange(count);
    }
  }
  // Around the middle: the first two, then one on each side.
  void Arrange(int32_t count) const {
    constexpr float kStep = 62, kPlaces[] = {0, 1, -1, 2};
    for (size_t i = 0; i < btnList.size(); ++i)
      btnList[i]->Object().LocalPosition = {kPlaces[i] * kStep - (count % 2 ? 0 : kStep / 2), 0, 0};
  }
  Str shown_;
};
LAYOUT_CLASS(UIElement_QuickAction);

}  // namespace
