// Figures of the scene: bones, which an animator moves, and the meshes that hang on them. With a window or without, bones are where they
// belong as soon as the animator was stepped.
//
//   Figure& hero = Figure::Make(parent, "warrior_m+face+hair_short+sword@HoldR");
//   hero.Moves().Play(Sym("run"));
//   hero.Moves().Step(seconds);  // or StepsItself
//   hero.Bone("Bip01 Head")->Position();
#pragma once

#include "base/Event.h"
#include "engine/Drawing/Meshes.h"
#include "engine/Figures/Animator.h"

namespace engine {

namespace art {
struct Model;
struct Skeleton;
}  // namespace art

class Figure : public Component {
 public:
  Figure();

  // On an object of its own, with an animator in which every state exists. `look` are models of the game's art, of which the first brings
  // the skeleton; what is held stands with its place after "@". For a name that no file has, LookOf finds a look.
  static Figure& Make(GameObject& parent, const Str& look);
  // By the words in a name of the game: "Mon_GreyWolf_01" is a wolf, "Npc_OldPriest" somebody who looks like one.
  static Str LookOf(std::string_view name);

  const Str& Look() const { return look_; }
  // Replaces what it wore and held. Objects that others put on its bones stay, if the new skeleton has these bones.
  void Look(const Str& look);
  // Only the bones: what is to be seen hangs on them as parts.
  void Skeleton(std::string_view name);
  const art::Skeleton* Skeleton() const { return skeleton_; }
  // In the next frame after it got a look or a skeleton, once for the newest.
  Event<> OnBuilt;
  bool IsBuilt() const { return isBuilt_; }

  // On its object.
  Animator& Moves();
  void Stand();              // takes the pose of its state at once; if it has none, it just stands there
  Str Weapon;                // a model: with it, it stands and strikes in another way, from the next state on
  float Blow = -1;           // when the blow of what it does has to land, in seconds from its start; -1: as it looks best
  bool IsWindingUp() const;  // for a blow that is still to come

  // What a person's face shows beside what the moves do.
  struct Expression {
    float Eyes = 1, Mouth = 1;  // how far they are open: 0 is shut, above 1 is wide
    bool Smiles = true;         // else the corners of the mouth hang
    float BrowTurn = 0;         // by how many degrees the brows' inner ends are up, as if worried; below 0, as if angry
    float BrowLift = 0;
    bool operator==(const Expression&) const = default;
  };
  Expression Face;

  // An object that goes along with a bone, by the game's name or that of the art: "Bip01 Head", "HoldR". Null if there is none.
  Ptr<GameObject> Bone(std::string_view name);
  std::vector<Str> BoneNames() const;

  // The renderers of all that is on the figure, also of objects that others put on its bones.
  std::vector<Renderer*> Renderers() const { return Object().GetComponentsBelow<Renderer>(); }
  // All corners of its parts as they are now, in its object's space, and the box around them. False if there are none.
  std::vector<Vector3> Points() const;
  bool Bounds(Vector3& low, Vector3& high) const;
  // "skin", "hair", "cloth"... of all its parts. It stays, whatever is put on later.
  void Dye(std::string_view name, const Color& color);
  // Again as it was made; all of it, if no dye is named.
  void Undye(std::string_view name = {});
  void Tan(float share);  // the skin: 0 is the fairest, 1 the darkest
  // People are dyed by chance; the same number gives the same colours.
  void DyeByChance(int32_t number);

 private:
  friend class FigurePart;
  void Awake() override;
  void OnEnable() override;
  void OnDestroy() override;
  void LateUpdate() override;
  Ref<Component> Copy() const override;

  static base::Routine<Wait> Build(Live<Figure> figure);
  void Color(const art::Model& model);
  void Pose();

  struct Posed;
  Str look_, bones_;
  const art::Skeleton* skeleton_ = nullptr;
  Live<Animator> animator_;
  Ref<Skin> skin_;
  Ref<Posed> posed_;
  RoutineHandle building_;
  bool isBuilt_ = false;
};

// A model that hangs on the bones of a figure: clothes, hair, a face. Its own object may stand anywhere.
class FigurePart : public MeshRenderer {
 public:
  const Str& Model() const { return model_; }
  // A file of the game's art, or a name whose words find one.
  void Model(const Str& name);
  // Null: it is taken off, and not to be seen.
  void HangOn(Ptr<Figure> figure);
  Ptr<Figure> Wearer() const { return wearer_.get(); }
  // Of hair below a hat only what hangs out is seen: the model of that name with "_below". False if there is none.
  bool BelowHat(bool value);
  bool HangsAbove = false;  // on whatever figure its object stands below, also after a move

 private:
  void Awake() override;
  void LateUpdate() override;
  Ref<Component> Copy() const override;
  Str model_;
  Live<Figure> wearer_;
  const GameObject* parent_ = nullptr;  // when it was last looked for; only compared
  bool wasWorn_ = false;                // by what its object is a copy of
  bool isBelowHat_ = false;
};

// The mesh of a model's file; all objects that show the model share it.
Ref<Mesh> MeshOf(std::string_view model);
// On the object, with a material of its own. A bow gets its string, which whoever shoots draws back.
MeshRenderer& PutModel(GameObject& object, std::string_view model);

}  // namespace engine
