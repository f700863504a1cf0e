/*
 * Checks a player's state before an item request reaches the inventory, and sorts chat lines into
 * commands and talk. The plain uses return an error code when refused; the box uses return a
 * promise that already holds the error, or null if there is no inventory. A line that begins with
 * "@@" goes to the cheat handler without that prefix, while other lines must pass the text checker
 * before they are converted and broadcast. No state is kept here between calls.
 */
#include "zone/Objects/FieldObject_Extend.h"

#include "rules/ServiceCommon/TextChecker.h"
#include "zone/Console/CheatHandler.h"
#include "zone/Console/FieldObjectDebugMsg.h"
#include "zone/Console/FocTraceLogCollector.h"
#include "zone/Engine/Client.h"
#include "zone/Items/FocItemInventory.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::FieldObject_Extend {

using GameCommon::ItemUseResponse;
namespace TextChecker = ServiceCommon::TextChecker;

namespace {

// The promise is resolved, not rejected, so callers find the refusal in the response's Error like
// any other result.
template <class Response>
Promise<Response> Refuse() {
  Response response;
  response.Error = Response::ErrorCode::FailedInvalidState;
  return Promise<Response>::Resolved(response);
}

// Switching on twice keeps the component that is already there, so a second "_trace on" doesn't
// replace the running collector.
template <class T>
void Switch(FieldObject& fo, bool isOn) {
  if (!isOn)
    fo.RemoveComp<T>();
  else if (!fo.HasComp<T>())
    fo.AddComp<T>();
}

void OnCheatMessage(CheatHandler& cheats, const Str& text) {
  if (text == "_debug") {
    // The bare command toggles. The present state is read inside the callback, so it is the state
    // at the time the callback runs.
    cheats.WhenAllowed(text, [](FieldObject& fo) { Switch<FieldObjectDebugMsg>(fo, !fo.HasComp<FieldObjectDebugMsg>()); });
  } else if (text == "_debug true") {
    cheats.WhenAllowed(text, [](FieldObject& fo) { Switch<FieldObjectDebugMsg>(fo, true); });
  } else if (text == "_debug false") {
    cheats.WhenAllowed(text, [](FieldObject& fo) { Switch<FieldObjectDebugMsg>(fo, false); });
  } else if (text == "_trace on") {
    cheats.WhenAllowed(text, [](FieldObject& fo) { Switch<FocTraceLogCollector>(fo, true); });
  } else if (text == "_trace off") {
    cheats.WhenAllowed(text, [](FieldObject& fo) { Switch<FocTraceLogCollector>(fo, false); });
  } else {
    cheats.OnCheatCommand(text);
  }
}

}  // namespace

ItemUseResponse UseItem(FieldObject& self, int32_t handle) {
  auto items = self.Items();
  return items && self.IsAbleToUseItem() ? items->UseItem(handle) : ItemUseResponse::FAILED_INVALID_STATE;
}

ItemUseResponse UseItemAll(FieldObject& self, int32_t handle) {
  auto items = self.Items();
  return items && self.IsAbleToUseItem() ? items->UseItemAll(handle) : ItemUseResponse::FAILED_INVALID_STATE;
}

Promise<CharItemUse::Response> UseItemBox(FieldObject& self, int32_t handle, const Seq<int32_t>& choices, bool soulCrystal) {
  if (!soulCrystal && !self.IsAbleToUseItem()) return Refuse<CharItemUse::Response>();
  auto items = self.Items();
  return items ? items->UseItemBox(handle, choices) : nullptr;
}

Promise<CharItemUseAll::Response> UseItemBoxAll(FieldObject& self, int32_t handle) {
  if (!self.IsAbleToUseItem()) return Refuse<CharItemUseAll::Response>();
  auto items = self.Items();
  return items ? items->UseItemBoxAll(handle) : nullptr;
}

bool TryGetCheatMessage(const Str& chatMessage, Str& cheatMessage) {
  if (chatMessage.IsNull()) throw ArgumentNullError("chatMessage");
  const std::string_view text = chatMessage;
  // The prefix needs at least one character after it: "@@" alone has size 2 and stays ordinary
  // chat, while "@@_debug" gives "_debug".
  const bool isCommand = text.size() > 2 && text.starts_with("@@");
  cheatMessage = isCommand ? text.substr(2) : "";
  return isCommand;
}

void OnChatMessage(FieldObject& self, const Packet::Message::PKS_CZ_CHAT& pks) {
  Str command;
  if (TryGetCheatMessage(pks.message, command)) {
    // Without a cheat handler the command is dropped. The return below applies either way, so
    // other players don't get to read it as chat.
    if (auto cheats = self.Cheats()) OnCheatMessage(*cheats, command);
    return;
  }
  if (!TextChecker::Validate(TextChecker::ELengthType::Chatting, pks.message, true).IsValid) return;
  Packet::Message::PKS_ZC_CHAT chat;
  chat.handle = self.Handle();
  chat.senderName = self.Client()->FamilyName();
  chat.message = TextChecker::Convert(pks.message);
  // A message for a group other than these two is sent to nobody.
  if (pks.group == pks.GROUP::CHANNEL) {
    chat.group = chat.GROUP::CHANNEL;
    self.BroadcastPacket(chat);
  } else if (pks.group == pks.GROUP::AROUND) {
    chat.group = chat.GROUP::AROUND;
    self.BroadcastPacket_InRange(chat);
  }
}

}  // namespace ZoneServerLib::FieldObject_Extend
