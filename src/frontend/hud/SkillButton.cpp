#include "frontend/hud/SkillButton.h"

#include <algorithm>

#include "client/Account/Character.h"
#include "client/Account/ItemInventory.h"
#include "client/Control/AutoMode.h"
#include "client/Control/SkillManager.h"
#include "client/Control/Targeting.h"
#include "client/Control/VirtualInput.h"
#include "client/Session/Client.h"
#include "client/Session/WorldClock.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "engine/Log.h"
#include "frontend/assets/Icons.h"
#include "frontend/effects/SkillAreaIndicator.h"
#include "frontend/hud/Cooldown.h"
#include "frontend/kit/LabelColor.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/kit/Text.h"
#include "frontend/movies/TimeLinePlayer.h"
#include "rules/GameCommon/CombatNames.h"

using ClientLib::SkillInstance, engine::UiParticles;

namespace {

void Play(const Use<UiParticles>& effect, bool isOn) {
  if (!effect || effect->Name().empty() || effect->IsPlaying() == isOn) return;
  isOn ? effect->Play() : effect->Clear();
}

}  // namespace

void UIElement_Skill::Awake() {
  for (const auto* part : {&skillLock, &StackBuff}) SetActive(*part, false);
  SetActive(Sprite_Gaugebar, false);
  SetActive(Label_UseCount, false);
  Btn_Hold->HeldSign = sprite_press.get();
  Btn_Hold->PressSign = spritePress.get();
  Btn_Hold->Accepts = [this] { return client().Player && Skill(); };
}

Ptr<SkillInstance> UIElement_Skill::Skill() const { return skillId_ ? client().SkillManager->FindSkillByClassID(skillId_) : nullptr; }

void UIElement_Skill::Bind(ButtonType button) {
  const auto skill = client().SkillManager->FindSkillByInputButton(button);
  const int32_t skillId = skill ? skill->ClassId() : 0;
  if (skillId != skillId_) Btn_Hold->Release();
  button_ = button;
  skillId_ = skillId;
  boostRelation_ = nullptr;
  boostTag_ = "";
  SetActive(texture_icon, static_cast<bool>(skill));
  SetActive(skillLock, skill && IsLocked(*skill));
  Btn_Hold->Bind(skill ? button : ButtonType::None);
  triggers_.End();
  presses_.End();
  UpdateSkillEnable();
  if (!skill) return ShowCooldown(sprite_cooldown, label_cooldown, 0, 0, Seconds::Up);

  SetItemIcon(*skill->BaseClass, texture_icon);
  Btn_Hold->TellsChangesOnly = GameCommon::IsAimedOn(skill->ActiveCondition);
  if (const auto& [relation, tag] = skill->BoostByBuffTag; !relation.empty()) {
    boostRelation_ = IES::IESTableManager::GetClass("RelationGroup", relation);
    boostTag_ = tag;
    if (!boostRelation_) engine::Log::Error(Format("Invalid Data - Skill:{0}, Relation:{1}", skill->ClassName(), relation));
  }
  auto& input = *client().VirtualPlayerInput->GetButtonInput(button);
  triggers_ = input.OnTriggered.Subscribe([this](ButtonType, bool isTriggered) {
    if (isTriggered && IsActive()) Triggered();
  });
  presses_ = input.OnPressed.Subscribe([this](ButtonType, bool wasDown, bool isDown) {
    if (wasDown != isDown && IsActive()) Pressed(isDown);
  });
}

// As the zone sees it: each kind that it takes is worn.
bool UIElement_Skill::IsLocked(const SkillInstance& skill) const {
  const auto isWorn = [](const Str& kind) {
    return std::ranges::any_of(client().Character->EquipSlots(), [&](const auto& slot) {
      const auto item = client().ItemInventory->FindByHandle(slot.second);
      return item && item->GetStringOrDefault("SubCategory") == kind;
    });
  };
  const auto kinds = skill.UsableEquipmentsCondition();
  return !std::all_of(kinds.begin(), kinds.end(), isWorn);
}

void UIElement_Skill::UpdateSkillEnable() {
  using enum GameCommon::SkillUsageMessageType;
  const auto lack = client().SkillManager->IsSkillEnable(button_).first;
  SetActive(sprite_enable, skillId_ && lack != Success && lack != Unavaliable);
  UpdateViewStackBuff();
}

void UIElement_Skill::UpdateViewStackBuff() {
  const auto& player = client().Player;
  const auto slot = client().SkillManager->FindSkillSlotActivateInfo(button_);
  Ptr<ClientLib::BuffInstance> buff;
  if (player && slot)
    for (const auto& each : player->BuffList)
      if (!buff && each->ClassName() == slot->ViewStackBuffName.first) buff = each;
  isStackFull_ = buff && buff->StackCount() >= slot->ViewStackBuffName.second;
  SetActive(StackBuff, static_cast<bool>(buff));
  if (!buff) return;
  SetItemIcon(*buff->BaseClass, texture_stackBuff);
  SetLabelText(label_StackCount, Str(Format("{0}", buff->StackCount())));
}

