// Evenings of play with a service that fails: the first requests of each name meet some faults, one after the other. The hero
// tries again, after a new login if need be. In the end client, zone and service agree, and the service's book shows that
// nothing was lost on the way and nothing counted twice.
#include <gtest/gtest.h>

#include <map>
#include <set>

#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "frontend/terminal/Evening.h"
#include "rules/GameCommon/Idspace.h"
#include "rules/PureFormula/IESCache.h"
#include "services/WebGameService/AllRecords.h"
#include "tests/support/Holdings.h"
#include "tests/support/LogLines.h"
#include "wire/Packet/Message/Partner.h"
#include "wire/Packet/Message/Reward.h"

namespace {

using LocalServices::Account;
using enum LocalServices::Fault;
using Faults = std::vector<LocalServices::Fault>;
using Amounts = std::map<std::string, int64_t>;

// An account's holdings in numbers, since texts belong to the service's thread.
struct Holdings {
  Amounts Goods;
  Amounts Deeds;  // what is done or had once

  Holdings() = default;
  explicit Holdings(const Account& account) {
    const auto name = [](std::string_view what, int64_t id) { return std::string(what) + ' ' + std::to_string(id); };
    const auto& family = account.Family;
    Goods["GameMoney"] = family.CurrentGameMoney;
    if (family.CurrentCash) Goods["Cash"] = family.CurrentCash->TP + family.CurrentCash->BonusTP;
    Deeds["family"] = family.Uid != 0;
    Deeds["heroes"] = account.Characters.size();
    for (const auto& hero : account.Characters) {
      Goods["Exp"] += hero.Exp;
      for (const auto& job : hero.Jobs) {
        ++Deeds[name("job", job.ClassId)];
        Goods["JobExp"] += job.JobExp();
      }
      for (const auto& [classId, ability] : hero.Abilities) Deeds[name("ability", classId)] += ability.Level;
      for (const auto& item : hero.Items) {
        Goods[name("item", item.ClassId)] += item.StackCount();
        Deeds["upgrades"] += item.Level - 1 + item.Reinforce + item.Transcendence + item.Cards.size();
      }
      for (const auto& quest : hero.QuestProgressCheckers) Deeds[name("quest", quest.ClassId)] += quest.GetOrDefault("Status", 0);
    }
    for (const auto& item : family.FamilyStorage) Goods[name("item", item.ClassId)] += item.StackCount();
    for (const auto& item : family.FamilyItems) Goods[name("family item", item.ClassId)] = item.StackCount;
    for (const auto& fellow : family.FamilyFellows) {
      Deeds[name("fellow", fellow.ClassId)] = fellow.Rank;
      Goods[name("fellow's experience", fellow.ClassId)] = fellow.Exp;
    }
    for (const auto& companion : family.FamilyCompanions) Goods[name("companion", companion.ClassId)] = 1 + companion.Exp;
    for (const auto& vidaru : family.FamilyVidarus) Goods[name("vidaru", vidaru.ClassId)] = 1 + vidaru.Exp + vidaru.Rank;
    for (const auto& achievement : family.Achievements) {
      Deeds[name("achievement", achievement.ClassId)] = achievement.Value;
      Deeds[name("reward of achievement", achievement.ClassId)] = achievement.RewardLevel;
    }
    for (const auto& mail : account.Mails) Deeds[name("mail", mail.MailGuid)] = 1;
    // Each day anew.
    Deeds["dungeons"] = account.Progress.Day.Ticks();
    for (const auto& fee : account.Progress.DungeonFees) Deeds["dungeons"] += fee.UsedFee;
  }
};

struct Change {
  Amounts Of;
  bool IsGain = false, IsLoss = false;

  Change(const Amounts& before, const Amounts& after) : Of(after) {
    for (const auto& [what, amount] : before) Of[what] -= amount;
    std::erase_if(Of, [](const auto& each) { return each.second == 0; });
    for (const auto& [what, amount] : Of) (amount > 0 ? IsGain : IsLoss) = true;
  }
};

// What the service's changes tell of an evening.
struct Book {
  // What it has given without a reason, which is something paid or done, and what it has taken for nothing.
  std::string Wrong;
  // What was won in the field, as the zone told the player, and as it had the service store it.
  Amounts Won, Stored;

