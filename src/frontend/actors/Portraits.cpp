// Still pictures of persons, beasts and furniture that no bundle has: each is taken once, of what its name means. Persons are seen from the
// head to the chest; "Villager@Worried" has the face of that row of "Emotion".
#include <algorithm>
#include <cmath>

#include "base/Format.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/NameSource.h"
#include "data/IES/TryGet.h"
#include "engine/Assets/StandIns.h"
#include "engine/Drawing/Camera.h"
#include "engine/Drawing/DrawnSprites.h"
#include "engine/Drawing/Meshes.h"
#include "engine/Figures/Figure.h"
#include "engine/Figures/Skeleton.h"
#include "engine/Layers.h"
#include "engine/Wait.h"
#include "frontend/actors/Actor.h"

using namespace engine;

namespace {

const int32_t kLayer = LayerOf("Portrait");  // only the cameras of this studio draw it
constexpr float kRoom = 1.25f;               // around speakers

// A row of "ActorPresetList", or one that names such a row. Null: its name has to do.
Ptr<IES::IESClass> PresetOf(std::string_view name) {
  for (const char* table : {"ActorPresetList", "Npc", "StaticNpc", "Vidaru", "Companion"}) {
    if (!IES::IESTableManager::Contains(table)) continue;
    const auto row = IES::IESTableManager::TryGetClass(table, name);
    if (!row) continue;
    return row->ContainsKey("ActorPreset") ? IES::IESTableManager::GetClass("ActorPresetList", row->GetStringOrDefault("ActorPreset"))
                                           : row;
  }
  return nullptr;
}

// Those who speak.
const IES::NameSource kPortraits("portrait", [](std::string_view, std::string_view name) {
  const size_t at = name.find('@');
  return PresetOf(name.substr(0, at)) && (at == name.npos || IES::IESTableManager::GetClass("Emotion", name.substr(at + 1)));
});

// Of hair, a villager that wears it.
Str LookOf(std::string_view name) {
  const auto hair = IES::IESTableManager::Contains("CustomizeHair") ? IES::IESTableManager::TryGetClass("CustomizeHair", name) : nullptr;
  if (!hair) return Figure::LookOf(name);
  const Str part = hair->GetStringOrDefault("Part");
  return Format("villager_{0}+face+{1}", name.starts_with("hair_m") ? "m" : "f", part.view().substr(part.view().find('|') + 1));
}

// Light in the middle, darker towards the edges, in a soft colour of its own for each name.
void PutGround(GameObject& studio, std::string_view name) {
  constexpr Color colors[] = {{.62f, .78f, .62f}, {.58f, .74f, .86f}, {.9f, .74f, .56f},
                              {.76f, .68f, .86f}, {.88f, .68f, .68f}, {.55f, .76f, .74f}};
  uint32_t sum = 0;
  for (const char c : name) sum = sum * 31 + static_cast<uint8_t>(c);
  const Color color = colors[sum % std::size(colors)];
  const auto shade = [&color](float share) {
    Vertex vertex;
    const float parts[] = {color.r, color.g, color.b};
    for (int i = 0; i < 3; ++i) vertex.Color[i] = static_cast<uint8_t>(std::clamp(parts[i] * share, 0.f, 1.f) * 255);
    vertex.Normal = {0, 0, -1};
    return vertex;
  };
  constexpr uint32_t kCorners = 24;
  MeshData disc;
  disc.Vertices.push_back(shade(1.22f));
  for (uint32_t i = 0; i < kCorners; ++i) {
    const float angle = static_cast<float>(i) * 6.2831853f / kCorners;
    disc.Vertices.push_back(shade(.72f));
    disc.Vertices.back().Position = {std::sin(angle), std::cos(angle), 0};
    disc.Indices.insert(disc.Indices.end(), {0, 1 + i, 1 + (i + 1) % kCorners});
  }
  GameObject& ground = GameObject::Create("Ground", &studio);
  ground.Layer = kLayer;
  ground.LocalPosition = {0, 0, 8}, ground.LocalScale = {1, 1, 1};
  auto& renderer = ground.AddComponent<MeshRenderer>();
  renderer.Shape = Ref<Mesh>::New(disc);
  renderer.Materials = {Ref<Material>::New()};
  renderer.Materials[0]->Keyword(Looks::Unlit, true);
  renderer.CastsShadow = false;
}

enum class Shot : uint8_t { Portrait, CutOut, Thing, ThingCutOut };

class Studio final : public Component {
 public:
  Studio(std::string_view name, Ref<Picture> picture, Shot shot)
      : name_(name.substr(0, name.find('@'))),
        emotion_(name.substr(std::min(name.find('@'), name.size() - 1) + 1)),
        picture_(picture),
        shot_(shot) {}

