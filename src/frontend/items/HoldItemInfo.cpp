#include "frontend/items/HoldItemInfo.h"

#include "frontend/rules/Grades.h"

void UIElement_HoldItemInfoView::Show(Ptr<IES::IESClass> item, int32_t icon) {
  constexpr float kStep = 80;
  Object().Active(true);
  Object().LocalPosition = place_ + engine::Vector3{kStep * static_cast<float>(icon), 0, 0};
  const auto shown = IconOf(item);
  TargetItemViewModel->Has.IsClickable = TargetItemViewModel->Has.HasTooltip = false;
  TargetItemViewModel->Bind(shown);
  const Str color = GetItemColorString(shown->Grade());
  SetLabelText(UILabel_TargetItemName, color.empty() ? shown->ItemName() : Str(Format("{0}{1}[-]", color, shown->ItemName())));
  SetLabelText(UILabel_ItemType, shown->ItemType());
  SetLabelText(UILabel_Discription, shown->ItemDesc());
}
