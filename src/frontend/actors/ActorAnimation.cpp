// How an actor moves, and what the events of its animations start.
#include <algorithm>
#include <cmath>

#include "client/World/BuffInstance.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "engine/Curves.h"
#include "engine/Drawing/Camera.h"
#include "engine/Figures/Controllers.h"
#include "foundation/Util/RAND.h"
#include "frontend/actors/Wears.h"
#include "frontend/effects/AnimationEventBehaviour.h"
#include "frontend/effects/FrameTables.h"
#include "frontend/field/ZoneBuilder.h"
#include "frontend/shell/ZelkorUtil.h"

using namespace engine;
using IES::IESTableManager::GetClass;
namespace Parameters = Kv7AnimatorParameters;

namespace {

// Footsteps and dead parts go on kMovieLayer for an actor with isMovieActor set, and on kLayer for
// the others.
constexpr int32_t kLayer = 8, kMovieLayer = 30;
// Turns a frame number of the frame list into the clip's seconds: frame 12 gives .399996. Being a
// hair under 1/30, it keeps the result just short of the full frame time.
constexpr float kFrame = .033333f;  // seconds of a clip

// Where it is within its length after a step, if it begins anew at its end.
float Round(const ActorBuild& actor, AnimationEventBehaviour& events, float now) {
  // With a length of 2, a time of 2.3 comes back as .3 and exactly 2 as 0. A time below 0 is not
  // wrapped, since fmod keeps its sign, and a length of 0 or less leaves the time as it is. In the
  // barrack IsLoop() decides whether it begins anew, elsewhere IsLoopState does.
  const float length = events.realTimeLength_s;
  if (length <= 0 || !(actor.isInBarrack ? events.IsLoop() : events.IsLoopState)) return now;
  if (now >= length) {
    if (!actor.isInBarrack) ++events.LoopCount;
    // A Loop of -1 is not counted down, so it puts no end to the repeats. A Loop of 2 wraps once,
    // then reaches 0 and holds the end. The max keeps a Loop of 0 from slipping to -1 and so
    // becoming endless.
    if (actor.isInBarrack && events.Loop != -1) {
      events.Loop = std::max(0, events.Loop - 1);
      if (events.Loop == 0) return length;  // it stays as it ended
    }
  }
  return std::fmod(now, length);
}

}  // namespace

void Actor::Update_Animation(float seconds) {
  // Two clocks run here: realTimeElapsedTime_s counts the time played, currAnimElapsedTime_s is
  // where the clip stands. The first is moved by the step, then the animator is stepped by
  // whatever brings the clip to the matching place. A frame list may lie between them and make the
  // clip run unevenly.
  const auto animator = ModelController();
  const auto events = ModelControllerBehavior();
  const float step = animationSpeed * seconds;
  if (step == 0 || !animator || !events || !Object().IsActiveInTree()) return;
  events->IsForward = step > 0;
  events->realTimeElapsedTime_s = Round(*this, *events, events->realTimeElapsedTime_s + step);
  const float now = events->realTimeElapsedTime_s;
  if (!events->frameList) {
    // The step is the gap between the clocks and not the plain step, so a wrap carries over to the
    // clip: with a length of 2, the clip at 1.95 and a new time of .1, it steps by -1.85.
    animator->Step(now - events->currAnimElapsedTime_s);
    events->frame = static_cast<int32_t>(events->currAnimElapsedTime_s * 30);
    return;
  }
  // The last frame stays, in the clip's own time.
  const float frame = events->frameList->FrameAt(now);
  events->frame = static_cast<int32_t>(frame);
  if (events->frame >= events->maxFrame) return animator->Step(step);
  // How far the clip is from the frame that the list wants now. If the list gives frame 12 and the
  // clip stands at .35, it moves on by about .05.
  const float change = frame * kFrame - events->currAnimElapsedTime_s;
  // The list may want an earlier frame than the one shown. Going back is allowed if time runs
  // backwards or the animation loops. Otherwise the step is held at 0 and the clip waits until the
  // list has caught up.
  const bool mayGoBack = !events->IsForward || events->IsLoopState || (isInBarrack && events->IsLoop());
  animator->Step(mayGoBack ? change : std::max(change, 0.f));
}
void Actor::Update_AnimationTargetTime(float time) {
  // The gap to the wanted time is handed on as if it were time passed. For a moment that lies
  // behind, it is negative.
  if (const auto events = ModelControllerBehavior()) Update_Animation(time - events->realTimeElapsedTime_s);
}
void Actor::Update_AnimationTargetFrame(int32_t frame) {
  // With a frame list the frame's own time is looked up, and the clamp keeps the index between 0
  // and maxFrame, so infoList must hold maxFrame + 1 entries. Without one a second has 30 frames:
  // frame 45 is 1.5 seconds.
  const auto events = ModelControllerBehavior();
  if (!events) return;
  const auto& list = events->frameList;
  Update_AnimationTargetTime(list ? list->infoList[static_cast<size_t>(std::clamp(frame, 0, list->maxFrame))].time
                                  : static_cast<float>(std::min(frame, events->maxFrame)) / 30);
}
void Actor::SkipToLastFrame() {
  // Gets there by one large step through Update_Animation, so nothing moves while the object is
  // inactive or animationSpeed is 0.
  if (const auto events = ModelControllerBehavior()) Update_AnimationTargetFrame(events->maxFrame);
}

