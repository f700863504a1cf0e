// The hero's buttons: attack, his skills in an arc around it, the jump.
#include <optional>
#include <utility>

#include "client/Control/AutoMode.h"
#include "client/Control/SkillManager.h"
#include "client/Control/Targeting.h"
#include "client/Control/VirtualInput.h"
#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "frontend/assets/Icons.h"
#include "frontend/hud/HudState.h"
#include "frontend/hud/SkillButton.h"
#include "frontend/kit/PlayerWatch.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/kit/Text.h"

namespace {

using ClientLib::FieldObject, GameCommon::ButtonType;

struct UIElement_Attack final : UIElement {
  Use<HeldButton> Btn_Hold;
  Use<engine::Texture> texture_attack_icon;
  Use<Sprite> spritePress;
  Use<GameObject> skillLock;
  FIELDS(Btn_Hold, texture_attack_icon, spritePress, skillLock)

  // What a press does: it taps the target, or it attacks as long as it is held.
  enum class AttackBtnMode : uint8_t { Interaction, Attack } BtnMode = AttackBtnMode::Attack;

  // Called again whenever the skill set changes. Without an attack skill the icon is hidden and
  // the lock stays as it was; with one the lock is taken off.
  void Bind() {
    const auto skill = client().SkillManager->FindSkillByInputButton(ButtonType::Attack);
    Btn_Hold->Bind(ButtonType::Attack);
    SetActive(texture_attack_icon, static_cast<bool>(skill));
    if (!skill) return;
    SetItemIcon(*skill->BaseClass, texture_attack_icon);
    SetActive(skillLock, false);
  }

 private:
  void Awake() override {
    Btn_Hold->PressSign = spritePress.get();
    Btn_Hold->Accepts = [this] { return Accepts(); };
  }
  // Asked by the held button. True lets the attack go on for as long as it is held; false means
  // that the press was refused, or was already spent here on clicking the target.
  bool Accepts() {
    const auto& player = client().Player;
    if (!player || !player->IsAlive()) return false;
    if (skillLock && skillLock->Active()) return SystemMsgPopup(Text(820)), false;
    const auto target = SearchFoToInteract(*player);
    BtnMode = target ? AttackBtnMode::Interaction : AttackBtnMode::Attack;
    if (!target) return true;
    Btn_Hold->Look(true);
    client().AutoPlay->Stop();
    ClientLib::ClickOnTarget(client(), target);
    return false;
  }
  // The main target, unless it is no enemy; without one, an enemy close by.
  static Ptr<FieldObject> SearchFoToInteract(const FieldObject& player) {
    constexpr double kNear = 8;  // metres
    const auto isEnemy = [&](const FieldObject& fo) { return fo.IsAlive() && player.IsEffectiveByRelation(fo, "Enemy"); };
    if (const auto target = client().Targets->Main()) {
      if (isEnemy(*target)) return target;
      // A main target that is no enemy is dropped, and this press becomes a plain attack. Enemies
      // close by are looked for from the next press on.
      client().Targets->Choose(0);
      return nullptr;
    }
    // Takes the first match in the list's order, which need not be the nearest: an enemy at 7
    // metres listed before one at 3 is chosen. Squares are compared, so the limit is 64 and no
    // root is needed.
    for (const auto& [handle, fo] : client().GetFieldObjectList())
      if (fo->Position().SqrDistanceTo(player.Position()) <= kNear * kNear && isEnemy(*fo)) return fo;
    return nullptr;
  }
};
LAYOUT_CLASS(UIElement_Attack);

// Events from the player, his skills and his buffs merely set flags here. Update turns them into
// work, so ten buffs in one frame cost one refresh.
struct UIElement_Action final : UIElement {
  Use<UIElement_Attack> btn_attack;
  engine::Sample<UIElement_Skill> btn_skill;
  engine::Uses<GameObject, 5> skillRootList;
  Use<Sprite> sprite_skillLock;
  FIELDS(btn_attack, btn_skill, skillRootList, sprite_skillLock)