  void Note(std::string_view request, const Holdings& before, const Holdings& after) {
    static const std::set<std::string_view> kWinnings = {"QueryUpdateCharacterExp",    "QueryUpdateCharacterJobProps",
                                                         "QueryUpdateFamilyGameMoney", "QueryCreateCharacterItem",
                                                         "QueryAddCharacterItemCount", "UpdateFellowExp"};
    static const std::set<std::string_view> kUses = {"QueryAddCharacterItemCount", "QueryDeleteCharacterItem", "FellowStaminaRecoveryItem"};
    const Change goods(before.Goods, after.Goods), deeds(before.Deeds, after.Deeds);
    const bool isGain = goods.IsGain || deeds.IsGain, isLoss = goods.IsLoss || deeds.IsLoss;
    if (kWinnings.contains(request) && !isLoss) {
      for (const auto& [what, amount] : goods.Of) Stored[what] += amount;
    } else if ((goods.IsGain && !isLoss && !deeds.IsGain) || (isLoss && !isGain && !kUses.contains(request))) {
      Wrong += std::string(request) + ": " + testing::PrintToString(goods.Of) + ' ' + testing::PrintToString(deeds.Of) + '\n';
    }
  }
};

class Evening {
 public:
  explicit Evening(Faults faults) : faults_(std::move(faults)) {
    play_.Service->SetFaults([this](std::string_view name) {
      const size_t before = requests_[std::string(name)]++;
      return before < faults_.size() ? faults_[before] : None;
    });
    play_.Service->Listen([this](std::string_view name, bool isDone, const Account& account) {
      Holdings now(account);
      if (isDone) book_.Note(name, before_, now);
      before_ = std::move(now);
    });
    rewards_ = play_->Client.OnPacketReceived.Subscribe([this](const auto& args) {
      // It had none in the beginning.
      if (const auto* changed = dynamic_cast<const Packet::Message::PKS_ZC_FAMILY_FELLOWS*>(args.Packet.get()))
        for (const auto& fellow : changed->Fellows)
          if (fellow.Exp > 0) won_["fellow's experience " + std::to_string(fellow.ClassId)] = fellow.Exp;
      const auto* reward = dynamic_cast<const Packet::Message::PKS_ZC_REWARD*>(args.Packet.get());
      if (!reward || reward->targetHandle == play_->Client.PlayerHandle) return;
      for (const auto& [id, value] : reward->rewardProperties) won_[GameCommon::NameOf(id).Text().c_str()] += static_cast<int64_t>(value);
      for (const auto& [classId, count] : reward->rewardItems) won_["item " + std::to_string(classId)] += count;
    });
  }

  Book Play() {
    for (const auto& step : Terminal::Evening()) Insist(step.Name, [&] { step.Play(*play_); });
    Insist("The end", [this] { Tests::SaveAll(play_); });
    const std::string seen = Tests::HoldingsInClient(play_);
    EXPECT_EQ(Terminal::CompareHoldings(seen, Tests::HoldingsInZone(play_)), "") << "in the zone";
    EXPECT_EQ(Terminal::CompareHoldings(seen, Tests::HoldingsInService(play_)), "") << "in the service";
    Book book = play_.Service->With("me", [this](Account&) { return book_; });
    book.Won = won_;
    // No reward tells of what is gathered for a quest.
    book.Stored.erase("item " + std::to_string(IES::IESTableManager::GetClass("Item", "Jelly")->ClassId()));
    // At the highest level no experience is added any more.
    if (play_->Client.Player->GetIntOrDefault("Exp") >= PureFormula::IESCache::Player().MaxExp)
      for (const char* experience : {"Exp", "JobExp"}) book.Won.erase(experience), book.Stored.erase(experience);
    return book;
  }

 private:
  bool IsInField() const { return play_->Client.IsAuthorized() && play_->Client.Player; }
  void Insist(std::string_view what, Func<void()> tryIt) {
    std::string failures;
    for (int32_t tries = 0; tries < 100; ++tries) {  // a new fault may await each
      try {
        if (!IsInField()) play_.Enter();
        return tryIt();
      } catch (const std::exception& failure) {
        failures += std::string("\n") + failure.what();
        if (!IsInField() || dynamic_cast<const Terminal::Disconnected*>(&failure)) play_->Restart();
      }
    }
    FAIL() << what << failures;
  }

  LogLines log_;
  const Faults faults_;
  // The service's, until it ends.
  std::map<std::string, size_t> requests_;  // so many of each name
  Holdings before_;
  Book book_;
  Tests::Play play_;
  Amounts won_;
  Subscription rewards_;
};

struct FaultsTest : testing::TestWithParam<Faults> {};

TEST_P(FaultsTest, NothingIsLostAndNothingCountsTwice) {
  const Book book = Evening(GetParam()).Play();
  EXPECT_EQ(book.Wrong, "");
  for (const auto& [what, amount] : book.Stored) EXPECT_LE(amount, book.Won.contains(what) ? book.Won.at(what) : 0) << what;
  if (GetParam().empty()) {
    EXPECT_EQ(book.Stored, book.Won);
  }
}

constexpr const char* kNames[] = {"Faultless", "Refused", "RequestLost", "AnswerLost", "Late", "InTurn"};
INSTANTIATE_TEST_SUITE_P(Each, FaultsTest,
                         testing::Values(Faults{}, Faults{Refused}, Faults{RequestLost}, Faults{AnswerLost}, Faults{Late},
                                         Faults{Refused, RequestLost, AnswerLost, Late}),
                         [](const auto& each) { return kNames[each.index]; });

}  // namespace
