// Requests about items. The player's inventory itself answers those that it handles alone.
#include "foundation/Logger/Log.h"
#include "services/WebGameService/AllRecords.h"
#include "wire/Packet/Message/Character.h"
#include "wire/Packet/Message/Crafting.h"
#include "wire/Packet/Message/Item.h"
#include "wire/Packet/Message/Reward.h"
#include "zone/Items/FocItemInventory.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Objects/FieldObject_Extend.h"
#include "zone/Quests/FocAchievement.h"
#include "zone/Requests/Ask.h"

namespace ZoneServerLib::ClientPacketDispatchers {

using namespace Packet::Message;
using namespace WebGameService::Contracts;
using GameCommon::EquipResponse;
using GameCommon::ItemUseResponse;

// Answers a client's item requests in three ways. Using an item or opening a box first passes the
// shared checks in IsRefused; a use is then answered at once, a box only when the service's answer
// reaches OnBoxOpened through Ask. Equipping and unequipping call the inventory directly, and only
// an equip that did not succeed gets a reply here. The remaining requests go through Forward,
// which calls one inventory method and sends nothing itself. Each path starts from the player's
// inventory, which is null when there is no player.
static Ptr<FocItemInventory> ItemsOf(Ptr<FieldObject> player) { return player ? player->Items() : nullptr; }

// Null, with a line in the log, if there is no player or no inventory.
static Ptr<FocItemInventory> ItemsForUse(const Client& client, const char* request) {
  const auto player = client.Player();
  auto items = ItemsOf(player);
  if (!items) {
    // A missing player and a missing inventory both arrive here as null. The words "Inventory
    // Component" are in the line only if the player exists, which tells the two apart. The callers
    // then return without a reply to the client.
    Logger::Log::Error("Client", "OnPacketReceive {0} Error. Player{1} is null. enter state: {2}", request,
                       player ? " Inventory Component" : "", client.EnterState());
  }
  return items;
}

// For both replies, which have these codes in common.
template <class Reply>
static bool IsRefused(FocItemInventory& items, const ItemPtr& item, Reply& reply) {
  using Result = typename Reply::RESULT;
  // The order matters. The cooldown test dereferences the item, so null must be caught first. The
  // state comes before the cooldown, so a player who may not use items gets FAILED_INVALID_STATE
  // even while the item is cooling down. Only the cooldown refusal fills in the class and the
  // cooldown.
  if (!item) {
    reply.result = Result::FAILED_NOTFOUND_ITEM;
  } else if (!items.Parent()->IsAbleToUseItem()) {
    reply.result = Result::FAILED_INVALID_STATE;
  } else if (!items.IsItemCooldownPassed(*item)) {
    reply.result = Result::FAILED_COOLDOWN_ITEM;
    reply.classId = item->ClassId();
    reply.cooldown = static_cast<float>(items.GetGroupItemCooldown(*item));
  }
  // The branches above write nothing but refusals, so the reply must come in with SUCCESS as its
  // result. The callers pass a reply just constructed; one that already held another code would
  // count as refused here.
  return reply.result != Result::SUCCESS;
}

// The function passed in is the only difference between using one and using all; checks, cooldown
// and reply are shared. It runs on the inventory's parent, the same object whose state IsRefused
// has tested.
static PKS_ZC_ITEM_USE_RESULT Use(FocItemInventory& items, int32_t handle, ItemUseResponse (*use)(FieldObject&, int32_t)) {
  using enum PKS_ZC_ITEM_USE_RESULT::RESULT;
  PKS_ZC_ITEM_USE_RESULT reply;
  const ItemPtr item = items.Get(handle);
  if (IsRefused(items, item, reply)) return reply;
  reply.classId = item->ClassId();
  const ItemUseResponse response = use(*items.Parent(), handle);
  // Only a success touches the group's cooldown. The item comes from the pointer fetched before
  // the use, not from a second lookup, because the handle may find nothing once the last one is
  // consumed.
  if (response == ItemUseResponse::SUCCESS) items.ResetGroupItemCooldown(*item);
  // All other codes have the same values in both enumerations.
  reply.result = response == ItemUseResponse::FAILED_INVALID_USEALL ? FAILED_USABLE : static_cast<PKS_ZC_ITEM_USE_RESULT::RESULT>(response);
  return reply;
}

void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_ITEM_USE& request) {
  if (auto items = ItemsForUse(m_client, "PKS_CZ_ITEM_USE")) SendPacket(Use(*items, request.itemHandle, FieldObject_Extend::UseItem));
}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_ITEM_USE_ALL& request) {
  if (auto items = ItemsForUse(m_client, "PKS_CZ_ITEM_USE_ALL"))
    SendPacket(Use(*items, request.itemHandle, FieldObject_Extend::UseItemAll));
}

// Boxes, which the service opens.

using BoxReply = PKS_ZC_ITEMBOX_USE_RESULT;

