#include "engine/Assets/StandIns.h"

#include <vector>

#include "engine/Scene.h"

namespace engine {

bool StandIns::AreOn = true;

namespace {

struct Entry {
  AssetKind kind;
  std::string_view folder;
  StandIns::Maker::MakeAsset makeAsset = nullptr;
  StandIns::Maker::MakeObject makeObject = nullptr;

  bool Fits(AssetKind wanted, std::string_view bundle) const {
    return kind == wanted && bundle.starts_with(folder) &&
           (folder.empty() || bundle.size() == folder.size() || bundle[folder.size()] == '/');
  }
};

std::vector<Entry>& Entries() {
  static auto& entries = *new std::vector<Entry>;
  return entries;
}

// A picture is drawn from its name; objects without a maker of their own are empty.
const StandIns::Maker kPicture{AssetKind::Picture, "", [](std::string_view, std::string_view) { return Ref<Asset>::New(); }};
const StandIns::Maker kObject{AssetKind::Object, "", [](GameObject&, std::string_view, std::string_view) {}};

}  // namespace

StandIns::Maker::Maker(AssetKind kind, std::string_view folder, MakeAsset make) { Entries().push_back({kind, folder, make}); }
StandIns::Maker::Maker(AssetKind kind, std::string_view folder, MakeObject make) { Entries().push_back({kind, folder, nullptr, make}); }

Ref<Asset> StandIns::Make(AssetKind kind, std::string_view bundle, std::string_view name) {
  if (!AreOn) return {};
  const Entry* best = nullptr;
  for (const Entry& entry : Entries())
    if (entry.Fits(kind, bundle) && (!best || entry.folder.size() >= best->folder.size())) best = &entry;
  if (!best) return {};
  const Ref<Asset> asset = best->makeAsset ? best->makeAsset(bundle, name) : Ref<Asset>::New();
  if (!asset) return {};
  asset->Kind = kind;
  asset->IsStandIn = true;
  if (asset->Name.empty()) asset->Name = name;
  if (best->makeObject)
    asset->Furnish = [make = best->makeObject, from = Str(bundle), key = Str(name)](GameObject& object) { make(object, from, key); };
  return asset;
}

}  // namespace engine
