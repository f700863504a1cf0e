// Puts pictures into texture widgets: by bundle and name, by a table's row, or those that every screen knows:
//
//   SetItemIcon(row, Texture_icon);
//   SetTpIcon(Texture_money);
//
// A part that the layout leaves out is passed over.
#pragma once

#include "base/Func.h"
#include "base/Str.h"
#include "engine/Scene.h"

namespace IES {
class IESClass;
}
namespace engine {
class Picture;
struct Texture;
}  // namespace engine

namespace UI {

using TextureWidget = Ptr<engine::Texture>;
using TextureCallback = Func<void(const Ref<engine::Picture>&)>;

// A `size` above 0 scales the widget by it, divided by the picture's longer side. The picture lies in a bundle of its own, or,
// with the numbers, in one with others; a whole path ends in its name.
void RequestTexture(const Str& folder, const Str& name, TextureWidget texture, const TextureCallback& onComplete = {}, float size = -1);
void RequestTexture(const IES::IESClass& row, TextureWidget texture, const TextureCallback& onComplete = {}, float size = -1);
void RequestTexture2(const Str& path, TextureWidget texture, float size = -1);
void RequestTexture3(const Str& bundle, const Str& name, TextureWidget texture, const TextureCallback& onComplete = {}, float size = -1);
void RequestTexture4(const Str& bundle, const Str& name, const TextureCallback& onComplete);
void RequestTexture5(const Str& path, TextureWidget texture, const TextureCallback& onComplete = {}, float size = -1);

inline void SetIcon(TextureWidget texture, const Str& path, float size = -1) { RequestTexture2(path, texture, size); }
inline void SetItemIcon(const IES::IESClass& row, TextureWidget texture, float size = -1) { RequestTexture(row, texture, {}, size); }

// A picture in a folder: SetBossCard(texture, name).
struct IconFolder {
  const char* Folder;
  void operator()(TextureWidget texture, const Str& name, float size = -1) const { RequestTexture(Folder, name, texture, {}, size); }
};
inline constexpr IconFolder SetCraftObtainSlotTexture{"ui/icon/mon/"};
inline constexpr IconFolder SetBossCard{"ui/icon/bosscard/"};
inline constexpr IconFolder SetMaterialIcon{"ui/icon/material/"};
inline constexpr IconFolder SetBarrackPackagePreviewTexture{"ui/icon/barrackpackage/"};

// A picture that is always the same: SetGuildSymbolIcon(texture).
struct FixedIcon {
  const char* Name;
  bool TakesSize = true;
  void operator()(TextureWidget texture, float size = -1) const {
    RequestTexture("ui/icon/goods/", Name, texture, {}, TakesSize ? size : -1);
  }
};
inline constexpr FixedIcon SetCharTitleIcon{"icon_item_scroll_characterunlock"};
inline constexpr FixedIcon SetRecipeIcon{"icon_item_scroll_familyunlock", false};
inline constexpr FixedIcon SetExpIcon{"icp_exp", false};
inline constexpr FixedIcon SetGameJobExpIcon{"icp_jexp", false};
inline constexpr FixedIcon SetGuildMoneyIcon{"icon_money_guildcoin", false};
inline constexpr FixedIcon SetFamilyPointIcon{"icpp_fame"};
inline constexpr FixedIcon SetMasterAchievementPointIcon{"icpp_masterpoint", false};
inline constexpr FixedIcon SetGuildSymbolIcon{"icpp_guild"};
inline constexpr FixedIcon SetScenarioDungeonKeyIcon{"ickey_memory"};
inline constexpr FixedIcon SetDayofWeekDungeonKeyIcon{"ickey_convent"};
inline constexpr FixedIcon SetInfiniteDungeonKeyIcon{"ickey_top"};
inline constexpr FixedIcon SetGameMoneyDungeonKeyIcon{"ickey_silv"};
inline constexpr FixedIcon SetCooperationDungeonKeyIcon{"ickey_coop"};
inline void SetGameMoneyIcon(TextureWidget texture, bool mini = false) { FixedIcon{mini ? "ic_mo_silverm" : "ic_mo_silver"}(texture); }
inline void SetTpIcon(TextureWidget texture, bool mini = false) { FixedIcon{mini ? "icon_money_mTP" : "ic_mo_TP"}(texture); }
// By the dungeon's category.
void SetDungeonKeyIcon(std::string_view category, TextureWidget texture);

void SetJobIcon(TextureWidget texture, int32_t jobClassId);
// That of the job with which its line begins.
void SetBaseJobIcon(TextureWidget texture, int32_t jobClassId);

// Items that look otherwise on each job and gender (2 is female): "{job}_{gender}_cap".
Str FillIconName(const Str& iconName, const Str& job, int32_t gender);
void SetItemIconByJob(const Str& job, int32_t gender, const Str& iconName, const Str& texturePath, TextureWidget texture, float size = -1);
void SetItemIcon(const Str& job, int32_t gender, const IES::IESClass& row, TextureWidget texture, float size = -1);

}  // namespace UI

using namespace UI;
