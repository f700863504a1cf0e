// What the player sees and hears of what the zone tells about people.
#include "client/Account/BlockList.h"
#include "client/Account/FamilyInfo.h"
#include "frontend/hud/HudState.h"
#include "frontend/session/SessionState.h"
#include "frontend/session/ZelkorNetworkHandler.h"
#include "tests/support/Screens.h"
#include "wire/Packet/Message/Social.h"

using namespace Packet::Message;

namespace {

struct PeopleReactionsTest : Tests::Screens {
  ZelkorNetworkHandler reactions{client};

  PeopleReactionsTest() {
    SessionStatesEnd(true);
    tables.Add(R"(<idspace id="NoticeMsg">
      <class ClassId="1" ClassName="A" MsgType="None" ArgsCount="1" Message="Halt, {0}!"/><class ClassId="2" ClassName="B" MsgType="Notice" Message="The gate is open."/>
      <class ClassId="3" ClassName="C" MsgType="Named" MsgTime="3" DialogIMG="icon_hero" Message="I see you."/></idspace>)");
    tables.Add(R"(<idspace id="TextDictionary"><class ClassId="2138" Text="The box is full."/></idspace>)");
  }
  ~PeopleReactionsTest() override { SessionStatesEnd(true); }
  static std::string Spoken() {
    std::string words;
    for (const UI_Balloon& balloon : std::exchange(hudState().chatBalloonList, {}))
      words += Format("{0}: {1}\n", balloon.sender_handle, balloon.message);
    return words;
  }
};

TEST_F(PeopleReactionsTest, OnlyWhatIsMeantForThePlayerIsHeard) {
  client.FamilyData->Block->Add("Eve", {});
  const auto say = [&](const char* who, const char* what) {
    PKS_ZC_CHAT chat;
    chat.handle = 7, chat.senderName = who, chat.message = what;
    reactions.OnPacketReceive(chat);
  };
  say("Ann", "hello");
  say("Ann", "my aggrotable 1");
  say("Eve", "hello, too");
  EXPECT_EQ(hudState().chatDaemonList.size(), 1u);
  EXPECT_EQ(Spoken(), "7: hello\n");
}

TEST_F(PeopleReactionsTest, NoticesAreShownAsTheirKind) {
  const auto notice = [&](int32_t id, Seq<Str> args = {empty}) {
    PKS_ZC_NPC_NOTICE packet;
    packet.npc_handle = 9, packet.noticeMsgId = id, packet.args = args;
    reactions.OnPacketReceive(packet);
    return Spoken() + popups.Take();
  };
  EXPECT_EQ(notice(1, {"Ann"}), "9: Halt, Ann!\n");
  EXPECT_EQ(notice(2), "The gate is open.\n");
  EXPECT_EQ(notice(3), "I see you.\n");
  EXPECT_EQ(notice(99), "");
}

TEST_F(PeopleReactionsTest, EachFullMailboxIsTold) {
  PKS_ZC_NOTIFY_MAIL_RECV_FINISH packet;
  using enum PKS_ZC_NOTIFY_MAIL_RECV_FINISH::MailResultCode;
  packet.FailedMail = {{1, OverCount}, {2, FailRecvMail}, {3, OverCount}};
  reactions.OnPacketReceive(packet);
  EXPECT_EQ(popups.Take(), "The box is full.\nThe box is full.\n");
}

}  // namespace
