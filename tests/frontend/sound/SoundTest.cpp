#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <regex>

#include "base/ProjectDir.h"
#include "engine/Assets/Bundles.h"
#include "engine/Log.h"
#include "engine/Sound/Mixer.h"
#include "frontend/session/Options.h"
#include "frontend/sound/BankLoader.h"
#include "frontend/sound/EnvironmentSounds.h"
#include "frontend/sound/RuntimeManager.h"
#include "frontend/sound/SoundManager.h"
#include "tests/support/MainScene.h"
#include "tests/support/Tables.h"

namespace {

using engine::Mixer::Bus;
namespace RuntimeManager = PELBRINZelkor::RuntimeManager;

struct SoundTest : testing::Test {
  Tests::Tables tables{R"(<idspace id="Sound"><class ClassId="1" ClassName="click" SoundName="button_click_big" Volume="0.5" Bus="ui"/>
                            <class ClassId="2" ClassName="broken"/>
                            <category name="Ambient"><class ClassId="3" ClassName="river" SoundName="stream" Near="2" Far="20"/></category></idspace>)",
                       R"(<idspace id="Voice">
                            <category name="Title"><class ClassId="1" ClassName="call" Prefix="v_" RandomVoices="{ann,bob}"/></category>
                            <category name="Talk"><class ClassId="2" ClassName="hello" Voice="v_{0}"/>
                              <class ClassId="3" ClassName="known" Voice="v_known"/></category></idspace>)",
                       R"(<idspace id="SoundBank"><class ClassId="1" ClassName="v_ann" BankNames="{Voice_A}"/>
                            <class ClassId="2" ClassName="v_bob" BankNames="{Voice_A,Voice_B}"/>
                            <class ClassId="3" ClassName="v_known"/></idspace>)",
                       R"(<idspace id="MusicPlayList">
                            <category name="field"><class ClassId="1" ClassName="field"/><class ClassId="2" ClassName="f1" MusicName="meadow" Volume="50"/>
                              <class ClassId="3" ClassName="f2" MusicName="town"/></category>
                            <category name="mixed"><class ClassId="11" ClassName="mixed" Random="true"/><class ClassId="12" ClassName="m1" MusicName="a"/>
                              <class ClassId="13" ClassName="m2" MusicName="b"/><class ClassId="14" ClassName="m3" MusicName="c"/></category>
                            <category name="boss"><class ClassId="21" ClassName="b1" MusicName="boss"/></category></idspace>)"};
  Tests::MainScene main;
};

TEST_F(SoundTest, PlaysByTheTablesNames) {
  const int32_t click = SOUND::PlayPelbrinSound("click", {1, 0, 0}, 0.5f);
  EXPECT_GT(click, 0);
  EXPECT_EQ(engine::Mixer::History().back().Volume, 0.25f);
  EXPECT_EQ(SOUND::PlayPelbrinSound("broken"), -1);
  EXPECT_EQ(RuntimeManager::PlayOneShot("event:/none", RuntimeManager::kAllListeners, {}), -1);
  main.Run(2);
  EXPECT_FALSE(RuntimeManager::IsPlaying(click));
  EXPECT_EQ(main.Played(), "button_click_big");
}

