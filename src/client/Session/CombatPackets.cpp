
/*
 * Applies the zone's packets about walks, fights, skills and jobs to the client, one overload for
 * each packet class. The handlers run inside the client's frame, when the pump hands over a
 * packet, and mostly pass its values on to the subject that keeps the state. Handles in a packet
 * tie an answer to the request or the object it belongs to, so late or foreign ones can be told
 * apart.
 */
#include "base/Text.h"
#include "client/Account/Character.h"
#include "client/Account/CharacterInstances.h"
#include "client/Control/Acting.h"
#include "client/Control/AutoCombatSetting.h"
#include "client/Control/AutoMode.h"
#include "client/Control/Movement.h"
#include "client/Control/SkillManager.h"
#include "client/Control/SkillRequests.h"
#include "client/Control/Targeting.h"
#include "client/Session/ClientPacketDispatcher.h"
#include "client/Session/PlaySeqLog.h"
#include "client/World/FieldObject.h"
#include "client/World/FieldObjectEvents.h"
#include "client/World/SkillObjectManager.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Util/StringParserNew.h"
#include "navigation/PathFinder/PathAgent.h"
#include "wire/Packet/Message/Character.h"
#include "wire/Packet/Message/Combat.h"
#include "wire/Packet/Message/Movement.h"
#include "wire/Packet/Message/Social.h"
#include "wire/Packet/Message/World.h"

namespace ClientLib::ClientPacketDispatchers {

using namespace Packet::Message;
using Util::StringParserNew::ToBoolOrDefault;

// Moves.

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_FIELDOBJECT_MOVEDEST_COMPLETE& pks) {
  client_.Acting->OnArrived(pks.reqHandle);
  client_.SkillRequests->HideRangeOf(pks.reqHandle);
}

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_FIELDOBJECT_MOVEDEST_CANCEL& pks) {
  // Only the latest walk that was sent may be stopped. If request 7 is out and the cancel is for
  // 6, the player walks on.
  if (client_.Player && pks.reqHandle == client_.Movement->SentRequest()) {
    // Whoever waits for the end of that walk would wait for ever. A later one is still to be asked for.
    if (const auto& walk = client_.Movement->Destination(); walk && walk->ReqHandle == pks.reqHandle) client_.Movement->CallOff();
    client_.Player->PredictMoveDestStop();
    // The path agent takes over the zone's point, so that the next path starts where the zone has
    // the player.
    if (client_.Player->PathAgent) client_.Player->PathAgent->SetPosition({Util::Vec2(pks.x, pks.y), 0});
  }
  // Also for an outdated handle, since the range belongs to that request and not to the current
  // walk.
  client_.SkillRequests->HideRangeOf(pks.reqHandle);
}

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_FIELDOBJECT_WARP& pks) {
  // The walk ends whatever the result; only SUCCESS_STOP_AUTO ends the automatic play as well.
  client_.Movement->Stop();
  if (pks.result == PKS_ZC_FIELDOBJECT_WARP::RESULT::SUCCESS_STOP_AUTO) client_.AutoPlay->Stop();
}

// Fights and skills.

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_FIELDOBJECT_DAMAGE& pks) {
  // hitType is a set of flags, and healing arrives in the same packet. One with the HEAL bit,
  // whatever other bits it has, is neither recorded nor taken as a reason to fight.
  if (pks.hitType & static_cast<int32_t>(GameCommon::HitType::HEAL)) return;
  RecordTargetContext(client_, pks.attackerHandle, pks.mainTargetHandle, pks.damage, pks.timestamp);
  if (client_.Player && client_.Player->Handle == pks.mainTargetHandle && !client_.AutoPlay->IsFollowing() &&
      client_.PlayerAutoCombatSetting->EnableAutoCombatStartOnHit)
    client_.AutoPlay->Fight();
  FieldObjectDamage(client_, pks.mainTargetHandle, pks.attackerHandle);
}

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_FIELDOBJECT_RESPONSE_USE_SKILL& pks) {
  // The wait ends on failure too; otherwise a refused skill would keep its request waiting.
  client_.SkillRequests->EndWait(pks.skillHandle);
  if (pks.result == PKS_ZC_FIELDOBJECT_RESPONSE_USE_SKILL::RESULT::FAILED_NOT_TARGETED) client_.Targets->Choose(0);
}

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_SKILLOBJECT_SPAWNED& pks) { client_.SkillObjectManager->Add(SkillObjectInfo(pks)); }
void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_SKILLOBJECT_DESPAWNED& pks) { client_.SkillObjectManager->RemoveByHandle(pks.handle); }
void ClientPacketDispatcher::OnPacketReceive(PKS_CC_SKILL_AREA_SHOW& pks) { client_.SkillObjectManager->AddSkillAreaDrawEvent(pks); }

// Jobs. The change itself comes with the objects.

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_JOB_CHANGE& pks) {
  // A handle without a known job is ignored. For the others this only writes to the log.
  const auto found = client_.Character->FindJob(pks.handle);
  if (!found) return;
  const JobInstance& job = *found;
  PlaySeqLog::Debug(
      Format("[JOB] 직업변경. Result: {0}, Name: {1}, JobLevel:{2}, JobExp:{3}", pks.result, job.Name(), job.JobLevel(), job.JobExp()));
  PlaySeqLog::SetGlobalContent("Player_JobName", job.Name());
}

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_JOB_ACQUIRE& pks) {
  // An unknown class id is logged all the same, with an empty name.
  const auto row = IES::IESTableManager::GetClass("Job", pks.jobClassId);
  PlaySeqLog::Debug(
      Format("[JOB] 직업획득. Result: {0}, ClassId: {1}, Name: {2}", pks.result, pks.jobClassId, row ? IES::GetName(*row) : Str("")));
}

// Developers switch things on by chat.

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_CHAT& pks) {
  const auto speaker = client_.GetFieldObject(pks.handle);
  // Only the player's own lines count, so nobody else's chat can switch anything in this client.
  if (!speaker || !speaker->IsMyPlayer() || !pks.message.view().starts_with("@@")) return;
  const auto words = Split(pks.message.view(), ' ');
  // The word is read twice with opposite defaults. An unreadable one gives false here and true
  // below, and that difference rejects it; a readable one gives the same answer both times. A
  // command without a second word is dropped by its size.
  const bool isOn = words.size() > 1 && ToBoolOrDefault(words[1]);
  if (words.size() < 2 || isOn != ToBoolOrDefault(words[1], true)) return;  // neither yes nor no
  // The command must match exactly; one that fits none of the three changes nothing.
  if (words[0] == "@@nocool") client_.SkillManager->SkillInven.NoCoolMode = isOn;
  if (words[0] == "@@skillareaactive") client_.SkillManager->SkillInven.CheatSkillAreaActivate = isOn;
  if (words[0] == "@@aggrotable") speaker->AggroTableDebugMode = isOn;
}

}  // namespace ClientLib::ClientPacketDispatchers
