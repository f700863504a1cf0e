// A character's buffs.
#pragma once

#include "base/Seq.h"
#include "base/Str.h"
#include "rules/GameCommon/Enums.h"
#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

class IBuffInventory {
 public:
  virtual Seq<Ptr<IBuff>> GetEnumerator() { return {}; }
  virtual int32_t Count() { return {}; }
  // Null if there is none.
  virtual Ptr<IBuff> FindBuffClassName(std::string_view className) { return {}; }
  virtual int32_t GetBuffLevel(std::string_view buffName) { return {}; }
  virtual bool ImmuneDebuffGroup(std::string_view key) { return {}; }
  virtual bool UnusableActiveSkill() { return {}; }

  virtual void AddBuff(Ptr<AddBuffMessage> msg) {}
  // By name; without one the buff that is bound to the state.
  virtual void RemoveBuff(std::string_view buffName, GameCommon::ACTIONFSMSTATE removeTargetState = GameCommon::ACTIONFSMSTATE::NONE) {}
  // This one, even if there are others of its name.
  virtual void RemoveBuff(int32_t buffHandle) {}
  virtual void RemoveBuffGroup(std::string_view buffGroupName) {}
  virtual void RemoveBuffTag(std::string_view buffTagName) {}
  virtual void RemoveBuffDebuffRank(int32_t debuffRank) {}
  // Those that hide the object from targeting.
  virtual void RemoveBuffIgnoreTargeting() {}

  // A battle event for all of them.
  virtual void ApplyBuffs(Ptr<IFieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody) {}

  // From the owner to another object, or to itself.
  virtual void SendBuff(Ptr<IFieldObject> target, std::string_view buffName, int32_t buffLevel, int32_t lifeTime) {}
  virtual void SendBuff(Ptr<IFieldObject> target, std::string_view buffName, int32_t buffLevel) {}
  virtual void SendBuff(Ptr<IFieldObject> target, Ptr<AddBuffMessage> message) {}
  virtual void SendBuffBySelf(std::string_view buffName, int32_t buffLevel) {}
  virtual void SendBuffBySelf(Ptr<AddBuffMessage> message) {}

 protected:
  ~IBuffInventory() = default;
};

}  // namespace ZoneServerLib::Contracts
