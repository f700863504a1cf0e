// The family's companions.
#pragma once

#include "base/Seq.h"
#include "base/Str.h"
#include "services/WebGameService/Fwd.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Family {

class FocFamilyCompanions : public FOComponent {
 public:
  using DbCompanionInfo = WebGameService::Contracts::Models::Persistency::DbCompanionInfo;
  using ECompanionStatus = WebGameService::Contracts::Models::ECompanionStatus;

  void Load(const Seq<DbCompanionInfo>& companions) {}
  // Those that were won.
  void Add(const Seq<DbCompanionInfo>& companions) {}
  // The service has changed one.
  void LoadDbInfo(const DbCompanionInfo& info) {}
  // Null if there is none.
  Ptr<ICompanionInstance> EquipCompanion() { return {}; }
  Ptr<ICompanionInstance> Find(int32_t handle) { return {}; }
  Ptr<ICompanionInstance> Find(std::string_view companionName) { return {}; }
  // A player's request, or that of a stance without a mount.
  void ChangeCompanionStatus(int32_t handle, ECompanionStatus nextStatus) {}
  // By operators, when the service has deleted them.
  void CleanUpCompanions() {}
};

}  // namespace ZoneServerLib::Components::Family
