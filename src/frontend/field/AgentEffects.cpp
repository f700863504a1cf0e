// What is seen around an agent: what buffs do, blows, where it came from, and what its skills will need.
#include <algorithm>

#include "base/Format.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTable.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "data/IES/TryGet.h"
#include "engine/Curves.h"
#include "engine/Wait.h"
#include "frontend/effects/ClientUtil.h"
#include "frontend/effects/EffectLife.h"
#include "frontend/field/Agent.h"
#include "frontend/field/FieldObjectGenerator.h"
#include "frontend/field/ZoneBuilder.h"
#include "frontend/shell/ZelkorUtil.h"

using namespace engine;
using IES::IESTableManager::GetByCategory;
using IES::IESTableManager::GetClass;

namespace {

constexpr char kRegion[] = "indicator_circle01_enter_region";
constexpr const char* kPhases[] = {"Start", "Loop", "End"};

// By its job, by its own list, or by those of its behaviour: "Wolf" has "Wolf1", "Wolf2"...
std::vector<Str> SkillsOf(const ClientLib::FieldObject& fo) {
  // A player's skills come from the SkillSlot rows of the job class's category. Without a job
  // class or a category the list stays empty.
  std::vector<Str> skills;
  if (fo.IsPlayer()) {
    const Str slots = fo.JobClass ? fo.JobClass->GetStringOrDefault("SkillSlotCategory") : Str("");
    if (!slots.empty())
      for (const auto& slot : GetByCategory("SkillSlot", slots)) skills.push_back(slot->GetStringOrDefault("SkillName"));
    return skills;
  }
  // Others with a BehaviorTreeSet use its rows; those without one use the names in their own
  // SkillSet.
  std::string set(fo.GetStringOrDefault("BehaviorTreeSet"));
  if (set.empty()) {
    for (const auto& [name, level] : IES::GetStringIntDictionary(fo, "SkillSet")) skills.push_back(name);
    return skills;
  }
  // The number is dropped so that one member leads to the whole family: "Wolf3" becomes "Wolf",
  // then Wolf1, Wolf2 and so on are read up to Wolf9 or the first gap. A skill may turn up more
  // than once.
  std::erase_if(set, IsDigit);
  for (int32_t i = 1; i < 10; ++i) {
    const auto row = IES::IESTableManager::TryGetClass("BehaviorTreeSet", Format("{0}{1}", set, i));
    if (!row) break;
    // "{Bite:1}" names a skill with its level.
    for (const Str& entry : GetStringArray(*row, "SkillSetBT")) skills.push_back(Split(entry, ':')[0]);
  }
  return skills;
}

}  // namespace

// Goes from the skill to its SkillObject rows, and from each of those to the events of its
// EventName category. An unknown skill adds nothing. A name already in the list isn't added again,
// so one list can collect the effects of several skills.
void AddSkillEffects(const Str& skillName, std::vector<Str>& names) {
  const auto skill = skillName.empty() ? nullptr : GetClass("Skill", skillName);
  if (!skill) return;
  for (const Str& objectName : GetStringArray(*skill, "SkillObject")) {
    const auto object = GetClass("SkillObject", objectName);
    const Str events = object ? object->GetStringOrDefault("EventName") : Str("");
    if (events.empty()) continue;
    for (const auto& event : GetByCategory("SkillObjectEvent", events)) {
      const Str type = event->GetStringOrDefault("EventType");
      // The column depends on the event's type, and other types name no effect here.
      const char* column = type == "Effect" ? "EffectName" : type == "HitTime" || type == "HitFont" ? "HitEffectName" : nullptr;
      const Str name = column ? event->GetStringOrDefault(column) : Str("");
      if (!name.empty() && std::find(names.begin(), names.end(), name) == names.end()) names.push_back(name);
    }
  }
}

// The effects of a class's skills are looked for once.
void Agent::ReserveSkillEffects() {
  // Shared by all agents and kept as long as the program runs, by job name for players and by
  // class name for the rest.
  static OrderedMap<Str, std::vector<Str>> known;
  if (!actor || !actor->IsShowEffect() || ZoneBuilder::IsTown()) return;
  const Str name = Info->IsPlayer() ? Info->JobName() : Info->ClassName();
  if (!known.contains(name))
    for (const Str& skill : SkillsOf(*Info)) AddSkillEffects(skill, known[name]);
  // Reserving happens on each call, only the search is saved. The lookup also makes an empty entry
  // for a class without skills, so that isn't searched again either.
  for (const Str& effect : known[name]) EffectSystem::Reserve(effect);
}

void Agent::CreateSpawnEffect() { EffectSystem::Create("eff_spawn", {.Position = Position()}); }

