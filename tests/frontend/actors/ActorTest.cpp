/*
 * Takes actors through building, rebuilding, pooling, flat drawing and facial expression, and
 * judges them mainly by the meshes seen on them. A test gets an actor from ReusableActorQueue,
 * asks for a preset by name and then has to run frames, because loading goes on over several of
 * them. MeshesOf names what is seen, with the bone behind an @ for things that hang on one. The
 * ActorTest cases use the small tables below, while PresetsTest runs on the tables of the whole
 * game.
 */
#include "base/Errors.h"
#include "engine/Drawing/Camera.h"
#include "engine/Figures/Figure.h"
#include "engine/Log.h"
#include "frontend/actors/Actor.h"
#include "tests/support/ActorScene.h"
#include "tests/support/Game.h"
#include "tests/support/Tables.h"

using namespace engine;
using Tests::MeshesOf;

namespace {

// Assets are written as bundle|name. ArmedWolf takes what it doesn't state from Wolf, HairyWolf
// has hair but no face, and the Part2 of Broken lacks the separator, so it can't be loaded while
// its Part3 can.
constexpr const char* kPresets = R"(<idspace id="ActorPresetList">
  <class ClassId="1" ClassName="Wolf" Root="actor/root/mon|wolf" Part2="actor/part/mon|wolf" Animator="A" ShadowSize="0.6" Scale="2" DeadParts="burst"/>
  <class ClassId="2" ClassName="Guard" Root="actor/root/npc|warrior_m" Part2="actor/part/npc|warrior_m" Part3="None" Animator="A"
         Hair="actor/part/pc/hair|hair_short" Face="actor/attachment/pc/face/face|face_m" Attach0="actor/attachment/weapon|sword" Attach0Parent="HoldR"/>
  <class ClassId="5" ClassName="ArmedWolf" Extend="Wolf" Attach0="actor/attachment/weapon|sword"/>
  <class ClassId="4" ClassName="HairyWolf" Root="actor/root/mon|wolf" Part0="actor/part/mon|wolf" Hair="actor/part/pc/hair|hair_long"/>
  <class ClassId="3" ClassName="Broken" Root="actor/root/mon|wolf" Part2="no bundle" Part3="actor/part/mon|wolf"/>
</idspace>)";

struct ActorTest : Tests::ActorScene {
  // The second table supplies the controller A that the presets name as their Animator.
  Tests::Tables tables{
      kPresets,
      R"(<idspace id="AssetList_Controller"><category name="actor/controller"><class ClassId="1" ClassName="A"/></category></idspace>)"};
};

TEST_F(ActorTest, IsSeenOnceAllOfItIsThere) {
  Actor& guard = ReusableActorQueue::GetActor();
  int finished = 0, controllers = 0;
  // Subscribed forever, this runs again for the controller of each new root, which is why the
  // count reaches 2 below and "run" is asked for a second time.
  guard.buildCallbacks.onControllerBuildFinish.SubscribeForever([&](Actor& actor) {
    ++controllers;
    actor.PlayAnimation("run");
  });
  guard.buildCallbacks.onBuildFinish.SubscribeForever([&](Actor& actor) {
    ++finished;
    // Checked inside the callback: whoever is told that the build is finished must already find
    // every mesh in place.
    EXPECT_EQ(MeshesOf(actor), "face_m@Bip01 Head hair_short sword@HoldR warrior_m");
  });
  guard.BuildActorViaPresetName("Guard");
  // The limit on frames makes a build that never ends fail the test instead of hanging it. Until
  // loading is over nothing may be seen, not even the parts that are already there.
  for (int frames = 0; frames < 50 && guard.IsInLoadingOperation(); ++frames) {
    EXPECT_EQ(MeshesOf(guard), "");
    Scene::RunFrame(.1f);
  }
  EXPECT_EQ(finished, 1);
  EXPECT_TRUE(guard.ModelController()->IsPlaying(Sym("run")));

  // The sword goes along with its new hand, and the wolf moves as the guard did.
  guard.ChangeRoot("actor/root/npc|villager_f", 1, "", "");
  Run(1);
  EXPECT_EQ(MeshesOf(guard), "face_m@Bip01 Head hair_short sword@HoldR warrior_m");
  EXPECT_EQ(controllers, 2);
  EXPECT_TRUE(guard.ModelController()->IsPlaying(Sym("run")));
}

