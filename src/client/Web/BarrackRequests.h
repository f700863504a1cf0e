// Web requests of the barrack: its slots for characters and its rooms. The answers are applied to the family's data before the promises
// resolve, whatever their codes; all throw UnAuthorizedException without an access token.
#pragma once

#include "base/Promise.h"
#include "client/Fwd.h"
#include "services/WebGameService/Barrack.h"

namespace ClientLib {
inline namespace Extensions {
inline namespace BarrackRequests {

namespace Contracts = WebGameService::Contracts;

Promise<Contracts::BarrackCharSlotAdd::Response> WebReqAddCharacterSlot(Client& client);
Promise<Contracts::BarrackCharDelayDelete::Response> WebReqDelayDeleteCharacterSlot(Client& client, uint64_t charGuid);
Promise<Contracts::BarrackCharCancelDelete::Response> WebReqDeleteCancelCharacterSlot(Client& client, uint64_t charGuid);
Promise<Contracts::BarrackCharImmediatelyDelete::Response> WebReqImmediatelyDeleteCharacterSlot(Client& client, uint64_t charGuid);
Promise<Contracts::BarrackExpand::Response> WebReqBarrackExpend(Client& client);
// Replaces the partners in the room.
Promise<Contracts::BarrackPartnerBatchSet::Response> WebReqBarrackPartnerBatch(Client& client, int32_t slot,
                                                                               const Seq<Contracts::BarrackPartnerBatch>& list);

}  // namespace BarrackRequests
}  // namespace Extensions
}  // namespace ClientLib
