/*
 * Fetches the player's mail lists from the web game service and puts them into the client's
 * mailbox. The single-box requests share one helper and differ only in the request and the box;
 * the last request fills three boxes from one answer. They go through WebCall, so the mailbox is
 * already changed when the promise resolves.
 */
#include "client/Web/MailRequests.h"

#include "client/Account/MailInventory.h"
#include "client/Web/WebCall.h"
#include "rules/ServiceCommon/Mail.h"

namespace ClientLib {
inline namespace Extensions {

using Family::MailInventory;
using namespace WebGameService::Contracts;

namespace {

template <class Request>
Promise<LoadMailResponse> LoadBox(Client& client, const Request& request, MailInventory::EType box) {
  // The box is captured by value, because the answer arrives after this function has returned.
  return WebCall(client, request,
                 [box](Client& receiver, const LoadMailResponse& answer) { receiver.MailBox->Load(box, answer.MailList); });
}

}  // namespace

// Qualified with MailRequests, so a signature that differs from the header's fails to compile
// instead of declaring a new overload.
Promise<LoadMailResponse> MailRequests::WebReqCharacterMailList(Client& client, uint64_t charGuid) {
  return LoadBox(client, CharacterMailGet{charGuid}, MailInventory::EType::Character);
}
Promise<LoadMailResponse> MailRequests::WebReqFamilyMailList(Client& client) {
  return LoadBox(client, FamilyMailGet{}, MailInventory::EType::Family);
}
Promise<LoadMailResponse> MailRequests::WebReqMarketMailList(Client& client) {
  return LoadBox(client, MarketMailLoad{}, MailInventory::EType::Market);
}
Promise<LoadMail::Response> MailRequests::WebReqMailList(Client& client) {
  return WebCall(client, LoadMail{}, [](Client& receiver, const LoadMail::Response& answer) {
    receiver.MailBox->Load(answer.FamilyMailList, answer.CharacterMailList, answer.MarketMailList);
  });
}

}  // namespace Extensions
}  // namespace ClientLib
