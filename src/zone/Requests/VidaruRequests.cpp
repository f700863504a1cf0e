// Requests about kupoles: their boxes, presents for experience, ranks, and the
// equipped one.
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/StringParserNew.h"
#include "services/WebGameService/Commands.h"
#include "services/WebGameService/StoredFamily.h"
#include "services/WebGameService/StoredItem.h"
#include "wire/Packet/Message/Partner.h"
#include "zone/Contracts/IPersistencyClient.h"
#include "zone/Items/FamilyItem.h"
#include "zone/Items/FocFamilyBuffInventory.h"
#include "zone/Items/FocFamilyItems.h"
#include "zone/Items/FocFamilyVidarus.h"
#include "zone/Items/VidaruInstance.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Requests/Ask.h"
#include "zone/Requests/Trade.h"

namespace ZoneServerLib::ClientPacketDispatchers {

using namespace Packet::Message;
using IES::IESTableManager::GetClass;
using Logger::Log::Error;

// Folds a missing player and a missing inventory into one null, so that callers test a single
// pointer.
static Ptr<FocFamilyVidarus> VidarusOf(Ptr<FieldObject> player) { return player ? player->VidaruInventory() : nullptr; }

// Takes over the records in the service's answer. Either may be absent.
static void Update(FieldObject& player, const Ref<Web::Models::Persistency::DbFamilyVidaru>& vidaru, const Ref<DbFamilyItem>& item) {
  // The braces wrap the one record in a list, the form in which Update also takes several at once.
  if (auto vidarus = VidarusOf(&player); vidarus && vidaru) vidarus->Update({*vidaru});
  if (const auto items = player.FamilyItems(); items && item) items->Update({*item});
}

// Opens a box in two stages. The first looks up the box and sends the query through Spend; the
// second runs when the answer arrives, brings the player's kupoles, cash, items and buffs up to
// date, and then replies with what was drawn.
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_VIDARU_BOX_OPEN& request) {
  using Answer = Web::QueryVidaruBoxOpen::Response;
  using enum PKS_ZC_VIDARU_BOX_OPEN_RESULT::Result;
  const auto refuse = [](ClientPacketDispatcher& self, PKS_ZC_VIDARU_BOX_OPEN_RESULT::Result result) {
    PKS_ZC_VIDARU_BOX_OPEN_RESULT reply;
    reply.result = result;
    self.SendPacket(reply);
  };
  const auto box = GetClass("VidaruBox", request.vidaruBoxId);
  if (!box) {
    Error("OnPacketReceive(PKS_CZ_VIDARU_BOX_OPEN)", "not found kupole box : {0}", request.vidaruBoxId);
    return refuse(*this, FailedInvalidParameters);
  }
  // Spend may call the lambda long after this method has returned, so it holds a copy of the id
  // instead of the reference to the packet.
  Ask(
      nullptr, Spend(m_client, [id = request.vidaruBoxId](IPersistencyClient& to) { return to.Send(Web::QueryVidaruBoxOpen{id}); }),
      [refuse, box](ClientPacketDispatcher& self, const Answer& answer) {
        using Code = Answer::ResultCode;
        // The player is looked up anew because time has passed since the request. If there is
        // none, nothing is updated and nothing is sent.
        const auto player = self.PlayerOrDisposed();
        if (!player) return;
        if (answer.Result != Code::Success) {
          // Too little TP and too few items share one refusal; any other failure becomes the plain
          // Failed.
          const bool isPoor = answer.Result == Code::NotEnoughTP || answer.Result == Code::NotEnoughItem;
          return refuse(self, isPoor ? FailedNotEnoughCost : Failed);
        }
        if (auto vidarus = VidarusOf(player)) vidarus->Update(answer.CreateVidarus);
        if (answer.CurrentCash) player->SetCash(*answer.CurrentCash);
        // Buff data in the answer marks the opening as free, and then no price is taken. Otherwise
        // a box with the CostType GameMoney is charged: with GameMoney 1000, GetAddGameMoney 200
        // and CostGameMoney 300, SetGameMoney gets 1000 - 200 - 300 = 500.
        TakePriceOfBox(*player, *box, !!answer.UpdatedBuffData);
        if (const auto items = player->FamilyItems(); items && !answer.UpdatedFamilyItems.empty()) items->Update(answer.UpdatedFamilyItems);
        if (auto buffs = player->FamilyBuffInventory(); buffs && answer.UpdatedBuffData) buffs->AddBuff(*answer.UpdatedBuffData);
        PKS_ZC_VIDARU_BOX_OPEN_RESULT reply;
        // The result stays at the packet's default; only refuse sets it.
        for (const auto& drawn : answer.GachaList) reply.GachaList.Add({drawn.ClassId, drawn.Duplicate, drawn.FamilyItemId});
        self.SendPacket(reply);
      },
      [refuse](ClientPacketDispatcher& self, const std::exception&) {
        if (self.PlayerOrDisposed()) refuse(self, Failed);
      });
}

