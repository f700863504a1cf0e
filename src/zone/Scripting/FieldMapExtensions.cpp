/*
 * Creates field objects through the engine's factory and hands them to a map, and keeps the
 * counters that lead to a field boss. Each adder gets a table row, builds the object with Create,
 * sets its place or faction, and ends in Add, which turns the map's refusal into a log entry. The
 * counters are stored twice by their setters: in FieldBossInfo, which the logic here reads, and in
 * a map property. Raising the count does not change the phase; for that NextSPKPhase has to be
 * called afterwards.
 */
#include "zone/Scripting/FieldMapExtensions.h"

#include <algorithm>

#include "base/Numbers.h"
#include "data/IES/GUID.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "data/IES/TryGet.h"
#include "foundation/Logger/Log.h"
#include "rules/GameCommon/ZoneExceptions.h"
#include "zone/Combat/FocFieldCharMove.h"
#include "zone/Contracts/FOCreationSettings.h"
#include "zone/Contracts/FieldBossData.h"
#include "zone/Contracts/FieldMapCheatData.h"
#include "zone/Contracts/Messages/MapMessages.h"
#include "zone/Contracts/NoticeHelper.h"
#include "zone/Contracts/SkillUseInfo.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Objects/FieldObjectFactory.h"
#include "zone/Objects/FocFieldItem.h"

