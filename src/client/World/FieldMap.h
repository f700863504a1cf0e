// The map that the player is in. In a dungeon it also guides the player from step to step.
#pragma once

#include "client/Quests/AutoProgressData.h"
#include "client/Quests/QuestRegions.h"
#include "client/World/IESProxy.h"
#include "foundation/Util/Clock.h"
#include "foundation/Util/Vec2.h"

namespace Packet::Message {
struct PKS_ZC_FIELDMAP_IES_PROPERTY;
}  // namespace Packet::Message

namespace ClientLib {

namespace ViewModels {
class SanctumWarScoreboardViewModel;
}

class FieldMap final : public IESProxy {
 public:
  // A step of a dungeon: somewhere to go, someone to talk to, monsters to kill.
  struct ActionData {
    Ptr<IESClass> Info;
    Shared::AutoProgressData::AutoProgressType Type;
    int32_t Phase;
    double Range;
    Util::Vec2 CenterPos;
  };
  // Steps in a row. The zone's property of that name is the class id of the one that is due.
  struct Sequence {
    Str SequenceName;
    OrderedMap<int32_t, ActionData> ActionDatas{};        // by class id
    int32_t CurrentActionKey = 0;                         // the step that automatic play has
    Ref<Shared::AutoProgressData> AutoProgressData = {};  // what it makes of it

    // Null without steps.
    Ptr<const ActionData> StartAction() const { return ActionDatas.empty() ? nullptr : &ActionDatas.begin()->second; }
    Ptr<const ActionData> DefaultAction() const { return CurrentActionKey ? ActionDatas.Find(CurrentActionKey) : StartAction().get(); }
  };

  FieldMap(Ptr<IESClass> row, Client& client);

  int32_t DungeonClassId = 0;  // 0 outside dungeons
  int32_t CurPhase = 0;        // whose music is played
  base::Event<const Str&> PlayBGM;
  // Guides the player there; Vec2::Invalid ends that.
  base::Event<Util::Vec2> PathFinderAction;
  bool IsDungeonHelperActive = false;
  int32_t MaxHelperCount = 0;  // how many sequences begin in one phase at most
  Ref<ViewModels::SanctumWarScoreboardViewModel> SanctumWarScoreboard;

  bool IsDungeon() const;
  void Update(double deltaTime);
  // The player leaves it.
  void OnRemove();
  using IESProxy::LoadProperties;
  void LoadProperties(const Seq<Packet::Message::PKS_ZC_FIELDMAP_IES_PROPERTY>& list);

  // Dungeons (FieldMapDungeon.cpp).

  void InitDungeon(int32_t dungeonClassId);
  const OrderedMap<Str, Ref<Sequence>>& DungeonSequences() const { return sequences_; }
  const Ref<Sequence>& CurrentSequence() const { return currentSequence_; }
  void StartAutoDungeon() { restart_ = true; }
  void EndAutoDungeon();
  // From the place that the helper shows; 0 without one.
  double GetDistance(Util::Vec2 position) const;

  // The effects of quests.
  void AddQuest(const Str& idspace, int32_t classId);
  void CompleteQuest(const Str& idspace, int32_t classId);
  void TouchObject(FieldObject& fieldObject);

 private:
  void UpdateQuest(double deltaTime);
  void UpdateRegionCheck(double deltaTime);
  void BGMChange(int32_t phase);
  Ptr<IESClass> DungeonRow() const;

  void UpdateDungeon(double deltaTime);
  void InitActionSequence();
  void InitDungeonHelper();
  bool FindDungeonSequence();
  void UpdateAutoDungeon();
  void EndSequence();
  Ref<Shared::AutoProgressData> GenerateAutoProgressData(const ActionData& action) const;
  void UpdateDungeonHelper();
  void RemoveEffect();

  Client& client_;
  Quest::Quest_EnterRegion regions_, localRegions_;
  Quest::Quest_EscortNpc escorts_;
  double regionCheckTime_ = 0;

  OrderedMap<Str, Ref<Sequence>> sequences_;
  Ref<Sequence> currentSequence_;
  bool restart_ = false;                 // automatic play is to get its step again
  std::optional<Util::Vec2> helperPos_;  // where the helper leads
  int32_t effectHandle_ = -1;            // of the effect that shows it; -1 for none
  Util::Clock helperClock_{0.5};
};

}  // namespace ClientLib
