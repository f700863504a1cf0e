// Commands that change the operator's character: levels, jobs, properties, titles, abilities.
#include <algorithm>

#include "base/Numbers.h"
#include "data/IES/IESObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Util/StringParserNew.h"
#include "services/WebGameService/Progress.h"
#include "services/WebGameService/StoredItem.h"
#include "wire/Packet/Message/Achievement.h"
#include "wire/Packet/Message/Character.h"
#include "wire/Packet/Message/DataObject.h"
#include "zone/Combat/AbilityInstance.h"
#include "zone/Combat/FocAbilityInventory.h"
#include "zone/Combat/FocJobInventory.h"
#include "zone/Combat/FocNavigator.h"
#include "zone/Combat/JobInstance.h"
#include "zone/Console/Cheats.h"
#include "zone/Contracts/FOCreationSettings.h"
#include "zone/Items/FamilyProperty.h"
#include "zone/Persistency/FocPersist.h"
#include "zone/Scripting/FieldMapExtensions.h"

namespace ZoneServerLib::Cheats {

using namespace Packet::Message;
using IES::IESTableManager::GetByCategory;
using IES::IESTableManager::GetClass;
using Logger::Log::Error;

namespace {

constexpr char kModule[] = "CheatHandlerModule";

// The "Exp" row of a level; null, and logged, if the table lacks it.
Ptr<IESClass> ExpRow(int32_t level, const char* error) {
  const auto row = GetClass("Exp", level);
  // The caller's text has one place, {0}, which takes the level. Callers skip their sync on null,
  // so a missing row leaves the experience as it was.
  if (!row) Error(kModule, error, level);
  return row;
}
// Characters don't share one column: the object's "ExpType" property holds the name of the column
// to read in the row.
int32_t CharExp(FieldObject& fo, const IESClass& row) { return row.GetIntOrDefault(fo.GetString("ExpType")); }

}  // namespace

// Levels and experience. An answer that refuses the command carries no sum.

ANSWER(levelup, IfSuccess, FocPersist) { self.SyncExpByWeb(answer.Item); }
// The new total is zero whatever sum the answer holds, so only its success matters.
ANSWER(levelreset, IfSuccess, FocPersist) { self.SyncExpByWeb(0); }
// The total comes from the table and not from the answer. For "setlevel 10" it is the sum in row
// 9, where level 9 ends and level 10 starts; "setlevel 500" is cut to 99 and reads row 98.
ANSWER(setlevel, Always, FocPersist) {
  // A row has the experience at which its level ends.
  const int32_t levelBefore = std::min(line.MustInt(1), 99) - 1;
  // Level 1 has no level before it, so it starts at zero; so does a zero or negative argument.
  if (levelBefore < 1) return self.SyncExpByWeb(0);
  if (const auto row = ExpRow(levelBefore, "setlevel error - not found exp : {0}")) self.SyncExpByWeb(CharExp(fo, *row));
}
// Leaves the character one point short of the end of its level: at level 12 that is the sum in row
// 12 minus 1. Above level 50 the row of level 50 is used.
ANSWER(setexp99, Always, FocPersist) {
  if (const auto row = ExpRow(std::min(fo.Level(), 50), "setExp99 error - not found exp : {0}")) self.SyncExpByWeb(CharExp(fo, *row) - 1);
}
// Resets the family's level as well as the character's experience. Without family properties only
// the character is reset, though the packet still goes out.
ANSWER(alllevelreset, IfSuccess, FocPersist) {
  PKS_ZC_FAMILY_PROPERTY_CHANGE change;
  change.Key = PKS_ZC_FAMILY_PROPERTY_CHANGE::Property::FAMILY_POINT;
  fo.SendPacket(change);
  if (auto family = fo.FamilyProps()) family->SetLevel(fo.Buffs(), 0, false);
  self.SyncExpByWeb(0);
}
// The factor is kept in the cheat data of the map, not on the operator, and is set at once, with
// no question to the service.
CHEAT(mulexp) {
  if (const auto map = fo.CurrentMap()) map->CheatData()->MulExp = line.Int(1);
}
CHEAT(muljobexp) {
  if (const auto map = fo.CurrentMap()) map->CheatData()->MulJobExp = line.Int(1);
}

// Jobs.

CHEAT(acquirejob) {
  const auto jobs = fo.JobInventory();
  const Str name = line.Text(1);
  const auto row = GetClass("Job", name);
  // Everything is checked before the service is asked: the job must exist in the table, must not
  // be held yet and must belong to the category of this job inventory.
  if (!jobs || jobs->Find(name) || !row || row->Category() != jobs->JobCategory()) return Error("CheatHandler", "AcquireJob fail");
  Ask<FocJobInventory>(fo, line, Always, [row](FieldObject&, FocJobInventory& self, const CheatAnswer& answer) {
    // Always lets refused answers through too, so the first object and its properties must be
    // there before a response is built from them.
    if (answer.Objs.empty() || answer.Objs[0].Props.IsNull()) return;
    // The answer is repacked as the response to a job acquisition, the form that OnAcquired takes,
    // along with the items that were created or changed.
    Web::AcquireJob::Response gain;
    gain.JobIESObject = Ref<WebGameService::Contracts::Models::Persistency::DbIESObject>::New(answer.Objs[0]);
    gain.CreateItems = answer.CreatedItems;
    gain.UpdateItems = answer.UpdatedItemsDic;
    self.OnAcquired(*row, gain);
  });
}
CHEAT(jobchange) {
  auto& jobs = *fo.JobInventory();
  // Only a job already held can match. Any other name ends the loop with nothing changed.
  for (const auto& job : jobs.Instances())
    if (job->ClassName() == line.MustText(1)) return (void)jobs.ChangeJob(job.get());
}
CHEAT(change_job) {
  auto& jobs = *fo.JobInventory();
  // Takes the first held job that isn't the current one. With jobs A and B the command swaps
  // between them; with a single job it does nothing.
  for (const auto& job : jobs.Instances())
    if (job.get() != jobs.CurrentJob()) return (void)jobs.ChangeJob(job.get());
}
// A sum of 0 is ambiguous: on success it is a real total and is applied, on failure it means that
// no sum came and is skipped. A sum other than 0 is applied either way.
ANSWER(joblevelup, Always, FocJobInventory) {
  if (answer.IsSuccess || answer.Item != 0) self.SyncJobExpByWeb(answer.Item);
}
ANSWER(setjobexp99, Always, FocJobInventory) {
  // The tier picks both the highest level and the column. A tier 1 job at level 12 reads row 10,
  // column "JobExp1"; a tier 2 job at level 25 reads row 25, column "JobExp2". One less than that
  // sum is set.
  const int32_t tier = self.CurrentJob()->GetIntOrDefault("JobTier", 1), cap = tier == 1 ? 10 : 30;
  const int32_t level = std::min(self.CurrentJob()->JobLevel(), cap);
  if (const auto row = ExpRow(level, "setJobExp99 error - not found exp : {0}"))
    self.SyncJobExpByWeb(row->GetIntOrDefault(Format("JobExp{0}", tier)) - 1);
}
CHEAT(jobs) {
  for (const auto& job : fo.JobInventory()->Instances()) Logger::Log::Info("CheatHandler", "{0}", job->ClassName());
  const auto tester = GetClass("StaticNpc", "job_testman");
  // The NPC is put exactly where the operator stands, which takes a navigator for the position and
  // polygon. Without one, or without the table row, the command only logs the job names.
  if (auto navigator = fo.Navigator(); tester && navigator)
    FieldMapExtensions::AddFieldObject(*fo.CurrentMap(), "StaticNpc", tester, {{navigator->AgentPos(), navigator->PolyId()}});
}

// Properties.

static bool IsZonesOwn(const Str& name) { return name == "HP" || name == "MP" || name == "Exp"; }

// What a formula decides nobody sets.
static bool IsRefused(const FieldObject& target, const CheatLine& line, const Str& name) {
  // True means that the caller must stop; the refusal is already logged by then.
  if (!target.IES()->IsCP(name)) return false;
  Error("CheatHandler", "{0} error - a formula decides this value : {1}", line.Command, name);
  return true;
}
// A template, so that a number reaches Set as a number and a text as a text.
template <class Value>
static void SetProperty(FieldObject& target, const Str& name, const Value& value) {
  target.Set(name, value);
  if (name == "Exp") target.Level();  // now, as its change has many effects, which mustn't depend on when a formula reads it
}

CHEAT(addproperty) {
  const Str name = line.MustText(1);
  int32_t amount = 0;
  // Text that is no number, or an amount of 0, ends the command before the service is asked. A
  // negative amount is let through and subtracts.
  if (!TryParse(line.MustText(2), amount) || amount == 0) return;
  if (IsRefused(fo, line, name)) return;
  // Captures copies, as it may run only when the answer comes. The old value is read at that
  // moment too, so changes made in between are kept: 100 that has become 120 gives 130 for an
  // amount of 10.
  const auto add = [name, amount](FieldObject& owner) { SetProperty(owner, name, owner.GetIntOrDefault(name) + amount); };
  // HP, MP and Exp change at once without the service; other properties wait for its answer,
  // whatever that says.
  if (IsZonesOwn(name)) return add(fo);
  Ask<FocPersist>(fo, line, Always, [add](FieldObject& owner, auto&, auto&) { add(owner); });
}
CHEAT(changeproperty) {
  const Str name = line.MustText(1);
  // The words are the command, the property, the value and, as an optional fourth, the handle of
  // another object on the map. Without the handle the operator is the target.
  const auto find = [line](FieldObject& owner) {
    return line.Words.size() > 3 ? owner.CurrentMap()->GetFieldObject(line.MustInt(3)) : Ptr<FieldObject>(&owner);
  };
  // A target that isn't found doesn't stop the command here; the same search is made again in
  // `change`, which then does nothing.
  if (const auto target = find(fo); target && IsRefused(*target, line, name)) return;
  // Looks the target up afresh instead of keeping the pointer, because it may have left the map by
  // the time the answer comes.
  const auto change = [line, name, find](FieldObject& owner) {
    const auto found = find(owner);
    if (!found) return;
    auto& target = *found;
    // A number is tried first, so "12" is set as a number and only other input as text. A value
    // equal to the present one isn't set again, which spares the effects of a change.
    if (int32_t number; TryParse(line.Text(2), number)) {
      if (target.GetIntOrDefault(name) != number) SetProperty(target, name, number);
    } else if (const Str& text = line.MustText(2); target.GetStringOrDefault(name) != text) {
      SetProperty(target, name, text);
    }
  };
  // Decided by the property's name alone, so HP of another object given by handle is also changed
  // at once.
  if (IsZonesOwn(name)) return change(fo);
  Ask<FocPersist>(fo, line, Always, [change](FieldObject& owner, auto&, auto&) { change(owner); });
}
// A property that the job lacks counts as 0, so adding 5 sets it to 5.
ANSWER(addjobproperty, Always, FocJobInventory) {
  auto& job = *self.CurrentJob();
  job.Set(line.Text(1), job.GetIntOrDefault(line.Text(1)) + line.MustInt(2));
}
ANSWER(changejobproperty, Always, FocJobInventory) {
  if (const auto job = self.CurrentJob()) job->Set(line.Text(1), line.MustInt(2));
}
CHEAT(changefaction) { fo.Faction(line.Text(1)); }

// Titles.

static void SendTitles(FieldObject& fo, const Seq<int32_t>& titles) {
  PKS_ZC_CHARACTERTITLE packet;
  packet.Titles = titles;
  fo.SendPacket(packet);
}
ANSWER(learnchartitle, IfSuccess, FocPersist) { SendTitles(fo, {answer.Item}); }
ANSWER(learnallchartitle, IfSuccess, FocPersist) { SendTitles(fo, answer.Items); }

// Abilities.

ANSWER(resetability, Always, FocAbilityInventory) {
  // Walks a copy, because RemoveAbility changes the list that Abilities returns.
  for (const auto& ability : std::vector(self.Abilities())) self.RemoveAbility(ability->ClassId());
}
ANSWER(ownabilitymaxlevel, Always, FocAbilityInventory) {
  for (const auto& ability : std::vector(self.Abilities())) self.UpdateAbility(ability->ClassId(), ability->GetIntOrDefault("MaxLevel", 1));
}
CHEAT(setability) {
  const int32_t classId = line.MustInt(1), level = line.MustInt(2);
  Ask<FocAbilityInventory>(fo, line, IfSuccess, [=](FieldObject& owner, FocAbilityInventory& self, const CheatAnswer&) {
    // A level of 0 or less takes the ability away, and no packet about learning is sent.
    if (level < 1) return self.RemoveAbility(classId);
    self.UpdateAbility(classId, level);
    PKS_ZC_LEARN_ABILITY learned;
    learned.classId = classId;
    learned.nextLevel = level;
    learned.levelUpSuccess = true;
    owner.SendPacket(learned);
  });
}

// All abilities of the jobs, each at the first level that a job names for it.
static void LearnAllOf(FieldObject& fo, const CheatLine& line, const Seq<Str>& jobNames) {
  // Ordered by ability id, and TryAdd keeps the first entry, so an ability reached through several
  // skills or jobs appears once.
  OrderedMap<int32_t, int32_t> levels;
  const auto learn = [&](const IES::RowList& abilities, const Str& job) {
    for (const auto& ability : abilities) {
      const auto condition = IES::GetStringArray(*ability, "ActivateJobCondition");
      // An ability counts if no job is given, if it names no jobs at all, or if it names this one.
      if (job.IsNull() || condition.empty() || condition.Contains(job))
        levels.TryAdd(ability->ClassId(), ability->GetIntOrDefault("MaxLevel", 1));
    }
  };
  for (const Str& job : jobNames) {
    // The way from job to ability is indirect: the job's skill slots name skills, and each skill
    // names a category of abilities. A slot whose skill is not in the table, or has no category,
    // adds nothing.
    for (const auto& slot : GetByCategory("SkillSlot", job)) {
      const auto skill = GetClass("Skill", slot->GetStringOrDefault("SkillName"));
      const Str category = skill ? skill->GetStringOrDefault("AbilityCategory") : "";
      if (!category.empty()) learn(GetByCategory("Ability", category), job);
    }
    // Abilities filed under the job itself are taken without a look at their condition, hence the
    // null job name.
    learn(GetByCategory("Ability", job), {});
  }
  // Two lists in step: abilities 101 at level 5 and 205 at level 3 become "101,205" and "5,3".
  // Both come from one walk over the map, so positions match.
  std::string ids, values;
  for (const auto& [id, level] : levels) {
    ids += (ids.empty() ? "" : ",") + std::to_string(id);
    values += (values.empty() ? "" : ",") + std::to_string(level);
  }
  // The service gets a newly built line with the ids and levels, not the words typed. The answer's
  // handler applies its own copy of the same levels, so both sides agree.
  Ask<FocAbilityInventory>(fo, {line.Command, {line.Command, ids, values}}, IfSuccess,
                           [levels](FieldObject&, FocAbilityInventory& self, const CheatAnswer&) {
                             for (const auto& [id, level] : levels) self.UpdateAbility(id, level);
                           });
}
CHEAT(jobabilitymaxlevel) { LearnAllOf(fo, line, {fo.JobInventory()->CurrentJob()->ClassName()}); }
CHEAT(jobcategoryabilitymaxlevel) {
  // Collects the jobs of the operator's own category whose "Create" flag is set, held or not.
  Seq<Str> jobs{empty};
  for (const auto& job : GetByCategory("Job", fo.JobInventory()->JobCategory()))
    if (job->GetBoolOrDefault("Create")) jobs.Add(job->ClassName());
  LearnAllOf(fo, line, jobs);
}

}  // namespace ZoneServerLib::Cheats
