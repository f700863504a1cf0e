/*
 * Plays the client's automatic modes frame by frame and checks what the hero does: whom he
 * targets, where he walks, what he asks of the zone and which mode he ends up in. The AutoPlay
 * fixture sets up a player with a behaviour tree, a job and two skills. A test then enters field
 * objects, starts a fight or follows a quest step, and lets frames pass with Play, which returns
 * the requests made meanwhile. Some tests move the player by hand to skip a walk, and the later
 * ones also call the progress manager or a single status directly, without frames.
 */
#include <gtest/gtest.h>

#include "behavior/BehaviorTree/BTObjectManager.h"
#include "client/Account/Character.h"
#include "client/Account/CharacterInstances.h"
#include "client/Account/ItemInventory.h"
#include "client/Control/Acting.h"
#include "client/Control/AutoCombatSetting.h"
#include "client/Control/AutoMode.h"
#include "client/Control/ClientBehaviorLib.h"
#include "client/Control/Destination.h"
#include "client/Control/Movement.h"
#include "client/Control/SkillManager.h"
#include "client/Control/SkillRequests.h"
#include "client/Control/Targeting.h"
#include "client/Quests/AutoProgressManager.h"
#include "client/Quests/ProgressTypes.h"
#include "client/Quests/QuestLog.h"
#include "client/Session/WorldClock.h"
#include "client/World/FieldObject.h"
#include "client/World/SkillObjectManager.h"
#include "client/World/TaskManager.h"
#include "tests/client/Meadow.h"
#include "wire/Packet/Message/Item.h"

