// Photographs as a player takes them.
#include <unistd.h>

#include <cstdlib>
#include <filesystem>

#include "client/Account/FamilyInfo.h"
#include "client/World/FieldObject.h"
#include "engine/Device/Files.h"
#include "engine/Drawing/Bloom.h"
#include "engine/Figures/Animator.h"
#include "frontend/actors/Actor.h"
#include "frontend/field/TestCamera.h"
#include "frontend/windows/UIGlobal.h"
#include "tests/support/Game.h"

using engine::GameObject, engine::Picture;

namespace {

struct PhotoModeTest : Tests::Game {
  explicit PhotoModeTest(bool isSeen = false) : Game(isSeen, true) {
    UIGlobal::ZoneUIInit();
    play->Run(.2);
    client.FamilyData->Set("Tuto_CameraMode", 1);
    Open();
  }
  static Tests::Seen Window() { return Tests::Seen(UIGlobal::FindWindow("UIWindow_CameraMode")->Object()); }
  static GameObject& Part(std::string_view name) { return *UIGlobal::FindWindow("UIWindow_CameraMode")->Object().Find(name); }
  void Open() {
    ASSERT_TRUE(UIGlobal::OpenFocusWindow("UIWindow_CameraMode"));
    play->Run(.5);
  }
  void Close() {
    EXPECT_EQ(engine::Touches::Click(*Part("Corner").Find("Btn_Close")), "");
    play->Run(.2);
  }
  void Choose(const char* tab, size_t number) {
    if (!Part("obj_modeList").Active() || tab_ != tab) engine::Touches::Click(*Part(tab).Find("Btn_Tab"));
    tab_ = tab;
    play->Run(.1);
    EXPECT_EQ(engine::Touches::Click(*Part("grid").Children().at(number)->Find("Btn_Select")), "");
    play->Run(.1);
  }
  // What the camera has of its own.
  static std::string Camera() {
    const TestCamera& camera = *TestCamera::inst;
    const engine::Camera& eye = *TestCamera::Eye();
    return Format("{0} {1} {2} {3} {4} {5} {6} {7}", camera.Offset.x, camera.Offset.z, camera.Angles.x, camera.Angles.y, eye.Far, eye.Bloom,
                  eye.Aperture, engine::Bloom::Now.Softness);
  }
  const char* tab_ = "";
};

TEST_F(PhotoModeTest, IsExplainedTheFirstTime) {
  Close();
  client.FamilyData->Set("Tuto_CameraMode", 0);
  Open();
  EXPECT_NE(Find("TutorialPopup").Look().find("Here your hero poses for you"), std::string::npos);
}

TEST_F(PhotoModeTest, GivesTheCameraBack) {
  const std::string during = Camera();
  Close();
  const std::string before = Camera();
  EXPECT_NE(during, before);

  Open();
  EXPECT_EQ(Camera(), during);
  engine::Touches::Click(*Part("Camera").Find("Btn_Tab"));
  play->Run(.1);
  EXPECT_EQ(engine::Touches::Click(*Part("cameraSliders").Children()[2]), "");
  for (const char* knob : {"BtnMainCam", "BtnTestCam"}) {
    GameObject& stick = Part(knob);
    const engine::Vector3 place = engine::Root::Window().ToLocal(stick.Position()), rest = stick.LocalPosition;
    engine::Touches::Begin({place.x, place.y});
    engine::Touches::Move({place.x + 60, place.y + 10});
    play->Run(3);
    EXPECT_GT(stick.LocalPosition.x, rest.x + 30);
    engine::Touches::End();
    play->Run(.1);
    EXPECT_EQ(stick.LocalPosition, rest);
  }
  EXPECT_GT(TestCamera::inst->Angles.y, 136);
  EXPECT_GT(TestCamera::inst->Offset.x, .1f);
  Close();
  EXPECT_EQ(Camera(), before);
}

TEST_F(PhotoModeTest, WhatIsChosenGoesWithASecondClick) {
  Choose("Frame", 1);
  EXPECT_TRUE(Part("obj_frame").Active());
  Choose("Frame", 1);
  EXPECT_FALSE(Part("obj_frame").Active());

  Choose("Sticker", 0);
  Choose("Sticker", 3);
  Window().Click("AddTalk");
  EXPECT_EQ(Part("root_sticker").Children().size(), 3u);
  const auto talk = Part("root_sticker").Children()[2];
  EXPECT_EQ(engine::Touches::Drag(*talk->Find("Input_Talk"), {0, 200}), "");
  EXPECT_EQ(engine::Touches::Click(*talk->Find("Btn_Close")), "");
  play->Run(.1);
  EXPECT_EQ(Part("root_sticker").Children().size(), 2u);
  Choose("Frame", 0);
  Close();
  Open();
  EXPECT_EQ(Part("root_sticker").Children().size(), 0u);
  EXPECT_FALSE(Part("obj_frame").Active());
}

struct PhotoTest : PhotoModeTest {
  const Str home = std::getenv("HOME"), folder = Format("{0}/photo{1}", testing::TempDir(), getpid());
  PhotoTest() : PhotoModeTest(true) { setenv("HOME", folder.c_str(), 1); }
  ~PhotoTest() override {
    setenv("HOME", home.c_str(), 1);
    engine::Files::Delete(folder);
  }
};

TEST_F(PhotoTest, KeepsThePictureWithoutButtons) {
  Choose("Emotion", 1);
  Choose("Frame", 1);
  TakePicture({1280, 720});
  Window().Click("Capture");
  play->Run(1.5);
  const std::vector<Str> files = engine::Files::Walk(folder);
  ASSERT_EQ(files.size(), 1u);
  const auto photo = Picture::Load(Format("{0}/{1}", folder, files[0])), now = TakePicture({1280, 720});
  ASSERT_TRUE(photo);
  const auto at = [](const Ref<Picture>& picture, int x, int y) {
    return picture->Pixels()[static_cast<size_t>(y * picture->Width() + x)];
  };
  EXPECT_NE(at(photo, 1184, 620), at(now, 1184, 620)) << "the button that takes it";
  EXPECT_EQ(at(photo, 640, 1), at(now, 640, 1)) << "the frame";
}

}  // namespace