// Translates by position, so the order of the table must follow the service's codes: 0 gives
// SUCCESS, 3 gives ABOVE_USAGE_LEVEL. The table has seven places, so code 7 or higher gives FAILED
// instead of reading past the end. The cast to size_t turns a negative code into a huge one, which
// ends as FAILED too.
static BoxReply::RESULT ResultOf(CharItemUse::Response::ErrorCode error) {
  using enum BoxReply::RESULT;
  constexpr BoxReply::RESULT results[] = {
      SUCCESS, FAILED_NOTFOUND_ITEM, FAILED_INVALID_STATE, ABOVE_USAGE_LEVEL, FAILED_TIME_EXPIRED, FAILED_USABLE, FAILED};
  const auto place = static_cast<size_t>(error);
  return place < std::size(results) ? results[place] : FAILED;
}
static BoxReply::RESULT ResultOf(CharItemUseAll::Response::ErrorCode error) {
  // This code has its own meaning when all boxes are opened, so it is taken out before the cast.
  // The other codes are read as those of a single opening, which holds only while both
  // enumerations number them alike.
  if (error == CharItemUseAll::Response::ErrorCode::FailedChoiceItem) return BoxReply::RESULT::FAILED_INVALID_USEALL;
  return ResultOf(static_cast<CharItemUse::Response::ErrorCode>(error));
}

// Keeps the order and any duplicates of the records. Without records the result is an empty list.
static Seq<int32_t> ClassIds(const auto& records) {
  Seq<int32_t> ids(empty);
  for (const auto& record : records) ids.Add(record.ClassId);
  return ids;
}

template <class Answer>
static void OnBoxOpened(FieldObject& player, ItemInstance& item, const Answer& answer) {
  BoxReply reply;
  reply.result = ResultOf(answer.Error);
  reply.classId = item.ClassId();
  // Set before the result is tested, so that a reply about a failure also carries these three
  // lists, with no entries.
  reply.rewardFellow = reply.rewardVidaru = reply.rewardCompanion = Seq<int32_t>(empty);
  if (reply.result == BoxReply::RESULT::SUCCESS) {
    // The inventory is fetched anew because the answer comes later than the request. If it is
    // gone, only the cooldown is left out; the rewards are still reported.
    if (auto items = player.Items()) items->ResetGroupItemCooldown(item);
    reply.rewardBonusTP = answer.RewardCash;
    reply.rewardGameMoney = answer.RewardGameMoney;
    // The rewards are only copied into the reply here. This function puts none of them into the
    // inventory.
    reply.rewardCharItems = answer.RewardItemDic;
    reply.rewardFamilyItems = answer.RewardFamilyItemDic;
    reply.rewardFellow = ClassIds(answer.FellowDataList);
    reply.rewardVidaru = ClassIds(answer.VidaruDataList);
    reply.rewardCompanion = ClassIds(answer.CompanionDataList);
    auto achievements = player.Achievement();
    // The achievement gets the total from the service, not the length of FellowDataList: with 2
    // new records and a total of 12 it is given 12. A total of 0 is not passed on.
    if (achievements && answer.FellowTotalCount >= 1) achievements->SyncFellowTotalCountAchievement(answer.FellowTotalCount);
  }
  player.SendPacket(reply);
}

// The reply when the request to the service ends in an exception. It names no item, as there is no
// answer to take anything from.
static BoxReply Failure() {
  BoxReply reply;
  reply.result = BoxReply::RESULT::FAILED;
  return reply;
}

void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_ITEMBOX_USE& request) {
  auto items = ItemsForUse(m_client, "PKS_CZ_ITEMBOX_USE");
  if (!items) return;
  BoxReply refusal;
  const ItemPtr item = items->Get(request.itemHandle);
  if (IsRefused(*items, item, refusal)) return SendPacket(refusal);
  // No reply is sent yet; one of the two handlers below sends it later. The nullptr stands where
  // other requests pass their running flag, so this handler does not turn away a second request
  // while the first is open.
  Ask(
      nullptr, FieldObject_Extend::UseItemBox(*Player(), request.itemHandle, request.choices, false),
      [item](ClientPacketDispatcher& self, const CharItemUse::Response& answer) {
        // The player may have gone before the answer came, in which case nothing is sent. The item
        // is the one captured at the request, since its handle might not be found any more.
        if (const auto player = self.PlayerOrDisposed()) OnBoxOpened(*player, *item, answer);
      },
      [](ClientPacketDispatcher& self, const std::exception&) { self.SendPacket(Failure()); });
}