namespace ClientLib {
namespace {

using GameCommon::EIdspace;
using Tests::Info;
using Util::Vec2;
using enum BehaviorTree::ReturnCode;
using Mode = PlayerAutoMode;
namespace Types = Shared::ProgressTypes;
using StepType = Shared::AutoProgressData::AutoProgressType;

// The order of the tasks is their priority. A touched object and the player's own input come
// before the automatic modes, which is why a touch can interrupt a quest or a fight.
// AvoidSkillArea stands ahead of both modes.
constexpr char kTree[] = R"(<BTObject Name="player"><Selector>
    <Task func="DuringSkillChase"/><Task func="DoInteractionWithTouchedFo"/><Task func="CheckPlayerInput"/><PSelector>
    <Task func="AvoidSkillArea"/><Selector><Task func="WhenAutoProgressMode"/><Task func="WhenAutoCombatMode"/></Selector>
    </PSelector></Selector></BTObject>)";

// The player has the tree above, and an attack that reaches 2 units from the target's rim.
struct AutoPlay : Tests::Meadow {
  AutoPlay()
      : Meadow{
            R"(<idspace id="Skill"><class ClassId="1" ClassName="Hit" SkillType="NormalAttack" ActiveType="Shot" ActiveCondition="target"
                 SkillTargetRelation="Enemy" MaxTargetRange="4" AutoUseTargetRange="[0,2]"/>
                 <category name="Skill_PC_System"><class ClassId="2" ClassName="Pick" Extend="Hit" ActiveCondition="lookdir"
                 CollectCategory="Herb" MaxTargetRange="1"/></category></idspace>)",
            R"(<idspace id="SkillSlot"><category name="Fighter"><class ClassId="1" ClassName="a" SkillName="Hit" UnlockJobLv="0"
                 KeyBinding="Attack"/></category></idspace>)",
            R"(<idspace id="BT_SkillSet"><category name="Hitting"><class ClassId="1" ClassName="a" SkillName="Hit"/></category></idspace>)",
            R"(<idspace id="StaticNpc"><class ClassId="1" ClassName="Well" Radius="0.5" UseClick="true"/>
                 <class ClassId="2" ClassName="Smith" ObjectAttribute="human" Radius="1.6" UseClick="true"/></idspace>)",
            R"(<idspace id="Npc"><class ClassId="3" ClassName="Boar" MoveSpeed="5" Radius="0.5" HP="10" Type="Monster" NpcType="Monster"/></idspace>)",
            R"(<idspace id="Item"><class ClassId="1" ClassName="Ore"/><class ClassId="2" ClassName="Blade" Group="Weapon" SubCategory="Sword"
                 ItemType="Equip" EquipSlot="[0]" OverAllPoint="5"/></idspace>)",
            R"(<idspace id="CollectingResource"><category name="Herb"><class ClassId="1" ClassName="Mint" HP="1"/></category></idspace>)",
            R"(<idspace id="Zone"><class ClassId="7" ClassName="Field"/><class ClassId="8" ClassName="Forest"/></idspace>)"} {
    // The tree is parsed under the name that BTFileName gives below. Both it and the job's skill
    // set have to be in place before the player enters again, since that is when the tree is taken
    // up.
    BehaviorTree::BTObjectManager::ParseFromString(kTree, "player", BehaviorLib::ClientBehaviorLib);
    Player().BaseClass->ReplaceProperty("BTFileName", "player");
    Player().JobClass->ReplaceProperty("BT_SkillSet", "Hitting");
    client.RemoveFieldObject(1);  // to come again with its tree
    Enter(Info(EIdspace::PC, 1, 1));
    client.PlayerAutoCombatSetting->Init();
    // The hero stands in zone 7, which is also the default target of Follow, so a followed step
    // needs no crossing unless a test names another zone.
    client.ZoneId(7);
    client.LastSyncZoneIdOfPlayer = 7;
    client.Mode(ServerMode::ZONE);
    client.Character->AddJob(JobFactory::CreateInstance(1, 500));
    // The skills get the handles 101 and 102.
    for (const int32_t classId : {1, 2}) client.SkillManager->Add(SkillFactory::CreateInstance(classId, classId + 100));
    Run(0.1);
    // Throws away the requests made during set-up, so that a test starts with none.
    Requests();
  }
  // Frames, in which the zone agrees with all moves.
  std::string Play(double seconds) {
    // Requests from before this call that nobody has taken are returned as well. A test that wants
    // only new ones calls Requests first.
    Run(seconds);
    return Requests();
  }
  bool Asked(const std::string& requests, const char* what) { return requests.find(what) != std::string::npos; }
  Ref<Shared::AutoProgressData> Follow(const Ref<Shared::AutoProgressData>& step, StepType type, int32_t zone = 7) {
    step->ProgressType = type;
    step->TargetZoneId = zone;
    // This pair is the key by which the manager finds the step, so it has to be set before the
    // step is handed over and must match the switch below.
    step->ProgressInfo = {"Quest", 5};
    client.AutoProgressManager->SetAutoProgressStatus(step);
    // With true as the last argument the switch also turns on AutoProgress mode; with false it
    // would only select the step.
    EXPECT_TRUE(client.AutoProgressManager->SwitchCurrentAutoProgress("Quest", 5, true));
    return step;
  }
};

TEST(AutoPlay, FightsWhoeverIsNear) {
  AutoPlay field;
  field.Enter(Info(EIdspace::Npc, 2, 2, {6, 0}));
  field.client.AutoPlay->Fight();
  // At 6 units the target is out of reach, so the hero asks to move but not to attack. He heads
  // for (4, 0), 2 units short of the target's position.
  std::string requests = field.Play(0.3);
  EXPECT_EQ(field.client.Targets->MainHandle(), 2);
  EXPECT_TRUE(field.Asked(requests, "MOVEDEST"));
  EXPECT_FALSE(field.Asked(requests, "ATTACKSTART"));
  ASSERT_TRUE(field.client.Movement->Destination());
  EXPECT_LT(field.client.Movement->Destination()->DestPos.Point2D().DistanceTo({4, 0}), 0.01);
  // Puts the player at the destination at once, in place of the walk.
  field.Player().MoveTo({4, 0});
  EXPECT_TRUE(field.Asked(field.Play(0.5), "ATTACKSTART"));

  // When it is dead, the player goes back to the middle.
  field.client.GetFieldObject(2)->Set("HP", 0);
  field.client.SkillRequests->EndWaits();
  field.Play(0.5);
  ASSERT_TRUE(field.client.Movement->Destination());
  // The fight was started at the origin without a place of its own, so the middle is (0, 0) and
  // the magnitude is the distance to it.
  EXPECT_LT(field.client.Movement->Destination()->DestPos.Point2D().magnitude(), 0.01);
}