// Checks what the zone knows (both table rows, the owned kupole, the stack, the grade) and then
// lets the service decide. The player's records change only from the answer, never ahead of it.
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_VIDARU_PRESENT_ITEM& request) {
  using Answer = Web::QueryVidaruPresentItem::Response;
  using enum PKS_ZC_VIDARU_PRESENT_ITEM_RESULT::Result;
  constexpr char kLogger[] = "OnPacketReceive(PKS_CZ_VIDARU_PRESENT_ITEM";
  const auto refuse = [](ClientPacketDispatcher& self, PKS_ZC_VIDARU_PRESENT_ITEM_RESULT::Result result) {
    PKS_ZC_VIDARU_PRESENT_ITEM_RESULT reply;
    reply.result = result;
    self.SendPacket(reply);
  };
  // A request that comes while the flag is set is dropped without a refusal. The same flag is
  // handed to Ask below.
  if (_isVidaruPresent) return;
  const auto vidaruRow = GetClass("Vidaru", request.vidaruId), itemRow = GetClass("FamilyItem", request.vidaruPresentId);
  if (!vidaruRow) Error(kLogger, "not found kupole : {0}", request.vidaruId);
  // Tests vidaruRow too, so that a request with two unknown ids logs only the first.
  if (vidaruRow && !itemRow) Error(kLogger, "not found familyItem : {0}", request.vidaruPresentId);
  auto vidarus = VidarusOf(Player());
  // Player() can be dereferenced here, because VidarusOf gives null when there is no player.
  const auto items = vidarus ? Player()->FamilyItems() : nullptr;
  // The count must be positive: with a stack of 5, a count of -1 would pass the test 5 < -1 below
  // and reach the service.
  if (!vidaruRow || !itemRow || !items || request.Count <= 0) return refuse(*this, FailedInvalidParameters);
  const auto vidaru = vidarus->Find(vidaruRow->ClassId());
  const auto present = items->FindFamilyItem(itemRow->ClassId());
  if (!vidaru || !present || present->StackCount() < request.Count) return refuse(*this, FailedInvalidParameters);
  // An equal grade is enough. A kupole of grade 2 takes a present of grade 2 but is refused one of
  // grade 3.
  if (vidaru->Grade() < present->GetIntOrDefault("Grade")) return refuse(*this, Failed_Grade);
  Ask(
      &ClientPacketDispatcher::_isVidaruPresent,
      PersistencyClient()->Send(Web::QueryVidaruPresentItem{vidaruRow->ClassId(), itemRow->ClassId(), request.Count}),
      [refuse](ClientPacketDispatcher& self, const Answer& answer) {
        // Indexed by the number of the service's result, so the order must match that enum: 0 is
        // Success, 4 is Failed_MaxLevel, 7 is Failed_Invaild_Level_Data. A code added in the
        // middle of the enum needs an entry at the same place here.
        static constexpr PKS_ZC_VIDARU_PRESENT_ITEM_RESULT::Result kResults[] = {
            Success,      FailedInvalidParameters, FailedInvalidParameters,  Failed, Failed_MaxLevel,
            Failed_Grade, Failed_Category,         Failed_Invaild_Level_Data};
        const auto player = self.PlayerOrDisposed();
        if (!player) return;
        // As size_t a negative code becomes a huge number, so the one comparison with the table's
        // size covers both ends; 8 or -1 gives Failed.
        const auto code = static_cast<size_t>(answer.Result);
        if (code != 0) return refuse(self, code < std::size(kResults) ? kResults[code] : Failed);
        Update(*player, answer.Updated, answer.ResultFamilyItem);
        PKS_ZC_VIDARU_PRESENT_ITEM_RESULT reply;
        reply.resultVidaruClassId = answer.Updated->ClassId;
        // Carries the kupole's Exp from the updated record, not a number of items.
        reply.resultVidaruStackCount = answer.Updated->Exp;
        reply.greatSuccess = answer.GreatSuccess;
        self.SendPacket(reply);
      },
      [refuse](ClientPacketDispatcher& self, const std::exception&) { refuse(self, Failed); });
}

