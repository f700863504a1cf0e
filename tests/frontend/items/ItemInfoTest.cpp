// What the player reads of an item.
#include "base/Text.h"
#include "client/Account/Character.h"
#include "client/Account/CharacterInstances.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/ItemInventory.h"
#include "client/World/FieldObject.h"
#include "frontend/items/HoldItemInfo.h"
#include "frontend/items/ItemInfo.h"
#include "frontend/items/ItemPlaces.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/kit/Tables.h"
#include "tests/support/Screens.h"

namespace {

using ClientLib::ItemInstance;

// Sets items made from small tables into the information's view model and compares the texts and
// states it shows. Item() builds an instance from a short string of values, so each case can stand
// in one line. HoldingItemInfo is tried on a bare table row, for things that don't exist yet.
// ItemPlacesTest builds on the same fixture and adds the tables that tell where an item is found
// and what it is used for. The destructor clears the inventory, the character and the family,
// which the tests write to.
struct ItemInfoTest : Tests::Screens {
  ItemInfoTest() {
    for (
        const char* table :
        {R"(<idspace id="Item">
        <class ClassId="1" ClassName="Sword" Name="Sword" Group="Weapon" ItemType="Equip" EquipSlot="[0]" PrimaryStatus="AttackPower"
          BaseAttackPower="100" BaseDefense="3" BaseMaxLevel="20" TranscendenceCount="3" TranscendenceMultipleValue="2" AttackPowerFix="1.25" LevelUpProp="{AttackPower}" WeaponAttribute="Fire"
          FixedOption="{Add_Dodge,Add_Luck}" MaxOptionCount="4" SubCategory="Blade" WeaponSize="Long" Grade="1"/>
        <class ClassId="2" ClassName="Ore" Name="Ore" ObtainPlace="{Dungeon,Field,FieldBoss}" UsePlace="{Craft,Altar}" MaxStackPerSlot="9"
          Group="Consume" EnableUseAll="true" EnableUseBundle="true" UseBundleCount="5"/>
        <class ClassId="3" ClassName="Helmet" Name="Helmet" ObtainPlace="{GuildShop,Craft}"/></idspace>)",
         R"(<idspace id="ItemOption">
        <class ClassId="1" ClassName="Add_Dodge" Name="Cat" Description="Dodge {Arg1}" OptionType="Normal"/>
        <class ClassId="2" ClassName="Add_Luck" Name="Clover" Description="Luck {Arg1}" OptionType="Legend"/>
        <class ClassId="3" ClassName="Add_AttackPower" Description="Attack {Arg1}" OptionType="Normal"/></idspace>)",
         R"(<idspace id="Dictionary"><class ClassId="1" ClassName="Blade" Description="Blade"/>
        <class ClassId="2" ClassName="Long" Description="Long"/><category name="Item.StatList">
        <class ClassId="3" ClassName="BaseAttackPower" Description="Attack +{0}"/><class ClassId="4" ClassName="BaseDefense" Description="Defence +{0}"/>
        </category></idspace>)",
         R"(<idspace id="Stat"><class ClassId="1" ClassName="AttackPower" Name="Attack"/></idspace>)",
         R"(<idspace id="LabelColorTable"><class ClassId="8" ClassName="Khaki" Name="[F0E68C]"/><class ClassId="5" ClassName="LightRed" Name="[FF6666]"/></idspace>)",
         R"(<idspace id="Grade"><class ClassId="1" ClassName="N" Name="N"/></idspace>)",
         R"(<idspace id="ItemLevelUpValue"><category name="LevelUpValue"><class ClassId="26" ClassName="L26" AttackPower_N="101"/></category></idspace>)",
         R"(<idspace id="ItemReinforceCost"><class ClassId="1" ClassName="Durability" DefaultValue="10" AddedMax="5"/></idspace>)",
         R"(<idspace id="Attribute"><class ClassId="1" ClassName="Random" Name="Any"/></idspace>)",
         R"(<idspace id="TextDictionary"><class ClassId="1826" Text="{0}, {1}: {2}"/><class ClassId="1985" Text="Free"/><class ClassId="1984" Text="jobs"/>
        <class ClassId="1355" Text="No guild"/><class ClassId="2038" Text="Low guild"/></idspace>)"})
      tables.Add(table);
  }
  ~ItemInfoTest() override {
    client.ItemInventory->Clear();
    client.Character->Forget(ClientLib::Ended::Stay);
    client.FamilyData->Reset();
    client.FamilyData->Guild = {};
  }

  // "OptionSlot0=1 OptionSlotValue0=5"
  static Ref<ItemInstance> Item(int32_t id, std::string_view values) {
    const auto item = ClientLib::ItemFactory::CreateInstance(id, id);
    // A part without an equals sign is passed over, so an empty string gives an item with nothing
    // but its table's values.
    for (const std::string_view value : Split(values, ' ')) {
      const size_t at = value.find('=');
      if (at != value.npos) item->Set(value.substr(0, at), IES::IESProperty(value.substr(at + 1)));
    }
    return item;
  }
};

