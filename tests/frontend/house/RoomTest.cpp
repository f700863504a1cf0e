// The room as the house's screens know it: by what it is told, and what it tells.
#include <gtest/gtest.h>

#include "base/Format.h"
#include "data/IES/ReportLog.h"
#include "engine/Assets/Scenes.h"
#include "engine/Drawing/Material.h"
#include "engine/Ui/Touch.h"
#include "foundation/Util/RAND.h"
#include "frontend/effects/EffectSystem.h"
#include "frontend/house/RoomCustomizer.h"
#include "frontend/sound/RuntimeManager.h"
#include "tests/support/LogLines.h"
#include "tests/support/MainScene.h"
#include "tests/support/Tables.h"

using engine::GameObject, engine::Vector3;
namespace Touches = engine::Touches;

namespace {

// Takes down what the room tells.
struct Ear final
    : engine::Component,
      HearsAll<FromRoomMessage_Load, FromRoomMessage_AddItemList, FromRoomMessage_AddItem, FromRoomMessage_SelectItem,
               FromRoomMessage_ChangeDeployMode, FromRoomMessage_AddActor, FromRoomMessage_SelectActor, FromRoomMessage_MoveActor,
               FromRoomMessage_InteractActor, FromRoomMessage_InteractItem, FromRoomMessage_FadeIn, FromRoomMessage_FadeOut> {
  std::string Text;
  // Emptying the text on reading means that each check sees only what was told since the one
  // before.
  std::string Take() { return std::exchange(Text, ""); }
  // The room's handles by the caller's guid. A load replaces them all, and a later piece adds its
  // own unless it is temporary.
  OrderedMap<uint64_t, int32_t> Handles;
  // Off at first, because a line for every step would bury the other messages.
  bool HearsSteps = false;

  template <class... Args>
  void Write(const char* format, const Args&... args) {
    Text += std::string(Format(format, args...)) + ";";
  }
  void On(const FromRoomMessage_Load&) override { Write("loaded"); }
  void On(const FromRoomMessage_AddItemList& m) override {
    Handles = m.MappingDic;
    Write("{0} pieces", m.MappingDic.size());
  }
  void On(const FromRoomMessage_AddItem& m) override {
    if (!m.Temp) Handles[m.Guid] = m.Handle;
    Write("added {0} {1}", m.Guid, m.Deployable ? "fits" : "doesn't fit");
  }
  // The handle is passed in both cases; the text for no selection just has no place for it.
  void On(const FromRoomMessage_SelectItem& m) override { Write(m.IsSelected ? "selected {0}" : "none selected", m.Handle); }
  void On(const FromRoomMessage_ChangeDeployMode& m) override { Write(m.IsDeployMode ? "placing" : "not placing"); }
  void On(const FromRoomMessage_AddActor& m) override { Write("actor {0} is {1}", m.Key, m.RoomHandle); }
  void On(const FromRoomMessage_SelectActor& m) override { Write("chose {0} before {1}", m.Handle, m.PrevHandle); }
  void On(const FromRoomMessage_MoveActor& m) override {
    if (HearsSteps) Write("{0} {1},{2}{3}", m.Handle, m.X, m.Y, m.IsFirst ? " first" : m.IsArrived ? " arrived" : "");
  }
  void On(const FromRoomMessage_InteractActor& m) override {
    // A target of -1 names nobody and is left out, so only real talks are written down.
    if (m.TargetHandle != -1) Write("{0} talks with {1}", m.Handle, m.TargetHandle);
  }
  void On(const FromRoomMessage_InteractItem& m) override { Write("{0} {1} {2}", m.Handle, EnumName(m.State), m.TargetHandle); }
  void On(const FromRoomMessage_FadeIn&) override { Write("bright"); }
  void On(const FromRoomMessage_FadeOut&) override { Write("dark"); }
};

struct RoomTest : testing::Test {
  LogLines log;
  Tests::MainScene main;
  Tests::Tables tables{
      R"xml(<idspace id="CustomizeRoomItem">
        <class ClassId="1" ClassName="Chair" Prefab="chair" Width="1" Height="2" Depth="1" Layer="1"/>
        <class ClassId="2" ClassName="Shelf" Prefab="shelf" Width="3" Height="4" Depth="1" Layer="1"/>
        <class ClassId="3" ClassName="Box" Width="1" Height="1" Depth="1" Layer="1"/>
        <class ClassId="4" ClassName="Stand" Prefab="weapon_stand" Width="3" Height="2" Depth="2" Layer="1"/></idspace>)xml",
      R"xml(<idspace id="CustomizeRoomItemInteraction"><category name="Chair">
        <class ClassId="1" ClassName="Sit" Range1="[0]" Angle="180" Point="(0,0)" Height="1" Time="2" Animation="sit"
          EventGroup="{Creaks}"/></category></idspace>)xml",
      R"xml(<idspace id="CustomizeRoomItemInteractEvent"><category name="Chair"><subcategory name="Creaks">
        <class ClassId="1" ClassName="Creak" Type="Sound" Time="1" Name="creak"/></subcategory></category></idspace>)xml",
      R"xml(<idspace id="CustomizeRoomSurface">
        <category name="Floor"><class ClassId="1" ClassName="Boards" Prefab="room_floor"/></category>
        <category name="FloorTile"><class ClassId="2" ClassName="Oak" Texture="planks" TextureColor="(1,0.5,0)"/>
          <class ClassId="3" ClassName="Slate" Texture="stone" TextureColor="(0,0,1)"/></category>
        <category name="Scene"><class ClassId="4" ClassName="Farm_Day" AssetBundle="a" Scene="day"/>
          <class ClassId="5" ClassName="Farm_Sunset" AssetBundle="b" Scene="sunset"/>
          <class ClassId="6" ClassName="Farm_Night" AssetBundle="c" Scene="night"/></category></idspace>)xml"};
  // Members are built in the order they stand in, so the log, the scene and the tables are there
  // before the room, and the ear before the subscription that refers to it.
  GameObject& house = GameObject::Create("House");
  RoomManager& room = house.AddComponent<RoomManager>();
  RoomCustomizer& customizer = house.AddComponent<RoomCustomizer>();
  Ear& ear = GameObject::Create("Ear").AddComponent<Ear>();
  const Subscription listening = RoomProxy::FromRoomEvent.Subscribe([this](const AnyEvent& message) { message.TellTo(ear); });

  // Strolling heroes go by chance. A fixed seed before each test makes them take the same ways in
  // each run.
  RoomTest() { Util::RAND::Inst() = Util::Random(7); }
  ~RoomTest() override {
    // The house goes before the ear, since the subscription still leads to the ear and anything
    // told on the way out must find it alive.
    house.Destroy();
    ear.Object().Destroy();
    RoomProxy::Clear();
    EffectSystem::Clear(INT32_MAX);
  }

  template <class... Messages>
  std::string Tell(const Messages&... messages) {
    (RoomProxy::AddRoomMessage(messages), ...);
    main.Run(.1f);
    return ear.Take();
  }
  std::string Wait(float seconds) {
    main.Run(seconds);
    return ear.Take();
  }
  // What was told meanwhile is thrown away, but ear.Handles stays filled, so tests can look up
  // their pieces by guid at once.
  void Load(std::vector<ToRoomMessage_Load::Item> items, int32_t roomId = 0) {
    Tell(ToRoomMessage_Load{.RoomId = roomId, .FloorName = "Boards", .FloorTileName = "Oak", .Items = std::move(items)});
    room.Can.enableActorRandomMove = false;  // nobody goes anywhere unless he is told to
    Wait(2);
  }
  int32_t AddActor(int32_t x, int32_t y) {
    const int32_t key = ++actors_;
    Tell(ToRoomMessage_AddActor{.MappingKey = key, .Actor = &GameObject::Create("Figure"), .X = x, .Y = y});
    // Keys count from 1 and the room's handles from 0 in the order of adding, so the first figure
    // has key 1 and handle 0. This holds only as long as figures are added through here alone.
    return key - 1;
  }
  // The guid must be of a piece that was loaded and is still there, as the result is dereferenced
  // unchecked.
  const RoomItem& Item(uint64_t guid) { return *room.Items.FindItem(ear.Handles[guid]); }
  // The tint comes from the TextureColor of the surface's row, which tells the floors apart: Oak
  // is (1, .5, 0), Slate (0, 0, 1).
  Vector3 Floor() {
    const auto color = house.At("Surfaces/Floor/Face")->GetComponent<engine::MeshRenderer>()->Own.Color(engine::Looks::Tint);
    return {color.r, color.g, color.b};
  }

 private:
  int32_t actors_ = 0;
};

