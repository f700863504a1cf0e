// What opens over the house's shop: to buy a piece or a package, to see how a room with it would look, and to read about a piece.
#include "frontend/house/FurniturePurchase.h"

#include "client/Session/Client.h"
#include "client/Web/FurnitureRequests.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "frontend/assets/Icons.h"
#include "frontend/house/Barrack.h"
#include "frontend/house/FurniturePanels.h"
#include "frontend/kit/CountPicker.h"
#include "frontend/kit/LabelColor.h"
#include "frontend/kit/Screen.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/windows/UIEvents.h"

using ViewModel::FurnitureGood, ViewModel::FurniturePackage;
using WebGameService::Contracts::FurniturePackageShopBuy, WebGameService::Contracts::FurnitureShopBuy;

namespace {

// The messages with which the popups are opened.
struct GoodToBuy {
  // Good is checked for null when the popup is shown. IsIndoor tells where the player is, and
  // decides whether the piece may be placed from there.
  Ref<FurnitureGood> Good;
  bool IsIndoor = true;
};
struct PackageToBuy {
  Ref<FurniturePackage> Package;
};
struct RowToShow {
  Ptr<IES::IESClass> Row;
};

// The price goes into exactly one of two fields: 300 for an offer that takes paid TP only gives
// PaidTp 300 and Tp 0, and any other offer the reverse. The buy function is only handed on here,
// not called.
Purchase PurchaseOf(const ViewModel::FurnitureOffer& offer, const Str& name, int64_t price, Func<void()> buy) {
  return {.PaidTp = offer.IsPaidTpOnly() ? price : 0, .Tp = offer.IsPaidTpOnly() ? 0 : price, .ItemName = name, .Buy = buy};
}

// One kind of furniture in a package, with how many come in it and how many the family has of
// those it may have.
struct UISlot_BarrackShopPackagePurchaseSlotView final : Slot {
  Use<engine::Texture> Texture_Icon;
  Use<Label> Label_Amount, Label_Count;
  Use<GameObject> IsMax;
  FIELDS(Texture_Icon, Label_Amount, Label_Count, IsMax)

  void Bind(const FurniturePackage::Piece& piece) {
    row_ = piece.Good->Row;
    const int32_t owned = piece.Good->Owned(), limit = piece.Good->Limit();
    // A limit of 0 means that there is none. With 2 owned of 2 the count is red and reads "2 / 2";
    // with 7 owned and no limit it is just "7".
    const bool isFull = limit > 0 && owned >= limit;
    SetItemIcon(*row_, Texture_Icon);
    SetLabelText(Label_Amount, piece.Count > 0 ? Str(Format("x{0}", piece.Count)) : Str(""));
    SetLabelText(Label_Count, RedIf(isFull, limit > 0 ? Format("{0} / {1}", owned, limit) : Format("{0}", owned)));
    SetActive(IsMax, isFull);
  }
  void OnClick_FurnitureInPackage() { ShowFurniture(row_); }
  ACTIONS(OnClick_FurnitureInPackage)

 private:
  Ptr<IES::IESClass> row_;
};

}  // namespace

struct UIElement_BarrackShopPurchasePopupView final : UIElement, Hears<GoodToBuy> {
  Use<Label> UILabel_Name, UILabel_Description, UILabel_Possession, UILabel_Price;
  Use<engine::Texture> UITexture_Icon;
  Use<GameObject> Gob_Pay;
  Use<CountPicker> Count;
  FIELDS(UILabel_Name, UILabel_Description, UILabel_Possession, UILabel_Price, UITexture_Icon, Gob_Pay, Count)

