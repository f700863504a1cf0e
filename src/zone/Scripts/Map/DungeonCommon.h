// Base of all dungeon scripts: the phases, the fellow who helps a single player, the dungeon's end and the players' exit.
#pragma once

#include <limits>

#include "base/Seq.h"
#include "base/Str.h"
#include "zone/Contracts/Scripting/IDungeonMapScript.h"

namespace ZoneServerLib::Scripting::Maps {

class DungeonCommon : public IDungeonMapScript {
 public:
  double Dungeon_age() final { return dungeonAge_; }
  void Dungeon_age(double value) final { dungeonAge_ = value; }

  void OnCreate(Ptr<FieldMap> self) override;
  void OnEnter(Ptr<FieldMap> self, Ptr<FieldObject> player) override;
  // Fails the dungeon if its row doesn't suit the script.
  void OnStart(Ptr<FieldMap_Dungeon> self) override;
  void OnAfterEndUpdate(Ptr<FieldMap_Dungeon> self, double elapsedTime) override;

 protected:
  // Counts down to the start with each call; true once the dungeon has begun.
  bool SetDungeonStart(FieldMap& map);
  // True once all phases are done. Else starts the next phase if the count is reached, and looks after the fellow.
  bool SetDungeonPhaseCount(FieldMap_Dungeon& map);
  // Clears the dungeon, once, after the countdown.
  void SetDungeonEnd(FieldMap_Dungeon& map);
  // True once, when the countdown to the clear is over.
  bool IsEndReached();

  void CreateDungeonFellow(FieldMap_Dungeon& map, FieldObject& pc);
  // Creates one of several event fellows; returns its index.
  int32_t CreateEventFellow(FieldMap_Dungeon& map, FieldObject& pc);
  // The boss of the dungeon's row. Null if there is no such NPC: `missing` then says so in the log.
  Ptr<FieldObject> CreateBoss(FieldMap_Dungeon& map, std::string_view logger, std::string_view missing);
  // The best rank is 3.
  static void SetRewardRank(FieldMap_Dungeon& map, int32_t rank);

  bool IsMutipleDungeon = false;
  Str ClearType = "";  // the row's "ClearType" must be this one; any if it is empty
  int32_t StartCount = 1, EndCount = 1, AfterEndCount = 60;
  bool IsStart = false, IsEnd = false, IsAfterEnd = false;
  Seq<int32_t> PhaseCountArray{empty};
  int32_t DungeonFellowHandle = 0;

 private:
  void SetDungeonPhaseFellow(FieldMap_Dungeon& map);
  void Adopt(FieldObject& pc, FieldObject& fellow);

  double dungeonAge_ = 0;
  bool isFellowNew_ = false;  // it joins the map at the end of the frame
};

}  // namespace ZoneServerLib::Scripting::Maps
