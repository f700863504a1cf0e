// The rewards for killing a field monster: money, experience for the killer and its fellow, items, now and then an item on the
// ground. Dungeons pay their rewards themselves.
#pragma once

#include "base/OrderedMap.h"
#include "base/Sym.h"
#include "zone/Contracts/Messages/BattleMessages.h"

namespace ZoneServerLib::Scripting::Npc {

class NpcBase;
struct DropColumn;

class KillRewards {
 public:
  KillRewards(NpcBase& npc, Ptr<FieldObject> killer);
  void Give();

 private:
  // Rates are in 1/10000, factors begin at 1.
  struct Boost {
    double gameMoney = 0, exp = 0, jobExp = 0;
    int32_t itemDropCount = 0;  // how many pieces one drop gives
    double itemDropRate = 0;
    double addNormalItemDropRate = 0, addRareItemDropRate = 0;  // of one piece more
    double phaseExpBonus = 0, phaseDropRateBonus = 0;           // percent: killing the field boss's special monsters pays more and more
    double equipItemDropRate = 0, materialDrop = 0, rareItemDrop = 0;  // the killer's
    double mapMaterialDrop = 0;
    bool mapDropsAll = false;  // materials, the drop list and what has terms
  };

  // Tells the dungeon's step that made the NPC of its death; the step may wait for that.
  void SetDungeonPhaseCount();
  bool IsRewarded();
  void CreateBoostMessage();
  void Reward_GameMoney();
  void Reward_Exp();
  void Reward_FellowExp(const IESClass& monsterExp);
  void Reward_InstanceFieldItem();
  void Reward_EquipItem();
  void Reward_MarterialItem();
  void DropMaterial(const DropColumn& column, const char* itemName);
  void Reward_DataItem();
  void Reward_TermsDropItem();
  void GiveItems();

  const Sym& Of(const DropColumn& column) const;
  int32_t LeftOf(std::string_view itemName) const;

  // What the last hit, the killer and the victim add to the chance of an item with terms, and of a second piece.
  struct TermsBonus {
    double Rate = 0, CountRate = 0;
  };
  bool MeetsTerms(const IESClass& terms) const;
  TermsBonus BonusFor(const IESClass& terms) const;
  bool SwitchTermDrop(const IESClass& terms) const;
  int32_t CountKillsInRow(int32_t max) const;

  void Add(const Str& itemName, int32_t count) { items_[itemName] += count; }

  NpcBase& npc_;
  FieldObject& self_;
  const Ptr<FieldMap> map_;
  const Ptr<FieldObject> killer_;  // null unless it is a player
  const bool isLocal_;
  Ptr<FocLocalRewards> caps_;  // absent where nothing is capped
  Boost boost_;
  SendRewardMessage message_;
  OrderedMap<Str, int32_t> items_;
};

}  // namespace ZoneServerLib::Scripting::Npc
