// The field's boss: a button that shows how near it is, and the players' rewards for its end.
#include "client/Account/FamilyInfo.h"
#include "client/Session/Client.h"
#include "client/Session/WorldClock.h"
#include "client/World/FieldMap.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "data/IES/TryGet.h"
#include "frontend/assets/Icons.h"
#include "frontend/effects/ClientUtil.h"
#include "frontend/effects/DropItem.h"
#include "frontend/field/ZoneBuilder.h"
#include "frontend/items/ItemView.h"
#include "frontend/kit/Screen.h"
#include "frontend/session/ZelkorNetworkHandler.h"
#include "frontend/windows/OpenUI.h"
#include "frontend/windows/UIGlobal.h"
#include "wire/Packet/Message/Result.h"

using Packet::Message::PKS_ZC_FIELD_BOSS_REWARD;

namespace {

// Once a second it reads the zone's row and the map's properties and shows one of three states:
// waiting after a kill, gathering towards the last phase, or on.
struct UIElement_FieldEventHUD final : View {
  Use<engine::Widget> widget;
  Use<Label> label_state;
  Use<GameObject> sprite_active;
  Use<Sprite> sprite_icon;
  Use<engine::Bar> sprite_gauge;
  engine::Color ColorEventStart{1, .6f, .3f, 1};
  FIELDS(widget, label_state, sprite_active, sprite_icon, sprite_gauge, ColorEventStart)

  void OnClick_Slot() { UIGlobal::OpenWindow("UIWindow_FieldEvent"); }
  ACTIONS(OnClick_Slot)

 private:
  // Lets the first Update draw at once instead of after a second. Without a map the time stays run
  // out, so it draws in the first frame that has one.
  void OnShown() override { untilUpdate_ = 0; }
  void Update() override {
    const auto& map = client().CurrentFieldMap;
    untilUpdate_ -= engine::Time::deltaTime();
    if (!map || untilUpdate_ > 0) return;
    untilUpdate_ = 1;
    // Each zone has an event of its own, or none.
    const auto zone = IES::IESTableManager::TryGetClass("FieldBossSPK", ZoneBuilder::ZoneClassName());
    SetActive(widget, zone && client().Connection() != ClientLib::ConnectType::LocalServer);
    if (!zone) return;
    const auto last = IES::IESTableManager::TryGetClass("FieldBossSPK", "MaxPhase");
    // Seconds until the wait is over. With a kill at 1000, a wait of 600 and the clock at 1150,
    // `left` is 450, and the gauge gets Share(150, 600), the part that has passed.
    const double wait = zone->GetIntOrDefault("SPKWaitTime"),
                 left = map->GetOrDefault("LastFieldBossKillTime") + wait - client().Clock->Now();
    const int32_t phase = map->GetIntOrDefault("SPKPhase");
    // Waiting goes before the phase: even a map that still holds the last phase isn't on until the
    // wait is over. Without a MaxPhase row the last phase is 5.
    const bool isWaiting = left > 0, isOn = !isWaiting && phase >= (last ? last->GetIntOrDefault("Value") : 5);
    SetActive(sprite_active, !isWaiting);
    SetLabelText(label_state, isWaiting ? Str("") : isOn ? Str("On") : Str(Format("{0}", phase)));
    sprite_icon->Tint = isOn        ? engine::Color{1, 1, 1, 1}
                        : isWaiting ? engine::Color{.8f, .8f, .8f, .8f}
                                    : engine::Color{.19f, .27f, .28f, 1};
    sprite_gauge->Tint = isWaiting ? engine::Color{1, 1, 1, 1} : ColorEventStart;
    // Full when on, the passed part of the wait while waiting, else the count within the phase.
    // `left` can be above 0 with a wait of 0 if the kill time lies ahead of the clock, so `wait`
    // is checked; the count's maximum is raised to at least 1 for the same reason, never to divide
    // by 0.
    sprite_gauge->Fill = isOn        ? 1
                         : isWaiting ? (wait > 0 ? Share(wait - left, wait) : 0)
                                     : Share(map->GetOrDefault("SPKCount"), std::max(map->GetIntOrDefault("SPKMaxCount"), 1));
  }
  float untilUpdate_ = 0;
};
LAYOUT_CLASS(UIElement_FieldEventHUD);

struct Slot_FieldBossKillRank final : Slot {
  Use<Label> label_rank, label_familyName, label_point;
  Use<engine::Texture> texture_Job;
  FIELDS(label_rank, label_familyName, label_point, texture_Job)

