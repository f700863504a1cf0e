/*
 * Turns what a family and its hero own into sorted lines of text and tells how two such texts
 * differ. HoldingsOf copies the client's live state into the same FamilyLoadInfo that ListHoldings
 * reads, so a family can be listed from the client or from any other record of that type.
 * ListHoldings merges stacks, drops zeros and sorts, so that differences of mere form or order
 * don't show. CompareHoldings relies on that sorting. The client must have its player and family
 * data before HoldingsOf is called.
 */
#include "frontend/terminal/Holdings.h"

#include <algorithm>
#include <iterator>
#include <vector>

#include "base/Text.h"
#include "client/Account/Achievements.h"
#include "client/Account/Character.h"
#include "client/Account/CharacterInstances.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/FamilyInventories.h"
#include "client/Account/FellowInventory.h"
#include "client/Account/ItemInventory.h"
#include "client/Quests/ProgressChecker.h"
#include "client/Quests/QuestLog.h"
#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "services/WebGameService/AllRecords.h"

namespace Terminal {

using namespace WebGameService::Contracts;
using namespace WebGameService::Contracts::Models::Persistency;

// The client's.

static DbItemObject RecordOf(const ClientLib::ItemInstance& item) {
  // Whether and where the item is worn isn't settled here; HeroOf adds that for the hero's own
  // items.
  DbItemObject record = ItemRecord(item);
  for (const auto& [guid, classId, level] : item.Cards) record.Cards.Add({guid, classId, level});
  return record;
}

static PcLoadInfo HeroOf(const ClientLib::Client& client) {
  const ClientLib::FieldObject& player = *client.Player;
  PcLoadInfo hero;
  hero.Level = player.Level();
  hero.Exp = static_cast<int64_t>(player.GetOrDefault("Exp"));
  // Without a current job the id is 0, and ListHoldings then marks no job of another id as
  // current.
  hero.JobId = client.Character->Job() ? client.Character->Job()->ClassId() : 0;
  for (const auto& job : client.Character->Jobs()) {
    // The reference leads into the list itself, so the record is filled in place and must be
    // finished before the next one is added.
    DbJobObject& record = hero.Jobs.Add({});
    record.ClassId = job->ClassId();
    record.Props.Set("JobExp", job->JobExp());
  }
  for (const auto& [handle, ability] : client.Character->Abilities())
    hero.Abilities.Set(ability->ClassId(), {ability->ClassId(), ability->Level()});
  for (const auto& item : *client.ItemInventory) {
    DbItemObject& record = hero.Items.Add(RecordOf(*item));
    // The character maps slots to handles, so the item's slot is found by searching for its
    // handle. An item that isn't found keeps its record as it was.
    for (const auto& [slot, handle] : client.Character->EquipSlots()) {
      if (handle != item->Handle) continue;
      record.IsEquipped = true;
      record.Slot = slot;
    }
  }
  for (const auto& quest : client.Quests->Records()) {
    DbIESObject& record = hero.QuestProgressCheckers.Add({.ClassId = quest.questId});
    record.Props.Set("Status", quest.state);
    // The state comes from the quest's record, but the value from the step attached under the same
    // id. Without such a step no Value is set, and ListHoldings reads it as 0.
    for (const auto& step : client.Quests->Attached())
      if (step->IdSpace() == "Quest" && step->ClassId() == quest.questId) record.Props.Set("Value", step->GetIntOrDefault("Value"));
  }
  hero.EquipVidaruId = player.EquipVidaruId;
  // The family's fellows know which one is summoned, but the record keeps it with the hero, where
  // ListHoldings looks for it.
  hero.SummonedFellowId = client.FamilyData->Fellows->EquipFellowId();
  return hero;
}

FamilyLoadInfo HoldingsOf(const ClientLib::Client& client) {
  const ClientLib::Family::FamilyInfo& from = *client.FamilyData;
  FamilyLoadInfo family;
  family.Player = Ref<PcLoadInfo>::New(HeroOf(client));
  family.CurrentGameMoney = from.GameMoney;
  family.CurrentCash = Ref<ServiceCommon::CashSimpleInfo>::New(ServiceCommon::CashSimpleInfo{from.Tp, from.BonusTp});
  for (const auto& [classId, item] : from.FamilyItems->All()) family.FamilyItems.Add({classId, item.Count});
  for (const auto& vidaru : from.FamilyVidarus) family.FamilyVidarus.Add({vidaru.ClassId, vidaru.Exp, vidaru.Rank});
  for (const auto& [classId, fellow] : from.Fellows->All())
    family.FamilyFellows.Add({.ClassId = classId, .Exp = fellow->Exp(), .Rank = fellow->Rank(), .Stamina = fellow->Stamina()});
  for (const auto& companion : from.FamilyCompanions) family.FamilyCompanions.Add(CompanionRecord(*companion));
  for (const auto& [handle, item] : from.Storage->Items()) family.FamilyStorage.Add(RecordOf(*item));
  for (const auto& [classId, achievement] : client.Achievements->All())
    family.Achievements.Add({.ClassId = classId, .Value = achievement.Value});
  return family;
}

// The text.

using Lines = std::vector<std::string>;
using Numbers = std::vector<std::pair<std::string, int64_t>>;

static std::string NameOf(std::string_view table, int32_t classId) {
  const auto row = IES::IESTableManager::GetClass(table, classId);
  // An id without a row is written as a number, so the thing still gets a line and can be
  // compared.
  return row ? std::string(row->ClassName()) : std::to_string(classId);
}

static std::string Line(std::string_view what, const Numbers& numbers) {
  std::string line(what), separator = ": ";
  for (const auto& [name, number] : numbers) {
    // Zeros are left out, so a property that is missing on one side and 0 on the other makes no
    // difference.
    if (number == 0) continue;
    // The exchange yields the colon for the first number that is written and commas from then on:
    // level 5 and experience 120 give "Hero: level 5, experience 120", and with an experience of 0
    // only "Hero: level 5" remains.
    line += std::exchange(separator, ", ") + name + ' ' + std::to_string(number);
  }
  return line;
}
static std::string Line(std::string_view table, int32_t classId, const Numbers& numbers) {
  return Line(std::string(table) + ' ' + NameOf(table, classId), numbers);
}

static std::string Line(const char* place, const DbItemObject& item) {
  // Level 1 is treated like 0 and left out, so records that differ only in this read alike.
  Numbers numbers{{"count", item.StackCount()},
                  {"level", item.Level > 1 ? item.Level : 0},
                  {"experience", item.Exp},
                  {"reinforce", item.Reinforce},
                  {"transcendence", item.Transcendence}};
  // Each card appears under its own class name with its level as the number, so a change of cards
  // changes the item's line.
  for (const auto& card : item.Cards) numbers.emplace_back(NameOf("Item", card.CardClassId), card.CardLevel);
  std::string line = Line(std::string(place) + ' ' + NameOf("Item", item.ClassId), numbers);
  // Written outside the numbers, because Line would drop slot 0, and with it the fact that a
  // weapon is in hand.
  if (item.IsEquipped) line += ", worn in slot " + std::to_string(item.Slot);
  return line;
}

// Stacks of the same things count as one: the zone merges them a moment after they have come about.
static std::vector<DbItemObject> Merged(const Seq<DbItemObject>& items) {
  // Works on copies, so the family's records keep their separate stacks.
  std::vector<DbItemObject> merged;
  for (const DbItemObject& item : items) {
    const auto row = IES::IESTableManager::GetClass("Item", item.ClassId);
    // Items that don't stack, or have no row, stay apart: two equal swords give two equal lines.
    const bool isStackable = row && row->GetIntOrDefault("MaxStackPerSlot") > 1;
    const auto same = std::ranges::find(merged, item.ClassId, &DbItemObject::ClassId);
    if (isStackable && same != merged.end()) {
      // Only the count is added up; all else is kept from the first stack. Stacks of 3 and 4
      // become a single entry of 7.
      same->StackCount(same->StackCount() + item.StackCount());
    } else {
      merged.push_back(item);
    }
  }
  return merged;
}

// The family must have its Player, which is dereferenced unchecked; a missing CurrentCash counts
// as 0.
std::string ListHoldings(const FamilyLoadInfo& family) {
  const PcLoadInfo& hero = *family.Player;
  const auto& cash = family.CurrentCash;
  Lines lines{Line("Hero", {{"level", hero.Level}, {"experience", hero.Exp}}),
              Line("Money", {{"gold", family.CurrentGameMoney}, {"cash", cash ? cash->TP + cash->BonusTP : 0}})};
  // The comparison becomes 1 or 0, and as zeros are dropped, only the current job carries the
  // word. The marks for equipped and summoned below work the same way.
  for (const DbJobObject& job : hero.Jobs)
    lines.push_back(Line("Job", job.ClassId, {{"experience", job.JobExp()}, {"current", job.ClassId == hero.JobId}}));
  for (const auto& [classId, ability] : hero.Abilities) lines.push_back(Line("Ability", classId, {{"level", ability.Level}}));
  for (const DbItemObject& item : Merged(hero.Items)) lines.push_back(Line("Item", item));
  for (const DbIESObject& quest : hero.QuestProgressCheckers)
    lines.push_back(Line("Quest", quest.ClassId, {{"status", quest.GetOrDefault("Status", 0)}, {"value", quest.GetOrDefault("Value", 0)}}));
  // The label differs from that of carried items, so moving something into storage shows as a
  // change.
  for (const DbItemObject& item : Merged(family.FamilyStorage)) lines.push_back(Line("Stored item", item));
  // A count of 0 would leave a line with a bare name, so the whole line is skipped, as if the item
  // weren't there.
  for (const auto& [classId, count] : family.FamilyItems)
    if (count != 0) lines.push_back(Line("FamilyItem", classId, {{"count", count}}));
  for (const auto& [classId, exp, rank] : family.FamilyVidarus)
    lines.push_back(Line("Vidaru", classId, {{"experience", exp}, {"rank", rank}, {"equipped", classId == hero.EquipVidaruId}}));
  for (const FellowData& fellow : family.FamilyFellows)
    lines.push_back(Line("Fellow", fellow.ClassId,
                         {{"experience", fellow.Exp},
                          {"rank", fellow.Rank},
                          {"stamina", fellow.Stamina},
                          {"summoned", fellow.ClassId == hero.SummonedFellowId}}));
  for (const DbCompanionInfo& companion : family.FamilyCompanions)
    lines.push_back(Line("Companion", companion.ClassId, {{"experience", companion.Exp}, {"status", companion.Status}}));
  for (const auto& achievement : family.Achievements)
    if (achievement.Value != 0) lines.push_back(Line("Achievement", achievement.ClassId, {{"value", achievement.Value}}));
  // The set difference in CompareHoldings needs sorted input, and the order in which the
  // containers yield their entries no longer matters.
  std::ranges::sort(lines);
  return Join("\n", lines);
}

// Both texts must have their lines sorted, as ListHoldings leaves them. Equal texts give an empty
// result. A changed number shows as two lines: gold that falls from 100 to 90 gives "- Money: gold
// 100" and "+ Money: gold 90".
std::string CompareHoldings(std::string_view before, std::string_view after) {
  const auto was = Split(before, '\n'), is = Split(after, '\n');
  std::string changes;
  const auto tell = [&](char sign, const auto& these, const auto& others) {
    std::vector<std::string_view> lines;
    // Equal lines are counted, not lumped together: if there were two equal swords and one is
    // left, one line is reported as gone.
    std::ranges::set_difference(these, others, std::back_inserter(lines));
    for (const std::string_view line : lines) changes += std::string(changes.empty() ? "" : "\n") + sign + ' ' + std::string(line);
  };
  // All that has gone comes first, then all that is new, so the two halves of one change needn't
  // stand side by side.
  tell('-', was, is);
  tell('+', is, was);
  return changes;
}

}  // namespace Terminal
