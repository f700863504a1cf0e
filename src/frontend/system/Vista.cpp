#include "frontend/system/Vista.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "base/Fields.h"
#include "engine/Device/Screen.h"
#include "engine/Device/Window.h"
#include "engine/Drawing/Camera.h"
#include "engine/Drawing/Casts.h"
#include "engine/Drawing/Grounds.h"
#include "engine/Drawing/Light.h"
#include "engine/Drawing/Picture.h"
#include "engine/Figures/Figure.h"
#include "engine/Ui/Layout.h"
#include "engine/Ui/Pictures.h"
#include "engine/Wait.h"
#include "frontend/assets/Icons.h"

using namespace engine;
using base::Routine;

namespace {

// Somebody or something, so far to the right and ahead of what the camera looks at.
struct Standing {
  const char *Look, *Does = "";
  float Right = 0, Ahead = 0, Turn = 0;  // degrees; 0: away from the camera
  bool Shines = false;
};
struct Place {
  std::string_view Name;
  const char* Ground;
  float Hill;                    // how high its middle lies
  float Far, Steep, Turn, Wide;  // the camera: metres, and degrees
  Vector2 Beside;                // what it looks at is off the picture's middle: right and up, in metres
  Surroundings Light;
  std::vector<Standing> All;
};

const Surroundings kEvening{.ToSun = {-.75f, .32f, .58f},
                            .Sun = {1.5f, .85f, .45f},
                            .FromAbove = {.42f, .36f, .55f},
                            .FromBelow = {.34f, .24f, .26f},
                            .Fog = {.93f, .6f, .42f, .9f},
                            .FogBegins = 14,
                            .FogEnds = 75};
const Surroundings kNight{.ToSun = {.3f, .8f, -.5f},
                          .Sun = {.28f, .34f, .55f},
                          .FromAbove = {.16f, .2f, .36f},
                          .FromBelow = {.1f, .1f, .16f},
                          .Fog = {.07f, .09f, .17f, 1},
                          .FogBegins = 10,
                          .FogEnds = 45};
const Surroundings kMist{.ToSun = {-.5f, .6f, .3f},
                         .Sun = {.7f, .8f, .7f},
                         .FromAbove = {.38f, .5f, .5f},
                         .FromBelow = {.2f, .26f, .24f},
                         .Fog = {.52f, .64f, .62f, .95f},
                         .FogBegins = 8,
                         .FogEnds = 40};

const std::vector<Standing> kLookout = {{"warrior_m+face+hair_short+sword@HoldR+shield_round@HoldL", "std", 0, 0, 12},
                                        {"wolf", "std", 6, 7, 222}};
const std::vector<Standing> kPack = {{"wolf", "astd", 0, 0, 165},   {"wolf", "std", -3, 4, 150}, {"wolf", "std", 3.2f, 5, 200},
                                     {"tree_fir", "", -4.6f, 2.5f}, {"tree_fir", "", 4.9f, 2},   {"tree_fir", "", .6f, 7},
                                     {"tree_fir", "", -7.5f, 7},    {"tree_fir", "", 7.5f, 8},   {"tree_birch", "", -2.4f, 10},
                                     {"bush", "", 2.4f, 3.2f}};
const std::vector<Standing> kCamp = {{"camp_fire", "", 0, 0, 0, true},
                                     {"warrior_m+face+hair_short", "sit", -1.7f, .5f, 100},
                                     {"archer_f+face+hair_ponytail", "sit", 1.7f, .6f, 260},
                                     {"wizard_f+face+hat_wizard", "std", -.6f, 1.9f, 170},
                                     {"cleric_m+face+hair_curly", "greet", .9f, 1.8f, 190}};
const std::vector<Standing> kGiant = {{"nightcap_giant", "std", .3f, 1.5f, 190},
                                      {"warrior_m+face+hair_short", "std", -1.5f, -2.4f, 30},
                                      {"tree_fir", "", -3.6f, 5},
                                      {"tree_fir", "", 4.4f, 5.5f},
                                      {"tree_fir", "", -6.5f, 8},
                                      {"tree_fir", "", 7.5f, 9}};
const std::vector<Standing> kBell = {{"bell_stone", "", 0, .6f, 180},
                                     {"bell_hung", "", 0, .6f, 180},
                                     {"lamp_post", "", -2, 2.6f, 0, true},
                                     {"lamp_post", "", 2.4f, 3.4f, 0, true},
                                     {"bellringer+face_bold+hair_short", "sit", -1.5f, .1f, 130},
                                     {"smith+face+hair_bun", "sit", 1.6f, 0, 230}};
const Place kPlaces[] = {{"hill", "meadow", 5, 9, 12, 20, 32, {-2.2f, 1.9f}, kEvening, kLookout},
                         {"wood", "wood", 0, 8, 9, 60, 34, {0, 1.4f}, kMist, kPack},
                         {"snow", "snow", 0, 13, 6, 0, 32, {0, 2.2f}, kMist, kGiant},
                         {"bell", "town", 0, 8.5f, 12, -30, 34, {0, 1.3f}, kNight, kBell},
                         {"fire", "meadow", 0, 8.5f, 16, -30, 34, {0, 1.1f}, kNight, kCamp},
                         {"glade", "meadow", 0, 8.5f, 16, -30, 34, {0, 1.1f}, {}, {}}};

// A round ground, higher in its middle.
std::vector<Vector3> MakeHill(float height) {
  constexpr int kCorners = 36;
  constexpr float kRings[] = {0, 3, 7, 12, 19, 28};
  const auto point = [&](int i, float far) {
    const float turn = static_cast<float>(i % kCorners) * 6.2831853f / kCorners;
    return Vector3{std::sin(turn) * far, height * std::exp(-far * far / 90), std::cos(turn) * far};
  };
  std::vector<Vector3> triangles;
  for (size_t ring = 1; ring < std::size(kRings); ++ring)
    for (int i = 0; i < kCorners; ++i) {
      const Vector3 a = point(i, kRings[ring - 1]), b = point(i + 1, kRings[ring - 1]), c = point(i, kRings[ring]),
                    d = point(i + 1, kRings[ring]);
      if (ring > 1) triangles.insert(triangles.end(), {a, d, b});
      triangles.insert(triangles.end(), {a, c, d});
    }
  return triangles;
}

// A still picture in the texture widget of its object, taken when it is first shown.
struct Vista final : Component {
  Str vista;
  FIELDS(vista)

