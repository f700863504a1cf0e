// Tells what happens around the player as the zone reports it: blows, heals, rewards.
#pragma once

#include "base/Func.h"
#include "client/Session/Client.h"

namespace Terminal {

// By name and level, as a player would speak of it.
Str Describe(const ClientLib::FieldObject& fo);

class Story {
 public:
  Story(ClientLib::Client& client, Func<void(const Str& line)> tell);
  Story(const Story&) = delete;
  ~Story();

  // They come once the client's model has changed.
  void OnPacketReceive(const Packet::Message::PKS_ZC_FIELDOBJECT_DAMAGE& pks);
  void OnPacketReceive(const Packet::Message::PKS_ZC_REWARD& pks);

 private:
  Str NameOf(int32_t handle) const;

  ClientLib::Client& client_;
  const Func<void(const Str& line)> tell_;
};

}  // namespace Terminal