void Agent::CreateRangeEffect() {
  // Range widens the circle along x and z only; its height stays 1.
  const float range = static_cast<float>(Info->GetIntOrDefault("Range"));
  range_ = EffectSystem::Create(kRegion,
                                {.Position = ClientUtil::GetGroundPosition(Position()), .Scale = {range, 1, range}, .IsAttached = true});
}

// Buffs: an effect as they begin, one that goes on, and one for their end, which is ready by then.

struct Agent::BuffEffects : Counted {
  // Tells the waiting routine of the End phase that it may show its effect. The map and the
  // phases' routines share this record, so it outlives its removal from the map.
  bool HasEnded = false;
  // Both arrays are indexed by phase as in kPhases: 0 Start, 1 Loop, 2 End.
  Ref<EffectSystem::EffectInstance> Effects[3];
  RoutineHandle Loading[3];
};

// With its end, only phases 0 and 1 are stopped, and the routine of phase 2 goes on, sees HasEnded
// and plays the last effect. Without it all three are cut off.
void Agent::End(BuffEffects& effects, bool withItsEnd) {
  effects.HasEnded = true;
  for (int phase = 0; phase < (withItsEnd ? 2 : 3); ++phase) {
    // The routine is stopped before its slot is emptied, or it could still put a new effect there
    // that nobody returns.
    effects.Loading[phase].Stop();
    EffectSystem::Return(std::exchange(effects.Effects[phase], {}), true);
  }
}

void Agent::ApplyBuffEffect(const ClientLib::BuffInstance& buff) {
  // Phase 1 reads the column "LoopEffect", for example. A buff with all three columns empty gets
  // no record.
  const auto name = [&buff](int32_t phase) { return buff.GetStringOrDefault(Format("{0}Effect", kPhases[phase])); };
  if (!actor || (name(0).empty() && name(1).empty() && name(2).empty())) return;
  Ref<BuffEffects>& effects = buffEffects_[buff.Handle];
  // The same handle again replaces the running effects without showing their end. The new record
  // starts with HasEnded false, which the old one could no longer offer.
  if (effects) End(*effects, false);
  effects = Ref<BuffEffects>::New();
  if (buff.GetBoolOrDefault("IsAttach"))
    actor->SetOffset(ZelkorUtil::ToVector3(IES::GetVec3(buff, "ActorPos", {})),
                     ZelkorUtil::ToVector3(IES::GetVec3(buff, "ActorScl", Util::Vec3{1, 1, 1})));
  // Keeps the record alive while the routines start, whatever happens to the map's entry that
  // `effects` refers to.
  const Ref<BuffEffects> own = effects;
  // All three phases start together, so the End effect can load while the buff still lasts.
  for (int32_t phase = 0; phase < 3; ++phase)
    if (!name(phase).empty())
      own->Loading[phase] = StartRoutine(ShowBuffEffect(this, own, phase, const_cast<ClientLib::BuffInstance*>(&buff)));
}

void Agent::RemoveBuffEffect(int32_t buffHandle) {
  const auto* found = buffEffects_.Find(buffHandle);
  if (!found) return;
  // `found` points into the map, so the record is taken out of it before the entry goes.
  const Ref<BuffEffects> effects = *found;
  buffEffects_.Remove(buffHandle);
  End(*effects);
}

// Where a buff's row wants the effect of that phase.
EffectSystem::Placed Agent::PlaceOf(const ClientLib::BuffInstance& buff, int32_t phase) const {
  // Needs an actor. Columns are put together from phase and property: the position of phase 1 is
  // in "LoopEffectPos".
  const bool isLoop = phase == 1;
  const auto column = [phase](const char* what) { return Format("{0}Effect{1}", kPhases[phase], what); };
  const auto vector = [&](const char* what, Util::Vec3 otherwise) {
    return ZelkorUtil::ToVector3(IES::GetVec3(buff, column(what), otherwise));
  };
  const auto number = [this](const Str& name, double otherwise) { return static_cast<float>(Info->GetOrDefault(name, otherwise)); };

  EffectSystem::Placed place{.Position = vector("Pos", {}), .Rotation = vector("Rot", {}), .Scale = vector("Scl", {1, 1, 1})};
  const Str dummy = buff.GetStringOrDefault(column("Dummy")), height = buff.GetStringOrDefault(column("Type"));
  place.Target = dummy.empty() ? nullptr : actor->ModelTransform(dummy);
  // Without a dummy, or when the model doesn't have it, the effect is placed relative to the
  // agent's own object.
  if (!place.Target) place.Target = &Object();
  // A loop is attached whatever the row says; the other phases are too unless their column says
  // no.
  place.IsAttached = isLoop || buff.GetBoolOrDefault(column("Attach"), true);
  place.HasOwnRotation = isLoop && Info->GetBoolOrDefault("LoopEffectAttachOnlyPos", true);
  place.Is2D = actor->Is2D();
  place.Layer = actor->Object().Layer;
  // Height comes from the agent's row: with a Height of 2, "Top" adds 2.2 and "Middle" adds 1 to
  // the row's own offset.
  if (height == "Top") place.Position.y += number("Height", 0) * 1.1f;
  if (height == "Middle") place.Position.y += number("Height", 0) * .5f;
  if (buff.GetBoolOrDefault("ApplyActorScale")) place.Scale = place.Scale * actor->Object().LocalScale.x;
  // The size is read from the agent's row, not the buff's: first the phase's own column, such as
  // "StartEffectSize", then ShapeSize, then 1.
  place.Scale = place.Scale * number(column("Size"), Info->GetOrDefault("ShapeSize", 1));
  return place;
}

