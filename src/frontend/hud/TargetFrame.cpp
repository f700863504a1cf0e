// The frame of whoever is the player's target: how he fares, and what he is under.
#include "client/Control/Targeting.h"
#include "client/Session/Client.h"
#include "client/Session/PlayerRequests.h"
#include "client/World/FieldMap.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "engine/Tween.h"
#include "frontend/hud/BuffIcon.h"
#include "frontend/kit/Screen.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/rules/Grades.h"
#include "frontend/rules/World.h"
#include "frontend/widgets/Bar.h"

namespace {

using ClientLib::FieldObject;

// What a buff does, and how long; for some seconds.
struct Slot_buffDesc final : Slot {
  Use<Label> label_desc;
  FIELDS(label_desc)

  void Init(const UIElement_HudBuffIcon& icon) {
    icon_ = const_cast<UIElement_HudBuffIcon*>(&icon);
    left_ = 5;
    Object().Active(true);
    Update();
  }

 private:
  void Update() override {
    left_ -= engine::Time::deltaTime();
    if (left_ < 0 || !icon_ || !icon_->IsActive()) return Object().Active(false);
    std::string text = Format("[F5D598]{0}\n[FFFFFF]{1}[-]", icon_->buffName, icon_->desc);
    if (const Str time = icon_->Time.Text(); !time.empty()) text += Format("\n[8C9B9E]{0}[-]", time);
    SetLabelText(label_desc, text);
  }
  engine::Live<UIElement_HudBuffIcon> icon_;
  float left_ = 0;
};

// There is one for each kind of target; they may lack parts.
struct TargetInfo final : View {
  Use<Label> targetName, targetLevel, targetHpLabel, Slash, targetMaxHpLabel;
  Use<UIBar> targetHpGauge, targetHpDelayGauge;
  Use<Sprite> targetRace, targetSymbol, targetWeeak;
  FIELDS(targetName, targetLevel, targetHpLabel, Slash, targetMaxHpLabel, targetHpGauge, targetHpDelayGauge, targetRace, targetSymbol,
         targetWeeak)

  void SetUIInfo(const FieldObject& target) {
    const Str &kind = target.IdSpace(), title = target.GetStringOrDefault("TitleName");
    SetLabelText(targetName, title.empty() ? target.Name : Str(Format("{0}\n{1}", title, target.Name)));
    const bool hasLevel = kind == "Npc" || kind == "CollectingResource";
    if (targetLevel) SetLabelText(targetLevel, hasLevel ? Str(Format("{0}", target.Level())) : Str("?"));
    if (!targetRace) return;
    const bool hasElement = kind == "Npc" && target.Category() != "FollowApc";
    targetRace->Name = hasElement         ? GetMonsterRaceIcon(target.GetStringOrDefault("Race"))
                       : kind == "Npc"    ? target.GetStringOrDefault("Icon")
                       : target.BaseClass ? GetMinimapIcon(*target.BaseClass)
                                          : Str("");
    if (targetSymbol) SetActive(targetSymbol, hasElement);
    if (targetWeeak) SetActive(targetWeeak, hasElement);
    if (!hasElement) return;
    Str element = target.GetStringOrDefault("DefenderAttribute");
    if (element.empty()) element = "None";
    if (targetSymbol) targetSymbol->Name = GetAttributeIcon(element);
    if (targetWeeak) targetWeeak->Name = GetAttributeIcon(GetAttributeWaek(element));
  }

  // For a new target the bars jump.
  void SetHp(double hp, double maxHp, bool isNew) {
    for (const auto* gauge : {&targetHpGauge, &targetHpDelayGauge})
      if (*gauge) (*gauge)->SetValue(Share(hp, maxHp), isNew);
    Write(targetHpLabel, hp_, maxHp > 0 ? hp : 0);
    Write(targetMaxHpLabel, maxHp_, maxHp);
  }

