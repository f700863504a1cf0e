// Quest components with the state that a test sets, which note the messages that they get.
#pragma once

#include <set>

#include "base/Format.h"
#include "zone/Contracts/Messages/QuestMessages.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Quests/FocQuestMain.h"
#include "zone/Quests/FocQuestSub.h"

// The base is a parameter, so that main and sub quests get the same answers and the same log.
// Queries read the sets, which a test fills beforehand; notifications only append to Heard, each
// entry closed by a space, so Take() returns them in order of arrival and empties the log.
template <class Base>
struct FakeQuests : Base {
  std::set<int32_t> Steps, Completed, Held;
  std::string Heard;

  // "NotifyClick:boar " for each message since the last call.
  std::string Take() { return std::exchange(Heard, ""); }

  bool HasProgressChecker(int32_t id) override { return Steps.contains(id); }
  bool HasRemoveItem(int32_t id) override { return Held.contains(id); }
  bool IsCompletedQuest(int32_t id) override { return Completed.contains(id); }
  // The name is ignored and the state is left as the caller passed it; one entry in Steps is
  // enough for a yes.
  bool TryGetQuestStatus(std::string_view, ZoneServerLib::ProgressCheckerState&) override { return !Steps.empty(); }
  void RegionQuestCheck(int32_t id) override { Heard += Format("region:{0} ", id); }
  void QuestDialogShow(int32_t id, const Str& dialog) override { Heard += Format("dialog:{0}:{1} ", id, dialog); }
  void OnReceiveMsg(Ptr<ZoneServerLib::IMessageTarget> sender, std::string_view id, Ptr<IES::MessageBase> body) override {
    using namespace ZoneServerLib::Messages;
    using IES::As;
    // The id comes first and the cast that fits adds its fields. A body of another type leaves the
    // id alone.
    Heard += id;
    if (const auto start = As<StartQuestMessage>(body)) Heard += Format(":{0}", start->questName);
    // The second field is a comparison, so the text doesn't depend on handle numbers. The sender
    // is needed only here.
    if (const auto complete = As<CompleteProgressCheckerMessage>(body))
      Heard += Format(":{0}:{1}", complete->completeProgClassName, complete->npcHandle == sender->Handle());
    if (const auto progress = As<NotifyProgressMessage>(body)) Heard += Format(":{0}", progress->ClassNameOfTarget);
    if (const auto click = As<NotifyClickMessage>(body)) Heard += Format(":{0}", click->TargetName);
    if (const auto jobs = As<NotifyJobChangedMessage>(body)) Heard += Format(":{0}:{1}", jobs->NewJobName, jobs->JobList.size());
    // Only the first quest is noted, so the message must carry at least one.
    if (const auto unlocked = As<NotifyUnlockQuestMessage>(body)) Heard += Format(":{0}", unlocked->quests[0]);
    Heard += " ";
  }
};

using FakeMainQuests = FakeQuests<ZoneServerLib::FocQuestMain>;

struct FakeSubQuests : FakeQuests<ZoneServerLib::FocQuestSub> {
  std::set<int32_t> Unlocked;

  bool IsUnlockedQuest(int32_t id) override { return Unlocked.contains(id); }
  // Adding the id to Steps ends this state, while IsUnlockedQuest stays true.
  bool IsUnlockedButNotStartQuest(int32_t id) override { return Unlocked.contains(id) && !Steps.contains(id); }
  void CancelQuest(int32_t id) override { Heard += Format("cancel:{0} ", id); }
  void OnStartQuestReceive(int32_t id) override { Heard += Format("start:{0} ", id); }
};
