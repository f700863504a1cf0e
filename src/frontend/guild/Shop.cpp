#include "frontend/guild/Shop.h"

#include <algorithm>

#include "client/Session/Client.h"
#include "client/Session/ZoneRequests.h"
#include "client/Web/GuildRequests.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Tables.h"
#include "frontend/kit/Text.h"
#include "frontend/kit/Wait.h"
#include "wire/Packet/Message/Shop.h"

using namespace ClientLib;
using Packet::Message::PKS_ZC_GUILD_SHOP_BUY_RESULT, WebGameService::Contracts::GuildMasterShopBuy,
    WebGameService::Contracts::GuildShopLoadResponse, WebGameService::Contracts::Models::GuildShopGoods;

namespace ViewModel {

void GuildShopViewModel::Init(bool isMasterShop) {
  ShowAllItem(false);
  IsMasterShop(isMasterShop);
  LoadShop();
}
void GuildShopViewModel::Category(const Str& category) {
  CurrentCategory(category);
  LoadShop();
}
void GuildShopViewModel::Show() {
  ShowAllItem(!ShowAllItem());
  LoadShop();
}

void GuildShopViewModel::LoadShop() {
  Newest(
      loads_,
      [this] {
        return kit::Busy([this] { return IsMasterShop() ? WebReqGuildMasterShopLoad(client()) : WebReqGuildMemberShopLoad(client()); });
      },
      [this](const GuildShopLoadResponse& answer) {
        Goods list{empty};
        Add(list, answer.UnlockGoodsList, false);
        Add(list, answer.LockGoodsList, true);
        ShowList(list);
      });
}

void GuildShopViewModel::Add(Goods& list, const Seq<GuildShopGoods>& goods, bool isLocked) {
  const size_t first = list.size();
  for (const GuildShopGoods& each : goods) {
    if (each.Category.view().find(CurrentCategory().view()) == std::string_view::npos) continue;
    const auto row = FindRow("GuildShop", each.ClassId);
    if (!row) continue;
    const auto item = Ref<GuildShopItemViewModel>::New();
    item->IES = row;
    item->Lock = isLocked;
    item->IsMasterShop = IsMasterShop();
    item->RepeatRemainTimeSec = each.RepeatRemainTimeSec;
    item->Buy = IfAlive([this, id = each.ClassId] { ShopBuy(id); });
    // If the list has goods of the same kind already, the better ones take their place.
    const bool showsAll = ShowAllItem() && !isLocked;
    size_t at = first;
    while (at < list.size() && (showsAll ? list[at]->IES != row
                                         : list[at]->IES->GetStringOrDefault("ConditionName") != row->GetStringOrDefault("ConditionName")))
      ++at;
    if (at == list.size())
      list.Add(item);
    else if (list[at]->IES->GetIntOrDefault("Condition") < row->GetIntOrDefault("Condition"))
      list.At(at) = item;
  }
}

void GuildShopViewModel::ShopBuy(int32_t classId) {
  if (IsMasterShop()) {
    Busy([classId] { return WebReqGuildMasterShopBuy(client(), classId); },
         [this](const GuildMasterShopBuy::Response& answer) {
           using enum GuildMasterShopBuy::Response::ErrorCode;
           if (answer.resultCode == OK) LoadShop();
           Confirm(TextOf(
               answer.resultCode,
               {{OK, 385}, {NO_PERMISSION, 1468}, {NOT_YET_REPEAT_TIME, 1468}, {SHORTAGE_GUILD_LEVEL, 404}, {SHORTAGE_GUILD_MONEY, 401}},
               384));
         });
  } else {
    Busy([classId] { return AskZone<PKS_ZC_GUILD_SHOP_BUY_RESULT>(ReqZoneGuildMemberShopBuy, classId); },
         [this](const PKS_ZC_GUILD_SHOP_BUY_RESULT& answer) {
           using enum PKS_ZC_GUILD_SHOP_BUY_RESULT::ErrorCode;
           Confirm(TextOf(answer.Error,
                          {{OK, 385}, {SHORTAGE_GUILD_SYMBOL, 387}, {SHORTAGE_GUILD_LEVEL, 404}, {SHORTAGE_INVENTORY_SLOT, 643}}, 1325));
         });
  }
}

}  // namespace ViewModel
