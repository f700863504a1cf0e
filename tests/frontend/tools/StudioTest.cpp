// The tools for actors: rows of "ActorPresetList" as they are edited, photographed and checked.
#include <gtest/gtest.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>

#include "base/Format.h"
#include "base/ProjectDir.h"
#include "engine/Application.h"
#include "engine/Assets/Scenes.h"
#include "engine/Device/Files.h"
#include "engine/Device/Window.h"
#include "engine/Log.h"
#include "engine/Ui/Controls.h"
#include "engine/Ui/Pictures.h"
#include "frontend/tools/ActorReference.h"
#include "frontend/tools/Studio.h"
#include "tests/support/MainScene.h"
#include "tests/support/Tables.h"

using namespace engine;

namespace {

struct PresetTest : testing::Test {
  const Str file = Format("{0}/presets{1}.xml", testing::TempDir(), getpid());
  Tests::Tables tables{R"x(<idspace id="ActorPresetList">
    <class ClassId="1" ClassName="Wolf" Root="wolf" Scale="1.2" Attach0="horn" Attach0Pos="(1,0,0)" Effect1="glow" Effect1Fix="true"/>
    <class ClassId="2" ClassName="Cub" Extends="{Wolf}" Scale="0.6" Hair="mane"/>
    <class ClassId="3" ClassName="Boar" Root="boar"/></idspace>)x"};
  IES::IESTable& table = *IES::IESTableManager::GetTable("ActorPresetList");
  EditorActorInfo info;

  PresetTest() { table.FileName = file; }
  ~PresetTest() override { Files::Delete(file); }
  // The row's own values, as they are saved.
  Str Saved(const char* name) {
    EXPECT_TRUE(info.Save());
    const std::string saved(Files::Read(file).view());
    const size_t at = saved.find(Format("ClassName=\"{0}\"", name));
    const size_t from = saved.find(' ', at);
    return Str(saved.substr(from + 1, saved.find("/>", from) - from - 1));
  }
};

TEST_F(PresetTest, OnlyWhatDiffersFromTheParentIsSaved) {
  info.Load(table.TryGet("Cub"));
  EXPECT_EQ(info.Fields().GetString("Root"), "wolf");
  info.Set("Attach0Pos", "(2,0,0)");
  EXPECT_EQ(Saved("Cub"), R"x(Attach0Pos="(2.000,0.000,0.000)" ConvertId="" Extends="{Wolf}" Hair="mane" Scale="0.6")x");
  info.Set("Scale", 1.2);
  info.Set("Skin", 0);
  EXPECT_EQ(Saved("Cub"), R"x(Attach0Pos="(2.000,0.000,0.000)" ConvertId="" Extends="{Wolf}" Hair="mane" Skin="0.0")x");
  // What an effect had is gone with it, and what stays keeps its way to turn.
  info.Load(table.TryGet("Wolf"));
  EXPECT_TRUE(info.Fields().GetBool("Effect1Fix"));
  info.Set("Effect1", "");
  EXPECT_EQ(Saved("Wolf").view().find("Effect1"), std::string_view::npos);
}

TEST_F(PresetTest, ParentsAreChangedAndLeft) {
  info.Load(table.TryGet("Cub"));
  info.SetExtends(*table.TryGet("Boar"), false);
  EXPECT_EQ(Format("{0} {1}", info.Fields().GetString("Root"), info.Fields().GetString("Hair")), "boar mane");
  info.SetExtends(*table.TryGet("Boar"), true);
  EXPECT_EQ(info.Fields().GetString("Hair"), "");
  info.Revert();
  info.ResetExtends(true);
  Saved("Cub");
  EXPECT_FALSE(table.TryGet("Cub")->ContainsKey("Extends"));
  EXPECT_EQ(table.TryGet("Cub")->GetString("Root"), "wolf");
  info.ResetExtends(false);
  info.Load(nullptr);
  EXPECT_FALSE(info.Save());
}

// Beside the others of its file, which stay as they are.
TEST(SavedPreset, StaysInItsFile) {
  const std::filesystem::path folder = Format("{0}/presets{1}", testing::TempDir(), getpid()).c_str();
  std::filesystem::create_directories(folder);
  const Str files[] = {(folder / "1.xml").string(), (folder / "2.xml").string()};
  const char* texts[] = {R"x(<idspace id="ActorPresetList">
  <class ClassId="1" ClassName="Wolf" Root="wolf"/>
</idspace>)x",
                         R"x(<idspace id="ActorPresetList" partial="true">
  <!-- of the hills -->
  <category name="Hills"><class ClassId="2" ClassName="Boar" Root="boar"></class>
    <class ClassId="3" ClassName="Bear" Root="bear" /></category>
</idspace>)x"};
  for (int i = 0; i < 2; ++i) {
    Files::Write(files[i], texts[i]);
    ASSERT_TRUE(IES::IESTableManager::Parse(files[i]));
  }
  EditorActorInfo info;
  for (const char* name : {"Boar", "Bear"}) {
    info.Load(IES::IESTableManager::GetClass("ActorPresetList", name));
    info.Set("Root", "\"pig\"");
    info.Set("Scale", 2);
    EXPECT_TRUE(info.Save());
  }
  EXPECT_EQ(Files::Read(files[0]), texts[0]);
  std::string changed = texts[1];
  constexpr char kChanged[] =
      R"x(ConvertId="" HitDummy="" Is2D="0.0" Offset="(0.000,0.000,0.000)" Root="&quot;pig&quot;" Scale="2.0" ShadowSize="0.5" SoundDummy="")x";
  for (const char* old : {R"(Root="boar")", R"(Root="bear" )"}) changed.replace(changed.find(old), std::string_view(old).size(), kChanged);
  EXPECT_EQ(Files::Read(files[1]), changed);
  IES::IESTableManager::Clear();
  std::filesystem::remove_all(folder);
}

