// Operators' commands, as the stand-in carries them out. Whoever asked for one that it refuses is told so.
#include <algorithm>
#include <map>
#include <optional>

#include "base/Format.h"
#include "base/Json.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "data/IES/IESTable.h"
#include "rules/PureFormula/ItemStats.h"
#include "rules/PureFormula/ItemUpgrade.h"
#include "services/LocalServices/RankingRules.h"
#include "services/LocalServices/Rules.h"
#include "services/WebGameService/QuestNames.h"

namespace LocalServices {

using namespace WebGameService::Contracts;
using namespace WebGameService::Contracts::Models;
using namespace WebGameService::Contracts::Models::Persistency;
using Quest::ProgressCheckerState;

namespace {

constexpr int32_t kMostMade = 10'000;  // things, which may all be single ones

// A command under way. Its first word is its own name.
struct Cheat {
  // All of these are borrowed for a single request, so a rule must not keep them after it returns.
  WebGameServer& Server;
  const GameData& Data;
  Account& Owner;
  const Seq<Str>& Words;
  CheatCommand::Response& Answer;
  // Stands when a rule returns false without giving a reason through Refuse.
  Str Refusal = "Nothing fits that, or there is nothing to change.";

  FamilyLoadInfo& Family() const { return Owner.Family; }
  PcLoadInfo& Player() const { return Owner.Player(); }
  // A word that wasn't given reads as empty, so rules needn't count the words first.
  Str Text(size_t word) const { return word < Words.size() ? Words[word] : Str(""); }
  int32_t Int(size_t word, int32_t otherwise = 0) const {
    // A missing word and one that is no number both give `otherwise`. In "createitem 5" the item
    // is word 1, and the count, word 2, falls back to what the rule passes.
    int32_t value;
    return TryParse(Text(word), value) ? value : otherwise;
  }
};

// Whether the command was carried out. If not, the operator is told the refusal.
using Rule = Func<bool(Cheat&)>;
using Rules = std::map<std::string_view, Rule>;

// The experience with which a level ends.
int32_t ExpOf(const GameData& data, std::string_view column, int32_t level) {
  const auto* row = data.Find("Exp", level);
  // A level without a row gives 0, which callers read as "nothing more to reach".
  return row ? row->Int(column) : 0;
}

// Returns false, so that a rule can refuse in one statement.
bool Refuse(Cheat& cheat, const char* why) { return cheat.Refusal = why, false; }

template <class List>
void RemoveWith(List& list, int32_t id, auto member) {
  // Goes from the end, so that a removal doesn't shift the entries still to be looked at.
  for (size_t i = list.size(); i-- > 0;)
    if (list[i].*member == id) list.RemoveAt(i);
}

// Heroes.

void SetExp(Cheat& cheat, int32_t exp) {
  // The level is worked out from the experience and never set by itself, which keeps the two in
  // step.
  cheat.Player().Exp = exp;
  cheat.Player().Level = LevelOf(cheat.Data, "CharExp", exp);
}
// False at the highest level.
bool LevelUp(Cheat& cheat) {
  // Gives what is missing to the end of the level: if it ends at 100 and the hero has 40, that is
  // 60. It goes through GainExp, whose result is passed on in the answer.
  const int64_t before = cheat.Player().Exp, missing = ExpOf(cheat.Data, "CharExp", cheat.Player().Level) - before;
  if (missing > 0) cheat.Answer.Item = static_cast<int32_t>(GainExp(cheat.Owner, cheat.Data, static_cast<int32_t>(missing)));
  // Success is judged by what was really gained and not by what was asked for.
  return cheat.Player().Exp > before;
}
bool JobLevelUp(Cheat& cheat) {
  const int32_t before = cheat.Player().JobExp, missing = ExpOf(cheat.Data, "JobExp1", LevelOf(cheat.Data, "JobExp1", before)) - before;
  if (missing > 0) cheat.Answer.Item = GainJobExp(cheat.Owner, cheat.Data, missing);
  return cheat.Player().JobExp > before;
}
// Up to a point short of the next level.
bool FillJobLevel(Cheat& cheat) {
  const auto* job = cheat.Data.Find("Job", cheat.Player().JobId);
  // A job that the tables don't know counts as one of the first tier.
  const int32_t tier = job ? job->Int("JobTier", 1) : 1;
  const Str column = Format("JobExp{0}", tier);
  // Beyond the last level that is meant for the tier, 10 for the first and 30 for others, the end
  // of that last level is the goal.
  const int32_t level = std::min(LevelOf(cheat.Data, column, cheat.Player().JobExp), tier == 1 ? 10 : 30);
  const int32_t exp = ExpOf(cheat.Data, column, level);
  // If the level ends at 500 and the hero has 420, he gains 79 and stands at 499.
  if (exp > 0) GainJobExp(cheat.Owner, cheat.Data, exp - 1 - cheat.Player().JobExp);
  return exp > 0;
}
bool AcquireJob(Cheat& cheat) {
  const auto* job = cheat.Data.Find("Job", cheat.Text(1));
  // A job that the hero has already is refused, so it can't be listed twice.
  if (!job || Find(cheat.Player().Jobs, job->ClassId, &DbJobObject::ClassId)) return false;
  // The answer carries the new job itself, and the abilities that come with it are added on this
  // side right after.
  cheat.Answer.Objs.Add(AddJob(cheat.Player(), cheat.Server.NextGuid(), job->ClassId));
  AddInnateAbilities(cheat.Player(), cheat.Data, job->ClassId);
  return true;
}
bool SetAbility(Cheat& cheat) {
  const int32_t id = cheat.Int(1), level = cheat.Int(2);
  if (!cheat.Data.Find("Ability", id)) return false;
  // Level 0, or none given, takes the ability away. That succeeds also if the hero didn't have it.
  if (level < 1)
    cheat.Player().Abilities.Remove(id);
  else
    cheat.Player().Abilities.Set(id, {id, level});
  return true;
}
// Two lists, of abilities and their levels.
bool SetAbilities(Cheat& cheat) {
  // "3,7" and "1,5" give ability 3 the level 1 and ability 7 the level 5. Both lists are read in
  // full before anything is set, so a bad number or lists of unequal length change nothing.
  Seq<int32_t> numbers[2];
  for (size_t i = 0; i < 2; ++i)
    for (const auto& word : Split(cheat.Text(i + 1).view(), ',')) {
      int32_t number;
      if (!TryParse(word, number)) return false;
      numbers[i].Add(number);
    }
  if (numbers[0].size() != numbers[1].size()) return false;
  for (size_t i = 0; i < numbers[0].size(); ++i) cheat.Player().Abilities.Set(numbers[0][i], {numbers[0][i], numbers[1][i]});
  return true;
}
bool MaximizeAbilities(Cheat& cheat) {
  // Raises just the abilities that the hero has. One without a row in the table keeps its level.
  for (auto& [id, ability] : cheat.Player().Abilities.Edit())
    if (const auto* row = cheat.Data.Find("Ability", id)) ability.Level = row->Int("MaxLevel", 1);
  return true;
}
bool LearnTitle(Cheat& cheat) {
  const auto* title = cheat.Data.Find("CharacterTitle", cheat.Int(1));
  if (!title) return false;
  // Asking again for a title already learned succeeds as well, but doesn't add it twice.
  if (!cheat.Owner.Progress.Titles.Contains(title->ClassId)) cheat.Owner.Progress.Titles.Add(title->ClassId);
  cheat.Answer.Item = title->ClassId;
  return true;
}
bool LearnAllTitles(Cheat& cheat) {
  for (const auto* title : cheat.Data.All("CharacterTitle"))
    if (!cheat.Owner.Progress.Titles.Contains(title->ClassId)) cheat.Owner.Progress.Titles.Add(title->ClassId);
  // The answer lists all titles of the family, not just the new ones.
  cheat.Answer.Items = cheat.Owner.Progress.Titles;
  return true;
}

// "changeproperty NAME NUMBER". The zone does it by itself, and gets it again from here at the next login.
template <bool IsAdded>
bool Keep(Cheat& cheat, Dict<Str, int32_t>& props, std::string_view table, int32_t classId) {
  int32_t number;
  // Checked before anything is stored, so a refused command leaves the properties alone.
  if (!TryParse(cheat.Text(2), number)) return Refuse(cheat, "Only numbers last beyond the next login.");
  const int32_t* kept = props.Find(cheat.Text(1));
  const auto* row = cheat.Data.Find(table, classId);
  // What the number is added to: the kept value, else the one in the table, else 0. When changing,
  // it starts from 0, so the number itself stands. With 5 kept and 3 given, adding leaves 8 and
  // changing leaves 3.
  const int64_t before = !IsAdded ? 0 : kept ? *kept : row ? row->Int(cheat.Text(1)) : 0;
  // Summed in 64 bits and then clamped, as two large numbers would overflow.
  props.Set(cheat.Text(1), static_cast<int32_t>(std::clamp<int64_t>(before + number, INT32_MIN, INT32_MAX)));
  return true;
}
template <bool IsAdded>
bool SetProperty(Cheat& cheat) {
  // A fourth word means that the command is about somebody else. It then counts as done, but
  // nothing is kept for this hero.
  const bool isOfOthers = !IsAdded && cheat.Words.size() > 3;  // whoever the zone knows by that handle
  return isOfOthers || Keep<IsAdded>(cheat, cheat.Player().Props, "PC", cheat.Player().ClassId);
}
template <bool IsAdded>
bool SetJobProperty(Cheat& cheat) {
  // The properties belong to the job that the hero has now, not to the hero.
  DbJobObject* job = Find(cheat.Player().Jobs, cheat.Player().JobId, &DbJobObject::ClassId);
  if (!job || !Keep<IsAdded>(cheat, job->Props, "Job", job->ClassId)) return false;
  // The hero carries a copy of the current job's experience, which is taken anew in case the
  // property has changed it.
  cheat.Player().JobExp = job->JobExp();
  return true;
}

void AddHeroCheats(Rules& rules) {
  rules["levelup"] = LevelUp;
  rules["levelreset"] = [](Cheat& cheat) { return SetExp(cheat, 0), true; };
  // The zone gives the same experience.
  rules["setlevel"] = [](Cheat& cheat) { return SetExp(cheat, ExpOf(cheat.Data, "CharExp", std::min(cheat.Int(1), 99) - 1)), true; };
  rules["setexp99"] = [](Cheat& cheat) {
    // One point short of the end of the level: 999 if it ends at 1000. A level above 50 is treated
    // as 50.
    return SetExp(cheat, ExpOf(cheat.Data, "CharExp", std::min(cheat.Player().Level, 50)) - 1), true;
  };
  rules["joblevelup"] = JobLevelUp;
  rules["setjobexp99"] = FillJobLevel;
  rules["acquirejob"] = AcquireJob;
  rules["setability"] = SetAbility;
  // The lists come with the command, so both names can share one rule.
  rules["jobabilitymaxlevel"] = rules["jobcategoryabilitymaxlevel"] = SetAbilities;
  rules["ownabilitymaxlevel"] = MaximizeAbilities;
  rules["resetability"] = [](Cheat& cheat) { return cheat.Player().Abilities = empty, true; };
  rules["learnchartitle"] = LearnTitle;
  rules["learnallchartitle"] = LearnAllTitles;
  rules["addproperty"] = SetProperty<true>;
  rules["changeproperty"] = SetProperty<false>;
  rules["addjobproperty"] = SetJobProperty<true>;
  rules["changejobproperty"] = SetJobProperty<false>;
}

// Equipment.

// One step, as a player could make it; false if there is none.
using Step = bool (*)(const GameData& data, const GameData::Row& row, DbItemObject& item);

bool RaiseLevel(const GameData& data, const GameData::Row& row, DbItemObject& item) {
  // The limit depends on the transcendence, so an item that stops here can go on after Transcend.
  if (item.Level >= PureFormula::ItemUtil::GetMaxLevel(*data.Table("Item").Get(row.ClassId), item.Transcendence)) return false;
  // Brings the experience up to what the table has for the level being left, in the column of the
  // item's grade. More than that is kept.
  for (const auto* level : data.OfCategory("ItemEXPTable", CategoryOf(row)))
    if (level->Int("Condition") == item.Level) item.Exp = std::max(item.Exp, level->Int(GradeOf(row)));
  // The raised number is never 0 here, so it also serves as the "true" of a step that was made.
  return ++item.Level;
}
bool Reinforce(const GameData& data, const GameData::Row& row, DbItemObject& item) {
  // Nothing is paid. The row of costs for the present reinforcement is looked up because its
  // absence shows that there is no further step.
  const Str cost = PureFormula::ItemUtil::GetItemReinforceCostClassName(CategoryOf(row), row.Int("Grade", 1), item.Reinforce);
  if (!data.Find("ItemReinforceCost", cost)) return false;
  item.Props.Set("Durability", DurabilityOf(data, row, item));
  return ++item.Reinforce;
}
bool Transcend(const GameData& data, const GameData::Row& row, DbItemObject& item) {
  // As with Reinforce, the costs only tell whether there is a next step: an item at 2 needs a row
  // for 3 among those of its grade.
  const auto costs = data.OfCategory("TranscendenceCost", GradeOf(row));
  const auto isNext = [&](const auto* cost) { return cost->Int("Transcendence") == item.Transcendence + 1; };
  return std::ranges::any_of(costs, isNext) && ++item.Transcendence;
}
// Of all that the hero wears, by so many steps.
template <Step Improve>
bool ImproveWorn(Cheat& cheat) {
  for (DbItemObject& item : cheat.Player().Items.Edit()) {
    // Null for what isn't worn or isn't in the table, which skips the loop below.
    const auto* row = item.IsEquipped ? cheat.Data.Find("Item", item.ClassId) : nullptr;
    // Counts the steps left. If 5 were asked for and 2 were possible, 3 remain; being fewer than
    // 5, they show that the item has changed and belongs in the answer.
    int32_t steps = cheat.Int(1);
    while (row && steps > 0 && Improve(cheat.Data, *row, item)) --steps;
    if (steps < cheat.Int(1)) cheat.Answer.UpdatedItems.Add(item);
  }
  // When every worn item is at its limit, or no number was given, nothing was updated and the
  // command is refused.
  return !cheat.Answer.UpdatedItems.empty();
}

// The first word is the item's id.
DbItemObject* NamedItem(Cheat& cheat) {
  // Read as 64 bits here, as Int would not hold all ids.
  uint64_t guid;
  return TryParse(cheat.Text(1), guid) ? FindItem(cheat.Owner, guid) : nullptr;
}
bool WearOut(Cheat& cheat) {
  DbItemObject* item = NamedItem(cheat);
  if (!item) return false;
  item->Props.Set("Durability", 0);
  cheat.Answer.UpdatedItems.Add(*item);
  return true;
}
// "item_option ID PLACE OPTION VALUE".
bool SetOption(Cheat& cheat) {
  DbItemObject* item = NamedItem(cheat);
  if (!item || !cheat.Data.Find("ItemOption", cheat.Int(3))) return false;
  // The option and its value are two properties with the same place in their names: place 2 sets
  // OptionSlot2 and OptionSlotValue2.
  item->Props.Set(Format("OptionSlot{0}", cheat.Int(2)), cheat.Int(3));
  item->Props.Set(Format("OptionSlotValue{0}", cheat.Int(2)), cheat.Int(4));
  // Places count from 0, so one at place 2 needs a count of 3. A higher count stays, or options in
  // later places would be lost.
  item->Props.Set("OptionCount", std::max(item->GetOrDefault("OptionCount", 0), cheat.Int(2) + 1));
  cheat.Answer.UpdatedItems.Add(*item);
  return true;
}

void AddItemCheats(Rules& rules) {
  rules["item_levelup"] = ImproveWorn<RaiseLevel>;
  rules["item_reinforce"] = ImproveWorn<Reinforce>;
  rules["item_transcendence"] = ImproveWorn<Transcend>;
  rules["item_durability_zero"] = WearOut;
  rules["item_option"] = SetOption;
}

// The family.

void TellFamilyItem(Cheat& cheat, const DbFamilyItem& item) {
  // The answer holds the new total and not the change, so an item that is used up is told with 0.
  DbIESObject& object = cheat.Answer.Objs.Add({.ClassId = item.ClassId, .Idspace = "FamilyItem"});
  object.Props.Set("StackCount", item.StackCount);
}
bool CreateFamilyItem(Cheat& cheat) {
  // Without a count it is one. An unknown item or a count below 1 is refused before anything is
  // given.
  if (!cheat.Data.Find("FamilyItem", cheat.Int(1)) || cheat.Int(2, 1) < 1) return false;
  const Given given = cheat.Server.Give(cheat.Owner, {{.Kind = GoodsKind::FamilyItem, .ClassId = cheat.Int(1), .Count = cheat.Int(2, 1)}});
  // One kind of goods was handed in, so the first entry is the one wanted.
  TellFamilyItem(cheat, given.FamilyItems[0]);
  return true;
}
bool RemoveFamilyItem(Cheat& cheat) {
  DbFamilyItem* item = Find(cheat.Family().FamilyItems, cheat.Int(1), &DbFamilyItem::ClassId);
  if (!item) return false;
  // Without a count all are taken. The entry stays with 0 instead of being removed, and taking
  // more than there are also ends at 0.
  item->StackCount = std::max(item->StackCount - cheat.Int(2, item->StackCount), 0);
  TellFamilyItem(cheat, *item);
  return true;
}
bool RemoveFamilyItems(Cheat& cheat) {
  for (DbFamilyItem& item : cheat.Family().FamilyItems.Edit()) item.StackCount = 0, TellFamilyItem(cheat, item);
  return true;
}
bool AddFamilyBuff(Cheat& cheat) {
  if (!cheat.Data.Find("FamilyBuff", cheat.Int(1)) || cheat.Int(2, 1) < 1) return false;
  // The answer's number is the time that the buff has left, in seconds.
  cheat.Answer.Item = static_cast<int32_t>(GiveFamilyBuff(cheat.Owner, cheat.Int(1), cheat.Int(2, 1)).RemainTimeSec);
  return true;
}
// Nobody has less than nothing.
int32_t Raised(int32_t sum, int32_t by) { return static_cast<int32_t>(std::clamp<int64_t>(int64_t{sum} + by, 0, INT32_MAX)); }

bool AddMoney(Cheat& cheat) {
  // A negative number takes money away, but not below 0: 100 with -250 leaves 0. The answer holds
  // the new sum.
  cheat.Answer.Item = cheat.Family().CurrentGameMoney = Raised(cheat.Family().CurrentGameMoney, cheat.Int(1));
  return true;
}
// Also TP, both paid and free ones.
bool AddFamilyProperty(Cheat& cheat) {
  const Str name = cheat.Text(1);
  // May be null, and then TP and BonusTP are stored like other properties. Otherwise the number is
  // added to these two, while any other property is set to it.
  auto& cash = cheat.Family().CurrentCash;
  if (name.empty()) return false;
  if (name == "TP" && cash)
    cash->TP = Raised(cash->TP, cheat.Int(2));
  else if (name == "BonusTP" && cash)
    cash->BonusTP = Raised(cash->BonusTP, cheat.Int(2));
  else
    cheat.Family().Props.Set(name, cheat.Int(2));
  return true;
}
bool AddFamilyPoints(Cheat& cheat) {
  // The family's experience is raised by points; no level is stored here.
  cheat.Answer.Item = cheat.Family().Exp = Raised(cheat.Family().Exp, cheat.Int(1));
  return true;
}
bool LearnRecipes(Cheat& cheat, int32_t only) {
  bool isLearned = false;
  // With 0 for `only` all are learned. Those known already are found and not added again.
  for (const auto* recipe : cheat.Data.All("CraftCategory"))
    if (only == 0 || recipe->ClassId == only)
      isLearned = FindOrAdd(cheat.Family().CraftCategories, recipe->ClassId, &DbCraftInfo::CraftCategory).CraftCategory;
  return isLearned;
}
bool Unlock(Cheat& cheat) {
  // Only names from the table can be unlocked. A number of 0 stores 0 under the name.
  if (!cheat.Data.Find("Unlock", cheat.Text(1))) return false;
  cheat.Family().Props.Set(cheat.Text(1), cheat.Int(2, 1));
  return true;
}
bool UnlockAll(Cheat& cheat) {
  // Takes the unlocks of the category "Family" alone; the condition of dungeons isn't looked up
  // there and is set separately.
  for (const auto* unlock : cheat.Data.OfCategory("Unlock", "Family")) cheat.Family().Props.Set(unlock->ClassName, 1);
  cheat.Family().Props.Set("DungeonConditionUnlock", 1);
  return LearnRecipes(cheat, 0);
}
bool LockAgain(Cheat& cheat) {
  // Walks over a copy, as properties are removed on the way. Each one whose name contains the word
  // goes: "Craft" removes "Unlock_Craft". An empty word is part of any name and is therefore ruled
  // out.
  for (const auto& [name, value] : Dict<Str, int32_t>(cheat.Family().Props))
    if (!cheat.Text(1).empty() && name.view().find(cheat.Text(1).view()) != std::string_view::npos) cheat.Family().Props.Remove(name);
  return true;
}

void AddFamilyCheats(Rules& rules) {
  rules["createfamilyitem"] = CreateFamilyItem;
  rules["removefamilyitem"] = RemoveFamilyItem;
  rules["removeallfamilyitem"] = RemoveFamilyItems;
  rules["addfamilybuff"] = AddFamilyBuff;
  // A buff is kept in two places, the list and the times at which it ends; both have to be emptied
  // together.
  rules["family_buff_clear"] = [](Cheat& cheat) {
    return cheat.Family().FamilyBuffList = empty, cheat.Owner.Progress.BuffEnds = empty, true;
  };
  rules["family_restpoint_set"] = [](Cheat& cheat) { return cheat.Answer.Item = cheat.Family().RestPoint = cheat.Int(1), true; };
  rules["addgamemoney"] = AddMoney;
  rules["addfamilyproperty"] = rules["familyproperty"] = AddFamilyProperty;
  // A new, empty record rather than null, so that AddFamilyProperty can add TP to it afterwards.
  rules["resetfamilycash"] = [](Cheat& cheat) { return cheat.Family().CurrentCash = Ref<ServiceCommon::CashSimpleInfo>::New(), true; };
  rules["familylevelup"] = AddFamilyPoints;
  rules["familylevelreset"] = [](Cheat& cheat) { return cheat.Family().Exp = 0, true; };
  rules["alllevelreset"] = [](Cheat& cheat) { return cheat.Family().Exp = 0, SetExp(cheat, 0), true; };
  // The number is checked first, because 0 would mean all recipes to LearnRecipes.
  rules["learncraft"] = [](Cheat& cheat) { return cheat.Int(1) && LearnRecipes(cheat, cheat.Int(1)); };
  rules["learnallrecipe"] = [](Cheat& cheat) { return cheat.Family().Props.Set("Unlock_Craft", 1), LearnRecipes(cheat, 0); };
  rules["craft_delete_all"] = [](Cheat& cheat) { return cheat.Family().CraftCategories = empty, true; };
  rules["unlock"] = Unlock;
  rules["unlockremove"] = LockAgain;
  // Both names unlock everything, not just dungeons.
  rules["allunlock"] = rules["unlockdungeon"] = UnlockAll;
  // Without a number the condition is set to 0, so the same command also undoes it.
  rules["unlockdungeoncond"] = [](Cheat& cheat) { return cheat.Family().Props.Set("DungeonConditionUnlock", cheat.Int(1)), true; };
}

// Fellows and other companions.

bool AddFellow(Cheat& cheat, const GameData::Row& row) {
  // One that the family has already is left as it is, with its level and rank.
  if (Find(cheat.Family().FamilyFellows, row.ClassId, &FellowData::ClassId)) return false;
  cheat.Family().FamilyFellows.Add({.ClassId = row.ClassId, .Level = 1, .Rank = 1, .Stamina = MaxStaminaOf(&row)});
  return true;
}
void TellKupole(Cheat& cheat, const DbFamilyVidaru& kupole) {
  DbIESObject& object = cheat.Answer.Objs.Add({.ClassId = kupole.ClassId, .Idspace = "Vidaru"});
  object.Props.Set("Exp", kupole.Exp);
  object.Props.Set("Rank", kupole.Rank);
}
void AddKupole(Cheat& cheat, const GameData::Row& row, int32_t rank) {
  DbFamilyVidaru& kupole = FindOrAdd(cheat.Family().FamilyVidarus, row.ClassId, &DbFamilyVidaru::ClassId);
  // The rank can rise but not fall: one of rank 3 stays so if 2 is asked for. A new one gets at
  // least 1.
  kupole.Rank = std::max({kupole.Rank, rank, 1});
  TellKupole(cheat, kupole);
}
bool AddCompanion(Cheat& cheat) {
  const auto* row = cheat.Data.Find("Companion", cheat.Int(1));
  // FindOrAdd below doesn't say whether it found or added, so a companion that is already there is
  // refused here.
  if (!row || Find(cheat.Family().FamilyCompanions, row->ClassId, &DbCompanionInfo::ClassId)) return false;
  DbCompanionInfo& companion = FindOrAdd(cheat.Family().FamilyCompanions, row->ClassId, &DbCompanionInfo::ClassId);
  companion.Level = 1;
  DbIESObject& object = cheat.Answer.Objs.Add({.ClassId = row->ClassId, .Idspace = "Companion"});
  // The comparison gives 1 for "level" and 0 for the other two, which are the values of a new
  // companion.
  for (const char* name : {"level", "exp", "status"}) object.Props.Set(name, name == std::string_view("level"));
  return true;
}

void AddPartnerCheats(Rules& rules) {
  rules["fellowadd"] = [](Cheat& cheat) {
    const auto* row = cheat.Data.Find("Fellow", cheat.Int(1));
    return row && AddFellow(cheat, *row);
  };
  rules["fellowaddall"] = [](Cheat& cheat) {
    // What AddFellow returns is ignored, so the fellows that the family has don't stop the others.
    // The category "Extends" is left out here, though "fellowadd" takes any row.
    for (const auto* row : cheat.Data.All("Fellow"))
      if (row->Category != "Extends") AddFellow(cheat, *row);
    return true;
  };
  rules["fellowcleanup"] = [](Cheat& cheat) { return cheat.Family().FamilyFellows = empty, true; };
  rules["createkupole"] = [](Cheat& cheat) {
    // Looked up by the text of the word, unlike fellows and companions, which go by number.
    const auto* row = cheat.Data.Find("Vidaru", cheat.Text(1).view());
    if (row) AddKupole(cheat, *row, cheat.Int(2, 1));
    return row != nullptr;
  };
  rules["addallkupole"] = [](Cheat& cheat) {
    // Those already there keep a higher rank and are told in the answer as well.
    for (const auto* row : cheat.Data.All("Vidaru")) AddKupole(cheat, *row, 1);
    return true;
  };
  rules["cleanupkupole"] = [](Cheat& cheat) { return cheat.Family().FamilyVidarus = empty, true; };
  rules["createcompanion"] = AddCompanion;
  rules["removecompanion"] = [](Cheat& cheat) {
    return RemoveWith(cheat.Family().FamilyCompanions, cheat.Int(1), &DbCompanionInfo::ClassId), true;
  };
  rules["cleanupcompanion"] = [](Cheat& cheat) { return cheat.Family().FamilyCompanions = empty, true; };
}

// Quests.

bool IsMain(const GameData& data, int32_t quest) {
  const auto* row = data.Find("Quest", quest);
  // A quest that the tables don't know counts as a side quest, and Forget treats it so.
  return row && row->Bool("MainQuest");
}
void Forget(Cheat& cheat, bool ofMain, bool ofOthers) {
  auto& quests = cheat.Player().QuestProgressCheckers;
  // From the end, as entries are removed on the way. Each flag decides for its own kind of quest.
  for (size_t i = quests.size(); i-- > 0;)
    if (IsMain(cheat.Data, quests[i].ClassId) ? ofMain : ofOthers) quests.RemoveAt(i);
}
// Starts a main quest as if all before it were done.
bool GoToMainQuest(Cheat& cheat) {
  const auto* wanted = cheat.Data.Find("Quest", cheat.Text(1).view());
  if (!wanted || !IsMain(cheat.Data, wanted->ClassId)) return false;
  // All main quests go first, or later ones would remain when going back: from the tenth to the
  // fourth, the first three end up completed and the fourth started. Side quests are untouched.
  Forget(cheat, true, false);
  for (const auto* before : MainQuestsBefore(cheat.Data, *wanted)) SetQuest(cheat.Owner, before->ClassId, ProgressCheckerState::Completed);
  SetQuest(cheat.Owner, wanted->ClassId, ProgressCheckerState::Started);
  for (const DbIESObject& quest : cheat.Player().QuestProgressCheckers)
    if (IsMain(cheat.Data, quest.ClassId)) cheat.Answer.Objs.Add(quest);
  return true;
}
// Without a count the quest gets as many as it asks for, which fulfils it. A quest that the hero
// doesn't have is refused rather than started.
bool SetQuestCount(Cheat& cheat, std::optional<int32_t> count) {
  const auto* row = cheat.Data.Find("Quest", cheat.Text(1).view());
  DbIESObject* quest = row ? Find(cheat.Player().QuestProgressCheckers, row->ClassId, &DbIESObject::ClassId) : nullptr;
  if (!quest) return false;
  quest->Props.Set("Value", count.value_or(row->Int("trigger_count", 1)));
  cheat.Answer.Objs.Add(*quest);
  return true;
}
// As the client has kept them: names by what had become of each.
bool RestoreQuests(Cheat& cheat) {
  std::string record;
  // The record is JSON that was cut into words at its spaces, so it is joined again from word 1
  // on.
  for (size_t i = 1; i < cheat.Words.size(); ++i) record += (i > 1 ? " " : "") + std::string(cheat.Words[i]);
  Dict<Str, Seq<Str>> quests;
  try {
    // Decoded in full before anything is forgotten, so an unreadable or empty record leaves the
    // hero's quests as they are.
    Json::Decode(record, quests);
  } catch (const std::exception&) {
    return false;
  }
  if (quests.empty()) return false;
  Forget(cheat, true, true);
  for (const auto& [state, names] : quests) {
    // Null for a state that the enum doesn't know; the quests listed under it are then skipped, as
    // are unknown names.
    const auto* member = EnumInfoOf<ProgressCheckerState>().Find(state);
    for (const Str& name : names) {
      const auto* row = member ? cheat.Data.Find("Quest", name.view()) : nullptr;
      if (!row) continue;
      if (IsMain(cheat.Data, row->ClassId))
        for (const auto* before : MainQuestsBefore(cheat.Data, *row))
          SetQuest(cheat.Owner, before->ClassId, ProgressCheckerState::Completed);
      SetQuest(cheat.Owner, row->ClassId, static_cast<ProgressCheckerState>(member->Value));
    }
  }
  // All quests are sent, since none of the former ones were kept.
  cheat.Answer.Objs = cheat.Player().QuestProgressCheckers;
  return true;
}

void AddQuestCheats(Rules& rules) {
  // The zone starts it, too.
  rules["startsubquest"] = [](Cheat& cheat) {
    const auto* quest = cheat.Data.Find("Quest", cheat.Text(1).view());
    // The quest may be of either kind; unlike "changequest", this leaves the other quests alone.
    if (quest) SetQuest(cheat.Owner, quest->ClassId, ProgressCheckerState::Started);
    return quest != nullptr;
  };
  rules["changequest"] = GoToMainQuest;
  rules["truncatemainquest"] = [](Cheat& cheat) { return Forget(cheat, true, false), true; };
  rules["truncatesubquest"] = [](Cheat& cheat) { return Forget(cheat, false, true), true; };
  rules["truncatequest"] = [](Cheat& cheat) { return Forget(cheat, true, true), true; };
  // An empty count stands for the quest's own goal, while "setquestcount" without a number sets 0.
  rules["questclearforce"] = [](Cheat& cheat) { return SetQuestCount(cheat, {}); };
  rules["setquestcount"] = [](Cheat& cheat) { return SetQuestCount(cheat, cheat.Int(2)); };
  rules["pushquestrecord"] = RestoreQuests;
}

// Achievements and what each day brings.

// So much, or as much as the last step asks for.
int32_t Wanted(const Cheat& cheat, std::string_view table, std::string_view category, std::string_view column) {
  // With steps at 10, 50 and 200 and no number given, the result is 200, so that all steps are
  // reached. A given number is taken as it is. Without any steps it is 1.
  int32_t most = 1;
  for (const auto* step : cheat.Data.OfCategory(table, category)) most = std::max(most, step->Int(column));
  return cheat.Int(2, most);
}
bool Achieve(Cheat& cheat, const GameData::Row* row, bool isReset = false) {
  if (!row) return false;
  AchievementModel& known = FindOrAdd(cheat.Family().Achievements, row->ClassId, &AchievementModel::ClassId);
  // The right side is complete before it is assigned, so it can still read the old RewardLevel.
  // That is kept, and rewards already taken don't come again, unless all is reset.
  known = {.ClassId = row->ClassId,
           .Value = isReset ? 0 : Wanted(cheat, "AchievementReward", row->ClassName, "Value"),
           .RewardLevel = isReset ? 0 : known.RewardLevel};
  cheat.Answer.Achievements.Add(known);
  return true;
}
bool Master(Cheat& cheat, const GameData::Row* row, bool isReset = false) {
  if (!row) return false;
  auto& known = FindOrAdd(cheat.Owner.Progress.MasterAchievements, row->ClassId, &MasterAchievementModel::ClassId);
  // Only the count changes here; what was rewarded stays until a reset clears it below.
  known.Count = isReset ? 0 : Wanted(cheat, "MasterAchievementReward", row->ClassName, "Count");
  if (isReset) known.LastRewardedIdx = 0, known.IsComplete = false;
  cheat.Answer.MasterAchievements.Set(row->ClassId, known.Count);
  return true;
}
// The row that the command names, or each one.
template <bool (*Apply)(Cheat&, const GameData::Row*, bool)>
Rule ToRows(const char* table, bool isReset, bool toAll) {
  return [=](Cheat& cheat) {
    // A given number picks one row. An unknown one gives a null row, which both Achieve and Master
    // refuse.
    if (!toAll && cheat.Int(1)) return Apply(cheat, cheat.Data.Find(table, cheat.Int(1)), isReset);
    // Without a number a reset goes on to all rows, but completing does not: for that there is a
    // command of its own.
    if (!toAll && !isReset) return false;
    for (const auto* row : cheat.Data.All(table)) Apply(cheat, row, isReset);
    return true;
  };
}

void AddContentCheats(Rules& rules) {
  rules["achievement_complete"] = ToRows<Achieve>("Achievement", false, false);
  rules["achievement_all_complete"] = ToRows<Achieve>("Achievement", false, true);
  rules["achievement_reset"] = ToRows<Achieve>("Achievement", true, false);
  rules["master_achievement_complete"] = ToRows<Master>("MasterAchievement", false, false);
  rules["master_achievement_complete_all"] = ToRows<Master>("MasterAchievement", false, true);
  rules["master_achievement_reset"] = ToRows<Master>("MasterAchievement", true, false);
  // The zone replays what the player would have done for them.
  rules["field_achieve_complete"] = rules["field_achievement_all_complete"] = [](Cheat&) { return true; };
  rules["field_achievement_reset"] = [](Cheat& cheat) {
    // Both lists are emptied by this one command.
    return cheat.Family().FieldAchievements = empty, cheat.Family().WikiList = empty, true;
  };
  rules["tutorial_reset"] = [](Cheat&) { return true; };  // its property comes with a request of its own
  rules["daily_quest_reset"] = [](Cheat& cheat) { return cheat.Family().DailyQuestList = empty, true; };
  // Moves the recorded day, not the clock. Each call goes back a day further.
  rules["daily_quest_yesterday"] = [](Cheat& cheat) { return cheat.Owner.Progress.Day = cheat.Owner.Progress.Day.AddDays(-1), true; };
  rules["daily_event_yesterday"] = [](Cheat& cheat) {
    // Moves the time of each event back by a day and keeps the rest of its progress.
    for (EventProgress& event : cheat.Owner.Progress.Events.Edit()) event.ClearedAt = event.ClearedAt.AddDays(-1);
    return true;
  };
  rules["family_login_reset"] = [](Cheat& cheat) { return cheat.Owner.Progress.Events = empty, true; };
  rules["mapfog_complete"] = [](Cheat& cheat) {
    auto& fog = cheat.Owner.Progress.MapFog.Edit()[cheat.Int(0)];  // the zone sends the map alone
    // The exchange gives the former state, so a map enters the list once, however often the
    // command comes.
    if (!std::exchange(fog.IsComplete, true)) cheat.Family().MapfogCompleteList.Add(cheat.Int(0));
    return true;
  };
  rules["resetlocalrewards"] = [](Cheat&) { return true; };  // they begin anew with each question
  rules["dungeon_fee_reset"] = rules["dungeon_fee_clear"] = [](Cheat& cheat) { return cheat.Owner.Progress.DungeonFees = empty, true; };
  rules["dungeon_infinitedungeon_alllock"] = [](Cheat& cheat) {
    // Records of other dungeons stay, since the rows are taken from this category alone.
    for (const auto* floor : cheat.Data.OfCategory("Dungeon", "InfiniteDungeon"))
      RemoveWith(cheat.Owner.Progress.DungeonRecords, floor->ClassId, &DungeonHistoryInfo::DungeonClass);
    return true;
  };
  rules["battlepass_rm"] = [](Cheat& cheat) { return cheat.Owner.Progress.BattlePasses = empty, true; };
  // The second one brings something.
  rules["familymailcheat"] = rules["familymailcheat_2"] = rules["charmailcheat"] = [](Cheat& cheat) {
    // Three commands share this rule, and word 0 tells which one it was.
    StoredMail mail;
    mail.Sender = "The operators", mail.Title = "A trial";
    if (cheat.Text(0) == "familymailcheat_2") mail.attach = Attachments(cheat.Data, {empty}, 1000, 10);
    // Meant for the current hero alone; the other two leave this unset.
    if (cheat.Text(0) == "charmailcheat") mail.CharGuid = cheat.Player().Guid;
    cheat.Server.SendMail(cheat.Owner, mail);
    return true;
  };
  // Who stands for the family stays, and who is in the world.
  rules["removecharacters"] = [](Cheat& cheat) {
    // The heroes aren't removed from the list here. They are marked with the present time, and
    // CountDeletions then works on these marks.
    for (const PcLoadInfo& hero : cheat.Owner.Characters)
      if (hero.Guid != Representative(cheat.Owner) && hero.Guid != cheat.Player().Guid)
        cheat.Owner.Progress.Deletions.Set(hero.Guid, DateTime::UtcNow());
    return CountDeletions(cheat.Owner), true;
  };
}

// Rankings.

void AddRankingCheats(Rules& rules) {
  using enum Models::RankingEventType;
  // A list is known by its ranking and its type together: RankingDungeon is there three times, by
  // period, by day and by high score. Each row gives two commands, one that sets points and one
  // that rewards.
  constexpr struct {
    const char *Set, *Reward, *Ranking;
    Models::RankingEventType List;
  } kLists[] = {
      {"ranking_setoverallpoint", "ranking_rewardoverallpoint", "OverAllPoint", HighScore},
      {"ranking_setmasterachievementpoint", "ranking_rewardmasterachievementpoint", "MasterAchievementPoint", Period},
      {"ranking_setfieldbosspoint", "ranking_rewardfieldbosspoint", "FieldBossPoint", Period},
      {"ranking_setrepeatquestpoint", "ranking_rewardrepeatquestpoint", "RepeatQuestPoint", Period},
      {"ranking_setdungeonperiodpoint", "ranking_rewarddungeonperiodpoint", "RankingDungeon", Period},
      {"ranking_setdungeondailypoint", "ranking_rewarddungeondailypoint", "RankingDungeon", Daily},
      {"ranking_setdungeonhighscorepoint", "ranking_rewarddungeonhighscorepoint", "RankingDungeon", HighScore},
  };
  for (const auto& list : kLists) {
    // The row is captured by value, because the rules are called long after this table is gone.
    rules[list.Set] = [list](Cheat& cheat) {
      int32_t points;
      if (!TryParse(cheat.Text(1), points) || points < 0) return Refuse(cheat, "How many points?");
      // Refuse returns false, so it only runs when the points couldn't be set, and its result is
      // that of the rule.
      return SetRankingPoints(cheat.Owner, cheat.Data, list.Ranking, list.List, points) || Refuse(cheat, "This world has no such list.");
    };
    rules[list.Reward] = [list](Cheat& cheat) {
      return RewardRank(cheat.Server, cheat.Owner, cheat.Data, list.Ranking, list.List) ||
             Refuse(cheat, "This world has no such list, or nothing for that place.");
    };
  }
}

// The family's guild.

bool SetGuildProperty(Cheat& cheat, StoredGuild& guild) {
  const Str name = cheat.Text(1);
  // A level without a row in the table is not set; the command then ends in the refusal below.
  if (name == "Level" && cheat.Data.Find("Guild", cheat.Int(2))) return guild.Level = cheat.Int(2), true;
  if (name == "GameMoney") return guild.GameMoney = std::max(cheat.Int(2), 0), true;
  return Refuse(cheat, "It has a Level and GameMoney.");
}
bool SetMembersProperty(Cheat& cheat, StoredGuild&) {
  const Str name = cheat.Text(1);
  // No number, or a negative one, counts as 0.
  const int32_t value = std::max(cheat.Int(2), 0);
  // Changes the asker's own membership. The guild is passed because all entries of kGuildCheats
  // share one signature, and it isn't used.
  Models::FamilyAsset& asset = cheat.Owner.Membership.Asset;
  if (name == "GuildSymbol") return asset.GuildSymbol = value, true;
  if (name == "AccumulateDonationMoney") return asset.AccumulateDonationMoney = value, true;
  if (name == "TodayDonationMoneyAmount") return asset.TodayDonationMoneyAmount = value, true;
  return Refuse(cheat, "Members have GuildSymbol, AccumulateDonationMoney and TodayDonationMoneyAmount.");
}
// The next level has to be in the table, so a guild at the highest one is refused and keeps its
// level.
bool RaiseGuild(Cheat& cheat, StoredGuild& guild) { return cheat.Data.Find("Guild", guild.Level + 1) && ++guild.Level; }

// Kept apart from the other rules because these need a guild. AddCheatRules looks it up once for
// all of them, so that each one can rely on having it.
constexpr struct {
  const char* Command;
  bool (*Apply)(Cheat&, StoredGuild&);
} kGuildCheats[] = {
    {"guildproperty", SetGuildProperty},
    {"guildfamilyproperty", SetMembersProperty},
    {"guildlevelupfree", RaiseGuild},
    {"guildmastershoptime", [](Cheat&, StoredGuild& guild) { return guild.SoldOut = empty, true; }},
    {"guildattendancereset", [](Cheat& cheat, StoredGuild&) { return cheat.Owner.Membership.HasAttended = false, true; }},
    {"guild_donation_reset", [](Cheat& cheat, StoredGuild&) { return cheat.Owner.Membership.Asset.TodayDonationMoneyAmount = 0, true; }},
    {"guildpenaltyreset", [](Cheat& cheat, StoredGuild&) { return Refuse(cheat, "Here one may join the next guild at once."); }}};

// Chances and shares, in percent.

// Without a number all is as the tables say.
bool SetRate(Cheat& cheat, Dict<Str, int32_t>& rates) {
  int32_t percent;
  // The rate is stored under the command's own name, which is why the constants in Rates serve
  // both as commands and as keys. Removing it brings back what the tables say.
  if (cheat.Text(1).empty()) return rates.Remove(cheat.Text(0)), true;
  // 0 is allowed and differs from no number: it is stored as a rate, while an empty word removes
  // the rate.
  if (!TryParse(cheat.Text(1), percent) || percent < 0 || percent > 10000) return Refuse(cheat, "How many percent, up to 10000?");
  return rates.Set(cheat.Text(0), percent), true;
}

}  // namespace

void WebGameServer::AddCheatRules() {
  const auto isOperator = [this](const Account& account) {
    // The name "*" makes everyone an operator. Others are compared by the user name of the account
    // and not by the family's name.
    return std::ranges::any_of(operators_, [&](const Str& name) { return name == "*" || name == account.Family.UserName; });
  };
  On<CheatAuthCheck>([isOperator](Account& account, const CheatAuthCheck&) { return CheatAuthCheck::Response{isOperator(account)}; });

  Rules rules;
  AddHeroCheats(rules);
  AddItemCheats(rules);
  AddFamilyCheats(rules);
  AddPartnerCheats(rules);
  AddQuestCheats(rules);
  AddContentCheats(rules);
  AddRankingCheats(rules);
  // The guild is looked up at each call, as a family can join or leave one after the rules are
  // made.
  for (const auto& each : kGuildCheats)
    rules[each.Command] = [this, each](Cheat& cheat) {
      StoredGuild* guild = GuildOf(cheat.Family().FamilyName);
      return guild ? each.Apply(cheat, *guild) : Refuse(cheat, "Your family has no guild.");
    };
  // These two are kept with the account and concern it alone, while the next one changes the state
  // of the whole server.
  rules[Rates::Reinforce] = rules[Rates::DungeonRewards] = [](Cheat& cheat) { return SetRate(cheat, cheat.Owner.Progress.Rates); };
  rules[Rates::DungeonRewardsOfAll] = [this](Cheat& cheat) { return SetRate(cheat, state_.Rates); };
  rules["createitem"] = rules["createitemat"] = [this](Cheat& cheat) {
    // All checks come before Gain, so a refused command creates nothing. Without a count it is
    // one.
    if (!cheat.Data.Find("Item", cheat.Int(1)) || cheat.Int(2, 1) < 1) return false;
    if (cheat.Int(2, 1) > kMostMade) return Refuse(cheat, "So many at once take too long.");
    Gain(cheat.Owner, cheat.Int(1), cheat.Int(2, 1), cheat.Answer.CreatedItems, cheat.Answer.UpdatedItems);
    return true;
  };
  rules["creatallfurniture"] = [this](Cheat& cheat) {
    // AddFurniture needs a list to fill. It isn't passed on, so the answer doesn't name the new
    // pieces.
    Seq<BarrackFurniture> created{empty};
    for (const auto* row : cheat.Data.All("Furniture")) AddFurniture(cheat.Owner, row->ClassId, 1, created);
    return true;
  };

  // The market.
  rules["marketmailcheat"] = [this](Cheat& cheat) {
    if (!cheat.Data.Find("Item", cheat.Int(1)) || cheat.Int(2, 1) < 1) return Refuse(cheat, "Which item?");
    if (cheat.Int(2, 1) > kMostMade) return Refuse(cheat, "So many at once take too long.");
    // Serves as a parcel only: it never enters the offers of the market, but SendGoods takes the
    // goods from it.
    StoredOffer offer;
    offer.itemClassId = static_cast<uint32_t>(cheat.Int(1));
    offer.Item.ClassId = cheat.Int(1), offer.Item.Idspace = "Item";
    // The count applies to items that stack. Of one that doesn't, a single piece is sent whatever
    // the number.
    SendGoods(cheat.Owner, offer, MaxStackOf(cheat.Int(1)) > 1 ? static_cast<uint32_t>(cheat.Int(2, 1)) : 1);
    return true;
  };
  const auto toOffers = [this](auto apply) {
    return [this, apply](Cheat& cheat) {
      // The ids are gathered before any rule is applied, as selling may take offers out of the
      // list that is walked over here.
      Seq<uint64_t> own{empty};
      for (const StoredOffer& offer : state_.Offers)
        if (offer.accountId == cheat.Family().Uid) own.Add(offer.marketId);
      for (const uint64_t offer : own) apply(cheat.Owner, offer);
      return !own.empty() || Refuse(cheat, "You offer nothing.");
    };
  };
  rules["marketexpire"] = toOffers([this](Account&, uint64_t id) {
    // The offer is sure to be found: its id was gathered just before, and this rule removes none.
    StoredOffer& offer = *LocalServices::Find(state_.Offers, id, &StoredOffer::marketId);
    offer.regTime = offer.regTime.AddDays(-30);
  });
  rules["marketcalculate"] = toOffers([this](Account& account, uint64_t id) { SellOffer(account, id); });
  rules["marketexposetime"] = [](Cheat& cheat) { return Refuse(cheat, "Here offers are shown at once."); };

  // The finished rules are copied into the handler, as the local map ends with this method.
  On<CheatCommand>([this, isOperator, rules](Account& account, const CheatCommand& request) {
    // An error would end the operator's connection, so a refusal is answered with IsSuccess false.
    CheatCommand::Response answer;
    answer.Items = empty;
    answer.Achievements = empty;
    answer.MasterAchievements = empty;
    const auto rule = rules.find(request.Command.view());
    Cheat cheat{*this, options_.Data, account, request.Args, answer};
    // Checked before any rule runs. Whoever isn't an operator gets the bare answer, without a
    // notice that would tell which commands exist.
    if (!isOperator(account)) return answer;
    // An unknown command stops at the first half, so the end of the map is never called.
    answer.IsSuccess = rule != rules.end() && rule->second(cheat);
    if (rule == rules.end()) cheat.Refusal = "There is no such command here.";
    // The reason goes out as a notice among the account's events, since the answer itself only
    // says whether it succeeded.
    if (!answer.IsSuccess)
      account.Events.Add({Models::UserEvent::NOTICE, Format("{0},{1}: {2}", state_.NoticeKey, request.Command, cheat.Refusal)});
    return answer;
  });
}

}  // namespace LocalServices
