// What a dungeon's screen says of it: rules, times, ranks, rewards.
#include <algorithm>

#include "client/Account/DungeonModel.h"
#include "client/World/FieldObject.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "frontend/dungeons/DungeonPanel.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Tables.h"
#include "frontend/kit/Text.h"
#include "frontend/rules/Grades.h"
#include "frontend/rules/World.h"
#include "frontend/widgets/ActorView.h"

using IES::IESClass;

void RewardSlotInfo::Show(const Reward& reward) {
  Icon->Bind(IconOf(reward.What));
  SetActive(FirstReward, reward.IsFirst);
}

namespace {

// "3 min 20 s"
Str TimeLimit(int32_t seconds) {
  if (seconds < 60) return Text(577, seconds);
  return seconds % 60 == 0 ? Text(576, seconds / 60) : Text(570, seconds / 60, seconds % 60);
}

// Partners and resurrection, a line each.
Str RulesOf(Ptr<const IESClass> dungeon) {
  if (!dungeon) return Text(530);
  const auto line = [](bool isAllowed, int32_t subject, const Str& more) {
    return isAllowed ? Str(Format("{0}{1}{2}\n", Text(subject), Text(1863), more))
                     : Str(Format("[FF4544]{0}{1}[-]\n", Text(subject), Text(1864)));
  };
  return Format("{0}{1}", line(dungeon->GetBoolOrDefault("UseFellow"), TextId(1862), ""),
                line(dungeon->GetBoolOrDefault("Resurrection"), TextId(1861), Format(" ({0})", Text(1921))));
}

// The condition to clear the dungeon, and those for further stars.
Str RanksOf(const IESClass& dungeon, const IESClass& entrance) {
  const Str clear = entrance.GetStringOrDefault("DungeonClearCondition");
  const int32_t second = dungeon.GetIntOrDefault("DungeonRank2Condition"), third = dungeon.GetIntOrDefault("DungeonRank3Condition");
  if (second == 0 && third == 0) return clear;
  const Str star = Text(490);
  return Format("▶ {0}\n1{1}{2}\n2{1}{3}\n3{1}{4}\n", clear, star, Text(1839), GetDungeonRankConditionText(dungeon, second),
                GetDungeonRankConditionText(dungeon, third));
}

// How long until it opens, or closes.
Str PeriodOf(const DungeonData& dungeon) {
  const DateTime now = DateTime::Now();
  if (now > *dungeon.CloseDateStr) return Text(1493);
  const bool isOpen = now > *dungeon.OpenDateStr;
  const TimeSpan left = (isOpen ? *dungeon.CloseDateStr : *dungeon.OpenDateStr) - now;
  if (left.Days() > 0) return Text(isOpen ? TextId(1766) : TextId(1494), left.Days());
  return Text(isOpen ? TextId(1319) : TextId(1495), left.Hours(), left.Minutes());
}

// When fees start anew: at midnight of UTC, by the player's clock.
Str ResetTime() { return Format("{0:HH:mm}", DateTime::UtcNow().Date().ToLocalTime()); }

}  // namespace

bool IsInPeriod(const DungeonData& dungeon) {
  if (!dungeon.OpenDateStr || !dungeon.CloseDateStr) return true;
  const DateTime now = DateTime::Now();
  return now <= *dungeon.CloseDateStr && (*dungeon.OpenDateStr - now).TotalDays() < 1;
}

