#include "frontend/hud/Blows.h"

#include <algorithm>
#include <cmath>

#include "client/Session/Client.h"
#include "client/Session/WorldClock.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "frontend/effects/CameraShakeManager.h"
#include "frontend/effects/DamageText.h"
#include "frontend/effects/EffectSystem.h"
#include "frontend/field/Agent.h"
#include "frontend/field/FieldObjectGenerator.h"
#include "frontend/hud/HudState.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Pool.h"
#include "frontend/rules/Voices.h"
#include "frontend/sound/SoundManager.h"
#include "rules/GameCommon/HitMaskUtil.h"

using namespace engine;
using enum GameCommon::HitType;
using GameCommon::HitType, GameCommon::operator|, GameCommon::HitMaskUtil::HasFlag;
using IES::IESTableManager::GetClass;

namespace {

constexpr const char* kReserved[] = {"hit",
                                     "effects/hit/melee|Melee_hit",
                                     "effects/hit/block|Block_hit",
                                     "effects/hit/critical|Critical_hit",
                                     "effects/hit/fire|Fire_hit",
                                     "effects/hit/ice|Ice_hit",
                                     "effects/hit/electro|Electro_hit",
                                     "effects/hit/earth|Earth_hit",
                                     "effects/hit/holy|Holy_hit",
                                     "effects/hit/dark|Dark_hit",
                                     "effects/hit/fire|Fire_Reinforce_hit",
                                     "effects/hit/ice|Ice_Reinforce_hit",
                                     "effects/hit/electro|Electro_Reinforce_hit",
                                     "effects/hit/earth|Earth_Reinforce_hit",
                                     "effects/hit/holy|Holy_Reinforce_hit",
                                     "effects/hit/dark|Dark_Reinforce_hit",
                                     "hit_poison",
                                     "eff_LuckyFinish"};

constexpr HitType kNoWound = MISS | DODGE | HEAL | MPHEAL | NODIGIT;

// A row of "HitTable" for each element, and the element that suffers more from it.
struct Element {
  HitType type;
  const char *name, *counters;
};
constexpr Element kElements[] = {{HOLY, "Holy", "Dark"}, {FIRE, "Fire", "Earth"},     {EARTH, "Earth", "Electro"}, {ICE, "Ice", "Fire"},
                                 {DARK, "Dark", "Holy"}, {ELECTRO, "Electro", "Ice"}, {POISON, "Poison", nullptr}};

struct Shake {
  const char* type;
  void (*start)(bool overwrite);
};
constexpr Shake kShakes[] = {{"One", CameraShakeManager::ShakeOne},
                             {"Power", CameraShakeManager::ShakePower},
                             {"Vibration", CameraShakeManager::ShakeVibration},
                             {"ZoomIn", CameraShakeManager::ShakeZoomIn}};

// One of a blow's numbers, as it falls due.
struct Event {
  const UI_DamageInfo& blow;
  const IES::IESClass& row;
  Agent& victim;

  bool Is(HitType type) const { return HasFlag(blow.hitType, type); }
  bool IsOfPlayer() const { return blow.attacker_handle == client().PlayerHandle; }
  bool IsOnPlayer() const { return blow.target_handle == client().PlayerHandle; }
  Str Action() const { return Is(OVERKILL) ? Str("Powerful") : row.GetStringOrDefault("ActionType"); }
  Str Defence() const { return victim.Info->GetStringOrDefault("DefenderAttribute"); }

  bool IsSeen() const {
    const ClientLib::FieldObject& fo = *victim.Info;
    if (!fo.IsAlive() && !Is(DEAD)) return false;
    return !fo.IsHiding() || fo.PartnerId == client().Player->PartnerId || !Is(HEAL | MPHEAL | DODGE | BLOCK | NODIGIT);
  }

  DamageNumber Number(int32_t amount) const {
    const bool isPlayer = victim.Idspace() == "PC", isNpc = victim.Idspace() == "Npc";
    DamageNumber number{.Value = amount,
                        .Size = IsOfPlayer() || IsOnPlayer() ? 1 : .8f,
                        .Place = victim.Position() + Vector3{0, .7f, 0},
                        .Type = blow.hitType,
                        .DefenderAttribute = Defence(),
                        .ActionType = Action()};
    if (Is(HEAL | MPHEAL)) {
      number.Tint = Is(HEAL) ? Color{0, 1, 0, 1} : amount < 0 ? Color{1, 0, 1, 1} : Color{0, 1, 1, 1};
      number.Size *= .8f;
    } else {
      number.Tint = isPlayer ? Color{1, 0, 0, 1} : Color{1, 1, 1, 1};
      number.Speed = 1.5f;
      number.Value = -amount;
    }
    if (Is(BLOCK)) {
      if (isNpc) number.Tint = {0, 0, .5f, 1};
      if (isPlayer) number.Tint = {.1f, .5f, 1, 1};
      number.Size *= .8f, number.SignSize = .8f, number.Speed = 1;
    } else if (Is(CRITICAL)) {
      if (isNpc) number.Tint = {1, .9215686f, .0156863f, 1};
      if (isPlayer) number.Tint = {.5f, 0, 0, 1};
      number.Size *= 1.25f, number.SignSize = .75f;
    }
    if (number.ActionType == "Powerful")
      number.Size *= 1.25f;
    else if (number.ActionType == "Express")
      number.Speed = 1.5f;
    if (Is(DOT)) number.Size *= .5f;
    number.Size = std::clamp(number.Size, .5f, 1.5f);
    return number;
  }

