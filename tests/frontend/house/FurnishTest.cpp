// A house is furnished, by touches of what one sees.
#include <algorithm>

#include "client/Account/FamilyInfo.h"
#include "client/Account/FurnitureInventory.h"
#include "engine/Drawing/Camera.h"
#include "engine/Ui/Touch.h"
#include "frontend/house/RoomManager.h"
#include "frontend/windows/UIGlobal.h"
#include "tests/support/Start.h"

using engine::Scene::Find, engine::Vector2, engine::Vector3;
namespace Touches = engine::Touches;

namespace {

struct FurnishTest : Tests::Start {
  static constexpr int32_t kBed = 2;
  ClientLib::Family::FurnitureInventory& inventory = *client.FamilyData->FurnitureInven;

  static Ptr<engine::GameObject> InHouse(std::string_view name) {
    const auto house = Find("House");
    return house ? house->Find(name) : nullptr;
  }
  static Vector2 Seen(Vector3 place) { return engine::Camera::Find("RoomCamera")->ToUi(place); }
  static Vector2 Bed() { return Seen(InHouse("bed")->Position() + Vector3{0, .5f, 0}); }  // its blanket
  void AwaitCamera() {
    Vector3 before;
    Until("rest of the camera", [&] {
      const Vector3 now = engine::Camera::Find("RoomCamera")->Object().Position();
      return (std::exchange(before, now) - now).Length() < .001f;
    });
  }
  // One of the ring's buttons.
  void Command(std::string_view name) {
    Until(name, [&] {
      const auto command = Shown("BarrackRingCommand") ? Find("BarrackRingCommand")->Find(name) : nullptr;
      return command && command->IsActiveInTree() && Touches::Click(*command->At("Btn")).empty();
    });
  }
  void Drag(Vector2 from, Func<Vector2()> to) {
    Touches::Begin(from);
    Run(.2);
    Touches::Move(to());
    Run(.15);
    Touches::End();
    Run(.1);
  }
  void Drag(Vector3 to) {
    AwaitCamera();
    // The camera has followed the hero, and one of the ring's buttons covers the bed: the room is drawn along.
    if (Touches::Under(Bed())) Drag({}, [] { return Bed() * -1.f; });
    Drag(Bed(), [&] { return Seen(to); });
  }
  void TouchBed() {
    AwaitCamera();
    Until("ring", [&] {
      if (Shown("BarrackRingCommand")) return true;
      if (Touches::Under(Bed())) return false;  // below a screen, until the camera has followed the hero
      Touches::Begin(Bed());
      Run(.05);
      Touches::End();
      Run(.1);
      return false;
    });
  }
};

TEST_F(FurnishTest, ABedIsBoughtMovedSleptInAndTakenBack) {
  Download(), Login(), Found(), MakeHero(), GoHome();

  // It is for sale only where nothing stands in its way.
  Click("Shop");
  Click("House");
  Click("Oak bed");
  Click("Buy and place");
  Until("bed", [] { return InHouse("bed") && Shown("OK_Buy"); });
  Drag(InHouse("table")->Position());
  EXPECT_FALSE(Shown("OK_Buy"));
  Drag({2, 0, 4});
  Command("OK_Buy");
  Click("Buy", "Bonus TP");
  Until("bed of the family", [&] { return inventory.GetCount(kBed) == 1 && inventory.GetListByClassId(kBed)[0]->IsInBarrack(); });
  const auto& bed = *inventory.GetListByClassId(kBed)[0];
  Until("way out of the shop", [] {
    if (Shown("BarrackMain_New")) return true;
    UIGlobal::CloseTopUI();
    return false;
  });

  const float before = bed.X;
  TouchBed();
  Command("Edit");
  // The room may still be busy with what came before, and lifts the bed first.
  const float place = InHouse("bed")->Position().x;
  Until("bed elsewhere", [&] {
    if (InHouse("bed")->Position().x != place) return true;
    Drag({4, 0, 1});
    return false;
  });
  Command("OK");
  Until("its new place", [&] { return bed.X != before && !Shown("BarrackRingCommand"); });

  const auto isUsed = [] {
    const auto room = Find("House")->GetComponent<RoomManager>();
    return std::ranges::any_of(room->Items.All(), [](const auto& item) { return item->name == "OakBed" && item->IsInteracting(); });
  };
  TouchBed();
  // An actor who is busy doesn't hear it the first time.
  Until("sleeper", [&] {
    if (Shown("BarrackRingCommand")) Command("Interact");
    return isUsed();
  });
  Until("end of the night", [&] { return !isUsed(); });

  // Who clears up doesn't sleep.
  Click("Furniture");
  Until("store", [] { return static_cast<bool>(Shown("BarrackFurnitureInventory")); });
  TouchBed();
  EXPECT_FALSE(Find("BarrackRingCommand")->Find("Interact")->IsActiveInTree());
  Command("Collect");
  Until("free room", [&] { return !bed.IsInBarrack() && !InHouse("bed"); });
}

}  // namespace
