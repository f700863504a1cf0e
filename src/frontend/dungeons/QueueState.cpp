#include "frontend/dungeons/QueueState.h"

#include <cmath>

#include "client/Matching/MatchingOperations.h"
#include "client/Session/Client.h"
#include "client/World/FieldMap.h"
#include "client/World/FieldObject.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "engine/Device/Device.h"
#include "engine/Log.h"
#include "foundation/Logger/Log.h"
#include "foundation/Stowlet/Kv7InternalStorage.h"
#include "frontend/assets/Icons.h"
#include "frontend/dungeons/DungeonState.h"
#include "frontend/field/ZoneBuilder.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Tables.h"
#include "frontend/session/Events.h"
#include "frontend/windows/UIGlobal.h"

using namespace ClientLib::Matching;

namespace {

constexpr int32_t kSeconds = 180;

// A player who has been found, or a place that is still free.
struct MatchingMember final : Slot {
  Use<GameObject> Info, Empty, Host;
  Use<Label> Label_MemberName, Label_MemberLevel, Label_MemberCombat;
  Use<engine::Texture> Texture_MemberJobIcon;
  FIELDS(Info, Empty, Host, Label_MemberName, Label_MemberLevel, Label_MemberCombat, Texture_MemberJobIcon)

  void Init(const MatchUpdateMessage::Member* member) {
    ShowOnly(member ? 0 : 1, Info, Empty);
    if (!member) return;
    SetActive(Host, member->Host);
    SetLabelText(Label_MemberName, Format("{0}({1})", member->FamilyName, member->LastCharName));
    SetLabelText(Label_MemberLevel, Format("Lv.{0}", member->LastCharLevel));
    SetLabelText(Label_MemberCombat, Format("{0}", member->LastCombatPower));
    SetBaseJobIcon(Texture_MemberJobIcon, member->LastCharJobId);
  }
};

// Moves what it is a part of.
struct DragArea final : View, engine::Touchable {
  bool Dragged(engine::Vector2 step) override {
    GameObject& panel = *Object().Parent();
    panel.LocalPosition = panel.LocalPosition + engine::Vector3{step.x, step.y, 0};
    return true;
  }
};
LAYOUT_CLASS(DragArea);

// Beside the field's map, also while the panel is out of the way.
struct UIElement_MatchingMinimize final : UIElement {
  Use<Label> Label_DungeonName, Label_MemberCount, Label_s_time;
  FIELDS(Label_DungeonName, Label_MemberCount, Label_s_time)

  void OnClick_MatchingMaximize();
  ACTIONS(OnClick_MatchingMaximize)
  bool CloseCheck() override { return false; }
};
LAYOUT_CLASS(UIElement_MatchingMinimize);

struct UIWindow_QueueState final : UIWindow {
  UIWindow_QueueState() { Depth = 10; }  // over the quests

  Use<GameObject> dungeonMatchingObj, go_matchingKeyword, TestEntranceUI;
  Use<Label> label_dungeonName, label_remainTime, label_matchingKeyword;
  engine::Uses<MatchingMember, 5> MatchingMembers;
  Use<engine::Table> ButtonTable;
  FIELDS(dungeonMatchingObj, go_matchingKeyword, TestEntranceUI, label_dungeonName, label_remainTime, label_matchingKeyword,
         MatchingMembers, ButtonTable)

  void OnClick_MatchingCancel() { MatchingCancel("cancel button"); }
  void OnClick_StartDungeon() { client().Matching->Service().ReqCheat(Format("@@matching success {0}", matchingQId_)); }
  void MatchingMinimize() { SetActive(dungeonMatchingObj, false); }
  void OnClick_MatchingKeywordCopyToClipboard() { engine::Device::Clipboard(dungeonState().MatchingKeyword); }
  ACTIONS(OnClick_MatchingCancel, OnClick_StartDungeon, MatchingMinimize, OnClick_MatchingKeywordCopyToClipboard)

  void MatchingMaximize() {
    const Str& keyword = dungeonState().MatchingKeyword;
    SetActive(dungeonMatchingObj, true);
    const bool isTest = ClientLib::Globals::Stowlet().GetBoolByGlobal(kTestEntrances, false);
    SetActive(TestEntranceUI, isTest || !keyword.empty());
    SetActive(go_matchingKeyword, !keyword.empty());
    SetLabelText(label_matchingKeyword, keyword);
    if (ButtonTable) ButtonTable->Reposition();
  }

  void OnMatchingEnd() {
    dungeonState().isQueueing = false;
    matchingQId_ = -1;
    SetActive(dungeonMatchingObj, false);
    if (const auto small = Minimized()) small->Object().Active(false);
  }

