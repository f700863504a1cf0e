// The mails of the family and of its characters, as the stand-in keeps them. Mails carry items, and the family's also money.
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

bool WebGameServer::TakeMail(Account& account, uint64_t guid, PcLoadInfo& receiver, Seq<DbItemObject>& items, MailedMoney* money) {
  const auto* mail = Find(account.Mails, guid, &StoredMail::MailGuid);
  if (!mail || mail->CharGuid != (money ? 0 : receiver.Guid) || IsExpired(*mail)) return false;
  const auto attached = MailUtil::ConvertToAttach(mail->attach).second;
  const auto isKnown = [money](const MailAttached& each) {
    return each.Type == AttachMailType::Item || (money && (each.Type == AttachMailType::GameMoney || each.Type == AttachMailType::BonusTP));
  };
  if (!std::ranges::all_of(attached, isKnown)) return false;
  for (const MailAttached& each : attached) {
    if (each.Type == AttachMailType::Item) {
      AddStacks(receiver.Items, each.Value, each.Value2, items);
    } else if (each.Type == AttachMailType::BonusTP) {
      money->BonusTp += each.Value;
      account.Family.CurrentCash->BonusTP += each.Value;
    } else {
      money->GameMoney += each.Value;
      account.Family.CurrentGameMoney += each.Value;
    }
  }
  account.Mails.RemoveAt(mail - account.Mails.begin());
  return true;
}

void WebGameServer::AddMailRules() {
  On<LoadMail>([](Account& account, const LoadMail&) {
    return LoadMail::Response{.FamilyMailList = MailsOf(account, 0), .CharacterMailList = MailsOf(account, account.Player().Guid)};
  });
  On<FamilyMailGet>([](Account& account, const FamilyMailGet&) { return Models::Response::LoadMailResponse{MailsOf(account, 0)}; });
  On<MarketMailLoad>([](Account&, const MarketMailLoad&) { return Models::Response::LoadMailResponse{}; });
  On<CharacterMailGet>([](Account& account, const CharacterMailGet& request) {
    return Models::Response::LoadMailResponse{MailsOf(account, request.CharGuid ? request.CharGuid : account.Player().Guid)};
  });

  On<FamilyMailRecv>([this](Account& account, const FamilyMailRecv& request) {
    using enum FamilyMailRecv::Response::ResultCode;
    FamilyMailRecv::Response answer;
    PcLoadInfo* other = Find(account.Characters, request.RecvOtherCharGuid, &PcLoadInfo::Guid);
    PcLoadInfo* receiver = request.RecvOtherCharGuid ? other : &account.Player();
    MailedMoney money;
    for (const uint64_t mail : request.MailGuidList)
      answer.MailGuidList.Set(mail, receiver && TakeMail(account, mail, *receiver, answer.RecvItems, &money) ? Ok : FailRecvMail);
    answer.AddedGameMoney = money.GameMoney;
    answer.AddedBonusTp = money.BonusTp;
    answer.CurrentCash = account.Family.CurrentCash;
    answer.CurrentGameMoney = account.Family.CurrentGameMoney;
    // Some items teach recipes.
    for (const auto& item : answer.RecvItems)
      if (const int32_t recipes = LearnFrom(account, options_.Data, item.ClassId)) answer.ReceivedRecipeId.Add(recipes);
    return answer;
  });
  On<CharacterMailRecv>([this](Account& account, const CharacterMailRecv& request) {
    using enum CharacterMailRecv::Response::ResultCode;
    CharacterMailRecv::Response answer;
    for (const uint64_t mail : request.MailGuidList)
      answer.MailGuid.Set(mail, TakeMail(account, mail, account.Player(), answer.RecvItems, nullptr) ? Ok : FailRecvMail);
    return answer;
  });
}

}  // namespace LocalServices
