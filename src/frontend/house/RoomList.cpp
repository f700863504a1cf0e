// Where one can go in the house: outside, into one of its rooms, and how to get another one.
#include "client/Account/FamilyInfo.h"
#include "client/Session/Client.h"
#include "client/Web/BarrackRequests.h"
#include "data/IES/IESTable.h"
#include "data/IES/IESTableManager.h"
#include "frontend/house/FurnitureHud.h"
#include "frontend/kit/Screen.h"
#include "frontend/windows/UIEvents.h"
#include "frontend/windows/UIGlobal.h"

using WebGameService::Contracts::BarrackExpand;

namespace {

// Room 0 is outside. Rooms beyond those that the family has can be bought.
struct UISlot_BarrackRoom final : Slot {
  Use<GameObject> On{"On"}, Selected, Lock{"Lock"};
  Use<Label> Label_Select, Label_Lock;
  FIELDS(On, Selected, Lock, Label_Select, Label_Lock)

  Func<void()> Go;  // none for the one that is shown
  void Bind(int32_t number) {
    const bool isOwned = number <= client().FamilyData->MaxBarrackSlot();
    const bool isHere = number > 0 && number == RoomInSight() + 1;
    SetActive(On, isOwned);
    SetActive(Selected, isHere);
    SetActive(Lock, !isOwned);
    SetLabelText(Label_Select, !isOwned ? Str("") : number == 0 ? Text(1211) : Format("{0}{1}", number, Text(2053)));
    SetLabelText(Label_Lock, isOwned ? Str("") : Text(2035));
  }
  void OnClick() {
    if (Go) Go();
  }
  ACTIONS(OnClick)
};

}  // namespace

struct UIElement_BarrackRoomList final : UIElement {
  Rows<UISlot_BarrackRoom> Table;
  Use<engine::ScrollView> ScrollView;
  FIELDS(Table, ScrollView)

  void OnShown() override {
    Fill();
    ScrollView->ToStart();
  }
  void OnClick_Close() { Close(); }
  ACTIONS(OnClick_Close)

 private:
  void Fill() {
    const auto rooms = IES::IESTableManager::GetTable("MaxBarrackSlot");
    std::vector<int32_t> numbers{0};
    for (size_t i = 0; rooms && i < rooms->Rows().size(); ++i) numbers.push_back(static_cast<int32_t>(i) + 1);
    const int32_t owned = client().FamilyData->MaxBarrackSlot();
    Table.Fill(numbers, [&](UISlot_BarrackRoom& slot, int32_t number) {
      slot.Bind(number);
      slot.Go = [this, number, owned] { number > owned ? AskForRoom() : GoTo(number); };
    });
  }
  void GoTo(int32_t number) {
    if (number == RoomInSight() + 1) return;
    constexpr char kHouse[] = "UIWindow_BarrackMain";  // it lets one in, and its screens hear where one is
    number == 0 ? SendTo(kHouse, UIEvent_RoomChangedOutdoor{}) : SendTo(kHouse, UIEvent_RoomChangedSlot{number - 1});
    Close();
  }
  void AskForRoom() {
    const auto next = IES::IESTableManager::GetClass("MaxBarrackSlot", client().FamilyData->MaxBarrackSlot() + 1);
    if (!next) return Confirm(Text(680));
    const int32_t price = next->GetIntOrDefault("CostTP");
    AskToBuy({.Tp = price, .Message = Text(2034, price), .Buy = [this] { Buy(); }});
  }
  void Buy() {
    Busy([this] { return WebReqBarrackExpend(client()); },
         [this](const BarrackExpand::Response& answer) {
           using enum BarrackExpand::Response::ErrorCode;
           if (answer.Error == Ok) return Fill();
           Confirm(Text(answer.Error == SlotOver ? 680 : answer.Error == ShortageTP ? 26 : 1121));
         });
  }
};
SCREEN(UIElement_BarrackRoomList, "BarrackRoomListPopUp", "UIWindow_BarrackMain");
