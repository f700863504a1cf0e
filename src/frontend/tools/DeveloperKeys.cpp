/*
 * Polls the developers' shortcuts once a frame and sends their zone and chat commands. Listen
 * makes an object that outlives scene changes; its component first checks that cheats are enabled
 * and no dialogue is in the way, then looks at the keys in the editor or at the touches on a
 * phone.
 */
#include "frontend/tools/DeveloperKeys.h"

#include <algorithm>

#include "client/Chat/ChatOperations.h"
#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "client/World/TaskManager.h"
#include "data/IES/IESTableManager.h"
#include "engine/Application.h"
#include "engine/Device/Input.h"
#include "engine/Scene.h"
#include "engine/Ui/Touch.h"
#include "frontend/hud/HudState.h"
#include "frontend/kit/Screen.h"
#include "frontend/publisher/WebView.h"
#include "frontend/quests/QuestState.h"
#include "frontend/shell/ProjectEnvironments.h"
#include "frontend/tools/HUDFPS.h"
#include "frontend/windows/UIGlobal.h"

using engine::Key, engine::Keys::WentDown;
using Kind = engine::Application::PlatformKind;

namespace {

constexpr float kHeldFor = 3;

class DeveloperKeys final : public engine::Component {
  void Update() override {
    if (!ProjectEnvironments::EnableCheatUI || (questState().selectDialogIndex != -1 && !IsChoosing())) return;
    if (engine::Application::Platform == Kind::Editor) {
      if (WentDown(Key::F4)) CheatOn(!CheatOn());
      if (WentDown(Key::F3)) Open("Option");
      if (WentDown(Key::F5)) WebViewPopup("Login_Notice");
      if (WentDown(Key::F12)) HUDFPS::Toggle();
    } else if (engine::Application::Platform == Kind::Phone) {
      const bool areThree = std::ranges::count_if(engine::Touches::All(), [](const auto& touch) { return touch.Finger >= 0; }) == 3;
      // Any other number of fingers, a fourth one too, starts the wait anew. With frames of 0.5 s
      // it stands at 0 after six, and the seventh brings the button, which nothing here takes away
      // again.
      cheatTime_ = areThree ? cheatTime_ - engine::Time::deltaTime() : kHeldFor;
      if (cheatTime_ < 0) hudState().cheatBtnOn = true;
    }
  }

  // The number keys choose an answer while a dialogue asks for one.
  static bool IsChoosing() {
    // Only the first task counts, and it must be a running dialogue whose row offers at least one
    // answer.
    const auto task = client().TaskManager->First();
    if (!task || task->type != ClientLib::TaskType::Dialog || task->state != ClientLib::TaskState::Process) return false;
    const auto row = IES::IESTableManager::GetClass("DIALOG", task->name);
    return row && row->ContainsKey("SelectDialog1");
  }

  float cheatTime_ = kHeldFor;
};

}  // namespace

namespace Kv7Command {

// Call it once: two such objects would both answer F4, and the second would undo what the first
// did.
void Listen() {
  engine::GameObject& object = engine::GameObject::Create("Kv7Command");
  object.SurvivesSceneChange = true;
  object.AddComponent<DeveloperKeys>();
}

void MoveZone(int32_t zoneID) { ReqCheatMoveZone(client(), zoneID); }
void CHAT(const Str& message) { ReqZoneChat(client(), 0, message); }

}  // namespace Kv7Command
