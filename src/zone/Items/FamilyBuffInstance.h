// A buff on all characters of a family.
#pragma once

#include <memory>

#include "base/Ref.h"
#include "data/IES/MessageTarget.h"
#include "foundation/Util/Clock.h"
#include "zone/Fwd.h"
#include "zone/Items/ChildLink.h"

namespace ZoneServerLib::Components::Basic {

class FamilyBuffInstance final : public IMessageTarget {
 public:
  double Remained;  // seconds

  FamilyBuffInstance(GameEngine& engine, IESClass& row, double remained);
  ~FamilyBuffInstance();

  // Null before OnInitialize.
  Ptr<FieldObject> Owner() const { return owner_; }
  void OnInitialize(FieldObject& owner);
  void OnRemove();
  // False once its time is over.
  bool OnUpdate(double elapsedTime);

 private:
  Ref<PKS_ZC_IESOBJECT> Packet();

  Ptr<FieldObject> owner_;
  std::unique_ptr<Scripting::IFamilyBuffScript> script_;
  ChildLink link_;
  Util::Clock updateClock_{1};
  double sinceTick_ = 0;
};

}  // namespace ZoneServerLib::Components::Basic
