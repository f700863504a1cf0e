/*
 * Keeps the client's link to the chat server and passes requests on to it. Enter starts a search
 * for the host set by Address, and once that is over, Connect creates the chat client, either at
 * once or from a later Update. Update then drives that client every frame, reconnects it after a
 * loss and tells it of a new guild or zone. The request functions go through Ask, which uses
 * whichever chat client the link holds at the time.
 */
#include "client/Chat/ChatOperations.h"

#include "base/Numbers.h"
#include "base/Text.h"
#include "client/Account/BlockList.h"
#include "client/Account/FamilyInfo.h"
#include "client/Session/Request.h"
#include "client/World/FieldMap.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "services/Chat/Messages.h"
#include "wire/Packet/Message/Social.h"

namespace ClientLib {

using ChatClient = Chat::Clients::Client;

namespace {

constexpr double kReconnectDelay = 5;  // seconds

Str ZoneName(const Client& client) { return client.CurrentFieldMap ? client.CurrentFieldMap->ClassName() : Str(); }

// type_identity_t keeps the arguments out of the deduction, so the parameter types come from the
// member function alone. That lets callers pass literals, and even {} as ReqChatChat does.
template <class... Values>
bool Ask(Client& client, void (ChatClient::*request)(Values...), std::type_identity_t<Values>... values) {
  // Holding a reference keeps the chat client alive through the request, even if the link drops it
  // meanwhile.
  const Ref<ChatClient> chat = client.Chat->Service();
  if (chat) ((*chat).*request)(values...);
  // The request is handed over without a look at the connection; the result tells whether the
  // client is connected afterwards.
  return chat && chat->IsConnected();
}

}  // namespace

// Expects a host and a port, so "name:7000" gives the host "name" and port 7000. With no colon, a
// second one or a port that isn't a number, the former address stays.
void ChatLink::Address(const Str& value) {
  const auto parts = Split(Trim(value), ':');
  int32_t port;
  if (parts.size() != 2 || !TryParse(parts[1], port)) {
    Logger::Log::Error("Client", "chat client init error - unknown ip type : {0}", value);
    return;
  }
  host_ = parts[0];
  port_ = port;
}

Str ChatLink::ServiceInfo() const { return Format("tcp://{0}:{1}", host_, port_); }

void ChatLink::Enter() {
  if (host_.IsNull()) {
    Logger::Log::Error("Client", "not found chatting server endPoints");
    return;
  }
  // Drops an earlier search and client first, so that there is one link at a time.
  Leave();
  search_.emplace(host_.view());
  // A search that is over already connects now; otherwise Update looks again each frame.
  if (search_->IsOver()) Connect();
}

void ChatLink::Connect() {
  // Needs a search in search_. Taking it out keeps Update from connecting a second time.
  const Sockets::AddressSearch search = *std::exchange(search_, std::nullopt);
  const Family::FamilyInfo& family = *client_.FamilyData;
  Ref<ChatClient> chat;
  try {
    chat = Ref<ChatClient>::New(family.FamilyName, family.Guild.Name.empty() ? "" : family.Guild.Name, ZoneName(client_), search.Address(),
                                port_);
  } catch (const std::exception& error) {
    // The hero arrives without it, too.
    Logger::Log::Error("Client", "The chat's host {0} isn't known: {1}", host_, error.what());
    // Nothing tries again before the next Enter, because search_ has been emptied and service_ is
    // null.
    return;
  }
  service_ = chat;
  lostFor_ = 0;
  chat->ExtraLogging = [](ChatClient::ELogLevel level, const Str& line) {
    if (level == ChatClient::ELogLevel::Error) {
      Logger::Log::Error("ChatClient", "{0}", line);
    } else {
      Logger::Log::Warn("ChatClient", "{0}", line);
    }
  };
  // A plain pointer: the list remains the family's and has to outlive its use by the chat client.
  chat->Block = family.Block.get();
  // Static because the chat client gets its address, which must stay good after this call.
  static const IESChattingServerMsgParser texts;
  if (IES::IESTableManager::Contains("ChattingServerMessage")) chat->SetErrorMessageTable(&texts);
  // Comes last, so that the logging, block list and texts are in place when the connection starts.
  chat->Reconnect();
}

void ChatLink::Leave() {
  search_.reset();
  // The link lets go before the network ends, so whatever runs during EndNetwork finds no service.
  const Ref<ChatClient> chat = std::exchange(service_, nullptr);
  if (!chat) return;
  try {
    chat->EndNetwork();
  } catch (const std::exception&) {
    // It isn't used any more.
  }
}

void ChatLink::Update(double dt) {
  if (search_ && search_->IsOver()) Connect();
  const Ref<ChatClient> chat = service_;  // callbacks may replace it
  if (!chat) return;
  chat->PostUpdate();
  if (!chat->IsConnected()) {
    // Frames add up until more than the delay has passed: with frames of 0.5 seconds, the eleventh
    // reconnects. The count then starts again for the next try.
    if ((lostFor_ += dt) <= kReconnectDelay) return;
    lostFor_ = 0;
    chat->Reconnect();
    return;
  }
  lostFor_ = 0;
  const Str& guild = client_.FamilyData->Guild.Name;
  if (!guild.empty() && guild != chat->GuildName()) chat->GuildName(guild);
  // Compared with the name the chat client has, so it is set on a change and not every frame.
  // Without a map the last zone stays.
  if (client_.CurrentFieldMap && ZoneName(client_) != chat->FieldName()) chat->FieldName(ZoneName(client_));
  chat->Update();
}

void ChatLink::Forget(Ended what) {
  // The end of anything less than the session leaves the chat connected.
  if (what == Ended::Session) Leave();
}

const ChatClient& ChatOf(const Client& client) {
  // Stands in while there is no service, so callers can read from it without a null check. Don't
  // keep the reference, since the link may replace its client.
  static const ChatClient none({}, {}, {}, "127.0.0.1", 0);
  return client.Chat->Service() ? *client.Chat->Service() : none;
}
int32_t CurrentChannel(const Client& client) { return client.Chat->Service() ? client.Chat->Service()->CurrentPublicChannel() : -1; }

void ReqZoneChat(Client& client, int32_t group, const Str& message) {
  using Packet::Message::PKS_CZ_CHAT;
  SendRequest<PKS_CZ_CHAT>(client, static_cast<PKS_CZ_CHAT::GROUP>(group), message);
}

// The command travels as an ordinary chat message in group 0: zone 12 gives "@@move_zone 12".
void ReqCheatMoveZone(Client& client, int32_t zoneId) { ReqZoneChat(client, 0, Format("@@{0} {1}", "move_zone", zoneId)); }

bool ReqChatChat(Client& client, ChatService::Interface::EChannelType channel, const Str& message) {
  return Ask(client, &ChatClient::ReqChat, channel, message, {});
}
bool ReqChatDirectChat(Client& client, const Str& target, const Str& msg) { return Ask(client, &ChatClient::ReqDirectChat, target, msg); }
// The requests that return nothing drop Ask's answer, so their callers don't learn that the chat
// is down.
void ReqChatChangePublicChannel(Client& client, int32_t handle) { Ask(client, &ChatClient::ReqChangePublicChannel, handle); }
void ReqChatRoomLoad(Client& client, int32_t order, int32_t page) { Ask(client, &ChatClient::ReqRoomLoad, order, page); }
void ReqChatRoomSearch(Client& client, int32_t roomHandle) { Ask(client, &ChatClient::ReqRoomSearch, roomHandle); }
bool ReqChatRoomChat(Client& client, const Str& message) { return Ask(client, &ChatClient::ReqRoomChat, message); }
void ReqChatRoomCreate(Client& client, bool isPublic, int32_t maxCount) { Ask(client, &ChatClient::ReqRoomCreate, isPublic, maxCount); }
void ReqChatRoomEnter(Client& client, int32_t roomHandle, const Str& privateToken) {
  Ask(client, &ChatClient::ReqRoomEnter, roomHandle, privateToken);
}
void ReqChatRoomEnterRequest(Client& client, int32_t roomHandle) { Ask(client, &ChatClient::ReqRoomEnterRequest, roomHandle); }
void ReqChatRoomEnterAccept(Client& client, bool accept, const Str& name) { Ask(client, &ChatClient::ReqRoomEnterAccept, accept, name); }
void ReqChatRoomLeave(Client& client) { Ask(client, &ChatClient::ReqRoomLeave); }
void ReqChatRoomInviteRequest(Client& client, const Str& name) { Ask(client, &ChatClient::ReqRoomInviteRequest, name); }
void ReqChatRoomInviteResponse(Client& client, bool accept, const Str& name) {
  Ask(client, &ChatClient::ReqRoomInviteResponse, accept, name);
}
void ReqChatRoomMasterChange(Client& client, const Str& name) { Ask(client, &ChatClient::ReqRoomMasterChange, name); }
void ReqChatRoomMemberKick(Client& client, const Str& name) { Ask(client, &ChatClient::ReqRoomMemberKick, name); }
void ReqChatCommand(Client& client, const Str& cmd) { Ask(client, &ChatClient::Command, cmd); }

}  // namespace ClientLib