 private:
  double end_ = 0;  // in real time
  int32_t matchingQId_ = -1, shownSeconds_ = 0;
  Subscription messages_, sessionEnds_;

  void Awake() override {
    SetActive(dungeonMatchingObj, false);
    messages_ = client().Matching->Service().OnMatchingMessage.Subscribe(
        [this](MatchingMessage type, const IMatchMessage* message) { OnMatchingMessage(type, message); });
    sessionEnds_ = SessionEnds.Subscribe([] {
      if (dungeonState().isQueueing) MatchingCancel("restart");
    });
  }

  static Ptr<UIElement_MatchingMinimize> Minimized() {
    const auto window = UIGlobal::FindWindow("UIWindow_MainUI");
    const auto found =
        window ? window->Object().GetComponentsBelow<UIElement_MatchingMinimize>() : std::vector<UIElement_MatchingMinimize*>();
    return found.empty() ? nullptr : found[0];
  }

  void OnMatchingMessage(MatchingMessage type, const IMatchMessage* message) {
    using enum MatchingMessage;
    switch (type) {
      case MATCH_START:
        return Begin(*static_cast<const MatchStartMessage*>(message));
      case MATCH_UPDATE:
        return Show(static_cast<const MatchUpdateMessage*>(message)->Members);
      case MATCH_CANCEL:
        OnMatchingEnd();
        return Confirm(kit::Text(1551));
      case MATCH_ERROR:
        if (static_cast<const MatchErrorMessage*>(message)->ErrorCode == MatchErrorMessage::EErrorCode::Disconnecting)
          Confirm(Format("{0}\n{1}", kit::Text(1406), kit::Text(1407)));
        return;
      case MATCH_SUCCESS:
        return OnMatchingEnd();
    }
    engine::Log::Error(Format("Unknown MatchingMessage Type : {0}", type));
  }

  void Begin(const MatchStartMessage& message) {
    if (!message.IsSuccess) return Confirm(kit::Text(1409));
    const auto& map = client().CurrentFieldMap;
    const bool isInDungeon = map && map->IsDungeon();
    if (!ZoneBuilder::IsReady() || !map || isInDungeon)
      return Logger::Log::Warn("UIWindow_QueueState", "The search isn't shown: ready {0}, in a dungeon {1}", ZoneBuilder::IsReady(),
                               isInDungeon);
    UIGlobal::CloseWindow("UIWindow_ContentView", {.IsForced = true, .FindsAll = true});
    const auto dungeon = FindRow("Dungeon", message.DungeonID);
    const Str name = dungeon ? IES::GetName(*dungeon) : Str("");
    matchingQId_ = message.MatchingQId;
    SetLabelText(label_dungeonName, name);
    if (const auto small = Minimized()) {
      small->Object().Active(true);
      SetLabelText(small->Label_DungeonName, name);
    }
    if (std::exchange(dungeonState().isQueueing, true)) return;
    end_ = engine::Time::realtime() + kSeconds;
    Show({});
    MatchingMaximize();
  }
  void Show(const Seq<MatchUpdateMessage::Member>& members) {
    for (size_t i = 0; i < MatchingMembers.size(); ++i) MatchingMembers[i]->Init(i < members.size() ? &members[i] : nullptr);
    if (const auto small = Minimized()) SetLabelText(small->Label_MemberCount, Format("{0} / 5", members.size()));
  }

  void Update() override {
    if (!dungeonState().isQueueing) return;
    const double left = end_ - engine::Time::realtime();
    if (left <= 0) return ::MatchingCancel("timeout");
    if (client().Player && !client().Player->IsAlive()) return ::MatchingCancel("dead");
    const auto seconds = static_cast<int32_t>(std::ceil(left));
    if (std::exchange(shownSeconds_, seconds) == seconds) return;
    const Str time = kit::Text(577, seconds);
    SetLabelText(label_remainTime, time);
    if (const auto small = Minimized()) SetLabelText(small->Label_s_time, time);
  }
};
WINDOW(UIWindow_QueueState, MainUI);

void UIElement_MatchingMinimize::OnClick_MatchingMaximize() {
  if (const auto window = UIGlobal::FindWindow<UIWindow_QueueState>()) window->MatchingMaximize();
}

}  // namespace

void MatchingCancel(const Str& reason) {
  Logger::Log::Info("UIWindow_QueueState", "Matching Canceled - {0}", reason);
  CancelMatching(client());
  if (const auto window = UIGlobal::FindWindow<UIWindow_QueueState>()) window->OnMatchingEnd();
}
