#include "engine/Figures/Figure.h"

#include <algorithm>
#include <cmath>
#include <pugixml.hpp>

#include "base/Format.h"
#include "base/OrderedMap.h"
#include "engine/Assets/Library.h"
#include "engine/Curves.h"
#include "engine/Drawing/Grain.h"
#include "engine/Figures/Model.h"
#include "engine/Figures/Moves.h"
#include "engine/Wait.h"

namespace engine {
namespace {

constexpr float kMixing = .12f;  // seconds from one move to the next

// Takes off and returns the text before the separator; `text` keeps the rest.
std::string_view Cut(std::string_view& text, char separator) {
  const size_t end = std::min(text.find(separator), text.size());
  const std::string_view first = text.substr(0, end);
  text.remove_prefix(std::min(end + 1, text.size()));
  return first;
}

int32_t NumberOf(std::string_view name) {
  uint32_t sum = 7;
  for (const char c : name) sum = sum * 31 + static_cast<uint8_t>(c);
  return static_cast<int32_t>(sum >> 4) + 1;
}

// Every state exists in it, as long as the art finds best.
Ref<Controller> AnyState(const art::Skeleton* skeleton) {
  static OrderedMap<const art::Skeleton*, Ref<Controller>> made;
  Ref<Controller>& controller = made[skeleton];
  if (controller) return controller;
  controller = Ref<Controller>::New();
  controller->Missing = [skeleton, states = Ref<OrderedMap<Sym, Ref<AnimatorState>>>::New()](Sym name) -> Ptr<const AnimatorState> {
    Ref<AnimatorState>& state = (*states)[name];
    if (!state) {
      const art::Move* move = skeleton ? art::Moves::OfTheGame().Find(*skeleton, name.view()) : nullptr;
      state = Ref<AnimatorState>::New(AnimatorState{name, move ? move->Seconds : 1, !move || move->Loops, {}});
    }
    return state.get();
  };
  return controller;
}

// A material of one object alone: changing it changes no other object.
Ref<Material> MakeMaterial(std::string_view name) {
  const auto material = Ref<Material>::New();
  material->Name = name, material->Shader = "Kv7CharacterShader";
  return material;
}

void Express(const Figure::Expression& face, const art::Skeleton& skeleton, art::Pose& pose) {
  const auto bone = [&](const char* name, const auto& bend) {
    if (const int i = skeleton.Find(name); i >= 0) bend(pose.Joints[static_cast<size_t>(i)]);
  };
  const auto open = [](float share) { return [share](art::Joint& joint) { joint.Stretch.y *= std::max(share, .08f); }; };
  bone("Eyes", open(face.Eyes));
  if (face.Mouth > 1) {  // the open one comes out of the head, and the lips go in
    constexpr float kDepth = .06f;
    bone("Mouth", [](art::Joint& joint) { joint.Shift.z -= kDepth; });
    bone(face.Smiles ? "OpenMouth" : "RoundMouth", [&](art::Joint& joint) { joint.Shift.z += kDepth, joint.Stretch.y *= face.Mouth; });
  } else {
    bone("Mouth", open(face.Mouth));
    if (!face.Smiles) bone("Mouth", [](art::Joint& joint) { joint.Turn.z += 180; });
  }
  for (const auto& [brow, side] : {std::pair("BrowL", 1.f), {"BrowR", -1.f}})
    bone(brow, [&](art::Joint& joint) { joint.Turn.z += side * face.BrowTurn, joint.Shift.y += face.BrowLift; });
}

}  // namespace

struct Figure::Posed final : Counted, Animator::Listener {
  Figure* Owner = nullptr;
  float Size = 1;
  Str Ways;  // how its model moves, without a weapon
  const art::Move* Move = nullptr;
  art::Pose Now{0}, Before{0};
  float Mixed = 1;   // how much of the new move is to be seen
  Expression Shown;  // the newest face that the bones have
  std::vector<Matrix4> Own;
  std::vector<art::Loose> Loose;
  std::vector<Str> Dyed;  // by Dye, not by the models that it wears
  std::vector<Live<GameObject>> Worn;

