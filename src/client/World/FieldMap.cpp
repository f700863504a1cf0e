/*
 * Runs what the current map does in each frame: the dungeon's steps, the quest regions, escorts
 * and effects around the player, and the check for objects that the player has come near. Update
 * drives it, dungeon first, and the rest waits until there is a player. The zone's reports pass
 * through LoadProperties into the map's own properties, where the dungeon code later reads the
 * phase and the steps that are due.
 */
#include "client/World/FieldMap.h"

#include "base/Numbers.h"
#include "base/Text.h"
#include "client/Control/AutoMode.h"
#include "client/Quests/ProgressChecker.h"
#include "client/Quests/QuestEffects.h"
#include "client/Quests/QuestLog.h"
#include "client/Session/Request.h"
#include "client/ViewModels/SanctumWar.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/StringParserNew.h"
#include "rules/GameCommon/Idspace.h"
#include "wire/Packet/Message/FieldObject.h"
#include "wire/Packet/Message/Quest.h"

namespace ClientLib {

using Packet::Message::PKS_CZ_QUEST_EVENT_CHECK;
using Packet::Message::PKS_ZC_FIELDMAP_IES_PROPERTY;

namespace {

constexpr double kRegionCheckTerm = 1;  // seconds

// Shared by all FieldMap objects, unlike the regions and escorts, which are members: each new map
// initializes it again with its own class name.
Quest::Common_QuestEffect questEffect;

}  // namespace

FieldMap::FieldMap(Ptr<IESClass> row, Client& client) : IESProxy(row, 0), client_(client) {
  regions_.Init(row->ClassName());
  escorts_.Init(row->ClassName());
  localRegions_.Init(row->ClassName());
  questEffect.Init(row->ClassName());
}

bool FieldMap::IsDungeon() const { return client_.IsDungeon(); }

void FieldMap::Update(double deltaTime) {
  if (IsDungeon()) UpdateDungeon(deltaTime);
  if (!client_.Player) return;
  UpdateQuest(deltaTime);
  UpdateRegionCheck(deltaTime);
}

void FieldMap::OnRemove() {
  regions_.OnFieldMapRemoved(client_);
  escorts_.OnFieldMapRemoved(client_);
  localRegions_.OnFieldMapRemoved(client_);
  questEffect.OnFieldMapRemoved(client_);
}

// Needs a player, which Update has checked. The local regions go by the quest log's Steps(), the
// other three by its Attached() quests.
void FieldMap::UpdateQuest(double deltaTime) {
  const Util::Vec2 position = client_.Player->Position();
  regions_.QuestProcess(deltaTime, client_.Quests->Attached(), position, client_);
  escorts_.QuestProcess(deltaTime, client_.Quests->Attached(), position, client_);
  localRegions_.QuestProcess(deltaTime, client_.Quests->Steps(), position, client_);
  questEffect.QuestProcess(deltaTime, client_.Quests->Attached(), position, client_);
}

void FieldMap::AddQuest(const Str& idspace, int32_t classId) { questEffect.StartQuest(client_, idspace, classId); }
void FieldMap::CompleteQuest(const Str& idspace, int32_t classId) { questEffect.EndQuest(client_, idspace, classId); }
void FieldMap::TouchObject(FieldObject& fieldObject) { questEffect.TouchObject(client_, fieldObject); }

// Some objects look for others nearby, again and again.
void FieldMap::UpdateRegionCheck(double deltaTime) {
  // Time adds up to a full second first, and the next call does the check without counting its own
  // time. With frames of 0.25 seconds, four calls reach 1.0 and the fifth checks.
  if (regionCheckTime_ < kRegionCheckTerm) {
    regionCheckTime_ += deltaTime;
    return;
  }
  regionCheckTime_ = 0;
  const Util::Vec2 position = client_.Player->Position();
  for (const auto& [handle, fo] : client_.GetFieldObjectList()) {
    if (fo->IdSpace() != "StaticNpc" || !Contains(fo->Category(), "RegionChecker") || !fo->BaseClass->ContainsKey("CheckRange")) continue;
    const double range = fo->BaseClass->GetOrDefault("CheckRange");
    // Both sides are squared, which spares the root: a range of 3 is met below 9. The request is
    // repeated at each check for as long as the player stays within range.
    if (fo->Position().SqrDistanceTo(position) < range * range)
      SendRequest<PKS_CZ_QUEST_EVENT_CHECK>(client_, GameCommon::EIdspace::StaticNpc, fo->ClassId());
  }
}

void FieldMap::LoadProperties(const Seq<PKS_ZC_FIELDMAP_IES_PROPERTY>& list) {
  for (const auto& [name, value] : list) {
    Set(name, value);
    if (IsDungeon() && name == "DungeonPhase") BGMChange(ToInt(value));
  }
}

Ptr<IESClass> FieldMap::DungeonRow() const { return IES::IESTableManager::GetClass("Dungeon", DungeonClassId); }

void FieldMap::BGMChange(int32_t phase) {
  // The music only moves forward: at CurPhase 2, a report of 1 or 2 changes nothing. CurPhase is
  // set further down, once a name is found, so a phase without music leaves it as it was.
  if (!PlayBGM.IsUsed() || CurPhase >= phase) return;
  const auto dungeon = DungeonRow();
  if (!dungeon) {
    Logger::Log::Warn("FieldMap", "BGMChange warn - not found dungeon : {0}", DungeonClassId);
    return;
  }
  const auto music = Util::StringParserNew::ToIntStringDictionary(dungeon->GetStringOrDefault("PhaseBGMDic"));
  const Str* name = music.Find(phase);
  if (!name || name->empty()) return;
  CurPhase = phase;
  PlayBGM(*name);
}

}  // namespace ClientLib
