/*
 * Keeps the quest that the player follows and links it to automatic play. When objectives change,
 * RefreshProgressCheckers first settles steps that wait for items, then may let ResetCurrQuest
 * pick by rank through MostImportant and store the choice with SetCurrQuest. A click takes another
 * path: OnClickProgressChecker switches the progress manager first, and only if that works sets
 * the quest and has automatic play follow it. The current quest is kept in client.Quests and the
 * followed one in client.AutoPlay; while the latter follows something, ResetCurrQuest changes
 * nothing.
 */
#include "client/Quests/CurrentQuest.h"

#include <algorithm>
#include <cstdlib>

#include "base/Text.h"
#include "client/Control/AutoMode.h"
#include "client/Control/Targeting.h"
#include "client/Quests/HaveItems.h"
#include "client/Quests/ProgressChecker.h"
#include "client/Quests/ProgressCheckers.h"
#include "client/Quests/QuestLog.h"
#include "client/Quests/QuestRequests.h"
#include "client/World/FieldMap.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"

namespace ClientLib {

using IES::IESTableManager::GetClass;
using AutoProgressResult = AutoProgressStatus::AutoProgressResult;
using Checkers = std::vector<Ref<ProgressChecker>>;

// The quest.

void SetCurrQuest(Client& client, int32_t classId, const Str& idspace) {
  const QuestInfo quest = QuestInfo::CreateQuestInfo(idspace, classId);
  // Choosing the same quest again must not drop the player's target or the leave to skip, so both
  // are reset only on a real change.
  if (client.Quests->Current().HasValue() && quest == client.Quests->Current()) return;
  client.Quests->AllowSkipQuestId(0);
  client.Quests->Current(quest);
  client.Targets->Choose(0);
}

void InitCurrQuest(Client& client) {
  if (client.Quests->Current().HasValue()) return;
  client.Quests->Current({});
  RefreshProgressCheckers(client);
}

void RefreshProgressCheckers(Client& client) {
  CheckHaveItemSteps(client);
  // One objective without "QuestExtend" is enough for a new choice. Otherwise it takes a map with
  // a name, and a current quest that isn't a sub quest; having no current quest counts as that
  // too.
  const bool isAnyAlone =
      std::ranges::any_of(client.Quests->Attached(), [](const auto& checker) { return !checker->ContainsKey("QuestExtend"); });
  const bool isSubQuest = client.Quests->Current().HasValue() && !client.Quests->Current().isMain;
  if (isAnyAlone || (client.CurrentFieldMap && !client.CurrentFieldMap->ClassName().empty() && !isSubQuest)) ResetCurrQuest(client);
}

// Which one is the most important.

namespace {

// The quests whose end a main quest rewards, by name.
const OrderedSet<Str>& PartsOfMainQuests() {
  static const IES::IESTable* table = nullptr;
  static int32_t count = 0;
  static OrderedSet<Str> names;
  const auto quests = IES::IESTableManager::GetTable("Quest");
  // The names are gathered again only when the table's address or its row count differs from the
  // last time. Without a table the last names are returned.
  if (!quests || (quests == table && quests->Count() == count)) return names;
  table = quests.get();
  count = quests->Count();
  names.clear();
  for (const auto quest : quests->Rows())
    if (quest->GetBoolOrDefault("MainQuest"))
      for (const Str& name : IES::GetStringArray(*quest, "RewardQuestClear")) names.Add(name);
  return names;
}

bool IsInOpenZone(const Client& client, const ProgressChecker& checker) {
  const auto zone = checker.ContainsKey("Zone") ? GetClass("Zone", checker.GetStringOrDefault("Zone")) : nullptr;
  // An objective without a zone, or with one that the table lacks, counts as open.
  return !zone || IsZoneOpen(client, *zone);
}

// Tries one rank after another and takes the first match in the list's order, so that order breaks
// ties within a rank. Null if no rank fits, which tells MostImportant to search more widely.
Ptr<ProgressChecker> GetQuestByPriority(const Client& client, const Checkers& checkers) {
  const auto ofGroup = [&](const Str& group) {
    return First(checkers, [&](const ProgressChecker& each) { return each.Group() == group; });
  };
  // The quest that continues an earlier one, or the line that the player followed last.
  if (const auto extended = First(checkers, [](const ProgressChecker& each) { return each.ContainsKey("QuestExtend"); }))
    if (const auto checker = ofGroup(extended->GetStringOrDefault("QuestExtend"))) return checker;
  // The last quest may have left the list, so its group is read from its table row. If it was of
  // group G, the first objective of G in the list continues the line.
  if (const int32_t id = client.AutoPlay->LastQuestId(); id != 0 && !client.AutoPlay->LastQuestIdspace().empty())
    if (const auto last = GetClass(client.AutoPlay->LastQuestIdspace(), id); last && !last->Group().empty())
      if (const auto checker = ofGroup(last->Group())) return checker;

  // Then sub quests, best of all those that a main quest needs.
  const int32_t level = client.Player ? client.Player->Level() : 0;
  // Quests for jobs and tutorials are kept out here and come last of all, where level and zone
  // aren't asked. Without a player the level counts as 0.
  const auto isSubQuest = [&](const ProgressChecker& each) {
    const Str& kind = each.BaseClass->SubCategory();
    return Contains(each.Category(), "Sub") && each.GetIntOrDefault("RecommendLevel") <= level && !Contains(kind, "Job") &&
           !Contains(kind, "Tuto") && IsInOpenZone(client, each);
  };
  const auto& parts = PartsOfMainQuests();
  if (const auto checker =
          First(checkers, [&](const ProgressChecker& each) { return parts.contains(each.ClassName()) && isSubQuest(each); }))
    return checker;
  if (const auto checker = First(checkers, isSubQuest)) return checker;
  if (const auto checker = First(checkers, [](const ProgressChecker& each) { return each.BaseClass->GetBoolOrDefault("MainQuest"); }))
    return checker;
  if (const auto checker = First(checkers, [](const ProgressChecker& each) { return each.IdSpace() == "CraftQuest"; })) return checker;
  return First(checkers, [](const ProgressChecker& each) {
    const Str& kind = each.BaseClass->SubCategory();
    return Contains(each.Category(), "Sub") && (Contains(kind, "Job") || Contains(kind, "Tuto"));
  });
}

}  // namespace

// Being on this map outweighs rank: a craft quest here is taken before a main quest elsewhere.
// Objectives without a zone belong to every map, and with no map they are the only ones in the
// first pass. If no rank fits in either pass, the first of the list is taken, so null means an
// empty list.
Ptr<ProgressChecker> MostImportant(const Client& client, const Checkers& all) {
  const Str map = client.CurrentFieldMap ? client.CurrentFieldMap->ClassName() : Str();
  Checkers ofMap;
  for (const auto& checker : all)
    if (const Str zone = checker->GetStringOrDefault("Zone"); zone.empty() || zone == map) ofMap.push_back(checker);
  if (const auto next = GetQuestByPriority(client, ofMap)) return next;
  if (const auto next = GetQuestByPriority(client, all)) return next;
  return all.empty() ? nullptr : Ptr<ProgressChecker>(all.front());
}

void ResetCurrQuest(Client& client) {
  if (client.AutoPlay->IsFollowing()) return;
  if (const auto next = MostImportant(client, client.Quests->Attached())) {
    SetCurrQuest(client, next->ClassId(), next->IdSpace());
  } else {
    client.Quests->Current({});
  }
}

// Automatic play.

AutoProgressResult OnClickProgressChecker(Client& client, const Str& idspace, int32_t classId, bool needToChangeMode) {
  if (!client.Player || !client.Player->IsAlive()) return AutoProgressResult::Error;
  const Ref<ProgressChecker> checker = FindProgressChecker(client, idspace, classId);
  if (!checker) {
    Logger::Log::Error("OnClickProgressChecker", "Can't find ActivatedProgressChecker");
    return AutoProgressResult::Error;
  }
  if (checker->QuestType == "DialogShow") {
    // Comes before the check of the trigger type, so a dialog needs none. It changes neither the
    // current quest nor automatic play.
    ReqQuestDialog(client, checker->ClassId());
    return AutoProgressResult::Success;
  }
  if (!checker->GetTriggerType()) return AutoProgressResult::NotSupported;
  const auto current = client.AutoProgressManager->CurrentAutoProgressStatus();
  // A click on the objective that is already followed starts automatic play, even if the caller
  // didn't ask for it. A failed switch to another one returns before the current quest is touched.
  if (current && current->ProgressData->ProgressInfo == std::pair(idspace, classId)) {
    needToChangeMode = true;
  } else if (!client.AutoProgressManager->SwitchCurrentAutoProgress(idspace, classId, needToChangeMode)) {
    return AutoProgressResult::NotSupported;
  }
  SetCurrQuest(client, classId, idspace);
  if (needToChangeMode || client.AutoPlay->IsOn()) client.AutoPlay->Mode(PlayerAutoMode::AutoProgress);
  // Follow is called even if the mode stays as it was: with automatic play off and no wish to
  // change it, the objective is still noted as the followed one.
  client.AutoPlay->Follow(idspace, classId);
  return AutoProgressResult::Success;
}

bool IsZoneOpen(const Client& client, const IESClass& zone) {
  // A zone that names no quests is open, since all_of holds for an empty list.
  return std::ranges::all_of(IES::GetStringArray(zone, "PrecedeQuest"), [&](const Str& name) { return client.Quests->IsCompleted(name); });
}

Ptr<FieldObject> NearestQuestNpc(const Client& client) {
  if (!client.Player) return nullptr;
  std::vector<Ptr<FieldObject>> targets;
  // Goes over a copy of the list, which keeps the statuses alive even if the manager's own list
  // changes meanwhile.
  for (const auto& status : std::vector(client.AutoProgressManager->AutoProgresses())) {
    // A status offers just its nearest target. If that one is dead or no enemy, the status adds
    // nothing, and its next target isn't tried.
    const auto target = status->ProgressData->GetNearestProgressTarget(client);
    if (target && !target->IsMyPlayer() && target->IsAlive() && target->IdSpace() == "Npc" &&
        client.Player->IsEffectiveByRelation(*target, "Enemy"))
      targets.push_back(target);
  }
  return GetNearestTargetInList(client, targets);
}

}  // namespace ClientLib
