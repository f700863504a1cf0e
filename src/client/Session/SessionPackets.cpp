#include "base/PromiseTimer.h"
#include "client/Control/AutoMode.h"
#include "client/Control/PlayerInput.h"
#include "client/Session/Client.h"
#include "client/Session/ClientPacketDispatcher.h"
#include "client/Session/Exceptions.h"
#include "client/Session/PlaySeqLog.h"
#include "client/Session/WorldClock.h"
#include "client/Session/WorldEntry.h"
#include "client/Session/ZoneConnections.h"
#include "client/Web/FamilyRequests.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/Ping.h"
#include "wire/Packet/Message/Dungeon.h"

namespace ClientLib::ClientPacketDispatchers {

using namespace Packet::Message;
using Logger::Log::Error;
using Logger::Log::Info;

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_ENTER_WORLD& pks) {
  if (pks.result != PKS_ZC_ENTER_WORLD::RESULT::SUCCESS) {
    Error("Packet", "{0}", pks.result);
    PlaySeqLog::Debug("[MAP] 월드 입장 실패");
    return;
  }
  EnterWorld(client_, pks);
  PlaySeqLog::Debug(Format("[MAP] 월드 입장. {0}", pks.zoneId));
}

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_LEAVE_WORLD& pks) {
  if (pks.result == PKS_ZC_LEAVE_WORLD::RESULT::FAIL) {
    Error("Packet", "{0} - {1}", pks.ToString(), pks.result);
    PlaySeqLog::Debug("[MAP] 월드 퇴장 실패");
    return;
  }
  if (pks.result == PKS_ZC_LEAVE_WORLD::RESULT::BARRACK_MOVE) {
    // Without a token there is nothing to ask for, but the way to the barrack is open.
    const auto report = [](const std::exception& error) { Error("PKS_ZC_LEAVE_WORLD", "WebReqFamilyInfo-{0}", error.what()); };
    try {
      WebReqFamilyInfo(client_).Catch(report);
    } catch (const Exceptions::UnAuthorizedException& error) {
      report(error);
    }
  }
  LeaveWorld(client_, pks.result);
  PlaySeqLog::Debug(Format("[MAP] 월드 퇴장. {0}", pks.result));
}

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_ENTER_ZONE& pks) {
  if (pks.result == PKS_ZC_ENTER_ZONE::RESULT::SUCCESS) {
    EnterZone(client_, pks);
    client_.PingSoon();
    client_.Mode(ServerMode::ZONE);
    LookDir(client_, {pks.LookX, pks.LookY});
  } else {
    FailedToPublic(client_);
  }
  PlaySeqLog::Debug(Format("[MAP] 존 입장. (channelCode:{0})", pks.channelCode));
}

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_LEAVE_CHANNEL& pks) { DisconnectProcess(client_, pks); }

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_BACK_LOCAL_SERVER&) {
  PublicToLocal(client_);
  PlaySeqLog::Debug("[MAP] 로컬 채널로 되돌아감.");
}

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_BACK_LAST_SERVER&) {
  InstanceToZone(client_);
  PlaySeqLog::Debug("[MAP] 마지막 서버로 되돌아감.");
}

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_EXIT_DUNGEON_ZONE& pks) {
  PlaySeqLog::Debug("[MAP] 던전 퇴장.");
  InstanceToZone(client_);
  if (!client_.IsConnectLocalServer() || !pks.QuestDungeonCleared) client_.AutoPlay->Stop();
}

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_KICKOUT& pks) {
  using REASON = PKS_ZC_KICKOUT::REASON;
  const char* reason = pks.reasonCode == REASON::DoubleLogin              ? "더블로그인"
                       : pks.reasonCode == REASON::GMBan                  ? "GM Ban"
                       : pks.reasonCode == REASON::MaintenancePreparation ? "점검"
                                                                          : "";
  Info("Packet", "서버와의 연결이 강제종료 되었습니다. 이유 : {0}. The server has ended the connection.", reason);
  Info("Disconnect", "PKS_ZC_KICKOUT : {0}", pks.reasonCode);
  client_.Disconnect(ServerMode::NONE);
  client_.Reset();
  PlaySeqLog::Debug(Format("[MAP] 존서버에서 강퇴당함. {0}", pks.reasonCode));
}

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_PING& pks) {
  client_.Clock->Set(pks.timestamp);
  client_.Ping->Receive();
}

}  // namespace ClientLib::ClientPacketDispatchers
