// Requests for rewards of progress, and about the character itself.
#include <algorithm>

#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "rules/PureFormula/PoseUtil.h"
#include "services/WebGameService/Progress.h"
#include "wire/Packet/Message/Achievement.h"
#include "wire/Packet/Message/Character.h"
#include "wire/Packet/Message/Reward.h"
#include "wire/Packet/Message/Social.h"
#include "zone/Combat/FocAbilityInventory.h"
#include "zone/Combat/FocJobInventory.h"
#include "zone/Combat/JobInstance.h"
#include "zone/Contracts/IPersistencyClient.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Items/FamilyBuffInstance.h"
#include "zone/Items/FamilyProperty.h"
#include "zone/Items/FocFamilyBuffInventory.h"
#include "zone/Items/FocFamilyItems.h"
#include "zone/Items/FocItemInventory.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Objects/FieldObject_Extend.h"
#include "zone/Quests/FocAchievement.h"
#include "zone/Quests/FocDailyQuest.h"
#include "zone/Quests/FocFieldAchievement.h"
#include "zone/Quests/FocMasterAchievement.h"
#include "zone/Requests/Ask.h"

namespace ZoneServerLib::ClientPacketDispatchers {

using namespace Packet::Message;
using IES::IESTableManager::GetClass;
using Logger::Log::Error;

// Finds a component by its type. The result is a bare pointer that keeps nothing alive, so use it
// at once and look it up again in a callback instead of capturing it.
template <class Comp>
static Comp* CompOf(Ptr<FieldObject> player) {
  // A missing player gives null, just as a missing component does, so callers test only the
  // result.
  return player ? player->GetComp<Comp>() : nullptr;
}

// Rewards. The components send the requests to the service, and the replies.

void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_ACHIEVEMENT_REWARD& request) {
  // Tested before the sync, because ForcedSyncCachedAchievements is called on it right away.
  auto* achievements = CompOf<FocAchievement>(Player());
  if (!achievements) return;
  // The counts are sent first, so that the service knows what the player has reached.
  Ask(achievements->ForcedSyncCachedAchievements(), [request](ClientPacketDispatcher& self) {
    // Runs once the counts have been sent. The component is looked up anew, since the player may
    // have left by then, and the request is a copy because the packet's reference does not outlive
    // the handler.
    if (auto* achievements = CompOf<FocAchievement>(self.Player())) achievements->Reward(request.Achievements, request.All);
  });
}

void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_FIELDACHIEVEMENT_REWARD& request) {
  if (auto* achievements = CompOf<FocFieldAchievement>(Player())) achievements->Reward(request.fieldAchieveId);
}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_FIELDACHIEVEMENT_REWARD_ALL&) {
  if (auto* achievements = CompOf<FocFieldAchievement>(Player())) achievements->RewardAll();
}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_DAILY_QUEST_REWARD_REQUEST& request) {
  if (auto* quests = CompOf<FocDailyQuest>(Player())) quests->RewardRequest(request.questClass);
}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_DAILY_QUEST_TOTAL_CLEAR_REWARD_REQUEST& request) {
  if (auto* quests = CompOf<FocDailyQuest>(Player())) quests->TotalRewardRequest(request.targetClass);
}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_MASTER_ACHIEVEMENT_REWARD_REQUEST& request) {
  if (auto* achievements = CompOf<FocMasterAchievement>(Player()))
    achievements->RewardRequest(request.targetClassId, request.rewardClassId);
}
// Rank points use the same RewardRequest as the other master achievements, but here the target
// comes from the table's RankPoint row; the client chooses only the reward.
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_MASTER_ACHIEVEMENT_RANKPOINT_REWARD_REQUEST& request) {
  const auto row = GetClass("MasterAchievement", "RankPoint");
  // Without the row there is no target id to pass, so the request ends with a log entry and no
  // answer.
  if (!row)
    return Error("ClientPacketDispatcher", "not found MasterAchievementRankPoint class, idSpace:{0}, className:{1}", "MasterAchievement",
                 "RankPoint");
  if (auto* achievements = CompOf<FocMasterAchievement>(Player())) achievements->RewardRequest(row->ClassId(), request.rewardClassId);
}

