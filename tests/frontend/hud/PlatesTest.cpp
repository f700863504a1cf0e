// What stands over people's heads, as it is read.
#include "client/Control/SkillManager.h"
#include "client/Control/Targeting.h"
#include "client/Quests/CurrentQuest.h"
#include "client/Quests/QuestLog.h"
#include "client/World/FieldObject.h"
#include "client/World/TaskManager.h"
#include "engine/Device/Screen.h"
#include "engine/Drawing/Camera.h"
#include "engine/Ui/Pictures.h"
#include "engine/Ui/Touch.h"
#include "frontend/field/FieldObjectGenerator.h"
#include "frontend/hud/AgentFollowHud.h"
#include "frontend/hud/FieldPlaces.h"
#include "frontend/hud/HudState.h"
#include "frontend/hud/Notice.h"
#include "frontend/hud/UIWindow_Hud.h"
#include "frontend/kit/Tables.h"
#include "frontend/kit/Text.h"
#include "frontend/session/Events.h"
#include "frontend/session/Options.h"
#include "frontend/windows/UIGlobal.h"
#include "rules/GameCommon/Enums.h"
#include "tests/client/Infos.h"
#include "tests/support/Game.h"

using namespace engine;

namespace {

struct PlatesTest : Tests::Game {
  using Plate = UIElement_AgentFollowHud;

  PlatesTest() {
    UIGlobal::ZoneUIInit();
    play->Run(0.2);
    popups.Take();
  }
  ~PlatesTest() override { OptionShowNameMonster(0); }

