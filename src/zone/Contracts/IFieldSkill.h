// What makes an object of the map a skill object: a shot, a trap, an area that hits.
#pragma once

#include "base/Ref.h"
#include "base/Seq.h"
#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

class IFieldSkill {
 public:
  virtual Ptr<IFieldChar> Owner() { return {}; }
  virtual Ptr<IFieldObject> Self() { return {}; }
  virtual Ptr<ISkillData> SkillInfo() { return {}; }
  virtual Ref<Contracts::SkillUseInfo> SkillUseInfo() { return {}; }
  // The event row of its hits.
  virtual int32_t SkillObjectEventClassId() { return {}; }
  virtual int32_t HitFieldObjectCount() { return {}; }

  virtual void Init(Ptr<IFieldObject> owner, Ptr<ISkillData> skill, const Ref<Contracts::SkillUseInfo>& sui) {}
  // The script's own hit message for a target, if it wants one.
  virtual bool CreateCustomMessage(Ptr<IFieldChar> targetObj, Ref<MessageBase>& msg) { return {}; }

  // Whom it may not hit again.
  virtual Seq<int32_t> GetHitTargetExclusionList() { return {}; }
  // False if it was there, or if the object may hit again.
  virtual bool AddHitTargetExclusionList(int32_t handle) { return {}; }

  virtual Seq<Ptr<IFieldChar>> GetCollidedFieldChar() { return {}; }
  virtual void Remove() {}
  // Seconds.
  virtual double LifeTime() { return {}; }

 protected:
  ~IFieldSkill() = default;
};

}  // namespace ZoneServerLib::Contracts
