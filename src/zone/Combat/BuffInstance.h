// One buff or debuff on a character. The columns of its row are read once; level, times and
// stacks are properties of its live object, a child of the owner's. Times are in seconds of
// the engine's clock.
#pragma once

#include <memory>

#include "base/Dict.h"
#include "base/Event.h"
#include "base/Seq.h"
#include "data/IES/MessageTarget.h"
#include "rules/GameCommon/Enums.h"
#include "zone/Contracts/Scripting/BattleEvent.h"
#include "zone/Fwd.h"
#include "zone/Objects/PacketSyncCache.h"

namespace ZoneServerLib {

class BuffInstance final : public IMessageTarget {
 public:
  struct Flags {
    // Effects on the owner while the buff lasts.
    bool unableToAttack, unusableActiveSkill, unableToMove, unusableConsumeItem, ignoreAttached, ignoreFlinch, ignoreTargeting,
        ignoreTargetChange, ignoreAggro, isWatchingMovie, isAttach;
    // Removed when certain enemies see the owner; kept when the owner dies; a debuff.
    bool isDetectable, remainOnDeath, isDebuff;
  };

  // The buff has no owner before Init or OnLoaded.
  BuffInstance(GameEngine& engine, IESClass& row, int32_t level);
  BuffInstance(const BuffInstance&) = delete;
  ~BuffInstance();

  // Gives the buff its owner.
  void Init(FieldObject& owner, const Dict<Str, IESProperty>& overrideProps, bool save);
  // The same for a saved buff with that many seconds left.
  void OnLoaded(FieldObject& owner, double duration, bool isInfinite, bool isNotSaved);
  // Called when the buff is in the owner's list.
  void AddedBuff();
  // False once it has ended.
  bool Update();
  // The time until which an update would find nothing to do, unless a property changes.
  double IdleUntil() const;
  // Ends the buff; it has no owner afterwards.
  void Remove();

  const Flags& GetFlags() const { return flags_; }
  void Caster(int32_t handle, int32_t level) { casterHandle_ = handle, casterLevel_ = level; }
  // The action state that it forces on its owner, or NONE.
  GameCommon::ACTIONFSMSTATE TargetState() const { return targetState_; }
  // Whether it lets its owner see hidden enemies, up to DetectingRange.
  bool IsDetecting() const { return detectingRange_ > 0; }
  double DetectingRange() const { return detectingRange_; }
  const Str& HidingType() const { return hidingType_; }
  // Who is told of the buff: "self", "global", or nobody.
  const Str& Visibility() const { return visibility_; }
  // The battle events that the script handles.
  Scripting::BattleEvents Events() const { return events_; }
  // Whether the skill may be used in spite of the buff.
  bool CheckIgnoreUnusableActiveSkill(std::string_view name) const;
  double CreatedTime() const;
  void CreatedTime(double value);

  int32_t Level();
  void Level(int32_t value);
  // Sets the level and tells the script.
  void LevelUp(int32_t level);
  // Setting the elapsed time changes the start time.
  bool IsInfinite();
  void IsInfinite(bool value);
  double LifeTime();
  void LifeTime(double value);
  double ElapsedTime();
  void ElapsedTime(double value);
  // The seconds that are left.
  double DurationTime();
  void ResetTime();
  int32_t StackCount();
  void StackCount(int32_t value);
  int32_t MaxStackCount();
  // 0 if the message may not add a stack.
  int32_t IsAbleToAddStack(Ptr<MessageBase> msgBody);
  // Passes a battle event, one of ApplyMsg, to the script, which may change the body.
  void Apply(Ptr<FieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody);
  // Packets that tell the client of the buff.
  Ref<PKS_ZC_IESOBJECT> GetAddPacket();
  Ref<PKS_ZC_IESOBJECT> GetUpdatePacket();
  Ptr<FieldObject> Owner();
  int32_t CasterHandle() { return casterHandle_; }
  int32_t CasterLevel() { return casterLevel_; }
  Seq<Str> BuffTags() { return buffTags_; }
  Str BuffGroup() { return buffGroup_; }
  // Whether it is kept when the player leaves.
  bool Save() { return save_; }
  // Effects on the owner while the buff lasts.
  bool UnableToAttack() { return flags_.unableToAttack; }
  bool UnableToMove() { return flags_.unableToMove; }
  bool UnusableActiveSkill() { return flags_.unusableActiveSkill; }
  bool UnusableConsumeItem() { return flags_.unusableConsumeItem; }
  bool IgnoreAttached() { return flags_.ignoreAttached; }
  Str ImmuneDeBuffGroup() { return immuneDeBuffGroup_; }

 private:
  Flags flags_{};
  GameCommon::ACTIONFSMSTATE targetState_ = GameCommon::ACTIONFSMSTATE::NONE;
  bool isInfinite_ = false, save_ = false;
  bool isTimed_ = false;  // it ends with its life time, even if that was set to 0 later
  int32_t casterHandle_ = 0, casterLevel_ = 0;
  double detectingRange_ = 0;
  Str immuneDeBuffGroup_, buffGroup_, hidingType_, visibility_;
  Seq<Str> buffTags_, ignoreUnusableActiveSkill_;
  // The interval of the script's updates; 0: none.
  const double updateInterval_;
  double nextUpdate_ = 0;
  GameEngine& engine_;
  std::unique_ptr<Scripting::IBuffScript> script_;
  Scripting::BattleEvents events_ = 0;
  FieldObject* owner_ = nullptr;
  PacketSyncCache packetSync_;
  Subscription changes_;
};

namespace BuffFactory {
// Null if there is no such row.
std::unique_ptr<BuffInstance> CreateInstance(GameEngine& engine, std::string_view buffName, int32_t buffLevel);
}  // namespace BuffFactory

}  // namespace ZoneServerLib
