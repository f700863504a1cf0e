// The members of the family's guild, and what those of a higher grade can do with the others.
#pragma once

#include "client/Account/GuildMembers.h"
#include "frontend/kit/ViewModelBase.h"

namespace ViewModel {

using ClientLib::Family::ESort, ClientLib::Family::GuildMemberInfo;

// The family's own entry; null if there is none. Good until the list changes.
Ptr<const GuildMemberInfo> OwnMember();

struct GuildMemberViewModel final : ViewModelBase {
  GuildMemberInfo Info;
  bool IsOwn = false, CanImpeach = false;
  bool CanKick = false;                          // and choose one of these grades, the highest first
  std::vector<GuildMemberInfo::Grade> Grades{};  // those below the family's own
  Func<void()> Kick, Impeachment;
  Func<void(GuildMemberInfo::Grade grade)> ChangeGrade;
};

struct GuildMemberListViewModel final : ViewModelBase {
  PROP(Seq<Ref<GuildMemberViewModel>>, Members, Always)
  PROP(ESort, CurrentSort, Always)

  void Init();  // by grade, the highest first
  // Each time the other way round.
  void Sort(ESort sort);
  void Refresh();

 private:
  void Kick(const Str& name);
  void Impeachment();
  void ChangeGrade(const Str& name, GuildMemberInfo::Grade grade);

  bool isAscending_ = false;
};

struct GuildMasterChangeMemberViewModel final : ViewModelBase {
  GuildMemberInfo Info;
  Func<void()> MasterChange;
};

// The members who could lead the guild instead.
struct GuildMasterChangeViewModel final : ViewModelBase {
  PROP(Seq<Ref<GuildMasterChangeMemberViewModel>>, List, Always)
  PROP(bool, MasterChanged, Always)

  void Refresh();

 private:
  void MasterChange(const Str& name);
};

}  // namespace ViewModel
