// The minimap, which the player may put away.
#include "client/Session/Client.h"
#include "client/World/FieldMap.h"
#include "frontend/kit/Screen.h"
#include "frontend/shell/ChannelList.h"
#include "frontend/tutorials/Tutorials.h"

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
    const auto& map = client().CurrentFieldMap;
    const bool hasChannels = map && !map->IsDungeon() && map->GetStringOrDefault("ChannelType") != "PrivateOnly";
    if (hasChannels && ChannelList::IsLocalChannel(client().ChannelCode)) FieldTutorial("LocalChannel");
  }
  void Show(bool isShown) {
    SetActive(MiniMap, isShown);
    if (Sign) Sign->Name = isShown ? "icon_minus" : "icon_map";
  }
};
LAYOUT_CLASS(UIElement_Map);

}  // namespace
