// More room is bought by steps.
#include "client/Account/FamilyInfo.h"
#include "frontend/items/SlotExtend.h"
#include "frontend/kit/LabelColor.h"
#include "frontend/windows/UIGlobal.h"
#include "services/WebGameService/AllRecords.h"
#include "tests/support/Screens.h"

namespace {

struct SlotExtendTest : Tests::Screens {
  ClientLib::Family::FamilyInfo& family = *client.FamilyData;

  SlotExtendTest() {
    for (
        const char* table :
        {R"(<idspace id="FamilyStorage"><class ClassId="1" ClassName="a" TotalAdd="5" CostTP="10"/>
               <class ClassId="2" ClassName="b" TotalAdd="10" CostTP="20"/><class ClassId="3" ClassName="c" TotalAdd="20" CostTP="30"/>
               <class ClassId="4" ClassName="d" TotalAdd="30" CostTP="40"/><class ClassId="9" ClassName="LimitAddCount" Value="4"/></idspace>)",
         R"(<idspace id="MaxCharSlot"><class ClassId="4" ClassName="a"/><class ClassId="5" ClassName="b" CostTP="10"/>
               <class ClassId="1" ClassName="c"/><class ClassId="2" ClassName="d"/><class ClassId="3" ClassName="e"/></idspace>)",
         R"(<idspace id="TextDictionary"><class ClassId="26" Text="Too dear"/><class ClassId="678" Text="Thanks"/><class ClassId="680" Text="No more"/>
               <class ClassId="1292" Text="Heroes"/><class ClassId="1390" Text="Storage"/></idspace>)"})
      tables.Add(table);
    family.Set("StorageExtend", 1);
    family.BonusTp = 60;
    family.MaxCharSlot = 4;
  }
  ~SlotExtendTest() override {
    UIGlobal::CloseAllUI();
    family.Set("StorageExtend", 0);
    family.Tp = family.BonusTp = family.MaxCharSlot = 0;
  }
  static Tests::Seen Popup() { return Find("SlotExtendPopup"); }
  static std::string Offer() {
    const std::string look = Popup().Look();
    return look.substr(0, look.find(" [Plus"));
  }
};

TEST_F(SlotExtendTest, TheSliderAndTheButtonsSayHowMuch) {
  ExtendPopup(ExtendType::FamilyStorage);
  EXPECT_EQ(Offer(), "Storage 45 50 20");
  Popup().Click("Plus");
  EXPECT_EQ(Offer(), "Storage 45 60 50");
  Popup().Click("Plus");
  Popup().Click("Plus");
  EXPECT_EQ(Offer(), Format("Storage 45 70 {0}", RedIf(true, "90")));
  for (const auto& [value, offer] : {std::pair(0.1f, "Storage 45 50 20"), {0.7f, "Storage 45 60 50"}}) {
    engine::Scene::Find("slider")->GetComponent<engine::Slider>()->Change(value);
    EXPECT_EQ(Offer(), offer) << value;
  }
  family.BonusTp = 0;
  Popup().Click("OnClickYesBtn");
  EXPECT_EQ(popups.Take(), "Too dear [OK]\n");
  EXPECT_EQ(Popup().Look(), "");

  family.Set("StorageExtend", 4);
  ExtendPopup(ExtendType::FamilyStorage);
  EXPECT_EQ(popups.Take(), "No more\n");
}

TEST_F(SlotExtendTest, AFamilyHasRoomForAnotherHero) {
  server.With("us", [](LocalServices::Account& account) {
    account.Family.MaxCharSlot = 4;
    account.Family.CurrentCash = Ref<ServiceCommon::CashSimpleInfo>::New(0, 60);
  });
  using WebGameService::Contracts::BarrackCharSlotAdd;
  server.On<BarrackCharSlotAdd>([](LocalServices::Account& account, const BarrackCharSlotAdd&) {
    account.Family.CurrentCash = Ref<ServiceCommon::CashSimpleInfo>::New(0, 50);
    return BarrackCharSlotAdd::Response{BarrackCharSlotAdd::Response::ErrorCode::OK, account.Family.CurrentCash,
                                        ++account.Family.MaxCharSlot};
  });
  ExtendPopup(ExtendType::Character);
  EXPECT_EQ(Offer(), "Heroes 4 5 10");
  Popup().Click("OnClickYesBtn");
  Settle();
  EXPECT_EQ(popups.Take(), "()Thanks\n");
  EXPECT_EQ(family.MaxCharSlot, 5);
  EXPECT_EQ(family.BonusTp, 50);
  ExtendPopup(ExtendType::Character);
  EXPECT_EQ(popups.Take(), "No more\n");
}

}  // namespace