void Actor::PlayAnimation(const Str& state, bool reset, float eventSkipTime) {
  const auto animator = ModelController();
  if (!animator) return;
  // The skip time has to be in place before the state starts and the animator is stepped. The
  // Step(0) below adds no time of its own.
  if (const auto events = ModelControllerBehavior()) events->LastEventPlayElapsedTime = eventSkipTime;
  reset ? animator->Play(Sym(state)) : animator->PlayOn(Sym(state));
  animator->Step(0);
}
bool Actor::IsFinishedAnimation(const Str& state) const {
  const auto animator = ModelController();
  // An actor without an animator counts as finished, so that whoever waits for the end of an
  // animation does not wait forever.
  return !animator || animator->HasEnded(Sym(state));
}
bool Actor::ChangeAnimationClip(const Str& state, const Str& clip, float length, bool loops) {
  const auto animator = ModelController();
  // False also without an animator. PlayEmotion relies on the answer and leaves the running
  // animation alone if the clip could not be put in.
  return animator && animator->Replace(Sym(state), clip, length, loops);
}
void Actor::ChangeAnimationParameter(Sym parameter, bool value) {
  const auto animator = ModelController();
  if (!animator) return;
  animator->Set(parameter, value);
  // Where the weapons hang depends on this one parameter, so they are moved along with it: true
  // means town, hence not battle.
  if (parameter == Parameters::ISINTOWN) ChangeWeaponTarget(!value);
}
// Triggers take the same way as booleans, so ISINTOWN given here moves the weapons too.
void Actor::SetAnimationTrigger(Sym trigger) { ChangeAnimationParameter(trigger, true); }
void Actor::ResetAnimationTrigger(Sym trigger) { ChangeAnimationParameter(trigger, false); }

