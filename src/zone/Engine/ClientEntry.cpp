// How a player enters a zone. Each entry is a chain of promises that holds the client.
#include <cerrno>

#include "base/Numbers.h"
#include "base/Text.h"
#include "data/IES/GUID.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "navigation/PathFinder/NavInfo.h"
#include "rules/GameCommon/Enums.h"
#include "rules/ServiceCommon/Channel.h"
#include "rules/ServiceCommon/PropNames.h"
#include "services/Market/MarketServiceClient.h"
#include "services/WebGameService/Character.h"
#include "services/WebGameService/Family.h"
#include "services/WebGameService/StoredCharacter.h"
#include "services/WebGameService/StoredFamily.h"
#include "wire/Packet/Message/DataObject.h"
#include "wire/Packet/Message/World.h"
#include "wire/SocketLib/SocketError.h"
#include "zone/Combat/AbilityInstance.h"
#include "zone/Combat/BuffInstance.h"
#include "zone/Combat/FocAbilityInventory.h"
#include "zone/Combat/FocBuffInventory.h"
#include "zone/Combat/FocJobInventory.h"
#include "zone/Combat/FocSkillInventory.h"
#include "zone/Combat/SkillInstance.h"
#include "zone/Contracts/FOCreationSettings.h"
#include "zone/Contracts/IPersistencyClient.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Engine/ClientInternals.h"
#include "zone/Engine/ClientManager.h"
#include "zone/Engine/ClientSeqLog.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Engine/PromiseExtension.h"
#include "zone/Items/FamilyProperty.h"
#include "zone/Items/FocCraftInventory.h"
#include "zone/Items/FocFamilyCompanions.h"
#include "zone/Items/FocFamilyFellowInventory.h"
#include "zone/Items/FocItemInventory.h"
#include "zone/Items/ItemInstance.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Maps/FieldMapManager.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Objects/FieldObjectFactory.h"
#include "zone/Quests/FocQuestMain.h"
#include "zone/Quests/FocQuestSub.h"

