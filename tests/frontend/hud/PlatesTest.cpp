// What stands over people's heads, as it is read.
#include "client/Control/SkillManager.h"
#include "client/Control/Targeting.h"
#include "client/Quests/QuestLog.h"
#include "client/World/FieldObject.h"
#include "client/World/TaskManager.h"
#include "engine/Device/Screen.h"
#include "engine/Ui/Pictures.h"
#include "engine/Ui/Touch.h"
#include "frontend/hud/AgentFollowHud.h"
#include "frontend/hud/HudState.h"
#include "frontend/hud/UIWindow_Hud.h"
#include "frontend/kit/Text.h"
#include "frontend/session/Events.h"
#include "frontend/session/Options.h"
#include "frontend/windows/UIGlobal.h"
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
  EXPECT_EQ(Read(hero), Hero());
  play->WaitUntil("its end", [&] { return !balloon->IsActive(); });
}

TEST_F(PlatesTest, SpeakBesideEachOtherAndDuringATalk) {
  const int32_t villager = AgentOf("Villager").Handle(), wolf = play->FindMonster("Wolf");
  for (const int32_t each : {villager, wolf}) AgentOf(each).Info->Position(client.Player->Position());
  client.TaskManager->AddDialog(902, "Meadow_Greeting", "", 0, {});
  play->WaitUntil("talk", [] { return UIGlobal::IsOpen("UIWindow_Dialog"); });
  hudState().chatBalloonList = {{villager, "Good day"}, {wolf, "Grr"}, {client.PlayerHandle, "Hello"}};
  hudState().emotionList = {{client.PlayerHandle, "icon_love"}};
  play->Run(0.1);
  for (const auto& [who, words] : {std::pair(villager, "Good day"), {wolf, "Grr"}, {client.PlayerHandle, "Hello"}}) {
    const Plate& plate = PlateOf(AgentOf(who).Info->Name);
    EXPECT_NE(Read(plate).find(words), std::string::npos) << words;
    EXPECT_TRUE(plate.Find<UIElement_SpeechBalloon>()->tw->IsActive()) << words;
  }
  EXPECT_TRUE(PlateOf(client.Player->Name).Find<UIElement_PlayEmotion>()->IsActive());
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
