// What a player has earned inside the client in the present half hour. The service has the
// totals; what was gained since its last answer is added here.
#pragma once

#include <memory>

#include "services/WebGameService/Progress.h"
#include "zone/Contracts/ILocalRewards.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocLocalRewards : public FOComponent, public ILocalRewards {
 public:
  using LocalRewardsInfo = WebGameService::Contracts::LocalRewardsInfo;

  void Load(const LocalRewardsInfo& loadInfo);
  int64_t StartTime() const { return startTime_; }
  int32_t Exp() const;
  int32_t JobExp() const;
  int32_t GameMoney() override;
  int32_t Equip_Item() const;
  int32_t Material_Normal() const;
  int32_t Material_Rare() const;
  int32_t GetLeftValue(std::string_view type) override;

  // Gains, cut to what the caps allow before.
  void AddExp(int32_t exp);
  void AddJobExp(int32_t job_exp);
  void AddGameMoney(int32_t gamemoney);
  void AddEquipmentItem();
  void AddMaterial_Normal(int32_t count);
  void AddMaterial_Rare(int32_t count);

  // The service's totals, with the answer to a save of the named one. The origin is what the character had of it then.
  void SyncByWeb(std::string_view propName, const LocalRewardsInfo& webInfo, int32_t originValue);
  void Sync(std::string_view propName, const LocalRewardsInfo& info, int32_t originValue) { SyncByWeb(propName, info, originValue); }

  void OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) override;
  void OnUpdate(double elapsedTime) override;

 private:
  int64_t startTime_ = 0;
};

}  // namespace ZoneServerLib::Components::Basic