void Actor::ChangeWeaponTarget(bool isBattle) {
  // An actor built from a preset has no stance, and its things stay where its row hung them.
  const auto stance = look_.Stance.empty() ? nullptr : GetClass("Stance", look_.Stance);
  if (!stance) return;
  for (const size_t slot : {0, 1}) {
    Worn& weapon = wears_->Attachments[slot];
    if (weapon.Wish.IsEmpty()) continue;
    // Makes the column names of the stance row, such as "Dummy_B_Main" for the first weapon in
    // battle or "Pos_N_Sub" for the second at rest.
    const auto column = [&](const char* what) { return Format("{0}_{1}_{2}", what, isBattle ? "B" : "N", slot == 0 ? "Main" : "Sub"); };
    const auto vector = [&](const char* what) { return ZelkorUtil::ToVector3(IES::GetVec3(*stance, column(what), {})); };
    AttachmentInfo& info = weapon.Wish;
    info.parentName = stance->GetStringOrDefault(column("Dummy"));
    info.pos = vector("Pos"), info.rot = vector("Rotate"), info.scl = {1, 1, 1};
    // The size comes from the item and not from the stance. In battle the item's own turn also
    // replaces the stance's: a ModelRot of 90 gives {0, 0, -90}. BuildActorViaEquipItem follows
    // the same rule, so the two must change together.
    if (const auto item = info.className.empty() ? nullptr : GetClass("Item", info.className)) {
      const float scale = static_cast<float>(item->GetOrDefault("ModelScale"));
      info.scl = {scale, scale, scale};
      if (isBattle) info.rot = {0, 0, static_cast<float>(-item->GetOrDefault("ModelRot"))};
    }
    if (weapon.Object() && !weapon.IsLoading) Hang(weapon);  // else once it is there
  }
}

void Actor::PlayEmotion(Ptr<IES::IESClass> row) {
  // A missing row and a row without a clip both end here, before anything is touched. This also
  // makes it sound to use row further down.
  const Str clip = row ? row->GetStringOrDefault("Animation") : Str("");
  const auto animator = ModelController();
  if (clip.empty() || !animator || !animator->Controls()) return;
  const bool loops = row->GetBoolOrDefault("Loop");
  const Str state = loops ? "emotion_loop" : "emotion";
  // If the length of the clip cannot be found, 1 second is taken.
  const float length = LengthOfState ? LengthOfState(animator->Controls()->Name, clip) : 0;
  // The clip is put into one of two shared states, "emotion" or "emotion_loop", under a name that
  // begins with emotionPrefix. If that fails, the animation, speed and face stay as they were.
  if (!ChangeAnimationClip(state, Format("{0}{1}", emotionPrefix, clip), length > 0 ? length : 1, loops)) return;
  PlayAnimation(state);
  animationSpeed = 1;
  ShowFace(*row);
}
void Actor::PlayEmotion(const Str& name) { PlayEmotion(GetClass("Emotion", name)); }
void Actor::StopEmotion() {
  // Goes back to standing: "std" in town, "astd" elsewhere. The face is reset even if there is no
  // animator.
  const auto animator = ModelController();
  PlayAnimation(animator && animator->Is(Parameters::ISINTOWN) ? "std" : "astd");
  ResetFaceLook();
}

void Actor::PlayBuffAnimation(const ClientLib::BuffInstance& buff, BuffAnimState state) {
  // The name of the state is also the name of the column. A buff without that column changes
  // nothing, and an earlier buff's animation is still followed by GoOnWithBuff.
  const Str column = Format("{0}", state);
  if (!buff.ContainsKey(column)) return;
  going_.BuffState = buff.GetStringOrDefault(column);
  going_.BuffNext = buff.GetStringOrDefault("AnimNameAtDuration");
  PlayAnimation(going_.BuffState, false);
}
// An animation that a buff has begun goes on as long as the buff, unless the actor does something else by then.
void Actor::GoOnWithBuff() {
  const auto animator = going_.BuffState.empty() ? nullptr : ModelController();
  if (!animator) return;
  // A share above 1 means that the state has run through. While it still runs there is nothing to
  // do. If another state plays, the buff's is forgotten and BuffNext is not started.
  const bool isOver = animator->IsPlaying(Sym(going_.BuffState)) && animator->Share() > 1;
  if (!isOver && animator->IsPlaying(Sym(going_.BuffState))) return;
  // Cleared before BuffNext is played, so that the follow-up starts once and later calls return at
  // the top.
  going_.BuffState = "";
  if (isOver && !going_.BuffNext.empty()) PlayAnimation(Str(going_.BuffNext), false);
}

