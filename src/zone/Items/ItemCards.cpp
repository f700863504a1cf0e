// Cards in equipment. Of each class only the best card in the equipment is active.
#include <algorithm>

#include "data/IES/IESObject.h"
#include "rules/PureFormula/CardUtil.h"
#include "rules/ServiceCommon/PropNames.h"
#include "services/WebGameService/Equipment.h"
#include "wire/Packet/Message/Crafting.h"
#include "zone/Contracts/Scripting/BattleEvent.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Items/CardInstance.h"
#include "zone/Items/Confirm.h"
#include "zone/Items/FocItemInventory.h"

namespace ZoneServerLib::Components::Basic {

using namespace Packet::Message;
using namespace ServiceCommon::IESNames;
using EError = PKS_ZC_CARD_ITEM_EQUIP_RESULT::EError;

static PKS_ZC_CARD_ITEM_EQUIP_RESULT Result(EError error) {
  PKS_ZC_CARD_ITEM_EQUIP_RESULT result;
  result.Error = error;
  return result;
}

void FocItemInventory::Apply(Ptr<FieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody) {
  if (m_equipCards.empty()) return;
  // The name is looked up once; after that a single mask test per card tells whether it listens.
  const Scripting::BattleEvents event = Bit(Scripting::FindBattleEvent(msgId));
  std::vector<CardPtr> listening;  // a copy, because a card may change the equipment
  for (const auto& [classId, card] : m_equipCards)
    if (card->Events() & event) listening.push_back(card);
  // A card that an earlier one in this loop has taken out of m_equipCards still gets this message.
  for (const CardPtr& card : listening) card->Apply(target, msgId, msgBody);
}

// A newcomer needs a higher level than the working card of its class to replace it: level 7
// replaces level 5, but a second level 5 leaves the first at work. The exchange puts the new card
// in at once, so a refusal has to put the old one back.
void FocItemInventory::EquipCard(const CardPtr& card) {
  const CardPtr working = std::exchange(m_equipCards[card->ClassId()], card);
  if (!working) return card->OnEquip();
  if (working->Level() >= card->Level()) {
    m_equipCards[card->ClassId()] = working;
    return;
  }
  // Has to come before the old card's cool time is cleared, or there would be nothing left to take
  // over.
  card->TakeCoolTime(*working);
  working->CoolTime(0);
  card->OnEquip();
  working->OnUnequip();
}

void FocItemInventory::UnequipCard(int32_t classId, uint64_t guid) {
  const auto* found = m_equipCards.Find(classId);
  // Taking out a card that isn't the working one of its class changes nothing about which card is
  // active.
  if (!found || (*found)->Guid() != guid) return;
  // Copied, since `found` points to an entry that is replaced or removed below.
  const CardPtr working = *found;
  CardPtr best;
  // The card must already be out of its item, or it could be chosen again. Of equal levels the
  // first one found stays: 3, 6, 6 gives the first 6.
  for (const auto& [slot, item] : m_equipSlots)
    for (const CardPtr& card : item->Cards())
      if (card->ClassId() == classId && (!best || card->Level() > best->Level())) best = card;
  if (best) {
    m_equipCards[classId] = best;
  } else {
    m_equipCards.Remove(classId);
  }
  working->OnUnequip();
  if (best) best->OnEquip();
}

void FocItemInventory::CardEquipped(const ItemPtr& item, uint64_t guid, int32_t classId, int32_t level) {
  const CardPtr card = item ? item->AddCardSlot(guid, classId, level) : nullptr;
  // In an item that isn't worn the card gets its slot, but doesn't become active.
  if (!card || !item->IsEquipped()) return;
  // Done for a card in worn equipment even if EquipCard then leaves a better one of its class at
  // work.
  card->Worn.Attach(Parent()->IES(), card->IESObj());
  EquipCard(card);
  ItemUpdated(item);
}

void FocItemInventory::CardUnequipped(const ItemPtr& item, uint64_t cardGuid) {
  // Taken out of the item first, because UnequipCard searches the cards in the equipment for a
  // successor.
  const CardPtr card = item ? item->RemoveCardSlot(cardGuid) : nullptr;
  if (!card || !item->IsEquipped()) return;
  card->Worn.Detach();
  UnequipCard(card->ClassId(), cardGuid);
  ItemUpdated(item);
}

// Players' requests.

void FocItemInventory::EquipCardByWeb(const PKS_CZ_CARD_ITEM_EQUIP& request) {
  const ItemPtr item = Get(request.MainHandle), card = Get(request.CardHandle);
  const auto check = [&] {
    if (IsBusy(Kind::CardEquip)) return EError::MANY_REQUEST;
    // Has to precede the checks below, which dereference both.
    if (!item || !card) return EError::INVALID_DATA;
    if (!PureFormula::CardUtil::CanEquipCard(*item, *card)) return EError::CAN_NOT_EQUIP;
    if (item->IsAwaitWebResponse() || card->IsAwaitWebResponse()) return EError::WAIT_WEB_RESPONSE;
    if (item->ItemType() != ItemTypes::PLAYER_EQUIPMENT || card->ItemType() != ItemTypes::CARD) return EError::INVALID_TYPE;
    return EError::SUCCESS;
  };
  if (const EError error = check(); error != EError::SUCCESS) return Reply(Result(error));
  using Response = Web::CharCardItemEquip::Response;
  Confirm(
      Kind::CardEquip, {item, card}, Promise<>::Resolved(), "EquipCardItem error - {1}", Result(EError::FAILED),
      [=](IPersistencyClient& to) {
        return to.Send(Web::CharCardItemEquip{item->Guid(), card->Guid()});
      },
      [=](FocItemInventory& self, const Response& answer) {
        using enum Response::ErrorCode;
        if (answer.Error == Ok) {
          // In its slot the card goes by the guid from the answer, not by that of the card item,
          // and a later unequip request has to name it. Class and level are read before RemoveItem
          // takes the card item away.
          self.CardEquipped(item, answer.CreatedCardGuid, card->ClassId(), card->GetIntOrDefault(PropNames::Level));
          if (answer.DeleteCard) self.RemoveItem(card, false, true);
        }
        // An error without an entry here reaches the client as FAILED.
        return Result(Translate({{Ok, EError::SUCCESS},
                                 {InvalidData, EError::INVALID_DATA},
                                 {CannotEquip, EError::CAN_NOT_EQUIP},
                                 {NotEmptySlot, EError::NOT_EMPTY}},
                                answer.Error, EError::FAILED));
      });
}

void FocItemInventory::UnequipCardByWeb(const PKS_CZ_CARD_ITEM_UNEQUIP& request) {
  const ItemPtr item = Get(request.MainHandle);
  const uint64_t cardGuid = request.CardGuid;
  const auto check = [&] {
    if (IsBusy(Kind::CardUnequip)) return EError::MANY_REQUEST;
    if (!item) return EError::INVALID_DATA;
    if (item->IsAwaitWebResponse()) return EError::WAIT_WEB_RESPONSE;
    // Asked before the cool time, so that an unknown guid gives INVALID_DATA and not
    // NOT_YET_COOLDOWN.
    if (!item->ContainCardSlot(cardGuid)) return EError::INVALID_DATA;
    if (!item->CanUnequipCard(cardGuid)) return EError::NOT_YET_COOLDOWN;
    return EError::SUCCESS;
  };
  if (const EError error = check(); error != EError::SUCCESS) return Reply(Result(error));
  using Response = Web::CharCardItemUnequip::Response;
  Confirm(
      Kind::CardUnequip, {item}, Promise<>::Resolved(), "UnequipCardItem error - {1}", Result(EError::FAILED),
      [=](IPersistencyClient& to) {
        return to.Send(Web::CharCardItemUnequip{item->Guid(), cardGuid});
      },
      [=](FocItemInventory& self, const Response& answer) {
        if (answer.Error != Response::ErrorCode::Ok) return Result(EError::FAILED);
        if (const ItemPtr card = answer.CreatedItem ? ItemFactory::LoadInstance(*self.GetEngine(), *answer.CreatedItem) : nullptr) {
          // Set before AddItem, so that the card enters the inventory with the mark already on it.
          // Save is off, as the item comes from the service's own answer.
          card->Set(PropNames::NoEffect, 1);
          self.AddItem(card, {.Save = false});
        }
        // The card leaves its slot even if the answer brought no item to add.
        self.CardUnequipped(item, cardGuid);
        return Result(EError::SUCCESS);
      });
}

}  // namespace ZoneServerLib::Components::Basic
