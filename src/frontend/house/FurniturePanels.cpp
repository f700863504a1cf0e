/*
 * Runs the popups for a piece of furniture: its description, its next level, a running improvement
 * and its result, and the clearing of a whole room. The free functions wrap their arguments in a
 * small message and open a screen by name; the screen's On takes the message and fills the labels
 * or keeps what later clicks need. Clicks that change something send a web request through Busy,
 * and the handler of the answer closes the screen. The improvement popup notes the texts before
 * and after while the piece still has its old level, and hands them to the result popup.
 */
#include "frontend/house/FurniturePanels.h"

#include "client/Account/FamilyInfo.h"
#include "client/Account/FurnitureInventory.h"
#include "client/Session/Client.h"
#include "client/Web/FurnitureRequests.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "frontend/assets/Icons.h"
#include "frontend/house/Barrack.h"
#include "frontend/house/FurnitureStore.h"
#include "frontend/kit/LabelColor.h"
#include "frontend/kit/Screen.h"
#include "frontend/kit/Tables.h"
#include "frontend/rules/Times.h"
#include "frontend/windows/UIEvents.h"
#include "frontend/windows/UIGlobal.h"

using ClientLib::Family::FurnitureLevel;
using namespace ClientLib::BarrackRequests;
using namespace WebGameService::Contracts;

namespace {

// Row is the furniture and Level the row of its level; a null Level makes the description use the
// first one.
struct FurnitureToShow {
  Ptr<IES::IESClass> Row, Level;
};
// Opens both the popup for the next level and the one for a running improvement. Both need a piece
// with levels, which ShowNextLevel and ShowImprovement check before they open them.
struct PieceToImprove {
  Ref<Furniture> Piece;
};
// A copy of what the result popup shows, so that it does not depend on the piece, whose level may
// have moved on by then.
struct Improved {
  Ptr<IES::IESClass> Row;
  int32_t Level = 0;  // before
  Str Before, Now;
};

// What a level brings: "It can hold +5".
Str LevelLine(const Furniture& piece, Ptr<const FurnitureLevel> level) {
  // A level without a row, such as one that the level table does not have, gives an empty line.
  if (!level) return "";
  switch (piece.Type) {
    case ClientLib::Family::EFurnitureType::Product:
      return Format("{0} +{1}", Text(1783), level->MaxReward);
    case ClientLib::Family::EFurnitureType::Facility:
      return Format("{0} +{1}", Text(piece.IES->GetStringOrDefault("FacilityType") == "Task" ? 1785 : 1784), level->MaxSlotCount);
    default:
      // The bonus is formatted twice: a value of 5 first becomes "+5", which then fills the gap in
      // the option's description.
      return Format(TextIn("CP", piece.IES->GetStringOrDefault("PossessOption"), "Description"),
                    Format("+{0}", level->PossessOptionPerLevel));
  }
}
Str LevelName(int32_t level) { return Format("Lv.{0}", level); }

// Texts that tell why the service refused.
template <class Code>
void TellWhy(Code code, std::initializer_list<std::pair<Code, int32_t>> texts, std::string_view request) {
  // The first pair with this code decides the text. A code that is not in the list shows nothing
  // to the player and is logged with the name of the request.
  for (const auto& [known, text] : texts)
    if (code == known) return Toast(Text(text));
  Logger::Log::Error("FurniturePanels", "{0} - {1}", request, EnumName(code));
}

}  // namespace

// What it is.

struct UIElement_BarrackFurnitureInfoView final : UIElement, Hears<FurnitureToShow> {
  Use<engine::Texture> UITexture_Icon;
  Use<Label> UILabel_Name, UILabel_Description;
  Use<engine::ScrollView> ScrollView;
  FIELDS(UITexture_Icon, UILabel_Name, UILabel_Description, ScrollView)

  void On(const FurnitureToShow& shown) override {
    SetItemIcon(*shown.Row, UITexture_Icon);
    SetLabelText(UILabel_Name, IES::GetName(*shown.Row));
    SetLabelText(UILabel_Description, BarrackUIUtil::GetDescription(*shown.Row, shown.Level));
    // The new text may be shorter than the one before, so the view goes back to the top.
    ScrollView->ToStart();
  }
  void OnClick_Close() { Close(); }
  ACTIONS(OnClick_Close)
};
SCREEN(UIElement_BarrackFurnitureInfoView, "BarrackFurnitureInfo", "UIWindow_BarrackMain");