void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_GET_REST_POINT_REWARD&) {
  static constexpr char kLogger[] = "GetRestPointReward";
  using enum PKS_ZC_GET_REST_POINT_REWARD::RESULT;
  // The point defaults to 0, so refusals can leave it out; only the success below passes a real
  // value.
  const auto reply = [](ClientPacketDispatcher& self, PKS_ZC_GET_REST_POINT_REWARD::RESULT result, int32_t point = 0) {
    PKS_ZC_GET_REST_POINT_REWARD packet;
    packet.result = result;
    packet.resultPoint = point;
    self.SendPacket(packet);
  };
  if (!Player()) return Error(kLogger, "client or player is null");
  // One request at a time: a second one during the first is answered with FAILED instead of being
  // sent. This handler never sets the flag itself but hands it to Ask as a member pointer.
  if (_isRunningRestPointReward) return reply(*this, FAILED);
  Ask(
      &ClientPacketDispatcher::_isRunningRestPointReward, PersistencyClient()->Send(Web::GetRestPointReward{}),
      [reply](ClientPacketDispatcher& self, const Web::GetRestPointReward::Response& answer) {
        // If the player has gone, nothing is applied here and no reply is sent.
        const auto player = self.Player();
        if (!player) return;
        // Money is optional in the answer and is set as a new total. The inventories below are
        // each updated only if the player has them, so one missing part does not hold up the
        // others.
        if (answer.CurrentGameMoney) player->SetGameMoney(*answer.CurrentGameMoney, false, true);
        if (const auto items = player->FamilyItems()) items->Update(answer.RewardFamilyItem);
        if (auto items = player->Items()) items->ReflectionItems(answer.RewardCreatedItems, answer.RewardUpdatedItems, true);
        // The property and the reply both take the service's RestPoint, so the zone and the client
        // end with the same number.
        if (auto properties = player->FamilyProps()) properties->SetFamilyPropertySync("RestPoint", answer.RestPoint);
        reply(self, SUCCESS, answer.RestPoint);
      },
      [reply](ClientPacketDispatcher& self, const std::exception& error) {
        Error(kLogger, "{0}", error.what());
        // The flag concerns only running requests, so the client may ask again after this failure.
        reply(self, FAILED);
      });
}

// The character.

void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_SET_CHARACTERTITLE& request) {
  using Answer = Web::SetCharacterTitle::Response;
  const auto player = Player();
  // Choosing the title already worn ends here, without a call to the service and without an
  // answer.
  if (!player || request.Title == player->Title()) return;
  // The service gets the present title along with the wanted one.
  Ask(
      nullptr, PersistencyClient()->Send(Web::SetCharacterTitle{player->Title(), request.Title}),
      [](ClientPacketDispatcher& self, const Answer& answer) {
        const auto player = self.PlayerOrDisposed();
        // Any error code leaves the title as it is, and the client is sent nothing from here.
        if (!player || answer.Error != Answer::ErrorCode::Ok) return;
        // The title is taken from the answer, not from the request. It is set before the stats are
        // queued for recalculation, so that they are worked out with the new title.
        player->Title(answer.CharTitleId);
        player->RecalcByQueue({ScriptMsg::recalcStat});
      },
      [](ClientPacketDispatcher&, const std::exception& error) {
        Error("CharacterTitle", "PKS_CZ_SET_CHARACTERTITLE error - {0}", error.what());
      });
}

void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_LEARN_ABILITY& request) {
  if (auto* abilities = CompOf<FocAbilityInventory>(Player())) abilities->Learn(request.classId, request.materials);
}

void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_JOB_ACQUIRE& request) {
  // AcquireJobByWeb has told the player of the failure already.
  if (auto* jobs = CompOf<FocJobInventory>(Player())) jobs->AcquireJobByWeb(request.jobId).Catch([] {});
}

