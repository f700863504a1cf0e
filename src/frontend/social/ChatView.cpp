// Chat: a line of what is new over the field, and all of it once it is opened.
#include <algorithm>

#include "base/Text.h"
#include "client/Account/CharacterInstances.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/FamilyInventories.h"
#include "client/Account/ItemInventory.h"
#include "client/Chat/ChatOperations.h"
#include "client/Control/AutoMode.h"
#include "client/Control/Movement.h"
#include "client/Session/Client.h"
#include "client/Session/PlayerRequests.h"
#include "client/Session/ZoneRequests.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTable.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "frontend/actors/Actor.h"
#include "frontend/actors/Poses.h"
#include "frontend/assets/Icons.h"
#include "frontend/field/Agent.h"
#include "frontend/field/FieldObjectGenerator.h"
#include "frontend/hud/HudState.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/FixedTabs.h"
#include "frontend/publisher/Publisher.h"
#include "frontend/publisher/WebView.h"
#include "frontend/rules/Names.h"
#include "frontend/session/Events.h"
#include "frontend/social/ChatBoard.h"
#include "frontend/social/ChatRooms.h"
#include "frontend/widgets/Emoticon.h"
#include "frontend/windows/UIEvents.h"
#include "frontend/windows/UIGlobal.h"
#include "wire/Packet/Message/Social.h"

using ChatService::Interface::EChannelType, IES::IESTableManager::GetTable;

namespace {

constexpr char kWindow[] = "UIWindow_Chat";

using engine::TextLines;
LAYOUT_CLASS(TextLines);

// Always there in the field.
struct UIElement_Chat final : UIElement {
  Use<engine::TextLines> TextList_Chat;
  Use<GameObject> Sprite_Unread;
  FIELDS(TextList_Chat, Sprite_Unread)

  static void OnClick_ChatOn() {
    Open("ChatMainDisplay");
    for (const char* window : {"UIWindow_Menu", "UIWindow_DailyQuest", "UIWindow_GameEvent"})
      if (UIGlobal::IsOpen(window)) UIGlobal::CloseWindow(window);
  }
  ACTIONS(OnClick_ChatOn)

 private:
  static constexpr float kPoll = 1;  // seconds between two looks at what is new

  void OnShown() override {
    Listen(ChatLog::OnNewLine, [this](CHATGROUP group, const ChatMsg& line) { Tell(group, line); });
  }
  void Update() override {
    wait_ -= engine::Time::deltaTime();
    SetActive(Sprite_Unread, ChatLog::newDirectMsgCount > 0);
    SetActive(TextList_Chat, ChatLog::Shown == CHATGROUP::NONE);
    if (wait_ > 0) return;
    wait_ = kPoll;
    // Each entry into the world brings a new one, without handlers.
    const auto& chat = client().Chat->Service();
    if (chat && !chat->PopUpAction) {
      chat->SaveLine(10);
      HearChatRooms(*chat);
    }
    ChatLog::Poll();
  }

  void Tell(CHATGROUP group, const ChatMsg& line) {
    if (group == CHATGROUP::DIRECTCHAT && ChatLog::Shown != group) ++ChatLog::newDirectMsgCount;
    const Str text = Literal(ParseEmoticon(line.Msg).Text);
    if (text.empty()) return;
    if (group == CHATGROUP::GLOBAL) hudState().chatDisplayList.push_back(Format("{0}[2aff00] [ {1} ] [-]", text, line.SenderName));
    const Str prefix = Trim(ParseToChatPrefix(line.ChatType));
    TextList_Chat->Add(line.SenderName.empty() ? Format("[{0}] {1}", prefix, line.Msg)
                                               : Format("[{0}] {1} : {2}", prefix, line.SenderName, text));
  }

  float wait_ = 0;
};
LAYOUT_CLASS(UIElement_Chat);

struct Slot_ChatChoice final : Slot {
  Use<Label> Label_Name;
  FIELDS(Label_Name)

