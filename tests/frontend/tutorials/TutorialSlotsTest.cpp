#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "client/World/FieldObject.h"
#include "frontend/kit/Tables.h"
#include "frontend/tutorials/TutorialGuide.h"
#include "frontend/tutorials/TutorialSlots.h"
#include "tests/support/Screens.h"

namespace {

struct TutorialSlotsTest : Tests::Screens {
  GameObject& object = GameObject::Create("tip", &engine::Root::Window());
};

TEST_F(TutorialSlotsTest, ATipFindsWhatItPointsAt) {
  tables.Add(R"(<idspace id="UITutorialTip">
      <class ClassId="1" ClassName="Bag" Text="Your things" TargetRoot="Window_Main/Right/Btn_Bag" FocusDir="TopRight"/>
      <class ClassId="2" ClassName="Lost" Text="Nothing" TargetRoot="Window_Main/Left"/></idspace>)");
  auto& tip = engine::Attach<UISlot_TutorialTip>(object);
  int32_t clicks = 0;
  tip.SetSlot(*FindRow("UITutorialTip", "Bag"), false, [&] { ++clicks; });
  EXPECT_FALSE(tip.Obj_SlotRoot->Active());

  GameObject& window = GameObject::Create("Window_Main", &engine::Root::Window());
  GameObject& button = GameObject::Create("Btn_Bag", &GameObject::Create("Right", &window));
  button.Position({100, 50, 0});
  engine::Scene::RunFrame(0.02f);
  EXPECT_TRUE(tip.Obj_SlotRoot->Active());
  EXPECT_EQ(tip.Obj_SlotRoot->Position().x, 100);
  tip.OnClick_FocusClick();
  tip.OnClick_FocusClick();
  EXPECT_EQ(clicks, 1);

  tip.SetSlot(*FindRow("UITutorialTip", "Lost"), false, {});
  engine::Scene::RunFrame(0.02f);
  EXPECT_FALSE(tip.Obj_SlotRoot->Active());
}

// Of a layout: what is said, and which of its parts are there.
struct GuideTest : Tests::Screens {
  const Str folder = testing::TempDir() + "guide" + std::to_string(getpid());
  Ptr<UITutorial> guide;

  GuideTest() {
    tables.Add(R"(<idspace id="UITutorial"><class ClassId="1" ClassName="Hello" Text="Welcome!"/></idspace>)");
    tables.Add(R"(<idspace id="PC"><class ClassId="1" ClassName="Archer"/></idspace>)");
    std::filesystem::create_directories(folder.c_str());
    engine::Layouts::Folder = folder;
  }
  ~GuideTest() override {
    client.Player = nullptr;
    client.IsTestMode(false);
    engine::Layouts::Forget();
    std::filesystem::remove_all(folder.c_str());
  }
  void Open(const char* attributes, const char* parts) {
    engine::Layouts::Forget();
    std::ofstream(std::string(folder) + "/Guide.xml")
        << "<Guide " << attributes << "><Label name='label_text'/><Group name='dialog' active='false'/><Group name='block' active='false'/>"
        << parts << "</Guide>";
    guide = &engine::Attach<UITutorial>(GameObject::Create("guide", &engine::Root::Window()), "Guide");
  }
  std::string Look() const {
    if (!guide->Object().Active()) return "gone";
    std::string look = guide->dialog->Active() ? std::string(guide->label_text->Text) : "";
    for (const char* part : {"block", "pointer", "tuto", "tuto_archer", "tuto_mage"})
      if (const auto found = guide->Object().Find(part); found && found->IsActiveInTree()) look += Format(" {0}", part);
    return look;
  }
  std::string Next() const {
    guide->OnClick_Next();
    return Look();
  }
};

TEST_F(GuideTest, GoesThroughItsSteps) {
  Open("", R"(<Group name="tutorialList">
      <Group name="0" class="Tutorial" textList="Hello|Look around."/>
      <Group name="1" class="Tutorial" textList="Press it." endType="HOLD"><Group name="go"><Group name="pointer"/></Group></Group>
      <Group name="2" class="Tutorial" endType="HIDE"/></Group>)");
  EXPECT_EQ(Look(), "Welcome! block");
  EXPECT_EQ(Next(), "Look around. block");
  EXPECT_EQ(Next(), "Press it. pointer");
  EXPECT_EQ(Next(), " pointer");
  guide->OnClick_NextStep();
  EXPECT_EQ(Look(), "Press it. block") << "A step without pages keeps the last one";
  EXPECT_EQ(Next(), "gone");
  guide->Object().Active(true);  // from the beginning
  EXPECT_EQ(Look(), "Welcome! block");
  guide->OnClick_SetStep(3);
  EXPECT_EQ(Look(), "gone");
}

TEST_F(GuideTest, WithoutStepsItsPagesLeadToWhatTheyAreAbout) {
  client.Player = Ref<ClientLib::FieldObject>::New(IES::IESTableManager::GetClass("PC", 1), 1, client);
  constexpr char kParts[] = "<Group name='tuto'/><Group name='tuto_archer'/><Group name='tuto_mage'/>";
  for (const auto& [type, end] : {std::pair("NORMAL", " tuto"), {"JOB", " tuto_archer"}, {"TEXT", "gone"}}) {
    Open(Format("textList='Hello|Go on.' tutorialType='{0}'", type).c_str(), kParts);
    EXPECT_EQ(Look(), "Welcome! block");
    EXPECT_EQ(Next(), "Go on. block");
    EXPECT_EQ(Next(), end) << type;
  }
  client.IsTestMode(true);
  Open("textList='Hello'", "");
  EXPECT_EQ(Look(), "");
}

}  // namespace
