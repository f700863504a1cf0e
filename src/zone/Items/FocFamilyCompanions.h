// The family's companions, of which one may be with the player.
#pragma once

#include <memory>
#include <vector>

#include "base/Seq.h"
#include "base/Str.h"
#include "services/WebGameService/Fwd.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::NonFieldObject {
class CompanionInstance;
}

namespace ZoneServerLib::Components::Family {

class FocFamilyCompanions : public FOComponent {
 public:
  using DbCompanionInfo = WebGameService::Contracts::Models::Persistency::DbCompanionInfo;
  using ECompanionStatus = WebGameService::Contracts::Models::ECompanionStatus;

  FocFamilyCompanions();
  ~FocFamilyCompanions();

  // Loads all. A companion that follows another character has the status None here.
  void Load(const Seq<DbCompanionInfo>& companions);
  // Adds companions that the player won.
  void Add(const Seq<DbCompanionInfo>& companions);
  // Takes over the service's record of one.
  void LoadDbInfo(const DbCompanionInfo& info);
  // Null if there is none.
  Ptr<CompanionInstance> EquipCompanion() { return Find(equipCompanionHandle_); }
  Ptr<CompanionInstance> Find(int32_t handle);
  Ptr<CompanionInstance> Find(std::string_view companionName);
  // For requests of the player, and for stances without a mount. Takes effect at once; the service is told.
  void ChangeCompanionStatus(int32_t handle, ECompanionStatus nextStatus);
  // For operators, after the service has deleted the companion.
  bool Remove(int32_t handle);
  void CleanUpCompanions();

  void OnUpdate(double elapsedTime) override;
  void OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) override;
  void OnEnterWorld() override;
  void OnDispose() override;

 private:
  using CompanionPtr = std::shared_ptr<NonFieldObject::CompanionInstance>;

  CompanionPtr FindBy(auto has) const;
  CompanionPtr Get(int32_t handle) const;
  CompanionPtr Make(const DbCompanionInfo& info);
  void Remove(const std::vector<CompanionPtr>& companions);

  std::vector<CompanionPtr> companions_;
  int32_t equipCompanionHandle_ = 0;
};

}  // namespace ZoneServerLib::Components::Family
