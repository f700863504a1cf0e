// Requests about entry, zones, channels and dungeons.
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "rules/ServiceCommon/Services.h"
#include "services/WebGameService/Dungeon.h"
#include "wire/Packet/Message/Dungeon.h"
#include "wire/Packet/Message/Quest.h"
#include "wire/Packet/Message/Shop.h"
#include "wire/Packet/Message/World.h"
#include "zone/Contracts/IPersistencyClient.h"
#include "zone/Contracts/Messages/MapMessages.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Engine/ClientSeqLog.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Items/FamilyProperty.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Maps/FieldMapManager.h"
#include "zone/Maps/FieldMap_Dungeon.h"
#include "zone/Objects/FieldObjectTravel.h"
#include "zone/Requests/Ask.h"

namespace ZoneServerLib::ClientPacketDispatchers {

using namespace Packet::Message;
using Logger::Log::Error;
using Logger::Log::Info;

static constexpr char kEnterWorld[] = "PKS_CZ_ENTER_WORLD", kEnterDungeon[] = "PKS_CZ_ENTER_DUNGEON";

// Takes a client from Incomplete to Loading and then into the field. The state changes before any
// loading starts, so a repeated request finds Loading and is turned away. Persistency must be
// ready before InitUserAndEnterField, and if it can't be set up the entry stops there.
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_ENTER_WORLD& request) {
  Info(kEnterWorld, "channel {0}", request.ChannelId);
  if (m_client.EnterState() != ClientState::Incomplete) return Error(kEnterWorld, "dup req");
  m_client.EnterState(ClientState::Loading);
  if (!m_client.InitializePersistency(request.AccessToken)) return;
  m_client.InitUserAndEnterField(request.ChannelId, request.lookX, request.lookY,
                                 request.FromBarrack ? EnterZoneType::Barrack : EnterZoneType::ReEnter);
}

// Serves two kinds of arrival. With SameDaemon the client already has a player here, who is moved
// to the dungeon's map; otherwise the client is new to this server and passes through the same
// state check and persistency step as on entering the world.
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_ENTER_DUNGEON& request) {
  const bool isHere = request.SameDaemon;
  if (!isHere) {
    if (m_client.EnterState() != ClientState::Incomplete) {
      Error(kEnterDungeon, "dup req");
      // Unlike a repeated world entry, this one is also answered, with the packet that the error
      // handler below sends too.
      return SendPacket(PKS_ZC_BACK_LAST_SERVER());
    }
    m_client.EnterState(ClientState::Loading);
    if (!m_client.InitializePersistency(request.AccessToken)) return;
  }
  // The map may still have to be waited for, so the rest runs in a callback. It captures isHere by
  // value because the packet is only a reference.
  Ask(
      nullptr, m_engine().FieldMapManager().GetOrWaitFieldMap(request.ChannelCode),
      [isHere](ClientPacketDispatcher& self, const FieldMapManager::MapPtr& map) {
        if (!map) {
          Info("Dungeon", "OnPacketReceive(PKS_CZ_ENTER_DUNGEON");
          // Throwing keeps a null map away from the code below, which dereferences it.
          throw base::Error("Dungeon Enter Timeout. Map load fail.");
        }
        const auto dungeon = map->AsDungeonMap();
        // A map that isn't a dungeon map gets the id 0.
        const int32_t dungeonId = dungeon ? dungeon->DungeonClass()->ClassId() : 0;
        // Only a player who is already here has a look direction to keep. A new arrival has no
        // player yet, so the other branch must not touch Player().
        if (isHere) {
          self.m_client.MoveInstanceZone(map->ClassId(), map->ChannelId(), dungeonId, self.Player()->LookDirection(), true);
        } else {
          self.m_client.InitUserAndEnterInstanceZone(map->ClassId(), map->ChannelId(), dungeonId);
        }
      },
      [](ClientPacketDispatcher& self, const std::exception& error) {
        Error(kEnterDungeon, "{0}", error.what());
        self.SendPacket(PKS_ZC_BACK_LAST_SERVER());
      });
}

void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_ENTER_TESTMODE&) {
  constexpr int32_t kTestZone = 101;
  m_client.EnterZoneWithoutPlayer(kTestZone);
}

void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_LEAVE_WORLD& request) {
  ClientSeqLog::Info(&m_client, "[CONN] 월드 퇴장 요청");
  m_client.OnLeaveWorld(request);
}

void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_ONLOAD_ZONE&) { m_client.ZoneLoadFinish = true; }

void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_PING&) {
  PKS_ZC_PING reply;
  // The time is the engine's own; nothing from the request goes into the reply.
  reply.timestamp = m_engine().Timestamp();
  SendPacket(reply);
}

