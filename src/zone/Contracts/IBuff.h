// A buff on a character. Its numbers are properties of its live object; times are
// in seconds.
#pragma once

#include "base/Seq.h"
#include "data/IES/MessageTarget.h"
#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

class IBuff : public IMessageTarget {
 public:
  virtual Ptr<IFieldChar> Owner() { return {}; }
  virtual int32_t CasterHandle() { return {}; }
  virtual int32_t CasterLevel() { return {}; }
  virtual int32_t Level() { return {}; }
  virtual void Level(int32_t value) {}
  // Sets the level and tells the script.
  virtual void LevelUp(int32_t level) {}
  virtual Seq<Str> BuffTags() { return {}; }
  virtual Str BuffGroup() { return {}; }
  // Whether it is kept when the player leaves.
  virtual bool Save() { return {}; }

  // Writing the elapsed time moves the start.
  virtual bool IsInfinite() { return {}; }
  virtual void IsInfinite(bool value) {}
  virtual double LifeTime() { return {}; }
  virtual void LifeTime(double value) {}
  virtual double ElapsedTime() { return {}; }
  virtual void ElapsedTime(double value) {}
  // What is left.
  virtual double DurationTime() { return {}; }
  virtual void ResetTime() {}

  virtual int32_t StackCount() { return {}; }
  virtual void StackCount(int32_t value) {}
  virtual int32_t MaxStackCount() { return {}; }
  // 0 if the message may not add a stack.
  virtual int32_t IsAbleToAddStack(Ptr<MessageBase> msgBody) { return {}; }

  // What it does to its owner.
  virtual bool UnableToAttack() { return {}; }
  virtual bool UnableToMove() { return {}; }
  virtual bool UnusableActiveSkill() { return {}; }
  virtual bool UnusableConsumeItem() { return {}; }
  virtual bool IgnoreAttached() { return {}; }
  virtual Str ImmuneDeBuffGroup() { return {}; }

  // A battle event, one of ApplyMsg, for the script, which may change the body.
  virtual void Apply(Ptr<IFieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody) {}

  // What tells the client of it.
  virtual Ref<PKS_ZC_IESOBJECT> GetAddPacket() { return {}; }
  virtual Ref<PKS_ZC_IESOBJECT> GetUpdatePacket() { return {}; }
};

}  // namespace ZoneServerLib::Contracts
