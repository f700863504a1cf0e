// The panels that make items better, as the player uses them in the field: client, zone, service and screens.
#include "client/Account/FamilyInfo.h"
#include "client/Account/ItemInventory.h"
#include "frontend/windows/OpenUI.h"
#include "frontend/windows/UIGlobal.h"
#include "services/WebGameService/AllRecords.h"
#include "tests/support/Game.h"

namespace {

using WebGameService::Contracts::Models::Persistency::DbItemObject;

struct UpgradeWalkTest : Tests::Game {
  // What is seen is what code writes.
  const Str layouts = std::exchange(engine::Layouts::Folder, "");

  UpgradeWalkTest() : Game(false, true) {}
  ~UpgradeWalkTest() override {
    UIGlobal::CloseAllUI();
    engine::Layouts::Folder = layouts;
  }

  // The hero comes back with these.
  void Bring(std::initializer_list<std::pair<int32_t, DbItemObject>> items) {
    play->Restart();
    play.Service->With("me", [&](LocalServices::Account& account) {
      for (const auto& [classId, values] : items) {
        DbItemObject item = values;
        item.ClassId = classId;
        item.Idspace = "Item";
        item.Guid = play.Service->NextGuid();
        account.Player().Items.Add(item);
      }
    });
    play.Enter();
    play->Run(0.5);
    popups.Take();
  }
  static DbItemObject Stack(int32_t count) {
    DbItemObject item;
    item.StackCount(count);
    return item;
  }

  Tests::Seen Panel(const char* name) {
    OpenUI::OpenItemInventoryUI(name);
    play->Run(0.3);
    return Tests::Seen(UIGlobal::FindElement(name)->Object());
  }
  Tests::Seen Bag() {
    play->Run(0.3);
    return Tests::Seen(UIGlobal::FindElement("Inventory")->Object());
  }
};

constexpr int32_t kOre = 40;

TEST_F(UpgradeWalkTest, TheSwordIsRefined) {
  Bring({{kOre, Stack(6)}});
  const Tests::Seen panel = Panel("Reinforce");
  const std::string buttons = "\n[Reset] [IsShowWarring] [PlusTargetValue] [MinusTargetValue] [Reinforce]";
  Bag().Row("icon_sword").Click("Select");
  EXPECT_EQ(panel.Look(),
            "(icon_sword Lv.1 10) (icon_ore) Short Sword [Durability 10] Level 0 Level 1 Ore 6/2 100 - 10 Attack 10 13" + buttons);
  panel.Click("Reinforce");
  EXPECT_EQ(client.ItemInventory->GetStackCountByClassName("Ore"), 6) << "only once the effect has ended";
  play->Run(3);
  EXPECT_EQ(panel.Look(),
            "(icon_sword +1 Lv.1 13) (icon_ore) Short Sword [Durability 10] Level 1 Level 2 Ore 4/2 100 - 20 Attack 13 16" + buttons);
  EXPECT_EQ(Find("RewardItemInfo").Look(),
            "Short Sword Refine level 0 Refine level 1 Refined The item is stronger now. (icon_sword +1 Lv.1 13) Attack 10 13\n[Close]");
}

}  // namespace
