// Loot, from the packet that tells of it until the hero has it.
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "engine/Drawing/Camera.h"
#include "engine/Ui/Pictures.h"
#include "frontend/hud/HudState.h"
#include "frontend/items/ItemState.h"
#include "frontend/session/Options.h"
#include "rules/GameCommon/Idspace.h"
#include "tests/support/Game.h"
#include "wire/Packet/Message/DataObject.h"
#include "wire/Packet/Message/Reward.h"

using namespace engine;
using GameCommon::EPropId;

namespace {

struct DropItemTest : Tests::Game {
  int32_t handle = 90000;

  DropItemTest() : Game(false, true) {
    using enum IES::IESParseOptions::ResolveAction;
    IES::IESTableManager::ParseFromString(R"(<idspace id="Item">
      <class ClassId="9001" ClassName="Pebble" Name="Pebble" MaxStackPerSlot="99" Grade="1"/>
      <class ClassId="9002" ClassName="Shell" Name="Shell" MaxStackPerSlot="99" Grade="2" RareDropEffect="Rare"/>
      <class ClassId="9003" ClassName="Crown" Name="Crown" Grade="5" RareDropEffect="Rare"/></idspace>)",
                                          {Merge, Merge, Replace});
    Forget();
  }
  ~DropItemTest() override { OptionItemDropEffect(1), OptionItemDropEffect_SSR(1); }

  void Forget() {
    popups.Take();
    itemState().NewItemList.clear(), hudState().chatSystemList.clear();
  }
  void Drop(int32_t classId, Util::Vec2 place) {
    Packet::Message::PKS_ZC_IESOBJECT_ADD packet;
    packet.ownerHandle = client.PlayerHandle;
    packet.obj = Ref<Packet::Message::PKS_ZC_IESOBJECT>::New();
    packet.obj->idspace = GameCommon::EIdspace::Item;
    packet.obj->handle = ++handle, packet.obj->classid = classId;
    packet.obj->properties = {{EPropId::dropX, place.X}, {EPropId::dropY, place.Y}};
    client.ReceiveVirtualPacket(packet);
    play->Frame();
  }
  void Reward(double money, bool isLucky) {
    Packet::Message::PKS_ZC_REWARD packet;
    packet.targetHandle = AgentOf("Villager").Handle();
    packet.rewardProperties = {{EPropId::GameMoney, money}};
    packet.LuckyFinish = isLucky;
    client.ReceiveVirtualPacket(packet);
    play->Run(.2);
  }
  static std::vector<GameObject*> Icons() {
    std::vector<GameObject*> icons;
    for (const auto& icon : Scene::Find("DropItemManager")->Children())
      if (icon->Active()) icons.push_back(icon.get());
    return icons;
  }
};

TEST_F(DropItemTest, HopsOutOfTheGroundAndFliesToTheHero) {
  const Vector3 hero = AgentOf(client.PlayerHandle).Position(), place = hero + Vector3{3, 0, 0};
  const auto distance = [](Vector3 from) {
    const Vector3 icon = Icons().at(0)->LocalPosition;
    return (Camera::Main()->ToUi(from) - Vector2{icon.x, icon.y}).Length();
  };
  Drop(9001, {place.x, place.z});
  play->Frame();
  EXPECT_LT(distance(place), 30);
  play->Run(.2);
  EXPECT_GT(distance(place), 45) << "it hops";
  play->Run(1.4);
  EXPECT_LT(distance(place), 110) << "it has come to rest";
  EXPECT_EQ(popups.Take(), "");
  float nearest = 1000;
  OnFrame = [&] {
    if (!Icons().empty()) nearest = std::min(nearest, distance(hero + Vector3{0, 1, 0}));
  };
  play->Run(2.5);
  OnFrame = {};
  EXPECT_LT(nearest, 20);
  EXPECT_TRUE(Icons().empty());
  EXPECT_EQ(hudState().chatSystemList.size(), 1u);
}

TEST_F(DropItemTest, TheRarerItIsTheMoreIsMadeOfIt) {
  const struct {
    int32_t item;
    bool withEffects, withItsGrade;
    const char* told;
    bool isLit;
  } kCases[] = {{9001, true, true, "Pebble", false},       {9002, true, true, "Shell", true},  {9002, false, true, "Shell", true},
                {9003, true, true, "This is yours", true}, {9003, true, false, "Crown", true}, {9003, false, true, "Crown", true}};
  for (const auto& each : kCases) {
    OptionItemDropEffect(each.withEffects), OptionItemDropEffect_SSR(each.withItsGrade);
    Drop(each.item, {client.Player->Position().X + 2, client.Player->Position().Y});
    EXPECT_TRUE(itemState().NewItemList.empty()) << "it is still on its way";
    play->Frame();
    const auto light = Icons().at(0)->Find("Shine");
    EXPECT_EQ(light && light->Active(), each.isLit) << each.told;
    play->Run(4);
    const std::string told = popups.Take();
    EXPECT_NE(told.find(each.told), std::string::npos) << told;
    EXPECT_EQ(told.find("This is yours") != std::string::npos, each.told == std::string_view("This is yours")) << told;
    EXPECT_EQ(hudState().chatSystemList.size(), 1u);
    Forget();
  }
}

TEST_F(DropItemTest, CoinsAreAsManyAsTheirNumberHasFigures) {
  Reward(1500, false);
  EXPECT_EQ(Icons().size(), 4u);
  Reward(5, true);
  EXPECT_EQ(Icons().size(), 24u);
  EXPECT_NE(popups.Take().find("luck"), std::string::npos);
  play->Run(4);
  EXPECT_TRUE(Icons().empty());
  play->Run(6);
  EXPECT_EQ(Scene::Find("DropItemManager")->Children().size(), 10u) << "the others aren't kept";
}

}  // namespace
