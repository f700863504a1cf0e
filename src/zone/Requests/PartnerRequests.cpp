// Requests about companions and fellows.
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "services/WebGameService/Partners.h"
#include "services/WebGameService/StoredFamily.h"
#include "services/WebGameService/StoredItem.h"
#include "wire/Packet/Message/Crafting.h"
#include "wire/Packet/Message/Partner.h"
#include "zone/Contracts/IPersistencyClient.h"
#include "zone/Items/CompanionInstance.h"
#include "zone/Items/FamilyItem.h"
#include "zone/Items/FocFamilyBuffInventory.h"
#include "zone/Items/FocFamilyCompanions.h"
#include "zone/Items/FocFamilyFellowInventory.h"
#include "zone/Items/FocFamilyItems.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Quests/FocAchievement.h"
#include "zone/Requests/Ask.h"
#include "zone/Requests/Trade.h"

namespace ZoneServerLib::ClientPacketDispatchers {

using namespace Packet::Message;
using Logger::Log::Error;
using WebGameService::Contracts::Models::ECompanionStatus;

// Companions.

static Ptr<FocFamilyCompanions> CompanionsOf(Ptr<FieldObject> player) { return player ? player->FamilyCompanions() : nullptr; }

// A missing component is logged here, unlike in the fellow handlers below, which skip the request
// silently.
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_COMPANION_STATUS& request) {
  constexpr char kLogger[] = "ClientPacketDispatcher";
  auto companions = CompanionsOf(Player());
  if (!companions)
    return Error(kLogger, "can not found component '{0}'. '{1}' packet process is skipped", "FocFamilyCompanions",
                 "PKS_CZ_COMPANION_STATUS");
  // The cast accepts whatever number the packet holds, so the range test below must come before
  // the status is used. Both ends, None and Ride, are valid.
  const auto status = static_cast<ECompanionStatus>(request.Status);
  if (status < ECompanionStatus::None || status > ECompanionStatus::Ride)
    return Error(kLogger, "컴패니언 스테이터스 변경이 enum값을 초과 했다. There is no such status.");
  companions->ChangeCompanionStatus(request.Handle, status);
}

// Checks the request against the zone's own data first, then lets the service decide, and changes
// the companion and the items only from its answer. The order of the checks determines which
// refusal the client sees.
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_COMPANION_FEEDING& request) {
  using Answer = Web::CompanionFeeding::Response;
  using enum PKS_ZC_COMPANION_FEEDING_RESULT::Result;
  static constexpr char kLogger[] = "Companion";
  // Captures nothing and takes the dispatcher as a parameter, so that the callbacks below can copy
  // it and use it after this method has returned.
  const auto refuse = [](ClientPacketDispatcher& self, PKS_ZC_COMPANION_FEEDING_RESULT::Result result) {
    PKS_ZC_COMPANION_FEEDING_RESULT reply;
    reply.result = result;
    self.SendPacket(reply);
  };
  auto companions = CompanionsOf(Player());
  // Without companions there is no answer at all; from here on each refusal is sent to the client.
  if (!companions) return;
  const auto items = Player()->FamilyItems();
  if (!items) return refuse(*this, Failed);
  const auto companion = companions->Find(request.handle);
  const auto food = items->FindFamilyItem(request.familyItemId);
  if (!companion || !food) return refuse(*this, Invalid);
  // The count must lie between 1 and the size of the stack. With 5 in the stack, 5 passes, while
  // 0, -1 and 6 give Invalid_ItemCount.
  if (request.useItemCount <= 0 || request.useItemCount > food->StackCount()) return refuse(*this, Invalid_ItemCount);
  // The service is asked by class ids, not by the handle and item id of the request. Nothing is
  // taken from the stack here: the food's new state arrives as ResultItem.
  Ask(
      nullptr, PersistencyClient()->Send(Web::CompanionFeeding{companion->ClassId(), food->ClassId(), request.useItemCount}),
      [refuse](ClientPacketDispatcher& self, const Answer& answer) {
        if (answer.Result != Answer::ResultCode::Success) {
          Error(kLogger, "FeedingCompanion is failed. {0}", answer.Result);
          // Only the feeding limit has its own code for the client; every other failure of the
          // service becomes Failed, and the log keeps the exact result.
          return refuse(self, answer.Result == Answer::ResultCode::FailedMaxFeedCount ? Failed_MaxFeedCount : Failed);
        }
        // The player is looked up again because it may have changed or gone since the request was
        // sent. Each part is updated only if it is still there, and the reply is sent in either
        // case.
        const auto player = self.Player();
        if (auto companions = CompanionsOf(player)) companions->LoadDbInfo(*answer.Info);
        if (const auto items = player ? player->FamilyItems() : nullptr) items->Update({*answer.ResultItem});
        PKS_ZC_COMPANION_FEEDING_RESULT reply;
        reply.result = Success;
        reply.greatSuccess = answer.GreatSuccess;
        reply.CompanionResultExp = static_cast<int32_t>(answer.Info->Exp);
        self.SendPacket(reply);
      },
      [refuse](ClientPacketDispatcher& self, const std::exception& error) {
        Error(kLogger, "FeedingCompanion is rejected. {0}", error.what());
        refuse(self, Failed);
      });
}

// Fellows. Their inventory sends the requests to the service, and the replies.

static Ptr<FocFamilyFellowInventory> FellowsOf(Ptr<FieldObject> player) { return player ? player->FellowInventory() : nullptr; }

