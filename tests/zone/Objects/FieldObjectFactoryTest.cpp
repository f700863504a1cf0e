/*
 * Creates objects through the factory and checks what ends up in them from table rows, overriding
 * properties, scripts and stored player data. The fixture gives the stage a script provider, so
 * that a row or an override can name FactoryProbe, and captures the log, since several failures
 * are logged and still return an object. Its Create looks up the row and passes the settings on.
 */
#include <gtest/gtest.h>

#include "data/IES/IESTableManager.h"
#include "data/IES/PropertyDictionaryView.h"
#include "services/WebGameService/StoredFamily.h"
#include "services/WebGameService/StoredItem.h"
#include "tests/support/LogLines.h"
#include "tests/support/Stage.h"
#include "zone/Combat/JobInstance.h"
#include "zone/Combat/SkillInstance.h"
#include "zone/Contracts/FOCreationSettings.h"
#include "zone/Contracts/Scripting/INpcScript.h"
#include "zone/Contracts/Scripting/ScriptClass.h"
#include "zone/Items/FocItemInventory.h"
#include "zone/Objects/FieldObjectFactory.h"
#include "zone/Objects/FocWarper.h"
#include "zone/Scripting/InterfacedScriptProvider.h"

using namespace ZoneServerLib;
using IES::PropertyDictionaryView;

namespace {

// Shows when the script runs during creation: Seen can equal Early just if the early overrides
// were applied before OnInitialize.
struct FactoryProbe : Scripting::INpcScript {
  void OnInitialize() override {
    auto& owner = dynamic_cast<FieldObject&>(*Owner());
    owner.Set("Seen", owner.GetInt("Early"));
    // Raises the maximum during initialization, to show that health is filled up after the script
    // has run.
    owner.Set("MaxHP", 70);
  }
  void OnRecv(Ptr<IMessageTarget>, std::string_view msgId, Ptr<MessageBase>) override { Owner()->Set("Heard", msgId); }
};
// Makes the class available under the name that the Script property uses.
SCRIPT(FactoryProbe);

struct FieldObjectFactoryTest : testing::Test {
  Tests::Stage stage{"test_field", {std::make_shared<Scripting::InterfacedScriptProvider>()}};
  ZoneServerLib::FieldObjectFactory& factory = stage.Engine.FieldObjectFactory();
  LogLines log;

  // The fixed handle lets a test check that the object takes over the one it is given.
  std::shared_ptr<FieldObject> Create(std::string_view type, std::string_view table, std::string_view name,
                                      Ptr<FOCreationSettings> settings = {}) {
    return std::static_pointer_cast<FieldObject>(factory.Create(type, 4711, IES::IESTableManager::GetClass(table, name), settings));
  }
};

}  // namespace

TEST_F(FieldObjectFactoryTest, OverridesComeBeforeAndAfterTheScript) {
  // The early HP of 1 doesn't last, as the object ends with the 70 that the script set as maximum.
  // The late values come after that and stay.
  PropertyDictionaryView early{{"Script", "FactoryProbe"}, {"Early", 5}, {"HP", 1}}, late{{"MP", 3}};
  const auto owner = stage.Make("Npc", "test_boar");
  FOCreationSettings settings;
  settings.OverridingPropertiesEarly = &early;
  settings.OverridingProperties = &late;
  settings.Owner = owner.get();
  const auto fo = Create("Npc", "Npc", "test_boar", &settings);
  EXPECT_EQ(fo->Handle(), 4711);
  EXPECT_EQ(fo->GetInt("Seen"), 5);
  EXPECT_EQ(fo->HP(), 70);
  EXPECT_EQ(fo->MP(), 3);
  EXPECT_EQ(fo->GetInt("OwnerHandle"), owner->Handle());
  EXPECT_TRUE(fo->HasTag("Beast"));
  fo->HandleMsg("hello");
  EXPECT_EQ(fo->GetString("Heard"), "hello");

  // The settings point to this view, so the next creation sees the added value, and 20 wins over
  // the full 70.
  late.Add("HP", 20);
  EXPECT_EQ(Create("Npc", "Npc", "test_boar", &settings)->HP(), 20);
}

TEST_F(FieldObjectFactoryTest, WithoutACreatorAnObjectIsBare) {
  // Fails in Create but still adds a tag in AfterInitialize, which tells whether the factory goes
  // on after the failure.
  struct Broken : IFOCreator {
    std::shared_ptr<FieldObject> Create(GameEngine&, const FOCreationSettings&) override { throw InvalidOperationError("broken"); }
    void AfterInitialize(FieldObject& fo, const FOCreationSettings&) override { fo.AddTag("finished"); }
  };
  // A type without a creator gives an object without components and two log lines, not an
  // exception.
  EXPECT_TRUE(Create("Ghost", "Npc", "test_boar")->GetCompList().empty());
  EXPECT_EQ(log.Take(),
            "E ZoneServerLib: FieldObjectFactory.Create - Creator with typename key Ghost was not found. Returning Empty Object\n"
            "W ZoneServerLib: IFOCreator create fail\n");
  // Takes the place of the regular Npc creator in this stage's factory.
  factory.Register("Npc", "Npc", std::make_unique<Broken>());
  const auto fo = Create("Npc", "Npc", "test_boar");
  EXPECT_TRUE(fo->GetCompList().empty());
  EXPECT_TRUE(fo->HasTag("finished"));
  // The row is attached even though the creator failed.
  EXPECT_EQ(fo->ClassName(), "test_boar");
  EXPECT_NE(log.Take().find("Exception : broken"), std::string::npos);
  EXPECT_TRUE(factory.Unregister("Npc"));
  EXPECT_FALSE(factory.Unregister("Npc"));
  // A missing row does throw, although by now the type has no creator either.
  EXPECT_THROW(factory.Create("Npc", 1, nullptr), ArgumentNullError);
}