TEST_F(ItemInfoTest, OptionsFillTheirLines) {
  // Values goes into the item. The others are what is expected: the lines of the options, how many
  // options may be enchanted, and the main stat with its base and surplus.
  constexpr struct {
    const char *Values, *Lines;
    int32_t Count;
    const char* MainStat;
  } kCases[] = {
      {"", "", 4, "120 [sub](100 [FFFFFF]+20[-])[/sub]"},
      // Legends first; an empty line between others is passed over.
      {"OptionSlot0=1 OptionSlotValue0=5 OptionSlot2=2 OptionSlotValue2=7", "Luck 7.0, Dodge 5.0, ", 4,
       "120 [sub](100 [FFFFFF]+20[-])[/sub]"},
      {"OptionSlot0=1 OptionSlotValue0=5 OptionSlot1=1 OptionSlotValue1=5", "Dodge 5.0, Dodge 5.0, ", 4,
       "120 [sub](100 [FFFFFF]+20[-])[/sub]"},
      // What an option adds isn't counted twice.
      {"OptionSlot0=3 OptionSlotValue0=15", "Attack 15.0, ", 4, "105 [sub](100 [FFFFFF]+5[-])[/sub]"},
      {"OptionSlot0=3 OptionSlotValue0=20", "Attack 20.0, ", 4, "100"},
      {"FixedOptionSlot0=1 FixedOptionSlotValue0=2 OptionSlot0=2 OptionSlotValue0=1", "Luck 1.0, ", 3,
       "120 [sub](100 [FFFFFF]+20[-])[/sub]"},
      {"FixedOptionSlot0=0 OptionSlot0=2 OptionSlotValue0=1", "", 4, "120 [sub](100 [FFFFFF]+20[-])[/sub]"},
      {"OptionSlot0=99 OptionSlot1=1", "", 4, "120 [sub](100 [FFFFFF]+20[-])[/sub]"},
  };
  const auto info = Ref<ViewModel::ItemInfoViewModel>::New();
  for (const auto& each : kCases) {
    // Every case has an attack of 120 over a base of 100, shown as 100 + 20. What an attack option
    // adds is taken off first: with 15 it reads 105, or 100 + 5, and with 20 exactly the base is
    // left, so the bracket is gone.
    info->SetItemInfo(Item(1, Format("AttackPower=120 {0}", each.Values)));
    std::string lines;
    for (const auto& option : info->EnchantOptionList) lines += Format("{0}, ", option.Text);
    // Luck comes before Dodge though it sits in a later slot, because its type is Legend. An
    // unknown option, 99, gives no line, and neither does one without a value.
    EXPECT_EQ(lines, each.Lines) << each.Values;
    // Starts from the sword's MaxOptionCount of 4. A fixed option in its slot takes one away and
    // leaves 3. A fixed slot of 0 leaves 4, and then no lines are expected, even with Luck in
    // OptionSlot0.
    EXPECT_EQ(info->MaxEnchantOptionCount, each.Count) << each.Values;
    EXPECT_EQ(info->MainStatStr, each.MainStat) << each.Values;
  }
}

