/*
 * Drives a player's fellow inventory through summoning, experience, stamina, rank and death, next
 * to a service account that answers its requests. The fixture puts the same three fellows into
 * both. A test calls the inventory, lets the service answer through Settle, and reads the outcome
 * as short strings made from the packets the client got. Several calls without a Settle between
 * them overlap, which is how pending requests and refusals are reached. Unless the player has
 * left, the destructor waits for the saves and demands that zone and service describe the fellows
 * alike.
 */
#include <gtest/gtest.h>

#include <set>

#include "data/IES/IESObject.h"
#include "rules/PureFormula/IESCache.h"
#include "services/WebGameService/AllRecords.h"
#include "tests/support/LogLines.h"
#include "tests/support/Owner.h"
#include "wire/Packet/Message/Crafting.h"
#include "wire/Packet/Message/DataObject.h"
#include "zone/Combat/AbilityInstance.h"
#include "zone/Contracts/Scripting/IFellowScript.h"
#include "zone/Contracts/Scripting/ScriptClass.h"
#include "zone/Items/FamilyItem.h"
#include "zone/Items/FellowInstance.h"
#include "zone/Items/FocFamilyFellowInventory.h"
#include "zone/Items/FocFamilyItems.h"
#include "zone/Items/FocFellow.h"
#include "zone/Items/FocFellowAbilityInventory.h"

using namespace ZoneServerLib;
using namespace Packet::Message;
using GameCommon::ACTIONFSMSTATE;

namespace {

struct TestSquire : Contracts::Script::IFellowScript {
  void OnPossess() override { Self()->AddOption("AddAttackPower", Self()->Rank()); }
};
SCRIPT(TestSquire);

// Has any number of each item.
struct FullBag : FocFamilyItems {
  // Owns the item that the last FindFamilyItem call handed out. The next call replaces it, so a
  // pointer from an earlier call must not be kept.
  std::unique_ptr<FamilyItem> item;
  Ptr<FamilyItem> FindFamilyItem(int32_t id) override {
    item = std::make_unique<FamilyItem>(*Parent(), *IES::IESTableManager::GetClass("FamilyItem", id), 9);
    return item.get();
  }
};

constexpr int32_t kSquire = 1, kMaid = 2, kGhost = 3;
constexpr int32_t kMeal = 10101, kBook = 10111;  // the ration and the drill book

struct Fellows : testing::Test {
  Tests::Owner owner;
  FieldObject& player = owner.Player;
  FocFamilyFellowInventory& fellows = *player.FellowInventory();

  Fellows() {
    owner.Data.Add(R"(<idspace id="Fellow">
      <class ClassId="1" ClassName="Squire" Script="TestSquire" Grade="2" SpawnName="Wolf" ConsumeStamina="60" Abilities="{Training:2}"/>
      <class ClassId="2" ClassName="Maid" Script="TestSquire" Grade="1" SpawnName="Wolf" ConsumeStamina="60" Abilities="{Training:1}"/>
      <class ClassId="3" ClassName="Ghost" SpawnName="Nobody"/>
    </idspace>)");
    Tests::Replace<FocFamilyItems, FullBag>(player);
    player.Set("Exp", 350);  // level 3, which is the limit for fellows
    // These records have to match the ones given to Load below, in content and in order, because
    // the destructor compares both sides as one string.
    owner.Service.With("me", [](LocalServices::Account& account) {
      for (const int32_t id : {kSquire, kMaid, kGhost}) account.Family.FamilyFellows.Add({.ClassId = id, .Rank = 1, .Stamina = 50});
      for (const int32_t id : {kMeal, kBook}) account.Family.FamilyItems.Add({id, 9});
    });
    fellows.Load(0, {{.ClassId = kSquire, .Rank = 1, .Stamina = 50},
                     {.ClassId = kMaid, .Rank = 1, .Stamina = 50},
                     {.ClassId = kGhost, .Rank = 1, .Stamina = 50}});
    // Drops what the setup sent, so that a test reads only the packets its own calls cause.
    owner.Client.Received.clear();
  }
  bool hasLeft = false;
  // After each test the zone and the service have the same state.
  ~Fellows() {
    if (hasLeft) return;
    // Runs long enough for a save to start, then Settle waits for the answers. Comparing earlier
    // could miss experience that only the zone knows so far.
    owner.Run(6);
    owner.Settle();
    EXPECT_EQ(Held(), Stored());
  }

