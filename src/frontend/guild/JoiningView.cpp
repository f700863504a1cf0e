// Screens of families without a guild: they look for one, ask to join, and see whom they have asked.
#include "client/Account/FamilyInfo.h"
#include "client/Session/Client.h"
#include "client/Web/GuildRequests.h"
#include "data/IES/IESTableManager.h"
#include "frontend/assets/Icons.h"
#include "frontend/guild/GuildScreen.h"
#include "frontend/guild/Joining.h"
#include "frontend/rules/Names.h"
#include "rules/PureFormula/Pure.h"

using ViewModel::GetGuildTag, ViewModel::GuildInfo, ViewModel::GuildMemberInfo;

namespace {

// "3/20"; without a limit for that level, the one that is given.
Str MembersOf(int32_t count, int32_t level, int32_t otherwise, const char* format = "{0}/{1}") {
  const auto row = IES::IESTableManager::GetClass("Guild", level);
  return Format(format, count, row ? row->GetIntOrDefault("MaxMemberCount") : otherwise);
}
constexpr int32_t kMostMembers = 50;

struct UISlot_GuildSearch final : Slot {
  Use<engine::Texture> Texture_Emblem;
  Use<Label> Label_Name, Label_Notice, Label_MemberCount, Label_Tags;
  FIELDS(Texture_Emblem, Label_Name, Label_Notice, Label_MemberCount, Label_Tags)

  void Set(const GuildInfo& guild) {
    guild_ = guild;
    SetIcon(Texture_Emblem, GetGuildEmblem(guild.EmblemId));
    SetLabelText(Label_Name, guild.Name);
    SetLabelText(Label_Notice, guild.MasterName);
    SetLabelText(Label_MemberCount, MembersOf(guild.MemberCount, guild.Level, kMostMembers));
    SetLabelText(Label_Tags, GetGuildTag(guild.Tags));
  }
  void OnClick_Info() { Open("GuildJoinInfo", guild_, kAbove); }
  ACTIONS(OnClick_Info)

 private:
  GuildInfo guild_;
};

struct UISlot_TargetGuildInfo final : Slot {
  Use<engine::Texture> Texture_JobIcon;
  Use<Label> Label_Name, Label_Level;
  FIELDS(Texture_JobIcon, Label_Name, Label_Level)

  void Set(const GuildMemberInfo& member) {
    const auto points = static_cast<double>(member.FamilyPoint);
    SetLabelText(Label_Name, member.FamilyName);
    SetLabelText(Label_Level, Str(Format("Lv.{0}", PureFormula::Pure::CalcFamilyLevel(IES::IESTableManager::GetTable("Exp"), points))));
    SetActive(Texture_JobIcon, !!member.RepresentChar);
    if (member.RepresentChar) SetJobIcon(Texture_JobIcon, member.RepresentChar->JobId);
  }
};

struct UISlot_GuildJoin final : Follows<Slot, ViewModel::GuildJoinListItemViewModel> {
  Use<Label> Label_Name, Label_Master, Label_MemberCount, Label_Tags;
  FIELDS(Label_Name, Label_Master, Label_MemberCount, Label_Tags)

  CHANGES {
    const auto& request = vm->Request;
    SetLabelText(Label_Name, request.GuildName);
    SetLabelText(Label_Master, request.MasterName);
    const bool isKnown = !!IES::IESTableManager::GetClass("Guild", request.GuildLevel);
    SetLabelText(Label_MemberCount, isKnown ? MembersOf(request.MemberCount, request.GuildLevel, 0) : Str(""));
    SetLabelText(Label_Tags, GetGuildTag(request.Tags));
  }
  void OnClick_Cancel() { Ask(Text(354, vm->Request.GuildName), Text(355), vm->Cancel); }
  ACTIONS(OnClick_Cancel)
};

}  // namespace

struct UIElement_GuildSearchList final : GuildScreen<ViewModel::GuildSearchViewModel> {
  Use<Input> Input_Search;
  Use<Label> Label_Page, Label_Tags;
  Rows<UISlot_GuildSearch> Grid;
  Use<engine::ScrollView> ScrollView;
  Use<GameObject> Obj_Tags;
  Rows<FilterSlotView> Grid_Tags;
  FIELDS(Input_Search, Label_Page, Label_Tags, Grid, ScrollView, Obj_Tags, Grid_Tags)

  UIElement_GuildSearchList() : GuildScreen(EGuildElement::SearchList) {
    tutorialType = Tutorial::Guild;
    autoStartTutorial = false;
  }

