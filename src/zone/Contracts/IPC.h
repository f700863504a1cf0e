// A player's character, with what its family owns.
#pragma once

#include <utility>

#include "zone/Contracts/IFieldChar.h"
#include "zone/Contracts/IQuestCompReceiver.h"

namespace ZoneServerLib::Contracts {

class IPC : public IFieldChar, public IQuestCompReceiver {
 public:
  Ptr<IPC> AsPC() final { return this; }

  virtual Str Name() { return {}; }
  // A row of CharacterTitle.
  virtual int32_t Title() { return {}; }
  virtual void Title(int32_t value) {}
  virtual int32_t StatusPoint() { return {}; }
  virtual void StatusPoint(int32_t value) {}
  virtual int32_t ItemInventoryMaxSlots() { return {}; }
  // Grows while the player idles.
  virtual double StayDuration() { return {}; }
  virtual void StayDuration(double value) {}
  virtual Ptr<IAchievement> Achievement() { return {}; }

  // By one of the choices that the data tables offer.
  virtual void Resurrection(std::string_view choice) {}
  // Half the health, all of it up to level 5.
  virtual void FreeResurrection() {}
  // Durations in seconds.
  virtual void MoveToBeginPosFadeInOut(Ptr<IFieldMap> zone, float inDuration, float outDuration, float waitTime) {}
  // Whether the player has discovered it.
  virtual bool FindDistrictObj(std::string_view districtObjName) { return {}; }

  // What the family owns.
  virtual Ptr<IESObject> familyIES() { return {}; }
  // What the service confirmed. The flags tell the components of what was gained or spent.
  virtual void SetGameMoney(int32_t gameMoney, bool sendGetMonenyMessageToFoc = false, bool sendSpendMonenyMessageToFoc = true) {}
  // What was earned here; in the client it is cut to the limits of local rewards.
  virtual void SetGameMoneyByZone(int32_t gameMoney) {}
  virtual void SetCash(const ServiceCommon::CashSimpleInfo& info) {}
  virtual int32_t GameMoney() { return {}; }
  virtual int32_t Cash() { return {}; }
  virtual int32_t TokenMulLocalRewardValue() { return {}; }
  virtual Seq<std::pair<int32_t, Ptr<IStorageItemInstance>>> StorageDisplaySlots() { return {}; }

  // Those who go with the player. The handle is 0 if there is no fellow.
  virtual int32_t FellowHandle() { return {}; }
  virtual void AddTmpFellowHandle(int32_t handle) {}
  virtual void RemoveAllAndSuicideTmpFellow() {}
  virtual Ptr<ICompanionInstance> EquippedCompanion() { return {}; }
  virtual bool HasCompanion(std::string_view companionName) { return {}; }

  // The answer to a purchase; an empty error is success.
  virtual void SendSanctumWarShopItemUsed(int32_t shopId, double timestamp, std::string_view error) {}
};

}  // namespace ZoneServerLib::Contracts
