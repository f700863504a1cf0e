// The family's properties: its experience and level, what it has unlocked, and single
// values such as those of tutorials.
#pragma once

#include <memory>

#include "base/Dict.h"
#include "base/OrderedMap.h"
#include "base/Ref.h"
#include "zone/Fwd.h"
#include "zone/Objects/FOComponent.h"
#include "zone/Objects/PacketSyncCache.h"

namespace ZoneServerLib::Components::Family {

class FamilyProperty : public FOComponent {
 public:
  FamilyProperty();
  ~FamilyProperty();

  Ptr<IESObject> IES() const { return ies_; }
  int32_t Level() const { return level_; }

  // Sets the properties that the service stored; `init` also begins to tell the client of changes.
  void LoadProperty(const Dict<Str, int32_t>& props, bool init);
  void LoadUnlock(const Seq<int32_t>& unlockList);
  void LoadExp(Ptr<FocBuffInventory> buffs, int32_t exp);
  // With `sendMsg` the buffs of a new level begin.
  void SetLevel(Ptr<FocBuffInventory> buffs, int32_t exp, bool sendMsg);

  // Rows of the table "Unlock".
  void SetUnlock(const Seq<int32_t>& unlock);
  void ProcessUnlock(const Seq<int32_t>& newUnlocks);
  // Unlocks the rows that the character's levels between the two open to the family.
  void LevelUp(int32_t fromLevel, int32_t toLevel);
  bool CheckUnlock(std::string_view name) const;

  // Sets the property here only; the other one also stores it, unless it has that value already.
  void SetFamilyPropertySync(std::string_view key, int32_t value);
  void SetFamilyPropertyAsync(const Str& key, int32_t value);
  Ref<PKS_ZC_IESOBJECT> GetAddPacket();

  void OnAdded() override;
  void OnUpdate(double elapsedTime) override;
  void OnDispose() override;

 private:
  const int32_t handle_;
  Ref<IESObject> ies_;
  std::unique_ptr<PacketSyncCache> packetSync_;
  FamilyPropertiesSyncCache familySync_;
  int32_t exp_ = 0, level_ = 0;
  OrderedSet<int32_t> m_unlockList;
};

}  // namespace ZoneServerLib::Components::Family