  CHANGES {
    DRAW(PageIndex) SetLabelText(Label_Page, vm->PageIndex() + 1);
    TEXT(TagString, Label_Tags);
    DRAW(SearchList) Grid.Fill(vm->SearchList(), &UISlot_GuildSearch::Set);
    WHEN(SearchList) ScrollView->ToStart();
  }

  void OnClick_FindGuild() {
    if (!Input_Search->Value.empty()) vm->Search(Input_Search->Value);
  }
  void OnClick_FindGuildPrevPage() { vm->Prev(); }
  void OnClick_FindGuildNextPage() { vm->Next(); }
  void OnClick_RefreshGuildList() {
    ClearName();
    vm->Refresh(true);
  }
  // The chosen tags count once their panel closes.
  void OnClick_ShowSearchTag() {
    SetActive(Obj_Tags, !Obj_Tags->Active());
    if (Obj_Tags->Active())
      Grid_Tags.Fill(vm->Tags);
    else
      vm->Refresh();
  }
  ACTIONS(OnClick_FindGuild, OnClick_FindGuildPrevPage, OnClick_FindGuildNextPage, OnClick_RefreshGuildList, OnClick_ShowSearchTag)

 private:
  void OnShown() override {
    SetActive(Obj_Tags, false);
    ClearName();
    vm->Init();
  }
  void ClearName() {
    Input_Search->Value = "";
    Input_Search->Hint = Text(2108);
  }
};
SCREEN(UIElement_GuildSearchList, "GuildSearchList");

// A guild that the family could join.
struct UIElement_GuildJoinInfo final : GuildPopup<Follows<UIElement, ViewModel::GuildJoinViewModel>>, Hears<GuildInfo> {
  Use<engine::Texture> Texture_Emblem;
  Use<Label> Label_Name, Label_Level, Label_Master, Label_MemberCount, Label_Notice, Label_PublicRecruit, Label_AutoJoin, Label_Tags;
  Rows<UISlot_TargetGuildInfo> Grid;
  Use<engine::ScrollView> ScrollView;
  FIELDS(Texture_Emblem, Label_Name, Label_Level, Label_Master, Label_MemberCount, Label_Notice, Label_PublicRecruit, Label_AutoJoin,
         Label_Tags, Grid, ScrollView)

  CHANGES {
    DRAW(Members) Grid.Fill(vm->Members(), &UISlot_TargetGuildInfo::Set);
    WHEN(IsFull) Close();
  }
  void On(const GuildInfo& guild) override {
    vm->Name = guild.Name;
    vm->Members(empty);
    SetIcon(Texture_Emblem, GetGuildEmblem(guild.EmblemId));
    SetLabelText(Label_Name, guild.Name);
    SetLabelText(Label_Level, guild.Level);
    SetLabelText(Label_Master, guild.MasterName);
    SetLabelText(Label_MemberCount, MembersOf(guild.MemberCount, guild.Level, kMostMembers, "{0} / {1}"));
    SetLabelText(Label_Notice, guild.Notice);
    SetLabelText(Label_PublicRecruit, Text(guild.IsOpened ? 345 : 346));
    SetLabelText(Label_AutoJoin, Text(guild.IsAutoJoin ? 347 : 335));
    SetLabelText(Label_Tags, GetGuildTag(guild.Tags, "", ", "));
  }
  void OnClick_GuildJoinRequest() {
    if (!vm->Name.empty()) Ask(Text(348, vm->Name), Text(349), [this] { vm->JoinRequest(); });
  }
  ACTIONS(OnClick_GuildJoinRequest, OnClick_Close)

 private:
  void OnShown() override {
    ScrollView->ToStart();
    vm->UpdateMembers();
  }
};
SCREEN(UIElement_GuildJoinInfo, "GuildJoinInfo");

struct UIElement_GuildJoinList final : GuildScreen<ViewModel::GuildJoinListViewModel> {
  Rows<UISlot_GuildJoin> Grid;
  Use<GameObject> Obj_Empty;
  FIELDS(Grid, Obj_Empty)

  UIElement_GuildJoinList() : GuildScreen(EGuildElement::JoinRequestList) {}

  CHANGES {
    DRAW(List) {
      Grid.Fill(vm->List());
      SetActive(Obj_Empty, vm->List().empty());
    }
  }

 private:
  void OnShown() override { vm->Init(); }
};
SCREEN(UIElement_GuildJoinList, "GuildJoinList");
