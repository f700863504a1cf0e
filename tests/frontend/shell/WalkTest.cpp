// An evening of play, from the first start on, by clicks and keys alone.
#include "client/Account/FamilyInfo.h"
#include "client/Account/ItemInventory.h"
#include "client/World/FieldObject.h"
#include "engine/Device/Input.h"
#include "frontend/windows/UIGlobal.h"
#include "tests/support/Start.h"

namespace {

struct WalkTest : Tests::Start {
  void SetOut() {
    Download(), Login(), Found();
    Click("Warrior"), Click("Next");
    Click("Long"), Click("Next");
    Write("input_Name", "Anna");
    Click("Begin");
    Until("field", [this] { return client.Player && !!Shown("MainCam"); });
  }
  void Back() {
    engine::Keys::Press(engine::Key::Escape);
    Run(0.1);
    engine::Keys::Release(engine::Key::Escape);
    Run(0.4);
  }
  void BackToField() {
    for (int32_t tries = 0; UIGlobal::IsSomethingOpen() && tries < 9; ++tries) Back();
    EXPECT_FALSE(UIGlobal::IsSomethingOpen());
  }
  void OpenMenu(const char* content) { Click("Btn_Menu"), Click(content, "obj_menu"); }
  int32_t Held(const char* item) const { return client.ItemInventory->GetStackCountByClassName(item); }
};

TEST_F(WalkTest, AnEvening) {
  SetOut();

  // The villager tells what there is to do, and gives his father's sword for it.
  Click("sprite_frame", "A greeting");
  Click("Farewell", "A new face!");
  Click("Farewell", "Three slimes less");
  Click("sprite_frame", "Slimes in the meadow");
  Click("Next", "Three less!");
  Click("Next", "Here is the sword.");
  Click("Take it");
  Click("Skip");
  EXPECT_EQ(Held("Sword"), 1);

  // The bag.
  Click("Btn_CharacterEquipInfo");
  Click("icon_sword", "Inventory");
  Click("Equip");
  Click("Refine", "Grid_Tab");
  Click("icon_sword", "Inventory");
  Click("Refine", "Chance");
  Click("Good", "Refine level 1");
  BackToField();
  EXPECT_EQ(errors, "");
}

}  // namespace