void ShowFurniture(Ptr<IES::IESClass> furniture) {
  // No level is given for furniture that the family does not have yet, and what lies under the
  // popup stays visible.
  Open("BarrackFurnitureInfo", FurnitureToShow{furniture, nullptr}, {.HidesPrevious = false});
}
void ShowFurniture(const Ref<Furniture>& piece) {
  const auto leveled = piece->AsLeveled();
  // Furniture without levels and a level without a row both end as a null level here.
  const auto level = leveled ? leveled->GetCurrentLevelTable() : nullptr;
  Open("BarrackFurnitureInfo", FurnitureToShow{piece->IES, level ? level->IES : nullptr}, {.HidesPrevious = false});
}

// Its next level.

struct UIElement_BarrackFurnitureLevelUpView final : UIElement, Hears<PieceToImprove> {
  Use<engine::Texture> UITexture_Icon;
  Use<Label> UILabel_FurnitureName, UILabel_CurFurnitureLevel, UILabel_NextFurnitureLevel, UILabel_CurCount, UILabel_NextCount,
      UILabel_Time;
  FIELDS(UITexture_Icon, UILabel_FurnitureName, UILabel_CurFurnitureLevel, UILabel_NextFurnitureLevel, UILabel_CurCount, UILabel_NextCount,
         UILabel_Time)

  void On(const PieceToImprove& shown) override {
    piece_ = shown.Piece;
    const auto leveled = piece_->AsLeveled();
    const auto level = leveled->GetCurrentLevelTable();
    SetItemIcon(*piece_->IES, UITexture_Icon);
    SetLabelText(UILabel_FurnitureName, IES::GetName(*piece_->IES));
    SetLabelText(UILabel_CurFurnitureLevel, LevelName(leveled->Level));
    SetLabelText(UILabel_NextFurnitureLevel, LevelName(leveled->Level + 1));
    SetLabelText(UILabel_CurCount, LevelLine(*piece_, level));
    // The row of the next level is looked up by number: at level 3, the left side describes 3 and
    // the right side 4.
    SetLabelText(UILabel_NextCount, LevelLine(*piece_, leveled->GetLevelTable(leveled->Level + 1)));
    // The time to reach the next level stands in the row of the current one.
    SetLabelText(UILabel_Time, ParseToTimeLongString(ETime::Minute, level ? level->DurationMin : 0));
  }

  void OnClick_Ok() {
    // Each kind of furniture has its own warning; what is neither a facility nor a product gets
    // the last text.
    const Str warning = piece_->AsFacility() ? Text(1757) : piece_->AsProduct() ? Text(2075) : Text(1758);
    // The request goes out only from the second button of the question, not from the click itself.
    Ask(Question{.Message = Text(1745), .Warning = warning, .Buttons = {{}, {Text(718), [this] { Improve(); }}}, .IsBlocking = true});
  }
  void OnClick_Close() { Close(); }
  ACTIONS(OnClick_Ok, OnClick_Close)

 private:
  void Improve() {
    Busy([this] { return WebReqFurnitureLevelUp(client(), piece_->Guid); },
         [this](const BarrackInteriorUpdateResponse& answer) {
           using enum BarrackInteriorUpdateResponse::ResultCode;
           // OK is in the list too, so success is told in the same way as a known refusal. The
           // popup closes after either.
           TellWhy(answer.result, {{OK, 1797}, {ALREADY_MAX_LEVEL, 399}, {BeOnLevelUp, 946}, {BeOnTask, 945}}, "WebReqFurnitureLevelUp");
           Close();
         });
  }

  Ref<Furniture> piece_;
};
SCREEN(UIElement_BarrackFurnitureLevelUpView, "BarrackFurnitureLevelUpPopup", "UIWindow_BarrackMain");

void ShowNextLevel(const Ref<Furniture>& piece) {
  // The popup reads the level without a check, so furniture without levels must stop here.
  if (piece->AsLeveled()) Open("BarrackFurnitureLevelUpPopup", PieceToImprove{piece});
}

// On its way there.

struct UIElement_BarrackFurnitureCompleteView final : UIElement, Hears<PieceToImprove> {
  Use<engine::Texture> UITexture_Icon;
  Use<Label> UILabel_Name, UILabel_CurrLevel, UILabel_NextLevel, UILabel_Time;
  Use<GameObject> Obj_Progress, Obj_Complete;
  FIELDS(UITexture_Icon, UILabel_Name, UILabel_CurrLevel, UILabel_NextLevel, UILabel_Time, Obj_Progress, Obj_Complete)