TEST_F(ActorTest, WhatCantBeHadLeavesItsPlaceEmpty) {
  std::string log;
  // The sink holds a reference to the local log, so it has to be taken off again before the test
  // returns.
  Log::Sink([&](Log::Severity, std::string_view text) { log += std::string(text) + "\n"; });
  Actor& actor = ReusableActorQueue::GetActor();
  actor.BuildActorViaPresetName("");
  actor.BuildActorViaPresetName("Nobody");
  // Neither an empty nor an unknown name may start a load that would then never finish.
  EXPECT_FALSE(actor.IsInLoadingOperation());
  actor.BuildActorViaPresetName("Broken");
  Run(1);
  EXPECT_EQ(MeshesOf(actor), "wolf");
  // With the flag set, the name is an asset and not a preset, and the gem is added to the wolf
  // instead of replacing it.
  actor.BuildActorViaPresetName("actor/attachment/loot|loot_gem", true);
  Run(1);
  EXPECT_EQ(MeshesOf(actor), "loot_gem wolf");
  Log::Sink({});
  // Exactly two lines: the part of Broken that can't be loaded is passed over without a message
  // here.
  EXPECT_EQ(log, "[ActorPreset] presetName is empty\n[ActorPreset][NotFound] Nobody\n");
}

TEST_F(ActorTest, MayHaveWhatIsCalledLikeAnEffect) {
  // The new row has an id of its own and joins the presets that the fixture has already loaded.
  tables.Add(R"(<idspace id="ActorPresetList" partial="true"><class ClassId="6" ClassName="Cook" Root="actor/root/npc|fire"
    Part2="actor/part/npc|fire" Attach0="actor/attachment/weapon|knife" Attach0Parent="HoldR"/></idspace>)");
  Actor& cook = ReusableActorQueue::GetActor();
  cook.BuildActorViaPresetName("Cook");
  Run(1);
  EXPECT_EQ(MeshesOf(cook), "fire knife@HoldR");
}

TEST_F(ActorTest, TurnsIntoAnotherWhileItIsSeen) {
  Actor& actor = ReusableActorQueue::GetActor();
  actor.BuildActorViaPresetName("Guard");
  Run(1);
  // The last argument keeps the old look on screen until the new one is ready, unlike a first
  // build, which shows nothing until its end.
  actor.BuildActorViaPresetName("Wolf", false, true);
  for (int frames = 0; frames < 50 && actor.IsInLoadingOperation(); ++frames) {
    EXPECT_TRUE(actor.IsVisible());
    Scene::RunFrame(.1f);
  }
  EXPECT_EQ(MeshesOf(actor), "wolf");
  // The shadow grows with the scale of the preset: 0.6 * 2 = 1.2.
  EXPECT_FLOAT_EQ(actor.shadowSize, 1.2f);

  // Others hear of it also if nothing had to be loaded for it: he was one already, or has only put down his sword.
  int finished = 0;
  actor.buildCallbacks.onBuildFinish.SubscribeForever([&](Actor&) { ++finished; });
  for (const auto& [preset, meshes] : {std::pair("Wolf", "wolf"), {"ArmedWolf", "sword wolf"}, {"Wolf", "wolf"}}) {
    // The handler stays subscribed through all rounds, so the count starts anew in each one; a
    // second call within a round would fail too.
    finished = 0;
    actor.BuildActorViaPresetName(preset, false, true);
    Run(1);
    EXPECT_EQ(finished, 1) << preset;
    EXPECT_EQ(MeshesOf(actor), meshes);
  }
}

TEST_F(ActorTest, HairGrowsOnHeadsThatWereMadeWithout) {
  Actor& wolf = ReusableActorQueue::GetActor();
  wolf.BuildActorViaPresetName("HairyWolf");
  Run(1);
  EXPECT_EQ(MeshesOf(wolf), "hair_long wolf");
  const auto heads = wolf.Object().GetComponentsBelow<Figure>();
  // Hair brings bones of its own, so there are two figures. The test has to stop here if not,
  // because both are indexed next.
  ASSERT_EQ(heads.size(), 2u);
  // The head bone of the hair must lie on that of the wolf, or the hair would float beside it.
  EXPECT_LT((heads[0]->Bone("Bip01 Head")->Position() - heads[1]->Bone("Bip01 Head")->Position()).Length(), .05f);
  wolf.Clear();
  // No frame is run in between, so the figures have to be gone as soon as Clear returns.
  EXPECT_TRUE(wolf.Object().GetComponentsBelow<Figure>().empty());
}

