#include <gtest/gtest.h>

#include "base/DateTime.h"
#include "base/Errors.h"
#include "base/Text.h"
#include "data/IES/IESObject.h"
#include "rules/Kv7Quest/Quests.h"
#include "rules/ServiceCommon/BarrackUtil.h"
#include "rules/ServiceCommon/MailUtil.h"
#include "rules/ServiceCommon/TextChecker.h"
#include "rules/ServiceCommon/Trie.h"
#include "rules/ServiceCommon/ZoneLinkGraph.h"
#include "tests/support/LogLines.h"
#include "tests/support/Tables.h"

using namespace ServiceCommon;
using Tests::Tables;

namespace {

constexpr char kStaticNpcs[] = R"(<idspace id="StaticNpc"><category name="Warp">
  <class ClassId="1" ClassName="toB" DestZone="B" DestPosX="0.1" DestPosZ="7"/><class ClassId="2" ClassName="toB2" DestZone="B"/>
  <class ClassId="3" ClassName="toC" DestZone="C"/><class ClassId="4" ClassName="toA" DestZone="A"/>
  <class ClassId="5" ClassName="lost"/><class ClassId="6" ClassName="toX" DestZone="X"/></category>
  <category name="Smith"><class ClassId="7" ClassName="Bob"/></category></idspace>)";

// A zone's generated table: its warps stand at x = 10, 20, ...
std::string Zone(std::string_view name, std::initializer_list<const char*> warps, std::string_view category = "StaticNpc") {
  std::string rows, anchors;
  int i = 0;
  for (const char* warp : warps) {
    ++i;
    rows += Format("<class ClassId='{0}' ClassName='n{0}' SpawnClassName='{1}' AnchorList='{{g{0}}}'/>", i, warp);
    anchors += Format("<class ClassId='{0}' ClassName='a{0}' class_group='g{1}' AnchorPos='({2},5,1)'/>", 100 + i, i, 10 * i);
  }
  return Format("<idspace id='{0}'><category name='{1}'>{2}</category><category name='Anchor'>{3}</category></idspace>", name, category,
                rows, anchors);
}

TEST(ZoneLinkGraph, FindsTheWay) {
  LogLines log;
  Tables tables{R"(<idspace id="Zone"><category name="Zone"><class ClassId="1" ClassName="A" UseGenTable="true"/>
      <class ClassId="2" ClassName="B" UseGenTable="true"/><class ClassId="3" ClassName="C" UseGenTable="true"/></category>
      <category name="Zone_keep"><class ClassId="4" ClassName="Keep"/></category></idspace>)",
                kStaticNpcs, Zone("A", {"Bob", "toB", "toB2"}), Zone("B", {"toC", "toA"}, "My_StaticNpc"), Zone("C", {"toB"})};
  ZoneLinkGraph graph;
  graph.Initialize();
  EXPECT_EQ(log.Take(), "");
  EXPECT_EQ(graph.FindPath("A", "C"), (Seq<Str>{"A", "B", "C"}));
  EXPECT_EQ(graph.FindPath("A", "A"), (Seq<Str>{"A"}));
  EXPECT_TRUE(graph.FindPath("A", "Keep").IsNull());

  ZoneLinkGraph::LinkPosition link;
  EXPECT_TRUE(graph.GetData("A", "B", link));
  EXPECT_EQ(link.from, ::Util::Vec2(20, 1));
  EXPECT_EQ(link.to, ::Util::Vec2(0.1f, 7));
  EXPECT_EQ(link.warpId, 1);
  EXPECT_FALSE(graph.GetData("A", "C", link));
  EXPECT_EQ(link.warpId, 0);

  graph.InitOnlyGraph();
  EXPECT_EQ(graph.GetKeys(), (Seq<Str>{"A", "C"}));
}

