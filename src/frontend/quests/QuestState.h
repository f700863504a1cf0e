// What screens and reactions to packets have to know of the player's quests: questState().PlayerQuestList
#pragma once

#include <vector>

#include "base/DateTime.h"
#include "client/Fwd.h"
#include "data/IES/IESClass.h"
#include "foundation/Util/Vec2.h"
#include "frontend/kit/LabelColor.h"
#include "frontend/session/SessionState.h"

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

// A quest that is to start by itself, within 15 seconds.
class AutoStartQuestData {
 public:
  AutoStartQuestData() = default;
  AutoStartQuestData(Ptr<IES::IESClass> quest, int32_t allowedSkipQuest);

  int32_t allowedSkipQuest = 0;  // whose dialogues may be skipped

  bool HasData() const { return baseClass_ && DateTime::Now() < expireTime_; }
  // The row of the step that the quest is at.
  Ptr<IES::IESClass> BaseClass() const;

 private:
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

// Goes on in the next session.
struct LastingQuestState {
  int32_t CurrentSelectedQuest = 0;
  Str PrivateChannelOnlyQuest;  // can be played in a private channel alone
  Str LastMainQuestName;        // for the loading screen's tip
  QuestHintData QuestHint;
  AutoStartQuestData AutoStartQuest;
};

struct QuestState : LastingQuestState {
  using Lasting = LastingQuestState;
  std::vector<Ref<QuestCategoryInfo>> PlayerQuestList;  // after a change, raise PlayerQuestListChanged
  Ref<IES::IESClass> selectedQuest;                     // played by itself; may be a step of the client's own
  HudQuestUpdateInfo IsUpdateQuestMsgList;
  int32_t ReservedAutoPlayId = 0;

  int32_t selectDialogIndex = -1;
  bool OpenDialogText = false;
};
inline QuestState& questState() { return OfSession<QuestState>(); }

}  // namespace UI