// The price of the next rank: a family item and its count. None if there is no row for it.
static std::optional<std::pair<Str, int32_t>> RankUpCost(VidaruInstance& vidaru, const Str& gradeName) {
  // Looks for the row one rank above the present one: a kupole of rank 2 is priced by the row with
  // Rank 3.
  for (const auto row : IES::IESTableManager::GetByCategory("VidaruRankUp", gradeName)) {
    if (row->GetIntOrDefault("Rank") != vidaru.Rank() + 1) continue;
    const Str cost = row->GetStringOrDefault("CostFamilyItem");
    // A matching row with an empty cost also gives none, since the break ends the search without
    // trying later rows.
    if (!cost.empty()) return Util::StringParserNew::ToStringInt(cost);
    break;
  }
  return {};
}

// Raises a kupole by one rank. Maximum rank and price are checked here first and again by the
// service, whose answers for both cases map to the same error codes that the local checks send.
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_VIDARU_RANKUP& request) {
  using Answer = Web::QueryVidaruRankUp::Response;
  using enum PKS_ZC_VIDARU_RANKUP::EErrorCode;
  constexpr int32_t kMaxRank = 4;
  // Refusals leave rank out, so their NextRank is 0; only the Ok reply passes a real one.
  const auto reply = [](ClientPacketDispatcher& self, PKS_ZC_VIDARU_RANKUP::EErrorCode error, int32_t rank = 0) {
    PKS_ZC_VIDARU_RANKUP packet;
    packet.Error = error;
    packet.NextRank = rank;
    self.SendPacket(packet);
  };
  auto vidarus = VidarusOf(Player());
  if (!vidarus || _isVidaruRankUp) return;
  const auto vidaru = vidarus->Find(request.VidaruId);
  if (!vidaru) return reply(*this, NotFoundVidaru);
  const auto maxRank = GetClass("VidaruRankUp", "MaxRank");
  // The constant counts only if the table has no MaxRank row. With a maximum of 4, rank 3 may
  // still rise and rank 4 is refused.
  if (vidaru->Rank() >= (maxRank ? maxRank->GetIntOrDefault("Value") : kMaxRank)) return reply(*this, AlreadyMaxRank);
  const auto grade = GetClass("Grade", vidaru->Grade());
  if (!grade)
    return Error("OnPacketReceive(PKS_CZ_VIDARU_RANKUP)", "not found grade : user:{0} id:{1}, grade:{2}", m_client.FamilyName(),
                 vidaru->ClassId(), vidaru->Grade());
  // Prices are grouped by the name of the grade, so the kupole's grade must first be turned into
  // its row.
  const auto cost = RankUpCost(*vidaru, grade->ClassName());
  if (!cost) return;
  const auto items = Player()->FamilyItems();
  const auto item = items ? items->FindFamilyItem(cost->first) : nullptr;
  if (!item || item->StackCount() < cost->second) return reply(*this, ShortageCost);
  if (!PersistencyClient()) return;
  Ask(
      &ClientPacketDispatcher::_isVidaruRankUp, PersistencyClient()->Send(Web::QueryVidaruRankUp{request.VidaruId}),
      [reply](ClientPacketDispatcher& self, const Answer& answer) {
        const auto player = self.PlayerOrDisposed();
        if (!player) return;
        switch (answer.Result) {
          case Answer::ErrorCode::Ok:
            Update(*player, answer.ChangedVidaru, answer.ChangedFamilyItem);
            // The new rank is read from the service's record rather than worked out as the old
            // rank plus one.
            return reply(self, Ok, answer.ChangedVidaru->Rank);
          case Answer::ErrorCode::DataSettingError:
            return reply(self, DataSettingError);
          case Answer::ErrorCode::AlreadyMaxRank:
            return reply(self, AlreadyMaxRank);
          case Answer::ErrorCode::ShortageCost:
            return reply(self, ShortageCost);
          default:
            return reply(self, Fail);
        }
      },
      [](ClientPacketDispatcher&, const std::exception& error) {
        Error("ClientPacketDispatcher", "VidaruRankUp error - {0}", error.what());
      });
}

// Only a failure is answered here, and a missing inventory counts as one. After Success this
// handler sends nothing itself.
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_VIDARU_EQUIP& request) {
  using enum PKS_ZC_VIDARU_EQUIP_RESULT::Result;
  auto vidarus = VidarusOf(Player());
  PKS_ZC_VIDARU_EQUIP_RESULT reply;
  reply.result = vidarus ? vidarus->Equip(request.vidaruId) : Failed;
  if (reply.result != Success) SendPacket(reply);
}

void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_VIDARU_UNEQUIP&) {
  if (auto vidarus = VidarusOf(Player())) vidarus->UnEquip();
}

}  // namespace ZoneServerLib::ClientPacketDispatchers
