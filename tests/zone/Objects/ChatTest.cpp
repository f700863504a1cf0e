/*
 * Hands chat messages straight to the chat handler and checks who receives them, how the text is
 * changed, and that commands starting with @@ wait for permission. Two players far apart show the
 * difference between the groups, while Rights holds the permission questions open until a test
 * answers them.
 */
#include <gtest/gtest.h>

#include "tests/support/Stage.h"
#include "tests/zone/StandInClient.h"
#include "zone/Console/FieldObjectDebugMsg.h"
#include "zone/Objects/FieldObject_Extend.h"

using namespace ZoneServerLib;
using Packet::Message::PKS_CZ_CHAT;
using Packet::Message::PKS_ZC_CHAT;

namespace {

struct Rights : StandInClient {
  std::vector<std::pair<std::string, Promise<Web::CheatAuthCheck::Response>>> asked;
  Rights() {
    On([this](const Web::CheatAuthCheck& check) {
      // The caller gets a copy of the stored promise; resolving the stored one in Answer reaches
      // whoever waits on that copy.
      return asked.emplace_back(check.Command.c_str(), Promise<Web::CheatAuthCheck::Response>()).second;
    });
  }
  // Answers the last question.
  void Answer(bool isAllowed) {
    Web::CheatAuthCheck::Response response;
    response.Success = isAllowed;
    asked.back().second.Resolve(response);
  }
};

struct ChatTest : testing::Test {
  Tests::Stage stage;
  Tests::FakeClient& speaker = stage.AddPlayer({0, 0});
  Tests::FakeClient& far = stage.AddPlayer({40, 40});
  Rights rights;

  ChatTest() {
    speaker.Zone->FamilyName("Family");
    speaker.Zone->PersistencyClient(&rights);
  }
  void Say(std::string_view text, PKS_CZ_CHAT::GROUP group = PKS_CZ_CHAT::GROUP::AROUND) {
    PKS_CZ_CHAT chat;
    chat.message = text;
    chat.group = group;
    FieldObject_Extend::OnChatMessage(speaker.Player(), chat);
  }
  // The @@_debug command adds this component or takes it away again, which makes its effect
  // visible.
  bool HasDebug() { return speaker.Player().HasComp<FieldObjectDebugMsg>(); }
};

}  // namespace

TEST_F(ChatTest, ReachesItsGroup) {
  Say(" you darn slime ");
  const auto heard = speaker.Take<PKS_ZC_CHAT>();
  ASSERT_EQ(heard.size(), 1u);
  // The blanks at both ends are cut off and the bad word is masked.
  EXPECT_EQ(heard[0].message, "you **** slime");
  EXPECT_EQ(heard[0].senderName, "Family");
  EXPECT_EQ(heard[0].handle, speaker.Player().Handle());
  EXPECT_TRUE(far.Take<PKS_ZC_CHAT>().empty());
  Say("hello", PKS_CZ_CHAT::GROUP::CHANNEL);
  EXPECT_EQ(far.Take<PKS_ZC_CHAT>().size(), 1u);
  Say("");
  EXPECT_EQ(speaker.Take<PKS_ZC_CHAT>().size(), 1u) << "only the one before";
}

TEST_F(ChatTest, CommandsNeedTheRightToThem) {
  Say("@@_debug");
  EXPECT_FALSE(HasDebug()) << "not before the answer";
  rights.Answer(true);
  EXPECT_TRUE(HasDebug());
  // Runs without a new answer, because the permission given before is remembered.
  Say("@@_debug");
  EXPECT_FALSE(HasDebug());
  Say("@@_trace on");
  rights.Answer(false);
  // A refusal is remembered too: four commands lead to two questions.
  Say("@@_trace on");
  EXPECT_FALSE(speaker.Player().HasComp<FocTraceLogCollector>());
  EXPECT_EQ(rights.asked.size(), 2u) << "once for each command";
  EXPECT_TRUE(speaker.Take<PKS_ZC_CHAT>().empty());
}
