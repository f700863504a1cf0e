/*
 * Keeps NPCs at a player's side for each running quest that names them. Starting a quest adds an
 * entry to m_questList, and its NPCs are created at once or, if the quest doesn't cover the
 * current map, when the player enters one that it does. Leaving a map removes the NPCs but keeps
 * the entries, so that a later map can fill them again. Completing a quest can hand living NPCs to
 * its successor through m_prepareList, where the start of that successor picks them up. OnUpdate
 * brings back those that have fallen too far behind.
 */
#include "zone/Quests/FocFollowNpcManager.h"

#include <algorithm>

#include "base/Numbers.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/MATH.h"
#include "zone/Combat/FocFieldCharMove.h"
#include "zone/Contracts/FieldObjectExtensions.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Quests/QuestNpcs.h"

namespace ZoneServerLib::Components::Basic {

using namespace NonFieldObjects::Quest;
using IES::IESTableManager::GetClass;
using Logger::Log::Error;

static constexpr std::string_view kLogger = "FocFollowNpcManager";
constexpr double kSummonRange = 2.5, kWarpRange = 3;
// Both are squares, compared with sqrMagnitude to save the root: 15 and 20 units.
constexpr double kOriginSqrDist = 225, kDisapearSqrDist = 400;
constexpr double kDisapearCheckTime = 2;  // seconds
constexpr int32_t kOffsetAngle = 43;      // degrees between two of them

FocFollowNpcManager::FollowNpcQuestData FocFollowNpcManager::DataOf(const IESClass& quest) {
  FollowNpcQuestData data{.questName = quest.ClassName(), .zoneArr = GetStringArray(quest, "FollowApcZone")};
  for (const Str& name : GetStringArray(quest, "FollowApc")) data.npcDataArr.push_back({.npcName = name});
  return data;
}

FocFollowNpcManager::Quests::iterator FocFollowNpcManager::Find(Quests& quests, std::string_view questName) {
  return std::find_if(quests.begin(), quests.end(), [&](const auto& data) { return data.questName == questName; });
}

bool FocFollowNpcManager::IsForThisMap(const FollowNpcQuestData& data) const {
  const auto map = Parent()->CurrentMap();
  return data.zoneArr.empty() || (map && std::any_of(data.zoneArr.begin(), data.zoneArr.end(),
                                                     [zone = map->ClassName()](const Str& name) { return name == zone; }));
}

template <class F>
void FocFollowNpcManager::ForEachNpc(const F& call) {
  // Only running quests are visited, so NPCs that wait in m_prepareList are neither warped nor
  // fetched. An NPC that is gone or on no map is skipped.
  for (const auto& data : m_questList)
    for (const auto& each : data.npcDataArr)
      if (const auto npc = each.iNpc.lock(); npc && npc->CurrentMap()) call(*npc);
}

// Creation and removal.

void FocFollowNpcManager::TakeOver(FollowNpcQuestData& data) {
  int32_t angle = 0;
  for (NpcData& each : data.npcDataArr) {
    // An NPC that still lives is kept and only gets its tag and angle anew. This is how one handed
    // over from the previous quest stays in place.
    auto npc = each.iNpc.lock();
    if (!npc) each.iNpc = npc = CreateFollowNpc(data.questName, each.npcName);
    if (npc) {
      npc->AddTag(EFOTag::FollowNpc);
      npc->Set("OffsetAngle", angle);
    }
    // The angle grows even if an NPC couldn't be created, so each keeps the slot of its position
    // in the list: 0, 43, 86 and so on.
    angle += kOffsetAngle;
  }
}

std::shared_ptr<FieldObject> FocFollowNpcManager::CreateFollowNpc(const Str& questName, const Str& npcName) {
  FieldObject& player = *Parent();
  // Without a client, a map or a row there is no NPC. The entry then stays empty, and TakeOver
  // tries again the next time the player enters a fitting map.
  const auto map = player.Client() ? player.CurrentMap() : nullptr;
  const auto row = map ? GetClass("Npc", npcName) : nullptr;
  if (!row) return nullptr;
  // The follower may take the place of an NPC on the map, which is then removed.
  const Str origin = row->GetStringOrDefault("OriginNpcClass");
  const auto model = FindOnMap(player, origin.empty() ? npcName : origin);
  PathFinder::NavigationPoint place(player.Position(), 0);
  Vec2 look = player.LookDirection();
  // A model within 15 units passes on its place and direction. Otherwise a random point near the
  // player is used, and if there is none, the player's own position.
  if (model && (model->Position() - player.Position()).sqrMagnitude() < kOriginSqrDist) {
    place = {model->Position(), 0};
    look = model->LookDirection();
  } else if (PathFinder::NavigationPoint beside; map->FindRandomPointAroundCircle(place, kSummonRange, beside)) {
    place = beside;
  }
  return CreateQuestNpc(player, *row,
                        {.quest = questName,
                         .place = place,
                         .angle = static_cast<double>(ToInt(Util::MATH::VecToDegree(look))),
                         .properties = {{"HandleOfEmployer", player.Handle()}},
                         .logger = "QuestFollowNpc"});
}

void FocFollowNpcManager::Dismiss(FollowNpcQuestData& data) {
  // The exchange empties the entry, so a second Dismiss finds nothing to remove and TakeOver can
  // fill it again.
  for (NpcData& each : data.npcDataArr) TakeOff(*Parent(), std::exchange(each.iNpc, {}));
}

void FocFollowNpcManager::OnReceiveMsg(Ptr<IMessageTarget>, std::string_view msgId, Ptr<MessageBase>) {
  if (msgId == ServerMsg::enteredMap) {
    for (auto& data : m_questList)
      if (IsForThisMap(data)) TakeOver(data);
  } else if (msgId == ServerMsg::leavingmap) {
    // Prepared quests lose their NPCs here as well, but keep their entries. StartedQuestAction
    // then creates the NPCs afresh.
    for (auto* quests : {&m_questList, &m_prepareList})
      for (auto& data : *quests) Dismiss(data);
  }
}

// Quests.

void FocFollowNpcManager::StartedQuestAction(std::string_view questName) {
  FollowNpcQuestData data;
  // A prepared entry is preferred to the table because it may hold living NPCs. It leaves the
  // list, so it serves one start only.
  if (const auto prepared = Find(m_prepareList, questName); prepared != m_prepareList.end()) {
    data = std::move(*prepared);
    m_prepareList.erase(prepared);
  } else if (const auto quest = GetClass("Quest", questName)) {
    data = DataOf(*quest);
  }
  if (data.npcDataArr.empty()) return;
  if (Find(m_questList, questName) != m_questList.end()) {
    // The entry already on the list stays. The NPCs that this one took from m_prepareList would
    // have no owner after the return, so they are removed.
    Dismiss(data);
    return Error(kLogger, "follow npc quest '{0}' is already exist on the list", questName);
  }
  if (IsForThisMap(data)) TakeOver(data);
  m_questList.push_back(std::move(data));
}

// A main quest names its successor itself, and the first name counts. For other quests it is the
// first row of the same group whose State_QuestComplete names the finished quest.
static Ptr<IESClass> NextOf(const IESClass& quest) {
  if (quest.GetBoolOrDefault("MainQuest")) {
    const auto next = GetStringArray(quest, "NextProgressChecker");
    return next.empty() || next[0].empty() ? nullptr : GetClass("Quest", next[0]);
  }
  if (quest.Group().empty()) return nullptr;
  for (const auto row : IES::IESTableManager::GetTable("Quest")->GetByGroup(quest.Group()))
    if (row->GetStringOrDefault("State_QuestComplete") == quest.ClassName()) return row;
  return nullptr;
}

void FocFollowNpcManager::CompletedQuestAction(std::string_view questName) {
  const auto found = Find(m_questList, questName);
  if (found == m_questList.end()) return;
  FollowNpcQuestData done = std::move(*found);
  m_questList.erase(found);
  const auto quest = GetClass("Quest", questName);
  const auto next = quest ? NextOf(*quest) : nullptr;
  // NPCs are handed over only if the successor has followers and covers the current map. Otherwise
  // Dismiss below removes them all.
  if (FollowNpcQuestData data = next ? DataOf(*next) : FollowNpcQuestData(); !data.npcDataArr.empty() && IsForThisMap(data)) {
    for (NpcData& each : data.npcDataArr) {
      const auto same = std::find_if(done.npcDataArr.begin(), done.npcDataArr.end(),
                                     [&](const NpcData& old) { return old.npcName == each.npcName && !old.iNpc.expired(); });
      // Emptying the old slot keeps Dismiss from removing the NPC and a second entry of the same
      // name from taking it too. If the finished quest had A and B and the next needs B and C, B
      // moves over, C is created at the start, and A is removed.
      if (same != done.npcDataArr.end()) each.iNpc = std::exchange(same->iNpc, {});
    }
    m_prepareList.push_back(std::move(data));
  }
  Dismiss(done);
}

void FocFollowNpcManager::CanceledQuestAction(int32_t classId) {
  const auto quest = GetClass("Quest", classId);
  if (!quest) return Error(kLogger, "canceledProgressChecker - not found quest : {0}", classId);
  const auto found = Find(m_questList, quest->ClassName());
  if (found == m_questList.end()) return;
  FollowNpcQuestData data = std::move(*found);
  m_questList.erase(found);
  Dismiss(data);
}

// Warps and updates.

void FocFollowNpcManager::Warp(bool offmesh, Vec2 dest, Vec2 look, const WarpDestMessage& message) {
  const auto map = Parent()->CurrentMap();
  if (!map) return;
  ForEachNpc([&](FieldObject& npc) {
    PathFinder::NavigationPoint place(dest, 0);
    // Each NPC draws its own point within 3 units of the destination, so they don't all arrive on
    // one spot.
    map->FindRandomPointAroundCircle({dest, 0}, kWarpRange, place);
    FieldObjectExtensions::Warp(npc, offmesh, place.Point2D(), look, message);
  });
}

void FocFollowNpcManager::OnUpdate(double elapsedTime) {
  // The check runs on the update after the one that fills the time. With updates of 0.5 seconds,
  // four fill it and the fifth checks.
  if (_disapearCheckTime < kDisapearCheckTime) {
    _disapearCheckTime += elapsedTime;
    return;
  }
  _disapearCheckTime = 0;
  const auto map = Parent()->CurrentMap();
  if (!map) return;
  const Vec2 center = Parent()->Position();
  ForEachNpc([&](FieldObject& npc) {
    PathFinder::NavigationPoint place;
    const auto mobility = npc.Mobility();
    // If no free point is found near the player, the NPC stays where it is until the next check.
    if ((npc.Position() - center).sqrMagnitude() > kDisapearSqrDist && mobility &&
        map->FindRandomPointAroundCircle({center, 0}, kSummonRange, place))
      mobility->WarpToDest(place.Point2D(), Parent()->LookDirection());
  });
}

}  // namespace ZoneServerLib::Components::Basic
