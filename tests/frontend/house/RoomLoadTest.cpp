// What the family's furniture makes of its rooms.
#include "base/Format.h"
#include "client/Account/FamilyInfo.h"
#include "engine/Assets/Scenes.h"
#include "frontend/house/RoomLoad.h"
#include "frontend/house/RoomResources.h"
#include "services/WebGameService/Furniture.h"
#include "tests/support/Game.h"
#include "tests/support/Screens.h"

namespace {

struct RoomLoadTest : Tests::Screens {
  RoomLoadTest() {
    tables.Add(
        R"(<idspace id="Furniture"><class ClassId="1" ClassName="Bed" Place="Indoor"/><class ClassId="2" ClassName="Field" Place="Outdoor"/>
      <class ClassId="3" ClassName="Oak" class_group="Floor" Place="Indoor" Surface="true"/></idspace>)");
    tables.Add(R"(<idspace id="Furniture_Level"/>)");
    tables.Add(R"(<idspace id="CustomizeRoomSurface"><class ClassId="1" ClassName="Oak" Floor="Terrace"/></idspace>)");
  }
  ~RoomLoadTest() override { client.FamilyData->FurnitureInven->Clear(); }

  // Each as class id and place code.
  Str Look(std::initializer_list<std::pair<int32_t, int32_t>> furniture, int32_t room) {
    Seq<WebGameService::Contracts::BarrackFurniture> pieces{empty};
    for (const auto& [id, place] : furniture) {
      auto& piece = pieces.Add({});
      // The piece is already in the list when its size is read, so guids count from 1. They come
      // back as the number after each name.
      piece.Guid = pieces.size();
      piece.ClassId = id, piece.Place = place, piece.Location = "barrack";
    }
    client.FamilyData->FurnitureInven->Load(client, pieces);
    const ToRoomMessage_Load load = MakeRoomLoad(client.FamilyData->FurnitureInven->GetListToBarrack(), room);
    Str look = Format("{0} {1}:", load.FloorName, load.FloorTileName);
    for (const auto& item : load.Items) look = Format("{0} {1}{2}@{3}", look, item.ItemName, item.MappingKey, item.wall);
    return look;
  }
};

TEST_F(RoomLoadTest, EachRoomHasWhatItsCodesSay) {
  // A place code is ten times the room plus the wall, with -1 for the floor: 9, 10 and 11 are the
  // floor and both walls of room 1, and 199 and 201 lie around the yard's 200. The seventh piece
  // is a surface, so it names the floor of room 1 instead of standing there as an item.
  const auto all = {std::pair{1, -1}, {1, 0}, {1, 1}, {1, 9}, {1, 10}, {1, 11}, {3, 9}, {2, 199}, {2, 201}};
  EXPECT_EQ(Look(all, 0), "Floor_Basic FloorTile_000: Bed1@-1 Bed2@0 Bed3@1");
  EXPECT_EQ(Look(all, 1), "Terrace Oak: Bed4@-1 Bed5@0 Bed6@1");
  EXPECT_EQ(Look(all, ToRoomMessage_Load::kYard), " : Field8@-1 Field9@1");
}

struct YardTest : Tests::Game {
  YardTest() : Game(false, true) {}
};

TEST_F(YardTest, GoesWithWhoLeavesWhileItLoads) {
  constexpr const char* kScene = "farm_day";
  for (const bool isLeft : {false, true}) {
    RoomResources resources;
    resources.LoadScene("room_yard/day", kScene);
    resources.Step();
    // Leaving falls between the request and the end of the load. The scene must then not turn up
    // afterwards, when nobody would take it down.
    if (isLeft) resources.Clear();
    play->Run(1);
    EXPECT_EQ(engine::Scenes::IsLoaded(kScene), !isLeft);
    resources.Step();
    // Clearing has to work a second time too, for the round that has already left. Unloading takes
    // some frames, hence the short run before the last check.
    resources.Clear();
    play->Run(.2);
    EXPECT_FALSE(engine::Scenes::IsLoaded(kScene));
  }
}

}  // namespace
