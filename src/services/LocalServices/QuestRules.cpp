// The player's quests, as the stand-in keeps them. The main quests form a line, in which each names the next.
#include <algorithm>

#include "base/OrderedMap.h"
#include "foundation/Util/StringParserNew.h"
#include "rules/PureFormula/IESCache.h"
#include "services/LocalServices/Rules.h"
#include "services/WebGameService/QuestNames.h"

namespace LocalServices {

using namespace WebGameService::Contracts;
using namespace WebGameService::Contracts::Models::Persistency;
using Models::Quest::ProgressCheckerState;
using enum ProgressCheckerState;
using Row = GameData::Row;
using Complete = QueryCompleteProgress::Response;

namespace {

// NextProgressChecker can name several quests. The main line goes on with the first name alone,
// while completing a quest goes through the whole list.
Seq<Str> NextOf(const Row& quest) { return Util::StringParserNew::ToStringArraySafe(quest.Text("NextProgressChecker")); }
Dict<Str, int32_t> Counts(const Row& quest, std::string_view column) {
  return Util::StringParserNew::ToStringIntDictionary(quest.Text(column));
}

DbIESObject* FindQuest(Account& account, int32_t id) { return Find(account.Player().QuestProgressCheckers, id, &DbIESObject::ClassId); }
// A record that has no Status yet reads as the state whose value is 0.
ProgressCheckerState StateOf(const DbIESObject& quest) { return static_cast<ProgressCheckerState>(quest.GetOrDefault("Status", 0)); }

// Collects the names that the main quests give as their next, then picks the first main quest that
// is not among them. With A naming B and B naming C, the names are B and C, so A begins the line.
// Null if there are no main quests, or if each is named by some main quest, as in a ring.
const Row* FirstOfLine(const GameData& data) {
  const auto line = MainQuests(data);
  OrderedSet<Str> following;
  for (const Row* quest : line)
    for (const Str& next : NextOf(*quest)) following.Add(next);
  const auto first = std::ranges::find_if(line, [&](const Row* quest) { return !following.contains(quest->ClassName); });
  return first == line.end() ? nullptr : *first;
}
// Null when the quest names nothing further, which is how the walks along the line find its end.
const Row* After(const GameData& data, const Row& quest) {
  const auto names = NextOf(quest);
  return names.empty() ? nullptr : data.Find("Quest", names[0]);
}

// Where the line begins, or goes on after the last one that is completed; null at its end, and while one is under way.
const Row* NextOfLine(Account& account, const GameData& data) {
  const Row* next = FirstOfLine(data);
  // Walks past completed quests to the first one the player has no record of: with A and B
  // completed and C unknown, C is returned.
  while (const DbIESObject* known = next ? FindQuest(account, next->ClassId) : nullptr) {
    // Any other state holds the line, NeverStarted and Canceled as well as Started.
    if (StateOf(*known) != Completed) return nullptr;
    next = After(data, *next);
  }
  return next;
}

// As many of an item as a quest both takes and gives. They stay with the player, so that it is his own card that comes back.
int32_t Borrowed(const Row& quest, const Str& item) {
  // A quest that takes 3 and gives 5 borrows 3. Take lowers the price by this number and GoodsOf
  // the reward, so the player pays 0 and gets 2, which comes to the same as paying 3 and getting
  // 5. Both sides have to use the same number, or the sum no longer holds.
  const auto taken = Counts(quest, "RemoveItem"), given = Counts(quest, "RewardItem");
  return taken.contains(item) && given.contains(item) ? std::min(*taken.Find(item), *given.Find(item)) : 0;
}

// Takes all that the quest wants, or nothing.
bool Take(Account& account, const GameData& data, const Row& quest, Complete& answer) {
  // The first is what the player must have, the second what he pays. For a quest that takes 1 and
  // gives back 1, he must have 1 and pays 0, so a borrowed item still has to be there.
  Price shown, taken;
  for (const auto& [name, count] : Counts(quest, "RemoveItem")) {
    const Row* row = data.Find("Item", name);
    // Nothing is paid before the loop is through, so an unknown item leaves the account as it was.
    if (!row) return false;
    shown.Items[row->ClassId] = count;
    taken.Items[row->ClassId] = count - Borrowed(quest, name);
  }
  if (LackOf(account, shown) != Lack::None) return false;
  const Paid paid = Pay(account, taken);
  // Assigned, not added: this must come before the completion handler sets the counts of given
  // items in the same UpdatedItems.
  answer.UpdatedItems = paid.UpdatedItems;
  answer.RemovedItems = paid.RemovedItems;
  return true;
}

// What it gives, without what stays with the player.
Goods GoodsOf(const GameData& data, const Row& quest, const Row* hero) {
  Goods goods = RewardsOf(data, quest);
  for (Good& good : goods)
    if (good.Kind == GoodsKind::Item) good.Count -= Borrowed(quest, data.Find("Item", good.ClassId)->ClassName);
  // Added after the loop, so nothing borrowed is taken off the extras for the hero's class.
  // Without a row for the hero there are none.
  if (hero) goods += GoodsIn(data, quest, "RewardItem_" + hero->ClassName, GoodsKind::Item);
  return goods += RecipesOf(data, "Quest", quest.ClassName);
}

// What one brings that another quest clears: things as ever, but only a part of each amount, as the player is told.
Goods SkippedGoodsOf(const GameData& data, const Row& quest, const Row* hero) {
  using enum GoodsKind;
  Goods goods = GoodsOf(data, quest, hero);
  // The cast drops the fraction: if the factor were 0.5, an amount of 101 would become 50. Kinds
  // that are not listed here, items among them, keep their count.
  for (Good& good : goods)
    if (good.Kind == GameMoney || good.Kind == TP || good.Kind == BonusTP || good.Kind == Exp || good.Kind == JobExp)
      good.Count = static_cast<int64_t>(static_cast<double>(good.Count) * PureFormula::IESCache::QuestSkipPenalty);
  return goods;
}

Complete Fail(Complete::ResultCode why) {
  auto answer = Refused<Complete>(EnumName(why));
  answer.Result = why;
  return answer;
}

}  // namespace

// Adds a record if the player has none, so callers need not look first. Value goes back to 0
// whatever the new state is, so a quest that is started again counts from nothing.
DbIESObject& SetQuest(Account& account, int32_t id, ProgressCheckerState state) {
  DbIESObject* quest = FindQuest(account, id);
  if (!quest) quest = &account.Player().QuestProgressCheckers.Add({.ClassId = id, .Idspace = "Quest"});
  quest->Props.Set("Status", static_cast<int32_t>(state));
  quest->Props.Set("Value", 0);
  return *quest;
}

std::vector<const Row*> MainQuests(const GameData& data) {
  auto quests = data.All("Quest");
  std::erase_if(quests, [](const Row* quest) { return !quest->Bool("MainQuest"); });
  return quests;
}

std::vector<const Row*> MainQuestsBefore(const GameData& data, const Row& quest) {
  std::vector<const Row*> before;
  // Rows are compared by address, so the quest must be a row of the same data. The quest itself is
  // left out, which gives an empty list for the first of the line. If the walk doesn't meet it,
  // the whole line is returned. The limit ends the walk where quests name each other in a ring.
  for (const Row* each = FirstOfLine(data); each && each != &quest && before.size() < 10000; each = After(data, *each))
    before.push_back(each);
  return before;
}

void WebGameServer::AddQuestRules() {
  On<QueryRestoreMainQuest>([this](Account& account, const QueryRestoreMainQuest&) {
    const auto* next = NextOfLine(account, options_.Data);
    // The answer is filled between the two calls, while the quest is still NeverStarted.
    // Afterwards it is Started, without which progress and completion would be refused.
    if (next) SetQuest(account, next->ClassId, NeverStarted);
    auto answer = Granted<QueryRestoreMainQuest::Response>();
    answer.Quests = account.Player().QuestProgressCheckers;
    if (next) SetQuest(account, next->ClassId, Started);
    return answer;
  });
  On<QueryUpdateProgressCount>([](Account& account, const QueryUpdateProgressCount& command) {
    using Answer = QueryUpdateProgressCount::Response;
    DbIESObject* quest = FindQuest(account, command.ClassId);
    if (!quest || StateOf(*quest) != Started) return Refused<Answer>("no such quest");
    // Adding 2 and then 3 makes 5, with a missing Value read as 0. The state stays Started
    // whatever the sum is.
    quest->Props.Set("Value", quest->GetOrDefault("Value", 0) + command.AddCount);
    return Granted<Answer>();
  });
  On<QueryCompleteProgress>([this](Account& account, const QueryCompleteProgress& command) {
    using enum Complete::ResultCode;
    const auto* row = options_.Data.Find("Quest", command.ClassId);
    DbIESObject* quest = FindQuest(account, command.ClassId);
    if (!row || !quest || StateOf(*quest) != Started) return Fail(Failed);
    auto answer = Granted<Complete>();
    // The last point at which the request can be refused. Take changes nothing when it fails, so a
    // refusal leaves both the items and the quest as they were.
    if (!Take(account, options_.Data, *row, answer)) return Fail(FailedRemove);
    // Set before the rewards are gathered, so that a quest which names itself in RewardQuestClear
    // is passed over below as completed. A name that stands there twice is likewise rewarded once.
    SetQuest(account, command.ClassId, Completed);

    const Row* hero = options_.Data.Find("PC", account.Player().ClassId);
    Goods goods = GoodsOf(options_.Data, *row, hero);
    for (const Str& name : Util::StringParserNew::ToStringArraySafe(row->Text("RewardQuestClear"))) {
      const Row* cleared = options_.Data.Find("Quest", name);
      const DbIESObject* known = cleared ? FindQuest(account, cleared->ClassId) : nullptr;
      // The story's own are never over by a reward: its next step would never come.
      if (!cleared || cleared->Bool("MainQuest") || (known && StateOf(*known) == Completed)) continue;
      goods += SkippedGoodsOf(options_.Data, *cleared, hero);
      answer.ClearedQuest.Add(SetQuest(account, cleared->ClassId, Completed));
    }
    // The goods of this quest and of the cleared ones are given in one go. The totals below are
    // read after it, so that they contain the reward.
    const Given given = Give(account, goods);
    answer.CurrentCharExp = account.Player().Exp;
    answer.CurrentJobExp = account.Player().JobExp;
    answer.CurrentGameMoney = account.Family.CurrentGameMoney;
    if (given.TP || given.BonusTP) answer.CurrentCash = CashOf(account);
    answer.CreatedItems = given.CreatedItems;
    for (const auto& [guid, count] : given.UpdatedCounts()) answer.UpdatedItems.Set(guid, count);
    answer.UpdateFamilyItems = given.FamilyItems;
    answer.RecipeList = given.Recipes;
    answer.UnlockList = given.Unlocks;
    // A quest the player has any record of is left alone, so repeating this one doesn't set back
    // those after it. One that was just cleared above has a record too and isn't started.
    for (const Str& name : NextOf(*row)) {
      const auto* next = options_.Data.Find("Quest", name);
      if (!next || FindQuest(account, next->ClassId)) continue;
      SetQuest(account, next->ClassId, Started);
      answer.StartedQuests.Add(next->ClassId);
    }
    return answer;
  });
  On<QueryCancelProgress>([](Account& account, const QueryCancelProgress& command) {
    // An unknown quest is granted as well, but gets no record.
    if (FindQuest(account, command.ClassId)) SetQuest(account, command.ClassId, Canceled);
    return Granted<QueryCancelProgress::Response>();
  });

  // Sub-quests are there before they begin.
  On<QuerySubQuestAdd>([](Account& account, const QuerySubQuestAdd& command) {
    auto answer = Granted<QuerySubQuestAdd::Response>();
    for (const int32_t id : command.Quests) {
      // A known quest keeps its state and progress and is reported back. An id that comes twice in
      // one command is added the first time and fails the second.
      if (FindQuest(account, id)) {
        answer.FailQuests.Add(id);
      } else {
        SetQuest(account, id, NeverStarted);
      }
    }
    return answer;
  });
  On<QuerySubQuestStart>([this](Account& account, const QuerySubQuestStart& command) {
    // Its reward is for once, whatever a client asks for.
    const DbIESObject* known = FindQuest(account, command.QuestId);
    const auto* row = options_.Data.Find("Quest", command.QuestId);
    // Refused if the quest is completed and its row has no RepeatableCountLimit. Otherwise it
    // starts with Value 0, even if no QuerySubQuestAdd came before.
    if (known && StateOf(*known) == Completed && row && !row->Bool("RepeatableCountLimit"))
      return Refused<QuerySubQuestStart::Response>("That is done.");
    SetQuest(account, command.QuestId, Started);
    return Granted<QuerySubQuestStart::Response>();
  });

  On<QueryUpdateCraftProgress>([](Account& account, const QueryUpdateCraftProgress& command) {
    auto& quests = account.Player().CraftProgressCheckers;
    // The record that was sent replaces the known one as a whole; nothing is merged or added up.
    DbIESObject* known = Find(quests, command.QuestProgress->ClassId, &DbIESObject::ClassId);
    (known ? *known : quests.Add({})) = *command.QuestProgress;
    return Granted<QueryUpdateCraftProgress::Response>();
  });
  On<QueryCancelCraftProgress>([](Account& account, const QueryCancelCraftProgress& command) {
    auto& quests = account.Player().CraftProgressCheckers;
    // Runs from the end, because removing an entry moves those behind it forward, and a forward
    // loop would skip one. The test comes before the step down, so an empty list ends at once
    // though the index is unsigned.
    for (size_t i = quests.size(); i-- > 0;)
      if (quests[i].ClassId == command.ClassId) quests.RemoveAt(i);
    return Granted<QueryCancelCraftProgress::Response>();
  });
}

}  // namespace LocalServices
