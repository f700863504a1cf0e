// Boxes that the web game service opens.
#include "data/IES/IESTableManager.h"
#include "rules/PureFormula/ItemUtil.h"
#include "rules/ServiceCommon/Services.h"
#include "services/WebGameService/Items.h"
#include "services/WebGameService/Shop.h"
#include "services/WebGameService/StoredFamily.h"
#include "wire/Packet/Message/Crafting.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Messages/QuestMessages.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Items/Confirm.h"
#include "zone/Items/FocFamilyBuffInventory.h"
#include "zone/Items/FocFamilyCompanions.h"
#include "zone/Items/FocFamilyFellowInventory.h"
#include "zone/Items/FocFamilyItems.h"
#include "zone/Items/FocFamilyVidarus.h"
#include "zone/Items/FocItemInventory.h"

namespace ZoneServerLib::Components::Basic {

using namespace Packet::Message;

// Shared path of UseItemBox and UseItemBoxAll: check the box, store its counts, send the request
// and apply the answer. A refusal comes back as a resolved promise with its error code, and
// nothing is sent. `accepts` runs during this call, whereas `send` is copied into the chain and
// runs later.
template <class Response>
Promise<Response> FocItemInventory::OpenBox(int32_t handle, const char* logText, const Func<bool(ItemInstance&)>& accepts,
                                            const Func<Promise<Response>(IPersistencyClient&, uint64_t guid)>& send) {
  using Code = typename Response::ErrorCode;
  using PureFormula::ItemUtil::UsedResp;
  const ItemPtr item = Get(handle);
  const auto client = Parent()->Client();
  const auto check = [&] {
    if (!item) return Code::FailedNotFoundItem;
    const auto usable = PureFormula::ItemUtil::CanBeUsed(*item, Parent()->Level());
    // TIME_EXPIRED, for instance, becomes FailedTimeExpired; a reason without an entry here
    // becomes FailedUsable.
    if (usable != UsedResp::Ok)
      return Translate({{UsedResp::ABOVE_USAGE_LEVEL, Code::AboveUsageLevel}, {UsedResp::TIME_EXPIRED, Code::FailedTimeExpired}}, usable,
                       Code::FailedUsable);
    // The box may be opening already.
    if (item->IsAwaitWebResponse()) return Code::FailedInvalidState;
    return client && client->PersistencyClient() && accepts(*item) ? Code::Success : Code::Failed;
  };
  if (const Code code = check(); code != Code::Success) {
    Response refused;
    refused.Error = code;
    return Promise<Response>::Resolved(refused);
  }

  const auto hold = Hold({item});
  // The request waits for StoreCounts; if that fails, it isn't sent and the Catch below takes the
  // error. The answer is passed on even when the player has gone or the service refused, but then
  // nothing is applied.
  const auto opened = StoreCounts({item}).Then([=] { return send(hold->Service(), item->Guid()); }).Then([=](const Response& answer) {
    const auto player = hold->End();
    if (player && answer.Error == Code::Success) player->Items()->ApplyBox(*item, answer);
    return answer;
  });
  // A side branch for cleaning up and logging: the caller gets `opened` itself, which stays
  // rejected and needs handling there, too. If ApplyBox throws, End has already run once and is
  // called again here.
  opened.Catch([=](const std::exception& error) {
    hold->End();
    Logger::Log::Error("UseItemBox", logText, error.what());
  });
  return opened;
}

template <class Response>
void FocItemInventory::ApplyBox(ItemInstance& box, const Response& answer) {
  FieldObject& player = *Parent();
  // Copied ahead of the updates and deletions, so that the quest message doesn't depend on what
  // they do to the box.
  const Str boxName = box.ClassName();
  // The service sends new balances, not differences; one that is absent leaves the player's as it
  // is.
  if (answer.CurrentCash) player.SetCash(*answer.CurrentCash);
  if (answer.CurrentGameMoney) player.SetGameMoney(*answer.CurrentGameMoney);
  ReflectionUpdateItem(answer.UpdatedItem);
  ReflectionDeleteItem(answer.DeletedItem);
  ReflectionItems(answer.CreatedDropItem, answer.UpdatedDropItem, true);
  if (const auto family = player.FamilyItems()) family->Update(answer.CurFamilyItemList);
  if (auto fellows = player.FellowInventory()) fellows->Add(answer.FellowDataList);
  if (auto vidarus = player.VidaruInventory(); vidarus && !answer.VidaruDataList.IsNull()) vidarus->Update(answer.VidaruDataList);
  // The companion list is only there for boxes that quests count.
  if (answer.CompanionDataList.IsNull()) return;
  // An empty list, unlike a null one, gets this far: there is nothing to add, but the quests are
  // still told that the box was used.
  if (auto companions = player.FamilyCompanions(); companions && !answer.CompanionDataList.empty())
    companions->Add(answer.CompanionDataList);
  NotifyProgressMessage message;
  message.ClassNameOfTarget = boxName;
  // The message lives on the stack, so a receiver must not keep the pointer beyond this call.
  player.OnReceiveQuestMsg(&player, QuestMsg::NotifyItemUsed, &message);
}

Promise<Web::CharItemUse::Response> FocItemInventory::UseItemBox(int32_t handle, const Seq<int32_t>& choices) {
  // The check may hold choices by reference, as it ends before OpenBox returns; the request goes
  // out later and needs its own copy.
  return OpenBox<Web::CharItemUse::Response>(
      handle, "UseItem err - {0}", [&](ItemInstance& item) { return item.IsUsableWebItem(choices); },
      [choices](IPersistencyClient& to, uint64_t guid) {
        return to.Send(Web::CharItemUse{guid, choices}, kNoResult);
      });
}
// The request carries just the guid and no count, so how many are opened is up to the service.
Promise<Web::CharItemUseAll::Response> FocItemInventory::UseItemBoxAll(int32_t handle) {
  return OpenBox<Web::CharItemUseAll::Response>(
      handle, "UseItemAll err - {0}", [](ItemInstance&) { return true; },
      [](IPersistencyClient& to, uint64_t guid) { return to.Send(Web::CharItemUseAll{guid}, kNoResult); });
}

void FocItemInventory::LootBoxOpenRequest(int32_t lootboxId) {
  using Code = PKS_ZC_LOOTBOX_RESULT::Result;
  using Response = Web::LootBoxRequest::Response;
  const auto result = [](Code code) {
    PKS_ZC_LOOTBOX_RESULT packet;
    packet.result = code;
    return packet;
  };
  const auto box = IES::IESTableManager::GetClass("LootBox", lootboxId);
  const Str costType = box ? box->GetStringOrDefault("CostType") : Str();
  const bool forCash = costType == "TP";
  const auto buffs = box ? Parent()->FamilyBuffInventory() : nullptr;
  const bool isFree = buffs && buffs->FreeOpenerOf(*box);
  // A free opener sets the price to 0: a box with CostTP 50 then passes the check even at Cash()
  // 0, as 0 < 0 is false. The cost type has to be a known one all the same.
  const int32_t price = box && !isFree ? box->GetIntOrDefault(forCash ? "CostTP" : "CostGameMoney") : 0;
  const auto check = [&] {
    if (IsRunning(Kind::LootBox, "LootBoxOpenRequest")) return Code::FAILED;
    if (!box) {
      Logger::Log::Error(kLogger, "LootBoxOpenRequest - not found lootbox : {0}", lootboxId);
      return Code::INVALID_REQUEST;
    }
    if (forCash) return Parent()->Cash() < price ? Code::NOT_ENOUGHT_TP : Code::SUCCESS;
    if (costType != "GameMoney") return Code::INVALID_REQUEST;
    return Parent()->GameMoney() < price ? Code::NOT_ENOUGHT_GAMEMONEY : Code::SUCCESS;
  };
  if (const Code code = check(); code != Code::SUCCESS) return Reply(result(code));

  // Game money alone goes into StorePayment. For cash the service has the last word, and it can
  // still answer NotEnoughTp after the check above has passed.
  Confirm(
      Kind::LootBox, {}, StorePayment({}, forCash ? 0 : price), "LootBoxOpen Result. {1}", result(Code::FAILED),
      [=](IPersistencyClient& to) { return to.Send(Web::LootBoxRequest{lootboxId}); },
      [=](FocItemInventory& self, const Response& answer) {
        using enum Response::ResultCode;
        if (answer.Result != Success) return result(answer.Result == NotEnoughTp ? Code::NOT_ENOUGHT_TP : Code::FAILED);
        self.ReflectionItems(answer.Created, answer.Updated, true);
        // The answer doesn't tell what becomes of the buff.
        const auto opener = isFree ? self.Parent()->FamilyBuffInventory()->FreeOpenerOf(*box) : nullptr;
        if (opener) FocFamilyBuffInventory::MarkOpened(*opener);
        // For a cash box the game money in the answer is ignored; the cash is optional and may be
        // absent.
        if (!forCash) self.Parent()->SetGameMoney(answer.CurrentGameMoney);
        if (forCash && answer.CurrentCash) self.Parent()->SetCash(*answer.CurrentCash);
        PKS_ZC_LOOTBOX_RESULT packet = result(Code::SUCCESS);
        packet.createItemsList = answer.Rewarded;
        return packet;
      });
}

}  // namespace ZoneServerLib::Components::Basic