  struct Socket {
    art::Point Place;
    Live<GameObject> Object;
  };
  std::vector<Socket> Sockets;

  void Choose(Ptr<const AnimatorState> state) {
    const art::Skeleton& skeleton = *Owner->skeleton_;
    const art::Moves& moves = art::Moves::OfTheGame();
    const Str& with = Owner->Weapon.empty() ? Ways : Owner->Weapon;
    Move = state && !state->Clip.empty() ? moves.FindInName(skeleton, state->Clip, with) : nullptr;
    if (!Move) Move = moves.Find(skeleton, state ? state->Name.view() : "std", with);
    Now = art::Pose(skeleton.Bones.size());
  }
  void Enter(Animator&, const AnimatorState& state) override {
    if (!Owner->skeleton_) return;
    Before = Now, Mixed = 0;
    Choose(&state);
    Owner->Pose();
  }
  void Update(Animator&, const AnimatorState&) override { Owner->Pose(); }

  // A point with bone -1: the skeleton has no such bone.
  art::Point Find(std::string_view name) const {
    const art::Point* point = Owner->skeleton_->FindPoint(name);
    return point ? *point : art::Point{name, Owner->skeleton_->Find(name), {}};
  }
};

Figure::Figure() : skin_(Ref<Skin>::New()), posed_(Ref<Posed>::New()) {
  StepOrder = 1000;  // after all that moves it, and the cameras that look at it
  posed_->Owner = this;
}

Figure& Figure::Make(GameObject& parent, const Str& look) {
  GameObject& object = GameObject::Create(look, &parent);
  object.Layer = parent.Layer;
  Figure& figure = object.AddComponent<Figure>();
  figure.Look(look);
  figure.Moves().Controls(AnyState(figure.skeleton_));
  figure.Moves().Play(Sym("std"));
  figure.Moves().Step(0);
  return figure;
}

Str Figure::LookOf(std::string_view name) {
  art::Library& art = art::Library::OfTheGame();
  const std::string_view first = name.substr(0, name.find_first_of("+@"));
  if (art.HasFigure(first)) return name;
  std::string lower(name);
  std::ranges::transform(lower, lower.begin(), [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; });
  const auto has = [&](std::string_view word) { return lower.find(word) != lower.npos; };
  if (!has("npc") && !has("pc_")) return art.Choose("monsters", name);
  static constexpr const char *kMen[] = {"hair_short", "hair_spiky", "hair_curly", "hat_straw"},
                              *kWomen[] = {"hair_bob", "hair_bun", "hair_long", "hair_ponytail", "hair_twintails"};
  const int32_t number = NumberOf(name);
  // The end tells best: a fighter may be a man.
  const bool isWoman = lower.ends_with("_f") || (!lower.ends_with("_m") && (has("_f") || (!has("_m") && number % 2)));
  return Format("{0}_{1}+face+{2}", art.Choose("people", name), isWoman ? "f" : "m", isWoman ? kWomen[number % 5] : kMen[number % 4]);
}

Animator& Figure::Moves() {
  if (!animator_) {
    animator_ = Object().GetComponent<Animator>();
    if (!animator_) animator_ = &Object().AddComponent<Animator>();
    animator_->Listeners.push_back(posed_.get());
  }
  return *animator_;
}

void Figure::Awake() {
  Moves();
  // The named bones of the figure that this one is a copy of.
  if (skeleton_)
    for (const auto& child : Object().Children())
      if (posed_->Find(child->Name).Bone >= 0) Bone(child->Name);
}
void Figure::OnEnable() {
  if (!isBuilt_ && !building_.IsRunning()) building_ = StartRoutine(Build(this));
}
void Figure::OnDestroy() {
  if (animator_) std::erase(animator_->Listeners, posed_.get());
}

Routine<Wait> Figure::Build(Live<Figure> figure) {
  auto next = Wait::Frame();
  co_yield next;
  if (!figure) co_return;
  figure->isBuilt_ = true;
  figure->OnBuilt();
}

void Figure::Skeleton(std::string_view name) {
  art::Library& art = art::Library::OfTheGame();
  bones_ = name;
  const Str look = LookOf(name);
  const std::string_view first = look.view().substr(0, look.view().find('+'));
  const art::Model* model = art.Read(first).name() == std::string_view("Skeleton") ? nullptr : &art.Get(first);
  skeleton_ = model ? model->Skeleton : &art.GetSkeleton(first);
  Posed& posed = *posed_;
  posed.Size = model ? model->Size : 1;
  posed.Ways = model ? model->Moves : Str();
  const size_t count = skeleton_ ? skeleton_->Bones.size() : 0;
  posed.Own.assign(count, {}), posed.Loose.assign(count, {});
  skin_->Bones.assign(count, {});
  skin_->Palette = {{1, 1, 1, 1}};
  posed.Dyed.clear();
  if (model)
    for (const art::Dye& dye : model->Dyes) skin_->Palette.push_back(dye.Color);
  for (Posed::Socket& socket : posed.Sockets)
    if (skeleton_) socket.Place = posed.Find(socket.Place.Name);
  Stand();
  isBuilt_ = false;
  building_.Stop();
  if (IsActive()) building_ = StartRoutine(Build(this));
}

void Figure::Stand() {
  if (!skeleton_) return;
  posed_->Choose(animator_ ? animator_->State() : nullptr);
  posed_->Mixed = 1;
  Pose();
}

void Figure::Look(const Str& look) {
  for (const auto& worn : std::exchange(posed_->Worn, {}))
    if (worn) worn->Destroy();
  look_ = LookOf(look);
  Weapon = {};
  Skeleton(look_);
  art::Library& art = art::Library::OfTheGame();
  std::string_view models = look_;
  while (!models.empty()) {
    std::string_view where = Cut(models, '+');
    const std::string_view name = Cut(where, '@');
    const Ptr<GameObject> parent = where.empty() ? Ptr<GameObject>(&Object()) : Bone(where);
    if (!parent) throw Error(Format("{0}: nothing can be held at \"{1}\"", look_, where));
    GameObject& object = GameObject::Create(name, parent);
    object.Layer = Object().Layer;
    posed_->Worn.push_back(&object);
    if (where.empty() && art.Get(name).Skeleton) {
      FigurePart& part = object.AddComponent<FigurePart>();
      part.Model(name);
      part.HangOn(this);
    } else {
      PutModel(object, name);
      if (!where.empty()) Weapon = name;
    }
  }
  if (!(look_ == look)) DyeByChance(NumberOf(look));  // not all priests are alike
  Stand();
}

Ptr<GameObject> Figure::Bone(std::string_view name) {
  if (!skeleton_) return nullptr;
  const art::Point place = posed_->Find(name);
  if (place.Bone < 0) return nullptr;
  std::erase_if(posed_->Sockets, [](const auto& socket) { return !socket.Object; });
  for (const auto& socket : posed_->Sockets)
    if (socket.Place.Name == name) return socket.Object.get();
  const auto& children = Object().Children();
  const auto known = std::ranges::find_if(children, [&](const auto& child) { return child->Name == name; });
  GameObject& object = known != children.end() ? **known : GameObject::Create(name, &Object());
  if (known == children.end()) object.Layer = Object().Layer;
  posed_->Sockets.push_back({place, &object});
  Pose();
  return &object;
}

std::vector<Str> Figure::BoneNames() const {
  std::vector<Str> names;
  if (!skeleton_) return names;
  for (const art::Point& point : skeleton_->Points) names.push_back(point.Name);
  for (const art::Bone& bone : skeleton_->Bones) names.push_back(bone.Name);
  return names;
}

void Figure::Pose() {
  if (!skeleton_) return;
  Posed& posed = *posed_;
  const auto state = animator_ ? animator_->State() : nullptr;
  if (posed.Move) {
    const float seconds = state ? animator_->Seconds() : 0;
    // A looping move runs a whole number of times within its state.
    const float wanted = posed.Move->Seconds, length = state && state->Length > 0 ? state->Length : wanted;
    const float round = length / std::max(1.f, std::round(length / wanted));
    posed.Move->Apply(state && !state->Loops ? posed.Move->At(seconds, state->Length, Blow) : seconds / round, posed.Now);
  }
  // The move itself goes on without what was before.
  art::Pose mixed{0};
  if (posed.Mixed < 1) mixed = posed.Before, Mix(mixed, posed.Now, posed.Mixed);
  posed.Shown = Face;
  if (Face != Expression()) {
    if (posed.Mixed >= 1) mixed = posed.Now;
    Express(Face, *skeleton_, mixed);
  }
  art::Stand(*skeleton_, mixed.Joints.empty() ? posed.Now : mixed, posed.Own);
  for (const Posed::Socket& socket : posed.Sockets) {
    if (!socket.Object || socket.Place.Bone < 0) continue;
    const Matrix4 place = art::Hold(*skeleton_, posed.Own, socket.Place);
    const float* m = place.m;
    socket.Object->LocalPosition = Vector3{m[12], m[13], m[14]} * posed.Size;
    socket.Object->LocalRotation = LookAlong({m[8], m[9], m[10]}, {m[4], m[5], m[6]});
    socket.Object->LocalScale = {posed.Size, posed.Size, posed.Size};
  }
}

bool Figure::IsWindingUp() const {
  const auto state = animator_ ? animator_->State() : nullptr;
  const art::Move* move = posed_->Move;
  return state && !state->Loops && move && move->At(animator_->Seconds(), state->Length, Blow) < move->Blow;
}

void Figure::LateUpdate() {
  if (!skeleton_) return;
  if (posed_->Mixed < 1) {
    posed_->Mixed = std::min(1.f, posed_->Mixed + Time::deltaTime() / kMixing);
    Pose();
  } else if (Face != posed_->Shown) {
    Pose();
  }
  if (!Scene::Draw) return;
  const Matrix4 place = Matrix4::Place(Object().Position(), Object().Rotation(), Object().Scale().x * posed_->Size);
  art::Place(*skeleton_, posed_->Own, place, skin_->Bones, posed_->Loose, Time::deltaTime());
}

std::vector<Vector3> Figure::Points() const {
  std::vector<Vector3> points;
  for (const MeshRenderer* part : Object().GetComponentsBelow<MeshRenderer>()) {
    const bool isWorn = part->Hangs.get() == skin_.get(), isOwn = part->Object().Parent() == &Object();
    if (!part->Shape || !(isWorn || isOwn)) continue;
    for (const Vertex& vertex : part->Shape->Data.Vertices)
      points.push_back((part->Hangs ? posed_->Own[vertex.Bone].Point(vertex.Position) : vertex.Position) * posed_->Size);
  }
  return points;
}
bool Figure::Bounds(Vector3& low, Vector3& high) const {
  low = {1e9f, 1e9f, 1e9f}, high = low * -1;
  for (const Vector3 p : Points()) {
    low = {std::min(low.x, p.x), std::min(low.y, p.y), std::min(low.z, p.z)};
    high = {std::max(high.x, p.x), std::max(high.y, p.y), std::max(high.z, p.z)};
  }
  return low.x <= high.x;
}

// Applies the dyes of a model's file that differ from the skeleton's colours, which all parts have in common.
void Figure::Color(const art::Model& model) {
  for (size_t i = 0; i < model.Dyes.size() && i + 1 < skin_->Palette.size(); ++i) {
    const art::Dye& dye = model.Dyes[i];
    const bool isOwn = i >= skeleton_->Dyes.size() || !(skeleton_->Dyes[i].Color == dye.Color);
    if (isOwn && std::ranges::find(posed_->Dyed, dye.Name) == posed_->Dyed.end()) skin_->Palette[i + 1] = dye.Color;
  }
}
void Figure::Dye(std::string_view name, const engine::Color& color) {
  if (!skeleton_) return;
  for (size_t i = 0; i < skeleton_->Dyes.size() && i + 1 < skin_->Palette.size(); ++i)
    if (skeleton_->Dyes[i].Name == name) skin_->Palette[i + 1] = color, posed_->Dyed.push_back(name);
}
void Figure::Undye(std::string_view name) {
  if (!skeleton_) return;
  // Dyes that were never changed have the colours of their models already.
  const auto isDyed = [this](const Str& dye) { return std::ranges::find(posed_->Dyed, dye) != posed_->Dyed.end(); };
  for (size_t i = 0; i < skeleton_->Dyes.size() && i + 1 < skin_->Palette.size(); ++i)
    if ((name.empty() || skeleton_->Dyes[i].Name == name) && isDyed(skeleton_->Dyes[i].Name))
      skin_->Palette[i + 1] = skeleton_->Dyes[i].Color;
  std::erase_if(posed_->Dyed, [name](const Str& dyed) { return name.empty() || dyed == name; });
}
void Figure::Tan(float share) {
  const std::vector<engine::Color>& tones = art::Library::OfTheGame().Palette("skin");
  if (tones.empty()) return;
  const float at = std::clamp(share, 0.f, 1.f) * static_cast<float>(tones.size() - 1);
  const size_t first = std::min(static_cast<size_t>(at), tones.size() - 1), second = std::min(first + 1, tones.size() - 1);
  Dye("skin", Between(tones[first], tones[second], at - static_cast<float>(first)));
}
void Figure::DyeByChance(int32_t number) {
  if (!skeleton_) return;
  for (size_t i = 0; i < skeleton_->Dyes.size(); ++i) {
    const std::vector<engine::Color>& choice = art::Library::OfTheGame().Palette(skeleton_->Dyes[i].Name);
    const float chance = art::Chance(number, static_cast<int>(i) + 1, 6);
    if (!choice.empty()) Dye(skeleton_->Dyes[i].Name, choice[static_cast<size_t>(chance * static_cast<float>(choice.size()))]);
  }
}

Ref<Component> Figure::Copy() const {
  const auto copy = Ref<Figure>::New();
  copy->look_ = look_, copy->Weapon = Weapon;
  if (skeleton_) copy->Skeleton(bones_);
  return copy;
}

void FigurePart::Model(const Str& name) {
  model_ = name;
  if (Materials.empty()) Materials = {MakeMaterial(name)};
  HangOn(wearer_.get());
}

static Str BelowHatOf(std::string_view hair) { return Format("{0}_below", hair); }

void FigurePart::HangOn(Ptr<Figure> figure) {
  wearer_ = figure;
  Shape = {}, Hangs = {};
  if (!figure || !figure->skeleton_ || model_.empty()) return;
  // A model for other bones can't be worn: LookOf finds one that fits by the names of the model, the figure or an NPC.
  art::Library& art = art::Library::OfTheGame();
  for (const Str& look : {Figure::LookOf(model_), Figure::LookOf(figure->bones_), Figure::LookOf(Format("npc_{0}", model_))}) {
    const std::string_view name = look.view().substr(0, look.view().find('+'));
    if (art.Read(name).name() != std::string_view("Model")) continue;
    const art::Model& model = art.Get(name);
    if (!model.Skeleton || model.Skeleton->Kind != figure->skeleton_->Kind) continue;
    Shape = MeshOf(isBelowHat_ ? BelowHatOf(model_) : Str(name)), Hangs = figure->skin_;
    return figure->Color(model);
  }
}

bool FigurePart::BelowHat(bool value) {
  const bool isSeen = !value || art::Library::OfTheGame().Has(BelowHatOf(model_));
  if (isBelowHat_ != (value && isSeen)) isBelowHat_ = !isBelowHat_, HangOn(wearer_.get());
  return isSeen;
}

// In a copied figure, its parts hang on that one.
void FigurePart::Awake() {
  if (wasWorn_) HangOn(Object().GetComponentAbove<Figure>());
}
void FigurePart::LateUpdate() {
  if (!HangsAbove) return Component::LateUpdate();
  const GameObject* parent = Object().Parent().get();
  if (parent == parent_) return;
  parent_ = parent;
  HangOn(Object().GetComponentAbove<Figure>());
}
Ref<Component> FigurePart::Copy() const {
  const auto copy = Ref<FigurePart>::New();
  copy->model_ = model_, copy->wasWorn_ = wearer_ || wasWorn_, copy->HangsAbove = HangsAbove, copy->isBelowHat_ = isBelowHat_;
  copy->CastsShadow = CastsShadow;
  for (const auto& material : Materials) copy->Materials.push_back(material ? material->Copy() : nullptr);
  return copy;
}

Ref<Mesh> MeshOf(std::string_view name) {
  static OrderedMap<Str, Ref<Mesh>> made;
  Ref<Mesh>& mesh = made[name];
  if (!mesh) {
    const art::Model& model = art::Library::OfTheGame().Get(name);
    mesh = Ref<Mesh>::New(model.Skeleton ? model.Mesh : model.Dyed());
  }
  return mesh;
}

namespace {

// It hangs between the tips of a bow. The hand that doesn't hold the bow draws it back until the arrow flies.
class Bowstring final : public MeshRenderer {
 public:
  explicit Bowstring(const Str& model) : model_(model), rest_(MeshOf(model)) {
    StepOrder = 1001;  // after the figures
    Shape = Ref<Mesh>::New(rest_->Data);
    Materials = {MakeMaterial(model)};
  }

