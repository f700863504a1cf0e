// Chat with the real service: another family speaks by a client of its own.
#include <chrono>
#include <optional>
#include <thread>

#include "base/Numbers.h"
#include "client/Account/FamilyInfo.h"
#include "client/Chat/ChatOperations.h"
#include "client/World/FieldMap.h"
#include "engine/Ui/Controls.h"
#include "engine/Ui/Pictures.h"
#include "frontend/session/SessionState.h"
#include "frontend/social/ChatLog.h"
#include "frontend/windows/UIGlobal.h"
#include "tests/support/Game.h"

using namespace engine;
using ChatService::Interface::EChannelType;

namespace {

struct ChatTest : Tests::Game {
  std::optional<ClientLib::Chat::Clients::Client> ann;

  // The service answers in its own time, which goes on while the game's does.
  void Await(std::string_view what, Func<bool()> isSo) { play->WaitUntil(what, isSo, 600); }

  ChatTest() : Game(false, true) {
    OnFrame = [this] {
      if (ann) ann->PostUpdate(), ann->Update();
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    };
    UIGlobal::ZoneUIInit();
    Await("chat", [this] { return IsConnectedChatService(client) && !ChatOf(client).CurrentPublicChannels.empty(); });
    const Str address = ChatServiceInfo(client);
    int32_t port = 0;
    TryParse(address.view().substr(address.view().rfind(':') + 1), port);
    ann.emplace("Ann", "", client.CurrentFieldMap->ClassName(), "127.0.0.1", port);
    ann->ExtraLogging = [](auto&&...) {};
    ann->Reconnect();
    Await("Ann", [this] { return !ann->CurrentPublicChannels.empty(); });
    popups.Take();
  }
  ~ChatTest() override { UIGlobal::CloseAllUI(); }

  static void Write(std::string_view text) {
    UIGlobal::FindElement("ChatMainDisplay")->Object().Find("Input_Chat")->GetComponent<Input>()->Change(text);
  }
  static Str Written() { return UIGlobal::FindElement("ChatMainDisplay")->Object().Find("Input_Chat")->GetComponent<Input>()->Value; }
  // Sender and text of each line.
  static std::string Board() {
    std::string lines;
    const auto board = UIGlobal::FindElement("ChatMainDisplay")->Object().Find("Board");
    for (const Label* label : board->GetComponentsBelow<Label>()) {
      if (!label->IsActive() || label->Object().Name == "Label_Time" || label->Text.empty()) continue;
      lines += Format("{0}{1}", label->Text, label->Object().Name == "Label_Name" ? ": " : "\n");
    }
    return lines;
  }
  void WaitFor(std::string_view text) {
    Await(text, [&] { return Board().find(text) != std::string::npos; });
  }
  std::string Me() const { return std::string(client.FamilyData->FamilyName.view()); }
};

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

  // A click on her line names whom an answer goes to.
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
  ChatConnect(client);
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
  panel->Find("Input_Chat")->GetComponent<Input>()->Change("Who is there?");
  Tests::Seen(*panel).Click("Send");
  Await("the own line", shows("Who is there?"));
  Tests::Seen(*panel).Click("UserList");
  EXPECT_EQ(Tests::Seen(*panel->Find("Grid_User")).Look(), Format("Ann\n{0}\n", Me()));
  Tests::Seen(*panel).Click("Leave");
  Await("the list", shows("［1］ Ann"));
}

}  // namespace
