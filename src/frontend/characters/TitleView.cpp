// The screen of titles, and beside it the stats by which they are listed.
#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "frontend/characters/TitleSlot.h"
#include "frontend/dots/MenuTrees.h"
#include "frontend/kit/Client.h"
#include "frontend/windows/UIClickFocus.h"
#include "frontend/windows/UIGlobal.h"

using ViewModel::CharacterTitleViewModel;

struct CharacterTitleFilterMessage {
  Ref<CharacterTitleViewModel> Titles;
};
struct UIElement_CharacterTitleFilterView final : Follows<UIElement, CharacterTitleViewModel>, Hears<CharacterTitleFilterMessage> {
  Use<Label> Label_Warning;
  Use<engine::ScrollView> scrollview_Filter;
  Rows<FilterSlotView> grid_Filter;
  FIELDS(Label_Warning, scrollview_Filter, grid_Filter)

  UIElement_CharacterTitleFilterView() { UIContentName = ViewModel::UIContentName::Ignore; }
  void On(const CharacterTitleFilterMessage& message) override { Bind(message.Titles); }

  CHANGES { DRAW(Filters) grid_Filter.Fill(vm->Filters()); }
  void OnShown() override {
    UIClickFocus::Register(*this);
    SetLabelText(Label_Warning, Text(1845));
    scrollview_Filter->ToStart();
    vm->RefreshFilter();
    vm->IsFilterOpen(true);
  }
  void OnHidden() override { vm->IsFilterOpen(false); }

  void OnClick_CloseFilter() { Close(); }
  void OnClick_FilterSubmit() {
    vm->Refresh();
    vm->RefreshFilterHashTag();
    Close();
  }
  ACTIONS(OnClick_CloseFilter, OnClick_FilterSubmit)
};
SCREEN(UIElement_CharacterTitleFilterView, "CharacterTitleFilter");

struct UIElement_CharacterTitleView final : Follows<UIElement, CharacterTitleViewModel> {
  Use<engine::ScrollView> scrollview_CharTitleList;
  Rows<UISlot_CharacterTitle> grid_CharTitleList;
  Use<Label> Label_Count, Label_TitleName, Label_Description, Label_CharacterName, Label_FilterTag;
  Use<engine::Texture> Texture_Group;
  Use<GameObject> Applied, Filter_On, Filter_Off, SelectAble, UnSelectAble, Label_Wear, Label_TakeOff;
  FIELDS(scrollview_CharTitleList, grid_CharTitleList, Label_Count, Label_TitleName, Label_Description, Label_CharacterName,
         Label_FilterTag, Texture_Group, Applied, Filter_On, Filter_Off, SelectAble, UnSelectAble, Label_Wear, Label_TakeOff)

  CHANGES {
    TEXT(FilterHashTag, Label_FilterTag);
    DRAW(IsFilterOpen) ShowOnly(vm->IsFilterOpen(), Filter_Off, Filter_On);
    DRAW(SelectAble) ShowOnly(vm->SelectAble(), UnSelectAble, SelectAble);
    DRAW(SelectTitle) ShowOnly(vm->SelectTitle() > 0, Label_TakeOff, Label_Wear);
    DRAW(List) grid_CharTitleList.Fill(vm->List());
    WHEN(List) scrollview_CharTitleList->ToStart();
    if (change.Draws("Count") || change.Draws("MaxCount")) SetLabelText(Label_Count, Format("{0} / {1}", vm->Count(), vm->MaxCount()));
    DRAW(SelectTitle) {
      const bool isChosen = vm->SelectTitle() > 0;
      SetActive(Applied, isChosen);
      SetLabelText(Label_Description, isChosen ? vm->TitleDescription : Text(1846));
      if (isChosen) {
        SetLabelText(Label_TitleName, vm->TitleName);
        SetIcon(Texture_Group, GetTitleTexturePath(vm->TitleGroup));
      }
    }
    WHEN(Warning) Warn(vm->Warning());
  }

  void OnShown() override {
    if (!client().Player) return;
    vm->Init();
    SetLabelText(Label_CharacterName, client().Player->Name);
    if (NewDots()) NewDots()->CalcNodeActivity(NewDots()->Find("Menu", "CharacterEquipInfo", "CharacterTitle"));
  }
  void OnHidden() override { vm->Uninit(); }
  bool CloseCheck() override {
    if (vm->CurrentTitle() == vm->SelectTitle()) return true;
    Ask(Question{.Message = Format("{0}\n{1}", Text(1847), Text(1848)),
                 .Buttons = {{Text(199), [this] { Close(); }}, {Text(1849), [this] { Submit(); }}},
                 .HasCross = true});
    return false;
  }

  void OnClick_Filter() { Open("CharacterTitleFilter", CharacterTitleFilterMessage{vm}, {.HidesPrevious = false}); }
  void OnClick_Submit() {
    Ask(Text(vm->SelectTitle() > 0 ? 1850 : 1851), Text(1849), [this] { Submit(); });
  }
  void OnClick_Nothing() { Toast(Text(1223)); }
  ACTIONS(OnClick_Filter, OnClick_Submit, OnClick_Nothing)

 private:
  void Submit() {
    const Str name = vm->Submit();
    Toast(name.empty() ? Text(1853) : Str(Format("<{0}> {1}", name, Text(1852))));
    Close();
  }
};
SCREEN(UIElement_CharacterTitleView, "CharacterTitle");
