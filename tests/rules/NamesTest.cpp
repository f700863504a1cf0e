/*
 * Checks the name constants and the helpers that sort, combine and translate names. The expected
 * texts and counts are written out literally, so a changed constant or table list shows up here
 * and has to be updated on both sides. The tests are independent and only read the shared lists.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "base/EnumInfo.h"
#include "base/Errors.h"
#include "rules/GameCommon/CombatNames.h"
#include "rules/ServiceCommon/CheatCommands.h"
#include "rules/ServiceCommon/GameNames.h"
#include "rules/ServiceCommon/PlayWiki.h"
#include "rules/ServiceCommon/PropNames.h"
#include "rules/ServiceCommon/StringNames.h"
#include "rules/ServiceCommon/TableNames.h"

using namespace ServiceCommon;
using namespace ServiceCommon::IESNames;

namespace {
// Static objects elsewhere may use the names.
const Sym early = PropNames::CostType;
}  // namespace

TEST(Names, TextsOfConstants) {
  // This fails if CostType was not yet ready when early was copied during static initialization.
  EXPECT_EQ(early, Sym("CostType"));
  // The text cannot be derived from the identifier: MulBoost is spelled Mull in its text,
  // DungeonId starts in lower case and Inventory is Inven.
  const std::pair<Sym, const char*> cases[] = {
      {PropNames::EndSubQuestVisibleState, "EndSubQuestVisibleState"},
      {PropNames::AddReduceDamageDarkAttribute, "AddReduceDamageDarkAttribute"},
      {PropNames::MulBoostDamageHolyDefenderAttribute, "MullBoostDamageHolyDefenderAttribute"},
      {PropNames::DungeonId, "dungeonId"},
      {TableNames::Cheat, "CHEAT"},
      {TableNames::frame_, "2dframe_"},
      {CategoryNames::QuestSub, "Quest_Sub"},
      {GameCommon::SignalStr::DialogEnd, "dialog_end"},
      {StringNames::CheatCommands::allevelreset, "alllevelreset"},
      {StringNames::CheatCommands::daily_event_yesterday, "daily_event_yesterday"},
      {Util::FurnitureLocation::Inventory, "Inven"},
  };
  for (const auto& [name, text] : cases) EXPECT_EQ(name.view(), text);
}

TEST(TableNamesUtil, SetsOfProcesses) {
  using namespace TableNamesUtil;
  EXPECT_EQ(GetTablesFromAll().size(), 246u);
  EXPECT_EQ(GetTablesFromClient().size(), 215u);
  EXPECT_EQ(GetTablesFromZone().size(), 135u);
  EXPECT_EQ(GetTablesFromWeb().size(), 126u);

  const TableList server = GetOnlyServer();
  EXPECT_EQ(server.size(), 13u + 2 + 14);
  // The first and last entries pin the order of the list as well as its content.
  EXPECT_EQ(server.front(), "DropItemCategory");
  EXPECT_EQ(server.back(), "Waves");
  EXPECT_EQ(GetOnlyWebServer().size(), 14u);
  EXPECT_EQ(DifferenceBetweenEverything(), TableList{"ItemSubExtend"});
  // Given a list, the function returns the names found in none of the process sets.
  EXPECT_EQ(DifferenceBetweenEverything({"Item", "Other"}), TableList{"Other"});
  EXPECT_EQ(IntersectionOfEverything().size(), 77u);
}

TEST(TableNamesUtil, DifferenceKeepsRepeats) {
  const TableList a{"B", "A", "B"};
  // Difference keeps order and repeats, while Union below keeps only the first of equal names. Its
  // expected list is in parentheses because the macro would otherwise split it at the commas.
  EXPECT_EQ(TableNamesUtil::Difference(a, {}), a);
  EXPECT_EQ(TableNamesUtil::Difference(a, {a}), TableList{});
  EXPECT_EQ(TableNamesUtil::Union(a, {"C", "A"}), (TableList{"B", "A", "C"}));
}

TEST(VirtualTableUtil, ComparesLetterCase) {
  EXPECT_TRUE(VirtualTableUtil::Contains("ItemInfo"));
  EXPECT_FALSE(VirtualTableUtil::Contains("itemInfo"));
}

TEST(GameNames, GradesAndRewards) {
  EXPECT_TRUE(NpcGrade::IsBoss("FieldBoss"));
  EXPECT_FALSE(NpcGrade::IsBoss("Elite"));
  EXPECT_FALSE(NpcGrade::IsEliteOrCommon("FieldBoss"));
  EXPECT_FALSE(NpcRace::IsDemon({}));

  // The old value shows that a failed conversion clears the output instead of leaving it alone.
  std::string_view name = "old";
  EXPECT_FALSE(NameMatchmaker::LR_LocalToPublicName("Exp", name));
  EXPECT_EQ(name, "");
  EXPECT_TRUE(NameMatchmaker::LR_LocalToPublicName("LocalEquip_Item", name));
  EXPECT_EQ(name, "Equip_Item");
  EXPECT_EQ(NameMatchmaker::LR_PublicToLocName("Equip_Item"), "LocalEquip_Item");
  // A name that is already local has no local form, and the result is empty.
  EXPECT_EQ(NameMatchmaker::LR_PublicToLocName("LocalExp"), "");
}

TEST(PlayWiki, NamesAreExact) {
  EXPECT_EQ(PlayWiki::ParseNameToEnum("ZoneWiki"), EPlayWikiCategory(5));
  // Another letter case, the number as text and an empty name are all refused. The try block is
  // used in place of EXPECT_THROW so that ParamName can be checked too.
  for (const char* name : {"zonewiki", "5", ""}) {
    try {
      PlayWiki::ParseNameToEnum(name);
      ADD_FAILURE() << name;
    } catch (const ArgumentError& error) {
      EXPECT_EQ(error.ParamName, "name");
    }
  }
}
