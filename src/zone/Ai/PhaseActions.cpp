// A boss's actions within a phase: buffs, hate, minions, the choice of skills, and moves.
// Skills are only reserved here; the combat tasks use them.
#include <algorithm>
#include <cfloat>

#include "base/Text.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/RAND.h"
#include "zone/Ai/Phases.h"
#include "zone/Ai/TargetInfo.h"
#include "zone/Ai/Walks.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/FocAggro.h"
#include "zone/Combat/SkillInstance.h"
#include "zone/Maps/FieldMap.h"

namespace BehaviorLib::BehaviorLibrary {

namespace {

namespace BuffHelper = ZoneServerLib::Scripting::BuffHelper;

// Each task does one step of a boss's phase, driven by properties on the NPC or by the phase's
// table row. What has to last between calls, such as the phase already handled, the next index or
// the last buffs, is kept on the blackboard under the keys below. Tasks with nothing to do mostly
// return Success, so that the tree goes on. The skill tasks hand a name to ReserveSkill, and the
// two moves start a walk and return Running until the NPC stands still.
constexpr char kLogger[] = "BehaviorLibrary_Reboot";
const Sym kBuffSetPhase{"BuffSetPhase"}, kLastBuffSet{"LastBuffSet"}, kAddBuffSet{"AddBuffSet"}, kSummonWave{"SummonWave"},
    kSummonRange{"SummonRange"}, kEncounterPhase{"EncounterSkillPhase"}, kSkillIndex{"SkillIndex"}, kRunAway{"RunAway"};

}  // namespace

// Buffs.

// Replaces the buffs of the last phase by the new phase's "BuffSet".
NPC_TASK(BTSet_BuffSet, ACTION("Reboot")) {
  const Str phase = PhaseOf(npc), lastPhase = npc.GetStringOrDefault(kBuffSetPhase);
  if (!lastPhase.empty() && lastPhase == phase) return Success;
  npc.Set(kBuffSetPhase, phase);
  const auto buffs = GetStringIntDictionary(npc, "BuffSet");
  const auto lifeTimes = GetIntArrayOrDefault(npc, "BuffSetLifeTime");
  // Has to be read before the key is overwritten below, or the buffs of the last phase could no
  // longer be found.
  const auto last = Util::StringParserNew::ToStringArraySafe(npc.GetStringOrDefault(kLastBuffSet));
  if (!buffs.empty() && buffs.size() != lifeTimes.size())
    Logger::Log::Error("BTSet_BuffSet", "Length of BuffList and BuffListLifeTime Dismatch: {0}({1})", npc.ClassName(),
                       npc.GetStringOrDefault("Name"));

  Seq<Str> names(empty);
  for (const auto& [name, level] : buffs) {
    // Taken before the name is added, so it is the index of this buff's life time. Buffs beyond
    // the end of the life times get none.
    const size_t i = names.size();
    names.Add(name);
    // Removed first, so that a buff found in both phases starts afresh. If the wanted level is
    // still there afterwards, nothing is added. Levels below 1 are added as 1.
    BuffHelper::TryRemove(&npc, name);
    if (npc.BuffLevel(name) != level)
      BuffHelper::Force(npc, &npc, name, std::max(level, 1), i < lifeTimes.size() ? std::optional(lifeTimes[i]) : std::nullopt);
  }
  npc.Set(kLastBuffSet, Format("{{{0}}}", Join(",", names)));
  // After a change from {A,B} to {B,C}, only A is removed here; B was renewed above.
  for (const Str& name : last)
    if (!names.Contains(name)) BuffHelper::TryRemove(&npc, name);
  return Success;
}

// Adds one buff of a list to others or to the boss itself.
NPC_TASK(BTSet_BuffAdd, ACTION("Reboot")) {
  static PhaseKeys indices("_BTSet_BuffAdd");
  const auto buffs = GetStringIntDictionary(npc, kAddBuffSet);
  if (!npc.IsAlive() || buffs.empty()) return Success;
  // The index is stored under a key for the phase, so each phase goes through the list on its own.
  const Sym key = indices[PhaseOf(npc)];
  const int32_t count = static_cast<int32_t>(buffs.size());
  const Str type = npc.GetStringOrDefault("AddBuffType"), target = npc.GetStringOrDefault("AddBuffTarget");
  int32_t index = npc.GetIntOrDefault(key);
  if (type == "random") {
    index = Util::RAND::RangeInt(0, count - 1);  // the upper bound is exclusive, so the last one is never drawn
  } else if (type == "rotation" && index >= count) {
    index = 0;
  } else if (type == "lastplay" && index >= count) {
    index = count - 1;
  }
  // With 3 buffs, "rotation" sends 0, 1, 2, 0 and "lastplay" 0, 1, 2, 2. Types without a rule
  // above go through the list once; from index 3 on, the next line sends nothing.
  npc.Set(key, index + 1);
  if (index < 0 || index >= count) return Success;
  const auto buff = std::next(buffs.begin(), index);
  const auto send = [&](Ptr<FieldObject> fo) { BuffHelper::Force(npc, fo, buff->first, buff->second); };
  if (target == "self") {
    send(&npc);
  } else if (target == "minions") {
    for (const auto minion : GetMinions(npc)) send(minion);
  } else if (target == "aggro") {
    if (const auto enemy = npc.GetHighestAggroTarget()) send(enemy);
  } else if (target == "enemies") {
    for (const auto enemy : npc.EnumerateFieldCharByRelation(10, "Enemy")) send(enemy);
  }
  return Success;
}

// Hate.

// Gives another target the highest aggro.
NPC_TASK(BTSet_ChangeHighestAggroTarget, ACTION("Reboot")) {
  constexpr double kFactor = 1.65, kMaxAggro = 1e9;
  const auto table = npc.AggroTable();
  if (!table->AnyAggroBiggerThan(0)) return Success;
  const Str phase = PhaseOf(npc);
  const auto row = IES::IESTableManager::GetClass(kPhase, phase);
  if (!row) {
    Logger::Log::Error(kLogger, "ChangeAggroTarget Not Found BTSet ClassName : {0}", phase);
    return Success;
  }
  const Str kind = row->GetStringOrDefault("ChangeAggroTarget");
  if (kind.empty()) return Success;
  const bool isHighest = kind.view().starts_with("Highest");
  // "HighestHP" leaves "HP" after 7 letters, "LowestHP" after 6. The minimum keeps substr within a
  // shorter text, which then fails the test below and is logged. The view points into kind, which
  // has to live as long.
  const std::string_view what = kind.view().substr(std::min(kind.size(), isHighest ? size_t{7} : size_t{6}));
  if ((!isHighest && !kind.view().starts_with("Lowest")) || (what != "AttackPower" && what != "HP" && what != "Distant")) {
    Logger::Log::Error(kLogger, "ChangeAggroTarget Not Defined Type : {0}", kind);
    return Success;
  }

  const auto entries = table->GetTargetInfos();
  double best = isHighest ? 0 : DBL_MAX;
  int32_t chosen = 0;
  for (const auto entry : entries) {
    const auto fo = FindObject(npc, entry->Handle());
    if (!fo) continue;
    const double value = what == "Distant" ? npc.Position().SqrDistanceTo(fo->Position()) : fo->GetOrDefault(what);
    // Equal values don't replace the earlier choice. As "Highest" starts from 0, a target whose
    // value is 0 or less can't be chosen by it.
    if (isHighest ? value <= best : value >= best) continue;
    best = value;
    chosen = entry->Handle();
  }
  if (!chosen) return Success;
  // Repeated calls would raise it without end. At the limit the aggro of the others is lowered instead.
  const double aggro = std::min(table->GetMaxAggro() * kFactor, kMaxAggro);
  for (const auto entry : entries)
    if (entry->Handle() != chosen && entry->Aggro() > aggro / kFactor) table->SetAggro(entry->Handle(), aggro / kFactor);
  table->SetAggro(chosen, aggro);
  return Success;
}

NPC_TASK(BTSet_MinionWave, ACTION("Reboot")) {
  // A boss without both properties has no wave, which isn't an error.
  if (!npc.ContainsKey(kSummonWave) || !npc.ContainsKey(kSummonRange)) return Success;
  const auto range = GetDoubleRange(npc, kSummonRange);
  npc.CurrentMap()->CreateWaveAroundObj(npc.Handle(), npc.GetString(kSummonWave), {"Minion"}, range.min, range.max,
                                        {{"Level", npc.Level()}}, {{"OwnerHandle", npc.Handle()}, {"OwnerFaction", npc.Faction()}});
  return Success;
}

// Skills.

// Reserves the skill once in each phase.
NPC_TASK(BTSet_EncounterSkill, ACTION("Reboot")) {
  // While another skill is reserved, the phase isn't marked yet, so its encounter skill can still
  // get its turn later.
  if (IsThereReservedSkillExist(npc)) return Success;
  const Str phase = PhaseOf(npc), skill = npc.GetStringOrDefault("EncounterSkill");
  if (npc.GetStringOrDefault(kEncounterPhase) == phase) return Failure;
  // Marked even if the phase has no skill, so that later calls in this phase stop at the test
  // above.
  npc.Set(kEncounterPhase, phase);
  if (skill.empty()) return Failure;
  ReserveSkill(npc, skill);
  return Success;
}

// Reserves the next skill in turn that is ready.
NPC_TASK(BTSet_SkillSelect, ACTION("Reboot")) {
  if (IsThereReservedSkillExist(npc)) return Success;
  const auto skills = GetStringArray(npc, "SkillSetBT");
  const size_t start = static_cast<size_t>(std::max(npc.GetIntOrDefault(kSkillIndex), 0));
  // Tries each skill at most once, beginning at the stored index. With 3 skills and index 2 the
  // order is 2, 0, 1; if 2 is cooling down and 0 is ready, 0 is reserved and 1 stored. If none is
  // ready, the index stays and nothing is reserved.
  for (size_t i = 0, next = start; i < skills.size(); ++i) {
    if (next >= skills.size()) next = 0;
    const Str& name = skills[next++];
    if (npc.FindSkill(name)->GetRestCooldown(npc.Time_Total()) > 0) continue;
    npc.Set(kSkillIndex, static_cast<int32_t>(next));
    ReserveSkill(npc, name);
    break;
  }
  return Success;
}

NPC_TASK(BTSet_UseSkillRightAway, ACTION("Reboot")) {
  const Str skill = npc.GetStringOrDefault("DirectSkill");
  if (skill.empty()) return Success;
  // Unlike the other skill tasks, this one doesn't ask whether a skill is already reserved, and it
  // ends a walk first.
  if (npc.IsInMove()) npc.StopMove();
  ReserveSkill(npc, skill);
  return Success;
}

// Moves.

NPC_TASK(BTSet_AwayFromTarget, ACTION("Reboot")) {
  if (args.size() < 2) return Failure;
  // The arguments are the names of the properties with the range and the speed, not the values
  // themselves.
  const Sym rangeKey{args[0].GetString()}, speedKey{args[1].GetString()};
  if (!npc.ContainsKey(rangeKey) || !npc.ContainsKey(speedKey)) return Success;
  if (!npc.CurrentMap()) return Failure;
  if (!npc.AggroTable()) return Success;
  if (!resuming) {
    const auto range = GetDoubleRange(npc, rangeKey);
    Ptr<FieldObject> target;
    TryGetTargetAndSetAggro(npc, target);
    NavigationPoint dest;
    if (target && target->IsAlive() && TryGetNavPointAwayFromTarget(*target, npc, range.min, range.max, dest)) {
      // An interrupted earlier flight may have left its speed.
      BackToOriginalMoveSpeed(npc);
      SetMoveSpeedAs(npc, npc.Get("MoveSpeed"), npc.GetOrDefault(speedKey));
      MoveDestRequest request = GetMoveRequestCommon(npc, dest, range.min);
      request.OnComplete = [](FocFieldCharMove& m) { NpcOf(m).Set(kRunAway, false); };
      // Set before the walk starts, so that it can't overwrite the false that OnComplete sets at
      // the end.
      npc.Set(kRunAway, true);
      npc.Set("RunAwayStartPos", npc.Position().ToXmlString());
      StartWalk(npc, request);
      return Running;
    }
  }
  // Reached when resumed, or when there was no living target or no place to flee to. The original
  // speed returns only once the NPC has stopped.
  if (npc.IsInMove()) return Running;
  BackToOriginalMoveSpeed(npc);
  return Success;
}

NPC_TASK(BTSet_MoveToTarget, ACTION("Reboot")) {
  const auto map = npc.CurrentMap();
  if (!map) {
    Logger::Log::Error("BehaviorLibrary", "{0} ", "BTSet_MoveToTarget");
    return Failure;
  }
  const auto names = GetStringArray(npc, "MoveToObject");
  if (names.empty()) return Success;
  Ptr<FieldObject> nearest;
  double best = DBL_MAX;
  for (const auto fo : map->GetFieldObjects([&](FieldObject& each) { return names.Contains(each.ClassName()); }))
    if (const double distance = fo->Position().SqrDistanceTo(npc.Position()); distance < best) best = distance, nearest = fo;
  // The search also runs when resumed, so the task fails in the middle of a walk if no such object
  // is left on the map.
  if (!nearest) return Failure;
  if (resuming) return npc.IsInMove() ? Running : Success;
  // Stops short of the object's centre by the NPC's own radius: from (0,0) with radius 1, an
  // object at (10,0) gives (9,0).
  const Vec2 place = nearest->Position() - (nearest->Position() - npc.Position()).Normalize() * npc.Radius();
  NavigationPoint dest;
  if (!map->CalcNearNavPoint({place, 0}, dest) || dest.HasInvalidPolyId()) {
    Logger::Log::Error("BehaviorLibrary", "BTSet_MoveToTarget - Invalid GivenPos. {0}", npc.ToString());
    return Failure;
  }
  StartWalk(npc, GetMoveRequestCommon(npc, dest, 1));
  return Running;
}

}  // namespace BehaviorLib::BehaviorLibrary
