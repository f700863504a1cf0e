// Requests for the contents of mails. The service keeps the mails and answers with what was in them.
#include "data/IES/GUID.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "rules/ServiceCommon/TableNames.h"
#include "services/WebGameService/Mail.h"
#include "services/WebGameService/StoredItem.h"
#include "wire/Packet/Message/Shop.h"
#include "wire/Packet/Message/Social.h"
#include "zone/Combat/FocBuffInventory.h"
#include "zone/Items/FamilyProperty.h"
#include "zone/Items/FocCraftInventory.h"
#include "zone/Items/FocFamilyItems.h"
#include "zone/Items/FocItemInventory.h"
#include "zone/Requests/Ask.h"
#include "zone/Requests/Trade.h"

namespace ZoneServerLib::ClientPacketDispatchers {

using namespace Packet::Message;
using Finish = PKS_ZC_NOTIFY_MAIL_RECV_FINISH;

// Takes the contents out of character, family and market mails and tells the client what came.
// Each handler sends the mail ids to the service; the answer handler then looks up the player
// again, applies the answer and sends a Finish. Taken begins that reply by listing the mails with
// code Ok and handing the others to a callback, which is where the three kinds differ. For family
// and market mails the items enter the inventory only if the guid in the request stands for this
// player, which is compared with GuidOf.
static uint64_t GuidOf(FieldObject& player) { return IES::GUIDGroup::GetGUID(player.Handle()).value_or(IES::GUID()).Value; }

// The reply with the mails that were taken; calls refused(mail, code) for the others.
template <class Code, class Refused>
static Finish Taken(Finish::EType type, const Dict<uint64_t, Code>& mails, const Refused& refused) {
  Finish reply;
  reply.Type = type;
  // Starts as an empty list, so a reply in which no mail succeeded still carries a list.
  reply.MailGuids = Seq<uint64_t>(empty);
  for (const auto& [mail, code] : mails) {
    if (code == Code::Ok) {
      reply.MailGuids.Add(mail);
    } else {
      refused(reply, mail, code);
    }
  }
  return reply;
}

// Mails with another code than Ok are left out of the reply without a trace here, as the callback
// does nothing. The item counts are reported even if there is no inventory to add the items to.
static void OnWebResponseRecvMailItems(FieldObject& player, const Web::CharacterMailRecv::Response& answer) {
  Finish reply = Taken(Finish::EType::Character, answer.MailGuid, [](auto&&...) {});
  AddCounts(reply.ReceiveItemIds, answer.RecvItems);
  if (auto items = player.Items()) items->AddItems(answer.RecvItems, false, true);
  player.SendPacket(reply);
}

void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_RECEIVE_CHAR_MAILS& request) {
  if (request.MailIds.IsNull()) return;
  Ask(
      nullptr, PersistencyClient()->Send(Web::CharacterMailRecv{request.MailIds}),
      [](ClientPacketDispatcher& self, const Web::CharacterMailRecv::Response& answer) {
        // Who has left meanwhile finds all in his bag when he comes again.
        const auto player = self.Player();
        // An answer without any mail gets no reply at all.
        if (player && !answer.MailGuid.empty()) OnWebResponseRecvMailItems(*player, answer);
      },
      [](ClientPacketDispatcher&, const std::exception& error) { OnWebResponseException(error, "RecvMails"); });
}

