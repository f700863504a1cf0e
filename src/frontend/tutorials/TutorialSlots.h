// What points at parts of the screens and tells what to do there. The screens that show tips and guides place them.
#pragma once

#include "data/IES/IESClass.h"
#include "frontend/kit/View.h"

// A bubble beside a part of a screen, for a row of "UITutorialTip".
class UISlot_TutorialTip final : public Slot {
 public:
  int32_t GatheringNumber = 0;
  bool IsLost = false;  // what it is to point at isn't there
  // With `isOfMainUI` the tip comes and goes with the field's windows. `onClick` is called once.
  void SetSlot(const IES::IESClass& row, bool isOfMainUI, Func<void()> onClick);
  void ShowHideSlot(bool isShown) { SetActive(Obj_SlotRoot, isShown); }
  void SetActiveSlotPoint(bool isShown) { SetActive(Obj_Point, isShown || isFocus_); }
  void OnClick_FocusClick();
  ACTIONS(OnClick_FocusClick)

  Use<Label> UILabel_TipText;
  Use<GameObject> Obj_SlotRoot, Obj_Point, Obj_FocusBackSprite;
  Use<engine::Widget> Widget_Base, Widget_Dialog;
  Use<engine::Texture> Texture_Icon;
  FIELDS(UILabel_TipText, Obj_SlotRoot, Obj_Point, Obj_FocusBackSprite, Widget_Base, Widget_Dialog, Texture_Icon)

 private:
  void Update() override;

  Str target_;  // still to be found
  engine::Live<GameObject> pointsAt_;
  bool isFocus_ = false, isOfMainUI_ = false;
  Func<void()> onClick_;
};

// A finger that shows where to touch, or which way to drag.
class UISlot_TouchGuide final : public Slot {
 public:
  // The kind is "Self", "Up", "Down", "Left" or "Right", with "Target" behind it if the place is marked. An event "DragJoyStick" tells the
  // joystick to move by itself first.
  void SetTouchGuide(const Str& slotType, engine::Vector2 place, const Str& eventKey, Func<void()> onTouched);
  void OnClick_Touch() { Touched(); }
  ACTIONS(OnClick_Touch)

  Use<GameObject> Widget_Slot, Sprite_Touch, Sprite_Target, Transform_Up, Transform_Down, Transform_Left, Transform_Right;
  FIELDS(Widget_Slot, Sprite_Touch, Sprite_Target, Transform_Up, Transform_Down, Transform_Left, Transform_Right)

 private:
  void Update() override;
  void OnHidden() override { isDragged_ = false; }
  void Touched();

  Str eventKey_;
  Func<void()> onTouched_;
  bool isDragged_ = false;
};
