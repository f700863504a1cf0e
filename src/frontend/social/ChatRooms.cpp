/*
 * Lets the player find, create and enter chat rooms, talk in them and invite friends. The buttons
 * mostly just send requests; what comes of them is seen in Update, which watches the chat client
 * for entering or leaving, new lines and changed rooms, and redraws from its data. RepeatLock
 * slows down loading, chatting and inviting. HearChatRooms is separate from the screen: it gives
 * the chat client the popups for messages and for questions from others.
 */
#include "frontend/social/ChatRooms.h"

#include <algorithm>

#include "base/Numbers.h"
#include "base/Text.h"
#include "client/Account/FamilyInfo.h"
#include "client/Chat/ChatOperations.h"
#include "client/Session/Client.h"
#include "client/Web/FriendRequests.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Screen.h"
#include "frontend/rules/Names.h"
#include "frontend/widgets/Emoticon.h"

using ClientLib::Chat::Structures::ChatMessage, ClientLib::Chat::Structures::Room;

namespace {

// Keeps the player from repeating something too fast: some quick repeats are free, after more of them he is warned.
struct RepeatLock {
  // Warn is a refusal too, one that the player should be told about.
  enum class Answer : uint8_t { Yes, No, Warn };
  double Seconds;
  // Free is how many quick repeats pass; WarnFrom is the count from which a refusal becomes a
  // warning.
  int32_t Free, WarnFrom;

  // A try counts as quick within Seconds of the last one that passed; refused tries don't move
  // that time. With {3, 3, 4}, three quick repeats pass, and the fourth is warned and sets the
  // count back to 0. With {2, 0, 4}, the first three quick repeats are refused silently, and the
  // fourth and later ones warn until two seconds have passed since the last success.
  Answer Try() {
    const double now = engine::Time::realtime();
    if (now - last_ >= Seconds) {
      count_ = 0;
    } else if (++count_ > Free) {
      const bool warns = count_ >= WarnFrom;
      if (Free > 0) count_ = 0;
      return warns ? Answer::Warn : Answer::No;
    }
    last_ = now;
    return Answer::Yes;
  }

  // So far back that the very first try is never a quick one.
  double last_ = -1e9;
  int32_t count_ = 0;
};

struct Slot_ChatRoom final : Slot {
  Use<Sprite> sprite_lock;
  Use<Label> label_name;
  Use<Button> button_enter;
  FIELDS(sprite_lock, label_name, button_enter)

  Func<void()> Enter;
  void UpdateSlot(const Room& room, bool isEntered) {
    SetActive(sprite_lock, !room.Public);
    SetActive(button_enter, !isEntered);
    // The head is counted among the members, so four names make three others. An empty list is
    // handled apart, as subtracting from an unsigned 0 would give a huge number.
    const size_t others = room.MemberNames.empty() ? 0 : room.MemberNames.size() - 1;
    const Str owner = others == 0 ? room.MasterName : Text(986, room.MasterName, others);
    SetLabelText(label_name, Format("［{0}］ {1}{2}", room.Handle, owner, isEntered ? Text(1438) : Str("")));
  }
  void OnClick_Enter() { Enter(); }
  ACTIONS(OnClick_Enter)
};

struct Slot_ChatRoomMember final : Slot {
  Use<Label> label_name;
  Use<GameObject> obj_Master, btn_Change;
  FIELDS(label_name, obj_Master, btn_Change)

  Func<void()> Change;
  // The head's own row never offers the change button, and the other rows do so only if the player
  // is the head.
  void UpdateInfo(const Str& name, bool isMaster, bool canChange) {
    SetLabelText(label_name, name);
    SetActive(obj_Master, isMaster);
    SetActive(btn_Change, !isMaster && canChange);
  }
  void OnClick_Change() { Change(); }
  ACTIONS(OnClick_Change)
};

// A family that may be invited, or is about to be.
struct Slot_Invite final : Slot {
  Use<Label> Label_Name;
  Use<GameObject> Btn_Invite, Btn_Cancel;
  FIELDS(Label_Name, Btn_Invite, Btn_Cancel)

  Func<void()> Click;
  void OnClick_Invite() { Click(); }
  ACTIONS(OnClick_Invite)
};

struct UIElement_ChatRoom final : View {
  // Rooms asked for per page, the member limit given to a new room, and the longest chat line.
  static constexpr int32_t kRooms = 12, kMembers = 10, kLongest = 100;

