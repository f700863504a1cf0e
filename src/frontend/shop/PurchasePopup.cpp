// Whether to pay with TP. It tells what will be left, or that it isn't enough; then "Yes" asks the service all the same, which refuses.
#include <algorithm>

#include "client/Account/FamilyInfo.h"
#include "client/Session/Client.h"
#include "frontend/kit/LabelColor.h"
#include "frontend/kit/Screen.h"
#include "frontend/system/ShownPopups.h"

namespace {

constexpr char kGrey[] = "[747474]";

Str Red(int64_t number) { return AppendColor(Grouped(number), LabelColorType::LightRed); }

Str Change(int64_t before, int64_t after) {
  return before == after ? Grouped(before) : Str(Format("{0}  >  {1}", Grouped(before), Red(after)));
}

struct UIElement_PurchasePopup final : SystemPopup {
  static constexpr Place kPlace{.Name = "PurchasePopup", .Depth = 2249, .OnBack = Back::Blocked};
  Use<Label> Label_BonusTP, Label_TP, Label_ConfirmMsg, Label_ExtraMsg;
  FIELDS(Label_BonusTP, Label_TP, Label_ConfirmMsg, Label_ExtraMsg)

  void Init(const Purchase& purchase) {
    buy_ = purchase.Buy;
    const int64_t paid = client().FamilyData->Tp, bonus = client().FamilyData->BonusTp;
    const bool isPaidOnly = purchase.PaidTp > 0 && purchase.Tp == 0;
    const int64_t paidLeft = paid - purchase.PaidTp + std::min<int64_t>(bonus - purchase.Tp, 0);
    const bool isShort = paidLeft < 0;
    const Str grey = isPaidOnly ? kGrey : "";
    SetLabelText(Label_TP, isShort ? Red(paid) : Change(paid, paidLeft));
    SetLabelText(Label_BonusTP, isShort && !isPaidOnly
                                    ? Red(bonus)
                                    : Str(Format("{0}{1}", grey, Change(bonus, std::max<int64_t>(bonus - purchase.Tp, 0)))));
    const int64_t price = purchase.PaidTp + purchase.Tp;
    const bool hasName = !purchase.ItemName.empty();
    const Str message = hasName ? Text(isPaidOnly ? 2085 : 2045, price, purchase.ItemName) : purchase.Message;
    SetLabelText(Label_ConfirmMsg, isShort ? AppendColor(Text(hasName && isPaidOnly ? 2142 : 26), LabelColorType::LightRed) : message);
    SetLabelText(Label_ExtraMsg, Text(1909));
    Show();
  }
  // The action may open another one.
  void OnClick_Yes() {
    const auto buy = std::exchange(buy_, {});
    if (buy) buy();
    if (!buy_) Close();
  }
  void OnClick_No() { Close(); }
  ACTIONS(OnClick_Yes, OnClick_No)

 private:
  void OnHidden() override { buy_ = {}; }

  Func<void()> buy_;
};

}  // namespace

void ShownPopups::Show(const Purchase& purchase) { Popup<UIElement_PurchasePopup>().Init(purchase); }
