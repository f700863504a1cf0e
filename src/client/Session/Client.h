// The game's one session: its connection to a zone, its web requests, and all that is known of the zone, the player
// and the account. Here is the data, and what concerns all of it. What the game does with it are functions that take
// the client first, in a header for each subject: Session/ZoneRequests.h, Control/Targeting.h, Web/FamilyRequests.h ...
//
// Promises of the client settle inside its Update or never, so what waits for them may refer to the client.
#pragma once

#include <optional>
#include <vector>

#include "base/DateTime.h"
#include "base/Enum.h"
#include "base/Event.h"
#include "base/OrderedMap.h"
#include "client/Fwd.h"
#include "rules/GameCommon/Enums.h"
#include "wire/Packet/PacketHandler.h"
#include "zone/Contracts/ILocalServerClient.h"

namespace base {
class PromiseTimer;
struct TimeData;
}  // namespace base
namespace Packet::Message {
struct PKS_ZC_PLAYER_DEAD;
}
namespace Util {
class PostUpdateActionHelper;
}
namespace ZoneServerLib::Contracts {
class ILocalServer;
}

namespace ClientLib {

// Of the zone connection.
ENUM(NetState, int32_t, DISCONNECTED, DISCONNECTING, CONNECTED, CONNECTING);
// The session's state.
ENUM(ServerMode, int32_t, NONE, BARRACK, NEWBARRACK, ZONE, ZONE_MOVE, ZONE_ENTERING);
// Where the zone runs.
ENUM(ConnectType, int32_t, None, LocalServer, ZoneServer);

class Client final : public ZoneServerLib::Contracts::ILocalServerClient {
  friend class Subject;
  std::vector<Subject*> subjects_;  // before them all: each enters itself

 public:
  struct HttpRequest;   // Web/WebRequests.h
  class DungeonModel;   // Account/DungeonModel.h
  class FriendSession;  // Account/FriendSession.h

  Client();
  Client(const Client&) = delete;
  ~Client();
  // Once the data tables are loaded; may be called again.
  void Init();

  // The frame and the session's life (Client.cpp).

  // One frame, elapsedTime seconds after the one before.
  void Update(double elapsedTime);
  // Runs in the next frame; from any thread.
  void AddPostUpdateAction(Func<void()> action);
  // Resolves after so many seconds of the client's frames.
  Promise<void> WaitFor(float seconds);
  Promise<void> WaitUntil(Func<bool(const TimeData&)> predicate);
  Promise<void> WaitWhile(Func<bool(const TimeData&)> predicate);
  // A new zone, the end of the stay in the world, or the end of the session: all subjects forget what belonged to it.
  void End(Ended what);
  // Forgets the zone and the player.
  void Reset();
  // Back to the state before the login.
  void Restart();
  void Exit(const Str& caller);
  void ExitSocket();
  void ExitWeb();

  // The connection to a zone (Connection.cpp).

  Promise<void> ConnectToPublic(const Str& host, int32_t port);
  void ConnectToPrivate(ZoneServerLib::Contracts::ILocalServer& server);
  Promise<void> Disconnect(ServerMode serverMode);
  NetState State() const { return state_; }
  ConnectType Connection() const { return connection_; }
  // Whether there is no remote connection.
  bool IsConnectLocalServer() const;
  // Without a connection it is lost.
  void Send(const Ref<Packet::PKS_BASE>& msg);
  // What requests go to in place of a socket: the zone in this process, while the client is connected to it.
  const Func<void(const Ref<Packet::PKS_BASE>&)>& Receiver() const { return receiver_; }
  void Receiver(Func<void(const Ref<Packet::PKS_BASE>&)> value) { receiver_ = std::move(value); }
  // The zone that runs in this process, or null; each frame of the client ends with one of it. Not owned.
  Ptr<ZoneServerLib::Contracts::ILocalServer> LocalServer() const { return localServer_; }
  void LocalServer(Ptr<ZoneServerLib::Contracts::ILocalServer> value) { localServer_ = value; }
  // A packet that the client raises for its own handlers; it comes with the next frame.
  void ReceiveVirtualPacket(const Packet::PKS_BASE& msg);
  // A received packet, from any thread.
  void DispatchPacket(const SocketLib::SocketData& data);
  // Of the packet's class: when one was last sent, by the local clock, and whether that is longer ago than timeDelta.
  template <class P>
  std::optional<DateTime> QueryPacketSendTime() const {
    return QueryPacketSendTime(typeid(P));
  }
  template <class P>
  bool QueryAbleToSendPacket(double timeDelta) const {
    return QueryAbleToSendPacket(typeid(P), timeDelta);
  }
  // Packets go to the client's own handlers first, then to these in their order: see Packet/SetHandler.h, which the
  // caller includes. One object of each class; not from inside a handler.
  template <class Handler>
  void AddPacketHandler(Handler& inst) {
    AddPacketHandler(inst, &Packet::PacketHandler::SetHandler<Handler>);
  }
  template <class Handler>
  bool RemovePacketHandler(const Handler&) {
    return RemovePacketHandler(typeid(Handler));
  }
  void ClearPacketHandler();

