// The lord of the field: how far the players have come to call him, what that brings them, and when he is back.
#include <cmath>

#include "base/Text.h"
#include "client/Session/Client.h"
#include "client/Session/WorldClock.h"
#include "client/World/FieldMap.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "data/IES/TryGet.h"
#include "frontend/field/ZoneBuilder.h"
#include "frontend/items/ItemView.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Rewards.h"
#include "frontend/kit/Tables.h"
#include "frontend/rules/Descriptions.h"
#include "frontend/widgets/ActorView.h"
#include "frontend/windows/UIGlobal.h"

namespace {

using IES::IESTableManager::GetClass;

// A phase, which a line fills up to the next one.
struct FieldBossStep final : Slot {
  Use<Sprite> sprite_check, sprite_line;
  FIELDS(sprite_check, sprite_line)

  void Show(float share) {  // below 0: it isn't reached
    // At 0 the step has its check but no line yet; above 0 the line grows up to 62 units, so 0.5
    // gives 31. The size is rounded down to whole units.
    SetActive(sprite_check, share >= 0);
    SetActive(sprite_line, share > 0);
    if (sprite_line) sprite_line->Size({10, std::floor(62 * share)});
  }
};

// OnShown sets up what depends only on the zone: boss, rewards, wait and time limit. Update then
// reads the map once a second and draws the phase, its progress and the countdown.
struct UIWindow_FieldEvent final : UIWindow {
  engine::Uses<FieldBossStep, 5> steps;
  Use<Label> label_name, label_step, label_info, label_time;
  Rows<UISlot_ItemView> grid;
  Use<engine::FigureView> ModelView;
  FIELDS(steps, label_name, label_step, label_info, label_time, grid, ModelView)

  void OnClick_Close() { UIGlobal::CloseTopUI(); }
  ACTIONS(OnClick_Close)

 private:
  static constexpr int32_t kTimedPhase = 5;
  // The phase drawn last: 0 after opening, -1 while the boss is awaited. Update compares it with
  // the map's phase to know when the bonus text has to change.
  int32_t currentPhase_ = 0, maxPhase_ = 5;
  double maxWaitTime_ = 0, maxTimeLimit_ = 0;
  float untilUpdate_ = 0;

  void OnShown() override {
    const auto max = IES::IESTableManager::TryGetClass("FieldBossSPK", "MaxPhase");
    maxPhase_ = max ? max->GetIntOrDefault("Value") : 5;
    currentPhase_ = 0;
    untilUpdate_ = 0;
    const auto zone = IES::IESTableManager::TryGetClass("FieldBossSPK", ZoneBuilder::ZoneClassName());
    maxWaitTime_ = zone ? zone->GetIntOrDefault("SPKWaitTime") : 0;
    maxTimeLimit_ = zone ? zone->GetIntOrDefault("TimeLimit") : 0;
    // Clears what an earlier opening left, since Update draws nothing until there is a map.
    ShowSteps(0, 0);
    SetLabelText(label_step, "");
    SetLabelText(label_time, "");
    DrawBonus();
    const auto boss = zone ? GetClass("Npc", zone->GetStringOrDefault("FieldBossName")) : nullptr;
    SetLabelText(label_name, boss ? IES::GetName(*boss) : Str(""));
    if (boss && ModelView) ShowActor(ModelView, *this, *boss);
    grid.Fill(IconsOf(zone ? RewardsOf(zone->ClassName()) : Rewards()));
  }

  // For the first blow, the last one, and for the best.
  static Rewards RewardsOf(const Str& zone) {
    Rewards rewards;
    // The outer loop sets the order: all rows for the first blow, then for the last, then for the
    // ranking, whatever their order in the table. Ranks aren't checked, so the rewards of each
    // rank are listed.
    for (const char* kind : {"FirstAttackReward", "LastAttackReward", "RankingReward"})
      for (const auto& row : IES::IESTableManager::GetByCategory("FieldBossRewards", zone))
        if (row->SubCategory() == kind) rewards.Add(RewardType::DefaultItem, IES::GetStringIntDictionary(*row, "RewardItem"));
    return rewards;
  }

  // The countdown moves by seconds.
  void Update() override {
    const auto& map = client().CurrentFieldMap;
    untilUpdate_ -= engine::Time::deltaTime();
    if (!map || untilUpdate_ > 0) return;
    untilUpdate_ = 1;
    const double now = client().Clock->Now();
    if (const double wait = map->GetOrDefault("LastFieldBossKillTime") + maxWaitTime_ - now; wait > 0) {
      // No phase to be shown has this value, so the first one after the wait counts as a change
      // and draws its bonus.
      currentPhase_ = -1;
      ShowSteps(0, 0);
      SetLabelText(label_step, Text(1195));
      return SetTime(wait);
    }
    const int32_t phase = map->GetIntOrDefault("SPKPhase");
    // The exchange stores the new phase before DrawBonus runs, which reads it from
    // `currentPhase_`.
    if (std::exchange(currentPhase_, phase) != phase) DrawBonus();
    // Only the timed phase counts down, from the boss's coming plus the zone's limit. In other
    // phases 0 empties the label.
    SetTime(phase == kTimedPhase ? map->GetOrDefault("LastFieldBossGenTime") + maxTimeLimit_ - now : 0);
    const bool isThere = phase >= maxPhase_;
    SetLabelText(label_step, isThere ? Text(1199) : Text(1194, phase));
    // One past the last step makes all of them full. Otherwise, at phase 3 with a share of 0.4,
    // steps 1 and 2 are full, step 3 has a line of 24 units, and 4 and 5 aren't reached.
    ShowSteps(isThere ? static_cast<int32_t>(steps.size()) + 1 : phase,
              Share(map->GetOrDefault("SPKCount"), std::max(map->GetIntOrDefault("SPKMaxCount"), 1)));
  }
  void ShowSteps(int32_t phase, float share) {
    for (int32_t step = 1; step <= static_cast<int32_t>(steps.size()); ++step)
      steps[step - 1]->Show(step < phase ? 1.f : step == phase ? share : -1.f);
  }
  // Fractions are cut off, so the label is empty below one second. 3725.9 becomes 3725 and shows
  // as 01:02:05.
  void SetTime(double seconds) {
    const auto left = static_cast<int32_t>(seconds);
    SetLabelText(label_time, left > 0 ? Str(Format("{0:00}:{1:00}:{2:00}", left / 3600, left / 60 % 60, left % 60)) : Str(""));
  }
  void DrawBonus() {
    std::vector<Str> lines;
    // Below phase 2, and so also while waiting, no row is looked up and the grey text 2078
    // appears. Empty descriptions are left out, so they make no blank lines.
    if (const auto phase = currentPhase_ >= 2 ? GetClass("FieldBossSPK", Format("Phase{0}", currentPhase_)) : nullptr)
      for (const char* bonus : {"AddExpRateDescription", "ItemDropRateDescription", "RenenRateDescription"})
        if (const Str text = GetDescriptionStringProperty(*phase, bonus); !text.empty()) lines.push_back(text);
    SetLabelText(label_info, lines.empty() ? Str(Format("[8c9b9e]{0}[-]", Text(2078))) : Str(Join("\n", lines)));
  }
};
WINDOW(UIWindow_FieldEvent, Normal);

}  // namespace