TEST_F(ItemInfoTest, BoundItemsStay) {
  // On the right are the trade state and the storage state with a space between. They are compared
  // letter by letter with what the view model gives, its spelling included.
  constexpr std::pair<const char*, const char*> kCases[] = {
      {"", "TradeAble StoraeAble"},
      {"BindType=character BindWay=equip", "TradeAble_BeforeEquip StoraeAble"},
      {"BindType=character BindWay=equip BindLock=1", "TradeAble_BeforeEquipBindLock StoraeAble"},
      {"BindType=character BindWay=equip BindOnChar=1", "TradeUnable_BindAble StorageUnable"},
      {"BindType=character BindWay=pick BindLock=1", "TradeUnable_BindLock StorageUnable"},
      {"BindType=family BindWay=equip BindOnChar=1", "TradeAble_BeforeEquip StoraeAble"},
      {"BindType=family BindWay=equip BindOnFamily=1", "TradeUnable_BindAble StoraeAble"},
      {"BindType=family BindWay=pick BindLock=1", "TradeUnable_BindLock StoraeAble"},
      {"BindType=guild BindWay=pick", "TradeAble StoraeAble"}};
  const auto info = Ref<ViewModel::ItemInfoViewModel>::New();
  for (const auto& [values, states] : kCases) {
    // An item of the character can't be stored once it is bound, by BindOnChar or by being picked
    // up. A family's item can be stored in each of its cases, and BindOnChar doesn't change how it
    // is traded. The guild's kind is treated like no binding.
    info->SetItemInfo(Item(1, values));
    EXPECT_EQ(Format("{0} {1}", info->ItemTradeState, info->StorageAble), states) << values;
  }
}

TEST_F(ItemInfoTest, StacksAreUsedTogether) {
  const auto info = Ref<ViewModel::ItemInfoViewModel>::New();
  // Count, whether all can be used at once, and the size of a bundle. The bundle is the table's 5
  // or what there is if that is less: 2 gives 2, 8 gives 5. A single item has nothing to bundle,
  // so it gives 0.
  for (const auto& [count, all, bundle] : {std::tuple(1, false, 0), {2, true, 2}, {8, true, 5}}) {
    info->SetItemInfo(Item(2, Format("StackCount={0}", count)));
    EXPECT_TRUE(info->AbleToUse);
    EXPECT_EQ(info->AbleToUseAll, all) << count;
    EXPECT_EQ(info->UseBundleCount, bundle) << count;
  }
}

TEST_F(ItemInfoTest, FollowsItsItemUntilThatIsGone) {
  const auto info = Ref<ViewModel::ItemInfoViewModel>::New();
  int32_t gone = 0;
  // Counts the calls, so that the test sees both that none comes too early and that just one comes
  // at the end.
  info->OnTargetItemDisappear = [&] { ++gone; };
  client.ItemInventory->Add(Item(2, "StackCount=2"));
  // The item is taken from the inventory and not made apart, because UpdateByClientInventory
  // compares with what lies there.
  info->SetItemInfo(client.ItemInventory->FindByHandle(2));
  client.ItemInventory->FindByHandle(2)->Set("StackCount", 1);
  info->UpdateByClientInventory();
  EXPECT_FALSE(info->AbleToUseAll);
  // One of the stack is left, so the item is still there and only the offer to use all is
  // withdrawn.
  EXPECT_EQ(gone, 0);
  // Emptying the inventory isn't enough by itself in this test; the view model looks for its item
  // when it is told to update.
  client.ItemInventory->Clear();
  info->UpdateByClientInventory();
  EXPECT_EQ(gone, 1);
}