 private:
  void Awake() override { StartRoutine(Take(this)); }

  static Routine<Wait> Take(Live<Studio> studio) {
    GameObject& model = GameObject::Create("Model", &studio->Object());
    model.Layer = kLayer;
    Figure* figure = nullptr;
    if (studio->IsThing()) {
      PutModel(model, studio->name_);
    } else {
      Actor& actor = model.AddComponent<Actor>();
      actor.IsUI = true;
      const auto row = PresetOf(studio->name_);
      if (row) {
        actor.BuildActorViaPresetName(row->ClassName());
        auto built = Wait::While([made = Live<Actor>(&actor)] { return made && made->IsInLoadingOperation(); });
        co_yield built;
      } else {
        figure = &Figure::Make(model, LookOf(studio->name_));
      }
      if (!studio) co_return;
      if (!figure && actor.ModelRoot()) figure = actor.ModelRoot()->GetComponent<Figure>().get();
    }
    if (figure) figure->Moves().Play(Sym("stand")), figure->Moves().Step(1);        // whatever it was made doing
    if (const auto actor = model.GetComponent<Actor>()) actor->animationSpeed = 0;  // or slow frames might catch it with its eyes shut
    if (const auto emotion = studio->emotion_.empty() ? nullptr : IES::IESTableManager::GetClass("Emotion", studio->emotion_))
      model.GetComponent<Actor>()->ShowFace(*emotion);
    for (int frames = 0; frames < 2; ++frames) {  // until it is to be seen, and until its face follows
      auto posed = Wait::Frame();
      co_yield posed;
      if (!studio) co_return;
    }
    studio->Aim(figure);
    // Without a window it's never drawn; then the studio stands until only itself and its eye know of the picture.
    auto taken = Wait::While([studio] { return studio && !studio->picture_->IsDrawn && studio->picture_->refs > 2; });
    co_yield taken;
    if (studio) studio->Object().DestroyLater();
  }

  bool IsThing() const { return shot_ == Shot::Thing || shot_ == Shot::ThingCutOut; }

  // Persons from the head to the chest; of others, all of the front. Furniture is seen from above, as in the room.
  void Aim(Ptr<Figure> figure) {
    const bool isThing = IsThing();
    GameObject& model = *Object().Children().back();
    model.LocalRotation = isThing ? Quaternion::Euler(-24, 0, 0) * Quaternion::Euler(0, 215, 0) : Quaternion::Euler(0, 205, 0);
    const bool hasNeck = figure && figure->Skeleton() && figure->Skeleton()->Kind != "blob";
    const auto head = hasNeck ? figure->Bone("Bip01 Head") : nullptr;
    Vector3 middle;
    float size = .8f;
    if (!head) {
      Vector3 low{1e9f, 1e9f, 1e9f}, high = low * -1, from, to;
      const auto add = [&](Vector3 world) {
        const Vector3 p = Object().ToLocal(world);
        low = {std::min(low.x, p.x), std::min(low.y, p.y), 0}, high = {std::max(high.x, p.x), std::max(high.y, p.y), 0};
      };
      // The meshes of a figure that was never drawn don't know yet where it stands.
      if (figure && figure->Bounds(from, to)) {
        for (int i = 0; i < 8; ++i) add(figure->Object().ToWorld({i & 1 ? from.x : to.x, i & 2 ? from.y : to.y, i & 4 ? from.z : to.z}));
      } else {
        for (const MeshRenderer* mesh : model.GetComponentsBelow<MeshRenderer>()) mesh->Bounds(from, to), add(from), add(to);
      }
      size = std::max({.3f, (high.y - low.y) * .55f, (high.x - low.x) * .5f});
      middle = {isThing ? (low.x + high.x) / 2 : 0, (low.y + high.y) / 2, 0};
    } else {
      const bool isPerson = figure->Skeleton()->Kind == "person";
      const float scale = head->Scale().y;
      size = (isPerson ? .5f : .52f) * scale;
      middle = Object().ToLocal(head->Position()) + Vector3{0, (isPerson ? .1f : -.02f) * scale, 0};
      if (shot_ == Shot::CutOut) size = std::max(size, SizeFor(*figure, middle, size));
    }
    const float aspect = static_cast<float>(picture_->Width()) / static_cast<float>(picture_->Height());
    Camera& eye = GameObject::Create("Eye", &Object()).AddComponent<Camera>();
    eye.Object().LocalPosition = middle + Vector3{0, 0, -6};
    eye.Layers = 1u << kLayer, eye.Order = -100, eye.IsFlat = true;
    eye.FlatSize = shot_ == Shot::CutOut ? size * kRoom : size;  // with room for wings and weapons
    eye.Near = .1f, eye.Far = 30;
    eye.Target = picture_;
    eye.IsOfDay = true;  // the picture is kept
    if (shot_ == Shot::CutOut || shot_ == Shot::ThingCutOut) return;
    PutGround(eye.Object(), name_);
    const float reach = eye.FlatSize * std::max(1.5f, aspect * 1.1f);
    eye.Object().Children().back()->LocalScale = {reach, reach, reach};
  }

