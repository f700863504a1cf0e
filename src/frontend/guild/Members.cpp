#include "frontend/guild/Members.h"

#include <algorithm>

#include "client/Account/FamilyInfo.h"
#include "client/Session/Client.h"
#include "client/Web/GuildRequests.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Text.h"

using namespace ClientLib;
using ClientLib::Events::GuildChangeEventArgs, WebGameService::Contracts::ModifyGuildGrade;

namespace ViewModel {

using enum GuildMemberInfo::Grade;

Ptr<const GuildMemberInfo> OwnMember() {
  const auto& family = *client().FamilyData;
  const auto* const self = std::ranges::find(family.Guild.GuildMembers, family.FamilyName, &GuildMemberInfo::FamilyName);
  return self == family.Guild.GuildMembers.end() ? nullptr : self;
}

void GuildMemberListViewModel::Init() {
  isAscending_ = false;
  CurrentSort(ESort::Grade);
  Refresh();
}

void GuildMemberListViewModel::Sort(ESort sort) {
  isAscending_ = !isAscending_;
  CurrentSort(sort);
  Refresh();
}

void GuildMemberListViewModel::Refresh() {
  const auto& family = *client().FamilyData;
  const auto self = OwnMember();
  const auto own = self ? self->MemberGrade : Member3;
  Seq<Ref<GuildMemberViewModel>> members{empty};
  for (const GuildMemberInfo& info :
       isAscending_ ? MemberOrderBy(family.Guild, CurrentSort()) : MemberOrderByDesc(family.Guild, CurrentSort())) {
    const auto& member = members.Add(Ref<GuildMemberViewModel>::New());
    const Str& name = info.FamilyName;
    member->Info = info;
    member->IsOwn = name == family.FamilyName;
    member->CanKick = !member->IsOwn && own >= Manager && info.MemberGrade < own;
    member->CanImpeach = family.Guild.MasterName != family.FamilyName && info.MemberGrade == Master && family.Guild.IsImpeachmentPossible;
    if (member->CanKick)
      for (const auto grade : {Manager, Member1, Member2, Member3})
        if (grade < own) member->Grades.push_back(grade);
    member->Kick = IfAlive([this, name] { Kick(name); });
    member->Impeachment = IfAlive([this] { Impeachment(); });
    member->ChangeGrade = IfAlive([this, name](GuildMemberInfo::Grade grade) { ChangeGrade(name, grade); });
  }
  Members(members);
}

void GuildMemberListViewModel::Kick(const Str& name) {
  Busy([&] { return WebReqGuildDismissMember(client(), name); },
       [this, name](bool isGone) {
         if (isGone) Refresh();
         Confirm(isGone ? Text(1333, name) : Text(1467));
       });
}

void GuildMemberListViewModel::Impeachment() {
  Busy([] { return WebReqGuildMasterImpeachment(client()); },
       [](bool isReplaced) {
         if (isReplaced) client().OnChangeGuildInfo({GuildChangeEventArgs::EType::Reload});  // he has other tabs now
       });
}

void GuildMemberListViewModel::ChangeGrade(const Str& name, GuildMemberInfo::Grade grade) {
  Busy([&] { return WebReqGuildMemberGradeSet(client(), name, grade); },
       [this](const ModifyGuildGrade::Response& answer) {
         if (answer.Error == ModifyGuildGrade::Response::EError::Ok) Refresh();
       });
}

void GuildMasterChangeViewModel::Refresh() {
  Seq<Ref<GuildMasterChangeMemberViewModel>> list{empty};
  for (const GuildMemberInfo& info : client().FamilyData->Guild.GuildMembers) {
    if (info.MemberGrade == Master) continue;
    const auto& member = list.Add(Ref<GuildMasterChangeMemberViewModel>::New());
    member->Info = info;
    member->MasterChange = IfAlive([this, name = info.FamilyName] { MasterChange(name); });
  }
  List(list);
}

void GuildMasterChangeViewModel::MasterChange(const Str& name) {
  Busy([&] { return WebReqMasterChange(client(), name); },
       [this, name](bool isChanged) {
         if (isChanged) {
           Confirm(Text(366, name));
           MasterChanged(true);
         }
         Refresh();
       });
}

}  // namespace ViewModel
