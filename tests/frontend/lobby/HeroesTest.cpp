// The way of a family's first heroes: made, met in the lobby, parted from and kept, and into the field.
#include "client/Account/CharacterInventory.h"
#include "client/Account/FamilyInfo.h"
#include "client/World/FieldObject.h"
#include "engine/Drawing/Camera.h"
#include "engine/Drawing/Light.h"
#include "engine/Ui/Touch.h"
#include "frontend/actors/Actor.h"
#include "frontend/shell/GameManager.h"
#include "tests/support/ActorScene.h"
#include "tests/support/Start.h"

using engine::Scene::Find;

namespace {

struct HeroesTest : Tests::Start {
  engine::GameObject& Figure(std::string_view slot) {
    Ptr<engine::GameObject> figure;
    Until("figure", [&] {
      const auto room = Find("House");
      figure = room ? room->Find(slot) : nullptr;
      return figure && !figure->GetComponent<Actor>()->IsInLoadingOperation();
    });
    return *figure;
  }
  std::string Wears(std::string_view slot) { return Tests::MeshesOf(*Figure(slot).GetComponent<Actor>()); }
  // As a finger would, once he has come out from behind the screens.
  void Touch(std::string_view slot) {
    engine::Vector2 place;
    Until("free sight", [&] {
      const engine::Vector3 middle = Figure(slot).Position() + engine::Vector3{0, .8f, 0};
      const auto camera = engine::Camera::Find("RoomCamera");
      place = camera->ToUi(middle);
      return camera->Sees(middle) && !engine::Touches::Under(place);
    });
    engine::Touches::Begin(place);
    engine::Scene::RunFrame(.05f);
    engine::Touches::End();
    engine::Scene::RunFrame(.05f);
  }
};

TEST_F(HeroesTest, AreMadeMetAndChosen) {
  Download(), Login(), Found();

  // She sets out as soon as she has a name.
  Click("Warrior");
  Until("job", [] { return Sees("Recruit"); });
  Click("Next");
  Click("Long");
  Click("Next");
  Write("input_Name", "Ann");
  Click("Begin");
  Until("refusal", [] { return Sees("This name is too short: 4 letters or more, please."); });
  Write("input_Name", "Anna");
  Click("Begin");
  Until("field", [this] { return client.Player && !!Shown("MainCam"); });
  EXPECT_EQ(client.Player->Name, "Anna");
  EXPECT_NE(client.Player->Customize.view().find("hair_f_long"), std::string_view::npos);

  GameManager::AskToReturnBarrack();
  Click("Go home");
  Until("card", [] { return Shown("UIWindow_BarrackMain") && Sees("Anna") && Sees("Lv.1"); });
  EXPECT_NE(Wears("0").find("hair_long"), std::string::npos);

  // Going back asks.
  Back();
  Until("question", [] { return Sees("Log out"); });
  Click("No");
  EXPECT_FALSE(Sees("Log out"));

  // A second one.
  const engine::Color sun = engine::Surroundings::Now.Sun;
  Click("CharacterListOpenButton");
  Click("Btn_Create");
  Click("Scout");
  Click("Next");
  Click("male");
  Click("Curly");
  Click("Next");
  Write("input_Name", "Robin");
  Click("Begin");
  Until("second card", [] { return Shown("UIWindow_BarrackMain") && Sees("Robin"); });
  EXPECT_EQ(engine::Surroundings::Now.Sun, sun) << "the room is lit as before";
  EXPECT_NE(Wears("1").find("hair_curly"), std::string::npos);

  // He is to go without his sword, and stays.
  Click("CharacterListOpenButton");
  Click("Robin");
  Click("Delete");
  Click("OK", "Take off all");
  client.FamilyData->Chars->GetOrDefault(1)->EquippedItemInventory = {};
  Click("Delete");
  Click("Delete");
  Until("countdown", [] { return Sees("This hero will be deleted soon."); });
  EXPECT_TRUE(client.FamilyData->Chars->GetOrDefault(1)->Deleted);
  Click("Keep");
  Until("change of mind", [] { return !Sees("This hero will be deleted soon."); });

  Click("Play");
  Until("field", [this] { return client.Player && !!Shown("MainCam"); });
  EXPECT_EQ(client.Player->Name, "Robin");
}

}  // namespace
