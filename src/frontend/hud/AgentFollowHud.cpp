/*
 * Ties a plate to one object at a time and keeps it in place on the screen. Each Bind cleans up
 * first; those for agents are completed once client().Player is there, either at once or in a
 * later Step. After that, property changes come in through watch_ and alter gauges, colours and
 * effects, while Step, called each frame, moves the anchors and the casting bars. A plate can be
 * bound again to someone else, so whatever a binding sets, Cleanup must take back.
 */
#include "frontend/hud/AgentFollowHud.h"

#include <algorithm>
#include <cmath>

#include "client/Account/FamilyInfo.h"
#include "client/Account/FellowInventory.h"
#include "client/Control/SkillInstance.h"
#include "client/Session/Client.h"
#include "client/Session/WorldClock.h"
#include "client/World/FieldObject.h"
#include "client/World/Follower.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "engine/Drawing/Camera.h"
#include "engine/Tween.h"
#include "frontend/hud/SkillCutIn.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Text.h"
#include "frontend/shell/ZelkorUtil.h"
#include "frontend/widgets/FloatingText.h"

using ClientLib::FieldObject, engine::Vector3;
using GameCommon::CasterState;

namespace {

// Where plates go that are out of sight: they come back without being switched on.
constexpr Vector3 kHidden{0, 100000, 0};
const Sym kHeight{"Height"};
constexpr const char* kFellowLevelUp = "effects/fellow/etc|eff_Fellow_levelup01";

void Put(GameObject& anchor, const engine::Camera& camera, Vector3 place) {
  // Rounded to whole units, so that 103.6 becomes 104 and text does not sit between pixels.
  const engine::Vector2 at = camera.ToUi(place);
  anchor.LocalPosition = {std::round(at.x), std::round(at.y), 0};
}

}  // namespace

// Whose it is

void UIElement_AgentFollowHud::Bind(Agent& agent) {
  Cleanup();
  agent_ = &agent;
  object_ = agent.Info;
  Object().Name = Format("Plate {0}", object_->Name);
  // Without a player the plate stays unbound, and Step tries again each frame.
  if (client().Player) FinishBinding();
}

// Leaves object_ null, so such a plate gets its name and colour but neither gauges, buffs nor a
// watch on properties.
void UIElement_AgentFollowHud::Bind(FollowerAgent& agent) {
  Cleanup();
  clientAgent_ = &agent;
  Object().Name = Format("Plate {0}", agent.Info->Name());
  if (client().Player) FinishBinding();
}

void UIElement_AgentFollowHud::Bind(GameObject& figure, Ptr<Actor> actor, const Str& name, const Str& secondLine) {
  Cleanup();
  figure_ = &figure;
  actor_ = actor;
  // Needs nothing from the player, so it is bound at once. Cleanup has set movieHeight_ to 0, so
  // the height of a cutscene's figure has to be given after this call.
  isBound_ = true;
  SetLabelText(nameText, name);
  SetLabelText(GuildNameText, secondLine);
}

// The rest of the binding needs client().Player, so it waits until he is there.
void UIElement_AgentFollowHud::FinishBinding() {
  isBound_ = true;
  WriteName();
  UpdateNameColor();
  // What follows reads the zone object. Plates of the client's own followers are complete here.
  if (!object_) return;
  Timers->Init(*object_);
  SetActive(Stamina, IsEquippedFellow());
  if (IsEquippedFellow()) EffectSystem::Reserve(kFellowLevelUp);
  OnChangedStamina(true);
  // Buffs over the head are for others than the player himself and for no monsters. This condition
  // and the one below exclude each other, which is why one subscription member serves both.
  if (!object_->IsMyPlayer() && agent_->Object().Tag != "Monster") {
    buffs_.Follow(object_);
    buffsChanged_ = object_->OnAddBuff.Subscribe([this](const auto& change) { AddBuff(*change.BuffInstance); });
  }
  if (object_->IsMyPlayer())
    buffsChanged_ = object_->OnUpdateBuff.Subscribe([this](const auto& change) { ShowSkillStack(*hud, *change.BuffInstance); });
  watch_ = IES::IESWatch(*object_, [this](Sym property, const IESProperty& from, const IESProperty& to) { Changed(property, from, to); });
}

