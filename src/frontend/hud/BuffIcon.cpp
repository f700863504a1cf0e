/*
 * Shows buffs as small icons and keeps a grid of them in step with the buffs of one field object.
 * Following an owner adds icons for the buffs he already has; after that, subscriptions add,
 * refresh and retire them, with the buff's handle as the key. Retired icons are switched off and
 * kept for the next buff. Times are reckoned by the zone's clock, and an icon reads them anew each
 * frame for its sweep.
 */
#include "frontend/hud/BuffIcon.h"

#include <algorithm>

#include "base/Text.h"
#include "client/Session/Client.h"
#include "client/Session/WorldClock.h"
#include "client/World/FieldObject.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "frontend/assets/Icons.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Text.h"
#include "frontend/rules/Descriptions.h"
#include "frontend/rules/Times.h"

using ClientLib::BuffInstance;

BuffTime BuffTime::Of(const BuffInstance& buff) { return {buff.CreatedTime(), buff.LifeTime(), buff.IsInfinite()}; }
// Begin 100, Life 30 and a clock at 110.4 leave 19.6, which the cast cuts to 19.
int32_t BuffTime::Left() const { return IsInfinite ? -1 : static_cast<int32_t>(Begin + Life - client().Clock->Now()); }
// An endless buff, or one whose start the clock hasn't reached yet, counts as 0 spent, so its
// sweep stays at 0.
float BuffTime::Spent() const {
  const double passed = client().Clock->Now() - Begin;
  return IsInfinite || passed < 0 ? 0 : Share(passed, Life);
}

Str BuffTime::Text() const {
  const int32_t left = Left();
  if (left < 0) return "";
  return Format("{0} {1}", kit::Text(1764), ParseToShortLeftTime(TimeSpan(0, 0, left)));
}

bool IsShownOnHud(const BuffInstance& buff) { return buff.GetBoolOrDefault("HUDVisibility") && buff.Category() != "VidaruBuff_CoolDown"; }

void ShowBuffOverlay(const IES::IPropertyView& buff, const Use<Sprite>& overlay) {
  const Str name = buff.GetStringOrDefault("IconOverlay");
  // A reused icon may still show the overlay of its last buff, so it is switched off when there is
  // no name.
  SetActive(overlay, !name.empty());
  if (!overlay || name.empty()) return;
  overlay->Name = name;
  const Util::Vec3 color = GetVec3(buff, "ApplyIconOverlayColor", {1, 1, 1});
  overlay->Tint = {static_cast<float>(color.X), static_cast<float>(color.Y), static_cast<float>(color.Z), 1};
}

// The icon of a buff.

namespace {

Str LevelOf(const IES::IPropertyView& buff, int32_t level) {
  return EqualsIgnoreCase(buff.GetStringOrDefault("IsShowBuffLevel"), "true") ? Str(Format("{0}", level)) : Str("");
}

}  // namespace

void UIElement_HudBuffIcon::Init(const BuffInstance& buff) {
  SetItemIcon(*buff.BaseClass, texture_icon);
  buffName = buff.Name();
  desc = GetDescriptionCalcProperty(buff, "Description1", buff.Level());
  UpdateBuffUI(buff);
  // Has to follow UpdateBuffUI, which writes the count whatever the maximum is.
  if (buff.MaxStackCount() <= 0) SetLabelText(stackCountLabel, "");
}
void UIElement_HudBuffIcon::UpdateBuffUI(const BuffInstance& buff) {
  SetLabelText(levelLabel, LevelOf(buff, buff.Level()));
  SetLabelText(stackCountLabel, std::max(buff.StackCount(), 0));
  Time = BuffTime::Of(buff);
  ShowBuffOverlay(buff, sprite_IconOverlay);
}
void UIElement_HudBuffIcon::RefreshDescription(const BuffInstance& buff, int32_t level) {
  Init(buff);
  // Init has just written the label and the text for the buff's own level; both are replaced here,
  // so the order matters.
  SetLabelText(levelLabel, LevelOf(buff, level));
  desc = Format("[{0}] {1}", buff.Name(), GetDescriptionCalcProperty(buff, "Description1", level));
}
// Works from the class, with no instance to ask, so the caller passes the times; buffName and desc
// stay as they were.
void UIElement_HudBuffIcon::SetBuff(const IES::IESClass& buff, int32_t level, double lifeTime, double createdTime) {
  SetItemIcon(buff, texture_icon);
  SetLabelText(stackCountLabel, "");
  SetLabelText(levelLabel, LevelOf(buff, level));
  Time = {createdTime, lifeTime, buff.GetBoolOrDefault("Infinite")};
  ShowBuffOverlay(buff, sprite_IconOverlay);
}

