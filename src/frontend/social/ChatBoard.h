// The lines of one kind of chat, the newest one below.
#pragma once

#include <deque>

#include "frontend/kit/Rows.h"
#include "frontend/social/ChatLog.h"
#include "frontend/widgets/Emoticon.h"

// The player's own lines stand on the other side.
struct ChatSide {
  Use<Label> Label_Name, Label_Message, Label_Time;
  Use<Sprite> Sprite_Bubble;
  Use<UISlot_Emoticon> Emoticon;
  FIELDS(Label_Name, Label_Message, Label_Time, Sprite_Bubble, Emoticon)
};

struct Slot_Chat final : Slot {
  Use<GameObject> UserChat{"userChat"}, MyChat{"myChat"};
  ChatSide userChat, myChat;
  FIELDS(UserChat, MyChat, userChat, myChat)

  Func<void(const Str& sender)> Clicked;
  void UpdateSlot(const ChatMsg& line);
  void OnClick_Line();
  ACTIONS(OnClick_Line)

 private:
  EChatType chatType_{};
  Str sender_ = "";  // to whom an answer would go
};

struct UIElement_ChatBoard final : View {
  static constexpr size_t MaxCount = 20;
  Use<engine::ScrollView> ScrollView;
  Rows<Slot_Chat> Table;
  Use<GameObject> Empty;
  FIELDS(ScrollView, Table, Empty)

  Func<void(const Str& sender)> Clicked;
  void Set(const std::vector<ChatMsg>& lines);
  void Add(const ChatMsg& line);

 private:
  void Draw();
  std::deque<ChatMsg> lines_;
};
