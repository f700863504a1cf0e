// The icon that all screens share: bound to what it shows, see Icon.h. A click selects it, and tells more of it.
#pragma once

#include "engine/Wait.h"
#include "frontend/items/Icon.h"
#include "frontend/kit/Rows.h"
#include "frontend/widgets/DotComponent.h"

// The picture alone, by the key that icons have: see IconFilling.cpp. False if it can't be read.
bool ShowIcon(engine::Texture& texture, std::string_view iconName);

// An element's name and sign; neither for none.
void ShowAttribute(const Str& attribute, const Use<Label>& name, const Use<Sprite>& sign);

// The sprite that lies behind it.
Str GradeFrame(int32_t grade);

class UISlot_ItemView final : public Follows<Slot, ViewModel::IconViewModel> {
 public:
  Use<Label> Label_Reinforce, Label_StackCount, Label_LevelnStackCount, Label_CoolDown, Label_TopLabel, Label_OverAlllPoint;
  Use<Sprite> Sprite_Bg, Sprite_EmptyBg, Sprite_RightTop, Sprite_RightTopForCraft, Sprite_Selected, Sprite_Warning1, Sprite_Lock1,
      Sprite_CoolDown, Sprite_NoneClickState, Sprite_ProceedingState, Sprite_Attribute, Sprite_NotEnoughMaterial;
  Use<Sprite> Sprite_Card;                            // behind a card's picture, which may have still to be drawn
  Use<Sprite> Sprite_Up, Sprite_Down, Sprite_Normal;  // for screens that compare
  Use<engine::Texture> Texture_ItemIcon, Texture_CardIcon;
  Use<GameObject> Obj_hasItem, Obj_bindLock, OverAll_Plus, OverAll_Minus;
  Use<DotComponent> Dots;
  engine::Uses<GameObject, 4> cardSlots, Sprites_CardOn;
  Use<Button> Btn_Select;
  FIELDS(Label_Reinforce, Label_StackCount, Label_LevelnStackCount, Label_CoolDown, Label_TopLabel, Label_OverAlllPoint, Sprite_Bg,
         Sprite_EmptyBg, Sprite_RightTop, Sprite_RightTopForCraft, Sprite_Selected, Sprite_Warning1, Sprite_Lock1, Sprite_CoolDown,
         Sprite_NoneClickState, Sprite_ProceedingState, Sprite_Attribute, Sprite_NotEnoughMaterial, Sprite_Up, Sprite_Down, Sprite_Normal,
         Sprite_Card, Texture_ItemIcon, Texture_CardIcon, Obj_hasItem, Obj_bindLock, OverAll_Plus, OverAll_Minus, Dots, cardSlots,
         Sprites_CardOn, Btn_Select)

  // How a screen uses the icon.
  struct Manner {
    bool IsClickable = true;        // a click selects it
    bool StaysSelected = false;     // a further click doesn't end that
    bool HasTooltip = true;         // a click tells more of it
    float HoldingTime = 0.5f;       // seconds until a press counts as holding
    Str EmptyColor;                 // "3a4058": an empty one shows its background in it
    Str ToolTipName, ToolTipValue;  // a property and its value, to be told if there is neither row nor name
  } Has;

  void OnClick_Select();
  ACTIONS(OnClick_Select)

 private:
  void Awake() override;
  void Changed(const Change& change) override;
  void DrawPicture();
  Str CountText() const;
  void Tooltip();
  void Hold(bool isDown);
  static Routine<engine::Wait> BeginToHold(engine::Live<UISlot_ItemView> icon);
  static Routine<engine::Wait> ShowCoolDown(engine::Live<UISlot_ItemView> icon);

  Subscription pressed_;
  engine::RoutineHandle holding_, cooling_;
};