void UIElement_AgentFollowHud::Cleanup() {
  // Watch and subscriptions end before the pointers are cleared, because their handlers use
  // object_ and agent_ without checking them.
  watch_.Dispose();
  buffsChanged_.End();
  buffs_.Follow(nullptr);
  agent_ = nullptr, clientAgent_ = nullptr, figure_ = nullptr, actor_ = nullptr, object_ = nullptr;
  isBound_ = isWanted_ = wasSeen_ = false;
  movieHeight_ = 0;
  type_ = AgentType::ETC;
  titleName_ = effect_ = "";
  for (const auto* part : {&Hp, &Stamina}) SetActive(*part, false);
  SetActive(lifeaGaugeDeadAni, false);
  SetActive(questMark, false);
  SetActive(texture_GuildEmblem, false);
  for (const auto* label : {&nameText, &GuildNameText}) SetLabelText(*label, "");
  ShowCast(false, false);
  Timers->Clear();
  // Words, greetings and wishes were this one's, too.
  for (const auto& balloon : root->Children()) balloon->Active(false);
}

// Looks the property up in a table; those not listed there are ignored. An empty old value means
// that the property is being set for the first time, so gauges take it as new and no level or
// experience is celebrated.
void UIElement_AgentFollowHud::Changed(Sym property, const IESProperty& from, const IESProperty& to) {
  using Self = UIElement_AgentFollowHud;
  using React = void (*)(Self&, const IESProperty& from, const IESProperty& to);
  // Built once and shared by all plates. That is why the reactions capture nothing and are handed
  // the plate as an argument.
  static const OrderedMap<Sym, React> kReactions{
      {Sym("Faction"), [](Self& self, const auto&, const auto&) { self.UpdateNameColor(); }},
      {Sym("GuildName"), [](Self& self, const auto&, const auto&) { self.UpdateGuildEmblem(); }},
      {Sym("GuildEmblemId"), [](Self& self, const auto&, const auto&) { self.UpdateGuildEmblem(); }},
      {Sym("HP"), [](Self& self, const auto& from, const auto&) { self.UpdateHPGauge(IESProperty::IsEmpty(from)); }},
      {Sym("MaxHP"), [](Self& self, const auto& from, const auto&) { self.UpdateHPGauge(IESProperty::IsEmpty(from)); }},
      {Sym("Stamina"), [](Self& self, const auto& from, const auto&) { self.OnChangedStamina(IESProperty::IsEmpty(from)); }},
      {Sym("HeadEffectActive"), [](Self& self, const auto&, const auto& to) { self.effect_ = to.GetString(); }},
      {Sym("CreatedTime"), [](Self& self, const auto&, const auto& to) { self.Timers->IsUpdate |= to.Get() > 0; }},
      {Sym("Level"),
       [](Self& self, const auto& from, const auto&) {
         if (!IESProperty::IsEmpty(from) && from.Get() > 0 && self.IsEquippedFellow())
           EffectSystem::Create(kFellowLevelUp, {.Position = self.agent_->Position()});
       }},
      {Sym("Exp"), [](Self& self, const auto& from, const auto& to) {
         // Both values are cut to whole numbers before they are subtracted: from 10.6 to 12.2
         // shows 2. A loss shows nothing.
         if (!IESProperty::IsEmpty(from) && from.Get() < to.Get() && self.object_->IsMyPlayer())
           ShowFloatingText(*self.hud, Format("Exp {0}", static_cast<int64_t>(to.Get()) - static_cast<int64_t>(from.Get())), 20, 2,
                            {1, 1, 1, 1});
       }}};
  if (const React* react = kReactions.Find(property)) (*react)(*this, from, to);
}

bool UIElement_AgentFollowHud::IsEquippedFellow() const {
  // agent_ is tested first because object_ is null for followers and cutscene figures.
  return agent_ && object_->IdSpace() == "Npc" && object_->GetStringOrDefault("NpcType") == "Fellow" &&
         client().FamilyData->Fellows->EquipFellowHandle() == object_->Handle;
}

// Where it is

void UIElement_AgentFollowHud::HudActive(bool isActive) {
  // Switching on places nothing by itself; the next Step does that.
  isActive_ = isActive;
  if (!isActive) Hide();
}

void UIElement_AgentFollowHud::Hide() {
  // root is left alone here, so that balloons can still be seen while the rest is switched off.
  hud->LocalPosition = HeightDummy->LocalPosition = kHidden;
  ShowCast(false, false);
  SetActive(questMark, false);
}

