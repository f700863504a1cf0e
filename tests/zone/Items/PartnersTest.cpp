/*
 * Tests what belongs to a family and supports its characters: the level list of its members,
 * companions, kupoles, and the options of fellows. Small test scripts write their callbacks into a
 * shared string or give options with easily added values, so a test can tell from a text or a sum
 * which callbacks ran and in which order. Service handlers record the requests and choose the
 * answers. The last part runs the game's own scripts with table rows made for them.
 */
#include <gtest/gtest.h>

#include <set>

#include "data/IES/GUID.h"
#include "data/IES/IESObject.h"
#include "services/WebGameService/AllRecords.h"
#include "tests/support/LogLines.h"
#include "tests/support/Owner.h"
#include "wire/Packet/Message/DataObject.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/MessageExtensions.h"
#include "zone/Contracts/Scripting/ICompanionScript.h"
#include "zone/Contracts/Scripting/IFellowScript.h"
#include "zone/Contracts/Scripting/IVidaruScript.h"
#include "zone/Contracts/Scripting/ScriptClass.h"
#include "zone/Items/CompanionInstance.h"
#include "zone/Items/FellowInstance.h"
#include "zone/Items/FocCharInventory.h"
#include "zone/Items/FocFamilyCompanions.h"
#include "zone/Items/FocFamilyVidarus.h"
#include "zone/Items/VidaruInstance.h"
#include "zone/Objects/FieldObjectFactory.h"
#include "zone/Scripting/ScriptProxy.h"

using namespace ZoneServerLib;
using namespace Packet::Message;
using WebGameService::Contracts::Models::Persistency::DbCompanionInfo;
using enum WebGameService::Contracts::Models::ECompanionStatus;

namespace {

// Shared by all ponies and tests in the process, so the Partners constructor has to clear it
// before each test.
std::string heard;  // by the scripts

struct TestPony : Scripting::ICompanionScript {
  void Hear(std::string_view what) { heard += std::string(Self()->ClassName()) + std::string(what) + ' '; }
  void OnEnterMap() override { Hear("+map"); }
  void OnLeftMap() override { Hear("-map"); }
  void OnSpawn() override { Hear("+spawn"); }
  void OnDespawn() override { Hear("-spawn"); }
  void OnRide() override { Hear("+ride"); }
  void OnRideOff() override { Hear("-ride"); }
  void OnLevelUp() override { Hear("+level"); }
};
SCRIPT(TestPony);

// Its possession option is its level; equipped, it gives ten times its rank.
struct TestMuse : Scripting::IVidaruScript {
  // Possession adds the level and equipping sets ten times the rank, so the two parts can be told
  // apart in a sum: level 1 and rank 1 give 1 and 10.
  void OnPossess() override { Self()->Add("AddAttackPower", Self()->Level()); }
  void OnEquip() override { Self()->Set("AddAttackPower", 10 * Self()->Rank()); }
  // Returning true lets the kupole be taken off.
  bool OnUnEquip() override { return true; }
};
SCRIPT(TestMuse);

struct Partners : testing::Test {
  Tests::Owner owner;
  FieldObject& player = owner.Player;

  Partners() {
    owner.Data.Add(R"(<idspace id="Companion">
      <class ClassId="1" ClassName="A" Script="TestPony" Grade="1"/>
      <class ClassId="2" ClassName="B" Script="TestPony" Grade="1"/>
    </idspace>)");
    owner.Data.Add(R"(<idspace id="Vidaru">
      <class ClassId="1" ClassName="Muse" Script="TestMuse" Grade="2"/>
      <class ClassId="2" ClassName="Bard" Script="TestMuse" Grade="2"/>
      <class ClassId="3" ClassName="Imp" Script="TestMuse"/>
    </idspace>)");

    heard.clear();
  }
  // A character that the service knows, on no map.
  std::shared_ptr<FieldObject> Stored(uint64_t guid) {
    // The handle is derived from the guid, which lets the zone recognise the character's own
    // records, such as Guid 77 below.
    const auto made = owner.Engine.FieldObjectFactory().Create("PC", IES::GUIDGroup::ConvertHandle({guid}),
                                                               IES::IESTableManager::GetClass("PC", "Warrior"));
    return std::static_pointer_cast<FieldObject>(made);
  }
};

TEST_F(Partners, TheFamilysHighestLevelIsAlive) {
  const auto character = Stored(77);
  auto& family = *character->CharInventory();
  family.Load({{.Guid = 77, .Level = 60}, {.Guid = 78, .Level = 2}, {.Guid = 79, .Level = 1}});
  // The character's own record says 60 but is passed over, as its live level counts instead. That
  // leaves 2, from character 78.
  EXPECT_EQ(family.HighestLevel(), 2);
  character->Set("Exp", 350);
  // 350 exp make the live character level 3, which now beats the stored 2.
  EXPECT_EQ(family.HighestLevel(), 3);
}

// Companions.

DbCompanionInfo Companion(int32_t classId, int16_t status = 0, uint64_t follows = 0, int64_t exp = 0) {
  DbCompanionInfo info;
  info.ClassId = classId;
  info.Status = status;
  info.FollowCharIdx = follows;
  info.Exp = exp;
  return info;
}

// Accepts each status change and notes it as "id:previous>new", with "!" if the request is marked
// as equipped. So "1:2>0! " is companion 1 going from status 2 to 0.
struct Companions : Partners {
  FocFamilyCompanions& companions = *player.FamilyCompanions();
  std::string told;  // requests to the service
  std::set<std::string> actions;

