// What people say, feel and look like, and how the player parts from them.
#include "base/Text.h"
#include "client/Account/BlockList.h"
#include "client/Account/FamilyInfo.h"
#include "client/Control/AutoMode.h"
#include "client/Control/SkillManager.h"
#include "client/Quests/ProgressChecker.h"
#include "client/Quests/ProgressCheckers.h"
#include "client/Session/Client.h"
#include "client/Session/NoticeMsgUtil.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTable.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "frontend/actors/Actor.h"
#include "frontend/field/Agent.h"
#include "frontend/field/FieldObjectGenerator.h"
#include "frontend/hud/HudState.h"
#include "frontend/hud/UIWindow_Hud.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/kit/Text.h"
#include "frontend/quests/QuestState.h"
#include "frontend/session/Events.h"
#include "frontend/session/ServiceErrors.h"
#include "frontend/session/ZelkorNetworkHandler.h"
#include "frontend/tutorials/Tutorials.h"
#include "frontend/widgets/Emoticon.h"
#include "frontend/windows/UIGlobal.h"
#include "wire/Packet/Message/Character.h"
#include "wire/Packet/Message/Combat.h"
#include "wire/Packet/Message/FieldObject.h"
#include "wire/Packet/Message/Social.h"
#include "wire/Packet/Message/World.h"

using namespace Packet::Message;
using FieldObjectGenerator::GetAgent, IES::IESTableManager::GetClass;

// Words and moods.

void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_CHAT& packet) {
  // A message that holds one of these words, even inside a longer sentence, is dropped before it
  // reaches the chat or a balloon.
  for (const char* command : {"nocool", "aggrotable"})
    if (Contains(packet.message, command)) return;
  // Until FamilyData is there, no block list can be asked, and the message passes.
  if (client_.FamilyData && client_.FamilyData->Block->Contain(packet.senderName)) return;
  // One message feeds two lists: the chat keeps the raw words with name and time, the balloon gets
  // them through Literal.
  hudState().chatDaemonList.push_back({packet.handle, packet.senderName, packet.message, DateTime::Now()});
  hudState().chatBalloonList.push_back({packet.handle, Literal(packet.message)});
}

void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_EMOTION& packet) {
  const auto agent = GetAgent(packet.handle);
  const auto pose = GetClass("Emotion", packet.classId);
  // An agent may be there without its actor. If agent, actor or row is missing, the emotion is
  // dropped and not kept for later.
  if (agent && agent->actor && pose) agent->actor->PlayEmotion(pose);
}
void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_EMOTICON& packet) {
  hudState().emotionList.push_back({packet.handle, packet.iconName});
}
void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_FIELDOBJECT_UISPRITEEMOTION& packet) {
  // A class id without a row shows nothing.
  if (const auto mood = GetClass("UISpriteEmotion", packet.ClassId))
    Hud::PlaySpriteEmotion(packet.Handle, mood->GetStringOrDefault("SpriteName"), static_cast<float>(mood->GetOrDefault("Duration")));
}

void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_NPC_NOTICE& packet) {
  const auto row = GetClass("NoticeMsg", packet.noticeMsgId);
  if (!row) return Logger::Log::Debug("PKS_ZC_NPC_NOTICE", "invalid noticeId : {0}", packet.noticeMsgId);
  // The row's text with the packet's arguments worked in. If nothing comes of it, no popup or
  // balloon opens.
  const Str message = ClientLib::Models::NoticeMsgUtil::Parse(row, packet.args);
  if (message.empty()) return;
  const auto text = [&](const char* column) { return row->GetStringOrDefault(column); };
  // MsgType picks the place. The values below exclude one another, so at most one of the branches
  // runs, and a type not named here shows nothing.
  const Str type = text("MsgType"), quorra = text("DialogQuorra");
  if (type == "None") hudState().chatBalloonList.push_back({packet.npc_handle, message});
  if (type == "Text" || type == "Guide") SystemMsgPopup(message);
  if (type == "Named") SystemNamedPopup(message, static_cast<float>(row->GetIntOrDefault("MsgTime")), text("DialogIMG"));
  // DialogQuorra goes before DialogIMG as the picture, and the last argument tells the popup which
  // of the two it got: "a" and "b" give "a" with true, an empty DialogQuorra gives "b" with false.
  if (type == "Hint") HintPopup(message, text("SenderName"), quorra.empty() ? text("DialogIMG") : quorra, !quorra.empty());
  if (type == "Notice") SystemNoticePopup(message);
}