TEST_F(RoomTest, IsFurnishedAndAnswersOnce) {
  const IES::ReportLog reports;
  const ToRoomMessage_Load first{.Items = {{1, "Chair", 5, 5}}};
  const ToRoomMessage_Load second{.Items = {{1, "Chair", 5, 5}, {2, "None", 1, 1}, {3, "Ghost", 2, 2}, {4, "Box", 8, 8}}};
  // Both loads wait in the queue together, and the room answers only for the second: one list and
  // one "loaded".
  EXPECT_EQ(Tell(first, second), "");
  EXPECT_EQ(Wait(3), "2 pieces;loaded;");
  EXPECT_NE(log.TakeErrors().find("Ghost"), std::string::npos);
  // Of the four pieces, "None" and the unknown "Ghost" are passed over, and only Ghost's name is
  // looked for among the errors.
  EXPECT_EQ(room.Items.All().size(), 2u);
  EXPECT_TRUE(Item(4).child);  // a box takes the place of a model
  EXPECT_EQ(room.Grid.tileCountX, 21);
  EXPECT_FALSE(room.Grid.CheckMovable({5, 5}));
}

TEST_F(RoomTest, AnewPieceIsPlacedWhereNothingStands) {
  Load({{1, "Shelf", 5, 5}});
  // The shelf is three wide and takes columns 5 to 7, so a chair at (6, 5) stands in it. The piece
  // is added all the same and only told not to fit; it has no key of its own, hence the 0.
  EXPECT_EQ(Tell(ToRoomMessage_Init{}, ToRoomMessage_HomeMode{true},
                 ToRoomMessage_AddItem{.ItemName = "Chair", .X = 6, .Y = 5, .IsTemporary = true}, ToRoomMessage_BeginDeployment{}),
            "placing;added 0 doesn't fit;placing;");
  // The room answers through the callback during the run inside Tell, while the local it writes to
  // still exists. Without an answer the result is false.
  const auto fits = [&] {
    bool does = false;
    Tell(ToRoomMessage_TryDeployment{[&](bool isSelected, const DeployInfo& info) { does = isSelected && info.deployable; }});
    return does;
  };
  // Kept apart from the room's selection, because the chair is to be looked at after its placing
  // is completed and nothing is selected any more.
  const Ref<RoomItem> chair(room.Items.Current().get());
  const auto color = [&] { return chair->child->GetComponent<engine::MeshRenderer>()->Own.Color(engine::Looks::Selected); };
  // Gives the chair's model time to arrive, since color() reads through its child.
  Wait(1);
  EXPECT_FALSE(fits());
  EXPECT_EQ(color(), RoomManager::errorColor);
  // Completing is refused while the piece doesn't fit, and it stays temporary.
  Tell(ToRoomMessage_CompleteDeployment{});
  EXPECT_TRUE(chair->isTemporary);

  // By the finger, which takes it along.
  const auto touch = [&](AStar::Coordinate tile) {
    // A tile's position is its corner. Half a tile more on both axes aims the finger at the
    // middle, where rounding can't slip to a neighbour.
    const float half = room.Grid.TileInterval() / 2;
    return room.Camera.mainCamera->ToUi(room.Grid.GetWorldPosition(tile.X, tile.Y, -1) + Vector3{half, 0, half});
  };
  Touches::Begin(touch({6, 5}));
  Wait(.2f);
  Touches::Move(touch({9, 9}));
  Wait(.1f);
  Touches::End();
  Wait(.2f);
  EXPECT_EQ((AStar::Coordinate{chair->x, chair->y}), (AStar::Coordinate{9, 9}));
  EXPECT_TRUE(fits());
  EXPECT_EQ(color(), RoomManager::selectedColor);
  // Also where frames are slow: in the frame after its first one the finger is on its way, in its first one already, or it is up again.
  for (const int32_t frames : {3, 2, 1}) {
    // The target alternates so that every round really moves the chair: from 9 to 12, back to 9,
    // and to 12 again.
    const AStar::Coordinate from{chair->x, chair->y}, to{from.X == 9 ? 12 : 9, 9};
    Touches::Begin(touch(from));
    // With 3, a frame passes between touching and moving; with 2, only between moving and letting
    // go; with 1, all three happen before a single frame runs, and the chair must still arrive.
    if (frames == 3) engine::Scene::RunFrame(.2f);
    Touches::Move(touch(to));
    if (frames > 1) engine::Scene::RunFrame(.2f);
    Touches::End();
    Wait(.2f);
    EXPECT_EQ((AStar::Coordinate{chair->x, chair->y}), to) << frames;
    EXPECT_FALSE(room.Items.IsDragged());
  }
  EXPECT_EQ(Tell(ToRoomMessage_CompleteDeployment{}), "not placing;none selected;");
  // Once placed for good the chair takes up its tile, which nobody can walk on any more.
  EXPECT_FALSE(room.Grid.CheckMovable({chair->x, 9}));
  EXPECT_EQ(chair->go->Position().y, 0);
}