  Func<void()> Choose;
  void OnClick_Choice() { Choose(); }
  ACTIONS(OnClick_Choice)
};

struct Slot_ChatPose final : Slot {
  Use<Sprite> Sprite_Icon;
  FIELDS(Sprite_Icon)

  Func<void()> Choose;
  void OnClick_Choice() { Choose(); }
  ACTIONS(OnClick_Choice)
};

// The hero strikes them for the player alone, or, from the chat, for all who see him.
struct UIElement_Pose final : View {
  Use<engine::ScrollView> ScrollView_Pose;
  Rows<Slot_ChatPose> Grid_Pose;
  FIELDS(ScrollView_Pose, Grid_Pose)

  bool IsForAll = false;

 private:
  void OnShown() override {
    Draw();
    ScrollView_Pose->ToStart();
    const auto draw = [this](const auto&...) { isOld_ = true; };
    Listen(client().FamilyData->BuffInventory->OnAddBuff, draw);
    Listen(client().FamilyData->BuffInventory->OnRemoveBuff, draw);
    Listen(InventoryChangedEventHandler, draw);
  }
  void Update() override {
    if (std::exchange(isOld_, false)) Draw();
  }
  void Draw() {
    Grid_Pose.Fill(UsablePoses(), [this](Slot_ChatPose& slot, const Ptr<IES::IESClass>& pose) {
      slot.Sprite_Icon->Name = pose->GetStringOrDefault("Icon");
      slot.Choose = [this, pose] { Strike(pose); };
    });
  }
  void Strike(const Ptr<IES::IESClass>& pose) const {
    if (!IsForAll) {
      const auto agent = FieldObjectGenerator::GetPlayerAgent();
      if (agent && agent->actor) agent->actor->PlayEmotion(pose);
      return;
    }
    client().AutoPlay->Stop();
    client().Movement->Stop();
    ReqEmotion(client(), pose->ClassId());
  }
  bool isOld_ = false;
};
LAYOUT_CLASS(UIElement_Pose);

// Of each tab, whose name ends with the key: "Tab_World".
struct Kind {
  std::string_view Key;
  CHATGROUP Group;
  EChatType Type;
};
constexpr Kind kKinds[] = {{"World", CHATGROUP::GLOBAL, EChatType::World},       {"Zone", CHATGROUP::ZONE, EChatType::Zone},
                           {"Guild", CHATGROUP::GUILD, EChatType::Guild},        {"Channel", CHATGROUP::CHANNEL, EChatType::Channel},
                           {"Direct", CHATGROUP::DIRECTCHAT, EChatType::Direct}, {"ChatRoom", CHATGROUP::CHATROOM, EChatType::Room},
                           {"System", CHATGROUP::SYSTEM, EChatType::System}};

struct UIElement_ChatMainDisplay final : UIElement, Hears<UIEvent_EmoticonEvent> {
  UIElement_ChatMainDisplay() { TakesTouches = false; }  // one can talk and walk
  static constexpr int32_t kLongest = 100;
  static constexpr char kHelp[] = "Guide_Chatting";
  engine::Uses<Slot_Tab, 7> tabs;
  Use<UIElement_ChatBoard> Board;
  Use<GameObject> InputPanel, Panel_Direct, Panel_Channel, ChatRoom, Sprite_PoseActive, Btn_Channel, Btn_Help, Sprite_Unread;
  Use<UIElement_Pose> Panel_Pose;
  Use<Label> Label_Channel, Label_Category, Label_Unread, Label_DirectTarget;
  Use<Input> Input_Chat;
  Use<engine::ScrollView> ScrollView_Channel;
  Rows<Slot_ChatChoice> Grid_Channel;
  FIELDS(tabs, Board, InputPanel, Panel_Direct, Panel_Channel, Panel_Pose, ChatRoom, Sprite_PoseActive, Btn_Channel, Btn_Help,
         Sprite_Unread, Label_Channel, Label_Category, Label_Unread, Label_DirectTarget, Input_Chat, ScrollView_Channel, Grid_Channel)

