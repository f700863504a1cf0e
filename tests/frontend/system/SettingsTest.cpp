#include "client/Control/AutoCombatSetting.h"
#include "client/Quests/QuestAutoPlayScript.h"
#include "client/Session/Client.h"
#include "client/Session/Globals.h"
#include "engine/Device/Device.h"
#include "engine/Ui/Touch.h"
#include "frontend/hud/HudState.h"
#include "frontend/session/Options.h"
#include "frontend/shell/Display.h"
#include "tests/support/Screens.h"

namespace {

struct SettingsTest : Tests::Screens {
  SettingsTest() {
    tables.Add(R"(<idspace id="TextDictionary"><class ClassId="473" Text=" min"/><class ClassId="474" Text=" s"/>
        <class ClassId="530" Text="Never"/><class ClassId="1282" Text="level"/></idspace>)");
    Open("Option");
  }
  engine::GameObject& Find(std::string_view part) { return *Open("Option")->Object().Find(part); }
  void Press(std::string_view row, size_t button) {
    Open("Option");
    EXPECT_EQ(engine::Touches::Click(*Find(row).Children()[button]->Find("Btn_Tab")), "") << row;
  }
  void Slide(std::string_view slider, float value) { Find(slider).GetComponent<engine::Slider>()->Change(value); }
  Str Read(std::string_view label) { return Find(label).GetComponent<engine::Label>()->Text; }
};

TEST_F(SettingsTest, AChoiceIsKeptAndCountsAtOnce) {
  Press("tabs_frameRate", 0);
  EXPECT_EQ(OptionFrameRate(), 0);
  EXPECT_EQ(engine::Device::FrameRate(), 30);
  Press("tabs_frameRate", 1);
  EXPECT_EQ(engine::Device::FrameRate(), 60);
  Press("tabs_sound", 0);
  EXPECT_EQ(Actor::SoundExceptions, (std::vector<int32_t>{30, 20}));
  Press("tabs_sound", 1);
  EXPECT_TRUE(Actor::SoundExceptions.empty());

  Slide("HibernateSlider", 0);
  EXPECT_EQ(Read("label_hibernate"), "Never");
  Slide("HibernateSlider", 0.25f);
  EXPECT_EQ(Read("label_hibernate"), "2.5 min");
  Slide("dialogAutoSlider", 0.75f);
  EXPECT_EQ(OptionDialogAuto(), 8);
}

TEST_F(SettingsTest, SomeCountOnlyWithOthers) {
  Press("tabs_alarmNotice", 0);
  EXPECT_EQ(OptionAlarmNight(), 0);
  Press("tabs_alarmNight", 1);
  EXPECT_EQ(OptionAlarmNight(), 0);

  Press("tabs_ItemDropEffect", 0);
  Press("tabs_UR_ItemDropEffect", 0);
  EXPECT_EQ(OptionItemDropEffect_UR(), 1);
}

TEST_F(SettingsTest, QuestsPlayOnInTheNextZone) {
  bool& isOn = client.QuestAutoPlay->IsQuestAutoPlay;
  const auto enterZone = [&](bool wasOn) {
    isOn = wasOn;
    if (ClientLib::Globals::OnEnterWorldHandler) ClientLib::Globals::OnEnterWorldHandler();
    return isOn;
  };
  EXPECT_TRUE(enterZone(true)) << "to look at the settings changes nothing";
  isOn = false;
  Press("tabs_autoQuest", 1);
  EXPECT_TRUE(enterZone(false));
  Press("tabs_autoQuest", 0);
  EXPECT_FALSE(enterZone(false));
}

// To look at the settings doesn't change them.
TEST_F(SettingsTest, SkillsKeepTheirThresholds) {
  const auto screen = Open("Option");
  for (int32_t percent : {1, 29, 58, 99}) {
    client.PlayerAutoCombatSetting->Set(&ClientLib::AutoCombatSetting::HpPotionUsageCondition_HpRatio, percent);
    for (int i = 0; i < 3; ++i) {
      screen->Close();
      Open("Option");
      hudState().NeedToUpdateSkillAutoCombatSetting = true;
      engine::Scene::RunFrame(0.1f);
    }
    EXPECT_EQ(client.PlayerAutoCombatSetting->HpPotionUsageCondition_HpRatio, percent);
  }
  Slide("Slider_ACS_HpPotionUsageCondition_HpRatio", 0);
  EXPECT_EQ(client.PlayerAutoCombatSetting->HpPotionUsageCondition_HpRatio, 1);
}

// Less of others is shown in a crowd; it takes some to leave before all are shown again.
TEST_F(SettingsTest, ACrowdIsShownSimply) {
  using enum Actor::QualityMode;
  GameManager::AutoLimitOtherUsers(true);
  const std::pair<int32_t, Actor::QualityMode> steps[]{{25, High}, {15, High}, {31, Medium}, {21, Medium}, {15, High}, {9, High}};
  for (const auto& [others, heroes] : steps) {
    GameManager::OtherUsersCount(others);
    EXPECT_EQ(GameManager::QualityOthersPC(), heroes) << others;
    EXPECT_EQ(GameManager::QualityOthersPartner(), others == 9 ? High : Low) << others;
  }
  GameManager::AutoLimitOtherUsers(false);
}

}  // namespace