void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_FIELDOBJECT_CHEER_RESULT& packet) {
  using enum PKS_ZC_FIELDOBJECT_CHEER_RESULT::ResultCode;
  Toast(TextOf(packet.Result, {{Success, 1950}, {Invalid_Target, 1951}, {Failed, 1951}}));
}

// Stances and looks.

void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_FIELDOBJECT_STANCE_INFO& packet) {
  // An agent without an AnimList is left as it is.
  if (const auto agent = GetAgent(packet.handle); agent && agent->Info->AnimList) agent->ChangeStance();
  // The packet may come before the client has its SkillManager and Player, so the refresh waits
  // for both. The condition holds a reference to the client itself, not to this handler; the
  // client has to outlive the wait.
  client_.WaitUntil([&client = client_](const auto&) { return client.SkillManager && client.Player; }).Then([] {
    hudState().RefreshSkillSet = hudState().NeedToUpdateSkillAutoCombatSetting = true;
  });
}
void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_FIELDOBJECT_FACTION& packet) { Hud::RefreshHud(packet.handle); }
void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_FIELDOBJECT_CUSTOMIZEINFO& packet) {
  if (const auto agent = GetAgent(packet.handle)) agent->ChangeCustomize(packet.rawString);
}
void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_FIELDOBJECT_RESPONSE_USE_SKILL& packet) {
  // The use is shown on the player's own character, so without a Player there is nobody to show it
  // on.
  if (packet.result == PKS_ZC_FIELDOBJECT_RESPONSE_USE_SKILL::RESULT::SUCCESS && client_.Player)
    Hud::AgentUseSkill(client_.Player->Handle, packet.SkillClassId);
}

// Gifts. The screens that have asked for them tell what they were.

void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_CHECK_EVENT& packet) {
  // A failure is logged and no more: the red dots are worked out anew in either case.
  if (packet.result != PKS_ZC_CHECK_EVENT::RESULT::SUCCESS)
    Logger::Log::Error("ZelkorNetworkHandler", "PKS_ZC_CHECK_EVENT - {0}", packet.result);
  RedDotTreeInvalidateEventHandler();
}
void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_NOTIFY_MAIL_RECV_FINISH& packet) {
  // Warns once for each mail refused with OverCount. Other failures pass without a word here.
  for (const auto& [mail, result] : packet.FailedMail)
    if (result == PKS_ZC_NOTIFY_MAIL_RECV_FINISH::MailResultCode::OverCount) Warn(Text(2138));
}

// Farewells.

void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_LEAVE_CHANNEL& packet) {
  using enum PKS_ZC_LEAVE_CHANNEL::EType;
  // Stops at the first notice of leaving, even if the move is not ready yet. The windows stay open
  // until a packet comes with ReadyToMove.
  client_.AutoPlay->Stop();
  if (!packet.ReadyToMove) return;
  CloseTutorialPopup();
  UIGlobal::CloseAllUI();
  const bool isOnTheWay = packet.MoveType == ToZone || packet.MoveType == ToLocal || packet.MoveType == ToSameDaemon;
  // TakeGoesOn is asked only for the three kinds of move above; for others the condition ends
  // before the call.
  if (!isOnTheWay || !client_.AutoPlay->TakeGoesOn()) return;
  const Str& idspace = client_.AutoPlay->LastQuestIdspace();  // empty if it only fights
  const int32_t id = client_.AutoPlay->LastQuestId();
  // Stays null if auto play was only fighting or no row is found. The record made below then has
  // no data, and what an earlier one held is gone.
  Ptr<IES::IESClass> quest;
  if (idspace == "CraftQuest") {  // a search for materials, whose row is in no table
    const auto search = ClientLib::FindProgressChecker(client_, idspace, id);
    if (search) quest = search->BaseClass.get();
  } else if (!idspace.empty()) {
    quest = GetClass(idspace, id);
  }
  // The record's 15 seconds begin here. The 0 names no quest whose dialogues may be skipped.
  questState().AutoStartQuest = AutoStartQuestData(quest, 0);
}
// Being kicked out is handled like a lost zone: an error whose button starts the game anew.
void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_KICKOUT&) { OnForcedZoneServerDisconnect(); }