  void Show(const Str& name) {
    if (vista == name) return;
    End();
    vista = name;
    isTaken_ = false;
    if (IsActive()) OnEnable();
  }

 private:
  void OnEnable() override {
    if (Scene::Draw && !isTaken_ && !vista.empty()) StartRoutine(Take(this));
  }
  void OnDisable() override { End(); }
  void End() {
    StopRoutines();
    if (!stage_) return;
    stage_->Destroy();
    Surroundings::Now = before_;
  }
  static Routine<Wait> Take(Live<Vista> self) {
    // One picture after the other: there is one light for all.
    static Live<Vista> taking;
    auto untilFree = Wait::While([] { return taking && taking->stage_; });
    co_yield untilFree;
    taking = self;
    self->before_ = Surroundings::Now;
    self->stage_ = &GameObject::Create("Vista");
    self->stage_->LocalPosition = {3000, 0, 0};  // far from all else
    Texture& texture = *self->Object().GetComponent<Texture>();
    const Vector2 shape = texture.Size();
    const float wide = shape.y > 0 ? shape.x / shape.y : 16 / 9.f, height = engine::Screen::Size().y;
    const auto picture = Ref<Picture>::New(static_cast<int>(height * wide), static_cast<int>(height));
    BuildVista(*self->stage_, self->vista, wide)->Target = picture;
    auto untilAllMove = Wait::Seconds(0.1f);
    co_yield untilAllMove;
    auto untilDrawn = Wait::Drawn();
    co_yield untilDrawn;
    self->isTaken_ = true;
    texture.Picture(picture);
    self->End();
  }

  Live<GameObject> stage_;
  Surroundings before_;
  bool isTaken_ = false;
};
LAYOUT_CLASS(Vista);

}  // namespace

void ShowPage(Texture& texture, const Str& path) {
  constexpr std::string_view kVistas = "vista/";
  const auto known = texture.Object().GetComponent<Vista>();
  if (!path.view().starts_with(kVistas)) {
    if (known) known->Show("");
    return UI::RequestTexture2(path, &texture);
  }
  (known ? *known : texture.Object().AddComponent<Vista>()).Show(path.view().substr(kVistas.size()));
}

Ptr<Camera> BuildVista(GameObject& parent, std::string_view name, float wide) {
  if (!Window::Exists()) return nullptr;
  const Place* place = kPlaces;
  for (const Place& each : kPlaces)
    if (each.Name == name) place = &each;
  Surroundings::Now = place->Light;
  PutGround(parent, place->Ground, {MakeHill(place->Hill)}, place->Turn);
  const Vector3 middle = parent.Position();
  const Quaternion view = Quaternion::Euler(0, place->Turn, 0);
  const auto at = [&](float right, float ahead) {
    const Vector3 point = middle + view * Vector3{right, 0, ahead};
    const Hit ground = CastDown({point.x, 100, point.z}, 200);
    return ground ? ground.Point : point;
  };
  for (const Standing& each : place->All) {
    Figure& figure = Figure::Make(parent, each.Look);
    figure.Object().Position(at(each.Right, each.Ahead));
    figure.Object().Rotation(Quaternion::Euler(0, place->Turn + each.Turn, 0));
    if (*each.Does) figure.Moves().Play(Sym(each.Does));
    figure.Moves().StepsItself = true;
    if (!each.Shines) continue;
    Light& light = GameObject::Create("Light", &figure.Object()).AddComponent<Light>();
    light.Object().LocalPosition = {0, 1, 0};
    light.Strength = 2.2f, light.Reach = 9;
  }
  Camera& camera = GameObject::Create("VistaCam", &parent).AddComponent<Camera>();
  camera.Degrees = place->Wide, camera.Near = .5f, camera.Far = 150;
  camera.Background = {place->Light.Fog.r, place->Light.Fog.g, place->Light.Fog.b, 1};
  const Quaternion turn = Quaternion::Euler(place->Steep, place->Turn, 0);
  camera.Object().Rotation(turn);
  camera.Object().Position(at(0, 0) + turn * Vector3{-place->Beside.x * std::min(wide * 9 / 16, 1.f), 0, -place->Far} +
                           Vector3{0, place->Beside.y, 0});
  return &camera;
}
