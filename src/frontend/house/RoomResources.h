// What a room is made of, by name: models, textures, and the place around it. It comes while the room is shown already.
#pragma once

#include "frontend/assets/Loads.h"

struct RoomResources {
  // "oak_bed", or "bundle|oak_bed" for one that isn't in the rooms' own.
  Loads Models{engine::AssetKind::Object, "[NotFound] Room : {0}", "room"};
  Loads Textures{engine::AssetKind::Picture, "[NotFound] Room Texture : {0}", "room_texture"};

  // One scene at a time: it takes the place of the last one. Another scene out of the same bundle is passed over.
  void LoadScene(const Str& bundle, const Str& scene);
  void UnloadScene() { Change({}); }
  // Also while a scene goes. A scene that takes too long isn't waited for.
  bool IsSceneLoading() const { return IsSceneAwaited() && seconds_ < kLimit; }

  void Step();
  void Clear();

 private:
  struct Place {
    Str Bundle, Scene;
  };
  void Change(const Place& place);
  bool IsSceneAwaited() const { return !(shown_.Scene == wanted_.Scene); }
  static constexpr float kLimit = 10;

  Place shown_, wanted_, next_;
  Promise<> change_;
  bool isChanging_ = false;
  float seconds_ = 0;  // since it is wanted
};
