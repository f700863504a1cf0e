// The game's things by bundle and name. A bundle is a folder with files in it, or one file that holds them as it was downloaded: a
// MessagePack map of names and bytes. This file only reads them; the front end counts users and waits.
#pragma once

#include <vector>

#include "base/Enum.h"
#include "base/Func.h"
#include "base/Ref.h"
#include "base/Str.h"

namespace engine {

class GameObject;
class Picture;

ENUM(AssetKind, uint8_t, Text, Picture, Object, Scene, Controller, Material, Mesh, Film);

// References keep an asset in memory, also when its bundle is gone. Other kinds derive from it.
struct Asset : Counted {
  AssetKind Kind = AssetKind::Text;
  Str Name;                         // of its file, without folders and ending
  Str Bytes;                        // of texts, pictures and films; a picture without any is drawn from its name
  Ref<engine::Picture> Image;       // of pictures that somebody has made already
  Func<void(GameObject&)> Furnish;  // of objects and scenes: gives an object its components and what stands below it
  bool IsStandIn = false;

  virtual ~Asset() = default;
  // The picture in its bytes; without any, a picture that is drawn by its name.
  Ref<Picture> ToPicture() const;
  // A new object each time; its name is the asset's.
  GameObject& MakeIn(GameObject& parent) const;
};

class Bundle : public Counted {
 public:
  // Null if neither a folder nor a readable file is there. `name` is what stand-ins go by.
  static Ref<Bundle> Open(const Str& path, const Str& name);
  // An empty one, whose things are all stand-ins.
  static Ref<Bundle> OfStandIns(const Str& name);

  const Str Name;
  // Null: it hasn't such a thing, and nothing takes its place.
  Ref<Asset> Get(std::string_view name, AssetKind kind);
  std::vector<Ref<Asset>> All(AssetKind kind);

  struct Files;
  Bundle(const Str& name, const Ref<Files>& files);

 private:
  const Ref<Files> files_;
};

}  // namespace engine