// Poison still bites when whoever gave it is out of reach.
TEST(AutoPlay, IsNotHeldByWhoeverBitFromFarAway) {
  AutoPlay field;
  field.Enter(Info(EIdspace::Npc, 2, 2, {6, 0}));
  field.Enter(Info(EIdspace::Npc, 3, 2, {24, 0}));
  // Notes that handle 3, which is 24 units away, has hit the player, handle 1. Without the limit
  // on distance this attacker would be preferred to the boar at 6 units.
  RecordTargetContext(field.client, 3, 1, 5, 10);
  field.client.AutoPlay->Fight();
  field.Play(0.3);
  EXPECT_EQ(field.client.Targets->MainHandle(), 2);
}

TEST(AutoPlay, ChangesOfMode) {
  AutoPlay field;
  Client& client = field.client;
  field.Enter(Info(EIdspace::Npc, 2, 2, {12, 0}));
  client.Quests->AllowSkipQuestId(5);
  client.Targets->Choose(2);
  // A change of mode drops the target at once. The quest that may be skipped is kept for
  // AutoProgress but forgotten as soon as a fight begins.
  client.AutoPlay->Mode(Mode::AutoProgress);
  EXPECT_EQ(client.Targets->MainHandle(), 0);
  EXPECT_EQ(client.Quests->AllowSkipQuestId(), 5);
  client.AutoPlay->Fight({3, 3});
  EXPECT_EQ(client.AutoPlay->Center(), Vec2(3, 3));
  EXPECT_EQ(client.Quests->AllowSkipQuestId(), 0);
  client.Targets->Choose(2);
  // Since a fight is already on, the target must survive this call.
  client.AutoPlay->Fight({4, 4});  // only moves the middle
  EXPECT_EQ(client.AutoPlay->Center(), Vec2(4, 4));
  EXPECT_EQ(client.Targets->MainHandle(), 2);
  client.AutoPlay->Stop();
  // After Stop the target is checked only once some frames have passed.
  field.Play(0.05);
  EXPECT_EQ(client.Targets->MainHandle(), 0);
}