// Read anew when it changes, and as before when it is broken.
TEST(StudioConfig, FollowsItsFile) {
  const std::filesystem::path here = std::filesystem::current_path(),
                              folder = Format("{0}/config{1}", testing::TempDir(), getpid()).c_str();
  std::filesystem::create_directories(folder);
  std::filesystem::current_path(folder);
  auto write = [time = std::filesystem::file_time_type::clock::now()](const char* text) mutable {
    Files::Write("ActorStudioConfig.xml", text);
    std::filesystem::last_write_time("ActorStudioConfig.xml", time += std::chrono::seconds(1));
  };
  write(R"x(<a><Path AnimEvent="here" Skill="s"/><Camera Position="(1,2,3)" FOV="30" SyncScene="true"/><EventType Type="Sound" Title="1"/>
    <EventType Type="Sound" Title="2"/></a>)x");
  const auto& config = ActorStudio::Config::Now();
  EXPECT_EQ(config.Cameras.at(0).position, (Vector3{1, 2, 3}));
  EXPECT_EQ(config.EventTypes.Find("Sound")->get()->GetInt("Title"), 1);
  write("<a><Path");
  EXPECT_EQ(ActorStudio::Config::Now().Cameras.size(), 1u);
  write(R"x(<a><Path AnimEvent="there"/></a>)x");
  ActorStudio::Config::Now();
  EXPECT_EQ(Format("{0} {1}", *config.Paths.Find("AnimEvent"), *config.Paths.Find("Skill")), "there s");
  EXPECT_EQ(config.Cameras.size(), 0u);
  Files::Delete("ActorStudioConfig.xml");
  std::filesystem::current_path(here);
  std::filesystem::remove_all(folder);
}

struct StudioTest : testing::Test {
  Window window{"Test", {640, 360}};
  const Str data = std::exchange(Application::DataPath, Format("{0}/content", ProjectDir)),
            folder = Format("{0}/studio{1}", testing::TempDir(), getpid());
  std::string log;
  Tests::MainScene main;
  StudioTest() {
    Application::Platform = Application::PlatformKind::Editor;
    Log::Sink([this](Log::Severity, std::string_view line) { log += std::string(line) + '\n'; });
  }
  ~StudioTest() override {
    for (const Str& scene : Scenes::Loaded())
      if (scene != "Main") Scenes::Unload(scene);
    main.Run(.2f);
    IES::IESTableManager::Clear();
    Log::Sink(nullptr);
    Application::Platform = Application::PlatformKind::Desktop;
    Application::DataPath = data;
    Files::Delete(folder);
  }
  // The button whose label begins so.
  static void press(std::string_view text) {
    for (const Button* button : Scene::FindAll<Button>())
      for (const Label* label : button->Object().GetComponentsBelow<Label>())
        if (label->Text.view().starts_with(text) && button->IsActive()) return void(Touches::Click(button->Object()));
  }
  static bool sees(std::string_view text) {
    for (const Label* label : Scene::FindAll<Label>())
      if (label->Text == text && label->IsActive()) return true;
    return false;
  }
  void Until(std::string_view line) {
    for (int i = 0; i < 600 && log.find(line) == log.npos; ++i) main.Run(.1f);
    EXPECT_NE(log.find(line), log.npos) << log;
  }
};

