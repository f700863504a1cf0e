// When partners have something to say.
#include "base/Text.h"
#include "frontend/partners/DialogTriggers.h"
#include "tests/support/Screens.h"

namespace {

struct DialogTriggersTest : Tests::Screens {};

TEST_F(DialogTriggersTest, EachWaitsForItsMoment) {
  const struct {
    const char *Row, *Events;  // "What:whom", one after the other; a number lets so many seconds pass
    const char* Speaks;        // at the end of each step
  } cases[] = {
      {R"(Type="QuestComplete" TypeTarget="{Mill}")", "QuestComplete:Mine QuestComplete:Mill 1", "010"},
      {R"(Type="MonsterKill")", "MonsterKill TakenDamage", "10"},
      {R"(Type="EnterZone")", "EnterZone:meadow 2 2 2", "0010"},
      {R"(Type="InBattle")", "InBattle InBattle 2 InBattle", "1001"},
      {R"(Type="DungeonFailed")", "DungeonEntered:Mine DungeonLeft 6 1", "0010"},
      {R"(Type="DungeonFailed" TypeTarget="{Mine}")", "DungeonEntered:Mine DungeonEnded:Mine DungeonLeft 6", "0000"},
  };
  std::string rows = "<idspace id='FellowDialogManager'>";
  int32_t id = 0;
  for (const auto& each : cases) rows += Format(R"(<class ClassId="{0}" ClassName="Row{0}" {1}/>)", ++id, each.Row);
  tables.Add(Str(rows + "</idspace>"));
  id = 0;
  for (const auto& each : cases) {
    SCOPED_TRACE(each.Row);
    engine::Scene::RunFrame(10);
    const auto trigger = DialogSystem::MakeTrigger(*IES::IESTableManager::GetClass("FellowDialogManager", ++id));
    std::string speaks;
    for (const std::string_view step : Split(std::string_view(each.Events), ' ')) {
      if (step[0] >= '0' && step[0] <= '9') {
        engine::Scene::RunFrame(static_cast<float>(step[0] - '0'));
      } else {
        const auto parts = Split(step, ':');
        trigger->OnReceiveEvent({parts[0], parts.size() > 1 ? Str(parts[1]) : Str("")});
      }
      speaks += trigger->IsValidCondition() ? '1' : '0';
    }
    EXPECT_EQ(speaks, each.Speaks);
  }
}

TEST_F(DialogTriggersTest, ARowThatCantBeReadIsPassedOver) {
  tables.Add(
      "<idspace id='FellowDialogManager'><class ClassId='1' ClassName='Bad' Type='EnterRegion' TypeTarget='meadow:(1,2)'/>"
      "<class ClassId='2' ClassName='Odd' Type='Sneeze'/><class ClassId='3' ClassName='Good' Type='EnterRegion' "
      "TypeTarget='meadow:(1,2,3)'/>"
      "</idspace>");
  for (const int32_t id : {1, 2, 3})
    EXPECT_EQ(!!DialogSystem::MakeTrigger(*IES::IESTableManager::GetClass("FellowDialogManager", id)), id == 3);
}

}  // namespace
