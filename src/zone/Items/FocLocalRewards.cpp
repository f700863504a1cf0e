/*
 * Keeps running totals of what a player earns in a limited period, each made of the web service's
 * last total and the gains since. Load starts them from saved values, Add counts a gain and tells
 * the client, and SyncByWeb takes over what the service reports. startTime_ ties these together:
 * it tells whether an answer belongs to an earlier, the same or a new period. Once the period is
 * over, OnUpdate asks the service through Reload, and a new period leads to BeginPeriod, which
 * picks the caps and sends the client a full set.
 */
#include "zone/Items/FocLocalRewards.h"

#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "rules/PureFormula/LocalRewardsLimitation.h"
#include "rules/ServiceCommon/PropNames.h"
#include "services/WebGameService/Progress.h"
#include "wire/Packet/Message/Reward.h"
#include "zone/Combat/JobInstance.h"
#include "zone/Contracts/IPersistencyClient.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Engine/Client.h"
#include "zone/Items/FocItemInventory.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::Components::Basic {

using namespace Packet::Message;

namespace {

constexpr std::string_view kLogger = "LocalRewards";
constexpr TimeSpan kReloadInterval(0, 0, 10);

// The names of the counters, in their order.
constexpr std::string_view kNames[] = {"Exp", "JobExp", "GameMoney", "Equip_Item", "Material_Normal", "Material_Rare"};
// One index serves Counter, kNames and this array, so a new counter needs its entry at the same
// place in each.
constexpr int32_t Web::LocalRewardsInfo::*kMembers[] = {
    &Web::LocalRewardsInfo::Exp,       &Web::LocalRewardsInfo::JobExp,         &Web::LocalRewardsInfo::GameMoney,
    &Web::LocalRewardsInfo::EquipItem, &Web::LocalRewardsInfo::MaterialNormal, &Web::LocalRewardsInfo::MaterialRare};

}  // namespace

int32_t FocLocalRewards::Current(Counter counter) const {
  const auto player = Parent();
  switch (counter) {
    case kExp:
      return static_cast<int32_t>(player->Exp());
    case kJobExp: {
      const auto job = player->CurrentJob();
      return job ? job->JobExp() : 0;
    }
    case kGameMoney:
      return player->GameMoney();
    default:
      const auto items = player->Items();
      return items ? items->LR_GetItemStackCount(kNames[counter]) : 0;
  }
}

void FocLocalRewards::SyncOriginValues() {
  for (int32_t i = 0; i < kCount; ++i) values_[i].origin = Current(static_cast<Counter>(i));
}

// Doesn't look at the caps. With synced 100 and added 20, a gain of 5 sends Value 125 and AddValue
// 5; zero and negative amounts neither count nor send anything.
void FocLocalRewards::Add(Counter counter, int32_t amount) {
  if (amount <= 0) return;
  values_[counter].added += amount;
  PKS_ZC_LOCAL_REWARDS_UPDATE update;
  update.PropName = kNames[counter];
  update.Value = values_[counter].Total();
  update.AddValue = amount;
  Parent()->SendPacket(update);
}

// The name of a counter is also its column in the caps row. A total of 130 against a cap of 100
// gives -30, and before any caps are chosen the result is 0.
int32_t FocLocalRewards::GetLeftValue(std::string_view type) {
  for (int32_t i = 0; i < kCount; ++i)
    if (caps_ && kNames[i] == type) return caps_->GetIntOrDefault(type) - values_[i].Total();
  return 0;
}

// Periods.

bool FocLocalRewards::IsOver() const {
  return DateTime::UtcNow().Ticks() - startTime_ > PureFormula::LocalRewardsLimitation::RefreshTimeTicks;
}

void FocLocalRewards::Load(const LocalRewardsInfo& loadInfo) {
  startTime_ = loadInfo.StartTime;
  isLoaded_ = true;
  const bool isOver = IsOver();
  for (int32_t i = 0; i < kCount; ++i) values_[i] = {isOver ? 0 : loadInfo.*kMembers[i]};
  SyncOriginValues();
  if (!isOver) return BeginPeriod();
  // The saved period is over, so any period that the service names is new. Only without an answer the client is told of the old one.
  startTime_ = 0;
  // A startTime_ other than 0 means that SyncByWeb has begun a period in the meantime. Errors end
  // in Reload's Catch, so this step runs after a failed request, too.
  Reload().Then([owner = Parent()->weak_from_this(), start = loadInfo.StartTime] {
    const auto player = owner.lock();
    if (!player || player->LocalRewards()->startTime_ != 0) return;
    player->LocalRewards()->startTime_ = start;
    player->LocalRewards()->BeginPeriod();
  });
}

