// Items that have just come into the bag, or to the family: a line over the field, which leads to the bag.
#include <algorithm>

#include "client/Account/ItemInventory.h"
#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "engine/Tween.h"
#include "engine/Ui/Effects.h"
#include "frontend/assets/Icons.h"
#include "frontend/items/Recommended.h"
#include "frontend/kit/Screen.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/session/SessionState.h"
#include "frontend/windows/OpenUI.h"

namespace {

using ClientLib::ItemInstance;

struct UIElement_NewItemPopup final : SystemPopup {
  static constexpr Place kPlace{.Name = "NewItemPopup", .Depth = 300, .OnBack = Back::Ignore, .IsBelowWindows = true};
  static constexpr float kSeconds = 3;

  Use<engine::Texture> texture_Icon;
  Use<Label> labelName;
  Use<engine::Tween> ta;
  FIELDS(texture_Icon, labelName, ta)

  void Init(const IES::IPropertyView& item, const Str& effect, int32_t count) {
    Show();
    left_ = kSeconds;
    SetLabelText(labelName, Format("{0} x{1}", IES::GetName(item), count));
    if (ta) ta->Reset(), ta->Play();
    // That of the item before may still be there.
    if (effect_) effect_->Object().Destroy();
    if (effect.empty()) return;
    GameObject& object = GameObject::Create(effect, &texture_Icon->Object());
    object.Layer = texture_Icon->Object().Layer;
    effect_ = &object.AddComponent<engine::UiParticles>();
    effect_->Scale = 30;
    effect_->Name(effect);
    effect_->Play();
  }

  void OnClick_OpenInven() { OpenUI::Bag(); }
  ACTIONS(OnClick_OpenInven)

 private:
  void Update() override {
    left_ -= engine::Time::deltaTime();
    if (left_ <= 0) Close();
  }

  float left_ = 0;
  engine::Live<engine::UiParticles> effect_;
};

void Remind(Alarm alarm) {
  auto& alarms = session().mainNoticeAlarm;
  if (std::ranges::find(alarms, alarm) == alarms.end()) alarms.push_back(alarm);
}

}  // namespace

namespace kit {

void NewItemPopup(const Ref<ItemInstance>& item, int32_t count) {
  if (!item || !client().Player) return;
  const auto rare = IES::IESTableManager::GetClass("RareDropEffect", item->GetStringOrDefault("RareDropEffect"));
  auto& popup = Popup<UIElement_NewItemPopup>();
  popup.Init(*item, rare ? rare->GetStringOrDefault("RewardEffectName") : Str(""), count);
  SetItemIcon(client().Player->JobName(), client().Player->Gender, *item->BaseClass, popup.texture_Icon.get());
  if (RecommendedItems().Contains(item)) Remind(Alarm::CharacterEquipInfo);
  if (item->Category() == "BossCard") Remind(Alarm::Card);
  if (IsTrunk(*item)) Remind(Alarm::Box);
}
void NewItemPopup(Ptr<IES::IESClass> familyItem, int32_t count) {
  if (!familyItem || !client().Player) return;
  auto& popup = Popup<UIElement_NewItemPopup>();
  popup.Init(*familyItem, "", count);
  SetItemIcon(*familyItem, popup.texture_Icon.get());
}

}  // namespace kit
