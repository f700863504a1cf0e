#include "frontend/shop/RewardPopup.h"

#include <deque>

#include "base/OrderedMap.h"
#include "engine/Tween.h"
#include "engine/Ui/Effects.h"
#include "frontend/items/ItemToolTip.h"
#include "frontend/items/ItemView.h"
#include "frontend/kit/Screen.h"
#include "frontend/sound/SoundManager.h"
#include "frontend/system/ShownPopups.h"
#include "frontend/windows/UIGlobal.h"

namespace {

struct UIElement_RewardItem final : View {
  Use<engine::Tween> tweenAlpha, tweenScale;
  Use<Label> label_complete;
  Use<engine::ScrollView> ScrollView;
  Rows<UISlot_ItemView> Grid;
  Use<engine::UiParticles> Effect;
  FIELDS(tweenAlpha, tweenScale, label_complete, ScrollView, Grid, Effect)

  void Init(const Rewards& rewards, const Str& text) {
    SetLabelText(label_complete, text);
    Rewards shown;
    for (const RewardInfo& reward : rewards)
      if (reward.Type != RewardType::TP && reward.Type != RewardType::Exp) shown.push_back(reward);
    Grid.Fill(IconsOf(shown));
    ScrollView->ToStart();
    Effect->Play();
    SOUND::PlayPelbrinSound("eff_ui_rewardpopup");
    for (const auto* tween : {&tweenAlpha, &tweenScale}) {
      if (!*tween) continue;
      (*tween)->Play();
      (*tween)->Reset();
    }
  }
};

struct UIElement_RewardPopup final : SystemPopup {
  static constexpr Place kPlace{.Name = "RewardPopup", .Depth = 2301};
  static constexpr float kSeconds = 5;  // for each batch

  UIElement_RewardPopup() { TakesTouches = false; }  // a fight goes on below it
  Use<UIElement_RewardItem> rewardItem;
  FIELDS(rewardItem)

  void Add(const Rewards& rewards, const Str& text) {
    Show();
    waiting_.push_back({rewards, text});
    if (seconds_ <= 0) OnClick_Next();
  }
  bool HasToldOf(const Str& item) const { return told_.contains(item); }

  void OnClick_Next() {
    if (waiting_.empty()) return Close();
    const Batch batch = waiting_.front();
    waiting_.pop_front();
    seconds_ = kSeconds;
    for (const RewardInfo& reward : batch.What)
      if (reward.Row) told_.Add(reward.Row->ClassName());
    if (UIGlobal::IsOpen("UIWindow_Event")) CloseGains();  // they are among these
    rewardItem->Init(batch.What, batch.Text);
  }
  void OnClick_Skip() { Close(); }
  ACTIONS(OnClick_Next, OnClick_Skip)

 private:
  void Update() override {
    seconds_ -= engine::Time::deltaTime();
    if (seconds_ >= 0) return;
    if (waiting_.empty()) CloseItemInfoPopup();  // it tells of what goes
    OnClick_Next();
  }
  void OnHidden() override {
    waiting_.clear();
    told_.clear();
    seconds_ = 0;
  }

  struct Batch {
    Rewards What;
    Str Text;
  };
  std::deque<Batch> waiting_;
  OrderedSet<Str> told_;
  float seconds_ = 0;
};

}  // namespace

bool HasToldOfReward(const Str& item) { return Popup<UIElement_RewardPopup>().HasToldOf(item); }
void ShownPopups::Show(const Rewards& rewards, const Str& text) { Popup<UIElement_RewardPopup>().Add(rewards, text); }
