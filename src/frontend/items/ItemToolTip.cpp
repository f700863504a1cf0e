#include "frontend/items/ItemToolTip.h"

#include <algorithm>

#include "data/IES/IPropertyViewExtensions.h"
#include "frontend/items/ItemView.h"
#include "frontend/items/PlaceInfoView.h"
#include "frontend/kit/Screen.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/kit/Tables.h"
#include "frontend/rules/Descriptions.h"

namespace {

// By the row's table.
Str ToolTipText(const IES::IESClass& row) {
  const Str& table = row.Idspace();
  if (table == "CraftCategory") return row.GetStringOrDefault("RecipeDescription");
  return GetDescriptionStringProperty(row, table == "FamilyItem" || table == "Furniture" ? "Description" : "Description1");
}

struct UIElement_ItemToolTipView final : SystemPopup {
  static constexpr Place kPlace{.Name = "ItemMiniInfo", .Depth = 2320};
  static constexpr float kMargin = 16;  // around the texts

  Use<Label> Label_ToolTipName, Label_ItemTypeName, Label_Description, Label_AttributeName;
  Use<Sprite> Sprite_AttributeIcon, TargetWidget;
  Use<UIElement_ToolTipPlaceInfoView> ToolTipPlaceInfo;
  Use<GameObject> TargetTransform;
  Use<engine::Table> Table;
  FIELDS(Label_ToolTipName, Label_ItemTypeName, Label_Description, Label_AttributeName, Sprite_AttributeIcon, TargetWidget,
         ToolTipPlaceInfo, TargetTransform, Table)

  void Init(const Str& title, const Str& desc, const Str& type, const Str& attribute, Ptr<IES::IESClass> item, engine::Vector3 place) {
    Show();
    SetLabelText(Label_ToolTipName, title);
    SetLabelText(Label_Description, desc);
    SetLabelText(Label_ItemTypeName, type);
    ShowAttribute(attribute, Label_AttributeName, Sprite_AttributeIcon);
    SetActive(ToolTipPlaceInfo, item && ToolTipPlaceInfo->InitPlaceInfoByIes(*item));
    SetTargetViewPosition(place);
  }
  void OnClick_Close() { Close(); }
  ACTIONS(OnClick_Close)

 private:
  // With a corner at the place, towards the window's middle, as far as there is room.
  void SetTargetViewPosition(engine::Vector3 place) {
    Table->Reposition();
    const engine::Box texts = engine::BoundsOfAll(Table->Object(), TargetTransform.get());
    const engine::Vector2 size{texts.Width() + 2 * kMargin, texts.Height() + 2 * kMargin};
    const engine::Box window = engine::Root::Main()->Bounds();
    const engine::Vector3 at = engine::Root::Window().ToLocal(place);
    const float left = std::clamp(at.x > 0 ? at.x - size.x : at.x, window.left, std::max(window.left, window.right - size.x)),
                top = std::clamp(at.y > 0 ? at.y : at.y + size.y, std::min(window.top, window.bottom + size.y), window.top);
    TargetWidget->Size(size);
    TargetWidget->Object().LocalPosition = {texts.Center().x, texts.Center().y, 0};
    TargetTransform->Position(engine::Root::Window().ToWorld({left + kMargin - texts.left, top - kMargin - texts.top, 0}));
  }
};

}  // namespace

namespace kit {

void ItemInfoPopup(Ptr<IES::IESClass> item, engine::Vector3 place) {
  if (!item) return;
  const Str kind = TextIn("Dictionary", item->GetStringOrDefault("SubCategory"), "Description");
  Popup<UIElement_ItemToolTipView>().Init(IES::GetName(*item), ToolTipText(*item),
                                          kind.empty() ? kind : Format("{0} : {1}", Text(1717), kind),
                                          item->GetStringOrDefault("WeaponAttribute"), item, place);
}
void ItemInfoPopup(const Str& title, const Str& desc, engine::Vector3 place, const Str& type, const Str& attribute) {
  Popup<UIElement_ItemToolTipView>().Init(title, desc, type, attribute, nullptr, place);
}
void CloseItemInfoPopup() { Popup<UIElement_ItemToolTipView>().Close(); }

}  // namespace kit
