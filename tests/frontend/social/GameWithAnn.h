// The game with another family in it: Ann, who speaks by a client of her own. The chat is that of the real service's stand-in.
#pragma once

#include <chrono>
#include <optional>
#include <thread>

#include "base/Numbers.h"
#include "client/Account/FamilyInfo.h"
#include "client/Chat/ChatOperations.h"
#include "client/World/FieldMap.h"
#include "engine/Ui/Controls.h"
#include "engine/Ui/Pictures.h"
#include "frontend/windows/UIGlobal.h"
#include "tests/support/Game.h"

namespace Tests {

struct GameWithAnn : Game {
  std::optional<ClientLib::Chat::Clients::Client> ann;

  // The service answers in its own time, which goes on while the game's does.
  void Await(std::string_view what, Func<bool()> isSo) { play->WaitUntil(what, isSo, 600); }

  GameWithAnn() : Game(false, true) {
    OnFrame = [this] {
      if (ann) ann->PostUpdate(), ann->Update();
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    };
    UIGlobal::ZoneUIInit();
    Await("chat", [this] { return IsConnectedChatService(client) && !ChatOf(client).CurrentPublicChannels.empty(); });
    const Str address = client.Chat->ServiceInfo();
    int32_t port = 0;
    TryParse(address.view().substr(address.view().rfind(':') + 1), port);
    ann.emplace("Ann", "", client.CurrentFieldMap->ClassName(), "127.0.0.1", port);
    ann->ExtraLogging = [](auto&&...) {};
    ann->Reconnect();
    Await("Ann", [this] { return !ann->CurrentPublicChannels.empty(); });
    popups.Take();
  }
  ~GameWithAnn() override { UIGlobal::CloseAllUI(); }

  static void Write(std::string_view text) {
    UIGlobal::FindElement("ChatMainDisplay")->Object().Find("Input_Chat")->GetComponent<engine::Input>()->Change(text);
  }
  static Str Written() {
    return UIGlobal::FindElement("ChatMainDisplay")->Object().Find("Input_Chat")->GetComponent<engine::Input>()->Value;
  }
  // Sender and text of each line.
  static std::string Board() {
    std::string lines;
    const auto board = UIGlobal::FindElement("ChatMainDisplay")->Object().Find("Board");
    for (const engine::Label* label : board->GetComponentsBelow<engine::Label>()) {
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

}  // namespace Tests
