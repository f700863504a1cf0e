/*
 * Draws chat lines as bubbles and keeps the latest MaxCount of them. Set replaces the kept lines
 * and Add appends one; both then redraw the whole table through Draw, which hands every slot its
 * line and the board's Clicked handler. The slot remembers whom its line concerns, so that a later
 * tap can open that family.
 */
#include "frontend/social/ChatBoard.h"

#include <algorithm>

#include "client/Account/FamilyInfo.h"
#include "client/Session/Client.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/kit/Text.h"

void Slot_Chat::UpdateSlot(const ChatMsg& line) {
  chatType_ = line.ChatType;
  // A direct line names the partner in TargetName, so a tap on the player's own message leads to
  // the partner and not to himself.
  sender_ = line.TargetName.empty() ? line.SenderName : line.TargetName;
  const bool isOwn = line.SenderName == client().FamilyData->FamilyName;
  ShowOnly(isOwn, UserChat, MyChat);
  const ChatSide& side = isOwn ? myChat : userChat;

  // "Ann (to you) Direct"
  const Str other = isOwn ? line.TargetName : line.SenderName;
  SetLabelText(side.Label_Name,
               line.TargetName.empty() ? line.SenderName : Str(Format("{0} {1} {2}", other, Text(isOwn ? 1359 : 1360), Text(1358))));
  SetLabelText(side.Label_Time, line.ReceiveTime == DateTime() ? Str("") : Str(Format("{0:t}", line.ReceiveTime)));  // it never went out

  const auto [row, words] = ParseEmoticon(line.Msg);
  const Str text = line.Failed ? Str(Format("［{0}］{1}", line.TargetName, words)) : words;
  side.Label_Message->IsPlain = line.ChatType != EChatType::System;  // what others write changes no colours
  SetLabelText(side.Label_Message, text);

  // Below each other: the picture, the text.
  constexpr float kTop = 24;
  constexpr engine::Vector2 kMargin{18, 13};
  const engine::Vector2 picture = side.Emoticon->Show(row);
  // Empty text counts as no size at all, so a picture alone gets a bubble without room for words.
  const engine::Vector2 printed = text.empty() ? engine::Vector2() : side.Label_Message->PrintedSize();
  // The wider part sets the width, and the heights add up: a 60x60 picture over 100x20 text gives
  // 118x93 with the margin.
  const engine::Vector2 bubble = engine::Vector2{std::max(picture.x, printed.x), picture.y + printed.y} + kMargin;
  // Mirrors the sideways offsets for the player's own lines.
  const float way = isOwn ? -1 : 1;
  side.Sprite_Bubble->Size(bubble);
  side.Emoticon->Object().LocalPosition = {side.Sprite_Bubble->Object().LocalPosition.x + way * (picture.x + kMargin.x) / 2,
                                           -kTop - (picture.y + kMargin.y) / 2, 0};
  side.Label_Message->Object().LocalPosition.y = -kTop - picture.y - kMargin.y / 2;
  side.Label_Time->Object().LocalPosition = {side.Sprite_Bubble->Object().LocalPosition.x + way * (bubble.x + 40), 8 - kTop - bubble.y, 0};
}

void Slot_Chat::OnClick_Line() {
  if (chatType_ == EChatType::System || sender_.empty()) return;
  if (Clicked) Clicked(sender_);
  // Clicked has been called by now; without a guild only the popup is replaced by a warning.
  if (chatType_ == EChatType::Guild && client().FamilyData->Guild.Name.empty()) return Warn(Text(1355));
  FamilyPopup(sender_);
}

void UIElement_ChatBoard::Set(const std::vector<ChatMsg>& lines) {
  // Keeps the end of the list: of 25 lines, the first 5 are skipped. The min keeps the start
  // inside a shorter list.
  lines_.assign(lines.end() - static_cast<ptrdiff_t>(std::min(lines.size(), MaxCount)), lines.end());
  Draw();
}
void UIElement_ChatBoard::Add(const ChatMsg& line) {
  lines_.push_back(line);
  if (lines_.size() > MaxCount) lines_.pop_front();
  Draw();
}
void UIElement_ChatBoard::Draw() {
  Table.Fill(lines_, [this](Slot_Chat& slot, const ChatMsg& line) {
    slot.Clicked = Clicked;
    slot.UpdateSlot(line);
  });
  SetActive(Empty, lines_.empty());
  ScrollView->Share(1);
}