bool UIElement_Skill::IsBoosted() const {
  if (isStackFull_ || !boostRelation_) return isStackFull_;
  const auto target = client().Targets->Main();
  if (boostRelation_->GetBoolOrDefault("Enemy")) return target && target->HasBuffTag(boostTag_);
  return boostRelation_->GetBoolOrDefault("Self") && client().Player->HasBuffTag(boostTag_);
}

void UIElement_Skill::Update() {
  const auto skill = Skill();
  const auto& player = client().Player;
  if (!skill || !player || TimeLinePlayer::IsPlay()) return;
  const double left = skill->GetRestCooldown(client().Clock->Now());
  ShowCooldown(sprite_cooldown, label_cooldown, left, skill->CooldownTime(), Seconds::Up);
  Play(DeActiveEffect, left > 0);
  Play(BoostbyBuffActiveEffect, IsBoosted());

  const bool isReserved = client().SkillManager->ReservedSkill.get() == skill.get();
  Play(ReservedSkillEffect, isReserved);
  if (isReserved && !wasReserved_) Toast(Text(2127, AppendColor(skill->Name(), LabelColorType::Yellow)));
  wasReserved_ = isReserved;

  const bool isReady = left <= 0 && player->CheckMP(*skill);
  if (isReady != wasReady_) {
    wasReady_ = isReady;
    UpdateSkillEnable();
    if (isReady && ActiveEffect) ActiveEffect->Play();
  }
  if (skill->ActiveType == GameCommon::CasterState::Channeling) ShowChanneling(*skill);
}

// How often it has struck, and how long it still can.
void UIElement_Skill::ShowChanneling(const SkillInstance& skill) {
  const auto& player = *client().Player;
  const bool isOn = player.IsInAttack() && player.CurrentAttackInstance && player.CurrentAttackInstance->ClassId() == skill.ClassId();
  const double strikes = isOn ? skill.ChannelingLoopCount() : 0, seconds = isOn ? skill.ChannelingDurationTime() : 0;
  SetLabelText(Label_UseCount, strikes > 0 ? Str(Format("{0}/{1}", skill.SkillUseCount(), strikes)) : Str(""));
  SetActive(Sprite_Gaugebar, seconds > 0);
  if (seconds > 0 && Sprite_Gaugebar) Sprite_Gaugebar->Fill = Share(player.StateElapsedTime(), seconds);
}

// Somebody presses it: the finger, a key or the automation.
void UIElement_Skill::Triggered() {
  using enum GameCommon::SkillUsageMessageType;
  ClientLib::SkillManager& skills = *client().SkillManager;
  const auto [lack, text] = skills.IsSkillEnable(button_);
  const bool isByItself = client().VirtualPlayerInput->CurrentInputMode() == ClientLib::VirtualInput::InputMode::AIMode;
  if (lack == Success && !isByItself) SystemMsgPopup(text, 3);
  constexpr std::pair<GameCommon::SkillUsageMessageType, int32_t> kTexts[] = {{Unavaliable, TextId(427)},
                                                                              {UnableToAttackByBuff, TextId(1894)},
                                                                              {MP, TextId(527)},
                                                                              {Cooldown, TextId(1890)},
                                                                              {HasBuff, TextId(1891)},
                                                                              {HasStackBuff, TextId(1892)},
                                                                              {TargetHasBuff, TextId(1893)}};
  for (const auto& [listed, id] : kTexts)
    if (listed == lack) SystemMsgPopup(Text(id, text));
  // While the hero fights by himself, who may be too far away for it, it comes next; or no more, if it was to.
  const Ref<SkillInstance> skill = skills.FindSkillByInputButton(button_);
  const auto& current = skills.SkillInven.CurrentSkillInstance;
  if (skill && skill == skills.ReservedSkill) {
    skills.ReservedSkill = nullptr;
  } else if (!isByItself && (lack == Success || lack == MP) && skill && current && skill != current && client().AutoPlay->IsOn()) {
    skills.ReservedSkill = skill;
  }
}

// The player may aim at the ground by drawing the finger away from the button.
void UIElement_Skill::Pressed(bool isDown) {
  const auto skill = client().SkillManager->FindSkillByInputButton(button_);
  const bool isByItself = client().VirtualPlayerInput->CurrentInputMode() == ClientLib::VirtualInput::InputMode::AIMode;
  if (!skill || isByItself || !ClientLib::SkillUsage::IsAimingAtGroundSkill || skill->GetRestCooldown(client().Clock->Now()) > 0) return;
  if (!GameCommon::IsAimedAtGround(skill->ActiveCondition)) return;
  if (!isDown)
    return SkillAreaIndicator::SetGroundSkillUIPressed(button_, SkillAreaIndicator::kReleased, SkillAreaIndicator::UIType::Skill);
  if (client().Player && client().Player->IsInJump()) return;
  SkillAreaIndicator::RangeAreaShow(*skill, button_);
  SkillAreaIndicator::SetGroundSkillUIPressed(button_, Btn_Hold->Finger(), SkillAreaIndicator::UIType::Skill);
}
