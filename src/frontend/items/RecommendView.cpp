// Better gear than what the hero wears, to be put on at once.
#include <algorithm>

#include "client/Session/Client.h"
#include "client/Session/ZoneRequests.h"
#include "frontend/items/Equipment.h"
#include "frontend/items/ItemView.h"
#include "frontend/items/Recommended.h"
#include "frontend/kit/Screen.h"

struct UIElement_RecommendItem final : UIElement {
  Rows<UISlot_ItemView> GridRecommend;
  Use<GameObject> Lock_RecommendBtn;
  FIELDS(GridRecommend, Lock_RecommendBtn)

  UIElement_RecommendItem() { UIContentName = ViewModel::UIContentName::Ignore; }

  void OnShown() override {
    items_ = RecommendedItems();
    Seq<Ref<ViewModel::IconViewModel>> icons{empty};
    for (const auto& item : items_) icons.Add(IconOf(item))->ClickCommand = ViewModel::ClickCommand();
    GridRecommend.Fill(icons);
    SetActive(Lock_RecommendBtn, items_.empty());
  }

  void OnClick_AutoEquip() {
    if (!std::ranges::any_of(items_, [](const auto& item) { return ViewModel::WillBeBound(*item); })) return AutoEquip();
    Ask(Format("{0}\n{1}", Text(1470), Text(1215)), Text(1217), [this] { AutoEquip(); });
  }
  void OnClick_CloseRecommend() { Close(); }
  ACTIONS(OnClick_AutoEquip, OnClick_CloseRecommend)

 private:
  void AutoEquip() {
    for (const auto& item : items_) ReqZoneItemEquip(client(), item->Handle, item->EquipSlotRange.min);
    Toast(Text(413));
    Close();
  }

  Seq<Ref<ClientLib::ItemInstance>> items_;
};
SCREEN(UIElement_RecommendItem, "RecommendItem");