// This handler and the four below only pass the ids on. Without a player or a fellow inventory the
// request is dropped and the client gets no answer.
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_FELLOW_SUMMON& request) {
  if (auto fellows = FellowsOf(Player())) fellows->SummonFellow(request.fellowId);
}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_FELLOW_LEVEL_UP& request) {
  if (auto fellows = FellowsOf(Player())) fellows->LevelUpByItem(request.FellowId, request.FamilyItemId, request.Count);
}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_FELLOW_RANK_UP& request) {
  if (auto fellows = FellowsOf(Player())) fellows->RankUpByItem(request.fellowId);
}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_FELLOW_STAMINA_RECOVERY_ITEM& request) {
  if (auto fellows = FellowsOf(Player())) fellows->StaminaRecoveryByItem(request.fellowId, request.familyItemId);
}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_FELLOW_STAMINA_RECOVERY_TP& request) {
  if (auto fellows = FellowsOf(Player())) fellows->StaminaRecoveryByTp(request.fellowId);
}

// Gives the player the box's contents, and lists them in the reply.
static void OpenLootBox(FieldObject& player, const Web::FellowLootBoxRequest::Response& answer, PKS_ZC_FELLOW_LOOTBOX_RESULT& reply) {
  // CurrentCash is the new balance, not a difference, and is absent when there is none to set.
  if (answer.CurrentCash) player.SetCash(*answer.CurrentCash);
  if (const auto items = player.FamilyItems(); items && !answer.CurrentFamilyItems.IsNull()) items->Update(answer.CurrentFamilyItems);
  Seq<Web::FellowData> fellows{empty};
  for (const auto& drawn : answer.GachaResult) {
    const bool isNew = bool(drawn.Fellow);
    // A drawn entry that carries a Fellow is new; otherwise the player gets rank-up items in its
    // place. So a new fellow is listed as {id, false, 0}, and a repeated one with a RankUpItem of
    // 10 as {id, true, 10}.
    reply.GachaList.Add({drawn.ClassId, !isNew, isNew ? 0 : drawn.RankUpItem});
    // New fellows are collected and added in one call after the loop.
    if (isNew) fellows.Add(*drawn.Fellow);
  }
  if (auto inventory = player.FellowInventory()) inventory->Add(fellows);
  if (auto buffs = player.FamilyBuffInventory(); buffs && answer.UpdatedBuffData) buffs->AddBuff(*answer.UpdatedBuffData);
  // A total of 0 or less is not passed on, so it cannot overwrite the achievement's count.
  if (auto achievements = player.Achievement(); achievements && answer.FellowTotalCount > 0)
    achievements->SyncFellowTotalCountAchievement(answer.FellowTotalCount);
}

void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_FELLOW_LOOTBOX_OPEN& request) {
  using Answer = Web::FellowLootBoxRequest::Response;
  using enum PKS_ZC_FELLOW_LOOTBOX_RESULT::Result;
  const auto refuse = [](ClientPacketDispatcher& self, PKS_ZC_FELLOW_LOOTBOX_RESULT::Result result) {
    PKS_ZC_FELLOW_LOOTBOX_RESULT reply;
    reply.result = result;
    self.SendPacket(reply);
  };
  // Family items are required before anything is sent to the service; without them the client gets
  // no answer.
  if (!Player() || !Player()->FamilyItems()) return;
  const auto box = IES::IESTableManager::GetClass("FellowBox", request.lootboxId);
  if (!box) {
    Error("OnPacketReceive(PKS_CZ_FELLOW_LOOTBOX_OPEN)", "not found fellowBox : {0}", request.lootboxId);
    return refuse(*this, INVALID_REQUEST);
  }
  // The lambda copies just the class id, as it may run after this method has ended. The row itself
  // is kept by the answer's callback, which needs it for the price.
  Ask(
      nullptr, Spend(m_client, [id = box->ClassId()](IPersistencyClient& to) { return to.Send(Web::FellowLootBoxRequest{id}); }),
      [box](ClientPacketDispatcher& self, const Answer& answer) {
        // Without a player there is nobody to book the contents for, so the callback ends before
        // the reply.
        const auto player = self.PlayerOrDisposed();
        if (!player) return;
        PKS_ZC_FELLOW_LOOTBOX_RESULT reply;
        // The two shortages keep their own codes, so that the client can tell which price was
        // missing; any other result becomes FAILED.
        reply.result = answer.Result == Answer::ResultCode::Success             ? SUCCESS
                       : answer.Result == Answer::ResultCode::NotEnoughTp       ? NOT_ENOUGHT_TP
                       : answer.Result == Answer::ResultCode::NotEnoughCostItem ? NOT_ENOUGHT_ITEM
                                                                                : FAILED;
        if (reply.result == SUCCESS) {
          // The price is taken before the box is opened, so the cash and family items that
          // OpenLootBox writes from the answer come last. The final argument tells whether the
          // answer brought buff data.
          TakePriceOfBox(*player, *box, !!answer.UpdatedBuffData);
          OpenLootBox(*player, answer, reply);
        }
        self.SendPacket(reply);
      },
      [refuse](ClientPacketDispatcher& self, const std::exception& error) {
        // Reached when the request ends in an exception instead of an answer. The client still
        // gets FAILED, and neither price nor contents are touched.
        Error("Fellow", "FellowLootBoxOpen is rejected. {0}", error.what());
        refuse(self, FAILED);
      });
}

}  // namespace ZoneServerLib::ClientPacketDispatchers