TEST_F(ItemInfoTest, WhoMayHoldItReadsHisOwnKind) {
  // A Blade fits the Warrior and the Scout but not the Mage, so the three jobs cover the first
  // fitting kind, a later one and none.
  tables.Add(R"(<idspace id="Job">
    <category name="Warrior"><class ClassId="1" ClassName="Recruit" Name="Recruit" EquipWeaponCategory="{Blade}"/></category>
    <category name="Scout"><class ClassId="2" ClassName="Lookout" Name="Lookout" EquipWeaponCategory="{Blade,Bow}"/></category>
    <category name="Mage"><class ClassId="3" ClassName="Kindler" Name="Kindler" EquipWeaponCategory="{Staff}"/></category></idspace>)");
  tables.Add(R"(<idspace id="PC"><class ClassId="1" ClassName="PC"/></idspace>)");
  // Made from the PC row, which therefore has to be added first.
  client.Player = Ref<ClientLib::FieldObject>::New(FindRow("PC", 1), 1, client);
  const auto info = Ref<ViewModel::ItemInfoViewModel>::New();
  std::string read;
  for (const int32_t job : {1, 2, 3}) {
    // Forgets the job of the last round, so that the character has just one at a time.
    client.Character->Forget(ClientLib::Ended::Stay);
    client.Character->AddJob(ClientLib::JobFactory::CreateInstance(job, job));
    // The job is set in two places, in the character's list and on the player in the field, and
    // both have to name the same one.
    client.Player->JobClass = FindRow("Job", job);
    info->SetItemInfo(Item(1, ""));
    read += Format("{0}, ", info->Job);
  }
  // Whoever can hold the sword reads the name from his own category. For the Mage it falls back to
  // the Warrior's, in the colour that the table calls LightRed.
  EXPECT_EQ(read, "Recruit jobs, Lookout jobs, [FF6666]Recruit jobs[-], ");
  // The destructor of the fixture doesn't take the player away, so it is done here.
  client.Player = nullptr;
}

TEST_F(ItemInfoTest, WhatARecipeWillMake) {
  // Made from the row alone, so there are no rolled values to show and ranges stand in their
  // place.
  const HoldingItemInfo info(*FindRow("Item", "Sword"));
  EXPECT_EQ(info.Type, "Blade / Long");
  // The sword's own attribute, Fire, has no row in the Attribute table. What is expected is the
  // ClassName of the row that is there, not its Name, Any.
  EXPECT_EQ(info.Attribute, "Random");
  // From the DefaultValue of 10 up to 10 + 5, with AddedMax on top.
  EXPECT_EQ(info.DurabilityAmount, "10 〜 15");
  // The highest level is 20 + 3 * 2 = 26, from BaseMaxLevel and the two Transcendence columns.
  // Grade 1 is N, so the value for that level is AttackPower_N, 101, times AttackPowerFix, 1.25.
  EXPECT_EQ(Format("{0} {1}", info.PrimaryStatName, info.PrimaryStatValue), "Attack 100, 26: 127") << "126.25, rounded up";
  // Fixed options are told by their names, without figures. The attack has a line in Item.StatList
  // too but isn't repeated, as it is the primary stat above.
  EXPECT_EQ(info.StatusList, "Cat\nClover\nDefence +3\nFree +3");
}