Routine<Wait> Agent::ShowBuffEffect(Live<Agent> self, Ref<BuffEffects> effects, int32_t phase, Ref<ClientLib::BuffInstance> buff) {
  auto frame = Wait::Frame();
  const Str name = buff->GetStringOrDefault(Format("{0}Effect", kPhases[phase]));
  // Refers to the slot in the shared record, so End can take the effect away while this routine
  // waits.
  Ref<EffectSystem::EffectInstance>& effect = effects->Effects[phase];
  // Creating is tried again each frame for about five seconds while the effect isn't ready, and
  // given up early if it doesn't exist or the actor goes. The place is worked out anew each time,
  // as the agent may have moved.
  for (float waited = 0; self->actor && waited <= 5; waited += Time::deltaTime()) {
    effect = EffectSystem::Create(name, self->PlaceOf(*buff, phase));
    if (effect || EffectSystem::StateOf(name) == LoadState::NotFound) break;
    co_yield frame;
  }
  if (!effect || !effect->go) co_return;
  effect->lifeManager->SetParticleLooping(phase == 1);
  if (phase == 1 && buff->GetBoolOrDefault("IsAttach")) self->actor->SetAttachedDummyModelTransforms(effect->go.get());
  // Start and Loop are done once shown. The End effect stays hidden until HasEnded; if the buff
  // ended while it was loading, it plays at once.
  if (phase < 2) co_return;

  effect->reusable = false;
  effect->go->Active(false);
  while (!effects->HasEnded) co_yield frame;
  // The object may have been destroyed during the wait.
  if (!effect->go) co_return;
  effect->go->Active(true);
  effect->lifeManager->SetParticleLooping(false);
  effect->reusable = true;  // once it has ended, also if the agent is gone by then
  // An unattached effect was placed when the buff began, so it's moved to where its target stands
  // now.
  if (const auto place = self->PlaceOf(*buff, phase); !place.IsAttached) effect->go->Position(place.Target->ToWorld(place.Position));
  while (effect->IsPlaying()) co_yield frame;
  EffectSystem::Return(std::exchange(effect, {}));
}

// Blows. Others' are only heard and seen if the player wants to; their own always.
void Agent::Hit(const Str& soundName, const Str& effectName, const Color& glow, int32_t attackerHandle, bool isDot) {
  if (!actor) return;
  constexpr int32_t kOthers = 50;
  const auto attacker = FieldObjectGenerator::GetAgent(attackerHandle);
  const auto other = attacker ? attacker->actor.get() : nullptr;
  // A priority above 50 on either side makes the blow the player's own. Otherwise the settings of
  // both sides must allow it, or the victim's alone if the attacker has no agent.
  const bool isOwn = actor->priority > kOthers || (other && other->priority > kOthers);
  if (isOwn || (actor->IsPlaySound() && (!other || other->IsPlaySound()))) actor->PlaySound(soundName, Position(), isDot ? .5f : 1);
  if (isOwn || (actor->IsShowEffect() && (!other || other->IsShowEffect()))) {
    const auto dummy = actor->HitDummyTr();
    const Vector3 place = dummy ? dummy->Position() : actor->Object().Position();
    const float size = isDot ? .5f : 1;
    const auto effect = EffectSystem::Create(effectName, {.Position = place, .Scale = {size, size, size}, .Is2D = actor->Is2D()});
    // Turns the effect from the place of the blow towards the attacker.
    if (effect && effect->go && attacker) effect->go->Rotation(LookAlong(attacker->Position() - place));
  }
  // Happens even when neither sound nor effect was allowed.
  actor->hitDuration = .2f;
  actor->ColorizeBody(Colorize::Type::Additive, 0, glow, .1f, .1f, true);
}
