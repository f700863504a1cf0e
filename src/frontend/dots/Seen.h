// What the player has looked at, by class ids: the rest is new.
//   if (!kSeenFellows.Has(id)) kSeenFellows.Add(id);
#pragma once

#include "client/Session/Globals.h"
#include "foundation/Stowlet/Kv7InternalStorage.h"

namespace Dots {

struct SeenList {
  Stowlet::EKeyType Scope;
  const char* Name;

  bool Has(int32_t id) const { return Ids().Contains(id); }
  void Add(int32_t id) const {
    Seq<int32_t> ids = Ids();
    if (ids.Contains(id)) return;
    ids.Add(id);
    ClientLib::Globals::Stowlet().Set(Scope, Name, ids);
  }

 private:
  Seq<int32_t> Ids() const { return ClientLib::Globals::Stowlet().GetIntList(Scope, Name); }
};

inline constexpr SeenList kSeenShopPackages{Stowlet::EKeyType::Account, "NewDot_BarrackShop"};
inline constexpr SeenList kSeenTitles{Stowlet::EKeyType::Account, "TitleNew"};
inline constexpr SeenList kSeenCompanions{Stowlet::EKeyType::Account, "NewDot_Companions"};
inline constexpr SeenList kSeenFellows{Stowlet::EKeyType::Account, "NewDot_Fellows"};
inline constexpr SeenList kSeenVidarus{Stowlet::EKeyType::Account, "NewDot_Vidarus"};
inline constexpr SeenList kSeenDungeonCategories{Stowlet::EKeyType::Account, "NewDot_DungeonCategory"};
inline constexpr SeenList kSeenRecipes{Stowlet::EKeyType::Account, "NewDot_Craft"};
inline constexpr SeenList kSeenAbilities{Stowlet::EKeyType::Object, "NewDot_Ability"};

}  // namespace Dots
