#include "frontend/items/UpgradePanel.h"

void UISlot_LevelUpInfo::Show(const ViewModel::UpgradedStat& stat) {
  SetLabelText(UILabel_Discription, stat.Name);
  SetLabelText(UILabel_CurPoint, Grouped(stat.Before));
  SetLabelText(UILabel_NexPoint, Grouped(stat.After));
}

// All of them have the title of one row.
UpgradeScreen::UpgradeScreen() {
  ContentManager = "LevelUp";
  UIContentName = ViewModel::UIContentName::Ignore;
}

void UpgradeScreen::Cast(const Use<engine::EffectContainer>& effect, Func<void()> request) {
  if (IsCasting()) return;
  request_ = request;
  SetActive(UIObj_UnableTouch, true);
  const auto send = [this] {
    const auto request = request_;
    EndCast();
    if (request) request();
  };
  if (!effect) return send();
  effect_ = effect.get();
  end_ = effect->OnEnd.Subscribe([send](engine::EffectContainer&) { send(); });
  effect->Play();
}
void UpgradeScreen::EndCast() {
  request_ = {};
  end_ = {};
  if (effect_) effect_->Stop();
  effect_ = nullptr;
  SetActive(UIObj_UnableTouch, false);
}

void UpgradeScreen::DrawMaterial(const ViewModel::NeededMaterial& material, const Use<UISlot_ItemView>& icon, const Use<Label>& name,
                                 const Use<Label>& count) {
  icon->Bind(material.Icon);
  SetLabelText(name, material.Icon->ItemName());
  SetLabelText(count, HeldOf(material.Held, material.Needed));
}
