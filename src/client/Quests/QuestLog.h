// The player's quests: their objectives, the one that is followed, and those that are over.
#pragma once

#include <vector>

#include "base/DateTime.h"
#include "base/Event.h"
#include "base/OrderedMap.h"
#include "client/Quests/QuestInfo.h"
#include "client/Session/Subject.h"
#include "client/World/IESProxy.h"

namespace ClientLib {

// The zone's record of a quest that the player has had.
struct QuestRecord {
  int32_t questId = 0;
  Ptr<IESClass> questClass;
  int32_t state = 0;  // a ProgressCheckerState
  int32_t completeCount = 0;
  OrderedMap<Str, double> props;

  double GetOrDefault(std::string_view key) const {
    const double* value = props.Find(key);
    return value ? *value : 0;
  }
  void Set(std::string_view key, double value) { props[Str(key)] = value; }
};

class QuestLog final : public Subject {
 public:
  using Subject::Subject;
  using Checkers = std::vector<Ref<ProgressChecker>>;

  // The objectives that the zone reports.
  const Checkers& Attached() const { return attached_; }
  void Attach(const Ref<ProgressChecker>& checker) { attached_.push_back(checker); }
  void Detach(const Ref<ProgressChecker>& checker) { std::erase(attached_, checker); }
  // The client's own steps for some of them: see ProgressCheckers.h.
  const Checkers& Steps() const { return steps_; }
  void AddStep(const Ref<ProgressChecker>& step) { steps_.push_back(step); }
  void RemoveStep(const Ref<ProgressChecker>& step) { std::erase(steps_, step); }

  const std::vector<QuestRecord>& Records() const { return records_; }
  void AddRecord(QuestRecord record) { records_.push_back(std::move(record)); }
  // Of a record that is there already, only the status changes.
  void UpdateRecord(int32_t questId, const Seq<Packet::Message::PKS_ZC_PROPERTY>& props);
  void RemoveRecord(int32_t questId);
  bool IsCompleted(std::string_view questName) const;

  // The quest that the player follows. It may be a step that the client made for a quest.
  const QuestInfo& Current() const { return current_; }
  // Raises the event, unless it is the same quest.
  void Current(const QuestInfo& value);
  base::Event<const Events::ChangeCurrQuestEventArgs&> OnChangeCurrQuest;
  DateTime CurrentSince() const { return currentSince_; }  // in UTC
  // The quest itself, also where one of the client's own steps for it is followed.
  int32_t CurrentId() const { return current_.classId < 0 ? -current_.classId : current_.classId; }
  Str CurrentIdspace() const;
  // The quest's class name; absent if it isn't in the table "Quest".
  Str CurrentName() const;

  // Whose dialogues may be skipped.
  int32_t AllowSkipQuestId() const { return allowSkip_; }
  void AllowSkipQuestId(int32_t value) { allowSkip_ = value < 0 ? -value : value; }

  // The craft whose materials are gathered for a quest.
  const CraftInfo& SelectedCraft() const { return craft_; }
  void SelectedCraft(const CraftInfo& value) { craft_ = value; }

  void Forget(Ended what) override;

 private:
  Checkers attached_, steps_;
  std::vector<QuestRecord> records_;
  QuestInfo current_;
  DateTime currentSince_ = DateTime::MinValue;
  int32_t allowSkip_ = 0;
  CraftInfo craft_;
};

}  // namespace ClientLib