void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_ITEMBOX_USE_ALL& request) {
  auto items = ItemsForUse(m_client, "PKS_CZ_ITEMBOX_USE_ALL");
  if (!items) return;
  BoxReply refusal;
  const ItemPtr item = items->Get(request.itemHandle);
  if (IsRefused(*items, item, refusal)) return SendPacket(refusal);
  // Comes after IsRefused because it dereferences the item. IsRefused fills in class and cooldown
  // only for a cooldown refusal, so this branch must set both itself.
  if (!item->GetBoolOrDefault("EnableUseAll")) {
    refusal.result = BoxReply::RESULT::FAILED_USABLE;
    refusal.classId = item->ClassId();
    refusal.cooldown = static_cast<float>(items->GetGroupItemCooldown(*item));
    return SendPacket(refusal);
  }
  Ask(
      nullptr, FieldObject_Extend::UseItemBoxAll(*Player(), request.itemHandle),
      [item](ClientPacketDispatcher& self, const CharItemUseAll::Response& answer) {
        if (const auto player = self.PlayerOrDisposed()) OnBoxOpened(*player, *item, answer);
      },
      [](ClientPacketDispatcher& self, const std::exception&) { self.SendPacket(Failure()); });
}

// Equipment.

void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_ITEM_EQUIP& request) {
  using enum PKS_ZC_ITEM_EQUIP::RESULT;
  const auto player = Player();
  auto items = ItemsOf(player);
  // A player without an inventory gets no reply, whereas a request without any player goes on with
  // a null inventory and is answered with FAILED.
  if (player && !items) return;
  const auto response = items ? items->EquipItem(request.itemHandle, request.equipslot_id, true, true) : EquipResponse::FAILED;
  // A success is not answered from here; only refusals get the reply below, with the handle and
  // slot of the request so that the client can match them.
  if (response == EquipResponse::SUCCESS) return;
  PKS_ZC_ITEM_EQUIP reply;
  reply.itemHandle = request.itemHandle;
  reply.equipSlotId = request.equipslot_id;
  // Up to this code both enumerations have the same values.
  reply.result = response <= EquipResponse::EQUIPPED_TH_WEAPON ? static_cast<PKS_ZC_ITEM_EQUIP::RESULT>(response) : FAILED;
  SendPacket(reply);
}

void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_ITEM_UNEQUIP& request) {
  if (auto items = ItemsOf(Player())) items->UnEquipItem(request.slotId);
}

// Requests that the inventory confirms with the service.

template <class... Params, class... Args>
static void Forward(Ptr<FieldObject> player, void (FocItemInventory::*operation)(Params...), const Args&... args) {
  // Parameters and arguments are deduced separately, so an argument need only convert to the
  // method's parameter type and need not match it exactly. Without a player or an inventory the
  // request is dropped silently.
  if (auto items = ItemsOf(player)) ((*items).*operation)(args...);
}

void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_ITEM_BIND_UNLOCK_USE& request) {
  Forward(Player(), &FocItemInventory::BindUnlock, request.UnlockItemHandle, request.TargetItemHandle);
}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_ITEM_RECYCLE& request) {
  Forward(Player(), &FocItemInventory::Recycle, request.ItemHandleCountList);
}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_CARD_ITEM_FUSION& request) {
  Forward(Player(), &FocItemInventory::FusionCardItemByWeb, request);
}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_CARD_ITEM_EQUIP& request) {
  Forward(Player(), &FocItemInventory::EquipCardByWeb, request);
}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_CARD_ITEM_UNEQUIP& request) {
  Forward(Player(), &FocItemInventory::UnequipCardByWeb, request);
}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_ITEM_FUSION& request) {
  Forward(Player(), &FocItemInventory::FusionItemByWeb, request.mainItemHandle, request.targetItemHandle);
}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_ITEM_SELL& request) {
  Forward(Player(), &FocItemInventory::ItemSellByWeb, request);
}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_ITEMS_SELL& request) {
  Forward(Player(), &FocItemInventory::ItemsSellByWeb, request);
}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_ITEM_REINFORCE& request) {
  Forward(Player(), &FocItemInventory::ItemReinforceByWeb, request);
}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_ITEM_TRANSCENDENCE& request) {
  Forward(Player(), &FocItemInventory::ItemTranscendenceByWeb, request);
}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_ITEM_ENCHANT& request) {
  Forward(Player(), &FocItemInventory::EnchantItemByWeb, request);
}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_ITEM_LEVEL_UP& request) {
  Forward(Player(), &FocItemInventory::LevelUpItemByWeb, request);
}
// Passes single fields, as the method takes no packet. Where the method takes the packet itself,
// the whole request is forwarded.
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_ITEM_CRAFT& request) {
  Forward(Player(), &FocItemInventory::CraftItemByWeb, request.craftId, request.Count);
}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_CHANGE_CUSTOMIZE& request) {
  Forward(Player(), &FocItemInventory::ChangedCustomize, request);
}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_EXTEND_INVEN_SLOTS& request) {
  Forward(Player(), &FocItemInventory::ExtendInventorySlotsByWeb, request.maxInvSlotId, request.Increase);
}
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_LOOTBOX_OPEN& request) {
  Forward(Player(), &FocItemInventory::LootBoxOpenRequest, request.lootboxId);
}

}  // namespace ZoneServerLib::ClientPacketDispatchers