namespace ZoneServerLib::FieldMapExtensions {

using Logger::Log::Error;

static void Require(FieldMap& map, Ptr<IESClass> baseClass) {
  if (!map.GetEngine()) throw InvalidOperationError("Could not find GameEngine instance");
  if (!baseClass) throw InvalidOperationError("Could not find BaseClass");
}

static std::shared_ptr<FieldObject> Create(FieldMap& map, std::string_view typeName, Ptr<IESClass> baseClass,
                                           Ptr<FOCreationSettings> settings = {}) {
  Require(map, baseClass);
  return map.GetEngine()->FieldObjectFactory().Create(typeName, IES::GUIDGroup::CreateHandleTemporary(), baseClass, settings);
}

// Catches AddFieldObjectException alone; other exceptions reach the caller. `operation` becomes
// the source name in the log.
static Ptr<FieldObject> Add(FieldMap& map, FieldObject& fo, std::string_view operation, Ptr<EnteredMapMessage> msg = {}) {
  try {
    map.AddFieldObject(&fo, msg);
  } catch (const AddFieldObjectException& error) {
    Error(operation, "{0}", error.what());
  }
  return &fo;
}

Ptr<FieldObject> AddFieldObject(FieldMap& map, std::string_view typeName, Ptr<IESClass> baseClass, const PosInfo& startPos,
                                Ptr<FOCreationSettings> settings) {
  constexpr std::string_view kName = "AddFieldObject";
  const auto& [pos, angle] = startPos;
  // Create checks this again, but the error below already reads the row's name.
  Require(map, baseClass);
  // X and Z span the ground and Y is the height, so the log shows X and Z.
  if (pos.HasInvalidPolyId()) {
    Error(kName, "StartPos has Invalid PolyId(ClassName: {0}, Pos: {1}, Map: {2})", baseClass->ClassName(),
          Format("{0}, {1}", pos.Point.X, pos.Point.Z), map.ClassName());
    return nullptr;
  }
  const auto fo = Create(map, typeName, baseClass, settings);
  fo->Position(pos.Point2D());
  // Angle 0 looks along the positive x axis; other angles turn that unit vector.
  fo->LookDirection(Vec2(1, 0).RotateAngle(angle));
  // Without a navigator the object needs no height or polygon, so it is added with no message. An
  // "Npc" of that sort gets no Gen properties either.
  if (!fo->Navigator()) return Add(map, *fo, kName);
  if (typeName == "Npc") {
    // Records the place of creation apart from the current position, which is set above on its
    // own.
    fo->Set("GenAngle", angle);
    fo->Set("GenPos3dX", pos.Point.X);
    fo->Set("GenPos3dY", pos.Point.Y);
    fo->Set("GenPos3dZ", pos.Point.Z);
    fo->Set("GenPosPolyId", pos.PolyId);
  }
  // Position took a 2D point, so the height and the polygon id travel in this message.
  EnteredMapMessage message;
  message.posYToAdd = pos.Point.Y;
  message.polyIdToAdd = pos.PolyId;
  return Add(map, *fo, kName, &message);
}

// A null row makes Create throw, so Init below is not reached with one. Unlike AddFieldObject,
// this takes a bare 2D point and does not test for a polygon.
Ptr<FieldObject> AddFieldItem(FieldMap& map, int32_t itemClassId, Vec2 position) {
  const auto row = IES::IESTableManager::GetClass("Item", itemClassId);
  const auto fo = Create(map, "FieldItem", row);
  fo->Position(position);
  fo->Faction("Neutral");
  if (const auto item = fo->FieldItem()) item->Init(row);
  return Add(map, *fo, "AddFieldItem");
}

Ptr<FieldObject> AddFieldSkill(FieldMap& map, Ptr<FieldObject> owner, const SkillData& skillData, std::string_view skillObjectClassName,
                               const Ref<SkillUseInfo>& sui) {
  const auto row = IES::IESTableManager::GetClass("SkillObject", skillObjectClassName);
  // Tested before Create, which would throw for a null row instead of letting the caller go on
  // with null.
  if (!row) {
    Error("ZoneServerLib", "{0}.{1} - Skill Object of name '{2}' was not found", "FieldMap", "AddFieldSkill", skillObjectClassName);
    return nullptr;
  }
  FOCreationSettings settings;
  settings.Owner = owner;
  settings.SkillData = &skillData;
  settings.SkillUseInfo = sui;
  const auto fo = Create(map, "FieldSkill", row, &settings);
  fo->Faction("Neutral");
  return Add(map, *fo, "AddFieldSkill");
}

// Special monsters.

static const Sym kSPKPhase{"SPKPhase"}, kSPKCount{"SPKCount"}, kSPKMaxCount{"SPKMaxCount"}, kLastGenTime{"LastFieldBossGenTime"},
    kLastKillTime{"LastFieldBossKillTime"};

void AddSPKPacketProperty(FieldMap& map) {
  for (const Sym name : {kSPKPhase, kSPKCount, kSPKMaxCount, kLastGenTime, kLastKillTime}) map.AddPacketProperty(name.view());
}

void SetSPKPhase(FieldMap& map, int32_t phase, bool notice) {
  FieldBossData& boss = *map.FieldBossInfo();
  // Setting the current phase again leaves the property and the maximum as they are and sends no
  // notice.
  if (phase == boss.SPKPhase) return;
  boss.SPKPhase = phase;
  map.Set(kSPKPhase, phase);
  // The maximum belongs to the phase, so both change together.
  SetSPKMaxCount(map, boss.GetMaxCount(phase));
  if (notice && phase < boss.MaxPhase) NoticeHelper::SendNoticeBroadcast(&map, Format("FieldBoss_Phase{0}", phase));
}

void ResetSPKPhase(FieldMap& map) {
  FieldBossData& boss = *map.FieldBossInfo();
  // With SPKCountCheckReady off, the counting overload of SetSPKCount returns false until the flag
  // is set again.
  boss.SPKCountCheckReady = boss.Kill = false;
  SetSPKPhase(map, 1, false);
  // Done apart from the phase, because SetSPKPhase returns early if the map is in phase 1 already.
  // The kill time becomes the present time, as nothing is subtracted.
  SetSPKCount(map, 0);
  SetSPKLastKillTime(map, 0);
}

void NextSPKPhase(FieldMap& map) {
  const FieldBossData& boss = *map.FieldBossInfo();
  // With a limit of 100, a count of 99 stays in the phase, while 100 or 130 moves on by one phase.
  // The surplus 30 is dropped, since the count restarts at 0.
  if (boss.SPKCount < boss.GetMaxCount(boss.SPKPhase)) return;
  SetSPKPhase(map, boss.SPKPhase + 1, true);
  SetSPKCount(map, 0);
}

void SetSPKCount(FieldMap& map, int32_t count) {
  map.FieldBossInfo()->SPKCount = count;
  map.Set(kSPKCount, count);
}
void SetSPKMaxCount(FieldMap& map, int32_t maxCount) {
  map.FieldBossInfo()->SPKMaxCount = maxCount;
  map.Set(kSPKMaxCount, maxCount);
}
void SetSPKLastGenTime(FieldMap& map) {
  const double time = map.GetEngine()->Timestamp();
  map.FieldBossInfo()->LastGenTime = time;
  map.Set(kLastGenTime, time);
}
void SetSPKLastKillTime(FieldMap& map, double reduce) {
  // At an engine time of 1000, a `reduce` of 60 stores 940.
  const double time = map.GetEngine()->Timestamp() - reduce;
  map.FieldBossInfo()->LastKillTime = time;
  map.Set(kLastKillTime, time);
}

bool SetSPKCount(FieldMap& map, FieldObject& fo) {
  constexpr int32_t kUncountedPhase = 5;
  const FieldBossData& boss = *map.FieldBossInfo();
  if (map.GetEngine()->IsLocal() || !boss.FieldBossEnable || !boss.SPKCountCheckReady) return false;
  const auto row = IES::IESTableManager::TryGetClass("FieldBossSPK", map.ClassName());
  // An object with both tags is treated as a resource.
  const bool isResource = fo.HasTag(EFOTag::Resource);
  if (!row || (!isResource && !fo.HasTag(EFOTag::Npc))) return false;
  const auto lists = [&](const char* column, std::string_view name) {
    const auto list = GetStringArray(*row, column);
    return std::find(list.begin(), list.end(), name) != list.end();
  };
  if (!lists("SPKType", isResource ? "Collecting" : "MonsterKill")) return false;
  // True means that the map's phases concern this sort of object, not that the count rose: the
  // uncounted phase and classes outside the target list end here too.
  if (boss.SPKPhase == kUncountedPhase || !lists(isResource ? "CountTarget_Collection" : "CountTarget_Npc", fo.ClassName())) return true;
  // The cheat value is a percentage for kills: 100 adds 1 and 300 adds 3. A resource adds 1
  // whatever the cheat value is.
  SetSPKCount(map, boss.SPKCount + (isResource ? 1 : ToInt(map.CheatData()->MulSPKCount * 0.01)));
  return true;
}

}  // namespace ZoneServerLib::FieldMapExtensions