  // A second picture takes the place of the first.
  void On(const UIEvent_EmoticonEvent& event) override {
    Input_Chat->Change(Format("{0}:{1}", event.EmoticonStr, ParseEmoticon(Input_Chat->Value).Text));
  }

  void OnClick_InputChat() {
    const Str text = Input_Chat->Value;
    if (!IsNullOrWhiteSpace(text) && Send(text)) Input_Chat->Change("");
    Input_Chat->Focus(true);
  }
  void OnClick_OpenEmoticonPopup() { Open("EmoticonPopup", {.HidesPrevious = false}); }
  void OnClick_Pose() { ShowBeside(&Panel_Pose->Object()); }
  void OnClick_ChatRoom() { ShowBeside(ChatRoom.get()); }
  void OnClick_ShowChannel() {
    const auto& channels = ChatOf(client()).CurrentPublicChannels;
    if (channels.empty()) return Toast(Text(2124));
    ShowBeside(Panel_Channel.get());
    Grid_Channel.Fill(channels, [this](Slot_ChatChoice& slot, int32_t channel) {
      SetLabelText(slot.Label_Name, Text(1457, channel));
      slot.Choose = [this, channel] {
        SetActive(Panel_Channel, false);
        ReqChatChangePublicChannel(client(), channel);
      };
    });
    ScrollView_Channel->ToStart();
  }
  void OnClick_CloseChannel() { SetActive(Panel_Channel, false); }
  static void OnClick_HelpIcon() { WebViewPopup(kHelp); }
  void OnClick_ChatOff() { Close(); }
  ACTIONS(OnClick_InputChat, OnClick_OpenEmoticonPopup, OnClick_Pose, OnClick_ChatRoom, OnClick_ShowChannel, OnClick_CloseChannel,
          OnClick_HelpIcon, OnClick_ChatOff)

 private:
  void Awake() override {
    LimitTextLength(*Input_Chat, kLongest);
    Panel_Pose->IsForAll = true;
    // Also a line that wasn't written to him alone: else there would be nobody to begin with.
    Board->Clicked = IfAlive([this](const Str& sender) { SetLabelText(Label_DirectTarget, sender); });
    Input_Chat->OnSubmit = IfAlive([this] { OnClick_InputChat(); });
    WhenChosen(tabs, IfAlive([this](size_t tab) { ChooseTab(tabs[tab]->Object().Name); }));
  }
  void OnShown() override {
    SetActive(Btn_Help, HasWebView(kHelp));
    ShowBeside({});
    Choose(*kind_);
    Listen(ChatLog::OnNewLine, [this](CHATGROUP group, const ChatMsg& line) {
      if (group == ChatLog::Shown) Board->Add(line);
    });
  }
  void OnHidden() override { ChatLog::Shown = CHATGROUP::NONE; }
  void OnClose() override { UIGlobal::CloseElement(kWindow, "EmoticonPopup"); }
  void Update() override {
    SetLabelText(Label_Channel, Text(1457, CurrentChannel(client())));
    SetActive(Sprite_Unread, ChatLog::newDirectMsgCount > 0);
    SetLabelText(Label_Unread, ChatLog::newDirectMsgCount);
    SetActive(Sprite_PoseActive, Panel_Pose->Object().Active());
  }

  // Only one panel is open at a time. If this one was open, it closes.
  void ShowBeside(Ptr<GameObject> panel) {
    const bool wasShown = panel && panel->Active();
    for (const Ptr<GameObject> each : {Panel_Channel.get(), &Panel_Pose->Object(), ChatRoom.get()})
      SetActive(each, each == panel && !wasShown);
  }

