#include "frontend/maps/ZonePictures.h"

#include <algorithm>
#include <cmath>

#include "client/World/MapFogMetaData.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "engine/Device/Window.h"
#include "engine/Drawing/Camera.h"
#include "engine/Drawing/Grounds.h"
#include "engine/Wait.h"
#include "frontend/assets/Icons.h"

using namespace engine;

namespace {

constexpr int kPixels = 1024;

// Photographs one scene after the other, far below all else, and each only once.
struct Photographer final : Component {
  static Photographer& Get() {
    static Live<Photographer> photographer;
    if (!photographer) {
      GameObject& studio = GameObject::Create("ZonePictures");
      studio.SurvivesSceneChange = true;
      photographer = &studio.AddComponent<Photographer>();
    }
    return *photographer;
  }

  Ref<Picture> Take(const Str& scene, Vector2 size) {
    if (const auto* known = taken_.Find(scene)) return *known;
    const auto picture = taken_[scene] = Ref<Picture>::New(kPixels, static_cast<int>(kPixels * size.y / size.x));
    StartRoutine(Photograph(this, scene, size, picture));
    return picture;
  }

 private:
  static base::Routine<Wait> Photograph(Live<Photographer> self, Str scene, Vector2 size, Ref<Picture> picture) {
    auto untilFree = Wait::While([self] { return self && self->stage_; });
    co_yield untilFree;
    GameObject& stage = GameObject::Create(scene, &self->Object());
    self->stage_ = &stage;
    stage.LocalPosition = {0, -3000, 0};
    PutGround(stage, scene, LandOf(scene));
    GameObject& eye = GameObject::Create("Eye", &stage);
    eye.LocalPosition = {0, 100, 0};
    eye.LocalRotation = Quaternion::Euler(90, 0, 0);
    Camera& camera = eye.AddComponent<Camera>();
    camera.IsFlat = true;
    camera.FlatSize = size.y / 2;
    camera.Far = 200;
    camera.Target = picture;
    auto untilDrawn = Wait::While([picture] { return !picture->IsDrawn; });
    co_yield untilDrawn;
    stage.Destroy();
  }

  OrderedMap<Str, Ref<Picture>> taken_;
  Live<GameObject> stage_;
};

}  // namespace

void ShowZone(Texture& texture, const IES::IESClass& zone) {
  if (const Str name = zone.GetStringOrDefault("MiniMap"); !name.empty()) return UI::RequestTexture("ui/minimap/", name, &texture);
  const auto size = IES::GetVec2(zone, "MiniMapSize");
  const bool canBeSeen = Window::Exists() && LandOf && size.X > 0 && size.Y > 0;
  texture.Picture(canBeSeen
                      ? Photographer::Get().Take(zone.GetStringOrDefault("Scene"), {static_cast<float>(size.X), static_cast<float>(size.Y)})
                      : nullptr);
}

Ref<Picture> PaintFog(const ClientLib::MapFogMetaData& fog) {
  constexpr int kSteps = 4;  // pixels of a tile
  const int columns = fog.TileWidthCount, rows = fog.TileHeightCount;
  std::vector<char> isOpen(static_cast<size_t>((columns + 2) * (rows + 2)));  // with a closed rim
  const auto at = [&](int column, int row) -> char& { return isOpen[static_cast<size_t>((row + 1) * (columns + 2) + column + 1)]; };
  for (const auto& [group, tiles] : fog.GroupMapFogDataListDic)
    for (const auto& tile : tiles) at(tile->TileIndex % columns, tile->TileIndex / columns) = tile->IsOpen;

  const auto picture = Ref<Picture>::New(columns * kSteps, rows * kSteps);
  std::vector<uint32_t> pixels;
  pixels.reserve(static_cast<size_t>(columns * rows * kSteps * kSteps));
  for (int y = rows * kSteps - 1; y >= 0; --y)
    for (int x = 0; x < columns * kSteps; ++x) {
      const int column = x / kSteps, row = y / kSteps;
      float thickness = at(column, row) ? 0 : 1;
      // How far it is to the known tile on that side.
      const auto part = [](int pixel, int side) {
        const float share = (static_cast<float>(pixel % kSteps) + .5f) / kSteps;
        return side < 0 ? share : side > 0 ? 1 - share : 0;
      };
      for (int up = -1; thickness > 0 && up <= 1; ++up)
        for (int right = -1; right <= 1; ++right)
          if (at(column + right, row + up)) thickness = std::min(thickness, std::hypot(part(x, right), part(y, up)));
      const auto shade = [&](uint32_t full) { return static_cast<uint32_t>(static_cast<float>(full) * thickness); };
      pixels.push_back(shade(0xf5) << 24 | shade(0x16) << 16 | shade(0x0d) << 8 | shade(0x0b));
    }
  picture->Put(0, 0, picture->Width(), picture->Height(), pixels.data());
  return picture;
}
