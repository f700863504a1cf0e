/*
 * Keeps the family's two kinds of money and tells the client when either changes. SetCash stores
 * the service's latest cash amounts beside the current ones, and OnUpdate brings the current ones
 * up to date as it sends them. Game money is the sum of a stored part and a part earned in the
 * zone: SaveGameMoney sends the earned part to the service, and the answer moves it to the stored
 * one. SaveData and StoreFor build on that save, and saving_ keeps two saves from overlapping.
 */
#include "zone/Items/FocFamilyCash.h"

#include <algorithm>
#include <limits>

#include "foundation/Logger/Log.h"
#include "rules/ServiceCommon/Services.h"
#include "wire/Packet/Message/Family.h"
#include "wire/Packet/Message/Shop.h"
#include "zone/Contracts/IPersistencyClient.h"
#include "zone/Engine/Client.h"
#include "zone/Items/FocLocalRewards.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Persistency/Renew.h"
#include "zone/Quests/FocMasterAchievement.h"

namespace ZoneServerLib::Components::Family {

using namespace Packet::Message;

static constexpr std::string_view kLogger = "FocFamilyCash";

// The sum, limited to the range of its type.
static int32_t Sum(int64_t a, int32_t b) {
  using Limits = std::numeric_limits<int32_t>;
  // The addition runs in 64 bits, so it can't overflow before the clamp: 2147483000 + 1000 gives
  // 2147483647, not a negative sum.
  return static_cast<int32_t>(std::clamp<int64_t>(a + b, Limits::min(), Limits::max()));
}

void FocFamilyCash::LoadCash(const ServiceCommon::CashSimpleInfo& info) {
  SetCash(info);
  // Makes both pairs equal, so the next OnUpdate finds no difference and sends no cash packet for
  // the loaded amounts.
  currentTp_ = nextTp_;
  currentBonusTp_ = nextBonusTp_;
}

void FocFamilyCash::SetCash(const ServiceCommon::CashSimpleInfo& info) {
  nextTp_ = info.TP;
  nextBonusTp_ = info.BonusTP;
}

ServiceCommon::CashSimpleInfo FocFamilyCash::Cash() const { return {nextTp_, nextBonusTp_}; }
// Reads the current pair: an amount from SetCash counts here after the next OnUpdate, but in
// Cash() at once.
int32_t FocFamilyCash::CurrentCash() { return Sum(currentTp_, currentBonusTp_); }
int32_t FocFamilyCash::GameMoney() { return Sum(gameMoneyByDb_, gameMoneyByZone_); }

void FocFamilyCash::LoadGameMoney(int32_t money) {
  gameMoneyByDb_ = money;
  gameMoneyByZone_ = prev_ = 0;
  SendGameMoney();
}
// Leaves the zone's part alone, so money that isn't confirmed yet still counts on top of the new
// stored amount.
void FocFamilyCash::SetGameMoneyByWeb(int32_t gameMoney) { gameMoneyByDb_ = gameMoney; }
void FocFamilyCash::AddGameMoneyByZone(int32_t addGameMoney) { gameMoneyByZone_ = Sum(gameMoneyByZone_, addGameMoney); }

void FocFamilyCash::SendGameMoney() {
  PKS_ZC_GAME_MONEY money;
  money.Handle = Parent()->Handle();
  money.Money = GameMoney();
  Parent()->SendPacket(money);
}

void FocFamilyCash::SendgameMoneyMessageToFocComponent(int32_t gameMoney, bool getMonenyMessage, bool spendMonenyMessage) {
  const auto player = Parent();
  auto achievements = player ? player->MasterAchievement() : nullptr;
  if (!achievements) return;
  // Call this before the new sum is set, since it compares with the present one: at 500 now, 800
  // reports 300 gained and 350 reports 150 spent.
  const int32_t change = Sum(gameMoney, -GameMoney());
  if (change > 0 && getMonenyMessage) achievements->UpdateRequest("GetGameMoney", change);
  if (change < 0 && spendMonenyMessage) achievements->UpdateRequest("SpendGameMoney", -change);
}

// Saving.

Promise<> FocFamilyCash::SaveGameMoney() {
  const auto client = Parent() ? Parent()->Client() : nullptr;
  if (!client) return Promise<>::Rejected(NullError("m_parent"));
  // A pending save already carries the zone's money; a second one would add it twice. The promise
  // returned here doesn't wait for the pending save, so callers that need that use SaveData.
  if (saving_.IsPending() || gameMoneyByZone_ == 0) return Promise<>::Resolved();
  // The player may be gone when the answer comes, so the callbacks hold a weak pointer instead of
  // `this`.
  const auto owner = Parent()->weak_from_this();
  const auto answered = [owner](const Web::QueryUpdateFamilyGameMoney::Response& answer) {
    const auto player = owner.lock();
    if (!player) return;
    auto& self = *player->FamilyCash();
    // A refusal leaves both parts as they are, and a later save sends the money again.
    if (!answer.Success) return Logger::Log::Error(kLogger, "UpdateCharacterGameMoney failed - {0}", answer.Error);
    self.gameMoneyByDb_ = answer.CurMoney;
    // Subtracts instead of setting 0, to keep what was earned on the way: 100 sent and 30 earned
    // since leaves 30.
    self.gameMoneyByZone_ = Sum(self.gameMoneyByZone_, -answer.AddedMoney);
    auto rewards = player->LocalRewards();
    if (answer.LocalRewards && rewards) rewards->Sync("GameMoney", *answer.LocalRewards, self.gameMoneyByDb_);
  };
  const auto renew = [owner](Web::QueryUpdateFamilyGameMoney& command) {
    constexpr char kName[] = "UpdateCharacterGameMoney";
    const auto player = owner.lock();
    if (!player)
      return Logger::Log::Error("LocalPersistencyClient", "{0} - not found character. resultMoney:{1}, addMoney{2}", kName,
                                command.ResultMoney, command.AddMoney);
    auto& self = *player->FamilyCash();
    Persistency::Renew(command.ResultMoney, self.GameMoney(), kName, "GameMoney");
    Persistency::Renew(command.AddMoney, self.GetAddGameMoney(), kName, "AddGameMoney");
  };
  saving_ =
      client->PersistencyClient()
          ->Send(Web::QueryUpdateFamilyGameMoney{GameMoney(), gameMoneyByZone_}, renew)
          .Then(answered)
          .Catch([](const std::exception& error) { Logger::Log::Error(kLogger, "UpdateCharacterGameMoney is failed. {0}", error.what()); });
  return saving_;
}

Promise<> FocFamilyCash::SaveData() {
  if (!saving_.IsPending()) return SaveGameMoney();
  // The player may have earned more since that save was sent.
  return saving_.Then([owner = Parent()->weak_from_this()] {
    const auto player = owner.lock();
    return player ? player->FamilyCash()->SaveGameMoney() : Promise<>::Resolved();
  });
}

Promise<> FocFamilyCash::StoreFor(int64_t price) {
  // A save helps only if the stored part is too small and there is something to add: price 500
  // with 400 stored and 150 earned saves first, with 600 stored it settles at once.
  return price > gameMoneyByDb_ && gameMoneyByZone_ > 0 ? SaveData() : Promise<>::Resolved();
}

void FocFamilyCash::OnUpdate(double elapsedTime) {
  if (currentTp_ != nextTp_ || currentBonusTp_ != nextBonusTp_) {
    PKS_ZC_FAMILY_CASH cash;
    cash.Tp = currentTp_ = nextTp_;
    cash.BonusTp = currentBonusTp_ = nextBonusTp_;
    Parent()->SendPacket(cash);
  }
  // Compares the sums, so an answer that merely moves money from one part to the other sends no
  // packet.
  if (prev_ != GameMoney()) {
    prev_ = GameMoney();
    SendGameMoney();
  }
  if (!updateTimer_.Update(elapsedTime)) return;
  updateTimer_.Reset();
  // SaveGameMoney rejects its promise without a client, hence the check.
  if (Parent()->Client()) SaveGameMoney();
}

}  // namespace ZoneServerLib::Components::Family
