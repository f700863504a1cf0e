/*
 * Runs what dungeons have in common: the row's numbers are read at creation and checked at the
 * start, then come the phases, the end and the exit. Derived scripts drive it from their own
 * updates, usually with SetDungeonStart, then SetDungeonPhaseCount, then SetDungeonEnd or
 * IsEndReached. The current phase and its count are kept through the map, while the countdowns,
 * flags and the fellow's handle are the script's own. The countdowns count calls, not seconds.
 */
#include "zone/Scripts/Map/DungeonCommon.h"

#include <cmath>
#include <numbers>

#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/RAND.h"
#include "services/WebGameService/Dungeon.h"
#include "zone/Combat/BattleFunc.h"
#include "zone/Combat/FocJobInventory.h"
#include "zone/Contracts/NoticeHelper.h"
#include "zone/Items/FocFellow.h"
#include "zone/Maps/FieldMap_Dungeon.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Scripting/DungeonMapExtensions.h"
#include "zone/Scripting/ScriptUtil.h"

namespace ZoneServerLib::Scripting::Maps {

using namespace DungeonMapExtensions;

static constexpr std::string_view kLogger = "DungeonCommon";

void DungeonCommon::OnCreate(Ptr<FieldMap> self) {
  const auto map = self->AsDungeonMap();
  if (!map) return;
  // Phase 0 means not started. Phase and count are set before the row is looked up, so they are
  // there even without one.
  SetDungeonPhase(*map, 0);
  SetDungeonCountPerPhase(*map, 0);
  const auto row = map->DungeonClass();
  if (!row) return;
  map->Set("DungeonId", row->ClassName());
  map->Set("DungeonLevel", row->GetIntOrDefault("DungeonLevel"));
  // Entry 0 belongs to phase 1, so phase n is compared with entry n - 1.
  PhaseCountArray = GetIntArrayOrDefault(*row, "PhaseCountArray");
}

void DungeonCommon::OnEnter(Ptr<FieldMap> self, Ptr<FieldObject> player) {
  const auto map = self->AsDungeonMap();
  if (!map) return;
  const double angle = map->DungeonClass()->GetOrDefault("DungeonDirAngle") * std::numbers::pi / 180;
  // Degrees become radians, and the second part is negated: 90 degrees looks towards (0, -1).
  player->LookDirection({std::cos(angle), -std::sin(angle)});
}

void DungeonCommon::OnStart(Ptr<FieldMap_Dungeon> self) {
  const IESClass& row = *self->DungeonClass();
  const int32_t maxPlayer = row.GetIntOrDefault("MaxPlayer");
  // A dungeon for several parties needs room for at least two players, any other for exactly one.
  if (IsMutipleDungeon ? maxPlayer <= 1 : maxPlayer != 1) {
    Logger::Log::Warn(kLogger, "OnStart - incorrect maxPlayer : {0}", maxPlayer);
    self->FailedDungeon(DungeonEndType::Unknown, true);
  }
  if (!ClearType.empty() && row.GetStringOrDefault("ClearType") != ClearType) {
    Logger::Log::Error(kLogger, "OnStart - incorrect ClearType {0}", ClearType);
    self->FailedDungeon(DungeonEndType::Unknown, true);
  }
}

void DungeonCommon::OnAfterEndUpdate(Ptr<FieldMap_Dungeon> self, double) {
  // With 60, sixty calls pass and the next one makes the players leave. IsAfterEnd is tested
  // first, so the exit happens once.
  if (IsAfterEnd || AfterEndCount-- >= 1) return;
  IsAfterEnd = true;
  self->ExitDungeon();
}

bool DungeonCommon::SetDungeonStart(FieldMap& map) {
  if (IsStart) return true;
  // Counted down before the test: a StartCount of 1 starts with the first call, 3 with the third.
  if (--StartCount > 0) return false;
  SetDungeonPhase(map, 1);
  return IsStart = true;
}

bool DungeonCommon::SetDungeonPhaseCount(FieldMap_Dungeon& map) {
  const int32_t phase = GetDungeonPhase(map);
  // Done means that the phase has gone past the last entry. An empty array is done as soon as
  // phase 1 begins. The fellow is no longer looked after from here on.
  if (static_cast<int32_t>(PhaseCountArray.size()) < phase) return true;
  // Phase 0 has no entry, hence the first test. With {5, 3}, a count of 5 leads to phase 2 and a
  // count of 0, then 3 more lead to phase 3, and the next call returns true.
  if (phase > 0 && GetDungeonCountPerPhase(map) >= PhaseCountArray[phase - 1]) {
    IncreaseDungeonPhase(map);
    SetDungeonCountPerPhase(map, 0);
  }
  SetDungeonPhaseFellow(map);
  return false;
}

void DungeonCommon::SetDungeonPhaseFellow(FieldMap_Dungeon& map) {
  // The first check after Adopt is skipped, because the new fellow can't be found on the map yet
  // and could be taken for lost.
  if (DungeonFellowHandle < 1 || std::exchange(isFellowNew_, false)) return;
  const auto fellow = map.GetFieldObject(DungeonFellowHandle);
  const IESClass& row = *map.DungeonClass();
  const bool fades = row.ContainsKey("FadePhase");
  // From "FadePhase" on, the fellow is sent away, and its absence no longer matters.
  if (fades && GetDungeonPhase(map) >= row.GetInt("FadePhase")) {
    const auto players = map.GetFieldPlayer();
    if (fellow && !players.empty()) players[0]->RemoveAllAndSuicideTmpFellow();
  } else if (fellow ? !fellow->IsAlive() : fades) {
    // Before that phase a dead fellow fails the dungeon. One that has vanished from the map does
    // so only if the row has a "FadePhase".
    map.FailedDungeon(DungeonEndType::SupporterFellowDead, true);
  }
}

bool DungeonCommon::IsEndReached() {
  if (--EndCount > 0 || IsEnd) return false;
  return IsEnd = true;
}

void DungeonCommon::SetDungeonEnd(FieldMap_Dungeon& map) {
  if (IsEndReached()) map.ClearDungeon(DungeonClearReason::Normal, 0, true);
}

void DungeonCommon::SetRewardRank(FieldMap_Dungeon& map, int32_t rank) { map.Set("RewardRank", rank); }

// Ties a fellow to the player and to the script. The handle is what SetDungeonPhaseFellow watches,
// and the player's list is there so that the fellow can be dismissed with the player's other
// temporary ones.
void DungeonCommon::Adopt(FieldObject& pc, FieldObject& fellow) {
  if (const auto component = fellow.Fellow()) component->SetOwner(pc.Handle());
  DungeonFellowHandle = fellow.Handle();
  isFellowNew_ = true;
  pc.AddTmpFellowHandle(DungeonFellowHandle);
}

void DungeonCommon::CreateDungeonFellow(FieldMap_Dungeon& map, FieldObject& pc) {
  const IESClass& row = *map.DungeonClass();
  const Str name = row.GetStringOrDefault("SupportFellow");
  if (name.empty()) return;
  const auto fellow = ScriptLib::Util::CreateNPC(map, name, BattleFunc::GetRandomPosition(map, pc.Position(), 2),
                                                 row.GetOrDefault("DungeonDirAngle"), row.GetIntOrDefault("DungeonLevel"));
  if (fellow) Adopt(pc, *fellow);
}

int32_t DungeonCommon::CreateEventFellow(FieldMap_Dungeon& map, FieldObject& pc) {
  const auto row = map.DungeonClass();
  const auto names = row ? GetStringArray(*row, "EventSuppertFellow") : Seq<Str>(empty);
  if (names.empty()) return 0;
  // The upper bound is never drawn, so three names give 0 to 2.
  const int32_t index = Util::RAND::RangeInt(0, static_cast<int32_t>(names.size()));
  const auto jobs = pc.JobInventory();
  // A Scout with a chase target gets the fellow near that target, and closer than the others get
  // theirs.
  const auto target = jobs && jobs->JobCategory() == "Scout" ? pc.ChaseTarget() : nullptr;
  const Vec2 position = BattleFunc::GetRandomPosition(map, target ? target->Position() : pc.Position(), target ? 1.5 : 2);
  const auto fellow = ScriptLib::Util::CreateEventFellowNpc(pc, names[index], map.GetIntOrDefault("DungeonLevel") + 10, 1, position,
                                                            std::numeric_limits<int32_t>::max());
  if (!fellow) {
    Logger::Log::Error(kLogger, "fellow create fail - {0}, {1}", names[index], row->ClassName());
    return index;
  }
  Adopt(pc, *fellow);
  const auto notices = GetStringArray(*row, "EventFellowNoticeMsg");
  // The notices go by the same index as the names. The list may be shorter, and then that fellow
  // comes without one.
  if (index < static_cast<int32_t>(notices.size())) NoticeHelper::SendNoticeBroadcast(&map, notices[index]);
  return index;
}

Ptr<FieldObject> DungeonCommon::CreateBoss(FieldMap_Dungeon& map, std::string_view logger, std::string_view missing) {
  const IESClass& row = *map.DungeonClass();
  const Str name = row.GetStringOrDefault("BossName");
  // The name is checked first, so `missing` is logged only for an unknown NPC. The result can
  // still be null if creating it fails, and callers must test it.
  if (name.empty() || !IES::IESTableManager::GetClass("Npc", name)) {
    Logger::Log::Error(logger, missing, name);
    return nullptr;
  }
  const Vec3 position = GetVec3(row, "BossGenPos");
  // Only X and Z are used, as an NPC is placed by a flat position.
  return ScriptLib::Util::CreateNPC(map, name, {position.X, position.Z}, 0, row.GetIntOrDefault("DungeonLevel"));
}

}  // namespace ZoneServerLib::Scripting::Maps