TEST(ZoneLinkGraph, LogsWhatIsWrongAndGoesOn) {
  LogLines log;
  Tables tables{R"(<idspace id="Zone"><category name="Zone"><class ClassId="1" ClassName="A" Name="Town" UseGenTable="true"/>
      <class ClassId="2" ClassName="B" UseGenTable="true"/></category></idspace>)",
                kStaticNpcs, Zone("A", {"Nobody", "lost", "toX", "toB"})};
  ZoneLinkGraph graph;
  graph.Initialize();
  EXPECT_EQ(
      log.Take(),
      "F ZoneLinkGraph: A GenTable Nobody이(가) StaticNpcTable에 존재하지 않음. The zone's table places somebody who is no StaticNpc.\n"
      "E ZoneLinkGraph: A[Town]은 갈 수 있는 곳이 없습니다. A gate there has no DestZone.\n"
      "E ZoneLinkGraph: Invalid DestZone, src: A, dst: X\n"
      "F ZoneLinkGraph: UseGenTable이 true지만 IESTableManager에 존재하지 않음! - B. The zone says that it has a table of its own.\n");
  EXPECT_EQ(graph.GetDependents("A"), (Seq<Str>{"B"}));
}

TEST(TextChecker, ChecksATextForItsPurpose) {
  using enum TextChecker::ELengthType;
  using enum TextChecker::EErrorCode;
  Tables tables{R"(<idspace id="TextFilter"><class ClassId="1" ClassName="a" Text=""/><class ClassId="2" ClassName="b" Text="Bad"/>
    <class ClassId="3" ClassName="c" Text="욕설"/></idspace>)"};
  struct Case {
    TextChecker::ELengthType type;
    const char* text;
    TextChecker::EErrorCode code;
    const char* word = "";
  };
  const Case cases[] = {
      {Family, "가나", Ok},
      {Family, "가", LengthOver},
      {Family, "가나다라마바사아자", LengthOver},
      {Family, "abcdefghijklmnop", Ok},
      {Family, "", Empty},
      {Character, "two words", Empty},
      {Character, "semi;colon", UnavailableChar},
      {Character, "ㄱㄴㄷ", UnavailableChar},
      {Character, "龍ひメー", Ok},
      {Character, "☆star☆", UnavailableChar},
      {Character, "MybAdName", UnavailableChar, "Bad"},
      {Character, "욕설이다", UnavailableChar, "욕설"},
      {GuildNotice, "", Ok},
      {GuildNotice, "Hello, ㅋㅋ ☆ all!", Ok},
      {GuildNotice, "b a d", UnavailableChar, "Bad"},
      {GuildNotice, "\U0001F600", UnavailableChar},
      {GuildGradeStr, "\U0001F600\U0001F600\U0001F600", LengthOver},  // 4 each
      {Chatting, "", LengthOver},
      {TextChecker::ELengthType(99), "star☆", Ok},
  };
  for (const Case& c : cases) {
    const auto result = TextChecker::Validate(c.type, c.text);
    EXPECT_EQ(result.ErrorCode, c.code) << c.text;
    EXPECT_EQ(result.IsValid, c.code == Ok) << c.text;
    EXPECT_EQ(result.ErrorText, c.word) << c.text;
  }
  EXPECT_TRUE(TextChecker::Validate(Chatting, "bad \U0001F600", true).IsValid);
  int32_t min, max;
  EXPECT_TRUE(TextChecker::TryGetLength(BarrackWallboard, min, max));
  EXPECT_EQ(max, 240);
}

TEST(TextChecker, NeedsItsTable) {
  LogLines log;
  EXPECT_THROW(TextChecker::Validate(TextChecker::ELengthType::Character, "Name"), InvalidOperationError);
  EXPECT_EQ(log.Take(), "E ServiceCommon: Filter Table is Null\n");
}

TEST(Trie, HidesForbiddenWords) {
  const Trie trie({"abc", "ab", "x", "나 쁜", ""}, "-");
  const std::pair<const char*, const char*> cases[] = {
      {"xa1b c", "x*****"},           {"ab", "**"},
      {"say abd ABC", "say **d ABC"}, {"aab", "a**"},
      {"a-b-c-", "*****-"},           {"x", "x"},
      {"나1쁜 말", "*** 말"},         {"", ""},
      {"a 1 2 d", "a 1 2 d"},         {"ab\U0001F600", "**\U0001F600"},
  };
  for (const auto& [text, masked] : cases) EXPECT_EQ(trie.Validate(text), masked) << text;
}

TEST(TextChecker, HidesWordsInChat) {
  Tables tables;
  EXPECT_EQ(TextChecker::Convert("bad"), "");
  TextChecker::Init(tables.Add(R"(<idspace id="TextFilter"><class ClassId="1" ClassName="a" Text="bad"/></idspace>)"));
  TextChecker::Init(nullptr);
  EXPECT_EQ(TextChecker::Convert("  so bad "), "so ***");
}