TEST_F(FieldObjectFactoryTest, RowsDecideWhatNpcsAre) {
  stage.Data.Add(R"(<idspace id="Npc" partial="true">
    <class ClassId="90" ClassName="helper" Race="Human" NpcType="Fellow" Faction="Law" Level="1" SkillSet="{Bite:1}"/>
    <class ClassId="91" ClassName="tricky" Race="Beast" NpcGimmick="Trick" MonsterGrade="RaidBoss" Faction="Monster"/>
    <class ClassId="92" ClassName="nameless" Faction="Monster"/></idspace>)");
  const auto helper = Create("Npc", "Npc", "helper");
  EXPECT_TRUE(helper->HasTag(EFOTag::Fellow));
  const auto bite = helper->FindSkill("Bite");
  // A skill from SkillSet starts with half of its cooldown still to run.
  EXPECT_DOUBLE_EQ(bite->GetRestCooldown(0), bite->BaseCooldownTime() / 2);
  const auto tricky = Create("Npc", "Npc", "tricky");
  EXPECT_TRUE(tricky->HasComp<FocNpcGimmick>());
  EXPECT_TRUE(tricky->GetBool("IsBoss"));
  // The row gives no Race, unlike the two above.
  EXPECT_THROW(Create("Npc", "Npc", "nameless"), Error);

  // Warps are made from a row of the Zone table, not from Npc.
  const auto gate = Create("Warp", "Zone", "test_field");
  EXPECT_TRUE(gate->HasTag(EFOTag::Warp));
  EXPECT_TRUE(gate->HasComp<FocWarper>());
  // Compares for equality, so the clock must not advance between the creation and this line.
  EXPECT_EQ(gate->GetDateTime("lastConnectTime"), DateTime::Now());
}

TEST_F(FieldObjectFactoryTest, PlayersGetWhatWasStored) {
  using namespace WebGameService::Contracts::Models::Persistency;
  stage.Data.Add(R"(<idspace id="PC" partial="true"><class ClassId="9" ClassName="Turned" Extend="Warrior" StartDir="90"/></idspace>)");
  const auto family = Ref<FamilyLoadInfo>::New();
  family->CurrentGameMoney = 1000;
  const auto stored = Ref<PcLoadInfo>::New();
  stored->Name = "Ann";
  stored->HpMp = Ref<CharacterHpMpInfo>::New(90, 40);
  stored->Props = {{"RevivedCount", 2}};
  stored->PosX = 3.5;
  DbJobObject job;
  job.ClassId = 1;
  stored->Jobs = {job};
  // Picks the current job from the stored ones.
  stored->JobId = 1;
  DbItemObject sword;
  sword.ClassId = IES::IESTableManager::GetClass("Item", "Sword")->ClassId();
  sword.IsEquipped = true;
  // Both swords are marked as equipped but compete for one slot. The first, 71, gets it; 72 fails
  // with a logged error and stays in the inventory, which therefore holds two items.
  for (const uint64_t id : {71, 72}) {
    sword.Guid = id;
    stored->Items.Add(sword);
  }
  // No quest has this id, so a warning is logged and the rest of the player still loads.
  stored->QuestProgressCheckers.Add({0, 12345});
  FOCreationSettings settings;
  settings.PCContext = stored;
  settings.FamilyContext = family;
  const auto player = Create("PC", "PC", "Turned", &settings);

  EXPECT_EQ(player->Name(), "Ann");
  EXPECT_EQ(player->HP(), 90);
  EXPECT_EQ(player->MP(), 40);
  EXPECT_EQ(player->GameMoney(), 1000);
  EXPECT_EQ(player->GetInt("RevivedCount"), 2);
  EXPECT_EQ(player->Position(), Vec2(3.5, 0));
  // StartDir 90 means (0,-1), not (0,1). The direction is calculated, hence the tolerance.
  EXPECT_NEAR(player->LookDirection().DistanceTo({0, -1}), 0, 1e-9);
  EXPECT_EQ(player->CurrentJob()->ClassId(), 1);
  const auto& items = *player->Items();
  EXPECT_EQ(items.GetItems().size(), 2u);
  EXPECT_EQ(items.GetEquipSlot(0), items.GetByGuid(71));
  // Taken once and kept, because taking the lines empties the log and two searches follow.
  const std::string lines = log.Take();
  EXPECT_NE(lines.find("E FieldObjectFactory: Item Equip Failed\n"), std::string::npos);
  EXPECT_NE(lines.find("W SetProgressCheckers: []Ann - class not found. idspace: Quest, clssid: 12345\n"), std::string::npos);
}