// Adds the tables that link items with places. Each name in an item's ObtainPlace or UsePlace
// leads to a row of ItemToolTip, which gives the label and the argument for opening a window. The
// items themselves come from the base fixture, whose constructor has run by then.
struct ItemPlacesTest : ItemInfoTest {
  ItemPlacesTest() {
    for (
        const char* table :
        {R"(<idspace id="ItemToolTip"><class ClassId="1" ClassName="Dungeon" NameTag="Dungeon"/>
        <class ClassId="2" ClassName="Field" NameTag="Monsters" OpenUIArg="Map,{0}"/>
        <class ClassId="3" ClassName="FieldBoss" NameTag="Boss" OpenUIArg="Boss,{zoneName}"/>
        <class ClassId="4" ClassName="Craft" NameTag="Craft:" OpenUIArg="Craft,{0}"/>
        <class ClassId="5" ClassName="GuildShop" NameTag="Guild:" OpenUIArg="Guild"/>
        <class ClassId="6" ClassName="Altar" NameTag="Give:" Name="Altar" OpenUIArg="Altar" UnlockKey="Unlock_Altar"/></idspace>)",
         R"(<idspace id="ItemInfo"><class ClassId="1" ClassName="Ore" DropDungeon="{Cave,Mine,Hole}" DropMonsters="{Wolf,Wolf,Ghost}"/></idspace>)",
         R"(<idspace id="MonsterInfo"><class ClassId="1" ClassName="Wolf" Level="3" Zone="{Meadow,Gone,Wood}"/></idspace>)",
         R"(<idspace id="Npc"><class ClassId="1" ClassName="Wolf" Name="Wolf" TitleName="Grey"/></idspace>)",
         R"(<idspace id="Zone"><class ClassId="1" ClassName="Meadow" Name="Meadow"/><class ClassId="2" ClassName="Wood" Name="Wood"/></idspace>)",
         R"(<idspace id="DungeonCategory"><class ClassId="1" ClassName="ScenarioDungeon" Name="Stories"/></idspace>)",
         R"(<idspace id="Dungeon"><category name="ScenarioDungeon"><class ClassId="1" ClassName="Cave" Name="Cave" DungeonLevel="2"/>
        <class ClassId="2" ClassName="Mine" Name="Mine" DungeonLevel="1"/><class ClassId="3" ClassName="Hole" Name="Hole"/></category></idspace>)",
         R"(<idspace id="DungeonSlot"><category name="ScenarioDungeon"><class ClassId="1" ClassName="S" DungeonList="{Cave,Mine}"/></category></idspace>)",
         R"(<idspace id="FieldBossRewards"><category name="Wood"><class ClassId="1" ClassName="a" RewardItem="{Ore:1}"/>
        <class ClassId="2" ClassName="b" RewardItem="{Ore:5}"/></category></idspace>)",
         R"(<idspace id="FieldBossSPK"><class ClassId="1" ClassName="Wood" FieldBossName="Wolf" FieldBossLevel="9"/></idspace>)",
         R"(<idspace id="Craft"><class ClassId="1" ClassName="Blade" Material1="Ore" Material3="Ore" CraftResult="Swords"/>
        <class ClassId="2" ClassName="Hat" Material4="Ore" CraftResult="Hats"/></idspace>)",
         R"(<idspace id="CraftResult"><category name="Swords"><class ClassId="1" ClassName="a" RewardClassName="Sword"/></category>
        <category name="Hats"><class ClassId="2" ClassName="b" RewardClassName="Helmet"/></category></idspace>)",
         R"(<idspace id="GuildShop"><category name="Member_Item"><class ClassId="1" ClassName="a" TradeName="Helmet" GuildLevel="5"/></category></idspace>)",
         R"(<idspace id="Unlock"><class ClassId="1" ClassName="Unlock_Craft" LockText="No craft yet"/></idspace>)"})
      tables.Add(table);
  }
  static std::string Look(const std::vector<ItemPlace>& places) {
    std::string look;
    for (const ItemPlace& place : places) {
      look += place.Name;
      // Region, inhabitant and level belong together, so a place without a region, such as a
      // recipe, is told by its name alone.
      if (!place.Region.empty()) look += Format(" {0}/{1}/{2}", place.Region, place.Inhabitant, place.Level);
      // Both texts are handed over and the pattern picks one: {0} is where an open place leads,
      // {1} why a locked one is closed.
      look += Format(place.Unlock ? " -> {0}\n" : " ({1})\n", place.OpenUIArg, place.LockText);
    }
    return look;
  }
};