TEST(MailUtil, WritesAndReadsAttachments) {
  using namespace ServiceCommon::Util;
  const auto [anyCharacter, list] = MailUtil::ConvertToAttach("1:1001,2:500,4:7:0,8:3:2,x:y");
  EXPECT_TRUE(anyCharacter);
  ASSERT_EQ(list.size(), 5u);
  EXPECT_TRUE(list[0].IsCharacterScope);
  EXPECT_EQ(list[2].Value2, 1);
  EXPECT_EQ(list[4].Type, 0);
  EXPECT_FALSE(MailUtil::ConvertToAttach("2:500").first);
  EXPECT_TRUE(MailUtil::ConvertToAttach("").second.empty());
  EXPECT_THROW(MailUtil::ConvertToAttach("1:1001,2"), IndexError);

  const FamilyMail mail = MailUtil::CreateFamilyMail("System", "Task", 5, MailUtil::DurationHours::BattlePass, list);
  EXPECT_EQ(MailUtil::AttachFormattingByDatabase(mail), "1:1001,2:500,4:7,8:3:2,0:0");
  EXPECT_EQ(MailUtil::AttachFormattingByDatabase(mail, AttachMailType::IsIES), "1:1001,4:7,8:3:2");
}

TEST(MailUtil, LoadsStoredMails) {
  using namespace ServiceCommon::Util;
  const HeldClock clock(DateTime(2021, 5, 1, 12));
  const DbMailInfo stored{7, "System", "Task", "1:1001:3", {}, DateTime::Now().AddHours(-1)};
  const MailInfo mail = MailUtil::ConvertDbInfoToLoadBase(stored);
  EXPECT_EQ(mail.MailGuid, 7u);
  EXPECT_TRUE(mail.AnyCharacterScope);
  EXPECT_EQ(mail.RemainTimeSec, -3600);

  const auto market = MailUtil::ConvertDbMarketInfoToLoadBase({{9, 0, 1001, 5}});
  EXPECT_EQ(market[0].Sender, "Market");
  EXPECT_FALSE(market[0].AnyCharacterScope);
  EXPECT_EQ(MailUtil::AttachFormattingByDatabase(market[0]), "1:1001:5");

  Tables tables{R"(<idspace id="Mail"><category name="Title"><class ClassId="1" ClassName="Task" Text="Done in {Hours} h" Hours="3"/>
    <class ClassId="2" ClassName="Guild" Text=""/></category></idspace>)"};
  EXPECT_EQ(MailUtil::GetText(MailUtil::Title, "Task"), "Done in 3 h");
  EXPECT_EQ(MailUtil::GetText(MailUtil::Title, "Guild"), "Guild");
  EXPECT_EQ(MailUtil::GetText(MailUtil::Sender, "Task"), "Task");
}

TEST(BarrackUtil, OpensTasksWithTheFurniture) {
  using namespace ServiceCommon::Util;
  Tables tables{R"(<idspace id="Task"><class ClassId="1" ClassName="a" FurnitureLimitLevel="3"/>
    <class ClassId="2" ClassName="b" QuestLimitLevel="Cooking"/><class ClassId="3" ClassName="c" Time="7200.9"/></idspace>)"};
  const auto furniture =
      tables.Add(R"(<idspace id="Furniture"><category name="Facility"><class ClassId="1" ClassName="Oven" Task="{1,2,3}"/>
      <class ClassId="2" ClassName="Sink" Task="{9}"/></category>
      <category name="Product"><class ClassId="3" ClassName="Chair" LimitCount="2" LimitCountPerLevel="0.5"/></category>
      <category name="Level"><class ClassId="4" ClassName="l2" Condition="2"/><class ClassId="5" ClassName="l3" Condition="3"/></category></idspace>)");
  const auto locked = [&](const char* level, const Dict<Str, int32_t>& props) {
    std::string names;
    for (const auto task : BarrackUtil::GetTask(props, *furniture->Get("Oven"), *furniture->Get(level)).LockTaskList)
      names += task->ClassName();
    return names;
  };
  EXPECT_EQ(locked("l2", {}), "ab");
  EXPECT_EQ(locked("l3", {{"Cooking", 0}}), "b");
  EXPECT_EQ(locked("l3", {{"Cooking", 1}}), "");
  EXPECT_THROW(BarrackUtil::GetTask({}, *furniture->Get("Sink"), *furniture->Get("l2")), KeyNotFoundError);

  IES::IESObject token;
  token.Set(Sym("MulBarrackFunctionDuration"), 2);
  const IES::IESClass& task = *IES::IESTableManager::GetClass("Task", 3);
  EXPECT_EQ(BarrackUtil::GetTaskTotalSec(task, &token, true), 3600);
  EXPECT_EQ(BarrackUtil::GetTaskTotalSec(task, &token, false), 7200);
  token.Set(Sym("MulBarrackFunctionDuration"), 0);
  EXPECT_EQ(BarrackUtil::GetTaskTotalSec(task, &token, true), 0);

  const HeldClock clock(DateTime(2021, 5, 1, 12));
  EXPECT_EQ(BarrackUtil::GetProgressTaskCostTP(DateTime::Now().AddMinutes(61)), 2);
  EXPECT_EQ(BarrackUtil::GetProgressTaskCostTP(DateTime::Now().AddMinutes(-30)), 0);
  EXPECT_EQ(BarrackUtil::LimitCount(*furniture->Get("Chair"), 7), 5);
}

