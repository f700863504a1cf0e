// Makes one piece of equipment, or one better card, out of several.
#include <algorithm>

#include "data/IES/IESTableManager.h"
#include "rules/PureFormula/ItemStats.h"
#include "rules/ServiceCommon/PropNames.h"
#include "rules/ServiceCommon/TableNames.h"
#include "services/WebGameService/Equipment.h"
#include "services/WebGameService/StoredItem.h"
#include "wire/Packet/Message/Crafting.h"
#include "wire/Packet/Message/Item.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Items/Confirm.h"
#include "zone/Items/FocItemInventory.h"
#include "zone/Quests/FocAchievement.h"
#include "zone/Quests/FocMasterAchievement.h"

namespace ZoneServerLib::Components::Basic {

using namespace Packet::Message;
using namespace ServiceCommon::IESNames;

// Equipment.

void FocItemInventory::FusionItemByWeb(int32_t mainItemHandle, int32_t targetItemHandle) {
  using Code = PKS_ZC_EQUIP_ITEM_FUSION_RESULT::EError;
  using Response = Web::CharItemFusion::Response;
  // Only a successful fusion passes a handle. Refusals leave it at 0, so the client gets no new
  // item to look for.
  const auto result = [](Code code, int32_t handle = 0) {
    PKS_ZC_EQUIP_ITEM_FUSION_RESULT packet;
    packet.Error = code;
    packet.addItemHadle = handle;
    return packet;
  };
  // Both pointers are shared and are copied into the callbacks below, so the two objects outlive
  // the wait for the service even if they leave the inventory meanwhile.
  const ItemPtr item = Get(mainItemHandle), target = Get(targetItemHandle);
  // Filled in by check through its reference capture, so check has to run before the payment is
  // prepared.
  int32_t cost = 0;

  // The order of the tests decides which error the client sees, and it also matters for memory:
  // item and target are tested for null before the first line that reads them.
  const auto check = [&] {
    if (IsRunning(Kind::Fusion, "FusionItemByWeb")) return Code::DUPULICATED_REQUEST;
    if (!item) return Code::NULL_MAIN_ITEM;
    if (item->IsAwaitWebResponse()) return Code::WAIT_WEB_RESPONSE;
    if (item->ItemType() != ItemTypes::PLAYER_EQUIPMENT) return Code::INVALID_ITEM_TYPE;
    if (item->GetStringOrDefault(PropNames::FusionGroup).empty()) return Code::NULL_FUSIONGROUP_DATA;
    const auto conditions = IES::IESTableManager::GetTable(TableNames::FusionCondition);
    if (!conditions || conditions->GetByCategory(item->GetStringOrDefault(PropNames::Group)).empty())
      return Code::NULL_FUSIONCONDITION_DATA;
    // The same handle sent twice gives target == item. Without this test one item would count as
    // both ingredients and be used up for itself.
    if (!target || target == item || target->IsAwaitWebResponse()) return Code::NULL_TARGET_ITEM;
    if (target->IsEquipped()) return Code::FAILED_EQUIPPED_ITEM;
    if (target->GetStringOrDefault(PropNames::Group).empty()) return Code::NULL_FUSIONGROUP_DATA;
    const int32_t grade = item->GetIntOrDefault(PropNames::Grade);
    if (target->GetIntOrDefault(PropNames::Grade) != grade) return Code::FAILED_NOT_EQUAL_GRADE;
    // Both items must stand exactly at the maximum that the formula gives for them. With a maximum
    // of 10, an item at level 9 is refused whatever the other one has.
    for (const ItemPtr& each : {item, target})
      if (each->GetIntOrDefault(PropNames::Level) != PureFormula::ItemUtil::GetMaxLevel(*each)) return Code::FAILED_NOT_ENOUGH_ITEM_LEVEL;
    // The grade doubles as the row's id: two items of grade 3 pay the price in row 3. The grades
    // are known to be equal by now, so one lookup does for both.
    const auto price = IES::IESTableManager::GetClass(TableNames::FusionCost, grade);
    if (!price) {
      Logger::Log::Warn(kLogger, "EquipItemFusionConditionCheck - not found {0} : {1}", TableNames::FusionCost, grade);
      return Code::NULL_FUSIONCOST_DATA;
    }
    cost = price->GetIntOrDefault("PriceGameMoney");
    // Having exactly the price is enough: 500 money pays a cost of 500, while 499 is refused.
    return Parent()->GameMoney() < cost ? Code::FAILED_NOT_ENOUGH_GAMEMONEY : Code::SUCCESS;
  };
  if (const Code code = check(); code != Code::SUCCESS) return Reply(result(code));

  // The price is known here, so only that amount goes to StorePayment, unlike in the card fusion
  // below.
  Confirm(
      Kind::Fusion, {item, target}, StorePayment({}, cost), "{0} FusionItemByWeb Error {1}", result(Code::FAILED_CREATE_ITEM),
      [=](IPersistencyClient& to) {
        // The request names the items by their service ids, as handles mean nothing outside the
        // zone. The continuation only logs and hands the answer on unchanged to the next callback.
        return to.Send(Web::CharItemFusion{item->Guid(), target->Guid()}, kNoResult).Then([](const Response& answer) {
          const auto& fused = answer.ResultItem;
          Logger::Log::Info("FusionItem", "result:{0}, item guid:{1}, classId:{2}", answer.Result, fused ? fused->Guid : 0,
                            fused ? fused->ClassId : 0);
          return answer;
        });
      },
      [=](FocItemInventory& self, const Response& answer) {
        using enum Response::ErrorCode;
        // A refusal returns before anything in the inventory is touched, so both items and the
        // money stay as they were. A result that isn't listed becomes FAILED_CREATE_ITEM.
        if (answer.Result != Success)
          return result(Translate({{InvalidFusionCondition, Code::NULL_FUSIONCONDITION_DATA},
                                   {NullFusionConditionData, Code::NULL_FUSIONCONDITION_DATA},
                                   {NullMainItem, Code::NULL_MAIN_ITEM},
                                   {NullTargetItem, Code::NULL_TARGET_ITEM},
                                   {NullMaterialItem, Code::NULL_MATERIAL_ITEM},
                                   {NullFusionGroup, Code::NULL_FUSIONGROUP_DATA},
                                   {NullGroupData, Code::NULL_GROUP_DATA}},
                                  answer.Result, Code::FAILED_CREATE_ITEM));
        FieldObject& player = *self.Parent();
        // Null if the answer holds no item or its class has no row in the table, hence the tests
        // of created further down.
        const ItemPtr created = answer.ResultItem ? ItemFactory::LoadInstance(*self.GetEngine(), *answer.ResultItem) : nullptr;
        // The item was built from the service's own answer, so it is added with Save off.
        if (created) self.AddItem(created, {.Save = false, .SendOnAddedMessageToFoc = true});
        self.RemoveItemByHandle(item->Handle());
        self.RemoveItemByHandle(target->Handle());
        // The balance comes from the answer and isn't worked out from cost, so the zone ends up
        // with the service's figure.
        player.SetGameMoney(answer.CurrentGameMoney);
        if (created) self.NotifyProgress(QuestMsg::NotifyItemFusion, *created);
        if (auto achievements = player.Achievement()) achievements->UpdateAchievement("FusionItem", "Count", 1);
        return result(Code::SUCCESS, created ? created->Handle() : 0);
      });
}

// Cards.

void FocItemInventory::FusionCardItemByWeb(const PKS_CZ_CARD_ITEM_FUSION& request) {
  using Code = PKS_ZC_CARD_ITEM_FUSION_RESULT::EError;
  using Response = Web::CharCardItemFusion::Response;
  const auto result = [](Code code) {
    PKS_ZC_CARD_ITEM_FUSION_RESULT packet;
    packet.Error = code;
    return packet;
  };
  const ItemPtr item = Get(request.MainCardHandle);
  std::vector<ItemPtr> cards;
  // Unknown handles put a null in the list instead of being dropped, so that check can refuse the
  // request as a whole.
  for (const int32_t handle : request.TargetCardHandles) cards.push_back(Get(handle));

  const auto check = [&] {
    constexpr size_t kMost = 5;
    if (IsRunning(Kind::CardFusion, "FusionCardItemByWeb")) return Code::DUPULICATED_REQUEST;
    if (!item || item->IsAwaitWebResponse()) return Code::NULL_MAIN_ITEM;
    if (item->ItemType() != ItemTypes::CARD) return Code::INVALID_ITEM_TYPE;
    if (cards.empty()) return Code::NULL_TARGET_ITEM;
    // Five cards pass and six don't. Testing the size before the loop also keeps the pairwise
    // count in there small.
    if (cards.size() > kMost) return Code::FAILED_OVER_COUNT;
    for (const ItemPtr& card : cards) {
      // Null comes first because the later tests read the card. The count compares pointers:
      // handles 7, 8, 7 yield the same card twice, so the request is refused at the first 7.
      if (!card || card == item || card->IsAwaitWebResponse() || std::ranges::count(cards, card) > 1) return Code::NULL_TARGET_ITEM;
      if (card->IsEquipped()) return Code::FAILED_EQUIPPED_ITEM;
      if (card->ItemType() != ItemTypes::CARD) return Code::INVALID_ITEM_TYPE;
    }
    return Code::SUCCESS;
  };
  if (const Code code = check(); code != Code::SUCCESS) return Reply(result(code));

  // The main card is part of the list as well, since it takes part in the request just like the
  // cards that are used up.
  Things things{item};
  things.insert(things.end(), cards.begin(), cards.end());
  // Only the service knows the price, so all earned money is stored first.
  Confirm(
      Kind::CardFusion, things, StorePayment({}, Parent()->GameMoney()), "{0} FusionItemByWeb Error {1}", result(Code::FAILED),
      [=, player = IES::GUIDGroup::GetGUID(Parent()->Handle())](IPersistencyClient& to) {
        // The ids are in the order of the client's handles. The player's id, in contrast, was
        // already looked up when this callback was made.
        Seq<uint64_t> guids{empty};
        for (const ItemPtr& card : cards) guids.Add(card->Guid());
        return to.Send(Web::CharCardItemFusion{player.value_or(IES::GUID()).Value, item->Guid(), guids}, kNoResult);
      },
      [=](FocItemInventory& self, const Response& answer) {
        using enum Response::ErrorCode;
        FieldObject& player = *self.Parent();
        // A failed roll is still a finished attempt: cards are used up and the money changes.
        // Other errors skip this block and leave the inventory alone.
        if (answer.Error == Success || answer.Error == FailedSuccessRate) {
          // Looked up afresh by id, since the answer names the card that way. It is null after a
          // failed roll or if the card is no longer here, and then no level is set.
          if (const ItemPtr card = answer.Error == Success && answer.UpdatedCard ? self.GetByGuid(answer.UpdatedCard->Guid) : nullptr) {
            card->SetLevel(answer.UpdatedCard->Level, 0);
            self.NotifyProgress(QuestMsg::NotifyItemFusion, *card);
          }
          // The service decides which cards are gone, so its list is used and not the captured
          // one.
          self.RemoveItems(answer.RemoveCards);
          player.SetGameMoney(answer.CurrentGameMoney);
          // This counter goes up for a failed roll too, while the "CardFusion" achievement below
          // needs a success.
          if (auto achievements = player.MasterAchievement()) achievements->UpdateRequest("CardFusion", 1);
          auto achievements = player.Achievement();
          if (answer.Error == Success && achievements) achievements->UpdateAchievement("CardFusion", "Count", 1);
        }
        // Success is listed because both outcomes end here. An error without an entry is reported
        // as FAILED.
        return result(Translate({{Success, Code::SUCCESS},
                                 {FailedSuccessRate, Code::FAILED_SUCCESS_RATE},
                                 {FailedNotEnoughMoney, Code::FAILED_NOT_ENOUGH_GAMEMONEY},
                                 {FailedOverCount, Code::FAILED_OVER_COUNT},
                                 {AlreadyMaxLevel, Code::FAILED_ALREADY_MAX_LEVEL},
                                 {NullMainItem, Code::NULL_MAIN_ITEM},
                                 {NullTargetItem, Code::NULL_TARGET_ITEM}},
                                answer.Error, Code::FAILED));
      });
}

}  // namespace ZoneServerLib::Components::Basic
