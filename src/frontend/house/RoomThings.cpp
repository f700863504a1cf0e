// Furniture, floors and walls that no bundle has, made from the game's art by the words in their names.
#include <algorithm>
#include <cmath>

#include "base/OrderedMap.h"
#include "engine/Assets/Library.h"
#include "engine/Assets/StandIns.h"
#include "engine/Drawing/Grain.h"
#include "engine/Drawing/Grounds.h"
#include "engine/Drawing/Light.h"
#include "engine/Figures/Controllers.h"
#include "engine/Figures/Figure.h"
#include "frontend/house/RoomAnimator.h"

using namespace engine;

namespace {

constexpr float kShare = .5f;  // rooms show their models twice as large as figures

Ref<Mesh> SmallOf(const Ref<Mesh>& whole) {
  static OrderedMap<const Mesh*, Ref<Mesh>> all;
  Ref<Mesh>& small = all[whole.get()];
  if (small) return small;
  MeshData data = whole->Data;
  for (Vertex& vertex : data.Vertices) vertex.Position = vertex.Position * kShare;
  return small = Ref<Mesh>::New(std::move(data));
}

// Parts of the furniture that code looks for, in metres.
constexpr struct {
  std::string_view Model, Name;
  Vector3 Place;
} kParts[] = {{"weapon_stand", "attach_weapon", {0, .9f, .05f}}, {"armor_stand", "billboard", {0, 2.3f, 0}}};

// Furniture that gives light, and how high.
constexpr struct {
  std::string_view Model;
  float Height, Strength, Reach;
  bool IsForNight;
} kLamps[] = {{"lamp", 1.36f, .8f, 3, false}, {"lamp_post", 2.45f, 3.4f, 6, true}, {"kitchen", .8f, .6f, 2, false}};

void PutBillboard(GameObject& part) {
  constexpr float kHalf = .2f;
  MeshData mesh;
  for (const Vector2 at : {Vector2{0, 1}, Vector2{0, 0}, Vector2{1, 0}, Vector2{1, 1}}) {
    Vertex& vertex = mesh.Vertices.emplace_back();
    vertex.Position = {(at.x * 2 - 1) * kHalf, (1 - at.y * 2) * kHalf, 0};
    vertex.Normal = {0, 0, -1};
    vertex.Place = at;
  }
  mesh.Indices = {0, 1, 2, 0, 2, 3};
  MeshRenderer& renderer = part.AddComponent<MeshRenderer>();
  renderer.Shape = Ref<Mesh>::New(std::move(mesh));
  const auto material = Ref<Material>::New();
  material->Queue = 3000;
  material->Keyword(Looks::Unlit, true);
  renderer.Materials = {material};
  part.AddComponent<RoomBillboard>().ChangeTexture(nullptr);
}

void MakeFurniture(GameObject& object, std::string_view, std::string_view name) {
  const Str model = art::Library::OfTheGame().Choose("furniture", name);
  MeshRenderer& renderer = PutModel(object, model);
  renderer.Shape = SmallOf(renderer.Shape);
  object.AddComponent<Animator>().Controls(MakeController(name));
  for (const auto& part : kParts) {
    if (part.Model != model) continue;
    GameObject& made = GameObject::Create(part.Name, &object);
    made.LocalPosition = part.Place * kShare;
    if (part.Name == "billboard") PutBillboard(made);
  }
  for (const auto& lamp : kLamps) {
    if (lamp.Model != model) continue;
    Light& light = GameObject::Create("Light", &object).AddComponent<Light>();
    light.Object().LocalPosition = {0, lamp.Height * kShare, 0};
    light.Strength = lamp.Strength, light.Reach = lamp.Reach, light.IsForNight = lamp.IsForNight;
  }
}

// Textures, which rows of tables give their colours: how bright each point is. x and y go from 0 to 1, and on without a seam.

float Line(float at, float width) { return std::min(std::abs(at - std::round(at)), .5f) < width ? 1.f : 0.f; }
float Planks(float x, float y) {
  const auto plank = static_cast<int>(y * 4);
  const float end = x + art::Chance(plank, 0, 1) * .8f;
  const float tone = art::Chance(plank, static_cast<int>(end), 2) * .12f, grain = art::Clouds(x * 4, y * 40, 3, 4) * .08f;
  return .86f + tone - grain - .3f * std::max(Line(y * 4, .045f), Line(end, .006f));
}
float Squares(float x, float y) {
  const bool isDark = (static_cast<int>(x * 2) + static_cast<int>(y * 2)) % 2;
  return (isDark ? .84f : 1) - .25f * std::max(Line(x * 2, .02f), Line(y * 2, .02f));
}
float Paper(float x, float y) {
  const float stripe = .5f + .5f * std::cos(x * 4 * 3.14159265f);
  const float across = std::abs(std::remainder(x - .25f, .5f)), up = std::abs(std::remainder(y - .25f + (x > .5f ? .25f : 0), .5f));
  return .93f + .05f * art::Ease(.4f, .6f, stripe) - (across * 2 + up < .09f ? .12f : 0);
}
float Plain(float x, float y) { return .95f + .05f * art::Clouds(x * 8, y * 8, 5, 8); }

Ref<Asset> MakeTexture(std::string_view, std::string_view name) {
  constexpr int kSize = 128;
  const auto has = [&](std::string_view word) { return name.find(word) != name.npos; };
  const auto pattern = has("plank") || has("wood") ? Planks : has("tile") || has("stone") ? Squares : has("paper") ? Paper : Plain;
  std::vector<uint32_t> pixels;
  for (int y = 0; y < kSize; ++y)
    for (int x = 0; x < kSize; ++x) {
      const auto place = [](int pixel) { return (static_cast<float>(pixel) + .5f) / kSize; };
      const auto bright = static_cast<uint32_t>(std::clamp(pattern(place(x), place(y)), 0.f, 1.f) * 255);
      pixels.push_back(0xff000000 | bright * 0x10101);
    }
  const auto asset = Ref<Asset>::New();
  asset->Image = Ref<Picture>::New(kSize, kSize);
  asset->Image->Put(0, 0, kSize, kSize, pixels.data());
  asset->Image->Repeats = asset->Image->IsTinyToo = true;
  return asset;
}

// "sunset" or "night", or with one of them in its name.
void BringHour(std::string_view hour) {
  Surroundings& light = Surroundings::Now;
  const auto is = [hour](std::string_view word) { return hour.find(word) != hour.npos; };
  if (is("sunset"))
    light.Sun = {1.3f, .82f, .5f}, light.FromAbove = {.62f, .48f, .55f}, light.FromBelow = {.36f, .26f, .28f},
    light.Sky = {.95f, .68f, .52f};
  if (is("night"))
    light.Sun = {.2f, .27f, .46f}, light.FromAbove = {.2f, .25f, .46f}, light.FromBelow = {.14f, .15f, .26f},
    light.Sky = {.09f, .11f, .24f};
}

// The yard: a meadow as large as the floor, behind the house, in the light of the day that its name says.
void MakeYard(GameObject& object, std::string_view, std::string_view name) {
  constexpr float kHalf = 10;
  const Vector3 corners[] = {{-kHalf, 0, -kHalf}, {-kHalf, 0, kHalf}, {kHalf, 0, kHalf}, {kHalf, 0, -kHalf}};
  const Color sky = PutGround(object, "meadow", {{corners[0], corners[1], corners[2], corners[0], corners[2], corners[3]}}, 225);
  GameObject& home = GameObject::Create("Home", &object);
  home.LocalPosition = {-kHalf - 1, 0, -kHalf - 1}, home.LocalRotation = Quaternion::Euler(0, 45, 0);
  PutModel(home, "house_home");
  Surroundings::Now.Sky = sky;
  BringHour(name);
}

const StandIns::Maker kFurniture{AssetKind::Object, "room", MakeFurniture}, kTextures{AssetKind::Picture, "room_texture", MakeTexture},
    kYard{AssetKind::Scene, "room_yard", MakeYard};

}  // namespace
