// Makes objects in place of missing art, by its name. Functions that can do so are registered beside their definition:
//
//   void MakeEffect(GameObject& object, std::string_view bundle, std::string_view name) { ... }
//   const StandIns::Maker kEffects{AssetKind::Object, "effect", MakeEffect};
#pragma once

#include "engine/Assets/Bundles.h"

namespace engine::StandIns {

// Tests of missing assets switch them off.
extern bool AreOn;

struct Maker {
  using MakeAsset = Ref<Asset> (*)(std::string_view bundle, std::string_view name);
  using MakeObject = void (*)(GameObject& object, std::string_view bundle, std::string_view name);

  // For bundles in that folder, "effect" or "effect/fire": the longest one that fits is asked, and "" for all others. Null: it has none.
  Maker(AssetKind kind, std::string_view folder, MakeAsset make);
  // The same for objects and scenes, which are made anew for each use.
  Maker(AssetKind kind, std::string_view folder, MakeObject make);
};

// Null if there is no maker for it: texts and tables have none.
Ref<Asset> Make(AssetKind kind, std::string_view bundle, std::string_view name);

}  // namespace engine::StandIns