  // With the next frame; otherwise one goes out after a second without requests.
  void PingSoon();
  // Each second, whatever else is sent.
  void PingAlways(bool value) { pingsAlways_ = value; }
  const Ref<Util::Ping> Ping;

  ServerMode Mode() const { return mode_; }
  void Mode(ServerMode value);
  void SetBufferingTime(float moveBuffering, float packetSync) override;
  bool IsTestMode() const override { return isTestMode_; }
  void IsTestMode(bool value) override { isTestMode_ = value; }

  base::Event<const Packet::PacketHandler::PacketHandledEventArgs&> OnPacketReceived, OnPacketSent;
  base::Event<ServerMode> OnMode;
  base::Event<> OnForcedDisconnected;
  base::Event<const Str&> OnClientExit, OnNoticeStateError;
  base::Event<bool> OnFailedPacketVersion;

  // The web game service (Web/WebRequests.cpp).

  void InitWebClient(const Str& url, const Str& worldName);
  // The request of a record, made with WebRequestHelper::RequestHelper.
  void AppendRequest(const Ref<HttpRequest>& request);
  int32_t WebRequestQueueCount() const;
  // Empty or absent to log out.
  void SetAccessToken(const Str& token);
  Str AccessToken() const override;
  bool IsAuthorized() const { return !AccessToken().empty(); }
  void SetOnWebStateNull();
  // Throws UnAuthorizedException without a token.
  void UnAuthorizedIfThrow() const;
  void WebReqAccountLogout();
  Str WebServiceUrl() const override;
  Str MarketServiceUrl() const override;

  // A request failed for good: the status's name. The first is for those that the player waits for.
  base::Event<const Str&> OnWebState, OnNoticeWebState;
  base::Event<bool> OnWebReqResponded;
  base::Event<const Seq<WebGameService::Contracts::Models::UserEventData>&> OnSessionEventHandler;
  base::Event<const WaitQueueResp*> OnWaitResp;

  // Field objects (World/Registry.cpp).

  Ptr<FieldObject> GetFieldObject(int32_t handle) const;
  Ptr<FieldObject> GetFieldObject(const Func<bool(FieldObject&)>& predicate) const;
  const OrderedMap<int32_t, Ref<FieldObject>>& GetFieldObjectList() const { return objects_; }
  void AddFieldObject(const Ref<FieldObject>& fo);
  void RemoveFieldObject(int32_t handle);
  Ptr<Follower> GetFollower(int32_t handle) const;
  const OrderedMap<int32_t, Ref<Follower>>& Followers() const { return followers_; }
  void AddFollower(const FollowerInfo& info);
  void RemoveFollower(int32_t handle);
  void ClearFieldObjects();
  void ClearFollowers();
  // Objects with the property "ColliderType" push the player away.
  void RegisterActiveCollider(FieldObject& c);
  void UnregisterActiveCollider(FieldObject& c);

  bool IsValidPlayer() const override { return static_cast<bool>(Player); }
  int32_t ZoneId() const override { return zoneId_; }
  void ZoneId(int32_t value);
  bool IsDungeon() const { return CurrentMapType == GameCommon::FieldMapType::Dungeon; }

  // Tells the handler at once of a player that is there.
  [[nodiscard]] Subscription OnChangePlayer(Func<void(const Ref<FieldObject>&)> handler);
  void RaiseChangePlayer() { onChangePlayer_(Player); }
  // The zone has sent the player's own object.
  void SetPlayer(const Ref<FieldObject>& fo);

  Ref<FieldObject> Player;
  int32_t PlayerHandle = 0;
  std::vector<FieldObject*> ActiveColliderList;
  Ref<FieldMap> CurrentFieldMap;
  GameCommon::FieldMapType CurrentMapType{};
  Ref<PathFinder::NavInfo> NavInfo;
  int32_t LastSyncZoneIdOfPlayer = -1;
  Str ChannelCode;
  Ref<Packet::Message::PKS_ZC_PLAYER_DEAD> PendingDeadDialog;
  bool IsInWarp = false;
  // Messages for the front end, which takes them out.
  std::vector<Ref<Shared::IClientLibMessage>> MsgQueue;

  bool IsBattle = false;

  // The character and the family (Account/).

  bool TriggerUserInfo = false;  // for the screens, which clear it
  int32_t LastPlayedCharacterSlot = -1;

