// Results of upgrades, crafting and cards. The screen that shows the result of an upgrade waits for itemState().rewardPopUpUI.
#include <algorithm>

#include "client/Account/ItemInventory.h"
#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/StringParserNew.h"
#include "frontend/crafting/CraftReward.h"
#include "frontend/field/Agent.h"
#include "frontend/field/FieldObjectGenerator.h"
#include "frontend/items/ItemState.h"
#include "frontend/kit/Popups.h"
#include "frontend/kit/Tables.h"
#include "frontend/kit/Text.h"
#include "frontend/kit/Wait.h"
#include "frontend/session/Events.h"
#include "frontend/session/ZelkorNetworkHandler.h"
#include "frontend/windows/UIEvents.h"
#include "frontend/windows/UIGlobal.h"
#include "wire/Packet/Message/Crafting.h"
#include "wire/Packet/Message/Item.h"

using namespace Packet::Message;

namespace {

void SetVerdict(RewardPopUpUI verdict) {
  itemState().rewardPopUpUI = verdict;
  itemState().succesCheck = verdict == RewardPopUpUI::SUCCESS || verdict == RewardPopUpUI::SUCCES_RATE_FAIL;
}

// For codes without a text of their own, which are logged.
Str Or(const Str& text, int32_t otherwise) { return text.empty() ? Text(otherwise) : text; }

}  // namespace

void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_EQUIP_ITEM_FUSION_RESULT& packet) {
  using enum PKS_ZC_EQUIP_ITEM_FUSION_RESULT::EError;
  SetVerdict(packet.Error == SUCCESS ? RewardPopUpUI::SUCCESS : RewardPopUpUI::FAIL);
  if (packet.Error == SUCCESS) return FusionUpdate(packet.addItemHadle);
  Confirm(Or(TextOf(packet.Error, {{NULL_MAIN_ITEM, 162},
                                   {NULL_TARGET_ITEM, 162},
                                   {NULL_MATERIAL_ITEM, 162},
                                   {FAILED_NOT_ENOUGH_ITEM_LEVEL, 124},
                                   {DUPULICATED_REQUEST, 93}}),
             226));
}

void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_ITEM_REINFORCE_RESULT& packet) {
  using enum PKS_ZC_ITEM_REINFORCE_RESULT::EError;
  using Event = ItemChangedEventArgs::E_EVT;
  switch (packet.Error) {
    case SUCCESS:
      ItemChangedEventHandler({Event::REINFORCE_SUCCESS});
      SetVerdict(RewardPopUpUI::SUCCESS);
      break;
    case FAILED_RATE:
      ItemChangedEventHandler({Event::REINFORCE_FAILED_RATE});
      SetVerdict(RewardPopUpUI::SUCCES_RATE_FAIL);
      break;
    case DISASSEMBLE:
      ItemChangedEventHandler({Event::REINFORCE_DISASSEMBLE});
      itemState().DisassembledItemInfo = {packet.DisassembleItemId, packet.DisassembleItemCount};
      SetVerdict(RewardPopUpUI::DISASSEMBLE);
      break;
    default:
      Warn(TextOf(packet.Error, {{FAILED_NOT_ENOUGH_GAME_MONEY, 51}, {FAILED_NOT_ENOUGH_MATERIAL, 171}}));
      SetVerdict(RewardPopUpUI::FAIL);
  }
  // A refined weapon shines.
  if (const auto agent = client_.Player ? FieldObjectGenerator::GetAgent(client_.Player->Handle) : nullptr) agent->CheckWeaponColoring();
}

void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_ITEM_TRANSCENDENCE_RESULT& packet) {
  using enum PKS_ZC_ITEM_TRANSCENDENCE_RESULT::RESULT;
  SetVerdict(packet.result == SUCCESS ? RewardPopUpUI::SUCCESS : RewardPopUpUI::FAIL);
  if (packet.result == SUCCESS) return TranscendenceResultUpdate();
  Confirm(TextOf(packet.result,
                 {{FAILED_NULL_ITEM, 192},
                  {FAILED_NULL_TARGETITEM, 192},
                  {FAILED_NULL_MATERIAL, 54},
                  {FAILED_NOT_EQUALITY_ITEM_TYPE, 194},
                  {FAILED_BAD_TRANDSCENDENCE_ITEM, 193},
                  {FAILED_ALREADY_MAX_TRANSCENDENCE, 126},
                  {FAILED_NOT_ENOUGH_ITEM_LEVEL, 127},
                  {FAILED_NOTENOUGH_GOLD, 52},
                  {FAIELD_NOT_EQUALITY_ITEM_GRADE, 195},
                  {DUPLICATED_REQUEST, 93}},
                 112));
}

void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_ITEM_ENCHANT_RESULT& packet) {
  using enum PKS_ZC_ITEM_ENCHANT_RESULT::RESULT;
  const bool isDone = packet.result == SUCCESS;
  itemState().rewardPopUpUI = isDone ? RewardPopUpUI::SUCCESS : RewardPopUpUI::FAIL;
  if (!isDone)
    Warn(Or(TextOf(packet.result, {{DUPLICATED_REQUEST, 93}, {FAILED_NOTENOUGH_MATERIAL, 171}, {FAILED_NOTENOUGH_GAMEMONEY, 51}}), 1179));
  OnSuccessEnchant({.success = isDone});
}