void DungeonDetails::Show(const DungeonData& shown) {
  const auto dungeon = IES::IESTableManager::GetClass("Dungeon", shown.ClassId),
             entrance = IES::IESTableManager::GetClass("DungeonEntranceInfo", shown.ClassId);
  SetLabelText(Label_Name, entrance ? IES::GetName(*entrance) : Str(""));
  SetLabelText(Label_Rule, RulesOf(dungeon));
  SetLabelText(Label_RankDesc, dungeon && entrance ? RanksOf(*dungeon, *entrance) : Str(""));
  SetLabelText(Label_PlayTime, TimeLimit(shown.LimitSeconds));
  SetLabelText(Label_RemainTime, shown.OpenDateStr && shown.CloseDateStr ? PeriodOf(shown) : Str(""));
  SetLabelText(Label_ResetTime, entrance && entrance->Category() == "InfiniteDungeon" ? Str("") : ResetTime());

  const int32_t level = dungeon ? dungeon->GetIntOrDefault("DungeonLevel") : 0,
                above = level == 0 || !client().Player ? 0 : client().Player->Level() - level;
  SetLabelText(Label_Combat, level == 0 ? Str("") : Str(Format("Lv. {0}", level)));
  SetLabelText(Label_CombatPlayer, above == 0 ? Str("") : Str(Format("{0}", above)));
  SetActive(Sprite_Up, above > 0);
  SetActive(Sprite_Down, above < 0);
  ShowRewards(shown);
  if (std::exchange(shown_, shown.ClassId) != shown.ClassId) ShowMonsters(shown, entrance);
}

void DungeonDetails::ShowRewards(const DungeonData& dungeon) {
  std::vector<RewardSlotInfo::Reward> rewards;
  const auto add = [&](const Str& name, bool isFirst) {
    const auto row = FindRow("Item", name);
    const bool isKnown = std::ranges::any_of(rewards, [&](const auto& each) { return each.What.Row == row && !each.IsFirst; });
    if (row && (isFirst || !isKnown)) rewards.push_back({{RewardType::DefaultItem, 0, row}, isFirst});
  };
  if (std::ranges::count(client().DungeonData->ClearedList(), dungeon.ClassId) == 0)
    for (const auto& [name, count] : dungeon.Reward.FirstClearItems) add(name, true);
  for (const auto& [type, amount] : {std::pair(RewardType::GameMoney, dungeon.Reward.GameMoney),
                                     {RewardType::Exp, dungeon.Reward.Exp},
                                     {RewardType::JobExp, dungeon.Reward.JobExp}})
    if (amount > 0) rewards.push_back({{type, amount, nullptr}});
  for (const auto* rank : {&dungeon.Reward.Rank1, &dungeon.Reward.Rank2, &dungeon.Reward.Rank3})
    if (!rank->IsNull())
      for (const auto& [name, count] : *rank) add(name, false);
  Grid_Reward.Fill(rewards, &RewardSlotInfo::Show);
  ScrollView_Reward->ToStart();
}

void DungeonDetails::ShowMonsters(const DungeonData& dungeon, Ptr<const IESClass> entrance) {
  const auto boss = dungeon.BossName.empty() ? nullptr : IES::IESTableManager::GetClass("Npc", dungeon.BossName);
  SetActive(BossName, !!boss);
  if (boss) {
    const Str title = boss->GetStringOrDefault("TitleName");
    SetLabelText(Label_MonInfoName, title.empty() ? IES::GetName(*boss) : Str(Format("{0} {1}", title, IES::GetName(*boss))));
    sprite_icon_Race->Name = GetMonsterRaceIcon(boss->GetStringOrDefault("Race"));
    const Str attribute = boss->GetStringOrDefault("DefenderAttribute");
    SetActive(sprite_icon_Attribute, !attribute.empty());
    if (!attribute.empty()) sprite_icon_Attribute->Name = GetAttributeIcon(attribute);
    ShowActor(ModelView, *this, *boss);
  } else {
    ModelView->Release(*this);
  }

  const auto row = IES::IESTableManager::GetClass("Dungeon", dungeon.ClassId);
  const int32_t level = row ? row->GetIntOrDefault("DungeonLevel", 1) : 1;
  const auto buffs = entrance ? IES::GetStringIntDictionary(*entrance, "BossBuffInfo", 1) : Dict<Str, int32_t>(empty);
  SetActive(Text_Buffs, !buffs.empty());
  Table_Buffs.Fill(buffs, [](Slot_BuffIcon& slot, const auto& buff) { slot.Init(buff.first, buff.second); });
  Grid_MonsterInformation.Fill(entrance ? IES::GetStringArray(*entrance, "MonsterInfo") : Seq<Str>(empty),
                               [level](Slot_MonsterIcon& slot, const Str& monster) { slot.Init(monster, level); });
  ScrollView_MonsterInformation->ToStart();
}
