// The guild's two shops: members pay with their family's symbols, the master buys for all from the guild's money.
#pragma once

#include "data/IES/IESClass.h"
#include "frontend/kit/ViewModelBase.h"
#include "services/WebGameService/GuildAssets.h"

namespace ViewModel {

struct GuildShopItemViewModel final : ViewModelBase {
  Ptr<IES::IESClass> IES;
  bool Lock = false, IsMasterShop = false;
  int32_t RepeatRemainTimeSec = 0;  // until it can be bought again
  Func<void()> Buy;
};

struct GuildShopViewModel final : ViewModelBase {
  using Goods = Seq<Ref<GuildShopItemViewModel>>;

  PROP(bool, IsMasterShop, Always)
  PROP(Str, CurrentCategory, Always, "Buff")  // or "Item"
  PROP(bool, ShowAllItem, Always)             // else the best of each kind
  PROP(Goods, ShowList, Always)               // first what can be bought, then what is locked

  void Init(bool isMasterShop);
  void Category(const Str& category);
  void Show();  // all, or the best again

 private:
  void LoadShop();
  void Add(Goods& list, const Seq<WebGameService::Contracts::Models::GuildShopGoods>& goods, bool isLocked);
  void ShopBuy(int32_t classId);

  uint32_t loads_ = 0;
};

}  // namespace ViewModel