TEST_F(RoomTest, WhatIsCancelledIsAsBefore) {
  Load({{1, "Shelf", 5, 5}});
  Tell(ToRoomMessage_AddItem{.ItemName = "Chair", .IsTemporary = true});
  EXPECT_EQ(room.Items.All().size(), 2u);
  // A piece that was never placed has nothing to go back to, so cancelling removes it.
  Tell(ToRoomMessage_CancelDeployment{});
  EXPECT_EQ(room.Items.All().size(), 1u);

  room.Items.SelectItem(room.Items.FindItem(ear.Handles[1]));
  Tell(ToRoomMessage_BeginDeployment{}, ToRoomMessage_RotateItem{});
  room.Items.MoveItem(10, 10, -1);
  // The quarter turn makes the shelf's width of 3 its depth. This shows that it had really changed
  // before the cancel puts place and rotation back together.
  EXPECT_EQ(Item(1).rangeInfo.Depth(), 3);
  Tell(ToRoomMessage_CancelDeployment{});
  EXPECT_EQ(Format("{0},{1} {2}", Item(1).x, Item(1).y, Item(1).rotationIndex), "5,5 0");

  // What waits to be placed doesn't outlive the room's furniture.
  Tell(ToRoomMessage_AddItem{.ItemName = "Chair", .IsTemporary = true}, ToRoomMessage_ClearItem{});
  EXPECT_TRUE(room.Items.All().empty());
  EXPECT_FALSE(room.Items.IsDeploying());
}

