// The roads between the barrack, the zone in this process, public zones and dungeons. The zone that is left decides: it
// answers a request to leave with the way to go. One request to leave is under way at a time.
//
// All of them throw UnAuthorizedException without an access token.
#pragma once

#include <optional>
#include <utility>

#include "base/Event.h"
#include "base/Promise.h"
#include "client/Fwd.h"
#include "client/Session/Subject.h"
#include "services/WebGameService/Character.h"
#include "services/WebGameService/Dungeon.h"
#include "wire/Packet/Message/World.h"

namespace ClientLib {

// The player's request to leave a zone, and what is to be known once it is left.
class ZoneLeave final : public Subject {
 public:
  using Subject::Subject;

  // A dungeon's server, where the player goes then.
  struct Dungeon {
    Str Ip;
    int32_t Port = 0;
    Str ChannelCode;
  };

  // False, with a line in the log, if another request is under way.
  bool Begin(const char* flow);
  void End() { isUnderWay_ = false; }
  bool IsUnderWay() const { return isUnderWay_; }

  void To(const Dungeon& next) { next_ = next; }
  std::optional<Dungeon> TakeNext() { return std::exchange(next_, {}); }

  // Where the last field runs, to which dungeons lead back.
  ConnectType LastField() const { return lastField_; }
  void LastField(ConnectType value) { lastField_ = value; }

  void Forget(Ended what) override;

  // The zone was lost, and another one has taken over. If none has, Client::OnForcedDisconnected tells.
  base::Event<> OnReplaced;

 private:
  bool isUnderWay_ = false;
  std::optional<Dungeon> next_;
  ConnectType lastField_{};
};

inline namespace Extensions {
inline namespace ZoneConnections {

using Packet::Message::PKS_ZC_LEAVE_CHANNEL;
using WebGameService::Contracts::EnterZoneByChannelCode;
using WebGameService::Contracts::UserChoice;

// From the barrack. The promises are rejected if the game can't be entered.
Promise<> BarrackToPublic(Client& client, const Str& charName);
Promise<> BarrackToLocal(Client& client, const Str& charName);

// From one zone to another. Errors are reported through OnNoticeStateError and the log.
void PublicToLocal(Client& client);
void LocalToPublic(Client& client);
void MoveToChannel(Client& client, const Str& charName, const Str& channelCode);
// Out of a dungeon, to the last field.
void InstanceToZone(Client& client);

struct DungeonEntry {
  Str CharName;
  int32_t DungeonId = 0;
  bool UseFee = false, IsHost = false;
  Seq<UserChoice> UserChoices;  // of a party; without any the player goes alone
  Str Reason;                   // for the log
  bool ReEnter = false;
};
// Whether the request has gone out.
Promise<bool> EnterDungeon(Client& client, const DungeonEntry& entry);
// To the server that a party was matched to.
void MatchingToPublic(Client& client, const Str& charName, const Str& hostIp, int32_t hostPort, const Str& channelCode);
void CreatePrivateDungeon(Client& client, const Str& dungeonName, const Str& channelCode, int32_t maxMemberCount);

// The zone has answered a request to leave.
void DisconnectProcess(Client& client, const PKS_ZC_LEAVE_CHANNEL& answer);
// The connection to a public server was lost, or didn't come about: to another one, or to the zone in this process.
void FailedToPublic(Client& client);
Promise<> FailoverZoneServer(Client& client);

// Whether client and servers speak the same protocol; the zone in this process always does. The login asks before it has a token.
Promise<bool> CheckPacketVersion(Client& client, bool isLocal);

}  // namespace ZoneConnections

inline namespace ManagementRequests {
Promise<EnterZoneByChannelCode::Response> WebReqCharEnterZone_Async(Client& client, const Str& charName, bool isPrivate);
Promise<Seq<ServiceCommon::SimpleChannelInfo>> WebRequestChannelListOfZone(Client& client, int32_t zoneId);
}  // namespace ManagementRequests
}  // namespace Extensions
}  // namespace ClientLib