TEST_F(ItemPlacesTest, TellWhereThingsAreAndWhatFor) {
  const auto ore = FindRow("Item", "Ore");
  // The Blade needs Ore as two of its materials but is told once. The lock's text is found under
  // Unlock_Craft; the Altar's key has no row in Unlock, so its brackets are empty.
  EXPECT_EQ(Look(PlacesOf(*ore).Use), "Craft: Sword (No craft yet)\nCraft: Helmet (No craft yet)\nGive: Altar ()\n");
  // Dungeons are opened by two keys, one for dungeons as such and one for their category.
  for (const char* key : {"Unlock_Craft", "Unlock_Altar", "Unlock_Dungeon", "Unlock_ScenarioDungeon"}) client.FamilyData->Set(Str(key), 1);
  // The {0} in the argument becomes the ClassName of the recipe, Blade or Hat, while the line
  // shows the Name of what it makes.
  EXPECT_EQ(Look(PlacesOf(*ore).Use), "Craft: Sword -> Craft,Blade\nCraft: Helmet -> Craft,Hat\nGive: Altar -> Altar\n");
  // Hole is in no DungeonSlot and is left out. Wolf stands twice among the monsters and is told
  // once for each zone; Ghost has no MonsterInfo and the zone Gone no row, so they give nothing.
  // Two rewards of the same boss make one line, with the boss's level of 9 and not the monster's
  // 3.
  EXPECT_EQ(Look(PlacesOf(*ore).Obtain),
            "Dungeon Stories/Cave/Lv.2 -> Cave\nDungeon Stories/Mine/Lv.1 -> Mine\n"
            "Monsters Meadow/Grey Wolf/Lv.3 -> Map,Meadow\nMonsters Wood/Grey Wolf/Lv.3 -> Map,Wood\n"
            "Boss Wood/Grey Wolf/Lv.9 -> Boss,Wood\n");
  // Another table takes the place of the recipes.
  IES::IESTableManager::Drop("Craft");
  EXPECT_EQ(Look(PlacesOf(*ore).Use), "Give: Altar -> Altar\n");
}

TEST_F(ItemPlacesTest, TheGuildsShopAsksForItsLevelAndRecipesNot) {
  // Asks anew at each call, because the guild changes between them.
  const auto look = [] { return Look(PlacesOf(*FindRow("Item", "Helmet")).Obtain); };
  // Stays the same in all three checks: the guild's level matters for the shop and not for the
  // recipe.
  const Str recipe = "Craft: Helmet -> Craft,Hat\n";
  client.FamilyData->Set(Str("Unlock_Craft"), 1);
  client.FamilyData->Guild = {};
  EXPECT_EQ(look(), Format("Guild: Helmet (No guild)\n{0}", recipe));
  client.FamilyData->Guild.Name = "Us";
  // The shop asks for level 5. With 4 the reason changes from no guild to a low one, and with
  // exactly 5 the shop opens.
  client.FamilyData->Guild.Level = 4;
  EXPECT_EQ(look(), Format("Guild: Helmet (Low guild)\n{0}", recipe));
  client.FamilyData->Guild.Level = 5;
  EXPECT_EQ(look(), Format("Guild: Helmet -> Guild\n{0}", recipe));
}

TEST_F(ItemPlacesTest, ATipTellsThemBesideTheItem) {
  // Only the Altar is opened. The recipes stay locked, which the click on the lock below depends
  // on.
  client.FamilyData->Set(Str("Unlock_Altar"), 1);
  ItemInfoPopup(FindRow("Item", "Ore"), {});
  const auto tip = Find("ItemMiniInfo");
  const std::string look = tip.Look();
  EXPECT_NE(look.find("Craft: Sword"), look.npos) << look;
  // The tip opens with the uses. Monsters belong to the places where Ore is found, so they must
  // not be there before the button is pressed.
  EXPECT_EQ(look.find("Monsters"), look.npos) << "first what it is good for: " << look;
  tip.Click("ShowObtainPlaceInfo");
  EXPECT_NE(tip.Look().find("Monsters"), look.npos) << tip.Look();
  tip.Click("ShowUsePlaceInfo");
  // The row is found by its text with the colour signs around it, which come from the Khaki row of
  // LabelColorTable.
  tip.Row("[F0E68C]Craft: Sword[-]").Click("ShowLockMsg");
  EXPECT_EQ(popups.Take(), "No craft yet\n");
  // The form with a title and a text fills the same tip again, so nothing of the item or its
  // places may be left in it.
  ItemInfoPopup("Title", "Text", {});
  EXPECT_EQ(tip.Look(), "Title Text [Close]");
}

}  // namespace
