/*
 * Gives NPCs special behaviour from table rows: buffs for themselves, summons, and death after a
 * set time. Init copies a row into fields, and Update then tests the conditions and acts.
 * SummonGimmick splits its row into one checker per summon name; the checkers share the gimmick's
 * Timestemp, from which their delays are measured. Each checker remembers the handles of its
 * summons, so that Destroy can kill them and TargetLeaveMap can change the owner's HP when one of
 * them leaves.
 */
#include "zone/Ai/NpcGimmicks.h"

#include <algorithm>

#include "base/Errors.h"
#include "base/Format.h"
#include "base/Text.h"
#include "data/IES/IESClass.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/PropertyDictionaryView.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/StringParserNew.h"
#include "rules/GameCommon/Enums.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Contracts/FOCreationSettings.h"
#include "zone/Contracts/Messages/BattleMessages.h"
#include "zone/Contracts/NoticeHelper.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Scripting/FieldMapExtensions.h"

namespace ZoneServerLib::Components::NpcGimmick::Logic {

using GameCommon::ACTIONFSMSTATE;
using IES::IESTableManager::GetClass;
using namespace Util::StringParserNew;

// Conditions.

PartCondition PartCondition::Parse(std::string_view text) {
  const auto [sign, percent] = ToStringString(text);
  const auto* member = EnumInfoOf<ConditionSign>().Find(sign, true);
  // "lt:50" gives lt and 0.5. An unknown or missing sign becomes none, which Holds accepts for any
  // value.
  return {member ? static_cast<ConditionSign>(member->Value) : ConditionSign::none, ToIntOrDefault(percent) / 100.};
}

bool PartCondition::Holds(double value, double max) const {
  // With a maximum of 200 and a ratio of 0.5 the limit is 100: a value of 99 fulfils lt, 100 only
  // le, ge and eq. The comparison with eq is exact.
  const double limit = max * ratio;
  switch (sign) {
    case ConditionSign::lt:
      return value < limit;
    case ConditionSign::gt:
      return value > limit;
    case ConditionSign::le:
      return value <= limit;
    case ConditionSign::ge:
      return value >= limit;
    case ConditionSign::eq:
      return value == limit;
    case ConditionSign::ne:
      return value != limit;
    default:
      return true;
  }
}

// Buffs.

bool BuffGimmick::Init(Ptr<FieldObject>, Ptr<IESClass> info) {
  if (!info) return false;
  ClassName(info->ClassName());
  BuffName = info->GetStringOrDefault("BuffName");
  BuffLevel = info->GetIntOrDefault("BuffLevel", 1);
  SignHP = PartCondition::Parse(info->GetStringOrDefault("ActivateCondition_HP"));
  SignMP = PartCondition::Parse(info->GetStringOrDefault("ActivateCondition_MP"));
  GimmickActivationCount = info->GetIntOrDefault("GimmickActivationCount");
  ApplyType = info->GetStringOrDefault("ApplyType");
  return true;
}

bool BuffGimmick::Check(FieldObject& owner) const {
  // With a limit of 3 the buff is added at use counts 0, 1 and 2. Without a limit it is added
  // again at each update while both conditions hold.
  if (GimmickActivationCount != 0 && UseCount >= GimmickActivationCount) return false;
  return SignHP.Holds(owner.HP(), owner.MaxHP()) && SignMP.Holds(owner.MP(), owner.MaxMP());
}

void BuffGimmick::Activate(FieldObject& owner) {
  // Counted before the lookup, so a buff name without a row uses up the limit as well.
  ++UseCount;
  const auto buff = GetClass("Buff", BuffName);
  if (!buff) return;
  Messages::AddBuffMessage message;
  message.buffName = buff->ClassName();
  message.applyType = ApplyType;
  message.buffLevel = BuffLevel;
  Scripting::BuffHelper::Add(&owner, &owner, message);
}

void BuffGimmick::Update(Ptr<FieldObject> owner) {
  if (Check(*owner)) Activate(*owner);
}

// Summons.

using SummonChecker = SummonGimmick::SummonChecker;

// "{l:(3,0),w:(100,200)}"
static Seq<SummonChecker::Place> ParsePlaces(std::string_view text) {
  Seq<SummonChecker::Place> places(empty);
  // Each round takes the text up to the next closing bracket. In the example above, the first item
  // is "{l:(3,0)" and the second ",w:(100,200)"; the trim removes the brace and the comma before
  // the names, and the remaining "}" ends the loop.
  for (size_t end; (end = text.find(')')) != text.npos; text.remove_prefix(end + 1)) {
    const std::string_view item = text.substr(0, end + 1);
    const size_t colon = item.find(':');
    if (colon == item.npos) throw FormatError(Format("{0} has no name", item));
    places.Add({Trim(item.substr(0, colon), "{,; "), ToVec2(item.substr(colon + 1))});
  }
  return places;
}

// Sets the value to the list's i-th item; an empty list leaves it as it is.
template <class T, class Items>
static void Take(T& value, const Items& items, size_t i) {
  // Columns are matched to the summon names by index, so a list that isn't empty needs an item for
  // each name.
  if (!items.empty()) value = items[i];
}

bool SummonGimmick::Init(Ptr<FieldObject>, Ptr<IESClass> info) {
  if (!info) return false;
  ClassName(info->ClassName());
  // The default of -1 makes Update stop after its first successful checker.
  ConditionSuccessCount = info->GetIntOrDefault("ConditionSuccessCount", -1);
  const auto text = [&](const char* column) { return info->GetStringOrDefault(column); };
  const auto names = ToStringArraySafe(text("SummonNpcName")), notices = ToStringArraySafe(text("SummonNoticeMsg")),
             hp = ToStringArraySafe(text("ActivateCondition_HP")), deadEvents = ToStringArraySafe(text("SummonDeadEvent_HP"));
  const auto levels = ToIntArrayOrDefault(text("SummonLevel")), delays = ToIntArrayOrDefault(text("ActivateCondition_SummonDelay")),
             counts = ToIntArrayOrDefault(text("GimmickActivationCount"));
  const auto anchors = ParsePlaces(text("SummonAnchorPos")), attacks = ParsePlaces(text("AttackToPos"));
  const auto ignored = ToBoolArraySafe(text("IgnoreFirstDelay"));
  const Str targets = text("ActivateCondition_TargetName");
  const auto targetNames = targets.empty() ? Seq<Seq<std::pair<bool, Str>>>(empty) : ToBoolStringArray(targets);
  if (hp.size() > names.size() || deadEvents.size() > names.size()) throw FormatError("more conditions than summons");

  for (size_t i = 0; i < names.size(); ++i) {
    SummonChecker checker;
    checker.SummonNpcName = names[i];
    Take(checker.SummonLevel, levels, i);
    Take(checker.SummonAnchorPos, anchors, i);
    Take(checker.AttackToPos, attacks, i);
    Take(checker.SummonNoticeMsg, notices, i);
    Take(checker.ActivateCondition_SummonDelay, delays, i);
    Take(checker.IgnoreFirstDelay, ignored, i);
    Take(checker.ActivateCondition_TargetName, targetNames, i);
    Take(checker.MaxGimmickActivationCount, counts, i);
    if (!hp.empty()) checker.ActivateCondition_HP = PartCondition::Parse(hp[i]);
    if (!deadEvents.empty()) {
      // "sub:10" gives "sub" and 0.1, a tenth of the owner's maximum HP.
      const auto [kind, percent] = ToStringString(deadEvents[i]);
      checker.SummonDeadEvent_HP = {kind, ToIntOrDefault(percent) / 100.};
    }
    // One checker with target names is enough to turn the events on for the whole gimmick.
    if (!checker.ActivateCondition_TargetName.empty()) IsTargetEvent(true);
    m_summonCheckerList.push_back(checker);
  }
  return true;
}

void SummonGimmick::Update(Ptr<FieldObject> owner) {
  if (owner->HP() <= 0) return;  // a dead NPC's body stays on the map for a while
  int32_t successes = 0;
  for (auto& checker : m_summonCheckerList) {
    if (!checker.Check(*owner, Timestemp)) continue;
    checker.Activate(*owner, ClassName());
    // With a count of 2, the first success goes on to the next checker, and the second restarts
    // the delays and ends the round. If only one checker succeeds, Timestemp stays, so the delays
    // still run from the earlier time. With -1 or 0 the first success already ends the round.
    if (++successes < ConditionSuccessCount) continue;
    Timestemp = owner->Time_Total();
    break;
  }
}
void SummonGimmick::Destroy(Ptr<FieldObject> owner) {
  for (auto& checker : m_summonCheckerList) checker.Destroy(*owner);
}
void SummonGimmick::TargetEnteredMap(Ptr<FieldObject>, Ptr<FieldObject> target) {
  for (auto& checker : m_summonCheckerList) checker.TargetEnteredMap(*target);
}
void SummonGimmick::TargetLeaveMap(Ptr<FieldObject> owner, Ptr<FieldObject> target) {
  for (auto& checker : m_summonCheckerList) checker.TargetLeaveMap(*owner, *target);
}

bool SummonChecker::Check(FieldObject& owner, double timestamp) {
  if (MaxGimmickActivationCount != 0 && GimmickActivationCount >= MaxGimmickActivationCount) return false;
  if (!ActivateCondition_HP.Holds(owner.HP(), owner.MaxHP())) return false;
  // The present names are all from this list. With the entries (true, A) and (false, B), a present
  // A passes both tests, while a present B fails the first. With nobody present the loop holds
  // nothing back.
  for (const auto& [isWanted, name] : ActivateCondition_TargetName)
    for (const Str& present : m_targetNames)
      if ((present == name) != isWanted) return false;
  // Tested last, because the exchange uses up the one free pass: it must not be spent while
  // another condition still prevents the summon.
  if (ActivateCondition_SummonDelay == 0 || std::exchange(IgnoreFirstDelay, false)) return true;
  return owner.Time_Total() - timestamp >= ActivateCondition_SummonDelay;
}

static Vec2 PlaceOf(FieldObject& owner, const SummonChecker::Place& place) {
  // "l" adds the offset to the owner's position without regard to its look direction: (3,0) at
  // (10,5) gives (13,5).
  return place.first == "l" ? owner.Position() + place.second : place.second;
}

Ptr<FieldObject> SummonChecker::Summon(FieldObject& owner, IESClass& row, const PathFinder::NavigationPoint& place) const {
  // The settings only point to this view, so it has to outlive the call that creates the summon.
  IES::PropertyDictionaryView early{{"Level", SummonLevel}};
  FOCreationSettings settings;
  settings.OverridingPropertiesEarly = &early;
  const auto summon = FieldMapExtensions::AddFieldObject(*owner.CurrentMap(), "Npc", &row, {place, 0}, &settings);
  // The follow tasks find their owner by this handle.
  if (summon) summon->Set("OwnerHandle", owner.Handle());
  return summon;
}

void SummonChecker::Activate(FieldObject& owner, const Str& gimmick) {
  // Counted before anything can fail, so attempts without a row or a valid place also use up the
  // limit.
  ++GimmickActivationCount;
  const auto row = GetClass("Npc", SummonNpcName);
  if (!row) {
    Logger::Log::Error("Activate", "NpcGimmick.xml({0})가 소환하려고 했으나, Npc.xml{1}가 없음. There is no Npc that it could summon.",
                       gimmick, SummonNpcName);
    return;
  }
  const auto map = owner.CurrentMap();
  PathFinder::NavigationPoint place;
  if (!map || !map->CalcNearNavPoint({PlaceOf(owner, SummonAnchorPos), 0}, place, true))
    return Logger::Log::Error("Activate", "생성 위치 잘 못 됨. Nobody can stand where the gimmick summons.");
  const auto summon = Summon(owner, *row, place);
  if (summon) m_summons.push_back(summon->Handle());
  if (!SummonNoticeMsg.empty())
    Contracts::NoticeHelper::SendNoticeBroadcast(&owner, SummonNoticeMsg, {Format("[{0}:{1}]", row->Idspace(), row->ClassId())});
  if (!summon || AttackToPos.first.empty()) return;
  summon->SetBehavior("TestCommonHostile.xml");
  // The place is worked out now: with "l" it is relative to where the owner stands at this moment
  // and doesn't move along with it later. The outer braces of the format become literal ones
  // around the point.
  summon->Set("PatrolPoint", Format("{{{0}}}", PlaceOf(owner, AttackToPos).ToXmlString()));
}

void SummonChecker::Destroy(FieldObject& owner) {
  const auto map = owner.CurrentMap();
  if (!map) return;
  // Handles of summons that are no longer on the map find nothing and are skipped.
  for (const int32_t handle : m_summons)
    if (const auto summon = map->GetFieldObject(handle)) summon->SetStateTrigger(ACTIONFSMSTATE::DEAD);
}

void SummonChecker::TargetEnteredMap(FieldObject& target) {
  const Str name = target.ClassName();
  // Two objects of the same name add two entries, and TargetLeaveMap removes one at a time, so the
  // name counts as present until the last of them has left.
  for (const auto& condition : ActivateCondition_TargetName)
    if (condition.second == name) m_targetNames.push_back(name);
}

void SummonChecker::TargetLeaveMap(FieldObject& owner, FieldObject& target) {
  // Only this checker's own summons change the HP, and erasing the handle makes each do so once.
  // With "sub:10" and a maximum of 1000, an owner at 300 falls to 200; one at 100 reaches 0 and
  // dies.
  if (std::erase(m_summons, target.Handle())) {
    const auto& [kind, ratio] = SummonDeadEvent_HP;
    if (kind == "plus") {
      owner.HP(owner.HP() + owner.MaxHP() * ratio);
    } else if (kind == "sub") {
      owner.HP(owner.HP() - owner.MaxHP() * ratio);
      if (owner.HP() <= 0) owner.SetStateTrigger(ACTIONFSMSTATE::DEAD);
    }
  }
  const auto name = std::ranges::find(m_targetNames, target.ClassName());
  if (name != m_targetNames.end()) m_targetNames.erase(name);
}

// Timers.

bool TimerGimmick::Init(Ptr<FieldObject>, Ptr<IESClass> info) {
  if (!info) return false;
  ClassName(info->ClassName());
  RemoveFieldObject = info->GetBoolOrDefault("RemoveFieldObject");
  ActiveTime = info->GetOrDefault("ActiveTime");
  return true;
}

void TimerGimmick::Update(Ptr<FieldObject> owner) {
  // An NPC created at 100 with an ActiveTime of 30 is killed at the first update from 130 on.
  // Without the flag the time has no effect.
  if (RemoveFieldObject && owner->GetEngine()->Timestamp() - owner->GetOrDefault("CreatedTime") >= ActiveTime)
    owner->SetStateTrigger(ACTIONFSMSTATE::DEAD);
}

}  // namespace ZoneServerLib::Components::NpcGimmick::Logic