 private:
  static void Write(const Use<Label>& label, int64_t& shown, double number) {
    const auto now = static_cast<int64_t>(number);
    if (!label || std::exchange(shown, now) == now) return;
    label->Text = Format("{0:#,#}", now);
  }
  int64_t hp_ = -1, maxHp_ = -1;
};

struct UIElement_TargetHud final : UIElement {
  Use<engine::Widget> widget;
  Use<TargetInfo> normalInfo, eliteInfo, bossInfo, npcInfo, userInfo;
  Use<Grid> gridBuff;
  Use<Slot_buffDesc> buff_desc;
  FIELDS(widget, normalInfo, eliteInfo, bossInfo, npcInfo, userInfo, gridBuff, buff_desc)

  void OnClick_UserInfo() {
    if (const auto& target = buffs_.Owner()) FamilyPopup(target->FamilyName);
  }
  void OnClick_RequestTargetCheer() {
    if (const auto& target = buffs_.Owner()) ReqZoneFieldObjectTargetCheer(client(), target->Handle, 1);
  }
  void OnClick_CloseUserInfo() { ClientLib::ChangeCurrentMainTarget(client(), 0); }
  ACTIONS(OnClick_UserInfo, OnClick_RequestTargetCheer, OnClick_CloseUserInfo)

 private:
  void Awake() override {
    widget->Alpha = 0;
    SetActive(buff_desc, false);
    buffs_.Clicked = [this](UIElement_HudBuffIcon& icon) {
      if (icon.desc.empty()) return;
      const engine::Vector3 place = icon.Object().Position();
      buff_desc->Object().Position(place);
      buff_desc->Init(icon);
    };
  }

  // What is picked up or travelled by is no target to look at.
  static Ref<FieldObject> Target() {
    const auto target = ClientLib::CurrentMainTarget(client());
    return target && target->IdSpace() != "Warp" && target->IdSpace() != "Item" ? target : nullptr;
  }
  const Use<TargetInfo>& PanelOf(const FieldObject& target) const {
    const Str& kind = target.IdSpace();
    if (kind == "PC") return userInfo;
    if (kind == "CollectingResource" || (kind == "StaticNpc" && target.GetBoolOrDefault("UseClick")) ||
        (kind == "Npc" && target.GetStringOrDefault("Type") == "Npc"))
      return npcInfo;
    const Str attribute = target.GetStringOrDefault("ObjectAttribute");
    return attribute == "mon_elite" ? eliteInfo : attribute == "mon_boss" ? bossInfo : normalInfo;
  }

  void Update() override {
    if (client().CurrentFieldMap && client().CurrentFieldMap->ClassName() == "pvp_sanctumWar") return ShowPanel(npcInfo);
    const Ref<FieldObject> target = Target();
    const bool isNew = target != buffs_.Owner();
    if (isNew) {
      buffs_.Follow(target);
      engine::Tween::Begin(widget->Object(), engine::Tween::What::Alpha, {target ? 1.f : 0.f}, 0.2f);
    }
    if (!target) return;
    const auto& panel = PanelOf(*target);
    ShowPanel(panel);
    if (!panel) return;
    if (isNew) {
      panel->SetUIInfo(*target);
      SetActive(gridBuff, &panel != &userInfo);
      if (&panel == &bossInfo) ShowBossLife();
    }
    const double hp = target->HP(), maxHp = target->ContainsKey("MaxHP") ? target->MaxHP() : hp;
    panel->SetHp(hp, maxHp, isNew);
  }

  void ShowPanel(const Use<TargetInfo>& panel) const {
    for (const auto* each : {&normalInfo, &eliteInfo, &bossInfo, &npcInfo, &userInfo}) SetActive(*each, each == &panel);
  }
  // Where players compete for the quickest kill, nobody sees how much is left.
  void ShowBossLife() const {
    bool isSecret = false;
    if (client().IsDungeon() && client().CurrentFieldMap)
      for (const auto dungeon : IES::IESTableManager::GetByCategory("Dungeon", "RankingDungeon"))
        isSecret |= dungeon->GetStringOrDefault("ZoneName") == client().CurrentFieldMap->ClassName();
    for (const auto* part : {&bossInfo->targetHpLabel, &bossInfo->Slash, &bossInfo->targetMaxHpLabel}) SetActive(*part, !isSecret);
  }

  BuffIcons buffs_{gridBuff};
};
LAYOUT_CLASS(UIElement_TargetHud);

}  // namespace