  void On(const PieceToImprove& shown) override {
    piece_ = shown.Piece;
    const auto leveled = piece_->AsLeveled();
    // Worked out while the piece is still at its old level. After the improvement, the same calls
    // could describe the level after that.
    result_ = {piece_->IES, leveled->Level, LevelLine(*piece_, leveled->GetCurrentLevelTable()),
               LevelLine(*piece_, leveled->GetLevelTable(leveled->Level + 1))};
    SetItemIcon(*piece_->IES, UITexture_Icon);
    SetLabelText(UILabel_Name, IES::GetName(*piece_->IES));
    SetLabelText(UILabel_CurrLevel, Format("{0}\n{1}", LevelName(leveled->Level), result_.Before));
    SetLabelText(UILabel_NextLevel, AppendColor(Format("{0}\n{1}", LevelName(leveled->Level + 1), result_.Now), LabelColorType::Tuscan));
    // Chooses between progress and completion at once, so the popup does not first show the wrong
    // one.
    Update();
  }

  void OnClick_Cancel() {
    // An improvement whose time is over can be completed but no longer cancelled.
    if (IsDue()) return;
    Ask(Question{.Message = Text(1772), .Buttons = {{Text(828)}, {Text(2044), [this] { Cancel(); }}}});
  }
  void OnClick_CompleteImmediately() {
    const auto level = piece_->AsLeveled()->GetCurrentLevelTable();
    if (IsDue() || !level) return;
    // The price comes from the current level's row. A shortage is told before the question, so the
    // player is not asked to confirm what cannot be paid.
    const Price price{PriceType::Tp, level->UpgradeTp};
    if (const Str shortage = price.Shortage(); !shortage.empty()) return Toast(shortage);
    Ask(Question{
        .Message = Text(1080), .Cost = price, .Buttons = {{}, {Text(311), [this] { Complete(WebReqFurnitureLevelUpCashComplete); }}}});
  }
  void OnClick_Complete() {
    // The free way works only once the time is over; before that the click does nothing.
    if (IsDue()) Complete(WebReqFurnitureLevelUpComplete);
  }
  void OnClick_Close() { Close(); }
  ACTIONS(OnClick_Cancel, OnClick_CompleteImmediately, OnClick_Complete, OnClick_Close)

 private:
  // Measured against UTC, so LevelUpEndTime has to be in UTC as well. The result is negative once
  // the end has passed, and IsDue is true from exactly zero on.
  TimeSpan Left() const { return piece_->AsLeveled()->LevelUpEndTime - DateTime::UtcNow(); }
  bool IsDue() const { return Left() <= TimeSpan(); }
  void Update() override {
    if (!piece_) return;
    ShowOnly(IsDue(), Obj_Progress, Obj_Complete);
    // The time is written only while some is left, so the label never gets a negative one.
    if (!IsDue()) SetLabelText(UILabel_Time, GetTime(Left()));
  }
  void Cancel() {
    // A request that is still running keeps a second one from being sent for the same piece.
    if (IsBusy()) return;
    Busy([this] { return WebReqFurnitureLevelUpCancel(client(), piece_->Guid); },
         [this](const BarrackInteriorUpgradeCancelResponse& answer) {
           using enum BarrackInteriorUpgradeCancelResponse::ErrorCode;
           if (answer.Error != Ok) Toast(Text(answer.Error == NotFoundObject ? 951 : 1121));
           Close();
         });
  }
  // Paid and free completion differ only in the request, which comes in as a function; both
  // answers are handled alike.
  void Complete(Promise<BarrackInteriorUpgradeCompleteResponse> (*request)(ClientLib::Client&, uint64_t)) {
    if (IsBusy()) return;
    Busy([&] { return request(client(), piece_->Guid); },
         [this](const BarrackInteriorUpgradeCompleteResponse& answer) {
           using enum BarrackInteriorUpgradeCompleteResponse::ResultCode;
           // This popup closes whatever the answer is, before the result or the reason for a
           // refusal appears.
           Close();
           if (answer.result == OK) return void(Open("BarrackFurnitureLevelupResultPopup", result_));
           TellWhy(answer.result, {{SHORTAGE_TP, 26}, {NOT_FOUND_OBJECT, 951}, {NOT_YET_COMPLETE, 953}}, "complete error");
         });
  }

  Ref<Furniture> piece_;
  Improved result_;
};
SCREEN(UIElement_BarrackFurnitureCompleteView, "BarrackFurnitureCompletePopup", "UIWindow_BarrackMain");