// Who changes the mode, and around which place the hero fights from then on.
TEST(AutoPlay, ChangesOfModeByWhatHappens) {
  using Happens = Func<void(AutoPlay&)>;
  // Each of these acts on a field of its own. Touching the ground names a place, which becomes the
  // middle of the fight, while touching the beast leaves the middle where the hero stands.
  const Happens touchGround =
                    [](AutoPlay&field) {
                      OnDestTouch(field.client, {{3, 4}, 0}, true, true, true);
                    },
                touchBeast = [](AutoPlay&field) { ClickOnTarget(field.client, field.client.GetFieldObject(2)); },
                reachTarget = [](AutoPlay&field) { field.client.Acting->Trigger(*field.client.GetFieldObject(3)); },
                endStep = [](AutoPlay&field) { field.client.AutoProgressManager->FinishAutoProgress("Quest", 5); };
  // Builds an event in which beast 2 hurts the player, handle 1. The flag decides whether a hit
  // may start a fight. The damage comes as a packet from the zone, so a short Run is needed for
  // the client to handle it.
  const auto bite = [](bool strikesBack) -> Happens {
    return [strikesBack](AutoPlay& field) {
      field.client.PlayerAutoCombatSetting->EnableAutoCombatStartOnHit = strikesBack;
      Packet::Message::PKS_ZC_FIELDOBJECT_DAMAGE bite;
      bite.attackerHandle = 2;
      bite.mainTargetHandle = bite.damage = 1;
      field.zone.Say(bite);
      field.Run(0.01);
    };
  };
  // The hero stands off the origin, so a middle taken from his position can't be confused with the
  // default of (0, 0).
  const Vec2 hero{1, 0};
  const struct {
    Mode From;
    Happens What;
    Mode To;
    // Read only in the cases that end in AutoCombat, so the others leave it out.
    Vec2 Center = {};
  } cases[] = {{Mode::AutoProgress, touchGround, Mode::AutoCombat, {3, 4}},
               {Mode::AutoProgress, touchBeast, Mode::AutoCombat, hero},
               {Mode::AutoProgress, bite(true), Mode::AutoProgress},
               {Mode::AutoProgress, reachTarget, Mode::None},
               {Mode::AutoProgress, endStep, Mode::None},
               {Mode::None, bite(false), Mode::None},
               {Mode::None, bite(true), Mode::AutoCombat, hero},
               {Mode::None, touchGround, Mode::None},
               {Mode::AutoDungeon, bite(false), Mode::AutoDungeon},
               {Mode::AutoDungeon, bite(true), Mode::AutoCombat, hero}};
  for (const auto& each : cases) {
    SCOPED_TRACE(testing::Message() << "case " << &each - cases);
    // A new field for each case, because mode, settings and targets would otherwise carry over.
    AutoPlay field;
    Client& client = field.client;
    const auto step = Ref<Types::TriggerNpc>::New();
    step->TriggerNpcInfo = {"Well", {}};
    field.Follow(step, StepType::TriggerNpc);
    // Follow has turned on AutoProgress, so the mode of the case has to be set after it.
    client.AutoPlay->Mode(each.From);
    field.Player().MoveTo(hero);
    field.Enter(Info(EIdspace::Npc, 2, 2, {9, 0}));
    field.Enter(Info(EIdspace::StaticNpc, 3, 0, {0, 3}));
    each.What(field);
    EXPECT_EQ(client.AutoPlay->Mode(), each.To);
    if (each.To == Mode::AutoCombat) {
      EXPECT_EQ(client.AutoPlay->Center(), each.Center);
      // Three seconds of play show that the fight isn't given up by itself, for example to return
      // to the step that is still known.
      field.Play(3);
    }
    EXPECT_EQ(client.AutoPlay->Mode(), each.To) << "until the player changes it";
  }
}

TEST(AutoPlay, GoesToWhomThePlayerTouchesOnTheWay) {
  AutoPlay field;
  const auto step = Ref<Types::KillNpc>::New();
  // The step leads along the x axis and the touched object lies on the y axis, so the destination
  // shows which of the two won.
  step->EventPositions = {{20, 0}};
  field.Follow(step, StepType::KillNpc);
  field.Enter(Info(EIdspace::StaticNpc, 2, 0, {0, 5}));
  field.Play(0.5);
  EXPECT_TRUE(ClickOnTarget(field.client, field.client.GetFieldObject(2)));
  field.Play(0.3);
  ASSERT_TRUE(field.client.Movement->Destination());
  // The hero stops beside the object and not on it, hence the wide tolerance.
  EXPECT_LT(field.client.Movement->Destination()->DestPos.Point2D().DistanceTo({0, 5}), 1.2);
}

TEST(AutoPlay, WalksUpAndTouches) {
  AutoPlay field;
  field.Enter(Info(EIdspace::StaticNpc, 2, 0, {5, 0}));
  EXPECT_TRUE(ClickOnTarget(field.client, field.client.GetFieldObject(2)));
  // The object is 5 units away, so the touch is only remembered and the hero walks first. The
  // trigger is sent once he is close, here at 0.8 units, and then the touch is cleared so that it
  // isn't repeated.
  const std::string requests = field.Play(0.3);
  EXPECT_TRUE(field.Asked(requests, "MOVEDEST"));
  EXPECT_FALSE(field.Asked(requests, "TRIGGER"));
  field.Player().MoveTo({4.2, 0});
  EXPECT_TRUE(field.Asked(field.Play(0.3), "TRIGGER"));
  EXPECT_EQ(field.client.Targets->TouchedHandle(), 0);

  // A herb is gathered until it is gone.
  FieldObject& mint = field.Enter(Info(EIdspace::CollectingResource, 3, 0, {4.5, 0}));
  // The herb is 0.3 units away, within the range of 1 that the skill Pick has. ActOn stays Running
  // while the herb has HP, says Success when it has none, and Failure for handle 9, which isn't in
  // the field.
  EXPECT_EQ(field.client.Acting->ActOn(3, 0, 0.1), Running);
  EXPECT_TRUE(field.Asked(field.Requests(), "ATTACKSTART"));
  mint.Set("HP", 0);
  EXPECT_EQ(field.client.Acting->ActOn(3, 0, 0.1), Success);
  EXPECT_EQ(field.client.Acting->ActOn(9, 0, 0.1), Failure);
}

