// What visitors have written in a family's house, and the friends whose houses one can visit.
#include <algorithm>
#include <map>

#include "client/Account/FamilyInfo.h"
#include "client/Session/Client.h"
#include "client/Web/FriendRequests.h"
#include "client/Web/FurnitureRequests.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/LabelColor.h"
#include "frontend/kit/Tabs.h"
#include "frontend/rules/Names.h"
#include "frontend/rules/Times.h"
#include "frontend/shell/TextDictionary.h"
#include "frontend/windows/TopBar.h"
#include "frontend/windows/UIGlobal.h"
#include "services/WebGameService/Friends.h"

using namespace WebGameService::Contracts;
using WebGameService::Contracts::Models::FriendUserData;
using OrderType = BarrackWallboardLoad::OrderType;

namespace {

constexpr char kLogger[] = "BarrackWallboardViewModelExtension";
constexpr int32_t kMaxLength = 240;

struct UISlot_WallBoardView final : Slot {
  Use<Label> Label_Name, Label_Memo, Label_Day;
  Use<GameObject> Btn_Delete;
  FIELDS(Label_Name, Label_Memo, Label_Day, Btn_Delete)

  Func<void()> Remove;
  void OnClick_RemoveThis() { Remove(); }
  ACTIONS(OnClick_RemoveThis)
};

struct UIElement_WallBoardView final : UIElement {
  Rows<UISlot_WallBoardView> Table_Memo;
  Use<engine::ScrollView> ScrollView_Memo;
  Use<Input> Input_Memo;
  Use<GameObject> Empty;
  FIELDS(Table_Memo, ScrollView_Memo, Input_Memo, Empty)

  // Empty: the player's own.
  void Init(const Str& family) {
    family_ = family.empty() ? client().FamilyData->FamilyName : family;
    memos_.clear();
    newest_ = oldest_ = 0;
    Draw();
    Load(OrderType::Standard);
  }
  void OnClick_WallboardInput() {
    const Str text = Input_Memo->Value;
    Input_Memo->Change("");
    if (text.empty()) return Confirm(TextDictionary::TextLengthMin(0, 1));
    Busy([&] { return WebReqBarrackWallboardWrite(client(), family_, text); },
         [this, text](const BarrackWallboardWrite::Response& answer) { Written(text, answer); });
  }
  ACTIONS(OnClick_WallboardInput)

 private:
  void OnShown() override {
    LimitTextLength(*Input_Memo, kMaxLength);
    // Drawn beyond its start or its end, the list asks for more.
    Listen(ScrollView_Memo->OnDropped, [this] {
      const float past = ScrollView_Memo->PastEdge().y;
      if (past != 0) Load(memos_.empty() ? OrderType::Standard : past > 0 ? OrderType::New : OrderType::Old);
    });
  }

  void Load(OrderType order) {
    const uint64_t from = order == OrderType::New ? newest_ : order == OrderType::Old ? oldest_ : 0;
    Busy([&] { return WebReqBarrackWallboardLoad(client(), family_, order, from); },
         [this, order](const BarrackWallboardLoad::Response& answer) {
           if (answer.Error != BarrackWallboardLoad::Response::ErrorCode::Ok)
             return Logger::Log::Error(kLogger, "{0}", EnumName(answer.Error));
           for (const auto& memo : answer.Memos) {
             memos_[memo.MemoGuid] = memo;
             newest_ = std::max(newest_, memo.MemoGuid);
             oldest_ = oldest_ ? std::min(oldest_, memo.MemoGuid) : memo.MemoGuid;
           }
           for (const uint64_t guid : answer.DeleteMemos) memos_.erase(guid);
           Draw();
           if (order != OrderType::Old) ScrollView_Memo->ToStart();
         });
  }
  void Written(const Str& text, const BarrackWallboardWrite::Response& answer) {
    using enum BarrackWallboardWrite::Response::ErrorCode;
    switch (answer.Error) {
      case OK:
        memos_[answer.MemoGuid] = {client().FamilyData->FamilyName, true, answer.MemoGuid, text, DateTime::Now()};
        Draw();
        return ScrollView_Memo->ToStart();
      case OverText:
        return Confirm(TextDictionary::TextLengthMax(kMaxLength / 2, kMaxLength));
      case Slang:
        return Confirm(answer.ErrorText.empty() ? Text(1127)
                                                : Format("{0} : {1}", Text(1127), AppendColor(answer.ErrorText, LabelColorType::LightRed)));
      case Block:
        return Confirm(Text(1983));
      default:
        Logger::Log::Error(kLogger, "{0}", EnumName(answer.Error));
    }
  }
  void Remove(uint64_t guid) {
    Busy([&] { return WebReqBarrackWallboardDelete(client(), guid); },
         [this, guid](const BarrackWallboardDelete::Response& answer) {
           using enum BarrackWallboardDelete::Response::ErrorCode;
           if (answer.Error != OK && answer.Error != AlreadyDeleted)
             return Logger::Log::Error(kLogger, "RemoveMemo - {0}", EnumName(answer.Error));
           memos_.erase(guid);
           Draw();
         });
  }
  void Draw() {
    const bool isMine = family_ == client().FamilyData->FamilyName;
    SetActive(Empty, memos_.empty());
    Table_Memo.Fill(memos_, [&](UISlot_WallBoardView& slot, const auto& entry) {
      const auto& [guid, memo] = entry;
      SetLabelText(slot.Label_Name, memo.WriterName);
      SetLabelText(slot.Label_Memo, memo.Text);
      SetLabelText(slot.Label_Day, GetDateAndTimeString(memo.CreateTime));
      SetActive(slot.Btn_Delete, isMine || memo.Mine);
      slot.Remove = [this, guid = guid] { Remove(guid); };
    });
  }