  void Init(const PKS_ZC_FIELD_BOSS_REWARD::FieldbossKillUserData& user) {
    SetLabelText(label_rank, Format("{0}", user.rank));
    SetLabelText(label_familyName, user.familyName);
    SetLabelText(label_point, Grouped(user.point));
    SetJobIcon(texture_Job, user.jobId);
  }
};

// Shows who struck first and last and the ranking, and works out this family's rewards by matching
// the names in the packet with its own and looking up rows of FieldBossRewards.
struct UIElement_FieldBossKillResult final : SystemPopup {
  static constexpr Place kPlace{.Name = "FieldBossReward", .Depth = 2110};
  Use<engine::Texture> texture_FirstJob, texture_LastJob;
  Use<Label> label_FirstName, label_LastName;
  Rows<Slot_FieldBossKillRank> grid_Ranking;
  Rows<UISlot_ItemView> grid_Reward;
  Use<engine::ScrollView> scrollView_Ranking, scrollView_Reward;
  FIELDS(texture_FirstJob, texture_LastJob, label_FirstName, label_LastName, grid_Ranking, grid_Reward, scrollView_Ranking,
         scrollView_Reward)

  void Init(const PKS_ZC_FIELD_BOSS_REWARD& result) {
    Show();
    const Str& family = client().FamilyData->FamilyName;
    // The three kinds add up: a family that struck first, struck last and is ranked gets a row for
    // each. ShowAttacker both draws the attacker and tells whether to add his reward.
    Rewards rewards;
    if (ShowAttacker(texture_FirstJob, label_FirstName, result.firstAttackerJobClassId, result.firstAttackerName))
      Add(rewards, "FirstAttackReward", 0);
    if (ShowAttacker(texture_LastJob, label_LastName, result.lastAttackerJobClassId, result.lastAttackerName))
      Add(rewards, "LastAttackReward", 0);
    for (const auto& user : result.rankUserDataList)
      if (user.familyName == family) Add(rewards, "RankingReward", user.rank);
    grid_Ranking.Fill(result.rankUserDataList, &Slot_FieldBossKillRank::Init);
    grid_Reward.Fill(IconsOf(rewards));
    scrollView_Ranking->ToStart();
    scrollView_Reward->ToStart();
    // Only the drops on the ground need the hero; the window is already filled without him.
    if (client().Player)
      for (const RewardInfo& reward : rewards) DropItem::Add(*reward.Row, ClientUtil::GetGroundPosition(client().Player->Position()));
  }
  void OnClick_Close() { Close(); }
  ACTIONS(OnClick_Close)

 private:
  // True if it was the player.
  static bool ShowAttacker(const Use<engine::Texture>& icon, const Use<Label>& label, int32_t job, const Str& name) {
    // Both job and name are needed. Otherwise the icon is hidden, text 2015 stands for the name,
    // and the result is false, so an empty name can't match an empty family name.
    const bool isKnown = job != 0 && !name.empty();
    SetActive(icon, isKnown);
    if (isKnown) SetJobIcon(icon, job);
    SetLabelText(label, isKnown ? name : Text(2015));
    return isKnown && name == client().FamilyData->FamilyName;
  }
  // The first row that fits.
  static void Add(Rewards& rewards, std::string_view kind, int32_t rank) {
    for (const auto& row : IES::IESTableManager::GetByCategory("FieldBossRewards", client().CurrentFieldMap->ClassName())) {
      if (row->SubCategory() != kind) continue;
      // Rank 0 means that rank doesn't matter, as for the first and last attack. Otherwise both
      // ends count: a row with TopRank 2 and LowerRank 5 fits ranks 2 to 5, while 1 and 6 go on to
      // the next row.
      if (rank != 0 && (rank < row->GetIntOrDefault("TopRank") || rank > row->GetIntOrDefault("LowerRank"))) continue;
      // Leaves after one row, so overlapping ranges never pay twice. If no row fits, nothing is
      // added.
      return rewards.Add(RewardType::DefaultItem, IES::GetStringIntDictionary(*row, "RewardItem", 1));
    }
  }
};

}  // namespace

void ZelkorNetworkHandler::OnPacketReceive(const PKS_ZC_FIELD_BOSS_REWARD& packet) {
  OpenUI::CheckAndCloseCameraMode();
  Popup<UIElement_FieldBossKillResult>().Init(packet);
}
