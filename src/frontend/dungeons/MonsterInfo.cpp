// Who a monster is, beside its icon, towards the middle of the window.
#include "frontend/dungeons/InfoIcons.h"
#include "frontend/kit/Screen.h"
#include "frontend/rules/Grades.h"
#include "frontend/rules/Items.h"
#include "frontend/rules/World.h"

namespace {

struct UIElement_MonsterInfoPopup final : SystemPopup {
  static constexpr Place kPlace{.Name = "MonsterInfoPopup", .Depth = 2300};
  Use<Label> Label_MonsterName, Label_MonsterSubInfo, Label_MonsterLevel;
  Use<Sprite> Sprite_RaceIcon, Sprite_AttributeIcon;
  Use<engine::Widget> TargetWidget;
  FIELDS(Label_MonsterName, Label_MonsterSubInfo, Label_MonsterLevel, Sprite_RaceIcon, Sprite_AttributeIcon, TargetWidget)

  void Popup(const MonsterInfoMessage& info) {
    Show();
    SetLabelText(Label_MonsterName, info.Title.empty() ? info.Name : Str(Format("{0}\n{1}", info.Title, info.Name)));
    const Str element = info.Attribute.empty() ? Str("") : Str(Format("{0}{1} / ", GetAttributeName(info.Attribute), Text(2058)));
    SetLabelText(Label_MonsterSubInfo, Format("{0}{1}\n{2}{3}", info.Grade, Text(715), element, GetDictionaryName(info.Race)));
    SetLabelText(Label_MonsterLevel, Format("Lv.{0}", info.Level));
    Sprite_RaceIcon->Name = GetMonsterRaceIcon(info.Race);
    SetActive(Sprite_AttributeIcon, !info.Attribute.empty());
    if (!info.Attribute.empty()) Sprite_AttributeIcon->Name = GetAttributeIcon(info.Attribute);

    const engine::Vector3 at = Object().ToLocal(info.Place);
    const engine::Vector2 size = TargetWidget->Size();
    TargetWidget->Object().LocalPosition = {at.x + (at.x > 0 ? -size.x : size.x) / 2, at.y + (at.y > 0 ? -size.y : size.y) / 2, 0};
  }
  void OnClick_Close() { Close(); }
  ACTIONS(OnClick_Close)
};

}  // namespace

void MonsterInfoPopup(const MonsterInfoMessage& info) { Popup<UIElement_MonsterInfoPopup>().Popup(info); }