  Use<engine::Toggle> Tab_List, Tab_Room;
  Use<GameObject> Obj_RoomList, Obj_Room, Obj_UserList, Obj_Invite;
  Use<Input> Input_Search, Input_Chat;
  Use<Label> Label_Page;
  Use<engine::ScrollView> ScrollView_Room, ScrollView_Chat;
  Use<engine::TextLines> TextList_Chat;
  Rows<Slot_ChatRoom> Grid_Room;
  Rows<Slot_ChatRoomMember> Grid_User;
  Rows<Slot_Invite> Grid_Friend, Grid_Invite;
  FIELDS(Tab_List, Tab_Room, Obj_RoomList, Obj_Room, Obj_UserList, Obj_Invite, Input_Search, Input_Chat, Label_Page, ScrollView_Room,
         ScrollView_Chat, TextList_Chat, Grid_Room, Grid_User, Grid_Friend, Grid_Invite)

  void OnClick_RoomList() {
    // Acts only if this tab is the one switched on.
    if (!Tab_List->Value) return;
    ShowPanel(false);
    GetRoomList(page_);
  }
  void OnClick_RoomInfo() {
    if (Tab_Room->Value) ShowPanel(Chat().OnRoomEntered);
  }
  // Only hides the window; the player stays in his room.
  void OnClick_CloseRoom() { Object().Active(false); }

  // The list.
  void Onclick_RefreshRoomList() { GetRoomList(page_); }
  // On page 1 this loads page 1 again.
  void OnClick_PrevPage() { GetRoomList(std::max(page_ - 1, 1)); }
  void OnClick_NextPage() { GetRoomList(page_ + 1); }
  void OnClick_FindRoom() {
    int32_t number = 0;
    // Input that is no number stays in the field to be corrected.
    if (!TryParse(Input_Search->Value, number)) return;
    ReqChatRoomSearch(client(), number);
    Input_Search->Change("");
  }
  void OnClick_ShowCreate() {
    if (Chat().OnRoomEntered) return Toast(Text(988));
    // Returns the action for a button, so that both kinds of room share one request. The first
    // button of the question has no action and just closes it.
    const auto create = [](bool isPublic) { return [isPublic] { ReqChatRoomCreate(client(), isPublic, kMembers); }; };
    Ask(Question{.Message = Text(2059), .Buttons = {{Text(199)}, {Text(345), create(true)}, {Text(346), create(false)}}});
  }

  // The room.
  void OnClick_InputMsg() {
    const Str text = Input_Chat->Value;
    if (!Chat().OnRoomEntered || IsNullOrWhiteSpace(text)) return;
    // Comes before the lock, so the field is ready for typing even when this line is refused.
    Input_Chat->Focus(true);  // for the next line
    switch (chatLock_.Try()) {
      case RepeatLock::Answer::Warn:
        return Toast(Text(980, 2));
      case RepeatLock::Answer::No:
        return;
      case RepeatLock::Answer::Yes:
        // The text is cleared only once the request was accepted, so a line that couldn't be sent
        // isn't lost.
        if (!ReqChatRoomChat(client(), text)) return Toast(Text(2190));
        Input_Chat->Change("");
    }
  }
  // The view changes later, when Update sees that the room was left.
  void OnClick_Leave() { ReqChatRoomLeave(client()); }
  void OnClick_ShowUserList() {
    SetActive(Obj_Invite, false);
    SetActive(Obj_UserList, !Obj_UserList->Active());
  }