// Awake calls this again with the stored function, so an icon that was given none starts with its
// collider off.
void UIElement_HudBuffIcon::Clicked(Func<void()> clicked) {
  clicked_ = clicked;
  if (!Btn_Icon) return;
  if (const auto collider = Btn_Icon->Object().GetComponent<engine::Collider>()) collider->Enabled(static_cast<bool>(clicked_));
}
void UIElement_HudBuffIcon::OnClick_Icon() {
  if (clicked_) clicked_();
}
void UIElement_HudBuffIcon::Update() {
  if (coolDownSprte) coolDownSprte->Fill = Time.Spent();
}

// All of them

void BuffIcons::Follow(const Ref<ClientLib::FieldObject>& owner) {
  if (owner_ == owner) return;
  for (const auto& [handle, icon] : std::exchange(icons_, {})) {
    if (!icon) continue;
    icon->Object().Active(false);
    idle_.push_back(icon);
  }
  owner_ = owner;
  // Ended here because with a null owner nothing below replaces them, and the old owner's changes
  // would still reach the grid.
  for (Subscription* each : {&added_, &updated_, &removed_}) each->End();
  if (owner_) {
    using Change = ClientLib::Events::FieldObjectBuffEventArgs;
    for (const auto& buff : owner_->BuffList) Add(*buff);
    added_ = owner_->OnAddBuff.Subscribe([this](const Change& change) {
      Add(*change.BuffInstance);
      Arrange();
    });
    updated_ = owner_->OnUpdateBuff.Subscribe([this](const Change& change) {
      if (const auto icon = Find(change.BuffInstance->Handle)) icon->UpdateBuffUI(*change.BuffInstance);
    });
    removed_ = owner_->OnRemoveBuff.Subscribe([this](const Change& change) { Remove(change.BuffInstance->Handle); });
  }
  Arrange();
}

Ptr<UIElement_HudBuffIcon> BuffIcons::Find(int32_t handle) const {
  const auto* icon = icons_.Find(handle);
  return icon ? icon->get() : nullptr;
}

void BuffIcons::Add(const BuffInstance& buff) {
  // A handle that already has an icon is skipped, so a buff reported twice appears once.
  if (!grid_ || Find(buff.Handle) || !IsShownOnHud(buff)) return;
  engine::Live<UIElement_HudBuffIcon> icon;
  if (idle_.empty()) {
    icon = &engine::Make<UIElement_HudBuffIcon>(grid_->Object());
  } else {
    icon = idle_.back();
    idle_.pop_back();
  }
  icons_[buff.Handle] = icon;
  GameObject& object = icon->Object();
  object.Name = Format("{0:0000000}", buff.Handle);
  // A reused icon still has its old place among the children; this makes it the last.
  object.MoveTo(object.Parent()->Children().size() - 1);
  if (Clicked)
    icon->Clicked([this, icon] {
      if (icon) Clicked(*icon);
    });
  icon->Init(buff);
  object.Active(true);
}

void BuffIcons::Remove(int32_t handle) {
  // Fetched before the entry goes, since the icon is still needed for idle_. A buff that had no
  // icon leaves the layout as it is.
  const auto icon = Find(handle);
  icons_.Remove(handle);
  if (!icon) return;
  icon->Object().Active(false);
  idle_.push_back(icon);
  Arrange();
}

void BuffIcons::Arrange() const {
  if (!grid_) return;
  grid_->Reposition();
  if (const auto view = grid_->Object().GetComponentAbove<engine::ScrollView>()) view->ToStart();
}
