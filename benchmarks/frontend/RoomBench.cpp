/*
 * Times a room as it is furnished, as one piece is dragged among others, and as camera, pieces and
 * people take a step. These three share Furnished, which sets up a room without any screens.
 * FollowCamera turns this round: it opens the screens, makes no room, and sends them the messages
 * of a room itself.
 */
#include <benchmark/benchmark.h>

#include "client/Account/FamilyInfo.h"
#include "client/Account/FurnitureInventory.h"
#include "frontend/house/RoomManager.h"
#include "frontend/house/RoomMessages.h"
#include "frontend/windows/UIEvents.h"
#include "frontend/windows/UIGlobal.h"
#include "services/WebGameService/Furniture.h"
#include "tests/support/Play.h"

namespace {

struct Furnished {
  engine::GameObject& House = engine::GameObject::Create("House");
  RoomManager& Room = House.AddComponent<RoomManager>();
  Furnished() { Room.ChangeTileCount(21, 21, 1); }
  ~Furnished() { House.Destroy(); }

  // Two tiles apart, without models.
  void Put(int32_t count) {
    Room.Items.isLoading = true;
    // Nine stand in a row: piece 0 at (2, 2), piece 8 at (18, 2), piece 9 at (2, 4) and piece 49
    // at (10, 12), all within the 21 by 21 tiles.
    for (int32_t i = 0; i < count; ++i) Room.Items.AddItem("Chair", {.x = 2 + i % 9 * 2, .y = 2 + i / 9 * 2}, false);
    Room.Items.isLoading = false;
    // Called once for the whole lot, after isLoading is off again.
    Room.Items.UpdateFloorTilesState();
  }
};

void FurnishRoom(benchmark::State& state) {
  Furnished house;
  for (auto _ : state) {
    house.Put(50);
    state.PauseTiming();
    // Untimed, so that each pass furnishes an empty room.
    house.Room.Items.ClearItems();
    state.ResumeTiming();
  }
}
BENCHMARK(FurnishRoom)->Unit(benchmark::kMicrosecond);

// To the next tile and back, among 50.
void DragFurniture(benchmark::State& state) {
  Furnished house;
  house.Put(50);
  RoomItems& items = house.Room.Items;
  items.AddItem("Bed", {.width = 3, .depth = 5, .x = 9, .y = 14}, true);
  items.ChangeItem(*items.Current(), {}, {});
  items.Dragged(true);
  int32_t x = 0;
  // x turns to 1, then 0, and so on: the bed goes to 10, back to 9, and every call is a real move.
  for (auto _ : state) items.MoveItem(9 + (x ^= 1), 14, -1);
}
BENCHMARK(DragFurniture)->Unit(benchmark::kMicrosecond);

// With 50 pieces and 10 people who go about.
void RunRoomFrame(benchmark::State& state) {
  Furnished house;
  house.Put(50);
  for (int32_t i = 0; i < 10; ++i) house.Room.Actors.AddActor(engine::GameObject::Create("Hero"), -2, -2, 1);
  for (auto _ : state) {
    house.Room.Camera.Tilt(true);
    house.Room.Camera.Step(.016f);
    house.Room.Items.Step(.016f);
    house.Room.Actors.Step(.016f);
  }
}
BENCHMARK(RunRoomFrame)->Unit(benchmark::kMicrosecond);

// What the screens do while the camera moves over 50 pieces, of which 10 are fields with something to take.
void FollowCamera(benchmark::State& state) {
  Tests::Play play;
  constexpr int32_t kChair = 1, kField = 41;
  Seq<WebGameService::Contracts::BarrackFurniture> pieces{empty};
  FromRoomMessage_AddItemList places;
  for (int32_t i = 1; i <= 50; ++i) {
    auto& piece = pieces.Add({});
    piece.Guid = static_cast<uint64_t>(i), piece.ClassId = i % 5 ? kChair : kField, piece.Place = -1;
    piece.Location = "barrack";
    // The screens get a place in two steps, from Guid to a number and from that to a position, so
    // both maps need an entry for each piece.
    places.MappingDic[piece.Guid] = i;
    places.PositionDic[i] = {static_cast<float>(i), 0, 0};
  }
  play->Client.FamilyData->FurnitureInven->Load(play->Client, pieces);
  UIGlobal::OpenWindow("UIWindow_BarrackMain");
  engine::Scene::RunFrame(.016f);
  RoomProxy::FromRoomEvent(places);
  Broadcast(UIEvent_RoomLoadComplete{0});
  for (auto _ : state) RoomProxy::FromRoomEvent(FromRoomMessage_ChangeCamera{});
  engine::Scene::Clear();
  // RoomProxy is reached through static functions, so it is emptied by hand.
  RoomProxy::Clear();
}
BENCHMARK(FollowCamera)->Unit(benchmark::kMicrosecond);

}  // namespace