  Companions() {
    owner.Service.On<Web::UpdateCompanionStatus>([this](LocalServices::Account&, const Web::UpdateCompanionStatus& change) {
      told += std::to_string(change.CompanionId) + ':' + std::to_string(int(change.Prev)) + '>' + std::to_string(int(change.Status)) +
              (change.Equipped ? "! " : " ");
      actions.insert(std::string(change.ActionId));
      return Web::UpdateCompanionStatus::Response{true};
    });
    companions.Add({Companion(1), Companion(2)});
  }
  int32_t Handle(std::string_view name) { return companions.Find(name)->Handle(); }
  // Empties the text as it returns it, so the next call gives only what came after.
  std::string Heard() { return std::exchange(heard, ""); }
};

TEST_F(Companions, FollowTheirCharacterOnly) {
  LogLines log;
  const auto character = Stored(77);
  auto& loaded = *character->FamilyCompanions();
  // Companion 1 follows this character and keeps status 2. Companion 2 follows character 78, so it
  // is at status 0 here, and class 9 has no row.
  loaded.Load({Companion(1, 2, 77), Companion(2, 2, 78), Companion(9)});
  ASSERT_TRUE(loaded.EquipCompanion());
  EXPECT_EQ(loaded.EquipCompanion()->ClassName(), "A");
  EXPECT_EQ(loaded.EquipCompanion()->Status(), 2);
  EXPECT_EQ(loaded.Find("B")->Status(), 0);
  EXPECT_EQ(log.Take(), "E CompanionFactory: [] - LoadInstance - Not Found Companion Class : 9\n");
  // Loading restores the status without calling the scripts.
  EXPECT_EQ(Heard(), "");
}

TEST_F(Companions, TakeTurns) {
  companions.ChangeCompanionStatus(Handle("A"), Spawn);
  owner.Settle();
  EXPECT_EQ(std::exchange(told, ""), "1:0>2 ");
  companions.ChangeCompanionStatus(12345, Equip);       // an unknown handle
  companions.ChangeCompanionStatus(Handle("A"), Ride);  // no stance for it
  EXPECT_EQ(companions.EquipCompanion()->Status(), 2);
  EXPECT_EQ(Heard(), "A+spawn ");

  actions.clear();
  companions.ChangeCompanionStatus(Handle("B"), Spawn);
  owner.Settle();
  // The old companion is sent away before the new one comes. Both requests carry one action id,
  // which ties them together as a single exchange.
  EXPECT_EQ(std::exchange(told, ""), "1:2>0! 2:0>2 ");
  EXPECT_EQ(actions.size(), 1u);
  EXPECT_EQ(Heard(), "A-spawn B+spawn ");
  EXPECT_EQ(player.EquippedCompanion()->ClassName(), "B");

  companions.ChangeCompanionStatus(Handle("B"), None);
  EXPECT_FALSE(companions.EquipCompanion());
}

TEST_F(Companions, ChangeStatusInOrder) {
  // Calls the instance directly, without the inventory or the service. The cast is needed because
  // Find returns a more general type.
  const auto pony = static_cast<NonFieldObject::CompanionInstance*>(companions.Find("A").get());
  const std::pair<WebGameService::Contracts::Models::ECompanionStatus, const char*> steps[] = {
      {Ride, "A+ride "}, {Spawn, "A-ride A+spawn "}, {Ride, "A+ride A-spawn "}, {Ride, ""}, {Equip, "A-ride "}, {None, ""}};
  // Each row starts from the status the row before it left. Going from Spawn to Ride calls OnRide
  // before OnDespawn, and the way back calls OnRideOff before OnSpawn. A repeated status calls
  // nothing.
  for (const auto& [next, expected] : steps) {
    pony->OnChangeStatus(next);
    EXPECT_EQ(Heard(), expected) << int(next);
  }
}

TEST_F(Companions, GrowAndLeave) {
  companions.ChangeCompanionStatus(Handle("A"), Spawn);
  owner.Frame();
  owner.Client.Received.clear();
  Heard();
  // The service answers with the status from before.
  companions.LoadDbInfo(Companion(1, 0, 0, 150));
  EXPECT_EQ(companions.Find("A")->Level(), 2);
  EXPECT_EQ(companions.Find("A")->Status(), 2);
  owner.Frame();
  EXPECT_EQ(owner.Client.Take<PKS_ZC_IESOBJECT_UPDATE>().size(), 1u);

  // Taken before the removal, since Handle looks the companion up and uses what it finds.
  const int32_t handle = Handle("A");
  EXPECT_TRUE(companions.Remove(handle));
  EXPECT_FALSE(companions.Remove(handle));
  // Removing a spawned companion despawns it, so its script gets the chance to clean up.
  EXPECT_EQ(Heard(), "A+level A-spawn ");
  const auto left = owner.Client.Take<PKS_ZC_FAMILY_COMPANION_REMOVE_LIST>();
  ASSERT_EQ(left.size(), 1u);
  EXPECT_EQ(left[0].Handles, Seq<int32_t>{handle});
  EXPECT_FALSE(companions.EquipCompanion());
}

// Kupoles.

struct Vidarus : Partners {
  using Command = Web::QueryVidaruEquip;
  FocFamilyVidarus& vidarus = *player.VidaruInventory();
  // The handler reads this when it answers, so a test can change the outcome while requests are
  // still open.
  Command::Response::ResultCode result{};
  std::vector<Command> asked;