TEST(AutoPlay, TheActionButtonDoesWhatFitsBest) {
  AutoPlay field;
  // With nothing around, the button asks nothing of the zone.
  field.client.Acting->PressButton();
  EXPECT_EQ(field.Requests(), "");
  field.Enter(Info(EIdspace::StaticNpc, 2, 0, {5, 0}));
  field.client.Acting->PressButton();
  EXPECT_EQ(field.client.Targets->TouchedHandle(), 2);
  // The touch is taken back so that the next press chooses afresh.
  field.client.Targets->Touch(0);

  // The enemy is farther away than the well, 6 units against 5, and is still chosen.
  field.Enter(Info(EIdspace::Npc, 3, 2, {0, 6}));
  field.client.Clock->Advance(1);
  field.Requests();
  field.client.Acting->PressButton();
  EXPECT_EQ(field.client.Targets->MainHandle(), 3);
  field.Player().MoveTo({0, 4});
  // The arrival is reported with the request handle of the current destination, so that it is
  // matched to this walk. The attack that the button had put off follows at once.
  field.client.Acting->OnArrived(field.client.Movement->Destination()->ReqHandle);  // the zone says so
  EXPECT_TRUE(field.Asked(field.Requests(), "ATTACKSTART"));

  field.client.TaskManager->AddDialog(77, "Hello", "", 0, {});
  field.client.TaskManager->First()->Process();
  // Empties the record, so that the packet found first below is the one from the button. While a
  // dialog is open the button closes it and doesn't attack.
  field.zone.Take();
  field.client.Acting->PressButton();
  EXPECT_TRUE(field.zone.Take().starts_with("PKS_CZ_DIALOG_CANCEL"));
}

TEST(AutoPlay, PutsOnWhatTheJobWears) {
  AutoPlay field;
  field.client.ItemInventory->Add(ItemFactory::CreateInstance(2, 50));
  EXPECT_FALSE(AutoItemEquip(field.client)) << "the job doesn't say what it wears";
  // The value is a list, and the Sword subcategory of the Blade has to be in it for the item to be
  // put on.
  field.Player().JobClass->ReplaceProperty("EquipWeaponCategory", "{Bow,Sword}");
  EXPECT_TRUE(AutoItemEquip(field.client));
  EXPECT_EQ(field.zone.LastRequest<Packet::Message::PKS_CZ_ITEM_EQUIP>().itemHandle, 50);
}

TEST(AutoPlay, StepsAsideFromABlow) {
  AutoPlay field;
  // The enemy is 2 units away and faces the player, so the attack starts without a walk.
  field.Enter(Info(EIdspace::Npc, 2, 2, {2, 0})).LookDir({-1, 0});
  field.client.AutoPlay->Mode(Mode::AutoCombat);
  field.client.Targets->Choose(2);
  EXPECT_TRUE(field.Asked(field.Play(0.3), "ATTACKSTART"));
  Packet::Message::PKS_CC_SKILL_AREA_SHOW area;
  area.OwnerHandle = 2;
  area.AreaShape = "circle";
  area.AreaMax = 2;
  // The blow lands after 1 second and only 0.2 are played, so the hero has to leave the area
  // before it hits.
  area.HitTime = 1;
  area.SkillObjKey = "Stomp";
  field.client.SkillObjectManager->AddSkillAreaDrawEvent(area);
  field.Play(0.2);
  ASSERT_TRUE(field.client.Movement->Destination());
  // The packet gives no place and the player stands at the origin. A destination more than 2 units
  // from there is outside a circle of that radius.
  EXPECT_GT(field.client.Movement->Destination()->DestPos.Point2D().magnitude(), 2);
}

