#include "frontend/quests/FollowedQuests.h"

#include <algorithm>

#include "base/Text.h"
#include "client/Quests/CurrentQuest.h"
#include "client/Quests/ProgressChecker.h"
#include "client/Quests/ProgressCheckers.h"
#include "client/Quests/QuestLog.h"
#include "client/Session/Globals.h"
#include "client/World/FieldMap.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Stowlet/DefinitionWord.h"
#include "foundation/Stowlet/Kv7InternalStorage.h"
#include "frontend/kit/Client.h"
#include "services/WebGameService/QuestNames.h"

using ClientLib::ProgressChecker, ClientLib::QuestRecord;

namespace FollowedQuests {
namespace {

constexpr int32_t kStarted = static_cast<int32_t>(WebGameService::Contracts::Models::Quest::ProgressCheckerState::Started),
                  kCompleted = static_cast<int32_t>(WebGameService::Contracts::Models::Quest::ProgressCheckerState::Completed);

std::vector<QuestInfo> list;

// Side quests that the player has begun, or can begin on this map.
bool IsCandidate(const QuestRecord& record) {
  const auto& map = client().CurrentFieldMap;
  const auto quest = record.questClass;
  if (!map || !quest || quest->GetBoolOrDefault("MainQuest")) return false;
  if (record.state == kCompleted && !quest->GetBoolOrDefault("RepeatableCountLimit")) return false;
  const Str& kind = quest->SubCategory();
  return Contains(kind, "Tuto") || Contains(kind, "Job") || record.state == kStarted ||
         quest->GetStringOrDefault("StartZone") == map->ClassName();
}

// One quest of each group: that which was begun last, else the first.
std::vector<QuestInfo> Candidates() {
  std::vector<QuestInfo> found;
  for (const QuestRecord& record : client().Quests->Records()) {
    if (!IsCandidate(record)) continue;
    const Str& group = record.questClass->Group();
    const auto same =
        std::ranges::find_if(found, [&](const QuestInfo& each) { return !group.empty() && each.baseClass->Group() == group; });
    if (same != found.end() && record.state != kStarted) continue;
    if (same != found.end()) found.erase(same);
    found.push_back({record.questClass, record.state});
  }
  return found;
}

// The quest that the player plays has a slot of its own.
void RemoveCurrent() {
  int32_t id = client().Quests->CurrentId();
  const Str idspace = client().Quests->CurrentIdspace();
  const auto row = idspace == "Quest" ? IES::IESTableManager::GetClass("Quest", id) : nullptr;
  if (row && row->GetBoolOrDefault("IsChildQuest"))
    if (const auto parent =
            First(client().Quests->Attached(), [&](const auto& each) { return each.GetStringOrDefault("QuestExtend") == row->Group(); }))
      id = parent->ClassId();
  const auto found = std::ranges::find_if(
      list, [&](const QuestInfo& each) { return each.baseClass->ClassId() == id && each.baseClass->Idspace() == idspace; });
  if (found != list.end()) list.erase(found);
}

bool IsFollowed(const IES::IESClass& quest, const Seq<Str>& bookmarks) {
  if (quest.GetBoolOrDefault("MainQuest")) return true;
  const auto root = GetRootProgressChecker(client(), quest.Idspace(), quest.ClassId());
  return bookmarks.Contains(root ? root->ClassName() : quest.ClassName());
}

}  // namespace

const std::vector<QuestInfo>& UpdateQuestList() {
  list = Candidates();
  const auto& checkers = client().Quests->Attached();
  for (const auto& checker : checkers)
    if (checker->IdSpace() == "CraftQuest") list.push_back({checker->BaseClass.get(), kStarted});
  std::erase_if(list, [](const QuestInfo& each) { return each.baseClass->GetBoolOrDefault("IsChildQuest"); });

  const auto rank = [](const QuestInfo& each) { return each.baseClass->Idspace() == "CraftQuest" ? 0 : each.state == kStarted ? 1 : 2; };
  std::ranges::stable_sort(list, {}, [&](const QuestInfo& each) { return std::pair(rank(each), each.baseClass->ClassId()); });
  if (const auto main = First(checkers, [](const auto& each) { return each.GetBoolOrDefault("MainQuest"); }))
    list.insert(list.begin(), {main->BaseClass.get(), kStarted});

  const Seq<Str> bookmarks =
      ClientLib::Globals::Stowlet().GetStringList(Stowlet::EKeyType::Object, Stowlet::DefinitionWord::Quest::BookMark);
  std::erase_if(list, [&](const QuestInfo& each) { return !IsFollowed(*each.baseClass, bookmarks); });
  RemoveCurrent();
  return list;
}
bool ContainQuest(int32_t classId) {
  return std::ranges::any_of(list, [&](const QuestInfo& each) { return each.baseClass->ClassId() == classId; });
}

}  // namespace FollowedQuests
