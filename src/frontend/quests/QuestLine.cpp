#include "frontend/quests/QuestLine.h"

#include <cmath>

#include "base/Format.h"
#include "base/Text.h"
#include "client/Quests/AutoProgressManager.h"
#include "client/Quests/CurrentQuest.h"
#include "client/Quests/ProgressChecker.h"
#include "client/Quests/ProgressCheckers.h"
#include "client/Quests/QuestLog.h"
#include "client/World/FieldObject.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "frontend/field/ZoneBuilder.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Popups.h"
#include "frontend/kit/Tables.h"
#include "frontend/kit/Text.h"
#include "frontend/quests/HudQuests.h"
#include "frontend/quests/QuestPlay.h"
#include "frontend/quests/QuestState.h"
#include "navigation/PathFinder/NavInfo.h"

using IES::IESClass, IES::IESTableManager::GetClass;

namespace {

// Some quest skips it.
bool isSkipableQuest(const Str& name) {
  static Ptr<const IES::IESTable> table;
  static int32_t count = 0;
  static OrderedSet<Str> names;
  const auto quests = IES::IESTableManager::GetTable("Quest");
  if (!quests) return false;
  if (quests != table || quests->Count() != count) {
    table = quests;
    count = quests->Count();
    names.clear();
    for (const auto& quest : quests->Rows())
      for (const Str& skipped : IES::GetStringArray(*quest, "RewardQuestClear")) names.Add(skipped);
  }
  return names.contains(name);
}

Ptr<const IESClass> RowBefore(const IESClass& quest) {
  if (const auto root = GetRootProgressChecker(client(), quest.Idspace(), quest.ClassId())) return root->BaseClass.get();
  return &quest;
}

// How far the hero has to go for it, or to the gate that leads to its land. Empty if there is no way, or nobody knows it.
Str WayTo(const IESClass& quest) {
  const auto status = client().Player ? client().AutoProgressManager->GetAutoProgressStatus(quest.Idspace(), quest.ClassId()) : nullptr;
  if (!status || !client().NavInfo) return "";
  status->UpdateCurrentPoint();
  if (!status->CurrentPoint) return "";
  const double way = client().NavInfo->GetPathDistance(client().Player->Position(), status->CurrentPoint->second.Point2D());
  if (way <= 0 || way >= 1e6) return "";
  return way > 10 ? Format("{0:n0}m", way) : Format("{0:n1}m", way);
}

}  // namespace

const QuestColor& GetColor(Ptr<const IESClass> quest) {
  if (!quest || quest->Category().empty()) return SkyblueQuest;
  if (quest->Category() == "Quest_Sub_Escort")
    if (const auto led = GetClass("Quest", quest->Group())) return led->GetBoolOrDefault("MainQuest") ? YellowQuest : SkyblueQuest;
  quest = RowBefore(*quest);
  if (quest->GetBoolOrDefault("MainQuest")) return quest->ContainsKey("RewardQuestClear") ? OrangeQuest : YellowQuest;
  if (const Str group = quest->Group(); !group.empty())
    if (const auto parent = ClientLib::First(client().Quests->Attached(),
                                             [&](const auto& each) { return each.GetStringOrDefault("QuestExtend") == group; }))
      quest = parent->BaseClass.get();
  if (Contains(quest->Category(), "Quest_Dungeon")) return OrangeQuest;
  if (Contains(quest->Category(), "Job_Dungeon")) return VioletQuest;
  return isSkipableQuest(quest->ClassName()) ? YellowQuest : SkyblueQuest;
}

Str GetQuestTextColorCode(const IESClass& quest) {
  bool isStory = GetColor(&quest).IsStory;
  // An escort has the colour of the quest that goes on with it, by "QuestExtend".
  if (quest.Category() == "Quest_Sub_Escort") {
    isStory = false;
    for (const auto& row : quest.Table() ? quest.Table()->Rows() : IES::RowList()) {
      if (row->GetStringOrDefault("QuestExtend") != quest.Group()) continue;
      isStory = row->GetBoolOrDefault("MainQuest") || row->GetBoolOrDefault("FieldMainQuest");
      break;
    }
  }
  return GetColorTag(isStory ? LabelColorType::Yellow : LabelColorType::Blue);
}

Str GetQuestTitle(const QuestColor& color, const Str& title, const IESClass& quest) {
  const Str way = WayTo(quest);
  return way.empty() ? Format("{0}{1}", color.Tag, title) : Format("{0}{1} ({2})", color.Tag, title, way);
}

float DistanceClock::NextStart() {
  static float next = 0;
  return next = std::fmod(next + 0.37f, 1.f);
}
bool DistanceClock::IsDue() {
  waited_ += engine::Time::deltaTime();
  if (waited_ <= 1) return false;
  waited_ = 0;
  return true;
}

void CheckLabelAndPlayAuto(AutoStartQuestData data, const Str& caption, bool needToChangeMode) {
  const Ref<IESClass> quest = data.BaseClass();
  if (quest && !caption.empty() && !Contains(caption, "???")) {
    client().Quests->AllowSkipQuestId(data.allowedSkipQuest);
    PlayAuto(*quest, needToChangeMode);
  }
  questState().AutoStartQuest = {};
}

Ref<UI::QuestInfo> GetChildQuest(const Str& group) {
  if (!group.empty())
    for (const auto& category : questState().PlayerQuestList)
      for (const auto& quest : category->questList)
        if (quest->baseClass && quest->baseClass->Group() == group) return quest;
  return nullptr;
}

void GoOnWith(const UI::QuestInfo& quest, Func<void()> play) {
  const bool leadsAway = !quest.targetZone.empty() && questState().selectedQuest.get() != quest.baseClass.get() &&
                         quest.targetZone != ZoneBuilder::ZoneClassName();
  if (!leadsAway) return play();
  Ask(Format("{0} {1}", Text(2153, TextIn("Zone", quest.targetZone, "Name")), Text(1532)), Text(2044), play);
}
