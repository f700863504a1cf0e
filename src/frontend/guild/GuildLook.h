// What a guild is known by: its emblem and up to two tags.
#pragma once

#include "frontend/kit/Filter.h"

namespace ViewModel {

// "#Friendly #Bosses": `before` stands before each tag, `between` between them. Tags that don't exist any more are left out.
Str GetGuildTag(const Seq<int32_t>& tags, std::string_view before = "#", std::string_view between = " ");

// Tags to choose from, for a guild or to look for one.
struct GuildTagChoice : ViewModelBase {
  Seq<Ref<Filter>> Tags{empty};
  Seq<int32_t> SelectedTags{empty};  // in the order of the choice

  // Marks the tags of SelectedTags.
  void CreateTag();
  int32_t SelectedTag(size_t index) const;  // -1 if there are fewer

 private:
  void AddTag(Filter& clicked);
};

struct GuildEmblemViewModel final : ViewModelBase {
  static constexpr int32_t MaxCount = 12;
  int32_t Index = 0;
  Func<void()> Click;
  PROP(bool, Enable, IfChanged)  // it is the chosen one
};

struct GuildLookViewModel : GuildTagChoice {
  Seq<Ref<GuildEmblemViewModel>> Emblems{empty};
  int32_t SelectedEmblem = 0;
  bool PublicRecruit = false, AutoJoin = false;
  Str Notice = "";

 protected:
  void CreateEmblem();

 private:
  void SelectEmblem(int32_t index);
};

struct GuildCreateViewModel final : GuildLookViewModel {
  void Init();
  void Create(const Str& name);
};

struct GuildSetUpViewModel final : GuildLookViewModel {
  void Init();  // as the guild is now
  void Set();
  void Delete();
};

}  // namespace ViewModel