void Actor::Dead(Vector3 direction) {
  PlayAnimation("dead");
  // Without a direction the actor falls where it stands. Otherwise the aim is measured from
  // look_.Place, and speed and time are set back so that Slide begins afresh.
  if (direction == Vector3()) return;
  going_.SlideTo = look_.Place + direction;
  going_.SlideSpeed = {};
  going_.SlideTime = 0;
  going_.HasSlid = true;
}
void Actor::Slide() {
  constexpr float kSmooth = .05f, kEnd = .1f;
  if (!going_.HasSlid || going_.SlideTime >= kEnd) return;
  // For .1 seconds the actor follows its aim smoothly, then it is set exactly on it. With .04
  // seconds a call, the third call reaches .12 and does so. Later calls change nothing, but
  // HasSlid stays set for EndSlide.
  going_.SlideTime += Time::deltaTime();
  Vector3& place = Object().LocalPosition;
  place = going_.SlideTime >= kEnd ? going_.SlideTo : Follow(place, going_.SlideTo, going_.SlideSpeed, kSmooth, Time::deltaTime());
}
void Actor::EndSlide() {
  // Undoes the slide once, as the exchange clears the mark. Only x and z go back to look_.Place;
  // the height stays as it is now.
  if (std::exchange(going_.HasSlid, false)) Object().LocalPosition = {look_.Place.x, Object().LocalPosition.y, look_.Place.z};
}

void Actor::PlayFootstep(const Str& state) {
  constexpr const char* kTable = "GroundMaterial";
  if (state.empty() || !IES::IESTableManager::Contains(kTable)) return;
  const Vector3 place = Object().Position();
  // The remainder turns 255 into 0 and leaves smaller values alone, so places without a ground are
  // looked up as MaterialID 0.
  const int32_t ground = ZoneBuilder::GetMaterialMapValue(place) % 255;  // 255 is the ground of all places that have none
  const auto table = IES::IESTableManager::GetTable(kTable);
  Str material = "Default";
  for (const Ptr<IES::IESClass> row : table->GetByCategory("Material"))
    if (row->GetIntOrDefault("MaterialID") == ground) material = row->GetStringOrDefault("MaterialName", material);
  // First the rows for this ground and this kind of step, then those of "Default". If neither has
  // one, the step is silent.
  IES::RowList rows = table->GetBySubCategory(material, state);
  if (rows.empty()) rows = table->GetBySubCategory("Default", state);
  for (const Ptr<IES::IESClass> row : rows) {
    // The sound plays even if effects are not shown. Effects are scattered by up to .2 along x and
    // z, drawn anew for both.
    PlaySound(row->GetStringOrDefault("SoundName"), place, 1, true);
    const auto near = [] { return static_cast<float>(Util::RAND::Range(-.2, .2)); };
    if (IsShowEffect())
      EffectSystem::Create(row->GetStringOrDefault("EffectName"),
                           {.Position = place + Vector3{near(), 0, near()}, .Layer = isMovieActor ? kMovieLayer : kLayer});
  }
}
void Actor::PlayStampEffect() {
  const auto root = ModelRoot();
  if (!root) return;
  // There is one stamp at a time: the earlier one is given back before the next is made, and also
  // if effects are off by now. The new one is turned by the camera's angle about y, or not at all
  // without a camera.
  EffectSystem::Return(std::exchange(going_.Stamp, {}));
  const auto camera = Camera::Main();
  if (IsShowEffect())
    going_.Stamp = EffectSystem::Create(look_.StampEffect, {.Position = root->Position() + Vector3{0, .05f, 0},
                                                            .Rotation = {0, camera ? AnglesOf(camera->Object().Rotation()).y : 0, 0}});
}
void Actor::PlayDeadParts() {
  // Uses the name and scale that WearPreset has read from the row; the effect was reserved there.
  const float scale = look_.DeadPartsScale;
  EffectSystem::Create(look_.DeadParts,
                       {.Position = Object().Position(), .Scale = {scale, scale, scale}, .Layer = isMovieActor ? kMovieLayer : kLayer});
}
