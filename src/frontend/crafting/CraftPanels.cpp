#include "frontend/crafting/CraftPanels.h"

#include <charconv>

#include "data/IES/IPropertyViewExtensions.h"
#include "frontend/kit/Filter.h"
#include "frontend/kit/LabelColor.h"
#include "frontend/kit/Tables.h"
#include "frontend/windows/UIClickFocus.h"

using ViewModel::CraftFilter;

void UISlot_CraftMaterialObtainInfo::Changed(const Change& change) {
  if (change.Draws("IsProcess")) SetActive(Sprite_Toggle, vm->IsProcess());
  if (change.Tells("IsProcess")) return;
  const bool hasZone = !vm->ZoneName.empty();
  SetLabelText(Label_Level, vm->Level > 0 ? Str(Format("Lv.{0}", vm->Level)) : Str(""));
  SetLabelText(Label_TargetName, hasZone ? vm->MonsterName : Str(""));
  SetLabelText(Label_ZoneName, vm->ZoneName);
  SetLabelText(Label_ContentName, hasZone ? Str("") : vm->MonsterName);
  SetActive(Sprite_Warning, vm->IsWarning);
  auto icon = vm->IconViewModel;
  if (!icon) {
    icon = Ref<ViewModel::IconViewModel>::New();
    icon->IconName(Format("MonsterIcon@ui/icon/mon/{0}", vm->ObtainIconTextureName));
  }
  SetActive(slot->Btn_Select, false);
  slot->Bind(icon);
}

void UIElement_CraftRoutInfoPopup::Changed(const Change& change) {
  DRAW(InfoList) {
    SetLabelText(UILabel_TargetItemName, vm->TargetName);
    SetLabelText(UILabel_Count, HeldOf(vm->CurCount, vm->RequestedCount));
    targetItem->Bind(vm->ItemView);
    Table.Fill(vm->InfoList());
    ScrollView->ToStart();
    for (const auto* place : Table->Object().GetComponentsBelow<UISlot_CraftMaterialObtainInfo>())
      if (place->vm && place->vm->IsProcess()) ScrollView->Show(place->Object());
  }
}

namespace {

struct UIElement_CraftFilterView final : Follows<UIElement, ViewModel::CraftViewModel>, Hears<CraftFilterOpenMessage> {
  Rows<FilterSlotView> ItemGradeGrid, SubCategoryToggle, EquipAble;
  Use<GameObject> ItemSubCategoryFilterGroup;
  FIELDS(ItemGradeGrid, SubCategoryToggle, EquipAble, ItemSubCategoryFilterGroup)

  UIElement_CraftFilterView() { UIContentName = ViewModel::UIContentName::Ignore; }

  void On(const CraftFilterOpenMessage& message) override { Bind(message.Craft); }
  CHANGES { DRAW(CraftList) UpdateFilter(); }
  void OnClick_CloseSelf() { Close(); }
  ACTIONS(OnClick_CloseSelf)

 private:
  using Filters = Seq<Ref<ViewModel::Filter>>;

  void OnShown() override {
    UIClickFocus::Register(*this);
    vm->IsFiltering(true);
  }
  void OnHidden() override {
    if (vm->CraftFilter) vm->CraftFilter->SaveFilter();
    vm->IsFiltering(false);
  }

  void UpdateFilter() {
    if (!vm->CraftFilter) return;  // nobody crafts
    const CraftFilter& filter = *vm->CraftFilter;
    Filters grades{empty}, kinds{empty}, able{empty};
    for (const Str& grade : filter.Filter.at(CraftFilter::ItemGrade)) {
      int32_t id = 0;
      std::from_chars(grade.view().data(), grade.view().data() + grade.size(), id);
      if (const auto row = FindRow("Grade", id))
        Add(grades, CraftFilter::ItemGrade, grade, IES::GetName(*row), filter.ItemGradeFiltering(id));
    }
    Add(able, CraftFilter::AbleCraft, CraftFilter::AbleCraft, Text(2041), filter.AbleCraftFiltering());
    const Str& category = vm->CurrentCategory();
    const auto* offered = category == "Consume" || category == "Manufactured" ? nullptr : filter.Filter.Find(category);
    if (offered)
      for (const Str& kind : *offered)
        if (const auto row = FindRow("ItemSubExtend", kind))
          Add(kinds, category, kind, row->GetStringOrDefault("Description"), filter.ItemSubCategoryFiltering(category, kind));
    ItemGradeGrid.Fill(grades);
    SubCategoryToggle.Fill(kinds);
    EquipAble.Fill(able);
    SetActive(ItemSubCategoryFilterGroup, !!offered);
  }
  void Add(Filters& to, const Str& key, const Str& value, const Str& label, bool isOn) {
    ViewModel::Filter& filter = *to.Add(Ref<ViewModel::Filter>::New());
    filter.Key = key;
    filter.Value = value;
    filter.LabelName = label;
    filter.State(isOn);
    filter.ClickAction = [this](ViewModel::Filter& clicked) {
      clicked.State() ? vm->CraftFilter->RemoveFilterValue(clicked.Key, clicked.Value)
                      : vm->CraftFilter->AddFilterValue(clicked.Key, clicked.Value);
      vm->UpdateCraftList();
    };
  }
};
SCREEN(UIElement_CraftFilterView, "CraftFilter");

}  // namespace
