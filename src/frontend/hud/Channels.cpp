// Where the player is, and the channels of that zone: other people's, and one of his own.
#include <cmath>
#include <utility>

#include "client/Quests/CurrentQuest.h"
#include "client/Quests/ProgressChecker.h"
#include "client/Quests/ProgressCheckers.h"
#include "client/Quests/QuestLog.h"
#include "client/Session/Client.h"
#include "client/Session/ZoneConnections.h"
#include "client/World/FieldMap.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "engine/Tween.h"
#include "frontend/field/ZoneBuilder.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/quests/HudQuests.h"
#include "frontend/quests/QuestState.h"
#include "frontend/session/SessionState.h"
#include "frontend/shell/GameManager.h"
#include "frontend/windows/OpenUI.h"
#include "frontend/windows/UIEvents.h"
#include "frontend/windows/UIGlobal.h"
#include "frontend/windows/ZoneLoading.h"
#include "rules/ServiceCommon/Channel.h"

using IES::IESTableManager::GetClass, ServiceCommon::SimpleChannelInfo, ServiceCommon::ChannelStatus;

namespace {

// Under the minimap.

struct UIElement_ServerState final : UIElement, Hears<UIEvent_SetDungeonName>, Hears<UIEvent_SetChannelIndex> {
  Use<GameObject> obj_channel;
  Use<Label> label_ZoneName, label_ChannelName;
  FIELDS(obj_channel, label_ZoneName, label_ChannelName)

  void On(const UIEvent_SetDungeonName& event) override { SetDungeonName(event.dungeonId); }
  void On(const UIEvent_SetChannelIndex& event) override {
    // In his own channel the index doesn't matter: obj_channel is shown with its own text even for
    // -1. Elsewhere a negative index hides it.
    const bool isOwn = client().IsConnectLocalServer();
    SetActive(obj_channel, isOwn || event.serverIndex >= 0);
    SetLabelText(label_ChannelName, isOwn ? Text(1257) : event.serverIndex < 0 ? Text(503) : Str(Format("CH. {0}", event.serverIndex)));
  }

  void OnClick_Channel() {
    const auto& map = client().CurrentFieldMap;
    if (!map) return;
    // Tested before the dungeon, so a map that is both gets the toast with its own name.
    if (map->GetStringOrDefault("ChannelType") == "PrivateOnly") return Toast(Format("{0} {1}", IES::GetName(*map), Text(1760)));
    if (map->IsDungeon()) return Toast(Text(1380));
    Open("ChannelList");
  }
  ACTIONS(OnClick_Channel)

 private:
  // Run at once, so that the names don't wait for the next frame.
  void OnShown() override { Update(); }
  void Update() override {
    const Str zone = ZoneBuilder::ZoneClassName();
    const auto& map = client().CurrentFieldMap;
    // 0 means no dungeon: outside an instance zone, or as long as there is no map.
    const int32_t dungeon = ZoneBuilder::IsInstanceZone() && map ? map->DungeonClassId : 0;
    const bool isNewZone = !(std::exchange(shownZone_, zone) == zone);
    if (isNewZone) {
      On(UIEvent_SetChannelIndex{-1});  // until the list has come; the own one is known without
      GameManager::ToDoChannelInfoUpdate();
    }
    // Which dungeon it is may be known later than the zone.
    const bool isNewDungeon = std::exchange(shownDungeon_, dungeon) != dungeon;
    // Both values were stored above before this test, so neither change is missed or seen twice. A
    // dungeon id going from 0 to 12 in the same zone sets the name again but doesn't ask for the
    // channels again.
    if (!isNewZone && !isNewDungeon) return;
    SetLabelText(label_ZoneName, ZoneBuilder::ZoneName());
    // Comes after the zone's name, which stays if the dungeon or its entrance row is missing.
    if (dungeon != 0) SetDungeonName(dungeon);
  }
  void SetDungeonName(int32_t dungeonId) {
    const auto dungeon = GetClass("Dungeon", dungeonId);
    const auto entrance = dungeon ? GetClass("DungeonEntranceInfo", dungeon->ClassName()) : nullptr;
    if (entrance) SetLabelText(label_ZoneName, IES::GetName(*entrance));
  }
  Str shownZone_ = "";
  int32_t shownDungeon_ = 0;
};
LAYOUT_CLASS(UIElement_ServerState);

// The list

struct Slot_Channel final : Slot {
  Use<Sprite> Sprite_Current;
  Use<Label> Label_Name;
  FIELDS(Sprite_Current, Label_Name)

  Func<void()> Choose;
  void OnClick_SelectChannel() {
    if (Choose) Choose();
  }
  ACTIONS(OnClick_SelectChannel)

  void Set(const Str& name, bool isCurrent, Func<void()> choose) {
    SetActive(Sprite_Current, isCurrent);
    SetLabelText(Label_Name, isCurrent ? Format("[f2eae5]{0} ({1})[-]", name, Text(1538)) : Format("[c4bdb9]{0}[-]", name));
    // The current channel gets no action, so a tap on it does nothing.
    Choose = isCurrent ? Func<void()>() : choose;
  }
};

struct UIElement_Channel final : UIElement, Hears<UIEvent_ChannelEvent> {
  static inline Seq<SimpleChannelInfo> channelList{empty};  // the newest one, also of the time before the screen was made
  Rows<Slot_Channel> grid;
  Use<engine::ScrollView> scrollView;
  Use<engine::Tween> tweenScale;
  FIELDS(grid, scrollView, tweenScale)

