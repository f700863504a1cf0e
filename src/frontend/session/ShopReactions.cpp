// What was bought, and looks that were changed.
#include "base/Format.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "frontend/kit/Popups.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/kit/Text.h"
#include "frontend/session/Events.h"
#include "frontend/session/ZelkorNetworkHandler.h"
#include "frontend/shop/ShopState.h"
#include "frontend/windows/UIGlobal.h"
#include "rules/GameCommon/Idspace.h"
#include "wire/Packet/Message/Character.h"
#include "wire/Packet/Message/Shop.h"

using namespace Packet::Message;

void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_SHOP_TRADERESULT& packet) {
  using enum PKS_ZC_SHOP_TRADERESULT::RESULT;
  // Comes before the early returns, so that a refused trade or a REFRESH clears it too.
  shopState().ShopBuyResult = false;
  // REFRESH is no failure to tell the player of: the shop is loaded again without a popup.
  if (packet.result == REFRESH) return ShopChangedEventHandler({.Reload = true});
  if (packet.result != SUCCESS)
    return Confirm(TextOf(packet.result, {{FAILURE, 1713},
                                          {NO_LOCAL_PLAYTIME, 1713},
                                          {OVER_LIMIT_COUNT, 1713},
                                          {NOT_ENOUGH_MONEY, 51},
                                          {NOT_ENOUGH_TP, 26},
                                          {NOT_FOUND_ADID, 2162},
                                          {NOT_FOUND_IDFV, 2162}}));
  const auto row = IES::IESTableManager::GetClass(EnumName(packet.IdSpace), packet.ClassId);
  // A battle pass also has the packages loaded again and closes the window on top. This happens
  // before ItemPopup is called below; the other way round, the popup could be what is on top.
  if (row && row->GetStringOrDefault("Type") == "BattlePass") {
    OnPackageStateChanged({.Reload = true});
    UIGlobal::CloseTopUI();
  }
  ShopChangedEventHandler({});
  // A missing row costs no more than this popup; the shop's events go out regardless.
  if (row) ItemPopup(row, "", packet.BuyingCount);
  // Not every trade brings shopInfo. Where it has no restrictedUtcTime, listeners get a default
  // DateTime.
  if (const auto& shop = packet.shopInfo)
    ShopInfoChangedEventHandler({shop->shopId, shop->purchaseCount, shop->restrictedUtcTime.value_or(DateTime())});
}

void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_PICK_UP_TRADE& packet) {
  using enum PKS_ZC_PICK_UP_TRADE::EErrorCode;
  // Unlike a shop trade, this raises no shop event: the popup is the whole answer.
  if (packet.ErrorCode == Ok) return ItemPopup(IES::IESTableManager::GetClass(EnumName(packet.Idspace), packet.ClassId));
  Confirm(TextOf(packet.ErrorCode, {{DuplicateRequest, 1406}, {NotEnoughCount, 1479}, {AlreadyHave, 1345}}, 1121));
}

void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_CHANGE_CUSTOMIZE& packet) {
  using enum PKS_ZC_CHANGE_CUSTOMIZE::EErrorCode;
  // Has to be asked before the check for Ok, which Refresh would fail too, ending in an error
  // popup instead of a reload.
  if (packet.TotalError == Refresh) return ShopChangedEventHandler({.Reload = true});
  if (packet.TotalError != Ok) {
    Logger::Log::Error("ZelkorNetworkHandler", "OnPacketReceive PKS_ZC_CHANGE_CUSTOMIZE Error {0}", packet.TotalError);
    return Confirm(Text(packet.TotalError == ManyRequest ? 93 : 1121));
  }
  CustomizeChangedEventHandler({packet.Customizes});
  // Even when TotalError is Ok, single parts may have failed. Their errors are logged from both
  // lists, while the player sees no message and the event has already gone out.
  for (const auto* errors : {&packet.CustomizeErrorCode, &packet.CostumeErrorCode})
    for (const auto& [key, error] : *errors) Logger::Log::Error("ZelkorNetworkHandler", "{0} - {1}", key, error);
}
