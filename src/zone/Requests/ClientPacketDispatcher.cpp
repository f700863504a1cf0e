/*
 * Holds what the handlers of requests share: registration, shortcuts to the client's player,
 * engine and service, and the way back after an answer. The shortcuts ask the client at every
 * call, so a handler sees its current state. Continuations keep only a weak handle to the client,
 * which Resume turns back into a dispatcher if the client still exists.
 */
#include "zone/Requests/ClientPacketDispatcher.h"

#include "foundation/Logger/Log.h"
#include "wire/Packet/Message/Achievement.h"
#include "wire/Packet/Message/Character.h"
#include "wire/Packet/Message/Combat.h"
#include "wire/Packet/Message/Crafting.h"
#include "wire/Packet/Message/Dungeon.h"
#include "wire/Packet/Message/Family.h"
#include "wire/Packet/Message/Item.h"
#include "wire/Packet/Message/Movement.h"
#include "wire/Packet/Message/Partner.h"
#include "wire/Packet/Message/Quest.h"
#include "wire/Packet/Message/Reward.h"
#include "wire/Packet/Message/Shop.h"
#include "wire/Packet/Message/Social.h"
#include "wire/Packet/Message/World.h"
#include "wire/Packet/SetHandler.h"
#include "zone/Engine/Client.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::ClientPacketDispatchers {

void ClientPacketDispatcher::Register(Packet::PacketHandler& handler) { handler.SetHandler<ClientPacketDispatcher>(); }

Ptr<FieldObject> ClientPacketDispatcher::Player() const { return m_client.Player(); }
Ptr<FieldObject> ClientPacketDispatcher::PlayerOrDisposed() const {
  const auto player = Player();
  if (!player) Logger::Log::Error("ClientPacketDispatcher", "Client Disposed");
  return player;
}
GameEngine& ClientPacketDispatcher::m_engine() const { return m_client.Engine(); }
Ptr<IPersistencyClient> ClientPacketDispatcher::PersistencyClient() const { return m_client.PersistencyClient(); }
void ClientPacketDispatcher::SendPacket(const Packet::PKS_BASE& msg) { m_client.SendPacket(msg); }

std::shared_ptr<ClientPacketDispatcher> ClientPacketDispatcher::Resume(const std::weak_ptr<Client>& client, Busy busy) {
  const auto held = client.lock();
  if (!held) {
    Logger::Log::Error("ClientPacketDispatcher", "Client Disposed");
    return nullptr;
  }
  ClientPacketDispatcher& self = held->PacketDispatchInst();
  // Cleared before the continuation runs, which may thus start the next request of its kind.
  if (busy) self.*busy = false;
  // The pointer shares ownership of the client but points at its dispatcher, so the client lives
  // until the continuation has finished with it.
  return {held, &self};
}

void ClientPacketDispatcher::OnWebResponseException(const std::exception& ex, std::string_view method) {
  Logger::Log::Error("OnWebResponseException", "{0} occured exception. {1}", method, ex.what());
}

}  // namespace ZoneServerLib::ClientPacketDispatchers
