#include "frontend/kit/SharedPopups.h"

#include "engine/Log.h"
#include "frontend/kit/Popups.h"
#include "frontend/kit/Screen.h"
#include "frontend/rules/Items.h"
#include "frontend/windows/OpenUI.h"

namespace kit {

void SystemMsgPopup(const Str& text, float seconds) {
  if (!text.empty()) Popups::Current().Show(Notice{Notice::Kind::System, text, seconds});
}
void RareItemDropMsgPopup(const Str& text, float seconds) {
  if (!text.empty()) Popups::Current().Show(Notice{Notice::Kind::RareItem, text, seconds});
}
void SystemNoticePopup(const Str& text, float seconds) {
  if (!text.empty()) Popups::Current().Show(Notice{Notice::Kind::Banner, text, seconds});
}
void SystemNamedPopup(const Str& text, float seconds, const Str& picture) {
  if (!text.empty()) Popups::Current().Show(Notice{Notice::Kind::Named, text, seconds, false, picture});
}
void NotEnoughTP(Func<void()> callback) {
  Ask(Format("{0} {1}", Text(26), Text(1796)), Text(311), [callback] {
    if (callback) callback();
    OpenUI::OpenContentByUIName("TPShop");
  });
}
void ItemInfoPopupPropertyType(const Str& property, const Str& value, engine::Vector3 place) {
  ItemInfoPopup(Format("{0} : {1}", GetPropertyTypeItemName(property), value), GetPropertyTypeItemDesc(property), place);
}

}  // namespace kit
