// Shows one person, beast or thing of the scene: a skeleton, what hangs on its bones, how it moves, looks and sounds. What it wears is lent
// from ActorResourceManager and comes in its own time; until the last of it is there, the actor isn't to be seen.
//
//   Actor& wolf = ReusableActorQueue::GetActor();
//   wolf.buildCallbacks.onBuildFinish.SubscribeForever([](Actor& wolf) { ... });
//   wolf.BuildActorViaPresetName("Mon_GreyWolf");
#pragma once

#include <vector>

#include "base/Event.h"
#include "base/OrderedMap.h"
#include "client/Fwd.h"
#include "engine/Figures/Animator.h"
#include "engine/Matrix.h"
#include "frontend/actors/ActorFace.h"
#include "frontend/effects/Colorize.h"
#include "frontend/effects/EffectEvent.h"
#include "frontend/sound/ObjectSounds.h"

class AnimationEventBehaviour;
struct AttachmentInfo;
namespace engine {
class Camera;
class Figure;
class Renderer;
}  // namespace engine

// Parameters of all controllers.
namespace Kv7AnimatorParameters {
inline const Sym ISINTOWN{"IsInTown"}, ISMONSTER{"IsMonster"}, IDLE{"Idle"}, JUMP{"Jump"}, RUN{"Run"}, TALK{"Talk"}, ACTIVE{"Active"},
    ACTIVATED{"Activated"}, LOOP{"Loop"}, IGNORETRANSITION{"IgnoreTransition"};
}

// Reset makes it anew.
struct ActorBuild {
  ENUM(ActorDirection, int32_t, FRONT, FRONT_LEFT, LEFT, BACK_LEFT, BACK, BACK_RIGHT, RIGHT, FRONT_RIGHT, NUM);
  ActorDirection actorDirection = ActorDirection::NUM;  // where it always looks; NUM: where its owner turns it
  bool isInBarrack = false, isInCreate = false, isInTown = false, isMovieActor = false;  // where it is seen; set before it's built
  float animationSpeed = 1;
  float DefaultScale = 1;
  float shadowSize = .5f;
  float hitDuration = 0;  // seconds that it shakes
  bool applyLightMap = true;
  Str frameListName = "", emotionEventName = "", emotionPrefix = "";   // of the tables that its controller's states have
  int32_t faceEyeIndex = 1, faceEyebrowIndex = 1, faceMouthIndex = 1;  // its expression
  ActorFace::FaceState faceState{};
  bool ignoreAniEffect = false;  // of a cutscene's actor: the next state's effects are seen outside of it
};

class Actor final : public engine::Component, public ActorBuild {
 public:
  ENUM(QualityMode, int32_t, Low, Medium, High);
  ENUM(WeaponType, int32_t, Attachment, Part, None);  // how a weapon is worn
  ENUM(BuffAnimState, int32_t, AnimNameAtStart, AnimNameAtDuration, AnimNameAtEnd);
  struct Item {
    int32_t ItemId = 0, Reinforce = 0;
  };
  using Equipment = OrderedMap<int32_t, Item>;  // by slot id

  Actor();
  ~Actor();

  // Whose it is, and where it is seen. To be set before it's built.
  int32_t priority = 0;  // own player 100, own fellow 90, dropped item 50, NPC 40, other player 30, other fellow 20
  bool IsUI = false, IsPopupUI = false, isInGacha = false;

  // Building.

  struct BuildCallbacks {
    base::Event<Actor&> onRootBuildFinish, onControllerBuildFinish;
    base::Event<Actor&> onBuildFinish;                        // each time when nothing is left to load
    std::vector<Func<void(Actor&)>> onDisposableBuildFinish;  // the next time only
  } buildCallbacks;