  base::Event<> OnChangeFamilyProperty, OnChangeFamilyStorage, OnChangeFamilyBuffInventory, OnChangeFamilyBlockList;
  base::Event<const Events::FamilyItemUpdateArgs&> OnChangeFamilyItem;
  base::Event<const Events::GuildChangeEventArgs&> OnChangeGuildInfo;
  base::Event<const Events::FailedMoveToDungeonArgs&> OnFailedMoveToDungeon;
  base::Event<const Events::FailedGetRankArgs&> OnFailedGetRanking;
  base::Event<const Events::FailedReqRankRewardArgs&> OnFailedReqRankingReward;
  base::Event<const Events::RewardMailEventArgs&> OnRewardMail;
  base::Event<int32_t> OnCraftUpdate;  // the recipe's class id

  // Made with the client, in this order; later ones may use earlier ones. Subjects are told in this order what has ended.

  const Ref<ClientLib::TaskManager> TaskManager;
  const Ref<ClientLib::CraftInventory> CraftInventory;
  const Ref<ClientLib::ClientPlayWikiMgr> PlayWikiMgr;
  const Ref<Client::DungeonModel> DungeonData;
  const Ref<Family::FamilyInfo> FamilyData;
  const Ref<Family::MailInventory> MailBox;
  const Ref<Client::FriendSession> Friend;
  const Ref<AutoCombatSetting> PlayerAutoCombatSetting;
  const Ref<WorldClock> Clock;                                    // Session/WorldClock.h
  const Ref<ClientLib::ZoneLeave> ZoneLeave;                      // Session/ZoneConnections.h
  const Ref<ChatLink> Chat;                                       // Chat/ChatOperations.h
  const Ref<MarketLink> Market;                                   // Market/MarketOperations.h
  const Ref<MatchingLink> Matching;                               // Matching/MatchingOperations.h
  const Ref<ClientLib::Character> Character;                      // Account/Character.h
  const Ref<ClientLib::Achievements> Achievements;                // Account/Achievements.h
  const Ref<ClientLib::DungeonRun> DungeonRun;                    // World/DungeonRun.h
  const Ref<QuestLog> Quests;                                     // Quests/QuestLog.h
  const Ref<ClientLib::AutoProgressManager> AutoProgressManager;  // before AutoPlay: remembers what that followed
  const Ref<ClientLib::AutoPlay> AutoPlay;                        // Control/AutoMode.h
  const Ref<ClientLib::Targets> Targets;                          // Control/Targeting.h
  const Ref<ClientLib::Movement> Movement;                        // Control/Movement.h
  const Ref<ClientLib::SkillRequests> SkillRequests;              // Control/SkillRequests.h
  const Ref<ClientLib::Acting> Acting;                            // Control/Acting.h
  const Ref<VirtualInput> VirtualPlayerInput;
  const Ref<ClientLib::SkillObjectManager> SkillObjectManager;
  const Ref<ClientLib::ItemInventory> ItemInventory;
  const Ref<ClientLib::SkillManager> SkillManager;
  const Ref<ClientLib::MapFogInventory> MapFogInventory;
  const Ref<Behaviors::QuestAutoPlayScript> QuestAutoPlay;
  const Ref<ClientLib::WaitQueue> WaitQueue;

 private:
  // State that only one source file knows, and the function there that makes it.
  struct Pump;  // Connection.cpp
  static Ref<Pump> NewPump();
  struct WebState;  // Web/WebRequests.cpp
  static Ref<WebState> NewWebState();

  void InitSocket();
  void OnChangedPlayer();

  // Steps of the frame.
  void UpdateSocket(double deltaTime);
  void UpdateNotices();
  void UpdatePing(double dt);
  void ProcessWebRequests(double elapsedTime);
  void ProcessWebSessionPooling();
  void ApplySessionEvents(const Seq<WebGameService::Contracts::Models::UserEventData>& events);

  std::optional<DateTime> QueryPacketSendTime(const std::type_info& packet) const;
  bool QueryAbleToSendPacket(const std::type_info& packet, double timeDelta) const;
  void AddPacketHandler(Packet::PacketHandler::Caller inst, bool (Packet::PacketHandler::*set)());
  bool RemovePacketHandler(const std::type_info& type);

  ServerMode mode_{};
  NetState state_{};
  ConnectType connection_{};
  Ptr<ZoneServerLib::Contracts::ILocalServer> localServer_;
  Func<void(const Ref<Packet::PKS_BASE>&)> receiver_;
  bool isTestMode_ = false, pingsAlways_ = false;
  int32_t zoneId_ = -1;
  OrderedMap<int32_t, Ref<FieldObject>> objects_;
  OrderedMap<int32_t, Ref<Follower>> followers_;
  base::Event<const Ref<FieldObject>&> onChangePlayer_;
  const Ref<Util::PostUpdateActionHelper> postUpdate_;
  const Ref<base::PromiseTimer> timer_;
  const Ref<Pump> pump_;
  const Ref<WebState> web_;
  Subscription ownPlayerChange_, playerProperties_;
};

}  // namespace ClientLib
