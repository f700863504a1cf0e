// The lobby's list of heroes, and how one parts from them; the way out among other players.
#include <thread>

#include "client/Account/CharacterInventory.h"
#include "client/Account/FamilyInfo.h"
#include "frontend/windows/UIEvents.h"
#include "frontend/windows/UIGlobal.h"
#include "services/WebGameService/Barrack.h"
#include "services/WebGameService/Character.h"
#include "services/WebGameService/StoredItem.h"
#include "tests/support/Screens.h"

using namespace WebGameService::Contracts;
using Models::Persistency::SimplePcLoadInfo;

namespace {

struct HeroListTest : Tests::Screens {
  HeroListTest() {
    for (
        const char* table :
        {R"(<idspace id="TextDictionary"><class ClassId="26" Text="poor"/><class ClassId="97" Text="Delete"/><class ClassId="663" Text="{0}:{1}"/>
               <class ClassId="664" Text="{0}s"/><class ClassId="671" Text="?"/><class ClassId="674" Text="busy"/><class ClassId="677" Text="busy"/>
               <class ClassId="688" Text="closed"/><class ClassId="814" Text="ours"/><class ClassId="1289" Text="now?"/><class ClassId="1290" Text="costs"/>
               <class ClassId="1291" Text="TP"/><class ClassId="1487" Text="no: {0}"/><class ClassId="1488" Text="ranked"/>
               <class ClassId="1824" Text="dressed"/><class ClassId="1933" Text="going"/><class ClassId="2033" Text="rooms"/></idspace>)",
         R"(<idspace id="PC"><class ClassId="7" ClassName="Scout" ExpType="CharExp"/></idspace>)",
         R"(<idspace id="Exp"><class ClassId="1" ClassName="1" CharExp="10"/><class ClassId="2" ClassName="2" CharExp="20"/><class ClassId="3" ClassName="3" CharExp="30"/></idspace>)",
         R"(<idspace id="Zone"><class ClassId="5" ClassName="Wood" Name="the wood" ChannelType="PrivateOnly"/>
               <class ClassId="6" ClassName="Town" Name="the town"/></idspace>)",
         R"(<idspace id="MaxCharSlot"><class ClassId="1" ClassName="1"/><class ClassId="2" ClassName="2"/><class ClassId="3" ClassName="3"/><class ClassId="4" ClassName="4"/></idspace>)"})
      tables.Add(table);
    client.FamilyData->MaxCharSlot = 3;
    Add(0, "Ann").IsRepresent = true;
    Add(2, "Bob");
  }
  ~HeroListTest() override {
    UIGlobal::CloseWindow("UIWindow_BarrackMain", {.IsForced = true});
    client.FamilyData->Chars->Clear();
    client.FamilyData->MaxCharSlot = 0;
  }
  SimplePcLoadInfo& Add(int32_t slot, const Str& name) {
    const auto hero = Ref<SimplePcLoadInfo>::New();
    hero->Slot = slot, hero->Guid = static_cast<uint64_t>(slot) + 1, hero->Name = name;
    hero->ClassId = 7, hero->Exp = 15, hero->ZoneId = 5;
    client.FamilyData->Chars->AddOrUpdate(hero);
    return *hero;
  }
  // A question is answered with "Delete".
  std::string Press(Tests::Seen list, std::string_view button) {
    list.Click(button);
    std::string said = popups.Take();
    if (said.find('?') == said.npos) return said;
    popups.Press("Delete");
    Settle();
    return popups.Take();
  }
};

TEST_F(HeroListTest, ShowsHeroesAndFreePlaces) {
  const auto list = Show("CharacterListView1");
  const std::string ann = "Ann Lv.2 the wood", bob = "Bob Lv.2 the wood";
  const std::string look = list.Look();
  EXPECT_LT(look.find(ann), look.find(bob));
  const auto count = [&look](std::string_view what) {
    int found = 0;
    for (size_t at = look.find(what); at != look.npos; at = look.find(what, at + 1)) ++found;
    return found;
  };
  EXPECT_EQ(count("[CreateCharacter]"), 4) << look;  // two heroes, one free place, and one to be bought
}

TEST_F(HeroListTest, SaysWhyAHeroCantGo) {
  using Delay = BarrackCharDelayDelete::Response;
  Delay answer;
  server.On<BarrackCharDelayDelete>([&answer](LocalServices::Account&, const auto&) { return answer; });
  const auto list = Show("CharacterListView1");
  EXPECT_EQ(Press(list, "CharacterDelete"), "ours\n");
  Broadcast(UIEvent_SelectChar_Room{2});
  for (const auto& [code, says] : {std::pair{Delay::ErrorCode::IN_TASK, "busy\n"},
                                   {Delay::ErrorCode::IN_RANKINGDUNGEON_CHARACTER, "no: ranked\n"},
                                   {Delay::ErrorCode::REPRESENT_CHAR, "ours\n"}}) {
    answer.Error = code;
    EXPECT_EQ(Press(list, "CharacterDelete"), says);
  }
  client.FamilyData->Chars->GetOrDefault(2)->EquippedItemInventory.Add({});
  EXPECT_EQ(Press(list, "CharacterDelete"), "dressed [OK]\n");
}

TEST_F(HeroListTest, CountsWholeMinutesUntilHeGoes) {
  server.On<BarrackCharDelayDelete>([](LocalServices::Account&, const auto&) {
    return BarrackCharDelayDelete::Response{BarrackCharDelayDelete::Response::ErrorCode::OK, 3630};
  });
  const auto list = Show("CharacterListView1");
  Broadcast(UIEvent_SelectChar_Room{2});
  Press(list, "CharacterDelete");
  const std::string look = list.Row("Bob").Look();
  EXPECT_TRUE(look.find("60:30") != look.npos || look.find("60:29") != look.npos) << look;
  EXPECT_EQ(look.find("the wood"), look.npos);
}

TEST_F(HeroListTest, WhoCantEnterMayTryAgain) {
  int asked = 0;
  server.On<EnterZoneServer>([&asked](LocalServices::Account&, const auto&) {
    ++asked;
    return EnterZoneByChannelCode::Response{.Error = EnterZoneByChannelCode::Response::ErrorCode::PlayerBan};
  });
  const auto lobby = Show("BarrackMain_New");
  Broadcast(UIEvent_SelectChar_Room{2});
  for (int tries = 1; tries <= 2; ++tries) {
    lobby.Click("GameStart");
    lobby.Click("GameStart");
    Settle();
    EXPECT_EQ(asked, tries);
  }
  EXPECT_EQ(popups.Take(), "");

  // Nobody runs a zone for all here.
  client.FamilyData->Chars->GetOrDefault(0)->ZoneId = 6;
  Broadcast(UIEvent_SelectChar_Room{0});
  lobby.Click("GameStart");
  std::string said;
  for (int tries = 0; said.empty() && tries < 100'000; ++tries) {
    client.Update(0.001);
    std::this_thread::sleep_for(std::chrono::microseconds(500));
    said = popups.Take();
  }
  EXPECT_EQ(said, "closed\n");
}

}  // namespace
