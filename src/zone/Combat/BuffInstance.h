// One buff or debuff on a character. What its row says of it is read once; level, times and
// stacks are properties of its live object, a child of the owner's. Times are in seconds of
// the engine's clock.
#pragma once

#include <memory>

#include "base/Dict.h"
#include "base/Event.h"
#include "rules/GameCommon/Enums.h"
#include "zone/Contracts/IBuff.h"
#include "zone/Contracts/Scripting/BattleEvent.h"
#include "zone/Objects/Fwd.h"
#include "zone/Objects/PacketSyncCache.h"

namespace ZoneServerLib {

class BuffInstance final : public IBuff {
 public:
  struct Flags {
    // What it does to its owner while it lasts.
    bool unableToAttack, unusableActiveSkill, unableToMove, unusableConsumeItem, ignoreAttached, ignoreFlinch, ignoreTargeting,
        ignoreTargetChange, ignoreAggro, isWatchingMovie, isAttach;
    // What it is: one that the sight of some enemies strips off, one that outlives its owner, a debuff.
    bool isDetectable, remainOnDeath, isDebuff;
  };

  // Not yet on anybody.
  BuffInstance(GameEngine& engine, IESClass& row, int32_t level);
  BuffInstance(const BuffInstance&) = delete;
  ~BuffInstance();

  // Puts it on its owner.
  void Init(FieldObject& owner, const Dict<Str, IESProperty>& overrideProps, bool save);
  // The same for one that was saved with that many seconds left.
  void OnLoaded(FieldObject& owner, double duration, bool isInfinite, bool isNotSaved);
  // Once it is in the owner's list.
  void AddedBuff();
  // False once it has ended.
  bool Update();
  // The time until which an update would find nothing to do, unless a property changes.
  double IdleUntil() const;
  // Takes it off its owner.
  void Remove();

  const Flags& GetFlags() const { return flags_; }
  void Caster(int32_t handle, int32_t level) { casterHandle_ = handle, casterLevel_ = level; }
  // The state in which it keeps its owner, or NONE.
  GameCommon::ACTIONFSMSTATE TargetState() const { return targetState_; }
  // Sees through what hides its enemies, up to that range.
  bool IsDetecting() const { return detectingRange_ > 0; }
  double DetectingRange() const { return detectingRange_; }
  const Str& HidingType() const { return hidingType_; }
  // "self", "global" or neither: who is told of it.
  const Str& Visibility() const { return visibility_; }
  // The battle events that its script answers.
  Scripting::BattleEvents Events() const { return events_; }
  // Whether the skill may be used in spite of the buff.
  bool CheckIgnoreUnusableActiveSkill(std::string_view name) const;
  double CreatedTime() const;
  void CreatedTime(double value);

  int32_t Level() override;
  void Level(int32_t value) override;
  void LevelUp(int32_t level) override;
  bool IsInfinite() override;
  void IsInfinite(bool value) override;
  double LifeTime() override;
  void LifeTime(double value) override;
  double ElapsedTime() override;
  void ElapsedTime(double value) override;
  double DurationTime() override;
  void ResetTime() override;
  int32_t StackCount() override;
  void StackCount(int32_t value) override;
  int32_t MaxStackCount() override;
  int32_t IsAbleToAddStack(Ptr<MessageBase> msgBody) override;
  void Apply(Ptr<IFieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody) override;
  Ref<PKS_ZC_IESOBJECT> GetAddPacket() override;
  Ref<PKS_ZC_IESOBJECT> GetUpdatePacket() override;
  Ptr<IFieldChar> Owner() override;
  int32_t CasterHandle() override { return casterHandle_; }
  int32_t CasterLevel() override { return casterLevel_; }
  Seq<Str> BuffTags() override { return buffTags_; }
  Str BuffGroup() override { return buffGroup_; }
  bool Save() override { return save_; }
  bool UnableToAttack() override { return flags_.unableToAttack; }
  bool UnableToMove() override { return flags_.unableToMove; }
  bool UnusableActiveSkill() override { return flags_.unusableActiveSkill; }
  bool UnusableConsumeItem() override { return flags_.unusableConsumeItem; }
  bool IgnoreAttached() override { return flags_.ignoreAttached; }
  Str ImmuneDeBuffGroup() override { return immuneDeBuffGroup_; }

 private:
  Flags flags_{};
  GameCommon::ACTIONFSMSTATE targetState_ = GameCommon::ACTIONFSMSTATE::NONE;
  bool isInfinite_ = false, save_ = false;
  bool isTimed_ = false;  // it ends with its life time, even if something has cut that to 0
  int32_t casterHandle_ = 0, casterLevel_ = 0;
  double detectingRange_ = 0;
  Str immuneDeBuffGroup_, buffGroup_, hidingType_, visibility_;
  Seq<Str> buffTags_, ignoreUnusableActiveSkill_;
  // Of the script's updates; without an interval it has none.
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
