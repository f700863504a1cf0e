// The operations for items and trade, and those that let the player into a zone.
#include "foundation/Logger/Log.h"
#include "zone/Persistency/Operations.h"

namespace ZoneServerLib::Persistency::Local {

// Handed to Send by most of the item calls below as the error for an answer without a result, so
// that the failure names the web service. The calls that leave it out rely on what Send does by
// itself.
static const NullError kNoResult("WebService return null result");

Promise<Web::EnterZoneByChannelCode::Response> Self::CharEnterZoneByHandle(const Str& charName, const Str& channelCode, double lookX,
                                                                           double lookY) {
  // The fields are filled by position, here and in most calls below, so the arguments must keep
  // the order of the struct's fields. Swapping neighbours of one type, such as the two names,
  // would still compile.
  return Send(Web::EnterZoneByChannelCode{charName, channelCode, lookX, lookY});
}
// Carries no data: which zone was the last one is left to the service.
Promise<Web::EnterZoneByLastId::Response> Self::CharEnterZoneByLastId() { return Send(Web::EnterZoneByLastId{}); }
Promise<Web::FamilyPropertyUpdateRequest::Response> Self::UpdateFamilyProperty(const Str& key, int32_t value) {
  return Send(Web::FamilyPropertyUpdateRequest{key, value});
}
Promise<Web::FamilyItemContents::Response> Self::FamilyItemContents(Web::EFamilyItemContents type, int32_t familyItemId, int32_t count) {
  return Send(Web::FamilyItemContents{type, familyItemId, count});
}
Promise<Web::CharEquipItemLevelUp::Response> Self::LevelUpItem(uint64_t itemGuid, const Dict<uint64_t, int32_t>& matGuids) {
  // The struct declares MatGuids before ItemGuid, the reverse of the parameters. Named fields must
  // follow the order of the declaration.
  return Send(Web::CharEquipItemLevelUp{.MatGuids = matGuids, .ItemGuid = itemGuid}, kNoResult);
}
Promise<Web::CharItemFusion::Response> Self::FusionItem(uint64_t itemGuid, uint64_t targetGuid) {
  // Runs only when an answer has come; a failure goes past it to the caller.
  return Send(Web::CharItemFusion{itemGuid, targetGuid}, kNoResult).Then([](const Web::CharItemFusion::Response& answer) {
    const auto& item = answer.ResultItem;
    // ResultItem may be null, and then both numbers are logged as 0.
    Logger::Log::Info("FusionItem", "result:{0}, item guid:{1}, classId:{2}", answer.Result, item ? item->Guid : 0,
                      item ? item->ClassId : 0);
    // Passes the answer on, since the caller's promise gets what this callback returns.
    return answer;
  });
}
Promise<Web::CharItemEnchant::Response> Self::EnchantItem(uint64_t mainItemGuid, const Seq<int32_t>& fixedOptionSlots,
                                                          const Dict<uint64_t, int32_t>& materials) {
  return Send(Web::CharItemEnchant{mainItemGuid, fixedOptionSlots, materials}, kNoResult);
}
Promise<Web::CharItemUse::Response> Self::UseItem(uint64_t itemGuid, const Seq<int32_t>& choices) {
  return Send(Web::CharItemUse{itemGuid, choices}, kNoResult);
}
// Takes no choices, unlike UseItem.
Promise<Web::CharItemUseAll::Response> Self::UseItemAll(uint64_t itemGuid) { return Send(Web::CharItemUseAll{itemGuid}, kNoResult); }
Promise<Web::CharItemBindUnlock::Response> Self::BindUnlockItem(uint64_t unlockItemGuid, uint64_t targetItemGuid) {
  // Both guids have the same type and the struct has them in the other order than the parameters,
  // so the names keep the target and the unlocking item apart.
  return Send(Web::CharItemBindUnlock{.TargetItemGuid = targetItemGuid, .UnlockItemGuid = unlockItemGuid}, kNoResult);
}
Promise<Web::CharItemRecycle::Response> Self::RecycleItem(const Seq<Web::CharItemModel>& items) {
  return Send(Web::CharItemRecycle{items}, kNoResult);
}
Promise<Web::CharItemSell::Response> Self::SellItem(uint64_t itemGuid, int32_t count) {
  return Send(Web::CharItemSell{itemGuid, count}, kNoResult);
}
Promise<Web::CharItemsSell::Response> Self::SellItems(const Seq<Web::CharItemModel>& items) {
  // Has its own text, which tells a failed sale of several items from the calls that share
  // kNoResult.
  return Send(Web::CharItemsSell{items}, NullError("WebService SellItems return null result"));
}
Promise<Web::CharEquipItemReinforce::Response> Self::ReinforceItem(uint64_t mainItem, const Dict<uint64_t, int32_t>& materials) {
  return Send(Web::CharEquipItemReinforce{.ItemGuid = mainItem, .Materials = materials});
}
Promise<Web::UserItemTranscendence::Response> Self::TranscendenceItem(uint64_t mainItemGuid, uint64_t targetItemGuid,
                                                                      const Dict<uint64_t, int32_t>& materialItems) {
  // The target comes first in the struct but second in the parameters. Both are plain guids, so
  // without the names a mix-up would compile.
  return Send(Web::UserItemTranscendence{.TargetGuid = targetItemGuid, .MainItemGuid = mainItemGuid, .Materials = materialItems}, kNoResult)
      .Then([](const Web::UserItemTranscendence::Response& answer) {
        Logger::Log::Info("TranscendenceItem", "result:{0}, gameMoney:{1}, item transcendence:{2}", answer.Result, answer.GameMoney,
                          answer.TranscendenceValue);
        // Needed for the same reason as in FusionItem: the logging step must hand on the answer.
        return answer;
      });
}
Promise<Web::CharItemCraft::Response> Self::CraftItem(const Str& craftName, int32_t questClassId, int32_t craftCount) {
  // questClassId and craftCount are both int32_t, so only their order tells them apart.
  return Send(Web::CharItemCraft{craftName, questClassId, craftCount}, kNoResult);
}
Promise<Web::CharItemShopTrade::Response> Self::ShopBuying(const Str& category, int32_t itemId, int32_t count, const Str& stampToken) {
  return Send(Web::CharItemShopTrade{category, itemId, count, stampToken});
}
Promise<Web::CharItemShopRestore::Response> Self::RestorePurchase(const Str& productId, const Str& stampToken, int32_t shopId) {
  // The stamp token stands before the shop's id here, while in ShopBuying it comes last.
  return Send(Web::CharItemShopRestore{productId, stampToken, shopId});
}
Promise<Web::PickUpTrade::Response> Self::PickUpBuying(int32_t gachaId, int32_t pickupId) {
  return Send(Web::PickUpTrade{gachaId, pickupId});
}
Promise<Web::CharCardItemFusion::Response> Self::FusionCardItem(uint64_t charGuid, uint64_t itemGuid, const Seq<uint64_t>& targetGuids) {
  // Names the character by its guid as well, ahead of the item; both are uint64_t.
  return Send(Web::CharCardItemFusion{charGuid, itemGuid, targetGuids}, kNoResult);
}
Promise<Web::CharCardItemEquip::Response> Self::EquipCardItem(uint64_t itemGuid, uint64_t cardGuid) {
  return Send(Web::CharCardItemEquip{itemGuid, cardGuid});
}
Promise<Web::CharCardItemUnequip::Response> Self::UnequipCardItem(uint64_t itemGuid, uint64_t cardGuid) {
  // Same order as in EquipCardItem: first the item, then the card.
  return Send(Web::CharCardItemUnequip{itemGuid, cardGuid});
}

}  // namespace ZoneServerLib::Persistency::Local
