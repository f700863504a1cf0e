// Evenings of play with a service that fails: the first requests of each name meet some faults, one after the other. The hero
// tries again, after a new login if need be. In the end client, zone and service agree, and the service's book shows that
// nothing was lost on the way and nothing counted twice.
#include <gtest/gtest.h>

#include <map>
#include <set>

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

// In numbers, since texts belong to the service's thread.
Amounts Holdings(const Account& account) {
  Amounts amounts;
  const auto add = [&](std::string_view what, int64_t id, int64_t count) {
    amounts[std::string(what) + ' ' + std::to_string(id)] += count;
  };
  amounts["GameMoney"] = account.Family.CurrentGameMoney;
  if (account.Family.CurrentCash) amounts["Cash"] = account.Family.CurrentCash->TP + account.Family.CurrentCash->BonusTP;
  for (const auto& hero : account.Characters) {
    amounts["Exp"] += hero.Exp;
    for (const auto& job : hero.Jobs) {
      add("job", job.ClassId, 1);
      amounts["JobExp"] += job.JobExp();
    }
    for (const auto& [classId, ability] : hero.Abilities) add("ability", classId, ability.Level);
    for (const auto& item : hero.Items) add("item", item.ClassId, item.StackCount());
    for (const auto& quest : hero.QuestProgressCheckers) add("quest", quest.ClassId, quest.GetOrDefault("Status", 0));
  }
  for (const auto& item : account.Family.FamilyStorage) add("item", item.ClassId, item.StackCount());
  for (const auto& item : account.Family.FamilyItems) add("family item", item.ClassId, item.StackCount);
  for (const auto& fellow : account.Family.FamilyFellows) {
    add("fellow", fellow.ClassId, 1 + fellow.Rank);
    add("fellow's experience", fellow.ClassId, fellow.Exp);
  }
  for (const auto& companion : account.Family.FamilyCompanions) add("companion", companion.ClassId, 1 + companion.Exp);
  for (const auto& vidaru : account.Family.FamilyVidarus) add("vidaru", vidaru.ClassId, 1 + vidaru.Exp + vidaru.Rank);
  for (const auto& achievement : account.Family.Achievements) add("achievement", achievement.ClassId, achievement.Value);
  return amounts;
}

// What requests have given and taken, as "FamilyMailRecv: item 50".
struct Book {
  Amounts Gains, Costs;
  // What was won in the field, as the zone told the player, and as it had the service store it.
  Amounts Won, Stored;
};

class Evening {
 public:
  explicit Evening(Faults faults) : faults_(std::move(faults)) {
    play_.Service->SetFaults([this](std::string_view name) {
      const size_t before = requests_[std::string(name)]++;
      return before < faults_.size() ? faults_[before] : None;
    });
    play_.Service->Listen([this](std::string_view name, bool isDone, const Account& account) {
      if (!isDone) return void(before_ = Holdings(account));
      static const std::set<std::string_view> kWinnings = {"QueryUpdateCharacterExp",    "QueryUpdateCharacterJobProps",
                                                           "QueryUpdateFamilyGameMoney", "QueryCreateCharacterItem",
                                                           "QueryAddCharacterItemCount", "UpdateFellowExp"};
      // After a failure the hero clears another dungeon and takes the next reward.
      static const std::set<std::string_view> kEarnedAnew = {"AchievementReward", "QueryUpdateAchievementCount", "RegularlyDungeonEnd"};
      if (kEarnedAnew.contains(name)) return;
      for (const auto& [what, amount] : Holdings(account)) {
        const int64_t change = amount - before_[what];
        if (change > 0 && kWinnings.contains(name)) {
          book_.Stored[what] += change;
        } else if (change != 0) {
          // What is used up with the last piece of a stack goes with it.
          const std::string_view by = name == "QueryDeleteCharacterItem" ? "QueryAddCharacterItemCount" : name;
          (change > 0 ? book_.Gains : book_.Costs)[std::string(by) + ": " + what] += change;
        }
      }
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
    // At the highest level, which the sample world has for jobs as well, nothing is added any more.
    for (const char* experience : {"Exp", "JobExp"})
      book.Won[experience] = std::min<int64_t>(won_[experience], PureFormula::IESCache::Player().MaxExp);
    return book;
  }

 private:
  bool IsInField() const { return play_->Client.IsAuthorized() && play_->Client.Player; }
  void Insist(std::string_view what, Func<void()> tryIt) {
    std::string failures;
    for (int32_t tries = 0; tries < 30; ++tries) {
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
  Amounts before_;
  Book book_;
  Tests::Play play_;
  Amounts won_;
  Subscription rewards_;
};

struct FaultsTest : testing::TestWithParam<Faults> {
  static inline Book usual;  // of an evening without faults
  static void SetUpTestSuite() {
    usual = Evening({}).Play();
    EXPECT_EQ(usual.Stored, usual.Won);
  }
};

TEST_P(FaultsTest, NothingIsLostAndNothingCountsTwice) {
  Book book = Evening(GetParam()).Play();
  // A hero that tries again makes and sells one more, at the same price.
  for (const auto& [gain, cost] :
       {std::pair("CharItemCraft: item 50", "CharItemCraft: GameMoney"), std::pair("CharItemSell: GameMoney", "CharItemSell: item 40")}) {
    EXPECT_EQ(book.Gains[gain] * usual.Costs[cost], usual.Gains[gain] * book.Costs[cost]) << gain;
    book.Gains[gain] = usual.Gains[gain];
  }
  EXPECT_EQ(book.Gains, usual.Gains);
  for (const auto& [what, amount] : book.Costs) EXPECT_TRUE(usual.Costs.contains(what)) << what << ' ' << amount;
  for (const auto& [what, amount] : book.Stored) EXPECT_LE(amount, book.Won.contains(what) ? book.Won.at(what) : 0) << what;
}

constexpr const char* kNames[] = {"Refused", "RequestLost", "AnswerLost", "Late", "InTurn"};
INSTANTIATE_TEST_SUITE_P(Each, FaultsTest,
                         testing::Values(Faults{Refused}, Faults{RequestLost}, Faults{AnswerLost}, Faults{Late},
                                         Faults{Refused, RequestLost, AnswerLost, Late}),
                         [](const auto& each) { return kNames[each.index]; });

}  // namespace