  void ChooseTab(const Str& name) {
    const auto* kind = std::ranges::find(kKinds, Split(name, '_').back(), &Kind::Key);
    if (kind != std::end(kKinds)) Choose(*kind);
  }
  void Choose(const Kind& kind) {
    kind_ = &kind;
    const CHATGROUP group = kind.Group;
    SetLabelText(Label_Category, ParseToChatPrefix(kind.Type));
    SetActive(Board, group != CHATGROUP::CHATROOM);  // the room itself shows what is said there
    SetActive(Btn_Channel, group == CHATGROUP::GLOBAL);
    SetActive(Panel_Direct, group == CHATGROUP::DIRECTCHAT);
    SetActive(InputPanel, group != CHATGROUP::SYSTEM);
    ChatLog::Shown = CHATGROUP::NONE;  // what is new comes with all the others
    ChatLog::Poll();
    ChatLog::Shown = group;
    if (group == CHATGROUP::DIRECTCHAT) ChatLog::newDirectMsgCount = 0;
    Board->Set(ChatLog::LinesOf(group));
  }

  static bool Offline() { return Toast(Text(2190)), false; }
  // False if the text stays in the input.
  bool Send(const Str& text) {
    const Str& target = Label_DirectTarget->Text;
    switch (kind_->Group) {
      case CHATGROUP::GLOBAL:
        if (!ReqChatChat(client(), EChannelType::World, text)) return Offline();
        ZqxLogUser_Char_Chat("World", text);
        break;
      case CHATGROUP::ZONE:
        if (client().IsDungeon()) {
          Confirm(Format("{0}\n{1}", Text(1584), Text(1585)));
        } else {
          if (!ReqChatChat(client(), EChannelType::Zone, text)) return Offline();
          ZqxLogUser_Char_Chat("Zone", text);
        }
        break;
      case CHATGROUP::GUILD:
        if (client().FamilyData->Guild.Name.empty())
          Board->Add({.ChatType = EChatType::Guild, .SenderName = Text(605), .Msg = Text(1355), .ReceiveTime = DateTime::Now()});
        else if (!ReqChatChat(client(), EChannelType::Guild, text))
          return Offline();
        break;
      case CHATGROUP::CHATROOM:
        if (!ReqChatRoomChat(client(), text)) return Offline();
        break;
      case CHATGROUP::CHANNEL:
        ReqZoneChat(client(), static_cast<int32_t>(Packet::Message::PKS_CZ_CHAT::GROUP::CHANNEL), text);
        ZqxLogUser_Char_Chat("Channel", text);
        break;
      case CHATGROUP::DIRECTCHAT:
        if (target.empty()) return Warn(Text(2161)), false;  // he has chosen nobody yet
        if (target == client().FamilyData->FamilyName) return Warn(Text(2151)), false;
        if (!ReqChatDirectChat(client(), target, text)) return Offline();
        break;
      default:
        return false;
    }
    return true;
  }

  const Kind* kind_ = &kKinds[0];
};
SCREEN(UIElement_ChatMainDisplay, "ChatMainDisplay", "UIWindow_Chat");

// Pictures to say something with.

struct UISlot_EmoticonButton final : Slot {
  Use<engine::Texture> texture;
  FIELDS(texture)

  void Init(const Ptr<IES::IESClass>& emoticon) {
    name_ = emoticon->ClassName();
    RequestTexture("ui/emoticon/", emoticon->GetStringOrDefault("TextureName"), texture);
  }
  void OnClick_Button() {
    Broadcast(UIEvent_EmoticonEvent{name_});
    UIGlobal::CloseElement(kWindow, "EmoticonPopup");
  }
  ACTIONS(OnClick_Button)

 private:
  Str name_ = "";
};

struct UIElement_EmoticonPopup final : UIElement {
  Use<engine::ScrollView> ScrollView;
  Rows<UISlot_EmoticonButton> Grid;
  FIELDS(ScrollView, Grid)

  void OnClick_CloseSelf() { Close(); }
  ACTIONS(OnClick_CloseSelf)

 private:
  void OnShown() override {
    if (IES::IESTableManager::Contains("Emoticon"))
      Grid.Fill(IES::IESTableManager::GetByCategory("Emoticon", "DefaultEmoticon"), &UISlot_EmoticonButton::Init);
    ScrollView->ToStart();
  }
};
SCREEN(UIElement_EmoticonPopup, "EmoticonPopup", "UIWindow_Chat");

}  // namespace