// Finds the job by its handle, refuses while the player is busy, and then leaves the change to
// ChangeJob, whose outcome arrives later in one of the two callbacks.
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_JOB_CHANGE& request) {
  using enum PKS_ZC_JOB_CHANGE::RESULT;
  const auto reply = [](ClientPacketDispatcher& self, PKS_ZC_JOB_CHANGE::RESULT result, int32_t handle) {
    PKS_ZC_JOB_CHANGE packet;
    packet.result = result;
    packet.handle = handle;
    self.SendPacket(packet);
  };
  const auto player = Player();
  auto* jobs = CompOf<FocJobInventory>(player);
  // CompOf returns null for a null player, so this test also covers the uses of player below.
  if (!jobs) return;
  const auto job = jobs->FindByHandle(request.handle);
  // Refusals made before ChangeJob is called carry handle 0; those made after it carry the job's
  // handle.
  if (!job) return reply(*this, INVALID_HANDLE, 0);
  // Any one of these states is enough to refuse, and all share one code: a frozen player gets
  // FAILED_INCOMBAT even outside combat.
  if (player->IsFreeze() || player->IsInQuickMove() || player->IsInKnockback() || player->IsInAttack() || player->IsInCombat())
    return reply(*this, FAILED_INCOMBAT, 0);
  // The handle is read now and copied into both callbacks, so they need not hold on to the job. A
  // result of false and an exception look the same to the client: INVALID_HANDLE.
  Ask(
      nullptr, jobs->ChangeJob(job),
      [reply, handle = job->Handle()](ClientPacketDispatcher& self, bool isChanged) {
        reply(self, isChanged ? SUCCESS : INVALID_HANDLE, handle);
      },
      [reply, handle = job->Handle()](ClientPacketDispatcher& self, const std::exception&) { reply(self, INVALID_HANDLE, handle); });
}

// Chat, emotions and the like.

void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_CHAT& request) {
  if (Player()) FieldObject_Extend::OnChatMessage(*Player(), request);
}

// Supplies PoseUtil with two ways to query the player, so that the rule itself needs to know
// nothing of the zone's objects.
static bool MayShow(FieldObject& player, const IESClass& emotion) {
  const auto hasBuff = [&player](const Seq<Str>& names) {
    const auto buffs = player.FamilyBuffInventory();
    // Buffs are matched by class name, and one match is enough. Without a buff inventory the
    // answer is no.
    return buffs && std::ranges::any_of(buffs->GetEnumerator(), [&](const auto& buff) { return names.Contains(buff->ClassName()); });
  };
  const auto wears = [&player](const Seq<Str>& categories) {
    // Worn items are matched by category, not by class name. An empty slot has no item, so
    // worn.second is tested before it is used.
    const auto items = player.Items();
    return items && std::ranges::any_of(items->GetEquippedSlots(),
                                        [&](const auto& worn) { return worn.second && categories.Contains(worn.second->Category()); });
  };
  return PureFormula::PoseUtil::MayStrike(emotion, hasBuff, wears);
}

void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_EMOTION& request) {
  const auto emotion = GetClass("Emotion", request.classId);
  // The order matters, as MayShow takes references: the row and the player must be known to exist
  // before they are dereferenced. A refusal is silent.
  if (!emotion || !Player() || !MayShow(*Player(), *emotion)) return;
  PKS_ZC_EMOTION shown;
  shown.handle = Player()->Handle();
  shown.classId = request.classId;
  // Shown by a broadcast around the player, with the handle telling the receivers whose emotion it
  // is.
  Player()->BroadcastPacket_InRange(shown);
}

void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_EMOTICON& request) {
  // An emoticon only has to be in the table; the buff and equipment conditions of MayShow apply to
  // emotions alone.
  if (!Player() || !GetClass("Emoticon", request.iconName)) return;
  PKS_ZC_EMOTICON shown;
  shown.handle = Player()->Handle();
  shown.iconName = request.iconName;
  Player()->BroadcastPacket_InRange(shown);
}

}  // namespace ZoneServerLib::ClientPacketDispatchers
