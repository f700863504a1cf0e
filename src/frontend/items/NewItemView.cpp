// Items that have just come into the bag, or to the family: a line over the field for each, which leads to the bag.
#include <utility>

#include "client/Account/ItemInventory.h"
#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "engine/Tween.h"
#include "engine/Ui/Effects.h"
#include "frontend/assets/Icons.h"
#include "frontend/assets/UITextureManager.h"
#include "frontend/items/ItemState.h"
#include "frontend/kit/Screen.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/kit/Tables.h"
#include "frontend/session/Events.h"
#include "frontend/windows/OpenUI.h"
#include "frontend/windows/UIGlobal.h"
#include "rules/PureFormula/ItemUtil.h"

namespace {

using ClientLib::ItemInstance;

struct UIElement_NewItemPopup final : SystemPopup {
  static constexpr Place kPlace{.Name = "NewItemPopup", .Depth = 300, .OnBack = Back::Ignore, .IsBelowWindows = true};
  static constexpr float kSeconds = 3, kBeforeOthers = 1;

  Use<GameObject> line;
  Use<engine::Texture> texture_Icon;
  Use<Label> labelName;
  Use<engine::Tween> ta;
  FIELDS(line, texture_Icon, labelName, ta)

  void Begin() {
    if (!IsActive()) Show();
  }
  void OnClick_OpenInven() { OpenUI::Bag(); }
  ACTIONS(OnClick_OpenInven)

 private:
  void OnShown() override { SetActive(line, false); }
  void OnHidden() override { left_ = 0; }

  void Update() override {
    const bool isSeen = UIGlobal::IsOpen("UIWindow_Notice");
    const bool isComing = isSeen && IsComing();
    SetActive(line, isSeen && left_ > 0 && !isComing);
    if (!isSeen || isComing) return;
    if (std::exchange(isNew_, false) && ta) ta->Play(), ta->Reset();
    left_ -= engine::Time::deltaTime();
    const float last = isEquipment_ || itemState().NewItemList.empty() ? 0 : kSeconds - kBeforeOthers;
    if (left_ <= last && !ShowNext()) Close();
  }
  // Until the item's picture is there; it may be missing for good.
  bool IsComing() {
    if (patience_ <= 0) return false;
    const auto pictures = UITextureManager::Ins();
    patience_ = pictures && pictures->IsAwaited(*texture_Icon) ? patience_ - engine::Time::deltaTime() : 0;
    return patience_ > 0;
  }
  // Items that are gone again are passed over.
  bool ShowNext() {
    auto& items = itemState().NewItemList;
    while (!items.empty()) {
      const NewItemInstance next = items.front();
      items.erase(items.begin());
      const auto familyItem = next.IdSpace == "FamilyItem" ? IES::IESTableManager::GetClass(next.IdSpace, next.classId) : nullptr;
      if (familyItem) return Show(*familyItem, next.Count), true;
      const auto item = next.IdSpace == "FamilyItem" ? nullptr : client().ItemInventory->FindByHandle(next.Handle);
      if (item && client().Player) return Show(item, next.Count), true;
    }
    return false;
  }

  using SystemPopup::Show;
  void Show(IES::IESClass& familyItem, int32_t count) {
    Draw(familyItem, "", count);
    isEquipment_ = false;
    SetItemIcon(familyItem, texture_Icon.get());
  }
  void Show(const Ref<ItemInstance>& item, int32_t count) {
    const auto rare = IES::IESTableManager::GetClass("RareDropEffect", item->GetStringOrDefault("RareDropEffect"));
    Draw(*item, rare ? rare->GetStringOrDefault("RewardEffectName") : Str(""), count);
    isEquipment_ = PureFormula::ItemUtil::IsEquipment(*item);
    SetItemIcon(client().Player->JobName(), client().Player->Gender, *item->BaseClass, texture_Icon.get());
  }
  void Draw(const IES::IPropertyView& item, const Str& effect, int32_t count) {
    left_ = kSeconds;
    SetActive(line, false);  // it still has the last one's picture
    SetLabelText(labelName, Format("{0} x{1}", IES::GetName(item), count));
    patience_ = 1, isNew_ = true;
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

  float left_ = 0, patience_ = 0;  // seconds
  bool isNew_ = false;             // it hasn't been seen yet
  bool isEquipment_ = false;       // which is seen for the whole time
  engine::Live<engine::UiParticles> effect_;
};

}  // namespace

void kit::TellOfNewItems() { Popup<UIElement_NewItemPopup>().Begin(); }