// Quests.

TEST(AutoPlay, FollowsAStepToItsEnd) {
  AutoPlay field;
  const auto step = Ref<Types::KillNpc>::New();
  // The event positions are visited before the places of the target, so the way is (0, 0), (10, 0)
  // and then one of the wolf's places.
  step->TargetInfo = {"Wolf", {{20, 0}, {0, 20}}};
  step->EventPositions = {{0, 0}, {10, 0}};
  step->Goal = 1;
  field.Follow(step, StepType::KillNpc);
  const auto status = field.client.AutoProgressManager->CurrentAutoProgressStatus();
  // Puts the player at a place, lets a few frames pass and returns the point that the step chose
  // from there.
  const auto goesTo = [&](Vec2 from) {
    field.Player().MoveTo(from);
    field.Play(0.15);
    return status->CurrentPoint->second.Point2D();
  };
  EXPECT_LT(goesTo({0, 0}).DistanceTo({10, 0}), 0.01);  // the first place is reached already
  EXPECT_TRUE(status->MovingToCurrentPoint());
  // From (10, 0) the place at (20, 0) is 10 units away and the one at (0, 20) about 22, so the
  // nearer is taken.
  EXPECT_LT(goesTo({10, 0}).DistanceTo({20, 0}), 0.01);

  // An enemy close to the way interrupts the walk, and he is attacked before the step goes on.
  field.Enter(Info(EIdspace::Npc, 2, 2, {11, 0}));
  EXPECT_TRUE(field.Asked(field.Play(0.3), "ATTACKSTART"));
  EXPECT_EQ(field.client.Targets->MainHandle(), 2);
  // Finishing the current step also ends the mode and leaves no current status.
  field.client.AutoProgressManager->FinishAutoProgress("Quest", 5);
  EXPECT_EQ(field.client.AutoPlay->Mode(), Mode::None);
  EXPECT_FALSE(field.client.AutoProgressManager->CurrentAutoProgressStatus());
}

TEST(AutoPlay, StaysWithAnEscortedNpc) {
  AutoPlay field;
  auto info = Info(EIdspace::Npc, 2, 1, {10, 0});
  info.classid = 2;
  FieldObject& friendly = field.Enter(info);
  // He looks along the x axis, so a place with X above 10 is one ahead of him. The hero keeps
  // within about 3 units, inside the range of 4.
  friendly.LookDir({1, 0});
  const auto step = Ref<Types::EscortNpc>::New();
  step->NpcName = "Friend";
  step->Range = {4};
  field.Follow(step, StepType::EscortNpc);
  field.Play(0.15);
  ASSERT_TRUE(field.client.Movement->Destination());
  const Vec2 place = field.client.Movement->Destination()->DestPos.Point2D();
  EXPECT_LT(place.DistanceTo({10, 0}), 3.01);
  EXPECT_GT(place.X, 10);

  field.Enter(Info(EIdspace::Npc, 3, 2, {14, 0}));
  field.Enter(Info(EIdspace::Npc, 4, 2, {9, 0}));
  // Beast 3 has just hit the escorted one, handle 2. It is chosen although beast 4 is nearer,
  // since whoever attacks him comes first.
  RecordTargetContext(field.client, 3, 2, 1, field.client.Clock->Now());
  field.Play(0.1);
  EXPECT_EQ(field.client.Targets->MainHandle(), 3);
}

