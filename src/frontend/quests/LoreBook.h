// What the player can read of the world by now: revelations, the story of each land, and what words mean. Rows of "Revelation", "Glossary"
// and "GlossaryTag".
#pragma once

#include "frontend/kit/ViewModelBase.h"

namespace ViewModel {

struct LoreSlotViewModel final : ViewModelBase {
  Str ClassName, TitleName, Description, TexturePath;
  bool IsLock = false;
  PROP(bool, Click, IfChanged)  // it is chosen, or unfolded
  Func<void()> Select;
};
using LoreSlots = Seq<Ref<LoreSlotViewModel>>;

struct EpisodeBookViewModel final : ViewModelBase {
  PROP(LoreSlots, EpisodeTabVmList, Always)
  PROP(LoreSlots, ZoneSlotVmList, Always)
  PROP(Str, ZoneStory, Always, "")
  void Init();

 private:
  void SelectEpisode(const Str& episode);
};

struct GlossaryBookViewModel final : ViewModelBase {
  PROP(LoreSlots, TagTabVmList, Always)
  PROP(LoreSlots, WordVmList, Always)
  void Init();

 private:
  void SelectTag(const Str& tag);
};

// A click on one calls `show` with its class name.
LoreSlots Revelations(const Func<void(const Str& revelation)>& show);

}  // namespace ViewModel