  void On(const GoodToBuy& message) override {
    // The message is only kept here; OnShown fills the popup from it and closes it again if no
    // good has come.
    good_ = message.Good;
    isIndoor_ = message.IsIndoor;
  }
  void OnShown() override {
    if (!good_) return Close();
    const int32_t owned = good_->Owned(), limit = good_->Limit();
    SetItemIcon(*good_->Row, UITexture_Icon);
    SetLabelText(UILabel_Name, IES::GetName(*good_->Row));
    SetLabelText(UILabel_Description, BarrackUIUtil::GetDescription(*good_->Row));
    SetLabelText(UILabel_Possession, limit > 0 ? Format("{0} / {1}", owned, limit) : Format("{0}", owned));
    SetActive(Gob_Pay, good_->IsPaidTpOnly());
    // The picker goes up to what the limit still allows: with 2 owned of 5, that is 3. Its
    // callback writes the price anew for the chosen count, and IfAlive keeps it from touching a
    // popup that is gone.
    Count->Start(limit > 0 ? limit - owned : kNoLimit, IfAlive([this](int32_t) { SetLabelText(UILabel_Price, Grouped(Price())); }));
  }

  void OnClick_Most() {
    // Without a limit there is no highest count to jump to, so the click does nothing.
    if (good_->Limit() > 0) Count->Set(good_->Limit() - good_->Owned());
  }
  void OnClick_BuyAndCollect() {
    const int32_t count = Count->Count();
    const Str name = IES::GetName(*good_->Row);
    // The count is captured by value, so the number that is bought is the one in the question's
    // name and price, even if the picker changes later.
    AskToBuy(PurchaseOf(*good_, count > 1 ? Str(Format("{0} x{1}", name, count)) : name, Price(), [this, count] { Buy(count); }));
  }
  void OnClick_BuyAndDepoly() {
    const auto& row = *good_->Row;
    // A row that names no place counts as indoor. The piece has to fit where the player is now, or
    // the click ends with a message.
    if (!(row.GetStringOrDefault("Place", "Indoor") == (isIndoor_ ? "Indoor" : "Outdoor"))) return Confirm(Text(1938));
    // Only one piece can be placed at a time.
    if (Count->Count() > 1) return Confirm(Text(1939));
    // Nothing is bought yet: the null piece with a class id tells the placing screen to buy it
    // once it has a place. This popup stays if that screen does not open.
    if (!row.Group().empty() && PlaceFurniture({nullptr, row.ClassId()})) Close();
  }
  void OnClick_CloseSelf() { Close(); }
  ACTIONS(OnClick_Most, OnClick_BuyAndCollect, OnClick_BuyAndDepoly, OnClick_CloseSelf)

 private:
  // Stands in for a limit in the picker, which needs some upper bound.
  static constexpr int32_t kNoLimit = 1'000'000;
  // Widened before the multiplication: a price of 3,000 for 1,000,000 pieces is 3,000,000,000,
  // more than 32 bits with a sign can hold.
  int64_t Price() const { return int64_t{good_->Price()} * Count->Count(); }
  void Buy(int32_t count) {
    // The row and the count are copied into the handler, which therefore needs nothing of the
    // popup when the answer comes.
    const auto row = good_->Row;
    Busy([&] { return WebReqFurnitureBuy(client(), row->ClassId(), count); },
         [row, count](const FurnitureShopBuy::Response& answer) {
           using enum FurnitureShopBuy::Response::ErrorCode;
           // Codes that are not in the list get the last text, 1791.
           if (answer.Error != Ok) return Warn(TextOf(answer.Error, {{SHORTAGE_TP, 26}, {CanNotBuy, 1789}, {NotFoundObject, 1790}}, 1791));
           FurnitureItemShopResultPopup(row->ClassName(), count);
         })
        .Finally(IfAlive([this] { Close(); }));
  }

  Ref<FurnitureGood> good_;
  bool isIndoor_ = true;
};
SCREEN(UIElement_BarrackShopPurchasePopupView, "BarrackFurniturePurchasePopup", "UIWindow_BarrackMain");

struct UIElement_BarrackShopPackagePurchasePopupView final : UIElement, Hears<PackageToBuy> {
  Use<Label> UILabel_PackageName, UILabel_Price, UILabel_Discount;
  Use<engine::Texture> UITexture_Icon;
  Use<GameObject> Gob_Sale, Gob_Pay;
  Use<engine::ScrollView> ScrollView;
  Rows<UISlot_BarrackShopPackagePurchaseSlotView> Table;
  FIELDS(UILabel_PackageName, UILabel_Price, UILabel_Discount, UITexture_Icon, Gob_Sale, Gob_Pay, ScrollView, Table)

