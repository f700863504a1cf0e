// What the player has gained since he last looked.
#include "data/IES/IESTableManager.h"
#include "frontend/items/ItemState.h"
#include "frontend/items/ItemView.h"
#include "frontend/kit/Screen.h"
#include "frontend/session/Events.h"
#include "frontend/windows/UIGlobal.h"

namespace {

RewardInfo RewardOf(const ItemLog::NewItemInfo& gain) {
  if (gain.IdSpace == "GameMoney") return {RewardType::GameMoney, gain.Count};
  if (gain.IdSpace == "Exp") return {RewardType::Exp, gain.Count};
  if (gain.IdSpace == "JobExp") return {RewardType::JobExp, gain.Count};
  const RewardType type = gain.IdSpace == "FamilyItem" ? RewardType::FamilyItem : RewardType::DefaultItem;
  return {type, gain.Count, IES::IESTableManager::GetClass(gain.IdSpace, gain.classId)};
}

struct UIElement_ItemLog final : UIElement {
  Use<engine::ScrollView> scrollView;
  Rows<UISlot_ItemView> grid;
  Use<Label> label_Time;
  Use<GameObject> Empty;
  FIELDS(scrollView, grid, label_Time, Empty)

  void OnClick_Clear() {
    itemState().NewItemLog.Clear();
    SetLabelText(label_Time, "");
    ShowGains();
    ItemLogChangedEventHandler({NewItemLogChangedEventArgs::E_EVT::CLEAR});
  }
  static void OnClick_Close() { UIGlobal::CloseWindow("UIWindow_ItemLog"); }
  ACTIONS(OnClick_Clear, OnClick_Close)

 private:
  void OnShown() override {
    const TimeSpan since = DateTime::Now() - itemState().NewItemLog.Time();
    const auto days = static_cast<int32_t>(since.TotalDays()), hours = static_cast<int32_t>(since.TotalHours());
    const Str time = days > 0 ? Text(416, days) : hours > 0 ? Text(417, hours) : Text(418, static_cast<int32_t>(since.TotalMinutes()));
    SetLabelText(label_Time, time);
    ShowGains();
    if (scrollView) scrollView->ToStart();
  }
  void ShowGains() {
    Rewards gains;
    for (const auto& gain : itemState().NewItemLog.ItemList()) gains.push_back(RewardOf(gain));
    grid.Fill(IconsOf(gains));
    SetActive(Empty, gains.empty());
  }
};
SCREEN(UIElement_ItemLog, "ItemLog", "UIWindow_ItemLog");

}  // namespace