  // Nothing is behind a speaker, so the picture's edge mustn't cut the sleeves of whoever is broad.
  float SizeFor(const Figure& figure, Vector3 middle, float size) const {
    float whole = size;
    for (const Vector3 point : figure.Points()) {
      const Vector3 from = Object().ToLocal(figure.Object().ToWorld(point)) - middle;
      if (from.y > -size * kRoom) whole = std::max(whole, std::abs(from.x) * 1.03f / kRoom);
    }
    return std::min(whole, size * 1.5f);
  }

  const Str name_, emotion_;
  const Ref<Picture> picture_;
  const Shot shot_;
};

Ref<Asset> MakePortrait(std::string_view bundle, std::string_view name) {
  const auto asset = Ref<Asset>::New();
  // Names with a drawn sign need no picture.
  if (DrawnSprites::Has(name)) return asset;
  // Speakers stand before what is behind them.
  const bool isSpeaker = bundle.starts_with("quorra"), isWide = bundle.starts_with("ui/banner"),
             isThing = bundle.starts_with("ui/icon/barrack"), isLoot = bundle.starts_with("ui/icon/loot");
  asset->Image = isSpeaker ? Ref<Picture>::New(640, 640) : Ref<Picture>::New(isWide ? 640 : 256, 256);
  static int count = 0;  // each stands alone
  asset->Image->Name = name;
  GameObject& studio = GameObject::Create(Format("Portrait {0}", name));
  studio.SurvivesSceneChange = true;
  studio.LocalPosition = {static_cast<float>(count++ % 100) * 50, -2000, 0};
  studio.AddComponent<Studio>(name, asset->Image,
                              isSpeaker ? Shot::CutOut
                              : isLoot  ? Shot::ThingCutOut
                              : isThing ? Shot::Thing
                                        : Shot::Portrait);
  return asset;
}

const StandIns::Maker kSpeakers{AssetKind::Picture, "quorra", MakePortrait}, kCards{AssetKind::Picture, "ui/icon/bosscard", MakePortrait},
    kMonsters{AssetKind::Picture, "ui/icon/mon", MakePortrait}, kFellows{AssetKind::Picture, "ui/icon/fellow", MakePortrait},
    kPartners{AssetKind::Picture, "ui/icon/vidaru", MakePortrait}, kCompanions{AssetKind::Picture, "ui/icon/companion", MakePortrait},
    kHair{AssetKind::Picture, "ui/icon/hair", MakePortrait}, kBanners{AssetKind::Picture, "ui/banner", MakePortrait},
    kFurniture{AssetKind::Picture, "ui/icon/barrack", MakePortrait}, kRooms{AssetKind::Picture, "ui/icon/barrackpackage", MakePortrait},
    kLoot{AssetKind::Picture, "ui/icon/loot", MakePortrait}, kIllustrations{AssetKind::Picture, "ui/illust", MakePortrait};

}  // namespace