TEST_F(RoomTest, ThePictureFollowsTheHeroUntilItIsDragged) {
  Load({});
  const int32_t hero = AddActor(16, 4);
  room.Actors.SelectActor(hero);
  const auto eye = [&] { return room.Camera.mainCamera->Object().Position(); };
  const Vector3 before = eye();
  // The camera takes a while to reach the chosen hero, and the later comparison needs it at rest.
  Wait(2);
  const Vector3 onHim = eye();
  EXPECT_NE(onHim, before) << "it looks at who was chosen";
  // Lets the hero walk by himself for a while, then waits until he has stopped. It returns whether
  // he ended on another tile, because a hero who hasn't moved would prove nothing about the
  // camera.
  const auto stroll = [&] {
    const AStar::Coordinate from = room.Actors.FindActor(hero)->at;
    room.Can.enableActorRandomMove = true;
    Wait(12);
    room.Can.enableActorRandomMove = false;
    Wait(5);  // until he stands
    return !(room.Actors.FindActor(hero)->at == from);
  };
  ASSERT_TRUE(stroll());
  EXPECT_GT((eye() - onHim).Length(), .1f);
  // The room is empty, so the finger has no piece to take along and drags the picture instead.
  Touches::Begin({});
  Wait(.2f);
  Touches::Move({80, 30});
  Wait(.1f);
  Touches::End();
  Wait(.2f);
  const Vector3 dragged = eye();
  ASSERT_TRUE(stroll());
  // After the drag the hero has moved again but the camera has not, beyond a rounding difference.
  EXPECT_LT((eye() - dragged).Length(), 1e-3f);
}