TEST(AutoProgress, WhereToNext) {
  AutoPlay field;
  Client& client = field.client;
  const auto step = Ref<Types::KillNpc>::New();
  step->TargetInfo = {"Wolf", {{0, 0}, {5, 0}, {9, 0}}};
  // The status is built directly and not given to the manager, so no frame changes it between the
  // calls.
  AutoProgressStatus status(client, step);
  // Chooses the next point and puts the player on it, so that the following call counts it as
  // visited.
  const auto next = [&] {
    status.UpdateCurrentPoint();
    field.Player().MoveTo(status.CurrentPoint->second.Point2D());
    return status.CurrentPoint->second.Point.X;
  };
  EXPECT_EQ(next(), 5);
  EXPECT_EQ(next(), 9);
  EXPECT_EQ(next(), 0);  // the player stood there at first, which was no visit
  // All three places have been visited by now, so the round starts again with the nearest that the
  // player isn't standing on.
  EXPECT_EQ(next(), 5);

  step->TargetZoneId = 8;
  EXPECT_TRUE(status.NeedToCrossZone(7));
  field.Player().MoveTo({20, 20});
  // The old point is removed to show that the update finds no new one: the target is in zone 8,
  // and no warp leads there.
  status.CurrentPoint.reset();
  status.UpdateCurrentPoint();
  EXPECT_FALSE(status.CurrentPoint);  // there is no way
  EXPECT_FALSE(status.GetNearestLinkedWarp());

  const auto npc = Ref<Types::TriggerNpc>::New();
  npc->TargetZoneId = 8;
  npc->IsApc = true;
  // For an Apc another target zone alone is no reason to cross. It becomes one when FollowApcZone
  // names that zone, here Forest, which is row 8.
  EXPECT_FALSE(AutoProgressStatus(client, npc).NeedToCrossZone(7));
  npc->FollowApcZone = {"Forest"};
  EXPECT_TRUE(AutoProgressStatus(client, npc).NeedToCrossZone(7));
}

// Through several lands, to one that no quest names.
TEST(AutoProgress, AJourneyGoesOnBehindEachGate) {
  // Zone 9 has no row in the Zone table; the journey has to work by its id alone.
  constexpr int32_t kEnd = 9;
  AutoPlay field;
  Client& client = field.client;
  field.Follow(Ref<Types::EnterZone>::New(), StepType::EnterZone, kEnd);
  for (const int32_t zone : {8, kEnd}) {
    // These calls take the place of passing a gate: the mode is stopped and the manager forgets
    // its step, yet the journey must survive both. The new zone is set before the update, which
    // then goes on in zone 8 and ends in zone 9.
    client.AutoPlay->LeaveZone(true);
    EXPECT_FALSE(client.AutoPlay->TakeGoesOn()) << "the last quest has no part in it";
    client.AutoPlay->Stop();
    client.AutoProgressManager->Forget(Ended::Stay);
    client.ZoneId(zone);
    client.AutoProgressManager->Update(0.1);
    EXPECT_EQ(client.AutoPlay->IsFollowing(), zone != kEnd);
  }
}

TEST(AutoProgress, OneStatusForEachObjective) {
  AutoPlay field;
  AutoProgressManager& manager = *field.client.AutoProgressManager;
  const auto step = Ref<Types::KillAny>::New();
  step->ProgressInfo = {"Quest", 5};
  manager.AddAutoProgressStatus(step);
  // Type and id together name an objective, and adding a second status for the same pair is an
  // error, not a replacement.
  EXPECT_THROW(manager.AddAutoProgressStatus(step), InvalidOperationError);
  EXPECT_FALSE(manager.SwitchCurrentAutoProgress("Quest", 6, true));
  // Selecting a step and starting to follow it are separate: with false the step becomes current
  // but the mode stays None.
  EXPECT_TRUE(manager.SwitchCurrentAutoProgress("Quest", 5, false));
  EXPECT_EQ(field.client.AutoPlay->Mode(), Mode::None);
  EXPECT_TRUE(manager.SwitchCurrentAutoProgress("Quest", 5, true));
  EXPECT_EQ(field.client.AutoPlay->Mode(), Mode::AutoProgress);
  field.client.AutoPlay->Stop();
  // Stop takes away the current status only. The manager still holds it under its key, so it can
  // be switched to again.
  EXPECT_FALSE(manager.CurrentAutoProgressStatus());
  EXPECT_TRUE(manager.GetAutoProgressStatus("Quest", 5));
}

}  // namespace
}  // namespace ClientLib