  UIElement_Channel() { tutorialType = Tutorial::Channel; }

  void On(const UIEvent_ChannelEvent& event) override {
    channelList = event.serverList;
    Draw();
  }
  static void OnClick_Close() { UIGlobal::CloseWindow("UIWindow_Channel"); }
  ACTIONS(OnClick_Close)

 private:
  void OnShown() override {
    Draw();
    tweenScale->Play();
    tweenScale->Reset();
  }

  // The player's own, then the public ones.
  void Draw() {
    const auto zone = ZoneBuilder::IsInstanceZone() ? GetClass("Zone", client().ZoneId()) : nullptr;
    const Str prefix = zone ? Str(Format("{0}-", IES::GetName(*zone))) : Str("");
    // A row made here for the player's own channel, from its code alone, goes first; those of
    // channelList follow in their order.
    std::vector<SimpleChannelInfo> channels{{ServiceCommon::ChannelCodeParser::ParseLocal(client().ZoneId())}};
    channels.insert(channels.end(), channelList.begin(), channelList.end());
    int32_t number = 0;
    grid.Fill(channels, [&](Slot_Channel& slot, const SimpleChannelInfo& channel) {
      const int32_t status = channel.Status == ChannelStatus::Open ? 792 : channel.Status == ChannelStatus::Max_ClientCount ? 1403 : 1489;
      // Numbers are places in the list, not channel codes: the third row, in a zone without a
      // prefix, reads 2, then Text(791), then the status in brackets.
      const Str name = number == 0 ? Text(752) : Str(Format("{0}{1}{2}({3})", prefix, number, Text(791), Text(status)));
      // The increment sits in the test, so it runs once per row, after the name has used the
      // number. Row 0 gets the empty code that GoTo reads as the player's own.
      const Str code = number++ == 0 ? Str("") : channel.ChannelCode;
      // Compares the real code, not the emptied one, so the player's own row can be the current
      // one too.
      slot.Set(name, channel.ChannelCode == client().ChannelCode, IfAlive([this, code] {
                 Ask(Question{.Message = Text(1539), .Buttons = {{Text(269)}, {Text(311), [this, code] { GoTo(code); }}}});
               }));
    });
    if (scrollView) scrollView->ToStart();
  }

  // Empty: the player's own.
  void GoTo(const Str& code) {
    CaptureLoadingTipInfo();
    if (code.empty()) {
      Toast(Text(755));
      ClientLib::PublicToLocal(client());
    } else {
      ClientLib::MoveToChannel(client(), client().Player->Name, code);
      // Cleared so that a later ToOwn doesn't pick this quest up.
      questState().selectedQuest = nullptr;
    }
    OnClick_Close();
  }
};
SCREEN(UIElement_Channel, "ChannelList", "UIWindow_Channel");

struct UIWindow_Channel final : UIWindow {
 private:
  // Asks for a fresh list when the window shows; until it comes, the screen draws the last one it
  // was told.
  void OnShowWindow() override { GameManager::ToDoChannelInfoUpdate(); }
};
WINDOW(UIWindow_Channel, Normal);

// A quest, or the way back from it, leads elsewhere: the player sees it coming.
struct UIElement_ChangeLocalChannel final : SystemPopup {
  static constexpr Place kPlace{.Name = "ChangeLocalChannel", .OnBack = Back::Blocked};
  static constexpr float kSeconds = 3;
  Use<Label> label_desc;
  Use<engine::Bar> bar{"_window/bar"};
  FIELDS(label_desc, bar)

  void Start(bool isLocal) {
    isLocal_ = isLocal;
    left_ = kSeconds;
    Show();
    Draw();
  }

 private:
  void Update() override {
    left_ -= engine::Time::deltaTime();
    if (left_ > 0) return Draw();
    Close();
    isLocal_ ? ToOwn() : ToPublic();
  }
  void Draw() const {
    // Rounded up: 3 at the start, still 1 with 0.2 s left, and never 0, as Draw isn't called once
    // the time is used up. The bar grows meanwhile: 1.5 s left gives 1 - 1.5 / 3 = 0.5.
    SetLabelText(label_desc, Text(isLocal_ ? 1835 : 1836, static_cast<int32_t>(std::ceil(left_))));
    bar->Fill = 1 - left_ / kSeconds;
  }

  // The quest that is played there goes on once the player has come.
  static void ToOwn() {
    auto& state = questState();
    // Taken out and cleared in one step, so it serves one move. Without a selected quest the
    // current one is used, and without either PrivateChannelOnlyQuest keeps its old value.
    auto quest = std::exchange(state.selectedQuest, nullptr);
    if (!quest) quest = CurrentQuestRow();
    if (quest) {
      // Where the quest has a root checker, that one's class name is noted instead of the quest's
      // own.
      const auto root = GetRootProgressChecker(client(), quest->Idspace(), quest->ClassId());
      state.PrivateChannelOnlyQuest = root ? root->ClassName() : quest->ClassName();
    }
    CaptureLoadingTipInfo();
    ClientLib::PublicToLocal(client());
  }
  static void ToPublic() {
    CaptureLoadingTipInfo();
    ClientLib::LocalToPublic(client());
  }

  bool isLocal_ = false;
  float left_ = 0;
};

}  // namespace

void kit::ChangeLocalChannel(bool isLocal) { Popup<UIElement_ChangeLocalChannel>().Start(isLocal); }