void ShowImprovement(const Ref<Furniture>& piece) {
  if (piece->AsLeveled()) Open("BarrackFurnitureCompletePopup", PieceToImprove{piece});
}

struct UIElement_BarrackFurnitureLevelupResultPopupView final : UIElement, Hears<Improved> {
  Use<engine::Texture> Texture_Icon;
  Use<Label> Label_FurnitureName, Label_PrevLevel, Label_ResultLevel, Label_PrevLevelDescription, Label_ResultLevelDescription;
  FIELDS(Texture_Icon, Label_FurnitureName, Label_PrevLevel, Label_ResultLevel, Label_PrevLevelDescription, Label_ResultLevelDescription)

  void On(const Improved& piece) override {
    SetItemIcon(*piece.Row, Texture_Icon);
    SetLabelText(Label_FurnitureName, IES::GetName(*piece.Row));
    SetLabelText(Label_PrevLevel, LevelName(piece.Level));
    // Level is the one before, so a piece that was at 3 shows 3 and 4.
    SetLabelText(Label_ResultLevel, LevelName(piece.Level + 1));
    SetLabelText(Label_PrevLevelDescription, piece.Before);
    SetLabelText(Label_ResultLevelDescription, piece.Now);
  }
  void OnClick_ClosePopup() { Close(); }
  ACTIONS(OnClick_ClosePopup)

 private:
  bool CloseCheck() override { return false; }  // it is to be read
};
SCREEN(UIElement_BarrackFurnitureLevelupResultPopupView, "BarrackFurnitureLevelupResultPopup", "UIWindow_BarrackMain");

// All of a room.

struct RoomToClear {
  int32_t Room = 0;
};
// Sends back the pieces of one room. The two check marks hold their choice themselves: whether
// their objects are active is what PiecesToWithdraw receives.
struct UIElement_BarrackFurnitureWithdrawView final : UIElement, Hears<RoomToClear> {
  Use<GameObject> Check, Check1;
  FIELDS(Check, Check1)

  void On(const RoomToClear& message) override { room_ = message.Room; }
  void OnClick_Check() { SetActive(Check, !Check->Active()); }
  void OnClick_Check1() { SetActive(Check1, !Check1->Active()); }
  void OnClick_ReqWithDraw() {
    const auto pieces = ViewModel::PiecesToWithdraw(room_, Check->Active(), Check1->Active());
    // With nothing to withdraw, no request is sent.
    if (pieces.empty()) return Close();
    // The request takes the whole list, and the handler keeps its own copy, since the click has
    // long returned when the answer comes.
    Busy([&] { return WebReqFurnitureWithdraw(client(), pieces); },
         [this, pieces](const BarrackInteriorPlacementOrWithdrawResponse& answer) {
           Seq<uint64_t> gone{empty};
           // A failure without a list of errors means that no piece went back. With a list, only
           // the pieces in it stayed: of 5 pieces with 2 errors, 3 are gone.
           const bool hasFailed = answer.result == BarrackInteriorPlacementOrWithdrawResponse::ResultCode::Fail && answer.Errors.empty();
           for (const uint64_t guid : pieces)
             if (!hasFailed && !answer.Errors.contains(guid)) gone.Add(guid);
           // Sent before the message and the closing, and only with the pieces that really went
           // back, so the main window does not remove one that still stands in the room.
           SendTo("UIWindow_BarrackMain", UIEvent_CollectSelectedItem{gone});
           if (gone.size() < pieces.size()) Toast(Text(1130));
           Close();
         });
  }
  void OnClick_CloseSelf() { Close(); }
  ACTIONS(OnClick_Check, OnClick_Check1, OnClick_ReqWithDraw, OnClick_CloseSelf)

 private:
  void OnShown() override {
    // Both marks start unset each time, so a choice from an earlier room does not carry over.
    SetActive(Check, false);
    SetActive(Check1, false);
  }
  int32_t room_ = 0;
};
SCREEN(UIElement_BarrackFurnitureWithdrawView, "BarrackFurnitureWithDrawPopup", "UIWindow_BarrackMain");

void AskToClearRoom(int32_t room) { Open("BarrackFurnitureWithDrawPopup", RoomToClear{room}, {.HidesPrevious = false}); }

// Opens over a hidden house and tells whether it did open; the shop closes its purchase popup only
// then.
bool PlaceFurniture(const PieceToPlace& piece) { return !!Open("BarrackRingCommand", piece, {.HidesAll = true}); }