// The items belong to one character, all else to the family.
static void OnWebResponseRecvFamilyMailItems(FieldObject& player, const Web::FamilyMailRecv::Response& answer, bool isSelf) {
  Finish reply = Taken(Finish::EType::Family, answer.MailGuidList,
                       [](Finish& to, uint64_t mail, auto code) { to.FailedMail.Set(mail, static_cast<Finish::MailResultCode>(code)); });
  AddCounts(reply.ReceiveItemIds, answer.RecvItems);
  auto items = player.Items();
  // With another character of the family as receiver, the items are still counted in the reply but
  // this player's bag stays as it is.
  if (isSelf && items) items->AddItems(answer.RecvItems, false, false);

  if (!answer.ReceivedRecipeId.empty()) {
    // The craft inventory gets every received recipe, while the reply names only those ids that
    // have a row in the CraftCategory table.
    if (auto crafts = player.CraftInventory()) crafts->AddRecipe(answer.ReceivedRecipeId);
    for (const int32_t id : answer.ReceivedRecipeId)
      if (IES::IESTableManager::GetClass(ServiceCommon::IESNames::TableNames::CraftCategory, id)) reply.ReceiveRecipeId.Add(id);
  }
  Seq<DbFamilyItem> familyItems(empty);
  // Two lists are at work: UpdateFamilyItems changes the inventory, RecvFamilyItems is only shown
  // to the client.
  for (const auto& [id, count] : answer.UpdateFamilyItems) familyItems.Add({id, count});
  if (const auto inventory = player.FamilyItems(); inventory && !familyItems.empty()) inventory->Update(familyItems);
  for (const auto& [id, count] : answer.RecvFamilyItems) reply.ReceiveFamilyItems.Set(id, count);

  // The balance is optional in the answer, so it must be tested before it is read. Without it
  // neither the balance nor the reply changes.
  if (answer.AddedBonusTp != 0 && answer.CurrentCash) {
    player.SetCash(*answer.CurrentCash);
    reply.RewardBonusTP = answer.AddedBonusTp;
  }
  if (answer.AddedGameMoney != 0) {
    // The balance is set to the service's figure, not raised by the gain. With 500 added and a
    // current 1500, the player is set to 1500 and the reply shows 500.
    player.SetGameMoney(answer.CurrentGameMoney, false, true);
    reply.ReceiveGameMoney = answer.AddedGameMoney;
  }
  auto family = player.FamilyProps();
  if (answer.AddedFamilyPoint != 0 && family) {
    family->SetLevel(player.Buffs(), answer.CurrentFamilyPoint, true);
    family->SetUnlock(answer.AddUnlocks);
  }
  reply.ReceiveFurnitureId = answer.FurnitureReward;
  player.SendPacket(reply);
}

void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_RECEIVE_FAMILY_MAILS& request) {
  if (request.MailIds.IsNull()) return;
  Ask(
      nullptr, PersistencyClient()->Send(Web::FamilyMailRecv{request.playerGuid, request.MailIds}),
      [receiver = request.playerGuid](ClientPacketDispatcher& self, const Web::FamilyMailRecv::Response& answer) {
        const auto player = self.Player();
        if (!player || answer.MailGuidList.empty()) return;
        // A receiver of 0 counts as this player, as does his own guid. With receiver 7 and a
        // player whose guid is 9 the result is false, and the items stay out of his bag.
        OnWebResponseRecvFamilyMailItems(*player, answer, receiver == 0 || receiver == GuidOf(*player));
      },
      [](ClientPacketDispatcher&, const std::exception& error) { OnWebResponseException(error, "RecvFamilyMail"); });
}

static Finish OnWebResponseRecvMarketMail(Ptr<FieldObject> player, const Web::MarketMailRecv::Response& answer, bool isSelf) {
  // A market mail that fails is only logged; the reply does not name it.
  Finish reply = Taken(Finish::EType::Market, answer.Error,
                       [](Finish&, uint64_t mail, auto code) { Logger::Log::Error("MarketMail", "{0} error - {1}", mail, code); });
  AddCounts(reply.ReceiveItemIds, answer.CreatedItems);
  // The player may have left by now. The reply is built all the same, only the inventory is not
  // updated.
  auto items = player ? player->Items() : nullptr;
  if (isSelf && items) items->ReflectionItems(answer.CreatedItems, {}, false);
  return reply;
}

void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_RECEIVE_MARKET_MAIL& request) {
  const auto player = Player();
  // The player is needed already here, because his guid is compared while the request is being
  // prepared and not when the answer comes.
  if (request.Mails.IsNull() || !player || _isRunningMarketMail) return;
  Ask(
      &ClientPacketDispatcher::_isRunningMarketMail, PersistencyClient()->Send(Web::MarketMailRecv{request.PlayerGuid, request.Mails}),
      [isSelf = request.PlayerGuid == GuidOf(*player)](ClientPacketDispatcher& self, const Web::MarketMailRecv::Response& answer) {
        self.SendPacket(OnWebResponseRecvMarketMail(self.Player(), answer, isSelf));
      },
      [](ClientPacketDispatcher&, const std::exception& error) { OnWebResponseException(error, "RecvMarketMails"); });
}

}  // namespace ZoneServerLib::ClientPacketDispatchers