  // From a row of "ActorPresetList". An item without one is a model's key itself. With `reset`, it goes on being seen as it was until all
  // is there.
  void BuildActorViaPresetName(const Str& preset, bool isItem = false, bool reset = false);
  void WearPreset(const IES::IESClass& row, bool reset = false);  // one that may stand in no table
  void ApplyScaleViaPresetName(const Str& preset);
  static void ReservePreset(const Str& preset);
  // A hero: 1 is a man. With `isVirtual`, he holds his job's weapons.
  void BuildActorViaCustomize(const Str& customize, const Str& job, int32_t gender, bool nobody = false, bool isVirtual = false,
                              const Str& hitDummy = "Bip01", const Str& soundDummy = "Bip01");
  // Without a stance, he stands as one does with his weapon.
  void BuildActorViaEquipItem(const Equipment& equipment, const Str& job, const Str& stance, int32_t gender);
  template <class Worn>  // any map of things with these members
  void BuildActorViaEquipItem(const Worn& worn, const Str& job, const Str& stance, int32_t gender) {
    Equipment equipment;
    for (const auto& [slot, item] : worn) equipment[slot] = {item.ItemId, item.Reinforce};
    BuildActorViaEquipItem(equipment, job, stance, gender);
  }
  static Str GetControllerName(const Str& job, int32_t gender, bool isInTown);
  static Str ControllerKey(const Str& name);  // by which it is loaded

  bool IsInRootLoadingOperation() const;
  bool IsInControllerLoadingOperation() const;
  bool IsInLoadingOperation() const;  // of anything but effects

  // Nothing of it is left.
  void Clear();
  // As at the beginning, for its next user.
  void Reset();

  // What it wears. An empty name takes it off.

  void ChangeRoot(const Str& key, float scale, const Str& hitDummy, const Str& soundDummy);
  void ChangeController(const Str& name, bool reload = false);
  void ChangePart(int32_t slot, const Str& key);
  void ChangeAttachment(int32_t slot, const AttachmentInfo& info);
  void ChangeEffect(int32_t slot, const AttachmentInfo& info);
  void ChangeWeaponEffect(int32_t slot, const Str& effect);
  void ChangeHead(const Str& key);
  void AttachModel(const Str& key, const Str& bone, engine::Vector3 rotation);
  void DetachModel();
  // By slots of the equipment; null if nothing is there.
  Ptr<engine::GameObject> FindAttachment(int32_t equipSlot) const;
  Ptr<engine::GameObject> FindPart(int32_t equipSlot) const;
  void DetachAttachment(int32_t equipSlot);

  // Hair, face and skin.

  void ChangeCustomize(const Str& customize);
  void ChangeHair(const Str& value);
  void ChangeHairColor(const Str& name);
  void ChangeEyebrow(const Str& name);
  void ChangeFaceTatoo(const Str& name);
  void ChangeSkinColor(float tone);  // 0 to 1
  void ChangeSkinColor(engine::Vector3 offset);
  static engine::Vector3 CalcSkinColorize(float tone);
  void ChangeFace3D(const Str& face, int32_t eyebrow, int32_t eyeRight, int32_t eyeLeft, int32_t mouth);
  void EnableBlink(bool enable);
  void Freeze(bool isFrozen);               // the face
  void ShowFace(const IES::IESClass& row);  // its "Eye", "Eyebrow" and "Mouth", until another animation begins
  void ResetFaceLook();

  // Its bones. Null while it has no such one.

  Ptr<engine::GameObject> ModelTransform(std::string_view bone) const;
  Ptr<engine::GameObject> ModelRoot() const;
  Ptr<engine::GameObject> FocusTransform() const;  // what cameras look at
  Ptr<engine::GameObject> HitDummyTr() const;      // where blows are seen
  Ptr<engine::GameObject> SoundDummyTr() const;
  // Objects below `dummies` count as bones of the actor, too.
  void SetAttachedDummyModelTransforms(Ptr<engine::GameObject> dummies) { dummies_ = dummies; }

  // Movement. It moves when its owner steps it.

