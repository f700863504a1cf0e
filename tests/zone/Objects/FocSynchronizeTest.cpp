/*
 * Checks what clients are told about the objects around them: who comes into or goes out of sight,
 * how quests change that, which property values go to whom, and when movements and actions are
 * sent. Tests change objects, mostly run a frame, and then read the packets that a fake client
 * received. Sight and Properties turn packets into short text. Sight empties the whole list of
 * received packets while Properties takes out its own kind, so other packets have to be taken
 * before Sight is called.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "data/IES/IESObject.h"
#include "foundation/Util/Vec3.h"
#include "rules/GameCommon/Idspace.h"
#include "tests/support/LogLines.h"
#include "tests/support/Stage.h"
#include "wire/Packet/Message/FieldObject.h"
#include "wire/Packet/Message/Reward.h"
#include "wire/Packet/Message/Social.h"
#include "zone/Combat/FocActionAgent.h"
#include "zone/Combat/FocFieldCharBattle.h"
#include "zone/Contracts/Scripting/IPlayerScript.h"
#include "zone/Objects/FocSynchronize.h"
#include "zone/Quests/FocQuestMain.h"
#include "zone/Quests/FocQuestSub.h"

using namespace ZoneServerLib;
using namespace Packet::Message;
using Tests::FakeClient;
using Tests::Stage;

namespace {

// A player's quests in the state that the test sets.
struct MainQuests : FocQuestMain {
  Seq<std::pair<Str, bool>> underWay;
  std::vector<int32_t> completed;
  // Answers for the stage's map alone; another zone gets null, so a lookup under a wrong zone name
  // would change the outcome.
  Seq<std::pair<Str, bool>> GetNpcVisibleData(std::string_view zone) override { return zone == "test_field" ? underWay : nullptr; }
  bool IsCompletedQuest(int32_t id) override { return std::count(completed.begin(), completed.end(), id); }
};
struct SubQuests : FocQuestSub {
  Seq<std::pair<Str, bool>> underWay;
  Seq<std::pair<Str, bool>> GetNpcVisibleData(std::string_view) override { return underWay; }
};

struct Sync : testing::Test {
  // The ghost's row mixes entries for another zone with those for test_field. The host's row has
  // no state of its own, and quest A naming it has no effect while that quest isn't reported under
  // way.
  Tests::Tables quests{
      R"(<idspace id="Quest"><category name="Quest_Main">
                            <class ClassId="1" ClassName="A" NpcVisibleState="{test_field:host:false}"/><class ClassId="2" ClassName="B"/><class ClassId="3" ClassName="C"/>
                          </category></idspace>)",
      R"(<idspace id="Npc"><category name="Quest_Object"><class ClassId="50" ClassName="ghost" Faction="Neutral" Race="Ghost"
                            DefaultVisibleState="{test_field:true,elsewhere:false}"
                            EndQuestVisibleState="{elsewhere:B:true,test_field:A:false,test_field:B:true,test_field:C:true}"/>
                            <class ClassId="51" ClassName="host" Faction="Neutral" Race="Ghost"/></category></idspace>)"};
  Stage stage;
  FakeClient& client = stage.AddPlayer({0, 0});
  FieldObject& player = client.Player();

  // The objects that a client was told to show (+) and remove (-) since the last call, by class name or handle.
  std::string Sight(FakeClient& who) {
    std::string text;
    const auto come = [&](const PKS_ZC_FIELDOBJECT_INFO& info) {
      // Looked up when the text is made, not when the packet was sent: an object that has since
      // left the map reads as "?".
      const auto fo = stage.Map->GetFieldObject(info.handle);
      text += Format("+{0} ", fo ? fo->ClassName() : Str("?"));
    };
    const auto go = [&](int32_t handle) {
      const auto fo = stage.Map->GetFieldObject(handle);
      text += Format("-{0} ", fo ? fo->ClassName() : Str("?"));
    };
    for (const auto& packet : who.Received) {
      if (const auto* info = dynamic_cast<PKS_ZC_FIELDOBJECT_INFO*>(packet.get())) come(*info);
      if (const auto* leave = dynamic_cast<PKS_ZC_FIELDOBJECT_LEAVE*>(packet.get())) go(leave->handle);
      if (const auto* refresh = dynamic_cast<PKS_ZC_VIEW_REFRESH*>(packet.get())) {
        for (const auto& info : refresh->addList) come(info);
        for (const int32_t handle : refresh->removedObjectHandleList) go(handle);
      }
    }
    who.Received.clear();
    return text;
  }
  std::string Sight() { return Sight(client); }

  // The properties that a client was sent: "name=value ".
  std::string Properties(FakeClient& who) {
    std::string text;
    for (const auto& packet : who.Take<PKS_ZC_FIELDOBJECT_IES>())
      for (const auto& [id, value] : packet.properties) text += Format("{0}={1} ", id, value);
    return text;
  }
};

}  // namespace

// Sight.

TEST_F(Sync, PlayersSeeWhatIsAroundThem) {
  EXPECT_EQ(Sight(), "+Warrior ") << "itself";
  FieldObject& boar = stage.Add("Npc", "test_boar", {5, 5});
  EXPECT_EQ(Sight(), "+test_boar ");
  FakeClient& other = stage.AddPlayer({40, 40});
  EXPECT_EQ(Sight(other), "+Warrior ");
  EXPECT_EQ(Sight(), "");

  player.SetPosition({14, 14});
  stage.Frame();
  EXPECT_EQ(Sight(), "") << "the same sectors";
  // From here both the boar at (5, 5) and the other player at (40, 40) are in view; at the next
  // stop, (40, 40), the boar is out.
  player.SetPosition({25, 25});
  stage.Frame();
  EXPECT_EQ(Sight(), "+Warrior ") << "the other one, but not itself";
  EXPECT_EQ(Sight(other), "+Warrior ");
  player.SetPosition({40, 40});
  stage.Frame();
  EXPECT_EQ(Sight(), "-test_boar ");
  boar.SetPosition({40, 40});
  stage.Frame();
  EXPECT_EQ(Sight(), "+test_boar ");
  boar.Suicide();
  stage.Frame();
  EXPECT_EQ(Sight(), "-? ");
}

TEST_F(Sync, ManyObjectsComeInParts) {
  for (int i = 0; i < 60; ++i) stage.Add("Npc", "test_boar", {40, 40});
  client.Received.clear();
  player.SetPosition({40, 40});
  stage.Frame();
  const auto refreshes = client.Take<PKS_ZC_VIEW_REFRESH>();
  ASSERT_EQ(refreshes.size(), 2u);
  // The 60 boars are split as 51 and 9, so the first packet is closed at 51 entries. The player
  // itself isn't among them.
  EXPECT_EQ(refreshes[0].addList.size(), 51u);
  EXPECT_EQ(refreshes[1].addList.size(), 9u);
}

struct QuestSight : Sync {
  // The base class has made the player by now; these take the place of its quest components, so a
  // test sets the quest state directly.
  MainQuests& main = Tests::Replace<FocQuestMain, MainQuests>(player);
  SubQuests& sub = Tests::Replace<FocQuestSub, SubQuests>(player);

  QuestSight() { client.Received.clear(); }
  // Filling the quest lists sends nothing by itself. A test calls this after each change and
  // before it reads Sight.
  void Refresh() {
    player.Synchronize()->RefreshVisibleListByCurrQuest();
    player.Synchronize()->OnSectorRefreshByQuest("quest");
  }
};

TEST_F(QuestSight, QuestsUnderWayHideAndShow) {
  stage.Add("Npc", "test_boar");
  EXPECT_EQ(Sight(), "+test_boar ");
  // Either kind of quest can show the slime: false in both hides it, true in one is enough even if
  // the other says false.
  for (const auto& [inMain, inSub, isVisible] : {std::tuple{false, false, false}, {false, true, true}, {true, false, true}}) {
    main.underWay = {{"test_slime", inMain}};
    sub.underWay = {{"test_slime", inSub}};
    Refresh();
    FieldObject& slime = stage.Add("Npc", "test_slime");
    EXPECT_EQ(Sight(), isVisible ? "+test_slime " : "");
    EXPECT_EQ(slime.IsVisible(&player), isVisible);
    slime.Suicide();
    stage.Frame();
    client.Received.clear();
  }
}

// Also for an NPC that goes out of sight and comes back, and for a second one of the same class.
TEST_F(QuestSight, EachNpcOfAQuestComesAndGoesForItself) {
  main.underWay = {{"test_slime", true}};
  Refresh();
  FieldObject& first = stage.Add("Npc", "test_slime", {3, 0});
  FieldObject& second = stage.Add("Npc", "test_slime", {40, 40});
  EXPECT_EQ(Sight(), "+test_slime ");
  first.SetPosition({40, 40});
  stage.Frame();
  EXPECT_EQ(Sight(), "-test_slime ");
  player.SetPosition({40, 40});
  stage.Frame();
  EXPECT_EQ(Sight(), "+test_slime +test_slime ");
  main.underWay = {{"test_slime", false}};
  Refresh();
  // One entry by class name acts on both slimes, and the second refresh, which changes nothing,
  // sends nothing.
  EXPECT_EQ(Sight(), "-test_slime -test_slime ");
  Refresh();
  EXPECT_EQ(Sight(), "");
  // Being hidden from this player doesn't take the NPC off the map.
  EXPECT_EQ(second.CurrentMap(), stage.Map.get());
}

TEST_F(QuestSight, WhomOnlyAQuestUnderWayHidesGoesAndComesBack) {
  stage.Add("Npc", "host");
  EXPECT_EQ(Sight(), "+host ");
  main.underWay = {{"host", false}};
  Refresh();
  EXPECT_EQ(Sight(), "-host ");
  player.SetPosition({40, 40});
  stage.Frame();
  player.SetPosition({0, 0});
  stage.Frame();
  // Leaving the area sends the removal again although the host was hidden already; coming back
  // sends nothing.
  EXPECT_EQ(Sight(), "-host ") << "he isn't there for who comes back";
  main.underWay = {};
  Refresh();
  EXPECT_EQ(Sight(), "+host ");
  player.SetPosition({40, 40});
  stage.Frame();
  player.SetPosition({0, 0});
  stage.Frame();
  EXPECT_EQ(Sight(), "-host +host ");
}

TEST_F(QuestSight, CompletedQuestsCountInOrder) {
  FieldObject& ghost = stage.Add("Npc", "ghost");
  stage.Add("Npc", "ghost", {1, 0});
  EXPECT_EQ(Sight(), "+ghost +ghost ");
  // The list in EndQuestVisibleState is followed in order up to the first quest that isn't
  // completed. A is done and says false; B is open, so C's true doesn't count and the ghosts go.
  // The entry for elsewhere is skipped, or the open B there would have ended the walk at once.
  main.completed = {1, 3};
  Refresh();
  EXPECT_EQ(Sight(), "-ghost -ghost ");
  // Now B follows A and its true is the last word, so the ghosts come back.
  main.completed = {1, 2};
  Refresh();
  EXPECT_EQ(Sight(), "+ghost +ghost ");
  EXPECT_TRUE(ghost.IsVisible(&player));
}

TEST_F(QuestSight, FollowersAreThereForTheirEmployer) {
  FakeClient& other = stage.AddPlayer();
  Sight(other);
  Sight();
  const auto follower = stage.Make("Npc", "test_slime");
  follower->AddTag(EFOTag::FollowNpc);
  // Tag and employer are set before the follower joins the map, because who may see it is decided
  // on arrival.
  follower->Set("HandleOfEmployer", player.Handle());
  stage.Map->Add(*follower, nullptr);
  EXPECT_EQ(Sight(), "+test_slime ");
  EXPECT_EQ(Sight(other), "");
  other.Player().Synchronize()->ShowNpcAll(true);
  EXPECT_EQ(Sight(other), "+test_slime ");
}

// The info packet.

TEST_F(Sync, APlayersInfoSaysWhoItIs) {
  client.Received.clear();
  auto& sync = *player.Synchronize();
  // Family data is kept for the next info packet without being sent. The guild update below sends
  // a packet of its own and replaces the guild name given here.
  sync.UpdateFamilyInfo("Ash", "Guild", 3, "World");
  EXPECT_TRUE(client.Received.empty());
  sync.UpdateGuildInfo("Other", 4, true);
  EXPECT_EQ(client.Take<PKS_ZC_FIELDOBJECT_GUILD_INFO>().size(), 1u);
  const auto info = sync.PacketInfo();
  EXPECT_EQ(info->idspace, GameCommon::EIdspace::PC);
  EXPECT_EQ(info->playerInfo->FamilyName, "Ash");
  EXPECT_EQ(info->playerInfo->GuildName, "Other");
  EXPECT_TRUE(info->playerInfo->equipments);
  FieldObject& boar = stage.Add("Npc", "test_boar");
  EXPECT_FALSE(boar.Synchronize()->PacketInfo()->playerInfo);
  EXPECT_TRUE(boar.Synchronize()->Name().IsNull());
}

// Properties.

TEST_F(Sync, PropertiesReachThoseWhomTheyConcern) {
  FakeClient& other = stage.AddPlayer();
  FieldObject& boar = stage.Add("Npc", "test_boar");
  stage.Frame();
  Properties(client), Properties(other);

  boar.Set("HP", 99.0);
  boar.Set("HP", 98.0);
  boar.Set("Peaceful", 0);
  player.Set("Strength", 7);
  player.Set("Strength", 8);
  player.Set("HP", 5);
  stage.Frame();
  // The values at the end of the frame go out: 98 rather than 99, 8 rather than 7. HP reaches both
  // players, Strength its owner alone.
  EXPECT_EQ(Properties(other), "HP=5 HP=98 HP=98 ");
  EXPECT_EQ(Properties(client), "HP=5 Strength=8 HP=98 HP=98 ");
  // Off by 0.0005 from the 98 already sent, too little for another packet.
  boar.Set("HP", 97.9995);
  stage.Frame();
  EXPECT_EQ(Properties(client), "");

  LogLines log;
  boar.Set("Peaceful", NAN);
  stage.Frame();
  EXPECT_EQ(Properties(client), "");
  EXPECT_EQ(log.Take(), "E FocSynchronize: PlayerPacket is invalid. Peaceful = NaN\n");
}

TEST_F(Sync, LevelsSetOffWhatDependsOnThem) {
  struct Script : Scripting::IPlayerScript {
    std::string levels;
    void OnChangeLevel(double prev, double next) override { levels += Format("{0}-{1} ", prev, next); }
  };
  const auto script = std::make_shared<Script>();
  // Set before the script is attached, so the script hears of 5 to 7 alone. Setting 7 twice tells
  // it nothing more, and the reward update carries the difference, 7 - 5 = 2.
  player.Set("Level", 5);
  player.ScriptClass(script);
  client.Received.clear();
  player.Set("Level", 7);
  player.Set("Level", 7);
  EXPECT_EQ(script->levels, "5-7 ");
  const auto updates = client.Take<PKS_ZC_LOCAL_REWARDS_UPDATE>();
  ASSERT_EQ(updates.size(), 1u);
  EXPECT_EQ(updates[0].AddValue, 2);

  LogLines log;
  player.IES()->Set("Faction", "Nobody");
  EXPECT_EQ(log.Take(), "E Warrior: Nobody is not a valid faction name\n");
  player.Faction("Monster");
  EXPECT_EQ(client.Take<PKS_ZC_FIELDOBJECT_FACTION>().size(), 1u);
}

// Movement and actions.

TEST_F(Sync, PositionsAreSentNowAndThen) {
  FieldObject& boar = stage.Add("Npc", "test_boar");
  stage.Run(1);
  client.Received.clear();
  const auto count = [&](FieldObject& mover) {
    int sent = 0;
    // 25 frames of 0.04 make one second. In it the boar's position goes out twice and the player's
    // nine times, although both move in each frame.
    for (int i = 0; i < 25; ++i) {
      mover.SetPosition(mover.Position() + Vec2(0.1, 0));
      stage.Frame(0.04);
      for (const auto& move : client.Take<PKS_ZC_FIELDOBJECT_MOVE_INFO>()) sent += move.handle == mover.Handle();
    }
    return sent;
  };
  EXPECT_EQ(count(boar), 2);
  EXPECT_EQ(count(player), 9);
  // Marks the state as out of date, which sends the position in the next frame although just 0.01
  // has passed.
  player.Synchronize()->IsStateInSync = false;
  player.SetPosition({3, 3});
  stage.Frame(0.01);
  EXPECT_EQ(client.Take<PKS_ZC_FIELDOBJECT_MOVE_INFO>().size(), 1u);

  client.Received.clear();
  player.LookDirection({0, 1});
  stage.Run(0.3);
  EXPECT_EQ(client.Take<PKS_ZC_FIELDOBJECT_LOOK>().size(), 1u);
}

TEST_F(Sync, AThrownObjectSendsItsWholeWay) {
  using enum GameCommon::ACTIONFSMSTATE;
  for (const auto thrown : {KNOCKBACK, QUICKMOVE}) {
    player.Synchronize()->UpdateFixedMoveInfo({3, 1, 4}, 0.5f, Util::EasingType::Quad, Util::EasingFlag::Out);
    if (thrown == QUICKMOVE) player.SetStateTrigger(ATTACHED);  // only this state allows it
    stage.Frame();
    // The way is prepared but not sent until the player enters a state in which it is thrown. Then
    // one packet describes all of it, and the five steps send no ordinary moves.
    EXPECT_TRUE(client.Take<PKS_ZC_FIELDOBJECT_FIXEDMOVE_INFO>().empty());
    client.Received.clear();
    player.SetStateTrigger(thrown);
    for (int i = 0; i < 5; ++i) {
      player.Position(player.Position() + Vec2(0.1, 0));
      stage.Frame();
    }
    const auto moves = client.Take<PKS_ZC_FIELDOBJECT_FIXEDMOVE_INFO>();
    ASSERT_EQ(moves.size(), 1u);
    EXPECT_EQ(moves[0].DistZ, 4);
    EXPECT_TRUE(client.Take<PKS_ZC_FIELDOBJECT_MOVE_INFO>().empty());
    player.SetStateTrigger(IDLE);
    stage.Frame();
  }
}

TEST_F(Sync, ActionsTellWhatBelongsToThem) {
  using enum GameCommon::ACTIONFSMSTATE;
  auto& battle = *player.Battle();
  FieldObject& boar = stage.Add("Npc", "test_boar");
  client.Received.clear();
  auto& sync = *player.Synchronize();
  auto& fsm = *player.ActionAgent()->ActionFsm();
  // Sends without waiting for a frame. The call at(0) throws when no packet came, so a silent
  // state change fails the test.
  const auto enter = [&](GameCommon::ACTIONFSMSTATE state) {
    fsm.ChangeState(state);
    sync.SyncActionFsm();
    return client.Take<PKS_ZC_FIELDOBJECT_ACTIONFSM>().at(0);
  };

  sync.UpdateAttackStart(12, 3, 4, 99);
  const auto attack = enter(ATTACK);
  ASSERT_TRUE(attack.attack_info);
  EXPECT_EQ(attack.attack_info->skillId, 12);
  EXPECT_TRUE(attack.attack_info->isCurrSkillNull);
  // Attack data is still sent with the state after the attack and is dropped on death, while the
  // killer's handle is still sent after the return to IDLE.
  EXPECT_TRUE(enter(STUN).attack_info);
  battle.Killer(&boar);
  const auto death = enter(DEAD);
  EXPECT_FALSE(death.attack_info);
  EXPECT_EQ(death.killerHandle, boar.Handle());
  EXPECT_EQ(enter(IDLE).killerHandle, boar.Handle());
}
