#include "frontend/windows/PanelManager.h"

#include "client/Session/Client.h"
#include "client/Web/FriendRequests.h"
#include "engine/Wait.h"
#include "frontend/hud/HudState.h"
#include "frontend/hud/Menu.h"
#include "frontend/items/ItemState.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/movies/TimeLinePlayer.h"
#include "frontend/partners/DialogMessages.h"
#include "frontend/quests/DialogWindow.h"
#include "frontend/shell/GameManager.h"
#include "frontend/tutorials/Tutorials.h"
#include "frontend/windows/OpenUI.h"
#include "frontend/windows/UIEvents.h"
#include "frontend/windows/UIGlobal.h"

namespace {

using engine::Live, engine::Wait;

struct PanelManager final : engine::Component {
  static base::Routine<Wait> AskForFriends() {
    while (true) {
      auto frame = Wait::Frame();
      co_yield frame;
      if (client().IsValidPlayer()) {
        try {
          WebReqGetGameFriendRequestsMe(client()).Catch([] {});
        } catch (const std::exception&) {
        }  // not logged in any more
      }
      auto pause = Wait::Seconds(300);
      co_yield pause;
    }
  }
  void OnEnable() override { StartRoutine(AskForFriends()); }
  void Update() override {
    TimeLinePlayer::Update();
    UIWindow_Dialog::Step();
    if (!itemState().NewItemList.empty()) TellOfNewItems();
  }
};
Live<PanelManager> current;

}  // namespace

HOST_WINDOW(UIWindow_Notice, MainUI);

namespace UIPanelManager {

void Begin() {
  if (current) return;
  current = &GameObject::Create("FieldUi").AddComponent<PanelManager>();
  UIGlobal::FindOrCreateWindow("UIWindow_Menu");  // it shows dots while it is closed
  Hud::MakeMenuDots(current->Object());
  DialogSystem::LetPartnersSpeak(current->Object());
  UIGlobal::OpenWindow("UIWindow_Hud");
}
void End() {
  if (current) current->Object().Destroy();
}
bool Exists() { return !!current; }

void ShowPanel() {
  GameManager::uiState(GameManager::UIState::Main);
  UIGlobal::OpenWindowByCategory(WindowCategory::MainUI);
  SendTo("UIWindow_Hud", UIEvent_MovieMode{false});
  hudState().MainUIActived = true;
}

void HidePanel() {
  GameManager::uiState(GameManager::UIState::Main);
  OpenUI::CheckAndCloseCameraMode();
  // Nothing but the program's start opens the sparks below a finger.
  UIGlobal::CloseAllBut(
      {"UIWindow_Hud", "UIWindow_Dialog", "UIWindow_LetterBox", "UIWindow_HPWarningForMovie", "UIWindow_HPWarning", "UIWindow_UIEffect"});
  SendTo("UIWindow_Hud", UIEvent_MovieMode{true});
  CloseTutorialPopup();
  hudState().MainUIActived = false;
}

}  // namespace UIPanelManager
