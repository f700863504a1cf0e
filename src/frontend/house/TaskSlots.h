// Rows of the house's tasks, and of the fellows who go.
#pragma once

#include "frontend/house/Tasks.h"
#include "frontend/items/ItemView.h"

class UISlot_BarrackTaskSlotView final : public Follows<Slot, ViewModel::HouseTask> {
 public:
  Use<UISlot_ItemView> MainItemSlot;
  Use<Label> Label_Name, Label_Time, Label_Unlock;
  Rows<UISlot_ItemView> Grid_Materials;
  Use<GameObject> Lock{"Lock"}, Progress{"Progress"}, Complete{"Complete"}, Select{"Select"};
  FIELDS(MainItemSlot, Label_Name, Label_Time, Label_Unlock, Grid_Materials, Lock, Progress, Complete, Select)

  void OnClick_Action() {
    const auto clicked = vm;
    if (const auto action = clicked->ClickAction) action(*clicked);
  }
  void OnClick_Cancel();
  void OnClick_ImmediateComplete();
  void OnClick_Complete();
  ACTIONS(OnClick_Action, OnClick_Cancel, OnClick_ImmediateComplete, OnClick_Complete)

 private:
  void Changed(const Change& change) override;
  void Update() override;
  void Finish(bool isPaid);
  // The lists of the place are made anew.
  void TellOfChange();

  ViewModel::HouseTask::EState shown_{};
};

struct UISlot_BarrackTaskChar final : Slot {
  using Fellow = Ref<ClientLib::Family::FellowItem>;
  Use<engine::Texture> Texture_Icon;
  Use<Sprite> Sprite_Grade;
  Use<Label> Label_Level, Label_Name;
  Use<GameObject> Selected, Obj_Empty;
  FIELDS(Texture_Icon, Sprite_Grade, Label_Level, Label_Name, Selected, Obj_Empty)

  void Bind(const Fellow& fellow);  // null: a free place
  Func<bool()> Choose;              // whether he is among the chosen ones then
  void OnClick_SelectCharacter() {
    if (Choose) SetActive(Selected, Choose());
  }
  ACTIONS(OnClick_SelectCharacter)
};
