// A character's buffs, in the order in which they came, which is also the order of their updates, of battle
// events, and of all searches for the first one that fits. Whether a buff may be added is
// decided before: see BuffHelper.
#pragma once

#include <memory>
#include <vector>

#include "base/Func.h"
#include "base/Ref.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "rules/GameCommon/Enums.h"
#include "zone/Contracts/ILeaveWorldProcess.h"
#include "zone/Fwd.h"
#include "zone/Objects/FOComponent.h"

namespace Packet::Message {
struct PKS_ZC_IESOBJECT_ADD_LIST;
}
namespace WebGameService::Contracts::Models::Persistency {
struct BuffData;
}

namespace ZoneServerLib::Components::Basic {

class FocBuffInventory : public FOComponent, public ILeaveWorldProcess {
 public:
  using BuffData = WebGameService::Contracts::Models::Persistency::BuffData;

  FocBuffInventory();
  ~FocBuffInventory();

  Seq<Ptr<BuffInstance>> GetEnumerator();
  int32_t Count();
  // Null if there is none.
  Ptr<BuffInstance> FindBuffClassName(std::string_view className);
  int32_t GetBuffLevel(std::string_view buffName);
  bool ImmuneDebuffGroup(std::string_view key);
  bool UnusableActiveSkill();
  void AddBuff(Ptr<AddBuffMessage> msg);
  // By name; without one the buff that is bound to the state.
  void RemoveBuff(std::string_view buffName, GameCommon::ACTIONFSMSTATE removeTargetState = GameCommon::ACTIONFSMSTATE::NONE);
  // Also tells the clients.
  void RemoveBuff(int32_t buffHandle);
  void RemoveBuffGroup(std::string_view buffGroupName);
  void RemoveBuffTag(std::string_view buffTagName);
  void RemoveBuffDebuffRank(int32_t debuffRank);
  // Removes the buffs that hide the object from targeting.
  void RemoveBuffIgnoreTargeting();
  // Passes a battle event to all buffs.
  void ApplyBuffs(Ptr<FieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody);
  void RemoveBuffs(const Seq<Str>& classNames);

  // Saved buffs.
  Promise<> SaveData() override;
  void LoadBuffs(const Seq<BuffData>& buffs);
  void LoadBuff(const BuffData& buff);
  void LoadBuff(std::string_view className, int32_t level, int32_t duration);
  Seq<RepresentData> DataList() override;
  // The buffs that are visible to "self" or to "global"; null if there are none.
  Ref<Packet::Message::PKS_ZC_IESOBJECT_ADD_LIST> GetBuffListPacket(std::string_view visibility);
  // Removes the buffs that the new job may not have.
  void RefreshByJobChange(std::string_view newJobName);

  // Whether any of the buffs has this effect on the owner.
  bool UnableToAttack() const;
  bool UnableToMove() const;
  bool UnusableConsumeItem() const;
  bool IgnoreAttached() const;
  bool IgnoreFlinch() const;
  bool IgnoreAggro() const;
  bool IgnoreTargeting() const;
  bool IgnoreTargetChange() const;
  bool IsDetecting() const;
  bool IsWatchingMovie() const;

  // Null if there is none.
  Ptr<BuffInstance> FindBuffByClassID(int32_t classId) const;
  Ptr<BuffInstance> FindBuffTargetState(GameCommon::ACTIONFSMSTATE state) const;
  Ptr<BuffInstance> FindBuffByHandle(int32_t handle) const;
  bool HasBuff(int32_t classId) const { return FindBuffByClassID(classId) != nullptr; }
  bool HasBuff(std::string_view className) const;
  bool HasBuffTag(std::string_view tag) const;
  bool HasBuffGroup(std::string_view group) const;
  bool HasDebuff() const { return DebuffCount() > 0; }
  int32_t DebuffCount() const;

  // Call it after a change that the next update must see.
  void Wake() { idleUntil_ = 0; }
  void OnUpdate(double elapsedTime) override;
  void OnDispose() override;

 private:
  BuffInstance* Find(const Func<bool(BuffInstance&)>& isIt) const;
  // A new buff, not in the list yet. Null, and a log line, if there is no such buff.
  std::unique_ptr<BuffInstance> Make(std::string_view buffName, int32_t buffLevel);
  void Load(std::string_view className, int32_t level, int32_t duration, bool isInfinite, bool isNotSaved);
  // Effects of a buff on other components: attachment, watching a movie.
  void OnBuffAdded(BuffInstance& buff);
  void OnBuffRemoved(BuffInstance& buff);
  // Sends the packet to the clients that may know of the buff.
  void Send(const BuffInstance& buff, const Packet::PKS_BASE& packet);
  void Remove(BuffInstance& buff);
  void Remove(const std::vector<BuffInstance*>& buffs);
  void RemoveAll(const Func<bool(BuffInstance&)>& goes);
  // Ends the buff. False if it has ended already.
  bool Detach(BuffInstance& buff);

  BuffInstance& Append(std::unique_ptr<BuffInstance> buff);

  std::vector<std::unique_ptr<BuffInstance>> m_buffs;
  // The battle events of each buff, side by side: each hit looks through them some twenty times.
  std::vector<uint64_t> events_;
  // Buffs that were removed while the buffs were updated.
  std::vector<BuffInstance*> m_removeList;
  bool m_updateProgress = false;
  double idleUntil_ = 0;  // of all buffs, in the engine's seconds
  // Removed buffs are kept until the next update, because their scripts may still be running.
  std::vector<std::unique_ptr<BuffInstance>> removed_;
};

}  // namespace ZoneServerLib::Components::Basic
