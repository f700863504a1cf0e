#include "engine/Assets/Bundles.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <filesystem>
#include <map>

#include "base/Format.h"
#include "base/MsgPack.h"
#include "engine/Assets/StandIns.h"
#include "engine/Device/Files.h"
#include "engine/Drawing/Picture.h"
#include "engine/Log.h"
#include "engine/Scene.h"

namespace engine {

GameObject& Asset::MakeIn(GameObject& parent) const {
  GameObject& object = GameObject::Create(Name, &parent);
  object.Layer = parent.Layer;
  object.IsStandIn = IsStandIn;
  const Building building(object);
  if (Furnish) Furnish(object);
  return object;
}

Ref<Picture> Asset::ToPicture() const {
  if (Image) return Image;
  Ref<Picture> picture = Bytes.empty() ? nullptr : Picture::Read(Bytes);
  if (!picture) {
    picture = Ref<Picture>::New(32, 32);
    picture->IsByName = true;
  }
  picture->Name = Name;
  return picture;
}

// Of one file, the system reads only what is asked for.
struct Bundle::Files : Counted {
  struct File {
    Str path;
    std::string_view bytes;  // in the one file
    Ref<Asset> asset;        // once it was asked for
  };
  std::map<std::string, File, std::less<>> files;  // by their names with ending
  void* mapped = MAP_FAILED;
  size_t size = 0;

  ~Files() {
    if (mapped != MAP_FAILED) munmap(mapped, size);
  }
  void Map(const Str& path) {
    const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    struct stat about;
    if (file >= 0 && !fstat(file, &about) && about.st_size > 0)
      mapped = mmap(nullptr, size = static_cast<size_t>(about.st_size), PROT_READ, MAP_PRIVATE, file, 0);
    if (file >= 0) close(file);
    MsgPack::Reader reader(mapped == MAP_FAILED ? "" : mapped, mapped == MAP_FAILED ? 0 : size);
    for (size_t left = reader.Map(); left > 0; --left) {
      const std::string name(reader.Text());
      files[name].bytes = reader.Bytes();
    }
  }
  const Ref<Asset>& Take(std::string_view name, File& file) {
    if (file.asset) return file.asset;
    file.asset = Ref<Asset>::New();
    file.asset->Name = name.substr(0, name.rfind('.'));
    file.asset->Kind = KindOf(name);
    file.asset->Bytes = file.path.IsNull() ? Str(file.bytes) : engine::Files::Read(file.path);
    return file.asset;
  }
  static AssetKind KindOf(std::string_view name) {
    const std::string_view ending = name.substr(std::min(name.rfind('.'), name.size()));
    if (ending == ".png" || ending == ".jpg") return AssetKind::Picture;
    return ending == ".gif" || ending == ".webp" ? AssetKind::Film : AssetKind::Text;
  }
};

Bundle::Bundle(const Str& name, const Ref<Files>& files) : Name(name), files_(files) {}

Ref<Bundle> Bundle::OfStandIns(const Str& name) { return Ref<Bundle>::New(name, Ref<Files>::New()); }

Ref<Bundle> Bundle::Open(const Str& path, const Str& name) {
  const auto files = Ref<Files>::New();
  std::error_code error;
  if (std::filesystem::is_directory(path.view(), error)) {
    for (const auto& entry : std::filesystem::directory_iterator(path.view(), error))
      if (entry.is_regular_file(error)) files->files[entry.path().filename()].path = entry.path().string();
  } else if (engine::Files::Exists(path)) {
    try {
      files->Map(path);
    } catch (const std::exception& bad) {
      Log::Error(Format("{0}: {1}", path, bad.what()));
      return {};
    }
  } else {
    return {};
  }
  return Ref<Bundle>::New(name, files);
}

Ref<Asset> Bundle::Get(std::string_view name, AssetKind kind) {
  auto& files = files_->files;
  for (auto at = files.lower_bound(name); at != files.end() && at->first.starts_with(name); ++at) {
    const std::string_view ending = std::string_view(at->first).substr(name.size());
    if ((ending.empty() || (ending.front() == '.' && ending.rfind('.') == 0)) && Files::KindOf(at->first) == kind)
      return files_->Take(at->first, at->second);
  }
  return StandIns::Make(kind, Name, name);
}

std::vector<Ref<Asset>> Bundle::All(AssetKind kind) {
  std::vector<Ref<Asset>> all;
  for (auto& [name, file] : files_->files)
    if (Files::KindOf(name) == kind) all.push_back(files_->Take(name, file));
  // A bundle that is a stand-in as a whole has one thing, named like itself.
  if (files_->files.empty())
    if (const auto only = StandIns::Make(kind, Name, Name.view().substr(Name.view().rfind('/') + 1))) all.push_back(only);
  return all;
}

}  // namespace engine
