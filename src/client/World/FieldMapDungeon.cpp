// The steps of a dungeon: automatic play follows them, and a helper leads the player there.
#include <algorithm>
#include <cmath>

#include "base/Text.h"
#include "client/Control/AutoMode.h"
#include "client/Quests/AutoProgressManager.h"
#include "client/Quests/ClientMessages.h"
#include "client/Quests/ProgressTypes.h"
#include "client/Session/Client.h"
#include "client/Session/WorldClock.h"
#include "client/ViewModels/SanctumWar.h"
#include "client/World/FieldMap.h"
#include "client/World/FieldObject.h"
#include "data/IES/GUID.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"

namespace ClientLib {

using Logger::Log::Error;
using Logger::Log::Info;
using Shared::AutoProgressData;
using Shared::EffectMessage;
using Util::Vec2;
using ProgressType = AutoProgressData::AutoProgressType;

namespace {

constexpr char kLogger[] = "FieldMap_DungeonSequenceChecker", kIdspace[] = "Dungeon";
// A player within this distance of a place has arrived there.
constexpr double kMinDistance = 1;

}  // namespace

// The order matters: DungeonRow looks up DungeonClassId, and the helper counts the sequences that
// InitActionSequence has built. CurPhase goes back to 0 so that the music of phase 1 can start
// again after an earlier dungeon.
void FieldMap::InitDungeon(int32_t dungeonClassId) {
  DungeonClassId = dungeonClassId;
  InitActionSequence();
  InitDungeonHelper();
  CurPhase = 0;
}

void FieldMap::InitActionSequence() {
  // Cleared before the lookups, so that a wrong row or table name leaves no steps of the previous
  // dungeon behind.
  currentSequence_ = nullptr;
  sequences_.clear();
  const auto dungeon = DungeonRow();
  if (!dungeon) {
    Error(kLogger, "InitActionSequence. tableName is wrong : {0}", DungeonClassId);
    return;
  }
  const Str tableName = dungeon->GetStringOrDefault("GenTable");
  if (tableName.empty()) {
    Error(kLogger, "InitActionSequence. GenTable is null!");
    return;
  }
  Info(kLogger, "Get GenTable. {0}", tableName);
  const auto table = IES::IESTableManager::GetTable(tableName);
  for (const Str& name : table->GetCategoryList()) {
    if (!Contains(name, "Action_")) continue;
    Info(kLogger, "Add DungeonSequence. {0}.", name);
    // The category name is the key here and also the name of the zone's property that tells which
    // step is due, so the two must match exactly.
    const Ref<Sequence>& sequence = sequences_[name] = Ref<Sequence>::New(name);
    for (const auto row : table->GetByCategory(name)) {
      sequence->ActionDatas.Add(row->ClassId(), ActionData{row, row->GetEnum<ProgressType>("Type"), row->GetInt("Phase"), row->Get("Range"),
                                                           IES::GetVec2(*row, "CenterPos")});
      Info(kLogger, "Add ActionSequence. {0} - {1}.", name, row->ClassName());
    }
  }
}

void FieldMap::InitDungeonHelper() {
  if (sequences_.empty()) return;
  IsDungeonHelperActive = true;
  // Each sequence counts for the phase of its first step, and the highest count wins: starts in
  // phases 1, 1 and 2 give 2. A sequence without steps counts for phase 0.
  OrderedMap<int32_t, int32_t> counts;  // by phase
  MaxHelperCount = 0;
  for (const auto& [name, sequence] : sequences_) {
    const auto start = sequence->StartAction();
    MaxHelperCount = std::max(MaxHelperCount, ++counts[start ? start->Phase : 0]);
  }
}

// Runs even without a player, so the methods called here check for one themselves. Automatic play
// comes first because it chooses currentSequence_, which the helper then reads; the helper itself
// runs only when its clock of half a second is due.
void FieldMap::UpdateDungeon(double deltaTime) {
  UpdateAutoDungeon();
  if (SanctumWarScoreboard) {
    SanctumWarScoreboard->UpdateViewModel(*this);
    SanctumWarScoreboard->UpdateTimestamp(client_.Clock->Now());
  }
  if (helperClock_.Update(deltaTime)) {
    helperClock_.Reset();
    UpdateDungeonHelper();
  }
}

// Finds the nearest step that begins in this phase. False if there is none.
bool FieldMap::FindDungeonSequence() {
  // Leaves before currentSequence_ is cleared, so the last choice stays in place while the player
  // is dead or absent.
  if (!client_.Player || !client_.Player->IsAlive() || sequences_.empty()) return false;
  const int32_t phase = GetIntOrDefault("DungeonPhase");
  const Vec2 position = client_.Player->Position();
  double nearest = HUGE_VAL;
  currentSequence_ = nullptr;
  for (const auto& [name, sequence] : sequences_) {
    const auto start = sequence->StartAction();
    if ((start ? start->Phase : 0) != phase) continue;
    // Measured to the first step of the sequence, not to the one that is due. Squared distances
    // are enough to compare, and of two equally near sequences the one met first stays.
    const double distance = position.SqrDistanceTo(start ? start->CenterPos : Vec2());
    if (distance >= nearest) continue;
    nearest = distance;
    currentSequence_ = sequence;
  }
  return !currentSequence_.IsNull();
}

void FieldMap::UpdateAutoDungeon() {
  if (!FindDungeonSequence()) return;
  const Ref<Sequence> sequence = currentSequence_;
  const int32_t key = GetIntOrDefault(sequence->SequenceName);
  const bool isAutomatic = client_.AutoPlay->IsOn();  // the end of a sequence ends it
  // A property of 0 ends the sequence. It is removed for good, so the next frame chooses among
  // those that are left. Whether play was automatic had to be read before, as EndSequence may turn
  // it off; if it was, it is turned on again for the remaining sequences.
  if (key == 0) {
    EndSequence();
    if (isAutomatic && !sequences_.empty()) client_.AutoPlay->Mode(PlayerAutoMode::AutoDungeon);
    return;
  }
  const ActionData* action = sequence->ActionDatas.Find(key);
  // A step is handed to automatic play once, not in each frame. If the property goes from 101 to
  // 102, the new step is taken; in the next frame 102 equals CurrentActionKey and nothing happens,
  // unless StartAutoDungeon has asked for it again.
  if (!isAutomatic || !action || (key == sequence->CurrentActionKey && !restart_)) return;
  // Noted before the data is made, so that a step of a type without data isn't tried again in each
  // frame. The helper follows this key too, through DefaultAction.
  sequence->CurrentActionKey = key;
  restart_ = false;
  sequence->AutoProgressData = GenerateAutoProgressData(*action);
  if (!sequence->AutoProgressData) return;
  client_.AutoProgressManager->SetAutoProgressStatus(sequence->AutoProgressData);
  // Names the same pair that GenerateAutoProgressData puts into ProgressInfo, by which EndSequence
  // finishes it later.
  if (!client_.AutoProgressManager->SwitchCurrentAutoProgress(kIdspace, DungeonClassId, false))
    Error("UpdateAutoDungeon", "Unable to switch");
}

void FieldMap::EndSequence() {
  // Needs a current sequence. The local reference keeps it alive while the member and the map let
  // go of it, as its name and data are still read below.
  const Ref<Sequence> sequence = std::exchange(currentSequence_, nullptr);
  if (const auto& data = sequence->AutoProgressData)
    client_.AutoProgressManager->FinishAutoProgress(data->ProgressInfo.first, data->ProgressInfo.second);
  sequences_.Remove(sequence->SequenceName);
}

void FieldMap::EndAutoDungeon() {
  const auto start = currentSequence_ ? currentSequence_->StartAction() : nullptr;
  // Lets go of the sequence only while its first step is still the one that is due; once the zone
  // has moved on to a later step, nothing changes.
  if (!start || GetIntOrDefault(currentSequence_->SequenceName) != start->Info->ClassId()) return;
  currentSequence_ = nullptr;
  IsDungeonHelperActive = true;
}

// Null for types other than these three. The branches fill in what is special to a type, and the
// fields common to all are set at the end.
Ref<AutoProgressData> FieldMap::GenerateAutoProgressData(const ActionData& action) const {
  Ref<AutoProgressData> data;
  if (action.Type == ProgressType::MoveDest) {
    data = Ref<Shared::ProgressTypes::MoveDest>::New();
  } else if (action.Type == ProgressType::ActiveNpc) {
    const auto npc = Ref<Shared::ProgressTypes::ActiveNpc>::New();
    npc->TargetName = action.Info->GetStringOrDefault("ActiveNpcName");
    data = npc;
  } else if (action.Type == ProgressType::Annihilation) {
    const auto monsters = Ref<Shared::ProgressTypes::Annihilation>::New();
    monsters->Range = action.Range;
    for (const Str& name : IES::GetStringArray(*action.Info, "KillMonsterName")) monsters->TargetNames.push_back(name);
    data = monsters;
  } else {
    return nullptr;
  }
  data->ProgressType = action.Type;
  data->ProgressInfo = {kIdspace, DungeonClassId};
  data->EventPositions = {action.CenterPos};
  return data;
}

// The helper.

double FieldMap::GetDistance(Vec2 position) const { return helperPos_ ? helperPos_->DistanceTo(position) : 0; }

void FieldMap::UpdateDungeonHelper() {
  const auto action = client_.Player && currentSequence_ ? currentSequence_->DefaultAction() : nullptr;
  if (!action) return;
  // A place counts as new only if it lies more than kMinDistance from the one shown, so a step 0.5
  // away keeps the effect. helperPos_ also stays after arrival: a player who walks off again gets
  // the path back, but not the effect.
  const bool isNew = !helperPos_ || helperPos_->DistanceTo(action->CenterPos) > kMinDistance;
  if (isNew) helperPos_ = action->CenterPos;
  if (GetDistance(client_.Player->Position()) <= kMinDistance) {
    RemoveEffect();
    PathFinderAction(Vec2::Invalid);
    return;
  }
  if (isNew) {
    RemoveEffect();
    const auto show = Ref<EffectMessage>::New();
    show->msgId = Shared::EffectMsgID::LoopEffect;
    // The handle is kept as well as sent, because RemoveEffect needs it to name the effect that
    // must go.
    show->effectHandle = effectHandle_ = IES::GUIDGroup::CreateHandle();
    show->effectName = "eff_dungeon_GuidePoint";
    show->effectPos = *helperPos_;
    show->scaleXZ = kMinDistance;
    client_.MsgQueue.push_back(show);
  }
  // Raised at each run on the way, not only for a new place.
  PathFinderAction(*helperPos_);
}

void FieldMap::RemoveEffect() {
  // Makes repeated calls harmless: the helper comes here at each run while the player stands at
  // the place. The exchange below sets -1 again, so each effect is removed once.
  if (effectHandle_ == -1) return;
  const auto hide = Ref<EffectMessage>::New();
  hide->msgId = Shared::EffectMsgID::LoopEffectRemove;
  hide->effectHandle = std::exchange(effectHandle_, -1);
  client_.MsgQueue.push_back(hide);
}

}  // namespace ClientLib