namespace ZoneServerLib {

using namespace Packet::Message;
using SocketLib::SocketError;
using EnterMapType = Web::CharacterNotifyEnteredMap::EnterMapType;
namespace Prop = ServiceCommon::IESNames::PropNames;

namespace {

constexpr SocketError kAborted{ECONNABORTED};
// How long the player's program may take to load a zone, in seconds.
constexpr float kFieldLoadTime = 300, kInstanceLoadTime = 30;

// Called again after steps that wait, because the client may have begun to leave meanwhile. The
// exception rejects the chain, which ends in GiveUp.
void ExpectLoading(Client& client) {
  if (client.EnterState() != ClientState::Loading)
    throw Error(Format("ClientState has changed. InitUserAndEnterField - {0}", client.EnterState()));
}

// Resolves when no earlier connection of the family is in the way.
Promise<> ValidateEnter(const std::shared_ptr<Client>& client, const Ref<FamilyLoadInfo>& family) {
  // Checked before anything is written to the client, since the character's name goes into the
  // messages below.
  if (!family->Player || family->Player->Name.empty()) throw Error("Invalid Login Attempt. - Character Name is null");
  client->CharacterName = family->Player->Name;
  client->PersistencyClient()->Market().SetHeader("accountId", Format("{0}", family->Uid));

  // Searches anew on each call, because the earlier client may vanish during the wait.
  const auto findEarlier = [client, uid = family->Uid] { return client->Engine().ClientMng().FindByFamilyGuid(uid); };
  // The family is entered on the client only here. Until then its FamilyGuid stays 0, so a refused
  // client never carries the family's number.
  const auto accept = [client, family] {
    client->FamilyName(family->FamilyName);
    client->FamilyGuid = family->Uid;
  };
  const auto earlier = findEarlier();
  if (!earlier) {
    accept();
    return Promise<>::Resolved();
  }
  // Put together now, because the earlier client's details may be gone when the wait is over. The
  // state in it is therefore the one from before the wait.
  const Str message = Format(
      "[{0}] 이전 접속 정보가 존재하여 접속에 실패함. 가문: {1}, - 케릭터: {2}\n\t !좀비! [{3}] - 가문: {4}, 케릭터: {5}, 접속 상태: "
      "{6}\nThe hero is still in the zone from an earlier login.\n",
      client->ConnectionId(), family->FamilyName, client->CharacterName, earlier->ConnectionId(), earlier->FamilyName(),
      earlier->CharacterName, earlier->EnterState());
  // Ends both sides: the earlier connection is cut here, and the exception rejects the new entry,
  // whose handler then disconnects the new client. The player has to log in again.
  const auto refuse = [message](Client& other) {
    other.Disconnect(message, SocketError::Success);
    throw Error(message);
  };
  // An earlier client that isn't leaving is refused at once. One that is leaving gets a few
  // seconds to finish.
  if (!earlier->ProgressedEnd()) refuse(*earlier);

  Logger::Log::Debug("EnterZone", "서버 사후 처리 기다리는 중...");
  return client->Engine()
      .PromiseTimer
      .WaitUntil([findEarlier](const TimeData& time) {
        constexpr float kLongestWait = 3;
        // The wait ends without an error in both cases, so the next step has to search once more.
        // If the earlier client is gone after 1.2 seconds, the entry goes on then; if it is still
        // there after 3, it is refused.
        return time.ElapsedTime >= kLongestWait || !findEarlier();
      })
      .Then([findEarlier, refuse, accept] {
        if (const auto other = findEarlier()) refuse(*other);
        accept();
      });
}

// Sends the player's IES objects (items, skills and so on) in portions.
void SendIESObjectList(FieldObject& player) {
  // With 45 objects the packets hold 20, 20 and 5. With 40 there are two, as an empty remainder
  // isn't sent.
  constexpr size_t kPortion = 20;
  PKS_ZC_IESOBJECT_ADD_LIST list;
  list.ownerHandle = player.Handle();
  list.Load = true;
  const auto send = [&] {
    player.SendPacket(list);
    // Only the objects are emptied. The owner's handle and the Load mark stay for the next
    // portion.
    list.objects = empty;
  };
  const auto add = [&](const Ref<PKS_ZC_IESOBJECT>& object) {
    // An object may have no packet to offer; it then takes no place in the portion.
    if (!object) return;
    list.objects.Add(*object);
    if (list.objects.size() == kPortion) send();
  };
  const auto addAll = [&](const auto& objects) {
    for (const auto& object : objects) add(object->GetAddPacket());
  };
  // For the components whose record already consists of packets, unlike addAll, which asks each
  // object for its own.
  const auto addRecord = [&](auto comp) {
    if (!comp) return;
    for (const auto& object : comp->GetRecord()) add(object);
  };
  if (auto family = player.FamilyProps()) add(family->GetAddPacket());
  if (auto items = player.Items()) addAll(items->EnumerateItems());
  if (auto jobs = player.JobInventory()) addAll(jobs->Instances());
  if (auto skills = player.SkillInventory()) addAll(skills->GetEnumerator());
  if (auto abilities = player.AbilityInventory()) addAll(abilities->Abilities());
  addRecord(player.QuestMain());
  addRecord(player.QuestSub());
  addRecord(player.CraftInventory());
  if (auto buffs = player.Buffs()) addAll(buffs->GetEnumerator());
  if (!list.objects.empty()) send();

  if (auto companions = player.FamilyCompanions()) companions->OnEnterWorld();
  if (auto fellows = player.FellowInventory()) fellows->OnEnterWorld();
}

// Casts by number, so both enums must give the same numbers to the kinds below Undefine. Undefine
// itself and anything outside the range become Undefine.
EnterMapType ConvertEnterZoneType(EnterZoneType type) {
  return type >= EnterZoneType{} && type < EnterZoneType::Undefine ? static_cast<EnterMapType>(type) : EnterMapType::Undefine;
}

void SendEnterZone(Client& client, FieldMap& map, Vec2 lookDir, bool isInstance) {
  // Must come before the packet goes out: a mark left over from the last zone would make
  // WaitForLoad resolve at once, and the player would enter a map that its program hasn't loaded.
  client.ZoneLoadFinish = false;
  ClientSeqLog::Info(&client, Format("[MAP] {0} 로드 요청 : {1}", isInstance ? "인스턴스 존" : "일반 필드", map.ClassName()));
  PKS_ZC_ENTER_ZONE enter;
  enter.zoneID = map.ClassId();
  enter.channelCode = map.ChannelCode();
  enter.timestamp = client.Engine().Timestamp();
  enter.LookX = static_cast<float>(lookDir.X);
  enter.LookY = static_cast<float>(lookDir.Y);
  client.SendPacket(enter);
}

// Leaves ZoneLoadFinish alone, unlike SendEnterZone, because no load begins.
void SendNoZone(Client& client, int32_t zoneId) {
  PKS_ZC_ENTER_ZONE enter;
  enter.zoneID = zoneId;
  enter.channelCode = "";
  enter.timestamp = client.Engine().Timestamp();
  enter.result = PKS_ZC_ENTER_ZONE::RESULT::FAIL_NO_ZONE;
  client.SendPacket(enter);
}

void SendReadyToZone(Client& client, FieldMap& map, bool isInstance) {
  client.SendPacket(PKS_ZC_ZONE_READY());
  ClientSeqLog::Info(&client, Format("[MAP] {0} 로드 완료(클라이언트) : {1}", isInstance ? "인스턴스 존" : "일반 필드", map.ClassName()));
}

// Places the player, and has its program load the zone.
void PlaceAndLoad(Client& client, FieldMap& map, const PathFinder::NavigationPoint& wanted, Vec2 lookDir, bool isInstance) {
  const auto player = client.Player();
  // The position is set while the player isn't on the new map yet, so it enters at a place that
  // FindPlace has chosen and not at the raw wish.
  player->Position(FindPlace(map, &wanted));
  player->LookDirection(lookDir);
  SendEnterZone(client, map, lookDir, isInstance);
}

// Resolves also when the client has disconnected, or after that time.
Promise<> WaitForLoad(const std::shared_ptr<Client>& client, float seconds) {
  // The promise doesn't tell which of the three conditions ended the wait. Callers must look at
  // ZoneLoadFinish before they go on.
  return client->Engine().PromiseTimer.WaitUntil(
      [client, seconds](const TimeData& time) { return client->ZoneLoadFinish || client->ProgressedEnd() || time.ElapsedTime >= seconds; });
}

void EnterMap(Client& client, FieldMap& map) {
  const auto player = client.Player();
  // The player may have been let go or disposed of while its program was loading, so this is
  // checked again here and not taken over from the start of the entry.
  if (!player || player->Handle() == FieldMap::InvalidHandle) throw Error("player is null");
  ClientSeqLog::Info(&client, Format("[MAP] 맵 입장 요청 - {0} : {1}", map.ClassName(), map.ClassId()));
  client.Engine().FieldMapManager().EnterMap(map.ClassId(), map.ChannelId(), player->shared_from_this(), {});
  map.SendMsg(player, ServerMsg::enteringMap);
}

// Belongs after EnterMap. The engine hears of the entry first, then the player's program, then the
// service, which gets the position where the player really stands and not the one asked for.
// Without a persistency client the last part is left out.
void NotifyEnteredMap(Client& client, FieldMap& map, bool isInstance, const Str& actionId, const Str& channelCode, EnterMapType type,
                      bool sameDaemon, int32_t dungeonId) {
  const auto player = client.Player();
  client.Engine().OnPlayerEnter(map.ClassId(), map.ChannelId(), player->Handle());
  SendReadyToZone(client, map, isInstance);
  if (const auto persistency = client.PersistencyClient())
    persistency->Send(Web::CharacterNotifyEnteredMap{actionId, channelCode, map.ClassId(), static_cast<float>(player->Position().X),
                                                     static_cast<float>(player->Position().Y), type, sameDaemon, dungeonId});
}

}  // namespace

// Tries three places in turn: the walkable point near the wanted one, a random point within 15 of
// the map's start, and at last a random point anywhere on its navigation mesh. A null `wanted`
// goes straight to the second.
Vec2 FindPlace(FieldMap& map, const PathFinder::NavigationPoint* wanted) {
  constexpr double kStartRadius = 15;
  PathFinder::NavigationPoint place;
  if (wanted && map.CalcNearNavPoint(*wanted, place)) return place.Point2D();
  if (!map.FindRandomPointAroundCircle(map.BeginPos(), kStartRadius, place)) {
    Logger::Log::Warn("ZoneServerLib", "begin position is invalid(Client.EnterWorld())");
    map.NavInfo()->FindRandomPoint(place);
  }
  return place.Point2D();
}

// The first entry.

void Client::EnterWorld(const Ref<PcLoadInfo>& loadInfo, const Ref<FamilyLoadInfo>& familyInfo) {
  // The factory gets the stored character and family and the client in one record, so the player
  // is made from the loaded data and tied to its client from the beginning.
  FOCreationSettings settings;
  settings.PCContext = loadInfo;
  settings.FamilyContext = familyInfo;
  settings.AssociatedClient = this;
  const int32_t handle = IES::GUIDGroup::ConvertHandle(IES::GUID{loadInfo->Guid});
  const auto player = engine_.FieldObjectFactory().Create("PC", handle, IES::IESTableManager::GetClass("PC", loadInfo->ClassId), &settings);
  Player(std::dynamic_pointer_cast<FieldObject>(player));
  // The cast gives null both when the factory made nothing and when it made some other type, so
  // this one check covers both.
  if (!player_) throw Error("The character can't be made.");

  // Names the equipped items by handle only. The objects behind the handles follow in
  // SendIESObjectList.
  PKS_ZC_ENTER_WORLD enter;
  enter.id = player_->Handle();
  enter.zoneId = loadInfo->ZoneId;
  enter.equipSlot = Ref<PKS_ZC_INVENTORY_EQUIP>::New();
  if (auto items = player_->Items())
    for (const auto& [slot, item] : items->GetEquippedSlots()) {
      // A slot can be listed with nothing in it; such slots aren't sent.
      if (!item) continue;
      PKS_ZC_EQUIP equip;
      equip.slotId = slot;
      equip.itemHandle = item->Handle();
      enter.equipSlot->slots.Add(equip);
    }
  SendPacket(enter);
  SendIESObjectList(*player_);
}

namespace {

using FamilyPtr = Ref<FamilyLoadInfo>;

// The stored family. Rejects if the family may not enter.
Promise<FamilyPtr> LoadFamily(const std::shared_ptr<Client>& client, bool mustBeLoading) {
  // Inside the chain, so that an exception from Send rejects it, too.
  return Promise<>::Resolved()
      .Then([client] { return client->PersistencyClient()->Send(Web::FamilyLoadToZone{}); })
      .Then([client, mustBeLoading](const Web::FamilyLoadToZone::Response& answer) {
        // Only the entry into a field insists on the state Loading. The entry into a dungeon
        // passes false and goes on in any state.
        if (mustBeLoading) ExpectLoading(*client);
        const FamilyPtr family = answer.Info;
        if (!family) throw Error("familyInfo is null");
        if (family->FamilyName.empty()) throw Error("Invalid Login Attempt. - playerName is null");
        client->AccountName = family->UserName;
        // ValidateEnter resolves without a value, so the family is handed on by hand. A rejection
        // skips that step and goes to the caller's handler.
        return ValidateEnter(client, family).Then([family] { return family; });
      });
}

// The end of an entry that failed.
void GiveUp(Client& client, std::string_view caller) {
  // Comes first, so that the connection is told to close whatever the state of the player and its
  // saves.
  client.Disconnect(caller, kAborted);
  // If the client left meanwhile, LeaveSave is saving the player and removes it afterwards.
  if (client.LeaveSave.IsPending()) return;
  if (const auto persistency = client.PersistencyClient()) persistency->Status(PersistencyStatus::Closed);
  const auto player = client.Player();
  if (!player) return;
  // The player isn't on the map yet, and won't be added any more.
  player->Dispose();
  // After this, EndProcess finds no player if it still runs, so it neither saves the disposed one
  // nor takes it off a map.
  client.Player(nullptr);
}

}  // namespace

void Client::InitUserAndEnterField(int32_t channelId, std::optional<float> lookX, std::optional<float> lookY, EnterZoneType type) {
  // Captured by the steps below, which keeps the client alive until the chain has settled, even if
  // its manager drops it meanwhile.
  const auto self = shared_from_this();
  LoadFamily(self, true)
      .Then([=](const FamilyPtr& family) {
        ExpectLoading(*self);
        // The service is told before the player is made. If that request fails, EnterWorld never
        // runs and GiveUp has no player to remove.
        return self->persistency_->Send(Web::LocalCharacterNotifyEnter{}).Then([=] {
          ExpectLoading(*self);
          const auto& character = family->Player;
          self->EnterWorld(character, family);
          // Both parts must be given. With only lookX, the direction that the new player already
          // has is used.
          const Vec2 lookDir = lookX && lookY ? Vec2(*lookX, *lookY) : self->player_->LookDirection();
          return self->EnterZone(character->ZoneId, channelId, {character->PosX, character->PosY}, lookDir, {}, type);
        });
      })
      .Then([self](const PlayerPtr& player) {
        // Loading the zone can take minutes, so the state is checked a last time before the player
        // is reset.
        ExpectLoading(*self);
        player->ResetState();
      })
      .Catch([self](const std::exception& error) {
        constexpr std::string_view kCaller = "InitUserAndEnterField";
        Logger::Log::Fatal(kCaller, "{0}", error.what());
        GiveUp(*self, kCaller);
      });
}

void Client::InitUserAndEnterInstanceZone(int32_t zoneId, std::optional<int32_t> channelId, int32_t dungeonId) {
  const auto self = shared_from_this();
  LoadFamily(self, false)
      .Then([=](const FamilyPtr& family) {
        return self->persistency_->Send(Web::CharacterNotifyEnteringInstance{dungeonId})
            .Then([=](const Web::CharacterNotifyEnteringInstance::Response& answer) {
              const auto parts = Split(answer.ChannelCode, '-');
              // A given channel wins. Otherwise the number is the third part of the service's
              // code: "a-b-7" gives 7, while "a-b-x" and the two-part "a-7" both give 0.
              int32_t channel = channelId.value_or(0);
              if (!channelId && parts.size() == 3 && !TryParse(parts[2], channel)) channel = 0;
              // Thrown before EnterWorld, so no player has been made yet.
              if (channel == -1) throw Error("Not found connected Zone");
              const auto& character = family->Player;
              // Replaces the stored zone, because EnterWorld copies this field into its packet and
              // the player's program must be told of the dungeon's zone.
              character->ZoneId = zoneId;
              self->EnterWorld(character, family);
              // The dungeon's number is passed as 0 here; the service already got it with
              // CharacterNotifyEnteringInstance above.
              return self->EnterInstanceZone(self->player_->LookDirection(), zoneId, channel, false, 0);
            });
      })
      .Then([](const PlayerPtr& player) { player->ResetState(); })
      .Catch([self](const std::exception& error) {
        constexpr std::string_view kCaller = "InitUserAndEnterInstanceZone";
        Logger::Log::Error(kCaller, "{0}", error.what());
        GiveUp(*self, kCaller);
      });
}

// Into a map.

Promise<Client::PlayerPtr> Client::EnterZone(int32_t zoneId, int32_t channelId, Vec2 startPoint, Vec2 lookDir, const Str& actionId,
                                             EnterZoneType type) {
  // Thrown before Marked is reached, so that a refused second request doesn't touch the mark of
  // the entry that is still under way.
  if (isRunning_EnterZone_) throw InvalidOperationError(Format("EnterZone - dup req [{0}:{1}]", familyName_, CharacterName));
  const auto findMap = [&]() -> FieldMapManager::MapPtr {
    // Channel 0 stands for no particular channel: the manager then finds or sets up a map of the
    // zone. Any other number asks for just that channel.
    if (channelId != 0) return engine_.GetFieldMap(zoneId, channelId, false);
    const auto zone = IES::IESTableManager::GetClass("Zone", zoneId);
    // A zone that is marked PrivateOnly can be entered this way on a local engine only. Elsewhere
    // it counts as not found.
    if (!zone || (!engine_.IsLocal() && zone->GetStringOrDefault(Prop::ChannelType) == "PrivateOnly")) {
      Logger::Log::Fatal("EnterZone", "not found zone : {0}", zoneId);
      return nullptr;
    }
    return engine_.FieldMapManager().GetOrInitFieldMap(zoneId);
  };
  return Marked(&Client::isRunning_EnterZone_, [&] {
    // Held until the end of the chain, because that keeps the player's place on the map reserved.
    const auto map = findMap();
    if (!map) {
      // The player's program is told before the promise is rejected, since the rejection itself
      // only reaches the server's own handlers.
      SendNoZone(*this, zoneId);
      return Promise<PlayerPtr>::Rejected(Error("FAIL_NO_ZONE"));
    }
    const auto self = shared_from_this();
    const auto isInited = engine_.PromiseTimer.WaitUntil([map, zoneId](const TimeData& time) {
      constexpr float kLongestWait = 60;
      // A map that is ready passes at the first look. One that still isn't after 60 seconds ends
      // the entry with this error, before the player is placed or a packet asks for the zone.
      if (!map->IsInited && time.ElapsedTime > kLongestWait) throw Error(Format("Fail init zone({0})", zoneId));
      return map->IsInited;
    });
    return Extensions::Vow::PromiseExtension::FieldMapLvThen(isInited, map->ChannelCode(),
                                                             [=] {
                                                               PlaceAndLoad(*self, *map, {startPoint, 0}, lookDir, false);
                                                               // Who ends the game meanwhile begins there the next time.
                                                               self->CacheDest(zoneId, self->player_->Position(), lookDir);
                                                               return WaitForLoad(self, kFieldLoadTime);
                                                             })
        .Then([=] {
          // Also reached when the client has left during the load. The exception leaves
          // LocationCached set, so a save that follows uses the place in the new zone.
          if (!self->ZoneLoadFinish) {
            self->Disconnect("EnterZone", kAborted);
            throw Error("Failed to ZoneLoadFinish. connection Timeout (5 Min)");
          }
          // From here on the player's own position counts again. If the mark stayed, later saves
          // would put the player back at the point of entry.
          self->LocationCached = false;
          EnterMap(*self, *map);
          FieldObject& player = *self->player_;
          // A player who was saved without health enters as dead, instead of standing on the map
          // with no health.
          if (player.HP() <= 0) player.SetStateTrigger(GameCommon::ACTIONFSMSTATE::DEAD);
          // The stored value can exceed the present maximum: 120 with a maximum of 100 becomes
          // 100, while 80 stays 80.
          if (const double max = player.GetOrDefault(Prop::MaxMP); player.GetOrDefault(Prop::MP) > max) player.Set(Prop::MP, max);
          // On a local engine the code is made from the zone's class alone; otherwise it is the
          // code of the very channel that was entered.
          const Str code = self->engine_.IsLocal() ? ServiceCommon::ChannelCodeParser::ParseLocal(map->ClassId()) : map->ChannelCode();
          NotifyEnteredMap(*self, *map, false, actionId, code, ConvertEnterZoneType(type), false, 0);
          return self->player_;
        });
  });
}

Promise<Client::PlayerPtr> Client::EnterInstanceZone(Vec2 lookDir, int32_t zoneId, std::optional<int32_t> channelId, bool sameDaemon,
                                                     int32_t dungeonId) {
  if (isRunning_EnterInstanceZone_)
    throw InvalidOperationError(Format("EnterInstanceZone - dup req [{0}:{1}]", familyName_, CharacterName));
  return Marked(&Client::isRunning_EnterInstanceZone_, [&] {
    // No channel is treated as channel 0. The map must exist already: there is no wait for
    // IsInited here, as there is in EnterZone.
    const auto map = engine_.GetFieldMap(zoneId, channelId.value_or(0), false);
    if (!map) {
      // Sends the player's program back to where it came from, in place of the failed zone packet
      // that EnterZone uses.
      SendPacket(PKS_ZC_BACK_LAST_SERVER());
      return Promise<PlayerPtr>::Rejected(Error("FAIL_NO_ZONE"));
    }
    // The number of clients already there goes into the choice of the start, 0 for the first to
    // come. The entering player isn't counted, as it joins the map only after the load.
    const Vec3 start = map->GetStartPosition(map->Clients().Count(), map->ClassId(), player_.get());
    PlaceAndLoad(*this, *map, {start, 0}, lookDir, true);
    const auto self = shared_from_this();
    return WaitForLoad(self, kInstanceLoadTime).Then([=] {
      // The dungeon may have ended while the zone was loading. The map is looked up again and must
      // be the same object, so a new map under the same channel number fails as well.
      if (!self->ZoneLoadFinish || self->engine_.GetFieldMap(zoneId, map->ChannelId(), false) != map) {
        self->Disconnect("EnterInstanceZone", kAborted);
        throw Error("Failed ZoneLoadFinish");
      }
      EnterMap(*self, *map);
      NotifyEnteredMap(*self, *map, true, {}, self->engine_.IsLocal() ? Str("Local") : map->ChannelCode(), EnterMapType::Instance,
                       sameDaemon, dungeonId);
      return self->player_;
    });
  });
}

void Client::EnterZoneWithoutPlayer(int32_t zoneId) {
  if (isRunning_EnterZoneWithoutPlayer_) throw InvalidOperationError("EnterZoneWithoutPlayer - dup req");
  // On a local engine the last argument is true, unlike in the other entries.
  const auto map = engine_.GetFieldMap(zoneId, 0, engine_.IsLocal());
  if (!map) return SendNoZone(*this, zoneId);
  Marked(&Client::isRunning_EnterZoneWithoutPlayer_, [&] {
    // There is no player to turn, so the look direction is left at its default.
    SendEnterZone(*this, *map, {}, false);
    const auto self = shared_from_this();
    return WaitForLoad(self, kFieldLoadTime).Then([self, map] {
      // No EnterMap and no notice to the service follow, since both need a player. The entry ends
      // with the ready packet or a disconnect.
      if (self->ZoneLoadFinish)
        SendReadyToZone(*self, *map, false);
      else
        self->Disconnect("EnterZoneWithoutPlayer", kAborted);
    });
  });
}

}  // namespace ZoneServerLib
