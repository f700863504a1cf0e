// A player's earnings inside the client in the present half hour. The web game service
// has the totals; gains since its last answer are added here.
#pragma once

#include <array>

#include "base/DateTime.h"
#include "base/Promise.h"
#include "base/Ref.h"
#include "services/WebGameService/Fwd.h"
#include "zone/Fwd.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocLocalRewards : public FOComponent {
 public:
  using LocalRewardsInfo = WebGameService::Contracts::LocalRewardsInfo;

  void Load(const LocalRewardsInfo& loadInfo);
  int64_t StartTime() const { return startTime_; }
  int32_t Exp() const { return values_[kExp].Total(); }
  int32_t JobExp() const { return values_[kJobExp].Total(); }
  virtual int32_t GameMoney() { return values_[kGameMoney].Total(); }
  int32_t Equip_Item() const { return values_[kEquip_Item].Total(); }
  int32_t Material_Normal() const { return values_[kMaterial_Normal].Total(); }
  int32_t Material_Rare() const { return values_[kMaterial_Rare].Total(); }
  // What is left up to the cap for "GameMoney", "Exp", "JobExp", "Equip_Item", "Material_Normal" or "Material_Rare"; else 0.
  int32_t GetLeftValue(std::string_view type);

  // Gains that have already been cut to the caps.
  void AddExp(int32_t exp) { Add(kExp, exp); }
  void AddJobExp(int32_t job_exp) { Add(kJobExp, job_exp); }
  void AddGameMoney(int32_t gamemoney) { Add(kGameMoney, gamemoney); }
  void AddEquipmentItem() { Add(kEquip_Item, 1); }
  void AddMaterial_Normal(int32_t count) { Add(kMaterial_Normal, count); }
  void AddMaterial_Rare(int32_t count) { Add(kMaterial_Rare, count); }

  // Takes over the service's totals from the answer to a save of `propName`. `originValue` is what the character had
  // of it then. Without a name they only count if they begin a new period.
  void SyncByWeb(std::string_view propName, const LocalRewardsInfo& webInfo, int32_t originValue);
  void Sync(std::string_view propName, const LocalRewardsInfo& info, int32_t originValue) { SyncByWeb(propName, info, originValue); }

  void OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) override;
  void OnUpdate(double elapsedTime) override;

 private:
  enum Counter : uint8_t { kExp, kJobExp, kGameMoney, kEquip_Item, kMaterial_Normal, kMaterial_Rare, kCount };
  struct Value {
    int32_t synced = 0;  // the service's total
    int32_t added = 0;   // since then
    int32_t origin = 0;  // what the character had then
    int32_t Total() const { return synced + added; }
  };

  void Add(Counter counter, int32_t amount);
  // The character's present amount of it.
  int32_t Current(Counter counter) const;
  void SyncOriginValues();
  bool IsOver() const;
  Promise<> Reload();
  // Chooses the caps, and tells the client of all values.
  void BeginPeriod();

  std::array<Value, kCount> values_{};
  int64_t startTime_ = 0;  // UTC, in ticks
  Ref<IESClass> caps_;     // the row for the character's level at the start of the period
  DateTime nextReload_;
  bool isLoaded_ = false, isReloading_ = false;
};

}  // namespace ZoneServerLib::Components::Basic