TEST_F(RoomTest, AHeroSitsDownAndGetsUpAgain) {
  engine::Asset sounds;
  sounds.Name = "chairs", sounds.Bytes = "event:/se/creak bus:/se 1";
  // The bank must be loaded before he sits, so that the "creak" of the chair's event row has a
  // sound to play.
  PELBRINZelkor::RuntimeManager::LoadBank(sounds);
  Load({{1, "Chair", 5, 5}});
  const int32_t hero = AddActor(5, 9);
  room.Items.SelectItem(room.Items.FindItem(ear.Handles[1]));
  room.Actors.SelectActor(hero);
  // The message to use a piece names neither piece nor hero and goes by what is chosen, so the
  // chair is selected again after the hero.
  room.Items.SelectItem(room.Items.FindItem(ear.Handles[1]));
  ear.Take();
  Tell(ToRoomMessage_InteractItem{});
  const auto actor = room.Actors.FindActor(hero);
  // The hero first walks from (5, 9) to the tile before the chair, and only then enters. The last
  // 0 in each entry is the chair's handle.
  EXPECT_EQ(Wait(4), Format("{0} Enter 0;{0} Doing 0;", hero));
  // The row's Height of 1 is counted in tiles, so he sits one tile interval above the floor.
  EXPECT_NEAR(actor->go->Position().y, room.Grid.TileInterval(), 1e-4f);
  EXPECT_EQ(actor->angle, 360);
  EXPECT_TRUE(Item(1).IsInteracting());
  // After the row's Time of 2 seconds he gets up, and the end is told with -1 because he no longer
  // uses anything.
  EXPECT_EQ(Wait(5), Format("{0} Exit 0;{0} End -1;", hero));
  EXPECT_EQ(main.Played(), "creak");
  // He is put back on the tile before the chair, (5, 6), which is side 0 of a piece one tile deep
  // at (5, 5).
  EXPECT_EQ(actor->at, (AStar::Coordinate{5, 6}));
  EXPECT_EQ(actor->go->Position().y, 0);
  EXPECT_FALSE(Item(1).IsInteracting());
}

TEST_F(RoomTest, WhoSitsGetsUpWhenHisChairIsTakenAway) {
  Load({{1, "Chair", 5, 5}});
  const int32_t hero = AddActor(5, 6);
  // Standing right before the chair is enough: he sits down without being told, although strolling
  // is switched off.
  EXPECT_EQ(Wait(4), Format("{0} Enter 0;{0} Doing 0;", hero));
  Tell(ToRoomMessage_RemoveItem{{ear.Handles[1]}});
  const auto actor = room.Actors.FindActor(hero);
  // Taking the chair must leave its user behind, standing again and back on the floor instead of
  // at the height of the seat.
  ASSERT_TRUE(actor->go);
  EXPECT_EQ(actor->state, ActorState::Stand);
  EXPECT_EQ(actor->go->Position().y, 0);
}