Promise<> FocLocalRewards::Reload() {
  const auto client = Parent()->Client();
  if (!client || isReloading_) return Promise<>::Resolved();
  isReloading_ = true;
  // Set before sending, so that a failed request has to wait for the interval as well.
  nextReload_ = DateTime::UtcNow() + kReloadInterval;
  const auto owner = Parent()->weak_from_this();
  // Inside the chain, so that an exception from Send rejects it, too.
  return Promise<>::Resolved()
      .Then([client = client->shared_from_this(), level = Parent()->Level()] {
        return client->PersistencyClient()->Send(Web::LocalRewardsReload{});
      })
      .Then([owner](const Web::LocalRewardsReload::Response& answer) {
        if (const auto player = owner.lock()) player->LocalRewards()->SyncByWeb("", answer, 0);
      })
      .Catch([](const std::exception& error) { Logger::Log::Error(kLogger, "ReloadLocalRewards error - {0}", error.what()); })
      .Finally([owner] {
        // Runs after an answer and after an error alike; if the flag stayed set, Reload would
        // return at once from then on.
        if (const auto player = owner.lock()) player->LocalRewards()->isReloading_ = false;
      });
}

void FocLocalRewards::OnUpdate(double) {
  // With a clock ahead of the service's every period seems to be over: the pause keeps it from asking all the time.
  if (isLoaded_ && !isReloading_ && IsOver() && DateTime::UtcNow() >= nextReload_) Reload();
}

void FocLocalRewards::BeginPeriod() {
  caps_ = nullptr;
  // The first row with exactly the player's level wins. Without the table or such a row caps_
  // stays null, and GetLeftValue returns 0 for every name.
  if (const auto table = IES::IESTableManager::GetTable("LocalRewards"))
    for (const auto row : table->Rows())
      if (!caps_ && row->GetIntOrDefault(ServiceCommon::IESNames::PropNames::Level) == Parent()->Level()) caps_ = row;
  PKS_ZC_LOCAL_REWARDS_INIT init;
  init.StartTime = startTime_;
  init.Exp = Exp();
  init.JobExp = JobExp();
  init.GameMoney = GameMoney();
  init.Equip_Item = Equip_Item();
  init.Material_Normal = Material_Normal();
  init.Material_Rare = Material_Rare();
  init.Level = Parent()->Level();
  Parent()->SendPacket(init);
}

void FocLocalRewards::SyncByWeb(std::string_view propName, const LocalRewardsInfo& webInfo, int32_t originValue) {
  // A late answer from an earlier period would bring back totals that no longer count.
  if (webInfo.StartTime < startTime_)
    return Logger::Log::Debug(kLogger,
                              "현재 동기화 값보다 이전값. 동기화 하지 않고 버림 (오차 틱:{0})\nPropName : {1}, value: {2}, Now : {3}",
                              startTime_ - webInfo.StartTime, propName, originValue, DateTime::Now());
  const bool isNewPeriod = webInfo.StartTime != startTime_;
  startTime_ = webInfo.StartTime;
  // The present amounts become the baseline of the new period, so that added comes out at 0 below
  // for the counters that aren't named.
  if (isNewPeriod) SyncOriginValues();
  for (int32_t i = 0; i < kCount; ++i) {
    const bool isNamed = kNames[i] == propName;
    if (isNamed) values_[i].origin = originValue;
    if (isNamed || isNewPeriod) {
      values_[i].synced = webInfo.*kMembers[i];
      // Keeps the gains made while the save was under way: 1000 at the save, 1150 now and a
      // service total of 400 give added 150 and a Total of 550.
      values_[i].added = Current(static_cast<Counter>(i)) - values_[i].origin;
    }
  }
  if (isNewPeriod) BeginPeriod();
}

void FocLocalRewards::OnReceiveMsg(Ptr<IMessageTarget>, std::string_view msgId, Ptr<MessageBase>) {
  if (msgId == ServerMsg::jobChanged) values_[kJobExp].origin = Current(kJobExp);
}

}  // namespace ZoneServerLib::Components::Basic
