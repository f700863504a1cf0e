/*
 * Gathers chat from several lists, kept by the chat service and by the HUD, into one form of line.
 * The table of sources says how to count and read each list and which group it belongs to. Poll
 * compares each list with the last line told from it and raises OnNewLine for what came after,
 * then shortens the HUD's lists; LinesOf reads the same table on request.
 */
#include "frontend/social/ChatLog.h"

#include "client/Chat/ChatOperations.h"
#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "frontend/hud/HudState.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Text.h"

using ChatService::Interface::EChannelType;

namespace {

using Message = ClientLib::Chat::Structures::ChatMessage;

const ClientLib::Chat::Clients::Client& Chat() { return ChatOf(client()); }

ChatMsg LineOf(EChatType type, const Message& message, const Str& target = "") {
  return {type, message.Handle, message.Name, message.Message, target, message.Failed, message.ReceiveTime};
}

// Each list of lines, oldest first: how many it has, and one of them.
struct Source {
  CHATGROUP Group;
  // Plain function pointers, so the lambdas behind them can capture nothing; OfChannel therefore
  // takes its channel and types as template arguments.
  size_t (*Count)();
  ChatMsg (*At)(size_t index);
  ChatMsg last = {};  // that was told
};

template <EChannelType kChannel>
const std::vector<Message>& Channel() {
  // The result is a reference, so a channel without a list needs an empty one that outlives the
  // call.
  static const std::vector<Message> none;
  const auto* list = Chat().ChattingList.Find(kChannel);
  return list ? *list : none;
}
template <CHATGROUP kGroup, EChatType kType, EChannelType kChannel>
constexpr Source OfChannel() {
  return {kGroup, [] { return Channel<kChannel>().size(); }, [](size_t i) { return LineOf(kType, Channel<kChannel>()[i]); }};
}

// Not const, because Poll writes each entry's last. A group may have more than one source, as
// SYSTEM does, and each keeps its own place.
Source sources[] = {
    OfChannel<CHATGROUP::GLOBAL, EChatType::World, EChannelType::World>(),
    OfChannel<CHATGROUP::ZONE, EChatType::Zone, EChannelType::Zone>(),
    OfChannel<CHATGROUP::GUILD, EChatType::Guild, EChannelType::Guild>(),
    {CHATGROUP::SYSTEM, [] { return hudState().chatSystemList.size(); },
     [](size_t i) {
       const UI_System& line = hudState().chatSystemList[i];
       return ChatMsg{EChatType::System, 0, line.sender, line.message, "", false, line.receiveTime};
     }},
    {CHATGROUP::SYSTEM, [] { return Chat().SystemMessages.size(); },
     [](size_t i) { return LineOf(EChatType::System, Chat().SystemMessages[i]); }},
    {CHATGROUP::DIRECTCHAT, [] { return Chat().DMAllList.size(); },
     [](size_t i) { return LineOf(EChatType::Direct, Chat().DMAllList[i].second, Chat().DMAllList[i].first.Target); }},
    {CHATGROUP::CHANNEL, [] { return hudState().chatDaemonList.size(); },
     [](size_t i) {
       const UI_Chat& line = hudState().chatDaemonList[i];
       return ChatMsg{EChatType::Channel, line.sender_handle, line.name, line.message, "", false, line.receiveTime};
     }},
};

}  // namespace

// The game's own lists have no end.
template <class Line>
static void Shorten(std::vector<Line>& lines) {
  constexpr size_t kMost = 100;
  if (lines.size() > kMost) lines.erase(lines.begin(), lines.end() - kMost);
}

void ChatLog::Poll() {
  for (Source& source : sources) {
    const size_t count = source.Count();
    if (count == 0) continue;
    const ChatMsg newest = source.At(count - 1);
    if (newest.IsSameAs(source.last)) continue;
    // source.last may be gone by now: lists are short, and another chat client has new ones.
    size_t first = count - 1;
    while (first > 0 && !source.At(first - 1).IsSameAs(source.last)) --first;
    source.last = newest;
    // Copied in full before anyone hears of them, so a listener that changes the list can't shift
    // the indices.
    std::vector<ChatMsg> lines;
    for (size_t i = first; i < count; ++i) lines.push_back(source.At(i));
    for (const ChatMsg& line : lines) OnNewLine(source.Group, line);
  }
  // Must come after the loop, or lines could be dropped before they were told.
  Shorten(hudState().chatDaemonList);
  Shorten(hudState().chatSystemList);
}

std::vector<ChatMsg> ChatLog::LinesOf(CHATGROUP group) {
  // Stays empty for a group without a source, such as CHATROOM.
  std::vector<ChatMsg> lines;
  for (const Source& source : sources)
    if (source.Group == group)
      for (size_t i = 0; i < source.Count(); ++i) lines.push_back(source.At(i));
  return lines;
}
