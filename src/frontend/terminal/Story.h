// Tells what happens around the player as the zone reports it: blows, heals, rewards, levels. In long fights it tells of several
// blows at once.
#pragma once

#include <map>
#include <utility>

#include "base/Func.h"
#include "client/Session/Client.h"

namespace Packet::Message {
struct PKS_ZC_FIELDOBJECT_DAMAGE;
struct PKS_ZC_FIELDOBJECT_IES;
struct PKS_ZC_REWARD;
}  // namespace Packet::Message

namespace Terminal {

// By name and level, as a player would speak of it.
Str Describe(const ClientLib::FieldObject& fo);

class Story {
 public:
  Story(ClientLib::Client& client, Func<void(const Str& line)> tell);
  Story(const Story&) = delete;
  ~Story();

  // Called once the client's model has changed.
  void OnPacketReceive(const Packet::Message::PKS_ZC_FIELDOBJECT_DAMAGE& pks);
  void OnPacketReceive(const Packet::Message::PKS_ZC_REWARD& pks);
  void OnPacketReceive(const Packet::Message::PKS_ZC_FIELDOBJECT_IES& pks);

 private:
  // Blows of an attacker to a target since the last line about them.
  struct Blows {
    int32_t Count = 0, Damage = 0;
    float Left = 0;  // of the target's HP
    double At = 0, ToldAt = -1;
  };
  using Fighters = std::pair<int32_t, int32_t>;  // attacker and target

  Str NameOf(int32_t handle) const;
  void Tell(const Fighters& fighters, const Blows& blows) const;
  // Tells of blows that were held back, if they are over.
  void TellRest(const Func<bool(const Fighters&, const Blows&)>& isOver);

  ClientLib::Client& client_;
  const Func<void(const Str& line)> tell_;
  std::map<Fighters, Blows> blows_;
  int32_t level_ = 0;  // the player's
};

}  // namespace Terminal
