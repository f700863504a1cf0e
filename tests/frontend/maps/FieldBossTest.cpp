// What the map of a zone tells of its boss.
#include "frontend/maps/ZoneMapInfo.h"
#include "tests/support/Game.h"

namespace {

struct FieldBossTest : Tests::Game {
  FieldBossTest() : Game(false, true) {}
};

TEST_F(FieldBossTest, TellsOfTheSkillThatIsTouched) {
  const auto bosses = IES::IESTableManager::GetTable("FieldBossSPK")->Rows();
  auto& boss = engine::Make<UISlot_ZoneMapFieldBossSlotView>(Open("Dungeon")->Object());
  ASSERT_TRUE(boss.UpdateSlot(bosses[0]->ClassName()));
  const auto& skills = boss.Grid_SkillSlot->Object().Children();
  const auto isSelected = [&](size_t i) { return skills.at(i)->GetComponent<UISlot_SkillSlotView>()->Obj_Selected->Active(); };
  const Str first = boss.Label_SelectedSkillName->Text;
  EXPECT_NE(first, "");
  EXPECT_TRUE(isSelected(0));

  Tests::Seen(*skills.at(1)).Click("Select");
  EXPECT_NE(boss.Label_SelectedSkillName->Text, first);
  EXPECT_FALSE(isSelected(0));
  EXPECT_TRUE(isSelected(1));
}

}  // namespace