TEST_F(StudioTest, TakesAPictureOfEachFellow) {
  Scenes::Load("ActorStudio");
  main.Run(.2f);
  auto& camera = *Scene::FindAll<ActorStudioCaptureScreen>().front();
  camera.basePath = folder, camera.prefix = "fellow_", camera.width = 160, camera.height = 180;
  camera.excludeFilters = {"bow"};
  camera.CaptureTargetActors();
  for (int i = 0; i < 200 && camera.IsRunning(); ++i) main.Run(.1f);
  EXPECT_EQ(Files::Walk(folder), (std::vector<Str>{"fellow_Herbalist.png", "fellow_Shieldbearer.png"})) << log;
  const auto picture = Picture::Load(Format("{0}/fellow_Herbalist.png", folder));
  ASSERT_TRUE(picture);
  EXPECT_EQ(Format("{0}x{1}", picture->Width(), picture->Height()), "160x180");
  EXPECT_EQ(picture->Pixels()[0] >> 24, 0u) << "a corner";
  EXPECT_EQ(picture->Pixels()[90 * 160 + 80] >> 24, 255u) << "the middle of her";
}

TEST_F(StudioTest, ShowsTheRowThatIsEdited) {
  window.Rest();
  Scenes::Load("ActorStudio");
  main.Run(1);
  press("Fellow (");
  main.Run(1);
  ASSERT_TRUE(ActorStudio::actor);
  press("Scale: 1");
  main.Run(.5f);
  EXPECT_TRUE(sees("Scale: 1.05"));
  EXPECT_NE(ActorStudio::edited.Row()->Category(), "Fellow") << "the next group";
  // Beasts, villagers and things are in none.
  for (int i = 0; i < 20 && !ActorStudio::edited.Row()->Category().empty(); ++i) {
    press(Format("{0} (", ActorStudio::edited.Row()->Category()));
    main.Run(.1f);
  }
  EXPECT_EQ(ActorStudio::edited.Row()->ClassName(), "Wolf");
}

TEST_F(StudioTest, ChecksWhetherEachActorComes) {
  window.Rest();
  Scenes::Load("ActorReference");
  main.Run(.2f);
  auto& checks = *Scene::FindAll<ActorReference>().front();
  checks.targetCategories = {"Fellow"};
  press("Build");
  main.Run(.7f);
  EXPECT_TRUE(sees("[Fellow] Shieldbearer"));
  Until("[Build] Completed");
  main.Run(.1f);
  EXPECT_FALSE(sees("[Fellow] Herbalist"));
  press("Animation");
  main.Run(1);
  EXPECT_TRUE(sees("run") || sees("dead"));
  press("Hair");
  main.Run(1);
  EXPECT_TRUE(sees("[PC] male_fighter_1") && sees("hair_m_spiky"));
  press("Costume");
  main.Run(.5f);
  EXPECT_TRUE(sees("actor/part/pc|cloaked_Fighter_M"));
  press("Attachment");
  Until("[Attachment] Not Existed");
}

// The actor that is searched for is seen from near.
TEST_F(StudioTest, ShowsAllActorsSideBySide) {
  window.Rest();
  Scenes::Load("PresetViewer");
  main.Run(.5f);
  const Vector3 before = Camera::Main()->Object().Position();
  Scene::Find("SearchLabel")->GetComponent<Input>()->Change("Herb");
  main.Run(.1f);
  EXPECT_FALSE(sees("Wolf"));
  press("Herbalist");
  main.Run(.1f);
  EXPECT_LT(Camera::Main()->Object().Position().z, before.z);
  for (int32_t i = 0; i < 20; ++i) Touches::Click(*Scene::Find("Btn_Next"));  // there is nothing after the last page
  main.Run(.1f);
  int32_t pages = 2;
  while (pages < 20 && !sees(Format("{0} / {0}", pages).c_str())) ++pages;
  EXPECT_LT(pages, 20);
  EXPECT_FALSE(Scene::Find("Herbalist"));
}

TEST_F(StudioTest, TriesOutAScreenWithFigures) {
  window.Rest();
  Scenes::Load("TestScreens");
  main.Run(.5f);
  EXPECT_TRUE(sees("Choose a hunt"));
  press("Hunt 2");
  main.Run(.1f);
  EXPECT_FALSE(sees("Choose a hunt"));
}

}  // namespace