  Str family_;
  std::map<uint64_t, BarrackWallboardMemo, std::greater<>> memos_;  // newer ones have greater guids
  uint64_t newest_ = 0, oldest_ = 0;                                // of those that were loaded
};

struct UISlot_BarrackFriendView final : Slot {
  Use<Label> Label_FamilyName;
  FIELDS(Label_FamilyName)

  void Bind(const FriendUserData& family) {
    name_ = family.FamilyName;
    SetLabelText(Label_FamilyName, name_);
  }
  void OnClick_Visit() { Broadcast(UIEvent_BarrackVisit{name_}); }
  ACTIONS(OnClick_Visit)

 private:
  Str name_;
};

struct UIElement_BarrackFriendView final : UIElement {
  Rows<UISlot_BarrackFriendView> grid;
  Use<engine::ScrollView> sv;
  Use<GameObject> Empty;
  FIELDS(grid, sv, Empty)

 private:
  void OnShown() override {
    grid.Fill(Seq<FriendUserData>{empty});
    SetActive(Empty, false);
    Busy([this] { return ClientLib::FriendRequest::WebReqGetGameFriends(client()); },
         [this](const Seq<FriendUserData>& friends) {
           grid.Fill(friends);
           SetActive(Empty, friends.empty());
           sv->ToStart();
         });
  }
};

}  // namespace

struct UIElement_WallBoardMainView final : UIElement, Hears<Str> {
  Use<UIElement_TopBarView> Topbar;
  Tabs Grid_Tab;
  Use<Label> UILabel_FamilyName;
  Use<UIElement_WallBoardView> WallboardView;
  Use<UIElement_BarrackFriendView> FriendView;
  FIELDS(Topbar, Grid_Tab, UILabel_FamilyName, WallboardView, FriendView)

  // The family; without one it is the player's own.
  void On(const Str& family) override { family_ = family; }
  void OnShown() override {
    Topbar->SetTitle(Text(1992));
    Topbar->ChangeState(ViewModel::TopBarType::Barrack);
    Topbar->SetLeftAction(IfAlive([this] { Close(); }));
    Topbar->SetRightAction(IfAlive([this] { Close(); }));
    SetLabelText(UILabel_FamilyName, family_.empty() ? client().FamilyData->FamilyName : family_);
    Grid_Tab.Fill(IES::IESTableManager::GetByCategory("UITabList", family_.empty() ? "BarrackWallBoard" : "BarrackFriendWallBoard"),
                  IfAlive([this](const Str& tab) { ShowTab(tab == "WallBoard" || tab == "FriendWallBoard"); }));
    if (!Grid_Tab.All().empty()) Grid_Tab.Choose(Str(Grid_Tab.All()[0].Key));
  }
  void OnHidden() override { family_ = ""; }

 private:
  void ShowTab(bool isBook) {
    SetActive(WallboardView, isBook);
    SetActive(FriendView, !isBook);
    if (isBook) WallboardView->Init(family_);
  }
  Str family_;
};
SCREEN(UIElement_WallBoardMainView, "BarrackWallboardMain", "UIWindow_BarrackMain");
// The same one, while one visits another family.
static const ScreenClass visited([](GameObject& object) -> UIElement& { return engine::Attach<UIElement_WallBoardMainView>(object); },
                                 "BarrackFriendWallboard", "UIWindow_BarrackVisit");
