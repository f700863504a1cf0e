// Changes of the character's look, unbinding of items, and more inventory slots.
#include "data/IES/IESTableManager.h"
#include "rules/ServiceCommon/BarrackUtil.h"
#include "rules/ServiceCommon/PropNames.h"
#include "rules/ServiceCommon/Services.h"
#include "services/WebGameService/Customize.h"
#include "services/WebGameService/Items.h"
#include "services/WebGameService/StoredItem.h"
#include "wire/Packet/Message/Character.h"
#include "wire/Packet/Message/Item.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Items/Confirm.h"
#include "zone/Items/FocItemInventory.h"
#include "zone/Objects/FocSynchronize.h"

namespace ZoneServerLib::Components::Basic {

using namespace Packet::Message;
using namespace ServiceCommon::IESNames;

// Changes looks and buys costumes, optionally with a coupon. Nothing of the character is changed
// until the service has agreed, and from then on the values of its answer are used.
void FocItemInventory::ChangedCustomize(const PKS_CZ_CHANGE_CUSTOMIZE& request) {
  using Code = PKS_ZC_CHANGE_CUSTOMIZE::EErrorCode;
  using Response = Web::CustomizeChange::Response;
  // Gives a packet that carries nothing but a code. The refusals send it as it is, and the success
  // starts from it.
  const auto result = [](Code code) {
    PKS_ZC_CHANGE_CUSTOMIZE packet;
    packet.TotalError = code;
    return packet;
  };
  // One change at a time: a second request is refused rather than queued.
  if (IsBusy(Kind::Customize)) {
    Logger::Log::Error(kLogger, "ChangedCustomize warn - many request!!");
    return Reply(result(Code::ManyRequest));
  }
  // A handle below 1 means that no coupon is used, and then the pointer stays null. A handle of 1
  // or more has to lead to a real coupon, or the whole request is refused.
  const ItemPtr coupon = request.CouponItem >= 1 ? Get(request.CouponItem) : nullptr;
  if (request.CouponItem >= 1 &&
      (!coupon || coupon->GetStringOrDefault(PropNames::Group) != "Coupon" || coupon->GetIntOrDefault("CouponTP") == 0)) {
    Logger::Log::Error(kLogger, "invalid coupon item handle. {0}", request.CouponItem);
    return Reply(result(Code::Failed_Coupon));
  }
  // Turned into the service's form now, so that the function that sends it later holds its own
  // list and doesn't depend on `request`.
  Seq<Web::CustomizeChange::Customize> looks{empty};
  for (const auto& look : request.Customizes) looks.Add({static_cast<Web::Models::CustomizeType>(look.Type), look.ShopId, look.ColorId});

  // Stays empty without a coupon. Then there are no counts to store first.
  std::vector<ItemPtr> payment;
  if (coupon) payment.push_back(coupon);
  Confirm(
      Kind::Customize, Things(payment.begin(), payment.end()), StoreCounts(payment), "ChangedCustomize error {1}", result(Code::Failed),
      [=, costumes = request.Costumes](IPersistencyClient& to) {
        // Guid 0 tells the service that no coupon is used.
        return to.Send(Web::CustomizeChange{costumes, looks, coupon ? coupon->Guid() : 0});
      },
      [=](FocItemInventory& self, const Response& answer) {
        // Refresh is passed on as a result of its own. The other errors all become Failed.
        if (answer.TotalError != Response::ErrorCode::Ok)
          return result(answer.TotalError == Response::ErrorCode::Refresh ? Code::Refresh : Code::Failed);
        FieldObject& player = *self.Parent();
        // The total can be Ok while single looks or costumes have failed; those are listed one by
        // one below.
        PKS_ZC_CHANGE_CUSTOMIZE packet = result(Code::Ok);
        // All that the answer lists has failed, whatever the error.
        for (const auto& [type, error] : answer.CustomizeResponse) packet.CustomizeErrorCode.Set(static_cast<int32_t>(type), Code::Failed);
        for (const auto& [costume, error] : answer.CostumeItems) packet.CostumeErrorCode.Set(costume, Code::Failed);
        // The answer may come without a cash value, and then the player's cash stays as it is.
        if (answer.CurrentCash) player.SetCash(*answer.CurrentCash);
        auto sync = player.Synchronize();
        if (sync && !answer.CurrentCustomizeString.empty()) sync->UpdateCustomizeInfo(answer.CurrentCustomizeString);
        packet.Customizes = answer.Customizes;
        for (const DbItemObject& stored : answer.Items) {
          const ItemPtr costume = ItemFactory::LoadInstance(*self.GetEngine(), stored);
          if (!costume) continue;
          // The costume must be in the bag before it is put on, because EquipItem finds it by its
          // handle. It comes from the service's storage and isn't saved again, while the equipping
          // below is.
          self.AddItem(costume, {.Save = false, .SendOnAddedMessageToFoc = true});
          packet.Items.Add(costume->ClassId());
          // A costume goes into the first slot of its range.
          self.EquipItem(costume->Handle(), costume->EquipSlotRange().min, true, true);
        }
        // Looked up again by guid, since the coupon may have left the bag while the answer was on
        // its way.
        if (const ItemPtr used = answer.CouponItem ? self.GetByGuid(answer.CouponItem->Guid) : nullptr) {
          // The answer holds the count that is left. A coupon stack of 1 ends at 0 and is removed,
          // while a larger one keeps the rest.
          if (const int32_t left = answer.CouponItem->StackCount(); left < 1) {
            self.RemoveItemByHandle(used->Handle());
          } else {
            self.SetStackCountByWeb(used, left);
          }
        }
        return packet;
      });
}

// Uses up one item to lift the binding of another. Both are held while the request is open, and
// their changed counts are stored before it.
void FocItemInventory::BindUnlock(int32_t unlockItemHandle, int32_t targetItemHandle) {
  using Code = PKS_ZC_ITEM_BIND_UNLOCK_RESPONSE::EStatusCode;
  using Response = Web::CharItemBindUnlock::Response;
  const auto result = [](Code code) {
    PKS_ZC_ITEM_BIND_UNLOCK_RESPONSE packet;
    packet.StatusCode = code;
    return packet;
  };
  const ItemPtr key = Get(unlockItemHandle), target = Get(targetItemHandle);
  // The order matters for the reply: a missing item is reported before its properties are read,
  // and a target with BindLock is refused whether it is bound or not.
  const auto check = [&] {
    if (IsBusy(Kind::BindUnlock)) return Code::ManyRequest;
    if (!key || !target) return Code::NotFoundItem;
    if (target->GetBoolOrDefault("BindLock")) return Code::IsBindLock;
    // Either kind of binding is enough. A target with neither has nothing to unlock, so the
    // unlocking item isn't spent on it.
    return target->GetBoolOrDefault("BindOnChar") || target->GetBoolOrDefault("BindOnFamily") ? Code::Ok : Code::AlreadyBindUnlock;
  };
  if (const Code code = check(); code != Code::Ok) return Reply(result(code));

  Confirm(
      Kind::BindUnlock, {key, target}, StoreCounts({key, target}), "BindUnlock error - {1}", result(Code::Fail),
      [=](IPersistencyClient& to) {
        return to.Send(Web::CharItemBindUnlock{.TargetItemGuid = target->Guid(), .UnlockItemGuid = key->Guid()}, kNoResult);
      },
      [=](FocItemInventory& self, const Response& answer) {
        using enum Response::ErrorCode;
        if (answer.Error == Ok) {
          const ItemPtr updated = self.GetByGuid(answer.UpdatedItemGuid);
          // The service names the property to change along with its value, so this code needn't
          // know which binding was lifted.
          if (updated && !answer.UpdatedKey.empty()) updated->SetProp(answer.UpdatedKey, answer.UpdatedValue);
          // The answer gives a guid, while the bag removes by handle, hence the conversion.
          self.RemoveItemByHandle(IES::GUIDGroup::GetHandle(answer.DeletedItemGuid));
        }
        // Also reached on success, which is why Ok is in the list. Errors that aren't listed
        // become Fail.
        return result(Translate({{NotFoundItem, Code::NotFoundItem},
                                 {IsBindLock, Code::IsBindLock},
                                 {AlreadyBindUnlock, Code::AlreadyBindUnlock},
                                 {NotMatchItem, Code::NotMatchItem},
                                 {Ok, Code::Ok}},
                                answer.Error, Code::Fail));
      });
}

// Buys more inventory slots for cash. The size of the bag is an id into the table
// MaxInventorySlot, not a number of slots.
void FocItemInventory::ExtendInventorySlotsByWeb(int32_t maxInvSlotId, int32_t increase) {
  using Code = PKS_ZC_EXTEND_INVEN_SLOTS::RESULT;
  using Response = Web::ExtendInventorySlots::Response;
  // Refusals that concern the current step also send its id. The others leave it at 0.
  const auto result = [](Code code, int32_t slotId = 0) {
    PKS_ZC_EXTEND_INVEN_SLOTS packet;
    packet.result = code;
    packet.maxInventorySlotId = slotId;
    return packet;
  };
  if (IsBusy(Kind::ExtendSlots)) return Reply(result(Code::FAIL_INVALID_REQUEST));
  const int32_t current = Parent()->GetIntOrDefault(PropNames::MaxInventorySlot);
  if (current == -1) return Logger::Log::Warn(kLogger, "ExtendInventorySlotsByWeb, Extend CurrentID is null");
  // The request has to name the step that the player is on. If the player is at id 3 and a
  // repeated request still says 2, it is refused instead of buying a second extension.
  if (current != maxInvSlotId) return Reply(result(Code::FAIL_INVALID_REQUEST));
  int32_t price = 0, nextId = 0;
  const auto steps = IES::IESTableManager::GetTable("MaxInventorySlot");
  // Fills in the price for that increase. It fails when the table has no further step to offer,
  // which is reported as the last id.
  if (!ServiceCommon::Util::InventoryUtil::GetCostTp(steps, maxInvSlotId, increase, price, nextId))
    return Reply(result(Code::FAIL_LAST_ID, maxInvSlotId));
  // Having exactly the price is enough. The service checks the cash again and can still answer
  // FailNotEnoughTp.
  if (price > Parent()->Cash()) return Reply(result(Code::FAIL_NOT_ENOUGH_TP, maxInvSlotId));

  // Paid with cash alone, so there are no items to hold and no counts to store first.
  Confirm(
      Kind::ExtendSlots, {}, Promise<>::Resolved(), "ExtendInventorySlots error - {1}", result(Code::FAIL_NOT_ENOUGH_TP),
      [=](IPersistencyClient& to) {
        // The price isn't sent, just the step and the increase.
        return to.Send(Web::ExtendInventorySlots{maxInvSlotId, increase});
      },
      [=](FocItemInventory& self, const Response& answer) {
        using enum Response::ResultCode;
        if (answer.Result != Success)
          return result(Translate(
              {{FailInvalidId, Code::FAIL_INVALID_ID}, {FailLastId, Code::FAIL_LAST_ID}, {FailNotEnoughTp, Code::FAIL_NOT_ENOUGH_TP}},
              answer.Result, Code::FAIL_INVALID_REQUEST));
        // Cash and slot id are taken from the answer instead of being worked out here, so they
        // match what the service has stored.
        if (answer.CurrentCash) self.Parent()->SetCash(*answer.CurrentCash);
        self.Parent()->Set(PropNames::MaxInventorySlot, answer.MaxInventorySlotId);
        return result(Code::SUCCESS, answer.MaxInventorySlotId);
      });
}

}  // namespace ZoneServerLib::Components::Basic
