// Popups that several subjects show, beside those of Popups.h. Each is built in the folder of its subject; others that show one need only
// this.
#pragma once

#include <vector>

#include "base/Dict.h"
#include "base/Func.h"
#include "base/Str.h"
#include "client/Fwd.h"
#include "data/IES/Fwd.h"
#include "engine/Math.h"

namespace WebGameService::Contracts::Models::Persistency {
struct OtherCharacterLoadInfo;
struct SimplePcLoadInfo;
}  // namespace WebGameService::Contracts::Models::Persistency

namespace kit {

// Lines that go by.
void SystemMsgPopup(const Str& text, float seconds = 2);
void RareItemDropMsgPopup(const Str& text, float seconds = 2);
void SystemNoticePopup(const Str& text, float seconds = 5);
void SystemNamedPopup(const Str& text, float seconds = 5, const Str& texture = "");
void HintPopup(const Str& text, const Str& name, const Str& picture, bool isQuorra, float seconds = 5, int32_t fontSize = 0);
void UnlockPopup(const Str& unlock);
void EnterZonePopup();

// What the player got.
void ItemPopup(Ptr<IES::IESClass> item, const Str& text = "", int32_t count = 0);
void ItemPopup(const IES::RowList& items, const Str& text = "");
void FurnitureItemShopResultPopup(const Str& furniture, int32_t count);
void FurniturePackageResultPopup(const Str& package, int32_t count);
void CompanionPopup(const Seq<int32_t>& companions, const Str& text);
void VidaruPopup(const Dict<int32_t, int32_t>& counts, const Str& text);
void NewJobPopup(int32_t job);
void PartnerRewardPopupInfo(const Str& rewardType, int32_t partner);
void EpisodePopup(const Str& category);

// Over the field: what has just come into the bag, or to the family (itemState().NewItemList).
void TellOfNewItems();

// That there aren't enough, and whether to see what gives some. "Yes" calls the function first.
void NotEnoughTP(Func<void()> callback = {});

// That the item is missing, and where to buy it.
void ShopPopup(const Str& item);

// What something is, beside a place in the window.
void ItemInfoPopup(Ptr<IES::IESClass> item, engine::Vector3 place);
void ItemInfoPopup(const Ref<ClientLib::ItemInstance>& item);  // all of it, in the middle
void ItemInfoPopup(const Str& title, const Str& desc, engine::Vector3 place, const Str& type = "", const Str& attribute = "");
void ItemInfoPopupPropertyType(const Str& property, const Str& value, engine::Vector3 place);

// Describes a family or a character.
void FamilyPopup(const Str& family);
void CharInfoPopup(const WebGameService::Contracts::Models::Persistency::OtherCharacterLoadInfo& character);
void CharInfoPopup(const WebGameService::Contracts::Models::Persistency::SimplePcLoadInfo& character);

void StorageDisPlayPopup();
void ChangeLocalChannel(bool isLocal);
void HibernatePopup();  // saves power, until it is touched
// Nothing can be touched for so many seconds.
void NonTouchPopup(float seconds);

// A list that drops down at that place. A click on a line tells its key and closes the list; a click beside it only closes it.
struct DropLine {
  Str Key, Text;
};
void DropBoxPopup(const std::vector<DropLine>& lines, engine::Vector3 place, engine::Vector2 size, Func<void(const Str& key)> chosen);

}  // namespace kit

using namespace kit;
