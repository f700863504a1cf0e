// An evening of play, from the first start on, by clicks and keys alone.
#include "client/Account/Character.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/FellowInventory.h"
#include "client/Chat/ChatOperations.h"
#include "client/Control/AutoMode.h"
#include "client/World/FieldObject.h"
#include "engine/Device/Input.h"
#include "engine/Ui/Controls.h"
#include "frontend/kit/View.h"
#include "frontend/movies/TimeLinePlayer.h"
#include "frontend/session/Options.h"
#include "frontend/terminal/Holdings.h"
#include "tests/support/Walk.h"

using engine::Key, engine::Scene::Find;
namespace Keys = engine::Keys;

namespace {

struct WalkTest : Tests::Walk {
  std::string Holdings() const { return Terminal::ListHoldings(Terminal::HoldingsOf(client)); }
};

TEST_F(WalkTest, AnEvening) {
  SetOut();

  // The teller has a tale, which one may leave.
  ClickAgent("Storyteller");
  Until("tale", [] { return TimeLinePlayer::IsPlay(); });
  Click("Btn_Skip");
  Until("its end", [] { return !TimeLinePlayer::IsPlay() && Shown("UIWindow_MainUI"); });

  // A letter brings potions.
  OpenMenu("Mail");
  Click("btn_receive", "Something for the way");
  Click("btn_Receive", "Who takes it?");
  Until("potions", [this] { return Held("Potion") == 3; });
  Click("OK");
  BackToField();

  // A wolf is too much for a hero that doesn't strike back, whatever he drinks.
  for (const Key key : {Key::Left, Key::Down}) Keys::Press(key);
  Until("wolf", [] { return Sees("Wolf"); });
  for (const Key key : {Key::Left, Key::Down}) Keys::Release(key);
  ClickAgent("Wolf");
  Until("bite", [this] { return client.Player->HP() < client.Player->MaxHP(); });
  Keys::Press(Key::Left);
  Run(0.2);
  Keys::Release(Key::Left);
  Until("wounds", [this] { return client.Player->HP() < 100; });
  Click("Btn_Use", "PotionSlot");
  Until("drink", [this] { return Held("Potion") == 2; });
  const double usual = std::exchange(patience, 300);
  Until("his fall", [] { return Sees("You have fallen"); });
  patience = usual;
  Click("Rise for free");
  Until("new life", [this] { return client.Player->IsAlive() && Shown("UIWindow_MainUI"); });

  // The villager tells what there is to do, and gives his father's sword for it.
  Click("sprite_frame", "A greeting");
  Click("All right", "A new face!");
  Click("All right", "Three slimes less");
  Click("sprite_frame", "Slimes in the meadow");
  Click("Next", "Three less!");
  Click("Next", "This was my father");
  Click("Next", "There are boars");
  Click("Take it");
  Until("sword", [this] { return Held("Sword") == 1; });

  // The bag.
  Click("Btn_CharacterEquipInfo");
  Click("icon_sword", "Inventory");
  Click("Take off");
  Until("bare hands", [this] { return !client.Character->EquipSlots().Find(0) && !IsAwaited(); });
  Click("icon_sword", "Inventory");
  Click("Equip");
  Click("Refine", "Grid_Tab");
  Click("icon_sword", "Inventory");
  Click("Refine", "Chance");
  Until("result", [] { return Sees("Refine Lv. 1"); });
  Run(2);  // it wants to be looked at
  Click("Good");
  // A card goes into the cloak.
  Click("Btn_Tab", "CharacterEquipInfo");
  Click("Btn_Tab", "Tab_InvenCard");
  Click("Wolf", "Inventory");
  Click("Insert");
  Click("icon_cloak", "CardEquip");
  Click("Equip", "Put this card into Cloak?");
  Until("card", [this] { return Held("WolfCard") == 0; });
  BackToField();

  // What he learns: an ability, and a second job.
  Click("Btn_Job");
  Click("icon_heal", "Lv. 1");
  Click("Learn");
  Until("lesson", [] { return Sees("You learned Endurance."); });
  Until("peace", [this] { return !client.IsBattle; });
  Click("Duelist");
  Click("Change job");
  Click("Learn it");
  Until("job", [this] { return client.Player->JobName() == "Duelist"; });
  BackToField();

  // A title.
  Click("Btn_CharacterEquipInfo");
  Click("Btn_Title");
  Click("Newcomer");
  Click("Wear this title");
  Click("Yes");
  Until("title", [this] { return client.Player->GetIntOrDefault("CharacterTitle") != 0; });
  BackToField();

  // Company.
  Click("Btn_Vidaru");
  Click("Call");
  Until("kupole", [this] { return client.Player->EquipVidaruId != 0; });
  Click("Fellows");
  Click("Call");
  Click("Call", "It takes 10 stamina.");
  Click("Companions");
  Click("Call");
  BackToField();

  // To the hills, and into a den.
  WalkTo({36, 0});
  ClickAgent("To the hills");
  Until("hills", [this] { return IsThere(17002); });
  OpenMenu("Adventures");
  Click("m_button", "Short ways into dark places.");
  Click("Enter");
  Until("den", [this] { return client.IsDungeon() && IsThere(client.ZoneId()); });

  // Automatic play goes through it.
  Until("its beginning", [] { return Reads("]Outings"); });
  Click("Btn_Auto");
  Until("its end", [] { return Sees("Closes in 55 s"); });
  Click("Leave");
  Until("hills again", [this] { return !client.IsDungeon() && IsThere(17002); });

  // What deeds bring, and how others do.
  OpenMenu("Achievements");
  Click("Take", "Beast hunter");
  Until("reward", [this] { return client.FamilyData->BonusTp == 105; });
  OpenMenu("Rankings");
  Click("Hunters");
  Until("board", [] { return Sees("The long hunt"); });
  BackToField();
  Click("Btn_DailyQuest");
  Click("Take", "Win a dungeon's reward");

  // Among people.
  BackToField();
  Click("Btn_ChatOn");
  Write("Input_Chat", "Good evening!");
  Until("chat", [this] { return IsConnectedChatService(client); });
  Click("Btn_Send");
  Until("own words", [] { return Sees("Good evening!") && Find("Input_Chat")->GetComponent<engine::Input>()->Value.empty(); });
  Click("Btn_ChatOff");
  OpenMenu("Friends");
  Click("Who asks");
  Click("Accept", "Ann");
  Click("Accept", "SelectPopup");
  Click("OK", "You are friends now.");
  Click("Friends", "Grid_Tab");
  Until("friend", [] { return Sees("Ann"); });
  OpenMenu("Guild");
  Click("Found one");
  Write("Input_Name", "Foxes");
  Click("Btn_GuildCreate");
  Click("Create", "Create the guild Foxes?");
  Until("guild", [] { return Sees("Foxes"); });
  BackToField();

  // Goods.
  OpenMenu("Market");
  Click("My things");
  Click("icon_sword", "Market");
  Write("input_SellCost", "500");
  Click("Sell", "Market");
  Click("Register");
  Until("offer", [this] { return Held("Sword") == 0; });
  OpenMenu("Shop");
  const int32_t potions = Held("Potion");
  Click("Healing potion");
  Click("Buy", "ShowSelectItem");
  Until("another potion", [&] { return Held("Potion") == potions + 1; });
  OpenMenu("Loot boxes");
  Click("Btn_SelectLootBox", "Eleven capsules");
  Click("OK", "Eleven capsules: open this box?");
  Until("results", [this] { return Sees("Once more") || (Back(), false); });  // that key leads through the scene
  Run(2);
  Click("Btn_Exit");
  Until("way back", [] { return !Shown("UIWindow_VarezazGacha"); });

  // A picture of it all, and other settings.
  BackToField();
  Click("Btn_Menu");
  Click("Photo");
  Click("Btn_Capture");
  Click("Btn_Close", "Corner");
  OpenMenu("Settings");
  Click("30", "Frames a second");
  BackToField();

  // Whatever the menu has opens, and closes by the back key.
  Click("Btn_Menu");
  std::vector<Str> contents;
  for (const auto& each : Find("obj_menu")->Children())
    if (each->GetComponent<Slot>()) contents.push_back(each->Name);
  EXPECT_GT(contents.size(), 20u);
  for (const Str& content : contents) {
    SCOPED_TRACE(content.view());
    OpenMenu(content.c_str());
    Run(1);
  }
  BackToField();
  EXPECT_EQ(Errors(), "");

  // The house: a bed, and work for those who stay there.
  OpenMenu("Partners");
  Click("Fellows");
  Click("Send away");
  Click("Yes");
  Until("farewell", [this] { return client.FamilyData->Fellows->EquipFellowId() == 0; });
  BackToField();
  Click("Btn_Menu");
  Click("Home");
  Click("Go home");
  Until("house", [] { return !!Shown("UIWindow_BarrackMain"); });
  Click("Shop");
  BuyFurniture("ThemeIndoor", "Oak bed");
  Click("Btn_Tab", "Product");
  BuyFurniture("Facility", "Task board");
  BackToRoom();
  Click("Tasks");
  Click("Wild apples from the wood");
  Until("who is missing", [] { return Sees("Nobody of level 4 or higher is free."); });
  Click("Berries from the edge of the wood");
  Click("Btn_Char");
  Click("Begin");
  Until("work", [] { return Sees("1/1"); });

  // Out again, and once more on another day: all is as it was left.
  BackToRoom();
  Click("Play");
  Until("hills", [this] { return IsThere(17002) && !!Shown("MainCam"); });
  const std::string before = Holdings();
  Begin();
  Until("title", [] { return !!Shown("UIWindow_Login"); });
  Click("Btn_Start");
  Until("house", [] { return !!Shown("UIWindow_BarrackMain"); });
  Click("Play");
  Until("hills", [this] { return IsThere(17002) && !!Shown("MainCam"); });
  EXPECT_EQ(Terminal::CompareHoldings(before, Holdings()), "");
  EXPECT_EQ(OptionFrameRate(), 0);
}

}  // namespace