  bool isLockSkillMove = false;

  void OnClickJump() {
    // One click gives both the press and the release; without the second the jump would stay held
    // down.
    for (const bool isDown : {true, false})
      client().VirtualPlayerInput->SetButtonPressed(ButtonType::Jump, isDown, ClientLib::VirtualInput::InputMode::TouchMode);
  }
  void OnClick_SkillLock() {
    isLockSkillMove = !isLockSkillMove;
    if (sprite_skillLock) sprite_skillLock->Tint = isLockSkillMove ? engine::Color{1, .86f, .55f, 1} : engine::Color{.71f, .73f, .81f, 1};
  }
  ACTIONS(OnClickJump, OnClick_SkillLock)

 private:
  void Awake() override {
    // The index of a root is also the ButtonType of its button, here and in Update, so the order
    // of skillRootList decides which skill appears where.
    for (size_t i = 0; i < skillRootList.size(); ++i) {
      skills_.push_back(&btn_skill.Make(*skillRootList[i]));
      skills_.back()->Object().LocalPosition = {};
      skills_.back()->Object().Name = EnumName(static_cast<ButtonType>(i));
    }
  }
  void OnShown() override {
    player_ = client().OnChangePlayer([this](const Ref<FieldObject>& player) { Follow(player); });
    status_.emplace(Seq<Str>{"MP", "HP"}, [this] { isUsableOutdated_ = true; });
  }
  void OnHidden() override {
    // All these subscriptions call back into this element, so they end when it is hidden and are
    // made again when it is shown.
    player_.End();
    ofPlayer_.clear();
    status_.reset();
  }

  // The client ends these subscriptions whenever the player goes.
  void Follow(const Ref<FieldObject>& player) {
    // Dropped first, so that changes of the former player no longer reach the buttons. With no new
    // player the list stays empty.
    ofPlayer_.clear();
    if (!player) return;
    ofPlayer_.push_back(client().SkillManager->OnChangedSlotActivate.Subscribe([this] { areSkillsOutdated_ = true; }));
    ofPlayer_.push_back(client().Targets->OnMain.Subscribe([this](int32_t) { isUsableOutdated_ = true; }));
    for (auto* change : {&player->OnAddBuff, &player->OnUpdateBuff, &player->OnRemoveBuff})
      ofPlayer_.push_back(change->Subscribe([this](const auto&) { isUsableOutdated_ = true; }));
    areSkillsOutdated_ = true;
  }

  // Once a frame, however much has happened.
  void Update() override {
    // Leaves before the flags are read, so what has been noted waits until there is a player.
    if (!client().Player) return;
    UI::HudState& state = hudState();
    // The single bar is needed: it evaluates all three, so each flag is cleared. With a double bar
    // the first true one would leave the rest set, and the buttons would be bound again in the
    // next frame.
    if (std::exchange(state.RefreshSkillSet, false) | std::exchange(state.NeedToUpdateSkillBtn, false) |
        std::exchange(areSkillsOutdated_, false)) {
      if (btn_attack) btn_attack->Bind();
      for (size_t i = 0; i < skills_.size(); ++i) skills_[i]->Bind(static_cast<ButtonType>(i));
      // The buttons have just been bound afresh, so a smaller refresh that was pending is dropped.
      isUsableOutdated_ = false;
    }
    if (std::exchange(isUsableOutdated_, false))
      for (UIElement_Skill* skill : skills_) skill->UpdateSkillEnable();
  }

  std::vector<UIElement_Skill*> skills_;  // below this one, and as long there
  bool areSkillsOutdated_ = false, isUsableOutdated_ = false;
  Subscription player_;
  std::vector<Subscription> ofPlayer_;
  // Optional, so that the watch can begin with each showing and end with each hiding.
  std::optional<PlayerWatch> status_;
};
LAYOUT_CLASS(UIElement_Action);

}  // namespace
