#include "client/Account/FamilyInfo.h"
#include "frontend/shop/Packages.h"
#include "services/WebGameService/AllRecords.h"
#include "tests/support/Screens.h"

namespace {

using WebGameService::Contracts::LoadBattlePass, WebGameService::Contracts::Models::BattlePass;

struct PackagesTest : Tests::Screens {
  PackagesTest() {
    for (const char* table :
         {R"(<idspace id="Item"><class ClassId="1" ClassName="Ore" Name="Ore" Icon="ore" TexturePath="ui/"/></idspace>)",
          R"(<idspace id="Package"><class ClassId="5" ClassName="Start" Name="A good start" Source="Levels"/></idspace>)",
          R"(<idspace id="LevelUpPackage"><category name="Levels">
               <class ClassId="51" ClassName="Level2" Name="Level 2" RewardGameMoney="100" RewardItem="{Ore:3}"/>
               <class ClassId="52" ClassName="Level9" Name="Level 9" RewardBonusTP="5" RewardItem="{Gone}"/></category></idspace>)"})
      tables.Add(table);
  }
  static std::string LookOf(const ViewModel::PackageInfoViewModel& package) {
    std::string look(package.Name);
    for (const auto& step : package.SubInfoList) {
      look += Format("; {0}{1}:", step->RewardTitle(), step->Completed() ? " (done)" : "");
      for (const auto& icon : step->RewardItemList) look += Format(" {0}x{1}", icon->ItemTip, icon->StackCount());
    }
    return look;
  }
};

TEST_F(PackagesTest, TheHeroSeesThoseThatHeHasAShareIn) {
  server.On<LoadBattlePass>([](auto&, const LoadBattlePass&) {
    LoadBattlePass::Response answer;
    BattlePass pass;
    pass.Id = 5;
    pass.CompletedList = {51};
    answer.BattlePassList.Add(pass);
    pass.Id = 404;
    answer.BattlePassList.Add(pass);
    pass.Scope = BattlePass::EScope::Character;
    pass.CharacaterGuid = 77;
    answer.BattlePassList.Add(pass);
    return answer;
  });
  const auto packages = Ref<ViewModel::PackagePopupViewModel>::New();
  packages->InitBattlePassList();
  Settle();
  ASSERT_EQ(packages->PackageList().size(), 1);
  EXPECT_EQ(LookOf(*packages->PackageList().begin()->second), "A good start; Level 2 (done): x100 Orex3; Level 9: TPx5");
}

TEST_F(PackagesTest, TheShopShowsOneThatThereIs) {
  EXPECT_EQ(LookOf(*ViewModel::PackageOf(5)), "A good start; Level 2: x100 Orex3; Level 9: TPx5");
  EXPECT_FALSE(ViewModel::PackageOf(404));
}

}  // namespace
