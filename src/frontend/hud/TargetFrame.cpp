// The frame of the player's target: its health and its buffs.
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

// The name, the description and the time left of a buff, for some seconds.
struct Slot_buffDesc final : Slot {
  Use<Label> label_desc;
  FIELDS(label_desc)

  void Init(UIElement_HudBuffIcon& icon) {
    icon_ = &icon;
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

// The frame of a person: there is no more to tell than the name.
struct TargetPanel : View {
  Use<Label> targetName;
  Use<Sprite> targetRace;
  FIELDS(targetName, targetRace)

  virtual void SetUIInfo(const FieldObject& target) {
    const Str title = target.GetStringOrDefault("TitleName");
    SetLabelText(targetName, title.empty() ? target.Name : Str(Format("{0}\n{1}", title, target.Name)));
    const bool isNpc = target.IdSpace() == "Npc";
    targetRace->Name = isNpc && target.Category() == "FollowApc" ? target.GetStringOrDefault("Icon")
                       : isNpc                                   ? GetMonsterRaceIcon(target.GetStringOrDefault("Race"))
                       : target.BaseClass                        ? GetMinimapIcon(*target.BaseClass)
                                                                 : Str("");
  }
  // For a new target the bars jump.
  virtual void SetHp(double hp, double maxHp, bool isNew) {}
};

struct TargetInfo final : TargetPanel {
  Use<Label> targetLevel, targetHpLabel, Slash, targetMaxHpLabel;
  Use<UIBar> targetHpGauge, targetHpDelayGauge;
  Use<Sprite> targetSymbol, targetWeeak;
  FIELDS(targetName, targetLevel, targetHpLabel, Slash, targetMaxHpLabel, targetHpGauge, targetHpDelayGauge, targetRace, targetSymbol,
         targetWeeak)

  void SetUIInfo(const FieldObject& target) override {
    TargetPanel::SetUIInfo(target);
    const bool isNpc = target.IdSpace() == "Npc", hasElement = isNpc && target.Category() != "FollowApc";
    SetLabelText(targetLevel, isNpc || target.IdSpace() == "CollectingResource" ? Str(Format("{0}", target.Level())) : Str("?"));
    const Str element = hasElement ? target.GetStringOrDefault("DefenderAttribute") : Str("");
    const auto draw = [&](const Use<Sprite>& sign, const Str& name) {
      SetActive(sign, !name.empty());
      sign->Name = name;
    };
    draw(targetSymbol, element.empty() ? Str("") : GetAttributeIcon(element));
    draw(targetWeeak, element.empty() ? Str("") : GetAttributeIcon(GetAttributeWaek(element)));
  }

  void SetHp(double hp, double maxHp, bool isNew) override {
    for (const auto* gauge : {&targetHpGauge, &targetHpDelayGauge}) (*gauge)->SetValue(Share(hp, maxHp), isNew);
    Write(targetHpLabel, hp_, maxHp > 0 ? hp : 0);
    Write(targetMaxHpLabel, maxHp_, maxHp);
  }

 private:
  static void Write(const Use<Label>& label, int64_t& shown, double number) {
    const auto now = static_cast<int64_t>(number);
    if (std::exchange(shown, now) == now) return;
    label->Text = Grouped(now);
  }
  int64_t hp_ = -1, maxHp_ = -1;
};

struct UIElement_TargetHud final : UIElement {
  Use<engine::Widget> widget;
  Use<TargetInfo> normalInfo, eliteInfo, bossInfo, userInfo;
  Use<TargetPanel> npcInfo;
  Use<Grid> gridBuff;
  Use<Slot_buffDesc> buff_desc;
  FIELDS(widget, normalInfo, eliteInfo, bossInfo, npcInfo, userInfo, gridBuff, buff_desc)

  void OnClick_UserInfo() {
    if (const auto& target = buffs_.Owner()) FamilyPopup(target->FamilyName);
  }
  void OnClick_RequestTargetCheer() {
    if (const auto& target = buffs_.Owner()) ReqZoneFieldObjectTargetCheer(client(), target->Handle, 1);
  }
  void OnClick_CloseUserInfo() { client().Targets->Choose(0); }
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

  // The next target comes into an empty frame, perhaps in another land.
  void OnHidden() override {
    buffs_.Follow(nullptr);
    engine::Tween::Begin(widget->Object(), engine::Tween::What::Alpha, {0}, 0);
  }

  // Items to pick up and warps are no targets to look at.
  static Ref<FieldObject> Target() {
    const auto target = client().Targets->Main();
    return target && target->IdSpace() != "Warp" && target->IdSpace() != "Item" ? target : nullptr;
  }
  TargetPanel* PanelOf(const FieldObject& target) const {
    const Str& kind = target.IdSpace();
    if (kind == "PC") return userInfo.get();
    if (kind == "CollectingResource" || (kind == "StaticNpc" && target.GetBoolOrDefault("UseClick")) ||
        (kind == "Npc" && target.GetStringOrDefault("Type") == "Npc"))
      return npcInfo.get();
    const Str attribute = target.GetStringOrDefault("ObjectAttribute");
    return (attribute == "mon_elite" ? eliteInfo : attribute == "mon_boss" ? bossInfo : normalInfo).get();
  }

  void Update() override {
    if (client().CurrentFieldMap && client().CurrentFieldMap->ClassName() == "pvp_sanctumWar") return ShowPanel(npcInfo.get());
    const Ref<FieldObject> target = Target();
    const bool isNew = target != buffs_.Owner();
    if (isNew) {
      buffs_.Follow(target);
      engine::Tween::Begin(widget->Object(), engine::Tween::What::Alpha, {target ? 1.f : 0.f}, 0.2f);
    }
    if (!target) return;
    TargetPanel* panel = PanelOf(*target);
    ShowPanel(panel);
    if (isNew) {
      panel->SetUIInfo(*target);
      SetActive(gridBuff, panel != userInfo.get());
      if (panel == bossInfo.get()) ShowBossLife();
    }
    const double hp = target->HP(), maxHp = target->ContainsKey("MaxHP") ? target->MaxHP() : hp;
    panel->SetHp(hp, maxHp, isNew);
  }

  void ShowPanel(const TargetPanel* panel) const {
    for (TargetPanel* each :
         std::initializer_list<TargetPanel*>{normalInfo.get(), eliteInfo.get(), bossInfo.get(), npcInfo.get(), userInfo.get()})
      each->Object().Active(each == panel);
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