  Vidarus() {
    owner.Service.On<Command>([this](LocalServices::Account&, const Command& command) {
      asked.push_back(command);
      Command::Response answer;
      // Success stays true even in the refusal test; it is Result that carries the refusal.
      answer.Success = true;
      answer.Result = result;
      return answer;
    });
    vidarus.Load({{1, 5, 1}, {2, 10, 2}, {3, 5, 1}}, 1);
    // The equipped kupole counts only after a map is entered, so without this the sums below would
    // lack its part.
    vidarus.OnReceiveMsg(nullptr, "_entered_map", nullptr);
    owner.Settle();
    owner.Client.Received.clear();
  }
  double Bonus() { return player.IES()->GetInChildrenSum("AddAttackPower"); }
  // The equipped kupole as the client knows it, and the results of its requests.
  std::string Told() {
    std::string told;
    // The results come first and the equipped ids after them, whatever order the packets arrived
    // in. "NotExist 2 1 " means one refusal, and a display of 2 and then of 1.
    for (const auto& packet : owner.Client.Take<PKS_ZC_VIDARU_EQUIP_RESULT>()) told += Format("{0} ", packet.result);
    for (const auto& packet : owner.Client.Take<PKS_ZC_FAMILY_VIDARUS>()) told += Format("{0} ", packet.equipVidaruId);
    return told;
  }
};

TEST_F(Vidarus, CountForBeingThereAndForBeingEquipped) {
  EXPECT_EQ(Bonus(), 1 + 2 + 10);  // the imp's grade is too low
  LogLines log;
  // The second value decides the level: 12 lifts the first kupole to level 2. The negative value
  // and the unknown class are logged and skipped.
  vidarus.Update({{1, 12, 1}, {2, -1, 5}, {9, 1, 1}});
  EXPECT_EQ(log.Take(), "F FocFamilyVidarus: vidaru stack value negative\nE FocFamilyVidarus: not found kupole class : 9\n");
  EXPECT_EQ(Bonus(), 2 + 2 + 10);
  owner.Frame();
  const auto news = owner.Client.Take<PKS_ZC_FAMILY_VIDARUS>();
  ASSERT_EQ(news.size(), 1u);
  EXPECT_FALSE(news[0].loaded);
  // An update lists only the kupole that changed, and loaded is false to mark it as such.
  EXPECT_EQ(news[0].kupoles.size(), 1u);

  // Another map; entering one twice doesn't count twice.
  vidarus.OnReceiveMsg(nullptr, "_leavingmap_map", nullptr);
  // Leaving a map takes away what equipping gives; the possession part stays.
  EXPECT_EQ(Bonus(), 2 + 2);
  for (int i = 0; i < 2; ++i) vidarus.OnReceiveMsg(nullptr, "_entered_map", nullptr);
  EXPECT_EQ(Bonus(), 2 + 2 + 10);
  vidarus.MapChanged();
  owner.Frame();
  // After a change of map the client needs the whole list again, so all three are sent.
  EXPECT_EQ(owner.Client.Take<PKS_ZC_FAMILY_VIDARUS>()[0].kupoles.size(), 3u);
}

TEST_F(Vidarus, AreExchanged) {
  using enum PKS_ZC_VIDARU_EQUIP_RESULT::Result;
  EXPECT_EQ(vidarus.Equip(9), NotExist);
  EXPECT_EQ(vidarus.Equip(1), AlreadyEquiped);
  // While the equipped kupole has cooldown left it can't be taken off, so the exchange fails and
  // nothing changes.
  vidarus.EquipVidaru()->Set("CoolDownTime_Equip", 1);
  EXPECT_EQ(vidarus.Equip(2), UnequipFail);
  EXPECT_EQ(vidarus.EquipVidaruId(), 1);
  vidarus.EquipVidaru()->Set("CoolDownTime_Equip", 0);

  EXPECT_EQ(vidarus.Equip(2), Success);
  // Possession still gives 1 + 2, and the second kupole's rank 2 gives 20 in place of 10.
  EXPECT_EQ(Bonus(), 1 + 2 + 20);
  owner.Settle();
  EXPECT_EQ(Told(), "Success 2 ");
  EXPECT_TRUE(vidarus.UnEquip());
  owner.Settle();
  EXPECT_EQ(Told(), "Success 0 ");
  ASSERT_EQ(asked.size(), 2u);
  // Packs the new and the previous value into one number: 2 * 10 + 1 = 21 says that 2 replaced 1.
  EXPECT_EQ(asked[0].VidaruId * 10 + asked[0].PrevVidaruId, 21);
  EXPECT_EQ(asked[0].VidaruRank * 10 + asked[0].PrevVidaruRank, 21);
  // An exchange is sent with type 1, and taking off without a successor with type 0.
  EXPECT_EQ(asked[0].UnequipType, 1);
  EXPECT_EQ(asked[1].VidaruId * 10 + asked[1].PrevVidaruId, 2);
  EXPECT_EQ(asked[1].UnequipType, 0);
}

TEST_F(Vidarus, ARefusedOneGoesBack) {
  LogLines log;
  result = Command::Response::ResultCode::NotFoundVidaru;
  vidarus.Equip(2);
  owner.Settle();
  EXPECT_EQ(log.Take(), "E FocFamilyVidarus: Vidaru Equip fail. NotFoundVidaru\n");
  // The client saw the new kupole at once, so it has to be told of the old one again after the
  // refusal.
  EXPECT_EQ(Told(), "NotExist 2 1 ");
  EXPECT_EQ(vidarus.EquipVidaruId(), 1);
  EXPECT_EQ(Bonus(), 1 + 2 + 10);

  // If the player has chosen another one meanwhile, that one stays.
  vidarus.Equip(2);
  owner.Frame();
  vidarus.UnEquip();
  owner.Frame();
  // Counts for the requests answered from here on. A late refusal of the first request must not
  // bring kupole 1 back over the player's newer choice of none.
  result = Command::Response::ResultCode::Success;
  owner.Settle();
  EXPECT_EQ(vidarus.EquipVidaruId(), 0);
  EXPECT_EQ(Bonus(), 1 + 2);
}

// With the scripts of the game.

struct PartnerScripts : Partners {
  PartnerScripts() {
    owner.Data.Add(R"(<idspace id="Buff" partial="true">
      <class ClassId="901" ClassName="Rest" BuffType="Buff" LifeTime="5"/><class ClassId="902" ClassName="DebuffImmune_Jurate" BuffType="Buff" LifeTime="2"/>
      <category name="CrowdControl"><class ClassId="903" ClassName="Chain" BuffType="Debuff" LifeTime="900"/></category></idspace>)");
    owner.Data.Add(R"(<idspace id="Vidaru" partial="true">
      <class ClassId="11" ClassName="Luta" Script="Luta" Grade="6" SkillCoolDownName="Rest"/>
      <class ClassId="12" ClassName="Jurate" Script="Jurate" Grade="6" SkillCoolDownName="Rest" SkillCoolDown="20" ReduceSkillCoolDownPerRank="5"
        EquipOptionList="{AddAttackPower}" EquipOptionBaseValue="{1}" EquipOptionValuePerRank="{2}"/></idspace>)");
  }
  // Makes the given kupole, at rank 3, the only one and equips it. Entering the map puts it into
  // effect.
  void Wear(int32_t id) {
    auto& vidarus = *player.VidaruInventory();
    vidarus.Load({{id, 5, 3}}, id);
    vidarus.OnReceiveMsg(nullptr, "_entered_map", nullptr);
  }
};

TEST_F(PartnerScripts, AKupoleSavesItsOwnersLifeOnce) {
  Wear(11);
  const double hp = player.HP();
  // The rows build on each other. With 9 extra the blow totals hp - 1 and passes unchanged. With
  // 10 extra it totals hp and would kill, so its damage becomes hp - 1. The third would kill too
  // but passes unchanged, as the skill has been used.
  for (const auto& [damage, extra, left] :
       std::initializer_list<std::tuple<double, int32_t, double>>{{hp - 10, 9, hp - 10}, {hp - 10, 10, hp - 1}, {hp, 0, hp}}) {
    DOTMessage blow;
    blow.damage = damage;
    DamageMessageExtensions::AddExtraDamage(blow, extra);
    player.ApplyVidaruEquipment(&owner.Wolf, "TakeDamage_Last", &blow);
    EXPECT_EQ(blow.damage, left);
  }
}

TEST_F(PartnerScripts, AKupoleRestsAfterItsSkill) {
  Wear(12);
  // Base 1 plus 2 for each of the three ranks: 1 + 2 * 3 = 7.
  EXPECT_EQ(player.IES()->GetInChildrenSum("AddAttackPower"), 7);
  auto& kupole = static_cast<VidaruInstance&>(*player.VidaruInventory()->EquipVidaru());
  const auto helps = [&] {
    // Takes off any earlier buff first, so the answer shows whether this very update gave a new
    // one.
    Scripting::BuffHelper::TryRemove(&player, "DebuffImmune_Jurate");
    kupole.OnUpdate(0.1);
    return player.HasBuff("DebuffImmune_Jurate");
  };
  EXPECT_FALSE(helps());
  // Chain is in the CrowdControl category, which wakes the skill. Its LifeTime of 900 keeps it on
  // for the rest of the test.
  Scripting::BuffHelper::AddWithApply(&player, "Chain", {.applyType = "Force"});
  EXPECT_TRUE(helps());
  // The buff lasts 5 s, and the cooldown is 20 s less 2 * 5.
  kupole.OnUpdate(14);
  EXPECT_FALSE(helps());
  // The wait is 5 + 10 = 15 s. The try above came at 14 + 0.1 = 14.1 s, too early; with 0.85 and
  // the 0.1 inside helps it is 15.05 s.
  kupole.OnUpdate(0.85);
  EXPECT_TRUE(helps());
}

TEST_F(PartnerScripts, ACompanionGivesItsBuffWhileItIsThere) {
  owner.Data.Add(R"(<idspace id="Companion" partial="true">
    <class ClassId="5" ClassName="Pony" Script="CompanionBase" Grade="1" AddBuffName="AttackUp"/></idspace>)");
  auto& companions = *player.FamilyCompanions();
  companions.Add({Companion(5)});
  std::string has;
  // The buff holds while the companion is spawned or ridden, and goes when it is merely equipped.
  // Changing between Spawn and Ride must not lose it.
  for (const auto status : {Spawn, Ride, Spawn, Equip, Ride, Equip}) {
    static_cast<NonFieldObject::CompanionInstance&>(*companions.Find("Pony")).OnChangeStatus(status);
    has += player.HasBuff("AttackUp") ? '+' : '-';
  }
  EXPECT_EQ(has, "+++-+-");
}

TEST_F(PartnerScripts, AFellowsOptionsGrowWithItsRank) {
  owner.Data.Add(R"(<idspace id="Fellow">
    <class ClassId="1" ClassName="Squire" Grade="2" Script="FellowBaseScript" PossessOption="{A:5,B:7}" PossessOptionPerRank="{2,x}"/></idspace>)");
  LogLines log;
  // Built directly with a record of rank 3 and not put into the inventory, so only the script's
  // calculation is tested.
  const FellowInstance squire(*owner.Player.FellowInventory(), *IES::IESTableManager::GetClass("Fellow", 1), {.ClassId = 1, .Rank = 3});
  std::string options;
  for (const auto& [name, value] : squire.PossessOptions()) options += Format("{0} {1} ", name, value);
  // A is 5 + 2 * 3 = 11. For B the value per rank is no number, so it is logged and the base 7
  // stays.
  EXPECT_EQ(options, "A 11 B 7 ");
  EXPECT_EQ(log.Take(), "E FellowBaseScript: PossessOptionPerRank must be always number - fellow:1, value:x\n");
}

}  // namespace
