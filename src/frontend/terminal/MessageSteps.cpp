// Mails and chat.
#include <thread>

#include "base/Dict.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/ItemInventory.h"
#include "client/Chat/ChatOperations.h"
#include "client/ViewModels/MailBox.h"
#include "client/Web/MailRequests.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "frontend/terminal/Evening.h"
#include "frontend/terminal/Session.h"
#include "services/WebGameService/AllRecords.h"
#include "wire/Packet/Message/Item.h"

namespace Terminal {

using ChatService::Interface::EChannelType;
using ClientLib::ViewModels::MailBoxViewModel;
using Packet::Message::PKS_ZC_ITEM_USE_RESULT;

namespace {

// The chat service answers in real time, however fast the game runs.
void WaitForChat(Session& session, std::string_view what, const Func<bool()>& isDone) {
  // A look that finds nothing sleeps a real millisecond before WaitUntil runs its next frame. With
  // frames of a sixtieth of a second, the patience of 100 seconds is some 6000 looks, so the
  // service gets at least six real seconds however fast the game's clock goes.
  const auto look = [&isDone] {
    if (isDone()) return true;
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
    return false;
  };
  session.WaitUntil(what, look, 100);
}

// Works out what the hero should own before the mail is received, and compares after. The mail is
// a copy because the receiving character is written into it.
void TakeMail(Session& session, MailBoxViewModel& box, ClientLib::ViewModels::MailViewModel mail) {
  using enum ClientLib::Family::MailAttachData::EAttachType;
  auto& client = session.Client;
  session.Tell(Format("{0} writes: {1}", mail.Mail.Sender, mail.Mail.Title));
  int32_t money = client.FamilyData->GameMoney;
  Dict<int32_t, int32_t> items{empty};
  for (const auto& attached : mail.Mail.AttachList) {
    if (attached.Type == GameMoney) money += attached.Amount;
    if (attached.Type != Item) continue;
    const int32_t* sum = items.Find(attached.ClassId);
    // The first attachment of a class starts from what the bag holds, later ones from the sum so
    // far. With 3 in the bag and attachments of 2 and 5 of the same item, the entry is 5 and then
    // 10.
    items.Set(attached.ClassId, attached.Amount + (sum ? *sum : client.ItemInventory->GetStackCountByClassId(attached.ClassId)));
  }
  // A hurt hero may drink what he gets.
  const auto drinking = client.OnPacketReceived.Subscribe([&items](const Packet::PacketHandler::PacketHandledEventArgs& args) {
    const auto* use = dynamic_cast<const PKS_ZC_ITEM_USE_RESULT*>(args.Packet.get());
    // Items the mail didn't bring aren't found here and stay out of the count. For the others a
    // successful use lowers the expected number, say from 10 to 9.
    if (const int32_t* count = use && use->result == PKS_ZC_ITEM_USE_RESULT::RESULT::SUCCESS ? items.Find(use->classId) : nullptr)
      items.Set(use->classId, *count - 1);
  });
  // The receiver is named by Guid, looked up under the player's name, and has to be set before the
  // box gets the mail.
  mail.SelectChar = client.FamilyData->Chars->GetOrDefault(client.Player->Name)->Guid;
  box.Receive(mail);
  session.WaitUntil("receipt of the mail", [&] { return !client.MailBox->FamilyMails().Find(mail.Mail.Guid); });
  session.Run(0.1);  // word of the money follows
  session.Expect("Gold", money, client.FamilyData->GameMoney);
  for (const auto& [id, count] : items)
    session.Expect(IES::GetName(*IES::IESTableManager::GetClass("Item", id)), count, client.ItemInventory->GetStackCountByClassId(id));
}

}  // namespace

void TakeMails(Session& session) {
  session.Await("mails", WebReqMailList(session.Client));
  MailBoxViewModel box(session.Client, ClientLib::ViewModels::ETab::Family);
  box.Refresh();
  if (box.MailList.empty()) session.Tell("The mailbox is empty.");
  for (const auto& mail : box.MailList) TakeMail(session, box, mail);
}

void Chat(Session& session) {
  const auto& client = session.Client;
  // A connection alone isn't enough: until the channel's number is above 0 there is none to join
  // or to name in the next line.
  WaitForChat(session, "connection to the chat", [&] { return IsConnectedChatService(client) && CurrentChannel(client) > 0; });
  session.Tell(Format("{0} joins channel {1} of the chat.", client.FamilyData->FamilyName, CurrentChannel(client)));
  for (const auto channel : {EChannelType::World, EChannelType::Zone}) {
    using Message = ClientLib::Chat::Structures::ChatMessage;
    // Returns a copy, so the message kept in "before" stays as it was while the list grows. A
    // channel without a list yields an empty message.
    const auto last = [&] {
      const auto* messages = ChatOf(client).ChattingList.Find(channel);
      return messages ? messages->back() : Message();
    };
    const Message before = last();
    const Str greeting = Format("{0} says good evening", client.Player->Name);
    if (!ReqChatChat(session.Client, channel, greeting)) throw Failure("The chat has lost its connection.");
    // Whatever comes in last on this channel ends the wait. Whether it is the hero's own greeting
    // is for Expect to tell.
    WaitForChat(session, "answer of the chat", [&] { return last() != before; });
    session.Expect(Format("{0} in the {1} chat", last().Name, channel), greeting, last().Message);
  }
}

}  // namespace Terminal