  // Plays what "HitTable" says of that kind of blow; a kind that it doesn't know is an effect itself. If `effect` replaces that, the sound
  // stays.
  void Hit(const Str& kind, std::string_view column, const Str& effect = "") const {
    const auto found = GetClass("HitTable", kind);
    Hit(found ? IES::GetStringString(*found, column) : IES::StringPair{kind, Str(column)}, effect);
  }
  void Hit(const IES::StringPair& looks, const Str& effect = "") const {
    if (looks.first.empty()) return;
    const auto sound = looks.second.empty() ? nullptr : GetClass("Sound", looks.second);
    victim.Hit(sound ? sound->GetStringOrDefault("SoundName") : Str(""), effect.empty() ? looks.first : effect, {.5f, .5f, .5f, 1},
               blow.attacker_handle, Is(DOT));
  }

  void ShowWound() const {
    const Str armor = victim.Info->GetStringOrDefault("ArmorType", "Default"), effect = row.GetStringOrDefault("HitEffectName");
    Str attack = row.GetStringOrDefault("AttackType", "Default");
    bool hasElement = false;
    for (const Element& element : kElements) {
      if (!Is(element.type)) continue;
      hasElement = true;
      const bool isCountered = element.counters && Defence() == element.counters;
      Hit(element.name, isCountered ? std::string_view("AttributeCounter") : std::string_view(armor));
    }
    if (!hasElement && attack == "Default") attack = Is(MELEE | SHOOT) ? "Slash" : Is(MAGIC) ? "Magic" : "Default";
    if (!hasElement || !effect.empty()) Hit(attack, armor, effect);
    if (blow.BoostConditionActive) {
      Hit(attack, "BoostByBuff");
      if (IsOfPlayer()) PraiseBoost();
    }
    if (Is(BLOCK))
      Hit({"effects/hit/block|Block_hit", "Block"});
    else if (Is(CRITICAL))
      Hit({"effects/hit/critical|Critical_hit", "GreatHit"});
  }

  // The fellow has a word for it, but not for each blow.
  static void PraiseBoost() {
    static constexpr const char* kVoice = "battle_fellow_boostbybuff";
    static double next = 0;
    if (Time::realtime() < next || SOUND::IsPlayingSystemVoice(kVoice)) return;
    next = Time::realtime() + 1;
    kit::CallAfter(1, [] { PlayMyFellowVoice(kVoice); });
  }

  void ShakeCamera() const {
    if (!IsOfPlayer() && !IsOnPlayer()) return;
    const Str type = row.GetStringOrDefault("CameraShakeType"), whose = row.GetStringOrDefault("CameraShakeTarget");
    if (!type.empty() && (whose == "all" || (whose == "self" && IsOfPlayer()) || (whose == "target" && IsOnPlayer()))) {
      for (const Shake& shake : kShakes)
        if (type == shake.type) shake.start(true);
    } else if (Is(CRITICAL)) {
      CameraShakeManager::ShakeCritical();
    } else if (Action() == "Powerful") {
      CameraShakeManager::ShakePowerFul();
    }
  }

  void Show(int32_t amount) const {
    if (!IsSeen() || !ShowNumber(Number(amount))) return;
    if (Is(DODGE)) SOUND::PlayPelbrinSound("Dodge", victim.Position());
    if (Is(kNoWound) || blow.damage < 1) return;
    ShowWound();
    ShakeCamera();
  }
};

// Its share of the blow. Each number of a wound is 1 at least, and together they are the whole.
int32_t TakeShare(UI_DamageInfo& blow, const IES::IESClass& row) {
  const int32_t least = blow.damage > 0 ? 1 : 0, whole = blow.damage - least * blow.hitCount;
  const int32_t share = blow.DamageEventList.empty() ? whole - blow.Told : static_cast<int32_t>(std::floor(row.Get("Ratio") * whole));
  blow.Told += share;
  return share + least;
}

// False once all of it was shown.
bool Step(UI_DamageInfo& blow) {
  const auto victim = FieldObjectGenerator::GetAgent(blow.target_handle);
  if (!victim || blow.DamageEventList.empty()) return false;
  if (blow.Buffering) {
    if (client().Clock->Shown() <= blow.UnscaledTime) return true;
    blow.Buffering = false;
    blow.UnscaledTime = Time::realtime();
  }
  const double elapsed = Time::realtime() - blow.UnscaledTime;
  for (size_t i = 0; i < blow.DamageEventList.size();) {
    const Ptr<IES::IESClass> row = blow.DamageEventList[i];
    if (elapsed <= row->Get("EventTime")) {
      ++i;
      continue;
    }
    blow.DamageEventList.RemoveAt(i);
    const int32_t amount = TakeShare(blow, *row);
    Event{blow, *row, *victim}.Show(amount);
  }
  return true;
}

}  // namespace

void ShowBlows() {
  if (!client().Player) return;
  std::erase_if(hudState().damageList, [](UI_DamageInfo& blow) { return !Step(blow); });
}
void ReserveBlowEffects() {
  for (const char* effect : kReserved) EffectSystem::Reserve(effect, 200);
}
