// The guild's members, and the popup in which its master hands it over.
#include "client/Account/FamilyInfo.h"
#include "client/Session/Client.h"
#include "client/Web/GuildRequests.h"
#include "data/IES/IESTableManager.h"
#include "frontend/assets/Icons.h"
#include "frontend/guild/GuildScreen.h"
#include "frontend/guild/Members.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/rules/Names.h"
#include "frontend/rules/Times.h"

using ClientLib::Events::GuildChangeEventArgs, ViewModel::ESort, ViewModel::GuildMemberInfo;

namespace {

// The part of a member's row that both lists have in common.
template <class Model>
struct MemberSlot : Follows<Slot, Model> {
  Use<engine::Texture> Texture_JobIcon;
  Use<Label> Label_FamilyName, Label_CharacterName, Label_Grade, Label_Connection, Label_Donation, Label_Greeting;
  FIELDS(Texture_JobIcon, Label_FamilyName, Label_CharacterName, Label_Grade, Label_Connection, Label_Donation, Label_Greeting)

  void OnClick_Info() { FamilyPopup(this->vm->Info.FamilyName); }

 protected:
  void Draw(int32_t online) {
    const GuildMemberInfo& info = this->vm->Info;
    SetLabelText(Label_FamilyName, info.FamilyName);
    SetLabelText(Label_Connection, info.IsConnected ? Text(online) : ParseToLastLoginTime(info.LastSessionTimeMin));
    SetLabelText(Label_Donation, Grouped(info.AccumulateMoney));
    SetLabelText(Label_Grade, ParseToGuildGradeOrDefault(info.MemberGrade));
    SetLabelText(Label_Greeting, info.Greetings.empty() ? Text(1450) : info.Greetings);
    const bool hasHero = info.RepresentChar && IES::IESTableManager::GetClass("Job", info.RepresentChar->JobId);
    SetActive(Texture_JobIcon, hasHero);
    SetLabelText(Label_CharacterName, hasHero ? info.RepresentChar->Name : Str(""));
    if (hasHero) SetJobIcon(Texture_JobIcon, info.RepresentChar->JobId);
  }
};

}  // namespace

struct UISlot_GuildMember final : MemberSlot<ViewModel::GuildMemberViewModel> {
  Use<GameObject> Btn_Greetings, Btn_Kick, Btn_Impeachment;
  Use<Button> Btn_ShowDropBox;
  Use<Label> Label_DropBox;
  FIELDS_OF(MemberSlot, Btn_Greetings, Btn_Kick, Btn_Impeachment, Btn_ShowDropBox, Label_DropBox)

  CHANGES {
    Draw(1057);
    SetActive(Label_Grade, !vm->CanKick);
    SetActive(Btn_ShowDropBox, vm->CanKick);
    SetLabelText(Label_DropBox, ParseToGuildGradeOrDefault(vm->Info.MemberGrade));
    SetActive(Btn_Greetings, vm->IsOwn);
    SetActive(Btn_Kick, vm->CanKick);
    SetActive(Btn_Impeachment, vm->CanImpeach);
  }
  void OnClick_Greetings() { Open("GuildGreetings", kAbove); }
  void OnClick_Kick() { Ask(Text(356, vm->Info.FamilyName), Text(357), vm->Kick); }
  void OnClick_Impeachment() { Ask(Format("{0}{1}", vm->Info.FamilyName, Text(1462)), Text(1463), vm->Impeachment); }
  void OnClick_ShowDropBox() {
    std::vector<DropLine> lines;
    for (const GuildGrade grade : vm->Grades) lines.push_back({EnumName(grade), ParseToGuildGradeOrDefault(grade)});
    DropBoxPopup(lines, Btn_ShowDropBox->Object().Position(), {150, 150}, [member = vm](const Str& key) {
      for (const GuildGrade grade : member->Grades)
        if (key == EnumName(grade)) return member->ChangeGrade(grade);
    });
  }
  ACTIONS(OnClick_Info, OnClick_Greetings, OnClick_Kick, OnClick_Impeachment, OnClick_ShowDropBox)
};

struct UIElement_GuildMembers final : GuildScreen<ViewModel::GuildMemberListViewModel> {
  static constexpr struct {
    ESort Sort;
    int32_t Text;
  } kSorts[] = {{ESort::Grade, TextId(1461)}, {ESort::LastLoginDate, TextId(1460)}, {ESort::Contribution, TextId(1459)}};

  Use<engine::DropDown> PopupList_Sort;
  Rows<UISlot_GuildMember> Grid_Members;
  Use<engine::ScrollView> ScrollView_Members;
  FIELDS(PopupList_Sort, Grid_Members, ScrollView_Members)

  UIElement_GuildMembers() : GuildScreen(EGuildElement::Member) {}

  CHANGES {
    DRAW(Members) Grid_Members.Fill(vm->Members());
    WHEN(CurrentSort) ScrollView_Members->ToStart();
  }

 private:
  void OnShown() override {
    PopupList_Sort->Items.clear();
    for (const auto& each : kSorts) PopupList_Sort->Items.push_back(Text(each.Text));
    PopupList_Sort->Value = PopupList_Sort->Items[0];
    Listen(PopupList_Sort->OnChange, [this] {
      for (const auto& each : kSorts)
        if (PopupList_Sort->Value == Text(each.Text)) return vm->Sort(each.Sort);
    });
    Listen(client().OnChangeGuildInfo, [this](const GuildChangeEventArgs& change) {
      if (change.Type == GuildChangeEventArgs::EType::Update) vm->Refresh();
    });
    vm->Init();
  }
};
SCREEN(UIElement_GuildMembers, "GuildMembers");

struct UISlot_GuildMasterChange final : MemberSlot<ViewModel::GuildMasterChangeMemberViewModel> {
  CHANGES { Draw(344); }
  void OnClick_MasterChange() { Ask(Text(364, vm->Info.FamilyName), Text(365), vm->MasterChange); }
  ACTIONS(OnClick_Info, OnClick_MasterChange)
};

struct UIElement_GuildMasterChange final : GuildPopup<Follows<UIElement, ViewModel::GuildMasterChangeViewModel>> {
  Rows<UISlot_GuildMasterChange> Grid;
  FIELDS(Grid)

  CHANGES {
    DRAW(List) Grid.Fill(vm->List());
    WHEN(MasterChanged) Close();
  }
  ACTIONS(OnClick_Close)

 private:
  void OnShown() override {
    vm->Refresh();
    Listen(client().OnChangeGuildInfo, [this](const GuildChangeEventArgs& change) {
      if (change.Type == GuildChangeEventArgs::EType::Update) vm->Refresh();
    });
  }
};
SCREEN(UIElement_GuildMasterChange, "GuildMasterChange");