  Ptr<engine::Animator> ModelController() const;  // without Controls() until its controller is there
  Ptr<AnimationEventBehaviour> ModelControllerBehavior() const;
  void Update_Animation(float seconds);
  void Update_AnimationTargetTime(float time);
  void Update_AnimationTargetFrame(int32_t frame);
  void SkipToLastFrame();
  void PlayAnimation(const Str& state, bool reset = true, float eventSkipTime = 0);
  bool IsFinishedAnimation(const Str& state) const;
  bool ChangeAnimationClip(const Str& state, const Str& clip, float length, bool loops);
  void ChangeAnimationParameter(Sym parameter, bool value);
  void SetAnimationTrigger(Sym trigger);
  void ResetAnimationTrigger(Sym trigger);
  void ChangeWeaponTarget(bool isBattle);  // into the hands, or to where they are carried
  void Ride(bool isUp);                    // it moves as one does in the saddle
  void PlayEmotion(Ptr<IES::IESClass> row);
  void PlayEmotion(const Str& name);
  void StopEmotion();
  void PlayBuffAnimation(const ClientLib::BuffInstance& buff, BuffAnimState state);
  void Dead(engine::Vector3 direction);  // it falls that way
  void EndSlide();                       // back from where it fell
  // For the events of its animations.
  void PlayFootstep(const Str& state);
  void PlayStampEffect();
  void PlayDeadParts();
  void ClearAnimationEffects(bool immediate);

  // Place, size, and how it is turned to the camera.

  static void OnChangeCamera(Ptr<engine::Camera> camera);
  void UICamera(Ptr<engine::Camera> camera);
  bool Is2D() const { return is2D_; }  // drawn flat
  void Is2D(bool value);
  engine::Vector3 Get2DPosition(engine::Vector3 point) const;  // where a point of it is drawn
  void ChangeScale(float scale);
  void ChangeLocalPosition(engine::Vector3 position);
  void SetOffset(engine::Vector3 position, engine::Vector3 scale);
  void ResetOffset();
  bool GetBounds(engine::Vector3& low, engine::Vector3& high) const;  // false if it shows nothing

  // The parts of the actor that are shown. Players may do without other people's.

  static inline std::vector<int32_t> ShowExceptions, CustomizeExceptions, EffectExceptions, SoundExceptions;  // priorities
  bool IsShowActor() const { return IsShown(ShowExceptions); }
  bool IsShowCustomize() const { return IsShown(CustomizeExceptions); }
  bool IsShowEffect() const { return IsShown(EffectExceptions); }
  bool IsPlaySound() const { return IsShown(SoundExceptions); }
  bool IsVisible() const { return isVisible_; }
  void ShowActor();
  void HideActor();
  void ShowWeapon(bool main, bool sub);
  void HideWeapon(bool main, bool sub);
  void ActiveDummyNodeEffect(bool active);

  // How it looks.

  bool EnableSilhouette() const { return hasSilhouette_; }  // seen through what hides it, unless it is a thing
  void EnableSilhouette(bool value);
  void Lies(bool value);  // on the ground: it isn't seen through that, nor anybody through it
  void ColorizeBody(Colorize::Type type, int32_t handle, const engine::Color& color, float duration, float fadeTime, bool overwrite);
  void DecolorizeBody(Colorize::Type type, int32_t handle);
  void ColorizeWeapon(int32_t slot);
  void ClearColoring(bool body, bool mainWeapon, bool subWeapon, bool immediate);
  void MakeTranslucent(bool enable);
  void ColorizeTargetIndicator();
  void DecolorizeTargetIndicator();
  // An effect or a thing that belongs to it looks as it does.
  void ApplyShaderKeyword(const std::vector<engine::Renderer*>& renderers) const;
  void ApplyShaderProperties(const std::vector<engine::Renderer*>& renderers) const;

  // Its shadow: a soft spot that lies below it, and what it throws in the sun.
  engine::Live<engine::GameObject> shadow;  // a GroundMark
  void CastShadow(bool enable);
  void EnableShadow(bool enable);

  // Sound and voice.

  int32_t PlaySound(const Str& sound, engine::Vector3 place, float volume = 1, bool checkPriority = false);
  void PlaySound(const IES::IESClass& event);
  int32_t PlayAttachSound(const Str& sound);
  void PlayVoice(const IES::IESClass& event);
  void CancelSound();
  void StopVoice();
  void ChangeVoice(const Str& voice);
  const Str& Voice() const { return voice_; }
  void Listener(int32_t index);
  void SyncListener(bool value);

  Ptr<EffectEvent> effectEvent() const { return effectEvent_.get(); }  // the effects of its animations