// Whatever stands behind it on a way that goes down by 23 degrees is drawn at the same place, in a plane that faces the camera.
TEST_F(ActorTest, HeroesAreFlat) {
  GameObject& eye = GameObject::Create("Eye");
  eye.AddComponent<Camera>().IsMain = true;
  Actor& hero = ReusableActorQueue::GetActor();
  hero.Object().Position({5, 0, 7});
  const Vector3 head = hero.Object().Position() + Vector3{.2f, 1, 0};
  // As long as the hero isn't flat, a position comes back unchanged.
  EXPECT_EQ(hero.Get2DPosition(head), head);
  hero.Is2D(true);
  // A second turn of the camera shows that the flattening follows the view and not a fixed axis of
  // the world.
  for (const float turn : {0.f, 70.f}) {
    const Quaternion view = Quaternion::Euler(38, turn, 0);
    eye.Rotation(view);
    Scene::RunFrame(.1f);
    // The second point lies 3 units farther on along the slope of 23 degrees, although the camera
    // itself looks down by 38.
    const Vector3 drawn = hero.Get2DPosition(head), behind = hero.Get2DPosition(head + Quaternion::Euler(23, turn, 0) * Vector3{0, 0, 3});
    EXPECT_LT((drawn - behind).Length(), 1e-5f);
    // Seen from the camera, the drawn point has the same depth as the hero, so it lies in the
    // plane through him that faces the camera.
    EXPECT_NEAR((view.Inverse() * (drawn - hero.Object().Position())).z, 0, 1e-5f);
    EXPECT_LT((hero.Get2DPosition(hero.Object().Position()) - hero.Object().Position()).Length(), 1e-5f);
  }
  // This sets the place that ResetOffset goes back to, so the later offset of {1, 1, 1} is undone
  // to {0, 2, 0} and not to the origin.
  hero.ChangeLocalPosition({0, 2, 0});
  hero.SetOffset({1, 1, 1}, {2, 2, 2});
  // A scale of zero is refused with an exception.
  EXPECT_THROW(hero.SetOffset({}, {0, 0, 0}), ArgumentError);
  hero.ResetOffset();
  EXPECT_EQ(hero.Object().LocalPosition, (Vector3{0, 2, 0}));
  EXPECT_EQ(hero.Object().LocalScale, (Vector3{1, 1, 1}));
}

TEST_F(ActorTest, ServesItsNextUserAsNew) {
  Actor& actor = ReusableActorQueue::GetActor();
  // Still subscribed when the actor goes back, so it would fail the test if it were carried over
  // to the build of the next user.
  actor.buildCallbacks.onBuildFinish.SubscribeForever([](Actor&) { ADD_FAILURE() << "its last user is called"; });
  // No frame is run before the return, so a build is cut short here, and the wolf must not turn up
  // on the next user.
  actor.BuildActorViaPresetName("Wolf");
  actor.ChangeLocalPosition({0, 2, 0});
  ReusableActorQueue::GetShadow(actor);
  ReusableActorQueue::ReturnActor(&actor);
  // The second return has to be ignored, or the queue would hand out the same actor twice.
  ReusableActorQueue::ReturnActor(&actor);

  Actor& next = ReusableActorQueue::GetActor();
  EXPECT_EQ(&next, &actor);
  EXPECT_NE(&ReusableActorQueue::GetActor(), &actor) << "what came back twice serves two";
  next.BuildActorViaPresetName("Guard");
  Run(1);
  // If the base position of the last user had survived, this would lift the actor to {0, 2, 0}
  // again.
  next.ResetOffset();
  EXPECT_EQ(MeshesOf(next), "face_m@Bip01 Head hair_short sword@HoldR warrior_m");
  EXPECT_EQ(next.Object().LocalPosition, Vector3());
  EXPECT_FALSE(next.shadow);
}

