// What the zone's packets leave for the screens over the field, until these have shown it.
#pragma once

#include <vector>

#include "base/DateTime.h"
#include "base/Enum.h"
#include "client/Fwd.h"
#include "data/IES/IESClass.h"
#include "foundation/Util/Vec2.h"
#include "frontend/kit/LabelColor.h"
#include "rules/GameCommon/Fwd.h"

namespace UI {

// A line of the HUD's list of quests.
struct QuestInfo {
  Str idspace;                   // "Quest" or "CraftQuest"
  int32_t checkerId = 0;         // the row's class id
  Ref<IES::IESClass> baseClass;  // that of a search for materials goes with the search, which may end while it is shown
  Ptr<IES::IESClass> questType;
  Ref<ClientLib::ProgressChecker> checker;
  int32_t currentValue = 0, MaxValue = 0;
  Str category, TargetClassName;
  int32_t resultItemId = 0;  // of quests to craft something
  bool lastQuest = false;    // of its category
  bool mainQuest = true;
  Str title = "", caption = "", tagColor = QuestTagColor;
  Str targetZone;
  Seq<Util::Vec2> QuestPoint{empty};
  Str OpenUI, OpenUIArg;
};
struct QuestCategoryInfo {
  Str category, name;
  std::vector<Ref<QuestInfo>> questList;
};

// The HUD's list of quests is to be drawn anew.
struct HudQuestUpdateInfo {
  Str reason;  // for the log
  bool updateRequested = false;
  int32_t classId = 0;  // the quest that has changed, if it was one alone
  Str idspace;

  bool HasQuestChanged() const { return classId != 0 && !idspace.empty(); }
  bool IsUpdated() const { return updateRequested || HasQuestChanged(); }
};

// A quest that is to start by itself, within 15 seconds, not counting those in which the player reads.
class AutoStartQuestData {
 public:
  AutoStartQuestData() = default;
  AutoStartQuestData(Ptr<IES::IESClass> quest, int32_t allowedSkipQuest);

  int32_t allowedSkipQuest = 0;  // whose dialogues may be skipped

  bool HasData() const { return baseClass_ && DateTime::Now() < expireTime_; }
  void PutOff() {
    if (HasData()) expireTime_ = End();
  }
  // The row of the step that the quest is at.
  Ptr<IES::IESClass> BaseClass() const;

 private:
  static DateTime End() { return DateTime::Now() + TimeSpan::FromSeconds(15); }

  Ref<IES::IESClass> baseClass_;  // that of a search for materials may end meanwhile
  DateTime expireTime_;
};

struct QuestHintData {
  struct DialogTime {
    Str dialogName;
    int32_t time = 0;  // seconds
  };
  Str lastQuest, currQuest;
  std::vector<DialogTime> hintList;
};

// Things that the player has got, summed up since the list was last emptied.
class ItemLog {
 public:
  struct NewItemInfo {
    Str IdSpace;  // "Item", "FamilyItem", "GameMoney" or "Exp"
    int32_t classId = 0, Count = 0;
  };
  void Add(const Str& idspace, int32_t classId, int32_t count);
  void Clear();
  const std::vector<NewItemInfo>& ItemList() const { return items_; }
  DateTime Time() const { return start_; }

 private:
  std::vector<NewItemInfo> items_;
  DateTime start_ = DateTime::Now();
};

struct NewItemInstance {
  Str IdSpace;  // "Item" or "FamilyItem"
  int32_t classId = 0, Handle = 0, Count = 0;
  bool IsSeen = false;  // it was taken in a window, such as a shop's
};

struct NoticeInfo {
  ENUM(NoticeType, int32_t, None, Levelup, JobLevelup, QuestStart, Status, QuestGainUI);
  NoticeType noticeType{};
  int32_t index = 0;
  Str senderName = "", textMsg = "", imgName = "";
  bool isQuorra = false;  // the picture moves
  Ref<ClientLib::ItemInstance> item;
  int32_t questId = 0;
};

ENUM(Alarm, int32_t, None, Craft, EventDungeon, ScenarioDungeon, DailyDungeon, WeeklyDungeon, DayoftheWeekDungeon, SubQuest, ItemLevelup,
     ItemTranscendence, ItemReinforce, Job, FieldAchievement, Achievement, DailyEvents, Mail, Vidaru, Companion, Fellow, CharacterEquipInfo,
     Card, CharacterTitle, Event, Partner, Box);

// A number that flies up from the target of a hit.
struct UI_DamageInfo {
  bool Buffering = true;  // until the hit's time has come
  int32_t attacker_handle = 0, target_handle = 0;
  int32_t damage = 0, subdamage = 0, hitCount = 0;
  GameCommon::HitType hitType{};
  float damageBoost = 0;
  bool BoostConditionActive = false;
  int32_t SkillobjectEventClassId = 0;
  double UnscaledTime = 0;       // of the hit, then of its showing
  IES::RowList DamageEventList;  // still to be shown
  int32_t Told = 0;              // of the damage, by those that were
};
struct UI_Balloon {
  int32_t sender_handle = 0;
  Str message;
};
struct UI_EmoticonInfo {
  int32_t handle = 0;
  Str iconName;
};
struct UI_Chat {
  int32_t sender_handle = 0;
  Str name, message;
  DateTime receiveTime;
};
struct UI_System {
  Str sender, message;
  DateTime receiveTime;
};

}  // namespace UI

using namespace UI;