  static std::string Describe(int32_t id, int64_t exp, int32_t rank, int32_t stamina, bool summoned) {
    return Format("{0}: {1} exp, rank {2}, {3} stamina{4}\n", id, exp, rank, stamina, summoned ? ", summoned" : "");
  }
  std::string Held() {
    std::string held;
    // Entering the world makes the inventory send its whole list, so it is the client's view that
    // gets compared. The last list counts, and back() needs at least one.
    fellows.OnEnterWorld();
    const auto lists = owner.Client.Take<PKS_ZC_FAMILY_FELLOWS>();
    for (const auto& fellow : lists.back().Fellows)
      held += Describe(fellow.ClassId, fellow.Exp, fellow.Rank, fellow.Stamina, fellow.Equipped);
    return held;
  }
  std::string Stored() {
    return owner.Service.With("me", [](LocalServices::Account& account) {
      std::string stored;
      for (const auto& fellow : account.Family.FamilyFellows)
        stored += Describe(fellow.ClassId, fellow.Exp, fellow.Rank, fellow.Stamina, fellow.ClassId == account.Player().SummonedFellowId);
      return stored;
    });
  }
  // The summons and dismissals that the client was sent.
  std::string Told() {
    owner.Settle();
    std::string told;
    // A summon reads "+2" and a dismissal "-2". A dismissal packet with handle 0 gets its error
    // code as well, as in "-1:InTask".
    for (const auto& packet : owner.Client.Take<PKS_ZC_FELLOW_SUMMON>())
      told += packet.isSummon ? Format("+{0} ", packet.fellowId)
                              : Format("-{0}{1} ", packet.fellowId, packet.fellowHandle ? Str() : Format(":{0}", packet.ErrorCode));
    return told;
  }
  template <class T>
  std::string Results() {
    owner.Settle();
    std::string results;
    for (const T& packet : owner.Client.Take<T>()) {
      // Some packet types spell the field Result, others result. The requires test picks the
      // spelling that T has at compile time, and the other branch isn't instantiated.
      if constexpr (requires { packet.Result; }) {
        results += Format("{0} ", packet.Result);
      } else {
        results += Format("{0} ", packet.result);
      }
    }
    return results;
  }
  int32_t Characters() {
    return owner.Map->GetFieldObjectsCount([](FieldObject& fo) { return fo.Fellow() && fo.Fellow()->OwnerHandle(); });
  }
};

TEST_F(Fellows, TakeTurns) {
  // All three calls come before the service has answered. The first starts a summon, the repeat
  // for the same fellow brings no packet, and the one for another fellow is refused with InTask.
  fellows.SummonFellow(kMaid);
  fellows.SummonFellow(kMaid);
  fellows.SummonFellow(kSquire);
  EXPECT_EQ(Told(), "-1:InTask +2 ");
  ASSERT_TRUE(fellows.EquipFellowFO());
  EXPECT_EQ(fellows.EquipFellowFO()->Fellow()->OwnerHandle(), player.Handle());
  // The maid's first rank has an ability, which her owner's client is told of.
  EXPECT_EQ(fellows.EquipFellowFO()->FellowAbilityInventory()->Abilities().size(), 1u);
  EXPECT_EQ(owner.Client.Take<PKS_ZC_IESOBJECT_ADD_LIST>().size(), 1u);

  fellows.SummonFellow(kSquire);
  EXPECT_EQ(Told(), "-2 +1 ");
  EXPECT_EQ(Characters(), 1);
  // To another map and back.
  fellows.OnReceiveMsg(nullptr, "_leavingmap_map", nullptr);
  // The count is taken after a frame, when the character has gone from the map. The fellow stays
  // chosen, which is why entering a map brings "+1" without a new SummonFellow.
  owner.Frame();
  EXPECT_EQ(Characters(), 0);
  fellows.OnReceiveMsg(nullptr, "_entered_map", nullptr);
  EXPECT_EQ(Told(), "+1 ");
  EXPECT_EQ(Characters(), 1);
  // Id 0 names no fellow, so this only dismisses the present one.
  fellows.SummonFellow(0);
  EXPECT_EQ(Told(), "-1 ");
  EXPECT_EQ(Characters(), 0);
}

TEST_F(Fellows, ARefusedDismissalKeepsTheFirstOne) {
  LogLines log;
  fellows.SummonFellow(kMaid);
  EXPECT_EQ(Told(), "+2 ");
  owner.Service.On<Web::UnSummonFellow>([](LocalServices::Account&, const Web::UnSummonFellow&) {
    return Web::UnSummonFellow::Response{Web::UnSummonFellow::Response::ResultCode::NotFoundCharacter};
  });
  // A change needs the maid dismissed first. As the service refuses that, the squire gets an
  // error, and the client is told of the maid again, who keeps her place and her character.
  fellows.SummonFellow(kSquire);
  EXPECT_EQ(Told(), "-1:Unknown +2 ");
  EXPECT_EQ(fellows.EquipFellow()->ClassId(), kMaid);
  EXPECT_EQ(Characters(), 1);
}

TEST_F(Fellows, WithoutAPlaceComeLater) {
  // The ghost's SpawnName has no character behind it, so the zone can't place it, though the
  // service has already accepted the summon.
  fellows.SummonFellow(kGhost);
  EXPECT_EQ(Told(), "-3:Unknown ");
  EXPECT_FALSE(fellows.Equipped());
  fellows.SummonFellow(kMaid);  // dismisses it at the service
  // The ghost's dismissal carries handle 0, so Told prints it with an error code, just like the
  // failed summon before.
  EXPECT_EQ(Told(), "-3:Unknown +2 ");
}

TEST_F(Fellows, LoseNoExperience) {
  fellows.AddExpByHunt(0, 0, 40);  // there is no summoned fellow to get it
  fellows.SummonFellow(kSquire);
  Told();
  fellows.AddExpByHunt(0, 0, 40);
  owner.Run(6);  // the save is under way
  fellows.AddExpByHunt(0, 0, 30);
  fellows.LevelUpByItem(kSquire, kBook, 1);
  // The first book is still waiting for the service, so this second try brings no result and only
  // one SUCCESS arrives.
  fellows.LevelUpByItem(kSquire, kBook, 1);
  fellows.AddExpByHunt(0, 0, 20);
  EXPECT_EQ(Results<PKS_ZC_FELLOW_LEVEL_UP>(), "SUCCESS ");
  // Hunting gave 40 + 30 + 20 = 90 and the one book the other 100; the very first 40 had no fellow
  // to go to. Gains made while the save and the book were pending must survive both answers.
  EXPECT_EQ(fellows.EquipFellow()->Exp(), 190);
  EXPECT_EQ(fellows.EquipFellowFO()->Level(), 2);

  LogLines log;
  fellows.AddExpByHunt(0, 0, -5);
  EXPECT_EQ(log.Take(), "F FellowInstance:1: OnAddExpByHunt fatal - addExp always positive : -5\n");
  // The sum is cut to MaxExp, and from then on a book is refused.
  fellows.AddExpByHunt(0, 0, 10'000'000);
  EXPECT_EQ(fellows.EquipFellow()->Exp(), PureFormula::IESCache::Fellow().MaxExp);
  fellows.LevelUpByItem(kSquire, kBook, 1);
  EXPECT_EQ(Results<PKS_ZC_FELLOW_LEVEL_UP>(), "ALREADY_MAX_LEVEL ");
  fellows.SaveData();
}

TEST_F(Fellows, TireAndRecover) {
  fellows.SummonFellow(kSquire);
  Told();
  // ConsumeStamina is 60, so 61 s cost one point and 50 becomes 49.
  owner.Run(61, 1);
  EXPECT_EQ(fellows.EquipFellow()->Stamina(), 49);
  fellows.StaminaRecoveryByItem(kSquire, kMeal);
  fellows.StaminaRecoveryByItem(kSquire, kMeal);
  fellows.StaminaRecoveryByItem(kMaid, kBook);
  // The results don't follow the order of the calls. The second meal is refused at once because
  // the first is pending, and the book because it is no meal. The first meal's SUCCESS comes last,
  // with the service's answer.
  EXPECT_EQ(Results<PKS_ZC_FELLOW_STAMINA_RECOVERY_ITEM_RESULT>(), "INVALID INVALID SUCCESS ");
  EXPECT_EQ(fellows.EquipFellow()->Stamina(), 100);

  // It is dismissed when its stamina is used up, and doesn't come back by itself.
  fellows.EquipFellow()->SyncStaminaByWeb(2);
  owner.Run(61, 1);
  EXPECT_EQ(Told(), "-1 ");
  fellows.OnReceiveMsg(nullptr, "_entered_map", nullptr);
  EXPECT_EQ(Told(), "");
}

TEST_F(Fellows, GetBetterWithTheirRank) {
  // Sums the option over what is attached to the player. Possession is enough to count, so the
  // squire's rank 1 gives 1 before it is summoned.
  const auto bonus = [&] { return player.IES()->GetInChildrenSum("AddAttackPower"); };
  EXPECT_EQ(bonus(), 1);  // the maid's grade is too low
  fellows.SummonFellow(kSquire);
  Told();
  // Kept by reference across the rank-up, so it shows that the present character gains the ability
  // in place. The squire's row asks for rank 2, hence the empty start.
  const auto& abilities = fellows.EquipFellowFO()->FellowAbilityInventory()->Abilities();
  EXPECT_TRUE(abilities.empty());
  fellows.RankUpByItem(kSquire);
  EXPECT_EQ(Results<PKS_ZC_FELLOW_RANK_UP>(), "SUCCESS ");
  EXPECT_EQ(abilities.size(), 1u);
  EXPECT_EQ(bonus(), 2);
}

TEST_F(Fellows, LiveAndDieWithTheirOwner) {
  fellows.SummonFellow(kSquire);
  Told();
  FieldObject& squire = *fellows.EquipFellowFO();
  squire.HP(0);
  squire.SetStateTrigger(ACTIONFSMSTATE::DEAD);
  player.HP(0);
  player.SetStateTrigger(ACTIONFSMSTATE::DEAD);
  owner.Frame();
  ASSERT_EQ(squire.CurrentAction(), ACTIONFSMSTATE::DEAD);
  // A level-up must not put life into a dead fellow.
  squire.Fellow()->LevelUp(2);
  EXPECT_EQ(squire.HP(), 0);
  // Has no effect while the owner is dead. The fellow rises, with full HP, only after its owner
  // has.
  fellows.Resurrect();
  owner.Frame();
  EXPECT_EQ(squire.HP(), 0);
  player.FreeResurrection();
  owner.Frame();
  owner.Frame();
  EXPECT_EQ(squire.HP(), squire.MaxHP());
  EXPECT_NE(squire.CurrentAction(), ACTIONFSMSTATE::DEAD);
}

TEST_F(Fellows, MayBeAnsweredTooLate) {
  LogLines log;
  fellows.SummonFellow(kSquire);
  Told();
  fellows.AddExpByHunt(0, 0, 40);
  owner.Run(6);  // the save is under way
  fellows.StaminaRecoveryByItem(kSquire, kMeal);
  fellows.UnsummonFellow();
  // Keeps the destructor from asking a removed player for its list. The test compares Stored
  // itself instead.
  hasLeft = true;
  owner.Map->RemoveFieldObject(player, true);
  owner.Client.Zone->Dispose();
  owner.Frame();
  while (!owner.Persistency.IsIdle()) owner.Persistency.Update();
  // These 30 characters end with the comma that Describe writes only before "summoned". So the 40
  // exp were saved, while the service still has the old stamina and the summon.
  EXPECT_EQ(Stored().substr(0, 30), "1: 40 exp, rank 1, 50 stamina,");
}

}  // namespace