// A name that no row has is never heard, and nobody notices.
TEST(SoundNames, OfTheSourcesStandInTheTable) {
  const auto read = [](const std::filesystem::path& path) {
    std::ifstream in(path);
    return std::string(std::istreambuf_iterator<char>(in), {});
  };
  const std::filesystem::path root = ProjectDir;
  const std::string rows = read(root / "content/clientlib/load_when_boot/ies/Sound.xml");
  const std::regex call(R"re(PlayPelbrinSound\("([^"]+)")re");
  for (const auto& entry : std::filesystem::recursive_directory_iterator(root / "src/frontend")) {
    const std::string text = entry.path().extension() == ".cpp" ? read(entry.path()) : "";
    for (std::sregex_iterator it(text.begin(), text.end(), call), end; it != end; ++it)
      EXPECT_NE(rows.find("ClassName=\"" + (*it)[1].str() + "\""), std::string::npos) << (*it)[1] << " in " << entry.path();
  }
}

TEST_F(SoundTest, BusesFollowTheOptions) {
  OptionUseSoundUI(0);
  OptionVolumeMusic(0.3f);
  SOUND::Init();
  main.Run(0.1f);
  EXPECT_EQ(Bus("bus:/ui"), 0);
  EXPECT_EQ(Bus("bus:/bgm"), 0.3f);
  SOUND::SetMuteUI(false);
  SOUND::ChangeUIVolume(0.7f);
  main.Run(0.1f);
  EXPECT_EQ(Bus("bus:/ui"), 0.7f);
  OptionUseSoundUI(1);
  OptionVolumeMusic(1);
}

TEST_F(SoundTest, AVoiceWaitsForItsBanksAndFollowsTheListener) {
  engine::GameObject& ears = engine::GameObject::Create("ears");
  ears.Position({5, 0, 0});
  RuntimeManager::SetListenerLocation(1, ears);

  EXPECT_EQ(SOUND::PlaySystemVoice("hello", 1, {"bob"}), -2);
  EXPECT_TRUE(SOUND::IsPlayingSystemVoice("hello"));
  EXPECT_EQ(SOUND::PlaySystemVoice("call"), -2);  // takes its place
  EXPECT_FALSE(SOUND::IsPlayingSystemVoice("hello"));
  main.Run(0.5f);
  const std::string played = main.Played();
  EXPECT_TRUE(played == "v_ann" || played == "v_bob") << played;
  EXPECT_TRUE(SOUND::IsPlayingSystemVoice("call"));
  main.Run(10);
  EXPECT_FALSE(SOUND::IsPlayingSystemVoice("call"));

  EXPECT_EQ(SOUND::PlaySystemVoice("hello", 1, {"nobody"}), -1);
  EXPECT_EQ(SOUND::PlaySystemVoice("hello", 1, Seq<Str>{}), -1);  // the name needs an argument
  // Without banks to wait for it is tried at once.
  EXPECT_EQ(SOUND::PlaySystemVoice("known"), -1);
  engine::Mixer::Forget(1);
  ears.Destroy();
}

TEST_F(SoundTest, BanksShareTheirEvents) {
  engine::Asset bank;
  const auto load = [&](const char* name, const char* text) {
    bank.Name = name;
    bank.Bytes = text;
    RuntimeManager::LoadBank(bank);
  };
  load("One", "event:/se/hit bus:/se 1\nsnapshot:/pause bus:/bgm 0.5");
  load("Two", "event:/other/hit bus:/se 2\n");
  EXPECT_EQ(RuntimeManager::GetAllEventList().At("hit").bankName, "One|Two");
  EXPECT_EQ(RuntimeManager::GetEventDescription("hit")->Path, "event:/se/hit");
  RuntimeManager::UnloadBank("One");
  EXPECT_TRUE(RuntimeManager::GetEventDescription("hit"));
  RuntimeManager::UnloadBank("Two");
  EXPECT_FALSE(RuntimeManager::GetEventDescription("hit"));
  EXPECT_THROW(load("Three", "event:/se/x bus:/se long"), Error);
  EXPECT_FALSE(RuntimeManager::HasBankLoaded("Three"));

  RuntimeManager::PlaySnapshot("pause");
  EXPECT_TRUE(RuntimeManager::IsPlayingSnapshot("pause"));
  RuntimeManager::StopSnapshot("pause");
  EXPECT_FALSE(RuntimeManager::IsPlayingSnapshot("pause"));
}

TEST_F(SoundTest, MusicGoesFromTrackToTrackAndGivesWayToHigherLayers) {
  SOUND::PlayPelbrinMusicGroup(0, "field");
  main.Run(0.5f);
  EXPECT_EQ(engine::Mixer::History().back().Volume, 0.5f);
  EXPECT_EQ(main.Played(), "meadow");
  SOUND::PlayPelbrinMusicGroup(0, "field");  // goes on
  main.Run(20);
  EXPECT_EQ(main.Played(), "");

  SOUND::PlayPelbrinMusicGroup(2, "boss");
  SOUND::PlayPelbrinMusicGroup(1, "mixed");  // has to wait
  main.Run(1);
  EXPECT_EQ(main.Played(), "boss");
  SOUND::StopPelbrinMusicGroup(2);
  main.Run(1);
  EXPECT_EQ(main.Played().size(), 1u);
  SOUND::StopPelbrinMusicGroup(1);
  EXPECT_EQ(main.Played(), "meadow");
  main.Run(0.1f);
  const int32_t meadow = static_cast<int32_t>(std::lround(RuntimeManager::GetEventDescription("meadow")->Seconds));
  main.Run(static_cast<float>(meadow - 22));
  EXPECT_EQ(main.Played(), "");
  main.Run(5);  // it went on where it had stopped
  EXPECT_EQ(main.Played(), "town");
  EXPECT_FALSE(RuntimeManager::HasBankLoaded("bgm_boss"));  // nobody needs it any more
}

TEST_F(SoundTest, ShuffledGroupsPlayEachTrackOnce) {
  SOUND::PlayPelbrinMusicGroup(0, "mixed");
  main.Run(0.5f);
  std::string tracks = main.Played();
  for (int i = 0; i < 2; ++i) {
    SOUND::PlayPelbrinMusicGroupNext(0);
    main.Run(0.5f);
    tracks += main.Played();
  }
  std::sort(tracks.begin(), tracks.end());
  EXPECT_EQ(tracks, "abc");
}

TEST_F(SoundTest, AmbientSoundsLastAsLongAsTheMap) {
  tables.Add(R"x(<idspace id="mapsound_hill"><class ClassId="1" ClassName="a" SoundName="stream" Position="(3,0,4)" Volume="0.8"/>
                  <class ClassId="2" ClassName="b" SoundName="stream"/></idspace>)x");
  auto& sounds = EnvironmentSoundManager::instance();
  sounds.Load("mapsound_hill");
  ASSERT_EQ(engine::Mixer::History().size(), 2u);
  EXPECT_EQ(engine::Mixer::History()[0].Place, (engine::Vector3{3, 0, 4}));
  EXPECT_EQ(engine::Mixer::History()[1].Volume, 0);
  main.Run(60);
  main.Played();

  engine::GameObject& stream = sounds.Object().Children()[0].operator*();
  const Str name = stream.Name;
  stream.Active(false);
  stream.Active(true);
  EXPECT_EQ(main.Played(), "stream");
  sounds.Load("mapsound_hill");
  EXPECT_NE(sounds.Object().Children()[0]->Name, name);  // numbers go on
  sounds.Clear();
  EXPECT_TRUE(sounds.Object().Children().empty());
}

}  // namespace