  // The list of friends whom the player can invite.
  void OnClick_ShowInvite() {
    SetActive(Obj_UserList, false);
    SetActive(Obj_Invite, true);
    // Emptied and drawn before the request, so names from an earlier opening don't show while the
    // friends load.
    friends_.clear(), invited_.clear();
    DrawInvitations();
    Newest(
        loads_, [] { return WebReqGetGameFriends(client()); },
        [this](const Seq<ClientLib::FriendUserData>& friends) {
          // Read when the answer arrives, so a friend who joined in the meantime isn't offered.
          const Seq<Str> members = Chat().GetRoom().MemberNames;
          for (const auto& each : friends)
            if (!members.Contains(each.FamilyName)) friends_.push_back(each.FamilyName);
          DrawInvitations();
        });
  }
  void OnCLick_HideInvite() { SetActive(Obj_Invite, false); }
  void OnClick_Invite() {
    if (!Chat().OnRoomEntered || invited_.empty()) return;
    const auto answer = inviteLock_.Try();
    // A warning doesn't end the method here; the next check stops every answer but Yes.
    if (answer == RepeatLock::Answer::Warn) Toast(Text(990, 5));
    if (answer != RepeatLock::Answer::Yes) return;
    for (const Str& name : invited_) ReqChatRoomInviteRequest(client(), name);
    SetActive(Obj_Invite, false);
  }
  ACTIONS(OnClick_RoomList, OnClick_RoomInfo, OnClick_CloseRoom, Onclick_RefreshRoomList, OnClick_PrevPage, OnClick_NextPage,
          OnClick_FindRoom, OnClick_ShowCreate, OnClick_InputMsg, OnClick_Leave, OnClick_ShowUserList, OnClick_ShowInvite,
          OnCLick_HideInvite, OnClick_Invite)

 private:
  static const ClientLib::Chat::Clients::Client& Chat() { return ChatOf(client()); }

  void OnShown() override {
    page_ = 1;
    LimitTextLength(*Input_Chat, kLongest);
    SetActive(Obj_Invite, false);
    // Must be set before Choose, which reads it to decide on the room tab and the old chat text.
    isInside_ = Chat().OnRoomEntered;
    Choose(isInside_);
  }
  void Update() override {
    const auto& chat = Chat();
    // Stores the new state and compares the old one with it, so entering or leaving switches the
    // tab once and not at every update. It precedes AddChat, so that leaving clears the text
    // first.
    if (std::exchange(isInside_, chat.OnRoomEntered) != chat.OnRoomEntered) Choose(isInside_);
    if (isInside_) AddChat(chat.RoomChatList);
    if (!chat.OnRoomUpdated) return;
    // Taken back by hand, or the rooms would be redrawn at every update. Chat() gives only const
    // access, hence the way through the service.
    client().Chat->Service()->OnRoomUpdated = false;
    DrawRooms();
  }

  // As if the player had touched the tab.
  void Choose(bool isRoom) {
    SetActive(Tab_Room, isInside_);
    // Forgetting last_ along with the text makes AddChat begin with the first line of the next
    // room.
    if (!isInside_) TextList_Chat->Clear(), last_ = {};
    Tab_List->Value = !isRoom, Tab_Room->Value = isRoom;
    ShowPanel(isRoom);
    if (!isRoom) GetRoomList(page_);
  }
  void ShowPanel(bool isRoom) {
    ShowOnly(isRoom, Obj_RoomList, Obj_Room);
    // 2 stands for neither of the two, so both side lists close when the room panel is left.
    if (!isRoom) ShowOnly(2, Obj_UserList, Obj_Invite);
  }

  void GetRoomList(int32_t page) {
    // No and Warn are treated alike here. A refused load leaves page_ and the rooms on screen as
    // they were.
    if (listLock_.Try() != RepeatLock::Answer::Yes) return Toast(Text(985));
    page_ = page;
    SetLabelText(Label_Page, page);
    // The old rooms go at once, so none of them can be tapped while the new page is on its way.
    Grid_Room.Fill(std::vector<Room>(), [](Slot_ChatRoom&, const Room&) {});
    ReqChatRoomLoad(client(), kRooms, page);
  }
  void DrawRooms() {
    // -1 means that no room is marked as entered.
    const int32_t entered = isInside_ ? Chat().GetRoom().Handle : -1;
    Grid_Room.Fill(Chat().Rooms, [&](Slot_ChatRoom& slot, const auto& room) {
      slot.UpdateSlot(room.second, room.first == entered);
      // Keeps the handle and not the room, since the list may have changed by the time of the tap.
      slot.Enter = IfAlive([this, handle = room.first] { AskToEnter(handle); });
    });
    ScrollView_Room->ToStart();
    DrawMembers();
  }
  void AskToEnter(int32_t handle) {
    if (Chat().OnRoomEntered) return Toast(Text(988));
    Ask(Text(989), Text(827), [handle] {
      // Looked up again after the player has answered: the room may be gone by then, and nothing
      // is sent. A public room is entered directly, any other one only by a request.
      const Room* room = Chat().Rooms.Find(handle);
      if (!room) return;
      if (room->Public)
        ReqChatRoomEnter(client(), handle, "");
      else
        ReqChatRoomEnterRequest(client(), handle);
    });
  }

