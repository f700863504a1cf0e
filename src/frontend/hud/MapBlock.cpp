// The minimap, which the player may put away.
#include "client/Session/Client.h"
#include "frontend/field/ZoneBuilder.h"
#include "frontend/kit/Screen.h"
#include "frontend/shell/ChannelList.h"
#include "frontend/windows/OpenUI.h"

namespace {

struct UIElement_Map final : UIElement {
  Use<GameObject> MiniMap{"Map"};
  Use<Sprite> Sign{"Btn_Mode/Sign"};
  FIELDS(MiniMap, Sign)

  void OnClick_ChangeMode() { Show(!MiniMap->Active()); }
  ACTIONS(OnClick_ChangeMode)

 private:
  void OnShown() override {
    Show(true);
    const Str& zone = ZoneBuilder::ZoneClassName();
    const bool isField = zone != "zarododu" && zone != "c_dadidura" && !ZoneBuilder::IsInstanceZone();
    if (isField && ChannelList::IsLocalChannel(client().ChannelCode)) OpenUI::Tutorial("LocalChannel");
  }
  void Show(bool isShown) {
    SetActive(MiniMap, isShown);
    if (Sign) Sign->Name = isShown ? "icon_minus" : "icon_map";
  }
};
LAYOUT_CLASS(UIElement_Map);

}  // namespace