// True if there is no player to move. A client without an answer would believe for ever that it is leaving.
static bool IsMissing(Client& client, const Packet::PKS_BASE& request) {
  if (client.Player()) return false;
  Error("Client_Dispatcher", "Player is null. recv {0}", request.ToString());
  // A default-constructed packet serves as the refusal. It is a local, so the pointer holds only
  // for the length of the call.
  const PKS_ZC_LEAVE_CHANNEL refusal{};
  client.OnLeaveChannel(&refusal);
  return true;
}

void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_LEAVE_CHANNEL& request) {
  // Has to come first: the lines below dereference Player() without a test of their own.
  if (IsMissing(m_client, request)) return;
  ClientSeqLog::Info(&m_client, Format("[CONN] 채널 퇴장 요청 - {0}", request.MoveType));
  FieldObjectTravel::MoveToZone(*Player(), request.MoveType, request.ChannelCode, true);
}

// Turns the packet's party into the service's type and passes it on. The sender's own IsHost and
// IsAdditionalReward travel as separate arguments beside the list.
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_MOVE_DUNGEON& request) {
  if (IsMissing(m_client, request)) return;
  ClientSeqLog::Info(&m_client, "[DUNGEON] 던전으로 이동한다고 요청이 들어옴");
  Seq<Web::UserChoice> party{empty};
  // The values are filled in by position, so their order must follow the fields of
  // Web::UserChoice. An empty UserChoices gives an empty party.
  for (const auto& choice : request.UserChoices)
    party.Add({choice.FamilyName, choice.CharName, choice.IsHost, choice.IsAdditionalReward, choice.ReEnter});
  FieldObjectTravel::MoveToDungeon(*Player(), request.DungeonId, request.IsHost, request.IsAdditionalReward, party);
}

// Doesn't move the player itself but sends the player's current map a message that names who wants
// to leave.
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_LEAVE_DUNGEON&) {
  const auto player = Player();
  const auto map = player ? player->CurrentMap() : nullptr;
  if (!map) return Error("Client_DisPatcher", "OnPacketReceive(PKS_CZ_LEAVE_DUNGEON) : player is null");
  DungeonLeaveMessage message;
  message.fo = player;
  player->SendMsg(map, FieldMapMsg::reqEndDungeonToUser, &message);
}

// Asks the service to reset the fee and translates its answer for the client. The type is captured
// by value, as the reply needs it after the packet reference may have ended.
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_RESET_DUNGEON_FEE& request) {
  Logger::Log::Info("Dungeon", "WebReqGetRegularlyDungeon {0}", request.dungeonType);
  Ask(PersistencyClient()->Send(Web::DungeonFeeReset{request.dungeonType}),
      [type = request.dungeonType](ClientPacketDispatcher& self, const Web::DungeonFeeReset::Response& answer) {
        using Result = Web::DungeonFeeReset::Response::ResultCode;
        using enum PKS_ZC_RESET_DUNGEON_FEE::ErrorCode;
        const auto player = self.PlayerOrDisposed();
        if (!player) return;
        // Cash changes only on Ok, and only if the answer holds a new amount; a refusal leaves it
        // as it was.
        if (answer.Result == Result::Ok && answer.CurrentCash) player->SetCash(*answer.CurrentCash);
        PKS_ZC_RESET_DUNGEON_FEE reply;
        // Four results have a code of their own, and whatever else the service may answer becomes
        // UNKNOWN.
        reply.error = answer.Result == Result::Ok                    ? OK
                      : answer.Result == Result::NotEnoughTp         ? NOT_ENOUGH_TP
                      : answer.Result == Result::NotFoundDungeonType ? NOT_FOUND
                      : answer.Result == Result::OverResetCount      ? OVER_RESET_COUNT
                                                                     : UNKNOWN;
        // Echoes the requested type, so the reply tells which dungeon type it is about.
        reply.dungeonType = type;
        self.SendPacket(reply);
      });
}

// Only a dungeon map handles this purchase; on another map, or without one, the request has no
// effect.
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_SANCTUM_WAR_SHOP_BUY& request) {
  const auto player = Player();
  const auto map = player ? player->CurrentMap() : nullptr;
  if (const auto dungeon = map ? map->AsDungeonMap() : nullptr) dungeon->OnSanctumWarShopBuy(player, request.shopClassId);
}

// The client sends just an id, and the property's name comes from the table, so an id without a
// row changes nothing. The value is set to 1 rather than counted up, which makes a repeated
// request harmless.
void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_TUTORIALCLEAR& request) {
  const auto player = Player();
  const Ptr<FamilyProperty> properties = player ? player->FamilyProps() : nullptr;
  const auto row = IES::IESTableManager::GetClass("SyncFamilyProperties", request.ClassId);
  if (properties && row) properties->SetFamilyPropertyAsync(row->ClassName(), 1);
}

}  // namespace ZoneServerLib::ClientPacketDispatchers