void UIElement_AgentFollowHud::Place(const engine::Camera& camera, Vector3 feet, double height, Ptr<const Actor> actor) {
  const auto up = static_cast<float>(height);
  // With a height of 2, balloons hang at 2 and the anchor over the head at 2.7.
  Vector3 top = feet + Vector3{0, up, 0}, head = feet + Vector3{0, up * 1.35f, 0};
  if (actor && actor->Is2D()) top = actor->Get2DPosition(top), head = actor->Get2DPosition(head);
  // Placed before the test of isActive_, since balloons stay visible on a plate that is switched
  // off.
  Put(*root, camera, top);
  if (!isActive_) return void(hud->LocalPosition = HeightDummy->LocalPosition = kHidden);
  Put(*hud, camera, feet);
  Put(*HeightDummy, camera, head);
}

// An object that hides is still seen by its partners.
bool UIElement_AgentFollowHud::IsHidden() const {
  // Reads the player without a check, so Step makes sure beforehand that there is one.
  return object_->HidingType != GameCommon::BuffHidingType::None && object_->PartnerId != client().Player->PartnerId;
}

// Serves all three kinds of binding, but returns true just for zone objects: the plates of figures
// and followers have no agent_ and leave with false halfway through.
bool UIElement_AgentFollowHud::Step(const engine::Camera& camera) {
  if (!isBound_ && (agent_ || clientAgent_) && client().Player) FinishBinding();
  if (figure_) Place(camera, figure_->Position(), movieHeight_, actor_.get());
  if (clientAgent_ && isBound_) {
    if (!clientAgent_->Object().Active()) {
      root->LocalPosition = kHidden;
      return Hide(), false;
    }
    const ClientLib::Follower& object = *clientAgent_->Info;
    Place(camera, clientAgent_->Position(), object.GetOrDefault(kHeight), clientAgent_->actor.get());
    const CasterState state = object.CharActionFSM ? object.CharActionFSM->CasterState() : CasterState::None;
    ShowCast(object.IsAlive() && (state == CasterState::Casting || state == CasterState::Charge), state == CasterState::Charge);
  }
  if (!agent_ || !isBound_ || !client().Player) return false;
  const bool isThere = agent_->isVisible && agent_->Object().Active();
  if (!isThere || IsHidden()) {
    if (agent_->isVisible) root->LocalPosition = kHidden;
    // Forgotten as soon as it is out of sight, so that its next appearance is reported again as
    // new.
    wasSeen_ = false;
    Hide();
    return false;
  }
  Place(camera, agent_->Position(), object_->GetOrDefault(kHeight), agent_->actor.get());
  const auto& skill = object_->CurrentAttackInstance;
  const CasterState state = object_->CasterState();
  const bool isCasting = state == CasterState::Casting || state == CasterState::Charge || state == CasterState::Cast;
  // Whether a bar is shown depends on the object's state; which of the two it is depends on the
  // skill's.
  ShowCast(skill && isCasting && object_->IsAlive(), skill && skill->UICasterState == CasterState::Charge);
  if (skill && isCasting) ShowProgress(*skill);
  if (!effect_.empty()) StepEffect();
  return !std::exchange(wasSeen_, true);
}

// Asked for until it has loaded.
void UIElement_AgentFollowHud::StepEffect() {
  constexpr Vector3 kOverHead{0, .5f, 0};
  const auto head = agent_->actor ? agent_->actor->FocusTransform() : nullptr;
  // Without a head to hang it on, effect_ is kept and the next frame tries again.
  if (!head) return;
  const Vector3 place = agent_->Object().ToLocal(head->Position()) + kOverHead;
  // The effect is attached to the object, so its place is given in that object's own space. The
  // name is cleared once the effect exists or turns out not to be found; otherwise it is asked for
  // again next frame.
  if (EffectSystem::Create(effect_, {.Position = place, .Target = &agent_->Object(), .IsAttached = true}) ||
      EffectSystem::StateOf(effect_) == LoadState::NotFound)
    effect_ = "";
}

// Gauges

