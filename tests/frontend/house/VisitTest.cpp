// On the way to a friend's house and back, by clicks on what one sees.
#include "client/Web/FriendRequests.h"
#include "frontend/kit/Popups.h"
#include "frontend/windows/UIEvents.h"
#include "frontend/windows/UIGlobal.h"
#include "services/WebGameService/Friends.h"
#include "tests/support/Start.h"

using engine::Scene::Find;

namespace {

struct VisitTest : Tests::Start {
  void ComeHome() { Download(), Login(), Found(), MakeHero(), GoHome(); }
  static bool InHouse(std::string_view name) {
    const auto house = Find("House");
    return house && house->IsActiveInTree() && house->Find(name);
  }
};

TEST_F(VisitTest, ShowsTheHouseOfAFriend) {
  ComeHome();
  bool areFriends = false;
  ClientLib::FriendRequest::WebReqGetGameFriendRequestsMe(client).Then([&](const auto& requests) {
    for (const auto& request : requests)
      if (request.FamilyName == "Ann")
        ClientLib::FriendRequest::WebReqGameFriendDecide(client, request.RequestIdx, true, "Ann").Then([&](const auto&) {
          areFriends = true;
        });
  });
  Until("friend", [&] { return areFriends; });

  Click("Btn_Wallboard");
  Click("Btn_Tab");  // friends: that of the book is chosen
  Click("Visit");
  Until("Anna and her fellow", [] { return Sees("Anna") && InHouse("1") && InHouse("Herbalist"); });
  EXPECT_FALSE(Shown("UIWindow_BarrackMain"));
  EXPECT_TRUE(InHouse("0")) << "the guest";
  EXPECT_TRUE(InHouse("bed"));
  EXPECT_FALSE(InHouse("weapon_stand")) << "that is at home";
  EXPECT_FALSE(InHouse("bench"));

  Click("Outside");
  Until("garden", [] { return InHouse("bench") && InHouse("1"); });
  EXPECT_FALSE(InHouse("bed"));

  Click("Guest book");
  Write("Input_Memo", "Nice flowers!");
  Click("Btn_Write");
  Until("memo of ours", [] { return Sees("Wanderers") && Sees("Nice flowers!") && !IsBusy(); });
  UIGlobal::CloseTopUI();
  Until("garden again", [] { return !!Shown("BarrackVisit"); });

  Click("Btn_CharacterInfo");
  Until("her things", [] { return !!Shown("CharInfoPopup"); });
  UIGlobal::CloseTopUI();

  // From there to the next one, here the same.
  Click("Guest book");
  Click("Btn_Tab");
  Click("Visit");
  Until("house again", [] { return Shown("BarrackVisit") && InHouse("bed") && InHouse("1") && !IsBusy(); });
  EXPECT_FALSE(InHouse("bench"));

  UIGlobal::CloseTopUI();
  Until("own house", [] { return Shown("UIWindow_BarrackMain") && InHouse("weapon_stand") && InHouse("0"); });
  EXPECT_FALSE(Shown("UIWindow_BarrackVisit"));
  EXPECT_FALSE(InHouse("Herbalist"));
}

TEST_F(VisitTest, EndsAtHomeIfNobodyKnowsTheFamily) {
  ComeHome();
  // One comes back to where one was.
  Click("Rooms");
  Click("Outside");
  Until("own garden", [] { return !InHouse("piano") && InHouse("0") && !IsBusy(); });
  Broadcast(UIEvent_BarrackVisit{"Nobody"});
  Until("own garden again", [] { return Shown("UIWindow_BarrackMain") && !Shown("UIWindow_BarrackVisit") && InHouse("0"); });
  EXPECT_FALSE(InHouse("piano"));
  Click("Inside");
  Until("own house", [] { return InHouse("piano"); });

  for (const char* family : {"", "Nobody"}) {
    Broadcast(UIEvent_BarrackVisit{family});
    Until("own house", [] { return Shown("UIWindow_BarrackMain") && !Shown("UIWindow_BarrackVisit") && InHouse("piano") && InHouse("0"); });
  }
}

}  // namespace
