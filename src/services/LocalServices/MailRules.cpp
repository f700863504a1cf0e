// The mails of the family and of its characters, as the stand-in keeps them.
#include <algorithm>

#include "rules/ServiceCommon/MailUtil.h"
#include "services/LocalServices/Rules.h"

namespace LocalServices {

using namespace WebGameService::Contracts;
using namespace WebGameService::Contracts::Models::Persistency;
using namespace ServiceCommon::Util;

// In hours. An evening may begin earlier than the last one did.
static constexpr double kDuration = 720, kDay = 20;

static bool IsExpired(const StoredMail& mail) { return mail.expireTime <= DateTime::Now(); }

static Seq<MailInfo> MailsOf(const Account& account, uint64_t character) {
  Seq<MailInfo> mails(empty);
  for (const StoredMail& mail : account.Mails)
    if (mail.CharGuid == character && !IsExpired(mail)) mails.Add(MailUtil::ConvertDbInfoToLoadBase(mail));
  return mails;
}

Str Attachments(const GameData& data, const Dict<Str, int32_t>& items, int32_t gameMoney, int32_t bonusTp) {
  MailBase mail{.AttachList = MailUtil::CreateMailAttachedByIES(&data.Table("Item"), AttachMailType::Item, items)};
  if (gameMoney > 0) mail.AttachList.Add({.Type = AttachMailType::GameMoney, .Value = gameMoney});
  if (bonusTp > 0) mail.AttachList.Add({.Type = AttachMailType::BonusTP, .Value = bonusTp});
  return MailUtil::AttachFormattingByDatabase(mail);
}

void WebGameServer::SendMail(Account& account, const StoredMail& mail) {
  StoredMail& sent = account.Mails.Add(mail);
  sent.MailGuid = NextGuid();
  sent.createTime = DateTime::Now();
  sent.expireTime = sent.createTime.AddHours(kDuration);
  account.Events.Add({Models::UserEvent::NOTICE_MAIL, mail.CharGuid ? "Character" : "Family"});
}

void WebGameServer::SendDailyMails(Account& account) {
  const DateTime now = DateTime::Now();
  // The last ones come from the future if the clock was ahead.
  if (account.MailedAt <= now && now < account.MailedAt.AddHours(kDay)) return;
  account.MailedAt = now;
  for (const StoredMail& mail : dailyMails_) SendMail(account, mail);
}

std::optional<Goods> WebGameServer::TakeMail(Account& account, uint64_t guid, uint64_t owner) {
  const auto* mail = Find(account.Mails, guid, &StoredMail::MailGuid);
  if (!mail || mail->CharGuid != owner || IsExpired(*mail)) return {};
  const Goods goods = GoodsOfMail(options_.Data, mail->attach);
  if (goods.empty() && !mail->attach.empty()) return {};
  account.Mails.RemoveAt(mail - account.Mails.begin());
  return goods;
}

void WebGameServer::AddMailRules() {
  On<LoadMail>([](Account& account, const LoadMail&) {
    return LoadMail::Response{.FamilyMailList = MailsOf(account, 0),
                              .CharacterMailList = MailsOf(account, account.Player().Guid),
                              .MarketMailList = MarketMailsOf(account)};
  });
  On<FamilyMailGet>([](Account& account, const FamilyMailGet&) { return Models::Response::LoadMailResponse{MailsOf(account, 0)}; });
  On<MarketMailLoad>([](Account& account, const MarketMailLoad&) { return Models::Response::LoadMailResponse{MarketMailsOf(account)}; });
  On<CharacterMailGet>([](Account& account, const CharacterMailGet& request) {
    return Models::Response::LoadMailResponse{MailsOf(account, request.CharGuid ? request.CharGuid : account.Player().Guid)};
  });

  On<FamilyMailRecv>([this](Account& account, const FamilyMailRecv& request) {
    using enum FamilyMailRecv::Response::ResultCode;
    FamilyMailRecv::Response answer;
    PcLoadInfo* other = Find(account.Characters, request.RecvOtherCharGuid, &PcLoadInfo::Guid);
    PcLoadInfo* receiver = request.RecvOtherCharGuid ? other : &account.Player();
    Goods goods;
    for (const uint64_t mail : request.MailGuidList) {
      const auto taken = receiver ? TakeMail(account, mail, 0) : std::nullopt;
      answer.MailGuidList.Set(mail, taken ? Ok : FailRecvMail);
      if (taken) goods += *taken;
    }
    const Given given = Give(account, goods, receiver);
    answer.RecvItems = given.CreatedItems;
    answer.ReceivedRecipeId = given.Recipes;
    answer.RecvFamilyItems = given.FamilyItemCounts;
    for (const DbFamilyItem& item : given.FamilyItems) answer.UpdateFamilyItems.Set(item.ClassId, item.StackCount);
    if (!given.Furniture.empty()) answer.FurnitureReward = given.Furniture.back().ClassId;
    answer.AddedFamilyPoint = given.FamilyPoint;
    answer.CurrentFamilyPoint = account.Family.Exp;
    answer.AddedGameMoney = given.GameMoney;
    answer.CurrentGameMoney = account.Family.CurrentGameMoney;
    answer.AddedBonusTp = given.BonusTP;
    answer.CurrentCash = CashOf(account);
    return answer;
  });
  // The answer knows of nothing but items: the family's mails bring the rest.
  On<CharacterMailRecv>([this](Account& account, const CharacterMailRecv& request) {
    using enum CharacterMailRecv::Response::ResultCode;
    CharacterMailRecv::Response answer;
    Goods goods;
    for (const uint64_t mail : request.MailGuidList) {
      const auto taken = TakeMail(account, mail, account.Player().Guid);
      answer.MailGuid.Set(mail, taken ? Ok : FailRecvMail);
      if (taken) goods += *taken;
    }
    answer.RecvItems =
        Give(account, MailOthers(account, goods, {GoodsKind::Item}, MailUtil::ETitle::Product), &account.Player()).CreatedItems;
    return answer;
  });
}

}  // namespace LocalServices