void UIElement_AgentFollowHud::UpdateHPGauge(bool isNew) {
  if (object_->IdSpace() == "StaticNpc" || !object_->ContainsKey(ClientLib::PropNames::MaxHP)) return;
  // A maximum of 0 is replaced by 1 to avoid dividing by zero.
  const float life = object_->HP(), whole = object_->MaxHP(), share = life / (whole != 0 ? whole : 1);
  for (const auto* bar : {&hpGauge, &hpGaugeDelay})
    if (*bar) (*bar)->SetValue(share, isNew);
  // Seen just while the object is alive and hurt: 50 of 200 gives .25 and shows the gauge, 200 of
  // 200 hides it.
  SetActive(Hp, life > 0 && share < 1);
  // One that was already dead when the plate met it does not play its death again.
  if (life > 0 || isNew) return SetActive(lifeaGaugeDeadAni, false);
  SetActive(lifeaGaugeDeadAni, true);
  lifeaGaugeDeadAni->Play();
  lifeaGaugeDeadAni->Reset();
}

void UIElement_AgentFollowHud::OnChangedStamina(bool isNew) {
  if (!IsEquippedFellow()) return;
  const auto fellow = client().FamilyData->Fellows->EquipFellow();
  // The maximum counts as at least 1, and both are cast first, since whole numbers would divide to
  // 0 or 1.
  StaminaGauge->SetValue(static_cast<float>(fellow->Stamina()) / static_cast<float>(std::max(fellow->MaxStamina(), 1)), isNew);
}

void UIElement_AgentFollowHud::ShowCast(bool isCasting, bool isCharge) {
  const bool wasCasting = castingGauge->Object().Active() || gatheringGauge->Object().Active();
  // Called each frame, so an unchanged state must leave here: otherwise the start time would be
  // set anew each time and the bar would never fill. The kind of bar is therefore chosen once,
  // when casting begins.
  if (isCasting == wasCasting) return;
  SetActive(castingGauge, isCasting && isCharge);
  SetActive(gatheringGauge, isCasting && !isCharge);
  SetLabelText(labelCasting, isCasting && isCharge ? "1" : "");
  castingGauge->Fill = gatheringGauge->Fill = 0;
  castBegan_ = client().Clock->Now();
  chargeLevel_ = 0;
}

// A charge fills the bar once for each level.
void UIElement_AgentFollowHud::ShowProgress(const ClientLib::SkillInstance& skill) {
  const double elapsed = client().Clock->Now() - castBegan_;
  if (skill.UICasterState == CasterState::Casting) {
    const double whole = skill.GetOrDefault("CastingDuration", skill.GetOrDefault("BaseCastingDuration"));
    gatheringGauge->Fill = Share(elapsed, whole);
  }
  if (skill.UICasterState != CasterState::Charge || !skill.ChargeData || skill.ChargeData->StartTimesByLevelOfCharge.empty()) return;
  const auto& starts = skill.ChargeData->StartTimesByLevelOfCharge;
  const double ratio = skill.GetOrDefault("ChargeIntervalRatio", 1);
  // With starts at 1 and 2.5 and a ratio of 1, the label goes from 1 to 2 at second 1, and to Max
  // at 2.5. The level stops at the last entry, so the index stays within the list.
  if (elapsed >= ratio * starts[chargeLevel_]) {
    const bool isLast = chargeLevel_ + 1 == starts.size();
    if (!isLast) ++chargeLevel_;
    // The label still has its old text the first time, so the animation plays once and not in each
    // frame after it.
    if (isLast && labelCasting->Text != "Max") {
      tweenScale_casting->Play();
      tweenScale_casting->Reset();
    }
    SetLabelText(labelCasting, isLast ? Str("Max") : Str(Format("{0}", chargeLevel_ + 1)));
  }
  // Each level fills the bar from its own beginning: in the same example, second 1.75 lies halfway
  // between 1 and 2.5 and gives .5.
  const double from = chargeLevel_ > 0 ? ratio * starts[chargeLevel_ - 1] : 0;
  castingGauge->Fill = Share(elapsed - from, ratio * starts[chargeLevel_] - from);
}

void UIElement_AgentFollowHud::AddBuff(const ClientLib::BuffInstance& buff) {
  const Str text = buff.GetStringOrDefault("ApplyText");
  // Buffs without a text, or not meant for the HUD, come and go without words.
  if (!text.empty() && IsShownOnHud(buff))
    ShowFloatingText(*hud, text, 20, 2, ZelkorUtil::ToColor(IES::GetVec3(buff, "ApplyTextColor", {})));
}