TEST_F(ActorTest, StandsThoughWhoseBonesItHasRan) {
  const auto build = [] {
    Actor& guard = ReusableActorQueue::GetActor();
    guard.BuildActorViaPresetName("Guard");
    Run(1);
    return Ptr<Actor>(&guard);
  };
  const auto foot = [](const Actor& actor) { return actor.ModelRoot()->GetComponent<Figure>()->Bone("FootR")->LocalPosition; };
  const auto guard = build();
  const Ptr<GameObject> bones = guard->ModelRoot();
  const Vector3 standing = foot(*guard);
  guard->PlayAnimation("arun");
  guard->Update_Animation(.3f);
  Run(1);
  // Unless the foot has clearly left its standing pose, the comparison at the end would prove
  // nothing.
  ASSERT_GT((foot(*guard) - standing).Length(), .05f);
  ReusableActorQueue::ReturnActor(guard.get());
  const auto next = build();
  // The same bones must have come back, as fresh ones would stand correctly anyway.
  EXPECT_EQ(next->ModelRoot(), bones);
  EXPECT_EQ(foot(*next), standing);
}

TEST_F(ActorTest, EyesBlinkUnlessTheyExpressSomething) {
  Actor& guard = ReusableActorQueue::GetActor();
  guard.BuildActorViaPresetName("Guard");
  Run(1);
  const ActorFace& face = *guard.Object().GetComponentsBelow<ActorFace>().front();
  // Notes the eye index only when it changes, over 100 frames a second, so 5 seconds of one blink
  // read "12321" and eyes held still give a single digit.
  const auto eyesIn = [&](float seconds) {
    std::string eyes;
    for (int frames = 0; frames < static_cast<int>(seconds * 100); ++frames) {
      Scene::RunFrame(.01f);
      if (const char now = static_cast<char>('0' + face.EyeIndex()); eyes.empty() || eyes.back() != now) eyes += now;
    }
    return eyes;
  };
  EXPECT_EQ(eyesIn(5), "12321");
  guard.faceEyeIndex = 4;
  EXPECT_EQ(eyesIn(5), "4");
  // Gives up the fixed index 4, so that what follows comes from the face state alone. The dead
  // keep index 3, the far end of a blink.
  guard.ResetFaceLook();
  guard.faceState = ActorFace::FaceState::DEAD;
  EXPECT_EQ(eyesIn(5), "3");
  EXPECT_EQ(guard.ModelRoot()->GetComponent<Figure>()->Face.Eyes, 0);
}

// Of what the game has, each can be built.
struct PresetsTest : Tests::Game {};

TEST_F(PresetsTest, AllCanBeSeen) {
  for (const auto& row : IES::IESTableManager::GetTable("ActorPresetList")->Rows()) {
    Actor& actor = ReusableActorQueue::GetActor();
    // Placed beside the actor of the player, under the same parent, so that it is part of the
    // running scene.
    actor.Object().Parent(AgentOf(client.PlayerHandle).Object().Parent());
    actor.BuildActorViaPresetName(row->ClassName());
    // At most 50 frames of 0.05, or 2.5 seconds, for each preset.
    for (int frames = 0; frames < 50 && actor.IsInLoadingOperation(); ++frames) Scene::RunFrame(.05f);
    EXPECT_TRUE(actor.IsVisible() && !MeshesOf(actor).empty()) << row->ClassName().c_str();
  }
}

TEST_F(PresetsTest, KupolesLookAsTheyFeel) {
  Actor& kupole = ReusableActorQueue::GetActor();
  kupole.Object().Parent(AgentOf(client.PlayerHandle).Object().Parent());
  kupole.BuildActorViaPresetName("Vakarine");
  for (int frames = 0; frames < 50 && kupole.IsInLoadingOperation(); ++frames) Scene::RunFrame(.05f);
  // The order matters: the state is set, its animation moved on, and a frame run before the brows
  // are read.
  const auto browIn = [&](const char* state) {
    kupole.PlayAnimation(state);
    kupole.Update_Animation(.1f);
    Scene::RunFrame(.05f);
    return kupole.ModelRoot()->GetComponent<Figure>()->Face.BrowTurn;
  };
  EXPECT_GT(browIn("emotion_sad"), 0);
  // Exactly 0 straight after the sad state, so the turn of the brows must not linger.
  EXPECT_EQ(browIn("emotion_hello"), 0);
}

}  // namespace
