/*
 * Tries out scripts on a live test map and logs what fails. RunValidator holds the common course:
 * a map is opened, after a short wait InitTargetInfo places a target and the users of skills, and
 * then each engine update leads to one Step. The buff check puts one buff after another on the
 * target, the checks for fellows and jobs let their characters use skills again and again, and the
 * one for skill objects works through a queue and ends. Objects are remembered by handle and
 * looked up anew in each step.
 */
#include "zone/Scripting/ScriptRunValidators.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <set>

#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "data/IES/PropertyDictionaryView.h"
#include "foundation/Logger/Log.h"
#include "rules/GameCommon/SkillData.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/FocSkillCaster.h"
#include "zone/Combat/FocSkillInventory.h"
#include "zone/Combat/FocStanceManager.h"
#include "zone/Combat/SkillData.h"
#include "zone/Combat/SkillInstance.h"
#include "zone/Contracts/Messages/BattleMessages.h"
#include "zone/Contracts/SkillPropertyInfo.h"
#include "zone/Contracts/SkillUseInfo.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Items/FocFellow.h"
#include "zone/Items/FocFellowAbilityInventory.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Maps/FieldMapManager.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Scripting/ScriptUtil.h"

namespace ZoneServerLib::Modules::ScriptValidator {

using GameCommon::CasterState;
using IES::IESTableManager::GetClass;
using IES::IESTableManager::GetTable;
using Logger::Log::Error;
using Logger::Log::Warn;

static constexpr std::string_view kSkills = "ValidateSkillScripts";

static bool Contains(const Str& text, std::string_view part) { return text.view().find(part) != std::string_view::npos; }

// None if the data has no such table.
static IES::RowList RowsOf(std::string_view tableName) {
  const auto table = IES::IESTableManager::Contains(tableName) ? GetTable(tableName) : nullptr;
  return table ? table->Rows() : IES::RowList();
}
static IES::RowList RowsOf(std::string_view tableName, const Str& category) {
  const auto table = IES::IESTableManager::Contains(tableName) ? GetTable(tableName) : nullptr;
  return table ? table->TryGetByCategory(category) : IES::RowList();
}

// Gives the user all abilities of the category that the skill's row names. An underscore stands
// for no category, and is also the default for a row without the column.
static void GiveAbilities(FieldObject& user, const IESClass& skill) {
  const Str category = skill.GetStringOrDefault("AbilityCategory", "_");
  auto abilities = user.FellowAbilityInventory();
  if (category == "_" || !abilities) return;
  for (const auto row : RowsOf("Ability", category)) abilities->ForceToAddAbility(user, row->ClassName());
}

void RunValidator::OnAdded(GameEngine& engine) {
  // Set before the subscriptions, since OpenMap, which runs from the AfterInit callback, needs the
  // engine.
  engine_ = &static_cast<GameEngine&>(engine);
  afterInit_ = engine.AfterInit.Subscribe([this] { EngineOnAfterInit(); });
  afterUpdate_ = engine.AfterUpdate.Subscribe([this](double elapsedSeconds) { EngineOnAfterUpdate(elapsedSeconds); });
}

void RunValidator::OpenMap(int32_t zoneId) { map_ = engine_->FieldMapManager().GetOrInitFieldMapForTest(zoneId); }

void RunValidator::EngineOnAfterUpdate(double elapsedSeconds) {
  // The map is held weakly, so the validator doesn't keep it alive and does nothing once it is
  // gone.
  const auto map = map_.lock();
  if (!map || isDone_) return;
  if (!isReady_) {
    totalTime_ += elapsedSeconds;
    if (totalTime_ > 2 && InitTargetInfo(*map)) {
      map->Update(0.01);
      isReady_ = true;
    }
    return;
  }
  // No step is taken while the target isn't on the map, or while a validator that needs a client
  // has none there.
  const auto target = map->GetFieldObject(target_);
  if (target && (!NeedsClient() || map->AnyClient())) Step(*map, *target);
}

// Puts the target at the same value for both coordinates and stores its handle, by which later
// updates find it. On failure the result is null and the handle stays as it was.
Ptr<FieldObject> RunValidator::CreateTarget(FieldMap& map, double place, bool isStrong) {
  ScriptLib::Util::Properties properties;
  if (isStrong) properties = {{Sym("MaxHP"), 100000}, {Sym("HP"), 100000}, {Sym("LifeTime"), 10000}, {Sym("MP"), 100000}};
  const auto target = ScriptLib::Util::CreateNPC(map, "scarecrow", {place, place}, 0, 10000, properties);
  if (!target) return nullptr;
  target_ = target->Handle();
  return target;
}

Ptr<FieldObject> RunValidator::Summon(FieldMap& map, FieldObject& target, Vec2 position, int32_t jobClassId, int32_t stanceClassId,
                                      const Str& faction) {
  // These properties and the model below are passed by address and end with this method, so they
  // can be used only during the call that summons.
  IES::PropertyDictionaryView properties{{"MaxHP", 100000},     {"HP", 100000},    {"AttackPower", 1}, {"Level", 100},
                                         {"BaseMoveSpeed", 10}, {"HealPower", 10}, {"LifeTime", 10000}};
  GameCommon::FieldObjectModelInfo model;
  model.Customize = "3;1;1;hair_m_bob;common_brown";
  model.Gender = 1;
  model.JobClassId = jobClassId;
  model.StanceClassId = stanceClassId;
  const auto user =
      map.AddSummonFieldObject(&target, GetClass("Npc", "ShinobiBunshin"), position, target.LookDirection(), &properties, &model);
  if (!user) return nullptr;
  // An empty faction leaves the one that the summoned object came with.
  if (!faction.empty()) user->Faction(faction);
  return user;
}

// Aims the skill at the target before adding it to the inventory. Null if the skill can't be made,
// the user has no inventory or the inventory refuses the skill, so a result also proves that there
// is an inventory.
std::shared_ptr<SkillInstance> RunValidator::GiveSkill(FieldObject& user, FieldObject& target, std::string_view skillName) const {
  const auto skill = SkillFactory::CreateInstance(*engine_, skillName);
  auto skills = user.SkillInventory();
  if (!skill || !skills) return nullptr;
  skill->TargetHandle(target.Handle());
  skill->Position(target.Position());
  return skills->AddSkill(skill, false) ? skill : nullptr;
}

// Moves a caster that is charging on to Shot. The steps for fellows and jobs call this first and
// then pass over a caster whose state isn't None.
void RunValidator::ReleaseCharge(FieldObject& user) {
  if (auto caster = user.SkillCaster(); caster && caster->LevelOfCharge > 0) caster->CasterState(CasterState::Shot);
}

// Buffs.

void BuffScriptValidator::EngineOnAfterInit() {
  std::set<Str> scripts;
  for (const auto row : RowsOf("Buff")) {
    const Str category = row->Category();
    // Takes one buff for each distinct script. The categories are tested first, so an excluded row
    // doesn't use up its script: if an Extend row and a later ordinary row share one, the later
    // row is still taken.
    if (category != "Extend" && category != "SystemBuff" && category != "MetaBuff_DiffuseDebuff" &&
        scripts.insert(row->GetStringOrDefault("Script")).second)
      buffNames_.push_back(row->ClassName());
  }
  OpenMap(40010);
}

bool BuffScriptValidator::InitTargetInfo(FieldMap& map) {
  const auto target = CreateTarget(map, 1, false);
  if (!target) return false;
  target->Faction("Law");
  if (auto stances = target->StanceManager()) stances->ChangeStance(1011);
  Summon(map, *target, target->Position() + Vec2(1, 1), 1011, 1011);
  return true;
}

void BuffScriptValidator::Step(FieldMap&, FieldObject& target) {
  if (buffNames_.empty() || !target.Buffs()) return;
  // One buff for each step, round and round: with three names, index 3 gives 3 % 3 = 0, the first
  // again. The test for an empty list above keeps the divisor from being 0. The index moves on
  // before the attempt, so a buff that throws doesn't hold up the next.
  const Str name = buffNames_[index_++ % buffNames_.size()];
  try {
    AddBuffMessage message;
    message.buffName = name;
    message.buffLevel = 1;
    message.applyChance = 100;
    message.applyType = "Force";
    Scripting::BuffHelper::Add(&target, &target, message);
  } catch (const std::exception& error) {
    Error("ScriptValidator", "{0}, Buff Name : {1}", error.what(), name);
  }
}

// Skills of fellows.

bool FellowSkillScriptValidator::InitTargetInfo(FieldMap& map) {
  const auto target = CreateTarget(map, 0.5, true);
  if (!target) return false;
  const auto rows = RowsOf("Skill");
  const auto count = std::ranges::count_if(rows, [](const auto& row) { return Contains(row->Category(), "Skill_Fellow_Active"); });
  std::set<Str> skills;
  for (const auto row : RowsOf("Fellow")) {
    const auto active = GetStringArray(*row, "ActiveSkills");
    // The test for an empty list has to come before the first skill is read. Fellows that share
    // their first active skill are represented by one of them.
    if (Contains(row->Category(), "Extends") || Contains(row->Category(), "Fellow_Achievement") || active.empty() ||
        !skills.insert(active[0]).second)
      continue;
    const Str name = row->GetStringOrDefault("SpawnName");
    if (!GetClass("Npc", name)) continue;
    // Spreads the fellows on a circle of radius 5 around the target. With a count of 8, the third
    // fellow has 2π * 2 / 8, a quarter turn, and stands at (0, 5). The maximum avoids a division
    // by 0.
    const double angle = 2 * std::numbers::pi * static_cast<double>(fellows_.size()) / static_cast<double>(std::max<int64_t>(count, 1));
    const auto npc = ScriptLib::Util::CreateNPC(map, name, target->Position() + Vec2(5 * std::cos(angle), 5 * std::sin(angle)), 0, 1,
                                                {{Sym("Stamina"), 1000}, {Sym("OwnerHandle"), target->Handle()}});
    if (!npc) continue;
    auto& fellow = *npc;
    if (const auto component = fellow.Fellow()) component->SetOwner(target->Handle());
    if (auto abilities = fellow.FellowAbilityInventory())
      for (const auto& [ability, rank] : GetStringIntDictionary(*row, "Abilities")) abilities->ForceToAddAbility(fellow, ability);
    fellow.LookDirection(target->Position() - fellow.Position());
    fellow.ChaseTarget(target);
    // Emptied so that the skill under test is the only one.
    if (auto inventory = fellow.SkillInventory()) inventory->Clear();
    // The reference is used only in the next line, before another fellow is added and could move
    // the elements. A fellow without its skill stays in the list, and Step passes over it.
    Tester& tester = fellows_.emplace_back(Tester{name, fellow.Handle()});
    if (GiveSkill(fellow, *target, active[0])) tester.Skills.push_back(active[0]);
  }
  return true;
}

void FellowSkillScriptValidator::Step(FieldMap& map, FieldObject&) {
  for (Tester& tester : fellows_) {
    const auto fellow = map.GetFieldObject(tester.Handle);
    if (!fellow || tester.Skills.empty()) continue;
    ReleaseCharge(*fellow);
    if (fellow->CasterState() != CasterState::None) continue;
    try {
      // The inventory exists, since a listed skill was accepted by it in GiveSkill.
      fellow->SkillInventory()->ForcedUseSkill(tester.Skills[0]);
      ++tester.Index;
    } catch (const std::exception& error) {
      Error(kSkills, "{0}", error.what());
    }
  }
}

// Skills of jobs.

bool PcSkillScriptValidator::InitTargetInfo(FieldMap& map) {
  const auto target = CreateTarget(map, 0.1, true);
  if (!target) return false;
  std::vector<Ptr<FieldObject>> users;
  if (GetClass("Npc", "ShinobiBunshin"))
    for (const auto job : RowsOf("Job")) {
      if (Contains(job->Category(), "Extends") || Contains(job->Category(), "Stock")) continue;
      const auto sets = RowsOf("StanceSet", job->GetStringOrDefault("StanceCategory"));
      // The size is tested before the first row is read. A job with fewer than two stance sets
      // counts as invalid and is left out with a warning.
      const auto stance = sets.size() < 2 ? nullptr : GetClass("Stance", sets[0]->GetStringOrDefault("Stance1"));
      if (!stance) {
        Warn("CreateJobs", "{0} - stance invalid", job->ClassName());
        continue;
      }
      const auto user = Summon(map, *target, target->Position(), job->ClassId(), stance->ClassId());
      if (!user) continue;
      // Filled together with jobs_, so that one index fits both lists in the loop below.
      users.push_back(user);
      jobs_.push_back({job->ClassName(), user->Handle()});
    }
  // A second loop, because the angle needs the final number of users: of four, the second stands a
  // quarter turn on, at (0, 5) from the target.
  for (size_t i = 0; i < users.size(); ++i) {
    FieldObject& user = *users[i];
    const double angle = 2 * std::numbers::pi * static_cast<double>(i) / static_cast<double>(users.size());
    user.Position(user.Position() + Vec2(5 * std::cos(angle), 5 * std::sin(angle)));
    user.ChaseTarget(target);
    if (auto inventory = user.SkillInventory()) inventory->Clear();
    for (const auto slot : RowsOf("SkillSlot", jobs_[i].Name)) {
      const Str name = slot->GetStringOrDefault("SkillName");
      if (name == "Taglio" || name == "Hiding" || name == "BunshinNoJutsu" || name == "Ritirarsi") continue;
      if (!GiveSkill(user, *target, name)) {
        Warn("SetSkillsForJobs", "{0} - skill instance invalid", slot->ClassName());
        continue;
      }
      const auto skill = GetClass("Skill", name);
      // Other skills stay in the inventory but aren't used by Step.
      if (!Contains(skill->Category(), "Skill_PC_Active")) continue;
      jobs_[i].Skills.push_back(name);
      GiveAbilities(user, *skill);
    }
  }
  return true;
}

void PcSkillScriptValidator::Step(FieldMap& map, FieldObject& target) {
  // Set anew before each round, so that the damage of earlier rounds doesn't add up.
  target.Set("HP", 1000000);
  for (Tester& tester : jobs_) {
    const auto user = map.GetFieldObject(tester.Handle);
    if (!user || tester.Skills.empty()) continue;
    ReleaseCharge(*user);
    if (user->CasterState() != CasterState::None) continue;
    // Each user goes through its own skills in turn, beginning again after the last.
    const Str& name = tester.Skills[tester.Index % tester.Skills.size()];
    try {
      if (!user->TryUseSkillOnTarget(target.Handle(), GetClass("Skill", name)->ClassId()))
        Warn(kSkills, "{0} : {1} - FAILED", tester.Name, name);
      // A refused skill is logged and passed over too; after an exception the index stays where it
      // is.
      ++tester.Index;
    } catch (const std::exception& error) {
      Error(kSkills, "{0}", error.what());
    }
  }
}

// Skill objects.

void SkillObjectScriptValidator::EngineOnAfterInit() {
  std::set<Str> scripts, chosen;
  std::vector<std::pair<Str, Str>> all;
  for (const auto row : RowsOf("Skill")) {
    const auto objects = GetStringArray(*row, "SkillObject");
    if (objects.empty() || row->Category() == "Skill_PC_Active_Fellow_JobDungeon") continue;
    all.emplace_back(row->ClassName(), objects[0]);
    const auto object = GetClass("SkillObject", objects[0]);
    if (object && scripts.insert(object->GetStringOrDefault("Script")).second) chosen.insert(row->ClassName());
  }
  for (const auto& entry : all)
    if (chosen.contains(entry.second)) skills_.push_back(entry);
  OpenMap(10005);
}

bool SkillObjectScriptValidator::InitTargetInfo(FieldMap& map) {
  const auto target = CreateTarget(map, -1, false);
  if (!target) return false;
  // The target isn't a strong one, so this buff is what protects it during the run.
  Scripting::BuffHelper::Add(target, "Invulnerable", {.applyType = "Force", .overrideProps = {{"LifeTime", 10000}}});
  const auto user = Summon(map, *target, target->Position() + Vec2(1, 1), 102, 1101, "Law");
  // Still true without a user, because false would make RunValidator repeat the setup and place
  // another target. Step then finds no user and does nothing.
  if (!user) return true;
  user->ChaseTarget(target);
  user_ = user->Handle();
  return true;
}

void SkillObjectScriptValidator::Step(FieldMap& map, FieldObject& target) {
  const auto user = map.GetFieldObject(user_);
  if (!user || skills_.empty()) return;
  // Copies the entry, since the next line destroys the original. Taking it off before the attempt
  // means that a skill that throws isn't tried twice.
  const auto [name, objectName] = skills_.front();
  skills_.pop_front();
  Logger::Log::Debug("_targetObject", "TargetObject HP : {0} // Used Skill : {1}", target.HP(), name);
  // Declared outside the try block so that it can be removed below even after an exception.
  std::shared_ptr<SkillInstance> skill;
  try {
    const auto row = GetClass("Skill", name);
    GiveAbilities(*user, *row);
    skill = GiveSkill(*user, target, name);
    if (skill) {
      const auto numbers = Ref<SkillPropertyInfo>::New(skill->GetUse());
      const auto use = Ref<SkillUseInfo>::New();
      use->CreateIndex = index_;
      use->GroundPos = target.Position();
      use->StartDir = user->LookDirection();
      use->MainTargetHandle = target.Handle();
      use->StartPos = user->Position();
      // Places the skill object on the map directly, without going through the user's caster.
      if (!map.AddFieldSkill(user, row, numbers, objectName, use)) Warn(kSkills, "{0} - Failed", objectName);
      ++index_;
    }
  } catch (const std::exception& error) {
    Error(kSkills, "{0}, Skill Name : {1}", error.what(), name);
  }
  // Stands after the try block, so that the run also ends when the last entry throws. From then on
  // RunValidator takes no more steps.
  if (skills_.empty()) {
    Logger::Log::Info(kSkills, "SkillObject Scripts Validated");
    isDone_ = true;
  }
  // Skill and abilities are taken away again, so that the next entry starts without them.
  if (skill) user->SkillInventory()->RemoveSkill(*skill);
  if (auto abilities = user->FellowAbilityInventory()) abilities->ForceToClearAbilities();
}

}  // namespace ZoneServerLib::Modules::ScriptValidator
