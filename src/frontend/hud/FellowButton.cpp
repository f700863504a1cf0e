// The fellow at the hero's side, and the way to the family's others.
#include "client/Account/FamilyInfo.h"
#include "client/Account/FellowInventory.h"
#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "frontend/assets/Icons.h"
#include "frontend/field/ZoneBuilder.h"
#include "frontend/kit/Popups.h"
#include "frontend/kit/Screen.h"
#include "frontend/kit/Text.h"
#include "frontend/session/Events.h"
#include "frontend/windows/OpenUI.h"

namespace {

struct UIElement_FellowInfo final : UIElement {
  Use<GameObject> btn_fellowInfo;
  Use<engine::Texture> texture_icon;
  FIELDS(btn_fellowInfo, texture_icon)

  void OnClick_ShowFellow() {
    const auto content = IES::IESTableManager::GetClass("ContentManager", "Partner");
    // Only a row that exists and lacks the UseDungeon flag bars the way in a dungeon; without the
    // row the window may open. The player is told why here, whereas in an instance zone the click
    // just does nothing.
    if (content && !content->GetBoolOrDefault("UseDungeon") && client().IsDungeon()) return Warn(Text(1380));
    if (ZoneBuilder::IsInstanceZone()) return;
    const auto fellow = client().FamilyData->Fellows->EquipFellow();
    // With a fellow equipped the path goes on to his class name, as "Fellow>X" for a class X;
    // without one it stops at "Fellow".
    OpenUI::OpenUIAtContentView("Partner", fellow ? Str(Format("Fellow>{0}", fellow->BaseClass->ClassName())) : Str("Fellow"), false);
  }
  ACTIONS(OnClick_ShowFellow)

 private:
  void OnShown() override {
    Listen(FellowEquipEventHandler, [this](const auto&) { Draw(); });
    // Unlock_Partner is a family property, so the button can appear while the HUD is already on
    // the screen.
    Listen(client().OnChangeFamilyProperty, [this](const auto&...) { Draw(); });
    Draw();
  }
  void Draw() {
    SetActive(btn_fellowInfo, client().FamilyData->GetBool("Unlock_Partner"));
    const auto fellow = client().FamilyData->Fellows->EquipFellow();
    SetActive(texture_icon, static_cast<bool>(fellow));
    if (fellow) SetItemIcon(*fellow->BaseClass, texture_icon);
  }
};
LAYOUT_CLASS(UIElement_FellowInfo);

}  // namespace
