/*
 * Marks a kind of request as busy and its things as held while the service is asked, and undoes
 * both exactly once.
 */
#include "zone/Items/Confirm.h"

#include "base/Errors.h"

namespace ZoneServerLib::Components {

WebHold::WebHold(FOComponent& component, uint32_t& busy, uint32_t kind, Things things)
    : player_(component.Parent()->weak_from_this()), busy_(busy), kind_(kind), things_(std::move(things)) {
  busy_ |= kind_;
  for (const auto& thing : things_) thing->BeginRequest();
}

IPersistencyClient& WebHold::Service() const {
  const auto player = player_.lock();
  const auto client = player ? player->Client() : nullptr;
  if (!client) throw Error("Client Disposed");
  return *client->PersistencyClient();
}

Str WebHold::FamilyName() const {
  const auto player = player_.lock();
  return player && player->Client() ? player->Client()->FamilyName() : Str();
}

std::shared_ptr<FieldObject> WebHold::End() {
  const auto player = player_.lock();
  if (!std::exchange(ended_, true)) {
    // The bits are part of the player's component, so they may be touched only while he exists.
    // The things are shared and are released in either case.
    if (player) busy_ &= ~kind_;
    for (const auto& thing : things_) thing->EndRequest();
  }
  // Later calls release nothing more but still look up the player.
  return player && player->Client() && player->Client()->IsConnected() ? player : nullptr;
}

}  // namespace ZoneServerLib::Components
