// Chat with the real service: another family speaks by a client of its own.
#include "frontend/social/ChatLog.h"
#include "tests/frontend/social/GameWithAnn.h"

using namespace engine;
using ChatService::Interface::EChannelType;

namespace {

struct ChatTest : Tests::GameWithAnn {};

TEST_F(ChatTest, WhatIsSaidStandsOnItsOwnBoard) {
  const auto chat = Show("ChatMainDisplay");
  Write("  ");
  chat.Click("Send");
  EXPECT_EQ(Written(), "  ");
  Write("hi");
  chat.Click("Send");
  EXPECT_EQ(Written(), "");
  WaitFor("hi");
  ann->ReqChat(EChannelType::World, "Smile:[ff0000]you");
  WaitFor("you");
  EXPECT_EQ(Board(), Me() + ": hi\nAnn: [ff0000]you\n");
  ann->ReqDirectChat(Me(), "psst");
  Await("whisper", [] { return ChatLog::newDirectMsgCount == 1; });

  // A click on her line makes her the receiver of the answer.
  chat.Row("Ann").Click("Sprite_Bubble");
  Await("family", [] { return UIGlobal::FindElement("FamilyPopup") || engine::Scene::Find("FamilyPopup"); });
  Find("FamilyPopup").Click("Close");
  chat.Row("Direct").Click("Tab");
  EXPECT_EQ(ChatLog::newDirectMsgCount, 0);
  EXPECT_EQ(Board(), "Ann (to you) Direct: psst\n");
  Write("yes?");
  chat.Click("Send");
  WaitFor("yes?");
  EXPECT_EQ(ann->DMAllList.back().second.Message, "yes?");

  // Without a connection the player keeps his words.
  client.Chat->Leave();
  popups.Take();
  Write("lost");
  chat.Click("Send");
  EXPECT_EQ(popups.Take(), "The chat isn't connected. Try again in a moment.\n");
  EXPECT_EQ(Written(), "lost");

  chat.Row("Guild").Click("Tab");
  Write("anybody?");
  chat.Click("Send");
  EXPECT_EQ(Board(), "System: You aren't in a guild.\n");
}

TEST_F(ChatTest, LinesOfANewConnectionAreNewLines) {
  std::string heard;
  const auto hearing = ChatLog::OnNewLine.Subscribe([&](CHATGROUP, const ChatMsg& line) { heard += Format("{0} ", line.Msg); });
  ann->ReqChat(EChannelType::World, "one");
  Await("one", [&] { return heard == "one "; });
  client.Chat->Enter();
  Await("chat", [this] { return !ChatOf(client).CurrentPublicChannels.empty(); });
  ann->ReqChat(EChannelType::World, "two");  // which has the same number
  Await("two", [&] { return heard == "one two "; });
}

TEST_F(ChatTest, AnInvitationLeadsIntoARoom) {
  ann->ReqRoomCreate(true, 5);
  Await("room", [this] { return ann->OnRoomEntered; });
  ann->ReqRoomInviteRequest(Me());
  std::string asked;
  Await("invitation", [&] { return (asked += popups.Take()).find("Ann") != std::string::npos; });
  popups.Press("Accept");
  Await("guest", [this] { return ChatOf(client).OnRoomEntered; });

  const auto chat = Show("ChatMainDisplay");
  chat.Click("ChatRoom");
  const auto shows = [&](const char* text) { return [&chat, text] { return chat.Look().find(text) != std::string::npos; }; };
  const auto panel = UIGlobal::FindElement("ChatMainDisplay")->Object().Find("ChatRoom");
  panel->Find("Input_Chat")->GetComponent<Input>()->Change("[b]Who is there?");  // no mark
  Tests::Seen(*panel).Click("Send");
  Await("the own line", shows("［b]Who is there?"));
  Tests::Seen(*panel).Click("UserList");
  EXPECT_EQ(Tests::Seen(*panel->Find("Grid_User")).Look(), Format("Ann\n{0}\n", Me()));

  // The chat's own tab for it leads there, too.
  chat.Row("Room").Click("Tab");
  Write("Me.");
  chat.Click("Send");
  Await("another line", shows("Me."));
  Tests::Seen(*panel).Click("Leave");
  Await("the list", shows("［1］ Ann"));
}

}  // namespace
