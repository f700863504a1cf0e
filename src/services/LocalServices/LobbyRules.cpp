// The family's heroes while none of them is in the field: who represents it, who is to go, and room for more.
#include "services/LocalServices/RankingRules.h"
#include "services/LocalServices/Rules.h"

namespace LocalServices {

using namespace WebGameService::Contracts;

namespace {

constexpr int32_t kTimeToThink = 3600;  // seconds between a deletion and its end

Account::PcLoadInfo* FindHero(Account& account, uint64_t guid) { return Find(account.Characters, guid, &Account::PcLoadInfo::Guid); }

void Forget(Account& account, uint64_t guid) {
  account.Progress.Deletions.Remove(guid);
  for (size_t i = account.Characters.size(); i-- > 0;)
    if (account.Characters[i].Guid == guid) account.Characters.RemoveAt(i);
}

}  // namespace

uint64_t Representative(const Account& account) {
  for (const auto& hero : account.Characters)
    if (hero.Guid == account.Progress.Representative) return hero.Guid;
  return account.Characters.empty() ? 0 : account.Characters[0].Guid;
}

void CountDeletions(Account& account) {
  for (const auto& [guid, end] : Dict<uint64_t, DateTime>(account.Progress.Deletions)) {
    const double left = (end - DateTime::UtcNow()).TotalSeconds();
    if (left <= 0) {
      Forget(account, guid);
    } else if (auto* hero = FindHero(account, guid)) {
      hero->DeletedRemainTime = left;
    }
  }
}

void WebGameServer::AddLobbyRules() {
  On<BarrackCharSlotAdd>([this](Account& account, const BarrackCharSlotAdd&) {
    using enum BarrackCharSlotAdd::Response::ErrorCode;
    BarrackCharSlotAdd::Response answer;
    int32_t& count = account.Family.MaxCharSlot;
    const auto* next = options_.Data.Find("MaxCharSlot", count + 1);
    answer.result = !next ? SLOT_OVER : !PayCash(account, next->Int("CostTP")) ? CASH_SHORTAGE : OK;
    if (answer.result == OK) ++count;
    answer.resultMaxCharSlot = count;
    answer.CurrentCash = account.Family.CurrentCash;
    return answer;
  });
  On<BarrackCharDelayDelete>([this](Account& account, const BarrackCharDelayDelete& request) {
    using enum BarrackCharDelayDelete::Response::ErrorCode;
    auto* hero = FindHero(account, request.CharGuid);
    if (!hero) return BarrackCharDelayDelete::Response{NOT_FOUND_CHAR};
    if (hero->Guid == Representative(account)) return BarrackCharDelayDelete::Response{REPRESENT_CHAR};
    // In his season nobody else of the family could hunt.
    if (hero->Guid == HuntOf(account, options_.Data).Hunter) return BarrackCharDelayDelete::Response{IN_RANKINGDUNGEON_CHARACTER};
    hero->Deleted = true;
    hero->DeletedRemainTime = kTimeToThink;
    account.Progress.Deletions.Set(hero->Guid, DateTime::UtcNow().AddSeconds(kTimeToThink));
    return BarrackCharDelayDelete::Response{OK, kTimeToThink};
  });
  On<BarrackCharCancelDelete>([](Account& account, const BarrackCharCancelDelete& request) {
    using enum BarrackCharCancelDelete::Response::ErrorCode;
    CountDeletions(account);
    auto* hero = FindHero(account, request.CharGuid);
    if (!hero) return BarrackCharCancelDelete::Response{NO_DELAY};
    hero->Deleted = false;
    hero->DeletedRemainTime = 0;
    account.Progress.Deletions.Remove(hero->Guid);
    return BarrackCharCancelDelete::Response{OK};
  });
  On<BarrackCharImmediatelyDelete>([this](Account& account, const BarrackCharImmediatelyDelete& request) {
    using enum BarrackCharImmediatelyDelete::Response::ErrorCode;
    BarrackCharImmediatelyDelete::Response answer;
    const auto* hero = FindHero(account, request.CharGuid);
    answer.Error = !hero                                                                  ? NOT_FOUND
                   : hero->Guid == Representative(account)                                ? REPRESENT_CHAR
                   : hero->Guid == HuntOf(account, options_.Data).Hunter                  ? IN_TASK
                   : !PayCash(account, 10 * LevelOf(options_.Data, "CharExp", hero->Exp)) ? CASH_SHORTAGE
                                                                                          : OK;
    if (answer.Error == OK) Forget(account, request.CharGuid);
    answer.CashInfo = account.Family.CurrentCash;
    return answer;
  });
  On<FamilyRepresentCharRequest>([](Account& account, const FamilyRepresentCharRequest& request) {
    using enum FamilyRepresentCharRequest::Response::ErrorCode;
    const auto* hero = FindHero(account, request.CharGuid);
    if (hero && !hero->Deleted) account.Progress.Representative = hero->Guid;
    return FamilyRepresentCharRequest::Response{!hero ? NotFoundCharacter : hero->Deleted ? Delete : Ok};
  });
}

}  // namespace LocalServices
