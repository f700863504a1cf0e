#include "frontend/hud/QuestMarks.h"

#include <cstdlib>

#include "base/Text.h"
#include "client/Quests/CurrentQuest.h"
#include "client/Quests/ProgressChecker.h"
#include "client/Quests/ProgressCheckers.h"
#include "client/Quests/QuestLog.h"
#include "client/Session/Client.h"
#include "client/World/FieldMap.h"
#include "client/World/FieldObject.h"
#include "foundation/Util/StringParserNew.h"
#include "frontend/kit/Client.h"
#include "frontend/quests/HudQuests.h"
#include "rules/GameCommon/FactionTable.h"

using ClientLib::FieldObject, IES::IESClass;

namespace {

constexpr engine::Color kGold{1, .89f, .1f, 1}, kOrange{1, .76f, .35f, 1}, kViolet{.85f, .45f, 1, 1}, kBlue{.45f, .8f, 1, 1},
    kGrey{.7f, .72f, .78f, 1};
constexpr QuestMark kComplete{"icon_mainquest_complete", kGold, true}, kMain{"icon_mainquest_enable", kGold, true},
    kMainReward{"icon_mainquest_enable_orange", kOrange, true}, kJob{"icon_subquest_enable_violet", kViolet, true},
    kSub{"icon_subquest_enable", kBlue, true}, kOther{"icon_subquest_enable_gray", kGrey, false};

// A quest bears the colour of the one that it goes on with.
QuestMark MarkOf(const IESClass& quest) {
  if (quest.GetBoolOrDefault("MainQuest") && IsLastQuest(quest)) return kComplete;
  Ptr<const IESClass> row = &quest;
  if (const auto root = GetRootProgressChecker(client(), quest.Idspace(), quest.ClassId())) row = root->BaseClass.get();
  if (row->GetBoolOrDefault("MainQuest")) return row->ContainsKey("RewardQuestClear") ? kMainReward : kMain;
  if (const Str group = row->Group(); !group.empty())
    if (const auto parent =
            First(client().Quests->Attached(), [&](const auto& each) { return each.GetStringOrDefault("QuestExtend") == group; }))
      row = parent->BaseClass.get();
  if (Contains(row->Category(), "Quest_Dungeon")) return kMainReward;
  return Contains(row->Category(), "Job_Dungeon") ? kJob : kSub;
}

// All enemies in this zone are what it wants.
bool IsAboutThisZone(const IESClass& quest) {
  const auto& map = client().CurrentFieldMap;
  return quest.GetStringOrDefault("QuestType") == "KillZone" && map && map->ClassName() == quest.GetStringOrDefault("trigger");
}

}  // namespace

void QuestMarks::Collect() {
  targets_ = {};
  enemies_ = {};
  if (!client().Player) return;
  const int32_t currentId = client().Quests->CurrentId();
  const auto current = CurrentQuestRow();
  const Str extends = current ? current->GetStringOrDefault("QuestExtend") : Str("");
  for (const auto& accepted : client().Quests->Attached()) {
    const auto now = GetSubjectProgressChecker(client(), accepted->IdSpace(), accepted->ClassId());
    const IESClass& quest = *(now ? now->BaseClass : accepted->BaseClass);
    const bool isCurrent = std::abs(quest.ClassId()) == currentId || (!extends.empty() && quest.Group() == extends);
    const QuestMark mark = isCurrent ? MarkOf(quest) : kOther;
    if (!IsAboutThisZone(quest)) {
      for (const Str& target : Util::StringParserNew::ToStringArraySafe(GetTargetClassName(quest))) Add(target, mark);
    } else if (!enemies_.IsCurrent) {
      enemies_ = mark;
    }
  }
}

void QuestMarks::Add(const Str& target, const QuestMark& mark) {
  QuestMark& known = targets_[target];
  if (!known.IsCurrent) known = mark;
}

QuestMark QuestMarks::Of(const FieldObject& object) const {
  const QuestMark* own = targets_.Find(object.ClassName());
  if (own && (own->IsCurrent || !enemies_.Sprite)) return *own;
  const bool isEnemy = enemies_.Sprite && object.ClassName() != "rootcrystal" &&
                       GameCommon::FactionTable::IsHostile(client().Player->Faction(), object.Faction());
  return isEnemy ? enemies_ : own ? *own : QuestMark();
}
