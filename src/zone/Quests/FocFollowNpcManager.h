// NPCs that follow a player while a quest is under way. Only that player sees them.
#pragma once

#include <memory>
#include <vector>

#include "base/Seq.h"
#include "base/Str.h"
#include "foundation/Util/Vec2.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocFollowNpcManager : public FOComponent {
 public:
  void StartedQuestAction(std::string_view questName);
  // NPCs that the next quest needs, too, stay.
  void CompletedQuestAction(std::string_view questName);
  void CanceledQuestAction(int32_t classId);
  // The player has warped.
  void Warp(bool offmesh, Vec2 dest, Vec2 look, const WarpDestMessage& message);

  void OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) override;
  void OnUpdate(double elapsedTime) override;

 private:
  struct NpcData {
    Str npcName;
    std::weak_ptr<FieldObject> iNpc;
  };
  struct FollowNpcQuestData {
    Str questName;
    Seq<Str> zoneArr;  // the zones where they appear; all if it is empty
    std::vector<NpcData> npcDataArr;
  };
  using Quests = std::vector<FollowNpcQuestData>;

  static FollowNpcQuestData DataOf(const IESClass& quest);
  static Quests::iterator Find(Quests& quests, std::string_view questName);
  bool IsForThisMap(const FollowNpcQuestData& data) const;
  // Creates the missing NPCs.
  void TakeOver(FollowNpcQuestData& data);
  std::shared_ptr<FieldObject> CreateFollowNpc(const Str& questName, const Str& npcName);
  void Dismiss(FollowNpcQuestData& data);
  template <class F>
  void ForEachNpc(const F& call);

  Quests m_questList;
  Quests m_prepareList;  // quests that are about to start, with the NPCs that they take over from others
  double _disapearCheckTime = 0;
};

}  // namespace ZoneServerLib::Components::Basic
