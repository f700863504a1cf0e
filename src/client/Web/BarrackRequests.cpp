/*
 * Sends the web requests that add character slots and rooms, delete characters or call that off,
 * and set the partners of a room. Each function hands its request to WebCall with a handler that
 * looks at the result in the answer first and writes to FamilyData only for the results it names.
 * Cash and limits are taken over as the answer gives them; nothing is added up or subtracted here.
 * The handlers work on the client passed to them and capture only plain values.
 */
#include "client/Web/BarrackRequests.h"

#include "client/Account/BarrackPartner.h"
#include "client/Account/CharacterInventory.h"
#include "client/Account/FamilyInfo.h"
#include "client/Web/WebCall.h"
#include "services/WebGameService/AllRecords.h"

namespace ClientLib {
inline namespace Extensions {

using namespace WebGameService::Contracts;

namespace {

// A character whose deletion is decided, or called off.
void MarkDeleted(Client& client, uint64_t charGuid, bool deleted, double remainTime) {
  const auto& characters = client.FamilyData->Chars;
  const auto character = characters->GetOrDefault(charGuid);
  // A character that the list no longer has is left alone, so a late answer can't bring it back.
  if (!character) return;
  character->Deleted = deleted;
  character->DeletedRemainTime = remainTime;
  characters->AddOrUpdate(character);
}

}  // namespace

Promise<BarrackCharSlotAdd::Response> BarrackRequests::WebReqAddCharacterSlot(Client& client) {
  return WebCall(client, BarrackCharSlotAdd{}, [](Client& receiver, const BarrackCharSlotAdd::Response& answer) {
    if (answer.result != BarrackCharSlotAdd::Response::ErrorCode::OK) return;
    // The answer holds the new maximum, not the increase: a 12 makes it 12, whatever it was
    // before.
    receiver.FamilyData->MaxCharSlot = answer.resultMaxCharSlot;
    receiver.FamilyData->SetCash(answer.CurrentCash);
  });
}

Promise<BarrackCharDelayDelete::Response> BarrackRequests::WebReqDelayDeleteCharacterSlot(Client& client, uint64_t charGuid) {
  return WebCall(client, BarrackCharDelayDelete{charGuid}, [charGuid](Client& receiver, const BarrackCharDelayDelete::Response& answer) {
    // A delayed deletion only marks the character, which stays in the list with the time that
    // remains; the immediate one below removes it.
    if (answer.Error == BarrackCharDelayDelete::Response::ErrorCode::OK) MarkDeleted(receiver, charGuid, true, answer.RemoveTimeSec);
  });
}

Promise<BarrackCharCancelDelete::Response> BarrackRequests::WebReqDeleteCancelCharacterSlot(Client& client, uint64_t charGuid) {
  BarrackCharCancelDelete request{charGuid};
  // The request carries along what the client knows of the character. If the list doesn't have it,
  // the request still goes out, with only the guid filled in here.
  if (const auto character = client.FamilyData->Chars->GetOrDefault(charGuid)) {
    request.CharLevel = character->Level;
    request.CharExp = static_cast<int32_t>(character->Exp);
    request.CharName = character->Name;
    request.CharJob = character->JobId;
    request.CharSlot = character->Slot;
  }
  return WebCall(client, request, [charGuid](Client& receiver, const BarrackCharCancelDelete::Response& answer) {
    using enum BarrackCharCancelDelete::Response::ErrorCode;
    if (answer.Error == OK) MarkDeleted(receiver, charGuid, false, 0);
    // NO_DELAY drops the character from the list instead of unmarking it. Codes other than these
    // two leave the list as it was.
    if (answer.Error == NO_DELAY) receiver.FamilyData->Chars->Remove(charGuid);
  });
}

Promise<BarrackCharImmediatelyDelete::Response> BarrackRequests::WebReqImmediatelyDeleteCharacterSlot(Client& client, uint64_t charGuid) {
  return WebCall(client, BarrackCharImmediatelyDelete{charGuid},
                 [charGuid](Client& receiver, const BarrackCharImmediatelyDelete::Response& answer) {
                   if (answer.Error != BarrackCharImmediatelyDelete::Response::ErrorCode::OK) return;
                   receiver.FamilyData->Chars->Remove(charGuid);
                   receiver.FamilyData->SetCash(answer.CashInfo);
                 });
}

Promise<BarrackExpand::Response> BarrackRequests::WebReqBarrackExpend(Client& client) {
  return WebCall(client, BarrackExpand{}, [](Client& receiver, const BarrackExpand::Response& answer) {
    if (answer.Error != BarrackExpand::Response::ErrorCode::Ok) return;
    receiver.FamilyData->SetCash(answer.CurrentCash);
    receiver.FamilyData->MaxBarrackSlot(answer.CurrentBarrackSlot);
  });
}

Promise<BarrackPartnerBatchSet::Response> BarrackRequests::WebReqBarrackPartnerBatch(Client& client, int32_t slot,
                                                                                     const Seq<BarrackPartnerBatch>& list) {
  return WebCall(client, BarrackPartnerBatchSet{slot, list}, [slot](Client& receiver, const BarrackPartnerBatchSet::Response& answer) {
    if (!answer.Result) return;
    auto& partners = *receiver.FamilyData->BarrackPartner;
    // The room is emptied first, as the other order would wipe the new partners. It is refilled
    // from the service's SuccessList, not from the list that was sent, so a partner missing there
    // doesn't show. A null SuccessList leaves the room empty.
    partners.Clear(slot);
    if (!answer.SuccessList.IsNull()) partners.Add(answer.SuccessList);
  });
}

}  // namespace Extensions
}  // namespace ClientLib