  static Plate& PlateOf(std::string_view name) {
    for (Plate* plate : Scene::FindAll<Plate>())
      if (plate->Object().Name == Format("Plate {0}", name)) return *plate;
    throw Terminal::Failure(Format("{0} has no plate.", name));
  }
  // The texts that are shown; "|" for a life bar.
  static std::string Read(const Plate& plate) {
    std::string seen;
    for (const Label* label : plate.Object().GetComponentsBelow<Label>())
      if (label->IsActive() && !label->Text.empty()) seen += Format("{0} ", label->Text);
    return plate.Hp->IsActiveInTree() ? seen + "|" : seen;
  }
  std::string Hero() const { return Format("[c][dec69a]{0}[-]  [fff6e7]{1}[-] ", client.Player->FamilyName, client.Player->Name); }
};

TEST_F(PlatesTest, TellWhoItIsAndHowHeFares) {
  const int32_t wolf = play->FindMonster("Wolf");
  AgentOf(wolf);
  const Plate& plate = PlateOf("Wolf");
  EXPECT_EQ(Read(PlateOf(client.Player->Name)), Hero());
  EXPECT_EQ(Read(plate), "");
  OptionShowNameMonster(1);
  OptionChangedEventHandler();
  EXPECT_EQ(Read(plate), "Wolf ");

  play->WalkTo(wolf, *client.SkillManager->FindSkillByClassName("Hit"));
  const auto& object = *client.GetFieldObject(wolf);
  client.Targets->Choose(wolf);
  const float life = object.HP();
  client.GetFieldObject(wolf)->Set("HP", life / 2);
  play->Run(2);
  EXPECT_EQ(Read(plate), "Wolf |");
  EXPECT_NEAR(plate.hpGauge->GetFillAmount(), object.HP() / object.MaxHP(), 0.01);
  EXPECT_EQ(Agent::selectAgent->Handle(), wolf);
}

TEST_F(PlatesTest, AGuildsSignIsSeenWithItsNameOnly) {
  const Plate& hero = PlateOf(client.Player->Name);
  client.Player->GuildName("Foxes");
  for (const bool isShown : {true, false, true}) {
    OptionShowNameMy(isShown);
    OptionChangedEventHandler();
    EXPECT_EQ(Read(hero), isShown ? Hero() + "Foxes " : "");
    EXPECT_EQ(hero.texture_GuildEmblem->IsActive(), isShown);
  }
}

TEST_F(PlatesTest, SpeakForThoseWhomTheyFollow) {
  const Plate& hero = PlateOf(client.Player->Name);
  const int32_t villager = AgentOf("Villager").Handle();
  hudState().chatBalloonList = {{villager, "Old words"}, {client.PlayerHandle, "Hello: you: all"}, {999999, "Nobody"}};
  play->Frame();  // Nobody has no plate
  play->Frame();
  EXPECT_EQ(Read(hero), Hero() + "Hello: you: all ");
  EXPECT_EQ(Read(PlateOf("Villager")), "Villager ") << "one in a frame";
  play->Frame();
  EXPECT_EQ(Read(PlateOf("Villager")), "Villager Old words ");

  // The next object that gets the plate hasn't said that.
  Plate& plate = PlateOf("Villager");
  Hud::OnAgentRemoved(villager);
  EXPECT_FALSE(Hud::UsedAgentHandle(villager));
  Hud::OnAgentAdded(AgentOf(villager));
  play->Frame();
  EXPECT_EQ(Read(plate), "Villager ");

  hudState().chatBalloonList = {{client.PlayerHandle, "Smile:"}};
  play->Frame();
  const auto balloon = hero.Find<UIElement_SpeechBalloon>();
  EXPECT_FALSE(balloon->tw->IsActive()) << "its picture has to load";
  play->WaitUntil("the balloon", [&] { return balloon->tw->IsActive(); });
  EXPECT_EQ(balloon->Emoticon->texture->Name, "icon_smile");
  const Box paper = BoundsIn(balloon->sprite->Object(), &Root::Window());
  EXPECT_TRUE(Hud::IsSpeechAt(paper)) << "A hint would cover it";
  EXPECT_FALSE(Hud::IsSpeechAt({paper.left, paper.top + 9, paper.right, paper.top + 99}));
  EXPECT_EQ(Read(hero), Hero());
  play->WaitUntil("its end", [&] { return !balloon->IsActive(); });
}

TEST_F(PlatesTest, WhatIsToldBelowTheHeroLiesOnNobodysWords) {
  const Plate& hero = PlateOf(client.Player->Name);
  const auto speak = [&] { hudState().chatBalloonList = {{client.PlayerHandle, "Hello"}}; };
  const auto isHeard = [&] { return Read(hero).find("Hello") != std::string::npos; };
  play->WaitUntil("the end of the banners", [] { return IsFieldSeen() && !IsTaken(FieldPlace::Above); });
  speak();
  play->Run(0.5);
  const Box paper = BoundsIn(hero.Find<UIElement_SpeechBalloon>()->sprite->Object(), &Root::Window());
  GameObject& line = GameObject::Create("Line", &Root::Window());
  line.AddComponent<Sprite>().Size({paper.Width(), paper.Height()});
  line.LocalPosition = {paper.Center().x, paper.Center().y, 0};
  line.Active(false);
  bool isTold = true;
  OnFrame = [&] {
    line.Active(isTold && HasTurn(FieldPlace::Below, this, &line));
    EXPECT_FALSE(line.Active() && Hud::IsSpeechAt(paper));
  };
  play->Run(2);
  EXPECT_TRUE(isHeard() && !line.Active()) << "It waits";
  play->WaitUntil("the line", [&] { return line.Active(); });
  speak();
  play->Run(1);
  isTold = false;
  play->WaitUntil("his words again", isHeard, 1);
  OnFrame = {};
}

TEST_F(PlatesTest, TheChatsLinesMakeWayForWhatIsSaid) {
  play->WaitUntil("the end of the banners", [] { return IsFieldSeen() && !IsTaken(FieldPlace::Above); });
  hudState().chatSystemList.push_back({"", "Somebody won a goat.", DateTime::Now()});
  GameObject& lines = *UIGlobal::FindWindow("UIWindow_Chat")->Object().Find("TextList_Chat");
  play->WaitUntil("a line", [&] { return lines.Active(); });
  hudState().chatBalloonList = {{client.PlayerHandle, "Hello"}};
  play->Run(0.5);
  EXPECT_TRUE(lines.Active());
  const Box paper = BoundsIn(PlateOf(client.Player->Name).Find<UIElement_SpeechBalloon>()->sprite->Object(), &Root::Window());
  lines.Position(Root::Window().ToWorld({paper.left, paper.bottom, 0}));
  play->Run(0.1);
  EXPECT_FALSE(lines.Active());
  play->WaitUntil("the line again", [&] { return lines.Active(); });
}

TEST_F(PlatesTest, NobodySpeaksWhileAnotherTalksToTheHero) {
  const Plate& hero = PlateOf(client.Player->Name);
  const auto isTalking = [] { return UIGlobal::IsOpen("UIWindow_Dialog"); };
  client.TaskManager->AddDialog(902, "Meadow_Greeting", "", 0, {});
  play->WaitUntil("talk", isTalking);
  hudState().chatBalloonList = {{client.PlayerHandle, "Hello"}};
  hudState().emotionList = {{client.PlayerHandle, "icon_love"}};
  play->Run(1);
  EXPECT_EQ(Read(hero).find("Hello"), std::string::npos);
  const auto sign = hero.Find<UIElement_PlayEmotion>();
  EXPECT_FALSE(sign && sign->IsActive());
  play->WaitUntil("his turn", [&] {
    if (isTalking()) UIGlobal::CloseTopUI();
    return Read(hero).find("Hello") != std::string::npos;
  });
}

TEST_F(PlatesTest, ShowWhomQuestsAreAbout) {
  AgentOf("Villager");
  const Plate& plate = PlateOf("Villager");
  const auto mark = [&] { return plate.questMark->IsActive() ? plate.questMark->Name : Str(""); };
  play->WaitUntil("the mark", [&] { return mark() == "icon_mainquest_enable"; });
  client.Quests->Current({});
  play->Frame();
  EXPECT_EQ(mark(), "icon_subquest_enable_gray");
  Hud::HudActive(plate.Who()->Handle(), false);
  play->Frame();
  EXPECT_EQ(mark(), "");
}

TEST_F(PlatesTest, SpeakInCutscenesToo) {
  GameObject& figure = GameObject::Create("Figure");
  figure.Position(AgentOf(client.PlayerHandle).Position());
  Hud::OnMovieAgentAdded(3, figure, nullptr, false);
  Broadcast(UIEvent_MovieMode{true});
  Hud::SetMovieSpeechBubble(3, "Once upon a time", 2, 2);
  play->Frame();
  const Plate& plate = *Scene::Find("movieRoot_name")->Children()[0]->GetComponent<Plate>();
  EXPECT_EQ(Read(plate), "Once upon a time ");
  EXPECT_FALSE(PlateOf("Villager").IsActive()) << "only the scene is seen";
  play->Run(1.4);
  EXPECT_EQ(plate.Find<UIElement_SpeechBalloon>()->tw->Object().GetComponent<Area>()->Alpha, 1) << "it can still be read";
  play->Run(0.8);
  EXPECT_EQ(Read(plate), "");
  Hud::ResetMovieAgentFollowHud();
  EXPECT_TRUE(Scene::Find("movieRoot_name")->Children().empty());
}

TEST_F(PlatesTest, NamesDontLieOverEachOther) {
  const Plate &hero = PlateOf(client.Player->Name), &villager = PlateOf("Villager");
  const auto overlap = [&] { return (hero.Written() & villager.Written()).Height(); };
  const engine::Vector2 feet{hero.hud->LocalPosition.x, hero.hud->LocalPosition.y};
  AgentOf("Villager").Info->Position(client.Player->Position());
  play->Run(1);
  EXPECT_GT(villager.Written().Width(), 0);
  EXPECT_LE(overlap(), 1);
  EXPECT_NEAR(hero.hud->LocalPosition.y, feet.y, 2) << "his own stays";
}

TEST_F(PlatesTest, NoFellowsNameIsReadOnTheHerosHead) {
  constexpr int32_t kHandle = 9001;
  auto info = Tests::Info(GameCommon::EIdspace::Npc, kHandle, 0, client.Player->Position());
  info.classid = FindRow("Npc", "Shieldbearer")->ClassId();
  client.ReceiveVirtualPacket(info);
  AgentOf(kHandle);
  const Plate &hero = PlateOf(client.Player->Name), &fellow = PlateOf("Shieldbearer");
  const Vector3 left = Camera::Main()->Object().LocalRotation * Vector3{-1, 0, 0},
                up = Camera::Main()->Object().LocalRotation * Vector3{0, 1, 0};
  const auto onGround = [](Vector3 way) { return Util::Vec2(way.x, way.z).Normalize(); };
  int hidden = 0;
  for (const double aside : {-0.4, 0., 0.4})
    for (double behind = 0.5; behind < 3; behind += 0.25) {
      AgentOf(kHandle).Info->Position(client.Player->Position() + onGround(up) * behind + onGround(left) * aside);
      play->Run(.6);
      const Vector3 head = hero.root->LocalPosition;
      const bool isOnHead = fellow.Written().Holds({head.x, head.y - 12});
      hidden += isOnHead;
      EXPECT_FALSE(isOnHead && fellow.nameText->Alpha > 0) << behind << " m behind him, " << aside << " m aside";
    }
  EXPECT_GT(hidden, 0);
}

TEST_F(PlatesTest, NamesDontLieOverTheBarsAtTheWindowsFoot) {
  const Plate& villager = PlateOf("Villager");
  const Vector3 way = Camera::Main()->Object().Position() - AgentOf("Villager").Position();
  const Util::Vec2 step = Util::Vec2(way.x, way.z).Normalize() * 0.2;
  const auto isInSight = [&] { return villager.nameText->Alpha > 0; };
  for (int i = 0; i < 100 && isInSight(); ++i) {
    AgentOf("Villager").Info->Position(AgentOf("Villager").Info->Position() + step);
    play->Run(.2);
  }
  EXPECT_FALSE(isInSight());
  EXPECT_GT(villager.hud->LocalPosition.y, -Screen::InUnits().y / 2) << "he can still be seen";
}

TEST_F(PlatesTest, NamesDontShineThroughPanels) {
  const Plate& villager = PlateOf("Villager");
  const GameObject& quest = *UIGlobal::FindWindow("UIWindow_Quest")->Object().Find("sprite_frame");
  ASSERT_TRUE(quest.IsActiveInTree());
  const Box line = BoundsIn(const_cast<GameObject&>(quest), &Root::Window());
  const Vector3 left = Camera::Main()->Object().LocalRotation * Vector3{-1, 0, 0},
                up = Camera::Main()->Object().LocalRotation * Vector3{0, 1, 0};
  const Util::Vec2 start = AgentOf("Villager").Info->Position();
  constexpr Vector2 kBanner{0, 176};
  for (const Vector2 place : {line.Center(), Vector2{line.right + 10, line.Center().y}, kBanner}) {  // all of it, or half
    const auto way = [&] { return place - villager.Written().Center(); };
    for (int i = 0; i < 200 && !(std::abs(way().x) < 10 && std::abs(way().y) < 10); ++i) {
      const Util::Vec2 step = Util::Vec2(left.x, left.z).Normalize() * std::clamp(way().x / -200, -0.2f, 0.2f) +
                              Util::Vec2(up.x, up.z).Normalize() * std::clamp(way().y / 200, -0.2f, 0.2f);
      AgentOf("Villager").Info->Position(AgentOf("Villager").Info->Position() + step);
      play->Run(.1);
    }
    if (place == kBanner) {
      play->Run(.5);
      EXPECT_GT(villager.nameText->Alpha, 0);
      hudState().NoticeList.push_back({.noticeType = NoticeInfo::NoticeType::JobLevelup, .textMsg = "3"});
      play->WaitUntil("banner", [] { return IsJobLevelUpPopupOpened(); });
    }
    play->Run(.5);
    EXPECT_EQ(villager.nameText->Alpha, 0) << place.x;
    AgentOf("Villager").Info->Position(start);
    play->WaitUntil("his name", [&] { return villager.nameText->Alpha > 0; });
  }
}

TEST_F(PlatesTest, ACrowdsNamesDontEither) {
  OptionShowNameMonster(1);
  OptionChangedEventHandler();
  for (const auto& [handle, agent] : FieldObjectGenerator::Agents()) agent->Info->Position(client.Player->Position());
  play->Run(1);
  const auto areApart = [] {
    std::vector<engine::Box> read;
    for (const Plate* plate : Scene::FindAll<Plate>())
      if (plate->nameText->Alpha > 0 && plate->Written().Width() > 0) read.push_back(plate->Written());
    for (size_t i = 0; i < read.size(); ++i)
      for (size_t j = 0; j < i; ++j)
        if (const engine::Box both = read[i] & read[j]; std::min(both.Width(), both.Height()) > 1) return false;
    return read.size() > 2;
  };
  play->WaitUntil("names side by side", areApart, 5);  // beasts step out of each other meanwhile
}

TEST_F(PlatesTest, WhoSpeaksAtTheWindowsEdgeCanBeRead) {
  GameObject& figure = GameObject::Create("Figure");
  const Vector3 middle = AgentOf(client.PlayerHandle).Position();
  figure.Position(middle);
  Hud::OnMovieAgentAdded(3, figure, nullptr, false);
  Broadcast(UIEvent_MovieMode{true});
  Hud::SetMovieSpeechBubble(3, "Excuse me. I don't know where that came from.", 2, 60);
  play->Frame();
  const Plate& plate = *Scene::Find("movieRoot_name")->Children()[0]->GetComponent<Plate>();
  const auto balloon = plate.Find<UIElement_SpeechBalloon>();
  const float edge = Screen::InUnits().x / 2, half = balloon->sprite->Size().x / 2;
  const auto head = [&] { return plate.root->LocalPosition.x; };
  for (int i = 0; i < 200 && std::abs(head()) < edge - 30; ++i) figure.Position(figure.Position() + Vector3{.1f}), play->Frame();
  // Wherever he was in the last frame.
  const Vector3 aside = figure.Position();
  figure.Position(middle), play->Frame();
  figure.Position(aside), play->Frame();
  ASSERT_GT(std::abs(head()) + half, edge);
  EXPECT_LE(std::abs(head() + balloon->tw->Object().LocalPosition.x) + half, edge);
}

TEST_F(PlatesTest, WhatTheHeroSaysWaitsForABanner) {
  hudState().NoticeList.push_back({.noticeType = NoticeInfo::NoticeType::Levelup, .textMsg = "5"});
  play->WaitUntil("the banner", [] { return IsLevelUpPopupOpened(); });
  hudState().chatBalloonList = {{client.PlayerHandle, "Well, well"}};
  play->Run(0.2);
  const Plate& hero = PlateOf(client.Player->Name);
  const auto balloon = hero.Find<UIElement_SpeechBalloon>();
  const auto banner = Scene::Find("levelupUI");
  while (banner->IsActiveInTree()) {
    ASSERT_FALSE(balloon->tw->IsActive()) << "behind the banner, or over his face";
    play->Run(0.1);
  }
  play->WaitUntil(
      "his words", [&] { return balloon->tw->IsActive(); }, 2);
  EXPECT_GT(BoundsIn(balloon->sprite->Object(), &Root::Window()).bottom, hero.root->LocalPosition.y);
  play->Run(4);
  EXPECT_TRUE(balloon->tw->IsActive()) << "as long as ever";
}

TEST_F(PlatesTest, WordsStandAboveWhoeverSaysThem) {
  const Plate& villager = PlateOf("Villager");
  const Util::Vec2 middle = client.Player->Position();
  const auto map = UIGlobal::FindWindow("UIWindow_MainUI")->Object().Find("MiniMap")->Find("sprite_bg");
  const auto stick = UIGlobal::FindWindow("UIWindow_Joystick")->Object().Find("widgetsToFade");
  ASSERT_TRUE(map && map->IsActiveInTree() && stick && stick->IsActiveInTree());
  int seen = 0;
  for (int way = 0; way < 360; way += 20)
    for (const double distance : {2.0, 4.0, 6.0}) {
      AgentOf("Villager").Info->Position(middle + Util::Vec2(0, distance).RotateAngle(way));
      play->Run(0.5);
      hudState().chatBalloonList = {{AgentOf("Villager").Handle(), "Mind the slimes over there"}};
      play->Run(0.5);
      const auto balloon = villager.Find<UIElement_SpeechBalloon>();
      if (!balloon->tw->IsActive()) continue;
      ++seen;
      const Box paper = BoundsIn(balloon->sprite->Object(), &Root::Window());
      const Vector3 head = villager.root->LocalPosition;
      EXPECT_GT(paper.bottom, head.y) << way << " " << distance;
      EXPECT_NEAR(BoundsIn(*balloon->Tail, &Root::Window()).Center().x, head.x, 1) << way << " " << distance;
      for (const auto& cover : {map, stick}) {
        const Box both = paper & BoundsIn(*cover, &Root::Window());
        EXPECT_FALSE(both.Width() > 0 && both.Height() > 0) << cover->Name.view() << " " << way << " " << distance;
      }
    }
  EXPECT_GT(seen, 30);
}

TEST_F(PlatesTest, GreetingsAreHeardByAllAround) {
  Hud::OpenGreeting(client.PlayerHandle);  // there is nobody else to greet here
  play->Run(0.1);
  const Plate& hero = PlateOf(client.Player->Name);
  Tests::Seen(hero.Find<UIElement_Community>()->Object()).Click("Touch");
  play->WaitUntil("the greeting", [&] {
    const auto balloon = hero.Find<UIElement_SpeechBalloon>();
    return balloon && balloon->IsActive() && balloon->label_message->Text == Format("[ {0}{1}", client.Player->Name, kit::Text(290));
  });
  EXPECT_FALSE(hero.Find<UIElement_Community>()->IsActive());
}

}  // namespace