TEST_F(RoomTest, HeroesWalkAroundFurnitureAndTalk) {
  Load({{1, "Shelf", 5, 5}});
  const int32_t ann = AddActor(6, 4), bob = AddActor(12, 12);
  // The shelf covers (6, 5), so this walk is refused at once, while (6, 6) behind it can be
  // reached by going round.
  EXPECT_FALSE(room.Actors.MoveActor(*room.Actors.FindActor(ann), {6, 5}, false));
  ear.HearsSteps = true;
  EXPECT_TRUE(room.Actors.MoveActor(*room.Actors.FindActor(ann), {6, 6}, false));
  const std::string way = Wait(4);
  // Searching from both ends finds the same spot, so only one step of the whole way is marked as
  // the first.
  EXPECT_EQ(way.find("first"), way.rfind("first"));
  EXPECT_EQ(way.find(" 6,5"), std::string::npos);
  EXPECT_TRUE(way.ends_with(Format("{0} 6,6 arrived;", ann))) << way;

  // Where a piece is put, one steps aside.
  Tell(ToRoomMessage_AddItem{.MappingKey = 2, .ItemName = "Box", .X = 12, .Y = 12});
  // The box takes the tile under his feet, and he moves to the nearest free one, here one row
  // further.
  EXPECT_EQ(room.Actors.FindActor(bob)->at, (AStar::Coordinate{12, 13}));
  ear.HearsSteps = false;
  room.Actors.MoveActor(*room.Actors.FindActor(ann), {11, 14}, false);
  EXPECT_EQ(Wait(8), Format("{0} talks with {1};", bob, ann));
  // Angles count from 0 towards growing y and 90 towards growing x. From (12, 13) to Ann at (11,
  // 14) is one back in x and one on in y, which makes 315.
  EXPECT_EQ(room.Actors.FindActor(bob)->angle, 135 + 180);
}

TEST_F(RoomTest, AnewFloorIsLookedAtAndTakenBack) {
  Load({});
  const Vector3 oak{1, .5f, 0}, slate{0, 0, 1};
  EXPECT_EQ(Floor(), oak);
  Tell(ToRoomMessage_ChangeSurface{"Slate", true});
  // While a surface is only being tried, pieces can't be selected; taking it back allows it again.
  EXPECT_FALSE(room.Can.enableItemSelect);
  Wait(1);
  EXPECT_EQ(Floor(), slate);
  // One that comes late doesn't lie on what was put back.
  Tell(ToRoomMessage_ChangeSurface{"Slate", true}, ToRoomMessage_RevertSurface{"Slate"});
  Wait(1);
  EXPECT_EQ(Floor(), oak);
  EXPECT_TRUE(room.Can.enableItemSelect);
}

TEST_F(RoomTest, WhatIsTakenFromAStandDoesNotComeLater) {
  Load({{1, "Stand", 5, 5}});
  const auto hung = [&] { return Item(1).FindTransform("attach_weapon")->Children().size(); };
  const ToRoomMessage_AttachObjectToItem attach{ear.Handles[1], "actor/attachment/weapon|sword", "attach_weapon"};
  Tell(attach);
  Wait(1);
  EXPECT_EQ(hung(), 1u);
  // One sword already hangs there and a second is on its way. Detaching must remove the first and
  // also call off the second, or the count would be 1 again.
  Tell(attach, ToRoomMessage_DetachObjectFromItem{ear.Handles[1], "attach_weapon"});
  Wait(1);
  EXPECT_EQ(hung(), 0u);
}

TEST_F(RoomTest, OutsideItGetsDark) {
  DateTime now(2024, 3, 1, 16, 59, 58);
  // The room asks this for the time, so the test moves the clock by setting the variable; it
  // doesn't run on by itself.
  customizer.LocalTime = [&] { return now; };
  Load({}, ToRoomMessage_Load::kYard);
  EXPECT_EQ(room.Grid.tileCountX, 32);
  EXPECT_TRUE(engine::Scenes::Find("day"));
  now = DateTime(2024, 3, 1, 17, 0, 0);
  // The new scene is exchanged behind a fade: first dark, then bright, with the day scene gone and
  // the sunset there.
  EXPECT_EQ(Wait(3), "dark;bright;");
  EXPECT_FALSE(engine::Scenes::Find("day"));
  EXPECT_TRUE(engine::Scenes::Find("sunset"));
  // Going back indoors must take the outdoor scene down as well.
  Load({});
  EXPECT_FALSE(engine::Scenes::Find("sunset"));

  // Each hour from 5 on is the first of its slot, so 17 is sunset already, and 4 shows that the
  // night lasts past midnight until 5.
  const std::pair<int, Timeslot> hours[] = {
      {4, Timeslot::Night}, {5, Timeslot::Sunrise}, {8, Timeslot::Day}, {17, Timeslot::Sunset}, {20, Timeslot::Night}};
  for (const auto& [hour, slot] : hours) EXPECT_EQ(TimeslotAt(DateTime(2024, 3, 1, hour, 0, 0)), slot) << hour;
}

}  // namespace
