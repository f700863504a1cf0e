// The way into a guild: finding one, asking to join it, and what becomes of that.
#pragma once

#include "frontend/guild/GuildLook.h"
#include "services/WebGameService/Guild.h"

namespace ViewModel {

using WebGameService::Contracts::Models::GuildInfo, WebGameService::Contracts::Models::GuildMemberInfo;

struct GuildSearchViewModel final : GuildTagChoice {
  PROP(int32_t, PageIndex, Always)  // of the list, from 0
  PROP(Str, TagString, Always)
  PROP(Seq<GuildInfo>, SearchList, Always)

  void Init();
  void Refresh(bool reset = false);  // with reset anew, without name and tags
  void Prev();
  void Next();
  void Search(const Str& name);

 private:
  void Load(int32_t page);

  Str searchName_ = "";
  bool isFull_ = false;  // there may be another page
  uint32_t loads_ = 0;
};

struct GuildJoinViewModel final : ViewModelBase {
  Str Name = "";
  PROP(Seq<GuildMemberInfo>, Members, Always)
  PROP(bool, IsFull, Always)

  void UpdateMembers();
  void JoinRequest();

 private:
  uint32_t loads_ = 0;
};

// A request of the family to join a guild.
struct GuildJoinListItemViewModel final : ViewModelBase {
  WebGameService::Contracts::GuildJoinRequest Request;
  Func<void()> Cancel;
};
struct GuildJoinListViewModel final : ViewModelBase {
  PROP(Seq<Ref<GuildJoinListItemViewModel>>, List, Always)

  void Init();

 private:
  void Cancel(const Str& guild);
  bool isCancelling_ = false;
};

}  // namespace ViewModel