 private:
  void LateUpdate() override {
    constexpr float kReach = .3f, kSpeed = 25;
    const auto archer = Object().GetComponentAbove<Figure>();
    const auto hand = archer && archer->IsWindingUp() ? archer->Bone("HoldR") : nullptr;
    const Vector3 middle = (rest_->Low + rest_->High) * .5f, drawn = hand ? Object().ToLocal(hand->Position()) - middle : Vector3{};
    const bool isHeld = drawn.z < 0 && std::max(std::abs(drawn.x), std::abs(drawn.y)) < kReach;
    const Vector3 pull = isHeld ? pull_ + (drawn - pull_) * std::min(kSpeed * Time::deltaTime(), 1.f) : Vector3{};
    if (pull == pull_) return;
    pull_ = pull;
    for (size_t i = 0; i < Shape->Data.Vertices.size(); ++i) {
      const Vector3 at = rest_->Data.Vertices[i].Position;
      Shape->Data.Vertices[i].Position = at + pull * (1 - std::abs(at.y - middle.y) / (rest_->High.y - middle.y));
    }
    Shape->Change();
  }
  Ref<Component> Copy() const override {
    const auto copy = Ref<Bowstring>::New(model_);
    copy->CastsShadow = CastsShadow;
    return copy;
  }

  const Str model_;
  const Ref<Mesh> rest_;
  Vector3 pull_;
};

}  // namespace

MeshRenderer& PutModel(GameObject& object, std::string_view model) {
  MeshRenderer& renderer = object.AddComponent<MeshRenderer>();
  renderer.Shape = MeshOf(model);
  renderer.Materials = {MakeMaterial(model)};
  if (const Str string = Format("{0}_string", model); art::Library::OfTheGame().Has(string)) object.AddComponent<Bowstring>(string);
  return renderer;
}

}  // namespace engine