TEST(InventoryUtil, PricesAndCountsSlots) {
  using namespace ServiceCommon::Util;
  LogLines log;
  Tables tables;
  const auto slots = tables.Add(R"(<idspace id="MaxInventorySlot"><class ClassId="1" ClassName="s1" MaxSlotCount="30"/>
    <class ClassId="4" ClassName="s4" CostTP="100"/><class ClassId="5" ClassName="s5" CostTP="200"/></idspace>)");
  const std::tuple<int32_t, int32_t, bool, int32_t, int32_t> cases[] = {
      {3, 2, true, 300, 5}, {3, 3, false, 0, 0}, {3, 0, true, 0, 3}, {INT32_MAX, 1, false, 0, 0}};
  for (const auto& [current, increase, isPossible, cost, next] : cases) {
    int32_t tp = 7, nextId = 7;
    EXPECT_EQ(InventoryUtil::GetCostTp(slots, current, increase, tp, nextId), isPossible) << current;
    EXPECT_EQ(tp, cost) << current;
    EXPECT_EQ(nextId, next) << current;
  }
  EXPECT_EQ(InventoryUtil::GetMaxInventorySlot({{"RewardInventorySlot", 5}}, 10), 45);
  EXPECT_EQ(log.Take(), "");
  EXPECT_EQ(InventoryUtil::GetMaxInventorySlot(9, 5, 10), 15);
  EXPECT_EQ(log.Take(), "E InventoryUtil: GetMaxInventorySlot - not found maxSlotId in MaxInventorySlot : 9\n");
}

TEST(Kv7Quest, ReadsAQuestsRow) {
  Tables tables;
  const auto quests = tables.Add(R"(<idspace id="Quest"><class ClassId="1" ClassName="both" trigger="5" trigger_job="{Warrior:3}"/>
    <class ClassId="2" ClassName="jobs" trigger_job="{Warrior:3}" Target="{Npc_A:3,Npc_B}" State_EnterRegion="r"/>
    <class ClassId="3" ClassName="kill" Event_NpcKill="x"/></idspace>)");
  using namespace Kv7Quest::PropertyLoader;
  const IES::IESClass &both = *quests->Get(1), &jobs = *quests->Get(2);
  EXPECT_EQ(GetTrigger(both, "Warrior"), "5");
  EXPECT_EQ(GetTriggerInt(both, nullptr, 9), 5);
  EXPECT_EQ(GetTrigger(jobs, "Warrior"), "3");
  EXPECT_EQ(GetTriggerInt(jobs, "Warrior", 9), 3);
  EXPECT_EQ(GetTrigger(jobs, "Mage"), "");
  EXPECT_EQ(GetTriggerInt(jobs, "Mage", 9), 9);
  EXPECT_EQ(GetTriggerInt(jobs, nullptr, 9), 9);
  EXPECT_EQ(GetTargetNames(jobs), (Seq<Str>{"Npc_A", "Npc_B"}));
  EXPECT_TRUE(GetTargetNames(both).empty());
  EXPECT_TRUE(Kv7Quest::ConditionChecker::HasNoCondition(jobs));
  EXPECT_FALSE(Kv7Quest::ConditionChecker::HasNoCondition(*quests->Get(3)));
}

}  // namespace