  // The head of the room first.
  void DrawMembers() {
    // Outside a room this is an empty Room, which yields no names and so clears the grid.
    const Room room = isInside_ ? Chat().GetRoom() : Room();
    std::vector<Str> names;
    if (!room.MasterName.empty()) names.push_back(room.MasterName);
    for (const Str& name : room.MemberNames)
      if (name != room.MasterName) names.push_back(name);
    const bool isMaster = room.MasterName == client().FamilyData->FamilyName;
    Grid_User.Fill(names, [&](Slot_ChatRoomMember& slot, const Str& name) {
      slot.UpdateInfo(name, name == room.MasterName, isMaster);
      slot.Change = [this, name] {
        Ask(Question{.Message = Text(948),
                     .Buttons = {{Text(269)},
                                 {Text(991), [name] { ReqChatRoomMasterChange(client(), name); }},
                                 {Text(992), [name] { ReqChatRoomMemberKick(client(), name); }}}});
      };
    });
  }

  // Adds only what follows the last drawn line: with a, b, c, d in the list and b drawn last, c
  // and d are added. If last_ isn't in the list, as after entering a room, all its lines are
  // added.
  void AddChat(const std::vector<ChatMessage>& lines) {
    if (lines.empty() || lines.back() == last_) return;
    auto next = std::find(lines.begin(), lines.end(), last_);
    for (next = next == lines.end() ? lines.begin() : next + 1; next != lines.end(); ++next) {
      // The player's own name gets a different colour from the others.
      const char* color = next->Name == client().FamilyData->FamilyName ? "fff2ad" : "ff9600";
      TextList_Chat->Add(Format("[{0}]［{1}］[-] [ffffff]{2}[-]", color, next->Name, Literal(next->Message)));
    }
    last_ = lines.back();
    ScrollView_Chat->Share(1);
  }

  // Fills both grids from their lists. A tap changes only invited_ and draws both again; friends_
  // stays whole, so an invited friend is still listed there.
  void DrawInvitations() {
    const auto fill = [this](Rows<Slot_Invite>& grid, const std::vector<Str>& names, bool isChosen) {
      grid.Fill(names, [this, isChosen](Slot_Invite& slot, const Str& name) {
        SetLabelText(slot.Label_Name, name);
        ShowOnly(isChosen, slot.Btn_Invite, slot.Btn_Cancel);
        slot.Click = IfAlive([this, isChosen, name] {
          // Erased first in both cases: for a chosen name that is all, and for a friend it keeps a
          // second tap from entering him twice.
          std::erase(invited_, name);
          if (!isChosen) invited_.push_back(name);
          DrawInvitations();
        });
      });
    };
    fill(Grid_Friend, friends_, false);
    fill(Grid_Invite, invited_, true);
  }

  // Seconds, free repeats and the count that warns, in this order.
  RepeatLock listLock_{3, 3, 4}, chatLock_{2, 0, 4}, inviteLock_{5, 0, 5};
  int32_t page_ = 1;
  // The state that Update saw last, against which it notices entering and leaving.
  bool isInside_ = false;
  ChatMessage last_;
  std::vector<Str> friends_, invited_;
  uint32_t loads_ = 0;
};
LAYOUT_CLASS(UIElement_ChatRoom);

}  // namespace

// Replaces the two actions by which the chat client reaches the player. Each answer, yes or no, is
// sent back together with the name of the one who asked.
void HearChatRooms(ClientLib::Chat::Clients::Client& chat) {
  chat.PopUpAction = [](const Str& message) { Confirm(message); };
  chat.YesOrNoAction = [](const ClientLib::Chat::Clients::IYesOrNo& asked) {
    const auto respond =
        asked.Type == ClientLib::Chat::Clients::EYesOrNo::Invite ? ClientLib::ReqChatRoomInviteResponse : ClientLib::ReqChatRoomEnterAccept;
    // The function and the name are held by value, because the buttons are pressed after asked has
    // gone out of reach.
    const auto answer = [respond, name = asked.RequesterName](bool isYes) { return [=] { respond(client(), isYes, name); }; };
    Ask(Question{.Message = Format("{0}{1}", asked.RequesterName, asked.Message),
                 .Buttons = {{Text(336), answer(false)}, {Text(815), answer(true)}}});
  };
}
