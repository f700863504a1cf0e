/*
 * Turns the field boss messages that a map receives into a reward packet for the players and into
 * records for their persistence clients. The message id picks the handler, which reads the body as
 * the type that goes with that id. Records travel through a player on the map, so if no suitable
 * player is found, nothing is recorded.
 */
#include "zone/Maps/FieldMap_Normal.h"

#include "foundation/Util/Vec3.h"
#include "rules/GameCommon/Enums.h"
#include "services/WebGameService/Logging.h"
#include "wire/Packet/Message/Result.h"
#include "zone/Combat/JobInstance.h"
#include "zone/Contracts/ActionId.h"
#include "zone/Contracts/IPersistencyClient.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Engine/Client.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib {

using Packet::Message::PKS_ZC_FIELD_BOSS_REWARD;

namespace {

// The fields that all messages about a boss have.
template <class Message>
Web::FieldBossEnd EndOf(FieldMap& map, const Message& msg) {
  // RemainHp and Dead are left to the callers that need them. A call makes a new action id, so a
  // caller that wants its records tied together must call once and reuse the result.
  Web::FieldBossEnd log;
  log.ActionId = NewActionId();
  log.FieldBossChannelCode = map.ChannelCode();
  log.FieldBossZoneId = map.ClassId();
  log.FieldBossHandle = msg.fieldBossHandle;
  log.FieldBossId = msg.fieldBossId;
  log.FieldBossLevel = msg.fieldBossLevel;
  log.PosX = msg.fieldBossPosX;
  log.PosY = msg.fieldBossPosY;
  log.ElapsedTime = msg.elapsedTimeSec;
  return log;
}

// Null unless the object is a connected player with a persistence client.
Ptr<IPersistencyClient> PersistencyOf(Ptr<FieldObject> fo) {
  const auto client = fo ? fo->Client() : nullptr;
  return client ? client->PersistencyClient() : nullptr;
}

void SendFieldBossStartToClient(FieldMap& map, const FieldMapBossStartMessage& msg) {
  const auto attacker = map.GetFieldObject(msg.firstAttackterHandle);
  // If the first attacker is no longer found on the map or isn't a player, no start is recorded.
  if (!attacker || !attacker->HasTag(EFOTag::PC)) return;
  if (const auto persistency = PersistencyOf(attacker))
    persistency->Send(Web::FieldBossStart{NewActionId(), map.ChannelCode(), map.ClassId(), msg.fieldBossHandle, msg.fieldBossId,
                                          msg.fieldBossLevel, msg.fieldBossPosX, msg.fieldBossPosY});
}

// The ranking is completed in a first pass, because the second one sends the whole list to each
// player.
void SendFieldBossKillResultToClient(FieldMap& map, const FieldMapBossKillMessage& msg) {
  PKS_ZC_FIELD_BOSS_REWARD reward;
  reward.firstAttackerName = msg.firstAttackerName;
  reward.firstAttackerJobClassId = msg.firstAttackerJobId;
  reward.lastAttackerName = msg.lastAttackerName;
  reward.lastAttackerJobClassId = msg.lastAttackerJobId;
  for (const auto& [handle, entry] : msg.userList) {
    const auto job = entry.user->CurrentJob();
    // A user without a current job is left out of the ranking, but the second pass still sends the
    // packet and the record.
    if (!job) continue;
    const auto client = entry.user->Client();
    reward.rankUserDataList.Add({entry.rank, job->ClassId(), client ? client->FamilyName() : Str(), entry.score});
  }

  const auto end = EndOf(map, msg);
  for (const auto& [handle, entry] : msg.userList) {
    if (const auto client = entry.user->Client()) client->SendPacket(reward);
    const auto persistency = PersistencyOf(entry.user);
    if (!persistency) continue;
    persistency->Send(Web::FieldBossRecord{end.ActionId, end.FieldBossChannelCode, end.FieldBossHandle, end.FieldBossId, end.FieldBossLevel,
                                           end.PosX, end.PosY, entry.rank, entry.score,
                                           entry.RewardItems.empty() ? Dict<int32_t, int32_t>() : entry.RewardItems});
    // The death goes out through the last attacker, with the same action id as the reward records.
    // If that player isn't in the list or has no persistence client, no death is sent.
    if (handle != msg.lastAttackerHandle) continue;
    auto dead = end;
    dead.Dead = true;
    persistency->Send(dead);
  }
}

// The first client on the map carries the record; on a map without clients nothing is sent.
void SendFieldBossTimeOver(FieldMap& map, const FieldBossTimeOverMessage& msg) {
  const auto persistency = PersistencyOf(map.Clients().FirstOrDefault());
  if (!persistency) return;
  auto end = EndOf(map, msg);
  end.RemainHp = msg.RemainHp;
  persistency->Send(end);
}

}  // namespace

FieldMap_Normal::FieldMap_Normal(GameEngine& engine, const Ref<PathFinder::NavInfo>& navInfo, IESClass& zone, int32_t channelId)
    : FieldMap(engine, navInfo, zone, channelId) {
  FieldMapType = GameCommon::FieldMapType::Zone;
}

void FieldMap_Normal::OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) {
  FieldMap::OnReceiveMsg(sender, msgId, msgBody);
  if (msgId == FieldMapMsg::fieldbossStart) {
    SendFieldBossStartToClient(*this, *IES::As<FieldMapBossStartMessage>(msgBody));
  } else if (msgId == FieldMapMsg::fieldbossKill) {
    FieldBossInfo()->Kill = true;
    SendFieldBossKillResultToClient(*this, *IES::As<FieldMapBossKillMessage>(msgBody));
  } else if (msgId == FieldMapMsg::fieldbossTimeOver) {
    SendFieldBossTimeOver(*this, *IES::As<FieldBossTimeOverMessage>(msgBody));
  }
}

}  // namespace ZoneServerLib