 private:
  struct Wears;
  struct Weapon {
    WeaponType Type = WeaponType::None;
    Str Attribute = "";
    int32_t Grade = 0, Reinforce = 0;
  };
  // The looks that a build gives the actor, and which of them are still to be applied.
  struct Look {
    engine::Color Hair{1, 1, 1, 1}, OtherHair{0, 0, 0, 1};
    Str HairTexture = "";
    engine::Vector3 Skin;
    Str Eye = "", Eyebrow = "", Mouth = "", FaceDecal = "", FaceCover = "";
    bool UpdatesHair = true, UpdatesSkin = true, UpdatesFace = true, UpdatesLooks = true;
    bool HidesFace = false, HasOwnHair = false, Rides = false;
    Weapon Weapons[2];
    Str Stance = "", Body = "", HitDummy = "", SoundDummy = "";
    Str DeadParts = "", StampEffect = "";
    float DeadPartsScale = 1;
    engine::Vector3 Place;
    bool IsTarget = false, Lies = false, CastsShadow = false;
  };

  void OnEnable() override;
  void OnDestroy() override;
  void Update() override;
  void LateUpdate() override;
  void Show(bool isShown);
  bool IsShown(const std::vector<int32_t>& exceptions) const;

  // ActorModels.cpp
  void Wear(struct Worn& worn, const AttachmentInfo& wish, bool again = false);
  void Dress();
  bool IsThere(Worn& worn);
  void PutOn(Worn& worn);
  void PutOnRoot();
  void GrowHairBones();
  void Hang(Worn& worn);
  void ShineFrom(Worn& effect);
  void TakeOff(Worn& worn, int32_t itsPriority = 0);
  void LeaveRoot(engine::GameObject& root);
  void ChooseMoves();
  void ResetController();
  void CheckHead();
  EffectSystem::Placed EffectPlace(const Worn& worn) const;
  Ptr<engine::GameObject> FindBone(std::string_view name) const;
  Ptr<engine::GameObject> WeaponObject(int32_t slot) const;
  static int32_t SlotOf(int32_t equipSlot);

  // ActorBuilding.cpp, ActorCustomize.cpp
  bool IsAtRest() const { return isInTown || isInBarrack || IsUI; }
  void HoldWeaponsOf(const IES::IESClass& job);
  void ColorizeByRow(const IES::IESClass& row);
  void ApplyScaleOf(const IES::IESClass& row);
  void UpdateColors();
  void DrawFace();
  bool HasHairTexture();

  // ActorFlat.cpp
  bool Update2DMatrix();  // whether it has changed
  void Turn();

  // ActorLook.cpp
  void UpdateLooks();
  bool UpdateLight();
  void ColorizeIfWeapon(const Worn& worn);
  void ApplyLooks(const std::vector<engine::Renderer*>& renderers) const;
  Ptr<ActorFace> Face() const;

  // ActorAnimation.cpp
  void GoOnWithBuff();
  void Slide();

  // ActorSound.cpp
  engine::GameObject& SoundPlace() const;

  // Movements beside the actor's animation.
  struct Going {
    Str BuffState = "", BuffNext = "";
    bool HasSlid = false;
    float SlideTime = 0;
    engine::Vector3 SlideTo, SlideSpeed;
    Ref<EffectSystem::EffectInstance> Stamp;
  };

  const Ref<Wears> wears_;
  Look look_;
  Going going_;
  engine::Live<engine::GameObject> dummies_;
  engine::Live<Colorize> colorizeBody_;
  engine::Live<EffectEvent> effectEvent_;
  engine::Matrix4 flat_;  // where its points are drawn, if it's flat
  engine::Live<engine::Component> uiCamera_;
  engine::Quaternion seenFrom_{0, 0, 0, 0};  // when flat_ was made
  engine::Vector3 seenAt_;
  engine::Color light_{1, 1, 1, 1};  // of its place
  bool is2D_ = false, isVisible_ = false, hasSilhouette_ = false;
  Str voice_ = "";
  PelbrinSoundEvent sounds_;
  PelbrinVoiceEvent voices_;
  std::vector<int32_t> cancelSoundHandles_;  // which end with the animation
};

namespace Actors {

// The object's actor turns to the player, if its kind does that, and plays its talking animation; false ends that.
void Talk(int32_t handle, bool isTalking);

}  // namespace Actors