void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_ITEM_LEVEL_UP_RESULT& packet) {
  using enum PKS_ZC_ITEM_LEVEL_UP_RESULT::RESULT;
  SetVerdict(packet.result == SUCCESS ? RewardPopUpUI::SUCCESS : RewardPopUpUI::FAIL);
  if (packet.result == SUCCESS) return ItemChangedEventHandler({ItemChangedEventArgs::E_EVT::LEVELUP});
  Confirm(Or(TextOf(packet.result, {{FAILED_NOTENOUGH_GOLD, 51},
                                    {FAILED_BAD_ITEM, 122},
                                    {FAILED_MAX_LEVEL, 1180},
                                    {DUPLICATED_REQUEST, 93},
                                    {FAILED_ITEM_EQUIPED, 1181}}),
             45));
}

// Crafting.

void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_ITEM_CRAFT_RESULT& packet) {
  using enum PKS_ZC_ITEM_CRAFT_RESULT::RESULT;
  if (packet.result != SUCCESS) {
    Logger::Log::Error("ItemCraft", "OnPacketReceive PKS_ZC_ITEM_CRAFT_RESULT Error {0}", packet.result);
    return Warn(
        TextOf(packet.result,
               {{FAILED_NOTENOUGH_GOLD, 51}, {FAILED_NOTENOUGH_MATERIAL, 171}, {DUPLICATED_REQUEST, 93}, {FAILED_NO_REQQUEST, 1182}}, 179));
  }
  if (packet.itemList.empty())
    return Logger::Log::Error("ZelkorNetworkHandler", "OnPacketReceive PKS_ZC_ITEM_CRAFT_RESULT ItemList Is Null");

  const auto craft = FindRow("Craft", packet.CraftId);
  const Str results = craft ? craft->GetStringOrDefault("CraftResult") : "";
  const auto isHidden = [&](const IES::IESClass& item) {
    if (results.empty()) return false;
    for (const auto& row : IES::IESTableManager::GetByCategory("CraftResult", results))
      if (row->GetBoolOrDefault("IsHidden") && row->GetStringOrDefault("RewardClassName") == item.ClassName()) return true;
    return false;
  };
  Rewards rewards;
  bool hasHidden = false;
  for (const auto& item : packet.itemList) {
    const auto row = FindRow("Item", item.classId);
    const auto same = std::ranges::find(rewards, row.get(), [](const RewardInfo& reward) { return reward.Row.get(); });
    if (same != rewards.end()) {
      ++same->Count;
    } else if (row) {
      rewards.push_back({RewardType::ItemForJob, 1, row});
      hasHidden |= isHidden(*row);
    }
  }
  if (packet.FirstReward) {
    const auto [name, count] = Util::StringParserNew::ToStringInt(craft ? craft->GetStringOrDefault("RewardItem") : "");
    if (!name.empty() && count != 0) rewards.Add(RewardType::DefaultItem, name, count);
    rewards.Add(RewardType::JobExp, packet.FirstRewardJobExp);
    Broadcast(UIEvent_FirstCraft{packet.CraftId});
  }
  ShowCraftReward(rewards, client_.ItemInventory->FindByHandle(packet.itemList[0].handle), hasHidden);
  NewDotTreeInvalidateEventHandler();
}

// Cards.

// The cards may come before the item that holds them.
void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_CARD_SLOT& packet) {
  const int32_t handle = packet.ItemHandle;
  WaitUntil([&client = client_, handle] { return !!client.ItemInventory->FindByHandle(handle); }, 10).Catch([] {}).Then([handle] {
    CardChangedEventHandler({CardChangedEventArgs::E_EVT::EQUIP});
    InventoryChangedEventHandler({InventoryChangedEventArgs::E_EVT::UPDATED, handle});
  });
}

void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_CARD_ITEM_FUSION_RESULT& packet) {
  using enum PKS_ZC_CARD_ITEM_FUSION_RESULT::EError;
  using Result = CardChangedEventArgs::E_RESULT;
  CardChangedEventHandler({CardChangedEventArgs::E_EVT::FUSION, packet.Error == SUCCESS ? Result::SUCCESS : Result::FAIL});
  if (packet.Error == SUCCESS) return;
  if (packet.Error == FAILED_SUCCESS_RATE) return Toast(Text(1228));
  Warn(Or(TextOf(packet.Error, {{NULL_MAIN_ITEM, 1151},
                                {NULL_TARGET_ITEM, 1151},
                                {FAILED_EQUIPPED_ITEM, 1151},
                                {FAILED_NOT_ENOUGH_GAMEMONEY, 51},
                                {FAILED_NOT_ENOUGH_COUNT, 1152},
                                {FAILED_OVER_COUNT, 1153},
                                {DUPULICATED_REQUEST, 93}}),
          1228));
}
void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_CARD_ITEM_EQUIP_RESULT& packet) {
  using enum PKS_ZC_CARD_ITEM_EQUIP_RESULT::EError;
  if (packet.Error == SUCCESS) return CardChangedEventHandler({CardChangedEventArgs::E_EVT::EQUIP});
  Confirm(TextOf(packet.Error, {{FAILED, 1121}, {NOT_YET_COOLDOWN, 1184}, {CAN_NOT_EQUIP, 1183}}));
}
