#include <algorithm>
#include <filesystem>

#include "client/World/FieldObject.h"
#include "engine/Drawing/Camera.h"
#include "engine/Sound/Mixer.h"
#include "frontend/field/FieldObjectGenerator.h"
#include "services/WebGameService/AllRecords.h"
#include "tests/support/Game.h"
#include "tests/support/MainScene.h"

using namespace engine;

namespace {

struct MeadowTest : Tests::Game {
  Tests::MainScene main;

  MeadowTest() : Game(true) {
    using namespace WebGameService::Contracts;
    play.Service->On<GetGuildJoinMembers>([](auto&, const GetGuildJoinMembers&) {
      return Seq<Models::GuildJoinMember>{{"Ann", DateTime(2024, 3, 1)}, {"Bob", DateTime(2024, 3, 2)}};
    });
  }
  static Vector3 PlaceOf(const ClientLib::FieldObject& fo) {
    return {static_cast<float>(fo.Position().X), 0, static_cast<float>(fo.Position().Y)};
  }
  static bool IsPlaying(const Agent& agent, const char* state) {
    const auto moves = agent.actor ? agent.actor->ModelController() : nullptr;
    return moves && moves->IsPlaying(Sym(state));
  }
  static const Mixer::Played* Blow() {
    const auto blow = std::ranges::find(Mixer::History(), "hit", &Mixer::Played::Name);
    return blow == Mixer::History().end() ? nullptr : &*blow;
  }
  // How many pixels around a point of the scene have such a colour.
  static int Count(Picture& picture, Vector3 place, float reach, bool (*is)(int red, int green, int blue)) {
    const Vector3 at = Camera::Main()->ToShares(place);
    const int size = static_cast<int>(reach * static_cast<float>(picture.Height())), x = static_cast<int>(at.x * picture.Width()),
              y = static_cast<int>((1 - at.y) * picture.Height());
    int count = 0;
    for (int row = std::max(0, y - size); row < std::min(picture.Height(), y + size); ++row)
      for (int column = std::max(0, x - size); column < std::min(picture.Width(), x + size); ++column) {
        const uint32_t pixel = picture.Pixels()[row * picture.Width() + column];
        count += is(pixel & 255, pixel >> 8 & 255, pixel >> 16 & 255);
      }
    return count;
  }
};

TEST_F(MeadowTest, TheHeroStrikesTheWolfUnderAScreen) {
  const int32_t wolf = play->FindMonster("Wolf");
  const int32_t hero = client.Player->Handle;
  Mixer::ForgetHistory();

  // Figures are where the zone has them and do what it says.
  bool hasRun = false, hasStruck = false, wasBitten = false, isPictured = false;
  OnFrame = [&] {
    const auto seen = FieldObjectGenerator::GetAgent(hero), enemy = FieldObjectGenerator::GetAgent(wolf);
    if (!enemy || !client.GetFieldObject(wolf)) return;
    EXPECT_LT((seen->Position() * Vector3{1, 0, 1} - PlaceOf(*client.Player)).Length(), .01f);
    hasRun |= IsPlaying(*seen, "arun");
    hasStruck |= IsPlaying(*seen, "cast") || IsPlaying(*seen, "Hit");  // his first skill may be all it takes
    wasBitten |= IsPlaying(*enemy, "Bite");
    if (isPictured || !Blow()) return;
    isPictured = true;
    for (const Vector2 size : {Vector2{1280, 720}, {1920, 1080}, {2400, 1080}}) {
      const auto picture = TakePicture(size);
      picture->Save(Format("{0}/meadow_{1}x{2}.png", std::filesystem::temp_directory_path().c_str(), size.x, size.y));
      const Vector3 middle = seen->Position() + Vector3{0, .6f, 0};
      EXPECT_GT(Count(*picture, middle, .06f, [](int red, int green, int blue) { return red > green + 40 && red > blue + 40; }), 50)
          << "The hero's skin and trousers are red";
      EXPECT_GT(Count(*picture, middle, .5f, [](int red, int green, int blue) { return green > red + 30 && green > blue + 60; }),
                picture->Width() * picture->Height() / 8)
          << "The meadow is green";
    }
  };
  play->Fight(wolf);
  EXPECT_TRUE(hasRun && hasStruck && wasBitten && isPictured) << hasRun << hasStruck << wasBitten << isPictured;
  ASSERT_TRUE(Blow());
  EXPECT_LT((Blow()->Place - PlaceOf(*client.Player)).Length(), 5);
  OnFrame = {};

  const auto screen = Show("GuildJoinWait");
  play->AwaitServices();
  play->Frame();
  EXPECT_NE(screen.Look().find("Ann"), std::string::npos);
  TakePicture({1280, 720})->Save(Format("{0}/meadow_screen.png", std::filesystem::temp_directory_path().c_str()));
  screen.Row("Ann").Click("Accept");
  EXPECT_NE(popups.Take().find("Ann"), std::string::npos);
}

}  // namespace
