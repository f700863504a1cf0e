/*
 * Takes a player out of his present place: to another channel, to his last zone, into a dungeon or
 * out of the world. A move that needs a decision from the web service is sent through the client's
 * persistency client, and the answer is turned into a PKS_ZC_LEAVE_CHANNEL reply. OnLeaveChannel
 * sends such a reply after the save, if one is wanted, while moves inside the same daemon can go
 * straight to Client::MoveZone. Flags on the player (AlreadySaved, IsRunning_LeaveChannel,
 * RunMoveToDungeon) keep requests from overlapping. Answers arrive later, so callbacks hold the
 * player by shared pointer and check whether he is still there.
 */
#include "zone/Objects/FieldObjectTravel.h"

#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "rules/ServiceCommon/Channel.h"
#include "services/WebGameService/Character.h"
#include "services/WebGameService/Dungeon.h"
#include "wire/Packet/Message/Dungeon.h"
#include "zone/Contracts/ILeaveWorldProcess.h"
#include "zone/Contracts/IPersistencyClient.h"
#include "zone/Engine/Client.h"
#include "zone/Engine/ClientSeqLog.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Maps/FieldMap_Dungeon.h"
#include "zone/Persistency/FocPersist.h"

namespace ZoneServerLib {

using namespace Packet::Message;
using EType = PKS_ZC_LEAVE_CHANNEL::EType;
using WebGameService::Contracts::Models::Dungeon::DungeonServerType;

namespace {

constexpr std::string_view kLogger = "FieldObject";

using Player = std::shared_ptr<FieldObject>;

// Common start of both ways to leave with a save. SaveAll is called before the status turns to
// Closing, so the saves begin under the status that was in force until then. The returned promise
// may still be pending; setting Closed is up to the caller.
Promise<> StartSaves(FieldObject& player, Client& client) {
  // Set before the saves begin, so that a second leave request in the meantime sees the flag and
  // does not save again.
  player.AlreadySaved = true;
  const auto saves = FieldObjectTravel::SaveAll(player);
  if (const auto persistency = client.PersistencyClient()) persistency->Status(PersistencyStatus::Closing);
  client.EnterState(ClientState::NotifyLeave);
  return saves;
}

// Does nothing if the player has gone.
void Reply(const Player& player, const PKS_ZC_LEAVE_CHANNEL& reply) {
  if (const auto client = player->Client()) client->OnLeaveChannel(&reply);
}

// Takes the reply by value, so the caller's copy keeps its ReadyToMove. Other fields, such as the
// channel code, go back to the client unchanged.
void Refuse(const Player& player, PKS_ZC_LEAVE_CHANNEL reply = {}) {
  reply.ReadyToMove = false;
  Reply(player, reply);
}

void ReportError(const Player& player, const Str& text) {
  if (const auto client = player->Client())
    ClientSeqLog::Error(client, text);
  else
    Logger::Log::Error(kLogger, "{0}", text);
}

}  // namespace

Promise<> FieldObjectTravel::SaveAll(FieldObject& player) {
  // If one save fails, the others still run.
  const auto failure = Ref<std::exception_ptr>::New();
  const auto note = [failure](const std::exception_ptr& error) {
    if (!*failure) *failure = error;
  };
  Seq<Promise<>> saves{empty};
  for (const auto& comp : player.GetCompList()) {
    // Components that implement ILeaveWorldProcess take part in the save, the others are passed
    // over. A new component that has data to keep must implement that interface.
    auto* process = dynamic_cast<ILeaveWorldProcess*>(comp.get());
    if (!process) continue;
    try {
      // A null promise means there is nothing to wait for. Catch turns a failed save into a
      // finished one, so that All waits for the rest instead of ending with the first failure.
      if (const auto save = process->SaveData(); !save.IsNull()) saves.Add(save.Catch(note));
    } catch (...) {
      // SaveData can also throw before it returns a promise. Such an error goes into the same
      // slot, and the loop continues with the next component.
      note(std::current_exception());
    }
  }
  // The stored error is raised again once the saves have ended. If the second of three fails, the
  // third is still completed, and then the caller sees the error of the second.
  return Promise<>::All(saves).Then([failure] {
    if (*failure) std::rethrow_exception(*failure);
  });
}

Promise<> FieldObjectTravel::LeaveWorld(IPersistencyClient& service, int32_t daemonId) {
  return service.Send(Web::CharacterNotifyLeave{daemonId}).Then([](const Web::CharacterNotifyLeave::Response& answer) {
    // A refusal by the service becomes an exception, so that callers handle it in the same Catch
    // as a failed request.
    if (!answer.Success) throw Error(answer.Error);
  });
}

void FieldObjectTravel::PrepareToLeave(FieldObject& player) {
  const auto client = player.Client();
  const auto persistency = client ? client->PersistencyClient() : nullptr;
  // Reopens the persistency client for the saves that are about to start. Once AlreadySaved is set
  // they have been started, and the status is left alone.
  if (persistency && !player.AlreadySaved) persistency->Reopen();
  // The cast gives null for a missing map as well as for one that is not a dungeon, so both cases
  // end here.
  auto* dungeon = dynamic_cast<FieldMap_Dungeon*>(player.CurrentMap().get());
  if (!dungeon) return;
  dungeon->ReportEscape(player);
  player.FreeResurrection();  // as at the dungeon's exit: who fell there would lie in the field at his next login
}

Promise<> FieldObjectTravel::NotifyLeaveWorldAndSaveData(FieldObject& player) {
  // A repeated call is done at once and does not wait for the first save. The promise of that save
  // is kept in the client's LeaveSave.
  if (player.AlreadySaved || !player.Client()) return Promise<>::Resolved();
  // Has to run before StartSaves, which sets the AlreadySaved flag tested there. The revival of a
  // player who fell in a dungeon also has to come first, so that it is part of the saved data.
  PrepareToLeave(player);
  // Held, because the client may lose its connection and its player meanwhile.
  const auto client = player.Client()->shared_from_this();
  const auto persistency = client->PersistencyClient();
  const auto saves = StartSaves(player, *client);
  // The service is told of the departure only after the saves, so it does not count the player as
  // gone while his data is still on the way. Without a persistency client the step is simply
  // skipped.
  const auto notify = [persistency, daemonId = client->Engine().DaemonId()] {
    return persistency ? LeaveWorld(*persistency, daemonId) : Promise<>::Resolved();
  };
  const auto close = [persistency] {
    if (persistency) persistency->Status(PersistencyStatus::Closed);
  };
  // LeaveSave gives other code a promise to wait for. The order is saves, notification, Closed,
  // log entry. Catch at the end handles the error, so whoever waits is not told of a failed save.
  return client->LeaveSave = saves.Then(notify)
                                 .Then([client, close, connectionId = client->ConnectionId()] {
                                   close();
                                   ClientSeqLog::Info(client->SeqIndex, connectionId, client->FamilyName(), client->CharacterName,
                                                      client->Engine().UpdateCount, "NotifyLeaveWorldAndSaveData complete");
                                 })
                                 .Catch([notify, close](const std::exception& error) {
                                   // A failed save does not keep the player in the world: the
                                   // departure is still notified. Its result is not awaited here,
                                   // and the status becomes Closed right after the request.
                                   notify();
                                   close();
                                   Logger::Log::Error(kLogger, "NotifyLeaveWorldAndSaveData Error - {0}", error.what());
                                 });
}

// Saves for a change of channel. Unlike NotifyLeaveWorldAndSaveData it sends no departure to the
// service, and a failure reaches the caller.
Promise<> FieldObjectTravel::LeaveChannelAndSaveData(FieldObject& player) {
  if (player.AlreadySaved) {
    Logger::Log::Warn(kLogger, "LeaveChannelAndSaveData - duplicate request");
    return Promise<>::Resolved();
  }
  // The player must have a client here, since the pointer is used without a test. The shared
  // pointer is taken for the time of the save.
  const auto client = player.Client()->shared_from_this();
  const auto setStatus = [persistency = client->PersistencyClient()](PersistencyStatus status) {
    if (persistency) persistency->Status(status);
  };
  return client->LeaveSave = StartSaves(player, *client)
                                 .Then([setStatus] { setStatus(PersistencyStatus::Closed); },
                                       [setStatus, player = player.shared_from_this()](const std::exception_ptr& error) {
                                         // The save failed, so the next leave saves again.
                                         setStatus(PersistencyStatus::Ready);
                                         // Takes back the flag set by StartSaves. Otherwise the
                                         // next attempt would stop at the duplicate test above and
                                         // save nothing.
                                         player->AlreadySaved = false;
                                         // Thrown again so that the promise stays failed and
                                         // OnLeaveChannel enters its error branch.
                                         std::rethrow_exception(error);
                                       });
}

Promise<> FieldObjectTravel::OnLeaveChannel(FieldObject& fo, const PKS_ZC_LEAVE_CHANNEL& reply, bool save) {
  // The flag covers the time from the request to the reply. A second request in between is dropped
  // without a reply of its own, because the first one will bring it.
  if (fo.IsRunning_LeaveChannel) {
    Logger::Log::Warn(kLogger, "ReEnterChannel - dup req. is skipped");
    return Promise<>::Resolved();
  }
  // Called before the flag is set: if starting the save throws, the flag is still clear and later
  // requests are not blocked.
  const auto saved = save ? LeaveChannelAndSaveData(fo) : Promise<>::Resolved();
  fo.IsRunning_LeaveChannel = true;
  // The reply is copied, as the caller's object may be gone when the save ends. The flag is
  // cleared before the reply goes out, so a request that follows the reply is accepted.
  const auto leave = [player = fo.shared_from_this(), reply] {
    player->IsRunning_LeaveChannel = false;
    Reply(player, reply);
  };
  // Both outcomes end in leave. A failed save is logged, but the client still gets its reply and
  // the flag does not stay set.
  saved.Done(leave, [leave](const std::exception& error) {
    Logger::Log::Error("Client_Dispatcher", "Leave channel process failed {0}", error.what());
    leave();
  });
  return saved;
}

// Moves by request.

namespace {

// Fields that both kinds of answers have.
template <class Answer>
bool IsRefused(const Player& player, const Answer& answer, const PKS_ZC_LEAVE_CHANNEL& reply) {
  // Returns true if the request is finished with a refusal, in which case the handler must stop.
  // The refusal carries the reply prepared so far, including its channel code.
  if (answer.Error == Answer::ErrorCode::Ok) return false;
  ReportError(player, Format("MoveToZone fail - {0}", answer.Error));
  Refuse(player, reply);
  return true;
}

template <class Answer>
void MoveToServer(const Player& player, const Answer& answer, PKS_ZC_LEAVE_CHANNEL reply, bool save) {
  reply.MoveType = EType::ToZone;
  reply.Ip = answer.Ip;
  reply.Port = answer.Port;
  reply.ReadyToMove = true;
  // The cached look direction is valid only while LocationCached is set. Otherwise the two fields
  // keep the packet's initial values.
  if (const auto client = player->Client(); client && client->LocationCached) {
    reply.LookX = static_cast<float>(client->CachedLook.X);
    reply.LookY = static_cast<float>(client->CachedLook.Y);
  }
  // The address is not sent directly but through OnLeaveChannel, so the client learns where to go
  // only after the save has ended.
  FieldObjectTravel::OnLeaveChannel(*player, reply, save);
}

void OnChannel(const Player& player, const Web::EnterZoneByChannelCode::Response& answer, PKS_ZC_LEAVE_CHANNEL reply, bool save) {
  if (IsRefused(player, answer, reply)) return;
  // Another server means a handover by address. Below this line the player stays in this process,
  // so the save argument is not used there.
  if (!answer.IsSameServer) return MoveToServer(player, answer, reply, save);
  // Map class, position and look direction stay the same, and only the channel is replaced by the
  // one from the answer.
  player->Client()->MoveZone(player->CurrentMap()->ClassId(), answer.Channel, player->Position(), player->LookDirection(), true);
  reply.ReadyToMove = true;
  reply.MoveType = EType::ToSameDaemon;
  Reply(player, reply);
}

void OnLastZone(const Player& player, const Web::EnterZoneByLastId::Response& answer, PKS_ZC_LEAVE_CHANNEL reply, bool save) {
  if (IsRefused(player, answer, reply)) return;
  // A local engine hands the player over to the address in the answer. On other engines the move
  // to the last zone is made here, without a save.
  if (player->GetEngine()->IsLocal()) return MoveToServer(player, answer, reply, save);
  const auto client = player->Client();
  // Fetched before MoveZone, because the test for an instance zone concerns the map that the
  // player is leaving.
  const auto map = player->CurrentMap();
  reply.ReadyToMove = true;
  reply.MoveType = EType::ToSameDaemon;
  Reply(player, reply);
  if (map && map->IsInstanceZone()) client->PersistencyClient()->Send(Web::LocalCharacterNotifyEnter{});
  // Zone and position come from the service's answer, while the look direction is the player's
  // present one.
  client->MoveZone(answer.ZoneId, 0, {answer.PosX, answer.PosY}, player->LookDirection(), true, {}, EnterZoneType::Direct);
}

// Calls f with the answer if the player is still there. Any failure counts as a refusal.
template <class Answer, class F>
void Ask(const Player& player, const Promise<Answer>& promise, const PKS_ZC_LEAVE_CHANNEL& reply, bool save, F onAnswer) {
  // The shared pointer keeps the object alive until the answer comes, but he may have left his map
  // by then, which the invalid handle shows. An exception inside onAnswer also ends in the Catch
  // below.
  promise
      .Then([player, reply, save, onAnswer](const Answer& answer) {
        if (player->Handle() != FieldMap::InvalidHandle) onAnswer(player, answer, reply, save);
      })
      .Catch([player, reply](const std::exception& error) {
        Logger::Log::Error("MoveToZone", "error - {0}", error.what());
        Refuse(player, reply);
      });
}

}  // namespace

void FieldObjectTravel::MoveToZone(FieldObject& fo, PKS_CZ_LEAVE_CHANNEL::EMoveType moveType, const Str& channelCode, bool save) {
  using EMoveType = PKS_CZ_LEAVE_CHANNEL::EMoveType;
  const auto player = fo.shared_from_this();
  PKS_ZC_LEAVE_CHANNEL reply;
  reply.ChannelCode = channelCode;
  // Captures by reference, which works because it is called before MoveToZone returns. It serves
  // the moves that need no answer from the service.
  const auto leave = [&](EType type) {
    reply.MoveType = type;
    reply.ReadyToMove = true;
    OnLeaveChannel(fo, reply, save);
  };
  try {
    switch (moveType) {
      case EMoveType::ToPublic: {
        const auto client = fo.Client();
        const auto persistency = client->PersistencyClient();
        // From an instance zone the way leads back to the last zone, even if a channel code was
        // given. An empty code has the same effect, and just the remaining case asks for a
        // particular channel.
        if (fo.CurrentMap()->IsInstanceZone() || channelCode.empty())
          return Ask(player, persistency->Send(Web::EnterZoneByLastId{}), reply, save, OnLastZone);
        return Ask(
            player,
            persistency->Send(Web::EnterZoneByChannelCode{client->CharacterName, channelCode, client->CachedLook.X, client->CachedLook.Y}),
            reply, save, OnChannel);
      }
      case EMoveType::ToLocal:
        return leave(EType::ToLocal);
      case EMoveType::ToMultiDungeon:
        return leave(EType::ToMultiDungeon);
      case EMoveType::ToSingleDungeon: {
        // The channel code names the daemon that runs the dungeon. If it yields 3 and this
        // engine's id is 3, the move stays in the same daemon; with 4 the client is told to go to
        // another one.
        const int32_t daemonId = ServiceCommon::ChannelCodeParser::GetValueFromCode(channelCode).daemonId;
        return leave(daemonId == fo.GetEngine()->DaemonId() ? EType::ToDungeon_SameDaemon : EType::ToDungeon_OtherDaemon);
      }
    }
    // Reached only if no case above has returned. ReadyToMove has not been set to true on this
    // path.
    Logger::Log::Error("MoveToZone", "unknown leave type : {0}", static_cast<int32_t>(moveType));
    OnLeaveChannel(fo, reply, save);
  } catch (const std::exception& error) {
    // Catches what is thrown while the request is being prepared. Errors that come with the answer
    // are handled in Ask.
    ReportError(player, Format("MoveToZone error - {0}", error.what()));
    Refuse(player, reply);
  }
}

// Dungeons.

namespace {

using Web::DungeonCreateStart;

// The packet has the service's error codes, except Ok.
PKS_ZC_FAILED_MOVE_TO_DUNGEON::EError ErrorOf(DungeonCreateStart::Response::ErrorCode error) {
  using EError = PKS_ZC_FAILED_MOVE_TO_DUNGEON::EError;
  using ErrorCode = DungeonCreateStart::Response::ErrorCode;
  // The conversion below relies on the packet's codes being one lower than the service's. This
  // checks the offset at the last code at compile time; codes inserted in the middle must be added
  // to both enums at the same place.
  static_assert(static_cast<int32_t>(ErrorCode::NotAvailDayOfWeek) == static_cast<int32_t>(EError::NOT_AVAIL_DAYOFWEEK) + 1);
  // Values outside the shared range become FAIL, so the cast below cannot produce a number beyond
  // the last checked code. Inside the range a service code of 3, for example, becomes 2.
  if (error <= ErrorCode::Ok || error > ErrorCode::NotAvailDayOfWeek) return EError::FAIL;
  return static_cast<EError>(static_cast<int32_t>(error) - 1);
}

void OnDungeon(const Player& player, const Str& dungeonName, const DungeonCreateStart::Response& answer) {
  if (answer.Error != DungeonCreateStart::Response::ErrorCode::Ok) {
    PKS_ZC_FAILED_MOVE_TO_DUNGEON failed;
    failed.Error = ErrorOf(answer.Error);
    // The two lock flags explain an unmet condition, so they are filled in for this error alone.
    if (failed.Error == PKS_ZC_FAILED_MOVE_TO_DUNGEON::EError::NOT_SATISFY_CONDITION) {
      failed.IsDungeonCondLock = answer.IsDungeonCondLock;
      failed.IsQuestCondLock = answer.IsQuestCondLock;
    }
    // The client gets two messages: this one with the reason, and then the refusal, which answers
    // the request to leave.
    player->SendPacket(failed);
    return Refuse(player);
  }
  // He has gone to another land meanwhile, and nobody would come out of this one.
  if (!player->CurrentMap()) return Refuse(player);
  PKS_ZC_LEAVE_CHANNEL reply;
  reply.Ip = answer.Ip;
  reply.Port = answer.Port;
  reply.ChannelCode = answer.ChannelCode;
  reply.ReadyToMove = true;
  reply.DungeonName = dungeonName;
  ClientSeqLog::Info(player->Client(), "[DUNGEON] 던전으로 입장하라고 응답");
  switch (answer.MoveType) {
    case DungeonServerType::Local:
      reply.MoveType = EType::ToDungeon_Local;
      break;
    case DungeonServerType::SameDaemon:
      reply.MoveType = EType::ToDungeon_SameDaemon;
      break;
    case DungeonServerType::OtherDaemon:
      reply.MoveType = EType::ToDungeon_OtherDaemon;
      break;
  }
  // In the same daemon the player's object stays in this process, so no save is needed before the
  // reply. The local and the other daemon's dungeon are entered after a save.
  FieldObjectTravel::OnLeaveChannel(*player, reply, answer.MoveType != DungeonServerType::SameDaemon);
}

}  // namespace

void FieldObjectTravel::MoveToDungeon(FieldObject& fo, int32_t dungeonId, bool isHost, bool isAdditionalReward,
                                      const Seq<Web::UserChoice>& userChoices) {
  constexpr std::string_view kCaller = "MoveToDungeon";
  // A request that comes while another is waiting is only logged. It gets no refusal, which the
  // client could take for the answer to the first one.
  if (fo.RunMoveToDungeon) return Logger::Log::Error(kCaller, "dup request - {0}", dungeonId);
  const auto player = fo.shared_from_this();
  const auto dungeon = IES::IESTableManager::GetClass("Dungeon", dungeonId);
  // This test comes before the flag is set, so the early return has nothing to reset.
  if (!dungeon) {
    fo.SendPacket(PKS_ZC_FAILED_MOVE_TO_DUNGEON());
    Refuse(player);
    return Logger::Log::Error(kCaller, "MoveToDungeon error - not found dungeon : {0}", dungeonId);
  }
  fo.RunMoveToDungeon = true;
  // Used for errors thrown at once and for those that arrive with the promise. It has to clear the
  // flag, or the player could not ask for a dungeon again.
  const auto fail = [player](const std::exception& error) {
    Logger::Log::Error(kCaller, "{0}", error.what());
    player->RunMoveToDungeon = false;
    Refuse(player);
  };
  try {
    fo.Client()
        ->PersistencyClient()
        ->Send(Web::DungeonCreateStart{dungeonId, isHost, isAdditionalReward, userChoices})
        .Then([player, name = dungeon->ClassName()](const DungeonCreateStart::Response& answer) {
          // Cleared before the answer is handled, so the player can try again after a refusal. If
          // he has lost his client meanwhile, the answer is dropped.
          player->RunMoveToDungeon = false;
          if (player->Client()) OnDungeon(player, name, answer);
        })
        .Catch(fail);
  } catch (const std::exception& error) {
    fail(error);
  }
}

Promise<> FieldObjectTravel::SaveDest(FieldObject& player, int32_t zoneId, Vec2 position, Vec2 lookDir) {
  const auto client = player.Client();
  if (!client) return Promise<>::Resolved();
  // The destination goes into the client's cache first, because SaveDest of the persist component
  // is called without arguments and is not given the destination directly.
  client->CacheDest(zoneId, position, lookDir);
  auto persist = player.Persist();
  return persist ? persist->SaveDest() : Promise<>::Resolved();
}

void FieldObjectTravel::ForgetDest(FieldObject& player) {
  const auto client = player.Client();
  if (!client) return;
  // With the flag cleared, MoveToServer no longer takes the look direction from the cache. The
  // position is saved after that, once the destination no longer counts.
  client->LocationCached = false;
  if (auto persist = player.Persist()) persist->SaveCharacterPosition();
}

Promise<Web::CharacterCheckMoveChannel::Response> FieldObjectTravel::CheckLeaveChannel(FieldObject& player) {
  const auto client = player.Client();
  const auto persistency = client ? client->PersistencyClient() : nullptr;
  // Without a client or its persistency client the result is a null promise, not a failed one.
  // Callers have to test it with IsNull before they attach a callback.
  return persistency ? persistency->Send(Web::CharacterCheckMoveChannel{}) : nullptr;
}

}  // namespace ZoneServerLib