  void On(const PackageToBuy& message) override { package_ = message.Package; }
  void OnShown() override {
    // As with a single good, the message must have come before the popup is shown.
    if (!package_) return Close();
    const int32_t discount = package_->DiscountRate();
    SetItemIcon(*package_->Row, UITexture_Icon);
    SetLabelText(UILabel_PackageName, IES::GetName(*package_->Row));
    // The tags show the full price in grey and struck through, with the price to pay after it.
    SetLabelText(UILabel_Price, Str(Format("[888888][s]{0}[/s][-]  {1}", package_->FullPrice(), package_->Price())));
    SetLabelText(UILabel_Discount, Str(Format("{0}%", discount)));
    // A rate of 0 hides the sale mark.
    SetActive(Gob_Sale, discount != 0);
    SetActive(Gob_Pay, package_->IsPaidTpOnly());
    Table.Fill(package_->Pieces());
    ScrollView->ToStart();
  }

  void OnClick_Buy() {
    // A package is bought one at a time, so its price goes into the question as it is.
    AskToBuy(PurchaseOf(*package_, IES::GetName(*package_->Row), package_->Price(), [this] { Buy(); }));
  }
  void OnClick_OpenPackageItemInfo() { ShowPackagePreview(package_->Row); }
  void OnClick_CloseSelf() { Close(); }
  ACTIONS(OnClick_Buy, OnClick_OpenPackageItemInfo, OnClick_CloseSelf)

 private:
  void Buy() {
    // Copied, because the handler still needs the row for the result after it has closed the
    // popup.
    const auto row = package_->Row;
    Busy([&] { return WebReqFurniturePackageBuy(client(), row->ClassId()); },
         [this, row](const FurniturePackageShopBuy::Response& answer) {
           using enum FurniturePackageShopBuy::Response::ErrorCode;
           static constexpr struct {
             FurniturePackageShopBuy::Response::ErrorCode Error;
             int32_t Text;
           } kTexts[] = {{Fail, 1791},         {InvalidPackageId, 1300}, {InvalidDisplayTime, 1339}, {InvalidPurchaseCount, 1789},
                         {InvalidGoods, 1790}, {FailedNotEnoughTP, 26}};
           for (const auto& [error, text] : kTexts)
             if (answer.Error == error) Warn(Text(text));
           // After an error the popup stays open, unlike that of a single good, so the player can
           // try again or leave.
           if (answer.Error != Ok) return;
           Close();
           FurniturePackageResultPopup(row->ClassName(), 1);
         });
  }

  Ref<FurniturePackage> package_;
};
SCREEN(UIElement_BarrackShopPackagePurchasePopupView, "BarrackFurniturePackagePurchasePopup", "UIWindow_BarrackMain");

struct UIElement_BarrackShopPreviewPopupView final : UIElement, Hears<RowToShow> {
  Use<engine::Texture> UITexture_Preview;
  FIELDS(UITexture_Preview)

  void On(const RowToShow& package) override {
    // The picture is named by the package's own row, not by the pieces in it.
    SetBarrackPackagePreviewTexture(UITexture_Preview, package.Row->GetStringOrDefault("PreviewIcon"));
  }
  void OnClick_CloseSelf() { Close(); }
  ACTIONS(OnClick_CloseSelf)
};
SCREEN(UIElement_BarrackShopPreviewPopupView, "BarrackShopPreviewPopup", "UIWindow_BarrackMain");

// The shop stays visible under this popup, as it does under the two others below.
void ShowPurchase(const Ref<FurnitureGood>& good, bool isIndoor) {
  Open("BarrackFurniturePurchasePopup", GoodToBuy{good, isIndoor}, {.HidesPrevious = false});
}
void ShowPurchase(const Ref<FurniturePackage>& package) {
  Open("BarrackFurniturePackagePurchasePopup", PackageToBuy{package}, {.HidesPrevious = false});
}
void ShowPackagePreview(Ptr<IES::IESClass> package) { Open("BarrackShopPreviewPopup", RowToShow{package}, {.HidesPrevious = false}); }
