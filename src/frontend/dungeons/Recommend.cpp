// What the player could do next.
#include "frontend/assets/Icons.h"
#include "frontend/field/ZoneBuilder.h"
#include "frontend/hud/Recommendations.h"
#include "frontend/kit/Screen.h"
#include "frontend/rules/World.h"
#include "frontend/shop/RewardSlots.h"
#include "frontend/windows/UIGlobal.h"

namespace {

struct UIElement_RecommendPopup final : UIElement {
  Rows<UISlot_RecommendPopupItem> slotTable;
  Use<GameObject> Obj_NothingRecommend, Btn_All;
  FIELDS(slotTable, Obj_NothingRecommend, Btn_All)

  UIElement_RecommendPopup() { UIContentName = ViewModel::UIContentName::Ignore; }
  void OnClick_Close() { Close(); }
  void OnClick_All() {
    Close();
    UIGlobal::OpenWindow("UIWindow_Alarm");
  }
  ACTIONS(OnClick_Close, OnClick_All)

 private:
  void OnShown() override {
    const auto& shown = RecommendContents::Recommend();
    SetActive(Obj_NothingRecommend, shown.empty());
    SetActive(Btn_All, !ZoneBuilder::IsInstanceZone());  // most of it can't be done there
    slotTable.Fill(shown, [this](UISlot_RecommendPopupItem& slot, const RecommendContents::Recommendation& what) {
      SetLabelText(slot.btnOnAction, what.ActionText);
      SetLabelText(slot.labelTitle, what.TitleText);
      SetLabelText(slot.labelDescription, what.DescriptionText);
      const Str boss = what.Group == "Dungeon" ? GetDungeonBossTexturePath(what.PropValue) : Str("");
      if (what.Group == "Dungeon") {
        SetIcon(slot.textureIcon, boss.empty() ? Str("ui/icon/mon/craft_dungeon") : boss);
      } else if (!what.AssetName.empty()) {
        RequestTexture3(what.AssetBundleName, what.AssetName, slot.textureIcon);
      }
      slot.Action = IfAlive([this, group = what.Group] {
        Close();
        RecommendContents::OnClick(group);
      });
    });
  }
};
SCREEN(UIElement_RecommendPopup, "RecommendedContentPopup");

}  // namespace
