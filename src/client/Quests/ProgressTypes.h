// The steps that automatic play knows: those of quests, and those of automatic dungeon runs.
#pragma once

#include "base/OrderedMap.h"
#include "client/Quests/AutoProgressData.h"

namespace ClientLib::Shared::ProgressTypes {

// The class names of objects, and where each is found.
using Places = OrderedMap<Str, std::vector<Util::Vec2>>;

struct TriggerNpc final : AutoProgressData {
  std::pair<Str, std::optional<Util::Vec2>> TriggerNpcInfo;  // class name and place
  bool IsApc = false;                                        // it walks with the player
  std::vector<Str> FollowApcZone;                            // class names of the zones where it does
  Str DialogExtend;                                          // if given, any NPC with this dialogue will do

  Ptr<FieldObject> GetNearestProgressTarget(const Client& client) const override;

 private:
  std::vector<Util::Vec2> FindCheckPoints() const override;
};

struct KillAny : AutoProgressData {
  std::vector<Util::Vec2> AllNpcAnchors;

  Ptr<FieldObject> GetNearestProgressTarget(const Client& client) const override;

 private:
  std::vector<Util::Vec2> FindCheckPoints() const final { return AllNpcAnchors; }
};

struct KillZone final : KillAny {
  Ptr<FieldObject> GetNearestProgressTarget(const Client& client) const override;
};

struct KillNpc final : AutoProgressData {
  std::pair<Str, std::vector<Util::Vec2>> TargetInfo;  // class name and places

  Ptr<FieldObject> GetNearestProgressTarget(const Client& client) const override;

 private:
  std::vector<Util::Vec2> FindCheckPoints() const override { return TargetInfo.second; }
};

struct KillGroup final : AutoProgressData {
  Places TargetInfos;

  Ptr<FieldObject> GetNearestProgressTarget(const Client& client) const override;

 private:
  std::vector<Util::Vec2> FindCheckPoints() const override;
};

// Kinds of monsters are hunted one after the other.
struct GatherStack : AutoProgressData {
  Places KillTargetInfos;

  Ptr<FieldObject> GetNearestProgressTarget(const Client& client) const override;

 private:
  std::vector<Util::Vec2> FindCheckPoints() const final;
};

struct GatherItem final : GatherStack {
  Str ItemClassName;  // picked up before the hunt goes on

  Ptr<FieldObject> GetNearestProgressTarget(const Client& client) const override;
};

struct CollectStack final : AutoProgressData {
  Places CollectTargetInfos;

  Ptr<FieldObject> GetNearestProgressTarget(const Client& client) const override;

 private:
  std::vector<Util::Vec2> FindCheckPoints() const override;
};

struct DungeonClear final : AutoProgressData {
  Str DungeonClassName;
};

struct EnterZone final : AutoProgressData {};

struct Craft final : AutoProgressData {
  std::vector<Str> CraftItems;  // class names
};

struct CraftGroup final : AutoProgressData {
  std::vector<Str> CraftItems;
};

struct ItemLevel final : AutoProgressData {};

struct JobChange final : AutoProgressData {
  int32_t JobToChange = 0;  // class id
};

struct EnterRegion final : AutoProgressData {};

struct EscortNpc final : AutoProgressData {
  Str NpcName;
  std::vector<double> Range;  // the first one counts
};

// The steps of a dungeon. Their place is the first event position.

struct Annihilation final : AutoProgressData {
  double Range = 0;
  std::vector<Str> TargetNames;  // class names; "_" for none

  Ptr<FieldObject> GetNearestProgressTarget(const Client& client) const override;
};

struct ActiveNpc final : AutoProgressData {
  Str TargetName;

  Ptr<FieldObject> GetNearestProgressTarget(const Client& client) const override;
};

struct MoveDest final : AutoProgressData {};

}  // namespace ClientLib::Shared::ProgressTypes
