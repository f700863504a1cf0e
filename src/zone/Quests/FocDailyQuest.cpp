/*
 * Keeps a player's daily quest counters, reports them to the web service in batches and claims
 * their rewards. Load fills the list from stored records and the quest table, and gameplay then
 * raises counters through UpdateDailyQuestCount, which also collects the amounts in
 * batch_.Waiting. OnUpdate sends those amounts when its timer elapses and begins counters anew
 * after a change of date. A reward request is refused while such a timed batch is under way, and
 * otherwise sends the waiting counts before it asks for the reward. Answers arrive later, so their
 * handlers look the component up again before they touch it.
 */
#include "zone/Quests/FocDailyQuest.h"

#include <algorithm>

#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "rules/PureFormula/ItemUtil.h"
#include "services/WebGameService/Achievements.h"
#include "services/WebGameService/Commands.h"
#include "services/WebGameService/StoredItem.h"
#include "wire/Packet/Message/Achievement.h"
#include "zone/Contracts/IPersistencyClient.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Quests/QuestRewards.h"

namespace ZoneServerLib::Components::Basic {

using namespace Packet::Message;
using IES::IESTableManager::GetClass;
using Logger::Log::Error;

static constexpr std::string_view kLogger = "FocDailyQuest", kTable = "DailyQuest";

// Compares calendar dates, not elapsed hours: a quest registered at 23:59 is reset by a check at
// 00:01. Reset also renews LastRegistTime, so the next call on the same day returns true.
bool DailyQuestInstance::Update() {
  if (DateTime::Now().Date() == LastRegistTime.Date()) return true;
  Reset();
  return false;
}

// Rebuilds the list from nothing, so it also drops amounts that were waiting for the service. It
// must run before counting starts, because UpdateDailyQuestCount ignores events while the list is
// empty.
void FocDailyQuest::Load(const Seq<DailyQuestModel>& quests) {
  if (ClientDisposed()) return Error(kLogger, "{0} - Client Disposed", Quest::NamesOf(Parent()));
  batch_.Waiting.clear();
  _dailyQuestList.clear();
  for (const DailyQuestModel& quest : quests) {
    auto& loaded = _dailyQuestList[quest.DailyQuestClassId];
    loaded.ClassId = quest.DailyQuestClassId;
    loaded.Count = quest.Count;
    // A null list from storage is left out, so Rewards stays the empty list that the instance
    // starts with.
    if (!quest.Rewards.IsNull()) loaded.Rewards = quest.Rewards;
  }
  if (!IES::IESTableManager::Contains(kTable)) return;
  // Indexing creates the quests that have no stored record, with a count of 0. Without these
  // entries UpdateDailyQuestCount would fail to find them.
  for (const auto row : IES::IESTableManager::GetTable(kTable)->Rows()) _dailyQuestList[row->ClassId()].ClassId = row->ClassId();
  SendDailyQuestListToClient(true);
}

// Packets for the client.

static PKS_ZC_UPDATE_DAILY_QUEST_ONCE PacketOf(const DailyQuestInstance& quest) {
  PKS_ZC_UPDATE_DAILY_QUEST_ONCE packet;
  packet.ClassId = quest.ClassId;
  packet.Count = quest.Count;
  packet.Rewards = quest.Rewards;
  return packet;
}

void FocDailyQuest::SendDailyQuestListToClient(bool loaded) {
  if (ClientDisposed()) return;
  PKS_ZC_UPDATE_DAILY_QUEST packet;
  packet.Loaded = loaded;
  for (const auto& [id, quest] : _dailyQuestList) packet.DailyQuests.Add(PacketOf(quest));
  Parent()->SendPacket(packet);
}
void FocDailyQuest::SendUpdatedDailyQuestToClient(const DailyQuestInstance& quest) { Parent()->SendPacket(PacketOf(quest)); }

// Counting.

void FocDailyQuest::UpdateDailyQuestCount(std::string_view type, int32_t count) {
  if (_dailyQuestList.empty()) return;  // not loaded yet
  const auto row = GetClass(kTable, type);
  if (!row) return Error(kLogger, "UpdateDailyQuestCount Fail _ not found DailyQuest in the Table - ClassName : [{0}]", type);
  // The list is searched rather than indexed, so that counting can't create an entry which Load
  // didn't make.
  auto* quest = _dailyQuestList.Find(row->ClassId());
  if (!quest) return Error(kLogger, "UpdateDailyQuestCount Fail _ not found DailyQuest in update list- ClassId : [{0}]", row->ClassId());
  const int32_t maxCount = row->GetIntOrDefault("MaxCount");
  if (maxCount == 0) return Error(kLogger, "dailyquest - {0} prop [MaxCount] was 0", row->ClassId());
  // A full counter ends here: nothing more is collected for the service and the client gets no
  // packet.
  if (quest->Count >= maxCount) return;
  // The shown count stops at the maximum, but the full amount is put in the batch. With MaxCount
  // 10, Count 8 and count 5, the client sees 10 while 5 is added to the waiting amount.
  quest->Count = std::min(maxCount, quest->Count + count);
  batch_.Waiting[quest->ClassId] += count;
  SendUpdatedDailyQuestToClient(*quest);
}

void FocDailyQuest::UpdateGetItemDailyQuest(std::string_view group, std::string_view subCategory, int32_t count) {
  using namespace PureFormula;
  // One item raises at most one counter, and the first match wins. The subcategory is tested
  // before the group, so equipment whose subcategory passes this test counts as material.
  if (ItemUtil::IsManufacturedForDailyQuestBySubCategory(subCategory)) {
    UpdateDailyQuestCount("GetMaterialItemCount", count);
  } else if (ItemUtil::IsEquipment(group)) {
    UpdateDailyQuestCount("GetEquipItemCount", count);
  } else if (ItemUtil::IsBossCard(group)) {
    UpdateDailyQuestCount("GetBossCardCount", count);
  }
}

Promise<> FocDailyQuest::UpdateDailyQuestRequest() {
  // Without a connection to the service the promise still resolves, and the waiting amounts stay
  // in the batch for a later attempt.
  if (!Quest::PersistencyOf(Parent())) {
    if (!batch_.Waiting.empty()) Error(kLogger, "UpdateDailyQuestRequest - m_parent or client was null");
    return Promise<>::Resolved();
  }
  const auto ask = [](FocDailyQuest& self, const Quest::Counts& sent) {
    return Quest::PersistencyOf(self.Parent())->Send(Web::QueryUpdateDailyQuest{Dict<int32_t, int32_t>(sent)});
  };
  // Applies the answer to the component as it is by then, when further amounts may already have
  // been collected in Waiting.
  const auto apply = [](FocDailyQuest& self, const Web::QueryUpdateDailyQuest::Response& answer, const Quest::Counts&) {
    // The service has begun a new day.
    for (const auto& [id, count] : answer.SuccessRefreshList) {
      auto* quest = self._dailyQuestList.Find(id);
      if (!quest) continue;
      quest->Reset();
      // The service's count doesn't include what is still waiting here, so that is added on top: a
      // count of 3 with 2 waiting shows 5. The Reset before it has also cleared the rewards taken
      // and renewed the date.
      quest->Count = count + self.batch_.Waiting.Of(id);
      self.SendUpdatedDailyQuestToClient(*quest);
    }
    // What it refuses still counts here, and is sent again.
    for (const auto& [id, count] : answer.FailedList)
      if (self._dailyQuestList.Find(id)) self.batch_.Waiting[id] += count;
  };
  return Quest::Batch<FocDailyQuest, Quest::Counts>::Send(*this, &FocDailyQuest::batch_, ask, apply);
}

// Leaving the world sends the waiting counts. Without a parent the promise is rejected, so the
// caller can tell this from a save that had nothing to do.
Promise<> FocDailyQuest::SaveData() { return Parent() ? UpdateDailyQuestRequest() : Promise<>::Rejected(NullError("m_parent")); }

void FocDailyQuest::OnUpdate(double elapsedTime) {
  if (!_updateTimer.Update(elapsedTime)) return;
  _updateTimer.Reset();
  // Skips this round if a batch is still on its way, for instance one begun by a reward request.
  // The amounts remain in Waiting until a later round.
  if (!batch_.IsSending() && !batch_.Waiting.empty()) {
    // Until the answer is in, both reward requests are refused, since the service may not yet know
    // the latest counts.
    _isUpdating = true;
    // Catch stands before Then, so the flag is cleared after a failure as well. In the other order
    // one failed request would leave rewards refused.
    UpdateDailyQuestRequest()
        .Catch([](const std::exception& error) { Error(kLogger, "UpdateDailyQuestRequest - {0}", error.what()); })
        .Then([later = Quest::Later(*this)] {
          // The component may be gone when the answer arrives, so the flag is reached through a
          // weak reference.
          if (const auto self = later.lock()) self->_isUpdating = false;
        });
  }
  // The day change is noticed by this timed check and not at midnight itself, so a counter can
  // keep yesterday's value until the timer next elapses.
  for (auto& [id, quest] : _dailyQuestList)
    if (!quest.Update()) SendUpdatedDailyQuestToClient(quest);
}

void FocDailyQuest::Cheat_DailyQuestYesterDay() {
  // Changes the dates alone. Counters and rewards stay until the next timed check in OnUpdate
  // finds the older date and resets them.
  for (auto& [id, quest] : _dailyQuestList) quest.LastRegistTime = quest.LastRegistTime.AddDays(-1);
}

// Rewards.

DailyQuestInstance* FocDailyQuest::TotalClearTarget() {
  // The row named TotalCount has an entry in the same list as the ordinary quests. Its Count is
  // the number of rewards taken, and its Rewards are those of the total reward.
  const auto row = GetClass(kTable, "TotalCount");
  auto* total = row ? _dailyQuestList.Find(row->ClassId()) : nullptr;
  if (!total) Error(kLogger, row ? "Not Found TotalCount Class In List" : "Not Found TotalCount Class");
  return total;
}

// Takes over the parts that the answers to both requests have in common.
template <class Answer, class Reply>
static void TakeRewards(FieldObject& player, const Answer& answer, Reply& reply) {
  // Collects the keys of the gains for the reply; the amounts aren't passed on there.
  const auto name = [](Seq<int32_t>& ids, const auto& gains) {
    for (const auto& gain : gains) ids.Add(gain.first);
  };
  // Taking the items changes the player's inventory and yields what was gained, so this must run
  // once per answer and before the reply is sent.
  name(reply.rewardItems, Quest::TakeItems(player, answer.CreatedItems, answer.UpdatedItems));
  name(reply.rewardFamilyItems, Quest::TakeFamilyItems(player, answer.UpdateFamilyItems));
}

void FocDailyQuest::RewardRequest(int32_t questClass) {
  using Answer = Web::DailyQuestRewardRequest::Response;
  using enum PKS_ZC_DAILYQUEST_REWARD_RESULT::errorType;
  const auto* quest = _dailyQuestList.Find(questClass);
  // A quest whose reward was taken today is dropped without a reply. An unknown quest passes, and
  // is refused below if the table doesn't have it either.
  if (ClientDisposed() || (quest && !quest->Rewards.empty())) return;
  PKS_ZC_DAILYQUEST_REWARD_RESULT reply;
  reply.questClass = questClass;
  reply.rewardItems = reply.rewardFamilyItems = Seq<int32_t>(empty);
  const auto refuse = [&](PKS_ZC_DAILYQUEST_REWARD_RESULT::errorType error) {
    reply.error = error;
    Parent()->SendPacket(reply);
  };
  if (_isUpdating) return refuse(ISUPDATING);
  const auto row = GetClass(kTable, questClass);
  if (!row) return refuse(NOT_EXIST_DAILY_QUEST);
  const auto rewards = IES::IESTableManager::GetTable("DailyQuestReward");
  // Reward rows are grouped under the quest's class name, and the first of them supplies the class
  // id for the reply.
  const auto rows = rewards ? rewards->GetByCategory(row->ClassName()) : IES::RowList();
  if (rows.empty()) return refuse(NOT_EXIST_DAILY_REWARD_CLASS);
  const int32_t rewardClassId = rows[0]->ClassId();

  // The counts are sent first, so that the service knows that the quest is complete.
  const auto later = Quest::Later(*this);
  // A failed update is logged and the chain goes on, so the reward is still requested. The service
  // then decides by the counts it has.
  UpdateDailyQuestRequest()
      .Catch([](const std::exception& error) { Error(kLogger, "UpdateDailyQuestRequest(int) - {0}", error.what()); })
      .Then([later, questClass] {
        const auto self = Quest::Living(later);
        const auto persistency = self ? Quest::PersistencyOf(self->Parent()) : nullptr;
        // The throw skips the success handler and ends in the last Catch, which tells the player
        // if the component still lives.
        if (!persistency) throw NullError("m_parent or client was null");
        return persistency->Send(Web::DailyQuestRewardRequest{questClass});
      })
      .Then([=](const Answer& answer) mutable {
        // Each handler holds its own copy of reply, so what is filled in here doesn't show up in
        // the copy that the Catch below sends.
        const auto self = Quest::Living(later);
        if (!self || self->ClientDisposed()) return Error(kLogger, "Client Disposed");
        FieldObject& player = *self->Parent();
        using enum Answer::ErrorCode;
        if (answer.Result == Success) {
          TakeRewards(player, answer, reply);
          reply.error = SUCCESS;
          reply.rewardClassId = rewardClassId;
          if (auto* done = self->_dailyQuestList.Find(questClass)) {
            // Storing the rewards is what makes RewardRequest ignore this quest for the rest of
            // the day.
            done->Rewards = answer.RewardList.IsNull() ? Seq<int32_t>(empty) : answer.RewardList;
            self->SendUpdatedDailyQuestToClient(*done);
          }
          if (auto* total = self->TotalClearTarget()) {
            // The total is raised here directly and not through UpdateDailyQuestCount, so it is
            // neither capped at MaxCount nor put in the batch for the service.
            ++total->Count;
            self->SendUpdatedDailyQuestToClient(*total);
          }
        } else {
          // Translates the service's codes into those of the client; one without a counterpart
          // becomes UNKNOWN, and the log keeps the original.
          reply.error = answer.Result == NotExistFamily       ? NOT_EXIST_FAMILY
                        : answer.Result == NotExistDailyQuest ? NOT_EXIST_DAILY_QUEST
                        : answer.Result == InvalidData        ? NOT_EXIST_DAILY_REWARD_CLASS
                        : answer.Result == DuplicationReward  ? DUPLICATION_REWARD
                                                              : UNKNOWN;
          Error(kLogger, "DailyQuestRewardRequest Fail - Error [{0}]", answer.Result);
        }
        player.SendPacket(reply);
      })
      .Catch([=](const std::exception& error) mutable {
        Error(kLogger, "DailyQuestRewardRequest Error {0}", error.what());
        reply.error = WEB_EXCEPTION;
        if (const auto self = Quest::Living(later)) self->Parent()->SendPacket(reply);
      });
}

// Unlike RewardRequest it doesn't send the waiting counts first, and it leaves the check for an
// earlier claim to the service, which answers DuplicationReward.
void FocDailyQuest::TotalRewardRequest(int32_t targetClass) {
  using Answer = Web::DailyQuestTotalRewardRequest::Response;
  using enum PKS_ZC_DAILY_QUEST_TOTAL_REWARD_RESULT::errorType;
  const auto persistency = Quest::PersistencyOf(Parent());
  if (ClientDisposed() || !persistency) return;
  PKS_ZC_DAILY_QUEST_TOTAL_REWARD_RESULT reply;
  reply.rewardItems = reply.rewardFamilyItems = reply.rewardList = Seq<int32_t>(empty);
  if (_isUpdating) {
    reply.error = UPDATING;
    Parent()->SendPacket(reply);
    return;
  }
  const auto later = Quest::Later(*this);
  persistency->Send(Web::DailyQuestTotalRewardRequest{targetClass})
      .Then([=](const Answer& answer) mutable {
        const auto self = Quest::Living(later);
        if (!self || self->ClientDisposed()) return Error(kLogger, "Client Disposed");
        FieldObject& player = *self->Parent();
        using enum Answer::ErrorCode;
        if (answer.Result == Success) {
          reply.error = SUCCESS;
          // A null list leaves the empty one set above, so both the reply and the stored total get
          // a list that isn't null.
          if (!answer.RewardList.IsNull()) reply.rewardList = answer.RewardList;
          TakeRewards(player, answer, reply);
          if (auto* total = self->TotalClearTarget()) {
            // Only Rewards changes; the total's Count stays as it is until the day's reset.
            total->Rewards = reply.rewardList;
            self->SendUpdatedDailyQuestToClient(*total);
          }
        } else {
          reply.error = answer.Result == NotExistFamily        ? NOT_EXIST_FAMILY
                        : answer.Result == DuplicationReward   ? DUPLICATION_REWARD
                        : answer.Result == NotEnoughClearCount ? NOT_ENOUGH_CLAER_COUNT
                                                               : UNKNOWN;
          Error(kLogger, "DailyQuest Total Reward Request Fail - Error [{0}]", answer.Result);
        }
        player.SendPacket(reply);
      })
      .Catch([=](const std::exception& error) mutable {
        Error(kLogger, "DailyQuest Total Reward Request Error {0}", error.what());
        reply.error = WEB_EXCEPTION;
        // A player who has left gets no reply, and the error is only logged.
        if (const auto self = Quest::Living(later)) self->Parent()->SendPacket(reply);
      });
}

}  // namespace ZoneServerLib::Components::Basic
